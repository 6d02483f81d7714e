/*
 * Applies server replies to the list of town defenders and answers questions about a single town.
 * Records are keyed by hero id, so each question about a town scans all of them. A record holds
 * only its owner's and hero's ids, and the hero's serial is looked up through the owner's units on
 * each call.
 */
#include "player/land/user_defense_decks.h"

#include "player/units/user_units.h"
#include "player/user_data.h"

PLAYER_PART(UserDefenseDecks)

std::uint64_t DefenseDeckUnit::unitSrl() const {
    const UserData* const owner = UserData::Of(uid);
    const auto unit = owner ? owner->units->GetUserUnitFromID(unitID) : nullptr;
    return unit ? unit->srl : 0;
}

void UserDefenseDecks::Deserialize(const JsonObject& myData) {
    const JsonObject delta = DeltaOf(myData);
    Changes changes;
    // Deletions go first: a hero who moves to another town is in both lists.
    Delete(delta.Array("deleted"), changes);
    Upsert(delta.Array("upserted"), changes);
    if (changes) deserializeCallback.Raise();
}

UserDefenseDecks::List UserDefenseDecks::GetUnitsIn(int townId) const {
    return Where([=](const DefenseDeckUnit& unit) { return unit.townID == townId; });
}
int UserDefenseDecks::GetNumUnitsIn(int townId) const {
    return Count([=](const DefenseDeckUnit& unit) { return unit.townID == townId; });
}
bool UserDefenseDecks::HasInjuredUnits(const UserUnits& units, int townId) const {
    // A defender whose hero isn't found in units counts as not injured.
    return std::ranges::any_of(GetUnitsIn(townId), [&](const Pointer& defender) {
        const auto& unit = units[defender->unitSrl()];
        return unit && unit->isInjury;
    });
}
void UserDefenseDecks::RemoveDeckWithTownID(int townId) {
    // GetUnitsIn returns a vector of its own, so removing records doesn't disturb this loop.
    for (const Pointer& unit : GetUnitsIn(townId)) Remove(unit->unitID);
}
