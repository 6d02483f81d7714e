/*
 * Lets a reply of the server set the switches by name. The table pairs each name with a reference
 * to the static flag, so reading into an entry changes the flag that the rest of the program
 * reads.
 */
#include "core/optimize_option.h"

#include "net/http_request.h"

std::span<const Wendrake::OptimizeOption::Switch> Wendrake::OptimizeOption::switches() {
    // The names are the keys looked up in the reply. A switch without a row here cannot be turned
    // by the server.
    static const Switch all[] = {{"usePool", usePool},
                                 {"memoryLog", memoryLog},
                                 {"adaptiveAssetbundleCache", adaptiveAssetbundleCache},
                                 {"unloadUsedAssetsWhenGCCollect", unloadUsedAssetsWhenGCCollect},
                                 {"unloadAudioData", unloadAudioData},
                                 {"useMemoryManager", useMemoryManager},
                                 {"useAdaptiveGCThreshold", useAdaptiveGCThreshold}};
    return all;
}

void Wendrake::OptimizeOption::RequestDefaultSetting() {
    HttpRequest::Send("/OptimizeOptions/getDefaults", {},
                      [](const Reply& reply) { SetServerDefaults(reply.body()); },
                      {.showNetworkIndicator = false, .disableAutoRetry = true, .disableRetryPopup = true});
}

void Wendrake::OptimizeOption::SetServerDefaults(const JsonObject& reply) {
    const JsonObject options = reply.Object("packet").Object("optimizeOptions");
    for (const Switch& each : switches()) options.Read(each.name, each.isOn);
}
