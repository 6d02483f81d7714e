// Has the device's download service fetch packages, which goes on while the client sleeps. Finished packages
// are used by this patch, or by the one at the next start. Without such a service nothing happens.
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
    // received: bytes of all packages together
    using OnProgress = std::function<void(std::int64_t received)>;

    // Starts the download. Messages of the service about another bundleVersion are ignored.
    BackgroundDownload(std::vector<Package> packages, std::string bundleVersion, OnProgress onProgress);
    ~BackgroundDownload();
    BackgroundDownload(const BackgroundDownload&) = delete;

    // Waits for a package and moves it to `file`; false when the package has to be downloaded in another way.
    engine::RoutineOf<bool> Take(std::size_t index, std::filesystem::path file);

private:
    void Hear(const std::string& message, bool isFinished);

    const std::vector<Package> m_packages;
    const std::string m_bundleVersion;
    const OnProgress m_onProgress;
    std::vector<std::int64_t> m_received;
    std::vector<bool> m_finished;
    std::future<json::value> m_answer;  // says whether the device has such a service
    bool m_isRunning = false;
    double m_heardAt = 0;
};
