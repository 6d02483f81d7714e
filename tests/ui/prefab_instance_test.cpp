#include "ui/prefab_instance.h"

#include <gtest/gtest.h>

#include "engine/objects/template.h"
#include "engine/widgets/widget.h"
#include "support/test_application.h"

TEST(PrefabInstance, MovesItsWidgetsTogether) {
    TestApplication app;
    const auto screen = app.templates().Read(R"(
        <object>
            <PrefabInstance depth="10"/>
            <object name="icon"><Widget depth="10"/><object name="count"><Widget depth="12"/></object></object>
        </object>)",
                                             "test");
    auto* const holder = screen->Get<PrefabInstance>();
    holder->SetDepth(30);
    EXPECT_EQ(PrefabInstanceUtil::GetComponentUI<engine::Widget>(holder)->depth(), 30);
    EXPECT_EQ(screen->Find("icon/count")->Get<engine::Widget>()->depth(), 32);
    EXPECT_FALSE(PrefabInstanceUtil::GetComponentUI<engine::Widget>(nullptr));
}
