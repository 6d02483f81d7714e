// The guild war's calendar, who holds which town, and who has declared war: what replies tell in "guild_war",
// and what a guild may do by it. Rows add up over replies.
#pragma once

#include <algorithm>
#include <map>
#include <vector>

#include "core/enums/guild.h"
#include "core/enums/guild_war.h"
#include "core/json.h"
#include "core/singleton.h"

class GuildInfo;
class Reply;

// Rows of replies. A row that is told again changes at its place.
template <class Row>
struct GuildWarRows : std::vector<Row> {
    void Read(const json::array& rows) {
        for (const json::value& json : rows) {
            Row row;
            row.Read(json);
            if (Row* const known = Find(row.key())) {
                known->Read(json);
            } else {
                this->push_back(std::move(row));
            }
        }
    }
    Row* Find(const auto& key) {
        const auto found = std::ranges::find(*this, key, &Row::key);
        return found == this->end() ? nullptr : &*found;
    }
    const Row* Find(const auto& key) const { return const_cast<GuildWarRows*>(this)->Find(key); }
};

struct GuildWarSchedule {
    void Read(const JsonObject& json);
    int key() const { return seasonKey; }

    int seasonKey = 0;
    DateTime seasonStart, seasonEnd;
};

// One war of a season in one battle world.
struct GuildWarScheduleDetail {
    using Key = std::array<int, 3>;  // season, detail, battle world

    void Read(const JsonObject& json);
    Key key() const { return {seasonKey, seasonDetailKey, pBattleWorldId}; }
    GuildWar::GuildWarScheduleDetailDateType DateTypeAt(DateTime now) const;

    int seasonKey = 0, seasonDetailKey = 0, pBattleWorldId = 0, rewardGrade = 0;
    DateTime seasonDetailStart, seasonDetailEnd, adjacentTownAttendStart, adjacentTownAttendEnd,
        normalAttendStart, normalAttendEnd, firstComeAttendStart, firstComeAttendEnd, combatStart, combatEnd;
};

struct GuildWarScheduleDetailGroup {
    void Read(const JsonObject& json);
    std::array<int, 2> key() const { return {seasonKey, groupIndex}; }

    int seasonKey = 0, groupIndex = 0, seasonDetailKey = 0;
};

struct GuildWarWorldTown {
    using Key = std::array<int, 3>;  // season, battle world, town

    void Read(const JsonObject& json);
    Key key() const { return {seasonKey, pBattleWorldId, pGuildwarTownId}; }
    bool isOwnerNPC() const;  // also when nobody holds the town

    int seasonKey = 0, pBattleWorldId = 0, pGuildwarTownId = 0;
    std::uint64_t ownerGuildId = 0;
    std::string ownerName;
    int ownerEmblemSprite = 0;
};

// A guild's declaration of war on a town.
struct GuildWarAttend {
    void Read(const JsonObject& json);
    // Unique among the declarations of one guild.
    std::array<int, 2> key() const { return {pBattleWorldId, slot}; }
    bool isCancelled() const { return status == GuildWar::EGuildWarAttendStatus::Cancel; }

    std::uint64_t guildId = 0;
    int slot = 0, seasonKey = 0, seasonDetailKey = 0, pGuildwarTownId = 0, pBattleWorldId = 0;
    bool isAdjacentTown = false;
    std::string guildName;
    int emblemSprite = 0, guildWarRank = 0;
    DateTime attendDate;
    GuildWar::EGuildWarAttendStatus status = GuildWar::EGuildWarAttendStatus::Attend;
};

// A record that a player has joined the battle for a town.
struct GuildWarBattleJoin {
    using Place = std::array<int, 4>;  // season, detail, battle world, town

    void Read(const JsonObject& json);
    auto key() const { return std::tuple(place(), guildId, userId); }
    Place place() const { return {seasonKey, seasonDetailKey, pBattleWorldId, pGuildwarTownId}; }

    std::uint64_t userId = 0, guildId = 0;
    int seasonKey = 0, seasonDetailKey = 0, pGuildwarTownId = 0, pBattleWorldId = 0;
    DateTime joinDate;
};

struct GuildWarUserBaseData {
    void Read(const JsonObject& json);

    int gold = 0, base_atk = 0, base_def = 0, base_inte = 0, base_agi = 0, base_mor = 0;
};

// The player who asks what a guild may do.
struct GuildWarMember {
    std::uint64_t guildId = 0;
    EnumData::GuildJopType job = EnumData::GuildJopType::Independent;
    const GuildInfo& guild;
};

class GuildWarSeason {
public:
    enum class TownState { None, Attended, Attendable, Attacking, Defencing };
    // The check whether a guild can declare war; it names the first condition that doesn't hold.
    struct DeclareCheck {
        bool ownsNeighbour = true, hasGrade = true, isFree = true;
        bool canApply() const { return ownsNeighbour && hasGrade && isFree; }
    };
    static constexpr std::size_t MaximumAttendCount = 3;  // guilds that attack a town at most

    void Read(const JsonObject& guild_war);
    void ForgetGuild();  // the calendar and the land stay, which are the same for all guilds

    int GetCurrentSeasonKey(DateTime now) const;  // 0 between seasons
    // The war that is on or comes next, else the one before; none when none is known.
    const GuildWarScheduleDetail* CurrentDetail(int seasonKey, int battleWorldId, DateTime now) const;

    // The declarations on a town that aren't cancelled.
    std::vector<const GuildWarAttend*> AttackersOf(const GuildWarScheduleDetail& detail, int townId) const;
    // In battle: whether no attack on the town still stands.
    bool IsDecided(const GuildWarScheduleDetail& detail, int townId) const;
    const GuildWarAttend* LatestAttend(int seasonKey) const;  // the last declaration of the player's guild
    const GuildWarBattleJoin* JoinOf(std::uint64_t userId) const;  // the battle that a user has joined last

    // The states of all towns, as the map shows them to the player's guild.
    std::map<int, TownState> TownStates(const GuildWarScheduleDetail& detail, const GuildWarMember& me,
                                        DateTime now) const;
    DeclareCheck CheckDeclare(const GuildWarScheduleDetail& detail, int townId,
                              const GuildWarMember& me) const;
    bool CanJoin(const GuildWarScheduleDetail& detail, int townId, const GuildWarMember& me) const;
    // Guilds can't attack the same neighbour in two wars in a row.
    bool RepeatsNeighbour(const GuildWarScheduleDetail& detail, int townId, const GuildWarMember& me) const;
    // Whether the player's guild has declared war on this town, or on any.
    bool HasDeclared(const GuildWarScheduleDetail& detail, std::optional<int> townId = {}) const;
    // The activity that a guild needs to push out an attacker; none when nobody can be pushed out.
    std::optional<std::uint64_t> MinimumActivity(const GuildWarScheduleDetail& detail, int townId,
                                                 DateTime now) const;

    GuildWarRows<GuildWarSchedule> schedules;
    GuildWarRows<GuildWarScheduleDetail> details;
    GuildWarRows<GuildWarScheduleDetailGroup> groups;
    GuildWarRows<GuildWarWorldTown> towns;
    std::vector<GuildWarAttend> attendsAll;
    GuildWarRows<GuildWarAttend> myGuildAttends;
    GuildWarRows<GuildWarBattleJoin> myGuildBattleJoins;
    GuildWarUserBaseData myUser;
    std::uint64_t myGuildExp = 0;
    std::map<std::uint64_t, std::uint64_t> attendGuildPoints;  // by guild

private:
    void ReadAttends(const json::array& rows);
    bool WasLastNeighbour(const GuildWarScheduleDetail& detail, int townId, const GuildInfo& guild) const;
};

// The player's data of the season, from replies of the server.
class MyGuildWar : public Singleton<MyGuildWar> {
public:
    static GuildWarSeason& season();  // without the guild's part once the player is in another one
    // Takes over what a reply tells of the war and its guilds.
    static void OnGuildWarResponse(const Reply& reply);

private:
    GuildWarSeason m_season;
    std::uint64_t m_guildId = 0;
};
