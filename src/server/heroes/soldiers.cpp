// Soldiers on the local game server: who can be hired, how far they are trained, and which towns their decks
// defend.
#include "data/tables/soldiers.h"
#include "data/kinds.h"

#include "data/level_util.h"
#include "data/tables/jobs.h"
#include "data/tables/lords.h"
#include "data/tables/towns.h"
#include "player/units/user_soldiers.h"
#include "server/goods.h"
#include "server/land/towns.h"

using EnumData::GoodsType;
using Key = ServerRecords::Key;

namespace {

const Soldier& KindOf(int soldierId) {
    const Soldier* const soldier = Rows<Soldier>()[soldierId];
    Require(soldier, "no such soldier");
    return *soldier;
}
// A cost of 0 takes nothing from the player, yet the reply still names the type and the cost.
void Charge(Call& call, int type, int cost) {
    if (cost > 0) Pay(call.player, GoodsType{type}, cost);
    call.reply["costType"] = type;
    call.reply["costs"] = cost;
}

void Recruit(Call& call) {
    const Soldier& soldier = KindOf(call.arguments.Get("soldierId", 0));
    ServerRecords& soldiers = call.player["soldiers"];
    // There must be one record for each kind of soldier, as training finds it by the soldier's id
    // and takes the first.
    Require(!soldiers.First("soldier_id", soldier.id), "already hired");
    Require(LordLevel(call.player) >= soldier.rank, "not enough lord level");
    // A tech id of 0 means that no research is needed.
    Require(soldier.techId == 0 || ResearchOf(call.player, soldier.techId) >= soldier.techLv,
            "not researched");
    Charge(call, soldier.getType, soldier.getValue);
    soldiers.Add({{"soldier_id", soldier.id}, {"lev", 1}});
}

void Train(Call& call) {
    const Soldier& soldier = KindOf(call.arguments.Get("soldierId", 0));
    ServerRecords& soldiers = call.player["soldiers"];
    const json::object* const known = soldiers.First("soldier_id", soldier.id);
    Require(known, "no such soldier");
    const int from = Number(*known, "lev"), to = call.arguments.Get("soldierLevel", 0);
    const LevelExp* const row = Rows<LevelExp>()[LordLevel(call.player)];
    const Tech* const tech = Rows<Tech>()[Ids::soldierTraining];
    const int researched = ResearchOf(call.player, Ids::soldierTraining);
    // The values start with research level 1 at index 0. Without research there is no bonus, and
    // the index below must not be reckoned, since -1 would become a huge number.
    const int bonus = tech && researched > 0 ? tech->val[static_cast<std::size_t>(researched - 1)] : 0;
    Require(to > from && to <= LevelUtil::highestSoldierLevel, "invalid level");
    // The lord's level sets the limit and research raises it: 20 with a bonus of 3 allows level
    // 23. The highest level of all, tested above, holds regardless.
    Require(row && to <= row->soldierMaxLv + bonus, "not enough lord level");
    int cost = 0;
    // Each level on the way is paid for, starting with the present one. From 1 to 3 that is 1*2 +
    // 2*3 = 8, and with an up value of 5 the cost is 40.
    for (int level = from; level < to; ++level) cost += level * (level + 1) * soldier.upValue;
    Charge(call, soldier.upType, cost);
    // The record found above is read-only, so it is changed by way of its key.
    soldiers.Change(soldiers.KeyOf(*known))["lev"] = to;
}

// ---- Decks of four

constexpr int places = std::size(UserSoldierDeck::firstSoldiers), mostOfAKind = 2;
std::string Place(int slot) { return "soldier" + std::to_string(slot); }
// Each comparison adds 1 or 0 to the count.
int CountOf(const json::object& deck, int soldierId) {
    int count = 0;
    for (int slot = 1; slot <= places; ++slot) count += NumberOf(deck, Place(slot)) == soldierId;
    return count;
}

void AddDeck(Call& call) {
    ServerRecords& decks = call.player["soldierDecks"];
    // Decks are numbered without gaps, so two decks make the next one number 3. This holds as long
    // as none is removed. The number also picks the row with the price, and the end of that table
    // is the limit.
    const int id = decks.size() + 1;
    const SoldierSlot* const slot = Rows<SoldierSlot>()[id];
    Require(slot, "no more places");
    if (slot->value > 0) Pay(call.player, GoodsType{slot->type}, slot->value);
    json::object& deck = decks.ChangeOrAdd(static_cast<Key>(id));
    int place = 0;
    // The place is raised before it is used, so the first soldier goes to "soldier1".
    for (const int soldierId : UserSoldierDeck::firstSoldiers) deck[Place(++place)] = soldierId;
}

void UpdateDeck(Call& call) {
    json::object& deck =
        call.player["soldierDecks"].Change(static_cast<Key>(call.arguments.Get("deckId", 0)));
    const int soldierId = call.arguments.Get("soldierId", 0), slot = call.arguments.Get("slotId", 0);
    Require(slot >= 1 && slot <= places, "no such place");
    Require(call.player["soldiers"].First("soldier_id", soldierId), "no such soldier");
    deck[Place(slot)] = soldierId;
    // Counted after the change, so the soldier who leaves no longer counts. In a deck A, A, B, C,
    // putting A in place 1 is fine, but in place 3 it would make three.
    Require(CountOf(deck, soldierId) <= mostOfAKind, "too many of a kind");
}

// Soldiers who are deployed more often than the player has them make room for another kind.
void Rearrange(Call& call) {
    // The keys are copied first, because the decks are changed while the loop runs.
    std::vector<Key> ids;
    for (const auto& [id, deck] : call.player["soldierDecks"]) ids.push_back(id);
    for (const Key id : ids)
        for (int slot = 1; slot <= places; ++slot) {
            // Read anew for each place, so that the counts include the replacements made so far.
            const json::object& deck = call.player["soldierDecks"][id];
            // In A, A, A, B the first A is replaced, which leaves two, and the other places stay.
            if (CountOf(deck, Number(deck, Place(slot))) <= mostOfAKind) continue;
            for (const auto& [srl, soldier] : call.player["soldiers"]) {
                const int kind = Number(soldier, "soldier_id");
                // A kind that already fills its share of the deck can't take the place. If the
                // player has no other kind, the place keeps its soldier.
                if (CountOf(deck, kind) >= mostOfAKind) continue;
                call.player["soldierDecks"].Change(id)[Place(slot)] = kind;
                break;
            }
        }
}

void AssignDeck(Call& call) {
    const int deckId = call.arguments.Get("deckId", 0), townId = call.arguments.Get("townId", 0);
    static_cast<void>(call.player["soldierDecks"][static_cast<Key>(deckId)]);
    // For a fallen town the request ends here, and no deck is assigned.
    if (TellFallen(call, townId)) return;
    Require(Rows<Town>()[townId]->type == 0, "not a castle");
    // The town remembers the deck, not the other way round, so several towns can name the same
    // one.
    call.player["towns"].Change(static_cast<Key>(townId))["deck_id"] = deckId;
}

const Serves soldiers({{"/soldier/SoldierRecruit", Recruit},
                       {"/soldier/SoldierTraining", Train},
                       {"/soldierDeck/addSoldierDeck", AddDeck},
                       {"/soldierDeck/updateSoldierDeck", UpdateDeck},
                       {"/soldierDeck/rearrangeSoldierDeck", Rearrange},
                       {"/soldierDeck/assignSoldierDeck", AssignDeck}});

}  // namespace
