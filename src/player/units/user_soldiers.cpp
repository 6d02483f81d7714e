/*
 * Tries soldiers in a deck of four against a limit of two of one id, and follows a slot of the
 * defended town through its deck to the owner's soldier and the unit that gives the name.
 */
#include "player/units/user_soldiers.h"

#include "core/battle/scene_data_pipe.h"
#include "core/texts/localized_text.h"
#include "data/tables/soldiers.h"
#include "data/tables/units.h"
#include "player/contests/opponent_user_data.h"
#include "player/land/user_towns.h"
#include "player/my_user_data.h"
#include "world/map/world_map_control_flow.h"

PLAYER_PART(UserSoldiers)
PLAYER_PART(UserSoldierDecks)

bool UserSoldierDecks::CheckDuplicateSoldierDeck(int deckId, int slot, int soldierId) const {
    const Pointer& deck = (*this)[deckId];
    if (!deck) return true;
    // A copy takes the trial soldier, so the deck itself stays as it is; slot 0 tests it
    // unchanged.
    auto soldierIds = deck->soldierIds;
    if (slot >= 1 && slot <= 4) soldierIds[static_cast<std::size_t>(slot - 1)] = soldierId;
    return std::ranges::none_of(soldierIds, [&](int id) {
        // With soldierId 0 every id in the deck is counted, otherwise just the tried one: 1600208
        // in slot 2 of a new deck makes three and fails.
        return (soldierId == 0 || id == soldierId) && std::ranges::count(soldierIds, id) > 2;
    });
}

bool UserSoldierDecks::CheckMultipleSoldierDeck() const {
    return std::ranges::all_of(
        *this, [this](const Pointer& deck) { return CheckDuplicateSoldierDeck(deck->deckId, 0, 0); });
}

UserSoldiers::Pointer Util::GetSoldierInfo(int& unitId, std::string& nick, int slot) {
    const auto town = DefendedTown();
    if (!town || slot < 1 || slot > 4) return nullptr;
    const UserData* owner = &OpponentUserData::instance();
    if (TheBattle().isDefenseDeckMode()) owner = &Mine();
    const auto& deck = (*owner->soldierDecks)[town->deckId];
    if (!deck) return nullptr;
    const int soldierId = deck->soldierIds[static_cast<std::size_t>(slot - 1)];
    const auto& soldier = owner->soldiers->GetUserSoldier(soldierId);
    const Soldier* const row = Rows<Soldier>()[soldierId];
    const Unit* const unit = row ? Rows<Unit>()[row->unitId] : nullptr;
    if (!soldier || !unit) return nullptr;
    // Both outputs are written after the last lookup that can fail, and the old nick becomes part
    // of the new one.
    unitId = unit->id;
    nick = LocalizedText("{0}({1}{2}:{3})", unit->name, "용병", slot, nick).Build();
    return soldier;
}
