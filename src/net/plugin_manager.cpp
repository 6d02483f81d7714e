#include "net/plugin_manager.h"

#include "engine/log.h"

void PluginManager::ShowEndingBanner() { NOT_BUILT("the ending banner"); }
