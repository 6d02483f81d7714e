// Raids are bosses that a player or a guild summons and fights in several battles, until the boss falls or
// the time is up. Dates are in the game's time zone.
#pragma once

#include "core/enums/units.h"
#include "core/enums/world.h"
#include "player/records.h"

struct Raid;

// The common part of raids of players and of guilds.
struct IRaidInfo {
    std::uint64_t Srl = 0, GuildId = 0;
    std::uint64_t RaidId = 0;          // the id of the summon
    int RaidType = 0, Difficulty = 0;  // EnumData::RaidType, EnumData::RaidDifficulty
    int SummonCount = 0, SummonRefreshCount = 0;
    int Rage = 0;  // the rage that the guild has gathered for the next summon
    DateTime LastSummonDate, ExpireDate;
    int Hp = 0, Mp = 0, MaxHp = 0, MaxMp = 0;
    const Raid* raid = nullptr;  // the Raids row; null for an unknown boss

    virtual ~IRaidInfo() = default;
    virtual bool IsActive() const = 0;
    virtual bool Cleard() const = 0;  // cleared today
    // HP and MP as screens show them: the bar of a boss that has to be healed grows up to its goal.
    int GetMaxRes(EnumData::UnitResType type) const;
    int GetRes(EnumData::UnitResType type) const;
    int GetGoalValue() const;
    virtual int GetBattleStartRes(EnumData::UnitResType type) const = 0;

protected:
    void ReadSummon(const JsonObject& json, EnumData::RaidUseType useType, const char* difficultyKey);
    bool IsGoalReversed() const;
};

// ---- Raids of the player

struct UserRaidInfo : IRaidInfo {
    int HighestDifficulty = 0;  // the highest difficulty that is open
    int EnterCount = 0, EnterRefreshCount = 0;
    std::vector<int> Units;  // Units ids of the heroes who have fought already

    void Read(const JsonObject& json);
    bool IsActive() const override;
    bool Cleard() const override;
    bool IsEnableRefreshSummon() const;
    bool IsUsedUnit(int unitId) const { return std::ranges::find(Units, unitId) != Units.end(); }
    int GetBattleStartRes(EnumData::UnitResType type) const override;
};

class UserRaidInfos : public Records<UserRaidInfo> {
public:
    UserRaidInfos() : Records("raidInfos") {}

    const Pointer& GetRaidInfo(int raidType, int difficulty) const;
    const Pointer& GetRaidInfoByType(int raidType) const { return First(&UserRaidInfo::RaidType, raidType); }
    int GetCurrentSummonRaidType() const;  // NONE when no boss is summoned
    const Pointer& GetCleardRaidInfo() const { return First(&UserRaidInfo::Cleard); }
    bool IsCleardToday() const { return GetCleardRaidInfo() != nullptr; }
    bool IsEnableResummon() const;
};

// ---- Raids of a guild

struct UserRaidAwakenInfo : IRaidInfo {
    bool RewardReceived = false;
    int Multiplier = 0;      // the factor for the rewards
    DateTime MinActiveDate;  // the raid goes on until then even when the boss has fallen

    void Read(const JsonObject& json);
    bool IsActive() const override;
    bool Cleard() const override { return false; }
    bool IsEalryClear() const;  // the boss has fallen, and the raid goes on
    bool IsEnableSummon() const;
    int GetHighestDifficulty(int raidType) const;  // the highest difficulty that is open for a boss
    int GetBattleStartRes(EnumData::UnitResType type) const override;

private:
    std::array<int, 5> m_highestDifficulties{};  // the index is the EnumData::RaidType
};

class UserRaidAwakenInfos : public Records<UserRaidAwakenInfo> {
public:
    UserRaidAwakenInfos() : Records("raidAwakenInfos") {}

    const Pointer& GetRaidAwakenInfo(std::uint64_t guildId) const {
        return First(&UserRaidAwakenInfo::GuildId, guildId);
    }
    bool HasActiveRaidAwaken(std::uint64_t guildId) const {
        return GetActiveOrSummonableCount(guildId, false) > 0;
    }
    bool HasSummonableRaidAwaken(std::uint64_t guildId) const;
    // Counts active raids, and with hasPermission also those that can be summoned.
    int GetActiveOrSummonableCount(std::uint64_t guildId, bool hasPermission) const;
};

// The part of one guild member in one raid.
struct UserRaidAwakenAttackInfo {
    std::uint64_t Srl = 0, GuildId = 0, UserId = 0, RaidId = 0;
    int RaidType = 0, Difficulty = 0;
    int MaxHp = 0, Damage = 0, DamageAftKilled = 0;
    std::vector<int> Units;  // Units ids of the heroes who have fought already
    int EnterCount = 0, EnterRefreshCount = 0;
    // UserJob is the position in the guild, of which only the first letter counts
    std::string UserName, UserJob;
    int UserExp = 0, UserPower = 0;
    DateTime UpdateDate;

    void Read(const JsonObject& json);
    bool IsUsedUnit(int unitId) const { return std::ranges::find(Units, unitId) != Units.end(); }
};

class UserRaidAwakenAttackInfos : public Records<UserRaidAwakenAttackInfo> {
public:
    UserRaidAwakenAttackInfos() : Records("raidAwakenAttackInfos") {}

    const Pointer& GetRaidAwakenAttackInfo(std::uint64_t userId, std::uint64_t raidId) const;
    std::vector<Pointer> GetRaidAwakenAttackInfoList(std::uint64_t guildId, std::uint64_t raidId) const;
};

// A weekly time at which the guild summons a boss.
struct UserRaidAwakenReserve {
    std::uint64_t Srl = 0, GuildId = 0;
    int Idx = 0;                  // the reserve's number among the guild's seven
    int DayOfWeek = 0, Hour = 0;  // DayOfWeek 0 is Sunday
    int RaidType = 0, Difficulty = 0, Multiplier = 0;
    DateTime LastSummonDate;
    bool Calibrate = false, Deleted = false;

    void Read(const JsonObject& json);
    bool IsDue() const;  // true for an hour, until the boss is summoned
};

// Sorted by the time in the week; cancelled reserves stand last.
class UserRaidAwakenReserves : public Records<UserRaidAwakenReserve> {
public:
    UserRaidAwakenReserves() : Records("raidAwakenReserves") {}
    void Deserialize(const JsonObject& myData);

    bool CheckCalibrateEnabled() const { return !empty() && (*begin())->Calibrate; }
    int GetEmptyIndex() const;  // the first free Idx; -1 when all are taken
    bool CheckDuplicatedDayOfWeek(int dayOfWeek) const;
    const Pointer& GetValidReserve() const { return First(&UserRaidAwakenReserve::IsDue); }
};
