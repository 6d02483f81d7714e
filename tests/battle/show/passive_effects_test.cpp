#include "battle/show/passive_effects.h"

#include <gtest/gtest.h>

#include "battle/units/unit_figure.h"
#include "core/game_object_pool.h"
#include "engine/template.h"
#include "support/sample_battle.h"

using enum EnumData::spAction;
using EnumData::PassiveTriggerType;

namespace {

struct Figure : UnitFigure {
    void OnActiveChanged() override {}
    void OnMoved() override {}
    void OnTurned() override {}
    void OnActionChanged() override {}
    void OnUnitChanged() override {}
    void ShowConditions(bool) override {}
    void Enqueue(std::string_view) override {}
};

}  // namespace

// Guards show a shield when they are struck, which the battle waits for; on tile 1 the strong show a flag.
TEST(PassiveEffects, AppearOverTheUnit) {
    SampleBattle battle(
        {}, {{"Passives", Heroes::Sheet("id:int divisorVal:int triggerType:int triggerTileValue:int "
                                        "applyEffect:text waitApplyEffect:int postFixEffect:text\n"
                                        "2200415 1 3 0 shield 1 _turned\n2200107 1 4 1 flag 0 .")}});
    UnitData& unit = battle.Add("guard", {2, 2});
    engine::Object& object = *battle.app.stage().Create("unit");
    unit.figure = object.Add<Figure>();
    const auto sign = battle.app.templates().Read(R"(<object name="Sign"/>)", "test");
    for (const char* const name : {"shield", "flag"})
        GameObjectPool::instance().MakePool(name, sign.get(), true, 0, object.layer());

    unit.SetAppliedPassive(SampleBattle::Give(unit, GUARD).shared_from_this());
    EXPECT_EQ(unit.GetAppliedPassiveEffectPostfix(), "_turned");
    PassiveEffects::ShowApplied(unit, 0, {PassiveTriggerType::ON_ATK_HIT});
    EXPECT_EQ(object.childCount(), 0);
    PassiveEffects::ShowApplied(unit, 0, {PassiveTriggerType::ON_ATK_HIT, PassiveTriggerType::ON_DEF});
    EXPECT_TRUE(object.Find("shield"));
    EXPECT_TRUE(unit.GetAppliedPassives(GUARD).empty());
    EXPECT_FALSE(PassiveEffects::AreOver());
    object.Find("shield")->SetActive(false);
    EXPECT_TRUE(PassiveEffects::AreOver());

    SampleBattle::Give(unit, ASS_ATK_STAT);
    PassiveEffects::ShowOnTile(unit);
    EXPECT_TRUE(object.Find("flag"));
    SampleBattle::SetField({"2222", "2222", "2222"});
    PassiveEffects::ShowOnTile(unit);
    EXPECT_EQ(object.childCount(), 2);
}
