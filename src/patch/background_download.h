// Lets the device's own service fetch packages, which goes on while the client sleeps. What it has left whole
// is there for this patch, or for that of the next start; without a service there is nothing.
#pragma once

#include <filesystem>
#include <functional>
#include <future>
#include <string>
#include <vector>

#include "core/json.h"
#include "engine/objects/routine.h"

class BackgroundDownload {
public:
    struct Package {
        std::string url;
        std::string fileName;
        std::int64_t size = 0;
    };
    using OnProgress = std::function<void(std::int64_t received)>;  // of all packages

    // Hands over what is to come. Bundles of another version than this are none of its.
    BackgroundDownload(std::vector<Package> packages, std::string bundleVersion, OnProgress onProgress);
    ~BackgroundDownload();
    BackgroundDownload(const BackgroundDownload&) = delete;

    // Moves a package to a file of one's own; false when it has to be fetched in another way.
    engine::RoutineOf<bool> Take(std::size_t index, std::filesystem::path file);

private:
    void Hear(const std::string& message, bool isFinished);

    const std::vector<Package> m_packages;
    const std::string m_bundleVersion;
    const OnProgress m_onProgress;
    std::vector<std::int64_t> m_received;
    std::vector<bool> m_finished;
    std::future<json::value> m_answer;  // whether there is such a service
    bool m_isRunning = false;
    double m_heardAt = 0;
};
