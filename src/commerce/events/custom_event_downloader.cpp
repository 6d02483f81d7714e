/*
 * Fetches the images of an event and keeps them as files in one folder, named after the last part
 * of their path. Init has to come before GetTexture, which answers with null while the URL is
 * empty.
 */
#include "commerce/events/custom_event_downloader.h"

#include "engine/files/files.h"

static constexpr std::string_view folder = "customEvent";

// Without a slash rfind gives npos, and adding 1 wraps to 0, so the whole path is the name.
static std::string NameOf(const std::string& imagePath) { return imagePath.substr(imagePath.rfind('/') + 1); }

void CustomEventDownloader::Init(const std::string& url, const std::vector<std::string>& imagePaths) {
    m_url = url;
    std::vector<std::string> names;
    for (const std::string& path : imagePaths) names.push_back(NameOf(path));
    ImageDownloader::instance().DeleteUnusedFiles(folder, names);
}

void CustomEventDownloader::GetTexture(const std::string& imagePath,
                                       ImageDownloader::Completion answer) const {
    const std::string name = NameOf(imagePath);
    if (m_url.empty() || !engine::IsPlainName(name)) return answer(nullptr);
    ImageDownloader::instance().LoadOrDownloadTexture(m_url + "/" + imagePath,
                                                      std::string(folder) + "/" + name, std::move(answer));
}
