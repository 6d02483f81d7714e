// Matches that players can look at: some are being fought, the others were. And who fights them.
#pragma once

#include <array>
#include <map>
#include <memory>
#include <optional>

#include "core/date_time.h"
#include "core/enums/modes.h"
#include "core/enums/screens.h"
#include "core/json.h"

namespace Multiplay {

// The server's key of a match: a name, its CompetitionMaps id, both players, and when it began.
int BattleIdOf(std::string_view battleKey);  // 0: none
std::optional<DateTime> BeginningOf(std::string_view battleKey);
std::array<std::uint64_t, 2> PlayersOf(std::string_view battleKey);

// Somebody who can be watched, in a battle or before it.
struct Watch {
    std::uint64_t userId = 0, opponentId = 0;
    int point = 0, tierGrade = 0, opponentPoint = 0, opponentTierGrade = 0;
    EnumData::MultiplayUserState state = EnumData::MultiplayUserState::Online;
    int memberCnt = 0;   // who watch
    int popularity = 0;  // who like it
    std::string battleKey;
    DateTime battleStart;

    void Read(const JsonObject& json);
    void DeserializeMatchingData(const JsonObject& matching);  // who is on the other side
};

struct Replay {
    std::uint64_t srl = 0, uid = 0, opponentId = 0;
    int point = 0, tierGrade = 0, opponentPoint = 0, opponentTierGrade = 0, recommendCount = 0;
    bool win = false;
    EnumData::UserInfoOpenRange openRange = EnumData::UserInfoOpenRange::All;
    std::string battleKey;
    DateTime regDate;

    void Read(const JsonObject& json);
    bool canBeHidden() const;  // those of the highest tiers are for everybody
};

struct MultiplayUserData {
    std::uint64_t userId = 0;
    int faceUnitId = 0, skinItemId = 0;
    std::string nationName, guildName;
    std::uint64_t guildId = 0;  // 0: none

    void Read(const JsonObject& json);
};
using Users = std::map<std::uint64_t, std::shared_ptr<MultiplayUserData>>;
void ReadUsers(const JsonObject& reply, Users& users);  // those who are new

}  // namespace Multiplay
