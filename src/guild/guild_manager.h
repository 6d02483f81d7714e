// Sends all requests about guilds, and knows the player's own membership.
//
//     const Reply reply = co_await GuildManager::ApplyGuild(guild.info.guildId);
//     if (!reply.success()) co_return;
//
// A request is sent as soon as its function is called; awaiting it is optional. When it returns, the reply
// has been taken over into the records (guild_data.h), and after a refusal the player has been told why.
#pragma once

#include "guild/guild_data.h"
#include "net/http_request.h"

struct GuildWeeklyMission;

namespace GuildManager {

using Answer = engine::RoutineOf<Reply>;

// ---- The player

GuildMember* myInfo();  // none until the server has told it
bool isGuildMember();
std::uint64_t myGuildId();  // 0 outside of guilds
GuildInfo& myGuild();       // empty, or out of date, for players without a guild
bool isApplicant();
std::uint64_t appliedGuildId();
int guildPoint();
int guildMoney();
bool isAbleCreateGuild();  // the player's level allows it
void CountJoining();       // call this when the player has joined a guild: for achievements and missions
// The name of the preference that remembers which level of the guild the player has seen. It is deleted when
// the membership ends.
std::string SeenLevelKey();

// ---- Notices. The records tell of their own changes.

// Raised for a refusal. A listener that tells the player in another way sets the flag.
inline engine::Event<const std::string&, bool&> OnGuildError;

// ---- Requests

// Sends a request; equal ones that are on their way share one reply. `aboutGuild` names the guild to which
// empty lists of the reply belong.
Answer SendHttpRequest(std::string_view path, RequestArguments arguments = {}, RequestOptions options = {},
                       std::uint64_t aboutGuild = 0);
// Call this for replies to requests that were sent in another way.
void OnGuildResponse(const Reply& reply, std::uint64_t aboutGuild = 0);
constexpr std::string_view notInGuild = "guild_err_not_in_guild";  // the refusal that tells expelled players
// Call this when a server that has other refusals tells that the player has been expelled.
void EndMembership();

Answer RequestMyGuild(bool showIndicator = true);
Answer RequestMe(bool showIndicator = true);
Answer RequestGuildInfo(std::uint64_t guildId);
Answer UpdatePlayedTime();

// The guilds of these replies, without those that have no members.
Answer RequestRecruitingGuildList(EnumData::GuildAcceptType acceptType);
Answer SearchRecruitGuildList(const std::string& searchName);
std::vector<std::shared_ptr<GuildData>> ListedGuilds(const Reply& reply);
// A known summary is returned without a request; the player doesn't hear of a failure.
engine::RoutineOf<GuildSummary> RequestGuildSummary(std::uint64_t uid);

Answer ApplyGuild(std::uint64_t guildId);
Answer CancelApplyGuild();
Answer Leave();
Answer DismissGuild();
Answer RequestSucceedToMaster();

struct NewGuild {
    std::string name, recruitMsg;
    EnumData::GuildAcceptType acceptType = EnumData::GuildAcceptType::auto_;
    int mark = 1, rankLimit = 0;
};
// CreateGuild, RequestChangeMark and RequestChangeName ask for payment first. A player who doesn't want to
// pay can choose again.
Answer CreateGuild(NewGuild guild);
Answer RequestChangeMark(int mark, bool isFree);
Answer RequestChangeName(std::string guildName);
Answer SetJoinConfig(const std::string& recruitMsg, EnumData::GuildAcceptType acceptType, int rankLimit);
Answer ChangeGuildNotice(const std::string& motd);

Answer RequestApplicants(bool showIndicator = true);
Answer ProcessApplicant(std::uint64_t applicant, bool accept);
Answer GetGuildMember(std::uint64_t guildId);
Answer GetGuildMembersDetail(std::uint64_t guildId);
Answer ChangeMemberJob(std::uint64_t uid, EnumData::GuildJopType job);
Answer KickMember(std::uint64_t uid);
Answer GetGuildCompetitionRanking(std::uint64_t guildId);

Answer RequestGuildMissions(bool showIndicator = true);
Answer RequestBeforeWeekMissionInfo();
Answer RequestMissionReward();

Answer GetGuildStorage();
struct Present {
    std::uint64_t member;
    int amount;
};
// Hands out presents. Nothing is sent when the guild doesn't have the item.
Answer PresentItems(int itemId, const std::vector<Present>& presents);
Answer RequestMemberPresentHistory();
Answer GetMyDonateInfo();
Answer DonateGoods(int gold, int silver);
Answer GetShopHistory();
Answer PurchaseItem(int shopId, int amount);

// Asking for the first page of a log (0) empties the known log.
Answer GetPresentLog(int lastSrl);
Answer GetStorageLog(int lastSrl);
Answer GetGuildHistoryLog(int lastSrl);

// Takes the reward of last week's missions, unless it is settled already. The routine always ends.
engine::Routine CheckGuildWeeklyMission();

// Calls back with the mission that gives a scenario a fourth stamp, if the guild has one. The guild's
// missions are asked for when they aren't known yet.
engine::Routine Request4thStampMission(engine::Callback<void(const GuildWeeklyMission&)> callback);

}  // namespace GuildManager
