// Battle fields on the local game server: the queue before a field, the search for an opponent, the battle,
// and the defence of fields that a player holds. Each field has a ground that nobody holds, though it is
// guarded, one that a nation of the computer holds, and those that players hold.
#include "data/tables/battle_fields.h"

#include "core/client_const.h"
#include "core/enums/modes.h"
#include "core/texts/number_util.h"
#include "player/goods/goods.h"
#include "server/goods.h"
#include "server/heroes/decks.h"
#include "server/land/open_battles.h"
#include "server/land/towns.h"
#include "server/people/mail.h"

using EnumData::GoodsType;

using Key = ServerRecords::Key;

namespace {

int FieldOf(const Call& call) {
    const int id = call.arguments.Get("fieldId", 0);
    Require(Rows<BattleField>()[id] != nullptr, "disabled");
    return id;
}

// ---- The queue

ServerRecords& Queue(Call& call) { return call.world.common()["_battleFieldQueue"]; }
void LeaveQueue(Call& call) {
    if (Queue(call).Find(call.player.uid)) Queue(call).Remove(call.player.uid);
}

// Players who haven't asked for a while have left the queue.
void CheckWaitUser(Call& call) {
    const int fieldId = FieldOf(call);
    const DateTime now = call.world.Now();
    json::object& mine = Queue(call).Change(call.player.uid);
    mine["asked"] = DateOf(now);
    int place = 1;
    for (const auto& [uid, other] : Queue(call))
        place += NumberOf(other, "field") == fieldId &&
                 NumberOf(other, "number") < NumberOf(mine, "number") &&
                 JsonObject(other).Get("asked", DateTime::MinValue) + TimeSpan::FromSeconds(45) > now;
    call.packet["waitUserIndex"] = place;
}
void AddWaitUser(Call& call) {
    const int fieldId = FieldOf(call);
    std::int64_t last = 0;
    for (const auto& [uid, other] : Queue(call)) last = std::max(last, NumberOf(other, "number"));
    json::object& mine = Queue(call).ChangeOrAdd(call.player.uid);
    mine["field"] = fieldId;
    mine["number"] = last + 1;
    call.player["_battleFieldSearch"].ChangeOrAdd(1)["field"] = 0;
    CheckWaitUser(call);
}

// ---- The grounds. The index of a player's ground is the player's uid

constexpr int unheld = 0, ofNation = 1;
bool IsOfPlayer(int index) { return static_cast<Key>(index) >= World::firstPlayer; }

// The nation whose lord is nearest to what the field's stars ask of this player.
Holder& NationFor(Call& call, int fieldId, int index) {
    constexpr int mostStars = 5;
    const int stars = std::min(Rows<BattleField>()[fieldId]->battleFieldDifficulty + index, mostStars);
    const int wanted = LordLevel(call.player) * stars / mostStars;
    Holder* nearest = nullptr;
    const auto distance = [&](Holder& nation) { return std::abs(LordLevel(nation) - wanted); };
    for (auto& [uid, holder] : call.world.holders())
        if (uid != 0 && uid < World::firstPlayer && holder["units"].size() > 0 &&
            (!nearest || distance(holder) < distance(*nearest)))
            nearest = &holder;
    Require(nearest, "disabled");
    return *nearest;
}
// The player's field while its time lasts; none when it isn't, or is no longer, the player's.
const json::object* HeldBy(const World& world, Holder& player, int fieldId) {
    const json::object* const held = player["battleFields"].Find(static_cast<Key>(fieldId));
    const DateTime since =
        held ? JsonObject(*held).Get("owner_change_date", DateTime::MinValue) : DateTime::MinValue;
    const TimeSpan most = TimeSpan::FromSeconds(Rows<BattleField>()[fieldId]->maxOccupation);
    return since + most > world.Now() ? held : nullptr;
}
Holder& DefenderOf(Call& call, int fieldId, int index) {
    if (!IsOfPlayer(index)) return NationFor(call, fieldId, index);
    Holder* const holder = call.world.Find(static_cast<Key>(index));
    Require(holder && HeldBy(call.world, *holder, fieldId), "changed status");
    return *holder;
}
// Whether the player can attack a held ground now. It is closed while it is protected or fought for, and
// while somebody else is scouting it.
bool IsOpenTo(const Call& call, const json::object& held) {
    const DateTime now = call.world.Now();
    const auto date = [&](const char* member) { return JsonObject(held).Get(member, DateTime::MinValue); };
    const TimeSpan scouting = TimeSpan::FromSeconds(ClientConst::BattleFieldReconDuration);
    return date("safeguard_date") <= now && date("search_available_date") <= now &&
           (IdOf(held, "search_user_id") == call.player.uid || date("search_date") + scouting <= now);
}
// How often the holder of each field has beaten an attacker off.
ServerRecords& Defences(World& world) { return world.common()["_battleFieldDefences"]; }
json::object GroundOf(Call& call, int fieldId, int index) {
    if (IsOfPlayer(index)) {
        json::object ground = *HeldBy(call.world, DefenderOf(call, fieldId, index), fieldId);
        ground["pd_index"] = index;
        return ground;
    }
    const bool isHeld = index == ofNation;
    const json::object* const ground =
        isHeld ? Defences(call.world).Find(static_cast<Key>(fieldId)) : nullptr;
    return {{"pd_id", fieldId},
            {"pd_index", index},
            {"owner_id", isHeld ? DefenderOf(call, fieldId, index).uid : 0},
            {"owner_change_date", DateOf(call.world.Now().date())},
            {"battle_count", ground ? NumberOf(*ground, "defences") : 0}};
}

// The grounds that the player can attack: those of other players, of a nation, and the free one last or
// first.
std::vector<int> GroundsFor(Call& call, int fieldId, bool isFreeLast) {
    std::vector<int> grounds;
    for (auto& [uid, holder] : call.world.holders()) {
        if (uid < World::firstPlayer || uid == call.player.uid) continue;
        const json::object* const held = HeldBy(call.world, holder, fieldId);
        const bool isDefended =
            std::ranges::any_of(holder["battleFieldDefenseGroups"], [=](const auto& group) {
                return NumberOf(group.second, "field_id") == fieldId &&
                       JsonObject(group.second).Get("units", "[]") != "[]";
            });
        if (held && isDefended && IsOpenTo(call, *held)) grounds.push_back(static_cast<int>(uid));
    }
    grounds.push_back(ofNation);
    grounds.insert(isFreeLast ? grounds.end() : grounds.begin(), unheld);
    return grounds;
}

// While the player looks at a held ground, it is closed to others, and the holder sees it.
void Scout(Call& call, Holder& holder, int fieldId) {
    json::object& held = holder["battleFields"].Change(static_cast<Key>(fieldId));
    held["search_user_id"] = call.player.uid;
    held["search_date"] = DateOf(call.world.Now());
}

// Finds the ground that the player prefers, and the next one each time after that.
void SearchBattleField(Call& call) {
    const int fieldId = FieldOf(call);
    const auto grounds = GroundsFor(call, fieldId, call.arguments.Get("searchType", 0) == 1);
    json::object& search = call.player["_battleFieldSearch"].ChangeOrAdd(1);
    auto found =
        std::ranges::find(grounds, Number(search, "field") == fieldId ? Number(search, "index") : -1);
    if (found == grounds.end() || ++found == grounds.end()) found = grounds.begin();
    const int index = *found;
    search["field"] = fieldId;
    search["index"] = index;
    LeaveQueue(call);
    if (IsOfPlayer(index)) Scout(call, DefenderOf(call, fieldId, index), fieldId);
    call.packet["battleField"] = GroundOf(call, fieldId, index);
}

// The groups that a player has arranged, or a nation's heroes in areas of five.
json::array DefenceOf(Holder& defender, int fieldId) {
    if (defender.uid >= World::firstPlayer) {
        json::array groups;
        for (const auto& [srl, group] : defender["battleFieldDefenseGroups"])
            if (NumberOf(group, "field_id") == fieldId) groups.push_back(group);
        return groups;
    }
    constexpr int areaSize = 5;
    const int most = Rows<BattleField>()[fieldId]->defUni;
    std::vector<json::array> areas;
    int count = 0;
    for (const auto& [srl, unit] : defender["units"]) {
        if (count == most) break;
        const int position = count++ % areaSize;
        if (position == 0) areas.emplace_back();
        areas.back().push_back(json::object{{"p", position}, {"u", Number(unit, "unit_id")}});
    }
    json::array groups;
    for (const json::array& area : areas)
        groups.push_back(json::object{{"srl", groups.size() + 1},
                                      {"field_id", fieldId},
                                      {"area_id", groups.size()},
                                      {"units", ToJson(area)}});
    return groups;
}

void GetOpponentData(Call& call) {
    const int fieldId = FieldOf(call), index = call.arguments.Get("index", 0);
    const json::object& search = call.player["_battleFieldSearch"][1];
    Require(Number(search, "field") == fieldId && Number(search, "index") == index, "changed status");
    Holder& defender = DefenderOf(call, fieldId, index);
    json::object shown = ShownData(defender);
    shown["battleFields"] = {{"upserted", json::array{GroundOf(call, fieldId, index)}}};
    shown["battleFieldDefenseGroups"] = {{"upserted", DefenceOf(defender, fieldId)}};
    call.packet["targetUserData"] = std::move(shown);
}

void GetBattleFieldUnits(Call& call) { FieldOf(call); }  // the login has told the player's own defenders

// ---- The battle. Who begins it has used up the day's attack.

// The client's clock begins when the map stands, and the report takes its time, too.
constexpr int minutesOfBattle = ClientConst::BattleFieldExpireTime + 5;

// Refuses with an error that the client explains to the player.
void Tell(Call& call, const char* errorType) {
    call.packet["success"] = false;
    call.packet["errorType"] = errorType;
}
bool HasAttackedToday(Call& call, int fieldId) {
    const json::object* const attack = call.player["battleFieldAttackGroups"].First("field_id", fieldId);
    return attack &&
           JsonObject(*attack).Get("upd_date", DateTime::MinValue).date() == call.world.Now().date();
}

// The holder of a ground while it is held by a player.
Holder* HolderOf(World& world, int fieldId, int index) {
    Holder* const holder = IsOfPlayer(index) ? world.Find(static_cast<Key>(index)) : nullptr;
    return holder && HeldBy(world, *holder, fieldId) ? holder : nullptr;
}
// Why the player can't attack this ground; empty when nothing is in the way.
const char* WhyClosed(Call& call, int fieldId, int index) {
    const json::object& search = call.player["_battleFieldSearch"].ChangeOrAdd(1);
    Holder* const holder = HolderOf(call.world, fieldId, index);
    const bool isOpen = holder ? IsOpenTo(call, *HeldBy(call.world, *holder, fieldId)) : !IsOfPlayer(index);
    if (Number(search, "field") != fieldId || Number(search, "index") != index || !isOpen)
        return "search user mismatch";
    if (call.player["battleFields"].Find(static_cast<Key>(fieldId))) return "alreay owned battlefield";
    return HasAttackedToday(call, fieldId) ? "daily cooltime" : "";
}
void CheckMarch(Call& call, int) {
    const json::object* const search = call.player["_battleFieldSearch"].Find(1);
    const int fieldId = search ? Number(*search, "field") : 0;
    Require(Rows<BattleField>()[fieldId] && !*WhyClosed(call, fieldId, Number(*search, "index")),
            "invalid instance");
    // What is paid for stays open until the battle begins.
    if (Holder* const holder = HolderOf(call.world, fieldId, Number(*search, "index")))
        Scout(call, *holder, fieldId);
}

void StartAttack(Call& call) {
    const int fieldId = FieldOf(call), index = call.arguments.Get("index", 0);
    if (const char* const why = WhyClosed(call, fieldId, index); *why) return Tell(call, why);
    ServerRecords& attacks = call.player["battleFieldAttackGroups"];
    const json::object* const last = attacks.First("field_id", fieldId);
    json::object& attack = last ? attacks.Change(attacks.KeyOf(*last)) : attacks.Add({{"field_id", fieldId}});
    std::set<int> heroes;
    const json::value told = call.arguments.Nested("attackGroup");
    for (const json::value& id : told.is_array() ? told.get_array() : json::array())
        if (call.player["units"].First("unit_id", id.to_number<int>())) heroes.insert(id.to_number<int>());
    attack["units"] = ToJson(json::value_from(heroes));
    attack["upd_date"] = DateOf(call.world.Now());
    BeginBattle(call, "field", fieldId);
    call.player["_battle"].Change(1)["ground"] = index;
    if (Holder* const holder = HolderOf(call.world, fieldId, index))
        (*holder)["battleFields"].Change(static_cast<Key>(fieldId))["search_available_date"] =
            DateOf(call.world.Now() + TimeSpan::FromMinutes(minutesOfBattle));
}

// ---- The defence

constexpr int soldierArea = ToInt(EnumData::BattleFieldAreaType::SoldierArea);

void StoreGroup(Call& call, int fieldId, int areaId, json::array units) {
    ServerRecords& groups = call.player["battleFieldDefenseGroups"];
    for (const auto& [srl, group] : groups)
        if (NumberOf(group, "field_id") == fieldId && NumberOf(group, "area_id") == areaId) {
            groups.Change(srl)["units"] = ToJson(units);
            return;
        }
    if (!units.empty()) groups.Add({{"field_id", fieldId}, {"area_id", areaId}, {"units", ToJson(units)}});
}

// Stores the heroes who defend a field. The player must have them, and each can stand in one place of all his
// fields.
bool StoreDefence(Call& call, int fieldId, int least) {
    constexpr int areas = 6;
    std::set<int> taken;
    for (const auto& [srl, group] : call.player["battleFieldDefenseGroups"]) {
        if (NumberOf(group, "field_id") == fieldId || NumberOf(group, "area_id") == soldierArea) continue;
        const json::value units = ParseJson(JsonObject(group).Get("units", "[]"));
        for (const json::value& unit : units.get_array()) taken.insert(Number(unit.get_object(), "u"));
    }
    std::array<json::array, areas> groups;
    int count = 0;
    for (int area = 0; area < areas; ++area) {
        const json::value told = ParseJson(call.arguments.Get("group" + std::to_string(area), "[]"));
        if (!told.is_array()) return false;
        std::set<int> places;
        for (const json::value& unit : told.get_array()) {
            if (!unit.is_object()) return false;
            const int unitId = Number(unit.get_object(), "u");
            const bool isFree = call.player["units"].First("unit_id", unitId) &&
                                taken.insert(unitId).second &&
                                places.insert(Number(unit.get_object(), "p")).second;
            if (!isFree) return false;
            json::object defender{{"u", unitId}};  // attackers are told of it, so nothing else is kept
            for (const char* const worn : {"w", "a", "k"})
                defender[worn] = JsonObject(unit).Get(worn, Key{0});
            for (const char* const number : {"p", "s"}) defender[number] = JsonObject(unit).Get(number, 0);
            groups[static_cast<std::size_t>(area)].push_back(std::move(defender));
            ++count;
        }
    }
    if (count < least || count > Rows<BattleField>()[fieldId]->defUni) return false;
    for (int area = 0; area < areas; ++area)
        StoreGroup(call, fieldId, area, std::move(groups[static_cast<std::size_t>(area)]));
    return true;
}

void SetDefence(Call& call) {
    const int fieldId = FieldOf(call);
    if (!call.player["battleFields"].Find(static_cast<Key>(fieldId))) return Tell(call, "not owned");
    if (!StoreDefence(call, fieldId, ClientConst::BattleFieldDefenseDeckMinCount))
        Tell(call, "invalid units");
}
void AssignSoldierDeck(Call& call) {
    const int fieldId = FieldOf(call), deckId = call.arguments.Get("deckId", 0);
    Require(call.player["battleFields"].Find(static_cast<Key>(fieldId)), "not owned");
    Require(call.player["soldierDecks"].Find(static_cast<Key>(deckId)), "invalid soldier deck");
    StoreGroup(call, fieldId, soldierArea, {json::object{{"p", 0}, {"u", deckId}}});
}

// ---- What a field brings: half of it to a player who takes it from another, all of it at the end of its
// time

struct Yield {
    GoodsType type;
    int amount;
};
std::vector<Yield> YieldOf(const BattleField& field, TimeSpan held) {
    const double hours = std::min<double>(held.totalSeconds(), field.maxOccupation) / 3600;
    std::vector<Yield> yields;
    for (const auto& [kind, perHour] : {std::pair(field.productionType0, field.productionValue0),
                                        {field.productionType1, field.productionValue1}}) {
        const GoodsType type = Util::GetBattleFieldRewardGoodsType(EnumData::BattleFieldRewardType{kind});
        if (type != GoodsType::None) yields.push_back({type, static_cast<int>(hours * perHour)});
    }
    return yields;
}

std::vector<Yield> HalfOf(std::vector<Yield> yields) {
    for (Yield& yield : yields) yield.amount /= 2;
    return yields;
}

// Counts what the player's profile tells of a field: how often it was taken, and held for its whole time.
void NoteDeed(Holder& player, int fieldId, const char* deed) {
    json::object& deeds = player["_battleFieldDeeds"].ChangeOrAdd(static_cast<Key>(fieldId));
    deeds[deed] = NumberOf(deeds, deed) + 1;
}

// Sends the player what the field has yielded, and calls the defenders off.
void EndHolding(Call& call, Holder& player, int fieldId, const std::vector<Yield>& yields,
                const char* message) {
    const auto key = static_cast<Key>(fieldId);
    json::array goods;
    for (const Yield& yield : yields)
        goods.push_back(json::object{{"goodsType", ToInt(yield.type)}, {"amount", yield.amount}});
    SendMail(call.world, player,
             {{"type", mailOfTheGame},
              {"title", std::string(Rows<BattleField>()[fieldId]->npcName)},
              {"message", message},
              {"rewards", json::object{{"goods", std::move(goods)}}}});
    player["battleFields"].Remove(key);
    std::vector<Key> groups;
    for (const auto& [srl, group] : player["battleFieldDefenseGroups"])
        if (NumberOf(group, "field_id") == fieldId) groups.push_back(srl);
    for (const Key srl : groups) player["battleFieldDefenseGroups"].Remove(srl);
}

// The bonus of the player's lord for the loot, in percent.
int LootBonus(Holder& player, GoodsType type) {
    using enum EnumData::LeaderEffectType;
    constexpr int ranges[] = {ToInt(EnumData::LeaderEffectRange::AllState),
                              ToInt(EnumData::LeaderEffectRange::TwoZhou)};
    const LeaderEffect lord = EffectOfLord(player);
    return type == GoodsType::Food ? lord.In({PlunderFoodAdd, PlunderAllAdd, PlunderBattleFieldAdd}, ranges)
           : type == GoodsType::Silver
               ? lord.In({PlunderSilverAdd, PlunderAllAdd, PlunderBattleFieldAdd}, ranges)
               : lord.In({PlunderBattleFieldAdd}, ranges);
}

// Half of what the beaten holder's ground has yielded goes to the victor, the other half to the holder.
std::vector<Yield> TakeGround(Call& call, int fieldId, int index) {
    const BattleField& field = *Rows<BattleField>()[fieldId];
    const DateTime now = call.world.Now();
    if (index == ofNation) {
        if (Defences(call.world).Find(static_cast<Key>(fieldId)))
            Defences(call.world).Remove(static_cast<Key>(fieldId));
        return HalfOf(YieldOf(field, now - now.date()));
    }
    Holder* const holder = IsOfPlayer(index) ? call.world.Find(static_cast<Key>(index)) : nullptr;
    const json::object* const held = holder ? HeldBy(call.world, *holder, fieldId) : nullptr;
    if (!held) return {};
    const auto half = HalfOf(YieldOf(field, now - JsonObject(*held).Get("owner_change_date", now)));
    EndHolding(call, *holder, fieldId, half, "중립 거점을 빼앗겼습니다. 그동안 모은 자원의 절반을 보냅니다.");
    return half;
}
void CountDefence(World& world, int fieldId, int index) {
    const auto key = static_cast<Key>(fieldId);
    if (index == ofNation) {
        json::object& ground = Defences(world).ChangeOrAdd(key);
        ground["defences"] = NumberOf(ground, "defences") + 1;
    } else if (Holder* const holder = HolderOf(world, fieldId, index)) {
        json::object& ground = (*holder)["battleFields"].Change(key);
        ground["battle_count"] = NumberOf(ground, "battle_count") + 1;
        ground["search_available_date"] = DateOf(world.Now());
    }
}
void LoseLeftBattle(World& world, Holder& player) {
    const json::object& battle = player["_battle"][1];
    CountDefence(world, Number(battle, "field"), Number(battle, "ground"));
}

void EndAttack(Call& call) {
    const int fieldId = FieldOf(call);
    CloseBattle(call, "field", fieldId);
    const int index = Number(call.player["_battle"][1], "ground");  // whatever the client says
    call.reply["sealRewardItems"] = json::object();
    if (!call.arguments.Get("isWin", false)) return CountDefence(call.world, fieldId, index);
    const BattleField& field = *Rows<BattleField>()[fieldId];
    const DateTime now = call.world.Now();
    for (const Yield& yield : TakeGround(call, fieldId, index)) {
        const int loot = Util::Percent(yield.amount, 100 + LootBonus(call.player, yield.type));
        if (loot > 0) Give(call.player, yield.type, loot);
        for (const auto& [type, member] : {std::pair(GoodsType::Gold, "addGold"),
                                           {GoodsType::Silver, "addSilver"},
                                           {GoodsType::Food, "addFood"}})
            if (type == yield.type) call.reply[member] = loot;
    }
    constexpr int exp = 120;
    GiveUserExp(call.player, exp);
    json::object provisions;
    GiveProvisions(call, provisions);
    TellVictory(call, exp, std::move(provisions));
    NoteDeed(call.player, fieldId, "conquer");
    json::object& held = call.player["battleFields"].ChangeOrAdd(static_cast<Key>(fieldId));
    held["pd_index"] = index;
    held["owner_id"] = call.player.uid;
    held["owner_change_date"] = DateOf(now);
    held["search_available_date"] = DateOf(now);
    held["safeguard_date"] = DateOf(now + TimeSpan::FromSeconds(field.baseOccupation));
    held["battle_count"] = 0;
    StoreDefence(call, fieldId, 0);  // the defence stays empty until the player arranges it
}

const BattleKind kind({.kind = "field",
                       .mode = EnumData::BattleMode::BattleField,
                       .check = CheckMarch,
                       .minutes = minutesOfBattle,
                       .lose = LoseLeftBattle,
                       .title = "격전지의 중립 거점"});

// A player who has held a field for its whole time gets what it has yielded.
void TellFields(Call& call) {
    std::vector<Key> ended;
    for (const auto& [id, held] : call.player["battleFields"]) {
        const BattleField* const field = Rows<BattleField>()[static_cast<int>(id)];
        const DateTime since = JsonObject(held).Get("owner_change_date", DateTime::MinValue);
        if (field && since + TimeSpan::FromSeconds(field->maxOccupation) <= call.world.Now())
            ended.push_back(id);
    }
    for (const Key id : ended) {
        const BattleField& field = *Rows<BattleField>()[static_cast<int>(id)];
        NoteDeed(call.player, field.id, "complete_def");
        EndHolding(call, call.player, field.id, YieldOf(field, TimeSpan::FromSeconds(field.maxOccupation)),
                   "중립 거점 점령 보상");
    }
}

const Serves battleFields({{"/battleField/addWaitUser", AddWaitUser},
                           {"/battleField/checkWaitUser", CheckWaitUser},
                           {"/battleField/cancelWaitUser", LeaveQueue},
                           {"/battleField/searchBattleField", SearchBattleField},
                           {"/battleField/getOpponentData", GetOpponentData},
                           {"/battleField/getBattleFieldUnits", GetBattleFieldUnits},
                           {"/battleField/startBattleFieldAttack", StartAttack},
                           {"/battleField/endBattleFieldAttack", EndAttack},
                           {"/battleField/setBattleFieldDefenseUnits", SetDefence},
                           {"/battleField/assignSoldierDeck", AssignSoldierDeck},
                           {"/battleField/getBattleFieldInfos", TellFields}});

}  // namespace
