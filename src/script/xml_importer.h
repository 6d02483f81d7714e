// The event scripts, by their names: "Events/{name}.xml".
#pragma once

#include "core/resource_manager.h"

namespace XmlImporter {

inline bool CheckEventScipt(std::string_view fileName) {
    return ResourceManager::instance()
        .LoadResource<std::string>(Format("Events/{0}.xml", fileName))
        .has_value();
}

}  // namespace XmlImporter
