/*
 * Shows the stages of the arena run on two pages, one for the next stage and one listing the run's
 * stages. Show creates the popup, notes the wanted page and pauses an open battle; ShowPanelImpl
 * then fills both pages at once, so changing tabs merely switches which page is visible. The list
 * passes its levels to ArenaAllStageInfoListItem, which fills a cell from one level. The content
 * comes from the player's run and levels and from the data tables.
 */
#include "pvp/arena/popup_arena_stage_info.h"

#include "battle/field/battle_missions.h"
#include "battle/time_controller.h"
#include "core/battle/running_battle.h"
#include "core/loaded_scene_check_util.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "data/tables/arena.h"
#include "data/tables/units.h"
#include "engine/widgets/grid.h"
#include "player/contests/user_arenas.h"
#include "player/my_user_data.h"
#include "pvp/arena/arena_shows.h"
#include "pvp/arena/arena_util.h"
#include "social/missions/mission_info_ui.h"
#include "ui/construction.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "ui/widgets/buttons/zorvik_ui_button.h"

COMPONENT(PopupArenaStageInfo)
COMPONENT(ArenaAllStageInfoListItem)

using EnumData::MISSION_STATUS;

// The button among the battle's buttons that opens the stage's information.
class ClickArenaBattleInfo : public ZorvikUIButton {
    void UpdateButtonState() override {}
    void OnClickImpl() override { PopupArenaStageInfo::Show(PopupArenaStageInfo::TabType::Current); }
};
COMPONENT(ClickArenaBattleInfo)

void PopupArenaStageInfo::Show(TabType tab) {
    auto* const popup = Util::InstantiateOnUIRoot<PopupArenaStageInfo>(PrefabsLib::popupArenaStageInfo());
    if (!popup) return;
    popup->m_tab = tab;
    // A battle that is already paused is left alone and the flag stays false, so closing this
    // popup doesn't end a pause that something else has set.
    if (LoadedSceneCheckUtil::isBattleMap() && !TimeController::instance().paused()) {
        TimeController::instance().Pause();
        popup->m_hasStoppedBattle = true;
    }
    popup->ShowPanel();
}
void PopupArenaStageInfo::ClosePanelImpl() {
    // The battle's time controller can be gone by the time the popup closes, hence the test for an
    // instance before using it.
    if (m_hasStoppedBattle && TimeController::hasInstance()) TimeController::instance().Resume();
}

void PopupArenaStageInfo::ShowPanelImpl() {
    UpdateCurrentStageUI();
    UpdateAllStageUI();
    if (auto* const tabs = object().GetInChildren<ZorvikTabButtons>(true)) {
        tabs->OnTabChanged.Add({this, &PopupArenaStageInfo::OnTabChanged});
        tabs->SelectTab(ToInt(m_tab));
    }
}
void PopupArenaStageInfo::OnTabChanged(ZorvikButton& tab) {
    // The tab's place among its siblings is taken as the enum value, 0 for Current and 1 for All,
    // so the tabs in the prefab have to keep the order of TabType.
    m_tab = TabType{tab.object().siblingIndex()};
    Util::SetObjectVisible(object().Find("Current"), m_tab == TabType::Current);
    Util::SetObjectVisible(object().Find("All"), m_tab == TabType::All);
}

// ---- The next stage

void PopupArenaStageInfo::UpdateCurrentStageUI() {
    const engine::Object* const page = object().Find("Current");
    const auto run = Mine().userArenas->GetCurrentArenaInfo();
    // Until its first battle a run is at level 0, which has no stage; the first one is shown.
    const auto level = run ? (*Mine().userArenaLevels)[std::max(1, run->curLevel)] : nullptr;
    const ArenaLevel* const row = level ? level->GetPd() : nullptr;
    const ArenaStage* const stage = level ? level->GetStagePd() : nullptr;
    if (!page || !row || !stage) return;
    Util::SetUILabel(page->Find("StageDesc/Name"), stage->name);
    Util::SetUILabel(page->Find("StageDesc/Stage"), row->name);
    Util::SetUILabel(page->Find("StageDesc/Desc"), stage->desc);
    std::vector<MissionInfoUI::Line> missions;
    for (const int id : stage->mission) missions.push_back({id});
    if (auto* const list = page->GetInChildren<MissionInfoUI>(true)) list->SetMissions(missions);
    Util::SetUILabel(page->Find("BattleInfo/Turn/Value"), {"{0}", stage->turn});
    ArenaUtil::SetTileInfoUI(page->Find("BattleInfo/Tile"), *stage);
    ArenaUtil::SetWeatherUI(page->Find("BattleInfo/Weathers"), *stage);
    engine::Object* const passives = page->Find("Passive/Scroll View/Grid");
    // Adds one icon per passive without clearing the grid first, which relies on this running once
    // per popup. The icons have to exist before SetGlobalPassiveUI gets the grid, and they are
    // laid out last.
    for (int i = 0; passives && i < stage->globalPassive.size(); ++i)
        Util::InstantiateOn(PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/Multiplay/Arena/StagePassive"),
                            passives);
    ArenaUtil::SetGlobalPassiveUI(passives, *stage);
    if (auto* const layout = passives ? passives->Get<engine::Grid>() : nullptr) layout->Reposition();
    ShowFormation(*level);
}

// Shows the enemies' places. If several enemies have the same place, the first one is shown.
void PopupArenaStageInfo::ShowFormation(const UserArenaLevel& level) {
    const engine::Object* const places = object().Find("Current/Position/Grid");
    const ArenaNPCFormation* const formation = level.GetNpcFormationPd();
    const ArenaLevel* const row = level.GetPd();
    for (int place = 0; places && place < places->childCount(); ++place) {
        engine::Object& slot = *places->Child(place);
        const ArenaUnitEntry* enemy = nullptr;
        const ArenaNPCSetting* setting = nullptr;
        // Setting i belongs to enemy i, so the two lists are walked together up to the shorter
        // one: with 5 settings and 3 enemies, indexes 0 to 2 are tried. The loop ends at the first
        // match, which leaves setting pointing at the row of the enemy found.
        for (int i = 0; formation && !enemy && i < formation->npcSetting.size() &&
                        i < static_cast<int>(level.npcGroup.size());
             ++i) {
            const ArenaUnitEntry& entry = level.npcGroup[static_cast<std::size_t>(i)];
            setting = Rows<ArenaNPCSetting>()[formation->npcSetting[i]];
            if (setting && setting->tileIndex == place && Rows<Unit>()[entry.unitId]) enemy = &entry;
        }
        Util::SetButtonEnable(&slot, enemy != nullptr);
        Util::SetObjectVisible(slot.Find("Face"), enemy != nullptr);
        if (!enemy || !row) continue;
        Util::SetUITexture(slot.Find("Face"), SpritesLib::GetFaceTextureByUnitId(enemy->unitId));
        // The handler gets its own copy of the enemy, so it doesn't depend on the level's list
        // still being there at the click.
        Util::ReplaceButtonClick(
            &slot, [enemy = *enemy, setting, row] { ArenaUtil::ShowNpcUnitInfo(enemy, setting, *row); });
    }
}

// ---- All stages

void PopupArenaStageInfo::UpdateAllStageUI() {
    std::vector<std::shared_ptr<UserArenaLevel>> levels;
    for (int number = 1; number <= UserArenaLevels::maxLevel(); ++number)
        if (const auto& level = (*Mine().userArenaLevels)[number]) levels.push_back(level);
    engine::Object* const page = object().Find("All");
    if (auto* const grid = page ? page->GetInChildren<UIReuseGrid>(true) : nullptr)
        grid->ChangeItem(std::move(levels));
}

// The state of a mission. Until the server has settled a battle, the battle itself knows whether its missions
// are met.
static MISSION_STATUS GetMissionStatus(const UserArenaLevel& level, std::size_t index, int curLevel) {
    const auto told = [](bool isMet) { return isMet ? MISSION_STATUS::Success : MISSION_STATUS::Fail; };
    // Settled results are read from the level. With curLevel 4, levels 1 to 3 take this way, and
    // level 4 does once it is cleared. The index must lie within level.missions, which the
    // caller's loop ensures.
    if (level.level < curLevel || (level.level == curLevel && level.clear))
        return told(level.missions[index]);
    // After a victory the run is at the next level, while the won battle's map is still open: its missions
    // don't belong to that level.
    const bool hasBeenFought = level.level == curLevel && level.battleCnt > 0;
    // If level 3 has just been won and the run is at level 4 with battleCnt 0, level 4 gets None
    // although a battle map is open.
    if (!hasBeenFought || !LoadedSceneCheckUtil::isBattleMap() || !runningBattle.isEndBattle)
        return MISSION_STATUS::None;
    const auto& missions = BattleMissions::instance().missions();
    return index < missions.size() ? told(missions[index].IsSucceed()) : MISSION_STATUS::None;
}

void ArenaAllStageInfoListItem::UpdateData(const std::shared_ptr<UserArenaLevel>& level) {
    const auto run = Mine().userArenas->GetCurrentArenaInfo();
    const ArenaLevel* const row = level->GetPd();
    const ArenaStage* const stage = level->GetStagePd();
    if (!run || !row || !stage) return;
    // A completed run counts as one level further, so its last level is treated as past: with
    // curLevel 10 the value is 11, and the stored mission results of level 10 are used.
    const int current = run->curLevel + (run->state == EnumData::ArenaState::Complete ? 1 : 0);
    const bool isCurrent = !level->clear && level->level == current;
    Util::SetUILabel(object().Find("Name"), row->name);
    Util::SetUITexture(object().Find("Face"),
                       SpritesLib::GetFaceTextureByUnitId(ArenaUtil::GetEnemyFaceUnitId(level->level)));
    // At most one of the three marks is visible: a cleared level shows Clear, the current one
    // Current, and a boss shows Boss just while neither of these applies.
    Util::SetObjectVisible(object().Find("Clear"), level->clear);
    Util::SetObjectVisible(object().Find("Current"), isCurrent);
    Util::SetObjectVisible(object().Find("Boss"), !level->clear && !isCurrent && row->isBoss != 0);
    std::vector<MissionInfoUI::Line> missions;
    // Stops at the shorter list, as GetMissionStatus reads level->missions at this index without a
    // check.
    for (int i = 0; i < stage->mission.size() && i < std::ssize(level->missions); ++i)
        missions.push_back(
            {stage->mission[i], GetMissionStatus(*level, static_cast<std::size_t>(i), current)});
    if (auto* const list = object().GetInChildren<MissionInfoUI>(true)) list->SetMissions(missions);
    ArenaUtil::SetTileInfoUI(object().Find("Tile"), *stage);
    ArenaUtil::SetWeatherUI(object().Find("Weathers"), *stage);
    ArenaUtil::SetGlobalPassiveUI(object().Find("Passive"), *stage);
}
