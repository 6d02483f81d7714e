/*
 * Shows the nation's screen with its four tabs: soldiers, research, schemes and the nation's
 * record. ShowDetail stores the wanted tab in the static ms_currentTab and creates the panel;
 * ShowPanelImpl selects that tab, subscribes to changes and calls UpdateUI, which later tab
 * changes call again. While the panel is open, the buttons of the world map are hidden. The record
 * is filled from the player data on the device, and its sham battle line is refreshed when the
 * server's answer updates that data.
 */
#include "world/nation/panel_nation.h"

#include "core/build.h"
#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "data/tables/lords.h"
#include "data/tables/texts.h"
#include "data/tables/towns.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/scroll_view.h"
#include "net/http_request.h"
#include "player/land/user_states.h"
#include "player/land/user_techs.h"
#include "player/land/user_towns.h"
#include "player/missions/user_instances.h"
#include "player/my_user_data.h"
#include "player/own_nation_name.h"
#include "player/units/user_units.h"
#include "ui/construction.h"
#include "ui/reward_grid.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "world/menu/panel_world_map_main.h"
#include "world/nation/nation_name.h"
#include "world/nation/panel_research.h"
#include "world/nation/state_map.h"
#include "world/soldiers/panel_soldier_training.h"

COMPONENT(PanelNation)
COMPONENT(StateRewardListItem)

namespace {

// The page and the button of each tab, in the order of NationTab.
constexpr const char* pages[] = {"Mercenary", "Research", "SecretScheme", "NationInfo"};
constexpr const char* tabs[] = {"BtnMercenary", "BtnResearch", "BtnScheme", "BtnNation"};

}  // namespace

void PanelNation::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("ClickChangeNationName", &PanelNation::ClickChangeNationName);
}

void PanelNation::ShowDetail(NationTab tab) {
    // Set before the panel is created, because ShowPanelImpl reads it to choose the first tab.
    ms_currentTab = tab;
    if (auto* const panel =
            Util::InstantiateOnUIRoot<PanelNation>(PrefabsLib::GetPrefab("Prefabs/WorldMap/PanelNation")))
        panel->ShowPanel();
}

bool PanelNation::ShowTech(int techId) {
    // An unknown id opens nothing. For a known one the screen opens even if the result is false,
    // which then means that the research page or its shortcut wasn't available.
    if (!Rows<Tech>()[techId]) return false;
    ShowDetail(NationTab::Research);
    engine::Object* const root = Util::GetUIObjectOnRoot("PanelNation/Research");
    auto* const research = root ? root->Get<PanelResearch>() : nullptr;
    return research && research->ShortCutSpecificTech(techId);
}

void PanelNation::ShowPanelImpl() {
    PanelWorldMapMain::SetVisibleAllUI(false);
    if (auto* const strip = Util::GetSpecificComponent<ZorvikTabButtons>(&object(), "Tabs")) {
        // The tab is selected before the listener is added, so this first choice doesn't run
        // OnTabChanged; UpdateUI is called once at the end instead.
        strip->SelectTab(tabs[ToInt(ms_currentTab)]);
        strip->OnTabChanged.Add({this, &PanelNation::OnTabChanged});
    }
    if (auto* const research = Util::GetSpecificComponent<PanelResearch>(&object(), "Research"))
        research->OnResearchUIChanged.Add({this, &PanelNation::UpdateResearchInfo});
    // The player data outlives this panel, so OnDestroyed has to remove this handler. The tab
    // strip and the research page are parts of the panel and go with it.
    Mine().info->deserializeCallback.Add({this, &PanelNation::UpdateShamInfos});
    UpdateUI();
}
void PanelNation::ClosePanelImpl() { PanelWorldMapMain::SetVisibleAllUI(true); }
void PanelNation::OnDestroyed() {
    Mine().info->deserializeCallback.Remove({this, &PanelNation::UpdateShamInfos});
}

void PanelNation::OnTabChanged(ZorvikButton& tab) {
    // The position in tabs is the tab's value: "BtnScheme" is at index 2 and so shows pages[2],
    // "SecretScheme". An unknown name falls back to 0, the soldiers' page.
    const auto* const found = std::ranges::find(tabs, tab.object().name());
    ms_currentTab = NationTab{found == std::end(tabs) ? 0 : static_cast<int>(found - tabs)};
    UpdateUI();
}

void PanelNation::UpdateUI() {
    for (const char* const page : pages)
        Util::SetObjectVisible(object().Find(page), page == pages[ToInt(ms_currentTab)]);
    // The soldiers' page is embedded once, at the first visit to its tab. The tab is tested first,
    // since exchange sets the flag as soon as it runs.
    if (ms_currentTab == NationTab::Mercenary && !std::exchange(m_hasMercenaries, true))
        if (auto* const soldiers = Util::GetSpecificComponent<PanelSoldierTraining>(&object(), "Mercenary"))
            soldiers->Embed();
    // Done for every tab, because the mark on BtnResearch is in the strip and can be seen from all
    // pages.
    UpdateResearchInfo();
    if (ms_currentTab == NationTab::Nation) UpdateNationPanel();
}

// Marks the kinds of research in which something new can be reached.
void PanelNation::UpdateResearchInfo() {
    // One flag for each kind of research. A kind already marked isn't checked again, and the range
    // check on Tab keeps other values from writing outside the array.
    bool isNew[3]{};
    for (const Tech& tech : Rows<Tech>())
        if (Util::OpenedContentByCountryCode(tech.country) && tech.Tab >= 0 && tech.Tab < 3 &&
            !isNew[tech.Tab])
            isNew[tech.Tab] = Util::IsTechNeedNewTag(tech, Util::GetTechUserLevel(tech));
    // The kinds count from 0 in the table but from 1 in the object names: Tab 1 marks
    // ResearchType_2.
    for (int tab = 0; tab < 3; ++tab)
        Util::SetObjectVisible(object().Find(Format("Research/Tabs/ResearchType_{0}/newtag", tab + 1)),
                               isNew[tab]);
    Util::SetObjectVisible(object().Find("Tabs/BtnResearch/newtag"), isNew[0] || isNew[1] || isNew[2]);
}

// ---- The nation's record

void PanelNation::UpdateNationPanel() {
    const MyUserData& player = Mine();
    const auto show = [&](const char* line, const LocalizedText& text) {
        Util::SetUILabel(object().Find(Format("NationInfo/Records/{0}/Value", line)), text);
    };
    Util::SetUILabel(object().Find("NationInfo/Name/Label"), {"{0}", OwnNationName()});

    const int all = player.units->size(), available = player.units->Count(&UserUnit::isEnoughEnergy);
    show("AllUnits", {"{0} 명", all});
    show("AvailableUnits", {"{0} 명", available});
    // Units without enough energy count as injured: of 40 units with 33 available, 7 are injured.
    show("InjuredUnits", {"{0} 명", all - available});

    int large = 0, medium = 0, small = 0;
    // Lower grades are larger: grade 1 counts as large, 2 as medium and 3 as small. Only towns
    // that pass IsOwnCastle are counted.
    for (const auto& town : player.towns->Where(&UserTown::IsOwnCastle))
        ++(town->townInfo->grade < 2 ? large : town->townInfo->grade == 2 ? medium : small);
    show("Towns", {"대형 {0} 개 / 중형 {1} 개 / 소형 {2} 개", large, medium, small});

    int won = 0, tried = 0;
    for (const auto& instance : *player.instances) {
        won += instance->totalCnt;
        tried += instance->tryCnt;
    }
    const auto showBattles = [&](const char* line, int wins, int losses) {
        show(line,
             {"{0} / {1}", LocalizedText("{0} 승", wins).Build(), LocalizedText("{0} 패", losses).Build()});
    };
    showBattles("Multiplay", player.info->multiPlayWin, player.info->multiPlayLose);
    // Tries include the wins, so the rest are losses: 10 tries with 7 wins give 3. If the records
    // have more wins than tries, max keeps the losses at 0.
    showBattles("Events", won, std::max(tried - won, 0));
    UpdateShamInfos();
    UpdateStateInfo();
    // The known figures are already on screen by now. The check keeps quick tab changes from
    // starting a second request while one is running.
    if (!m_request.IsRunning()) m_request = StartRoutine(RequestShamInfos());
}

void PanelNation::UpdateShamInfos() {
    const UserInfo& user = *Mine().info;
    Util::SetUILabel(object().Find("NationInfo/Records/Sham/Value"),
                     {"{0} / {1}", LocalizedText("{0} 승", user.shamWin).Build(),
                      LocalizedText("{0} 패", user.shamLose).Build()});
}
// The sham battle records come with the reply's player data, so the reply itself isn't read.
engine::Routine PanelNation::RequestShamInfos() {
    co_await HttpRequest::SendAndWait("/sham/requestShamInfos", {});
}

void PanelNation::UpdateStateInfo() {
    const MyUserData& player = Mine();
    Util::SetObjectVisible(object().Find("NationInfo/Map/Glow"), player.states->isAllStatesConquered());
    engine::Object* const map = object().Find("NationInfo/Map/TacticAreas");
    StateMap::Show(map);

    engine::Object* const grid = object().Find("NationInfo/List/Scroll View/Grid");
    if (!grid) return;
    // The list is rebuilt from nothing on each call, so the old rows must go first or they would
    // appear twice.
    Extensions::DeleteChild(*grid);
    for (const auto& state : *player.states) {
        // A state needs a row in the data table for its name and reward; one without it is left
        // out, even if conquered.
        const State* const row = state->stateData();
        if (!state->isConquered || !row) continue;
        auto* const item = Util::InstantiateOn<StateRewardListItem>(PrefabsLib::stateRewardListItem(), grid);
        if (!item) continue;
        item->UpdateUI(*row);
        // Tapping a row shows the map again with just that state's id. The id is copied into the
        // handler, as the loop's variables are gone by the time of the tap.
        Util::SetButtonClick(&item->object(), {this, [map, id = row->id] { StateMap::Show(map, {&id, 1}); }});
    }
    // Judged by the rows actually created, so the notice also appears if conquered states were all
    // skipped.
    Util::SetObjectVisible(object().Find("NationInfo/NoList"), grid->childCount() == 0);
    if (auto* const rows = grid->Get<engine::Grid>()) rows->Reposition();
    if (auto* const view = grid->GetInParents<engine::ScrollView>()) view->ResetPosition();
}

void StateRewardListItem::UpdateUI(const State& state) const {
    Util::SetUILabel(object().Find("StateName"), state.name);
    // The daily reward is taken from the first reward of the state's mail. A state whose mail
    // isn't in the table shows only its name.
    if (const Mail* const mail = Rows<Mail>()[state.dailyMail])
        Util::AddRewardUI(object().Find("Grid"),
                          RewardInfo::GetRewardInfos(mail->reward0, EnumData::RewardType{mail->type0}),
                          {.scale = 0.64f, .showLimit = 4});
}

// ---- The nation's name

void PanelNation::ClickChangeNationName() { StartRoutine(ChangeNationName()); }
engine::Routine PanelNation::ChangeNationName() {
    // Waits until the popup is done, then writes the label anew. After a cancelled change this
    // simply repeats the old name.
    co_await NationName::Change();
    Util::SetUILabel(object().Find("NationInfo/Name/Label"), {"{0}", OwnNationName()});
}
