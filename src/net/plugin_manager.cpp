#include "net/plugin_manager.h"

#include "engine/log.h"

void PluginManager::ShowEndingBanner() { NOT_BUILT("the ending banner"); }
void PluginManager::BackUpUserData() { NOT_BUILT("statistics of what the player owns"); }
void PluginManager::TrackEventByUserData(std::string_view) {}
