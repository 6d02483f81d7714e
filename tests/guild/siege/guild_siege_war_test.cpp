/*
 * Checks the guild siege's records and then whole wars, played by requests to the local server
 * without any battle scene. The first tests read decks from JSON and compute a schedule on their
 * own. The others follow one path: load the schedule and the war, hand in an attack deck, move the
 * time into the attack, choose a target, then start and end battles. Moving the time alone settles
 * nothing; the server catches up with the next request, so tests ask for data again before they
 * compare. The chosen target lives in GuildSiegeWarManager, which the fixture's helpers share.
 */
#include "guild/siege/guild_siege_war.h"

#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "guild/guild_manager.h"
#include "guild/siege/guild_siege_war_manager.h"
#include "guild/siege/siege_season.h"
#include "server/game_server.h"
#include "server/guild/guild_siege.h"
#include "support/lord_at_home.h"

using testing::ElementsAre;
using Slot = EnumData::GuildSiegeFacilitySlot;
using UsedType = GuildSiegeWarAttackDeck::UsedType;

// ---- Records

TEST(GuildSiegeDecks, AHerosPlaceIsOneNumber) {
    // Deck locks are measured against the server's time, so it is set before any lock date is made
    // from it.
    ServerTime::Set(*DateTime::Make(2020, 3, 9));
    GuildSiegeWarDefenceDeck deck;
    // The r of 2317 holds three numbers: 2 * 1000 for the slot, 3 * 100 for the index and 17 for
    // the position. The obstacles are a string that holds JSON itself, so they have to be parsed a
    // second time.
    const json::value told = ParseJson(R"({"user_id":7,"slot":1,"srl":3,"facility_id":5,"unit_list":[
        {"u":11,"w":21,"s":7,"r":2317,"p":4,"h":0},{"u":12,"h":-1}],"obstacles":"[{\"u\":1,\"s\":2,\"r\":1000,\"p\":9}]"})");
    deck.Read(told);
    const auto hero = *deck.units().begin();
    EXPECT_EQ(hero->slot(), 2);
    EXPECT_EQ(hero->coordIdx(), 3);
    EXPECT_EQ(hero->coordPos(), 17);
    hero->SetArrange(2, 3, 17);
    EXPECT_EQ(hero->arrange, 2317);
    // Simply added up, this would be 2000 + 300 + 100 = 2400, which reads as index 4, position 0.
    // The arrangement has to become invalid instead of moving the hero there.
    hero->SetArrange(2, 3, 100);
    EXPECT_FALSE(hero->validArrange()) << "100 is beyond the rectangle, and not the next one's first place";
    EXPECT_EQ(deck.obstacleList.at(0)->unitType, EnumData::GuildSiegeObjectType::Barracks);
    // One hero has h at 0 and the other at -1, and the deck still stands. It falls below, when the
    // only hero in the list has h at 0.
    EXPECT_FALSE(deck.isFallen());

    deck.Read(ParseJson(R"({"user_id":7,"slot":1,"lock_user":9})"));
    EXPECT_EQ(deck.unitList.size(), 2u) << "lists that a reply leaves out stay";

    deck.Read(ParseJson(R"({"unit_list":[{"u":11,"h":0}]})"));
    EXPECT_TRUE(deck.isFallen());
    // A lock holds for less than 30 minutes: one made 29 minutes ago still counts, one made
    // exactly 30 minutes ago no longer does.
    deck.Read(ParseJson(R"({"lock_user":9,"lock_date":")" +
                        (ServerTime::Now() - TimeSpan::FromMinutes(29)).ToString() + R"("})"));
    EXPECT_TRUE(deck.isLocked());
    deck.Read(ParseJson(R"({"lock_date":")" + (ServerTime::Now() - TimeSpan::FromMinutes(30)).ToString() +
                        R"("})"));
    EXPECT_FALSE(deck.isLocked());
}

TEST(GuildSiegeSchedule, TellsTheCurrentSequenceAndWar) {
    // The terms last 60 minutes each. Minute 120 belongs to Def2 already, so a term includes its
    // first moment but not its end. After minute 240 the sequence is -1 and the schedule invalid,
    // while the war's order stays at 2.
    const struct {
        double minutesAgo;
        int sequence, warOrder;
    } cases[] = {{1, WarSequence::Def1, 1},
                 {61, WarSequence::Atk1, 1},
                 {120, WarSequence::Def2, 2},
                 {181, WarSequence::Atk2, 2},
                 {241, -1, 2}};
    for (const auto& [minutesAgo, sequence, warOrder] : cases) {
        SCOPED_TRACE(minutesAgo);
        ServerTime::Set(*DateTime::Make(2020, 3, 9));
        GuildSiegeWarSchedule schedule;
        schedule.begin = ServerTime::Now() - TimeSpan::FromMinutes(minutesAgo);
        // The end has to match the sum of the four terms, 4 * 60 = 240 minutes.
        schedule.end = schedule.begin + TimeSpan::FromMinutes(240);
        schedule.termMins = {60, 60, 60, 60};
        EXPECT_EQ(schedule.sequence(), sequence);
        EXPECT_EQ(schedule.warOrder(), warOrder);
        EXPECT_EQ(schedule.isValid(), sequence >= 0);
        // The hour between the two wars is the second defence term, from minute 120 to 180.
        EXPECT_EQ(schedule.GetWarBegin(2) - schedule.GetWarEnd(1), TimeSpan::FromMinutes(60));
    }
}

// ---- A war, without its battles' scenes

namespace {

// Fixture that plays a member's part in the wars by requests alone. Each test starts in the first
// defence term with the guild's data read. The helpers work on the target stored in siege, so a
// target has to be chosen before Attack, Win or Defence are used.
struct GuildSieges : LordAtHome {
    GuildSieges() {
        GuildManager::OnGuildResponse(Ask("/guild/get", {}));
        PassToSequence(app, WarSequence::Def1);
    }
    // Sixteen heroes are ready, and the first war is on; the place's first defender is the one to attack.
    void BeginWar() {
        // The attack deck is handed in during the defence term, before the time moves on to Atk1.
        // Only when StartWar has succeeded is the current war's ID taken over, as battles are
        // started and looked up by it.
        ASSERT_TRUE(Await(app, siege.GetSchedule()) && Await(app, siege.GetGuildSiegeWarInfo()));
        PickHeroes(ClientConst::GuildSiegeWarAttackDeckUnit);
        ASSERT_TRUE(Await(app, GuildSiegeWar::InitAttackDeck()));
        PassToSequence(app, WarSequence::Atk1);
        ASSERT_TRUE(Await(app, siege.StartWar()));
        siege.warId = siege.GetCurrentAtkWar()->warId;
        ChooseTarget(Slot::LeftDependency);
    }
    // Stores each defender in siege before asking Defence(), which reads the target from there.
    // The loop stops at the first deck that still stands. If all have fallen, the last one stays
    // chosen.
    void ChooseTarget(Slot slot) {
        const GuildSiegeWarFacilityWar& target = *siege.GetEnemyGuildData()->siegeWar().facilityWars[slot];
        siege.facilityId = target.facilityId;
        siege.enemyGuildId = target.guildId;
        for (const auto& defender : target.loadedMembers) {
            siege.enemyUserId = defender.memberId;
            siege.defencedeckSlot = defender.slot;
            if (!Defence().isFallen()) return;
        }
    }
    // Only fortresses are attacked then.
    void GoToEndOfWar() {
        // Stops 10 minutes before the war ends, so a battle that starts now and takes 12 minutes
        // ends 2 minutes too late. The league data is fetched before choosing, because decks may
        // have fallen in the time that passed.
        PassMinutes((siege.GetWarEnd() - ServerTime::Now()).totalMinutes() - 10);
        ASSERT_TRUE(Await(app, siege.GetLeagueData()));
        ChooseTarget(Slot::LeftFortress);
    }
    // The number is an index into the whole attack deck, including heroes who have fought already,
    // so the same number always means the same hero within a deck. The result is false when the
    // server refuses the battle.
    bool Attack(int hero) {
        siege.unitList = {GuildManager::myInfo()->siegeWarAttackDeck->unitInfos.at(hero).unitId};
        return Await(app, siege.StartBattle());
    }
    bool Win() {
        std::optional<Reply> ended;
        // The result is passed as a parameter and not captured. A coroutine keeps its parameters
        // in its own frame, while captures belong to the lambda object, which is gone as soon as
        // this statement ends.
        HttpRequest::instance().StartRoutine([](std::optional<Reply>& ended) -> engine::Routine {
            ended = co_await GuildSiegeWarManager::instance().EndBattle({{"isWin", true}});
        }(ended));
        EXPECT_TRUE(app.WaitUntil([&] { return ended.has_value(); }));
        // Kept apart from the member's statistics, so that the points can be checked even when the
        // player no longer belongs to the guild.
        gained = ended ? ended->packet().Get("gained_point", 0) : 0;
        return ended && ended->success();
    }
    // Moves the server's world and then sets the client's time from it. If only one of them moved,
    // the two would disagree about which part of the war is on.
    void PassMinutes(double minutes) {
        app.server().Visit([=](World& world) {
            world.PassTime(TimeSpan::FromMinutes(minutes));
            ServerTime::Set(world.Now());
        });
    }
    // Counts in the mailbox on the server, so letters that the client hasn't fetched are included
    // and nothing is requested by looking.
    std::ptrdiff_t LettersAbout(const char* title) {
        std::ptrdiff_t count = 0;
        app.server().Visit([&](World& world) {
            count = std::ranges::count_if(world.Of(mine.info->uid)["_mails"], [&](const auto& mail) {
                return JsonObject(mail.second).Get("title", "") == title;
            });
        });
        return count;
    }
    // Looked up with each call, so it follows the enemy guild whose data is current at that
    // moment.
    GuildSiegeWarFacilityWar& Target() {
        return *siege.GetEnemyGuildData()->siegeWar().facilityWars[Slot::LeftDependency];
    }
    // Finds the deck by the member and slot that siege holds at the moment of the call, so it
    // changes with the chosen target.
    const GuildSiegeWarDefenceDeck& Defence() {
        return *siege.GetEnemyGuildData()
                    ->GetMember(siege.enemyUserId)
                    ->GetSiegeWarDefenceDeck(siege.defencedeckSlot);
    }
    GuildSiegeWar& castle = MyGuildData::instance().siegeWar();
    GuildSiegeWarManager& siege = GuildSiegeWarManager::instance();
    int gained = 0;  // by the last victory
};

}  // namespace

TEST_F(GuildSieges, AreFoughtBetweenTwoGuilds) {
    ASSERT_TRUE(Await(app, siege.GetSchedule()));
    EXPECT_EQ(siege.sequence(), WarSequence::Def1);
    ASSERT_TRUE(Await(app, siege.GetGuildSiegeWarInfo()));
    ASSERT_TRUE(siege.isInLeagueNow());
    const auto enemy = siege.GetEnemyGuildData();
    ASSERT_TRUE(enemy);
    EXPECT_GT(enemy->members.size(), 0);
    ASSERT_TRUE(castle.facilityWars.IsValid());

    // A facility that the guild builds stands at once.
    constexpr int training = 5;
    EXPECT_FALSE(castle.facilities[training]);
    // A facility ID of 0 marks a place where nothing has been built.
    EXPECT_EQ(castle.facilityWars[Slot::LeftFree1]->facilityId, 0);
    const RequestArguments about{{"guild_id", GuildManager::myGuildId()}, {"facility_id", training}};
    // Ask only returns the reply. CommonCallback takes it into the client's data, and the lines
    // after it depend on that.
    EXPECT_TRUE(siege.CommonCallback(Ask("/guildSiegeWar/constructFacility", about)));
    ASSERT_TRUE(castle.facilities[training]);
    EXPECT_EQ(castle.facilityWars[Slot::LeftFree1]->facilityId, training);
    EXPECT_EQ(Ask("/guildSiegeWar/constructFacility", about).errorType(),
              "gswar_err_facility_already_constructed");

    // Sixteen heroes attack, each once a war.
    BeginWar();
    ASSERT_TRUE(siege.CanAttackNow());
    const GuildMember& me = *GuildManager::myInfo();
    ASSERT_TRUE(me.hasValidAttackEntry());
    // The pointer stays with the same record through the whole test, so later replies show in it:
    // the place has fallen after the last victory and stands again in the second war.
    const GuildSiegeWarFacilityWar* const target = &Target();
    // Fixed before the first battle, as it serves as the number of battles and as the expected
    // count afterwards.
    const int atFirst = target->loadedMemberNum();
    ASSERT_GT(atFirst, 0);
    EXPECT_EQ(target->aliveCount(), atFirst);
    EXPECT_TRUE(Defence().HasUnit(0)) << "nobody has scouted yet";
    for (int i = 0; i < atFirst; ++i) {
        // Copied, so that replies which arrive during the round can't change the chosen defender.
        const auto defender = target->loadedMembers[static_cast<std::size_t>(i)];
        siege.enemyUserId = defender.memberId;
        siege.defencedeckSlot = defender.slot;
        ASSERT_TRUE(Attack(i));
        EXPECT_FALSE(Defence().HasUnit(0)) << "the battle has shown the defenders";
        // Of 16 heroes, i + 1 have been sent by now: 15 are left after the first attack, 14 after
        // the second.
        EXPECT_EQ(std::ssize(me.siegeWarAttackDeck->GetUserUnits()), 15 - i);
        // The refused attempt mustn't disturb the battle that is already running, since the
        // victory right after it has to count.
        EXPECT_FALSE(Attack(i)) << "the hero has fought";
        ASSERT_TRUE(Win());
    }
    EXPECT_TRUE(target->fall);
    siege.UpdateMemberRankInfo();
    // Only members who have fought are ranked, and so far that is the player alone.
    ASSERT_EQ(siege.league.atkRanking.size(), 1u);
    EXPECT_EQ(siege.league.atkRanking[0].userId, me.uid);
    EXPECT_EQ(siege.league.atkRanking[0].score, me.stat.atkPoint);
    EXPECT_EQ(siege.GetCurrentAtkWar()->battleCnt, atFirst);

    // The other guild attacks, too, as time goes on.
    app.server().Visit([](World& world) {
        world.PassTime(TimeSpan::FromMinutes(Siege::SeasonOf(world).minutes * 0.9));
        ServerTime::Set(world.Now());
    });
    // The counts on the client change only with a reply, so the league is fetched after the time
    // has passed.
    ASSERT_TRUE(Await(app, siege.GetLeagueData()));
    EXPECT_GT(siege.GetCurrentDefWar()->battleCnt, 0);
    EXPECT_EQ(siege.league.defs.size(), siege.GetCurrentDefWar()->battleCnt);
    EXPECT_GT(siege.GetCurrentAtkWar()->battleCnt, atFirst) << "so do the player's fellow members";

    // Every facility stands again when the second war begins.
    PassToSequence(app, WarSequence::Def2);
    ASSERT_TRUE(Await(app, siege.GetLeagueData()));
    EXPECT_FALSE(target->fall);
    // The current war is now the second one, whose count starts anew.
    EXPECT_EQ(siege.GetCurrentAtkWar()->battleCnt, 0);
}

TEST_F(GuildSieges, CountABattleThatEndsLateOrIsLeft) {
    BeginWar();
    GoToEndOfWar();
    ASSERT_TRUE(Attack(0));
    // The attack began 10 minutes before the end of the war, so this victory is reported 2 minutes
    // after it and still brings its 20 points.
    PassMinutes(12);
    ASSERT_TRUE(Win());
    EXPECT_EQ(GuildManager::myInfo()->stat.atkPoint, 20);
    EXPECT_FALSE(Defence().isFallen()) << "all decks stand again for the second war";

    PassToSequence(app, WarSequence::Atk2);
    ASSERT_TRUE(Await(app, siege.StartWar()));
    // The second war has an ID of its own. With the first one's still in place, the battles below
    // would be started for a war that is over.
    siege.warId = siege.GetCurrentAtkWar()->warId;
    ChooseTarget(Slot::LeftDependency);
    ASSERT_TRUE(Await(app, GuildSiegeWar::GetMyAttackDeck()));
    // Each hero may fight once a war, so the one sent in the first war is ready again.
    EXPECT_EQ(GuildManager::myInfo()->siegeWarAttackDeck->GetUserUnits().size(), 16u);
    ASSERT_TRUE(Attack(0));
    EXPECT_TRUE(Defence().isLocked());
    // A new login while the battle is running stands for a client that was closed. The battle is
    // lost: the defenders get 10 points and their deck is unlocked.
    Ask("/user/login", {{"authID", std::string("20007")}});
    EXPECT_FALSE(Win()) << "a client that has been closed can't go on";
    ASSERT_TRUE(Await(app, siege.GetLeagueData()));
    EXPECT_EQ(siege.GetCurrentAtkWar()->defPoint, 10);
    EXPECT_FALSE(Defence().isLocked());
    EXPECT_EQ(LettersAbout("연합 공방전"), 1) << "the player hears of the defeat";

    // Whoever doesn't come back loses, too, once the battle's time is over.
    ASSERT_TRUE(Attack(1));
    // Goes past the time a battle may take, so the next request settles it as lost. That is the
    // second defeat, and the defenders' points go from 10 to 20.
    PassMinutes(ClientConst::GuildSiegeWarBattleExpireTime + 6);
    ASSERT_TRUE(Await(app, siege.GetLeagueData()));
    EXPECT_EQ(siege.GetCurrentAtkWar()->defPoint, 20);
    EXPECT_FALSE(Win());

    // The league waits for the last battle, which a member who is expelled can still win.
    GoToEndOfWar();
    // Heroes 0 and 1 have been used up in this war, so the third one is sent.
    ASSERT_TRUE(Attack(2));
    const std::uint64_t guild = GuildManager::myGuildId();
    PassMinutes(12);
    ASSERT_TRUE(Await(app, siege.GetGuildSiegeWarInfo()));
    // Both letters are about the two lost battles. The war's time is over by 2 minutes, but no
    // letter about the league's end has come, because a battle is still open.
    EXPECT_EQ(LettersAbout("연합 공방전"), 2);
    std::int64_t points = 0, standing = 0;
    app.server().Visit([&](World& world) {
        // Both values are taken before the player leaves and wins, so the changes found afterwards
        // come from this last battle.
        points = NumberOf(world.common()["siegeWars"][siege.warId], "atk_point");
        standing = NumberOf(Siege::ToldStanding(world, guild), "mmr");
        LeaveGuildForGood(world, mine.info->uid);
    });
    EXPECT_TRUE(Win());
    EXPECT_EQ(gained, 20);
    app.server().Visit([&](World& world) {
        EXPECT_EQ(NumberOf(world.common()["siegeWars"][siege.warId], "atk_point"), points + 20);
        // The guild's standing moves only when the league is settled, so a changed value shows
        // that the last victory was what it waited for.
        EXPECT_NE(NumberOf(Siege::ToldStanding(world, guild), "mmr"), standing);
    });
}

TEST_F(GuildSieges, AreFoughtWhileNobodyLooks) {
    ASSERT_TRUE(Await(app, siege.GetSchedule()) && Await(app, siege.GetGuildSiegeWarInfo()));
    const std::uint64_t league = siege.league.leagueId;
    // Jumps 5 minutes past the end of the whole schedule at once, without a request in between
    // that could have settled any battle.
    PassMinutes((siege.schedule()->end - ServerTime::Now()).totalMinutes() + 5);
    // Still no letter, since the passing time by itself does nothing. The request after this line
    // makes the server catch up.
    EXPECT_EQ(LettersAbout("연합 공방전"), 0);
    GuildManager::OnGuildResponse(Ask("/guild/get_me", {}));
    EXPECT_EQ(LettersAbout("연합 공방전"), 1) << "the league has ended";
    app.server().Visit([&](World& world) {
        // The server may hold wars of other leagues as well, so only those with this league's ID
        // are checked.
        for (const auto& [srl, war] : world.common()["siegeWars"])
            if (NumberOf(war, "league_id") == static_cast<std::int64_t>(league))
                EXPECT_GT(NumberOf(war, "battle_cnt"), 3) << srl;
        EXPECT_GT(world.common()["siegeBattles"].size(), 6);
        // A month later the records of the battles are dropped, again only when the next request
        // comes.
        world.PassTime(TimeSpan::FromDays(31));
    });
    GuildManager::OnGuildResponse(Ask("/guild/get_me", {}));
    app.server().Visit([](World& world) {
        EXPECT_EQ(world.common()["siegeBattles"].size(), 0) << "old battles take no room";
    });
}

TEST_F(GuildSieges, AreFoughtOnceHoweverLateTheGuildComesBack) {
    BeginWar();
    GoToEndOfWar();
    // The player hasn't attacked in this war, so these battles were fought by fellow members as
    // the time went on.
    const int fought = siege.GetCurrentAtkWar()->battleCnt;
    ASSERT_GT(fought, 0);
    PassMinutes(TimeSpan::FromDays(31).totalMinutes());
    app.server().Visit([&](World& world) {
        // Settles the guilds that have no part in this war, and leaves out both the player's guild
        // and its opponent. So the old war is still waiting when the player's guild returns.
        for (const auto& [guild, record] : world.common()["guilds"])
            if (guild != GuildManager::myGuildId() && guild != siege.enemyGuildId) {
                // Makes sure that the guild has a siege record before its wars are settled.
                world.common()["siegeGuilds"].ChangeOrAdd(guild);
                Siege::SettleWars(world, guild);  // others have played on
            }
    });
    GuildManager::OnGuildResponse(Ask("/guild/get_me", {}));
    app.server().Visit([&](World& world) {
        // The count has to be the same as a month ago: settling the old war must not fight its
        // battles a second time.
        EXPECT_EQ(NumberOf(world.common()["siegeWars"][siege.warId], "battle_cnt"), fought);
    });
}

// A facility that was just built has no defenders, and would be lost as soon as the attack begins.
TEST_F(GuildSieges, LentHeroesDefendWhereNobodyElseDoes) {
    ASSERT_TRUE(Await(app, siege.GetSchedule()) && Await(app, siege.GetGuildSiegeWarInfo()));
    constexpr int training = 5;
    Ask("/guildSiegeWar/constructFacility",
        {{"guild_id", GuildManager::myGuildId()}, {"facility_id", training}});
    PickHeroes(ClientConst::GuildSiegeWarSupportNum);
    // These heroes are lent to the guild during the defence term. They take their place only when
    // the attack begins and the new facility has no deck of its own.
    ASSERT_TRUE(Await(app, GuildSiegeWar::SetSupportDeck()));
    PassToSequence(app, WarSequence::Atk1);
    ASSERT_TRUE(Await(app, siege.GetLeagueData()));
    const GuildMember& me = *GuildManager::myInfo();
    // The new facility is the only place where the player has a deck, as no default decks have
    // been set yet.
    EXPECT_THAT(castle.facilityWars.GetMemberLoadedFacilities(me.uid),
                ElementsAre(castle.facilityWars[Slot::LeftFree1]));
    EXPECT_EQ(castle.facilityWars[Slot::LeftFree1]->aliveCount(), 1);
    EXPECT_FALSE(castle.facilityWars[Slot::LeftFree1]->fall);

    // The member has enough heroes for decks of his own by now. Those who are lent can stand there meanwhile.
    GuildSiegeWar::SetSiegeWarDefaultDeck();
    for (const int sequence : {WarSequence::Def2, WarSequence::Atk2}) {
        SCOPED_TRACE(sequence);
        PassToSequence(app, sequence);
        ASSERT_TRUE(Await(app, siege.GetLeagueData()));
        const bool isAttacked = siege.isAttackSequence();
        // Three decks are the player's own. While the attack is on, the lent heroes make a fourth,
        // and in the defence term they are withdrawn again.
        EXPECT_EQ(castle.facilityWars.GetMemberLoadedFacilities(me.uid).size(), isAttacked ? 4u : 3u);
        const GuildSiegeWarDefenceDeck* const lent =
            me.GetSiegeWarDefenceDeck(ClientConst::GuildSiegeWarDefaultDefenceDeckNum);
        ASSERT_TRUE(lent);
        EXPECT_EQ(lent->unitList.size(), isAttacked ? 4u : 0u);
        // The average level is told in both terms, even when the list of lent heroes is empty.
        EXPECT_GT(lent->averageLv, 0);
        // The player has up to four decks here but must be listed once.
        EXPECT_EQ(
            std::ranges::count(MyGuildData::instance().GetHasDefenceDeckMembers(), me.uid, &GuildMember::uid),
            1)
            << "officers can send the member elsewhere";
    }
}

TEST_F(GuildSieges, LetOfficersArrangeSoldiersButNotReplaceThem) {
    ASSERT_TRUE(Await(app, siege.GetSchedule()) && Await(app, siege.GetGuildSiegeWarInfo()));
    constexpr std::uint64_t uid = 1;
    const auto soldier = *MyGuildData::instance().GetMember(uid)->GetSiegeWarDefenceDeck(1)->units().begin();
    // Sends a deck that holds this one soldier only, with the given unit data, and returns the
    // error's type, which is empty on success.
    const auto arrange = [&](int unitDataId) {
        const json::array units{
            {{"u", soldier->unitId}, {"d", unitDataId}, {"e", soldier->equipDataId}, {"r", 1}, {"p", 1}}};
        return Ask("/guildSiegeWar/setDefenceDeck", {{"user_id", uid},
                                                     {"slot", 1},
                                                     {"facility_id", 2},
                                                     {"unit_list", ToJson(units)},
                                                     {"obstacles", "[]"}})
            .errorType();
    };
    // The soldier's ID is right but the unit data is that of another unit, so the server has to
    // refuse it: officers may place soldiers but not exchange them.
    EXPECT_EQ(arrange(soldier->unitDataId + 1), "gswar_fail_insert_defence_deck");
    // Fetches the decks again before counting, so the number comes from the server and not from an
    // earlier reply.
    const auto soldiers = [&] {
        EXPECT_TRUE(Await(app, castle.GetAllDefenceDecks()));
        return MyGuildData::instance().GetMember(uid)->GetSiegeWarDefenceDeck(1)->unitList.size();
    };
    const std::size_t before = soldiers();
    EXPECT_GT(before, 1u);
    // The list names one soldier though the deck has more. The others have to stay in the deck, so
    // the count doesn't change.
    EXPECT_EQ(arrange(soldier->unitDataId), "");
    EXPECT_EQ(soldiers(), before) << "whoever was left out isn't lost";

    app.server().Visit([&](World& world) {
        const std::uint64_t guild = GuildOf(world, mine.info->uid);
        ServerRecords& decks = world.common()["siegeDecks"];
        // Cuts the soldier's decks down to their first hero in the server's records, the state
        // that Prepare then has to repair by filling the list again.
        for (const auto& [srl, deck] : decks)
            if (IdOf(deck, "guild_id") == guild && IdOf(deck, "user_id") == uid)
                decks.Change(srl)["unit_list"] = json::array{ListIn(deck, "unit_list")[0]};
        Siege::Prepare(world, guild);
    });
    EXPECT_EQ(soldiers(), before) << "whoever was lost in an earlier version is back for the next war";
}

TEST_F(GuildSieges, HaveNoOpponentForAGuildThatHasntApplied) {
    ASSERT_TRUE(Await(app, siege.GetSchedule()) && Await(app, siege.GetGuildSiegeWarInfo()));
    EXPECT_TRUE(siege.isInLeagueNow());
    app.server().Visit([](World& world) {
        world.common()["guilds"].Change(GuildManager::myGuildId())["autoapply_siegewar"] = 0;
    });
    // The test already stands in Def1, so this moves on to the next one. The current league was
    // still valid above; the setting takes effect for the league after it.
    PassToSequence(app, WarSequence::Def1);
    ASSERT_TRUE(Await(app, siege.GetGuildSiegeWarInfo()));
    EXPECT_FALSE(siege.isInLeagueNow());
    // Without a league there is no enemy guild, so callers have to test the result before they use
    // it.
    EXPECT_FALSE(siege.GetEnemyGuildData());
}
