// Matches that can be watched or replayed, and their players.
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

// A member of an enumeration that a message tells by its name or number. A number that stands for none is
// kept.
template <Enumeration E>
E Told(const JsonObject& message, std::string_view key, E none) {
    const json::value* const told = message.Find(key);
    if (!told) return none;
    if (const json::string* const name = told->if_string()) return ParseEnum<E>(*name).value_or(none);
    return static_cast<E>(message.Get(key, 0));
}

// A match's key on the server consists of a name, its CompetitionMaps id, both players, and when it began.
// That of a replay may say more.
int BattleIdOf(std::string_view battleKey, bool isReplay = false);  // 0: the key names none
std::optional<DateTime> BeginningOf(std::string_view battleKey);
std::array<std::uint64_t, 2> PlayersOf(std::string_view battleKey);

// A player who can be watched, in a battle or before it.
struct Watch {
    std::uint64_t userId = 0, opponentId = 0;
    int point = 0, tierGrade = 0, opponentPoint = 0, opponentTierGrade = 0;
    EnumData::MultiplayUserState state = EnumData::MultiplayUserState::Online;
    int memberCnt = 0;   // number of people who watch
    int popularity = 0;  // number of people who like the match
    std::string battleKey;
    DateTime battleStart;

    void Read(const JsonObject& json);
    void DeserializeMatchingData(const JsonObject& matching);  // reads the opponent
};

struct Replay {
    std::uint64_t srl = 0, uid = 0, opponentId = 0;
    int point = 0, tierGrade = 0, opponentPoint = 0, opponentTierGrade = 0, recommendCount = 0;
    std::optional<bool> win;  // not every server tells who has won
    EnumData::UserInfoOpenRange openRange = EnumData::UserInfoOpenRange::All;
    std::string battleKey;
    DateTime regDate;

    void Read(const JsonObject& json);
    bool canBeHidden() const;  // replays of the highest tiers are open to everybody
};

struct MultiplayUserData {
    std::uint64_t userId = 0;
    int faceUnitId = 0, skinItemId = 0;
    std::string nationName, guildName;
    std::uint64_t guildId = 0;  // 0: in no guild

    void Read(const JsonObject& json);
};
using Users = std::map<std::uint64_t, std::shared_ptr<MultiplayUserData>>;
void ReadUsers(const JsonObject& reply, Users& users);  // adds the players who aren't in users yet

}  // namespace Multiplay
