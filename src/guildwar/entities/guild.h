// Guilds at war and their people.
#pragma once

#include "core/enums/guild_war.h"
#include "guildwar/entities/colors.h"
#include "guildwar/store/data_table.h"

// Only pointers to these rows are kept here, so the full types are needed just in the source files
// that read them.
struct GuildWarCorpsJob;
struct GuildWarSiegeWeapon;

namespace GuildWar {

// The lists are filled from the other side: a record's OnModified finds its guild and joins the
// list here.
class GuildData : public Entity<GuildData, Guild, GuildKey> {
public:
    void ReadTexts(const data& root);

    const std::string& guild_name() const { return m_guildName; }
    // Looked up by color_index() at each call, so there is no stored colour to refresh when the
    // index changes.
    const GuildWarGuildColors::TeamColors& GetGuildColors() const {
        return GuildWarGuildColors::GetTeamColors(color_index());
    }
    // Grows whenever the guild sees a tile or loses sight of it.
    int visionDataSeq() const { return visions.changes() + visionTurns - 1; }

    ListRef<class BuildingData, GuildData> buildings{*this};
    ListRef<class GuildCustomFunctionData, GuildData> customFunctions{*this};
    ListRef<class GuildFunctionData, GuildData> functions{*this};
    ListRef<class UserData, GuildData> users{*this};
    ListRef<class GuildMemberGradeData, GuildData> memberGrades{*this};
    ListRef<class VisionData, GuildData> visions{*this};
    ListRef<class GuildCorpsPassiveData, GuildData> guildCorpsPassives{*this};
    ListRef<class GuildHistoryData, GuildData> histories{*this};

    // Raised by VisionData::OnModified, and only for a record that already belonged to this guild.
    // visionDataSeq() adds it to the changes of the list.
    int visionTurns = 0;  // how often visions that stayed have begun or ceased to see

private:
    // Set by ReadTexts. guild_name() hands out a reference to it, so a caller that needs the old
    // name after another reading has to copy it.
    std::string m_guildName;
};

class GuildCustomFunctionData
    : public Entity<GuildCustomFunctionData, GuildCustomFunction, GuildCustomFunctionKey> {
public:
    void OnModified(DataTables& tables);
    Belongs<GuildCustomFunctionData, GuildData> guild{*this};
};

class GuildFunctionData : public Entity<GuildFunctionData, GuildFunction, GuildFunctionKey> {
public:
    void OnModified(DataTables& tables);
    Belongs<GuildFunctionData, GuildData> guild{*this};
};

class GuildCorpsPassiveData : public Entity<GuildCorpsPassiveData, GuildCorpsPassive, GuildCorpsPassiveKey> {
public:
    void OnModified(DataTables& tables);
    Belongs<GuildCorpsPassiveData, GuildData> ownerGuild{*this};
};

class GuildHistoryData : public Entity<GuildHistoryData, GuildHistory, GuildHistoryKey> {
public:
    void OnModified(DataTables& tables);
    Belongs<GuildHistoryData, GuildData> ownerGuild{*this};
};

class GuildMemberGradeData : public Entity<GuildMemberGradeData, GuildMemberGrade, GuildMemberGradeKey> {
public:
    void OnModified(DataTables& tables);
    Belongs<GuildMemberGradeData, GuildData> guild{*this};
    // Filled from the user's side: UserData::OnModified finds the grade by its key and joins it
    // here.
    Only<UserData, GuildMemberGradeData> user{*this};
};

// A player who takes part for a guild.
class UserData : public Entity<UserData, User, UserKey> {
public:
    void ReadTexts(const data& root);
    void OnModified(DataTables& tables);

    const std::string& nation_name() const { return m_nationName; }
    // None while no grade record is linked.
    GuildWarUserJobGrade UserGrade() const;
    // 0 when the user has no record of that history, so a missing record and a stored 0 look the
    // same.
    int HistoryValue(EGuildWarUserHistory history) const;

    Belongs<UserData, GuildData> guild{*this};
    // May differ from the building key in the record, as UserData::OnModified leaves the link
    // alone when that building isn't known.
    Belongs<UserData, BuildingData> building{*this};
    Belongs<UserData, GuildMemberGradeData> memberGrade{*this};
    Only<class UserStatsData, UserData> stats{*this};
    Only<class UserTradingPostData, UserData> tradingPost{*this};
    ListRef<class UserCorpsData, UserData> userCorps{*this};
    // HistoryValue doesn't walk this list but finds the record by key in the tables.
    ListRef<class UserHistoryData, UserData> histories{*this};
    ListRef<class UserSiegeWeaponData, UserData> siegeWeapons{*this};

private:
    std::string m_nationName;
};

// Stands between a user and a corps: OnModified joins it to the userCorps of both, so either side
// can be reached from the other.
class UserCorpsData : public Entity<UserCorpsData, UserCorps, UserCorpsKey> {
public:
    void OnModified(DataTables& tables);
    Belongs<UserCorpsData, UserData> user{*this};
    Belongs<UserCorpsData, class CorpsData> corps{*this};
    // The row for job_id(); null until OnModified has run.
    const GuildWarCorpsJob* p_job = nullptr;
};

class UserHistoryData : public Entity<UserHistoryData, UserHistory, UserHistoryKey> {
public:
    void OnModified(DataTables& tables);
    Belongs<UserHistoryData, UserData> user{*this};
};

class UserSiegeWeaponData : public Entity<UserSiegeWeaponData, UserSiegeWeapon, UserSiegeWeaponKey> {
public:
    void OnModified(DataTables& tables);
    Belongs<UserSiegeWeaponData, UserData> user{*this};
    // Refreshed together with the user link, and null before the first OnModified.
    const GuildWarSiegeWeapon* p_siegeWeapon = nullptr;
};

class UserStatsData : public Entity<UserStatsData, UserStats, UserStatsKey> {
public:
    void OnModified(DataTables& tables);
    Belongs<UserStatsData, UserData> user{*this};
};

class UserTradingPostData : public Entity<UserTradingPostData, UserTradingPost, UserTradingPostKey> {
public:
    void OnModified(DataTables& tables);
    Belongs<UserTradingPostData, UserData> user{*this};
};

}  // namespace GuildWar
