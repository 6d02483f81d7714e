// A player as a member of a guild.
#pragma once

#include <optional>

#include "core/enums/guild.h"
#include "core/json.h"
#include "engine/objects/callback.h"
#include "guild/siege/guild_siege_war_stats.h"

class GuildSiegeWarAttackDeck;
class GuildSiegeWarDefenceDeck;
class GuildSiegeWarDefenceDecks;
class GuildSiegeWarSupportDeck;
struct GuildPresent;

class GuildMember {
public:
    using Job = EnumData::GuildJopType;

    void Read(const JsonObject& json);        // throws when a required member is missing
    void ReadDetail(const JsonObject& json);  // from "guild_members_details"
    void ReadApplicant(const JsonObject& json);
    void ReadDonations(const json::array& donations);
    engine::Event<> deserializeCallback;

    std::uint64_t uid = 0, guildId = 0;
    std::string name;       // the nation's name
    int exp = 0, rank = 0;  // the player's level
    int combatPower = 0;    // known only from the details
    DateTime lastPlayedDate;
    DateTime regDate, updDate, joinDate, leaveDate;
    DateTime freeDate;  // when somebody who has left a guild may join or found another
    int guildPoint = 0, totalContribution = 0, totalActivityPoint = 0;
    int donatedGold = 0, donatedSilver = 0;  // gifts that still count against the limit

    // How much of a present the member may get in all.
    int GetPresentLimit(const GuildPresent& present) const;

    // The computer's soldiers in sieges have ids up to 10000.
    static bool IsNpcId(std::uint64_t uid) { return uid <= 10000; }
    static GuildMember Npc(std::uint64_t uid, std::uint64_t guildId);

    // ---- The office

    Job guildJob = Job::Independent;
    bool isGuildMember() const { return guildId != 0 && !isIndependent() && guildJob != Job::Applicant; }
    bool isApplicant() const { return guildId != 0 && guildJob == Job::Applicant; }
    bool isIndependent() const { return guildId == 0 || guildJob == Job::Independent; }
    bool isCommander() const { return guildId != 0 && guildJob == Job::Commander; }
    bool isNpc() const { return guildId != 0 && guildJob == Job::Npc; }

    // ---- Contributions of this week and of the last one; those of earlier weeks count as 0

    int weeklyContribution() const { return m_contribution.Now(); }
    int beforeWeeklyContribution() const { return m_contribution.Before(); }
    int weeklyRaidRage() const { return m_raidRage.Now(); }
    int beforeWeeklyRaidRage() const { return m_raidRage.Before(); }
    int weeklyActivityPoint() const { return m_activityPoint.Now(); }
    int beforeWeeklyActivityPoint() const { return m_activityPoint.Before(); }
    int weeklyCompetitionPoint() const;  // the weeks of competitions begin on Wednesdays
    int dailyRaidRage() const;

    struct CompetitionUserInfo {
        int tier_grade = 0, rank = 0, point = 0;
        void Read(const JsonObject& json);
    };
    // None until a reply about a competition has told it.
    std::optional<CompetitionUserInfo> competitionUserInfo;
    bool didParticipateCompetition() const { return competitionUserInfo && competitionUserInfo->rank != 0; }

    // ---- Sieges. These members are empty until the server has told of them.

    std::shared_ptr<GuildSiegeWarDefenceDecks> siegeWarDefenceDecks;
    std::shared_ptr<GuildSiegeWarAttackDeck> siegeWarAttackDeck;
    std::shared_ptr<GuildSiegeWarSupportDeck> supportDeck;
    std::optional<GuildSiegeWarUserInfo> siegeWarUserInfo;
    GuildSiegeWarDefenceDeck* GetSiegeWarDefenceDeck(int slot) const;
    bool hasValidAttackEntry() const;  // the heroes for attacks are chosen

    GuildSiegeWarUserStat stat;
    GuildSiegeWarWarStat warStat;
    GuildSiegeWarRankInfo atkInfo, defInfo;  // as the league was last counted
    void ForgetSieges();                     // all of these members are about one guild

    void DeserializeSiegeWarDefenceEtcInfo(const JsonObject& json);
    void DeserializeOneSiegeWarDefenceDeck(const JsonObject& json);

private:
    // A figure with the first day of its week, in digits: 20200309; 0 for none.
    struct Figure {
        int value = 0, week = 0;
    };
    struct WeeklyFigure {
        Figure latest, before;
        int Now() const;
        int Before() const;
    };

    WeeklyFigure m_contribution, m_raidRage, m_activityPoint;
    Figure m_competitionPoint;
    int m_dailyRaidRage = 0;
    DateTime m_rageAddedDate;  // the day of m_dailyRaidRage
};
