/*
 * Puts a sign on each living unit that a duel command of the scenario pairs with the challenger,
 * and hides the unit's role sign meanwhile. Clear undoes both, and Show calls it first, so the
 * signs of two challengers don't mix.
 */
#include "battle/show/duel_marks.h"

#include "battle/units/unit_data.h"
#include "battle/units/unit_figure.h"
#include "core/looks/prefabs_lib.h"
#include "script/commands/battle_settings.h"
#include "script/event_scenario.h"
#include "ui/construction.h"

void DuelMarks::Show(const UnitData& challenger) {
    Clear();
    for (const DuelOfUnitsCmd* const duel :
         EventScenario::Find<DuelOfUnitsCmd>(EventScenario::instance().scenes())) {
        // The challenger must be the first unit of the command; being the second gives no sign.
        const UnitData* const target =
            duel->targetUnitInfo1.GetUnit() == &challenger ? duel->targetUnitInfo2.GetUnit() : nullptr;
        if (!target || !target->figure || target->IsDead()) continue;
        engine::Object& figure = target->figure->object();
        m_marks.emplace_back(Util::InstantiateOn(PrefabsLib::m_CharacterRoleSigleCombat(), &figure,
                                                 {.preserveLocalPosition = true}));
        engine::Object* const role = figure.Find("RoleMarker");
        // A role sign that was already hidden isn't remembered, so Clear won't switch it on.
        if (!role || !role->IsActiveSelf()) continue;
        role->SetActive(false);
        m_hidden.emplace_back(role);
    }
}

void DuelMarks::Clear() {
    for (const auto& mark : m_marks)
        if (mark) mark->DestroyNow();
    for (const auto& role : m_hidden)
        if (role) role->SetActive(true);
    m_marks.clear();
    m_hidden.clear();
}
