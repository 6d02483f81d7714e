/*
 * Feeds a small rule text to the shared CommonTriggers instance, then checks which effect, sound
 * and shake a fall gets as the victim, the blow and its flags vary. Narrower sections override
 * wider ones field by field.
 */
#include "battle/show/common_triggers.h"

#include <gtest/gtest.h>

#include "engine/log.h"
#include "support/test_application.h"

TEST(CommonTriggers, GoFromTheGeneralToTheParticular) {
    TestApplication app;
    CommonTriggers& triggers = CommonTriggers::instance();
    triggers.Read(R"(# comment
strikes job 3 blunt
strikes unit 7 slashed
for all
Fall Default : effect=dust sound=1
Fall DoubleCritical : shake=0.5,1
for damage slashed
Fall Default : effect=blood
for unit 9
Fall Default : sound=2
)");
    const UnitLook knight{.unitId = 9}, other{.unitId = 8};
    const auto effectOf = [](const kit2dCustomTrigger& trigger) {
        return trigger.EffectList.empty() ? "" : trigger.EffectList[0].Name;
    };
    // A double blow without a critical keeps the default dust; the DoubleCritical shake needs both
    // flags.
    const kit2dCustomTrigger plain = triggers.GetCommonTriggers(other, "Fall", {.isDouble = true});
    EXPECT_EQ(effectOf(plain), "dust");
    EXPECT_FALSE(plain.CameraShake.IsUse);
    EXPECT_TRUE(
        triggers.GetCommonTriggers(other, "Fall", {.isDouble = true, .isCritical = true}).CameraShake.IsUse);

    // Both attackers have job 3, which strikes blunt, but unit 7 has its own slashed entry.
    const CommonTriggers::Blow cut{.attacker = {.unitId = 7, .jobType = 3}},
        blow{.attacker = {.unitId = 5, .jobType = 3}};
    EXPECT_EQ(effectOf(triggers.GetCommonTriggers(other, "Fall", cut)), "blood")
        << "the unit before its class";
    // Unit 5 falls back to blunt, which has no section, so dust from "for all" stands.
    EXPECT_EQ(effectOf(triggers.GetCommonTriggers(other, "Fall", blow)), "dust");
    EXPECT_EQ(triggers.GetCommonTriggers(knight, "Fall", cut).AudioIDs, std::vector{2});
    EXPECT_TRUE(triggers.GetCommonTriggers(knight, "Rise", cut).EffectList.empty());

    engine::LogCapture log;
    // Three bad lines: an unknown scope, a missing colon and an unknown damage word. Each must
    // reach the log.
    triggers.Read("for nobody\nFall Default effect=dust\nstrikes unit 7 kindly");
    EXPECT_TRUE(log.Has("for nobody") && log.Has("effect=dust") && log.Has("kindly"));
}
