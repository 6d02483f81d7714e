/*
 * Checks the developers' tools: writing and editing maps, painting land, searching tables by typed
 * names, cheats, log files, colours and helpers for object trees. Files are mostly tested by a
 * round trip, in which written text is read by the game's own reader and compared. Tables are
 * given as short texts, with a line of typed columns above the rows. Tests that change content
 * work in temporary folders, which are passed to the application after the sample folder.
 */
#include <gtest/gtest.h>

#include <boost/json/parse.hpp>

#include "battle/units/troop_man.h"
#include "core/looks/sprites_lib.h"
#include "data/tables/items.h"
#include "data/tables/story.h"
#include "data/tables/towns.h"
#include "engine/device/collider.h"
#include "engine/drawing/camera.h"
#include "engine/files/files.h"
#include "engine/objects/template.h"
#include "support/content_folder.h"
#include "support/field_battle.h"
#include "support/known_player.h"
#include "support/temporary_folder.h"
#include "support/test_application.h"
#include "tools/cheats.h"
#include "tools/colors.h"
#include "tools/guild_war_tiles.h"
#include "tools/log_records.h"
#include "tools/map_editor.h"
#include "tools/map_orders.h"
#include "tools/map_writer.h"
#include "tools/search_helper.h"
#include "tools/tool_utils.h"
#include "ui/construction.h"

using Zorvik::UnitGroup;

// Every map of the game is read as the same map after it has been written.
TEST(MapWriter, WritesWhatTheGameReads) {
    const KnownPlayer player;
    int objects = 0, decorations = 0;
    for (const auto& file : std::filesystem::directory_iterator(SOURCE_FOLDER "/sample/Map")) {
        SCOPED_TRACE(file.path().stem());
        BattleMapFile map = ReadBattleMap(*engine::ReadFile(file));
        // Two flags at once, 2 and 8, make sure that a combination is written and read, whatever
        // the sample maps contain.
        map.cells[0].noPass = EnumData::NoPass{2 | 8};
        const std::string written = WriteBattleMap(map);
        const BattleMapFile again = ReadBattleMap(written);
        // Equal texts show that the reader loses nothing that the writer writes. Something the
        // writer leaves out would be missing from both texts, so the fields are compared with the
        // first map as well.
        EXPECT_EQ(WriteBattleMap(again), written);
        EXPECT_EQ(again.dimension, map.dimension);
        EXPECT_EQ(again.prefabName, map.prefabName);
        EXPECT_EQ(again.firstCameraPos, map.firstCameraPos);
        EXPECT_TRUE(std::ranges::equal(again.cells, map.cells, [](const auto& a, const auto& b) {
            return a.terrain == b.terrain && a.noPass == b.noPass;
        }));
        EXPECT_TRUE(std::ranges::equal(again.mapObjects, map.mapObjects, [](const auto& a, const auto& b) {
            return a.id == b.id && a.pivotPos == b.pivotPos && a.initState == b.initState &&
                   a.isUnit == b.isUnit && a.occuType == b.occuType && a.isCastle == b.isCastle &&
                   a.levelCorrect == b.levelCorrect && a.sortingLayer == b.sortingLayer;
        }));
        EXPECT_TRUE(std::ranges::equal(again.decorations, map.decorations, [](const auto& a, const auto& b) {
            return a.id == b.id && a.position == b.position && a.scale == b.scale && a.weathers == b.weathers;
        }));
        objects += static_cast<int>(map.mapObjects.size());
        decorations += static_cast<int>(map.decorations.size());
    }
    // Two empty lists are equal too, so the comparisons above mean something just when the samples
    // had objects and decorations.
    EXPECT_TRUE(objects > 0 && decorations > 0);

    // The name has characters that XML must escape, and the position has a fraction and a negative
    // number.
    const EventMapFile scene =
        ReadEventMap(WriteEventMap({{{3, 4}}, {{"Tree & <Well>", {0.5f, -12.48f, 0}}}}));
    EXPECT_EQ(scene.cannotMovableTiles.at(0), IntVector2(3, 4));
    EXPECT_EQ(scene.mapEnvs.at(0).name, "Tree & <Well>");
    EXPECT_EQ(scene.mapEnvs.at(0).position, engine::Vec3(0.5f, -12.48f, 0));

    // A land of 2 by 3 with two tiles and one place for a building; the tiles have to keep their
    // order, so Tiles[1] is the one at 0,2.
    const GuildWarMapData land = GuildWarMapData::Parse(
        WriteGuildWarMap({2, 3, {{{1, 0}, 15000002}, {{0, 2}, 15000001}}, {{{0, 2}, 15010001}}}));
    EXPECT_EQ(land.YCount, 3);
    ASSERT_EQ(land.Tiles.size(), 2u);
    EXPECT_EQ(land.Tiles[1].GridPos, IntVector2(0, 2));
    EXPECT_EQ(land.BuildPlaceDatas.at(0).Id, 15010001);
}

// Units and the sea are there for the editor alone, who finds them again.
TEST(MapWriter, KeepsUnitsAndTheSeaForTheEditor) {
    const KnownPlayer player;
    BattleMapFile map{.dimension = {1, 1}, .prefabName = "", .cells = {{.terrain = 4200001}}};
    // An ordinary decoration in the game's eyes; its weathers, 12, mark the spot in the text that
    // the check of the order below looks for.
    map.decorations.push_back({.id = "Ocean", .weathers = 12});
    // Three kinds of entry: a place with just its order, a leader whose kind of AI takes no target
    // though one is set, and a unit of AI type 10, whose target is kept.
    const std::string written =
        WriteBattleMap(map, {.units = {{.slotOrder = 3},
                                       {.unitId = 7, .isLeader = true, .aiTarget = "Gate"},
                                       {.unitId = 7, .aiType = 10, .aiTarget = "Gate"}},
                             .ocean = {.texture = "Waves", .waveSpeed = {0, 0.5f}}});
    const auto has = [&](const char* part) { return written.find(part) != std::string::npos; };
    EXPECT_TRUE(has("<Order>3</Order>") && has("<Type>0</Type>") && has("<IsLeader>true</IsLeader>"));
    // Both spellings of an empty element count, so the test doesn't depend on how the XML is
    // printed.
    EXPECT_TRUE(has("<AITarget />") || has("<AITarget></AITarget>")) << "units of this kind have no target";
    EXPECT_TRUE(has("<AITarget>Gate</AITarget>") && has("<FaceDirection>back</FaceDirection>"));
    // The ocean's own values have to come before the weathers within its entry.
    EXPECT_LT(written.find("<HorizonColor>"), written.find("<WeatherFlags>12"));
    // The game's reader must not take the editor's units for objects of the map.
    EXPECT_TRUE(ReadBattleMap(written).mapObjects.empty());
    // The game's reader drops the editor's part, and ReadMapEditData picks it up; given both, the
    // writer has to produce the same text again.
    EXPECT_EQ(WriteBattleMap(ReadBattleMap(written), ReadMapEditData(written)), written);
}

TEST(MapEditor, ResizingKeepsTheMiddleOfTheMap) {
    // The table knows object 5 alone, so adding object 6 is refused. As a floor object, 5 goes to
    // the layer for floors unless a layer is named.
    const KnownPlayer player{{"MapObjects", "id:int\tname:text\tisFloor:int\n5\tRug\t1"}};
    BattleMapFile map{
        .dimension = {4, 2}, .prefabName = "", .cells = std::vector<GeoMan::Cell>(8, {.terrain = 4200001})};
    EXPECT_FALSE(MapEditor::AddMapObject(map, 6, {1, 0}));
    ASSERT_TRUE(MapEditor::AddMapObject(map, 5, {1, 0}));
    ASSERT_TRUE(MapEditor::AddMapObject(map, 5, {1, 0}, "Top"));
    // The width grows from 4 to 6, one column on each side, so what was at x = 1 is now at x = 2.
    // Of the 12 cells 8 keep their tile; columns 0 and 5 are left unfilled in both rows.
    MapEditor::Resize(map, {6, 2});
    EXPECT_EQ(MapEditor::CountTiles(map), (std::map<int, int>{{4200001, 8}}));
    EXPECT_EQ(MapEditor::FindUnfilledTiles(map), (std::vector<IntVector2>{{0, 0}, {5, 0}, {0, 1}, {5, 1}}));
    EXPECT_EQ(MapEditor::GetMapObjectAtGridPos(map, {1, 0}), nullptr);
    ASSERT_NE(MapEditor::GetMapObjectAtGridPos(map, {2, 0}), nullptr);
    EXPECT_EQ(MapEditor::GetMapObjectAtGridPos(map, {2, 0})->sortingLayer, "FloorMapObjects")
        << "the object that was added first is found";
    // One call removes one object, the one found first, so the other on the same place comes to
    // light.
    EXPECT_TRUE(MapEditor::DeleteMapObject(map, {2, 0}));
    EXPECT_EQ(MapEditor::GetMapObjectAtGridPos(map, {2, 0})->sortingLayer, "Top");
    EXPECT_FALSE(MapEditor::DeleteMapObject(map, {0, 0}));
    // This fills one of the four empty cells, and the two refused calls after it fill none, which
    // leaves the 3 expected below.
    EXPECT_TRUE(MapEditor::SetTile(map, {5, 1}, 4200002, EnumData::NoPass::East));
    EXPECT_FALSE(MapEditor::SetTile(map, {6, 1}, 4200002)) << "the tile lies beside the map";
    EXPECT_FALSE(MapEditor::SetTile(map, {0, 0}, 4209999)) << "no such tile exists";
    EXPECT_EQ(MapEditor::FindUnfilledTiles(map).size(), 3u);
    EXPECT_EQ(MapEditor::GetLevelAvg({40, 10, 30, 20}), 25);
    // A lone level gives 0 and not 9.
    EXPECT_EQ(MapEditor::GetLevelAvg({9}), 0);
}

TEST(MapEditor, KnowsMaps) {
    // Labels are "name : id" in the order of the table; the filter drops the names that don't
    // contain the typed text.
    const KnownPlayer player{{"BattleMaps", "id:int\tname:text\n4000001\tPlain\n4000002\tFord"}};
    EXPECT_EQ(MapEditor::MapNames(), (std::vector<std::string>{"Plain : 4000001", "Ford : 4000002"}));
    EXPECT_EQ(MapEditor::MapNames("For"), (std::vector<std::string>{"Ford : 4000002"}));
}

TEST(GuildWarTileGroup, TellsWhichTileIsClicked) {
    TestApplication app;
    engine::Camera& camera = *app.stage().Create("Camera")->Add<engine::Camera>();
    camera.SetSize(2);
    auto* const tiles = app.stage().Create("Tiles")->Add<GuildWarTileGroup>();
    // Four columns are numbered 0 to 3, so the tap at 4,0 is just past the edge.
    const GuildWarMapInfo land(4, 3);
    tiles->Init(land);
    // The marker lies on the first tile to be tapped, and must not keep that tap from the land.
    tiles->CreateMarker({2, 1}, SpritesLib::GetTexture("TextureAtlas/UI/GuildWar/Tile_03"),
                        SpritesLib::GetTexture("TextureAtlas/UI/GuildWar/Tile_04"));
    std::vector<IntVector2> clicked;
    tiles->onClicked.Add([&clicked](IntVector2 tile) { clicked.push_back(tile); });
    for (const IntVector2 tile : {IntVector2(2, 1), {0, 2}, {4, 0}})
        app.Tap(camera.WorldToScreen(land.GetHexTileWorldPosition(tile)));
    EXPECT_EQ(clicked, (std::vector<IntVector2>{{2, 1}, {0, 2}})) << "the third tap goes beside the land";
    app.SavePicture("guild_war_tiles");
    // The cases run in order: after 15000002 was chosen, an unknown id has to fall back to
    // 15000001 and not keep the last choice.
    for (const auto& [id, kept] : {std::pair(15000002, 15000002), {-1, 15000001}, {16000000, 15000001}}) {
        tiles->SetTileTypeIndex(id);
        EXPECT_EQ(tiles->GetTileTypeIndex(), kept);
    }
}

TEST(GuildWarTileGroup, TapsPaintTheLand) {
    // The land is written to a folder of the test's own, since each tap that paints changes the
    // stored map.
    const ContentFolder content{
        {"GuildWarMap/Meadow.asset", WriteGuildWarMap({2, 1, {{{0, 0}, 15140001}, {{1, 0}, 15140001}}, {}})}};
    const SampleData data;
    TestApplication app({SOURCE_FOLDER "/sample", content.path()});
    engine::Camera& camera = *app.stage().Create("Camera")->Add<engine::Camera>();
    // Asks for the land by name after each action, so the checks see the stored tile and not just
    // the one on the screen.
    const auto painted = [] { return GuildWarMapData::Load("Meadow")->Tiles.at(1).Id; };
    const auto tap = [&] {
        app.Tap(camera.WorldToScreen(GuildWarMapInfo(2, 1).GetHexTileWorldPosition({1, 0})));
        return painted();
    };
    EXPECT_TRUE(PaintLand("Meadow", 15140003));
    EXPECT_EQ(tap(), 15140003);
    // Another tile is chosen first: if the drag painted by mistake, the stored 15140003 would turn
    // into 15140001.
    app.stage().FindComponent<GuildWarTileGroup>()->SetTileTypeIndex(15140001);
    app.Drag("PaintedLand/GuildWarMarker", {30, 0});
    EXPECT_EQ(painted(), 15140003) << "the view was dragged";
    engine::Object& root = app.MakeUIRoot();
    // The button's collider is stretched to 1280 by 720 to cover the view, so the tap lands on it
    // and the tile stays as it was.
    Util::InstantiateOn<engine::BoxCollider>(app.templates().Load("Prefabs/UI/Button"), &root)
        ->SetSize({1280, 720});
    EXPECT_EQ(tap(), 15140003) << "a button lies over the land";
    // The button has to be gone before the next tap, which is expected to paint again.
    root.DestroyNow();
    EXPECT_FALSE(PaintLand("Meadow", 1)) << "no such tile exists";
    EXPECT_TRUE(PaintLand("Meadow", 15140002));
    EXPECT_EQ(tap(), 15140002);
    // Tile 0 ends the painting; the check comes after one more frame, which gives the objects time
    // to go.
    EXPECT_TRUE(PaintLand("Meadow", 0));
    app.Step();
    EXPECT_EQ(app.stage().Find("PaintedLand"), nullptr);
}

TEST(SearchHelper, FindsWhatDevelopersType) {
    const KnownPlayer player{
        {"Towns", "id:int\tname:text\n3\tStone Ford\n4\tFord\n5\tford"},
        {"BattleMaps", "id:int\tname:text\n7\tSiege (North-Gate)"},
        {"Scenarios", "id:int\taccidentName:text\tBattlemapId:int\n1\tFeud\t0\n2\tRevolt\t7"},
        {"Instances", "id:int\tstate:int\tname:text\n1\t6\tRed Cave\n2\t6\tRed Hill\n3\t8\tRed Cave"}};
    // Blanks and case in the stored names are ignored, so "Stone Ford" is found as "stoneford".
    EXPECT_EQ(SearchHelper::GetTownIdByTownName("stoneford"), 3);
    EXPECT_EQ(SearchHelper::GetTownIdByTownName("Stone Ford"), 0) << "names are typed without blanks";
    EXPECT_EQ(SearchHelper::GetTownIdByTownName("FORD"), 4) << "the first of two equal names counts";
    // Empty input finds nothing, instead of matching the first town.
    EXPECT_EQ(SearchHelper::GetTownIdByTownName(""), 0);
    // Scenario 2 is found by the name of its battle map, 7: without blank, brackets and hyphen
    // "Siege (North-Gate)" reads "SiegeNorthGate". The signs are dropped from the stored name and
    // not from the typed one, so the next search fails.
    EXPECT_EQ(SearchHelper::GetScenarioId("SiegeNorthGate"), 2);
    EXPECT_EQ(SearchHelper::GetScenarioId("Siege(North-Gate)"), 0);
    // Scenario 1 has no map, its number being 0, and is found by its own name.
    EXPECT_EQ(SearchHelper::GetScenarioId("feud"), 1);
    // Instances 1 and 3 have the same name; the state, 8, decides for the third.
    EXPECT_EQ(SearchHelper::GetInstanceIdByName(8, "redcave"), 3);
    const std::string_view parts[] = {"^red", "cave|hill"};
    // Each part is a pattern, and an instance has to match both. The third one would match too,
    // but its state is 8 and not 6.
    EXPECT_EQ(SearchHelper::GetInstanceIdByKeyword(6, parts), (std::vector{1, 2}));
    // Without a part nothing is found, rather than all instances of that state.
    EXPECT_TRUE(SearchHelper::GetInstanceIdByKeyword(6, {}).empty());
}

TEST(CheatTool, KillsAllEnemiesAndNobodyElse) {
    FieldBattle battle;
    const auto alive = [](UnitGroup group) {
        // With the flag set, the word given as the name stands for the whole group. Without it the
        // word is an ordinary name that no unit bears, as the check further down shows.
        return std::ranges::count_if(SearchHelper::GetUnitDatasByName(group, "전체", true), [](auto* unit) {
            return unit->userUnit().res()[EnumData::UnitResType::HP] > 0;
        });
    };
    // Counted before the cheat, to show that it leaves the own side alone. Both sides must have
    // living units first, or the checks after it would prove nothing.
    const auto friends = alive(UnitGroup::OWNALLY);
    EXPECT_GT(friends, 0);
    EXPECT_GT(alive(UnitGroup::ENEMYALLY), 0);
    EXPECT_TRUE(SearchHelper::GetUnitDatasByName(UnitGroup::ENEMYALLY, "전체", false).empty());
    ZorvikCheatTool::KillAllEnemies();
    EXPECT_EQ(alive(UnitGroup::ENEMYALLY), 0);
    EXPECT_EQ(alive(UnitGroup::OWNALLY), friends);
}

TEST(MapOrders, ChangeTheMapOfTheNextBattle) {
    const TemporaryFolder content;
    const auto file = content.path() / "Map/4000001.xml";
    std::filesystem::create_directory(file.parent_path());
    // Orders write to the map's file, so they are given a copy in a folder that goes with the
    // test.
    std::filesystem::copy_file(SOURCE_FOLDER "/sample/Map/4000001.xml", file);
    const SampleData data;
    const TestApplication app({SOURCE_FOLDER "/sample", content.path()});
    // Orders name no map themselves; they change the one whose id is set here.
    GeoMan::instance().mapID = 4000001;
    const auto map = [&file] { return ReadBattleMap(*engine::ReadFile(file)); };
    const std::size_t objects = map().mapObjects.size();
    // The numbers are x, y, tile and closed sides. The place 1,0 is cell 1, and side 2 is west.
    EXPECT_EQ(RunMapOrder("Tile=1,0,4200003,2"), "Done");
    EXPECT_EQ(map().cells[1].terrain, 4200003);
    EXPECT_EQ(map().cells[1].noPass, EnumData::NoPass::West);
    // With an id the order adds an object; without one, as below, it removes the object at that
    // place, which brings the count back.
    EXPECT_EQ(RunMapOrder("MapObject=1,0,4300001"), "Done");
    EXPECT_EQ(map().mapObjects.size(), objects + 1);
    EXPECT_EQ(RunMapOrder("MapObject=1,0"), "Done");
    EXPECT_EQ(map().mapObjects.size(), objects);
    // A refused order answers with empty text. A place outside the map, a size of 0 and an unknown
    // tile for the new cells are all refused.
    EXPECT_EQ(RunMapOrder("Tile=99,0,4200003"), "") << "the tile lies beside the map";
    EXPECT_EQ(RunMapOrder("MapSize=0,20"), "");
    EXPECT_EQ(RunMapOrder("MapSize=99,2,1"), "") << "no such tile exists";
    EXPECT_EQ(RunMapOrder("MapSize=99,2,4200003"), "Done");
    EXPECT_EQ(map().dimension, IntVector2(99, 2));
    // Cell 98 is the last of the first row, far beyond the old map, and has to hold the tile named
    // in the order.
    EXPECT_EQ(map().cells[98].terrain, 4200003);
    EXPECT_NE(RunMapOrder("Tiles").find("4200003: "), std::string::npos);
}

TEST(MapOrders, ClosePlacesOfAStory) {
    const ContentFolder content{{"PermanentData/EventMaps.asset", "id:int\n4100001"}};
    const SampleData data;
    const TestApplication app({SOURCE_FOLDER "/sample", content.path()});
    const auto closed = [&] {
        // value() throws if there is no such file, so the test also fails when the order has
        // written nothing to this folder.
        const auto file = engine::ReadFile(content.path() / "Map/EventMap_4100001.xml");
        return ReadEventMap(file.value()).cannotMovableTiles;
    };
    EXPECT_EQ(RunMapOrder("StoryTile=4100001,3,4"), "Done");
    EXPECT_EQ(closed(), std::vector{IntVector2(3, 4)});
    // The same order given again opens the place, so orders work as a switch.
    EXPECT_EQ(RunMapOrder("StoryTile=4100001,3,4"), "Done");
    EXPECT_TRUE(closed().empty());
    EXPECT_EQ(RunMapOrder("StoryTile=1,3,4"), "") << "no such background exists";
}

// Whatever the messages hold, the log file can be read after each record, and goes on after a restart.
TEST(LogFile, IsAlwaysWhole) {
    const TestApplication app;
    const TemporaryFolder folder;
    // The message holds quotes, angle brackets, an ampersand, a backslash and a line break, which
    // would break the file if they were written as they are.
    const MLogData data{.message = "a \"<b>\" & \\\n",
                        .level = MLogLevel::WARNING,
                        .stackDataList = {{"C:\\a.cpp", "Run()", 7}, {"b.cpp", "main()", 9}}};
    using Type = MLogFileWriter::LogFileType;
    std::filesystem::path json;
    for (std::size_t records = 1; records <= 3; ++records) {
        // A new writer for each record acts as a restart; the count of records shows that it goes
        // on with the file it finds.
        MLogFileWriter writer(folder.path(), Type::JSON);
        json = writer.path();
        EXPECT_TRUE(writer.Write(data));
        // parse throws on text that isn't complete JSON, so the file has to be closed properly
        // after each record.
        const auto root = boost::json::parse(*engine::ReadFile(json)).at("root").as_array();
        ASSERT_EQ(root.size(), records);
        EXPECT_EQ(root.back().at("message").as_string(), data.message);
        EXPECT_EQ(root.back().at("level").as_string(), "WARNING");
        EXPECT_EQ(root.back().at("stack").as_string(), "C:\\a.cpp Line:7 - Run()\n-b.cpp Line:9 - main()\n");
    }
    MLogFileWriter writer(folder.path(), Type::XML, "log");
    const MLogData plain{.message = "<a>", .date = *DateTime::Parse("2020-03-09 23:59:58.5")};
    writer.Write(plain), writer.Write(plain);
    // The whole file is compared: the second record must be placed before the closing root, with
    // index 2, and half a second is written with four digits.
    const std::string element = R"( level="INFO" time="23:59:58.5000" category="Default">&lt;a&gt;</log>)";
    EXPECT_EQ(engine::ReadFile(folder.path() / "log.xml"),
              "<root>\n<log index=\"1\"" + element + "\n<log index=\"2\"" + element + "\n</root>");
    // A missing folder makes Write return false; it is neither created nor reported by an
    // exception.
    EXPECT_FALSE(MLogFileWriter(folder.path() / "missing", Type::XML).Write(plain));

    // Reads the XML file written above, whose first line is the root element. A file that can't be
    // read gives no value.
    EXPECT_EQ(MLogStackData::GetSourceCode(folder.path() / "log.xml", 1, 0), "[E6994D]1: <root>[-]");
    EXPECT_EQ(MLogStackData::GetSourceCode(folder.path() / "none", 1, 0), std::nullopt);
}

TEST(Colors, AreConvertedToHueAndBack) {
    using namespace MUtilColor;
    // Hue is in degrees, saturation and value run from 0 to 1. For hue 300, saturation 0.5 and
    // value 1, the weakest part is 1 * (1 - 0.5) = 0.5, which is the green. Grey and black have no
    // hue of their own, and the way back has to give 0 for it.
    const struct {
        MHsvColor hsv;
        engine::Color rgb;
    } cases[] = {{{0, 1, 1}, {1, 0, 0}},      {{120, 1, 1}, {0, 1, 0}},      {{240, 1, 1}, {0, 0, 1}},
                 {{0, 0, 0.5}, {.5, .5, .5}}, {{300, 0.5, 1}, {1, 0.5f, 1}}, {{0, 0, 0}, {0, 0, 0}}};
    for (const auto& [hsv, rgb] : cases) {
        EXPECT_EQ(ConvertHsvToRgb(hsv), rgb) << hsv.H;
        const MHsvColor back = ConvertRgbToHsv(rgb);
        EXPECT_TRUE(back.H == hsv.H && back.S == hsv.S && back.V == hsv.V) << hsv.H;
    }
    // 360 degrees are the same red as 0. This is tested one way, because the way back gives 0.
    EXPECT_EQ(ConvertHsvToRgb({360, 1, 1}), engine::Color(1, 0, 0));
}

TEST(Colors, FillPictures) {
    EXPECT_EQ(MUtilColor::GenerateHsvSpectrum().size(), 360u);
    // The last of the 360 entries is pure red, not the colour one degree beside it.
    EXPECT_EQ(MUtilColor::GenerateHsvSpectrum().back(), engine::Color(1, 0, 0));
    EXPECT_EQ(MUtilColor::GenerateHSVTexture(1, 3).At(0, 2), engine::Rgba(255, 0, 0))
        << "red is at the bottom";
    // Row 1 of 2 is the lower one, and it is black there whatever hue is asked for.
    EXPECT_EQ(MUtilColor::GenerateColorTexture(2, 2, {0, 1, 0}).At(0, 1), engine::Rgba(0, 0, 0));
}

TEST(LogRecords, TellWhereAnExceptionWasCaught) {
    const engine::LogCapture log;
    // Guard has to stay on the very next line, since the expected line is reckoned from this one.
    const int line = __LINE__ + 1;
    engine::Guard("a call", [] { throw std::runtime_error("fails"); });
    const auto record = MLogData::FromEngine(engine::RecentLog().back());
    // Ends the test before the empty record or trace would be read below.
    ASSERT_TRUE(record && !record->stackDataList.empty());
    EXPECT_EQ(std::filesystem::path(record->stackDataList[0].filePath).filename(), "tools_test.cpp");
    EXPECT_EQ(record->stackDataList[0].line, line);
}

TEST(LogRecords, FramesOfATraceAreParsed) {
    // Four lines give two frames. The second has no place, so its line is 0; "no frame" has no
    // brackets, and "x:y" has no number for a line, so both are dropped. The relative path is
    // joined to the folder given.
    const auto frames = MLogStackData::ParseTrace(
        "Run (Text name) (at Scripts/Run.code:42)\nMain (Text name)\nno frame\nBad () (at x:y)\n", "/home/p");
    ASSERT_EQ(frames.size(), 2u);
    EXPECT_EQ(frames[0].shortMethodName(), "Run");
    EXPECT_EQ(frames[0].filePath, "/home/p/Scripts/Run.code");
    EXPECT_EQ(frames[0].line, 42);
    EXPECT_EQ(frames[1].line, 0);
    // The number is taken as a set of levels: 5 lacks the warning level, while the code for all
    // levels includes it.
    EXPECT_FALSE(MLogLevelExtention::Contains(MLogLevel::WARNING, 5));
    EXPECT_TRUE(MLogLevelExtention::Contains(MLogLevel::WARNING, MLogLevelExtention::getAllLevelCode()));
}

// MUtils finds and switches objects in a tree, and turns places on the screen into places on them.
TEST(ToolUtils, FindAndSwitchObjectsAndConvertPlaces) {
    TestApplication app;
    engine::Object& top = *app.stage().Create("Top");
    engine::Object& deep = *top.CreateChild("First")->CreateChild("Deep");
    // A second "Deep" nearer to the top, which a search level by level would find first.
    top.CreateChild("Deep");
    EXPECT_EQ(MUtils::Search(top, "Deep"), &deep)
        << "the search goes below the first child before the second";
    EXPECT_EQ(MUtils::Search(top, "None"), nullptr);
    auto& collider = *deep.Add<engine::BoxCollider>();
    // The collider sits two levels below top, so the switch has to reach further than the direct
    // children.
    MUtils::setColliderEnable(top, false);
    EXPECT_FALSE(collider.IsEnabled());

    auto& camera = *app.stage().Create("Camera")->Add<engine::Camera>();
    top.SetPosition(engine::Vec2{3, 0});
    const engine::Vec2 middle = app.graphics().size() / 2;
    // The middle of the screen is x = 0 in the world, and top stands at 3, so the place relative
    // to it is -3.
    EXPECT_NEAR(MUtils::ToLocalPosFromScreenPos(camera, middle, top).x, -3, 1e-3);
    const float height = MUtils::ToLocalDeltaFromScreenDelta(camera, app.graphics().size(), top).y;
    // A camera's size is half the height it shows, so the whole screen is twice that size.
    EXPECT_NEAR(height, 2 * camera.size(), 1e-3);
    MUtils::AllCameraEnable(false);
    EXPECT_FALSE(camera.IsEnabled());

    for (const char* const each : {"First", "First/Deep"}) top.Find(each)->SetActive(false);
    camera.StartRoutine(MUtils::ActivateAllChildrenWithCoroutine(&top));
    // The first level is switched on at once and the one below it in a later frame, so Deep is
    // still off here and on after two frames.
    EXPECT_TRUE(top.Find("First")->IsActive() && !deep.IsActive());
    app.Step(2);
    EXPECT_TRUE(deep.IsActive());

    EXPECT_FALSE(MUtils::CheckGUIDoubleClick({5, 5}, 10, 0.3f));
    // 10 frames are 0.2 seconds, within the 0.3 allowed, and the second click is 1 pixel away,
    // within 10. The 50 frames further down are a whole second, so the third click comes too late.
    app.Step(10);
    EXPECT_TRUE(MUtils::CheckGUIDoubleClick({6, 5}, 10, 0.3f));
    app.Step(50);
    EXPECT_FALSE(MUtils::CheckGUIDoubleClick({6, 5}, 10, 0.3f));
}
