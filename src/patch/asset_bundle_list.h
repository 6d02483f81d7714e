// The bundle list says what belongs on the device: packages to download, the bundles in them, and the
// resources in those.
#pragma once

#include <filesystem>
#include <map>

#include "core/json.h"

// Where the server keeps the current bundle list.
struct AssetBundleList {
    std::string url;
    std::string password;  // decrypts the list; never logged or shown
    // The file that lists the comic's pages, which are shown during a long download.
    std::string comicBookNameList = "ImageList.txt";

    void Read(const JsonObject& json);
};

// A bundle is an archive of resources.
struct AssetBundleInfo {
    std::int64_t fileSize = 0;
    std::vector<std::string> assets;  // resource paths without their extension
    bool encrypted = false;           // the first bytes of the bundle are scrambled

    void Read(const JsonObject& json);

    // The country or language that the bundle is for, by the names of its resources: "Face/Hero01.jp",
    // "Text/Rules@US", "Sound/Hail_KR". "UN" is for everybody; empty without resources.
    std::string GetNation() const;
    std::string GetLanguage() const;
    std::string GetVoiceLanguage() const;
};

// A package is a zip archive of bundles that is downloaded in one piece.
struct AssetBundlePackage {
    static constexpr std::int64_t maxSize = 10 << 20;  // a limit for the tool that packs them

    int buildVersion = 0;  // 0: the same as the list's
    int resourceVersion = 0;
    std::string nation, language, voiceLanguage;  // two letters, or "UN" for everybody
    int serial = 0;
    std::int64_t packageFileSize = 0;
    std::map<std::string, AssetBundleInfo> bundles;  // by file name
    std::optional<DateTime> openDate;

    void Read(const JsonObject& json);
    std::int64_t fileSize() const;  // the size of the unpacked bundles
    bool IsForNation() const;
    bool IsForPlayer() const;  // fits the player's country and languages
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
    std::string cdnPath;  // a package's address is cdnPath followed by its file name
    int buildVersion = 0;
    std::vector<AssetBundlePackage> packages;
    // Packages that are only offered from their openDate on.
    std::vector<AssetBundlePackage> seriesStoryPackages;

    void Read(const JsonObject& json);
    void Clear() { packages.clear(); }  // seriesStoryPackages stay

    std::string GetPackageFileName(const AssetBundlePackage& package) const;
    // Compares the files on the device, by bundle name, with the list. DateTime::MaxValue stands for a full
    // patch; with any other date only the story packages of that date count, and nothing is deleted. The plan
    // points into this list.
    PatchPlan UpateFileList(std::map<std::string, PatchFile> existingFiles, DateTime eventScriptDate) const;
    // The name of the bundle that holds a resource; empty when there is none.
    std::string FineBundleNameByAssetName(std::string_view assetName) const;
    bool ExistSeriseStoryPackages(DateTime openDate) const;
};
