/*
 * Shows rankings of players and guilds: a menu of entries, a league selector within an entry, and
 * tabs for the present and the past period. OnCreated builds the entries, then SelectRankId or a
 * tap leads to Choose, which updates the selector and starts a request. The reply is read into
 * m_previous and m_current, and UpdateRankDetail draws the one that m_isCurrent names, so
 * switching tabs needs no new request. Rows are shared with the grid through pointers, which lets
 * a tap change a row and refresh the list.
 */
#include "social/ranking/panel_ranking.h"

#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "core/texts/languages.h"
#include "data/tables/rankings.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/scroll_view.h"
#include "guild/guild_manager.h"
#include "net/http_request.h"
#include "player/contests/user_pvp_stats.h"
#include "player/my_user_data.h"
#include "ui/construction.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "world/menu/panel_world_map_main.h"

COMPONENT(PanelRanking)
COMPONENT(PopupGuildRankerList)
COMPONENT(UIGuildRankerListItem)

using EnumData::rankGroup;
using EnumData::rankUpdateType;

void PanelRanking::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnPrev", &PanelRanking::OnPrev);
    type.Operation("OnNext", &PanelRanking::OnNext);
}

void PanelRanking::Show(int rankId) {
    auto* const panel =
        Util::InstantiateOnUIRoot<PanelRanking>(PrefabsLib::ranking(), {.targetName = "Ranking"});
    // OnCreated has already built the menu here. Without an open ranking there is nothing to
    // choose, so the panel isn't shown.
    if (!panel || panel->m_entries.empty()) return;
    panel->ShowPanel();
    panel->SelectRankId(rankId);
}

void PanelRanking::OnCreated() {
    MakeMenu();
    if (auto* const tabs = Util::GetSpecificComponent<ZorvikTabButtons>(&object(), "Tabs")) {
        // Added before the tab is selected, so that a change raised by the selection isn't missed.
        tabs->OnTabChanged.Add({this, &PanelRanking::OnTabChanged});
        tabs->SelectTab("BtnPresent");
    }
}

void PanelRanking::ShowPanelImpl() {
    // Remembers whether the map was there on opening, so that closing brings back only what this
    // panel hid.
    m_hidesMap = PanelWorldMapMain::GetActive();
    if (m_hidesMap) PanelWorldMapMain::SetVisibleAllUI(false);
}
void PanelRanking::ClosePanelImpl() {
    if (m_hidesMap) PanelWorldMapMain::SetVisibleAllUI(true);
}

// ---- The menu

// Entries follow the order of the game data, group by group.
static std::vector<PanelRanking::Entry> ReadEntries() {
    std::vector<PanelRanking::Entry> entries;
    for (const Ranking& row : Rows<Ranking>()) {
        if (!Util::OpenedContentByCountryCode(row.country)) continue;
        // Rankings that differ only by league share an entry: three rows with the same group, type
        // and order in the group become one entry of three. An entry is created and given its
        // first row in one statement, so front() can be used on each without a check.
        const auto entry = std::ranges::find_if(entries, [&](const PanelRanking::Entry& each) {
            const Ranking& first = *each.rankings.front();
            return first.rankGroups == row.rankGroups && first.rankingType == row.rankingType &&
                   first.orderInGroup == row.orderInGroup;
        });
        (entry == entries.end() ? entries.emplace_back() : *entry).rankings.push_back(&row);
    }
    // Runs before the rankings inside the entries are sorted, so the key comes from the row that
    // stands first in the table. Sorting by league first could change that row, and with it the
    // order of the menu.
    std::ranges::stable_sort(entries, {}, [](const PanelRanking::Entry& entry) {
        const Ranking& first = *entry.rankings.front();
        return std::tuple(first.rankGroups, first.order, first.id);
    });
    for (PanelRanking::Entry& entry : entries) {
        // The league selector steps through this order. It has to be settled before chosen is set,
        // which is an index into it.
        std::ranges::stable_sort(entry.rankings, {}, &Ranking::leagueId);
        const League* const own =
            Util::GetSeasonRankLeague(EnumData::rankType{entry.rankings.front()->rankingType});
        // Without a league of their own, or with one this entry lacks, the player starts at the
        // default place.
        for (std::size_t i = 0; own && i < entry.rankings.size(); ++i)
            if (entry.rankings[i]->leagueId == own->id) entry.chosen = i;
    }
    return entries;
}

void PanelRanking::MakeMenu() {
    // The entries must not be resized or reordered afterwards: click handlers keep their indices,
    // and Choose works out an index from an address.
    m_entries = ReadEntries();
    engine::Object* const grid = object().Find("Menu/Scroll View/Grid");
    int group = -1;
    for (std::size_t i = 0; grid && i < m_entries.size(); ++i) {
        const Ranking& first = *m_entries[i].rankings.front();
        // The exchange compares with the group before and stores the new one in one go, so a title
        // is made only where the group changes. Groups 1, 1, 2 get titles before the first and the
        // third entry. The start value -1 makes sure the first entry gets one.
        if (std::exchange(group, first.rankGroups) != first.rankGroups)
            if (const engine::Object* const title =
                    Util::InstantiateOn(PrefabsLib::rankTypeTitleListItem(), grid))
                Util::SetUILabel(title->Find("Title"), group == ToInt(rankGroup::User) ? "개인" : "연합");
        engine::Object* const entry = Util::InstantiateOn(PrefabsLib::rankTypeListItem(), grid);
        if (!entry) return;
        m_entries[i].object = entry;
        Util::SetUILabel(entry->Find("Name"), first.name);
        // The chosen place is read at the tap and not captured, so an entry opens again at the
        // league last looked at.
        Util::SetButtonClick(entry, {this, [this, i] { Choose(m_entries[i], m_entries[i].chosen); }});
    }
    if (grid) grid->Get<engine::Grid>()->Reposition();
}

void PanelRanking::SelectRankId(int rankId) {
    // 0 fits any ranking and so selects the first entry. Another id finds the entry that contains
    // it, which then opens at its own chosen league; an id that no entry has changes nothing.
    const auto has = [=](const Ranking* row) { return rankId == 0 || row->id == rankId; };
    const auto entry = std::ranges::find_if(
        m_entries, [&](const Entry& each) { return std::ranges::any_of(each.rankings, has); });
    if (entry == m_entries.end()) return;
    Choose(*entry, entry->chosen);
    // Choose has just set m_entry. The scroll position runs from 0 to 1: entry 5 of 11 gives 5 /
    // 10 = 0.5. The lower bound of 1 avoids dividing by zero when there is a single entry.
    if (auto* const menu = Util::GetSpecificComponent<engine::ScrollView>(&object(), "Menu/Scroll View"))
        menu->ScrollTo(
            {0, static_cast<float>(m_entry) / std::max(1.0f, static_cast<float>(m_entries.size()) - 1)});
}

void PanelRanking::Choose(Entry& entry, std::size_t place) {
    // Pointer arithmetic, so entry must be an element of m_entries itself and not a copy.
    m_entry = static_cast<std::size_t>(&entry - m_entries.data());
    entry.chosen = place;
    const Ranking& ranking = *entry.rankings[place];
    // Set before the request starts, because RequestRankData compares it with its own ranking when
    // the reply arrives.
    m_selectedRankID = ranking.id;
    for (const Entry& each : m_entries)
        if (each.object) Util::SetObjectVisible(each.object->Find("Select"), &each == &entry);

    Util::SetObjectVisible(object().Find("RankersMark"), RankRow::CountsRankers(ranking.id));
    const League* const league = Rows<::League>()[ranking.leagueId];
    const engine::Object* const selector = object().Find("League");
    // With one league there is nothing to step to, and a ranking without a league has none to
    // name.
    Util::SetObjectVisible(object().Find("League"), league && entry.rankings.size() > 1);
    if (league && selector) {
        Util::SetUITexture(selector->Find("Icon"), SpritesLib::GetAnnihilationWarLeagueTexture(league->icon));
        Util::SetUILabel(selector->Find("Name"), league->name);
        Util::SetUILabel(selector->Find("Range"), {"군주 Rank {0}~{1}", league->minRank, league->maxRank});
        // These two limits are what keeps Step inside the list of rankings.
        Util::SetButtonEnable(selector->Find("Prev"), place > 0);
        Util::SetButtonEnable(selector->Find("Next"), place + 1 < entry.rankings.size());
    }

    if (auto* const tabs = Util::GetSpecificComponent<ZorvikTabButtons>(&object(), "Tabs")) {
        // Each choice starts at the present period, as the ranking may have no past one; the tabs
        // are then hidden.
        tabs->SelectTab("BtnPresent");
        tabs->object().SetActive(ranking.usePrevRank == 1);
        const auto period = static_cast<rankUpdateType>(ranking.updateType);
        Util::SetUILabel(tabs->object().Find("BtnPast/Label"),
                         period == rankUpdateType::OneWeek ? "지난 주 순위"
                         : period == rankUpdateType::Month ? "지난 달 순위"
                                                           : "지난 순위");
    }
    // The routine keeps this reference while it waits. It refers to a row of the game data, not to
    // the entry, so choosing something else meanwhile doesn't affect it.
    StartRoutine(RequestRankData(ranking));
}
void PanelRanking::Step(int places) {
    Entry& entry = m_entries[m_entry];  // the buttons are disabled at the first and the last league
    // A step of -1 becomes the largest unsigned value, and the sum wraps round to the place
    // before: from 2 to 1.
    Choose(entry, entry.chosen + static_cast<std::size_t>(places));
}

// ---- Data from the server

engine::Routine PanelRanking::RequestRankData(const Ranking& ranking) {
    const std::uint64_t target =
        ranking.rankGroups == ToInt(rankGroup::Guild) ? GuildManager::myGuildId() : Mine().info->uid;
    // These two rankings have requests of their own, whose data lies in the packet and not in the
    // body, hence the distinction below.
    const char* const ofGuilds = ranking.id == RankRow::guildsInCompetition    ? "/competition/getGuildRanker"
                                 : ranking.id == RankRow::guildsInAnnihilation ? "/pvp/getGuildRanker"
                                                                               : nullptr;
    const Reply reply = ofGuilds
                            ? co_await HttpRequest::SendAndWait(ofGuilds, {{"targetId", target}})
                            : co_await HttpRequest::SendAndWait(
                                  "/ranking/getRankInfo", {{"rankID", ranking.id}, {"targetId", target}});
    if (m_selectedRankID != ranking.id) co_return;  // the player may have chosen another ranking meanwhile
    const JsonObject body = ofGuilds ? reply.packet() : reply.body();
    // Cleared even when the request failed, so the rows of the ranking before don't stay under the
    // new name.
    m_current = m_previous = {};
    if (reply.success()) {
        // The past period goes first, since reading the present one searches m_previous for the
        // ranks players had before.
        m_previous = ReadPeriod(ranking, body, false);
        m_current = ReadPeriod(ranking, body, true);
    }
    UpdateRankDetail();
}

PanelRanking::Period PanelRanking::ReadPeriod(const Ranking& ranking, const JsonObject& body,
                                              bool isCurrent) {
    struct Names {
        const char *mine, *place, *percent, *rows, *guilds;
    };
    constexpr Names now{"myRank", "myRankIdx", "myRankPct", "ranklist", "guildRanker"},
        before{"prevMyRank", "prevMyRankIdx", "prevMyRankPct", "prevRankList", "prevGuildRanker"};
    // Both periods come in the same reply and differ only in their keys.
    const Names& names = isCurrent ? now : before;
    constexpr std::size_t most = 100;
    const bool isRankers = RankRow::CountsRankers(ranking.id);
    const float percent = body.Get(names.percent, 0.0f);

    Period period;
    // Without this key the player has no row of their own and the top of the panel stays hidden.
    // Places count from 0, so 4 becomes rank 5, and a missing one becomes -1 + 1 = 0. For rankings
    // of guilds by their rankers the rank is filled in further down.
    if (body.Find(names.mine))
        period.mine = RankRow::Read(ranking, body.Object(names.mine),
                                    isRankers ? 0 : body.Get(names.place, -1) + 1, percent, isCurrent);
    if (period.mine && isCurrent) period.mine->lastWeekRank = body.Get("prevMyRankIdx", -1) + 1;
    for (const json::value& entry : body.Array(isRankers ? names.guilds : names.rows)) {
        // Ranks come from the number of rows read so far, so a skipped entry leaves no gap.
        if (entry.is_null()) continue;
        // The limit of 100 holds for ordinary lists only; lists of guilds are read whole.
        if (!isRankers && period.rows.size() == most) break;
        const auto row = RankRow::Read(ranking, JsonObject(entry), static_cast<int>(period.rows.size()) + 1,
                                       percent, isCurrent);
        // Finds the rank of the same player in the past period. Rows with user id 0 are left out,
        // as they would match each other.
        for (const RankRow::Pointer& old : m_previous.rows)
            if (isCurrent && row->userId != 0 && old->userId == row->userId) row->lastWeekRank = old->rank;
        if (!row->isGuild())
            row->onClick = [self = engine::Ref(this)](const RankRow::Pointer& tapped) {
                if (self) self->OnClickListItem(tapped);
            };
        period.rows.push_back(row);
    }
    if (!isRankers) return period;
    // Must come before the loop below, which copies the rank of the player's guild from its sorted
    // row.
    SortGuildRankers(period.rows);
    const auto showRankers = [self =
                                  engine::Ref(const_cast<PanelRanking*>(this))](const RankRow::Pointer& row) {
        if (self) self->StartRoutine(self->ShowRankers(row));
    };
    for (const RankRow::Pointer& row : period.rows) {
        row->onViewRankerList = showRankers;
        // The player's own row is matched by guild id. If the guild isn't in the list, that row
        // keeps rank 0 and gets no way to the rankers.
        if (!period.mine || row->guildInfo.guildId != period.mine->guildInfo.guildId) continue;
        period.mine->rank = row->rank;
        period.mine->onViewRankerList = showRankers;
    }
    return period;
}

// ---- Display

void PanelRanking::OnTabChanged(ZorvikButton& button) {
    m_isCurrent = button.object().name() != "BtnPast";
    UpdateRankDetail();
}

void PanelRanking::UpdateRankDetail() {
    const Period& period = m_isCurrent ? m_current : m_previous;
    engine::Object* const mine = object().Find("RankListTop");
    Util::SetObjectVisible(mine, period.mine != nullptr);
    if (mine && period.mine) mine->Get<RankListItem>()->UpdateData(period.mine);
    Util::SetObjectVisible(object().Find("Empty"), period.rows.empty());
    if (auto* const grid = Util::GetSpecificComponent<UIReuseGrid>(&object(), "List/Scroll View/Grid")) {
        grid->ChangeItem(period.rows);
        // Another ranking or period starts at the top again.
        grid->SetPostion(0);
    }
}

// The way to a player's profile opens beside the row that was tapped last.
void PanelRanking::OnClickListItem(const RankRow::Pointer& tapped) {
    // Read before the loop overwrites it. A second tap on the same row closes what the first
    // opened, and the loop closes it on the others, so at most one row is open.
    const bool opens = !tapped->showsLordInfo;
    for (const RankRow::Pointer& row : (m_isCurrent ? m_current : m_previous).rows)
        row->showsLordInfo = opens && row == tapped;
    // The rows are the same objects with a changed flag, so a refresh is enough; UpdateRankDetail
    // would also scroll back to the top.
    if (auto* const grid = Util::GetSpecificComponent<UIReuseGrid>(&object(), "List/Scroll View/Grid"))
        grid->Refresh();
}

// The row is passed by value, so the coroutine keeps its own pointer while it waits and the panel
// may replace its rows.
engine::Routine PanelRanking::ShowRankers(RankRow::Pointer row) {
    const bool isAnnihilation = row->ranking->rankingType == ToInt(EnumData::rankType::Annihilation);
    const Reply reply = co_await HttpRequest::SendAndWait(
        isAnnihilation ? "/pvp/getGuildRankerList" : "/competition/getGuildRankerList",
        {{"targetId", row->guildInfo.guildId}, {"lastWeek", !row->isCurrent}});
    if (!reply.success()) co_return;
    auto rankers = reply.packet().Get("guildTopRankers", std::vector<RankRow::TopRanker>());
    std::ranges::stable_sort(rankers, {}, &RankRow::TopRanker::rank);
    // If the reply names no rankers, those that came with the row are shown.
    PopupGuildRankerList::Show(rankers.empty() ? row->topRankers : rankers);
}

void PopupGuildRankerList::Show(const std::vector<RankRow::TopRanker>& rankers) {
    auto* const popup = Util::InstantiateOnUIRoot<PopupGuildRankerList>(
        PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/PopupGuildRankerList"));
    if (!popup) return;
    popup->ShowPanel();
    if (auto* const grid = popup->object().GetInChildren<UIReuseGrid>(true)) grid->ChangeItem(rankers);
}
void UIGuildRankerListItem::UpdateData(const RankRow::TopRanker& ranker) {
    Util::SetUILabel(object().Find("Rank"), {"{0}위", ranker.rank});
    Util::SetUILabel(object().Find("Name"), {"{0}", text::AsWritten(ranker.nationName)});
}
