// A player's time boxes, each in a slot of its own. A box opens after a time and lets the player choose among
// rewards.
#pragma once

#include "core/enums/items.h"
#include "core/enums/shops.h"
#include "player/goods/reward_info.h"
#include "player/records.h"

struct TimeBox;

// A reward that can be chosen: goods, or an item.
struct TimeBoxDecide {
    EnumData::GoodsType goodsType = EnumData::GoodsType::None;
    int goodsValue = 0;
    int itemId = 0, itemAmount = 0;
    int cardTier = 0;

    void Read(const JsonObject& json);
    void Serialize(JsonWriter& writer) const;
    friend bool operator==(const TimeBoxDecide&, const TimeBoxDecide&) = default;
    bool IsGoodsReward() const { return goodsType != EnumData::GoodsType::None; }
};

struct UserTimeBox {
    std::uint64_t srl = 0, userId = 0;
    int index = 0;  // the box's slot
    int id = 0;     // TimeBoxes id
    int seasonId = 0, boxTier = 0;
    EnumData::TimeBoxStatus status = EnumData::TimeBoxStatus::Decide;  // Decide frees the slot
    DateTime unlockDateTime = DateTime::MaxValue, expireDateTime = DateTime::MaxValue;
    std::vector<RewardInfo> timBoxFixedRewards;
    std::vector<TimeBoxDecide> timeBoxDecideList, timeBoxDecided;

    void Read(const JsonObject& json);
    const TimeBox* timeBoxPd() const;
    TimeSpan remainTime2Open() const;
    bool canOpenNow() const;
    int GetCostOfImmediateOpen() const;
    TimeSpan remainTime2Expire() const;
    bool isExpired() const;  // only closed boxes expire
};

// The last slot of the player's own has to be bought, and the last one of the arena. Boxes that come by mail
// take slots from TIMEBOX_MAIL_SLOT_START_INDEX on.
class UserTimeBoxes : public Records<UserTimeBox> {
public:
    UserTimeBoxes() : Records("timeBoxes") {}

    // The box in a slot. Expired boxes in slots from 100 on count as none.
    Pointer GetBoxByIndex(int index) const;
    static std::vector<int> OwnSlots();
    static std::vector<int> WeeklySlots();
    static std::vector<int> ArenaSlots();
    static bool IsPurchaseSlot(int slotIndex);
    int normalSlotCount() const;
    int GetNormalBoxCount() const;
    // The time until the next box opens; none when no box will.
    std::optional<TimeSpan> GetShortestRemainTime(bool exceptFromMail) const;
};

// The time box that competitions give next.
struct UserRotationTimeBox {
    std::uint64_t srl = 0, userId = 0;
    int boxOrderId = 0;  // TimeBoxOrders id
    DateTime regDate = DateTime::MaxValue, updDate = DateTime::MaxValue;

    void Read(const JsonObject& json) {
        json.Read("srl", srl);
        json.Read("user_id", userId);
        json.Read("competition_next_order_id", boxOrderId);
        json.Read("reg_date", regDate);
        json.Read("upd_date", updDate);
    }
};

class UserRotationTimeBoxes : public Records<UserRotationTimeBox> {
public:
    UserRotationTimeBoxes() : Records("timeBoxRotation") {}

    const TimeBox* GetRotationTimeBoxPdata() const;
};
