/*
 * Works out the state of time boxes from their status, slot number and two dates, measured against
 * the server's clock at each call. Slot numbers fall into ranges for the player's own, weekly,
 * mail and arena boxes, and the queries tell the kinds apart by these ranges alone. The rotation
 * part looks up the box that comes next, through the order table.
 */
#include "player/goods/user_time_boxes.h"

#include "commerce/time_boxes/time_box_util.h"
#include "core/client_const.h"
#include "data/tables/time_boxes.h"
#include "net/server_time.h"
#include "player/user_data.h"

PLAYER_PART(UserTimeBoxes)
PLAYER_PART(UserRotationTimeBoxes)

using EnumData::TimeBoxStatus;

void TimeBoxDecide::Read(const JsonObject& json) {
    json.Read("goodsType", goodsType);
    json.Read("goodsValue", goodsValue);
    json.Read("itemId", itemId);
    json.Read("itemAmount", itemAmount);
    json.Read("cardTier", cardTier);
}
void TimeBoxDecide::Serialize(JsonWriter& writer) const {
    writer.BeginObject();
    // Goods take precedence: if both kinds are filled in, the item is not written. The card tier
    // is written in either case.
    if (IsGoodsReward()) {
        writer.Write("goodsType", ToInt(goodsType));
        writer.Write("goodsValue", goodsValue);
    } else if (itemId != 0) {
        writer.Write("itemId", itemId);
        writer.Write("itemAmount", itemAmount);
    }
    writer.Write("cardTier", cardTier);
    writer.EndObject();
}

void UserTimeBox::Read(const JsonObject& json) {
    json.Read("srl", srl);
    json.Read("user_id", userId);
    json.Read("slot_index", index);
    json.Read("box_id", id);
    json.Read("season_id", seasonId);
    json.Read("box_tier", boxTier);
    if (json.Find("fixed_reward")) timBoxFixedRewards = RewardInfo::Deserialize(json.Object("fixed_reward"));
    json.Read("decide_list", timeBoxDecideList);
    json.Read("decide", timeBoxDecided);
    json.Read("box_status", status);
    json.Read("unlock_date", unlockDateTime);
    // A reply without an expiry date resets it to the maximum, so the box counts as one that
    // doesn't expire.
    expireDateTime = json.Get("expire_date", DateTime::MaxValue);
}

const TimeBox* UserTimeBox::timeBoxPd() const { return Rows<TimeBox>()[id]; }
TimeSpan UserTimeBox::remainTime2Open() const {
    // For a box that isn't open yet this drops below zero once the unlock date has passed.
    return status == TimeBoxStatus::Open ? TimeSpan() : unlockDateTime - ServerTime::Now();
}
bool UserTimeBox::canOpenNow() const {
    // Decide has to be excluded by name, since such a box keeps its past unlock date and would
    // otherwise look ready.
    return status != TimeBoxStatus::Decide && remainTime2Open() <= TimeSpan();
}
int UserTimeBox::GetCostOfImmediateOpen() const {
    return TimeBoxUtil::GetOpenBoxImmediateCost(remainTime2Open());
}
TimeSpan UserTimeBox::remainTime2Expire() const { return expireDateTime - ServerTime::Now(); }
bool UserTimeBox::isExpired() const {
    return status != TimeBoxStatus::Open && remainTime2Expire() <= TimeSpan();
}

UserTimeBoxes::Pointer UserTimeBoxes::GetBoxByIndex(int index) const {
    const Pointer& box = First(&UserTimeBox::index, index);
    // An expired box below the reserved slots is still returned, so callers have to check
    // isExpired themselves there.
    return box && index >= ClientConst::TIMEBOX_RESERVED_SLOT_START_INDEX && box->isExpired() ? nullptr : box;
}
static std::vector<int> SlotsFrom(int first, int count) {
    std::vector<int> slots;
    // A first slot of 5 and a count of 3 give 5, 6 and 7.
    for (int i = 0; i < count; ++i) slots.push_back(first + i);
    return slots;
}
std::vector<int> UserTimeBoxes::OwnSlots() { return SlotsFrom(1, ClientConst::TIMEBOX_MAX_SLOT_COUNT); }
std::vector<int> UserTimeBoxes::WeeklySlots() {
    return SlotsFrom(ClientConst::TIMEBOX_RESERVED_SLOT_START_INDEX,
                     ClientConst::TIMEBOX_WEEKLY_BOX_SLOT_COUNT);
}
std::vector<int> UserTimeBoxes::ArenaSlots() {
    return SlotsFrom(ClientConst::TIMEBOX_RESERVED_ARENA_SLOT_START_INDEX,
                     ClientConst::TIMEBOX_ARENA_BOX_SLOT_COUNT);
}
bool UserTimeBoxes::IsPurchaseSlot(int slotIndex) {
    // Both slot counts must be above zero, because back() needs a filled list.
    return slotIndex == OwnSlots().back() || slotIndex == ArenaSlots().back();
}
int UserTimeBoxes::normalSlotCount() const {
    // A box in a slot beyond the free ones shows that the slot exists. With 3 free slots and a box
    // in slot 4 the result is 4; with no boxes it is 3.
    int count = ClientConst::TIMEBOX_FREE_SLOT_COUNT;
    for (const Pointer& box : *this)
        if (box->index < ClientConst::TIMEBOX_RESERVED_SLOT_START_INDEX) count = std::max(count, box->index);
    return count;
}
int UserTimeBoxes::GetNormalBoxCount() const {
    return Count([](const UserTimeBox& box) {
        return box.index >= 1 && box.index <= ClientConst::TIMEBOX_MAX_SLOT_COUNT &&
               box.status != TimeBoxStatus::Decide;
    });
}
std::optional<TimeSpan> UserTimeBoxes::GetShortestRemainTime(bool exceptFromMail) const {
    std::optional<TimeSpan> shortest;
    for (const Pointer& box : *this) {
        // Mail slots lie below the arena slots, so the start of the arena range ends the mail
        // range.
        const bool isFromMail = box->index >= ClientConst::TIMEBOX_MAIL_SLOT_START_INDEX &&
                                box->index < ClientConst::TIMEBOX_RESERVED_ARENA_SLOT_START_INDEX;
        if ((exceptFromMail && isFromMail) || box->status == TimeBoxStatus::Decide || box->isExpired())
            continue;
        // A box that is ready counts as zero rather than as a negative time, however long it has
        // waited.
        const TimeSpan remains = std::max(TimeSpan(), box->remainTime2Open());
        // For the first box value_or supplies its own time, so the minimum needs no special start.
        // Boxes with 40 and 25 minutes left give 40, then 25.
        shortest = std::min(remains, shortest.value_or(remains));
    }
    return shortest;
}

const TimeBox* UserRotationTimeBoxes::GetRotationTimeBoxPdata() const {
    const auto& orders = Rows<TimeBoxOrder>();
    const TimeBoxOrder* const first = orders.empty() ? nullptr : orders.begin();
    // A player without a record gets the first order of the table. An order id that the table
    // lacks gives null.
    const TimeBoxOrder* const order = empty() ? first : orders[(*begin())->boxOrderId];
    return order ? Rows<TimeBox>()[order->boxId] : nullptr;
}
