/*
 * Checks where a skill may be cast, how much it heals, whom it reaches and with which words it is
 * refused. The skills and tiles come from short sheets, and units are placed on the grid so that
 * distance, side or a passive decides the answer. Healing and leaping also depend on chance, so
 * those tests lay down their draws just before the call.
 */
#include "battle/rules/skill_util.h"

#include <gtest/gtest.h>

#include "battle/rules/skill_targets.h"
#include "data/tables/skills.h"
#include "support/sample_battle.h"

using EnumData::Conditions;
using EnumData::spAction;
using EnumData::UnitResType;
using Zorvik::UnitSide;
using Units = std::vector<UnitData*>;

namespace {

const SampleData::Tables tables{
    {"Skills",
     Heroes::Sheet(
         R"(id:int skillType:int targetType:int effectArea:int skillEffect:int healType:int mp:int damageType:int
1 0 0 2 0 0 0 1
2 1 0 0 0 0 0 1
3 19 1 0 0 3 0 0
4 20 1 0 0 4 8 0
5 0 0 2 69 0 0 1
6 21 1 0 0 0 0 0
7 59 1 0 0 3 0 0
2000150 0 0 2 69 0 0 1)")},
    {"Tiles", Heroes::Sheet("id:int canFire:int canIce:int\n1 1 0\n2 0 0\n3 0 1\n4200004 0 0")},
};

}  // namespace

TEST(SkillUtil, ElementsNeedTheirTilesAndWeather) {
    SampleBattle battle({spAction::FIRE_ASS_SPECIAL}, tables);
    UserUnit& hero = battle.Add("hero", {1, 1}).userUnit();
    const auto burns = [&](int tileId) { return SkillUtil::CanUseSkillOnTile(1, tileId, &hero); };
    const auto freezes = [&](int tileId) { return SkillUtil::CanUseSkillOnTile(2, tileId, &hero); };
    EXPECT_TRUE(burns(1));
    EXPECT_FALSE(burns(2));
    EXPECT_TRUE(freezes(3));
    EXPECT_FALSE(freezes(4200004));
    runningBattle.weather = Zorvik::Weather::storm;
    EXPECT_FALSE(burns(1));
    // The tile's row allows neither fire nor ice, so the weather alone makes this true.
    EXPECT_TRUE(freezes(4200004)) << "a storm leaves water on the tile";
    battle.Give(battle.Add("master", {1, 2}), spAction::FIRE_ASS_SPECIAL);
    // Index 1 is the master, as it was added second. The passive lets it burn a tile without
    // canFire, and even in the storm.
    EXPECT_TRUE(SkillUtil::CanUseSkillOnTile(1, 2, &TroopMan::instance().allUnitData()[1]->userUnit()));
    // There is no row for tile 99, and the answer is a plain no.
    EXPECT_FALSE(SkillUtil::CanUseSkillOnTile(1, 99));
}

TEST(SkillUtil, HealsByIntelligenceAndLuck) {
    SampleBattle battle({}, tables);
    UnitData& healer = battle.Add("healer", {1, 1});
    UnitData& target = battle.Add("target", {1, 2});
    const int inte = healer.userUnit().inte(), luck = healer.userUnit().luck();
    ASSERT_GT(luck, 10);
    const int plain = RoundToInt(static_cast<float>(inte) * 0.25f + 80);
    // The draws are given as percentages. With a luck of 50 the first is 26, which is about 52 out
    // of 200 and so above the luck.
    battle.Draw({luck / 2 + 1, 99});  // the first draw is out of 200, the second out of 6
    EXPECT_EQ(SkillUtil::GetHealAmount(3, healer, target, false), plain)
        << "the draw lies above the healer's luck";
    battle.Draw({0, 50});
    EXPECT_EQ(SkillUtil::GetHealAmount(3, healer, target, false), plain + 8);
    // The 8 is the mp in the row of skill 4. NOHEAL, which brings skill 3 down to 0 below, doesn't
    // touch it.
    EXPECT_EQ(SkillUtil::GetHealAmount(4, healer, target, false), 8);

    target.AddUnitCondition(0, ToInt(Conditions::NOHEAL_ID), &healer);
    EXPECT_EQ(SkillUtil::GetHealAmount(3, healer, target, false), 0);
    EXPECT_EQ(SkillUtil::GetHealAmount(4, healer, target, false), 8);
}

TEST(SkillTargets, LieInTheAreaOfTheSkillOrAreLeaptTo) {
    SampleBattle battle({spAction::ART_FULL_IMMUNE}, tables);
    UnitData& caster = battle.Add("caster", {1, 1});
    UnitData& a = battle.Add("a", {4, 4}, UnitSide::ENEMY);
    UnitData& b = battle.Add("b", {5, 4}, UnitSide::ENEMYALLY);
    UnitData& c = battle.Add("c", {4, 3}, UnitSide::ENEMY);
    UnitData& immune = battle.Add("immune", {3, 4}, UnitSide::ENEMY);
    battle.Give(immune, spAction::ART_FULL_IMMUNE);
    battle.Add("friend", {5, 5});
    const auto targets = [&](int skillId) {
        return UnitCommonFunc::GetSkillTargets(caster, a, skillId, false);
    };
    // Vectors are compared in order, so the order of the targets counts too. The immune unit and
    // the friend stand close by but are left out.
    EXPECT_EQ(targets(1), (Units{&a, &c, &b}));

    UnitData& d = battle.Add("d", {6, 3}, UnitSide::ENEMY);
    // From a the leap can go to c or b, in that order. A draw of 50 picks the second, and the
    // draws of 0 further down start with c.
    battle.Draw({50, 0, 0});
    EXPECT_EQ(targets(5), (Units{&a, &b, &d})) << "from b on, c is out of reach";
    battle.Draw({0, 0, 0});
    EXPECT_EQ(targets(2000150), (Units{&a, &c, &b})) << "two leaps are the most";
}

TEST(SkillTargets, HealthyFriendsAreRefusedWithTheReason) {
    SampleBattle battle({}, tables);
    UnitData& healer = battle.Add("healer", {1, 1});
    battle.Add("healthy", {1, 2});
    UserUnit& wounded = battle.Add("wounded", {2, 1}).userUnit();
    // Both values must be low, because skill 3 asks for missing HP and skill 4 for missing MP.
    wounded.res().Set(UnitResType::HP, 1);
    wounded.res().Set(UnitResType::MP, 0);
    const auto refusal = [&](IntVector2 at, int skillId) {
        return UnitCommonFunc::GetSkillRefusal(healer, at, skillId);
    };
    constexpr std::pair<int, const char*> skills[] = {{3, "선택한 유닛은 HP가 최대치입니다."},
                                                      {4, "선택한 유닛은 MP가 최대치입니다."},
                                                      {6, "선택한 유닛은 정상상태입니다."},
                                                      {7, "선택한 유닛은 정상상태입니다."}};
    for (const auto& [skillId, reason] : skills) {
        EXPECT_EQ(refusal({1, 2}, skillId), reason);
        // The wounded unit has no condition to cure, so skill 6 refuses it. Skill 7 refuses in the
        // same words, but missing HP is enough for it.
        EXPECT_EQ(refusal({2, 1}, skillId), skillId == 6 ? reason : "");
        EXPECT_EQ(refusal({5, 5}, skillId), "책략 대상이 없습니다.") << "nobody stands there";
    }
}
