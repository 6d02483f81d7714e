/*
 * Holds the opponent's data from the server and, for a tutorial match, rewrites it in place from a
 * preset. The order matters: heroes are added before they are made defenders, and the town and
 * soldier deck exist before they are filled in.
 */
#include "player/contests/opponent_user_data.h"

#include "data/level_util.h"
#include "data/tables/competitions.h"
#include "data/tables/units.h"
#include "player/land/user_defense_decks.h"
#include "player/land/user_techs.h"
#include "player/land/user_towns.h"
#include "player/units/user_soldiers.h"
#include "player/user_data_set.h"
#include "player/user_data_util.h"
#include "world/map/world_map_control_flow.h"

OpponentUserData& OpponentUserData::instance() { return UserDataSet::instance().GetOpponentUserData(); }

void OpponentUserData::Deserialize(const JsonObject& opponentData) {
    // The reply must be read first, because the preset builds on the king, heroes and towns found
    // in it.
    UserData::Deserialize(opponentData);
    const int townId = ActingTownId();
    if (const MatchPreset* const match = UserDataUtil::CheckTutorialMatchPreset(townId))
        OverrideMatchPreset(*match, townId);
}

void OpponentUserData::OverrideMatchPreset(const MatchPreset& match, int townId) {
    // Looked up before kingUnit is overwritten, since a newly added lord takes over the level of
    // the former king, or 1 if there was none.
    const auto king = units->GetUserUnitFromID(info->kingUnit);
    info->kingUnit = match.lordUnitId;
    info->nationName = match.nationName;

    const auto addUnit = [&](int unitId, int level) {
        const Unit* const row = Rows<Unit>()[unitId];
        AddUnit(unitId, row ? std::string(row->name) : std::string(), 0, level);
    };
    if (!units->HaveUnit(match.lordUnitId)) addUnit(match.lordUnitId, king ? king->level() : 1);
    for (std::size_t i = 0; i < static_cast<std::size_t>(match.unitId.size()); ++i) {
        if (const auto& unit = units->GetUserUnitFromID(match.unitId[i])) {
            // The level is set through experience: the hero gets the sum that belongs to the
            // preset's level.
            unit->SetExp(LevelUtil::GetUnitExpSum(match.unitLv[i]));
            unit->SetJobLevel(0);
        } else {
            addUnit(match.unitId[i], match.unitLv[i]);
        }
    }

    if (!(*towns)[townId]) AddTown(std::make_shared<UserTown>(info->uid, 0, townId, info->uid));
    // Clearing the town's old defenders first leaves only the preset's heroes there. One who
    // defends another town keeps the entry, which the loop below moves to this town.
    defenseDecks->RemoveDeckWithTownID(townId);
    for (std::size_t i = 0; i < static_cast<std::size_t>(match.unitId.size()); ++i) {
        const int unitId = match.unitId[i];
        // The lookup relies on the loop above, which added each listed hero who was lacking.
        units->GetUserUnitFromID(unitId)->persist = true;
        if (!defenseDecks->IsDefenseUnit(unitId))
            defenseDecks->Add(unitId, std::make_shared<DefenseDeckUnit>());
        DefenseDeckUnit& defender = *(*defenseDecks)[unitId];
        defender.uid = info->uid;
        defender.unitID = unitId;
        defender.townID = townId;
        defender.BFIndex = match.slot[i];
    }

    constexpr int deckId = 1;
    UserTown& town = *(*towns)[townId];
    town.SetOwner(info->uid);
    town.mayorUnitId = match.mayorUnitId;
    // The town refers to its soldiers by this number, so a deck with the same number must exist;
    // it is made below if needed.
    town.deckId = deckId;
    town.durability = match.castleLv;

    if (!(*soldierDecks)[deckId]) {
        const auto deck = std::make_shared<UserSoldierDeck>();
        deck->deckId = deckId;
        soldierDecks->Add(deckId, deck);
    }
    auto& places = (*soldierDecks)[deckId]->soldierIds;
    for (std::size_t i = 0; i < static_cast<std::size_t>(match.soldierId.size()); ++i) {
        const int soldierId = match.soldierId[i];
        if (const auto& soldier = soldiers->GetUserSoldier(soldierId))
            soldier->soldierLevel = match.soldierLv[i];
        else
            soldiers->AddSoldier(info->uid, soldierId, match.soldierLv[i]);
        // Soldiers beyond the deck's places are owned but not placed: with 3 places, the fourth is
        // only added or given its level.
        if (i < places.size()) places[i] = soldierId;
    }
    // The techs stay in the list, but at level 0.
    for (const auto& tech : *techs) tech->level = 0;
}
