#include "core/resource_manager.h"

#include "core/build.h"
#include "core/optimize_option.h"
#include "engine/application.h"
#include "engine/resources.h"
#include "engine/template.h"

namespace {

engine::Application& App() { return engine::Application::instance(); }

// The path of the version that this build shows, or none.
std::optional<std::string> FindVersion(std::string_view path,
                                       std::initializer_list<std::string_view> endings) {
    const engine::Resources& resources = App().resources();
    std::string local(path);
    local.insert(std::min(path.rfind('.'), path.size()), "." + Util::GetCountryCodeTo2letter(true));
    if (Util::GetPlatformType() == EnumData::PlatformType::Standalone &&
        resources.Find(local + ".sa", endings))
        return local + ".sa";
    if (resources.Find(local, endings)) return local;
    if (resources.Find(path, endings)) return std::string(path);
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
    const auto version = FindVersion(path, {""});
    return version ? App().resources().Read(*version) : std::nullopt;
}

void ResourceManager::UnloadAllResources() {
    App().templates().Clear();
    App().textures().ReleaseUnused();
    if (Wendrake::OptimizeOption::unloadAudioData) engine::SoundManager::ReleaseUnused();
}
