// A player's boxes: select boxes of the cash shop, whose rewards can be dealt anew before buying, and
// treasure boxes of the box shop, which open after a time.
#pragma once

#include "core/enums/shops.h"
#include "core/game_time.h"
#include "player/goods/reward_info.h"
#include "player/records.h"

struct CashShop;
struct SelectBox;

struct UserSelectBox {
    std::uint64_t srl = 0, userId = 0;
    int cashShopId = 0, selectBoxId = 0;
    EnumData::SelectBoxStatus status = EnumData::SelectBoxStatus::Purchase;
    int purchaseCount = 0;
    DateTime refreshLastDate = DateTime::MaxValue;
    std::vector<RewardInfo> selectBoxRewards;

    void Read(const JsonObject& json);
    const SelectBox* selectBoxPd() const;
    const CashShop* cashShopPd() const;
    int maxPurchaseCount() const;

    // How often the rewards were dealt anew today, the limit, and the next price; -1 for an unknown box.
    int refreshCount() const;
    int maxRefreshCount() const;
    int refreshCost() const;

private:
    int m_refreshCount = 0;  // counts for the day of refreshLastDate
};

class UserSelectBoxes : public Records<UserSelectBox> {
public:
    UserSelectBoxes() : Records("selectBoxes") {}

    const Pointer& GetBoxByCashShopId(int cashShopId) const {
        return First(&UserSelectBox::cashShopId, cashShopId);
    }
};

struct UserTreasureBox {
    int boxId = 0;
    int mileage = 0;
    DateTime unlockDateTime;

    void Read(const JsonObject& json) {
        boxId = json.Get("box_id", 0);
        mileage = json.Get("mileage", 0);
        unlockDateTime = json.Get("unlock_date", DateTime::MaxValue);
    }
    bool IsAvailable() const;  // from the beginning of the unlock day
};

class UserTreasureBoxes : public Records<UserTreasureBox, int> {
public:
    UserTreasureBoxes() : Records("treasureBoxes", "box_id") {}

    bool IsOnCoolTime(int boxId) const { return (*this)[boxId] && !(*this)[boxId]->IsAvailable(); }
    // The unlock day, by the clock of the game's zone; the least date for a box that is open.
    DateTime GetUnlockDateTime(int boxId) const {
        return (*this)[boxId] ? Util::GetGMTTime((*this)[boxId]->unlockDateTime).date() : DateTime::MinValue;
    }
};

namespace Util {

// The records of the boxes that the player can open for nothing from time to time, which boxes of a group
// share; and when the next of them opens: the least date when one is open already or none is waited for.
std::vector<int> GetTreasureBoxesAsCoolTime();
DateTime GetTreasureBoxRemainTime();

}  // namespace Util
