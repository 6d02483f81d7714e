// A day of a calendar of gifts, with what it gives. Put it on a template with a place for rewards.
#pragma once

#include "engine/objects/object.h"

class DailyGiftListItem : public engine::Component {
public:
    void SetDailyGift(int dailyGiftId) const;  // DailyGifts
};
