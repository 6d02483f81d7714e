/*
 * Checks that the tutorial guide holds back until it has been shown in full, and starts anew each
 * time it is shown.
 */
#include "ui/navigation/ui_directing_lift_time.h"

#include <gtest/gtest.h>

#include "core/looks/prefabs_lib.h"
#include "sample_data.h"
#include "support/test_application.h"
#include "ui/construction.h"

TEST(UIDirectingLiftTime, HoldsBackUntilAllIsShown) {
    const SampleData data;
    TestApplication app;
    app.MakeUIRoot();
    engine::Object& guide =
        *Util::InstantiateOnUIRoot(PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/TutorialGuide"));
    const engine::Object* const text = guide.Find("Popup/Text");
    app.Step(5);
    // Asked about the text, which lies deeper in the guide; the wait covers the parts inside as
    // well.
    EXPECT_FALSE(UIDirectingLiftTime::IsDone(text));
    EXPECT_TRUE(app.StepUntil([&] { return UIDirectingLiftTime::IsDone(text); }, 30));
    guide.SetActive(false);
    guide.SetActive(true);
    EXPECT_FALSE(UIDirectingLiftTime::IsDone(&guide)) << "a shown guide begins again";
    // Without an object there is nothing to wait for.
    EXPECT_TRUE(UIDirectingLiftTime::IsDone(nullptr));
}
