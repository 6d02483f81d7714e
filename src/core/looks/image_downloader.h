// Pictures from the web, kept as files in the persistent folder and, until the next change of scene, in
// memory. A path is a name below that folder ("loading/spring.png"); with an empty one nothing is kept.
#pragma once

#include "core/singleton.h"
#include "engine/drawing/texture.h"
#include "engine/objects/callback.h"

class ImageDownloader : public Singleton<ImageDownloader> {
public:
    using Completion = engine::Callback<void(std::shared_ptr<engine::Texture>)>;

    // Hands over a stored picture at once, or downloads it; the callback gets none when no picture can be
    // had.
    void LoadOrDownloadTexture(const std::string& url, const std::string& cachedPath, Completion callback);
    void LoadTexture(const std::string& cachedPath, const Completion& callback) {
        callback(Find(cachedPath));
    }
    // Downloads a picture without handing it over; the callback gets none in any case.
    void DownloadImage(const std::string& url, const std::string& cachedPath, Completion callback = nullptr);

    // Deletes what else lies in the folder. Letter case counts for nothing.
    void DeleteUnusedFiles(std::string_view folderName, std::span<const std::string> exceptFiles);
    // Forgets the pictures in memory; who shows one keeps it.
    void Clear() { m_textures.clear(); }

private:
    std::shared_ptr<engine::Texture> Find(const std::string& cachedPath);
    engine::Routine Download(std::string url, std::string cachedPath, bool onlyDownload, Completion callback);
    engine::RoutineOf<std::optional<std::string>> Fetch(std::string url);

    std::unordered_map<std::string, std::shared_ptr<engine::Texture>> m_textures;  // by path
};
