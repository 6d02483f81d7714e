// The way to the server for everything about guilds, and the player's own membership.
//
//     const Reply reply = co_await GuildManager::ApplyGuild(guild.info.guildId);
//     if (!reply.success()) co_return;
//
// A request is on its way as soon as it is called; whoever only wants it sent needn't wait. When it returns,
// the reply has been taken over into the records (guild_data.h), and the player has been told why it was
// refused.
#pragma once

#include "guild/guild_data.h"
#include "net/http_request.h"

struct GuildWeeklyMission;

namespace GuildManager {

using Answer = engine::RoutineOf<Reply>;

// ---- The player

GuildMember* myInfo();  // none until the server has told
bool isGuildMember();
std::uint64_t myGuildId();  // 0 outside of guilds
GuildInfo& myGuild();       // only means something to members
bool isApplicant();
std::uint64_t appliedGuildId();
int guildPoint();
int guildMoney();
bool isAbleCreateGuild();  // by level
void CountJoining();       // for achievements and missions: the player is in a guild now
// The preference that remembers which level of the guild the player has seen. It ends with the membership.
std::string SeenLevelKey();

// ---- Notices. The records tell of their own changes.

// Somebody who tells the player in another way sets the flag.
inline engine::Event<const std::string&, bool&> OnGuildError;

// ---- Requests

// Equal requests that are on their way have one reply. "About" says whose lists come back, should they be
// empty.
Answer SendHttpRequest(std::string_view path, RequestArguments arguments = {}, RequestOptions options = {},
                       std::uint64_t aboutGuild = 0);
// For replies of requests that were sent by themselves.
void OnGuildResponse(const Reply& reply, std::uint64_t aboutGuild = 0);

Answer RequestMyGuild(bool showIndicator = true);
Answer RequestMe(bool showIndicator = true);
Answer RequestGuildInfo(std::uint64_t guildId);
Answer UpdatePlayedTime();

// The guilds of these replies, without those that nobody is in.
Answer RequestRecruitingGuildList(EnumData::GuildAcceptType acceptType);
Answer SearchRecruitGuildList(const std::string& searchName);
std::vector<std::shared_ptr<GuildData>> ListedGuilds(const Reply& reply);
// Known ones are answered without asking; nobody is bothered by a failure.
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
// These ask for payment first; a player who doesn't want to pay hasn't decided anything.
Answer CreateGuild(NewGuild guild);
Answer RequestChangeMark(int mark, bool isFree);
Answer RequestChangeName(std::string guildName);
Answer SetJoinConfig(const std::string& recruitMsg, EnumData::GuildAcceptType acceptType, int rankLimit);
Answer ChangeGuildNotice(const std::string& motd);

Answer RequestApplicants();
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
// Nothing is sent when the guild has nothing of it.
Answer PresentItems(int itemId, const std::vector<Present>& presents);
Answer RequestMemberPresentHistory();
Answer GetMyDonateInfo();
Answer DonateGoods(int gold, int silver);
Answer GetShopHistory();
Answer PurchaseItem(int shopId, int amount);

// The first page of a log (0) empties it.
Answer GetPresentLog(int lastSrl);
Answer GetStorageLog(int lastSrl);
Answer GetGuildHistoryLog(int lastSrl);

// Takes the reward of last week's missions, unless that is settled. Ends in every case.
engine::Routine CheckGuildWeeklyMission();

// Calls back with the mission that gives a scenario a fourth stamp, if the guild has one; its missions are
// asked from the server when they aren't known yet.
engine::Routine Request4thStampMission(engine::Callback<void(const GuildWeeklyMission&)> callback);

}  // namespace GuildManager
