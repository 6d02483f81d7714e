/*
 * Checks a single hero: what it takes over from server replies, and how level, equipment, energy,
 * skills and tiles shape its values. Most tests send partial JSON through TakeHero and then read
 * the same hero again, so they also show what a reply leaves alone. Battles act on heroes through
 * the shared SceneDataPipe, whose mode and limits must be set before the hero is told to apply
 * them.
 */
#include "player/units/user_unit.h"

#include <gmock/gmock.h>

#include "core/battle/record_stream.h"
#include "core/battle/scene_data_pipe.h"
#include "data/tables/jobs.h"
#include "data/tables/units.h"
#include "player/goods/user_items.h"
#include "support/heroes.h"

using enum EnumData::UnitResType;
using Slot = UserUnit::EquipSlot;

TEST(UserUnit, TakesOverWhatAReplyTells) {
    Heroes player;
    UserUnit& hero = player.Hero(1);
    EXPECT_TRUE(hero.persist);
    player.TakeHero(R"("job_level":1,"exp":99999,"is_favorite":"O","injury_yn":"Y","delta_str":3,
                       "last_recover_date":"0000-00-00 00:00:00","weapon":11,"weapon_tr":"101")");
    EXPECT_EQ(hero.level(), 40) << "experience ends at the job level's last level";
    // Each level takes 100 points in this data, so level 40 begins at 39 * 100 = 3900, and the
    // 99999 from the reply is cut down to that.
    EXPECT_EQ(hero.exp(), 3900);
    EXPECT_TRUE(hero.isMaxLevel());
    EXPECT_FALSE(hero.isAvailableMaxUnitLevel());
    EXPECT_EQ(hero.job()->id, 71);
    EXPECT_EQ(hero.weaponTreItem(), (*player.mine.items)[101]);

    hero.res().Set(HP, 5);
    // With "init":"N" the hero keeps its current 5 health points. The reply below repeats the
    // experience without that field, and the points are filled up to the maximum.
    player.TakeHero(R"("exp":150,"is_favorite":"","injury_yn":"y","init":"N")");
    EXPECT_EQ(hero.level(), 2);
    EXPECT_EQ(hero.expOnCurrentLevToShow(), 50);
    EXPECT_EQ(hero.isFavorite(), 2);
    // The flag is case-sensitive: a small "y" doesn't mark the hero as injured.
    EXPECT_FALSE(hero.isInjury);
    // The second reply says nothing of delta_str, so the 3 from the first one stays.
    EXPECT_EQ(hero.trainStat().str, 3);
    EXPECT_EQ(hero.res()[HP], 5);
    player.TakeHero(R"("exp":150)");
    EXPECT_EQ(hero.res()[HP], hero.maxRes()[HP]);
    EXPECT_EQ(hero.ToString(), "A lv.2(1/1)");
}

TEST(UserUnit, TellsWhenItsPointsChange) {
    int changes = 0;
    Heroes player;
    UserUnit& hero = player.Hero(1);
    hero.resChangeCallback.Add(
        [&](UserUnit& changed, EnumData::UnitResType type) { changes += &changed == &hero && type == HP; });
    // The second 5 changes nothing and calls nobody, so three calls give two notices.
    for (const int points : {5, 5, 4}) hero.res().Set(HP, points);
    EXPECT_EQ(changes, 2);
}

TEST(UserUnit, OfAnUnknownKindHarmsNobody) {
    Heroes player;
    player.TakeHero(R"("unit_id":999,"exp":5000)");
    const UserUnit& hero = player.Hero(1);
    // A hero of a known kind would be cut to the last level's 3900 points, but without a unit row
    // there is no limit to apply.
    EXPECT_EQ(hero.exp(), 5000) << "the experience is kept for newer game data";
    EXPECT_EQ(hero.combatPower(), 0);
    // An unknown kind yields an empty entry with id 0 and not a null pointer, so callers can read
    // it without a check.
    EXPECT_EQ(hero.unitInfo()->id, 0);
}

TEST(UserUnit, WearsItems) {
    Heroes player;
    UserUnit& hero = player.Hero(1);
    hero.SetPiece(Slot::Weapon, 11);
    // The sums keep the parts apart: 27 is the hero's bare value, and the rest comes from what it
    // wears.
    EXPECT_EQ(hero.atk(), 27 + 20);
    EXPECT_EQ(hero.inte(), 27 + 7) << "the weapon's passive raises intelligence";
    player.TakeHero(R"("weapon":12)");
    EXPECT_EQ(hero.atk(), 27 + 40);
    EXPECT_EQ(hero.inte(), 27) << "a reply changes the passives with the weapon";

    hero.SetEquippedTreasure(Slot::WeaponTreasure, 101);
    EXPECT_EQ(hero.atk(), 27 + 40 + 100) << "the treasure's passive is for another hero";
    EXPECT_TRUE((*player.mine.items)[101]->IsEquipped());
    EXPECT_TRUE((*player.mine.items)[101]->IsAvailableForUnit(hero));
    EXPECT_FALSE((*player.mine.items)[102]->IsAvailableForUnit(hero));
    // The same treasure on hero 2 does bring its passive, which hero 1 didn't get.
    player.Hero(2).SetEquippedTreasure(Slot::WeaponTreasure, 101);
    EXPECT_EQ(player.Hero(2).GetHighestSpActionValue(2200107), 50);
    // No item has this number. The hero keeps the number itself, but every lookup of the item
    // gives null.
    hero.SetEquippedTreasure(Slot::WeaponTreasure, 999);
    EXPECT_EQ(hero.weaponTreItem(), nullptr);
    EXPECT_EQ(hero.equippedWeaponTreItem(), nullptr);
    EXPECT_EQ(hero.weaponTre(), 999u);
    EXPECT_EQ(hero.GetEquipment(EnumData::ItemSlotType::CONSUMABLE), nullptr);
}

TEST(UserUnit, GetsItsEnergyBack) {
    Heroes player;
    const UserUnit& hero = player.Hero(1);
    const auto energyAt = [&](const char* time) {
        player.SetTime(time);
        return hero.energy();
    };
    // One point comes back every two minutes. After 1:59 there are still 3, after 4:01 there are
    // 5, and days later the energy stands at the limit of 100, where no next point is awaited.
    player.TakeHero(R"("energy":3,"last_recover_date":"2026-01-01 10:00:00")");
    EXPECT_EQ(energyAt("2026-01-01 10:01:59"), 3);
    EXPECT_EQ(energyAt("2026-01-01 10:04:01"), 5);
    EXPECT_EQ(energyAt("2026-01-05 10:00:00"), 100);
    EXPECT_EQ(hero.time2NextEnergyChargeMilliSecs(), 0);
    player.SetTime("2026-01-01 10:00:30");
    // Thirty of the 120 seconds have passed, so 90 remain. The clock may move on between the
    // calls, hence the tolerance of a second.
    EXPECT_NEAR(hero.time2NextEnergyChargeMilliSecs(), 90'000, 1000);
    // The minimum is two points away: 90 seconds for the one under way and 120 for the next.
    EXPECT_NEAR(hero.remainedSecondsToMinEnergy(), 90 + 120, 1);
    // The reply gives no recovery date, so time still counts from 10:00:00. Energy above the limit
    // stays until the first point falls due at 10:02, and from then on the limit of 100 applies.
    player.TakeHero(R"("energy":150)");
    EXPECT_EQ(energyAt("2026-01-01 10:01:00"), 150);
    EXPECT_EQ(energyAt("2026-01-01 10:03:00"), 100);
}

TEST(UserUnit, LearnsSkillsWithItsLevel) {
    Heroes player;
    UserUnit& hero = player.Hero(1);
    EXPECT_THAT(hero.skillArr(), testing::ElementsAre(91));
    hero.SetLevel(5);
    // SetLevel alone doesn't report new skills; this call returns those gained since level 1. It
    // names 93 too, though skillArr doesn't list that one afterwards.
    EXPECT_THAT(hero.AddSkillByLevelUp(), testing::ElementsAre(92, 93));
    hero.AddEventSkill(50);
    EXPECT_THAT(hero.skillArr(), testing::ElementsAre(50, 91, 92));
    hero.RemoveEventSkill(50);
    EXPECT_THAT(hero.skillArr(), testing::ElementsAre(91, 92));
    // Falling back to level 1 takes skill 92 away again, so the list follows the level in both
    // directions.
    player.TakeHero(R"("exp":0)");
    EXPECT_THAT(hero.skillArr(), testing::ElementsAre(91));
}

TEST(UserUnit, FightsAtTheLevelThatABattleDictates) {
    Heroes player;
    UserUnit& hero = player.Hero(1);
    hero.SetPiece(Slot::Weapon, 11);
    // The call returns true even where the mode doesn't apply, so its result doesn't tell whether
    // the level has changed.
    EXPECT_TRUE(hero.SetCustomLevelMode(50));
    EXPECT_EQ(hero.level(), 1) << "only some battles dictate levels";

    SceneDataPipe& scene = SceneDataPipe::instance();
    scene.SetBattleMode(EnumData::BattleMode::Arena);
    scene.defaultUnitCustomLevel = 50;
    EXPECT_TRUE(hero.SetCustomLevelMode(50));
    EXPECT_EQ(hero.level(), 50);
    // The dictated level also picks the class: level 50 belongs to job level 2.
    EXPECT_EQ(hero.jobLevel(), 2);
    EXPECT_EQ(hero.weapon(), 11) << "the weapon of the highest step counts";
    EXPECT_TRUE(hero.SetCustomLevelMode(95));
    EXPECT_EQ(hero.jobLevel(), 4) << "there is no further class";
    EXPECT_TRUE(hero.SetCustomLevelMode(10));
    // At level 10 the hero fights with weapon 12 in place of the 11 it was given above.
    EXPECT_EQ(hero.weapon(), 12);
    // A reply during the battle changes only the real level, 350 / 100 + 1 = 4, and the dictated
    // 10 stays in force until the reset.
    player.TakeHero(R"("exp":350)");
    EXPECT_EQ(hero.level(), 10);
    EXPECT_EQ(hero.realLevel(), 4);
    hero.ResetCustomLevelMode();
    EXPECT_EQ(hero.level(), 4);
    // The added 7 is the passive of weapon 11, so the reset has also brought back the hero's own
    // weapon.
    EXPECT_EQ(hero.inte(), Util::GetInitTroopStat(50, *hero.jobDesc(), 4, {}).inte + 7);

    hero.SetCustomLevelMode(50);
    OptimizedBinaryWriter writer;
    hero.WriteInvariants(writer);
    UserUnit& other = player.Hero(2);
    // Reading must take the fields in the order in which they were written. Hero 2 then takes on
    // the level, job and weapon of hero 1, and the final read past the end proves that both sides
    // agree on the length.
    OptimizedBinaryReader reader(writer.bytes());
    EXPECT_TRUE(other.ReadInvariants(reader));
    EXPECT_EQ(other.level(), 50);
    EXPECT_EQ(other.jobID(), 72);
    EXPECT_EQ(other.weaponItem()->id, 11);
    EXPECT_THROW(reader.ReadByte(), RecordError) << "the record holds nothing else";
}

TEST(UserUnit, LosesTreasuresToTheClassicScenario) {
    Heroes player;
    UserUnit& hero = player.Hero(1);
    hero.SetEquippedTreasure(Slot::WeaponTreasure, 101);
    hero.SetEquippedTreasure(Slot::ArmorTreasure, 102);
    hero.SetCustomTreasureFilterMode();
    EXPECT_EQ(hero.weaponTre(), 101u) << "other battles leave treasures alone";
    SceneDataPipe& scene = SceneDataPipe::instance();
    scene.scenarioModeLevel = EnumData::ScenarioModeLevel::Classic;
    scene.treasureFilterUnitSideRestriction = {hero.unitSide()};
    // Both limits must match: the hero's side and the treasure's type. Treasure 101 is of this
    // type and is dropped, while 102 is of another and stays.
    scene.treasureFilterTypeRestriction = {EnumData::TreasureType::MULTIPLAY1};
    hero.SetCustomTreasureFilterMode();
    EXPECT_EQ(hero.weaponTre(), 0u);
    // The filter hides the treasure from weaponTre and from the stats, but the hero still
    // remembers which one it was given.
    EXPECT_EQ(hero.EquippedTreasureSrl(Slot::WeaponTreasure), 101u);
    EXPECT_EQ(hero.armorTre(), 102u);
    EXPECT_EQ(hero.atk(), 27 + 10);
    EXPECT_FALSE((*player.mine.items)[101]->IsEquipped());
    EXPECT_TRUE((*player.mine.items)[102]->IsEquipped());
}

TEST(UserUnit, IsCopied) {
    Heroes player;
    UserUnit& hero = player.Hero(1);
    player.TakeHero(R"("exp":900,"weapon":11,"weapon_tr":101)");
    UserUnit copy;
    hero.DeepCopy(copy, true);
    EXPECT_EQ(copy.srl, 0u);
    EXPECT_EQ(copy.unitSide(), Zorvik::UnitSide::OWN);
    EXPECT_EQ(copy.troopStatWithoutBuff(), hero.troopStatWithoutBuff());
    copy.SetPiece(Slot::Weapon, 12);
    EXPECT_EQ(hero.weaponItem()->id, 11);
    // The copy has no owner whose items it could search, so it carries a treasure item of its own
    // with number 0. Once it belongs to the player, the real item is found by its number.
    EXPECT_EQ(copy.weaponTreItem()->srl, 0u);
    copy.BelongTo(player.mine.weak_from_this());
    EXPECT_EQ(copy.weaponTreItem(), hero.weaponTreItem()) << "with its enhancement and passives";
}

// The UserData of opponents and of old battles isn't found among the players who take part, and can be the
// player's own.
TEST(UserUnit, OfAPlayerWhomNobodyFindsHasItsTreasuresAndRunes) {
    const Heroes player;
    const auto other = std::make_shared<UserData>(false);
    const auto take = [&](const char* myData) { other->Deserialize(ParseJson(myData)); };
    take(R"({"user":{"user_id":7},"items":{"upserted":[{"srl":501,"item_id":13},{"srl":502,"item_id":14}]},
        "runeSlots":{"upserted":[{"srl":1,"user_id":7,"unit_id":1}]},
        "units":{"upserted":[{"srl":9,"user_id":7,"unit_id":1,"weapon_tr":501}]}})");
    const UserUnit& hero = *(*other->units)[9];
    // The hero must reach its items and runes through this owner, since a search by user id 7
    // wouldn't lead to this object.
    EXPECT_EQ(hero.owner(), other.get());
    ASSERT_TRUE(hero.weaponTreItem());
    EXPECT_EQ(hero.weaponTreItem()->srl, 501u);
    EXPECT_TRUE(hero.runeSlot());
    // A later reply that names only the armour treasure must find its item through the same owner.
    take(R"({"units":{"upserted":[{"srl":9,"armor_tr":502}]}})");
    EXPECT_TRUE(hero.armorTreItem());

    UserUnit copy;
    hero.DeepCopy(copy, false);
    EXPECT_EQ(copy.runeSlot(), hero.runeSlot());
}

TEST(UserUnit, StandsBetterOnSomeTiles) {
    using EnumData::BattleMode, EnumData::spAction;
    Heroes player({2200037, 2200253, 2200453, 2200619},
                  {{"TileJobDefenses", Heroes::Sheet("left:int right:int value:int\n7 1 80\n7 2 110")},
                   {"Tiles", Heroes::Sheet("id:int mountainHelp:int mountainDefense:int\n1 90 130\n2 0 0")},
                   {"BattleFields", Heroes::Sheet("id:int tileId:ints\n5 1,2")}});
    UserUnit& hero = player.Hero(1);
    const auto with = [&](spAction passive, int value, int tile = 1) {
        // Takes off the passive of the previous call first, so that each result shows one passive
        // alone.
        hero.RemoveSpAction(SpActionBase::Origin::Cheat);
        hero.AddSpAction(ToInt(passive), value, SpActionBase::Origin::Cheat);
        return hero.GetTileJobDefenese(tile);
    };
    EXPECT_EQ(hero.GetTileJobDefenese(1), 80);
    // Tile 1 gives this hero 80 by its job. This passive puts the tile's mountainHelp of 90 in its
    // place, and MOUNTAINWAR_ASS further down its mountainDefense of 130.
    EXPECT_EQ(with(spAction::MAP_MOUNTAIN_EFFECT_ASS, 1), 90);
    EXPECT_EQ(with(spAction::MAP_EFFECT_ASS, 1), 100);
    // 80 + 30 would be 110, but the passive lifts a tile to 100 at most. Tile 2 already stands at
    // 110 and is neither raised nor cut.
    EXPECT_EQ(with(spAction::ANNIHILATION_MAP_EFFECT_ASSIST, 30), 100);
    EXPECT_EQ(with(spAction::ANNIHILATION_MAP_EFFECT_ASSIST, 30, 2), 110);
    EXPECT_EQ(with(spAction::MOUNTAINWAR_ASS, 1), 130);
    hero.RemoveSpAction(SpActionBase::Origin::Cheat);
    EXPECT_TRUE(hero.IsTileJobDefensePositive(BattleMode::BattleField, 5, 0));
    EXPECT_FALSE(hero.IsTileJobDefensePositive(BattleMode::BattleField, 5, 1))
        << "only that very tile counts";
    EXPECT_FALSE(hero.IsTileJobDefensePositive(BattleMode::Scenario, 5, 2));
    // A skill without data gets a huge price and not zero, so it can't pass for a free one.
    EXPECT_EQ(UserUnit::GetSkillCost(999).amount, 99999999);
}
