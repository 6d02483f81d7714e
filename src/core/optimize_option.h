// Switches that the server can turn. Read at every use, never kept.
#pragma once

#include <span>

#include "core/json.h"

namespace Wendrake {

struct OptimizeOption {
    static inline bool memoryLog = false;                      // the memory manager tells its figures
    static inline bool useMemoryManager = true;                // the memory manager frees memory as it grows
    static inline bool useAdaptiveGCThreshold = false;         // the memory manager waits longer after a high
                                                               // peak
    static inline bool unloadUsedAssetsWhenGCCollect = false;  // freeing memory also drops the pictures that
                                                               // nobody holds
    static inline bool usePool = true;                         // lists reuse the memory of earlier ones
    static inline bool unloadAudioData = true;                 // unloading resources forgets sounds too
    static inline bool adaptiveAssetbundleCache = false;       // bundles close after each resource

    struct Switch {
        const char* name;
        bool& isOn;
    };
    static std::span<const Switch> switches();

    // Asks the server for its defaults. Without an answer everything stays as it is.
    static void RequestDefaultSetting();
    static void SetServerDefaults(const JsonObject& reply);
};

}  // namespace Wendrake
