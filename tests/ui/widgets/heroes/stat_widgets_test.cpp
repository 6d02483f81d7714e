/*
 * Checks the bars, meters and lines that show a hero's numbers, mostly by reading the labels and
 * sprites below a widget. A test makes the widget from its prefab or from a short template, hands
 * it numbers or a hero, and then looks up its parts by path. Time matters here: a bar fills over
 * several frames while the battle runs, but jumps to its end while TimeController is paused. The
 * meter test therefore pauses first and reads its texts without stepping.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "battle/time_controller.h"
#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "engine/objects/template.h"
#include "engine/widgets/sprite.h"
#include "support/heroes.h"
#include "ui/construction.h"
#include "ui/ui_label_localized.h"
#include "ui/widgets/heroes/stat_labels.h"
#include "ui/widgets/heroes/stat_meters.h"
#include "ui/widgets/heroes/ui_stat_progress_bar.h"

namespace {

struct StatWidgets : testing::Test {
    // Make hangs its widgets on the UI root, so the root has to exist before a test body runs.
    StatWidgets() { player.app.MakeUIRoot(); }
    // The name is appended to "Prefabs/UI/", and the prefab must hold a T, because the result is
    // dereferenced at once. One step runs first, so a test meets the widget after its first frame.
    template <class T>
    T& Make(std::string_view name) {
        engine::Object* const object =
            Util::InstantiateOnUIRoot(PrefabsLib::GetPrefab("Prefabs/UI/" + std::string(name)));
        player.app.Step();
        return *object->GetInChildren<T>();
    }
    // The text that is seen at this path; empty when it is hidden.
    static std::string TextOf(const engine::Component& widget, std::string_view path) {
        // A path that leads nowhere gives an empty text as well, so expecting "" doesn't tell a
        // hidden label from a missing one.
        const engine::Object* const label = widget.object().Find(path);
        return label && label->IsActive() ? label->Get<engine::Label>()->text() : "";
    }
    Heroes player;
};

}  // namespace

TEST_F(StatWidgets, ABarRunsToItsValue) {
    auto& bar = Make<UIStatProgressBar>("StatBar");
    const auto fill = [&](std::string_view part) {
        return bar.object().Find(part)->Get<engine::Sprite>()->fillAmount;
    };
    int told = 0;
    bar.SetData(40, 20, [&] { ++told; });
    // After 12 steps the base part is about halfway to 40/100; the tolerance leaves room for the
    // exact frame. The callback must wait until the bar has arrived.
    player.app.Step(12);
    EXPECT_NEAR(fill("02_baseSprite"), 0.2f, 0.03f);
    EXPECT_EQ(told, 0);
    player.app.Step(20);
    EXPECT_EQ(told, 1);
    EXPECT_FLOAT_EQ(fill("02_baseSprite"), 0.4f);
    // The buff sprite is filled up to the sum, (40 + 20) / 100, so that the buff shows as the
    // piece beyond the base sprite.
    EXPECT_FLOAT_EQ(fill("01_buffSprite"), 0.6f);
    EXPECT_EQ(TextOf(bar, "currentValue"), "[45D1FF]60[-]");

    TimeController::instance().Pause();
    bar.SetData(40, -10, [&] { ++told; });
    EXPECT_EQ(told, 2);
    // With a negative buff the two sprites change roles: the base sprite ends at the lowered sum,
    // 40 - 10 = 30, and the other one at the unlowered 40. The callback has already run inside
    // SetData, without a step.
    EXPECT_FLOAT_EQ(fill("02_baseSprite"), 0.3f) << "the bar jumps while the battle stands still";
    EXPECT_FLOAT_EQ(fill("01_buffSprite"), 0.4f);
    EXPECT_EQ(TextOf(bar, "currentValue"), "[FF2626]30[-]");
    bar.SetNextData(1200);
    EXPECT_EQ(TextOf(bar, "comingValue"), "1,200");
    // With this special maximum even a value of 5 fills the bar completely, and the coming value
    // set above is no longer seen.
    bar.max = UIStatProgressBar::maxed;
    bar.SetDataImmediately(5, 0);
    EXPECT_EQ(fill("02_baseSprite"), 1);
    EXPECT_EQ(TextOf(bar, "comingValue"), "");
}

TEST_F(StatWidgets, MetersTellAHerosNumbers) {
    TimeController::instance().Pause();
    auto& troops = Make<TroopsStatMeter>("TroopsStatMeter");
    player.Hero(1).SetPiece(UserUnit::EquipSlot::Weapon, 12);
    troops.SetUserUnitStat(player.Hero(1));
    EXPECT_EQ(TextOf(troops, "progress_atk/StatBar/currentValue"), std::to_string(player.Hero(1).atk()));
    EXPECT_EQ(TextOf(troops, "progress_atk/grade"), "B");
    EXPECT_EQ(troops.object().Find("progress_atk")->GetInChildren<UIStatProgressBar>()->max, 900);
    // The last base number is the movement, 4, and the third argument is its final value, not an
    // addition: the meter shows 6 in the colour of a raised stat.
    troops.SetStats({10, 10, 10, 10, 10, 4}, {}, 6);
    EXPECT_EQ(TextOf(troops, "progress_mov/StatBar/currentValue"), "[45D1FF]6[-]");

    auto& points = Make<UnitStatMeter>("UnitStatMeter");
    // Experience is shown within the current level: of 150 points, 100 are already used up, which
    // leaves 50/100.
    player.TakeHero(R"("exp":150)");
    points.SetUserUnit(&player.Hero(1));
    EXPECT_EQ(TextOf(points, "progress_exp/StatBar/progressValue"), "50/100");
    EXPECT_NE(TextOf(points, "progress_hp/StatBar/progressValue"), "");
    EXPECT_EQ(TextOf(points, "progress_ep/StatBar/progressValue"), "") << "the hero has no EP";
    points.SetUserUnit(nullptr);
    EXPECT_EQ(TextOf(points, "progress_hp/StatBar/progressValue"), "0/0");
    EXPECT_EQ(TextOf(points, "progress_mp/StatBar/progressValue"), "0/0") << "the meter always has two bars";

    auto& items = Make<ItemExpMeter>("ItemExpMeter");
    items.SetUserUnit(player.Hero(1));
    EXPECT_EQ(TextOf(items, "progress_weapon/StatBar/progressValue"), "0/100");
}

TEST_F(StatWidgets, LinesAreNamedAfterTheirStats) {
    // Only the first entry has all the parts that are checked. The others have a name that differs
    // slightly or lack labels, and SetUserUnit has to get past them.
    const auto lines = player.app.templates().Read(R"(
        <object><GeneralStatsUI/>
            <object name="Wis"><object name="line"><GeneralStatLabelUI/>
                <object name="Title"><UILabelLocalized/></object><object name="Value"><UILabelLocalized/></object>
                <object name="list_bg" active="false"/></object></object>
            <object name="Wisdom"><object name="line"><GeneralStatLabelUI/></object></object>
            <object name="CharType"><object name="line"><GeneralStatLabelUI/>
                <object name="Value"><UILabelLocalized/></object></object></object>
        </object>)",
                                                   "test");
    lines->Get<GeneralStatsUI>()->SetUserUnit(player.Hero(2));
    const auto text = [&](std::string_view path) { return lines->Find(path)->Get<engine::Label>()->text(); };
    EXPECT_EQ(text("Wis/line/Title"), "지력");
    EXPECT_EQ(text("Wis/line/Value"), std::to_string(player.Hero(2).wis()));
    EXPECT_TRUE(lines->Find("Wis/line/list_bg")->IsActiveSelf());
}
