/*
 * Finds resources in the downloaded bundles and reads them. The constructor notes which bundle
 * holds each resource path, and Find opens that bundle when it is first needed and keeps it in a
 * small cache, the latest used at the end. Has and Read both go through Find, so even a question
 * may open a file. A bundle that cannot be opened or read is deleted from the device.
 */
#include "patch/asset_bundles.h"

#include "core/optimize_option.h"
#include "core/resource_manager.h"
#include "engine/application.h"
#include "engine/files/files.h"
#include "engine/files/settings.h"
#include "engine/log.h"
#include "patch/asset_bundle_list.h"
#include "patch/patch_processor.h"
#include "patch/patcher_util.h"

using engine::Resources;
using engine::ZipReader;

namespace {

std::optional<ZipReader> OpenBundle(const std::filesystem::path& file, bool encrypted) {
    if (!encrypted) return ZipReader::Open(file);
    auto bytes = engine::ReadFile(file);
    if (!bytes) return {};
    // Decrypting works on bytes in memory, so an encrypted bundle is loaded whole, while a plain
    // one is opened from its file.
    BundleCrypto::Crypt(*bytes, engine::Application::instance().settings().Text("BUNDLE_KEY"));
    return ZipReader::OpenBytes(std::move(*bytes));
}

// A damaged bundle has its right size, so only its absence lets the next start fetch it again.
void DropDamaged(const std::string& name) {
    // With an error code, remove does not throw, and it returns false for a file that was not
    // there, so a missing bundle causes no warning.
    std::error_code ignored;
    if (std::filesystem::remove(PatcherUtil::GetLocalFilePath(name), ignored))
        engine::LogWarning("a damaged bundle was deleted: " + name);
}

std::string WithoutEnding(const std::string& path) {
    // The dot must stand in the last part of the path: "Face/Hero01.jp.png" becomes
    // "Face/Hero01.jp", but "a.b/c" stays as it is.
    const std::size_t dot = path.rfind('.');
    return dot == path.npos || path.find('/', dot) != path.npos ? path : path.substr(0, dot);
}

}  // namespace

AssetBundles::AssetBundles(const AssetBundleListInfo& list) {
    for (const auto* packages : {&list.packages, &list.seriesStoryPackages}) {
        for (const AssetBundlePackage& package : *packages) {
            for (const auto& [name, bundle] : package.bundles) {
                // The size before push_back is the index that this bundle is about to get, so the
                // order of these steps matters. When several bundles list a resource, the last one
                // counts.
                for (const std::string& asset : bundle.assets)
                    m_path2bundle[Resources::Key(asset)] = static_cast<std::uint32_t>(m_bundles.size());
                m_bundles.push_back({name, bundle.encrypted});
            }
        }
    }
}

bool AssetBundles::IsBundleNameExist(std::string_view resourcePath) const {
    return m_path2bundle.contains(Resources::Key(resourcePath));
}

// The path must already have the form of Resources::Key and include its ending: the bundle is
// looked up without the ending, the entry with it. The pointers returned hold until the bundle
// leaves the cache, which a later call may cause.
std::pair<AssetBundles::Open*, const ZipReader::Entry*> AssetBundles::Find(const std::string& path) {
    const auto listed = m_path2bundle.find(WithoutEnding(path));
    if (listed == m_path2bundle.end()) return {};
    const std::uint32_t bundle = listed->second;
    const auto open = std::ranges::find(m_open, bundle, [](const auto& open) { return open->bundle; });
    if (open != m_open.end()) {
        // Moves the bundle to the end, so that m_open.back() is the wanted one in both branches
        // and the front is the longest unused: A, B, C becomes A, C, B.
        std::rotate(open, open + 1, m_open.end());
    } else {
        const auto& [name, encrypted] = m_bundles[bundle];
        auto archive =
            OpenBundle(ResourceManager::instance().patchProcessor().GetLocalFilePath(name), encrypted);
        if (!archive) {
            DropDamaged(name);
            return {};
        }
        // An open bundle holds a file descriptor, of which a process has about a thousand.
        const std::size_t most = Wendrake::OptimizeOption::adaptiveAssetbundleCache ? 1 : 32;
        if (m_open.size() >= most) m_open.erase(m_open.begin());
        // The archive is moved to its final place before the addresses of its entries are taken.
        // Each Open lies on the heap, so these stay valid when m_open is reordered.
        m_open.push_back(std::make_unique<Open>(bundle, std::move(*archive)));
        for (const ZipReader::Entry& entry : m_open.back()->archive.entries())
            m_open.back()->entries[Resources::Key(entry.name)] = &entry;
    }
    const auto& entries = m_open.back()->entries;
    const auto entry = entries.find(path);
    // A bundle that opens but lacks the entry gives a null second pointer, which Has and Read
    // test.
    return {m_open.back().get(), entry == entries.end() ? nullptr : entry->second};
}

bool AssetBundles::Has(const std::string& path) { return Find(path).second != nullptr; }

std::optional<std::string> AssetBundles::Read(const std::string& path) {
    const auto [open, entry] = Find(path);
    auto bytes = entry ? open->archive.Read(*entry) : std::nullopt;
    // An entry that exists but cannot be read means damage; a missing entry does not and leaves
    // the file alone.
    if (entry && !bytes) DropDamaged(m_bundles[open->bundle].name);
    return bytes;
}

std::optional<std::string> AssetBundles::ReadDefaultLocalization() {
    // This bundle is opened directly, as encrypted, without the bundle list or the cache, and it
    // is closed again on return.
    const auto bundle = OpenBundle(PatcherUtil::GetDefaultLocalizationBundleFilePath(), true);
    if (!bundle) return {};
    const auto& entries = bundle->entries();
    const auto table =
        std::ranges::find(entries, "Assets/Resources/Localization.csv", &ZipReader::Entry::name);
    return table == entries.end() ? std::nullopt : bundle->Read(*table);
}
