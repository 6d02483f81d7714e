// Raids: bosses that a player or a guild summons, and wears down in several battles until it is over with
// them or with the time. Times are told in the game's zone.
#pragma once

#include "core/enums/units.h"
#include "core/enums/world.h"
#include "player/records.h"

struct Raid;

// What is true of both kinds.
struct IRaidInfo {
    std::uint64_t Srl = 0, GuildId = 0;
    std::uint64_t RaidId = 0;          // another with each summon
    int RaidType = 0, Difficulty = 0;  // EnumData::RaidType, EnumData::RaidDifficulty
    int SummonCount = 0, SummonRefreshCount = 0;
    int Rage = 0;  // that the guild has gathered for the next summon
    DateTime LastSummonDate, ExpireDate;
    int Hp = 0, Mp = 0, MaxHp = 0, MaxMp = 0;
    const Raid* raid = nullptr;  // its row; none for a boss that the game data doesn't know

    virtual ~IRaidInfo() = default;
    virtual bool IsActive() const = 0;
    virtual bool Cleard() const = 0;  // today
    // Of HP and MP, as they are shown: the bar of a boss that has to be healed grows up to its goal.
    int GetMaxRes(EnumData::UnitResType type) const;
    int GetRes(EnumData::UnitResType type) const;
    int GetGoalValue() const;
    virtual int GetBattleStartRes(EnumData::UnitResType type) const = 0;

protected:
    void ReadSummon(const JsonObject& json, EnumData::RaidUseType useType, const char* difficultyKey);
    bool IsGoalReversed() const;
};

// ---- Of the player

struct UserRaidInfo : IRaidInfo {
    int HighestDifficulty = 0;  // that is open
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
    int GetCurrentSummonRaidType() const;  // NONE when no boss is there
    const Pointer& GetCleardRaidInfo() const { return First(&UserRaidInfo::Cleard); }
    bool IsCleardToday() const { return GetCleardRaidInfo() != nullptr; }
    bool IsEnableResummon() const;
};

// ---- Of a guild

struct UserRaidAwakenInfo : IRaidInfo {
    bool RewardReceived = false;
    int Multiplier = 0;      // of the rewards
    DateTime MinActiveDate;  // until when it goes on though the boss has fallen

    void Read(const JsonObject& json);
    bool IsActive() const override;
    bool Cleard() const override { return false; }
    bool IsEalryClear() const;  // it goes on without the boss
    bool IsEnableSummon() const;
    int GetHighestDifficulty(int raidType) const;  // that is open
    int GetBattleStartRes(EnumData::UnitResType type) const override;

private:
    std::array<int, 5> m_highestDifficulties{};  // by EnumData::RaidType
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
    // Those that can be summoned count for who may do so.
    int GetActiveOrSummonableCount(std::uint64_t guildId, bool hasPermission) const;
};

// What one member has done against one summon.
struct UserRaidAwakenAttackInfo {
    std::uint64_t Srl = 0, GuildId = 0, UserId = 0, RaidId = 0;
    int RaidType = 0, Difficulty = 0;
    int MaxHp = 0, Damage = 0, DamageAftKilled = 0;
    std::vector<int> Units;  // as UserRaidInfo
    int EnterCount = 0, EnterRefreshCount = 0;
    std::string UserName, UserJob;  // the position in the guild goes by its first letter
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

// A time in each week at which the guild summons a boss.
struct UserRaidAwakenReserve {
    std::uint64_t Srl = 0, GuildId = 0;
    int Idx = 0;                  // its place among the seven that a guild can have
    int DayOfWeek = 0, Hour = 0;  // 0: Sunday
    int RaidType = 0, Difficulty = 0, Multiplier = 0;
    DateTime LastSummonDate;
    bool Calibrate = false, Deleted = false;

    void Read(const JsonObject& json);
    bool IsDue() const;  // for an hour, once
};

// In the order of the week; those that were cancelled stand last.
class UserRaidAwakenReserves : public Records<UserRaidAwakenReserve> {
public:
    UserRaidAwakenReserves() : Records("raidAwakenReserves") {}
    void Deserialize(const JsonObject& myData);

    bool CheckCalibrateEnabled() const { return !empty() && (*begin())->Calibrate; }
    int GetEmptyIndex() const;  // a free place, -1 for none
    bool CheckDuplicatedDayOfWeek(int dayOfWeek) const;
    const Pointer& GetValidReserve() const { return First(&UserRaidAwakenReserve::IsDue); }
};
