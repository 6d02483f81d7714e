// The one place through which the game reaches the services of its platform.
#pragma once

#include <string_view>

#include "core/enums/platform.h"

ENUM(ZorvikPushType, KIVPUSH, HARVEST_FULL, FREE_TREASUREBOX_AVAILABLE, BATTLEFIELD_PLUNDERED,
     RAIDAWAKEN_SUMMONED, RAIDAWAKEN_SUCCESS, RAIDAWAKEN_FAILED, TOWN_FALLEN, INSTANCE_EXPEDITION_COMPLETE,
     WORLDBOSS_CONTRIBUTION, WORLDBOSS_INSTANCE, WORLDBOSS_REWARD_BEGIN, WORLDBOSS_REWARD_END)

namespace PluginManager {

// The publisher's question whether to leave the game.
void ShowEndingBanner();
// Its news after the patch. Patcher::BannerClosed goes on from there.
void ShowBanner(bool isLogin);

// What the player owns before a reply changes it, and what has come and gone with it, for the statistics.
void BackUpUserData();
void TrackEventByUserData(std::string_view url);
void TrackGetEquipment(std::uint64_t itemSrl);  // an item that is new to the player
void SendFunnelEvent(int group, int step);      // how far a new player has come

// What kind of player this is, for the offers.
void SetUserLevel(int level);
void SetUserCustomCohort(EnumData::ZZCohort cohort, std::string_view value);
void AddUserTag(std::string_view tag);
void RemoveUserTag(std::string_view tag);

// Notices that the device shows by itself when their time has come.
void CancelLocalPush(ZorvikPushType type);

}  // namespace PluginManager
