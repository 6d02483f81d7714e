// What belongs on the device: packages to download, the bundles that they unpack to, and the resources in
// those.
#pragma once

#include <filesystem>
#include <map>

#include "core/json.h"

// Where the server keeps the current list.
struct AssetBundleList {
    std::string url;
    std::string password;                             // deciphers the list; never logged or shown
    std::string comicBookNameList = "ImageList.txt";  // pictures to look at during a long download

    void Read(const JsonObject& json);
};

// An archive of resources.
struct AssetBundleInfo {
    std::int64_t fileSize = 0;
    std::vector<std::string> assets;  // resource paths without their ending
    bool encrypted = false;           // its head is scrambled

    void Read(const JsonObject& json);

    // For whom its resources are by their names: "Face/Hero01.jp", "Text/Rules@US", "Sound/Hail_KR". "UN" is
    // everybody; none without resources.
    std::string GetNation() const;
    std::string GetLanguage() const;
    std::string GetVoiceLanguage() const;
};

// What is downloaded in one piece: a zip archive of bundles.
struct AssetBundlePackage {
    static constexpr std::int64_t maxSize = 10 << 20;  // for whoever packs them

    int buildVersion = 0;  // 0: the list's
    int resourceVersion = 0;
    std::string nation, language, voiceLanguage;  // two letters, or "UN" for everybody
    int serial = 0;
    std::int64_t packageFileSize = 0;
    std::map<std::string, AssetBundleInfo> bundles;  // by file name
    std::optional<DateTime> openDate;

    void Read(const JsonObject& json);
    std::int64_t fileSize() const;  // once unpacked
    bool IsForNation() const;
    bool IsForPlayer() const;  // in this country, with these languages
};

// A file in the patch folder.
struct PatchFile {
    std::filesystem::path path;
    std::int64_t size = 0;
};

struct PatchPlan {
    std::vector<const AssetBundlePackage*> downloadList;
    std::vector<PatchFile> deleteList;

    std::int64_t BytesToReceive() const;
    std::int64_t BytesToWrite() const;
    std::int64_t BytesToDelete() const;
};

struct AssetBundleListInfo {
    std::string cdnPath;  // packages lie at this text followed by their name
    int buildVersion = 0;
    std::vector<AssetBundlePackage> packages;
    std::vector<AssetBundlePackage> seriesStoryPackages;  // each from its date on

    void Read(const JsonObject& json);
    void Clear() { packages.clear(); }  // the stories stay

    std::string GetPackageFileName(const AssetBundlePackage& package) const;
    // What the device lacks, and what it has too much. The greatest date stands for a full patch; with any
    // other only the stories of that date count, and nothing is deleted. The files go by their bundle's name.
    // The plan points into the list.
    PatchPlan UpateFileList(std::map<std::string, PatchFile> existingFiles, DateTime eventScriptDate) const;
    // The bundle that holds a resource; none without.
    std::string FineBundleNameByAssetName(std::string_view assetName) const;
    bool ExistSeriseStoryPackages(DateTime openDate) const;
};
