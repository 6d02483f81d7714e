/*
 * Finds which version of a resource exists for a path and has the engine load it as the wanted
 * kind. Each Load overload asks FindVersion first and gives an empty answer when that finds
 * nothing. MountPatchList hands the same bundles to m_bundles and to the engine's resources, so
 * IsBundleExist and loading go by one list until OnDestroyed takes it from the engine. The patch
 * processor is made on first use, by the setting.
 */
#include "core/resource_manager.h"

#include "core/build.h"
#include "core/optimize_option.h"
#include "engine/application.h"
#include "engine/files/resources.h"
#include "engine/files/settings.h"
#include "engine/objects/template.h"
#include "patch/asset_bundles.h"
#include "patch/download_processor.h"

namespace {

engine::Application& App() { return engine::Application::instance(); }

// Puts the country code before the last dot, or at the end when there is none, since rfind then
// gives npos and min turns that into the length. With the code "jp", "Face/Hero01" becomes
// "Face/Hero01.jp" and "Text.xml" becomes "Text.jp.xml".
std::string CountryPath(std::string_view path) {
    std::string local(path);
    local.insert(std::min(path.rfind('.'), path.size()), "." + Util::GetCountryCodeTo2letter(true));
    return local;
}

// The path of the version that this build shows, or none.
std::optional<std::string> FindVersion(std::string_view path,
                                       std::initializer_list<std::string_view> endings) {
    const engine::Resources& resources = App().resources();
    const std::string local = CountryPath(path);
    // The first hit wins, so the most special version must be asked for first: desktop, then
    // country, then plain. In another order a plain file would hide its country's version.
    if (Util::GetPlatformType() == EnumData::PlatformType::Standalone &&
        resources.Has(local + ".sa", endings))
        return local + ".sa";
    if (resources.Has(local, endings)) return local;
    if (resources.Has(path, endings)) return std::string(path);
    return {};
}

}  // namespace

const engine::Object* ResourceManager::Load(std::type_identity<engine::Object>, std::string_view path) const {
    const auto version = FindVersion(path, {".xml"});
    return version ? App().templates().Load(*version) : nullptr;
}

std::shared_ptr<engine::Texture> ResourceManager::Load(std::type_identity<engine::Texture>,
                                                       std::string_view path) const {
    const auto version = FindVersion(path, engine::Textures::endings);
    return version ? App().textures().Load(*version) : nullptr;
}

std::shared_ptr<const engine::Atlas> ResourceManager::Load(std::type_identity<engine::Atlas>,
                                                           std::string_view path) const {
    const auto version = FindVersion(path, {".atlas"});
    return version ? App().textures().LoadAtlas(*version) : nullptr;
}

engine::SpriteFrame ResourceManager::Load(std::type_identity<engine::SpriteFrame>,
                                          std::string_view path) const {
    const auto version = FindVersion(path, engine::Textures::endings);
    return version ? App().textures().LoadFrame("", *version) : engine::SpriteFrame();
}

engine::AudioClipPtr ResourceManager::Load(std::type_identity<engine::AudioClip>,
                                           std::string_view path) const {
    const auto version = FindVersion(path, engine::SoundManager::endings);
    return version ? engine::SoundManager::Load(*version) : nullptr;
}

std::optional<std::string> ResourceManager::Load(std::type_identity<std::string>,
                                                 std::string_view path) const {
    // The path brings its own extension here, so no ending is tried after it and the country code
    // lands before the extension.
    const auto version = FindVersion(path, {""});
    return version ? App().resources().Read(*version) : std::nullopt;
}

// False until MountPatchList has run. It asks only the mounted list, not what the client was
// packaged with.
bool ResourceManager::IsBundleExist(std::string_view path) const {
    return m_bundles &&
           (m_bundles->IsBundleNameExist(CountryPath(path)) || m_bundles->IsBundleNameExist(path));
}

ResourceManager::BundleType ResourceManager::bundleType() const {
    // A setting that names no BundleType counts as Download.
    return ParseEnum<BundleType>(App().settings().Text("BUNDLE_TYPE")).value_or(BundleType::Download);
}

BasePatchProcessor& ResourceManager::patchProcessor() {
    // The choice is made once: a later change of the setting has no effect on a processor that
    // exists.
    if (m_patchProcessor) return *m_patchProcessor;
    switch (bundleType()) {
        case BundleType::Raw:
            m_patchProcessor = std::make_shared<BasePatchProcessor>();
            break;
        case BundleType::Local:
            m_patchProcessor = std::make_shared<LocalDownloadProcessor>();
            break;
        case BundleType::Download:
            m_patchProcessor = std::make_shared<CdnDownloadProcessor>();
            break;
        case BundleType::StreamingAssets:
            m_patchProcessor = std::make_shared<StreamingAssetsDownloadProcessor>();
    }
    return *m_patchProcessor;
}

void ResourceManager::MountPatchList(const AssetBundleListInfo& list) {
    m_bundles = std::make_shared<AssetBundles>(list);
    App().resources().SetDownloaded(m_bundles);
}

// Without this the engine's resources would go on using bundles after their manager has gone.
void ResourceManager::OnDestroyed() { App().resources().SetDownloaded(nullptr); }

void ResourceManager::UnloadAllResources() {
    if (m_bundles) m_bundles->Close();
    // Template pointers that Load gave out must not be used after this.
    App().templates().Clear();
    App().textures().ReleaseUnused();
    if (Wendrake::OptimizeOption::unloadAudioData) engine::SoundManager::ReleaseUnused();
}
