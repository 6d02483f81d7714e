// An application for tests: a clock of its own, a data folder that goes with it, the sample content.
#pragma once

#include <filesystem>

#include "engine/application.h"

class TestApplication : public engine::Application {
public:
    explicit TestApplication(std::vector<std::filesystem::path> contentFolders = {SOURCE_FOLDER "/sample"});
    ~TestApplication();

    // Steps frames of 1/50 second, the fixed step, or of another length.
    void Step(int frames = 1, double seconds = 0.02);
    // Steps until the condition holds; false when it doesn't within that many frames.
    bool StepUntil(const std::function<bool()>& condition, int frames = 500);

private:
    TestApplication(std::vector<std::filesystem::path> contentFolders, std::shared_ptr<double> now);
    std::shared_ptr<double> m_now;
};
