/*
 * Keeps a copy of the stored formation and a group of units that mirrors the picks, and shares
 * both with the formation widget and the upgrade popup. Begin has to come first: until then the
 * formation is null, the name is empty, and updates and clicks do nothing. A changed formation
 * makes new places for the battle and is reported to the BattleDeck above; after picks,
 * UpdateUnits rebuilds the group and redraws the widget.
 */
#include "battle/deck/deck_formation.h"

#include "battle/deck/battle_deck.h"
#include "battle/deck/ui_battle_formation.h"
#include "core/battle/scene_data_pipe.h"
#include "player/contests/user_battle_formations.h"
#include "player/units/user_unit_groups.h"
#include "pvp/annihilation/annihilation_war_manager.h"
#include "pvp/annihilation/battle_formation_popups.h"

COMPONENT(DeckFormation)

void DeckFormation::Describe(engine::ComponentClass& type) {
    type.Operation("OnClickBattleFormationInfo", &DeckFormation::OnClickBattleFormationInfo);
}

void DeckFormation::Begin(const UserBattleFormation& stored) {
    m_formation = std::make_shared<UserBattleFormation>(stored);
    m_units = std::make_shared<UserUnitGroup>();
    // The places are made before the search for the widget, so the battle has them even if there
    // is none.
    WarOfAnnihilation().MakeSpawnInfos(*m_formation);
    auto* const widget = object().GetInChildren<UIBattleFormation>(true);
    if (!widget) return;
    widget->OnFormationChanged = {this, &DeckFormation::OnFormationChanged};
    widget->Init(m_formation, m_units, true, false);
}
std::string DeckFormation::formationName() const { return m_formation ? m_formation->formationName : ""; }

void DeckFormation::UpdateUnits() {
    if (!m_formation) return;
    const SceneDataPipe& battle = TheBattle();
    m_units->unitList.clear();
    // Each place gets an entry, with unit id 0 where nobody is picked, so that the entries keep
    // step with the places.
    for (const auto& [place, slot] : battle.spawnInfos) {
        m_units->unitList.push_back(std::make_shared<UserUnitGroup::UnitInfo>());
        m_units->unitList.back()->unitId = battle.GetPickedUnitID(place).value_or(0);
        m_units->unitList.back()->UpdateEquipment();
    }
    if (const auto* const widget = object().GetInChildren<UIBattleFormation>(true)) widget->UpdateUI();
}

// Each hero keeps the number, and stands where that number is on the new formation.
void DeckFormation::OnFormationChanged() {
    WarOfAnnihilation().MakeSpawnInfos(*m_formation);
    if (auto* const deck = object().GetInParents<BattleDeck>()) deck->OnPicksChanged();
}

void DeckFormation::OnClickBattleFormationInfo() {
    if (!m_formation) return;
    PopupBattleFormationInfo::Show(m_formation, m_units, PopupBattleFormationInfo::Mode::Upgrade,
                                   {this, &DeckFormation::UpdateUnits});
}
