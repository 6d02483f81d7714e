// Downloaded bundles as a source of content: the bundle list tells which bundle holds a resource.
#pragma once

#include "engine/files/archive.h"
#include "engine/files/resources.h"

struct AssetBundleListInfo;

class AssetBundles final : public engine::Resources::Source {
public:
    explicit AssetBundles(const AssetBundleListInfo& list);

    // Whether the list has a resource, on the device or not. The path has no extension.
    bool IsBundleNameExist(std::string_view resourcePath) const;
    void Close() { m_open.clear(); }

    bool Has(const std::string& path) override;
    std::optional<std::string> Read(const std::string& path) override;

    // The texts in the player's language from the last patch.
    static std::optional<std::string> ReadDefaultLocalization();

private:
    struct Bundle {
        std::string name;
        bool encrypted;
    };
    struct Open {
        std::uint32_t bundle;
        engine::ZipReader archive;
        std::unordered_map<std::string, const engine::ZipReader::Entry*> entries;
    };
    // The bundle that holds a file, and the file's entry in it.
    std::pair<Open*, const engine::ZipReader::Entry*> Find(const std::string& path);

    std::vector<Bundle> m_bundles;
    std::unordered_map<std::string, std::uint32_t> m_path2bundle;
    std::vector<std::unique_ptr<Open>> m_open;  // the last used bundle stands at the end
};
