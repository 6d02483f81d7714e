/*
 * Checks how the client's tables take in the server's records: a snapshot sets the whole state, a
 * step changes parts of it, and corps, buildings, guilds and tiles stay linked. Both are applied
 * first and told afterwards, so listeners meet a finished state. Further tests cover what is
 * worked out from the records, such as sight, candidate tiles, passives, damage over time, action
 * points and repairs. Much of that depends on the clock, which a test moves with SetTime before it
 * reads a value.
 */
#include "guildwar/entities/data_tables.h"

#include "guildwar/entities/names.h"
#include "guildwar/store/buffer_writer.h"
#include "guildwar/store/map_data.h"
#include "sample_data.h"

namespace GuildWar {

namespace {

constexpr std::uint64_t us = 15, them = 16, me = 300;

GuildWarMapData SmallLand() {
    GuildWarMapData map{6, 6, {}, {}};
    for (int i = 0; i < 36; ++i) map.Tiles.push_back({{i % 6, i / 6}, 1});
    return map;
}
Corps Army(int id, int x, int y, int power = 100) {
    Corps corps;
    corps.mutate_corps_id(id);
    corps.mutate_user_id(me);
    corps.mutate_guild_id(us);
    corps.mutate_pos_x(static_cast<std::int16_t>(x));
    corps.mutate_pos_y(static_cast<std::int16_t>(y));
    corps.mutate_military_power(power);
    return corps;
}
Guild GuildOf(std::uint64_t id, int color) { return Guild(id, 0, 0, 0, 1, 0, color, 0, 0); }
// Building 9 on (2, 2) each time, so a new record changes the owner or the hp of the same building
// instead of adding another.
Building Castle(std::uint64_t guild, int hp = 500) {
    return Building(9, 2, 2, guild, 0, 0, hp, 0, 0, 0, 0, 0, 0, 0);
}

struct GuildWarStore : testing::Test {
    GuildWarStore() {
        GuildWar::World world;
        world.mutate_play_start(1'000'000);
        world.mutate_play_end(2'000'000);
        Snapshot(BufferWriter()
                     .Add(&dataBuilder::add_world, world)
                     .Add(&dataBuilder::add_world_seq, WorldSeq(1, 2, 0, 10, 0))
                     .Add(&dataBuilder::add_guild, {GuildOf(us, 1), GuildOf(them, 2)})
                     .Add(&dataBuilder::add_user, {User(us, me, 0, 0, 0, 9, 0, 0)})
                     .Add(&dataBuilder::add_user_corps, {UserCorps(us, me, 1, 0, 0, 0, 0, 0, 0, 0, 0)})
                     .Add(&dataBuilder::add_building, {Castle(us)})
                     .Add(&dataBuilder::add_corps, {Army(1, 3, 3), Army(2, 4, 4)})
                     .Add(&dataBuilder::add_corps_information, {CorpsInformation()}));
    }
    void Snapshot(BufferWriter& buffer) {
        const std::string bytes = buffer.Finish({"name"});
        tables.ApplySnapshot(*ReadBuffer(bytes));
        tables.Tell();
    }
    void Step(BufferWriter& buffer) {
        // Records refer to names by their index: the combat message in a test below carries a 1
        // and is read as the second name here.
        const std::string bytes = buffer.Finish({"name", "N7::Ttown"});
        tables.ApplyStep(*ReadBuffer(bytes));
        tables.Tell();
    }
    // Records count time from the start of play. A passive that ends at 5000 is thus over at
    // SetTime(5001), when the time stamp is 1,005,001.
    void SetTime(int since) { tables.UpdateTimeStamp(1'000'000 + since); }
    CorpsData& Corps1() { return *tables.corpsDataTables[CorpsKey(1)]; }
    TileData& Tile(int x, int y) { return *tables.tileDataTables[{x, y}]; }

    // Rows 1 and 2 of the lists, worth 10 and 15, belong to passive 15240001, which accumulates;
    // rows 3 and 4 have the same values for 15240002, which doesn't. A building with id 0 leads to
    // battle data 1 and so to 1000 hP.
    const SampleData data{
        {"GuildWarPassiveLists",
         "id:int\tpassiveAttributeId:int\tpassiveValue:int\n1\t1\t10\n2\t1\t15\n3\t2\t10\n4\t2\t15"},
        {"GuildWarPassiveAttributes",
         "id:int\tpassiveId:int\taccumulate:int\n1\t15240001\t1\n2\t15240002\t0"},
        {"GuildWarPassives", "id:int\tpassiveMarkerType:int\n15240001\t4\n15240002\t3"},
        {"GuildWarBuildings", "id:int\tbuildingBattleData:int\n0\t1"},
        {"GuildWarBuildingBattleDatas", "id:int\thP:int\n1\t1000"}};
    DataTables tables{SmallLand(), UserKey(us, me)};
};

}  // namespace

TEST_F(GuildWarStore, LinksWhatBelongsTogether) {
    EXPECT_EQ(Corps1().owner_guild(), tables.myGuild());
    EXPECT_EQ(tables.myUser()->building->p_place_id(), 9);
    EXPECT_EQ(Tile(3, 3).OnCorps(), &Corps1());
    EXPECT_EQ(tables.GetSeq(), 10);

    // Another guild takes the town, and the army leaves its tile.
    Step(BufferWriter()
             .Add(&dataBuilder::add_building, {Castle(them)})
             .Add(&dataBuilder::add_corps, {Army(1, 4, 4)}));
    EXPECT_EQ(Tile(2, 2).OnBuild()->owner_guild_id(), them);
    // A change of owner has to show at both ends: the building names the new guild, and the old
    // guild's list has lost it.
    EXPECT_TRUE(tables.myGuild()->buildings.empty());
    EXPECT_FALSE(Tile(3, 3).OnCorps());
    EXPECT_EQ(Tile(4, 4).corps.size(), 2);
    EXPECT_EQ(Tile(4, 4).OnCorps()->corps_id(), 2) << "the corps that came first counts";

    // An owner whom the client doesn't know counts as none; the former owner has lost the town all the same.
    Step(BufferWriter().Add(&dataBuilder::add_building, {Castle(99)}));
    // There is no guild 99 to link, so the pointer has to be null and must not stay on the former
    // owner.
    EXPECT_FALSE(Tile(2, 2).OnBuild()->ownerGuild);
}

TEST_F(GuildWarStore, TellsOfAStepWhenAllOfItIsLinked) {
    std::vector<std::string> heard;
    // A corps without a tile here would mean that listeners are called before the step is fully
    // linked.
    tables.corpsDataTables.onAdded.Add([&](CorpsData& corps) {
        heard.push_back("came " + std::to_string(corps.corps_id()) + (corps.tile ? "" : " nowhere"));
    });
    tables.corpsDataTables.onRemoved.Add([&](CorpsData& corps) {
        // A removed corps has to be cut off from its tables by the time listeners hear of it.
        heard.push_back("went " + std::to_string(corps.corps_id()) + (corps.GetDataTables() ? " not" : ""));
    });
    Corps1().onUpdate.Add([&](CorpsData& corps) { heard.push_back("at " + corps.tile->GridPos.ToString()); });
    tables.onDirectionPing.Add(
        [&](const DirectionPing& ping) { heard.push_back("ping " + std::to_string(ping.ping_id())); });
    tables.onDirectionCombatMessage.Add(
        [&](const DirectionCombatMessageData& message) { heard.push_back(message.paramsOther); });
    // Shares ownership, which keeps the object alive after the table has dropped it.
    const auto gone = tables.corpsDataTables[CorpsKey(2)]->shared_from_this();

    // The second army falls and rises anew in one step.
    Step(BufferWriter()
             .Add(&dataBuilder::add_direction_ping, {DirectionPing(us, me, 4, 1, 1)})
             .Add(&dataBuilder::add_direction_combat_message, {DirectionCombatMessage(us, 1, 0, 0, 1)})
             .Add(&dataBuilder::add_corps_deleted, {CorpsKey(2)})
             .Add(&dataBuilder::add_corps, {Army(1, 5, 5), Army(2, 0, 0), Army(3, 1, 1)}));
    // The order isn't that of the buffer, which names the ping first: corps that changed, went and
    // came are told before messages and pings. Corps 2 is deleted and added in the same step, so
    // it is told as gone and come, not as changed.
    EXPECT_EQ(heard, (std::vector<std::string>{"at " + IntVector2(5, 5).ToString(), "went 2", "came 2",
                                               "came 3", "N7::Ttown", "ping 4"}));
    EXPECT_EQ(gone->GridPos(), TileKey(4, 4)) << "code that holds a deleted corps can still read it";
    EXPECT_FALSE(gone->tile);
}

TEST_F(GuildWarStore, ASnapshotKeepsTheCorpsThatAreStillThere) {
    // Kept to show that the snapshot fills the existing object again, so pointers to a corps that
    // is still there stay good.
    CorpsData* const first = &Corps1();
    int joined = 0;
    tables.myUserUpdated.Add([&] { ++joined; });
    // Names corps 1 twice and leaves out corps 2, the guilds, the users and the sequence number.
    // Corps, guild and user are gone afterwards, but the number stays at 10.
    Snapshot(BufferWriter().Add(&dataBuilder::add_corps, {Army(1, 0, 1, 70), Army(1, 0, 2, 50)}));
    EXPECT_EQ(&Corps1(), first);
    EXPECT_EQ(first->military_power(), 50) << "the last record of a corps counts";
    EXPECT_EQ(tables.corpsDataTables.size(), 1);
    EXPECT_FALSE(first->owner_guild());
    EXPECT_EQ(joined, 1) << "the snapshot lacks the player's own user";
    EXPECT_EQ(tables.GetSeq(), 10);
}

TEST_F(GuildWarStore, TheMinimapFollowsSightAndOwners) {
    // A count of 1 gives the guild sight of the tile, and 0 takes it away.
    const auto see = [&](int count) {
        Step(BufferWriter().Add(&dataBuilder::add_vision, {Vision(us, 2, 2, count)}));
    };
    tables.clientVisionData.SetClientVisionGuildId(us);
    // Later values are compared with this one, as the set-up may have raised the number already.
    // Gaining sight adds one, and so does losing it.
    const int before = tables.myGuildVisionSeq();
    see(1);
    EXPECT_TRUE(Tile(2, 2).isInClientVision());
    EXPECT_EQ(tables.myGuildVisionSeq(), before + 1);
    // Renews the colours of the tiles, so it is called after each change and before a colour is
    // read.
    tables.clientVisionData.UpdateObjectTiles();
    EXPECT_EQ(Tile(2, 2).objectColor(), GuildWarGuildColors::GetTeamColors(1)[0]);

    Step(BufferWriter().Add(&dataBuilder::add_building, {Castle(them, 0)}));
    tables.clientVisionData.UpdateObjectTiles();
    EXPECT_EQ(Tile(2, 2).objectColor(), GuildWarGuildColors::GetTeamColors(1)[0])
        << "ruins keep their colour";
    // With 1 hp the building is no ruin any more, and its colour catches up with the owner: the
    // guild them has colour 2.
    Step(BufferWriter().Add(&dataBuilder::add_building, {Castle(them, 1)}));
    tables.clientVisionData.UpdateObjectTiles();
    EXPECT_EQ(Tile(2, 2).objectColor(), GuildWarGuildColors::GetTeamColors(2)[0]);

    see(0);
    EXPECT_FALSE(Tile(2, 2).isInClientVision());
    EXPECT_EQ(tables.myGuildVisionSeq(), before + 2);
    tables.clientVisionData.UpdateObjectTiles();
    EXPECT_FALSE(Tile(2, 2).objectColor());
}

TEST_F(GuildWarStore, TheChoiceOfATargetFollowsItsCorps) {
    using State = TileCandidatesData::TileState;
    TileCandidatesData& choice = tables.tileCandidatesData;
    // The choice keeps this function and asks it again when the corps has moved, so it must not
    // refer to anything short-lived.
    const auto enable = [](TileData& tile) { return tile.OnCorps() ? State::Disabled : State::Enabled; };
    choice.SetTileCandidatesStates_CorpsFunction(Corps1(), enable);
    EXPECT_TRUE(choice.tileCandidates().empty()) << "nobody sees the choice";
    tables.clientVisionData.SetClientVisionGuildId(us);
    // With sight of (3, 3), where corps 1 stands, the same call as above now gives candidates.
    Step(BufferWriter().Add(&dataBuilder::add_vision, {Vision(us, 3, 3, 1)}));
    SetTime(1);
    choice.SetTileCandidatesStates_CorpsFunction(Corps1(), enable);
    EXPECT_EQ(choice.GetTileState({4, 4}), State::Disabled);
    EXPECT_EQ(choice.GetTileState({3, 2}), State::Enabled);
    EXPECT_EQ(choice.GetTileState({0, 5}), State::None);
    // The choice isn't set anew. Corps 1 goes to (0, 4), the candidates go with it, and (0, 5),
    // which was too far away before, becomes Enabled.
    Step(BufferWriter().Add(&dataBuilder::add_corps, {Army(1, 0, 4)}));
    SetTime(20);
    EXPECT_EQ(choice.GetTileState({0, 5}), State::Enabled);
    // A choice can't outlast its corps, so no candidates may be left over.
    Step(BufferWriter().Add(&dataBuilder::add_corps_deleted, {CorpsKey(1)}));
    SetTime(40);
    EXPECT_TRUE(choice.tileCandidates().empty());
}

TEST_F(GuildWarStore, PassivesAddUpUntilTheyEnd) {
    SetTime(1000);
    Step(BufferWriter().Add(&dataBuilder::add_corps_passive,
                            {CorpsPassive(1, 1, 1, 0, 0, 0), CorpsPassive(1, 2, 2, 0, 0, 5000),
                             CorpsPassive(1, 3, 3, 0, 0, 5000), CorpsPassive(1, 4, 4, 0, 0, 9000)}));
    using Values = std::map<int, int>;
    // The first passive adds 10 and 15 up to 25; of the second only the higher value counts, 15
    // and not 10.
    EXPECT_EQ(Corps1().corpsPassiveValues(), (Values{{15240001, 25}, {15240002, 15}}));
    EXPECT_EQ(Corps1().GetCorpsPassiveMarkerTypes(),
              (std::vector{PassiveMarkerType::debuff, PassiveMarkerType::buff}));
    SetTime(5001);
    // Two passives ended at 5000. An end of 0 means that there is none, so the 10 remains, and so
    // does the 15 that lasts until 9000.
    EXPECT_EQ(Corps1().corpsPassiveValues(), (Values{{15240001, 10}, {15240002, 15}}));
    // A passive that changes under its key counts at once, though its corps stays as it was.
    Step(BufferWriter().Add(&dataBuilder::add_corps_passive, {CorpsPassive(1, 1, 2, 0, 0, 0)}));
    EXPECT_EQ(Corps1().corpsPassiveValues(), (Values{{15240001, 15}, {15240002, 15}}));
}

TEST_F(GuildWarStore, PassivesAreSummedUpByKind) {
    Step(BufferWriter().Add(
        &dataBuilder::add_corps_passive,
        {CorpsPassive(1, 1, 1, 0, 0, 0), CorpsPassive(1, 2, 4, 0, 0, 0), CorpsPassive(1, 3, 2, 0, 0, 0),
         CorpsPassive(1, 4, 3, 0, 0, 0), CorpsPassive(1, 5, 2, 0, 0, 50)}));
    // At 51 the passive with the end 50 is over, so the first kind comes to 10 + 15 = 25 and not
    // 40. The second kind has 15 and 10 and takes 15.
    const auto kinds = PassiveSummary::Of(Corps1().passives, 51);
    ASSERT_EQ(kinds.size(), 2u);
    EXPECT_EQ(kinds[0].passiveValue, 25) << "values add up, except for the passive that has ended";
    EXPECT_EQ(kinds[1].passiveValue, 15) << "only the strongest value counts";
    // A part that gives way to a stronger one stays in the list, marked as not enabled.
    EXPECT_TRUE(kinds[1].parts[0].enabled);
    EXPECT_FALSE(kinds[1].parts[1].enabled);
}

TEST_F(GuildWarStore, DamageOverTimeFallsTickByTick) {
    const auto burn = [&](int type, int power) {
        Step(BufferWriter().Add(
            &dataBuilder::add_corps_passive_damage,
            {CorpsPassiveDamage(1, 1, 1, 0, 0, 0, 10000, 30000, static_cast<std::int16_t>(type), power, 5)}));
    };
    burn(1, 7);
    // A tick falls every 5 seconds from 10000 to 30000, both included, and takes 7. There is one
    // at 10000, three have fallen by 21000 (100 - 21 = 79) and five by 40000 (100 - 35 = 65).
    for (const auto [time, power] : {std::pair{9999, 100}, {10000, 93}, {21000, 79}, {40000, 65}}) {
        SetTime(time);
        EXPECT_EQ(Corps1().CurrentMilitaryPower(), power) << time;
    }
    burn(1, 50);
    // Five ticks of 50 would take 250 from 100, but the client's own reckoning stops at 1.
    EXPECT_EQ(Corps1().CurrentMilitaryPower(), 1) << "only the server lets a corps fall";
    // Ticks fall on 10000, 15000 and 20000. One end of the span is left out, so spans that follow
    // each other don't count a tick twice.
    EXPECT_EQ(DamageTicks(*Corps1().passiveDamages.first()).CountBetween(10000, 20000), 2);
}

TEST_F(GuildWarStore, ActionPointsComeBack) {
    const ActionPoints points{.current = 3, .max = 5, .recoveryTime = 10, .recoveryAmount = 1, .since = 1000};
    // 15 seconds have passed and a point takes 10, so one comes back. The start moves on by those
    // 10 seconds to 11000, not to 16000, which keeps the 5 seconds already waited for the next
    // point.
    EXPECT_EQ(points.At(16000).current, 4);
    EXPECT_EQ(points.At(16000).since, 11000);
    // 25 seconds bring back two points, which just reaches the maximum of 5.
    EXPECT_EQ(points.At(26000).current, 5);
    EXPECT_FALSE(CalculateActionResource(5000, 6000, 0, 0, points).available)
        << "the action is still cooling down";
    // No cooldown is running here, but the cost of 4 is more than the 3 points there are.
    EXPECT_FALSE(CalculateActionResource(5000, 0, 0, 4, points).available);
    const auto used = CalculateActionResource(5000, 0, 3, 2, points);
    EXPECT_TRUE(used.available);
    // 3 points less the cost of 2 leave 1, and a cooldown of 3 seconds ends at 5000 + 3000 = 8000.
    EXPECT_EQ(used.action_point, 1);
    EXPECT_EQ(used.cooldown_time, 8000);
}

TEST_F(GuildWarStore, BuildingsAreRepaired) {
    // Each call sends building 9 again with 400 hp and the given repair times, so a check sees the
    // state of the latest call at the current clock.
    const auto town = [&](int start, int end) {
        Step(BufferWriter().Add(&dataBuilder::add_building,
                                {Building(9, 2, 2, us, 0, 0, 400, 0, 0, 0, 0, 0, start, end)}));
        return tables.buildingDataTables[BuildingKey(9)];
    };
    SetTime(150);
    EXPECT_EQ(town(0, 0)->CurrentHP(), 400);
    // With a start but no end the building is down: the record's 400 hp don't count.
    EXPECT_EQ(town(100, 0)->CurrentHP(), 0);
    EXPECT_FALSE(town(100, 0)->isAvailable());
    // At 150 the repair from 100 to 200 is half done, which gives half of the 1000 hP from the
    // sample data.
    EXPECT_EQ(town(100, 200)->CurrentHP(), 500);
    EXPECT_TRUE(town(100, 200)->repairing());
    SetTime(200);
    // The repair is over at its end time itself, and from then on the 400 of the record count
    // again.
    EXPECT_EQ(town(100, 200)->CurrentHP(), 400);
    EXPECT_TRUE(town(100, 200)->isAttackable());
}

}  // namespace GuildWar
