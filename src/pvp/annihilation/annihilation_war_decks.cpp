/*
 * Creates, trims and stores the player's decks for the annihilation war through one server
 * request. War id 0 marks the common deck, from which the deck of the selected war is made.
 * Prepare sees to it that both exist, Save writes both, and SaveFor writes the deck of a single
 * competition. Each store is awaited before the next begins.
 */
#include "pvp/annihilation/annihilation_war_decks.h"

#include "core/client_const.h"
#include "data/tables/battle_formations.h"
#include "net/http_request.h"
#include "player/contests/user_battle_formations.h"
#include "player/contests/user_pvp_decks.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "pvp/annihilation/annihilation_war_manager.h"
#include "pvp/multiplay/competition_battle.h"

namespace {

// With serials of 0 the request concerns a deck that the player doesn't have yet; the default
// value, with war id 0, is a new common deck.
struct Deck {
    std::uint64_t srl = 0;
    int warId = 0;
    std::uint64_t groupSrl = 0;
};
engine::RoutineOf<bool> Store(Deck deck, std::string formationName, UserUnitGroup::UnitList units,
                              const BattleFormation* info = nullptr) {
    RequestArguments arguments{{"deck_srl", deck.srl},
                               {"war_id", deck.warId},
                               {"formation_srl", Mine().battleFormations->GetSrl(formationName)},
                               {"formation_name", formationName}};
    // Only the very first deck sends the formation's row along; later stores name the formation
    // and its serial.
    if (info) arguments.push_back({"info", json::value(Util::SerializeBattleFormation(*info))});
    arguments.push_back({"group_srl", deck.groupSrl});
    arguments.push_back({"unit_list", Util::SerializeUnitInfos(units)});
    const Reply reply =
        co_await HttpRequest::SendAndWait("/pvp/setPvpFormationGroupDeck", std::move(arguments));
    co_return reply.success();
}

// The strongest heroes whose cost the player can afford, without duplicates.
UserUnitGroup::UnitList GetSortedUnitIds() {
    constexpr std::size_t most = ClientConst::annihilationWarDeckMaxUnitCount;
    UserUnitGroup::UnitList chosen;
    std::vector<std::shared_ptr<UserUnit>> heroes(Mine().units->begin(), Mine().units->end());
    // Heroes of equal power keep their order, so the same heroes give the same choice.
    std::ranges::stable_sort(heroes, std::greater(), [](const auto& hero) { return hero->combatPower(); });
    int budget = Mine().maxUnitCost();
    for (const auto& hero : heroes) {
        const bool isThere =
            std::ranges::any_of(chosen, [&](const auto& each) { return each->unitId == hero->id; });
        // A hero that is too dear is passed over, not the end of the search. With a budget of 10
        // and costs of 6, 5 and 4 in order of power, the first and the third are chosen.
        if (chosen.size() == most || isThere || hero->unitConsumptionCost() > budget) continue;
        budget -= hero->unitConsumptionCost();
        chosen.push_back(std::make_shared<UserUnitGroup::UnitInfo>());
        chosen.back()->unitId = hero->id;
    }
    while (chosen.size() < most) chosen.push_back(std::make_shared<UserUnitGroup::UnitInfo>());
    // Places left over were filled with entries without a hero, so the list has full length
    // however few heroes the player can afford.
    return chosen;
}

}  // namespace

engine::Routine AnnihilationWarDecks::Prepare() {
    const int warId = WarOfAnnihilation().selectedAnnihilationWarId;
    const auto& formations = Rows<BattleFormation>();
    // Without a common deck and with no formation in the table, nothing is stored here and the
    // checks below decide.
    if (!Mine().pvpDecks->GetUserPvpDeckByWarId(0) && formations.begin() != formations.end()) {
        const BattleFormation& first = *formations.begin();
        co_await Store(Deck(), std::string(first.name), GetSortedUnitIds(), &first);
    }
    // Looked up after the store above, so that a deck it has brought can be found.
    const auto deck = Mine().currentUserPvpDeck();
    const auto formation = Mine().currentUserBattleFormation();
    const auto group = Mine().currentUserUnitGroup();
    if (!deck || !formation || !group) co_return;
    // Decks of earlier versions can have more places than their formation has by now.
    UserUnitGroup::UnitList units = group->unitList;
    const std::string name = formation->formationName;
    const BattleFormation* const row = formation->battleFormation();
    // Without a row the number of places isn't known, so the deck keeps its length.
    const std::size_t places = row ? row->formationIdx.size() : units.size();
    if (units.size() > places) {
        // Moves empty entries to the end, so they are cut before heroes are. For five places, A,
        // 0, B, C, D, E becomes A, B, C, D, E, 0 and loses no hero; six heroes would lose the
        // last. Only the copied list changes its order, not the group's.
        std::ranges::stable_partition(units, [](const auto& entry) { return entry->unitId != 0; });
        units.resize(places);
        if (!co_await Save(units)) co_return;
    }
    // The current deck belongs to another war, for example the common one with id 0, so a new deck
    // is stored for this war with the same heroes and formation.
    if (deck->warId != warId) co_await Store(Deck{.warId = warId}, name, units);
}

engine::RoutineOf<bool> AnnihilationWarDecks::Save(UserUnitGroup::UnitList units, std::string formationName) {
    const auto formation = Mine().currentUserBattleFormation();
    const auto current = Mine().currentUserPvpDeck(), common = Mine().pvpDecks->GetUserPvpDeckByWarId(0);
    if (!formation || !current) co_return false;
    // Settled before the loop, so that both decks get the same formation.
    if (formationName.empty()) formationName = formation->formationName;
    // The current deck goes first. A refusal ends the loop, so the common deck can keep its old
    // heroes although the current one was stored.
    for (const auto& deck : {current, common}) {
        if (!deck) continue;
        if (!co_await Store(Deck{deck->srl, deck->warId, deck->groupSrl}, formationName, units))
            co_return false;
        // When the common deck is itself the current one, it is stored once.
        if (current == common) break;
    }
    co_return true;
}

engine::RoutineOf<bool> AnnihilationWarDecks::SaveFor(int competitionId, UserUnitGroup::UnitList units,
                                                      std::string formationName) {
    const auto stored = Mine().pvpDecks->GetUserPvpDeckByWarId(competitionId);
    // Unlike Save, this falls back to the formation of the competition battle, not to that of the
    // current deck. Without either there is nothing to store.
    if (formationName.empty()) formationName = CompetitionBattle::GetFormation().formationName;
    if (formationName.empty()) co_return false;
    // A deck that exists is overwritten by its serials; zeros ask for a new one.
    const Deck deck{stored ? stored->srl : 0, competitionId, stored ? stored->groupSrl : 0};
    co_return co_await Store(deck, std::move(formationName), std::move(units));
}

int AnnihilationWarDecks::GetCost(const UserUnitGroup& group) {
    int cost = 0;
    // Empty places and heroes that the player doesn't own add nothing.
    for (const auto& entry : group.unitList)
        if (const auto& hero = Mine().units->GetUserUnitFromID(entry->unitId))
            cost += hero->unitConsumptionCost();
    return cost;
}
