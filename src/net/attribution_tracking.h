// Reports a player's milestones to the service that tells which advertisement has brought the player. The
// service knows each milestone by a token, and each region has tokens of its own: the settings
// "ATTRIBUTION_APP_OPEN" and so on.
#pragma once

#include <string_view>

#include "core/enum.h"

namespace AttributionTracking {

ENUM(EventType, APP_OPEN, DOWNLOAD_COMPLETE, LOGIN, NATION_REGISTRATION, TUTORIAL_START,
     FIRST_BATTLE_COMPLETE, APPOINTMENT, TUTORIAL_COMPLETE, REAL_COMBAT_CLOSE, PURCHASE, YANZHOU_UNIFICATION,
     PORT_LINZI_BATTLE_START, DOWNLOAD_START, FIRST_PURCHASE)

void Event(EventType type);
void Event(std::string_view androidToken);
// Sends this region's token of an event. Scripts name the event by its Korean token.
void EventLocalization(std::string_view androidToken);
void SetRevenue(double amount, std::string_view currency);  // reports a purchase with its price

}  // namespace AttributionTracking
