// Guilds, as far as the server has told them: the player's own, and others from lists and wars.
#pragma once

#include <map>
#include <memory>

#include "core/singleton.h"
#include "guild/guild_history.h"
#include "guild/guild_member.h"
#include "guild/guild_storage.h"

class GuildInfo {
public:
    void Read(const JsonObject& json);  // from a "guild"

    std::uint64_t guildId = 0, owner = 0;
    std::string name, motd, recruitMsg;  // motd: the guild's notice
    int exp = 0, level = 0, activityPoint = 0, userNum = 0;
    EnumData::GuildAcceptType acceptType = EnumData::GuildAcceptType::never;
    int rankLimit = 0;  // the least level of players who may join
    bool autoApplySiegeWar = false;
    DateTime regDate;

    // The guild's emblem. A rank in the guild war brings an emblem of its own until guildwarRankExpire;
    // oriMarkTextureIndex is the chosen one.
    int markTextureIndex() const;
    int oriMarkTextureIndex = 0;
    int guildwarRank() const;
    DateTime guildwarRankExpire;
    // The town that the guild fights for next.
    int guildwar_adjacent_season_key = 0, guildwar_adjacent_season_detail_key = 0,
        guildwar_adjacent_battleworld_id = 0, guildwar_adjacent_town_id = 0;

private:
    int m_guildwarRank = 0, m_guildwarMark = 0;
};

// The members of a guild. Members who stay keep their record, with all that is known of them.
class GuildMembers {
public:
    using Pointer = std::shared_ptr<GuildMember>;

    // Takes over a list of members; the latest member is the first. Details may come with the list.
    void Read(const json::array& members, const json::array& details);
    void ReadApplicants(const json::array& applicants, const json::array& details);
    void ReadDetails(const json::array& details);
    void ReadCompetitionInfos(const json::array& infos);
    engine::Event<> deserializeCallback, deserializeCompetitionInfoCallback;

    GuildMember* operator[](std::uint64_t uid) const;  // none for players who aren't members
    void Regist(Pointer member);                       // replaces the member's record
    void Clear() { m_all.clear(); }
    int size() const { return static_cast<int>(m_all.size()); }
    auto begin() const { return m_all.begin(); }
    auto end() const { return m_all.end(); }
    int CountJob(GuildMember::Job job) const;
    bool needDetailInfo() const;  // a member's name isn't known yet

private:
    void Take(const json::array& told, void (GuildMember::*read)(const JsonObject&));
    std::vector<Pointer> m_all;
};

class GuildSiegeWar;

class GuildData {
public:
    GuildData();
    ~GuildData();
    GuildData(const GuildData&) = delete;

    GuildInfo info;
    GuildMembers members;
    std::vector<GuildDonation> donations;

    // Takes over members and their details, which stand beside "guild" or in it.
    void ReadMembers(const JsonObject& json);
    // The member with that id, or none. Ids up to 10000 are the computer's soldiers in sieges, who are made
    // when asked for.
    GuildMember* GetMember(std::uint64_t uid);
    // All who can be sent to defend the castle: members, and then the computer's soldiers.
    std::vector<GuildMembers::Pointer> GetHasDefenceDeckMembers() const;
    engine::Event<> deserializeCallback;

    GuildSiegeWar& siegeWar() { return *m_siegeWar; }  // see guild/siege/guild_siege_war.h

protected:
    void ClearSiegeWar();

private:
    GuildMembers m_npcs;
    std::unique_ptr<GuildSiegeWar> m_siegeWar;
};

// The player's guild. For a player without a guild it is empty, or still shows the former one.
class MyGuildData : public GuildData {
public:
    static MyGuildData& instance();

    // Takes over the guild's data from a reply's packet. Each reply raises deserializeCallback.
    void Read(const JsonObject& packet);

    std::shared_ptr<GuildMember> myInfo;  // none until the server has told it
    engine::Event<> deserializeMeCallback;

    GuildMembers applicants;
    GuildStorage storage;
    std::map<int, int> storeHistories;  // how much the player has bought of each GuildShops id
    engine::Event<> deserializeStoreHistories;
    GuildPresentHistories presentHistories, storageHistories;
    GuildHistories histories;
    std::vector<GuildSupportLog> supportLogs;

    // Whether the player may take the place of a commander who hasn't played for long.
    bool canSucceedToMaster() const;

private:
    void ReadGuild(const JsonObject& json);
    void ReadMe(const JsonObject& json);
};

// A player's guild, and the player as its member; both are none for players without a guild.
struct GuildSummary {
    std::shared_ptr<GuildData> guild;
    std::shared_ptr<GuildMember> member;
};

class GuildDataSet : public Singleton<GuildDataSet> {
public:
    // None for an unknown guild.
    std::shared_ptr<GuildData> operator[](std::uint64_t guildId) const;
    // Takes over a guild's object, with the members that it may contain. Returns none for an object without
    // an id.
    std::shared_ptr<GuildData> AddGuildInfo(const JsonObject& json);

    const std::shared_ptr<MyGuildData> mine = std::make_shared<MyGuildData>();
    std::map<std::uint64_t, GuildSummary> summaries;  // by the player's id

private:
    std::map<std::uint64_t, std::shared_ptr<GuildData>> m_others;
};
