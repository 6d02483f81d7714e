/*
 * Checks the signs that passives put over units: when they appear, whether the battle waits for
 * them and where a bolt is drawn. Each test fills GameObjectPool under the names the effects use
 * and gives the units figures to hang them on. A passive is marked as applied, by hand or by one
 * of its own hooks, and ShowApplied then turns the mark into signs.
 */
#include "battle/show/passive_effects.h"

#include <gtest/gtest.h>

#include "battle/passives/reactions.h"
#include "battle/rules/skill_result.h"
#include "core/looks/game_object_pool.h"
#include "engine/objects/template.h"
#include "support/sample_battle.h"
#include "support/still_figure.h"

using enum EnumData::spAction;
using EnumData::PassiveTriggerType;

// Guards show a shield when they are struck, which the battle waits for; on tile 1 the strong show a flag.
TEST(PassiveEffects, AppearOverTheUnit) {
    SampleBattle battle(
        {}, {{"Passives", Heroes::Sheet("id:int divisorVal:int triggerType:int triggerTileValue:int "
                                        "applyEffect:text waitApplyEffect:int postFixEffect:text\n"
                                        "2200415 1 3 0 shield 1 _turned\n2200107 1 4 1 flag 0 .")}});
    UnitData& unit = battle.Add("guard", {2, 2});
    engine::Object& object = *battle.app.stage().Create("unit");
    unit.figure = object.Add<StillFigure>();
    const auto sign = battle.app.templates().Read(R"(<object name="Sign"/>)", "test");
    for (const char* const name : {"shield", "flag"})
        GameObjectPool::instance().MakePool(name, sign.get(), true, 0, object.layer());

    unit.SetAppliedPassive(SampleBattle::Give(unit, GUARD).shared_from_this());
    EXPECT_EQ(unit.GetAppliedPassiveEffectPostfix(), "_turned");
    // The guard does not answer ON_ATK_HIT, so nothing appears, and the passive stays marked for
    // the next call.
    PassiveEffects::ShowApplied(unit, 0, std::array{PassiveTriggerType::ON_ATK_HIT});
    EXPECT_EQ(object.childCount(), 0);
    PassiveEffects::ShowApplied(unit, 0,
                                std::array{PassiveTriggerType::ON_ATK_HIT, PassiveTriggerType::ON_DEF});
    EXPECT_TRUE(object.Find("shield"));
    // Showing the shield takes the passive off the unit's applied list.
    EXPECT_TRUE(unit.GetAppliedPassives(GUARD).empty());
    EXPECT_FALSE(PassiveEffects::AreOver());
    // The pooled sign has no component that would end it, so the test switches it off.
    object.Find("shield")->SetActive(false);
    EXPECT_TRUE(PassiveEffects::AreOver());

    SampleBattle::Give(unit, ASS_ATK_STAT);
    PassiveEffects::ShowOnTile(unit);
    EXPECT_TRUE(object.Find("flag"));
    // Tile 2 now lies under the unit at (2, 2), so no second flag appears. The two children are
    // the first flag and the shield, which is inactive but still attached.
    SampleBattle::SetField({"2222", "2222", "2222"});
    PassiveEffects::ShowOnTile(unit);
    EXPECT_EQ(object.childCount(), 2);
}

// Fire that finds nobody else strikes the same unit again; in a skill of several hits a second later.
TEST(PassiveEffects, StrikeAgain) {
    SampleBattle battle({},
                        {{"Passives", Heroes::Sheet("id:int divisorVal:int triggerType:int applyEffect:text\n"
                                                    "2200549 1 3 fire")}});
    UnitData& caster = battle.Add("guard", {1, 1});
    UnitData& struck = battle.Add("thief", {3, 1}, Zorvik::UnitSide::ENEMY);
    engine::Object& object = *battle.app.stage().Create("unit");
    struck.figure = object.Add<StillFigure>();
    const auto sign = battle.app.templates().Read(R"(<object name="Sign"/>)", "test");
    for (const char* const name : {"fire", "fire_hit"})
        GameObjectPool::instance().MakePool(name, sign.get(), true, 0, object.layer());
    SkillAttack attack(91, 0);
    SpActionBase& fire = SampleBattle::Give(caster, FIRE_SWORD_ARTIFICE, 10);
    // Clears the old signs first, so that a fire_hit left by an earlier call is not taken for a
    // new one, and marks the passive again, because showing uses the mark up. Returns whether the
    // second strike appeared at once.
    const auto show = [&](float strikesAfter) {
        while (object.childCount() > 0) object.Child(0)->DestroyNow();
        fire.OnApplyPostEffect(PassiveReactions::AddResult(attack, caster, struck), &attack, 100);
        PassiveEffects::ShowApplied(struck, 0, std::array{PassiveTriggerType::ON_DEF}, strikesAfter);
        EXPECT_TRUE(object.Find("fire"));
        return object.Find("fire_hit") != nullptr;
    };
    EXPECT_TRUE(show(0));
    EXPECT_FALSE(show(1));
    EXPECT_TRUE(battle.app.StepUntil([&] { return object.Find("fire_hit") != nullptr; }, 90));
}

// A bolt strikes the first target, and goes on from there to the second.
TEST(PassiveEffects, LeapFromUnitToUnit) {
    SampleBattle battle({METASTASIS_ATK});
    UnitData& attacker = battle.Add("guard", {1, 1});
    UnitData& first = battle.Add("thief", {2, 1}, Zorvik::UnitSide::ENEMY);
    UnitData& second = battle.Add("robber", {2, 2}, Zorvik::UnitSide::ENEMY);
    const auto place = [&](UnitData& unit, float x, float y) {
        engine::Object& object = *battle.app.stage().Create(unit.nickName);
        object.SetPosition({x, y, 0});
        unit.figure = object.Add<StillFigure>();
    };
    // The grid puts both pairs on neighbouring tiles, but the figures stand 0.96 and 1.92 apart,
    // so the two lengths below show that the bolt follows the figures.
    place(attacker, 0, 0);
    place(first, 0.96f, 0);
    place(second, 0.96f, -1.92f);
    const auto bolt = battle.app.templates().Read(R"(<object name="Bolt"/>)", "test");
    GameObjectPool::instance().MakePool("ChainSkillTHUNDER_LIGHTNING", bolt.get(), true, 0);

    Attack attack(0);
    // Only the first target is passed in; this calculation finds the second and marks the bolt for
    // both, so it must come before show.
    SampleBattle::Give(attacker, METASTASIS_ATK, 50)
        .OnCalculateBy2Unit2Value(attacker, first, attack, 100, false);
    const auto show = [&](UnitData& unit) {
        EXPECT_FLOAT_EQ(PassiveEffects::ShowApplied(unit, 0, std::array{PassiveTriggerType::NONE}), 0.3f);
        engine::Object* const shown = battle.app.stage().Find("ChainSkillTHUNDER_LIGHTNING");
        const auto answer = std::tuple(shown->position().x, shown->localRotation(), shown->localScale().x);
        // The next call searches by name, so this bolt has to leave the stage first.
        GameObjectPool::instance().DisposeObject(shown);
        return answer;
    };
    const auto [x, rotation, length] = show(first);
    EXPECT_FLOAT_EQ(x, 0);
    EXPECT_FLOAT_EQ(rotation, 0);
    // The scale is the distance divided by 2.4: 0.96 gives 0.4, and 1.92 gives 0.8 for the second
    // bolt, which starts at the first target and points down.
    EXPECT_FLOAT_EQ(length, 0.4f);
    const auto [x2, rotation2, length2] = show(second);
    EXPECT_FLOAT_EQ(x2, 0.96f);
    EXPECT_NEAR(rotation2, -90, 0.001f);
    EXPECT_FLOAT_EQ(length2, 0.8f);
}
