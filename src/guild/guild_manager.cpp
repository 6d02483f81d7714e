/*
 * Sends the guild's requests and takes the replies over into GuildDataSet and MyGuildData. Most
 * requests go through SendHttpRequest to Send, whose callback hands the reply to OnGuildResponse;
 * that calls Deserialize for data and ProcessGuildError for an error type. Whoever awaits a
 * request goes on only after this, and so finds the data already updated. Requests that cost gold
 * first wait for the player's consent to the payment. The reply to the login takes the same path,
 * and an open application is followed up by asking the server again each minute.
 */
#include "guild/guild_manager.h"

#include "core/client_const.h"
#include "core/looks/sprites_lib.h"
#include "core/texts/localization.h"
#include "core/texts/number_util.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "engine/drawing/text.h"
#include "guild/guild_errors.h"
#include "guild/siege/guild_siege_war.h"
#include "guild/siege/guild_siege_war_manager.h"
#include "net/login_steps.h"
#include "net/plugin_manager.h"
#include "player/goods/goods.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_achievements.h"
#include "player/my_user_data.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"

using EnumData::GoodsType;
using EnumData::GuildAcceptType;
using Office = GuildMember::Job;

namespace GuildManager {

namespace {

// The enumerator's number picks the letter: 0 gives "a", 1 "r" and 2 "n". A new enumerator needs a
// letter at its place in this string.
std::string LetterOf(GuildAcceptType type) { return std::string(1, "arn"[ToInt(type)]); }
// The emblem travels as JSON inside a string: mark 7 becomes {"atlas":"","sprite":7}.
std::string EmblemText(int mark) { return R"({"atlas":"","sprite":)" + std::to_string(mark) + "}"; }
RequestOptions Quiet() { return {.showNetworkIndicator = false}; }

// A request that is on its way. All who wait for it go on when the reply has been taken over.
struct Asked {
    Reply reply;
    bool isOver = false;
};
// Requests on their way, by path and arguments. The pointers are weak, so an entry here doesn't
// keep a request alive; the callback and the waiting coroutines do.
std::map<std::string, std::weak_ptr<Asked>> asked;

// Takes the pointer by value, so the coroutine itself keeps the request alive until it has copied
// the reply.
Answer WaitFor(std::shared_ptr<Asked> request) {
    co_await engine::Until([&request] { return request->isOver; });
    co_return request->reply;
}
// If the same request is already on its way, nothing is sent and the caller shares the first one's
// reply. The later caller's options and read are then dropped, and only the first caller's read
// takes the data over.
Answer Send(std::string_view path, RequestArguments arguments, RequestOptions options,
            std::function<void(const Reply&)> read) {
    std::string key(path);
    // The key is the path followed by the argument values, each after a line break. Kicking uid 42
    // and kicking uid 43 are thus two requests, but a double click on the same member is one.
    for (const RequestArgument& argument : arguments) (key += '\n') += argument.json;
    // The lookup creates an empty entry for a new key. Locking that, or one whose request is gone,
    // gives null, and a new request is made.
    if (const auto request = asked[key].lock()) return WaitFor(request);
    const auto request = std::make_shared<Asked>();
    asked[key] = request;
    HttpRequest::Send(
        path, std::move(arguments),
        [request, key, read = std::move(read)](const Reply& reply) {
            // Removed before read runs, so that the same request made from within read is sent
            // anew instead of joining this finished one.
            asked.erase(key);
            // Guarded so that the lines below run even if the data can't be read. The waiting
            // callers then get a default Reply in place of the one received.
            const bool isRead = engine::Guard(key, [&] { read(reply); });
            request->reply = isRead ? reply : Reply();
            // Set last, because waiting coroutines go on as soon as they see it and copy the
            // reply.
            request->isOver = true;
        },
        std::move(options));
    return WaitFor(request);
}
// Stands in for a request that isn't worth sending, so that callers can await it like the others.
Answer Nothing() { co_return Reply::Dropped(); }

// Shows the price and tells whether the player agreed to pay. In text, {0} becomes the name of the
// goods and {1} the cost. Callers send their request only after true.
engine::RoutineOf<bool> WaitForGold(const char* title, const char* text, const char* button, int cost,
                                    engine::Callback<void(PanelPopup2Buttons&)> fill = {}) {
    const std::string gold = Localization::Get(Util::GetGoodsTypeName(GoodsType::Gold));
    co_return co_await ConsumingGoodsPopupController::WaitForPayment(
        {.title = title,
         .text = {text, gold, Util::Commify(cost)},
         .button = button,
         .fill = std::move(fill)},
        {{GoodsType::Gold, cost}});
}

void ProcessGuildError(const std::string& errorType) {
    bool isHandled = false;
    // Listeners come first and can set isHandled to suppress the general message. They are called
    // before EndMembership, so for notInGuild they still find the player's old membership.
    OnGuildError.Raise(errorType, isHandled);
    // Done even if a listener has handled the error, since isHandled only concerns the message.
    if (errorType == notInGuild) EndMembership();
    if (isHandled) return;
    if (const std::string message = GetGuildErrorMsg(errorType); !message.empty())
        PanelPopupCenterText::Show(message, 2);
}

// The guild to which a list belongs: that of its first entry.
GuildData* OwnerOf(const json::array& list, std::uint64_t aboutGuild) {
    // An empty list names no guild, so the guild the request was about is used. This is how an
    // empty list of applicants still reaches the player's own guild.
    const std::uint64_t id =
        list.empty() ? aboutGuild : JsonObject(list[0]).Get("guild_id", std::uint64_t{0});
    return GuildDataSet::instance()[id].get();
}

// Reads one kind of deck and puts it into the field of GuildMember that place points to. The deck
// itself names its guild and player; if either isn't known yet, the deck is dropped, so members
// must be read first.
template <class Deck>
void ReadSiegeDeck(const JsonObject& packet, const char* key, std::shared_ptr<Deck> GuildMember::*place) {
    if (!packet.Find(key)) return;
    const auto deck = std::make_shared<Deck>();
    deck->Read(packet.Object(key));
    const auto guild = GuildDataSet::instance()[deck->guildId];
    if (GuildMember* const member = guild ? guild->GetMember(deck->userId) : nullptr) member->*place = deck;
}
void ReadSiege(const JsonObject& packet) {
    ReadSiegeDeck(packet, "guild_support_deck", &GuildMember::supportDeck);
    ReadSiegeDeck(packet, "guild_siegewar_attack_deck", &GuildMember::siegeWarAttackDeck);
    const JsonObject siege = packet.Object("guild_siegewar");
    if (const auto guild = GuildDataSet::instance()[siege.Get("guild_id", std::uint64_t{0})])
        guild->siegeWar().Read(siege);
    const json::value* const wars = packet.Find("wars");
    // Wraps the plain list in the form of a change: [a, b] becomes {"wars":{"upserted":[a, b]}}.
    if (wars && wars->is_array())  // only the league's own data tell them as changes
        SiegeWar().league.wars.Deserialize(json::object{{"wars", {{"upserted", *wars}}}});
}

// Asks the server once a minute whether the commander has admitted the player.
engine::Routine WaitForAdmission() {
    constexpr float interval = 60;
    while (isApplicant()) {
        co_await engine::RealSeconds(interval);
        // Asked again after the pause, since the application may have been withdrawn or answered
        // meanwhile. The reply goes through Deserialize, where FollowApplication greets the new
        // member; the loop then ends by its condition.
        if (isApplicant()) co_await RequestMe(false);
    }
}
// Compares the player's state before and after a packet. Only the step from applicant to member is
// greeted, so a player who is a member at login isn't welcomed again.
void FollowApplication(bool wasApplicant) {
    // One handle for all calls, so the packets that arrive while the player waits don't each start
    // another routine.
    static engine::RoutineHandle waiting;
    if (isApplicant() && !waiting.IsRunning())
        waiting = GuildDataSet::instance().StartRoutine(WaitForAdmission());
    if (!wasApplicant || !isGuildMember()) return;
    PanelPopupCenterText::Show({"[{0}]연합에 가입하였습니다.", text::AsWritten(myGuild().name)}, 2);
    CountJoining();
}

// Spreads a packet over the guild data, in an order that counts: guilds before their members,
// members before their decks. The aboutGuild argument names the guild of the request, for packets
// that don't tell it themselves.
void Deserialize(const JsonObject& packet, std::uint64_t aboutGuild) {
    GuildDataSet& guilds = GuildDataSet::instance();
    MyGuildData& mine = *guilds.mine;
    // Noted before mine.Read overwrites the player's data; the checks at the end need the old
    // state.
    const bool wasApplicant = isApplicant(), wasMember = isGuildMember();
    for (const char* const list : {"guild_list", "guilds"})
        for (const json::value& guild : packet.Array(list)) guilds.AddGuildInfo(guild);
    mine.Read(packet);
    // Outside a guild the stored level is forgotten, so that it isn't taken for the level of the
    // next guild.
    if (myInfo() && !isGuildMember()) engine::Stored().DeleteKey(SeenLevelKey());
    // A list of members belongs to the guild its first entry names. Without such a list, the
    // packet goes to the guild asked about, or else to the player's own: with aboutGuild 7 it is
    // guild 7, with 0 it is myGuildId().
    if (const json::value* const members = packet.Find("guild_members")) {
        if (GuildData* const guild = OwnerOf(AsList(*members), aboutGuild)) guild->ReadMembers(packet);
    } else if (const auto guild = guilds[aboutGuild != 0 ? aboutGuild : myGuildId()]) {
        guild->ReadMembers(packet);
    }
    // Applicants are kept for the player's own guild only, and a list for another one is passed
    // over.
    if (const json::value* const applicants = packet.Find("applicants"))
        if (isGuildMember() && OwnerOf(AsList(*applicants), aboutGuild) == &mine)
            mine.applicants.ReadApplicants(AsList(*applicants), packet.Array("applicant_details"));
    // Comes after the members, because ReadSiegeDeck attaches decks to members it can find.
    ReadSiege(packet);
    if (const JsonObject war = packet.Object("guild_war"); war.Find("guildInfoList"))
        for (const json::value& guild : war.Array("guildInfoList")) guilds.AddGuildInfo(guild);
    // Comes late because the greeting shows the guild's name, which this packet may have brought.
    FollowApplication(wasApplicant);
    // Reached when this packet itself ended the membership, such as after a kick. LeaveBy and
    // EndMembership change the office beforehand, so wasMember is already false for them.
    if (wasMember && !isGuildMember()) PanelPopupCenterText::Show(GetGuildErrorMsg(notInGuild), 2);
}
// Players who leave by their own choice aren't told that they have no guild.
Answer LeaveBy(const char* path) {
    return Send(path, {}, {}, [](const Reply& reply) {
        // Must come before OnGuildResponse: Deserialize then sees a player who wasn't a member and
        // shows no message.
        if (GuildMember* const me = myInfo(); me && reply.success()) me->guildJob = Office::Independent;
        OnGuildResponse(reply);
    });
}

// Registers the step while the program's static objects are set up; the constant exists only to
// make that call happen. When the step runs, the login's reply is read like any guild reply.
const bool readsGuild = Steps<LoginStep>::Fill(LoginStep::readGuild, [] {
    OnGuildResponse(loginReply);
    if (isGuildMember())
        Mine().achievements->OnUpdateAchievement(EnumData::AchievementCheckType::JOIN_GUILD, 0, 1, true);
});

}  // namespace

// ---- The player

GuildMember* myInfo() { return MyGuildData::instance().myInfo.get(); }
// myInfo is null as long as no data about the player have been read, hence the check here and in
// the functions below.
bool isGuildMember() { return myInfo() && myInfo()->isGuildMember(); }
// An applicant's guildId is that of the guild applied to, so it may only count as the player's own
// after the check for membership.
std::uint64_t myGuildId() { return isGuildMember() ? myInfo()->guildId : 0; }
// Returned without a check for membership, so callers for whom that matters ask isGuildMember
// first.
GuildInfo& myGuild() { return MyGuildData::instance().info; }
bool isApplicant() { return myInfo() && myInfo()->isApplicant(); }
// The counterpart of myGuildId: it reads the same field, but only while the application is open.
std::uint64_t appliedGuildId() { return isApplicant() ? myInfo()->guildId : 0; }
int guildPoint() { return isGuildMember() ? myInfo()->guildPoint : 0; }
int guildMoney() {
    // The guild's money is kept in the storage under its goods type, like an item. No entry means
    // 0.
    const GuildItem* const money = MyGuildData::instance().storage[ToInt(GoodsType::GuildMoney)];
    return money ? money->amount : 0;
}
// Has the uid in it so that players on one device don't share a level: uid 42 gives
// "GuildLevel_42".
std::string SeenLevelKey() { return "GuildLevel_" + std::to_string(Mine().info->uid); }
void CountJoining() {
    Mine().achievements->OnUpdateAchievement(EnumData::AchievementCheckType::JOIN_GUILD, 0, 1, true);
    CommonMissionsDistribution::CheckMissions();
    GuildSiegeWar::SetSiegeWarDefaultDeck();
}
bool isAbleCreateGuild() { return Mine().info->level() >= ClientConst::GuildMasterMinRank; }

// ---- Requests

Answer SendHttpRequest(std::string_view path, RequestArguments arguments, RequestOptions options,
                       std::uint64_t aboutGuild) {
    // The callback carries aboutGuild along, since a reply may have an empty list or name no
    // guild.
    return Send(path, std::move(arguments), std::move(options),
                [aboutGuild](const Reply& reply) { OnGuildResponse(reply, aboutGuild); });
}

// Data come first, then the error. A successful reply can also carry an errorType, and then both
// steps run.
void OnGuildResponse(const Reply& reply, std::uint64_t aboutGuild) {
    if (reply.success()) Deserialize(reply.packet(), aboutGuild);
    if (reply.failed() || reply.body().Find("errorType"))
        if (const std::string errorType = reply.errorType(); !errorType.empty()) ProcessGuildError(errorType);
}

// Does nothing for a player who isn't a member, so repeated notInGuild errors raise the callback
// only once.
void EndMembership() {
    GuildMember* const me = myInfo();
    if (!me || !me->isGuildMember()) return;
    me->guildJob = Office::Independent;
    // Raised after the office has changed, so that listeners read the new state.
    MyGuildData::instance().deserializeMeCallback.Raise();
}

Answer RequestMyGuild(bool showIndicator) {
    return SendHttpRequest("/guild/get", {}, {.showNetworkIndicator = showIndicator});
}
Answer RequestMe(bool showIndicator) {
    return SendHttpRequest("/guild/get_me", {}, {.showNetworkIndicator = showIndicator});
}
// The id is given twice: as an argument for the server, and as aboutGuild for reading the reply.
Answer RequestGuildInfo(std::uint64_t guildId) {
    return SendHttpRequest("/guildSiegeWar/getInfo", {{"guild_id", guildId}}, {}, guildId);
}
Answer UpdatePlayedTime() { return SendHttpRequest("/guild/update_last_play_time", {}, Quiet()); }

Answer RequestRecruitingGuildList(GuildAcceptType acceptType) {
    return SendHttpRequest("/guild/get_guild_list", {{"accept_type", LetterOf(acceptType)}});
}
Answer SearchRecruitGuildList(const std::string& searchName) {
    return SendHttpRequest("/guild/search", {{"pattern", searchName}});
}
// Takes the ids and their order from the reply but the guilds from GuildDataSet, so it needs a
// reply that OnGuildResponse has already read. Guilds without members are left out.
std::vector<std::shared_ptr<GuildData>> ListedGuilds(const Reply& reply) {
    std::vector<std::shared_ptr<GuildData>> listed;
    const JsonObject packet = reply.packet();
    for (const json::value& json : packet.Array(packet.Find("guild_list") ? "guild_list" : "guilds")) {
        const auto guild = GuildDataSet::instance()[JsonObject(json).Get("guild_id", std::uint64_t{0})];
        if (guild && guild->info.userNum != 0) listed.push_back(guild);
    }
    return listed;
}

// The player's own summary comes from the data at hand, and one asked for earlier from summaries.
// Only otherwise is a request sent. A default GuildSummary stands for both no guild and no answer.
engine::RoutineOf<GuildSummary> RequestGuildSummary(std::uint64_t uid) {
    if (const GuildMember* const me = myInfo(); me && me->uid == uid) {
        const auto& mine = GuildDataSet::instance().mine;
        // An applicant ends here too, as the guild applied to isn't yet the player's.
        if (!me->isGuildMember()) co_return GuildSummary();
        co_return GuildSummary{mine, mine->myInfo};
    }
    // Returns a copy, so the result doesn't depend on the map staying unchanged.
    const auto find = [uid] {
        const auto& known = GuildDataSet::instance().summaries;
        const auto found = known.find(uid);
        return found == known.end() ? std::nullopt : std::optional(found->second);
    };
    if (const auto known = find()) co_return *known;
    // The summary tells that player's guild in the same form as the player's own.
    co_await Send("/guild/getGuildSummary", {{"user_id", uid}},
                  {.showNetworkIndicator = false, .disableRetryPopup = true}, [uid](const Reply& reply) {
                      // Nothing is stored after a failure, so the next call asks the server again.
                      if (!reply.success()) return;
                      GuildDataSet& guilds = GuildDataSet::instance();
                      GuildSummary summary;
                      summary.guild = guilds.AddGuildInfo(reply.packet().Object("guild"));
                      // If the reply has no member, summary.member stays null, and that summary is
                      // remembered as well.
                      if (reply.packet().Find("member")) {
                          summary.member = std::make_shared<GuildMember>();
                          summary.member->Read(reply.packet().Object("member"));
                      }
                      guilds.summaries[uid] = std::move(summary);
                  });
    co_return find().value_or(GuildSummary());
}

Answer ApplyGuild(std::uint64_t guildId) { return SendHttpRequest("/guild/apply", {{"guild_id", guildId}}); }
Answer CancelApplyGuild() { return SendHttpRequest("/guild/cancel_apply"); }
Answer Leave() { return LeaveBy("/guild/leave"); }
Answer RequestSucceedToMaster() {
    return SendHttpRequest("/guild/succeed_guild_master",
                           {{"ownerId", myGuild().owner}, {"guildId", myGuildId()}});
}
Answer DismissGuild() {
    // LeaveBy has already run the general error handling when this returns; the reasons below are
    // shown in a popup of their own, which the player has to confirm.
    Reply reply = co_await LeaveBy("/guild/break");
    constexpr std::pair<std::string_view, const char*> reasons[] = {
        {"guildwar_attend", "연합전에 참가 중일 때에는 연합을 해체할 수 없습니다."},
        {"guildwar_town",
         "연합전에서 차지한 거점이 있어 연합을 해체할 수 없습니다.\n먼저 거점을 모두 포기해 주세요."},
        {"gswar_in_league",
         "공방전에 참가 중이어서 연합을 해체할 수 없습니다.\n자동 참가를 해제하고 시즌이 끝난 뒤에 다시 "
         "시도해 주세요."}};
    for (const auto& [error, reason] : reasons)
        if (reply.errorType() == error) PanelPopup1BtnConfirm::ShowPopup("알림", reason);
    co_return reply;
}

// Takes the guild by value, because the coroutine still needs it after waiting for the player,
// when the caller's object may be gone.
Answer CreateGuild(NewGuild guild) {
    constexpr int cost = ClientConst::GuildCreationCost;
    // Dresses the payment popup as a preview of the new guild, with its name and mark. It captures
    // its own copy of guild.
    const auto fill = [guild](PanelPopup2Buttons& popup) {
        popup.SetPurchase("창설", {GoodsType::Gold, cost});
        popup.SetCancel("취소");
        popup.SetGuild(guild.name, SpritesLib::GetGuildMarkTexture(guild.mark), 0);
    };
    if (!co_await WaitForGold("연합 창설", "{0}을(를) {1}개 사용하여 연합을 창설하시겠습니까?", "창설", cost,
                              fill))
        co_return Reply::Dropped();
    Reply reply = co_await SendHttpRequest("/guild/create", {{"guild_name", guild.name},
                                                             {"accept_type", LetterOf(guild.acceptType)},
                                                             {"recruit_msg", guild.recruitMsg},
                                                             {"emblem", EmblemText(guild.mark)},
                                                             {"rankLimit", guild.rankLimit}});
    // The spending is recorded only once the server has created the guild, not when the player
    // agrees to pay.
    if (reply.success()) PluginManager::TrackCommodity(GoodsType::Gold, "연합 창설", cost, true);
    co_return reply;
}
Answer RequestChangeMark(int mark, bool isFree) {
    // A free mark still asks for confirmation, with a cost of 0, and is then recorded with that 0.
    const int cost = isFree ? 0 : ClientConst::GuildMarkCost;
    if (!co_await WaitForGold("문장 변경",
                              "{0}을(를) {1}개 사용하여 연합 문장을 변경할 수 있습니다.\n변경하시겠습니까?",
                              "변경", cost))
        co_return Reply::Dropped();
    Reply reply = co_await SendHttpRequest("/guild/set_emblem", {{"emblem", EmblemText(mark)}});
    if (reply.success()) PluginManager::TrackCommodity(GoodsType::Gold, "연합문장 변경", cost, true);
    co_return reply;
}
// Takes the name by value, so it outlives the wait for the player's consent. Declining gives
// Reply::Dropped() and sends nothing.
Answer RequestChangeName(std::string guildName) {
    if (!co_await WaitForGold("연합명 변경",
                              "{0}을(를) {1}개 사용하여 연합 이름을 변경할 수 있습니다.\n변경하시겠습니까?",
                              "변경", ClientConst::GuildNameCost))
        co_return Reply::Dropped();
    co_return co_await SendHttpRequest("/guild/set_name", {{"guild_name", guildName}});
}
Answer SetJoinConfig(const std::string& recruitMsg, GuildAcceptType acceptType, int rankLimit) {
    return SendHttpRequest(
        "/guild/set_join_config",
        {{"recruit_msg", recruitMsg}, {"accept_type", LetterOf(acceptType)}, {"rank_limit", rankLimit}});
}
Answer ChangeGuildNotice(const std::string& motd) {
    return SendHttpRequest("/guild/set_motd", {{"motd", motd}});
}

// Names the player's own guild as aboutGuild. Without it, an empty list couldn't be assigned, and
// applicants already dealt with would stay on view.
Answer RequestApplicants(bool showIndicator) {
    return SendHttpRequest("/guild/get_applicants", {}, {.showNetworkIndicator = showIndicator}, myGuildId());
}
Answer ProcessApplicant(std::uint64_t applicant, bool accept) {
    return SendHttpRequest("/guild/process_applicant",
                           {{"applicant", applicant}, {"accept", accept ? "Y" : "N"}}, {}, myGuildId());
}
Answer GetGuildMember(std::uint64_t guildId) {
    return SendHttpRequest("/guild/get_guild_members", {{"guild_id", guildId}}, {}, guildId);
}
Answer GetGuildMembersDetail(std::uint64_t guildId) {
    return SendHttpRequest("/guild/get_guild_member_details", {{"guild_id", guildId}}, {}, guildId);
}
// The values of Office are character codes, so the cast yields the single letter that is sent.
Answer ChangeMemberJob(std::uint64_t uid, Office job) {
    return SendHttpRequest("/guild/change_member_job",
                           {{"member_id", uid}, {"target_guild_job", std::string(1, static_cast<char>(job))}},
                           {}, myGuildId());
}
Answer KickMember(std::uint64_t uid) {
    return SendHttpRequest("/guild/kick", {{"member_id", uid}}, {}, myGuildId());
}
Answer GetGuildCompetitionRanking(std::uint64_t guildId) {
    return SendHttpRequest("/guild/get_guild_competition_ranking", {{"guild_id", guildId}}, {}, guildId);
}

Answer RequestGuildMissions(bool showIndicator) {
    return SendHttpRequest("/guild/get_mission_info", {{"guildId", myGuildId()}},
                           {.showNetworkIndicator = showIndicator});
}
Answer RequestBeforeWeekMissionInfo() {
    return SendHttpRequest("/guild/get_before_week_mission_info", {{"guildId", myGuildId()}});
}
Answer RequestMissionReward() {
    return SendHttpRequest("/guild/request_mission_reward", {{"guildId", myGuildId()}});
}

Answer GetGuildStorage() { return SendHttpRequest("/guild/get_storage", {{"guildId", myGuildId()}}); }
// Sends one item to several members in a single request. If the storage doesn't hold the item,
// nothing is sent.
Answer PresentItems(int itemId, const std::vector<Present>& presents) {
    const GuildItem* const item = MyGuildData::instance().storage[itemId];
    if (!item) return Nothing();
    json::array detail;
    for (const Present& present : presents)
        detail.push_back({{"member_id", present.member}, {"amount", present.amount}});
    // Goods are identified by goods_type alone and go with item_id 0; other items go with their
    // own id.
    const json::value info{{"goods_type", item->goodsType},
                           {"item_id", item->isGoods() ? 0 : item->itemId},
                           {"detail", std::move(detail)}};
    return SendHttpRequest("/guild/present", {{"guildId", myGuildId()}, {"presentInfo", info}});
}
Answer RequestMemberPresentHistory() {
    return SendHttpRequest("/guild/get_present_history", {{"guildId", myGuildId()}});
}
Answer GetMyDonateInfo() {
    if (!myInfo()) return Nothing();
    return SendHttpRequest("/guild/getDonateAmount",
                           {{"user_id", myInfo()->uid}, {"guild_id", myGuild().guildId}});
}
// One of the amounts may be 0, but with both at 0 there is nothing to give and no request is made.
Answer DonateGoods(int gold, int silver) {
    if (!myInfo() || (gold == 0 && silver == 0)) return Nothing();
    return SendHttpRequest(
        "/guild/donate",
        {{"user_id", myInfo()->uid}, {"guild_id", myGuild().guildId}, {"gold", gold}, {"silver", silver}});
}
Answer GetShopHistory() { return SendHttpRequest("/guild/store/get_history"); }
Answer PurchaseItem(int shopId, int amount) {
    return SendHttpRequest("/guild/store/purchase", {{"guild_shop_id", shopId}, {"amount", amount}});
}

// A lastSrl of 0 asks for the first page, so the old log is cleared before the request. For later
// pages, pass the number that deserializeCallback told: after a page ending at 120, send 120.
Answer GetPresentLog(int lastSrl) {
    if (lastSrl == 0) MyGuildData::instance().presentHistories.Clear();
    return SendHttpRequest("/guild/log/get_present_log", {{"guildId", myGuildId()}, {"lastSrl", lastSrl}});
}
Answer GetStorageLog(int lastSrl) {
    if (lastSrl == 0) MyGuildData::instance().storageHistories.Clear();
    return SendHttpRequest("/guild/log/get_storage_log", {{"guildId", myGuildId()}, {"lastSrl", lastSrl}});
}
// Clearing matters most here, because GuildHistories adds to what it holds: days read anew would
// otherwise be appended after the old ones. It also empties the source of leavers' names until
// pages arrive again.
Answer GetGuildHistoryLog(int lastSrl) {
    if (lastSrl == 0) MyGuildData::instance().histories.Clear();
    return SendHttpRequest("/guild/log/get_history_log", {{"guildId", myGuildId()}, {"lastSrl", lastSrl}});
}

}  // namespace GuildManager
