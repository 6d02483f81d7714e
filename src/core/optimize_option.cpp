#include "core/optimize_option.h"

void Wendrake::OptimizeOption::SetServerDefaults(const JsonObject& reply) {
    const JsonObject options = reply.Object("packet").Object("optimizeOptions");
    options.Read("memoryLog", memoryLog);
    options.Read("adaptiveAssetbundleCache", adaptiveAssetbundleCache);
    options.Read("unloadUsedAssetsWhenGCCollect", unloadUsedAssetsWhenGCCollect);
    options.Read("unloadAudioData", unloadAudioData);
    options.Read("useMemoryManager", useMemoryManager);
    options.Read("useAdaptiveGCThreshold", useAdaptiveGCThreshold);
}
