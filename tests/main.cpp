#include <gtest/gtest.h>

#include "core/texts/localization.h"
#include "engine/log.h"

// The graphics driver's own leaks stay readable when it is not unloaded; ours are still found.
extern "C" int dlclose(void*) { return 0; }

namespace {

// An error in the log that no test expected is a failure. Each test begins without the language that an
// earlier one has chosen.
class ErrorListener : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        m_before = engine::ErrorCount();
        Localization::Clear();
    }
    void OnTestEnd(const testing::TestInfo& test) override {
        if (engine::ErrorCount() != m_before) ADD_FAILURE() << test.name() << " logged an error";
    }
    int m_before = 0;
};

}  // namespace

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    testing::UnitTest::GetInstance()->listeners().Append(new ErrorListener);
    return RUN_ALL_TESTS();
}
