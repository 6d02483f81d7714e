/*
 * Writes the player's deck as one JSON object: first the units with their experience, treasures
 * and runes, then the relations that are active among them. The mode of the running battle decides
 * which group is read, and without a group the result is an empty string. The units have to come
 * first, because the deck gathered from them decides which relations count.
 */
#include "pvp/match_log.h"

#include <ranges>

#include "core/battle/scene_data_pipe.h"
#include "data/tables/relations.h"
#include "data/tables/units.h"
#include "player/goods/user_runes.h"
#include "player/my_user_data.h"
#include "player/units/user_unit_groups.h"
#include "player/units/user_unit_relations.h"
#include "player/units/user_units.h"
#include "player/user_info.h"
#include "pvp/multiplay/multiplay_manager.h"

// Whether the deck has enough of the bond's heroes for at least one of its passives.
static bool IsBondActive(const RelationList& bond, const std::vector<const UserUnit*>& deck) {
    int members = 0, present = 0;
    for (const int id : bond.unitId) {
        // Heroes who are not in the unit table are left out, so they do not raise the number that
        // a full bond needs.
        if (!Rows<Unit>()[id]) continue;
        ++members;
        present += static_cast<int>(std::ranges::count(deck, id, &UserUnit::id));
    }
    // The two lists may differ in length; the shorter one keeps the index valid for both.
    const int tiers = std::min<int>(bond.passive.size(), bond.passiveUnitCount.size());
    return std::ranges::any_of(std::views::iota(0, tiers), [&](int tier) {
        // A 0 asks for all members. In a bond of 4 with 3 present, a tier that needs 2 is met, but
        // one with 0 needs 4 and is not.
        const int needed = bond.passiveUnitCount[tier];
        return present >= (needed == 0 ? members : needed);
    });
}
std::string GetZtLogDataForMatch() {
    const MyUserData& mine = Mine();
    const auto group = TheBattle().isMultiplayMode()         ? mine.currentUserCompetitionUnitGroup()
                       : TheBattle().isAnnihilationWarMode() ? mine.currentUserUnitGroup()
                                                             : nullptr;
    if (!group) return "";
    std::vector<const UserUnit*> deck;
    JsonWriter writer;
    writer.BeginObject();
    writer.Key("units");
    writer.BeginArray();
    for (const auto& entry : group->unitList) {
        const UserUnit* const unit = mine.units->GetUserUnitFromID(entry->unitId).get();
        // Skips entries whose unit the player does not have, and repeated ones, which would
        // otherwise count twice towards a bond.
        if (!unit || std::ranges::count(deck, unit)) continue;
        deck.push_back(unit);
        writer.BeginObject();
        writer.Write("id", unit->id);
        writer.Write("exp", unit->exp());
        const auto treasure = [&](const char* key, const char* level, const UserUnit::ItemPointer& item) {
            if (!item) return;
            writer.Write(key, item->id);
            writer.Write(level, item->EnhanceLevel());
        };
        treasure("weapon", "w_lev", unit->weaponTreItem());
        treasure("armor", "a_lev", unit->armorTreItem());
        treasure("kit", "k_lev", unit->kitTreItem());
        if (const UserRuneSlot* const runes = unit->runeSlot(); runes && runes->runeSetId() != 0)
            writer.Write("runeSet", runes->runeSetId());
        if (entry->holdUnit) writer.Write("hold", 1);
        if (Match().IsBannedUnit(mine.info->uid, unit->id)) writer.Write("banned", 1);
        writer.EndObject();
    }
    writer.EndArray();
    std::vector<int> bonds;
    for (const auto& owned : *mine.unitRelations)
        if (const RelationList* const bond = Rows<RelationList>()[owned->relationId];
            bond && IsBondActive(*bond, deck))
            bonds.push_back(bond->id);
    writer.Write("relations", bonds);
    writer.EndObject();
    return writer.text();
}
