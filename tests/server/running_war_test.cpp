/*
 * Runs guild wars on RunningWar without a real clock: each test passes the time to Advance, which
 * plays the war up to that moment. What happened is read the way a client would read it, through
 * DataTables filled from a snapshot and, in the long runs, from the numbered steps that follow it.
 * Some tests let full guilds fight by themselves, the others start with empty guilds and give
 * single orders, where a broken rule shows as a thrown Refusal.
 */
#include "server/guild/running_war.h"

#include "engine/files/resources.h"
#include "guildwar/entities/data_tables.h"
#include "sample_data.h"
#include "server/world.h"

namespace GuildWar {

namespace {

// These match the numbers that Sides gives to its first two guilds.
constexpr std::uint64_t defenders = 1, attackers = 2;

struct FoughtWar : testing::Test {
    static GuildWarMapData Land(const char* name) {
        static const engine::Resources sample({SOURCE_FOLDER "/sample"});
        return GuildWarMapData::Parse(*sample.Read("GuildWarMap/" + std::string(name) + ".asset"));
    }
    // Guilds count from 1 and a member's uid is side * 100 + i, so Sides(2, 6) gives guild 2 the
    // uids 200 to 205, and UserKey(attackers, 200) is its first member. With 0 people the guilds
    // are empty and the test fills them with Join.
    static std::vector<RunningWar::Side> Sides(int count, int people) {
        std::vector<RunningWar::Side> sides;
        for (unsigned side = 1; side <= static_cast<unsigned>(count); ++side) {
            sides.push_back({side, "Guild" + std::to_string(side), 0, {}});
            for (unsigned i = 0; i < static_cast<unsigned>(people); ++i)
                sides.back().people.push_back({side * 100 + i, "Lord" + std::to_string(i), 0});
        }
        return sides;
    }
    const SampleData data;
};

}  // namespace

TEST_F(FoughtWar, IsDecidedInTenMinutesAndClientsFollowItsSteps) {
    const struct {
        const char* land;
        int sides;
    } cases[] = {{"GuildWar_1", 2}, {"GuildWar_2", 4}, {"GuildWar_3", 6}};
    // This adds up over all three wars, while fallen starts at 0 in each, so one captured place in
    // any of them is enough.
    int captured = 0;
    for (const auto& [name, sides] : cases) {
        SCOPED_TRACE(name);
        const GuildWarMapData land = Land(name);
        RunningWar war(land, {1, 1, 1, 15130010, name}, Sides(sides, 6), 0);
        DataTables followed(land, UserKey(attackers, 200));
        followed.ApplySnapshot(*ReadBuffer(war.Snapshot()));
        // The snapshot already holds everything up to this number, so the first step to apply is
        // the one after it.
        int step = war.seq(), fallen = 0;
        followed.onDirectionChangeHp.Add([&](const DirectionChangeHp& change) {
            // A target without a corps id is counted as a captured place.
            if (change.after_hp() == 0) ++(change.target_corps_id() ? fallen : captured);
        });
        for (int now = 0; now <= RunningWar::length; now += 5000) {
            war.Advance(now);
            // One Advance can add several steps. They are applied in order without a gap, with a
            // Tell after each.
            for (; step < war.seq(); followed.Tell()) followed.ApplyStep(*ReadBuffer(war.steps().at(++step)));
        }
        EXPECT_TRUE(war.HasEnded());
        EXPECT_NE(war.victor(), 0u);
        EXPECT_GT(fallen, 5);
        const int end = followed.worldSeqData()->tick();
        EXPECT_GT(end, RunningWar::length / 4) << "attackers need time to take part in the war";

        // A client that sees only the last snapshot must end with tables as large as those of the
        // one that followed every step. A row that some step failed to add or remove would show
        // here.
        DataTables told(land, UserKey(attackers, 200));
        told.ApplySnapshot(*ReadBuffer(war.Snapshot()));
        EXPECT_EQ(followed.corpsDataTables.size(), told.corpsDataTables.size());
        EXPECT_EQ(followed.visionDataTables.size(), told.visionDataTables.size());
        EXPECT_EQ(followed.visionCorpsDataTables.size(), told.visionCorpsDataTables.size());
        EXPECT_EQ(followed.corpsFunctionDataTables.size(), told.corpsFunctionDataTables.size());
    }
    EXPECT_GT(captured, 0);
}

TEST_F(FoughtWar, FallenBuildingsLieInRuinsBeforeTheyAreRepaired) {
    const GuildWarMapData land = Land("GuildWar_2");
    RunningWar war(land, {1, 1, 1, 15130011, "GuildWar_2"}, Sides(4, 6), 0);
    DataTables followed(land, UserKey(attackers, 200));
    followed.ApplySnapshot(*ReadBuffer(war.Snapshot()));
    followed.Tell();
    int step = war.seq();
    const BuildingData* fallen = nullptr;
    followed.onDirectionChangeHp.Add([&](const DirectionChangeHp& change) {
        // Only the first building to fall is watched, and the pointer to its row is kept while
        // later steps are applied.
        if (!fallen && change.after_hp() == 0 && change.target_place_id() != 0)
            fallen = followed.buildingDataTables[BuildingKey(change.target_place_id())];
    });
    std::vector<int> hp;
    // hp has an entry by the time fallen is set, since the loop adds one in the same round, so
    // back() is not called on an empty list.
    const auto isRepaired = [&] { return fallen && hp.back() == fallen->MaxHP(); };
    for (int now = 500; now <= RunningWar::length && !isRepaired(); now += 500) {
        war.Advance(now);
        followed.UpdateTimeStamp(now);
        for (; step < war.seq(); followed.Tell()) followed.ApplyStep(*ReadBuffer(war.steps().at(++step)));
        if (fallen) hp.push_back(fallen->CurrentHP());
    }
    ASSERT_TRUE(isRepaired());
    // Samples are 500 apart, so three zeros mean that the ruins lasted at least 1000. With the
    // sorted order below, they all come first and the building loses nothing while it is repaired.
    EXPECT_GE(std::ranges::count(hp, 0), 3);
    EXPECT_TRUE(std::ranges::is_sorted(hp));
}

TEST_F(FoughtWar, KeepsPlayersToItsRules) {
    RunningWar war(Land("GuildWar_1"), {1, 1, 1, 15130012, "GuildWar_1"}, Sides(2, 0), 0);
    const UserKey me(attackers, 5), other(defenders, 6);
    EXPECT_THROW(war.Join(7, {5, "me", 0}), Refusal) << "guild 7 takes no part";
    war.Join(attackers, {5, "me", 0});
    war.Join(defenders, {6, "other", 0});
    constexpr int horse = 15200003;
    EXPECT_THROW(war.Raise(me, horse, {11, 9}, 0, 0), Refusal)
        << "the tile lies beside the other guild's town";
    EXPECT_THROW(war.Raise(me, horse, {2, 8}, 0, 0), Refusal) << "the camp stands on the tile";
    // This corps gets number 1, so the two refused attempts before it used up no number.
    war.Raise(me, horse, {3, 8}, 0, 0);
    EXPECT_THROW(war.Raise(me, horse, {3, 9}, 0, 0), Refusal) << "a player has one corps";

    EXPECT_THROW(war.Move(other, 1, {{3, 8}, {4, 8}}), Refusal) << "the corps is another player's";
    EXPECT_THROW(war.Move(me, 1, {{3, 8}, {5, 8}}), Refusal) << "the path leaves a tile out";
    EXPECT_THROW(war.Move(me, 1, {{3, 8}, {2, 8}}), Refusal) << "the path leads into a building";
    // A path begins with the tile on which the corps stands and goes on through neighbouring
    // tiles.
    war.Move(me, 1, {{3, 8}, {4, 8}, {5, 8}});
    EXPECT_THROW(war.Move(me, 1, {{5, 8}, {6, 8}}), Refusal) << "the corps still rests";
    war.Advance(5000);
    war.Move(me, 1, {{5, 8}, {6, 8}});
    EXPECT_THROW(war.Act(me, 1, 15190001, {7, 8}), Refusal) << "no corps stands there";
    war.Dismiss(me, 1);
    EXPECT_THROW(war.Move(me, 1, {{6, 8}, {7, 8}}), Refusal) << "the corps is dismissed";

    // No corps is left on the map now, so an unchanged number shows that the computer raises none
    // for members who are present.
    const int before = war.seq();
    war.Advance(60'000);
    EXPECT_EQ(war.seq(), before) << "nobody leads the players' corps";
    war.Withdraw(me);
    war.Advance(90'000);
    EXPECT_GT(war.seq(), before) << "the computer leads those of a member who has left";
}

TEST_F(FoughtWar, FireBurnsCorpsOnItsTile) {
    const GuildWarMapData land = Land("GuildWar_1");
    RunningWar war(land, {1, 1, 1, 15130012, "GuildWar_1"}, Sides(2, 0), 0);
    const UserKey me(attackers, 5);
    war.Join(attackers, {5, "me", 0});
    war.Raise(me, 15200004, {3, 8}, 0, 0);
    war.Act(me, 1, 15190003, {3, 8});
    // Calls must come in order of time. Each builds a new client from a snapshot, so it checks
    // what the server holds and not what a client worked out from earlier steps.
    const auto look = [&](int now, int power, int fires) {
        war.Advance(now);
        DataTables told(land, me);
        told.ApplySnapshot(*ReadBuffer(war.Snapshot()));
        EXPECT_EQ(told.corpsDataTables[CorpsKey(1)]->military_power(), power);
        EXPECT_EQ(told.tileEffectDataTables.size(), fires);
    };
    look(0, 5000, 1);
    look(2000, 4875, 1);
    EXPECT_THROW(war.Dismiss(me, 1), Refusal) << "nobody is dismissed from a fight";
    // The fire burns nine times in all, 125 each, which leaves 3875, and its tile effect is gone
    // by then.
    look(30'000, 5000 - 9 * 125, 0);
    war.Advance(90'000);
    // The same order was refused while the fire burned. A Refusal thrown here would fail the test.
    war.Dismiss(me, 1);
}

TEST_F(FoughtWar, PoisonWeakensACorpsUntilItEnds) {
    const GuildWarMapData land = Land("GuildWar_1");
    RunningWar war(land, {1, 1, 1, 15130012, "GuildWar_1"}, Sides(2, 0), 0);
    const UserKey me(attackers, 5), other(defenders, 6);
    war.Join(attackers, {5, "me", 0});
    war.Join(defenders, {6, "other", 0});
    war.Raise(me, 15200004, {3, 8}, 0, 0);
    // Corps are numbered in the order they are raised, so this one is 2, the number that look
    // reads below.
    war.Raise(other, 15200001, {11, 9}, 0, 0);
    war.Move(me, 1, {{3, 8}, {4, 8}, {5, 8}});
    war.Move(other, 2, {{11, 9}, {10, 9}, {9, 9}});
    // Both corps have to finish their march and rest before the next order is accepted.
    war.Advance(10'000);
    war.Move(me, 1, {{5, 8}, {6, 8}, {7, 8}});
    war.Act(me, 1, 15190006, {9, 9});
    const auto look = [&](int now, bool isPoisoned) {
        war.Advance(now);
        DataTables told(land, me);
        told.ApplySnapshot(*ReadBuffer(war.Snapshot()));
        told.Tell();
        told.UpdateTimeStamp(now);
        const CorpsData& corps = *told.corpsDataTables[CorpsKey(2)];
        EXPECT_EQ(corps.isCorpsPassiveActive(EPassiveId::PercentPoisonDamage), isPoisoned) << now;
        // The power that the client works out for this moment must agree with the one the server
        // sent.
        EXPECT_EQ(corps.CurrentMilitaryPower(), corps.military_power()) << now;
        return corps.military_power();
    };
    // The hit itself costs power too, so the poison is measured from what is left right after it:
    // 100 less at 13'000 and 500 less once it has ended.
    const int shot = look(10'000, true);
    EXPECT_EQ(look(13'000, true), shot - 100);
    EXPECT_EQ(look(60'000, false), shot - 500);
}

TEST_F(FoughtWar, CorpsAreAsStrongAsTheirWeaponsAndTheirLord) {
    const GuildWarMapData land = Land("GuildWar_1");
    RunningWar war(land, {1, 1, 1, 15130012, "GuildWar_1"}, Sides(2, 0), 0);
    const UserKey me(attackers, 5);
    const auto attack = [&](int corps = 1) {
        DataTables told(land, me);
        told.ApplySnapshot(*ReadBuffer(war.Snapshot()));
        return told.corpsDataTables[CorpsKey(corps)]->atk();
    };
    war.Join(attackers, {5, "me", 0});
    war.Raise(me, 15200001, {3, 8}, 0, 0);
    const int before = attack();
    war.Mount(me, 1, 15470001);
    EXPECT_GT(attack(), 2 * before);
    war.Dismount(me, 1);
    EXPECT_EQ(attack(), before);
    // This frees the tile for the next lord's corps. That one becomes number 2, as the number of a
    // dismissed corps is not given out again.
    war.Dismiss(me, 1);
    war.Join(attackers, {6, "prepared", 0, 0, {3240, 0, 0, 0, 0}});
    war.Raise({attackers, 6}, 15200001, {3, 8}, 0, 0);
    // Corps 2 is of the same kind as the first and carries no weapon, so the difference from
    // before comes from what its lord joined with.
    EXPECT_GT(attack(2), 2 * before) << "heroes and treasures strengthen their lord's corps";
}

}  // namespace GuildWar
