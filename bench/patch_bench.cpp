// A patch of 2,000 files in 200 MB. What counts is the longest frame, which must leave room for 60 in a
// second, and the memory: no package is held whole.
#include <benchmark/benchmark.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>
#include <random>
#include <thread>

#include "core/resource_manager.h"
#include "engine/application.h"
#include "engine/files/files.h"
#include "engine/objects/template.h"
#include "engine/web/local_server.h"
#include "patch/patch_processor.h"
#include "server/bundle_store.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_2buttons.h"

namespace {

namespace fs = std::filesystem;

// The delivery network, in a process of its own, whose memory is not the client's.
class Network {
public:
    // The child process never comes back from Serve, so what follows runs in the client alone. The
    // parent closes its copy of the writing end, or the reading below would never end if the child
    // died early. The line that it waits for arrives only when the server is ready.
    explicit Network(const fs::path& folder) {
        int ends[2];
        if (::pipe(ends) != 0) std::abort();
        m_process = ::fork();
        if (m_process == 0) Serve(folder, ends[1]);
        ::close(ends[1]);
        std::string told;
        for (char letter; ::read(ends[0], &letter, 1) == 1 && letter != '\n';) told += letter;
        ::close(ends[0]);
        assetBundle = ParseJson(told);
    }
    // The server waits for ever and has to be killed; waiting for it afterwards leaves no dead
    // process behind.
    ~Network() {
        ::kill(m_process, SIGKILL);
        ::waitpid(m_process, nullptr, 0);
    }
    json::value assetBundle;

private:
    [[noreturn]] static void Serve(const fs::path& folder, int end) {
        std::vector<std::pair<std::string, fs::path>> files;
        // Without a seed the generator yields the same bytes in each run, and random bytes hardly
        // shrink when packed.
        std::mt19937 random;
        for (int i = 0; i < 2000; ++i) {
            std::string bytes(100'000, '\0');
            for (char& byte : bytes) byte = static_cast<char>(random());
            // A hundred files to a package, 20 packages in all: file 250 is package2/250/file.bin.
            files.emplace_back("package" + std::to_string(i / 100) + "/" + std::to_string(i) + "/file.bin",
                               folder / std::to_string(i));
            if (!engine::WriteFile(files.back().second, bytes)) std::abort();
        }
        // Store and server need each other: the list of bundles contains the server's address, and
        // the server answers from the store. The store therefore starts empty and is filled once
        // the address is known, before the client is told of it.
        std::optional<BundleStore> store;
        const engine::LocalServer server([&](const engine::ServerRequest& request) {
            return engine::ServerResponse{.body = store->files().find(request.path.substr(1))->second};
        });
        store.emplace(files, "", server.url() + "/");
        // The line break is the sign at which the client stops reading.
        const std::string told = ToJson(store->assetBundle()) + "\n";
        if (::write(end, told.data(), told.size()) < 0) std::abort();
        while (true) ::pause();
    }

    pid_t m_process;
};

struct Starter : engine::Component {
    engine::Routine Run(bool& isDone) {
        BasePatchProcessor& processor = ResourceManager::instance().patchProcessor();
        // The download starts only if the list could be built. isDone is a reference, so the
        // caller's variable must live as long as the routine.
        isDone = co_await processor.BuildAssetBundleList() &&
                 co_await processor.DownloadAssetBundles(DateTime::MaxValue);
    }
};

// The highest use of memory since the peak was forgotten, in megabytes.
double PeakMemory() {
    std::ifstream status("/proc/self/status");
    for (std::string line; std::getline(status, line);)
        if (line.starts_with("VmHWM:")) return std::stod(line.substr(6)) / 1024;
    return 0;
}

void Patch(benchmark::State& state) {
    using Milliseconds = std::chrono::duration<double, std::milli>;
    const auto now = std::chrono::steady_clock::now;
    const fs::path folder = fs::temp_directory_path() / ("patch-bench-" + std::to_string(::getpid()));
    const Network network(folder / "served");
    double longestFrame = 0, memory = 0;
    for (auto _ : state) {
        // Files of an earlier round would spare the client the download.
        fs::remove_all(folder / "client");
        engine::Application app{{folder / "client", {SOURCE_FOLDER "/sample"}, {}}};
        Util::InstantiateOn(app.templates().Load("Prefabs/UI/Root"), nullptr);
        ResourceManager::instance().patchProcessor().SetAssetBundleList(network.assetBundle);
        app.Frame();
        // Writing 5 makes Linux set the peak back to the present use. The stream is a temporary,
        // so the write is done before the next line reads the peak.
        std::ofstream("/proc/self/clear_refs") << 5;
        const double before = PeakMemory();
        bool isDone = false;
        auto* const starter = app.stage().Create("starter")->Add<Starter>();
        starter->StartRoutine(starter->Run(isDone));
        while (!isDone) {
            const auto begin = now();
            app.Frame();
            const auto taken = now() - begin;
            longestFrame = std::max(longestFrame, Milliseconds(taken).count());
            // Sleeps for the rest of a 60th of a second. After a longer frame the rest is negative
            // and the call returns at once.
            std::this_thread::sleep_for(std::chrono::microseconds(16'667) - taken);
            // Nobody is there to answer the questions of the patch, so each popup gets a yes.
            if (auto* const popup = app.stage().FindComponent<PanelPopup2Buttons>()) popup->ClickYes();
        }
        memory = std::max(memory, PeakMemory() - before);
    }
    fs::remove_all(folder);
    state.counters["longest frame (ms)"] = longestFrame;
    state.counters["memory (MB)"] = memory;
}
BENCHMARK(Patch)->Unit(benchmark::kSecond)->Iterations(1)->UseRealTime();

}  // namespace
