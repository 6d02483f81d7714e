/*
 * Builds tabs from the mission titles and shows the missions of the selected one, either as pages
 * of epic cells with a detail view or as a reused list. Taps on tabs, cells and page buttons
 * change the selection fields and call UpdateUI, which merely sets m_isOld; the data callbacks set
 * it too. OnUpdate then redraws from the tables and the player's held missions. Tabs are found
 * again by their object name, the title id, so MakeTabs and OnUpdate must agree on it.
 */
#include "social/missions/panel_missions.h"

#include "commerce/season_pass/popup_season_pass_pay.h"
#include "core/build.h"
#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "data/tables/missions.h"
#include "engine/widgets/grid.h"
#include "player/goods/user_season_passes.h"
#include "player/missions/user_common_missions.h"
#include "player/my_user_data.h"
#include "social/missions/common_mission_info.h"
#include "social/missions/mission_actions.h"
#include "ui/construction.h"
#include "ui/widget_util.h"

COMPONENT(PanelMissions)

namespace {

// CommonMissiontitles ids with layouts of their own.
constexpr int epicTitle = 0, specialTitle = 1, heldOnlyTitle = 6;
constexpr int epicsOnAPage = 10, epicsInARow = 5;

bool IsTaken(const CommonMission& mission) {
    const auto& held = (*Mine().commonMissions)[mission.id];
    return held && held->AcceptedReward();
}
// Decides the tag on a tab. Missions of the season pass count only once the pass has been
// purchased, so a completed one lights no tag before that.
bool IsRewardWaiting(const CommonMission* mission) {
    const auto& held = (*Mine().commonMissions)[mission->id];
    const bool isOpen = mission->category != ToInt(EnumData::CommonMissionType::SEASONPASS) ||
                        Mine().userSeasonPasses->cashshopItemPurchased();
    return isOpen && held && Mine().commonMissions->IsCompleted(*held) && !held->AcceptedReward();
}

// Filters by title and by the country the content is open in. For heldOnlyTitle a mission must
// also be held by the player, so that list can be empty while the table has rows for it.
std::vector<const CommonMission*> MissionsOf(const CommonMissiontitle& title) {
    return Rows<CommonMission>().Where([&](const CommonMission& row) {
        return row.category == title.category && row.subcategory == title.id &&
               Util::OpenedContentByCountryCode(row.country) &&
               (title.id != heldOnlyTitle || (*Mine().commonMissions)[row.id]);
    });
}

}  // namespace

PanelMissions::PanelMissions() = default;
PanelMissions::~PanelMissions() = default;

void PanelMissions::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnClickEpicPagePrev", &PanelMissions::OnClickEpicPagePrev);
    type.Operation("OnClickEpicPageNext", &PanelMissions::OnClickEpicPageNext);
}

void PanelMissions::Show() {
    if (auto* const panel = Util::InstantiateOnUIRoot<PanelMissions>(PrefabsLib::popupMissions()))
        panel->ShowPanel();
}

void PanelMissions::OnCreated() {
    object().SetName("PanelMissions");
    // Has to exist before the next line, which registers its address as a listener.
    m_before = std::make_unique<LevelsBefore>();
    PopupSeasonPassPay::OnLevelsCelebrated.Add({m_before.get(), &LevelsBefore::ForgetPass});
    MakeTabs();
    const MyUserData& mine = Mine();
    mine.commonMissions->updateCallback.Add({this, &PanelMissions::UpdateUI});
    mine.commonMissions->deserializeCallback.Add({this, &PanelMissions::UpdateUI});
    mine.userSeasonPasses->deserializeCashShopInfoCallback.Add({this, &PanelMissions::UpdateUI});
}
void PanelMissions::OnDestroyed() {
    // Takes the same pointer that was added, so m_before must not be reset or replaced while the
    // panel lives.
    PopupSeasonPassPay::OnLevelsCelebrated.Remove({m_before.get(), &LevelsBefore::ForgetPass});
    const MyUserData& mine = Mine();
    mine.commonMissions->updateCallback.Remove({this, &PanelMissions::UpdateUI});
    mine.commonMissions->deserializeCallback.Remove({this, &PanelMissions::UpdateUI});
    mine.userSeasonPasses->deserializeCashShopInfoCallback.Remove({this, &PanelMissions::UpdateUI});
}
void PanelMissions::ClosePanelImpl() { m_before->CelebrateNewOnes(); }

// ---- The tabs

void PanelMissions::MakeTabs() {
    engine::Object* const grid = object().Find("List/Grid");
    if (!grid) return;
    for (const CommonMissiontitle& title : Rows<CommonMissiontitle>()) {
        // Tabs are made just once, in OnCreated. If the first such mission arrives while the panel
        // is open, its tab appears only when the panel is created again.
        if (title.id == heldOnlyTitle && MissionsOf(title).empty()) continue;
        engine::Object* const tab = Util::InstantiateOn(PrefabsLib::commonMissionListItem(), grid,
                                                        {.targetName = std::to_string(title.id)});
        if (!tab) continue;
        Util::SetUILabel(tab->Find("Label"), title.name);
        Util::SetButtonClick(tab, {this, [this, id = title.id] { SelectTab(id); }});
    }
    grid->Get<engine::Grid>()->Reposition();
}

void PanelMissions::SelectTab(int titleId) {
    // The exchange stores the new id and yields the old one, so tapping the selected tab again
    // neither scrolls nor redraws.
    if (std::exchange(m_selectedTabId, titleId) == titleId) return;
    // One list serves the titles that have no layout of their own, so it would otherwise open at
    // the scroll position of the title before.
    if (auto* const list = Util::GetSpecificComponent<UIReuseGrid>(&object(), "Missions/Scroll View/Grid"))
        list->SetPostion(0);
    UpdateUI();
}

// ---- Display

void PanelMissions::OnUpdate() {
    // The flag is cleared before drawing, so an UpdateUI raised during the draw isn't lost but
    // leads to another draw.
    if (!std::exchange(m_isOld, false)) return;
    const auto& titles = Rows<CommonMissiontitle>();
    for (const CommonMissiontitle& title : titles) {
        const engine::Object* const tab = object().Find("List/Grid/" + std::to_string(title.id));
        if (!tab) continue;
        Util::SetObjectVisible(tab->Find("Select"), title.id == m_selectedTabId);
        Util::SetObjectVisible(tab->Find("newtag"), std::ranges::any_of(MissionsOf(title), IsRewardWaiting));
    }
    const CommonMissiontitle* const title = titles[m_selectedTabId];
    if (!title) return;
    const MissionRows missions = MissionsOf(*title);
    Util::SetUILabel(object().Find("Title/Label"), title->name);
    Util::SetUILabel(object().Find("SubTitle"), title->desc);
    const auto taken = std::ranges::count_if(missions, [](const auto* row) { return IsTaken(*row); });
    Util::SetUILabel(object().Find("Count"), {"{0}/{1}", taken, missions.size()});

    const bool isEpic = m_selectedTabId == epicTitle;
    Util::SetObjectVisible(object().Find("Epics"), isEpic);
    const bool isSpecial = m_selectedTabId == specialTitle;
    Util::SetObjectVisible(object().Find("Specials"), isSpecial);
    Util::SetObjectVisible(object().Find("Missions"), !isEpic && !isSpecial);
    if (isEpic) return ShowEpics(missions);
    auto* const list = Util::GetSpecificComponent<UIReuseGrid>(
        object().Find(isSpecial ? "Specials" : "Missions"), "Scroll View/Grid");
    if (!list) return;
    std::vector<int> ids;
    for (const CommonMission* const mission : missions) ids.push_back(mission->id);
    list->ChangeItem(std::move(ids));
}

// ---- Epic missions

// Selects the first epic mission whose reward wasn't taken, from the selected one on, or else the last
// mission.
void PanelMissions::GoOnWithEpics(const MissionRows& missions) {
    // Needs at least one mission, since the fallback below steps back from the end.
    const auto selected = std::ranges::find(missions, m_selectedEpicId, &CommonMission::id);
    // Missions the player doesn't hold are passed over. The search starts at the selection and
    // doesn't wrap round, so earlier ones with untaken rewards are not found.
    const auto next =
        std::find_if(selected == missions.end() ? missions.begin() : selected, missions.end(),
                     [](const auto* row) { return (*Mine().commonMissions)[row->id] && !IsTaken(*row); });
    // With nothing left to go on to, a selection that is in the list stays. The last mission is
    // chosen only when the selected id isn't in the list.
    const auto chosen = next != missions.end()       ? next
                        : selected != missions.end() ? selected
                                                     : missions.end() - 1;
    m_selectedEpicId = (*chosen)->id;
    // Brings the page of the chosen mission into view: index 23 gives 23 / 10 = 2, the third page.
    m_currentEpicPage = static_cast<int>(chosen - missions.begin()) / epicsOnAPage;
}

void PanelMissions::ShowEpics(const MissionRows& missions) {
    // GoOnWithEpics can't choose from an empty list.
    if (missions.empty()) return;
    const CommonMission* selected = Rows<CommonMission>()[m_selectedEpicId];
    // The selection goes on when the panel opens, and after the reward of the selected mission was taken.
    if (!selected || (!m_wasTaken && IsTaken(*selected))) GoOnWithEpics(missions);
    // Looked up again because GoOnWithEpics may have changed the id.
    selected = Rows<CommonMission>()[m_selectedEpicId];
    // Remembered for the next draw. A change from false to taken means the reward was claimed in
    // between and the selection moves on; a mission that was already taken when chosen stays
    // selected.
    m_wasTaken = IsTaken(*selected);

    // Subtracting one keeps a full page from adding an empty one: 20 missions give 19 / 10 = 1,
    // two pages, and 21 give 2, three pages.
    const int count = static_cast<int>(missions.size()), lastPage = (count - 1) / epicsOnAPage;
    const engine::Object& page = *object().Find("Epics");
    for (int i = 0; i < epicsOnAPage; ++i) {
        engine::Object* const cell = page.Find("Grid/" + std::to_string(i + 1));
        if (!cell) continue;
        const int place = m_currentEpicPage * epicsOnAPage + i;
        // Cells past the end get id 0. With 23 missions, the third page has places 20 to 22 in its
        // first three cells and 0 in the other seven.
        const int id = place < count ? missions[static_cast<std::size_t>(place)]->id : 0;
        cell->Get<CommonMissionInfo>()->UpdateData(id);
        Util::SetObjectVisible(cell->Find("Select"), id == m_selectedEpicId);
        // The arrow points to the next cell in the row, so it is left out at i = 4 and i = 9,
        // where a row ends, and at the last mission.
        Util::SetObjectVisible(cell->Find("NextArrow"), place + 1 < count && (i + 1) % epicsInARow != 0);
        // The same cells serve each page, so the click has to be replaced at every draw to carry
        // the id now shown.
        Util::ReplaceButtonClick(cell, {this, [this, id] { SelectEpic(id); }});
    }
    Util::SetUILabel(page.Find("Page/Count"), {"{0}/{1}", m_currentEpicPage + 1, lastPage + 1});
    Util::SetButtonEnable(page.Find("Page/Previous"), m_currentEpicPage > 0);
    Util::SetButtonEnable(page.Find("Page/Next"), m_currentEpicPage < lastPage);

    page.Find("Detail")->Get<CommonMissionInfo>()->UpdateData(m_selectedEpicId);
    // The detail is dimmed for a mission that isn't held, and for an untaken one while the epic
    // before it still has its reward to take.
    const auto& held = (*Mine().commonMissions)[m_selectedEpicId];
    const auto previous = held ? Mine().commonMissions->GetPrevEpicMission(*held) : nullptr;
    Util::SetObjectVisible(page.Find("Detail/Dim"),
                           !held || (!m_wasTaken && previous && !previous->AcceptedReward()));
}

// Sets m_wasTaken at once, so that choosing a finished mission to read it isn't mistaken by
// ShowEpics for a reward just taken.
void PanelMissions::SelectEpic(int missionId) {
    m_selectedEpicId = missionId;
    m_wasTaken = IsTaken(*Rows<CommonMission>()[missionId]);
    UpdateUI();
}
// Leaves the selection alone: the detail goes on showing the chosen mission while the cells show
// another page.
void PanelMissions::TurnPage(int pages) {
    m_currentEpicPage += pages;  // the buttons are disabled at the first and the last page
    UpdateUI();
}
