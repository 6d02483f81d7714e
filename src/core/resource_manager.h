// Loads the game's templates, pictures, sounds, tables and texts by their path, which ignores letter case:
//
//     ResourceManager::instance().LoadResource<engine::Texture>("TextureAtlas/Face/Hero01")
//
// What was downloaded stands before what the client was packaged with. What is not there is a legal answer:
// none, without a word in the log.
#pragma once

#include <memory>
#include <optional>

#include "core/enum.h"
#include "core/singleton.h"
#include "engine/device/sound.h"
#include "engine/drawing/texture.h"

class AssetBundles;
class BasePatchProcessor;
struct AssetBundleListInfo;

class ResourceManager : public Singleton<ResourceManager> {
public:
    // How the downloaded content comes here: the setting "BUNDLE_TYPE".
    CLASS_ENUM(BundleType, Raw, Local, Download, StreamingAssets)

    // T can also be engine::AudioClip, engine::SpriteFrame, engine::Atlas, engine::Object (a template, which
    // lives until resources are unloaded) or std::string (a file's content, with its extension in the path).
    // A country's own version stands before the plain one: "Face/Hero01.jp", and on the desktop
    // "Face/Hero01.jp.sa".
    template <class T>
    auto LoadResource(std::string_view path) const {
        return Load(std::type_identity<T>(), path);
    }
    // Whether the list of downloads has the resource, or the country's own version of it.
    bool IsBundleExist(std::string_view path) const;

    // Drops the templates, and the pictures and sounds that nobody uses. Every scene change does.
    void UnloadAllResources();

    BundleType bundleType() const;
    BasePatchProcessor& patchProcessor();
    void MountPatchList(const AssetBundleListInfo& list);
    // The version of the resources, which a patch changes; code that keeps data derived from resources
    // compares it.
    std::string bundleVersion;

    void OnDestroyed() override;

private:
    const engine::Object* Load(std::type_identity<engine::Object>, std::string_view path) const;
    std::shared_ptr<engine::Texture> Load(std::type_identity<engine::Texture>, std::string_view path) const;
    engine::SpriteFrame Load(std::type_identity<engine::SpriteFrame>, std::string_view path) const;
    std::shared_ptr<const engine::Atlas> Load(std::type_identity<engine::Atlas>, std::string_view path) const;
    engine::AudioClipPtr Load(std::type_identity<engine::AudioClip>, std::string_view path) const;
    std::optional<std::string> Load(std::type_identity<std::string>, std::string_view path) const;

    std::shared_ptr<BasePatchProcessor> m_patchProcessor;
    std::shared_ptr<AssetBundles> m_bundles;
};
