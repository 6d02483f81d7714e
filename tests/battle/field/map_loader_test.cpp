/*
 * Loads maps and puts units on them, first with the sample maps and then with small ones written
 * in the tests. ReadBattleMap turns XML into a BattleMapFile or throws a MapFileError; MapLoader
 * loads a map by its id, sets levels, spawns units and makes clones, while GeoMan holds the tiles
 * and TroopMan the units. Each test creates a KnownPlayer before it touches these singletons,
 * since that supplies the tables and the player's goods.
 */
#include "battle/field/map_loader.h"

#include <gtest/gtest.h>

#include "battle/effects/effect_turn.h"
#include "battle/field/battle_map_object.h"
#include "battle/field/map_common_func.h"
#include "battle/field/quick_path_finder_context.h"
#include "battle/units/troop_man.h"
#include "core/battle/scene_data_pipe.h"
#include "data/tables/battle_maps.h"
#include "data/tables/items.h"
#include "data/tables/units.h"
#include "player/goods/user_items.h"
#include "player/user_data_util.h"
#include "script/commands/guild_siege_commands.h"
#include "script/commands/placements.h"
#include "script/event_scenario.h"
#include "script/target_info.h"
#include "script/xml_importer.h"
#include "support/known_player.h"

using Zorvik::UnitSide;

namespace {

constexpr int infantry = 1100004;

// The map is two tiles wide and one high, so a complete one needs exactly the places (0, 0) and
// (1, 0). The rest follows the tiles as further elements.
std::string MapWith(const std::string& tiles, const std::string& rest = "") {
    return R"(<?xml version="1.0"?><Map><XCount>2</XCount><YCount>1</YCount><Tiles>)" + tiles + "</Tiles>" +
           rest + "</Map>";
}
// Without a position a tile lies at (0, 0), which the tests below rely on.
const std::string left = "<Tile><Id>4200001</Id></Tile>";
const std::string right = "<Tile><Id>4200002</Id><Position><X>1</X><Y>0</Y></Position></Tile>";

}  // namespace

// Every sample map can be played: units on foot can go everywhere but into deep water and walls, and the
// map's script tells which units fight there, and where.
TEST(MapLoader, LoadsMapsOfOnePiece) {
    int maps = 0;
    // File names are map ids: the stem is parsed as a number, both for loading and for finding the
    // table row.
    for (const auto& file : std::filesystem::directory_iterator(SOURCE_FOLDER "/sample/Map")) {
        SCOPED_TRACE(file.path().stem());
        const KnownPlayer player;
        MapLoader& loader = MapLoader::instance();
        loader.Load(std::stoi(file.path().stem()));
        EXPECT_EQ(GeoMan::instance().mapObjects().size(), loader.file().mapObjects.size());
        const IntVector2 size = GeoMan::instance().dimension();
        // The middle of a map may be water or wall, so the search starts there and takes a tile on
        // which the unit can stand.
        const IntVector2 start =
            MapCommonFunc::GetSettableGridPosAsJobType({size.x / 2, size.y / 2}, 1210002);
        UnitData& unit =
            loader.InstantiateNewUnit({.unitId = infantry, .unitSide = UnitSide::OWN, .deployPos = start});
        QuickPathFinderContext context;
        // A range of 255 replaces the unit's own, so that terrain and not movement decides how far
        // it gets.
        context.Init(unit, 255);
        context.BuildFindingArea(true);
        // The tiger lies on an islet, for healers alone.
        const auto isIslet = [&](IntVector2 at) {
            return file.path().stem() == "4000083" && at == IntVector2(7, 5);
        };
        // Checks both directions: a passable tile must be reached, and an impassable one must not.
        // A passable tile cut off from the start therefore fails as well.
        for (const TileNode& node : context.nodes())
            if (!isIslet(node.gridPos))
                EXPECT_EQ(node.movePower > 0, node.tileCost < TileNode::impassable)
                    << node.gridPos.ToString();

        EventScenes script;
        const BattleMap* const row = Rows<BattleMap>()[std::stoi(file.path().stem())];
        // The row is tested first, because its script is read only if it exists. A failure here
        // ends the whole test, not just this map.
        ASSERT_TRUE(row && XmlImporter::Import(row->eventScript, script)) << "the battle has no end";
        // Checks that the placed units stand on reachable tiles, and returns whether there were
        // any. An empty list passes the check but yields false, so the caller can demand at least
        // one unit.
        const auto stand = [&](const auto& units) {
            for (const auto* const placed : units) {
                IntVector2 place;
                // The commands name their place either pos or position; the choice is made at
                // compile time for each command type.
                if constexpr (requires { placed->pos; })
                    place = placed->pos;
                else
                    place = placed->position;
                if (!isIslet(place)) EXPECT_GT(context.GetTileNode(place)->movePower, 0) << place.ToString();
            }
            return !units.empty();
        };
        // The single | evaluates both sides. With || the second list would go unchecked as soon as
        // the first had a unit.
        EXPECT_TRUE(stand(EventScenario::Find<EventCmd0x4B>(script)) |
                    stand(EventScenario::Find<EventCmd621>(script)));
        // Areas within which players place their defenders.
        std::vector<IntRect> areas;
        for (const EventCmd631* const area : EventScenario::Find<EventCmd631>(script))
            areas.push_back(area->rect);
        for (const EventCmd636* const slot : EventScenario::Find<EventCmd636>(script))
            areas.insert(areas.end(), slot->coords.begin(), slot->coords.end());
        // Walks through each area row by row: with a width of 3, index 4 is the tile one to the
        // right and one down from the corner.
        for (const IntRect& area : areas)
            for (int i = 0; i < area.width * area.height; ++i) {
                const IntVector2 place{area.x + i % area.width, area.y + i / area.width};
                EXPECT_GT(context.GetTileNode(place)->movePower, 0) << place.ToString();
            }
        // Either an area for the player's defenders or a unit placed by one of these commands is
        // enough, but again all the lists are checked.
        EXPECT_TRUE(!areas.empty() | stand(EventScenario::Find<EventCmd0x47>(script)) |
                    stand(EventScenario::Find<EventCmd620>(script)) |
                    stand(EventScenario::Find<EventCmd633>(script)) |
                    stand(EventScenario::Find<EventCmd629>(script)) |
                    stand(EventScenario::Find<EventCmd641>(script)));
        ++maps;
    }
    // Without this, an empty folder would pass with no map tested.
    EXPECT_GT(maps, 0);
}

TEST(MapFile, IsRead) {
    const KnownPlayer player;
    // This tile comes first in the XML although it lies at (1, 0), to show that cells are ordered
    // by place and not by appearance.
    const std::string walled =
        "<Tile><Id>4200002</Id><Position><X>1</X><Y>0</Y></Position>"
        "<NoPass><E>0</E><W>1</W><S>0</S><N>1</N></NoPass></Tile>";
    const BattleMapFile map = ReadBattleMap(MapWith(walled + left, R"(
        <Camera><Position><X>3</X><Y>4</Y></Position></Camera>
        <MapObjects><MapObject><Id>7</Id><IsUnit>True</IsUnit><OccuType>ALL</OccuType></MapObject></MapObjects>
        <EnvObjs><EnvObj><Id>Ocean</Id></EnvObj></EnvObjs>
        <EnvObjs><EnvObj><Id>Tree</Id><Position><X>0.5</X><Y>-1</Y><Z>0</Z></Position>
                 <WeatherFlags>rain, snow</WeatherFlags></EnvObj></EnvObjs>)"));
    ASSERT_EQ(map.cells.size(), 2u);
    EXPECT_EQ(map.cells[0].terrain, 4200001);
    // The sides marked 1, W and N, become the bits 2 and 8; those marked 0 add nothing.
    EXPECT_EQ(ToInt(map.cells[1].noPass), 2 | 8);
    EXPECT_EQ(map.firstCameraPos, IntVector2(3, 4));
    ASSERT_EQ(map.mapObjects.size(), 1u);
    EXPECT_TRUE(map.mapObjects[0].isUnit);
    EXPECT_EQ(map.mapObjects[0].occuType, EnumData::OccupyType::ALL);
    // An object without a position gets (-1, -1), unlike a tile, which falls back to (0, 0).
    EXPECT_EQ(map.mapObjects[0].pivotPos, IntVector2(-1, -1));
    // The file has two EnvObjs elements, and the entries of both are gathered in one list.
    ASSERT_EQ(map.decorations.size(), 2u);
    // A list of weathers separated by commas becomes a single number with the flags combined.
    EXPECT_EQ(map.decorations[1].weathers, 12);
}

TEST(MapFile, NamesItsFaults) {
    const KnownPlayer player;
    // Returns the message of a MapFileError, or "none" if the map was read. Other exceptions pass
    // through and fail the test.
    const auto faultIn = [](const std::string& xml) -> std::string {
        try {
            ReadBattleMap(xml);
            return "none";
        } catch (const MapFileError& error) {
            return error.what();
        }
    };
    EXPECT_EQ(faultIn(MapWith(left + right)), "none");
    EXPECT_EQ(faultIn(MapWith(left)), "a tile is missing: Tiles");
    EXPECT_EQ(faultIn(MapWith(left + left)), "two tiles at one place: (0, 0)");
    // Id 5 is unknown too, but the doubled place is reported first. The next check has the tile
    // alone and gets the message about its id.
    EXPECT_EQ(faultIn(MapWith(left + "<Tile><Id>5</Id></Tile>")), "two tiles at one place: (0, 0)");
    EXPECT_EQ(faultIn(MapWith("<Tile><Id>5</Id></Tile>")), "no such tile: (0, 0)");
    EXPECT_EQ(faultIn(MapWith("<Tile><Id>x</Id></Tile>")), "no number: Id");
    // X runs from 0 to 1 on this map, so 2 is the first column outside it.
    EXPECT_EQ(faultIn(MapWith("<Tile><Position><X>2</X><Y>0</Y></Position></Tile>")),
              "a tile off the map: (2, 0)");
    EXPECT_EQ(faultIn("<Map/>"), "no map is that large: XCount");
    // Only the start is compared, which leaves the wording of the details open.
    EXPECT_EQ(faultIn("<Map").substr(0, 6), "no XML");
}

// The computer's units are about as strong as those whom the player sends.
TEST(MapLoader, LevelsFollowTheDeck) {
    KnownPlayer player;
    player.Take(R"({"user":{"user_id":7}})");
    {
        const engine::LogCapture noScene;
        player.app.LoadScene("BattleMap");
        player.app.Step();
    }
    SceneDataPipe& battle = SceneDataPipe::instance();
    const MapLoader::LevelBounds bounds{.minLv = 10,
                                        .maxLv = 30,
                                        .lvCorrect = 2,
                                        .minLvH = -1,
                                        .maxLvH = -1,
                                        .lvCorrectH = -1,
                                        .lvCorrectC = -1,
                                        .lvClassicMy = 25};
    // An empty deck gives level 1, not the map's minimum of 10.
    EXPECT_EQ(MapLoader::GetAdjustedLevelAvg(bounds), 1) << "no hero is picked";
    const auto averageFor = [&](std::initializer_list<int> levels) {
        // Picks from the previous call would otherwise count towards the average. The units added
        // then may stay with the player, as only picked ones matter.
        battle.pickedUnitSrls.Clear();
        int place = 0;
        for (const int level : levels)
            battle.pickedUnitSrls[place++] = {.srl = player.mine.AddUnit(infantry, "", 1, level)};
        return MapLoader::GetAdjustedLevelAvg(bounds);
    };
    // The average of 22.5 is rounded down, and lvCorrect adds 2.
    EXPECT_EQ(averageFor({20, 25}), 24);
    // Level 1 is raised to minLv 10 before averaging: 10 and 21 give 15, and the correction makes
    // it 17.
    EXPECT_EQ(averageFor({1, 21}), 17) << "weak heroes count as the map's least level";
    // 38 plus 2 is 40, which is cut to maxLv 30. In the next case 48 plus 2 is 50, and so great a
    // lead lifts the result to 35.
    EXPECT_EQ(averageFor({38}), 30) << "the level lies ten too high";
    EXPECT_EQ(averageFor({48}), 35) << "the level lies twenty too high";
    battle.SetBattleMode(EnumData::BattleMode::Instance);
    // In an instance battle maxLv is a firm limit, even for the deck that reached 35 before.
    EXPECT_EQ(averageFor({48}), 30);
    battle.SetBattleMode(EnumData::BattleMode::Scenario);
    battle.scenarioModeLevel = EnumData::ScenarioModeLevel::Hard;
    // Hard mode lands ten above the plain 20 + 2, and may exceed maxLv.
    EXPECT_EQ(averageFor({20}), 32);
    EXPECT_EQ(MapLoader::GetLevelCorrected(40, 3, 1210002), 48);
    battle.scenarioModeLevel = EnumData::ScenarioModeLevel::Classic;
    // Classic mode starts from lvClassicMy and not from the deck's 20: 25 + 2 = 27.
    EXPECT_EQ(averageFor({20}), 27);
    battle.scenarioModeLevel = EnumData::ScenarioModeLevel::Normal;
    // In normal mode the correction is simply added, 40 + 3; in hard mode the same call gave five
    // levels more.
    EXPECT_EQ(MapLoader::GetLevelCorrected(40, 3, 1210002), 43);
}

TEST(MapLoader, SpawnsUnits) {
    const KnownPlayer player;
    GeoMan::instance().SetTiles({10, 10}, std::vector<GeoMan::Cell>(100, {.terrain = 4200001}));
    SceneDataPipe::instance().deckLevelAvg = 20;
    MapLoader& loader = MapLoader::instance();
    UnitData& unit =
        loader.UnitSpawn({.unitId = infantry, .nick = "guard", .deployPos = {2, 2}}, {.level = 3});
    // The spawn level is an offset to the deck's average: 20 + 3. With forceAbsoluteLevel, as for
    // the giant below, it is the level itself.
    EXPECT_EQ(unit.userUnit().level(), 23);
    EXPECT_EQ(unit.nickName, "guard");
    UnitData& nameless = loader.UnitSpawn({.unitId = infantry, .deployPos = {8, 8}}, {.level = 3});
    EXPECT_EQ(nameless.nickName, Rows<Unit>()[infantry]->name)
        << "scripts find a nameless unit by its kind's name";
    TroopMan::instance().UnregisterUnit(nameless);
    // Removing one unit leaves another of the same kind untouched.
    EXPECT_TRUE(unit.isAlive());
    UnitData& second =
        loader.UnitSpawn({.unitId = infantry, .nick = "guard", .deployPos = {3, 2}}, {.level = 3});
    EXPECT_NE(&second.userUnit(), &unit.userUnit()) << "both guards stand, and fall one by one";
    TroopMan::instance().UnregisterUnit(unit);
    UnitData& again =
        loader.UnitSpawn({.unitId = infantry, .nick = "guard", .deployPos = {2, 2}}, {.level = 3});
    // The name is free again once its bearer is unregistered, so the spawn takes up the former
    // user unit instead of making a new one.
    EXPECT_EQ(&again.userUnit(), &unit.userUnit()) << "the fallen guard comes back";
    UnitData& tall = loader.UnitSpawn(
        {.unitId = infantry, .nick = "giant", .deployPos = {5, 5}, .hiddenByEvent = true, .unitSize = {2, 2}},
        {.level = 3, .forceAbsoluteLevel = true});
    EXPECT_EQ(tall.userUnit().level(), 3);
    EXPECT_FALSE(tall.isActive());
    std::vector<IntVector2> tiles;
    // A large unit has a part on each tile it covers, its own included, and baseUnit leads from a
    // part back to the unit. The deploy position (5, 5) is the corner with the highest
    // coordinates, so the body reaches back to (4, 4).
    for (const UnitData* const part : TroopMan::instance().allUnitData())
        if (part != &tall && &part->baseUnit() == &tall) tiles.push_back(part->gridPos());
    EXPECT_EQ(tiles, (std::vector<IntVector2>{{4, 4}, {4, 5}, {5, 4}, {5, 5}}));
    TargetInfo corner;
    corner.targetRange = EnumData::TargetRange::AREA;
    corner.forceFlags = Zorvik::ForceFlag::OWN | Zorvik::ForceFlag::ENEMY;
    corner.startPos = corner.endPos = {4, 4};
    // The area is the single tile (4, 4), where only a part stands, yet the unit itself is
    // returned, once, and even though it is inactive.
    EXPECT_EQ(corner.GetUnits(), (TroopMan::Units{&tall})) << "a large unit stands on each of its tiles";
}

TEST(MapLoader, CopiesUnitsThatCanRecallAClone) {
    const KnownPlayer player{{"Passives", "id:int\tdivisorVal:int\n2200180\t1"}};
    GeoMan::instance().SetTiles({10, 10}, std::vector<GeoMan::Cell>(100, {.terrain = 4200001}));
    MapLoader& loader = MapLoader::instance();
    UnitData& unit =
        loader.UnitSpawn({.unitId = infantry, .nick = "twin", .deployPos = {2, 2}}, {.level = 3});
    // Without the RECALL_CLONE action no clone is made, and the result is null.
    EXPECT_FALSE(loader.CreateCloneUnit(unit));
    unit.userUnit().AddSpAction(ToInt(EnumData::spAction::RECALL_CLONE), 1, SpActionBase::Origin::Cheat);
    UserData& owner = *unit.userUnit().owner();
    // Takes the first weapon treasure not bound to a particular unit. The table must hold one, as
    // the result is dereferenced at once.
    const Item& sword = *std::ranges::find_if(Rows<Item>(), [](const Item& item) {
        return item.slot == ToInt(EnumData::ItemSlotType::WEAPON_TREASURE) && item.unitId == 0;
    });
    const std::uint64_t treasure = UserDataUtil::MakeNewEquipable(*owner.items, sword.id, 1);
    unit.userUnit().SetEquippedTreasure(UserUnit::EquipSlot::WeaponTreasure, treasure);
    UnitData* const clone = loader.CreateCloneUnit(unit);
    ASSERT_TRUE(clone);
    EXPECT_EQ(clone->nickName, "twin_clone");
    // The clone's name gets a suffix, so looking up "twin" still finds the hero.
    EXPECT_EQ(TroopMan::instance().GetUnitID2Unit(infantry, "twin"), &unit);
    // The clone carries the hero's own item entry, not a copy of it, which is why the last check
    // of this test matters.
    EXPECT_EQ(clone->userUnit().weaponTreItem(), (*owner.items)[treasure]);
    EXPECT_EQ(clone->userUnit().troopStatWithoutBuff(), unit.userUnit().troopStatWithoutBuff());
    const auto turns = [&] { return std::pair(unit.actionTurn(), clone->actionTurn()); };
    std::make_shared<EffectUnitSpecificCount>(UnitData::SpecificCount::ActionTurn, *clone, 1)->Apply();
    EXPECT_EQ(turns(), std::pair(0, 1)) << "the double's turns aren't the hero's";
    std::make_shared<EffectUnitSpecificCount>(UnitData::SpecificCount::ActionTurn, unit, 1)->Apply();
    EXPECT_EQ(turns(), std::pair(1, 1)) << "nor are those of a unit with a name of its own lost";
    EXPECT_EQ(clone->unitSide(), UnitSide::OWN);
    EXPECT_EQ(clone->gridPos().ManhattanDistance(unit.gridPos()), 1);
    EXPECT_EQ(clone->userUnit().level(), unit.userUnit().level());
    clone->userUnit().AddSpAction(ToInt(EnumData::spAction::RECALL_CLONE), 1, SpActionBase::Origin::Cheat);
    // A clone can't be cloned, even when it has the action itself.
    EXPECT_FALSE(loader.CreateCloneUnit(*clone));
    clone->userUnit().persist = false;
    // Tears the troop down at once, so that the effect on the owner's items can be seen while the
    // player still exists.
    TroopMan::instance().object().DestroyNow();
    EXPECT_TRUE((*owner.items)[treasure]) << "the hero's treasure doesn't go with the double";
}
