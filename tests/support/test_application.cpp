#include "support/test_application.h"

#include <unistd.h>

namespace {

std::filesystem::path NewFolder() {
    static int count = 0;
    const auto folder = std::filesystem::temp_directory_path() /
                        ("client-test-" + std::to_string(getpid()) + "-" + std::to_string(++count));
    std::filesystem::create_directories(folder);
    return folder;
}

}  // namespace

TestApplication::TestApplication(std::vector<std::filesystem::path> contentFolders)
    : TestApplication(std::move(contentFolders), std::make_shared<double>(0)) {}

TestApplication::TestApplication(std::vector<std::filesystem::path> contentFolders,
                                 std::shared_ptr<double> now)
    : Application({NewFolder(), std::move(contentFolders), [now] { return *now; }}), m_now(std::move(now)) {}

TestApplication::~TestApplication() {
    std::error_code ignored;
    std::filesystem::remove_all(dataFolder(), ignored);
}

void TestApplication::Step(int frames, double seconds) {
    for (int i = 0; i < frames; ++i) {
        *m_now += seconds;
        Frame();
    }
}

bool TestApplication::StepUntil(const std::function<bool()>& condition, int frames) {
    for (int i = 0; i < frames && !condition(); ++i) Step();
    return condition();
}
