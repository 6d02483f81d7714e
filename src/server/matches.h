// What the match server keeps as long as it runs: who searches, and who plays whom.
#pragma once

#include <array>
#include <list>

#include "core/enums/modes.h"
#include "pvp/multiplay/steps.h"
#include "server/world.h"

struct MatchRooms {
    struct Player {
        std::uint64_t uid = 0;
        json::object record = {};  // as "users" tells it
        Multiplay::Step step = Multiplay::Step::Match;
        bool startBattle = false;
        EnumData::MultiplayBattleResult result = EnumData::MultiplayBattleResult::None;
        // What the client has told of the battle lately, by the moment: the unit turn, how many orders had been
        // carried out, and the status.
        std::map<std::array<int, 3>, json::object> reports = {};
    };
    struct Search {
        Player player;
        int battleId = 0;
        json::value fairRule = {};
        std::set<std::uint64_t> avoided = {};
    };
    struct Match {
        std::string key;
        int battleId = 0;
        json::value fairRule;
        std::array<Player, 2> players;
        std::vector<json::value> controls;
        std::vector<int> randomList, turnTime{60, 30, 15};
        int agreedTurnIdx = 0;  // up to there both saw the same
        int desyncs = 0;
        bool isOver = false;
    };

    std::list<Search> searches;
    std::list<Match> matches;
    std::map<std::uint64_t, EnumData::MultiplayUserState> states;
    std::map<std::uint64_t, DateTime> lostAt;  // who has gone without a word
    std::map<std::uint64_t, DateTime> penalties;
    std::map<std::uint64_t, bool> allowWatch;
};
