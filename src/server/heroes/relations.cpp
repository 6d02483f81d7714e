// Bonds between heroes: bought for threads of fate, worked for, and sealed in a battle or a story.
#include "data/tables/relations.h"
#include "core/enums/missions.h"
#include "core/enums/units.h"
#include "data/kinds.h"
#include "data/tables/missions.h"
#include "server/goods.h"
#include "server/heroes/decks.h"
#include "server/land/open_battles.h"

using EnumData::UnitRelationStatus;

namespace {

// Every request handler here goes through this check, so a closed relation can be neither bought,
// marked, paid for nor fought. The row is tested first because the open check dereferences it.
// CheckMarch gets its id directly and does without it.
const RelationList& RelationOf(Call& call) {
    const RelationList* const row = Rows<RelationList>()[call.arguments.Get("relation_id", 0)];
    Require(row && PermanentDataUtil::IsOpenRelation(*row), "disabled");
    return *row;
}
// The relation's own id is the key. Looking a record up this way can add it, so its presence
// doesn't prove a purchase; only the status does.
json::object& RecordOf(Call& call, int relationId) {
    return call.player["unitRelations"].ChangeOrAdd(static_cast<std::uint64_t>(relationId));
}
// A record without a status counts as not purchased. One that SetFavorite added can therefore
// still be bought.
UnitRelationStatus StatusOf(const json::object& record) {
    return JsonObject(record).Get("status", UnitRelationStatus::NotPurchased);
}

// The status moves from NotPurchased to Purchased here, and EndBattle moves it on to Completed.
void Purchase(Call& call) {
    constexpr int thread = Ids::threadOfFate;
    const RelationList& row = RelationOf(call);
    json::object& record = RecordOf(call, row.id);
    Require(StatusOf(record) == UnitRelationStatus::NotPurchased, "alreadyPurchased");
    Require(CountItems(call.player, thread) >= row.needStringCount, "notEnough");
    PayItems(call.player, thread, row.needStringCount);
    record["status"] = ToInt(UnitRelationStatus::Purchased);
    // The relation's missions start from zero progress. Ids without a row in the table are passed
    // over, so that no progress is kept for them.
    for (const int mission : row.mission)
        if (Rows<CommonMission>()[mission])
            call.player["commonMissions"].ChangeOrAdd(static_cast<std::uint64_t>(mission))["record_value"] =
                0;
}

// The status isn't asked for, so a relation can be marked before it is bought.
void SetFavorite(Call& call) {
    RecordOf(call, RelationOf(call).id)["favorite"] = call.arguments.Get("favorite", false) ? 1 : 0;
}

void PayGoodsForMission(Call& call) {
    const RelationList& row = RelationOf(call);
    const UnitRelationStatus status = StatusOf(RecordOf(call, row.id));
    Require(status != UnitRelationStatus::NotPurchased, "notPurchased");
    Require(status != UnitRelationStatus::Completed, "alreadyComplete");
    const int id = call.arguments.Get("mission_id", 0);
    const CommonMission* const mission = Rows<CommonMission>()[id];
    // The mission must belong to this very relation and be of the paying kind, or a request could
    // raise the progress of some other mission.
    Require(mission && row.mission.Contains(id) &&
                mission->checkType == ToInt(EnumData::CommonMissionCheckType::RELATION_PAY_GOODS),
            "disabled");
    json::object& record = call.player["commonMissions"].ChangeOrAdd(static_cast<std::uint64_t>(id));
    const auto paid = Number(record, "record_value");
    // Only what is still missing is taken. With a goal of 100, 80 paid and 50 offered, the player
    // pays min(50, 20) = 20. A finished mission leaves 0, which is refused below, as is a negative
    // offer.
    const int amount = std::min(call.arguments.Get("amount", 0), mission->countVal - paid);
    Require(amount > 0, "lackMoney");
    Pay(call.player, EnumData::GoodsType{mission->checkVal}, amount);
    record["record_value"] = paid + amount;
}

void StartBattle(Call& call) {
    const int id = RelationOf(call).id;
    // A battle that is continued must not be begun a second time.
    if (IsContinued(call, "relation", id)) return;
    Require(StatusOf(RecordOf(call, id)) != UnitRelationStatus::NotPurchased, "notPurchased");
    BeginBattle(call, "relation", id);
}

void EndBattle(Call& call) {
    const RelationList& row = RelationOf(call);
    json::object& record = RecordOf(call, row.id);
    // Only a purchased relation can be completed, and completing it changes the status, so the
    // experience below can't be collected twice.
    Require(StatusOf(record) == UnitRelationStatus::Purchased, "notPurchased");
    // Relations without a map are sealed by a story: there is no battle to close, and "isWin"
    // isn't read.
    if (row.battleMapId != 0) {
        // The battle is closed before its result is read, so a lost one ends too. The status then
        // stays Purchased, and the player can try again.
        CloseBattle(call, "relation", row.id);
        if (!call.arguments.Get("isWin", false)) return;
    }
    record["status"] = ToInt(UnitRelationStatus::Completed);
    constexpr int exp = 100;
    GiveUserExp(call.player, exp);
    call.reply["addUserExp"] = exp;
}

void CheckMarch(Call& call, int id) {
    // Find adds nothing, unlike RecordOf, so a mere check leaves the player's records as they
    // were.
    const json::object* const record = call.player["unitRelations"].Find(static_cast<std::uint64_t>(id));
    Require(record && StatusOf(*record) != UnitRelationStatus::NotPurchased, "invalid instance");
}
// The kind must be the same text that the handlers above pass when they begin, continue and close
// a battle.
const BattleKind kind({.kind = "relation", .mode = EnumData::BattleMode::Relation, .check = CheckMarch});

const Serves relations({{"/relation/purchase", Purchase},
                        {"/relation/setFavorite", SetFavorite},
                        {"/relation/payGoodsForMission", PayGoodsForMission},
                        {"/relation/battleStart", StartBattle},
                        {"/relation/endBattle", EndBattle}});

}  // namespace
