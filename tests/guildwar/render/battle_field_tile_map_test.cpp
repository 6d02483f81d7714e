// The map of a guild war whose steps the test makes up.
#include "guildwar/render/battle_field_tile_map.h"

#include <gtest/gtest.h>

#include "engine/drawing/text_mesh.h"
#include "guildwar/store/buffer_writer.h"
#include "sample_data.h"
#include "support/test_application.h"

namespace GuildWar {

namespace {

constexpr std::uint64_t us = 1, them = 2;
constexpr int shields = 15200001, castle = 15150001, tower = 15150004;

// Corps 7 belongs to the player's guild, which sees the land up to the eighth column.
struct SeenWar : testing::Test {
    // The tables get the snapshot and tell it before the scene is loaded, so the map finds a
    // complete war in RenderingDataInit(). The guild whose sight counts must be set by then as
    // well.
    SeenWar() {
        CorpsInformation info;
        info.mutate_corps_id(7);
        info.mutate_job_id(shields);
        info.mutate_max_military_power(5000);
        World world;
        // The war ends at 600,000 ms. The clock of the fixture starts at 1000 and moves on by a
        // few seconds at most, so no test reaches the end.
        world.mutate_play_end(600'000);
        world.mutate_town_grade(1);
        std::vector<Vision> visions;
        // Counts through 8 columns and 17 rows: i = 10 gives column 2, row 1, and the last, i =
        // 135, gives column 7, row 16. The castle in column 3 lies in sight, the tower in column 9
        // doesn't.
        for (std::int16_t i = 0; i < 8 * 17; ++i) visions.emplace_back(us, i % 8, i / 8, 1);
        const std::string snapshot =
            BufferWriter()
                .Add(&dataBuilder::add_world, world)
                .Add(&dataBuilder::add_guild,
                     {Guild(us, 0, 0, 0, 0, 0, 0, 0, 0), Guild(them, 0, 0, 0, 0, 0, 1, 0, 0)})
                .Add(&dataBuilder::add_corps, {At(4, 5)})
                .Add(&dataBuilder::add_corps_information, {info})
                .Add(
                    &dataBuilder::add_building,
                    {Castle(50000, them), Building(tower, 9, 7, them, 0, 15160003, 500, 0, 0, 0, 0, 0, 0, 0)})
                .Add(&dataBuilder::add_vision, visions)
                .Finish({""});
        tables.ApplySnapshot(*ReadBuffer(snapshot));
        tables.Tell();
        tables.clientVisionData.SetClientVisionGuildId(us);
        app.LoadScene("GuildWar");
        app.Step();
        field = app.Get("BattleField/TileMap").Get<GuildWarBattleFieldTileMap>();
        engine::Camera::Main()->object().SetPosition({-6, -2});
        field->RenderingDataInit(tables, "GuildWar_1");
        Pass(0.1);
    }
    // Corps 7 at full strength, 5000 of 5000. Tests change only its tile and the way it faces.
    static Corps At(int x, int y, HexDirection facing = HexDirection::LEFT) {
        Corps corps;
        corps.mutate_corps_id(7);
        corps.mutate_guild_id(us);
        corps.mutate_pos_x(static_cast<std::int16_t>(x));
        corps.mutate_pos_y(static_cast<std::int16_t>(y));
        corps.mutate_military_power(5000);
        corps.mutate_forward_direction(static_cast<std::int16_t>(facing));
        return corps;
    }
    static Building Castle(int hp, std::uint64_t guild) {
        return Building(castle, 3, 7, guild, 0, 15160001, hp, 0, 0, 0, 0, 0, 0, 0);
    }
    // Moves the war's clock and the application on together, 20 ms a frame. The tables get the new
    // time before the frame, and the map takes over their data after it. Half a second is about 25
    // frames.
    void Pass(double seconds) {
        for (double left = seconds; left > 0; left -= 0.02) {
            m_now += 20;
            tables.UpdateTimeStamp(m_now);
            app.Step();
            field->UpdateDatas();
        }
    }
    // Plays one step of the server: the tables take it in, Tell() passes the changes on, and about
    // two frames let the map react. Changes sent in one writer arrive together, which the tests
    // use for deleting and adding at once.
    void Apply(BufferWriter& step) {
        const std::string bytes = step.Finish({""});
        tables.ApplyStep(*ReadBuffer(bytes));
        tables.Tell();
        Pass(0.04);
    }
    // The map's object with this id, also when it is hidden.
    const engine::Object* Find(int id) {
        return app.Get("BattleField/TileMap/Objects").Find(std::to_string(id));
    }
    std::string ClipOf(const engine::Object& object) {
        return object.GetInChildren<kit2dSpriteAnimator>(true)->CurrentClip()->name;
    }

    const SampleData data;
    TestApplication app;
    // Members are built in the order of their declaration, so the sample data and the application
    // exist before the map is loaded here.
    DataTables tables{*GuildWarMapData::Load("GuildWar_1"), UserKey(us, 1)};
    GuildWarBattleFieldTileMap* field = nullptr;

private:
    // Kept between calls of Pass(), so that the war's time only goes forward.
    std::int64_t m_now = 1000;
};

}  // namespace

// The reference to the corps' object stays in use as long as the corps isn't deleted; after that
// the test asks Find() again.
TEST_F(SeenWar, CorpsWalkFightAndVanish) {
    const GuildWarMapInfo& land = field->mapInfo();
    const engine::Object& corps = *Find(7);
    EXPECT_TRUE(corps.IsActive());
    EXPECT_EQ(ClipOf(corps), "Ready_F");
    Apply(BufferWriter().Add(&dataBuilder::add_corps, {At(5, 6, HexDirection::RIGHTUP)}));
    // Two frames after the step the corps is still left of its new tile. It glides there and
    // arrives within the next half second.
    EXPECT_LT(corps.position().x, land.GetHexTileWorldPosition({5, 6}).x) << "the corps is on its way";
    Pass(0.5);
    EXPECT_NEAR(corps.position().x, land.GetHexTileWorldPosition({5, 6}).x, 0.001f);
    EXPECT_EQ(ClipOf(corps), "Ready_B") << "the corps has turned away from the viewer";
    // A negative scale mirrors the picture, as the corps now faces right.
    EXPECT_LT(corps.Find("Portrate")->localScale().x, 0);

    Apply(BufferWriter()
              .Add(&dataBuilder::add_direction_combat_source,
                   {DirectionCombatSource(15180001, 0, 7, 5, 6, 1, 3, 7, 0)})
              .Add(&dataBuilder::add_direction_change_hp,
                   {DirectionChangeHp(castle, 0, 3, 7, 0, 5, 6, 1, 50000, 49877),
                    DirectionChangeHp(tower, 0, 9, 7, 0, 5, 6, 1, 500, 455)}));
    EXPECT_EQ(ClipOf(corps), "Attack_B");
    // Damage appears as a text of its own somewhere on the stage, so all texts are searched for
    // the number: 50000 - 49877 = 123 for the castle and 500 - 455 = 45 for the tower.
    const auto isTold = [&](const char* number) {
        const auto texts = app.stage().FindComponents<engine::TextMesh>();
        return std::ranges::any_of(texts, [&](const auto* text) { return text->text() == number; });
    };
    EXPECT_TRUE(isTold("123"));
    // Lack of sight hides the damage of a building but not the building itself, unlike a corps,
    // which vanishes.
    EXPECT_TRUE(Find(tower)->IsActive());
    EXPECT_FALSE(isTold("45")) << "no own corps sees the tower";
    Pass(1.2);
    // The attack clip plays once; then the corps goes back to waiting, still turned the same way.
    EXPECT_EQ(ClipOf(corps), "Ready_B");

    // The corps is deleted and added again within one step; then it goes beyond our sight; then it is beaten.
    Apply(BufferWriter()
              .Add(&dataBuilder::add_corps_deleted, {CorpsKey(7)})
              .Add(&dataBuilder::add_corps, {At(4, 4)}));
    // Adding wins over deleting within one step, so the corps must not be missing afterwards.
    EXPECT_TRUE(Find(7)->IsActive());
    Apply(BufferWriter().Add(&dataBuilder::add_corps, {At(9, 4)}));
    // Column 9 is past the last seen column, 7. The object is only switched off and can still be
    // found, whereas deleting the corps removes it.
    EXPECT_FALSE(Find(7)->IsActive());
    Apply(BufferWriter().Add(&dataBuilder::add_corps_deleted, {CorpsKey(7)}));
    EXPECT_FALSE(Find(7));
}

TEST_F(SeenWar, BuildingsBreakFallAndChangeHands) {
    const engine::Object& building = *Find(castle);
    // Reads the colour set on the castle's first sprite. It follows the owner, so it shows whose
    // castle the map draws.
    const auto dye = [&] {
        return *building.GetInChildren<engine::SpriteRenderer>()->overrides.FindColor("_RedColor");
    };
    const engine::Color before = dye();
    // The clip follows the hit points: 24999 is just under half of 50000 and shows the castle
    // damaged, 0 shows it fallen. With 0 the owner changes too, from them to us, which is why the
    // colour differs after the loop.
    for (const auto& [hp, clip] : {std::pair(50000, "Idle"), {24999, "Crush"}, {0, "Destroy"}}) {
        Apply(BufferWriter().Add(&dataBuilder::add_building, {Castle(hp, hp ? them : us)}));
        EXPECT_EQ(ClipOf(building), clip);
    }
    EXPECT_NE(dye(), before);

    // A castle that is deleted and added again within one step has its clip and its colours at once.
    Apply(BufferWriter()
              .Add(&dataBuilder::add_building_deleted, {BuildingKey(castle)})
              .Add(&dataBuilder::add_building, {Castle(50000, them)}));
    // Looked up anew, because the step deleted the building that the earlier reference stood for.
    const engine::Object& again = *Find(castle);
    EXPECT_EQ(ClipOf(again), "Idle");
    // The castle belongs to the first owner again, so the very colour from the beginning has to
    // return.
    EXPECT_EQ(*again.GetInChildren<engine::SpriteRenderer>()->overrides.FindColor("_RedColor"), before);
}

}  // namespace GuildWar
