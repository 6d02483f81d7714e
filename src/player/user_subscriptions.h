// What the player has subscribed to.
#pragma once

#include "core/date_time.h"

namespace UserSubScriptions {

// Not positive without a subscription of that kind (EnumData::SubScriptionType).
TimeSpan RemainTime(int payType);

}  // namespace UserSubScriptions
