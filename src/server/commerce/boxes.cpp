/*
 * Opens boxes: a request is checked against the box's country, sale time and VIP level, then paid
 * for, and only then are the rewards drawn and given. DrawFromBox picks a row of ratios by its
 * weight, and DrawItem turns that row into an item or rune. The player's "treasureBoxes" records
 * hold when a box is free again and how far the next bonus is; SettleBoxes makes the first ones
 * for free boxes.
 */
#include "server/commerce/boxes.h"

#include "core/build.h"
#include "core/game_time.h"
#include "data/item_kinds.h"
#include "data/level_util.h"
#include "data/tables/items.h"
#include "data/tables/runes.h"
#include "data/tables/shops.h"
#include "data/tables/story.h"
#include "data/tables/texts.h"
#include "server/goods.h"

using EnumData::GoodsType;
using Key = ServerRecords::Key;

namespace {

Key KeyOf(const BoxShop& box) { return static_cast<Key>(box.recordId()); }

// A row either names its item or describes a group, from which one is drawn evenly. For treasures
// a tier, treasureType or slot of 0 fits everything; for runes both tier and type must match.
int DrawItem(World& world, const ItemRatio& row) {
    if (row.itemId > 0) return row.itemId;
    std::vector<int> ids;
    if (row.runeTier > 0) {
        for (const Rune& rune : Rows<Rune>())
            if (rune.tier == row.runeTier && rune.type == row.runeType) ids.push_back(rune.id);
    } else {
        for (const Item& item : Rows<Item>())
            if (Util::IsTreasure(EnumData::ItemSlotType{item.slot}) &&
                (row.tier == 0 || item.tier == row.tier) &&
                (row.treasureType == 0 || item.tresureType == row.treasureType) &&
                (row.slot == 0 || item.slot == row.slot))
                ids.push_back(item.id);
    }
    // An empty group must be refused first, as the draw below needs a last index of at least 0.
    Require(!ids.empty(), "nothing to draw");
    return ids[static_cast<std::size_t>(world.Draw(0, static_cast<int>(ids.size()) - 1))];
}

json::object DrawResult(Call& call, int boxType) {
    const auto [id, count] = DrawFromBox(call.world, boxType);
    constexpr int item = 1;
    return {{"srl", GiveItems(call.player, id, count)}, {"id", id}, {"count", count}, {"type", item}};
}

// Takes the price of opening the box so many times, in the way the player has chosen. Returns how many
// rewards come out.
int PayForBox(Call& call, const BoxShop& box, int times) {
    const std::string kind = call.arguments.Get("openCostType", "");
    const int i = call.arguments.Get("costIdx", -1);
    json::object& record = call.player["treasureBoxes"].ChangeOrAdd(KeyOf(box));
    if (kind == "F") {
        // A record without "unlock_date" counts as unlocked long ago, so only the coolTime decides
        // whether its first opening is free.
        Require(
            box.coolTime > 0 && JsonObject(record).Get("unlock_date", DateTime::MinValue) <= call.world.Now(),
            "not free yet");
        // Free boxes open at the beginning of a day, which the world's speed doesn't bring nearer.
        record["unlock_date"] = DateOf((call.world.Now() + TimeSpan::FromSeconds(box.coolTime)).date());
        // A free opening brings one reward, whatever `times` says.
        return 1;
    }
    // The index comes from the client, and a missing one reads as -1, so it is checked before it
    // selects a price.
    Require(i >= 0 && i < box.openCount.size(), "invalid option");
    if (kind == "T") {
        Require(box.needItemId[i] > 0, "invalid option");
        PayItems(call.player, box.needItemId[i], box.needItemCount[i] * times);
    } else {
        Require(kind == "G" && box.goodType[i] != 0, "invalid option");
        Pay(call.player, GoodsType{box.goodType[i]}, box.cost[i] * times);
    }
    // An option that opens 10 at once, bought 3 times, costs three times its price and brings 30
    // rewards.
    return box.openCount[i] * times;
}

void Open(Call& call, int times) {
    const BoxShop* const box = Rows<BoxShop>()[call.arguments.Get("boxId", 0)];
    Require(box && Util::OpenedContentByCountryCode(box->country), "no such box");
    Require(PermanentDataUtil::IsOnTreasureBox(Util::GetGMTTime(call.world.Now()), box), "not on sale");
    Require(box->IsForVip(LevelUtil::GetVipLevel(Number(call.player.user(), "vip_point"))),
            "for another VIP level");
    // Keeps a negative amount from turning the price around, and bounds the number of draws that
    // one request can cause.
    Require(times >= 1 && times <= 1000, "invalid amount");
    const int count = PayForBox(call, *box, times);
    json::array gained;
    for (int i = 0; i < count; ++i) gained.push_back(DrawResult(call, box->boxType));
    call.reply["gainedItems"] = std::move(gained);
    // Boxes without a bonus end here, which also keeps the divisions by bonusCount below from
    // dividing by zero.
    if (box->bonusCount <= 0) return;

    json::object& record = call.player["treasureBoxes"].ChangeOrAdd(static_cast<Key>(box->id));
    // With a bonusCount of 10, a mileage of 7 and 15 new rewards make 22: the bonus is given
    // twice, and 2 stay for the next time.
    const auto mileage = Number(record, "mileage") + count;
    record["mileage"] = mileage % box->bonusCount;
    if (!record.contains("unlock_date")) record["unlock_date"] = "2020-01-01 00:00:00";
    const Mail* const mail = Rows<Mail>()[box->mailId];
    if (mileage < box->bonusCount || !mail) return;
    json::object given;
    for (int i = 0; i < mileage / box->bonusCount; ++i)
        GiveReward(call, EnumData::RewardType{mail->type0}, mail->reward0, given);
    call.reply["bonusRewardId"] = mail->reward0;
}

// Stamp boxes have one price, in items, and neither free openings nor mileage; achievementCnt is
// the number of draws.
void OpenStoryStampBox(Call& call) {
    const StoryStampBox* const box = Rows<StoryStampBox>()[call.arguments.Get("story_stamp_box_id", 0)];
    Require(box && Util::OpenedContentByCountryCode(box->country), "no such box");
    Require(CountItems(call.player, box->needItemId) >= box->needItemCount, "not enough needItemCount");
    PayItems(call.player, box->needItemId, box->needItemCount);
    json::array gained;
    for (int i = 0; i < box->achievementCnt; ++i) gained.push_back(DrawResult(call, box->boxType));
    call.reply["gainedItems"] = std::move(gained);
}

void OpenBox(Call& call) { Open(call, 1); }
// A request without "openCount" asks for 0, which Open refuses.
void OpenTrainingManuals(Call& call) { Open(call, call.arguments.Get("openCount", 0)); }

const Serves boxes({{"/treasurebox/openBox", OpenBox},
                    {"/treasurebox/openPackageBox", OpenBox},
                    {"/storybookReward/openStoryStampBox", OpenStoryStampBox},
                    {"/treasurebox/openTrainingManuals", OpenTrainingManuals}});

}  // namespace

// Draws a row with a chance of its itemRatio among the sum of those that fit. With ratios 50, 30
// and 20, a draw of 85 leaves 35, then 5, then -15, and so takes the third row; a draw of 50
// leaves 0 and takes the first.
Drawn DrawFromBox(World& world, int boxType) {
    std::vector<const ItemRatio*> rows;
    int sum = 0;
    for (const ItemRatio& row : Rows<ItemRatio>()) {
        if (row.boxType != boxType || !Util::OpenedContentByCountryCode(row.country) || row.itemRatio <= 0)
            continue;
        rows.push_back(&row);
        sum += row.itemRatio;
    }
    Require(!rows.empty(), "nothing to draw");
    // The number is at most the sum of the ratios, so the walk below stops at the last row at the
    // latest.
    int left = world.Draw(1, sum);
    const ItemRatio* const* drawn = rows.data();
    while ((left -= (*drawn)->itemRatio) > 0) ++drawn;
    return {DrawItem(world, **drawn), std::max((*drawn)->itemCount, 1)};
}

// Only boxes that lack a record get one, dated to the beginning of today, so a waiting time that
// is already running isn't cut short.
void SettleBoxes(const World& world, Holder& player) {
    for (const BoxShop& box : Rows<BoxShop>())
        if (box.coolTime > 0 && !player["treasureBoxes"].Find(KeyOf(box)))
            player["treasureBoxes"].ChangeOrAdd(KeyOf(box))["unlock_date"] = DateOf(world.Now().date());
}
