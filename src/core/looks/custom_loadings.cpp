/*
 * Keeps the server's list of loading pictures, fetches their files and picks one to show. Read
 * merges an announcement into the list and then deletes files that no remaining picture uses.
 * GetRandomLoadingCachedPath and CheckUndownloaded compare the list with the files on the device
 * and start downloads for what is missing. A picture's fileName ties the two together.
 */
#include "core/looks/custom_loadings.h"

#include "core/battle/random_generater.h"
#include "core/game_time.h"
#include "core/looks/image_downloader.h"
#include "engine/application.h"
#include "engine/files/files.h"
#include "net/server_time.h"
#include "player/user_data.h"
#include "player/user_info.h"
#include "player/user_options.h"

void CustomLoadings::Picture::Read(const JsonObject& json) {
    json.Read("srl", srl);
    json.Read("image_path", imagePath);
    // "a/b.png" gives "b.png". Without a slash, rfind gives npos, and adding 1 wraps to 0, so the
    // whole path is kept.
    fileName = imagePath.substr(imagePath.rfind('/') + 1);
    // An absent or unknown number leaves the type as it was; for a new picture that is None, which
    // is never drawn.
    if (const int code = json.Get("type", -1); code == 0 || code == 1) type = static_cast<LoadingType>(code);
    for (const auto& [key, date] : {std::pair("start_date", &startDate), std::pair("end_date", &endDate)}) {
        // An absent date keeps the one read earlier, since Read may update a known picture.
        if (json.Find(key)) *date = Util::GetGMTTime(json.Get(key, DateTime()));
    }
    json.Read("min_rank", minRank);
    json.Read("max_rank", maxRank);
}

bool CustomLoadings::Picture::IsFor(DateTime now, int level) const {
    // With minRank 10 and maxRank 0, levels from 10 upwards pass.
    return startDate <= now && now <= endDate && (minRank < 1 || level >= minRank) &&
           (maxRank < 1 || level <= maxRank);
}

void CustomLoadings::Picture::Download() const {
    const std::string& address = UserOptions::instance().customLoadingFIlePath;
    ImageDownloader::instance().DownloadImage(
        address + (address.ends_with('/') || imagePath.starts_with('/') ? "" : "/") + imagePath,
        cachedPath());
}

void CustomLoadings::Read(const JsonObject& packet) {
    // A missing or null member changes nothing, whereas an empty list goes on and removes all
    // pictures.
    if (!packet.Find("customLoading")) return;
    std::vector<Picture> pictures = m_pictures;  // as they were, when the list can't be read
    std::vector<std::uint64_t> listed;
    for (const json::value& element : packet.Object("customLoading").Array("upserted")) {
        const JsonObject json(element);
        const auto srl = json.Get("srl", std::uint64_t{0});
        auto picture = std::ranges::find(pictures, srl, &Picture::srl);
        // New pictures go to the end, which keeps the order of announcement; known ones are
        // updated in place.
        if (picture == pictures.end()) picture = pictures.emplace(pictures.end());
        picture->Read(json);
        // A picture whose file name is not plain stays unlisted and is dropped below, so its name
        // never becomes part of a path in the folder.
        if (engine::IsPlainName(picture->fileName)) listed.push_back(srl);
    }
    const DateTime now = Util::GetGMTTime(ServerTime::Now());
    std::erase_if(pictures, [&](const Picture& picture) {
        return picture.endDate <= now || std::ranges::find(listed, picture.srl) == listed.end();
    });
    // Nothing above has touched m_pictures, so an element that throws leaves the old list whole.
    m_pictures = std::move(pictures);

    // Gathered after the removal, so that the files of dropped pictures are not among the names to
    // keep.
    std::vector<std::string> names;
    for (const Picture& picture : m_pictures) names.push_back(picture.fileName);
    ImageDownloader::instance().DeleteUnusedFiles("loading", names);
}

std::string CustomLoadings::GetRandomLoadingCachedPath(LoadingType type) const {
    if (type == LoadingType::None || m_pictures.empty()) return {};
    const UserData* const player = UserData::Of();
    const DateTime now = Util::GetGMTTime(ServerTime::Now());
    std::vector<const Picture*> candidates;
    // Without a player the level counts as 0, which rules out pictures with a minRank of 1 or
    // more.
    for (const Picture& picture : m_pictures)
        if (picture.type == type && picture.IsFor(now, player ? player->info->level() : 0))
            candidates.push_back(&picture);
    if (candidates.empty()) return {};

    const int drawn = RandomGenerater::Next(0, static_cast<int>(candidates.size()), false);
    const Picture& picture = *candidates[static_cast<std::size_t>(drawn)];
    // The draw does not look at files, so a missing one is fetched for a later call and this call
    // returns nothing.
    if (engine::Application::instance().files().Exists(picture.cachedPath())) return picture.cachedPath();
    picture.Download();
    return {};
}

void CustomLoadings::CheckUndownloaded() const {
    const auto kept = engine::Application::instance().files().List("loading");
    if (kept.empty()) return;
    // Starts one download per call at most; further calls get to the next missing picture once
    // this one is there.
    for (const Picture& picture : m_pictures)
        if (std::ranges::find(kept, picture.fileName) == kept.end()) return picture.Download();
}
