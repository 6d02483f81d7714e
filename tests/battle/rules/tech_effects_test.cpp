/*
 * Checks what research does for units in battle and for the stats of heroes. The fixture builds
 * its own tables in which the value of a research equals the end of its id, then gives the player
 * the whole list. An expected number therefore shows which research has counted. One test asks
 * about units, where class, terrain and owner matter, and the other asks by player and class id
 * without placing a unit.
 */
#include "battle/rules/tech_effects.h"

#include <gtest/gtest.h>

#include "core/texts/format.h"
#include "data/tables/jobs.h"
#include "data/tables/lords.h"
#include "player/land/user_techs.h"
#include "player/units/npc_data.h"
#include "player/user_data_util.h"
#include "support/sample_battle.h"

using namespace TechEffectJudgment;

namespace {

// Adding the short number gives the id: research 6 is 2500006, and 1010 is 2501010.
constexpr int firstTech = 2500000;

// The table of cases is filled in braces, where an int result can't turn into a float without a
// cast.
float F(int number) { return static_cast<float>(number); }

// Classes by what follows 1210000 in their id: their first weapon, whether they shoot, and their style.
struct Class {
    int number, weapon, isProjectile = 0, style = 1;
};
// {3, 3, 1} is class 1210003, whose first weapon is 3 and which shoots.
constexpr Class classes[] = {{2, 1},  {3, 3, 1}, {5, 1},  {6, 1},        {8, 2},
                             {12, 5}, {16, 1},   {19, 1}, {30, 0, 0, 3}, {42, 0, 0, 3}};

// A player who has researched everything, and each research is worth its short number.
struct ResearchedBattle : SampleBattle {
    // The first three are terrains, while flood and quake are ids in the Skills sheet at the end
    // of Tables.
    static constexpr int plain = 4200001, woods = 4200003, river = 4200014, flood = 91, quake = 92;
    static constexpr int holds = 100;  // Jobs id of a class without heroes, less the weapon that it holds

    // Tables is static, so it can be called for the base class before this object exists. The
    // techs can be listed afterwards because the base has received the sheets by then.
    ResearchedBattle() : SampleBattle({}, Tables()) {
        std::string known;
        // The comma goes in front of each entry but the first, which keeps the list valid JSON.
        for (const Tech& tech : Rows<Tech>())
            known += (known.empty() ? "" : ",") + Format(R"({"tech_id":{0},"lev":1})", tech.id);
        Take(R"({"techs":{"upserted":[)" + known + "]}}");
        GeoMan::instance().SetTiles({3, 1}, {{.terrain = plain}, {.terrain = woods}, {.terrain = river}});
    }
    // The field is one row of three tiles: plain at 0, woods at 1 and river at 2. Any other
    // terrain would also land on the river. Units of the same terrain share a tile.
    UnitData& On(int tile, int jobType, UnitSide side = UnitSide::OWN) {
        return Add("unit", {tile == plain ? 0 : tile == woods ? 1 : 2, 0}, side, jobType);
    }

private:
    static SampleData::Tables Tables() {
        std::string units =
            "id:int jobType:int str:int cha:int wis:int dex:int luck:int hp:int mp:int cost:int";
        std::string lines =
            "id:int lv:ints job:ints maxAtk:int maxDef:int maxInt:int maxAgi:int maxMor:int maxHp:int";
        std::string jobs = "id:int move:int style:int itemType:ints isProjectile:int";
        // The three rows of a class hang together by its number: unit 2 has the job type 1210002,
        // which leads to job 2.
        for (const Class& each : classes) {
            units += Format("\n{0} {1} 50 50 50 50 50 100 10 1", each.number, 1210000 + each.number);
            lines += Format("\n{0} 99 {1} 900 900 900 900 900 5000", 1210000 + each.number, each.number);
            jobs += Format("\n{0} 5 {1} {2} {3}", each.number, each.style, each.weapon, each.isProjectile);
        }
        // These jobs have no unit. Their ids run from 101 to 109, so that 103 holds weapon 3.
        for (int weapon = 1; weapon <= 9; ++weapon) jobs += Format("\n{0} 5 1 {1} 0", holds + weapon, weapon);
        std::string techs = "id:int val:ints";
        // The second series starts again at 1, so this makes 2500001 with value 1 and also 2501001
        // with value 1001.
        for (const int series : {0, 1000})
            for (int i = 1; i <= 31; ++i) techs += Format("\n{0} {1}", firstTech + series + i, series + i);
        return {{"Units", Sheet(units)},
                {"JobTypes", Sheet(lines)},
                {"Jobs", Sheet(jobs)},
                {"Teches", Sheet(techs)},
                {"Skills", Sheet("id:int skillType:int\n91 1\n92 2")}};
    }
};

}  // namespace

TEST(TechEffects, HelpOnlyTheirUnits) {
    ResearchedBattle battle;
    const auto plain = ResearchedBattle::plain, woods = ResearchedBattle::woods,
               river = ResearchedBattle::river;
    const UnitData &footman = battle.On(plain, 2), &archer = battle.On(plain, 3),
                   &spear = battle.On(plain, 8), &climber = battle.On(plain, 12),
                   &ship = battle.On(river, 19), &wall = battle.On(plain, 30), &hidden = battle.On(woods, 12);
    const UnitData& foe = battle.On(plain, 2, Zorvik::UnitSide::ENEMY);
    UnitData &tower = battle.On(plain, 42, Zorvik::UnitSide::ENEMY),
             &gate = battle.On(plain, 30, Zorvik::UnitSide::ENEMY);
    // Research is looked up by owner. These two get the uid of the enemy side, whereas foe is left
    // without it and is expected to show no research.
    for (UnitData* const facility : {&tower, &gate})
        facility->userUnit().uid = UserDataUtil::Side2UId(Zorvik::UnitSide::ENEMY);
    // The enemy side gets the player's techs, which the cases of the gate and the tower need.
    EventNPCData::instance()->CopyTech(*battle.mine.techs);

    // The difference names the research that counted: 50 to 43 is number 7, 100 to 111 is number
    // 11, and 100 to 73 is number 27. It need not be the number in the function's name. For the
    // wall struck, 1019 is taken as a percentage of 100 and not added to it.
    const struct {
        const char* what;
        float is, expected;
    } cases[] = {
        {"hit a footman", GetValue_2500006(footman, 50), 43},
        {"hit an archer", GetValue_2500006(archer, 50), 50},
        {"hit a footman without research", GetValue_2500006(foe, 50), 50},
        {"a skill on class 16", GetValue_2500026(battle.On(plain, 16), 50), 24},
        {"a skill on a footman", GetValue_2500026(footman, 50), 50},
        {"a spear in the woods", GetValue_2500010(battle.On(woods, 8), 100), 111},
        {"a spear elsewhere", GetValue_2500010(spear, 100), 100},
        {"a building struck", GetValue_2500019(footman, wall, 100), 120},
        {"a man struck", GetValue_2500019(footman, archer, 100), 100},
        {"an arrow", F(GetValue_2500023(archer)), 23},
        {"a sword", F(GetValue_2500023(footman)), 0},
        {"class 5 against riders", GetValue_2500028(battle.On(plain, 5), 100), 128},
        {"others against riders", GetValue_2500028(footman, 100), 100},
        {"a wall struck", GetValue_2501019(wall, 100), 1019},
        {"a footman struck", GetValue_2501019(footman, 100), 100},
        {"a ship shot at", GetValue_2500027(ship, 100, archer), 73},
        {"a ship boarded", GetValue_2500027(ship, 100, footman), 100},
        {"a ship on land", GetValue_2500027(battle.On(plain, 19), 100, archer), 100},
        {"a ship in a flood", GetValue_2500027(ship, 100, ResearchedBattle::flood), 73},
        {"a ship in a quake", GetValue_2500027(ship, 100, ResearchedBattle::quake), 100},
        {"a climber in a quake", GetValue_2500030(climber, 100, ResearchedBattle::quake), 70},
        {"a climber in a flood", GetValue_2500030(climber, 100, ResearchedBattle::flood), 100},
        {"thrown back by a gate", GetValue_2501011(gate, 100), 1111},
        {"thrown back by a tower", GetValue_2501011(tower, 100), 1107},
        {"thrown back by the own wall", GetValue_2501011(wall, 100), 100},
        {"an archer at a footman beside it", F(GetValue_2500014(archer, footman)), 15},
        {"an archer at an archer", F(GetValue_2500014(archer, archer)), 0},
        {"class 6 at its corners", F(GetValue_2500024(battle.On(plain, 6))), 24},
        {"a climber in the woods is first", F(GetValue_2500031(hidden)), 1},
        {"a climber on the plain isn't", F(GetValue_2500031(climber)), 0},
    };
    for (const auto& [what, is, expected] : cases) EXPECT_FLOAT_EQ(is, expected) << what;
}

TEST(TechEffects, RaiseWhatHeroesHave) {
    // The object isn't used again, but building it loads the tables and the research of player 7.
    const ResearchedBattle battle;
    EXPECT_EQ(GetValue_2500002(7, 10), 13);
    EXPECT_EQ(GetValue_2501004(7, 100), 1105);
    // The functions here take class ids, so 1210043 and 1210009 work without a row in classes.
    const std::pair<int, int> hitPoints[] = {{1210042, 1006}, {1210043, 1006}, {1210030, 1010}, {1210002, 0}};
    for (const auto& [jobType, percent] : hitPoints) EXPECT_EQ(GetValue_2501010(jobType, 7), percent);
    EXPECT_EQ(GetValue_2500025(7, 1210009, 100), 125);
    EXPECT_EQ(GetValue_2500025(7, 1210002, 100), 100);
    EXPECT_EQ(GetValue_2500025(8, 1210009, 100), 100) << "player 8 has no research";
    // Swords, spears, bows, crossbows, clubs, cannons, fans, knives; and nothing to hold.
    const int attack[] = {5, 9, 13, 13, 16, 18, 17, 17, 0};
    // Weapon 1 reads job 101 and attack[0], hence 105. Weapon 9 gains nothing.
    for (int weapon = 1; weapon <= 9; ++weapon) {
        const Job& job = *Rows<Job>()[ResearchedBattle::holds + weapon];
        EXPECT_EQ(GetIncreasedAtkAsTech(7, job, 100), 100 + attack[weapon - 1]) << weapon;
    }
}
