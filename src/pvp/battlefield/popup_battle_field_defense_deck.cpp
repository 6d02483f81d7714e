/*
 * Fills a popup with one row for each defended area of the acting field. OnStarted() reads the
 * groups of the opponent's field, StrongestOf() chooses the hero who stands for a group, and each
 * row then gets its texts through SetUnitInfo(). All data comes from OpponentUserData, so it must
 * be loaded before the popup starts.
 */
#include "pvp/battlefield/popup_battle_field_defense_deck.h"

#include "core/looks/prefabs_lib.h"
#include "data/tables/jobs.h"
#include "engine/widgets/grid.h"
#include "player/contests/opponent_user_data.h"
#include "player/land/user_battle_fields.h"
#include "player/units/user_units.h"
#include "ui/construction.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/unit_ui.h"
#include "world/map/world_map_control_flow.h"

COMPONENT(PopupBattleFieldDefenseDeck)
COMPONENT(BattleFieldDefenseDeckItem)

// The group's strongest hero; the last one of equally strong ones.
static const UserUnit* StrongestOf(const UserBattleFieldDefenseGroup& group) {
    const UserUnit* strongest = nullptr;
    for (const BattleFieldDefenseUnit& defender : group.Units) {
        // An id without a hero is skipped, so a group of such ids gives null. The result is a
        // borrowed pointer that does not keep the hero alive.
        const auto& hero = OpponentUserData::instance().units->GetUserUnitFromID(defender.unitId);
        if (hero && (!strongest || hero->combatPower() >= strongest->combatPower())) strongest = hero.get();
    }
    return strongest;
}

void PopupBattleFieldDefenseDeck::OnStarted() {
    const auto groups =
        OpponentUserData::instance().battleFieldDefenseGroups->GetDefenseGroupsForField(ActingFieldId());
    for (const auto& group : groups) {
        // Soldier areas and groups without a known hero both end up as null here, and get no row.
        const UserUnit* const hero = group->isSoldierArea() ? nullptr : StrongestOf(*group);
        auto* const row =
            hero ? Util::InstantiateOn<BattleFieldDefenseDeckItem>(PrefabsLib::bfDefenseDeckItem(), &object())
                 : nullptr;
        if (row) row->SetUnitInfo(*hero);
    }
    // Runs after the loop, so that the layout counts all the new rows.
    if (auto* const rows = object().Get<engine::Grid>()) rows->Reposition();
}

void BattleFieldDefenseDeckItem::SetUnitInfo(const UserUnit& hero) const {
    if (auto* const face = object().GetInChildren<UnitUI>(true)) face->SetUserUnit(&hero);
    Util::SetUILabel(object().Find("Name"), {"{0}군", hero.localizedName()});
    // A hero without a job row leaves the label as it is in the prefab.
    if (const JobType* const job = hero.jobDesc())
        Util::SetUILabel(object().Find("Job"), {"병종 : {0}", job->name});
}
