// Milestones of a player, for the service that tells which advertisement has brought them. It knows each by a
// token, and every region by tokens of its own: the settings "ATTRIBUTION_APP_OPEN" and so on.
#pragma once

#include <string_view>

#include "core/enum.h"

namespace AttributionTracking {

ENUM(EventType, APP_OPEN, DOWNLOAD_COMPLETE, LOGIN, NATION_REGISTRATION, TUTORIAL_START,
     FIRST_BATTLE_COMPLETE, APPOINTMENT, TUTORIAL_COMPLETE, REAL_COMBAT_CLOSE, PURCHASE, YANZHOU_UNIFICATION,
     PORT_LINZI_BATTLE_START, DOWNLOAD_START, FIRST_PURCHASE)

void Event(EventType type);
void Event(std::string_view androidToken);
// For scripts, which hold the Korean tokens: sends this region's token of the same event.
void EventLocalization(std::string_view androidToken);
void SetRevenue(double amount, std::string_view currency);  // of a purchase

}  // namespace AttributionTracking
