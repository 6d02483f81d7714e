// The pictures of the server's events. They lie on the web in one folder, and on the device for as long as
// the server tells of their events.
#pragma once

#include "core/looks/image_downloader.h"

class CustomEventDownloader : public SceneSingleton<CustomEventDownloader> {
public:
    // Takes the web folder and the pictures that are in use there. Others are deleted from the device.
    void Init(const std::string& url, const std::vector<std::string>& imagePaths);
    // Answers none before Init, and for a picture that can't be had.
    void GetTexture(const std::string& imagePath, ImageDownloader::Completion answer) const;

private:
    std::string m_url;
};
