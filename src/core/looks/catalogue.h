// The parts of which the catalogues of templates, pictures and sounds are made.
#pragma once

#include "core/resource_manager.h"
#include "core/texts/format.h"

// The resource at a fixed path, or at one with places for values. Calling it loads the resource:
//     constexpr CatalogueEntry<engine::Texture> GetShopIcon{"TextureAtlas/UI/ShopIcon/{0}"};
//     const auto icon = GetShopIcon(name);
template <class T>
struct CatalogueEntry {
    const char* path;

    template <class... Values>
    std::string PathOf(const Values&... values) const {
        return Format(path, values...);
    }
    template <class... Values>
    auto operator()(const Values&... values) const {
        return ResourceManager::instance().LoadResource<T>(PathOf(values...));
    }
};
