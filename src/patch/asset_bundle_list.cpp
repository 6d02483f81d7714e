/*
 * Reads the bundle list from JSON and works out what the device has to download and delete. The
 * Read methods fill the packages and their bundles and throw on entries that cannot be used;
 * IsForNation and IsForPlayer then choose packages by country and languages. UpateFileList
 * compares these with the files on the device and gives a PatchPlan, whose byte sums cover the
 * transfer, the unpacked files and the deletions. The plan holds pointers to packages, so the list
 * must outlive it and must not be read again or cleared while it is in use.
 */
#include "patch/asset_bundle_list.h"

#include "core/texts/format.h"
#include "core/texts/languages.h"
#include "core/texts/localization.h"
#include "engine/drawing/text.h"
#include "engine/log.h"
#include "net/server_time.h"
#include "patch/patcher_util.h"
#include "player/user_options.h"

namespace {

// An empty code is not the same as "UN": a package that names no country fits no player who has
// one.
bool Fits(std::string_view code, std::string_view players) {
    return text::EqualsIgnoreCase(code, players) || text::EqualsIgnoreCase(code, "UN");
}

// The code of the country or language that resources are for: their names end with the mark and two letters.
std::string CodeOf(const std::vector<std::string>& assets, char mark,
                   std::initializer_list<std::string_view> codes) {
    std::string code;
    for (const std::string& asset : assets) {
        // The shorter of 3 and the length is taken, so that a very short name does not make the
        // start of the substring wrap around.
        const std::string end =
            text::ToUpper(asset.substr(asset.size() - std::min<std::size_t>(asset.size(), 3)));
        // Case does not matter: with the mark '.', "Face/Hero01.jp" ends in ".JP" and gives "JP".
        // An ending that is not among the codes counts as "UN".
        const bool isKnown = end.size() == 3 && end[0] == mark &&
                             std::ranges::find(codes, std::string_view(end).substr(1)) != codes.end();
        const std::string own = isKnown ? end.substr(1) : "UN";
        // Resources that disagree are logged and the last change wins: ".jp" followed by a name
        // without a code ends as "UN". Without resources the result stays empty.
        if (own == code) continue;
        if (!code.empty())
            engine::LogError(Format("Asset bundle contains different local resources. {0}, {1}", code, own));
        code = own;
    }
    return code;
}

template <class List, class Size>
std::int64_t Sum(const List& list, Size size) {
    std::int64_t sum = 0;
    // std::invoke lets the size be a lambda, a data member or a method, and the elements be
    // objects or pointers to them.
    for (const auto& element : list) sum += std::invoke(size, element);
    return sum;
}

// Removes a package's files from the map when the device has them all with the right size.
bool TakeComplete(const AssetBundlePackage& package, std::map<std::string, PatchFile>& files) {
    for (const auto& [name, bundle] : package.bundles) {
        const auto file = files.find(name);
        // Files found before the missing one are already gone from the map when this returns
        // false; the others stay in it and are judged again by UpateFileList. A package without
        // bundles counts as complete.
        if (file == files.end() || file->second.size != bundle.fileSize) return false;
        files.erase(file);
    }
    return true;
}

// Bundle lists come from other tools, which write a password of digits as a number, and true in several ways.
std::string TextOf(const JsonObject& json, std::string_view key) {
    // A number 1234 becomes "1234" and true becomes "true"; a missing key gives an empty text.
    const json::value* const value = json.Find(key);
    return !value ? "" : value->is_string() ? std::string(value->get_string()) : ToJson(*value);
}
bool IsTrue(const JsonObject& json, std::string_view key) {
    // So 1, "1", true and "True" count as true, while 0, "0", "False" and a missing key do not.
    const std::string told = TextOf(json, key);
    return !told.empty() && told != "0" && !text::EqualsIgnoreCase(told, "false");
}

}  // namespace

void AssetBundleList::Read(const JsonObject& json) {
    json.Read("path", url);
    if (url.empty()) throw JsonError("the bundle list lies nowhere");
    password = TextOf(json, "password");
    // An empty or missing name leaves the default in place.
    if (const auto name = json.Get("comicBookNameList", ""); !name.empty()) comicBookNameList = name;
}

void AssetBundleInfo::Read(const JsonObject& json) {
    json.Read("fileSize", fileSize);
    json.Read("assets", assets);
    encrypted = IsTrue(json, "encrypted");
}

std::string AssetBundleInfo::GetNation() const { return CodeOf(assets, '.', {"KR", "JP", "TW", "CN", "GL"}); }
std::string AssetBundleInfo::GetLanguage() const {
    return CodeOf(assets, '@', {"KR", "JP", "TW", "CN", "US", "GC"});
}
std::string AssetBundleInfo::GetVoiceLanguage() const {
    return CodeOf(assets, '_', {"KR", "JP", "TW", "CN", "US"});
}

void AssetBundlePackage::Read(const JsonObject& json) {
    json.Read("buildVersion", buildVersion);
    json.Read("resourceVersion", resourceVersion);
    nation = TextOf(json, "nation");
    language = TextOf(json, "language");
    voiceLanguage = TextOf(json, "voiceLanguage");
    json.Read("serial", serial);
    json.Read("packageFileSize", packageFileSize);
    openDate = DateTime::Parse(json.Get("openDate", ""));
    for (const auto& [name, bundle] : json.Object("bundles").members()) {
        // The name becomes a path in the patch folder later, so one that yields no path stops the
        // reading before the bundle is stored.
        if (PatcherUtil::GetLocalFilePath(name).empty()) throw JsonError("a bundle's name is no file name");
        ReadJson(bundle, bundles[name]);
    }
}

std::int64_t AssetBundlePackage::fileSize() const {
    return Sum(bundles, [](const auto& bundle) { return bundle.second.fileSize; });
}

bool AssetBundlePackage::IsForNation() const { return Fits(nation, Util::GetCountryCodeTo2letter()); }

bool AssetBundlePackage::IsForPlayer() const {
    // Text and voice languages are player settings of their own, so each is compared with its own
    // code, and all three must fit.
    return IsForNation() && Fits(language, Util::GetLocaleTo2letter(Localization::language())) &&
           Fits(voiceLanguage, Util::GetLocaleTo2letter(UserOptions::instance().voiceLanguage()));
}

std::int64_t PatchPlan::BytesToReceive() const {
    return Sum(downloadList, &AssetBundlePackage::packageFileSize);
}
std::int64_t PatchPlan::BytesToWrite() const { return Sum(downloadList, &AssetBundlePackage::fileSize); }
std::int64_t PatchPlan::BytesToDelete() const { return Sum(deleteList, &PatchFile::size); }

void AssetBundleListInfo::Read(const JsonObject& json) {
    json.Read("cdnPath", cdnPath);
    json.Read("buildVersion", buildVersion);
    json.Read("packages", packages);
    json.Read("seriesStoryPackages", seriesStoryPackages);
}

std::string AssetBundleListInfo::GetPackageFileName(const AssetBundlePackage& package) const {
    // A package without a build version takes the list's: with 12 in the list, resource version 3,
    // serial 5 and "UN" throughout, the name is "12_3_5_UN_UN_UN.ab". An open date adds a part
    // before the serial. The result has to match the server's file name exactly.
    std::string name = Format("{0}_{1}_", package.buildVersion ? package.buildVersion : buildVersion,
                              package.resourceVersion);
    if (package.openDate) name += package.openDate->ToString("yyyyMMddhhmm") + "_";
    return name + Format("{0}_{1}_{2}_{3}.ab", package.serial, package.nation, package.language,
                         package.voiceLanguage);
}

PatchPlan AssetBundleListInfo::UpateFileList(std::map<std::string, PatchFile> existingFiles,
                                             DateTime eventScriptDate) const {
    const bool isFull = eventScriptDate == DateTime::MaxValue;
    PatchPlan plan;
    // existingFiles is this method's own copy, so taking complete packages out of it does not
    // touch the caller's map. What remains afterwards are the files that still need a decision.
    const auto addIncomplete = [&](const AssetBundlePackage& package) {
        if (package.IsForPlayer() && !TakeComplete(package, existingFiles))
            plan.downloadList.push_back(&package);
    };
    if (isFull) std::ranges::for_each(packages, addIncomplete);
    for (const AssetBundlePackage& story : seriesStoryPackages) {
        // A story package without a real date is not offered for download.
        if (!story.openDate || story.openDate == DateTime::MinValue) continue;
        // A full patch takes every story that has opened by the server's clock; otherwise the date
        // must match exactly.
        if (isFull ? *story.openDate <= ServerTime::Now() : *story.openDate == eventScriptDate)
            addIncomplete(story);
    }
    // A list without packages is broken: the downloaded files stay.
    if (!isFull || packages.empty()) return plan;

    // The first package with a bundle counts.
    std::unordered_map<std::string_view, const AssetBundlePackage*> packageOf;
    // The ordinary packages come first, and try_emplace keeps the first entry, so they win over
    // story packages with the same bundle.
    for (const auto* list : {&packages, &seriesStoryPackages}) {
        for (const AssetBundlePackage& package : *list) {
            // The country alone decides here, not the languages: intact files for a language the
            // player does not use now are kept. Files of stories that are not open yet are known
            // as well and stay.
            if (!package.IsForNation()) continue;
            for (const auto& bundle : package.bundles) packageOf.try_emplace(bundle.first, &package);
        }
    }
    for (const auto& [name, file] : existingFiles) {
        const auto found = packageOf.find(name);
        if (found != packageOf.end()) {
            const AssetBundlePackage& package = *found->second;
            // A file of the right size stays even if its package is to be downloaded. With 100
            // bytes on the device and 120 in the list, the package is fetched and the old file
            // deleted; a file that no package names is just deleted.
            if (package.bundles.at(name).fileSize == file.size) continue;
            // Several outdated files may belong to one package, which must be in the plan once.
            if (std::ranges::find(plan.downloadList, &package) == plan.downloadList.end())
                plan.downloadList.push_back(&package);
        }
        // This may be the old version of a bundle that is about to arrive, so deleting has to come
        // before the new file takes its name.
        plan.deleteList.push_back(file);
    }
    return plan;
}

std::string AssetBundleListInfo::FineBundleNameByAssetName(std::string_view assetName) const {
    // The name must match exactly, case included, and the first bundle found wins. Each call
    // searches the lists from the start.
    for (const auto* list : {&packages, &seriesStoryPackages})
        for (const AssetBundlePackage& package : *list)
            for (const auto& [name, bundle] : package.bundles)
                if (std::ranges::find(bundle.assets, assetName) != bundle.assets.end()) return name;
    return {};
}

bool AssetBundleListInfo::ExistSeriseStoryPackages(DateTime openDate) const {
    return std::ranges::any_of(seriesStoryPackages, [&](const AssetBundlePackage& package) {
        // A package without a date equals no date, so it is not found here.
        return package.openDate == openDate && package.IsForPlayer();
    });
}
