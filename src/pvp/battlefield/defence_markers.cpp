/*
 * Creates a slot for each place of the current defence and a text above each area, then keeps them
 * in step with the controller. Show builds the markers and subscribes to the controller's events.
 * An event only sets a flag, and the next late update refreshes all markers at once.
 */
#include "pvp/battlefield/defence_markers.h"

#include "core/battle/coordinate_system.h"
#include "core/looks/prefabs_lib.h"
#include "ui/construction.h"
#include "world/recon/recon_slot.h"

COMPONENT(DefenceMarkers)

void DefenceMarkers::Show() {
    m_slots.clear();
    m_counts.clear();
    BattleFieldDefenceController* const defence = BattleFieldDefenceController::currentController();
    if (!defence) return;
    for (const DefencePlace& place : defence->places())
        m_slots.emplace_back(place, ReconSlot::Create(object(), Zorvik::UnitSide::OWN, 0, place.gridPos));
    for (const auto& area : defence->areaLabels()) {
        auto* const count = Util::InstantiateOn<engine::TextMesh>(
            PrefabsLib::GetPrefab("Prefabs/AreaMaxText"), &object(), {.preserveLocalScale = true});
        if (!count) continue;
        count->object().SetPosition(engine::Vec3(CoordinateSystem::convertGridPosToWorldPos(area.gridPos)));
        m_counts.emplace_back(area.group, count);
    }
    const engine::Callback<void()> change{this, &DefenceMarkers::OnChanged};
    for (engine::Event<>* const event :
         {&defence->onControlModeChanged, &defence->onUpdatePickedUnitIdsCallback}) {
        // Show can run again with the same controller; removing the callback first keeps it from
        // being subscribed twice.
        event->Remove(change);
        event->Add(change);
    }
    Update();
}

void DefenceMarkers::OnLateUpdate() {
    if (m_isOld) Update();
}

void DefenceMarkers::Update() {
    m_isOld = false;
    const BattleFieldDefenceController* const defence = BattleFieldDefenceController::currentController();
    if (!defence) return;
    const bool isTried = defence->triedPlace().has_value();
    // True while a hero is in hand but on no place yet. Once he is tried on one, the focus and the
    // counts disappear until that place is confirmed or given up.
    const bool isArranging = defence->controlMode() != EnumData::BattleFieldDefenseMode::None && !isTried;
    for (const auto& [place, slot] : m_slots) {
        if (!slot) continue;
        slot->object().SetActive(defence->IsFree(place));
        slot->SetTargetFocusing(isArranging && defence->IsFitting(place));
    }
    for (const auto& [group, count] : m_counts) {
        if (!count) continue;
        count->object().SetActive(!isTried && defence->IsCurrentControlBfGroup(group));
        // An area with 2 picked heroes and a limit of 3 reads "2/3".
        count->SetText(Format("{0}/{1}", defence->GetPickedDefenseUnitNum(group),
                              defence->GetDefenceGroupUnitMax(group)));
    }
}
