// Guilds, as far as the server has told of them: the player's own, and others out of lists and wars.
#pragma once

#include <map>
#include <memory>

#include "core/singleton.h"
#include "guild/guild_history.h"
#include "guild/guild_member.h"
#include "guild/guild_storage.h"

class GuildInfo {
public:
    void Read(const JsonObject& json);  // of a "guild"

    std::uint64_t guildId = 0, owner = 0;
    std::string name, motd, recruitMsg;  // motd: the notice
    int exp = 0, level = 0, activityPoint = 0, userNum = 0;
    EnumData::GuildAcceptType acceptType = EnumData::GuildAcceptType::never;
    int rankLimit = 0;  // the least level of players who may join
    bool autoApplySiegeWar = false;
    DateTime regDate;

    // A rank in the guild war brings an emblem of its own, for a time.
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

// Whoever stays keeps the record, with all that was learnt of that member.
class GuildMembers {
public:
    using Pointer = std::shared_ptr<GuildMember>;

    // The latest stands first. Details may come with them.
    void Read(const json::array& members, const json::array& details);
    void ReadApplicants(const json::array& applicants, const json::array& details);
    void ReadDetails(const json::array& details);
    void ReadCompetitionInfos(const json::array& infos);
    engine::Event<> deserializeCallback, deserializeCompetitionInfoCallback;

    GuildMember* operator[](std::uint64_t uid) const;  // none for somebody else
    void Regist(Pointer member);                       // in place of the record that there is
    void Clear() { m_all.clear(); }
    int size() const { return static_cast<int>(m_all.size()); }
    auto begin() const { return m_all.begin(); }
    auto end() const { return m_all.end(); }
    int CountJob(GuildMember::Job job) const;
    bool needDetailInfo() const;  // somebody has no name yet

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

    // What stands beside "guild", or in it: members, and what is known of them.
    void ReadMembers(const JsonObject& json);
    // Ids up to 10000 are the computer's soldiers in sieges, who are there when asked for.
    GuildMember* GetMember(std::uint64_t uid);
    // Who can be sent to defend the castle: members, and then the computer's soldiers.
    std::vector<GuildMembers::Pointer> GetHasDefenceDeckMembers() const;
    engine::Event<> deserializeCallback;

    GuildSiegeWar& siegeWar() { return *m_siegeWar; }  // guild/siege/guild_siege_war.h

protected:
    void ClearSiegeWar();

private:
    GuildMembers m_npcs;
    std::unique_ptr<GuildSiegeWar> m_siegeWar;
};

// The player's guild. When the player has none, it is empty, or still what it was.
class MyGuildData : public GuildData {
public:
    static MyGuildData& instance();

    // Takes over whatever a reply's packet tells of it. deserializeCallback hears of every reply.
    void Read(const JsonObject& packet);

    std::shared_ptr<GuildMember> myInfo;  // none until the server has told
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

// What is known of a player's guild; neither for somebody without one.
struct GuildSummary {
    std::shared_ptr<GuildData> guild;
    std::shared_ptr<GuildMember> member;
};

class GuildDataSet : public Singleton<GuildDataSet> {
public:
    // None for a guild that nobody has told of.
    std::shared_ptr<GuildData> operator[](std::uint64_t guildId) const;
    // Takes over a guild's object, with the members that it may hold; none without an id.
    std::shared_ptr<GuildData> AddGuildInfo(const JsonObject& json);

    const std::shared_ptr<MyGuildData> mine = std::make_shared<MyGuildData>();
    std::map<std::uint64_t, GuildSummary> summaries;  // by player

private:
    std::map<std::uint64_t, std::shared_ptr<GuildData>> m_others;
};
