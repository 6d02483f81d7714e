// A player of whom the server has told some things, and the game data that it is about.
//
//     KnownPlayer player{{"Soldiers", "id:int\n7"}};
//     player.Take(R"({"soldiers":{"upserted":[{"srl":1,"soldier_id":7}]}})");
#pragma once

#include "core/game_time.h"
#include "net/server_time.h"
#include "player/my_user_data.h"
#include "sample_data.h"
#include "support/test_application.h"

struct KnownPlayer {
    KnownPlayer(std::initializer_list<SampleData::Tables::value_type> tables = {}) : data(tables) {}
    explicit KnownPlayer(const SampleData::Tables& tables) : data(tables) {}

    void Take(const std::string& myData) { mine.Deserialize(ParseJson(myData)); }
    static void SetTime(const char* now) { ServerTime::Set(*DateTime::Parse(now)); }

    const SampleData data;
    TestApplication app;
    MyUserData& mine = MyUserData::instance();
};
