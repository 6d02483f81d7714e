/*
 * Turns a player's hero into a BattleUnit made of plain numbers, carries that as JSON, and builds
 * from it the hero that fights. Of takes the snapshot, Serialize and Read move it, and
 * MakeUserUnit rebuilds the hero together with its treasures and runes. Those go into the UserData
 * passed in, and the hero refers to its treasures by their srl. The fair rule is applied on both
 * ways, so levels and passives travel both as they count in the match and as their db values.
 */
#include "pvp/multiplay/battle_unit.h"

#include "data/tables/items.h"
#include "player/goods/user_items.h"
#include "player/goods/user_runes.h"
#include "player/goods/user_treasures.h"
#include "player/units/fair_rule.h"
#include "player/units/user_units.h"
#include "player/user_data.h"
#include "player/user_info.h"

using namespace BattlePlay;
using EquipSlot = UserUnit::EquipSlot;

// ---- As JSON. Every member is a number, so one list of members serves reading and writing.

namespace {

// Each pair holds a key and a reference into the record, so reading fills the members directly.
// The fold over the comma goes from left to right, in the order of the list.
void ReadAll(const JsonObject& json, auto&&... pair) { (json.Read(pair.first, pair.second), ...); }
void WriteAll(JsonWriter& writer, const auto&... pair) {
    writer.BeginObject();
    (writer.Write(pair.first, pair.second), ...);
    writer.EndObject();
}
// The pair's type is spelled out to keep a reference. std::make_pair would copy the value, and
// ReadAll would then fill the copy and leave the record unchanged. For a const record T becomes
// const, which suits writing.
template <class T>
std::pair<const char*, T&> As(const char* key, T& value) {
    return {key, value};
}

// The record is taken as auto&, so one list serves the const record of Serialize and the mutable
// one of Read. The take function decides what happens to the pairs. A new member needs one entry
// in its list, and is then both written and read.
void ItemMembers(auto& item, auto take) { take(As("id", item.id), As("exp", item.exp)); }
void TreasureMembers(auto& treasure, auto take) {
    take(As("srl", treasure.srl), As("id", treasure.id), As("level", treasure.level),
         As("passive1", treasure.passive1), As("passive2", treasure.passive2),
         As("socketPassive", treasure.socketPassive), As("dbLevel", treasure.dbLevel),
         As("dbPassive1", treasure.dbPassive1), As("dbPassive2", treasure.dbPassive2));
}
void RuneMembers(auto& rune, auto take) {
    take(As("id", rune.id), As("passive", rune.passive), As("exp", rune.exp), As("dbLevel", rune.dbLevel),
         As("isRestricted", rune.isRestricted));
}
void UnitMembers(auto& unit, auto take) {
    // The three passives get a key each, while items, treasures and runes go in whole under one
    // key. The delta keys hold trainStat and the relation keys relationStat; the strings are the
    // format, so the members can be renamed but the keys can't without breaking JSON written
    // earlier.
    take(As("srl", unit.srl), As("unitId", unit.unitId), As("exp", unit.exp), As("jobLevel", unit.jobLevel),
         As("reinforceLevel", unit.reinforceLevel), As("skinItemId", unit.skinItemId),
         As("passive1", unit.passives[0]), As("passive2", unit.passives[1]), As("passive3", unit.passives[2]),
         As("items", unit.items), As("treasures", unit.treasures), As("runes", unit.runes),
         As("delta_str", unit.trainStat.str), As("delta_wis", unit.trainStat.wis),
         As("delta_cha", unit.trainStat.cha), As("delta_dex", unit.trainStat.dex),
         As("delta_luck", unit.trainStat.luck), As("relation_atk", unit.relationStat.atk),
         As("relation_int", unit.relationStat.inte), As("relation_def", unit.relationStat.def),
         As("relation_agi", unit.relationStat.agi), As("relation_mor", unit.relationStat.mor));
}

}  // namespace

// Defines both members of a record from one list, so the keys written and the keys read can't
// drift apart. Serialize is const, which makes *this const for the list as well.
#define READS_AND_WRITES(Record, List)                                   \
    void Record::Read(const JsonObject& json) {                          \
        List(*this, [&](auto&&... pair) { ReadAll(json, pair...); });    \
    }                                                                    \
    void Record::Serialize(JsonWriter& writer) const {                   \
        List(*this, [&](auto&&... pair) { WriteAll(writer, pair...); }); \
    }
READS_AND_WRITES(BattleItem, ItemMembers)
READS_AND_WRITES(BattleTreasure, TreasureMembers)
READS_AND_WRITES(BattleRune, RuneMembers)
READS_AND_WRITES(BattleUnit, UnitMembers)

// ---- From the player's own hero to a BattleUnit

static BattleTreasure TreasureOf(const UserUnit& hero, EquipSlot slot, const FairRule& rule) {
    const auto& item = hero.GetEquippedEquipment(slot);
    // An empty slot gives a default record. On the way back, GiveTreasure makes nothing from a
    // record whose srl is 0.
    if (!item) return {};
    // Has to come before the level and the passives are read below, so that they are taken under
    // this rule. It works on the equipped item itself, not on a copy.
    item->UpdateFairRule(true, rule);
    const UserData* const player = hero.owner();
    // A socket counts only if the treasure's own unitId is this hero's id and the hero has an
    // owner. Otherwise the empty pointer leads to a socketPassive of 0.
    const auto& socket = player && item->itemInfo->unitId == hero.id
                             ? player->treasureSockets->GetSocketByItemSrl(item->srl)
                             : std::shared_ptr<UserTreasureSocket>();
    return {.srl = item->srl,
            .id = item->id,
            .level = item->EnhanceLevel(),
            .passive1 = item->GetEnhancePassiveId(0),
            .passive2 = item->GetEnhancePassiveId(1),
            .socketPassive = socket ? socket->passiveId : 0,
            .dbLevel = item->dbEnhanceLevel(),
            .dbPassive1 = item->GetDBEnhancePassiveId(0),
            .dbPassive2 = item->GetDBEnhancePassiveId(1)};
}

BattleUnit BattleUnit::Of(const UserUnit& hero) {
    const FairRule rule = FairRuleManager::instance().GetFairRule();
    // Weapon, armor and kit stand at 0, 1 and 2, and MakeUserUnit reads them back by these places.
    // The kit is given without exp.
    BattleUnit unit{
        .srl = hero.srl,
        .unitId = hero.id,
        .exp = hero.exp(),
        .jobLevel = hero.jobLevel(),
        .reinforceLevel = hero.reinforceLevel(),
        .skinItemId = hero.skinItemId,
        .items = {{{hero.weapon(), hero.weapon_exp()}, {hero.armor(), hero.armor_exp()}, {hero.kit()}}},
        .trainStat = hero.trainStatByLevelMode(),
        .relationStat = hero.relationStat};
    // One counter serves the passives and the treasures. The slot is worked out by adding to
    // WeaponTreasure, so place 2 is the second value after it; the three treasure slots must stay
    // consecutive in EquipSlot.
    for (int place = 0; place < 3; ++place) {
        const auto i = static_cast<std::size_t>(place);
        unit.passives[i] = hero.GetUnitPassive(place);
        unit.treasures[i] = TreasureOf(hero, EquipSlot{ToInt(EquipSlot::WeaponTreasure) + place}, rule);
    }
    const UserRuneSlot* const page = hero.runeSlot();
    // Rune places count from 1 and the array from 0, so place 4 goes to runes[3]. Without a page,
    // or at an empty place, the default record stays. The restriction comes from the rule and is
    // the same for all runes.
    for (int place = 1; page && place <= 4; ++place)
        if (const RuneItemSlot* const rune = page->GetEquippedRune(place))
            unit.runes[static_cast<std::size_t>(place - 1)] = {.id = rune->id(),
                                                               .passive = rune->passiveId(),
                                                               .exp = rune->exp,
                                                               .dbLevel = rune->dbLevel,
                                                               .isRestricted = !rule.rune};
    return unit;
}

// ---- From a BattleUnit to the hero that fights

static void GiveTreasure(UserData& belongings, const BattleTreasure& treasure, const FairRule& rule) {
    // Stops for an empty place, and also when no item could be made from the id.
    const auto item =
        treasure.srl != 0 ? UserItem::MakeBaseEquipableItem(treasure.srl, treasure.id, 0) : nullptr;
    if (!item) return;
    // Level and passives are set with both their values first, and the rule is applied to the
    // finished item.
    item->ApplyEnhanceLevel(treasure.level, treasure.dbLevel);
    item->ApplyEnhancePassive(treasure.passive1, treasure.dbPassive1, 0);
    item->ApplyEnhancePassive(treasure.passive2, treasure.dbPassive2, 1);
    item->UpdateFairRule(true, rule);
    belongings.items->Add(item->srl, item);
    // A BattleTreasure carries the socket's passive but no srl of the socket, so the treasure's
    // srl serves as both srl and item_srl.
    if (treasure.socketPassive != 0)
        belongings.treasureSockets->Deserialize(
            json::object{{"treasureSockets",
                          {{"upserted", json::array{{{"srl", treasure.srl},
                                                     {"item_srl", treasure.srl},
                                                     {"passive_id", treasure.socketPassive}}}}}}});
}

static void GiveRunes(UserData& belongings, const BattleUnit& unit, const FairRule& rule) {
    // Builds the hero's runes as one page in JSON and lets the rune slots read it. The slot_index
    // of 0 must match the 0 passed to GetPage below, or the rule would miss this page.
    json::object page{{"srl", unit.srl}, {"unit_id", unit.unitId}, {"slot_index", 0}};
    for (std::size_t i = 0; i < unit.runes.size(); ++i) {
        // The keys count from 1: runes[0] fills slot_1, slot_1_passive and slot_1_exp. Empty
        // places are written too.
        const std::string place = "slot_" + std::to_string(i + 1);
        page[place] = unit.runes[i].id;
        page[place + "_passive"] = unit.runes[i].passive;
        page[place + "_exp"] = unit.runes[i].exp;
    }
    belongings.userRuneSlots->Deserialize(
        json::object{{"runeSlots", {{"upserted", json::array{std::move(page)}}}}});
    if (const auto& runes = belongings.userRuneSlots->GetPage(unit.unitId, 0)) runes->UpdateFairRule(rule);
}

void BattleUnit::MakeUserUnit(const std::shared_ptr<UserData>& belongings) {
    // An item id without a row in the item table becomes 0, so the hero is built without an id
    // that can't be looked up.
    const auto known = [](const BattleItem& item) { return Rows<Item>()[item.id] ? item.id : 0; };
    // The uid comes from the belongings, so they must exist and have their info before this call.
    // A second call replaces the earlier hero.
    hero = std::make_shared<UserUnit>(UserUnit::Description{.uid = belongings->info->uid,
                                                            .srl = srl,
                                                            .id = unitId,
                                                            .jobLevel = jobLevel,
                                                            .exp = exp,
                                                            .weapon = known(items[0]),
                                                            .armor = known(items[1]),
                                                            .kit = known(items[2]),
                                                            .weaponExp = items[0].exp,
                                                            .armorExp = items[1].exp,
                                                            .skinItemId = skinItemId});
    hero->SetReinforceLevel(reinforceLevel);
    hero->SetTrainStatByLevelMode(trainStat);
    hero->relationStat = relationStat;
    const FairRule rule = FairRuleManager::instance().GetFairRule();
    for (int place = 0; place < 3; ++place) {
        const auto i = static_cast<std::size_t>(place);
        hero->SetUnitPassive(place, passives[i]);
        // The treasure is put among the belongings before the hero is given its srl, so the number
        // already has an item behind it.
        GiveTreasure(*belongings, treasures[i], rule);
        hero->SetEquippedTreasure(EquipSlot{ToInt(EquipSlot::WeaponTreasure) + place}, treasures[i].srl);
    }
    GiveRunes(*belongings, *this, rule);
    hero->persist = true;
    hero->BelongTo(belongings);
    // Comes last, after passives, treasures, runes and owner are set, so that no stat worked out
    // from a half-built hero is kept.
    hero->InvalidateStat();
}
