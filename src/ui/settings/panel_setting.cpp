/*
 * Shows the settings in tabs and tells whether they may be changed at the moment. Whatever alters
 * the view ends in UpdateUI, which activates the root of m_currentTab, deactivates the others and
 * refreshes the controls in the active one. The controls store their values themselves, so closing
 * only flushes the preferences and passes on changed notice settings. ShowPopup doesn't check
 * IsAllowed; that is up to its callers.
 */
#include "ui/settings/panel_setting.h"

#include "core/battle/running_battle.h"
#include "core/battle/running_script.h"
#include "core/build.h"
#include "core/loaded_scene_check_util.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sounds_lib.h"
#include "engine/application.h"
#include "engine/device/device.h"
#include "engine/device/preferences.h"
#include "engine/widgets/grid.h"
#include "player/user_options.h"
#include "ui/construction.h"
#include "ui/settings/option_controls.h"
#include "ui/show_info_msg.h"
#include "ui/widget_util.h"

COMPONENT(PanelSetting)

void PanelSetting::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Field("tabButtons", &PanelSetting::m_tabButtons);
}

void PanelSetting::ShowPopup() {
    if (auto* const panel = Util::InstantiateOnUIRoot<PanelSetting>(PrefabsLib::settingPanel()))
        panel->ShowPanel();
}

bool PanelSetting::IsAllowed(bool alsoWhileSettingUpArena) {
    if (!LoadedSceneCheckUtil::isBattleState()) return true;
    // Stands before the test below, which asks for IDLE and would refuse the arena setup.
    if (alsoWhileSettingUpArena && runningBattle.controlStatus == ControlStatus::ARENA_SETTING) return true;
    return runningBattle.isUserMode() && runningBattle.controlStatus == ControlStatus::IDLE &&
           !runningScript.isRunning;
}

bool PanelSetting::CheckAllowed(engine::Object& tapped, bool alsoWhileSettingUpArena) {
    if (IsAllowed(alsoWhileSettingUpArena)) return true;
    ShowInfoMsg::On(tapped, "게임 옵션 변경이 불가능한 상태입니다. 조작 가능 상태에서 다시 시도해주세요.", 1);
    engine::SoundManager::PlaySE(SoundsLib::m_audioclip_fail());
    return false;
}

void PanelSetting::OnStarted() {
    if (!m_tabButtons) return;
    Util::SetObjectVisible(m_tabButtons->object().Find("BtnKeyboard"), engine::IsDesktop());
    Util::SetObjectVisible(m_tabButtons->object().Find("BtnDebug"), Debug::isDebugBuild);
    m_tabButtons->OnTabChanged.Add({this, &PanelSetting::OnTabChanged});
    m_tabButtons->SelectTab("BtnGeneral");
    // Needed in addition to SelectTab: General is already the current tab at first, so
    // OnTabChanged returns without an update.
    UpdateUI();
}

void PanelSetting::OnTabChanged(ZorvikButton& button) {
    constexpr std::pair<std::string_view, SettingTab> tabs[] = {
        {"BtnGeneral", SettingTab::General}, {"BtnScreenSound", SettingTab::Screen},
        {"BtnNoticeEtc", SettingTab::Noti},  {"BtnEtc", SettingTab::Etc},
        {"BtnInfo", SettingTab::Info},       {"BtnKeyboard", SettingTab::Keyboard},
        {"BtnDebug", SettingTab::Debug}};
    // Tabs are recognised by the name of the button's object, so renaming a button needs a change
    // in the table; an unknown name is ignored.
    const auto* const tab =
        std::ranges::find(tabs, button.object().name(), &std::pair<std::string_view, SettingTab>::first);
    if (tab == std::end(tabs) || tab->second == m_currentTab) return;
    m_currentTab = tab->second;
    UpdateUI();
}

void PanelSetting::UpdateUI() {
    for (const SettingTab tab : {SettingTab::General, SettingTab::Screen, SettingTab::Noti, SettingTab::Etc,
                                 SettingTab::Debug, SettingTab::Info, SettingTab::Keyboard}) {
        // The root of a tab has to be named like its enum value. A tab without a root is skipped.
        engine::Object* const root = object().Find(EnumName(tab));
        if (!root) continue;
        root->SetActive(tab == m_currentTab && (tab != SettingTab::Debug || Debug::isDebugBuild));
        if (!root->IsActiveSelf()) continue;
        // Comes before the grids are arranged, because switches can hide or show themselves in it,
        // which changes the rows to be placed.
        OptionControl::UpdateAll(*root);
        for (engine::Grid* const grid : root->GetAllInChildren<engine::Grid>()) grid->Reposition();
    }
}

void PanelSetting::ClosePanelImpl() {
    engine::Stored().Flush();
    // Clears the flag while reading it, so closing again without a new change doesn't repeat the
    // update.
    if (std::exchange(notiOptionChanged, false)) UserOptions::instance().UpdateNotiSetting();
}
