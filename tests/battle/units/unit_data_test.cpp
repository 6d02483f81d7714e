/*
 * Checks single units inside a small sample battle: their actions, auras, skills, surroundings,
 * movement, look and what is left of a hero afterwards. The tests place units on tiles, give them
 * passives or conditions, and read the outcome from the unit, its hero or the shared battle state.
 * The tables below supply the skills and conditions that two of the tests need.
 */
#include "battle/units/unit_data.h"

#include <gtest/gtest.h>

#include "battle/field/map_loader.h"
#include "core/battle/scene_data_pipe.h"
#include "core/texts/localized_text.h"
#include "support/sample_battle.h"

using EnumData::Conditions;
using EnumData::spAction;
using EnumData::UnitActionChangeReason;
using EnumData::UnitResType;
using Zorvik::UnitSide;

namespace {

// A song, a fire, a heal, and one whom the song makes stronger.
const SampleData::Tables skills{
    {"Skills",
     Heroes::Sheet(
         R"(id:int name:text mp:int resourceType:int skillType:int targetType:int effectArea:int skillPower:int canSerenity:int canUseGameMode:text
1 Song 0 1 48 1 3 12 1 1
2 Fire 10 1 0 0 0 100 1 1
3 Heal 5 1 19 3 1 0 1 1
4 Elsewhere 5 1 0 0 0 0 1 0)")},
    {"Conditions",
     Heroes::Sheet(
         R"(id:int conditionType:int buffType:int auraPassive:int prevCondition:int triggerMarker:int
2100073 1 1 2200107 2100999 0
2100001 0 0 0 2100999 1
2100002 0 0 0 2100999 0)")},
};
// This is the row of the Conditions table whose auraPassive is filled in, so it is the condition
// that can spread to others.
constexpr int song = 2100073;

bool Sings(const UnitData& unit) { return unit.Has(spAction::ASS_ATK_STAT); }

}  // namespace

// The passive's value of 1 grants one more action. The first normal completion uses it up and
// leaves the unit ready, and the second one completes it.
TEST(UnitData, ActsAgainWhereAPassiveLetsIt) {
    SampleBattle battle({spAction::CONTINUOUS_ACTION});
    UnitData& unit = battle.Add("unit", {1, 1});
    battle.Give(unit, spAction::CONTINUOUS_ACTION, 1);
    int told = 0;
    TroopMan::instance().onActionChanged.Add([&](UnitData&, UnitActionChangeReason) { ++told; });
    unit.SetCompleteAction(true, UnitActionChangeReason::normal);
    EXPECT_FALSE(unit.isCompleteAction());
    unit.SetCompleteAction(true, UnitActionChangeReason::normal);
    EXPECT_TRUE(unit.isCompleteAction());
    EXPECT_EQ(runningBattle.ownerActionCount, 1);

    unit.SetCompleteAction(false, UnitActionChangeReason::turnChange);
    unit.SetCompleteAction(true, UnitActionChangeReason::turnComplete);
    EXPECT_TRUE(unit.isCompleteAction()) << "the unit's whole turn is over";
    // Four calls, three notices: the first completion left the unit's state as it was, while the
    // second, the turn change and the turn's end each changed it.
    EXPECT_EQ(told, 3) << "only changes are told";
}

TEST(UnitData, SpreadsAurasToFriendsAroundIt) {
    SampleBattle battle({}, skills);
    UnitData& singer = battle.Add("singer", {2, 2});
    UnitData& near = battle.Add("near", {3, 2});
    UnitData& ally = battle.Add("ally", {2, 3}, UnitSide::ALLY);
    UnitData& thief = battle.Add("thief", {1, 2}, UnitSide::ENEMY);
    // The returned change keeps hold of the added condition, so the test can spread it now and add
    // the same object again after its removal.
    const auto change = singer.AddUnitCondition(1, song, &singer);
    // The three are the singer itself, near and ally. The thief stands just as close but is an
    // enemy.
    EXPECT_EQ(singer.SpreadAura(*change.added).size(), 3u);
    EXPECT_TRUE(Sings(singer) && Sings(near) && Sings(ally));
    EXPECT_FALSE(Sings(thief));
    const SpActionBase* const passive = near.Get(spAction::ASS_ATK_STAT);
    // The strength equals the skillPower of 12 in the Song row.
    EXPECT_EQ(passive->spActionValue(), 12);

    // Moving the unit alone doesn't settle the auras; UpdateMovedAuraAura takes the passive from
    // whoever is now out of reach. It returns an empty result here because nobody new came into
    // reach.
    ally.SetGridPos({7, 7});
    EXPECT_TRUE(singer.UpdateMovedAuraAura().empty());
    EXPECT_FALSE(Sings(ally));
    // Comparing addresses shows that units which stay in reach keep their passive, rather than
    // losing it and getting a new one.
    EXPECT_EQ(near.Get(spAction::ASS_ATK_STAT), passive) << "the passive is still the same object";
    // Removing the condition from its source also takes the passive from the units it had spread
    // to.
    singer.RemoveUnitCondition(song);
    EXPECT_FALSE(Sings(singer) || Sings(near));
    singer.AddUnitCondition(change.added);
    EXPECT_TRUE(Sings(near)) << "the song comes back with all it gave";
}

TEST(UnitData, KnowsWhyItCannotUseASkill) {
    SampleBattle battle({spAction::MP_SAVING, spAction::SONGS_AND_DANCES, spAction::WEATHER_IGNORE_ART},
                        skills);
    UnitData& unit = battle.Add("unit", {2, 2});
    // Gives the text key of the refusal, or an empty text if the skill can be used. Keys are
    // compared before their placeholders are filled in, hence the {0} in some of them.
    const auto refusal = [&](int skillId) {
        LocalizedText reason;
        return unit.CanUseOwnedSkill(skillId, reason) ? "" : reason.key();
    };
    // The song costs no MP, but the unit hasn't been given the passive for songs and dances.
    EXPECT_EQ(refusal(1), "가무 효과가 있어야 사용이 가능합니다.");
    EXPECT_EQ(refusal(2), "");
    // The unit is alone and unhurt, so the heal has nobody to work on until a wounded friend
    // stands beside it.
    EXPECT_EQ(refusal(3), "선택한 유닛은 HP가 최대치입니다.");
    UnitData& wounded = battle.Add("wounded", {2, 3});
    wounded.userUnit().res().Set(UnitResType::HP, 1);
    EXPECT_EQ(refusal(3), "") << "a unit beside it is wounded";
    // The last column of this skill's row is 0, where the usable skills have 1.
    EXPECT_EQ(refusal(4), "\"{0}\"에서 사용 할 수 없는 책략입니다.");
    runningBattle.weather = Zorvik::Weather::rain;
    EXPECT_EQ(refusal(2), "\"{0}\" 일 때는 사용할 수 없는 책략입니다.");
    // With the rain ignored, the next obstacle shows: Fire costs 10 MP and the unit has 9.
    battle.Give(unit, spAction::WEATHER_IGNORE_ART);
    unit.userUnit().res().Set(UnitResType::MP, 9);
    EXPECT_EQ(refusal(2), "MP가 부족하여 사용이 불가능 합니다.");
}

TEST(UnitData, LooksAround) {
    SampleBattle battle({spAction::UNION, spAction::ALL_STAT_DOWN});
    UnitData& unit = battle.Add("unit", {2, 2});
    UnitData& comrade = battle.Add("comrade", {3, 2});
    battle.Add("ally", {3, 3}, UnitSide::ALLY);
    UnitData& thief = battle.Add("thief", {1, 1}, UnitSide::ENEMY);
    battle.Give(comrade, spAction::UNION);
    UnitSurroundings around = unit.LookAround();
    // Diagonal tiles count as beside: comrade at (3,2) shares an edge with (2,2), ally at (3,3)
    // only a corner.
    EXPECT_EQ(around.friendsBeside, 2);
    // The comrade is the friend who holds the UNION passive; the ally counts only as a friend.
    EXPECT_EQ(around.comradesBeside, 1);
    EXPECT_EQ(around.enemiesBeside, 1);
    EXPECT_EQ(around.cohesion, 3);
    EXPECT_TRUE(around.isOwnTurn);
    EXPECT_FALSE(around.isIntimidated);
    battle.Give(thief, spAction::ALL_STAT_DOWN);
    // The earlier result is a snapshot, so the unit has to look around again to notice the thief's
    // new passive.
    EXPECT_TRUE(unit.LookAround().isIntimidated);
}

TEST(UnitData, CannotLeaveSomeTilesOfTheArenaOnEverySide) {
    SampleBattle battle;
    UnitData& unit = battle.Add("unit", {2, 2});
    std::vector<GeoMan::Cell> cells(16, {.terrain = 1});
    // In a field four tiles wide, cell 10 is 2 * 4 + 2, the tile (2,2) on which the unit stands.
    // Its east side leads to (3,2).
    cells[10].noPass = EnumData::NoPass::East;
    GeoMan::instance().SetTiles({4, 4}, cells);
    EXPECT_TRUE(unit.CanMoveOn({3, 2}));
    SceneDataPipe::instance().SetBattleMode(EnumData::BattleMode::Arena);
    // The same step was allowed before the mode changed, so the closed side counts in the arena.
    EXPECT_FALSE(unit.CanMoveOn({3, 2}));
    EXPECT_TRUE(unit.CanMoveOn({1, 2}));
    EXPECT_FALSE(unit.CanMoveOn({{2, 2}, {2, 1}})) << "one step is too short to be a path";
    // A path includes its starting tile, so two entries are one step and three entries are two.
    // This one reaches (3,1) around the closed side.
    EXPECT_TRUE(unit.CanMoveOn({{2, 2}, {2, 1}, {3, 1}}));
}

TEST(UnitData, HeroesMadeForOneBattleGoWithIt) {
    SampleBattle battle({spAction::CONTINUOUS_ACTION});
    const auto guest =
        std::make_shared<UserUnit>(UserUnit::Description{.uid = 7, .srl = 900, .id = 1, .nickName = "guest"});
    battle.mine.units->Add(900, guest);
    { const UnitData unit(guest, UnitSide::OWN, {1, 1}); }
    // The unit's destructor took the guest out of the player's collection. The hero object itself
    // still lives, as the test holds it too.
    EXPECT_EQ((*battle.mine.units)[900], nullptr);
    const std::shared_ptr<UserUnit> own = (*battle.mine.units)[1];
    constexpr int idle = 11;
    {
        // The inner block ends the unit's life before the checks below. All that is set on the
        // hero inside it has to be undone by then.
        const UnitData unit(own, UnitSide::OWN, {1, 1});
        own->inProgressingFlow = true;
        own->showDefeatMsg = false;
        own->aiType = idle;
        own->AddSpAction(ToInt(spAction::CONTINUOUS_ACTION), 1, SpActionBase::Origin::Job);
        const auto lent = UserItem::MakeNPCEquipableItem(0, 1, 30, 0);
        own->SetEquipment(lent, UserUnit::EquipSlot::Weapon);
        own->SetPieceExp(UserUnit::EquipSlot::Weapon, 700);
        EXPECT_EQ(own->weaponItem(), lent);
        EXPECT_EQ(own->weapon_exp(), 0) << "the server would count it for the player's own weapon";
    }
    EXPECT_EQ((*battle.mine.units)[1], own) << "the player keeps the own hero";
    EXPECT_FALSE(own->inProgressingFlow) << "the hero takes no orders in the next battle";
    EXPECT_TRUE(own->showDefeatMsg);
    EXPECT_NE(NewUnit::Of(*own).aiType, idle);
    EXPECT_FALSE(own->HasActiveSpAction(spAction::CONTINUOUS_ACTION));
    EXPECT_EQ(own->weaponItem(), nullptr);
}

TEST(UnitData, LooksLikeItsHeroUnlessItTakesAnotherShape) {
    SampleBattle battle;
    UnitData& unit = battle.Add("unit", {1, 1}, UnitSide::ENEMY);
    // This is a copy, so it keeps the first look for the comparison at the end.
    const UnitLook own = unit.look();
    EXPECT_EQ(own.unitId, 1);
    EXPECT_EQ(own.unitSide, UnitSide::ENEMY);
    unit.ChangeShapeByUnitId(2);
    EXPECT_EQ(unit.look().unitId, 2);
    EXPECT_EQ(unit.look().jobType, own.jobType) << "a new shape doesn't change the unit's class";
    // Zero is no hero's shape; it brings back the unit's own look.
    unit.ChangeShapeByUnitId(0);
    EXPECT_EQ(unit.look(), own);
}
