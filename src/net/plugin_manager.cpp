#include "net/plugin_manager.h"

#include "engine/log.h"
#include "startup/patch/patcher.h"

void PluginManager::ShowEndingBanner() { NOT_BUILT("the ending banner"); }
void PluginManager::ShowBanner(bool) { Patcher::BannerClosed(); }  // the desktop has none
void PluginManager::SendFunnelEvent(int, int) { NOT_BUILT("statistics of how far players come"); }
void PluginManager::BackUpUserData() { NOT_BUILT("statistics of what the player owns"); }
void PluginManager::TrackEventByUserData(std::string_view) {}
void PluginManager::TrackGetEquipment(std::uint64_t) { NOT_BUILT("statistics of gained items"); }

void PluginManager::SetUserLevel(int) { NOT_BUILT("the player's level for offers"); }
void PluginManager::SetUserCustomCohort(EnumData::ZZCohort, std::string_view) {
    NOT_BUILT("the player's kind for offers");
}
void PluginManager::AddUserTag(std::string_view) { NOT_BUILT("tags of the player for offers"); }
void PluginManager::RemoveUserTag(std::string_view) { NOT_BUILT("tags of the player for offers"); }

void PluginManager::CancelLocalPush(ZorvikPushType) { NOT_BUILT("notices of the device"); }
