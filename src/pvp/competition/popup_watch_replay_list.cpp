/*
 * Lists running matches to watch and finished ones to replay, and lets the player choose whose
 * matches they are. Tabs, filter, tier and refresh all end in Request, which empties the lists and
 * starts Load; Load asks the server, Take reads and sorts the reply, and UpdateUI turns it into
 * rows. Each MatchListItem shows one row and handles its buttons. The filter, nation name and tier
 * of the list are shared by these steps: they choose the server path, the sorting and the
 * headline, so they must be set before Take and UpdateUI run.
 */
#include "pvp/competition/popup_watch_replay_list.h"

#include "core/build.h"
#include "core/central_timer.h"
#include "core/game_time.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/texts/number_util.h"
#include "core/texts/time_texts.h"
#include "data/tables/competitions.h"
#include "data/tables/rankings.h"
#include "guild/guild_manager.h"
#include "net/http_request.h"
#include "net/server_time.h"
#include "player/my_user_data.h"
#include "player/user_options.h"
#include "pvp/competition/competition_manager.h"
#include "pvp/competition/competition_rewards.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "pvp/multiplay/replay.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_sub_menu_buttons.h"
#include "ui/popups/popup_text_input.h"
#include "ui/profile/popup_share_battle.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"

COMPONENT(MatchListFilter)
COMPONENT(MatchListItem)
COMPONENT(PopupWatchReplayList)

using EnumData::MultiplayUserState;
using Multiplay::Replay;
using Multiplay::Watch;

static bool IsMine(const Replay& replay) { return replay.uid == Mine().info->uid; }

// ---- A row

void MatchListItem::Describe(engine::ComponentClass& type) {
    type.Operation("Look", &MatchListItem::Look);
    type.Operation("OnShare", &MatchListItem::OnShare);
    type.Operation("SelectOpenRange", &MatchListItem::SelectOpenRange);
    type.Operation("OnBtnHostFace", &MatchListItem::OnBtnHostFace);
    type.Operation("OnBtnOpponentFace", &MatchListItem::OnBtnOpponentFace);
}

// Hides the whole place when the user is unknown. Tier and points are passed separately because
// they come from the match, not from the user's data.
static void ShowPlayer(engine::Object* place, const Multiplay::MultiplayUserData* user, int tierGrade,
                       int point) {
    Util::SetObjectVisible(place, user != nullptr);
    if (!place || !user) return;
    Util::SetUITexture(place->Find("Face"),
                       SpritesLib::GetFaceTextureByUnitIdAndSkinItemId(user->faceUnitId, user->skinItemId));
    Util::SetUILabel(place->Find("Name"), {"{0}", text::AsWritten(user->nationName)});
    Util::SetUILabel(place->Find("Guild"), {"{0}", text::AsWritten(user->guildName)});
    Util::SetUITexture(place->Find("TierIcon"),
                       CompetitionPictures::TierIcon(PermanentDataUtil::GetCompetitionTier(tierGrade)));
    Util::SetUILabel(place->Find("Point"), {"{0}점", Util::Commify(point)});
}

// A row is reused for other matches, so each part that belongs to only one kind is switched on or
// off here every time. The data is kept for the buttons and for the clock that runs on between
// updates.
void MatchListItem::UpdateData(const MatchCellData& data) {
    m_data = data;
    // Watch and Replay are separate types whose fields for tiers and points have the same names;
    // the auto parameter lets one function serve both.
    const auto show = [&](const auto& match) {
        ShowPlayer(object().Find("Host"), data.userData.get(), match.tierGrade, match.point);
        ShowPlayer(object().Find("Opponent"), data.opponentData.get(), match.opponentTierGrade,
                   match.opponentPoint);
    };
    Util::SetObjectVisible(object().Find("NoOpponent"), !data.opponentData);
    Util::SetObjectVisible(object().Find("Map"), data.replay != nullptr);
    Util::SetObjectVisible(object().Find("Popularity"), data.watch != nullptr);
    Util::SetObjectVisible(object().Find("OpenRange"), data.replay != nullptr);
    Util::SetUILabel(object().Find("Look/Label"), data.watch ? "관전" : "복기");
    if (data.watch) {
        show(*data.watch);
        ShowWatchData();
    } else if (data.replay) {
        show(*data.replay);
        ShowReplayData();
    }
}

void MatchListItem::ShowWatchData() const {
    // Indexed by the number of the state, so the order has to follow the enum: 2 reads as
    // searching for an opponent, 5 as a replay in progress. A battle shows its running time
    // instead of a text from here.
    constexpr const char* doing[] = {"대기 중",      "오프라인",     "상대를 찾는 중", "",
                                     "관전 진행 중", "복기 진행 중", "오프라인",       "친선전 진행 중"};
    const Watch& watch = *m_data.watch;
    Util::SetUILabel(object().Find("Count"), {"관전 {0}", Util::Commify(watch.memberCnt)});
    Util::SetUILabel(object().Find("Popularity"), {"추천 {0}", Util::Commify(watch.popularity)});
    // As an unsigned number, a negative state becomes huge and fails the same range check as one
    // that is too large.
    const auto state = static_cast<std::size_t>(ToInt(watch.state));
    if (watch.state == MultiplayUserState::Battle)
        UpdateTimeLabel();
    else if (state < std::size(doing))
        Util::SetUILabel(object().Find("Time"), doing[state]);
}
// The list calls this each second for all its rows, so it sorts out for itself those that show no
// running battle.
void MatchListItem::UpdateTimeLabel() const {
    if (!m_data.watch || m_data.watch->state != MultiplayUserState::Battle) return;
    // Never below zero, even if the battle's start lies slightly ahead of the server time known
    // here.
    const TimeSpan passed = std::max(ServerTime::Now() - m_data.watch->battleStart, TimeSpan());
    // Total hours, not the hours of a day, so a long battle doesn't start again at 0. 125 seconds
    // read 02:05, and 3725 seconds read 01:02:05.
    const int hours = static_cast<int>(passed.totalHours());
    Util::SetUILabel(object().Find("Time"),
                     hours > 0
                         ? LocalizedText("{0:00}:{1:00}:{2:00}", hours, passed.minutes(), passed.seconds())
                         : LocalizedText("{0:00}:{1:00}", passed.minutes(), passed.seconds()));
}

void MatchListItem::ShowReplayData() const {
    const Replay& replay = *m_data.replay;
    const TimeSpan age = std::max(ServerTime::Now() - replay.regDate, TimeSpan());
    const DateTime day = Util::GetGMTTime(replay.regDate);
    // Chooses the form of the age: 30 hours show the date, 5 hours the hours, 59 minutes the
    // minutes. Below one hour the minutes part is the whole age, and 20 seconds give 0.
    const int hours = static_cast<int>(age.totalHours());
    Util::SetUILabel(object().Find("Time"), hours >= 24 ? LocalizedText("{0}월 {1}일", day.month(), day.day())
                                            : hours >= 1 ? LocalizedText("{0}시간 전", hours)
                                                         : LocalizedText("{0}분 전", age.minutes()));
    Util::SetUILabel(object().Find("Count"), {"추천 {0}", Util::Commify(replay.recommendCount)});
    constexpr engine::Color green{0.5f, 0.75f, 0.38f}, red{1, 0.42f, 0.34f};
    // A replay without a result hides the label, so the false used in its place is not seen as a
    // defeat.
    const bool isWon = replay.win.value_or(false);
    Util::SetObjectVisible(object().Find("Result"), replay.win.has_value());
    Util::SetUILabel(object().Find("Result"), isWon ? green : red, isWon ? "승리" : "패배");
    // A battle whose map isn't in the table keeps the picture unchanged.
    if (const auto* const map = Rows<CompetitionMap>()[Multiplay::BattleIdOf(replay.battleKey, true)])
        Util::SetUITexture(object().Find("Map"),
                           SpritesLib::GetAnnihilationWarBattleMapTexture(map->battleMapImage));
    // Only the player's own replay can change its range, and only if it can be hidden at all. One
    // that can't is labelled as open to all, whatever its own openRange says.
    Util::SetButtonEnable(object().Find("OpenRange"), IsMine(replay) && replay.canBeHidden());
    Util::SetUILabel(
        object().Find("OpenRange/Label"),
        Util::GetOpenRangeString(replay.canBeHidden() ? replay.openRange : EnumData::UserInfoOpenRange::All));
}

void MatchListItem::Look() {
    using Filter = PopupWatchReplayList::Filter;
    // A client that is busy in multiplay can start neither a replay nor a watch, so this comes
    // before both.
    if (Match().isBusy())
        return PanelPopupCenterText::Show(
            m_data.replay ? "지금은 복기할 수 없습니다." : "지금은 관전할 수 없습니다.", 1.6f,
            PanelPopupCenterText::Color::red);
    if (m_data.replay) Multiplay::ShowReplay(m_data.replay->uid, m_data.replay->battleKey, m_data.onReplay);
    if (!m_data.watch) return;
    // Lists of certain players allow watching their next match, too; the other lists are about this battle
    // only.
    const Filter filter = PopupWatchReplayList::GetFilter();
    // When the list isn't open, GetFilter returns Recommended, so a row shown elsewhere asks for
    // this battle only.
    const bool isAboutBattle = filter == Filter::Recommended || filter == Filter::Normal;
    Match().RequestWatch(m_data.watch->userId, m_data.watch->battleKey, isAboutBattle);
}
// Inside this method Watch and Replay mean the share modes brought in by using enum, which hide
// the types of the same names.
void MatchListItem::OnShare() {
    using enum EnumData::MultiplayShareMode;
    // The shared message needs the host's name, so nothing happens while it is unknown. A missing
    // opponent only leaves an empty name.
    if (!m_data.userData) return;
    if (m_data.watch)
        PopupShareBattle::Show(m_data.userData->nationName, "", m_data.watch->battleKey, m_data.watch->userId,
                               Watch);
    else if (m_data.replay)
        PopupShareBattle::Show(m_data.userData->nationName,
                               m_data.opponentData ? m_data.opponentData->nationName : "",
                               m_data.replay->battleKey, m_data.replay->uid, Replay);
}

void MatchListItem::SelectOpenRange() {
    // Repeats the test of the button, and ignores taps while a request is running: the next range
    // is worked out from the current one, which changes only with the answer.
    if (m_data.replay && IsMine(*m_data.replay) && m_data.replay->canBeHidden() && !m_request.IsRunning())
        m_request = StartRoutine(SetOpenRange(m_data.replay));
}
// The answer goes to the replay, because the row may show another match by then.
engine::Routine MatchListItem::SetOpenRange(std::shared_ptr<Replay> replay) {
    // Goes round the three ranges: 0 to 1, 1 to 2, and 2 back to 0, since (2 + 1) % 3 is 0. The
    // shared pointer is held by value, so the replay survives the wait even if the list is
    // cleared.
    const EnumData::UserInfoOpenRange next{(ToInt(replay->openRange) + 1) % 3};
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/multiplay/setReplayOpenRange", {{"battleKey", replay->battleKey}, {"openRange", ToInt(next)}});
    // After a failure the range stays as it was, and the next tap asks for the same step again.
    if (!reply.success() || CompetitionManager::ShowResponseError(reply.packet())) co_return;
    replay->openRange = next;
    if (m_data.replay == replay) ShowReplayData();
}

static void ShowMenuOf(const std::shared_ptr<Multiplay::MultiplayUserData>& user) {
    // The opponent may be unknown, and then his face opens no menu.
    if (user) PopupSubMenuButtons::ShowUserMenu(user->userId, user->nationName);
}
void MatchListItem::OnBtnHostFace() { ShowMenuOf(m_data.userData); }
void MatchListItem::OnBtnOpponentFace() { ShowMenuOf(m_data.opponentData); }

// ---- The filter

const char* MatchListFilter::NameOf(Filter filter, bool isReplay) {
    // In the order of the Filter enum, like the paths in Load and the texts in UpdateHeadDesc; a
    // new filter needs an entry in all three. The first name is the one for watching, which
    // replays replace.
    constexpr const char* names[] = {"관전자", "일반", "연합 국가", "관심 국가", "직접 입력", "내 경기"};
    return filter == Filter::Recommended && isReplay ? "추천" : names[ToInt(filter)];
}
void MatchListFilter::Show(Filter current, bool isReplay, engine::Callback<void(Filter)> choose) {
    // The player's own matches are offered for replays only, as there is no path to watch them.
    std::vector<Choice> choices;
    for (const EnumMember& member : TableOf<Filter>().members())
        if (isReplay || Filter{member.value} != Filter::Mine)
            choices.push_back({member.value, NameOf(Filter{member.value}, isReplay)});
    ShowChoices(choices, ToInt(current), Typed(std::move(choose)));
}

// ---- The list

void PopupWatchReplayList::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("ShowFilter", &PopupWatchReplayList::ShowFilter);
    type.Operation("OnPrevTier", &PopupWatchReplayList::OnPrevTier);
    type.Operation("OnNextTier", &PopupWatchReplayList::OnNextTier);
    type.Operation("OnRefreshClicked", &PopupWatchReplayList::OnRefreshClicked);
}
// The one open list. Rows read its filter through GetFilter, because they have no link to the
// popup.
static engine::Ref<PopupWatchReplayList> open;
void PopupWatchReplayList::Show() {
    if (open) open->ClosePanel();
    open = Util::InstantiateOnUIRoot<PopupWatchReplayList>(PrefabsLib::watchReplayPopup());
    if (open) open->ShowPanel();
}
PopupWatchReplayList::Filter PopupWatchReplayList::GetFilter() {
    return open ? open->m_filter : Filter::Recommended;
}

void PopupWatchReplayList::ShowPanelImpl() {
    const UserOptions& options = UserOptions::instance();
    MultiplayManager& match = Match();
    match.OnWatchMultiplayCallback.Add({this, &PopupWatchReplayList::ClosePanel});
    // A failed request to watch loads the list again, so that it shows the matches as they are
    // now.
    match.OnWatchRequestFailedCallback.Add({this, &PopupWatchReplayList::Request});
    CentralTimer::instance().AddTimer(CentralTimer::SEC, {this, &PopupWatchReplayList::OnTimer});
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true))
        grid->callBackNextLoading = {this, &PopupWatchReplayList::LoadNext};
    engine::Object* const strip = object().Find("Tabs");
    auto* const kinds = strip ? strip->Get<ZorvikTabButtons>() : nullptr;
    if (!kinds) return;
    kinds->SetActiveButton("Watch", options.competitionWatchEnabled);
    kinds->SetActiveButton("Replay", options.competitionReplayEnabled);
    // Added before a tab is selected, because the first request comes from OnTabClicked and not
    // from this method.
    kinds->OnTabChanged.Add({this, &PopupWatchReplayList::OnTabClicked});
    kinds->SelectTab(options.competitionWatchEnabled ? "Watch" : "Replay");
}
void PopupWatchReplayList::OnDestroyed() {
    if (CentralTimer::HasInstance())
        CentralTimer::instance().RemoveTimer({this, &PopupWatchReplayList::OnTimer});
}
// Only running battles have a clock that moves; the labels are renewed from the data at hand,
// without asking the server.
void PopupWatchReplayList::OnTimer() {
    if (!m_isReplay)
        for (const MatchListItem* const row : object().GetAllInChildren<MatchListItem>())
            row->UpdateTimeLabel();
}

void PopupWatchReplayList::OnTabClicked(ZorvikButton& tab) {
    m_isReplay = tab.object().name() == "Replay";
    // Allows Load one more attempt without a tier if this tab has nothing for the current one.
    // With tier 0 there would be nothing different to ask for.
    m_mayAskAgain = m_tier != 0;
    // The filter is shared by both tabs, and this one exists for replays only.
    if (!m_isReplay && m_filter == Filter::Mine) m_filter = Filter::Recommended;
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) grid->SetPostion(0);
    Request();
}
void PopupWatchReplayList::ShowFilter() {
    if (auto* const choices = object().GetInChildren<MatchListFilter>(true))
        choices->Show(m_filter, m_isReplay, {this, &PopupWatchReplayList::Choose});
}
void PopupWatchReplayList::Choose(Filter filter) {
    // Refused before the choices are closed, so the player can pick another one at once.
    if (filter == Filter::Guild && !GuildManager::isGuildMember())
        return PanelPopupCenterText::Show("연합에 가입하지 않았습니다.", 2);
    if (auto* const choices = object().GetInChildren<MatchListFilter>(true)) choices->Close();
    // A choice by name doesn't touch m_filter yet: until a name is entered and the server has
    // accepted it, the present list stays valid.
    if (filter != Filter::ByName) {
        m_filter = filter;
        Request();
    } else if (!m_asking.IsRunning()) {
        m_asking = StartRoutine(AskForName());
    }
}
engine::Routine PopupWatchReplayList::AskForName() {
    const auto name = co_await PopupTextInput::Ask({.title = "국명 입력",
                                                    .subTitle = "경기를 볼 국가의 국명을 입력해주세요.",
                                                    .emptyText = "국명을 입력하세요.",
                                                    .notInputAlertText = "국명을 입력해주세요."});
    // Without a name nothing is requested and the list stays. Filter and name travel as arguments,
    // so the former ones are still there if the request fails.
    if (name) Request(Filter::ByName, *name);
}

// Keeps a tier within the table: with tiers 1 to 20, 21 gives 20 and 0 gives 1. An empty table
// gives 0, as clamping needs at least one entry.
static int NearestTier(int tier) {
    const auto tiers = PermanentDataUtil::GetCompetitionTiers();
    if (tiers.empty()) return 0;
    const auto [least, most] = std::ranges::minmax(tiers, {}, &Tier::tier);
    return std::clamp(tier, least->tier, most->tier);
}
// At either end of the table the tier stays the same, and the list is simply loaded again.
void PopupWatchReplayList::ChangeTier(int step) {
    m_tier = NearestTier(m_tier + step);
    Request();
}
void PopupWatchReplayList::OnRefreshClicked() {
    constexpr float pause = 5;
    engine::Object* const button = object().Find("Refresh");
    Util::SetButtonEnable(button, false);
    CentralTimer::instance().AddTimer(
        pause, {this, [button = engine::Ref(button)] { Util::SetButtonEnable(button, true); }}, 1);
    Request();
}

// ---- Data from the server

void PopupWatchReplayList::Request() { Request(m_filter, m_nationName); }
// Shows an empty list at once and stops a load that is still running, so its late reply can't mix
// with the new one. The name is taken by value because the routine keeps it across the wait.
void PopupWatchReplayList::Request(Filter filter, std::string nationName) {
    m_watches.clear();
    m_replays.clear();
    m_users.clear();
    UpdateUI();
    m_loading.Stop();
    m_loading = StartRoutine(Load(filter, std::move(nationName), 0));
}
// Loads the next page of a long list.
void PopupWatchReplayList::LoadNext() {
    // Only replays from Guild onwards have further pages. The next page is asked for by the srl of
    // the last replay in the list; should the reply contain that replay again, Take drops it.
    if (m_isReplay && m_filter >= Filter::Guild && !m_replays.empty() && !m_loading.IsRunning())
        m_loading = StartRoutine(Load(m_filter, m_nationName, m_replays.back()->srl));
}

engine::Routine PopupWatchReplayList::Load(Filter filter, std::string nationName, std::uint64_t firstSrl) {
    // First index: watch or replay; second: the filter. The last two replay filters share a path
    // and differ only in their argument, a name or the player's id.
    constexpr const char* paths[2][6] = {
        {"/multiplay/getRecommendedWatches", "/multiplay/getRecentWatches", "/multiplay/getGuildWatches",
         "/multiplay/getFollowUserWatches", "/multiplay/getUserWatch", ""},
        {"/multiplay/getRecommendedReplays", "/multiplay/getRecentReplays", "/multiplay/getGuildReplays",
         "/multiplay/getFollowUserReplays", "/multiplay/getUserReplays", "/multiplay/getUserReplays"}};
    RequestArguments arguments;
    // The comparisons rely on the order of the enum: Recommended and Normal depend on a tier, and
    // those from Guild on come in pages, starting at 0.
    if (filter <= Filter::Normal) arguments.emplace_back("tierGrade", m_tier);
    if (filter == Filter::Guild) arguments.emplace_back("guild_id", GuildManager::myGuildId());
    if (filter == Filter::ByName) arguments.emplace_back("nationName", nationName);
    if (filter == Filter::Mine) arguments.emplace_back("user_id", Mine().info->uid);
    arguments.emplace_back("revision", Util::GetRevisionNumber());
    if (m_isReplay && filter >= Filter::Guild) arguments.emplace_back("first_srl", firstSrl);
    const Reply reply =
        co_await HttpRequest::SendAndWait(paths[m_isReplay ? 1 : 0][ToInt(filter)], std::move(arguments));
    // Loading again is limited to a filter or name that differs from the one in use. If the
    // request for the one in use fails, the routine ends, so failures can't go round in a loop.
    if (!reply.success() || CompetitionManager::ShowResponseError(reply.packet())) {
        // When the request fails, the previous list is loaded again.
        if (filter != m_filter || nationName != m_nationName) Request();
        co_return;
    }
    // Filter and name count as chosen only now that the server has accepted them. This must come
    // before Take, which sorts by the filter, and UpdateUI, which names it.
    m_filter = filter;
    m_nationName = std::move(nationName);
    Take(reply.body());
    UpdateUI();
    const bool isEmpty = m_isReplay ? m_replays.empty() : m_watches.empty();
    // The permission is used up by the first successful load, whatever it brings. If tier 7 has no
    // recommended matches, for example, one more request goes out with tier 0, and a second empty
    // reply ends it.
    if (!std::exchange(m_mayAskAgain, false) || !isEmpty || m_filter != Filter::Recommended) co_return;
    m_tier = 0;
    Request();
}

void PopupWatchReplayList::Take(const JsonObject& reply) {
    // The server's tier replaces the requested one, so after a request with 0 the popup shows the
    // tier that was really used. Without one in the reply the present tier is kept.
    if (m_filter <= Filter::Normal) m_tier = NearestTier(reply.Get("tierGrade", m_tier));
    for (const json::value& each : reply.Array("watches"))
        m_watches.emplace_back(std::make_shared<Watch>())->Read(JsonObject(each));
    // Each matching is offered to every watch, so the watches have to be read first.
    for (const json::value& each : reply.Array("matchings"))
        for (const auto& watch : m_watches) watch->DeserializeMatchingData(JsonObject(each));
    for (const json::value& each : reply.Array("replays")) {
        const auto replay = std::make_shared<Replay>();
        replay->Read(JsonObject(each));
        // Pages can overlap, so a battle that is already listed is skipped, as is one without a
        // key.
        const bool isKnown = std::ranges::any_of(
            m_replays, [&](const auto& known) { return known->battleKey == replay->battleKey; });
        if (!isKnown && !replay->battleKey.empty()) m_replays.push_back(replay);
    }
    Multiplay::ReadUsers(reply, m_users);
    const bool isByCount = m_filter == Filter::Recommended;
    // Largest or newest first. Recommended compares the counts and then the times, other filters
    // the reverse. With counts 5, 9 and 5 the 9 leads, followed by the newer of the two others.
    // The fields come as member pointers, so watches and replays share the rule.
    const auto sort = [isByCount](auto& matches, auto count, auto time) {
        std::ranges::stable_sort(matches, [=](const auto& a, const auto& b) {
            const auto newer = a.get()->*time <=> b.get()->*time;
            const auto more = a.get()->*count <=> b.get()->*count;
            const auto first = isByCount ? more : newer;
            return first == 0 ? (isByCount ? newer : more) > 0 : first > 0;
        });
    };
    sort(m_watches, &Watch::memberCnt, &Watch::battleStart);
    sort(m_replays, &Replay::recommendCount, &Replay::regDate);
}

// ---- Display

void PopupWatchReplayList::UpdateUI() {
    // Gives null for an id without user data; the row then hides that player and, for the
    // opponent, shows that there is none.
    const auto user = [this](std::uint64_t uid) {
        const auto found = m_users.find(uid);
        return found == m_users.end() ? nullptr : found->second;
    };
    // Each row carries either a watch or a replay, and UpdateData tells the kinds apart by which
    // pointer is set.
    std::vector<MatchCellData> rows;
    for (const auto& watch : m_watches)
        rows.push_back(
            {.watch = watch, .userData = user(watch->userId), .opponentData = user(watch->opponentId)});
    for (const auto& replay : m_replays)
        rows.push_back(
            {.replay = replay, .userData = user(replay->uid), .opponentData = user(replay->opponentId)});
    // Has to be asked before the rows are moved into the grid, which leaves this vector
    // unspecified.
    Util::SetObjectVisible(object().Find("Empty"), rows.empty());
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) grid->ChangeItem(std::move(rows));
    UpdateHeadDesc();
}

void PopupWatchReplayList::UpdateHeadDesc() const {
    // The {0} stands for the tier's name with the first two filters and for the nation's name
    // otherwise; texts without it ignore the argument.
    constexpr const char* texts[2][6] = {
        {"{0}에서 가장 많이 관전하고 있는 국가의 경쟁전을 관전할 수 있습니다.",
         "{0}에서 진행 중인 국가의 경쟁전을 관전할 수 있습니다.",
         "연합 내 연합 국가의 경쟁전을 관전할 수 있습니다.",
         "관심 국가에 등록한 국가의 경쟁전을 관전할 수 있습니다.", "{0}님의 경쟁전을 관전할 수 있습니다.",
         ""},
        {"{0}에서 많은 추천을 받은 국가의 경쟁전을 복기할 수 있습니다.",
         "{0}에서 진행 중인 국가의 경쟁전을 복기할 수 있습니다.",
         "연합 내 연합 국가의 경쟁전을 복기할 수 있습니다.",
         "관심 국가에 등록한 국가의 경쟁전을 복기할 수 있습니다.", "{0}님의 경쟁전을 복기할 수 있습니다.",
         "내가 치른 경쟁전을 복기할 수 있습니다."}};
    const Tier* const tier = PermanentDataUtil::GetCompetitionTier(m_tier);
    const std::string tierName = tier ? LocalizedText(tier->name).Build() : "";
    const bool isTiered = m_filter <= Filter::Normal;
    Util::SetUILabel(object().Find("Filter/Label"), MatchListFilter::NameOf(m_filter, m_isReplay));
    Util::SetObjectVisible(object().Find("TierSelect"), isTiered && tier);
    Util::SetUILabel(object().Find("TierSelect/Name"), {"{0}", tierName});
    LocalizedText desc;
    // A filter that needs a tier gets no headline while the tier is unknown, rather than a
    // sentence with a gap in it.
    if (!isTiered || tier)
        desc = {texts[m_isReplay ? 1 : 0][ToInt(m_filter)],
                isTiered ? tierName : text::AsWritten(m_nationName)};
    Util::SetUILabel(object().Find("HeadDesc"), desc);
}
