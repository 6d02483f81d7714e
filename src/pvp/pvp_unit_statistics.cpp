/*
 * Gets statistics about heroes in battles between players from the server, keeps them by map, and
 * shows them as a ranked list. There is one store for the annihilation war and one for the
 * competitions. The popup's map rows await Request on the store, and UpdateUI then reads the
 * result with Find and redraws everything from the chosen map, tab and filter. Show requests
 * nothing itself, so the list stays empty if the store has nothing for the map yet.
 */
#include "pvp/pvp_unit_statistics.h"

#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "data/tables/competitions.h"
#include "data/tables/jobs.h"
#include "data/tables/units.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/progress_bar.h"
#include "heroes/details/panel_unit_tree_info.h"
#include "net/http_request.h"
#include "net/server_time.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "pvp/pvp_map_info_list_item.h"
#include "ui/construction.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "ui/widgets/heroes/unit_grade_frame_controller.h"

COMPONENT(PvpUnitStatisticsPopup)
COMPONENT(PvpUnitStatisticListItem)

using EnumData::BattleMode;
using EnumData::PvpUnitStatisticsType;

// ---- Statistics of the server

void PvpUnitStatistics::Deserialize(const JsonObject& packet) {
    constexpr std::pair<const char*, PvpUnitStatisticsType> lists[] = {
        {"PvpStatistics", PvpUnitStatisticsType::All},
        {"PvpTopStatistics", PvpUnitStatisticsType::TopRanker},
        {"PvpSupportStatistics", PvpUnitStatisticsType::Support},
        {"PvpSupportTopStatistics", PvpUnitStatisticsType::SupportTopRanker}};
    // Cleared first, so that a list missing from the new reply doesn't survive from the last one.
    statistics.clear();
    for (const auto& [key, type] : lists) {
        if (!packet.Find(key)) continue;
        std::vector<PvpUnitStatistic>& units = statistics[type];
        packet.Read(key, units);
        // The popup relies on this order: it takes places from it, and the first entry as the full
        // length of the bars. Heroes with equal counts keep the server's order.
        std::ranges::stable_sort(units, std::greater(), &PvpUnitStatistic::playCount);
    }
    // Counts from the time of reading: statistics read at 12:00:00 are requested again from
    // 12:01:00 on.
    expDateTime = ServerTime::Now() + TimeSpan::FromMinutes(1);
}
const std::vector<PvpUnitStatistic>& PvpUnitStatistics::operator[](PvpUnitStatisticsType type) const {
    // Static, so that the reference returned for a missing list stays valid after the call.
    static const std::vector<PvpUnitStatistic> nobody;
    const auto found = statistics.find(type);
    return found != statistics.end() ? found->second : nobody;
}

PvpUnitStatisticsStore& PvpUnitStatisticsStore::Of(BattleMode mode) {
    // Made at the first call and kept until the program ends, so closing the popup doesn't lose
    // what was loaded. Every mode but the annihilation war shares the second store.
    static PvpUnitStatisticsStore war("/pvp/getPvpUnitStatistics"),
        competition("/competition/getUnitStatistics");
    return mode == BattleMode::AnnihilationWar ? war : competition;
}
// Gives expired statistics too; their age matters to Request alone.
const PvpUnitStatistics* PvpUnitStatisticsStore::Find(int warId) const {
    const auto found = m_statistics.find(warId);
    return found != m_statistics.end() ? &found->second : nullptr;
}
// True means that there is something to show for the map, not that it is new. If the request
// fails, expired statistics still count.
engine::RoutineOf<bool> PvpUnitStatisticsStore::Request(int warId) {
    const PvpUnitStatistics* const known = Find(warId);
    if (known && ServerTime::Now() < known->expDateTime) co_return true;
    const Reply reply = co_await HttpRequest::SendAndWait(m_path, {{"war_id", warId}});
    const JsonObject packet = reply.packet();
    // The list of maps is replaced even when the reply holds no statistics, and ids of 0 or less
    // are taken out of it.
    if (reply.success() && packet.Find("PvpWarIDs")) {
        warIds.clear();
        packet.Read("PvpWarIDs", warIds);
        std::erase_if(warIds, [](int id) { return id <= 0; });
        // Stored under the map that the reply names, which needn't be the one asked for. In that
        // case the result below is true just if the requested map was already known.
        if (packet.Find("PvpStatistics") && packet.Find("PvpTopStatistics"))
            m_statistics[packet.Get("PvpStatisticWarID", 0)].Deserialize(packet);
    }
    co_return Find(warId) != nullptr;
}

// ---- The popup

void PvpUnitStatisticsPopup::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnClickFilter", &PvpUnitStatisticsPopup::OnClickFilter);
}

void PvpUnitStatisticsPopup::Show(BattleMode battleMode, int warId) {
    auto* const popup =
        Util::InstantiateOnUIRoot<PvpUnitStatisticsPopup>(PrefabsLib::pvpUnitStatisticsPopup());
    if (!popup) return;
    // Both have to be set before the panel is shown, because ShowPanelImpl fills the popup from
    // them.
    popup->m_battleMode = battleMode;
    popup->m_warId = warId;
    popup->ShowPanel();
}

void PvpUnitStatisticsPopup::ShowPanelImpl() {
    if (auto* const tabs = Util::GetSpecificComponent<ZorvikTabButtons>(&object(), "Tabs")) {
        tabs->OnTabChanged.Add({this, &PvpUnitStatisticsPopup::OnTabChanged});
        tabs->SelectTab(0);
    }
    // Called here as well, so that the popup is filled even if its layout has no tabs.
    UpdateUI();
}
void PvpUnitStatisticsPopup::OnTabChanged(ZorvikButton& tab) {
    // The tab is recognised by the name of its object in the layout; under any other name it shows
    // the ordinary lists.
    m_isLeader = tab.object().name() == "Btn_Leader";
    UpdateUI();
}
void PvpUnitStatisticsPopup::OnClickFilter() {
    m_isFilter = !m_isFilter;
    UpdateUI();
}

// The classes that are recommended on the map; none in brawls, where they change with the week.
static Ints RecommendedJobs(BattleMode mode, int warId) {
    if (mode == BattleMode::AnnihilationWar) {
        const AnnihilationWar* const war = Rows<AnnihilationWar>()[warId];
        return war ? war->jobtype : Ints();
    }
    const CompetitionMap* const map = Rows<CompetitionMap>()[warId];
    // The row's own mode decides, since both competition modes share this table.
    return map && BattleMode{map->battleMode} == BattleMode::Competition_Annihilation ? map->jobtype : Ints();
}

void PvpUnitStatisticsPopup::ShowMaps() {
    engine::Object* const maps = object().Find("Maps/Scroll View/Grid");
    if (!maps) return;
    // UpdateUI comes here at each change, so the old rows have to go before new ones are added.
    Extensions::DeleteChild(*maps);
    for (const int warId : PvpUnitStatisticsStore::Of(m_battleMode).warIds) {
        auto* const row = Util::InstantiateOn<PvpMapInfoListItem>(PrefabsLib::pvpMapInfoListItem(), maps);
        if (!row) continue;
        row->UpdateUI(m_battleMode, warId, warId == m_warId);
        // warId is captured by value, because the loop's variable is gone when the click comes.
        // Clicks are ignored while a request runs. The routine belongs to the popup and not to the
        // row, since the row is deleted when UpdateUI builds the list anew.
        Util::SetButtonClick(&row->object(), {this, [this, warId] {
                                                  if (!m_request.IsRunning())
                                                      m_request = StartRoutine(ShowMap(warId));
                                              }});
    }
    if (auto* const grid = maps->Get<engine::Grid>()) grid->Reposition();
}
engine::Routine PvpUnitStatisticsPopup::ShowMap(int warId) {
    // The chosen map changes after the statistics have arrived. If there are none, the popup keeps
    // showing the previous map.
    if (!co_await PvpUnitStatisticsStore::Of(m_battleMode).Request(warId)) co_return;
    m_warId = warId;
    if (auto* const tabs = Util::GetSpecificComponent<ZorvikTabButtons>(&object(), "Tabs"))
        tabs->SelectTab(0);
    UpdateUI();
}

void PvpUnitStatisticsPopup::UpdateUI() {
    ShowMaps();
    std::string jobs;
    // Ids without a row are skipped, and the separator is added from the second name on; if no
    // name is left, the whole line is hidden.
    for (const int id : RecommendedJobs(m_battleMode, m_warId))
        if (const JobType* const job = Rows<JobType>()[id])
            jobs += (jobs.empty() ? "" : ", ") + LocalizedText(job->name).Build();
    Util::SetObjectVisible(object().Find("Jobs"), !jobs.empty());
    Util::SetUILabel(object().Find("Jobs/Value"), {"{0}", jobs});
    Util::SetObjectVisible(object().Find("Filter/Box/Mark"), m_isFilter);

    using enum PvpUnitStatisticsType;
    const PvpUnitStatistics* const known = PvpUnitStatisticsStore::Of(m_battleMode).Find(m_warId);
    std::vector<RankedUnit> units;
    // Tab and filter pick one of four lists. Each entry gets its place and the play count of the
    // first, which is the highest after sorting: counts of 200, 150 and 50 become places 1, 2 and
    // 3, all with 200 as their top count. Equal counts still get different places.
    if (known)
        for (const PvpUnitStatistic& unit : (*known)[m_isLeader ? (m_isFilter ? SupportTopRanker : Support)
                                                                : (m_isFilter ? TopRanker : All)])
            units.push_back({unit, static_cast<int>(units.size()) + 1,
                             units.empty() ? unit.playCount : units.front().unit.playCount});
    // Has to come before the units are moved into the list, as the vector can't be relied on
    // afterwards.
    Util::SetObjectVisible(object().Find("Empty"), units.empty());
    if (auto* const list = Util::GetSpecificComponent<UIReuseGrid>(&object(), "Units/Scroll View/Grid")) {
        list->ChangeItem(std::move(units));
        list->SetPostion(0);
    }
}

// ---- A hero

void PvpUnitStatisticListItem::Describe(engine::ComponentClass& type) {
    type.Operation("OnClick", &PvpUnitStatisticListItem::OnClick);
}
void PvpUnitStatisticListItem::UpdateData(const RankedUnit& entry) {
    // Kept for OnClick, which gets no entry; a reused cell must answer for the hero it shows now.
    m_unitId = entry.unit.unitId;
    const Unit* const unit = Rows<Unit>()[m_unitId];
    Util::SetUILabel(object().Find("Rank"), {"{0}위", entry.ranking});
    Util::SetUITexture(object().Find("Face"), SpritesLib::GetFaceTextureByUnitIdAndSkinItemId(m_unitId, 0));
    if (auto* const frame = object().GetInChildren<UnitGradeFrameController>(true))
        frame->UpdateProfileFrame(m_unitId);
    Util::SetUILabel(object().Find("Name"), unit ? unit->name : Text());
    Util::SetUILabel(object().Find("Percent"), {"{0}%", entry.unit.percent});
    // The bar is relative to the most played hero, while the label shows the server's percentage.
    // With a top count of 200, a hero with 150 plays fills 0.75 of it. The minimum of 1 avoids a
    // division by zero when nobody has played.
    if (auto* const bar = Util::GetSpecificComponent<engine::ProgressBar>(&object(), "Bar"))
        bar->SetValue(static_cast<float>(entry.unit.playCount) /
                      static_cast<float>(std::max(1, entry.topCount)));
}
void PvpUnitStatisticListItem::OnClick() {
    // A hero that the player owns is opened as the player's own unit, any other by its id alone.
    if (const auto& own = Mine().units->GetUserUnitFromID(m_unitId))
        PanelUnitTreeInfo::ShowPopup(own);
    else
        PanelUnitTreeInfo::ShowInfoPopup(m_unitId, 1, 0);
}
