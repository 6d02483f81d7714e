/*
 * Moves goods, items, heroes, runes and experience into and out of a player's records, and refuses
 * a payment that the player can't meet. Rewards take two steps: DrawReward settles by chance what
 * a reward holds and notes it as JSON without giving anything, then GiveDrawn hands it out,
 * redeems tickets and lists in "rewards" what the player really got. Between the two, a caller can
 * ask HasChoice, or let ExchangeSpentTickets turn tickets that can bring nothing more into gold.
 * GiveItems, GiveUnit and GiveRune return the key of the record that they added or found.
 */
#include "server/goods.h"

#include "core/client_const.h"
#include "data/item_kinds.h"
#include "data/job_util.h"
#include "data/level_util.h"
#include "data/tables/items.h"
#include "data/tables/jobs.h"
#include "data/tables/rewards.h"
#include "data/tables/runes.h"
#include "data/tables/story.h"
#include "data/tables/units.h"
#include "player/goods/goods.h"
#include "server/commerce/boxes.h"
#include "server/commerce/time_boxes.h"

using EnumData::GoodsType;

namespace {

constexpr const char* notEnough = "not enough goods";

// The member of "user" that counts these goods. Gold and silver are the sum of given and bought ones.
const char* MemberOf(GoodsType type) {
    // A type that isn't listed ends in a Refusal, so GoodsOf and Add need no check of their own.
    switch (type) {
        case GoodsType::Food:
            return "food";
        case GoodsType::FreeSilver:
            return "free_silver";
        case GoodsType::ChargedSilver:
            return "charged_silver";
        case GoodsType::Silver:
            return "silver";
        case GoodsType::FreeGold:
            return "free_gold";
        case GoodsType::ChargedGold:
            return "charged_gold";
        case GoodsType::Gold:
            return "gold";
        case GoodsType::Stamp:
            return "stamp";
        case GoodsType::Exploit:
            return "exploit";
        case GoodsType::Fame:
            return "fame";
        case GoodsType::AnnihilationTicket:
            return "annihilation_ticket";
        case GoodsType::VipPoint:
            return "vip_point";
        case GoodsType::Trace:
            return "trace";
        default:
            throw Refusal("goods that no player has");
    }
}

struct Coins {
    GoodsType all, given, bought;
};
// Add looks a type up here by any of its three names. Types that are not in the table have a
// single counter.
constexpr Coins coins[] = {{GoodsType::Gold, GoodsType::FreeGold, GoodsType::ChargedGold},
                           {GoodsType::Silver, GoodsType::FreeSilver, GoodsType::ChargedSilver}};

// Takes a negative amount for spending; Pay makes sure beforehand that the counter covers it. Sums
// stop at INT32_MAX instead of overflowing.
void Add(Holder& player, GoodsType type, int amount) {
    json::object& user = player.ChangeUser();
    const auto sum = [&](GoodsType goods) {
        return std::min<std::int64_t>(NumberOf(user, MemberOf(goods)) + amount, INT32_MAX);
    };
    // Keeps all = given + bought, whichever of the three is changed. With 100 gold, 30 given and
    // 70 bought, paying 50 leaves now = 50 and paid = 70, so bought becomes 50 and given 0. Paying
    // only 20 leaves 80: 70 bought and 10 given. An amount added to the sum lands in the given
    // part.
    for (const auto& [all, given, bought] : coins) {
        if (type != all && type != given && type != bought) continue;
        // Given goods are spent before bought ones.
        const std::int64_t now = sum(all),
                           paid = type == bought ? sum(bought) : NumberOf(user, MemberOf(bought));
        user[MemberOf(all)] = now;
        user[MemberOf(bought)] = std::min(paid, now);
        user[MemberOf(given)] = now - std::min(paid, now);
        return;
    }
    user[MemberOf(type)] = sum(type);
}

// Draws an amount for each entry of the set by itself; min and max run parallel to the ids. A max
// below min is raised to min, so the range is never reversed. A missing set, or a drawn amount of
// 0, gives nothing.
template <class Set, class GiveOne>
void GiveSet(World& world, const Set* set, const Ints Set::*ids, const GiveOne& giveOne) {
    if (!set) return;
    for (int i = 0; i < static_cast<int>((set->*ids).size()); ++i)
        if (const int amount = world.Draw(set->min[i], std::max(set->min[i], set->max[i])); amount > 0)
            giveOne((set->*ids)[i], amount);
}

// Makes the member an empty array if it is missing or something else, so callers can append at
// once. A list that nothing was added to stays absent from the JSON.
json::array& List(json::object& object, const char* member) {
    json::value& list = object[member];
    if (!list.is_array()) list.emplace_array();
    return list.get_array();
}

}  // namespace

int GoodsOf(Holder& player, GoodsType type) { return Number(player.user(), MemberOf(type)); }

// Takes what the player holds of the goods and charges the rest in gold: for a price of 50 food
// with 30 held, 20 are exchanged and 30 food are taken. A negative amount is refused, as it would
// add goods.
void Pay(Holder& player, GoodsType type, int amount) {
    Require(amount >= 0, notEnough);
    const int paid = std::min(amount, GoodsOf(player, type));
    if (const int missing = amount - paid; missing > 0) {
        // Clients have told the player what the missing goods cost in gold.
        Require(Util::IsExchangeable(type), notEnough);
        // Comes before the goods themselves are taken, so a refusal for lack of gold leaves them
        // untouched.
        Pay(player, GoodsType::Gold, Util::GetExchangeGold(missing, Util::ExchangeGoldRate(type)));
    }
    if (paid > 0) Add(player, type, -paid);
}

// Zero and negative amounts do nothing, so a gift can't take goods away.
void Give(Holder& player, GoodsType type, int amount) {
    if (amount > 0) Add(player, type, amount);
}

// One item can lie in several records, since treasures are not piled up and other items are piled
// by exp; hence the sum.
int CountItems(Holder& player, int itemId) {
    std::int64_t count = 0;
    for (const auto& [srl, item] : player["items"])
        if (NumberOf(item, "item_id") == itemId) count += NumberOf(item, "amount");
    return static_cast<int>(count);
}

void PayItems(Holder& player, int itemId, int amount) {
    // Checked for all piles together before the first one is touched: either the whole amount is
    // paid or nothing.
    Require(amount >= 0 && CountItems(player, itemId) >= amount, notEnough);
    ServerRecords& items = player["items"];
    // The keys are gathered first, because removing records while walking through them would
    // disturb the loop.
    std::vector<ServerRecords::Key> piles;
    for (const auto& [srl, item] : items)
        if (NumberOf(item, "item_id") == itemId) piles.push_back(srl);
    // Uses up pile after pile. With piles of 3 and 5 and 4 to pay, the first is removed and the
    // second keeps 4. An emptied pile is removed, so no record with amount 0 stays behind.
    for (const auto srl : piles) {
        if (amount == 0) return;
        const auto held = Number(items[srl], "amount");
        const int taken = std::min(held, amount);
        amount -= taken;
        if (taken == held) {
            items.Remove(srl);
        } else {
            items.Change(srl)["amount"] = held - taken;
        }
    }
}

std::uint64_t GiveItems(Holder& player, int itemId, int amount, int exp) {
    const Item* const row = Rows<Item>()[itemId];
    Require(row && amount > 0, "no such item");
    ServerRecords& items = player["items"];
    const auto add = [&](int count) {
        return items.KeyOf(items.Add({{"item_id", itemId}, {"exp", exp}, {"amount", count}, {"locked", 0}}));
    };
    // Each treasure gets a record of its own with amount 1. The loop adds all but one, and the
    // last one added supplies the returned key.
    if (Util::IsTreasure(EnumData::ItemSlotType{row->slot})) {
        for (int i = 1; i < amount; ++i) add(1);
        return add(1);
    }
    // Other items join a pile only if the exp matches too, since a pile has one exp for all its
    // items.
    for (const auto& [srl, item] : items) {
        if (NumberOf(item, "item_id") != itemId || NumberOf(item, "exp") != exp) continue;
        items.Change(srl)["amount"] = NumberOf(item, "amount") + amount;
        return srl;
    }
    return add(amount);
}

// Save flags that tell of a hero's loss bar scenarios. They are taken back when the hero joins after all.
static void OpenScenariosOf(Holder& player, int unitId) {
    // needUnit and checkSaveFlag belong together by index, so the loop ends with the shorter one.
    for (const Scenario& scenario : Rows<Scenario>())
        for (int i = 0; i < std::min(scenario.needUnit.size(), scenario.checkSaveFlag.size()); ++i) {
            const auto flag = static_cast<std::uint64_t>(scenario.checkSaveFlag[i]);
            // Only flags that the player already has are reset; none are added.
            if (scenario.needUnit[i] == unitId && player["saveFlags"].Find(flag))
                player["saveFlags"].Change(flag)["save_value"] = 0;
        }
}
std::uint64_t GiveUnit(Holder& player, int unitId, int exp) {
    const Unit* const row = Rows<Unit>()[unitId];
    Require(row, "no such hero");
    ServerRecords& units = player["units"];
    // A hero joins once. For a known one the key is returned and exp is ignored; lineages,
    // scenarios and equipment stay as they are.
    if (const json::object* const known = units.First("unit_id", unitId)) return units.KeyOf(*known);
    NoteInLineages(player, unitId);
    OpenScenariosOf(player, unitId);
    json::object hero{
        {"unit_id", unitId}, {"exp", exp}, {"is_favorite", "N"}, {"energy", ClientConst::UNIT_MAX_ENERGY}};
    // A new hero wears the simplest items of the class.
    const Job* const job = Rows<Job>()[Util::GetJobId(row->jobType, 0)];
    constexpr const char* pieces[] = {"weapon", "armor", "kit"};
    // The index ties each piece to the item type at the same place in the job's list. Without a
    // job, or without a tier 1 item of that type, the piece is left out of the record.
    for (std::size_t i = 0; job && i < std::size(pieces); ++i)
        if (const Item* const item = PermanentDataUtil::GetItemWithTier(1, job->itemType.Get(i, 0)))
            hero[pieces[i]] = item->id;
    return units.KeyOf(units.Add(std::move(hero)));
}
void NoteInLineages(Holder& player, int unitId) {
    // Goes through all nodes, as more than one may lead to the same hero.
    for (const UnitTreeNode& node : Rows<UnitTreeNode>())
        if (node.getId == unitId)
            player["unitTreeNodes"].ChangeOrAdd(static_cast<std::uint64_t>(node.id))["status"] = "purchased";
}

std::uint64_t GiveRune(Holder& player, int runeId, int passiveId, int amount) {
    ServerRecords& runes = player["runeItems"];
    // Runes share a pile only if both rune and passive match. The rune's row and the amount are
    // not checked here as GiveItems does for items, so callers must pass valid ones.
    for (const auto& [srl, rune] : runes) {
        if (NumberOf(rune, "item_id") != runeId || NumberOf(rune, "passive") != passiveId) continue;
        runes.Change(srl)["amount"] = NumberOf(rune, "amount") + amount;
        return srl;
    }
    return runes.KeyOf(runes.Add({{"item_id", runeId}, {"passive", passiveId}, {"amount", amount}}));
}

void GiveUserExp(Holder& player, int exp) {
    if (exp > 0) player.ChangeUser()["exp"] = NumberOf(player.user(), "exp") + exp;
}

// What a ticket for a treasure can bring this player.
static std::vector<const Item*> OfferedBy(Holder& player, const Item& ticket) {
    auto offered = PermanentDataUtil::GetBoxItems({&ticket.boxType, 1});
    // Things that the player already has drop out, so the result depends on the moment and may
    // become empty.
    if (ticket.itemType == ToInt(EnumData::ItemType::TICKET_RAND_UNIQUE))
        std::erase_if(offered, [&](const Item* item) { return CountItems(player, item->id) > 0; });
    return offered;
}
// Whether the item is a ticket for one of the things that the player lacks, and there is none left.
static bool IsSpent(Holder& player, const Item* item) {
    return item && item->itemType == ToInt(EnumData::ItemType::TICKET_RAND_UNIQUE) &&
           OfferedBy(player, *item).empty();
}
// Judges by the first item of the first set alone. A reward without such a set counts as of use;
// only a ticket with nothing left to bring makes it useless.
bool IsOfUse(Holder& player, int rewardId) {
    const Reward* const reward = Rows<Reward>()[rewardId];
    const SetItem* const set = reward ? Rows<SetItem>()[reward->setItem.Get(0, 0)] : nullptr;
    return !set || !IsSpent(player, Rows<Item>()[set->item.Get(0, 0)]);
}
// Must run before GiveDrawn, where Redeem would refuse a spent ticket. An entry with 2 such
// tickets leaves "items" and becomes 100 gold in "goods". Returns whether anything was exchanged;
// if not, drawn is unchanged.
bool ExchangeSpentTickets(Holder& player, json::object& drawn) {
    constexpr int goldForEach = 50;
    int gold = 0;
    json::array kept;
    for (const JsonObject each : JsonObject(drawn).Array("items"))
        if (IsSpent(player, Rows<Item>()[each.Get("itemID", 0)]))
            gold += goldForEach * each.Get("amount", 1);
        else
            kept.push_back(each.members());
    if (gold == 0) return false;
    drawn["items"] = std::move(kept);
    List(drawn, "goods").push_back({{"goodsType", ToInt(GoodsType::Gold)}, {"amount", gold}});
    return true;
}

static bool IsForChoice(const Item* item) {
    const EnumData::ItemType type{item ? item->itemType : 0};
    return type == EnumData::ItemType::TICKET_SPEC_TIER_ITEM ||
           type == EnumData::ItemType::TICKET_SPEC_TIER_RUNE;
}
// Tells whether GiveDrawn will need a "selectedId" among the call's arguments.
bool HasChoice(const json::object& drawn) {
    return std::ranges::any_of(JsonObject(drawn).Array("items"), [](const JsonObject& each) {
        return IsForChoice(Rows<Item>()[each.Get("itemID", 0)]);
    });
}

// Tickets for a treasure never reach the player: they are redeemed for the chosen treasure, or for one that
// is drawn here.
static int Redeem(Call& call, int itemId) {
    using enum EnumData::ItemType;
    const Item* const ticket = Rows<Item>()[itemId];
    const EnumData::ItemType type{ticket ? ticket->itemType : 0};
    const bool isChosen = IsForChoice(ticket);
    // Anything that is no such ticket passes through under its own id.
    if (!isChosen && type != TICKET_RAND_TIER_ITEM && type != TICKET_RAND_UNIQUE) return itemId;
    const auto offered = OfferedBy(call.player, *ticket);
    Require(!offered.empty(), "nothing to win");
    // Draw includes both ends, hence the size less 1. The check above keeps the range from being
    // empty.
    if (!isChosen)
        return offered[static_cast<std::size_t>(call.world.Draw(0, static_cast<int>(offered.size()) - 1))]
            ->id;
    const int selected = call.arguments.Get("selectedId", 0);
    // The id comes from the client, so it counts only if the ticket really offers it. A missing
    // one reads as 0 and has to pass the same test.
    Require(std::ranges::find(offered, selected, &Item::id) != offered.end(), "nothing was chosen");
    return selected;
}

// Returns false for anything but a ticket for a random rune, which leaves the item to the caller.
static bool RedeemRune(Call& call, int itemId, int amount, json::object& rewards) {
    const Item* const ticket = Rows<Item>()[itemId];
    if (!ticket || EnumData::ItemType{ticket->itemType} != EnumData::ItemType::TICKET_RAND_TIER_RUNE)
        return false;
    // Each ticket draws its own rune and passive, so 3 tickets make 3 entries in "runes". The
    // passive depends on the rune's tier, so the rune is drawn first and must have a row.
    for (int i = 0; i < amount; ++i) {
        const auto [rune, count] = DrawFromBox(call.world, ticket->boxType);
        const int passive = DrawRunePassive(call.world, Rows<Rune>()[rune]->tier);
        GiveRune(call.player, rune, passive, count);
        List(rewards, "runes").push_back({{"runeId", rune}, {"passiveId", passive}, {"amount", count}});
    }
    return true;
}

// Changes nothing of the player, who only supplies the levels that decide which rewards apply.
// Reward ids without a row are skipped.
json::object DrawReward(World& world, Holder& player, EnumData::RewardType type, int id,
                        int averageUnitLevel) {
    const json::object& user = player.user();
    const RewardLevels levels{LordLevel(player), LevelUtil::GetVipLevel(Number(user, "vip_point")),
                              averageUnitLevel};
    json::object drawn;
    for (const int rewardId : Util::GetRewardID(type, id, levels)) {
        const Reward* const reward = Rows<Reward>()[rewardId];
        if (!reward) continue;
        GiveSet(world, Rows<SetGood>()[reward->setGood], &SetGood::good, [&](int good, int amount) {
            List(drawn, "goods").push_back({{"goodsType", good}, {"amount", amount}});
        });
        for (const int set : reward->setItem)
            GiveSet(world, Rows<SetItem>()[set], &SetItem::item, [&](int item, int amount) {
                List(drawn, "items").push_back({{"itemID", item}, {"amount", amount}, {"exp", 0}});
            });
        GiveSet(world, Rows<SetTimeBox>()[reward->setTimeBox], &SetTimeBox::timeBox,
                [&](int box, int amount) {
                    // "timeBoxes" is a plain list of ids without amounts, so a box drawn twice is
                    // listed twice.
                    for (int i = 0; i < amount; ++i) List(drawn, "timeBoxes").push_back(box);
                });
    }
    return drawn;
}

// Appends to rewards, so several draws can be gathered in one reply.
void GiveDrawn(Call& call, const json::object& drawn, json::object& rewards, BoxSlots slots) {
    const JsonObject told(drawn);
    for (const JsonObject each : told.Array("goods")) {
        const int good = each.Get("goodsType", 0), amount = each.Get("amount", 0);
        Give(call.player, GoodsType{good}, amount);
        List(rewards, "goods").push_back({{"goodsType", good}, {"amount", amount}});
    }
    for (const JsonObject each : told.Array("items")) {
        const int amount = each.Get("amount", 1);
        // Asked first, because runes go into records of their own and are told under "runes";
        // Redeem handles the other tickets.
        if (RedeemRune(call, each.Get("itemID", 0), amount, rewards)) continue;
        const int item = Redeem(call, each.Get("itemID", 0));
        // Given before the next entry is redeemed, so a later ticket for a missing treasure
        // already counts this one as owned.
        GiveItems(call.player, item, amount);
        List(rewards, "items").push_back({{"itemID", item}, {"amount", amount}, {"exp", 0}});
    }
    // A box is told only if GiveTimeBox reports success.
    for (const json::value& box : told.Array("timeBoxes"))
        if (GiveTimeBox(call, static_cast<int>(box.as_int64()), slots))
            List(rewards, "timeBoxes").push_back(box);
}

// Draws and gives in one go, so nobody can look at the draw in between: a ticket with a choice
// needs its "selectedId" in this same call.
void GiveReward(Call& call, EnumData::RewardType type, int id, json::object& rewards, int averageUnitLevel) {
    GiveDrawn(call, DrawReward(call.world, call.player, type, id, averageUnitLevel), rewards);
}
