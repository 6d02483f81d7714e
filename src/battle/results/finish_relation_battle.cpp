/*
 * Shows how a relation's battle or story has ended and reports it if the relation wasn't completed
 * before. After a battle the popup drives the screen; after a story, Show creates it and hands it
 * callbacks for restarting and leaving. UpdatePanelUI has to run before ShowFinish, because it
 * records m_wasCompleted, which decides whether anything is sent. Exit and Restart use the
 * callbacks where they are set, and the ways of FinishBase otherwise.
 */
#include "battle/results/finish_relation_battle.h"

#include "core/battle/running_battle.h"
#include "core/battle/running_script.h"
#include "core/battle/scene_data_pipe.h"
#include "core/loaded_scene_check_util.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sounds_lib.h"
#include "core/rounding.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/relations.h"
#include "engine/device/sound.h"
#include "engine/widgets/grid.h"
#include "heroes/relations/relation_view.h"
#include "net/plugin_manager.h"
#include "player/my_user_data.h"
#include "player/units/user_unit_relations.h"
#include "player/units/user_units.h"
#include "ui/construction.h"
#include "ui/navigation/common_mission_short_cut.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/unit_ui.h"

COMPONENT(FinishRelationBattle)

static const RelationList* Relation() { return Rows<RelationList>()[TheBattle().relationId]; }

void FinishRelationBattle::Describe(engine::ComponentClass& type) {
    FinishBase::Describe(type);
    type.Operation("Exit", &FinishRelationBattle::Exit);
    type.Operation("Restart", &FinishRelationBattle::Restart);
}

void FinishRelationBattle::Show(engine::Callback<void()> restart, engine::Callback<void()> exit) {
    auto* const screen = Util::InstantiateOnUIRoot<FinishRelationBattle>(PrefabsLib::FinishRelationBattle(),
                                                                         {.preserveLocalPosition = true});
    // Without a screen nobody could press a button, so the story is left straight away. This is
    // why exit is moved into the screen only further down.
    if (!screen) return exit();
    // A story can't be lost. The result is set before UpdatePanelUI, which picks its texts and
    // pictures by isWin().
    TheBattle().lastBattleResult = EnumData::BattleResult::WIN;
    screen->m_restart = std::move(restart);
    screen->m_exit = std::move(exit);
    screen->UpdatePanelUI();
    screen->ShowFinish();
    engine::SoundManager::PlaySE(
        SoundsLib::GetEndPopupSoundEffect(true));  // PopupFinish plays it after battles
}

// ---- The result

void FinishRelationBattle::UpdatePanelUI() {
    const RelationList* const relation = Relation();
    if (!relation) return;
    // Kept as it stood before the report, which may complete the relation.
    m_wasCompleted = Mine().unitRelations->IsCompleted(relation->id);
    Util::SetUILabel(object().Find("Title"), relation->name);
    Util::SetObjectVisible(object().Find("Victory"), isWin());
    Util::SetObjectVisible(object().Find("Lose"), !isWin());
    // A new bond takes precedence over the other two texts. For a relation already completed,
    // battleMapId tells a battle from a story, which has 0.
    Util::SetUILabel(object().Find("Victory/DTitle"), !m_wasCompleted ? "새로운 인연이 성사되었습니다."
                                                      : relation->battleMapId != 0 ? "전투 승리"
                                                                                   : "인연 시나리오 완료");
    Util::SetUILabel(object().Find("Lose/Desc"),
                     m_wasCompleted ? "이미 성사된 인연입니다.\n관리의 인연 도감에서 확인할 수 있습니다."
                                    : "전투에 패배하여 인연이 성사되지 못했습니다.");
    RelationView::ShowStats(object().Find("Victory/Stats"), *relation);
    RelationView::ShowPassives(object().Find("Victory/Passives"), *relation);
    UpdateFaces(*relation);
    const bool isStory = LoadedSceneCheckUtil::isScenarioMap();
    Util::SetObjectVisible(object().Find("Turn"), !isStory);
    // A story has no turns to show. It also returns before the buttons are shut, and has to:
    // SendRelationBattleEnd doesn't open them again after reporting a relation without a battle
    // map.
    if (isStory) return;
    // With a limit of 20, a battle that ended at currentTurn 20 gives turn 21, so it has run out
    // and shows 20 turns and 0 actions. At currentTurn 4 it shows 5 and the actions that are left.
    const int turn = runningBattle.currentTurn + 1;
    const bool hasRunOut = runningBattle.isEndBattle && turn > runningBattle.turnLimitation();
    Util::SetUILabel(
        object().Find("Turn"),
        {"{0}턴 {1}수 {2}", hasRunOut ? runningBattle.turnLimitation() : turn,
         hasRunOut ? 0 : runningBattle.ownerActionCount, LocalizedText(isWin() ? "승리" : "패배").Build()});
    SetButtonsEnable(false);
}

void FinishRelationBattle::UpdateFaces(const RelationList& relation) const {
    engine::Object* const faces = object().Find("Face");
    if (!faces) return;
    for (int i = 0; i < faces->childCount(); ++i) {
        engine::Object& place = *faces->Child(i);
        // Places beyond the number of heroes are hidden: with four places and three heroes the
        // fourth goes. Heroes beyond the number of places aren't shown.
        place.SetActive(i < relation.unitId.size());
        auto* const face = place.IsActiveSelf() ? place.GetInChildren<UnitUI>() : nullptr;
        if (!face) continue;
        const int unitId = relation.unitId[i];
        const auto& hero = Mine().units->GetUserUnitFromID(unitId);
        // A hero whom the player doesn't have is drawn with skin 0.
        face->SetUnit(unitId, hero ? hero->skinItemId : 0);
        Util::SetObjectVisible(place.Find("Victory"), isWin());
        Util::SetObjectVisible(place.Find("Lose"), !isWin());
    }
    // Comes after the loop, when it is settled which places are hidden.
    if (auto* const grid = faces->Get<engine::Grid>()) grid->Reposition();
}

void FinishRelationBattle::SetButtonsEnable(bool isEnable) const {
    for (const char* const button : {"BtnClose", "BtnRestart"})
        Util::SetButtonEnable(object().Find(button), isEnable);
}

// ---- The report to the server

void FinishRelationBattle::ShowFinish() {
    if (!m_wasCompleted) {
        StartRoutine(SendRelationBattleEnd());
        return;
    }
    if (const RelationList* const relation = Relation(); relation && relation->battleMapId > 0) {
        // No reply will pass through TakeResult here, so the battle is closed directly.
        CloseBattle();
        // The server hears nothing of this battle: what it has taught and used up doesn't last.
        Mine().RefreshUserData();
    }
    SetButtonsEnable(true);
}

engine::Routine FinishRelationBattle::SendRelationBattleEnd() {
    const RelationList* const relation = Relation();
    // Nothing can be reported without a row, but the player must still be able to leave.
    if (!relation) co_return SetButtonsEnable(true);
    // A story sends only its id. The routine ends without reading the reply, as there is no battle
    // to close and no experience to show.
    if (relation->battleMapId == 0) {
        co_await HttpRequest::SendAndWait("/relation/endBattle", {{"relation_id", relation->id}});
        co_return;
    }
    const std::string result = PrepareBattleResult(isWin(), false, false);
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/relation/endBattle", {{"relation_id", relation->id},
                                {"isWin", isWin()},
                                {"battlePlayTime", RoundToInt(runningBattle.used.battlePlayTime)},
                                {"battleStartDateTime", TheBattle().battleStartDateTime},
                                {"data", result}});
    if (!reply.success()) {
        co_await ShowResultFail(reply);
        co_return;
    }
    // The buttons open only at the end of OnPostEffect. On the failure path above they stay shut,
    // and ShowResultFail leads the player on.
    co_await OnPostEffect(TakeResult(reply));
}

engine::Routine FinishRelationBattle::OnPostEffect(int addUserExp) {
    co_await ShowCelebrations(addUserExp);
    SetButtonsEnable(true);
}

// ---- Leaving the screen

void FinishRelationBattle::Exit() {
    // Copied first, so that the shortcut below doesn't depend on what leaving does to TheBattle().
    const int relationId = TheBattle().relationId;
    // Only Show sets m_exit, so its presence tells a story from a battle.
    const bool isStory{m_exit};
    isStory ? m_exit() : GoToWorldMap();
    // The way back ends in the book of bonds, unless a pedlar is met first.
    if (!isStory && !ZorvikLoadIndicator::instance().isLoading() && runningScript.nextSceneName.empty())
        return;
    // A story always gets here; a battle does so only when a scene is loading or the script has
    // named the next one. The order matters: first the world map, then the book opened at this
    // relation.
    CommonMissionShortCut::ShortCut(EnumData::ShortCutType::SCENE_WORLDMAP);
    CommonMissionShortCut::ShortCut(EnumData::ShortCutType::SHOW_RELATION_BOOK, relationId);
}
void FinishRelationBattle::Restart() {
    engine::SoundManager::PlaySE(SoundsLib::GetAudioClip("SE/SE_EnterBattle"));
    // A story is replayed by its callback alone, without the tracking and the restart of a battle.
    if (m_restart) return m_restart();
    PluginManager::TrackCommodity(EnumData::GoodsType::Food, isWin() ? "출진(재시작)" : "출진(재시도)", 0,
                                  true);
    RestartBattle();
    // m_trParent is the popup behind the screen; hiding it hides this screen too, so it comes
    // last.
    if (m_trParent) m_trParent->SetActive(false);
}
