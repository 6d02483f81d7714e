// Pictures for the loading screen that the server announces for a time and for players of some levels. They
// are downloaded ahead and shown once they are there.
#pragma once

#include "core/json.h"

class CustomLoadings {
public:
    enum class LoadingType { Event, Product, None };

    struct Picture {
        std::uint64_t srl = 0;
        std::string imagePath;  // below the address of all such pictures
        std::string fileName;   // the path's last part, under which the picture is kept
        LoadingType type = LoadingType::None;
        DateTime startDate, endDate;   // both included
        int minRank = 0, maxRank = 0;  // below 1: without limit

        void Read(const JsonObject& json);
        bool IsFor(DateTime now, int level) const;
        std::string cachedPath() const { return "loading/" + fileName; }
        void Download() const;
    };

    // The server's list is complete: what it leaves out is forgotten and its file deleted.
    void Read(const JsonObject& packet);
    // A picture that is here, chosen by chance; empty when there is none, or when the chosen one only begins
    // to be downloaded.
    std::string GetRandomLoadingCachedPath(LoadingType type) const;
    // Begins to download the first picture that is missing, if the device has any of these pictures.
    void CheckUndownloaded() const;

    const std::vector<Picture>& pictures() const { return m_pictures; }

private:
    std::vector<Picture> m_pictures;  // in the order of their announcement
};
