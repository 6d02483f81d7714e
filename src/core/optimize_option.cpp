#include "core/optimize_option.h"

#include "net/http_request.h"

void Wendrake::OptimizeOption::RequestDefaultSetting() {
    HttpRequest::Send("/OptimizeOptions/getDefaults", {},
                      [](const Reply& reply) { SetServerDefaults(reply.body()); },
                      {.showNetworkIndicator = false, .disableAutoRetry = true, .disableRetryPopup = true});
}

void Wendrake::OptimizeOption::SetServerDefaults(const JsonObject& reply) {
    const JsonObject options = reply.Object("packet").Object("optimizeOptions");
    options.Read("memoryLog", memoryLog);
    options.Read("adaptiveAssetbundleCache", adaptiveAssetbundleCache);
    options.Read("unloadUsedAssetsWhenGCCollect", unloadUsedAssetsWhenGCCollect);
    options.Read("unloadAudioData", unloadAudioData);
    options.Read("useMemoryManager", useMemoryManager);
    options.Read("useAdaptiveGCThreshold", useAdaptiveGCThreshold);
}
