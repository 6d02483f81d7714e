#include <gtest/gtest.h>

#include "core/texts/localization.h"
#include "engine/log.h"
#include "support/middle_of_month.h"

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

// Feasts, sales and bonuses hold on some days and hours only. So all tests play on the same day: in the
// middle of a week and of a month, unless DAY="2026-12-31 23:50" names another.
int main(int argc, char** argv) {
    const char* const day = std::getenv("DAY");
    BeginUtcAt(DateTime::Parse(day ? day : MiddleOfMonth::day).value());
    // Time limits and Control-C end the tests; a client would only be told to quit.
    ::setenv("SDL_NO_SIGNAL_HANDLERS", "1", 1);
    testing::InitGoogleTest(&argc, argv);
    testing::UnitTest::GetInstance()->listeners().Append(new ErrorListener);
    return RUN_ALL_TESTS();
}
