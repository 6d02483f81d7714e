/*
 * Packs files into bundles and bundles into packages, zips within zips, and publishes a list of
 * them. The constructor sorts the files by their first two folders, then builds each package along
 * with its entry in the list. Last, the list is compressed and enciphered, and m_assetBundle gets
 * its path and password. The packages and the list lie in m_files under their names. Bundle and
 * list names contain a hash of the content, so changed content comes under a new name.
 */
#include "server/bundle_store.h"

#include "core/gzip.h"
#include "engine/files/archive.h"
#include "engine/files/crypto.h"
#include "engine/files/files.h"
#include "patch/asset_bundle_list.h"
#include "patch/patcher_util.h"

namespace {

using Files = BundleStore::Files;

// The name of a file: sixteen letters that change with its content.
std::string NameOf(std::string_view content) {
    std::string name;
    // Writes the hash from its lowest digit up and fills with zeros: 0x2f becomes "f2" and
    // fourteen zeros. The standard promises equal results of std::hash only within one run of the
    // program.
    for (std::uint64_t hash = std::hash<std::string_view>()(content); name.size() < 16; hash >>= 4)
        name += "0123456789abcdef"[hash & 15];
    return name;
}

std::string Zip(const Files& files) { return engine::PackZip({files.begin(), files.end()}); }

std::string Encipher(std::string_view bytes, const std::string& password) {
    std::string file;
    // The length goes in front, lowest byte first: 300 is written as 44, 1 and six zeros. Padding
    // with zeros doesn't show where the content ends, so a reader needs it.
    for (int i = 0; i < 8; ++i) file += static_cast<char>(bytes.size() >> (8 * i));
    // Sixteen characters are just the block size of AES, which the vector must have. It follows in
    // plain form, as deciphering needs it.
    const std::string vector = NameOf(bytes);
    return file + vector +
           engine::Encipher(engine::Cipher::aesCbc, engine::Padding::zeros, password, vector, bytes).value();
}

// Splits the first folder off a path.
std::pair<std::string, std::string> TakeFolder(const std::string& path) {
    // "a/b/c.png" gives "a" and "b/c.png". A path without a folder throws.
    const std::size_t end = path.find('/');
    if (end == path.npos) throw std::runtime_error(path + " lies in no folder of a bundle");
    return {path.substr(0, end), path.substr(end + 1)};
}

}  // namespace

BundleStore::BundleStore(const std::vector<std::pair<std::string, std::filesystem::path>>& files,
                         std::string_view bundleKey, const std::string& url, const Files& made) {
    std::map<std::string, std::map<std::string, Files>> packages;
    const auto pack = [&](const std::string& path, std::string content) {
        // The first folder is the package, the second the bundle: "a/b/c/d.png" is kept in package
        // a, bundle b, as "c/d.png".
        const auto [package, inPackage] = TakeFolder(path);
        const auto [bundle, inBundle] = TakeFolder(inPackage);
        packages[package][bundle][inBundle] = std::move(content);
    };
    // A file that can't be read goes in empty. The made files come second, so they replace files
    // with the same path.
    for (const auto& [path, file] : files) pack(path, engine::ReadFile(file).value_or(""));
    for (const auto& [path, content] : made) pack(path, content);

    AssetBundleListInfo list;
    list.buildVersion = 1;
    json::array always, stories;
    for (const auto& [folder, bundles] : packages) {
        AssetBundlePackage package;
        package.openDate = DateTime::Parse(folder);
        // A folder whose name reads as a date is a story package that opens then; the rest go to
        // the other list. Serials count from 0 in each list separately.
        json::array& published = package.openDate ? stories : always;
        package.serial = static_cast<int>(published.size());
        json::object infos;
        Files packed;
        for (const auto& [bundle, content] : bundles) {
            AssetBundleInfo info;
            std::string all;
            for (const auto& [path, bytes] : content) {
                // The path goes into the hash too, so renaming a file also changes the bundle's
                // name. The map's sorted order keeps the hash independent of the order of the
                // input.
                all += path + bytes;
                info.assets.push_back(path.substr(0, path.rfind('.')));
            }
            package.nation = info.GetNation();
            package.language = info.GetLanguage();
            package.voiceLanguage = info.GetVoiceLanguage();
            const std::string name = bundle + "_" + NameOf(all);
            // A reference into packed, so the encryption below changes the bytes that go into the
            // package. It has to come before fileSize is taken and before packed is zipped.
            std::string& bytes = packed[name] = Zip(content);
            info.encrypted =
                std::ranges::find(info.assets, "Assets/Resources/Localization") != info.assets.end();
            if (info.encrypted) BundleCrypto::Crypt(bytes, bundleKey);
            infos[name] = {{"fileSize", bytes.size()},
                           {"assets", json::value_from(info.assets)},
                           {"encrypted", info.encrypted}};
        }
        // The file name is asked for only now, when the loop has filled in the package's nation
        // and languages.
        const std::string& file = m_files[list.GetPackageFileName(package)] = Zip(packed);
        published.push_back({{"serial", package.serial},
                             {"nation", package.nation},
                             {"language", package.language},
                             {"voiceLanguage", package.voiceLanguage},
                             {"openDate", package.openDate ? folder : ""},
                             {"packageFileSize", file.size()},
                             {"bundles", std::move(infos)}});
    }
    const std::string text = GzipCompress(ToJson(json::object{{"cdnPath", url},
                                                              {"buildVersion", list.buildVersion},
                                                              {"packages", std::move(always)},
                                                              {"seriesStoryPackages", std::move(stories)}}));
    const std::string name = "version_" + NameOf(text) + ".json";
    // The password depends on the list and the key, so it changes with either of them.
    const std::string password = NameOf(text + std::string(bundleKey));
    m_files[name] = Encipher(text, password);
    m_assetBundle = {{"path", url + name}, {"password", password}};
}
