// Requests about payments during a battle, and about goods that event scripts give and take.
#include "core/client_const.h"
#include "core/texts/format.h"
#include "data/tables/battle_maps.h"
#include "data/tables/instances.h"
#include "data/tables/jobs.h"
#include "data/tables/relations.h"
#include "data/tables/story.h"
#include "data/tables/towns.h"
#include "data/tables/tutorials.h"
#include "data/tables/units.h"
#include "player/goods/goods.h"
#include "player/missions/user_instance.h"
#include "script/script_gifts.h"
#include "server/commerce/shops.h"
#include "server/goods.h"
#include "server/heroes/decks.h"
#include "server/land/towns.h"

using EnumData::GoodsType;

namespace {

// The price of one undo comes from the row of the lord's level; a level without a row costs 0.
int FoodOfUndo(Holder& player) {
    const int level = LordLevel(player);
    const LevelExp* const row = Rows<LevelExp>()[level];
    return row ? row->undoActionFood : 0;
}
// The food price of an undo turned into gold, but at most 500. It prices both the undo of type "2"
// and each turn that PayTurns adds.
int GoldOfTurn(Holder& player) {
    constexpr int most = 500;
    return std::min(Util::GetExchangeGold(FoodOfUndo(player), ClientConst::goldExchangeRate), most);
}
// The bounds keep the prices sound: a count of zero or less would make them zero or negative, and
// PayTurns multiplies the count by up to 500 gold.
int Count(const Call& call) {
    const int count = call.arguments.Get("count", 0);
    Require(count > 0 && count <= ClientConst::maxTurnInBattle, "Invalid params");
    return count;
}
void PayGold(Call& call, int price) {
    Pay(call.player, GoodsType::Gold, price);
    call.reply["cost"] = price;
}
// Uses up what the VIP feature makes free each day. Returns how many of `count` cost nothing.
int TakeFree(Call& call, const char* feature, const char* member, int count) {
    json::object& today = CountsOfToday(call);
    const auto used = Number(today, member);
    // With a VIP value of 5, 3 used and a count of 4, clamp(2, 0, 4) gives 2 free, so the caller
    // charges for the other 2. The lower bound matters when the VIP value is less than what was
    // used already today.
    const int free = std::clamp(VipValue(call.player, feature) - used, 0, count);
    if (free > 0) today[member] = used + free;
    return free;
}

void PayUndo(Call& call) {
    const bool isTurn = call.arguments.Get("undoType", "") == "2";
    // This kind costs one turn's gold whatever the count is, so the count isn't even read.
    if (isTurn) return PayGold(call, GoldOfTurn(call.player));
    const int count = Count(call);
    // For 4 undos of which 2 are free, at 10 food each, the price is (4 - 2) * 10 = 20. TakeFree
    // also books the free ones as used.
    const int price =
        (count - TakeFree(call, "한수무르기(무료)", "free_undo", count)) * FoodOfUndo(call.player);
    Pay(call.player, GoodsType::Food, price);
    call.reply["cost"] = price;
}
void PayTurns(Call& call) {
    const int count = Count(call);
    PayGold(call, count * GoldOfTurn(call.player));
    call.reply["addTurn"] = count;
}
// There are three ways to pay, tried in this order: the subscription if the client names a shop
// article, then the day's free use, then gold.
void PayFastForward(Call& call) {
    const int turns = call.arguments.Get("remainTurn", 0), enemies = call.arguments.Get("remainEnemy", 0);
    // With both numbers at most 1000 their product is at most 1,000,000, which fits an int.
    Require(turns >= 0 && turns <= 1000 && enemies >= 0 && enemies <= 1000, "Invalid params");
    // Returns in either case, so a subscriber uses up neither a free use nor gold.
    if (call.arguments.Get("cashshop_id", 0) != 0)
        return Require(IsSubscribed(call, EnumData::SubScriptionType::FastForward_Day_31), "not subscribed");
    // One use is asked for, so TakeFree returns 0 or 1. The gold price is rounded up: with a
    // coefficient of 0.1, 3 turns and 4 enemies make 1.2, which costs 2.
    if (TakeFree(call, "쾌속진행(한도)", "free_fastforward", 1) == 0)
        PayGold(call, static_cast<int>(std::ceil(turns * enemies * ClientConst::battleFastForwardCoef)));
}
void PayExpBoost(Call& call) {
    // A ticket goes before gold; gold is charged when the player holds none.
    if (CountItems(call.player, UserInstance::expBoostTicket) > 0)
        PayItems(call.player, UserInstance::expBoostTicket, 1);
    else
        PayGold(call, ClientConst::costUnitExpBoost);
}

// ---- Scripts

void ChangeLooks(Call& call) {
    const int unitId = call.arguments.Get("unitId", 0), look = call.arguments.Get("lookUnitId", 0);
    Require(Rows<Unit>()[look], "no such hero");
    const json::object* const hero = call.player["units"].First("unit_id", unitId);
    Require(hero, "no such hero");
    // The hero was found by his unit_id, while Change wants the key of his record, hence KeyOf.
    call.player["units"].Change(call.player["units"].KeyOf(*hero))["look_unit_id"] = look;
    // A battle runs: a hero who is told anew would forget what he has suffered and learnt in it.
    call.world.Commit();
    // The news is taken here, after the commit, so that the hero can be struck from it before it
    // goes out.
    call.myData = call.player.TakeNews();
    json::array& told = call.myData["units"].at("upserted").as_array();
    // Records are compared by their whole value: the entry that equals the hero as he is now, with
    // his new look, is removed, and the news about others stays.
    const auto self = std::ranges::find(told, json::value(*hero));
    if (self != told.end()) told.erase(self);
}

// Takes names with or without the ending: "a" and "a.xml" both read Events/a.xml. The result is
// empty if there is no content, which GiftsIn and IsInScripts treat as a script that names
// nothing.
std::optional<std::string> ReadScript(const Call& call, std::string_view name) {
    return call.world.readContent(Format(name.ends_with(".xml") ? "Events/{0}" : "Events/{0}.xml", name));
}
std::vector<ScriptGift> GiftsIn(const Call& call, std::string_view script) {
    const auto xml = ReadScript(call, script);
    return xml ? GiftsOf(*xml) : std::vector<ScriptGift>();
}

// A story gives an item once for each decision that remembers it.
void GiveItem(Call& call) {
    // The request merely picks a gift. It must be in the script of the named scenario with the
    // same reward and flag, and the type of the reward is taken from that script.
    const int flag = call.arguments.Get("saveFlag", 0), id = call.arguments.Get("rewardId", 0);
    const Scenario* const scenario = Rows<Scenario>()[call.arguments.Get("mapId", 0)];
    // Flag 0 must stay out: WasGiven is false for it and NoteGiven ignores it, so such a gift
    // could be taken again and again.
    Require(scenario && flag > 0 && Rows<SaveFlag>()[flag], "no such flag");
    const auto gifts = GiftsIn(call, scenario->eventScript);
    const auto gift = std::ranges::find_if(
        gifts, [&](const ScriptGift& each) { return each.rewardId == id && each.saveFlagID == flag; });
    Require(gift != gifts.end(), "no such reward");
    // Flags are remembered, not items: after one gift with flag 7, another gift with flag 7 is
    // refused too.
    Require(!WasGiven(call.player, flag), "given already");
    json::object rewards;
    GiveReward(call, EnumData::RewardType{gift->rewardType}, id, rewards);
    NoteGiven(call.player, flag);
    // The reply names the first item alone; a reward without items leaves itemID out.
    const auto* const items = rewards.if_contains("items");
    if (items && items->is_array() && !items->get_array().empty())
        call.reply["itemID"] = items->get_array()[0].get_object().at("itemID");
}
void LoseTown(Call& call) {
    const int townId = call.arguments.Get("townId", 0);
    constexpr int loseTown = 825;
    // The town has to be named as townId by command 825 in some event script; otherwise a client
    // could not have met an event that takes it.
    Require(IsInScripts(call, loseTown, "townId", townId), "no story takes it");
    const json::object* const town = call.player["towns"].Find(static_cast<std::uint64_t>(townId));
    Require(IsOwn(call.player, town) && JsonObject(*town).Get("is_capital", "") != "Y", "not your town");
    Lose(call.player, townId);
}

// The handlers are local to this file, and this table ties them to their request paths.
const Serves battles({{"/battle/payUndoCost", PayUndo},
                      {"/battle/payExtendingTurnCost", PayTurns},
                      {"/goods/PayBattleFastForward", PayFastForward},
                      {"/goods/PayBattleBonusExp", PayExpBoost},
                      {"/unit/changeUnitLooks", ChangeLooks},
                      {"/item/giveItemInScenario", GiveItem},
                      {"/battle/loseTownByEvent", LoseTown}});

}  // namespace

// The first question about a command and parameter reads all scripts that the tables name and
// keeps every value found in the world's namedInScripts. Later questions about the same pair are
// answered from there without reading anything.
bool IsInScripts(const Call& call, int command, std::string_view parameter, int value) {
    std::map<World::ScriptParameter, std::set<int>>& known = call.world.namedInScripts;
    const World::ScriptParameter asked(command, parameter);
    if (const auto values = known.find(asked); values != known.end()) return values->second.contains(value);
    // A set, because several rows may name the same script, which is then read once.
    std::set<std::string> scripts;
    const auto add = [&](const auto& rows) {
        for (const auto& row : rows) scripts.insert(std::string(row.eventScript));
    };
    add(Rows<Scenario>());
    add(Rows<BattleMap>());
    add(Rows<Instance>());
    add(Rows<Town>());
    add(Rows<RelationList>());
    // Stands apart from add because the member is spelled EventScript in this table.
    for (const TutorialFlow& step : Rows<TutorialFlow>()) scripts.insert(std::string(step.EventScript));
    std::set<int> values;
    for (const std::string& script : scripts)
        if (const auto xml = ReadScript(call, script))
            for (const int named : NamedIn(*xml, command, parameter)) values.insert(named);
    // An empty set is kept as well, so that a pair which no script uses isn't searched for again.
    // The answer comes from the stored set, since values has been moved away.
    return known.emplace(asked, std::move(values)).first->second.contains(value);
}
// Either trace is enough: a flag whose save_value has gone back to 0 still counts as given through
// its record in _storyGifts. Flag 0 stands for no flag and is never given.
bool WasGiven(Holder& player, int flag) {
    const auto key = static_cast<std::uint64_t>(flag);
    const json::object* const told = player["saveFlags"].Find(key);
    return flag != 0 && (player["_storyGifts"].Find(key) || (told && NumberOf(*told, "save_value") != 0));
}
void NoteGiven(Holder& player, int flag) {
    if (flag == 0) return;
    player["_storyGifts"].ChangeOrAdd(static_cast<std::uint64_t>(flag));
    player["saveFlags"].ChangeOrAdd(static_cast<std::uint64_t>(flag))["save_value"] = 1;
}

// Rewards are drawn before the battle and kept with the player. GiveFinds later hands out from
// what is kept, so the client's report can choose among these finds but not invent others.
void PrepareFinds(Call& call, std::string_view script) {
    json::array finds;
    for (const ScriptGift& gift : GiftsIn(call, script))
        if (!WasGiven(call.player, gift.saveFlagID))
            finds.push_back(
                {{"setId", gift.rewardId},
                 {"count", 1},
                 {"saveFlag", gift.saveFlagID},
                 {"rewardItems", DrawReward(call.world, call.player, EnumData::RewardType{gift.rewardType},
                                            gift.rewardId)}});
    // Copies for the player first: the move into the reply on the next line leaves finds without
    // its content.
    call.player["_battle"].ChangeOrAdd(1)["finds"] = finds;
    call.reply["battleRewardItems"] = std::move(finds);
}
void GiveFinds(Call& call) {
    json::object& battle = call.player["_battle"].ChangeOrAdd(1);
    // The finds are copied out and the stored list emptied before the report is read, so they are
    // gone after this call even if the client reports none, and a second call finds nothing to
    // give.
    json::array prepared = JsonObject(battle).Array("finds"), given;
    battle["finds"] = json::array();
    const json::value found = call.arguments.Nested("gainedItems");
    if (!found.is_array()) return;
    for (const json::value& each : found.get_array()) {
        const int set = JsonObject(each).Get("set_id", 0);
        const auto find = std::ranges::find_if(
            prepared, [&](const json::value& one) { return JsonObject(one).Get("setId", 0) == set; });
        if (find == prepared.end()) continue;
        // The player has found the first item of the reward.
        const json::array items = JsonObject(*find).Object("rewardItems").Array("items");
        json::object rewards;
        if (!items.empty()) GiveDrawn(call, {{"items", json::array{items[0]}}}, rewards);
        // Amounts are read from what GiveDrawn has put into rewards, not from the prepared find.
        for (const JsonObject item : JsonObject(rewards).Array("items"))
            given.push_back({{"item_id", item.Get("itemID", 0)}, {"amount", item.Get("amount", 0)}});
        NoteGiven(call.player, JsonObject(*find).Get("saveFlag", 0));
        // Each prepared find serves one report: if two finds have set 12 and the client names 12
        // three times, the third is skipped. This comes last because find points into prepared.
        prepared.erase(find);
    }
    call.packet["gainedItemsInBattle"] = std::move(given);
}
