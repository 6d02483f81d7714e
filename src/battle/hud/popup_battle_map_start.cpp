/*
 * Presents a relation's battle and leads from there to picking the deck for it. Show creates the
 * popup, hands it the relation's row and opens the panel, which ShowPanelImpl fills. The deck
 * button runs OpenDeck as a routine, which begins a battle in Relation mode. Showing the
 * conditions borrows the shared battle and running script for a moment and then puts their values
 * back.
 */
#include "battle/hud/popup_battle_map_start.h"

#include "battle/deck/battle_deck.h"
#include "core/battle/running_script.h"
#include "core/battle/scene_data_pipe.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "data/tables/relations.h"
#include "heroes/relations/relation_actions.h"
#include "script/battle_script.h"
#include "script/event_scenario.h"
#include "ui/construction.h"
#include "ui/widget_util.h"

COMPONENT(PopupBattleMapStart)

void PopupBattleMapStart::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnDeckButton", &PopupBattleMapStart::OnDeckButton);
}

void PopupBattleMapStart::Show(const RelationList& relation) {
    auto* const popup = Util::InstantiateOnUIRoot<PopupBattleMapStart>(PrefabsLib::popupBattleMapStart());
    if (!popup) return;
    // Only the address is kept, so the row must outlive the popup. It is set before ShowPanel
    // because ShowPanelImpl reads it unchecked.
    popup->m_relation = &relation;
    popup->ShowPanel();
}

void PopupBattleMapStart::ShowPanelImpl() {
    Util::SetUILabel(object().Find("Title/Label"), m_relation->scenarioName);
    Util::SetUISprite(object().Find("BattleMap"), SpritesLib::GetBattleMapThumnail(m_relation->battleImage));
    Util::SetUILabel(object().Find("BattleInfo/Value"), m_relation->desc);
    // The script's conditions tell of the map's turns. The battle that is being prepared keeps its own map
    // and conditions.
    const int preparedMap = std::exchange(TheBattle().battlemapID, m_relation->battleMapId);
    // Emptied and not merely saved: a condition that the map's script doesn't set then shows as
    // empty text, not as the one of the prepared battle.
    const std::string preparedWin = std::exchange(runningScript.winCondition, {}),
                      preparedLoss = std::exchange(runningScript.loseCondition, {});
    engine::Guard("the conditions of a bond's battle",
                  [&] { BattleScript::ExtractConditions(BattleScript::Read(m_relation->battleMapId)); });
    TheBattle().battlemapID = preparedMap;
    // Each exchange hands the extracted text to the label and restores the prepared condition in
    // one step.
    Util::SetUILabel(object().Find("Victory/Value"), std::exchange(runningScript.winCondition, preparedWin));
    Util::SetUILabel(object().Find("Lose/Value"), std::exchange(runningScript.loseCondition, preparedLoss));
}

engine::Routine PopupBattleMapStart::OpenDeck() {
    // A failed check ends the routine here, with the popup still open and no deck begun.
    if (!co_await UnitRelationUIUtil::CheckSceneForRelationBattle()) co_return;
    const RelationList& relation = *m_relation;
    if (BattleDeck* const deck = BattleDeck::Begin({.mode = EnumData::BattleMode::Relation,
                                                    .battlemapID = relation.battleMapId,
                                                    .relationId = relation.id})) {
        // Spawn data and the relation's heroes are in place before Show, so the deck opens with
        // them already known.
        EventScenario::ExtractSpawInfo(BattleScript::Read(relation.battleMapId), 0);
        for (const int unitId : relation.unitId) TheBattle().AddPickUnitByScenarioEvent(unitId);
        deck->Show(BattleDeck::Type::BattleDeck);
    }
    DepthManager::instance().PopAllNormalPopups();
}
