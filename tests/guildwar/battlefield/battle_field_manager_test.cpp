/*
 * Checks the rules of the battlefield on a small map whose state comes from one snapshot: where
 * corps can go, whom their functions hit, where new corps may stand and what taps do. Free
 * functions judge single tiles as Enabled, Disabled or None. The last test lets the field manager
 * turn taps into a selection and into such states for the candidate tiles. Both work on the same
 * tables, so a test can change a record or a field there and ask again.
 */
#include "guildwar/battlefield/battle_field_manager.h"

#include "data/tables/guild_war.h"
#include "guildwar/store/buffer_writer.h"
#include "guildwar/store/map_data.h"
#include "sample_data.h"

namespace GuildWar {

namespace {

// Ids of guilds and users: me and friendly belong to us, foe to them.
constexpr std::uint64_t us = 15, them = 16, me = 300, friendly = 301, foe = 302;
constexpr int shields = 15200001, strike = 15190001;

// Seven rows of plains; (4, 3) is a mountain. Corps 1 is the player's and stands at (3, 3).
struct Battlefield : testing::Test {
    Battlefield() {
        World world;
        world.mutate_play_end(600'000);
        BufferWriter buffer;
        buffer.Add(&dataBuilder::add_world, world)
            .Add(&dataBuilder::add_guild,
                 {Guild(us, 0, 0, 0, 0, 0, 0, 0, 0), Guild(them, 0, 0, 0, 0, 0, 1, 0, 0)})
            .Add(&dataBuilder::add_corps,
                 {Army(1, us, me, 3, 3), Army(2, us, friendly, 2, 3, 50), Army(3, them, foe, 3, 4)})
            .Add(&dataBuilder::add_corps_information, {Info(1), Info(2), Info(3)})
            .Add(&dataBuilder::add_corps_function, {CorpsFunction(1, strike, 0, 0, 0)})
            .Add(&dataBuilder::add_corps_custom_function, {CorpsCustomFunction(1, 1, 0, 0, 0, 0, 0)})
            .Add(&dataBuilder::add_building,
                 {Place(15150003, 5, 3, us), Place(15150001, 1, 5, us), Place(15150004, 3, 2, them)});
        std::vector<Vision> visions;
        // Row by row, i % 7 is the column and i / 7 the row, so 24 is (3, 3). The player's guild
        // sees the whole land, so no tile drops out of a choice for lack of sight.
        for (std::int16_t i = 0; i < 49; ++i) visions.push_back(Vision(us, i % 7, i / 7, 1));
        buffer.Add(&dataBuilder::add_vision, visions);
        const std::string bytes = buffer.Finish({""});
        tables.ApplySnapshot(*ReadBuffer(bytes));
        tables.Tell();
        tables.clientVisionData.SetClientVisionGuildId(us);
        // The clock stays at 1000 in all tests of this fixture, so a cooling time of 1001 lies
        // just ahead.
        tables.UpdateTimeStamp(1000);
    }
    // Power is 100 unless given, the same as the maximum in Info. Corps 2 gets 50 and is the one
    // that isn't at full strength.
    static Corps Army(int id, std::uint64_t guild, std::uint64_t user, int x, int y, int power = 100) {
        Corps corps;
        corps.mutate_corps_id(id);
        corps.mutate_guild_id(guild);
        corps.mutate_user_id(user);
        corps.mutate_pos_x(static_cast<std::int16_t>(x));
        corps.mutate_pos_y(static_cast<std::int16_t>(y));
        corps.mutate_military_power(power);
        return corps;
    }
    static CorpsInformation Info(int id) {
        CorpsInformation info;
        info.mutate_corps_id(id);
        info.mutate_job_id(shields);
        info.mutate_max_military_power(100);
        info.mutate_max_action_point(100);
        return info;
    }
    static Building Place(int id, std::int16_t x, std::int16_t y, std::uint64_t guild) {
        return Building(id, x, y, guild, 0, 15160003, 500, 0, 0, 0, 0, 0, 0, 0);
    }
    static GuildWarMapData Land() {
        GuildWarMapData map{7, 7, {}, {}};
        // The mountain is number 4 + 3 * 7 = 25, which gives x = 25 % 7 = 4 and y = 25 / 7 = 3.
        for (int i = 0; i < 49; ++i)
            map.Tiles.push_back({{i % 7, i / 7}, i == 4 + 3 * 7 ? 15140004 : 15140001});
        return map;
    }
    TileData& Tile(int x, int y) { return *tables.tileDataTables[{x, y}]; }
    CorpsData& Mine() { return *tables.corpsDataTables[CorpsKey(1)]; }

    // Declared before the tables, so the sample rows exist when those are built and outlive them.
    const SampleData data;
    DataTables tables{Land(), UserKey(us, me)};
};

}  // namespace

TEST_F(Battlefield, CorpsGoAroundWhatIsInTheirWay) {
    // Writes costs and paths into the tiles. GetMovePath is given no corps and reads what is
    // stored there, so this call has to come first.
    UpdateMovePaths(Mine());
    // One step up the mountain costs 40, while the two steps over plains to (1, 3) cost 10 each.
    EXPECT_EQ(Tile(4, 3).moveCost, 40);
    EXPECT_EQ(Tile(1, 3).moveCost, 20) << "corps can pass those of their own guild";
    EXPECT_EQ(Tile(3, 4).moveCost, -1) << "corps can't pass those of other guilds";
    EXPECT_EQ(Tile(5, 3).moveCost, -1) << "a building is in the way";
    EXPECT_EQ(GetMovePath(tables, {1, 3}), (std::vector<TileKey>{{3, 3}, {2, 3}, {1, 3}}));
    EXPECT_EQ(GetTileState_CorpsCustomFunction_Move(Mine(), Tile(1, 3)), TileState::Enabled);
    EXPECT_EQ(GetTileState_CorpsCustomFunction_Move(Mine(), Tile(2, 3)), TileState::None)
        << "another corps stands there";
    // A tile in reach that only has to wait is Disabled, not None: the clock stands at 1000, one
    // short of 1001.
    Mine().moveCoolTime = 1001;
    EXPECT_EQ(GetTileState_CorpsCustomFunction_Move(Mine(), Tile(1, 3)), TileState::Disabled);
}

TEST_F(Battlefield, FunctionsOfCorpsFindTheirTargets) {
    using For = EFunctionTargetType;
    using Found = EBattleFieldObjectType;
    // Places from the fixture: camp is the other guild's building, and ally is corps 2 with 50 of
    // 100 power, which is why it fits the type for corps below their maximum.
    constexpr int own[] = {3, 3}, ally[] = {2, 3}, enemy[] = {3, 4}, camp[] = {3, 2}, empty[] = {2, 2};
    const struct {
        For type;
        const int (&at)[2];
        Found target;
    } cases[] = {{For::AllEnemies, enemy, Found::Corps},
                 {For::AllEnemies, camp, Found::Place},
                 {For::AllEnemies, ally, Found::None},
                 {For::AllAlly, ally, Found::Corps},
                 {For::AllAlly, camp, Found::None},
                 {For::MySelf, own, Found::Corps},
                 {For::MySelf, ally, Found::None},
                 {For::OnlyCorpsEnemies, camp, Found::None},
                 {For::OnlyBuildingEnemies, camp, Found::Place},
                 {For::OnlyCorpsAllyExcludeMySelf, own, Found::None},
                 {For::OnlyCorpsAllyExcludeMySelf, ally, Found::Corps},
                 {For::MySelfNotMaxHP, own, Found::None},
                 {For::OnlyCorpsAllyNotMaxHP, ally, Found::Corps},
                 {For::EmptyTile, empty, Found::Tile},
                 {For::EmptyTile, enemy, Found::None},
                 {For::TileWithEffect, empty, Found::None},
                 {For::None, enemy, Found::None}};
    for (const auto& [type, at, target] : cases) {
        // All other fields are zero, so the target type alone decides.
        GuildWarCombatActiveFunction function{};
        function.targetType = ToInt(type);
        const auto found = FindTarget(Mine(), function, Tile(at[0], at[1]));
        // A missing target comes back as null, which the cases write as None.
        EXPECT_EQ(found ? found->type : Found::None, target)
            << ToInt(type) << " at " << at[0] << ", " << at[1];
    }

    const GuildWarCombatActiveFunction& blow = *Rows<GuildWarCombatActiveFunction>()[strike];
    // One blow, three answers: a fitting target in reach, a corps in reach that is the wrong
    // target, and a tile two rows away.
    EXPECT_EQ(GetTileState_CorpsFunction(Mine(), blow, Tile(3, 4)), TileState::Enabled);
    EXPECT_EQ(GetTileState_CorpsFunction(Mine(), blow, Tile(2, 3)), TileState::Disabled);
    EXPECT_EQ(GetTileState_CorpsFunction(Mine(), blow, Tile(3, 5)), TileState::None)
        << "the tile is too far away";
    // A copy, so that the shared row of the table keeps its value for others.
    GuildWarCombatActiveFunction fire = blow;
    fire.isFire = 1;
    EXPECT_FALSE(CheckFunctionTileType(fire, Tile(4, 3))) << "rocks don't burn";
}

TEST_F(Battlefield, CorpsAreCreatedBesideTheTownFirst) {
    const auto places = GetCreateCorpsPosition(tables, us);
    ASSERT_EQ(places.size(), 2u);
    // The snapshot names 15150003 first, so the town's place at the front doesn't come from the
    // order of the records.
    EXPECT_EQ(places[0]->p_place_id(), 15150001);
    EXPECT_EQ(GetTileState_UserFunction_CreateCorps(shields, Tile(3, 3)), TileState::None);
    // This tile is beside neither of the guild's buildings and is Enabled all the same, so
    // nearness isn't judged here. It comes in with StartCreateCorps, as the next test shows.
    EXPECT_EQ(GetTileState_UserFunction_CreateCorps(shields, Tile(2, 2)), TileState::Enabled);
    EXPECT_EQ(GetTileState_UserFunction_CreateCorps(15200003, Tile(4, 3)), TileState::None)
        << "horses can't be raised there";
    EXPECT_EQ(CalculateCorpsStat(100, 50, 10, 2), 60);
}

TEST_F(Battlefield, TapsSelectAimAndOrder) {
    using enum GuildWarBattleFieldManager::SelectionStates;
    GuildWarBattleFieldManager field(tables, UserKey(us, me));
    // The manager puts its choice into the tables' candidates, and the checks read it from there.
    const auto stateOf = [&](TileKey at) { return tables.tileCandidatesData.GetTileState(at); };
    field.TrySelectTile({3, 2});
    EXPECT_EQ(field.GetSelectedBuild()->p_place_id(), 15150004);
    field.TrySelectTile({3, 4});
    EXPECT_EQ(field.GetSelectedCorps()->corps_id(), 3);
    field.TrySelectTile({3, 4});
    EXPECT_EQ(field.GetSelectionState(), SelectCorps) << "other guilds' corps take no orders";
    field.StartCorpsActiveFunction(strike);
    EXPECT_EQ(field.GetSelectionState(), SelectCorps);

    field.TrySelectTile({3, 3});
    // The first tap selects the player's corps, and the second one on the same tile begins its
    // move.
    field.TrySelectTile({3, 3});
    EXPECT_EQ(field.GetSelectionState(), SelectCorpsMove);
    EXPECT_EQ(stateOf({1, 3}), TileState::Enabled);
    EXPECT_EQ(stateOf({3, 4}), TileState::None);
    field.StartPing(15520001);
    EXPECT_EQ(field.GetSelectionState(), SelectCorps) << "a ping gives up the move";
    // The corps has stayed selected through the mark, so the function can start without another
    // tap.
    field.CancelPing();
    field.StartCorpsActiveFunction(strike);
    EXPECT_EQ(stateOf({3, 4}), TileState::Enabled);
    EXPECT_EQ(stateOf({2, 3}), TileState::Disabled);
    field.CancelTargeting();
    // Only the aim is given up; the selection stays.
    EXPECT_EQ(field.GetSelectedMyCorps(), &Mine());

    field.StartCreateCorps({.jobId = shields});
    EXPECT_EQ(stateOf({1, 4}), TileState::Enabled) << "corps appear beside the town";
    EXPECT_EQ(stateOf({3, 1}), TileState::None) << "corps can't appear beside another guild's camp";
    field.CancelTargeting();

    // A fallen corps is no longer selected; a mark can still be set.
    field.TrySelectTile({3, 3});
    field.StartPing(15520001);
    const std::string step = BufferWriter().Add(&dataBuilder::add_corps_deleted, {CorpsKey(1)}).Finish();
    tables.ApplyStep(*ReadBuffer(step));
    tables.Tell();
    // Comes after the step has been applied and told, so that the selection is compared with
    // tables in which the corps is already gone.
    field.UpdateSelectState();
    EXPECT_EQ(field.GetSelectionState(), NoSelect);
    EXPECT_FALSE(field.GetSelectedCorps());
    EXPECT_TRUE(field.GetTargetPing());
}

}  // namespace GuildWar
