/*
 * Gets pictures from memory, then from stored files, then from the web. Find covers the first two,
 * and Download runs as a routine over several frames for the third, with Fetch making the tries.
 * Only data that can be decoded as a picture is stored.
 */
#include "core/looks/image_downloader.h"

#include "engine/application.h"
#include "engine/drawing/text.h"
#include "engine/files/files.h"
#include "engine/web/web.h"

using namespace engine;

namespace {

const Files& Kept() { return Application::instance().files(); }

}  // namespace

std::shared_ptr<Texture> ImageDownloader::Find(const std::string& cachedPath) {
    if (const auto known = m_textures.find(cachedPath); known != m_textures.end()) return known->second;
    const auto file = Kept().Read(cachedPath);
    const auto pixels = file ? Pixels::Decode(*file) : nullptr;
    // DownloadImage only asks whether the file exists, so a damaged one left here would block its
    // own replacement.
    if (file && !pixels) Kept().Delete(cachedPath);  // the next download replaces a damaged picture
    if (!pixels) return nullptr;
    return m_textures[cachedPath] = std::make_shared<Texture>(std::move(*pixels));
}

void ImageDownloader::LoadOrDownloadTexture(const std::string& url, const std::string& cachedPath,
                                            Completion callback) {
    // A stored picture reaches the callback before this method returns, a downloaded one later.
    if (auto texture = Find(cachedPath)) return callback(std::move(texture));
    StartRoutine(Download(url, cachedPath, false, std::move(callback)));
}

void ImageDownloader::DownloadImage(const std::string& url, const std::string& cachedPath,
                                    Completion callback) {
    if (Kept().Exists(cachedPath)) return callback(nullptr);
    StartRoutine(Download(url, cachedPath, true, std::move(callback)));
}

// The parameters are taken by value because the routine outlives the call, and references to the
// caller's strings could dangle after the first wait.
Routine ImageDownloader::Download(std::string url, std::string cachedPath, bool onlyDownload,
                                  Completion callback) {
    const auto file = co_await Fetch(url);
    const auto pixels = file ? Pixels::Decode(*file) : nullptr;
    std::shared_ptr<Texture> texture;
    if (pixels) {
        // The bytes are stored as they came, not encoded anew. If that fails, the picture is still
        // handed over.
        if (!cachedPath.empty() && !Kept().Write(cachedPath, *file)) LogWarning("can't keep " + cachedPath);
        if (!onlyDownload) texture = std::make_shared<Texture>(std::move(*pixels));
        // When two downloads of one path overlap, the first texture stays in the table and the
        // second goes to its own callback only.
        if (texture && !cachedPath.empty()) m_textures.emplace(cachedPath, texture);
    }
    callback(texture);
}

// Tries three times. A try ends when nothing has come for 15 seconds, however long it has run.
RoutineOf<std::optional<std::string>> ImageDownloader::Fetch(std::string url) {
    for (int tries = 0; tries < 3; ++tries) {
        WebCall call = Application::instance().web().Send({.url = url});
        std::uint64_t received = 0;
        for (float silence = 0; !call.IsDone() && silence < 15;) {
            co_await NextFrame();
            // Any new bytes set the silence back to 0, so a slow download may go on as long as
            // something keeps arriving.
            silence = call.received() > received ? 0 : silence + Application::instance().time().unscaledDelta;
            received = call.received();
        }
        if (call.IsDone() && call.answer().result == WebResult::ok) co_return std::move(call.answer().body);
        // A call that is done but failed comes here too, and the next try starts at once.
        call.Abort();
    }
    co_return std::nullopt;
}

// The names to keep are compared with those that List gives, so they must be written the same way,
// without the folder. An empty list clears out everything listed. Textures already in memory stay.
void ImageDownloader::DeleteUnusedFiles(std::string_view folderName,
                                        std::span<const std::string> exceptFiles) {
    for (const std::string& name : Kept().List(folderName)) {
        const bool isUsed = std::ranges::any_of(
            exceptFiles, [&](const std::string& used) { return text::EqualsIgnoreCase(used, name); });
        if (!isUsed) Kept().Delete(std::string(folderName) + "/" + name);
    }
}
