// A day of a gift calendar, with its gift. The component stands on a template with a RewardItemUI.
#pragma once

#include "engine/objects/object.h"

class DailyGiftListItem : public engine::Component {
public:
    void SetDailyGift(int dailyGiftId) const;  // a DailyGifts id
};
