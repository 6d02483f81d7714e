/*
 * Ties the records of guilds and users to one another by their keys. The OnModified methods look
 * up a record's owner and join the owner's list, largely through two helpers that join null when
 * the owner isn't known. Some also find the row of the static tables that the record names. Grade
 * and history values aren't stored in the user but read from other records at the time of the
 * call.
 */
#include "guildwar/entities/guild.h"

#include "data/tables/guild_war.h"
#include "guildwar/entities/data_tables.h"

namespace GuildWar {

namespace {

// Takes the list as a pointer to member, so one body serves lists of different record types.
template <class Member, class Owner>
void JoinGuild(DataTables& tables, const auto& record, Belongs<Member, Owner>& link,
               ListRef<Member, Owner> Owner::*list) {
    GuildData* const guild = tables.guildDataTables[GuildKey(record.guild_id())];
    link.Join(guild ? &(guild->*list) : nullptr);
}
// List is left open because a user holds some records in a ListRef and others, such as stats, in
// an Only.
template <class List>
void JoinUser(DataTables& tables, const auto& record, auto& link, List UserData::*list) {
    UserData* const user = tables.userDataTables[KeyOf<UserKey>(record)];
    link.Join(user ? &(user->*list) : nullptr);
}

}  // namespace

void GuildData::ReadTexts(const data& root) { m_guildName = TextOf(root, Guild::guild_name()); }
void GuildCustomFunctionData::OnModified(DataTables& tables) {
    JoinGuild(tables, *this, guild, &GuildData::customFunctions);
}
void GuildFunctionData::OnModified(DataTables& tables) {
    JoinGuild(tables, *this, guild, &GuildData::functions);
}
void GuildCorpsPassiveData::OnModified(DataTables& tables) {
    JoinGuild(tables, *this, ownerGuild, &GuildData::guildCorpsPassives);
}
void GuildHistoryData::OnModified(DataTables& tables) {
    JoinGuild(tables, *this, ownerGuild, &GuildData::histories);
}
void GuildMemberGradeData::OnModified(DataTables& tables) {
    JoinGuild(tables, *this, guild, &GuildData::memberGrades);
}

void UserData::ReadTexts(const data& root) { m_nationName = TextOf(root, User::nation_name()); }
void UserData::OnModified(DataTables& tables) {
    JoinGuild(tables, *this, guild, &GuildData::users);
    // A user whose new building isn't known stays in the old one.
    if (BuildingData* const place = tables.buildingDataTables[KeyOf<BuildingKey>(*this)])
        building.Join(&place->users);
    // Unlike the building, the grade is joined to null when its record isn't known, and UserGrade
    // then answers None.
    GuildMemberGradeData* const grade = tables.guildMemberGradeDataTables[KeyOf<GuildMemberGradeKey>(*this)];
    memberGrade.Join(grade ? &grade->user : nullptr);
}
GuildWarUserJobGrade UserData::UserGrade() const {
    return memberGrade ? static_cast<GuildWarUserJobGrade>(memberGrade->grade()) : GuildWarUserJobGrade::None;
}

int UserData::HistoryValue(EGuildWarUserHistory history) const {
    // No current tables and no such record both give 0. The last part of the key is fixed at 0, so
    // a record with another value there isn't found.
    const auto* const record =
        GetDataTables()
            ? GetDataTables()->userHistoryDataTables[UserHistoryKey(guild_id(), user_id(), ToInt(history), 0)]
            : nullptr;
    return record ? record->history_value() : 0;
}

void UserCorpsData::OnModified(DataTables& tables) {
    JoinUser(tables, *this, user, &UserData::userCorps);
    CorpsData* const army = tables.corpsDataTables[KeyOf<CorpsKey>(*this)];
    corps.Join(army ? &army->userCorps : nullptr);
    // Looked up anew at each change, since job_id may have changed with the record.
    p_job = Rows<GuildWarCorpsJob>()[job_id()];
}
void UserHistoryData::OnModified(DataTables& tables) { JoinUser(tables, *this, user, &UserData::histories); }
void UserSiegeWeaponData::OnModified(DataTables& tables) {
    JoinUser(tables, *this, user, &UserData::siegeWeapons);
    p_siegeWeapon = Rows<GuildWarSiegeWeapon>()[p_siege_weapon()];
}
void UserStatsData::OnModified(DataTables& tables) { JoinUser(tables, *this, user, &UserData::stats); }
void UserTradingPostData::OnModified(DataTables& tables) {
    JoinUser(tables, *this, user, &UserData::tradingPost);
}

}  // namespace GuildWar
