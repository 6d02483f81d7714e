/*
 * Serves the four time box requests and puts new boxes into the player's slots. The records in
 * "timeBoxes" are shared by all of them, one for a slot, and box_status leads them through a
 * cycle. GiveTimeBox sets Get, OpenTimeBox grants the fixed rewards, draws the choices and sets
 * Open, and DecideTimeBox hands out one of the choices and sets Decide, which frees the slot.
 * DropTimeBox goes from Get to Decide directly. Records aren't removed here but filled again, so
 * the handlers check the status before they change one.
 */
#include "server/commerce/time_boxes.h"

#include "commerce/time_boxes/time_box_util.h"
#include "core/client_const.h"
#include "core/enums/shops.h"
#include "data/item_kinds.h"
#include "data/tables/items.h"
#include "data/tables/seasons.h"
#include "data/tables/time_boxes.h"
#include "player/goods/user_time_boxes.h"

using EnumData::GoodsType;
using EnumData::TimeBoxStatus;

namespace {

// A record without a status counts as Decide, so its slot is taken for empty.
int StatusOf(const json::object& box) { return Number(box, "box_status", ToInt(TimeBoxStatus::Decide)); }

// Only closed boxes expire: what was opened in time can be chosen at any time.
bool IsExpired(const json::object& box, DateTime now) {
    // Without an expire_date the fallback is DateTime::MaxValue, which now doesn't reach. The
    // moment of expiry itself already counts as expired.
    return StatusOf(box) != ToInt(TimeBoxStatus::Open) &&
           JsonObject(box).Get("expire_date", DateTime::MaxValue) <= now;
}
// A slot with a record is free once its box is decided or expired. Without a record it is free
// too, unless it is one for sale: that needs the record which AddTimeBoxSlot adds.
bool IsFree(const ServerRecords& boxes, int slot, DateTime now) {
    const json::object* const box = boxes.First("slot_index", slot);
    return box ? StatusOf(*box) == ToInt(TimeBoxStatus::Decide) || IsExpired(*box, now)
               : !UserTimeBoxes::IsPurchaseSlot(slot);
}
// Finds the box by the slot in the named argument and refuses empty slots and expired boxes, so
// callers have just Get and Open to tell apart. The result is the stored record itself, and
// changes to it last.
json::object& BoxIn(Call& call, const char* argument) {
    ServerRecords& boxes = call.player["timeBoxes"];
    const json::object* const box = boxes.First("slot_index", call.arguments.Get(argument, 0));
    Require(box && StatusOf(*box) != ToInt(TimeBoxStatus::Decide) && !IsExpired(*box, call.world.Now()),
            "timeBoxStatusError");
    return boxes.Change(boxes.KeyOf(*box));
}

// Tiers count from 1, the lists from 0. The amount is at least 1, and the upper bound is raised to
// the lower one so that the range can't be reversed: 0 to 0 becomes 1 to 1.
int AmountOf(World& world, const TimeBoxRatio& row, int tier) {
    const int least = std::max(1, row.min.Nearest(tier - 1));
    return world.Draw(least, std::max(least, row.max.Nearest(tier - 1)));
}
json::object Choice(World& world, const TimeBoxRatio& row, int tier) {
    json::object choice{{"cardTier", row.cardTier}};
    // Goods go before items: with a goodsType the item columns of the row aren't looked at.
    if (row.goodsType != 0) {
        choice["goodsType"] = row.goodsType;
        choice["goodsValue"] = AmountOf(world, row, tier);
        return choice;
    }
    std::vector<int> ids{row.itemId};
    // Without a fixed item the row describes a group of treasures. A slot or treasureType of 0
    // matches any, while the tier has to be equal.
    if (row.itemId == 0) {
        ids.clear();
        for (const Item& item : Rows<Item>())
            if (Util::IsTreasure(EnumData::ItemSlotType{item.slot}) &&
                (row.slot == 0 || item.slot == row.slot) &&
                (row.treasureType == 0 || item.tresureType == row.treasureType) && item.tier == row.itemtier)
                ids.push_back(item.id);
        // With an empty list the draw below would go from 0 to -1.
        Require(!ids.empty(), "nothing to draw");
    }
    choice["itemId"] = ids[static_cast<std::size_t>(world.Draw(0, static_cast<int>(ids.size()) - 1))];
    choice["itemAmount"] = AmountOf(world, row, tier);
    return choice;
}
// Draws two different rewards, when the box has as many.
json::array DrawChoices(World& world, int boxId, int tier) {
    // Rows without a ratio are left out, since the draw reads itemRatio[0] of those that remain.
    auto rows = Rows<TimeBoxRatio>().Where(
        [&](const TimeBoxRatio& row) { return row.boxId == boxId && row.itemRatio.size() > 0; });
    json::array choices;
    while (choices.size() < 2 && !rows.empty()) {
        int sum = 0;
        for (const TimeBoxRatio* const row : rows) sum += row->itemRatio[0];
        // Weighs the rows by their ratios. With 50, 30 and 20 the draw is from 1 to 100: 60 leaves
        // 10 after the first row and -20 after the second, so the second is taken. It wins with 51
        // to 80. If the sum is 0, the draw is 1 and the walk ends at the last row.
        int left = world.Draw(1, std::max(1, sum));
        auto drawn = rows.begin();
        while (drawn + 1 != rows.end() && (left -= (*drawn)->itemRatio[0]) > 0) ++drawn;
        choices.push_back(Choice(world, **drawn, tier));
        // The second draw is weighed among the remaining rows: once 50 is gone, 30 and 20 share a
        // sum of 50.
        rows.erase(drawn);
    }
    return choices;
}

void OpenTimeBox(Call& call) {
    json::object& box = BoxIn(call, "open_box_index");
    // An open box is refused here, so its fixed rewards aren't granted twice.
    Require(StatusOf(box) == ToInt(TimeBoxStatus::Get), "timeBoxStatusError");
    const TimeSpan left = JsonObject(box).Get("unlock_date", DateTime::MinValue) - call.world.Now();
    // Gold is due just for the time that is left; after unlock_date opening is free.
    if (left > TimeSpan()) Pay(call.player, GoodsType::Gold, TimeBoxUtil::GetOpenBoxImmediateCost(left));
    const auto boxId = Number(box, "box_id");
    const TimeBox* const row = Rows<TimeBox>()[boxId];
    Require(row, "no such box");
    json::object fixed;
    // Types and ids are parallel lists, and the shorter one sets the end.
    for (int i = 0; i < std::min(row->fixedRewardType.size(), row->fixedRewardId.size()); ++i)
        GiveReward(call, EnumData::RewardType{row->fixedRewardType[i]}, row->fixedRewardId[i], fixed);
    box["fixed_reward"] = std::move(fixed);
    // The choices are stored because DecideTimeBox compares the player's wish with them later.
    box["decide_list"] = DrawChoices(call.world, boxId, Number(box, "box_tier"));
    box["box_status"] = ToInt(TimeBoxStatus::Open);
}

void DropTimeBox(Call& call) {
    json::object& box = BoxIn(call, "box_index");
    const TimeBox* const row = Rows<TimeBox>()[Number(box, "box_id")];
    Require(row && row->drop == 1 && StatusOf(box) == ToInt(TimeBoxStatus::Get), "timeBoxStatusError");
    // The record stays, and GiveTimeBox writes the next box into it.
    box["box_status"] = ToInt(TimeBoxStatus::Decide);
}

void AddTimeBoxSlot(Call& call) {
    const int slot = call.arguments.Get("add_box_index", 0);
    // The record is the proof of purchase, so a slot that has one can't be paid for again.
    Require(UserTimeBoxes::IsPurchaseSlot(slot) && !call.player["timeBoxes"].First("slot_index", slot),
            "Invalid params");
    Pay(call.player, GoodsType::Gold, TimeBoxUtil::GetSlotCost(slot));
    call.player["timeBoxes"].Add({{"slot_index", slot}, {"box_status", ToInt(TimeBoxStatus::Decide)}});
}

void DecideTimeBox(Call& call) {
    json::object& box = BoxIn(call, "open_box_index");
    Require(StatusOf(box) == ToInt(TimeBoxStatus::Open), "timeBoxStatusError");
    TimeBoxDecide wanted;
    wanted.Read(JsonObject(json::parse(call.arguments.Get("decide", "{}"))));
    const JsonObject told(box);
    // The client sends the whole reward, not its index, so it must equal one of the stored
    // choices.
    const bool isOffered = std::ranges::any_of(told.Array("decide_list"), [&](const JsonObject& each) {
        TimeBoxDecide offered;
        offered.Read(each);
        return offered == wanted;
    });
    Require(isOffered, "Invalid params");
    if (wanted.IsGoodsReward()) {
        Give(call.player, wanted.goodsType, wanted.goodsValue);
    } else {
        // Someone who has the item already gets the replacement of the season in which the box was
        // given, not of the current one. An id of 0 means there is none, and the item itself is
        // given.
        const auto [id, amount] =
            CountItems(call.player, wanted.itemId) > 0
                ? PermanentDataUtil::GetSeasonReplacement(Number(box, "season_id"), wanted.itemId)
                : std::pair(0, 0);
        GiveItems(call.player, id > 0 ? id : wanted.itemId, id > 0 ? amount : wanted.itemAmount);
        if (id > 0) call.packet["replaceItem"] = json::object{{"itemId", id}, {"itemAmount", amount}};
    }
    box["box_status"] = ToInt(TimeBoxStatus::Decide);
}

const Serves timeBoxes({{"/timebox/openTimeBox", OpenTimeBox},
                        {"/timebox/dropTimeBox", DropTimeBox},
                        {"/timebox/addTimeBoxSlot", AddTimeBoxSlot},
                        {"/timebox/decideTimeBox", DecideTimeBox}});

}  // namespace

bool GiveTimeBox(Call& call, int boxId, BoxSlots kind, int tier) {
    const TimeBox* const row = Rows<TimeBox>()[boxId];
    if (!row) return false;
    ServerRecords& boxes = call.player["timeBoxes"];
    const DateTime now = call.world.Now();
    const bool isArena = kind == BoxSlots::Own && row->infoType == ToInt(EnumData::TimeBoxInfoType::Arena);
    // Boxes that are neither Own nor Weekly have no slots of their own and go straight to those
    // for mail.
    const std::vector<int> slots = isArena                    ? UserTimeBoxes::ArenaSlots()
                                   : kind == BoxSlots::Weekly ? UserTimeBoxes::WeeklySlots()
                                   : kind == BoxSlots::Own    ? UserTimeBoxes::OwnSlots()
                                                              : std::vector<int>();
    const auto free = std::ranges::find_if(slots, [&](int slot) { return IsFree(boxes, slot, now); });
    if (isArena && free == slots.end()) return false;
    // Mail slots are tried upwards from the start index. The search ends at the latest at a number
    // without a record that isn't for sale.
    int slot = free != slots.end() ? *free : ClientConst::TIMEBOX_MAIL_SLOT_START_INDEX;
    while (!IsFree(boxes, slot, now)) ++slot;
    const json::object* const before = boxes.First("slot_index", slot);
    json::object& box = before ? boxes.Change(boxes.KeyOf(*before)) : boxes.Add({{"slot_index", slot}});
    const Season* const season = PermanentDataUtil::GetSeason(now);
    // Own boxes have to wait for openTime and don't expire; the others can be opened at once but
    // last seven days.
    const bool expires = kind != BoxSlots::Own;
    constexpr double validDays = 7;
    box["box_id"] = boxId;
    box["box_tier"] = tier;
    box["season_id"] = season ? season->id : 0;
    box["box_status"] = ToInt(TimeBoxStatus::Get);
    box["unlock_date"] =
        DateOf(expires ? now : now + call.world.Shorten(TimeSpan::FromSeconds(row->openTime)));
    box["expire_date"] = expires ? json::value(DateOf(now + TimeSpan::FromDays(validDays))) : json::value();
    // Clears what the previous box may have left in a reused record.
    box["fixed_reward"] = json::object();
    box["decide_list"] = json::array();
    return true;
}
