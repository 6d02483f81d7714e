// The content delivery network of local play. It packs folders of content into bundles, those into packages,
// and lists them:
//
//     bundles/sounds/music/Sound/BGM/Track05.ogg     "Sound/BGM/Track05" in bundle "music" of package
//     "sounds"
//
// A package that is named after a date, such as "2027-03-01", comes with the stories that open then
// (openDate in Scenarios): at the next start, or when a player wants to read them.
#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "core/json.h"

class BundleStore {
public:
    using Files = std::map<std::string, std::string>;  // content by path

    // Packs the files, which are named by their path in the folder "bundles", and `made`, which lie nowhere.
    // The key scrambles the bundle of texts; clients find the store at the address `url`.
    BundleStore(const std::vector<std::pair<std::string, std::filesystem::path>>& files,
                std::string_view bundleKey, const std::string& url, const Files& made = {});

    // The "AssetBundle" of a reply: it tells the client where the list of packages is.
    const json::value& assetBundle() const { return m_assetBundle; }
    // The packages and their list, by file name.
    const std::map<std::string, std::string, std::less<>>& files() const { return m_files; }

private:
    json::value m_assetBundle;
    std::map<std::string, std::string, std::less<>> m_files;
};
