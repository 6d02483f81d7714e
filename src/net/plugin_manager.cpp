#include "net/plugin_manager.h"

#include "engine/log.h"

void PluginManager::ShowEndingBanner() { NOT_BUILT("the ending banner"); }
void PluginManager::BackUpUserData() { NOT_BUILT("statistics of what the player owns"); }
void PluginManager::TrackEventByUserData(std::string_view) {}
void PluginManager::TrackGetEquipment(std::uint64_t) { NOT_BUILT("statistics of gained items"); }

void PluginManager::SetUserLevel(int) { NOT_BUILT("the player's level for offers"); }
void PluginManager::SetUserCustomCohort(EnumData::ZZCohort, std::string_view) {
    NOT_BUILT("the player's kind for offers");
}

void PluginManager::CancelLocalPush(ZorvikPushType) { NOT_BUILT("notices of the device"); }
