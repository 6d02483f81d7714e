#include "battle/hud/popup_battle_map_start.h"

#include "core/battle/running_script.h"
#include "core/battle/scene_data_pipe.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "data/tables/relations.h"
#include "heroes/relations/relation_actions.h"
#include "script/battle_script.h"
#include "script/event_scenario.h"
#include "ui/construction.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"

COMPONENT(PopupBattleMapStart)

void PopupBattleMapStart::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnDeckButton", &PopupBattleMapStart::OnDeckButton);
}

void PopupBattleMapStart::Show(const RelationList& relation) {
    auto* const popup = Util::InstantiateOnUIRoot<PopupBattleMapStart>(PrefabsLib::popupBattleMapStart());
    if (!popup) return;
    popup->m_relation = &relation;
    popup->ShowPanel();
}

void PopupBattleMapStart::ShowPanelImpl() {
    Util::SetUILabel(object().Find("Title/Label"), m_relation->scenarioName);
    Util::SetUISprite(object().Find("BattleMap"), SpritesLib::GetBattleMapThumnail(m_relation->battleImage));
    Util::SetUILabel(object().Find("BattleInfo/Value"), m_relation->desc);
    TheBattle().battlemapID = m_relation->battleMapId;  // the script's conditions tell of the map's turns
    BattleScript::ExtractConditions(BattleScript::Read(m_relation->battleMapId));
    Util::SetUILabel(object().Find("Victory/Value"), runningScript.winCondition);
    Util::SetUILabel(object().Find("Lose/Value"), runningScript.loseCondition);
}

engine::Routine PopupBattleMapStart::OpenDeck() {
    if (!co_await UnitRelationUIUtil::CheckSceneForRelationBattle()) co_return;
    SceneDataPipe& battle = TheBattle();
    const RelationList& relation = *m_relation;
    battle.ClearInfo(false);
    battle.SetBattleMode(EnumData::BattleMode::Relation);
    battle.isRestartBattle = false;
    battle.relationId = relation.id;
    battle.battlemapID = relation.battleMapId;
    EventScenario::ExtractSpawInfo(BattleScript::Read(relation.battleMapId), 0);
    for (const int unitId : relation.unitId) battle.AddPickUnitByScenarioEvent(unitId);
    engine::Object* const deck = UIComponents::instance().Item("Battle_Deck");
    if (auto* const panel = deck ? deck->Get<PanelSelfRegister2UIComponentsBehaviour>() : nullptr)
        panel->ShowPanel();
    DepthManager::instance().PopAllNormalPopups();
}
