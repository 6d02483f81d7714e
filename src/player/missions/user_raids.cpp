/*
 * Reads the server's raid records and answers whether a raid is running, cleared or ready to be
 * summoned. Raids of the player and of a guild both go through ReadSummon, which looks up the
 * Raids row and works out the expiry date. The queries compare these with the server's clock at
 * each call, so nothing has to run when a raid ends. The guild's part adds the members' attacks
 * and the weekly reserves.
 */
#include "player/missions/user_raids.h"

#include "core/game_time.h"
#include "core/texts/languages.h"
#include "data/tables/raids.h"
#include "engine/drawing/text.h"
#include "net/server_time.h"
#include "player/user_data.h"

PLAYER_PART(UserRaidInfos)
PLAYER_PART(UserRaidAwakenInfos)
PLAYER_PART(UserRaidAwakenAttackInfos)
PLAYER_PART(UserRaidAwakenReserves)

using EnumData::RaidUseType;
using EnumData::UnitResType;

namespace {

DateTime Now() { return Util::GetGMTTime(ServerTime::Now()); }

// A missing key must leave the date alone: the fallback passed to Get has been converted already,
// and would be converted a second time.
void ReadInGameTime(const JsonObject& json, const char* key, DateTime& date) {
    if (json.Find(key)) date = Util::GetGMTTime(json.Get(key, date));
}

// The unit ids in "used_units", which can be numbers or texts.
std::vector<int> ReadUsedUnits(const JsonObject& json) {
    std::vector<int> unitIds;
    const json::value units = json.Nested("used_units");
    if (!units.is_array()) return unitIds;
    for (const json::value& unit : units.get_array()) {
        // Numbers are written out as text, so 12 and "12" take the same way through Parse; entries
        // that don't parse are dropped.
        const std::string told = unit.is_string() ? std::string(unit.get_string()) : ToJson(unit);
        if (const auto id = text::Parse<int>(told)) unitIds.push_back(*id);
    }
    return unitIds;
}

}  // namespace

// ---- IRaidInfo

void IRaidInfo::ReadSummon(const JsonObject& json, RaidUseType useType, const char* difficultyKey) {
    json.Read("srl", Srl);
    json.Read("raid_id", RaidId);
    json.Read("raid_type", RaidType);
    json.Read(difficultyKey, Difficulty);
    json.Read("summon_count", SummonCount);
    json.Read("summon_refresh_count", SummonRefreshCount);
    ReadInGameTime(json, "last_summon_date", LastSummonDate);
    json.Read("hp", Hp);
    json.Read("mp", Mp);
    json.Read("max_hp", MaxHp);
    json.Read("max_mp", MaxMp);
    // The row depends on the type and difficulty, and the expiry on the summon date, so this has
    // to follow the reads. Without a row the expiry is the summon date itself.
    raid = PermanentDataUtil::GetRaidData(RaidType, ToInt(useType), Difficulty);
    ExpireDate = LastSummonDate + TimeSpan::FromSeconds(raid ? raid->expireTime : 0);
}

bool IRaidInfo::IsGoalReversed() const { return Util::IsRaidGoalReversed(RaidType); }
int IRaidInfo::GetMaxRes(UnitResType type) const {
    return type == UnitResType::HP ? MaxHp : type == UnitResType::MP ? MaxMp : 0;
}
int IRaidInfo::GetRes(UnitResType type) const {
    // Hp counts down to 0 for both sorts of boss. For one that has to be healed, MaxHp 1000 and Hp
    // 300 are shown as 700, and Hp 0 as 1000, which is the goal value.
    if (type == UnitResType::HP) return IsGoalReversed() ? MaxHp - Hp : Hp;
    return type == UnitResType::MP ? Mp : 0;
}
int IRaidInfo::GetGoalValue() const { return IsGoalReversed() ? MaxHp : 0; }

// ---- Raids of the player

void UserRaidInfo::Read(const JsonObject& json) {
    ReadSummon(json, RaidUseType::PERSONAL, "cur_difficulty");
    json.Read("highest_difficulty", HighestDifficulty);
    json.Read("enter_count", EnterCount);
    json.Read("enter_refresh_count", EnterRefreshCount);
    Units = ReadUsedUnits(json);
}

bool UserRaidInfo::IsActive() const { return raid && Hp != 0 && ExpireDate >= Now(); }
bool UserRaidInfo::Cleard() const {
    // SummonCount tells a fallen boss from a record that was never summoned. The day is that of
    // the summon: a boss summoned at 23:50 and beaten at 00:10 doesn't count as cleared on the new
    // day.
    return raid && SummonCount != 0 && Hp <= 0 && LastSummonDate >= Now().date();
}
bool UserRaidInfo::IsEnableRefreshSummon() const {
    if (SummonRefreshCount == 0) return true;
    // With a recallCount of 3, refresh counts of 1 and 2 still allow a summon; at 3 the player
    // waits until the raid has expired.
    return raid && (ExpireDate < Now() || SummonRefreshCount < raid->recallCount);
}
int UserRaidInfo::GetBattleStartRes(UnitResType type) const {
    // A boss with nothing healed yet has Hp equal to MaxHp, for which GetRes gives 0; the battle
    // starts it with 1 HP instead.
    const bool isToBeHealed = IsGoalReversed() && type == UnitResType::HP;
    return std::max(GetRes(type), isToBeHealed ? 1 : 0);
}

const UserRaidInfos::Pointer& UserRaidInfos::GetRaidInfo(int raidType, int difficulty) const {
    return First(
        [&](const UserRaidInfo& info) { return info.RaidType == raidType && info.Difficulty == difficulty; });
}
int UserRaidInfos::GetCurrentSummonRaidType() const {
    const Pointer& info = First(&UserRaidInfo::IsActive);
    return info ? info->RaidType : ToInt(EnumData::RaidType::NONE);
}
bool UserRaidInfos::IsEnableResummon() const {
    return std::ranges::all_of(*this, [](const Pointer& info) { return info->IsEnableRefreshSummon(); });
}

// ---- Raids of a guild

void UserRaidAwakenInfo::Read(const JsonObject& json) {
    ReadSummon(json, RaidUseType::GUILD, "difficulty");
    json.Read("guild_id", GuildId);
    json.Read("rage", Rage);
    json.Read("cleard_bd", m_highestDifficulties[ToInt(EnumData::RaidType::BLUE_DRAGON)]);
    json.Read("cleard_vb", m_highestDifficulties[ToInt(EnumData::RaidType::VERMILION_BIRD)]);
    json.Read("cleard_wt", m_highestDifficulties[ToInt(EnumData::RaidType::WHITE_TIGER)]);
    json.Read("cleard_bt", m_highestDifficulties[ToInt(EnumData::RaidType::BLACK_TORTOISE)]);
    RewardReceived = json.Get("reward_received", int{RewardReceived}) != 0;
    json.Read("multiplier", Multiplier);
    // Needs the row and the summon date that ReadSummon has set. The shortest duration differs by
    // country.
    if (raid)
        MinActiveDate =
            LastSummonDate + TimeSpan::FromSeconds(raid->minActiveTime[Util::GetCountryCodeIndex()]);
}

bool UserRaidAwakenInfo::IsActive() const {
    // Summoned at 20:00 with a minActiveTime of one hour, a raid whose boss falls at 20:20 stays
    // active until 21:00, as long as ExpireDate isn't earlier.
    return raid && ExpireDate >= Now() && (Hp != 0 || MinActiveDate >= Now());
}
bool UserRaidAwakenInfo::IsEalryClear() const { return raid && Hp <= 0 && Now() < MinActiveDate; }
bool UserRaidAwakenInfo::IsEnableSummon() const { return raid && Rage >= raid->entCost; }
int UserRaidAwakenInfo::GetHighestDifficulty(int raidType) const {
    return raidType > 0 && raidType < 5 ? m_highestDifficulties[static_cast<std::size_t>(raidType)] : 0;
}
int UserRaidAwakenInfo::GetBattleStartRes(UnitResType type) const {
    // Unlike a player's raid, a battle doesn't go on from the HP that is left: it starts with the
    // full bar, or with 1 HP for a boss to be healed.
    return IsGoalReversed() && type == UnitResType::HP ? 1 : GetMaxRes(type);
}

bool UserRaidAwakenInfos::HasSummonableRaidAwaken(std::uint64_t guildId) const {
    // Both counts hold the active raids, so the first is larger just when an inactive raid can be
    // summoned.
    return GetActiveOrSummonableCount(guildId, true) > GetActiveOrSummonableCount(guildId, false);
}
int UserRaidAwakenInfos::GetActiveOrSummonableCount(std::uint64_t guildId, bool hasPermission) const {
    return Count([=](const UserRaidAwakenInfo& info) {
        return info.GuildId == guildId && (info.IsActive() || (hasPermission && info.IsEnableSummon()));
    });
}

void UserRaidAwakenAttackInfo::Read(const JsonObject& json) {
    json.Read("srl", Srl);
    json.Read("guild_id", GuildId);
    json.Read("user_id", UserId);
    json.Read("raid_id", RaidId);
    json.Read("raid_type", RaidType);
    json.Read("difficulty", Difficulty);
    json.Read("max_hp", MaxHp);
    json.Read("damage", Damage);
    json.Read("damage_aft_killed", DamageAftKilled);
    Units = ReadUsedUnits(json);
    json.Read("enter_count", EnterCount);
    json.Read("enter_refresh_count", EnterRefreshCount);
    json.Read("user_name", UserName);
    json.Read("user_job", UserJob);
    json.Read("user_exp", UserExp);
    json.Read("user_power", UserPower);
    json.Read("upd_date", UpdateDate);
}

const UserRaidAwakenAttackInfos::Pointer& UserRaidAwakenAttackInfos::GetRaidAwakenAttackInfo(
    std::uint64_t userId, std::uint64_t raidId) const {
    // RaidId is the summon, so the member's part in an earlier raid against the same boss isn't
    // found.
    return First(
        [&](const UserRaidAwakenAttackInfo& info) { return info.UserId == userId && info.RaidId == raidId; });
}
std::vector<UserRaidAwakenAttackInfos::Pointer> UserRaidAwakenAttackInfos::GetRaidAwakenAttackInfoList(
    std::uint64_t guildId, std::uint64_t raidId) const {
    return Where([&](const UserRaidAwakenAttackInfo& info) {
        return info.GuildId == guildId && info.RaidId == raidId;
    });
}

// ---- UserRaidAwakenReserve

void UserRaidAwakenReserve::Read(const JsonObject& json) {
    json.Read("srl", Srl);
    json.Read("guild_id", GuildId);
    json.Read("idx", Idx);
    json.Read("dayofweek", DayOfWeek);
    json.Read("hour", Hour);
    json.Read("raid_type", RaidType);
    json.Read("difficulty", Difficulty);
    json.Read("multiplier", Multiplier);
    ReadInGameTime(json, "last_summon_date", LastSummonDate);
    Calibrate = json.Get("calibrate", int{Calibrate}) == 1;
    Deleted = json.Get("deleted", int{Deleted}) == 1;
}
bool UserRaidAwakenReserve::IsDue() const {
    const DateTime now = Now(), start = now.date() + TimeSpan::FromHours(Hour);
    // With Hour 21 this holds from 21:00 to 22:00. A summon at 21:05 puts LastSummonDate after the
    // start and ends it, while last week's summon lies before it.
    return !Deleted && DayOfWeek == static_cast<int>(now.dayOfWeek()) && start <= now &&
           now <= start + TimeSpan::FromHours(1) && LastSummonDate < start;
}

void UserRaidAwakenReserves::Deserialize(const JsonObject& myData) {
    if (!Merge(myData)) return;
    Sort([](const UserRaidAwakenReserve& reserve) {
        // false sorts before true, which puts cancelled reserves last; Srl settles equal times.
        // CheckCalibrateEnabled looks at the first record, so it depends on this order.
        return std::tuple(reserve.Deleted, reserve.DayOfWeek, reserve.Hour, reserve.Srl);
    });
    deserializeCallback.Raise();
}

int UserRaidAwakenReserves::GetEmptyIndex() const {
    // Cancelled reserves give their number back: with 0, 1 and 3 in use the result is 2.
    for (int index = 0; index < 7; ++index)
        if (!Any([&](const auto& reserve) { return !reserve.Deleted && reserve.Idx == index; })) return index;
    return -1;
}
bool UserRaidAwakenReserves::CheckDuplicatedDayOfWeek(int dayOfWeek) const {
    return Any([=](const auto& reserve) { return !reserve.Deleted && reserve.DayOfWeek == dayOfWeek; });
}
