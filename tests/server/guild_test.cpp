/*
 * These tests play a guild member, applicant or commander against the game server in the test
 * application, from joining and succession to missions, purchases and gifts. A login hands its
 * reply to GuildManager; after that a test sends requests and compares the refusal reason, the
 * client's guild data and, through visits to the world, the server's records. Server edits and
 * passing time do not show on the client until a later request fetches them. The screen tests also
 * tap through panels and save pictures, waiting for the data before they go on.
 */
#include "server/guild/guild.h"

#include <gmock/gmock.h>

#include "core/client_const.h"
#include "engine/widgets/sprite.h"
#include "guild/guild_management.h"
#include "guild/guild_manager.h"
#include "guild/guild_panel_information.h"
#include "guild/guild_permission.h"
#include "guild/missions/guild_popup_mission.h"
#include "guild/presents/guild_panel_present.h"
#include "player/my_user_data.h"
#include "sample_data.h"
#include "server/game_server.h"
#include "support/test_application.h"
#include "ui/input_state.h"

using EnumData::GuildAcceptType;
using Office = EnumData::GuildJopType;
using testing::SizeIs;

// A player on the local server: a newcomer, or a lord of long standing.
struct GuildPlayer : testing::Test {
    // The environment variable has to be set while the login is served, so it is removed only
    // after the wait, and also when the wait fails, because EXPECT does not leave the function.
    // isIn is not reset, so a second login in the same test would not be waited for.
    void LogIn(const char* authId, const char* beginning) {
        ::setenv("CLIENT_BEGINNING", beginning, 1);
        HttpRequest::Send("/user/login", {{"authID", std::string(authId)}}, [this](const Reply& reply) {
            GuildManager::OnGuildResponse(reply);
            isIn = true;
        });
        EXPECT_TRUE(app.WaitUntil([this] { return isIn; }));
        ::unsetenv("CLIENT_BEGINNING");
    }
    // The reason for which the server refused the request; empty when it was accepted.
    std::string Ask(GuildManager::Answer answer) {
        // Runs a coroutine that awaits the answer while the application is stepped until the reply
        // arrives. If none comes, the expectation fails and an empty Reply is stored. The reply
        // stays in last for tests that read its packet, until the next Ask replaces it.
        std::optional<Reply> reply;
        // The answer is passed by value, so the coroutine frame owns it. The reply is a reference
        // to Ask's local variable, which is there while Ask waits.
        const auto wait = [](GuildManager::Answer answer, std::optional<Reply>& reply) -> engine::Routine {
            reply = co_await answer;
        };
        HttpRequest::instance().StartRoutine(wait(std::move(answer), reply));
        EXPECT_TRUE(app.WaitUntil([&] { return reply.has_value(); }));
        last = reply.value_or(Reply());
        return last.success() ? "" : last.errorType();
    }
    // Takes the first recruiting guild of the given kind; at(0) throws if the list is empty. The
    // shared pointer keeps the guild usable after last has been overwritten.
    std::shared_ptr<GuildData> Find(GuildAcceptType type) {
        EXPECT_EQ(Ask(GuildManager::RequestRecruitingGuildList(type)), "");
        return GuildManager::ListedGuilds(last).at(0);
    }
    // Declared before app, so the sample data is built first and destroyed last.
    const SampleData data;
    TestApplication app;
    Reply last;
    bool isIn = false;
};

TEST_F(GuildPlayer, JoinsAtOnceOrWithACommandersConsent) {
    LogIn("20001", "");
    EXPECT_FALSE(GuildManager::isGuildMember());
    // The two requests run one after the other, and each reads its own list out of last before the
    // next one is sent.
    const auto open = Find(GuildAcceptType::auto_), closed = Find(GuildAcceptType::never);
    EXPECT_EQ(Ask(GuildManager::ApplyGuild(closed->info.guildId)), "guild_err_no_permission");
    EXPECT_EQ(Ask(GuildManager::Leave()), "guild_err_not_in_guild");
    EXPECT_EQ(Ask(GuildManager::ApplyGuild(open->info.guildId)), "");
    EXPECT_EQ(GuildManager::myGuildId(), open->info.guildId);
    EXPECT_EQ(Ask(GuildManager::ChangeGuildNotice("안녕")), "guild_err_no_permission");
    // Gives the newcomer figures other than zero, so the zeros expected after leaving prove that
    // they were cleared. The guild points of 30 are the exception and stay.
    app.server().Visit([](World& world) {
        GiveMerit(world, GuildManager::myInfo()->uid, 30, 40);
        NoteRaidRage(world, GuildManager::myInfo()->uid, 50);
    });
    EXPECT_EQ(Ask(GuildManager::Leave()), "");
    EXPECT_FALSE(GuildManager::isGuildMember());
    const GuildMember& me = *GuildManager::myInfo();
    EXPECT_EQ(me.guildPoint, 30) << "can still be spent";
    EXPECT_THAT((std::array{me.totalContribution, me.weeklyContribution(), me.totalActivityPoint,
                            me.weeklyActivityPoint(), me.weeklyRaidRage()}),
                testing::Each(0));
    EXPECT_EQ(Ask(GuildManager::ApplyGuild(open->info.guildId)), "guild_err_apply_cooltime");

    // The refusal above is due to having just left; 25 hours are enough to end it. Lowering the
    // rank limit lets a newcomer apply to guild 3.
    app.server().Visit([&](World& world) {
        world.PassTime(TimeSpan::FromHours(25));
        world.common()["guilds"].Change(3)["rank_limit"] = 0;
    });
    EXPECT_EQ(Ask(GuildManager::ApplyGuild(3)), "");
    EXPECT_TRUE(GuildManager::isApplicant());
    EXPECT_EQ(Ask(GuildManager::RequestApplicants()), "guild_err_not_in_guild");
    // Applying to this guild leaves the player an applicant at first. Within the hour the
    // application is accepted on the server, and RequestMe brings the news to the client.
    app.server().Visit([](World& world) { world.PassTime(TimeSpan::FromHours(1)); });
    EXPECT_EQ(Ask(GuildManager::RequestMe()), "");
    EXPECT_EQ(GuildManager::myGuildId(), 3u);
}

TEST_F(GuildPlayer, CommandsAGuildAfterLongService) {
    LogIn("20002", "lord");
    ASSERT_TRUE(GuildManager::isGuildMember());
    EXPECT_TRUE(GuildManager::myInfo()->isCommander());
    EXPECT_EQ(Ask(GuildManager::RequestMyGuild()), "");
    // A reference to the shared data, so it shows the effect of each later request. The size is
    // copied as a number to have something to compare with.
    MyGuildData& mine = MyGuildData::instance();
    const int size = mine.members.size();
    EXPECT_EQ(size, mine.info.userNum);
    EXPECT_EQ(Ask(GuildManager::RequestApplicants()), "");
    // An assertion, because the next line dereferences the first applicant. The uid is copied
    // since the applicant leaves the list once accepted.
    ASSERT_EQ(mine.applicants.size(), 4);
    const std::uint64_t welcome = (*mine.applicants.begin())->uid;
    EXPECT_EQ(Ask(GuildManager::ProcessApplicant(welcome, true)), "");
    EXPECT_EQ(mine.applicants.size(), 3);
    EXPECT_EQ(mine.members.size(), size + 1);
    EXPECT_EQ(Ask(GuildManager::ChangeMemberJob(welcome, Office::Adviser)), "guild_err_max_job_count");
    EXPECT_EQ(Ask(GuildManager::KickMember(welcome)), "");
    EXPECT_FALSE(mine.members[welcome]);
    EXPECT_EQ(Ask(GuildManager::GetGuildHistoryLog(0)), "");
    // Guards the access to the first day, which holds the two decisions just taken: the
    // applicant's joining and the expulsion.
    ASSERT_THAT(mine.histories.days, SizeIs(2)) << "the guild is older than these decisions";
    EXPECT_THAT(mine.histories.days.at(0).entries, SizeIs(2)) << "joined, expelled";
    // Other members are still there, so the commander can neither disband the guild nor walk out
    // of it.
    EXPECT_EQ(Ask(GuildManager::DismissGuild()), "guild_err_cannot_break_not_proper_member");
    EXPECT_EQ(Ask(GuildManager::Leave()), "guild_err_owner_cannot_leave");
}

// The computer's people are never absent, so a player who is there leads on.
TEST_F(GuildPlayer, IsSucceededByAPlayerOrElseByTheHighestOffice) {
    LogIn("20002", "lord");
    app.server().Visit([](World& world) {
        const std::uint64_t lord = GuildManager::myInfo()->uid, guild = GuildOf(world, lord);
        // Remembers the offices held before anyone leaves, ordered by uid. The last check needs
        // them, as the successor's current office is Commander by then.
        std::map<std::uint64_t, Office> offices;
        for (const auto& [uid, member] : world.common()["guildMembers"])
            if (GuildOf(world, uid) == guild) offices[uid] = OfficeOf(world, uid);
        // Looks up the present commander among the original members, and gives 0 if none of them
        // holds the office in this guild now.
        const auto commander = [&] {
            std::uint64_t found = 0;
            for (const auto& [uid, office] : offices)
                if (GuildOf(world, uid) == guild && OfficeOf(world, uid) == Office::Commander) found = uid;
            return found;
        };
        // Picks the highest uid that is not the lord's. With uids 5, 8 and 9 that is 9 if the lord
        // is 5, and 8 if the lord is 9. The guild needs at least two members for this.
        const std::uint64_t player = std::prev(offices.end())->first == lord
                                         ? std::prev(offices.end(), 2)->first
                                         : std::prev(offices.end())->first;
        EXPECT_EQ(offices[player], Office::Admiral);
        // Without this mark the member counts as a person who plays, and so is the one expected to
        // succeed the lord. When that player goes too, the choice falls to a former Adviser.
        world.common()["guildMembers"].Change(player).erase("computer");
        LeaveGuildForGood(world, lord);
        EXPECT_EQ(commander(), player);
        LeaveGuildForGood(world, player);
        EXPECT_EQ(offices[commander()], Office::Adviser);
    });
}

TEST_F(GuildPlayer, HearsWhatStandsInTheWayOfDisbanding) {
    app.MakeUIRoot();
    LogIn("20002", "lord");
    const std::uint64_t lord = GuildManager::myInfo()->uid;
    app.server().Visit([&](World& world) {
        // Collects the uids first, because leaving changes the membership records that the loop is
        // walking through.
        std::vector<std::uint64_t> others;
        for (const auto& [uid, member] : world.common()["guildMembers"])
            if (GuildOf(world, uid) == GuildOf(world, lord) && uid != lord) others.push_back(uid);
        for (const std::uint64_t uid : others) LeaveGuildForGood(world, uid);
    });
    // The obstacles are reported one at a time: towns held in the guild war first, then the
    // league. Each is cleared before the next attempt, so the order of these steps follows the
    // order of the server's checks.
    EXPECT_EQ(Ask(GuildManager::DismissGuild()), "guildwar_town");
    app.server().Visit([&](World& world) {
        for (const auto& [key, town] : world.common()["_guildWarTowns"])
            world.common()["_guildWarTowns"].Change(key)["owner"] = 0;
    });
    EXPECT_EQ(Ask(GuildManager::DismissGuild()), "gswar_in_league");
    app.server().Visit([&](World& world) {
        // The flag is cleared before the four days pass, so that it is already off when the server
        // works through them.
        world.common()["guilds"].Change(GuildOf(world, lord))["autoapply_siegewar"] = 0;
        world.PassTime(TimeSpan::FromDays(4));
    });
    EXPECT_EQ(Ask(GuildManager::DismissGuild()), "");
    EXPECT_FALSE(GuildManager::isGuildMember());
}

TEST_F(GuildPlayer, ContributesToTheWeeksMissions) {
    using enum EnumData::GuildMissionCheckType;
    using GuildMissions::FlushType;
    GuildMissions::Clear();  // forgets the missions of another test's player
    LogIn("20001", "lord");
    app.MakeUIRoot();
    constexpr int defeats = 4, crafts = 5;
    const GuildMember& me = *GuildManager::myInfo();
    // Gives -1 while the mission is unknown, so waiting for a count also waits for the list to
    // arrive.
    const auto count = [&](int id) {  // the player's own contribution
        const auto found = std::ranges::find(GuildMissions::thisWeek(), id, &GuildMission::missionId);
        return found == GuildMissions::thisWeek().end() ? -1 : found->GetContributionCount(me.uid);
    };
    const int points = me.guildPoint, activity = me.weeklyActivityPoint();
    // The first report waits until the missions are known.
    GuildMissions::OnUpdateMission(DEFEAT_JOB, 3, FlushType::Manually, {2});
    // The two reports of 3 and 4 add up to 7, which shows that the one made before the missions
    // were known is not lost.
    GuildMissions::OnUpdateMission(DEFEAT_JOB, 4, FlushType::Manually, {5});
    EXPECT_TRUE(app.WaitUntil([&] { return count(defeats) == 7; }));
    GuildMissions::OnUpdateMission(DO_CRAFT_ITEM, 2, FlushType::Manually);
    app.Step(20);
    EXPECT_EQ(count(crafts), 0) << "the count waits for the flush";
    // Sends the waiting crafts along with its own report. Of the 500 defeats 300 are counted, so 7
    // becomes 307.
    GuildMissions::OnUpdateMission(DEFEAT_JOB, 500, FlushType::Immediately);
    EXPECT_TRUE(app.WaitUntil([&] { return count(defeats) == 307; }))
        << "one report adds no more than the mission's target";
    EXPECT_EQ(count(crafts), 2);
    // The 307 defeats bring a point apiece and the two crafts 300 * 2 / 30 = 20, so 327 in all.
    // The multiplication comes first; the division leaves no remainder.
    EXPECT_EQ(GuildManager::myInfo()->guildPoint, points + 307 + 300 * 2 / 30);
    EXPECT_GT(GuildManager::myInfo()->weeklyActivityPoint(), activity);

    GuildPopupMission::Show();
    app.Step(60);
    app.SavePicture("guild_missions");
    EXPECT_EQ(Ask(GuildManager::RequestMissionReward()), "no target mission")
        << "no mission of last week is left to reward";

    // The guild's experience is set to 0 so that the level checked later has to come from the
    // missions. Seven days turn this week's missions into last week's, which can be rewarded.
    app.server().Visit([](World& world) {
        world.common()["guilds"].Change(GuildManager::myGuildId())["exp"] = 0;
        world.PassTime(TimeSpan::FromDays(7));
    });
    const int food = MyUserData::instance().info->food();
    EXPECT_EQ(Ask(GuildManager::RequestMissionReward()), "");
    // Has to be read before RequestMe below, which replaces last with its own reply.
    const auto reward = GuildMissions::MissionReward::Read(last.packet());
    EXPECT_GE(reward.completed, 2) << "the other members reached at least one of the two";
    EXPECT_THAT(reward.guilds, SizeIs(2)) << "money and experience, each added up";
    EXPECT_THAT(reward.mine, SizeIs(testing::Ge(3)));
    EXPECT_EQ(Ask(GuildManager::RequestMe()), "");
    EXPECT_GE(GuildManager::myGuild().level, 2) << "missions raise the guild";
    EXPECT_GE(MyUserData::instance().info->food(), food);
    GuildPopupMissionReward::Show(reward);
    app.Step(30);
    app.SavePicture("guild_mission_reward");
    EXPECT_EQ(Ask(GuildManager::RequestMissionReward()), "already rewarded");
}

TEST_F(GuildPlayer, LosesNoRewardOfTheGuildByStayingAway) {
    using enum EnumData::GuildMissionCheckType;
    LogIn("20001", "lord");
    app.server().Visit([](World& world) {
        const std::uint64_t guildId = GuildManager::myGuildId(), uid = GuildManager::myInfo()->uid;
        // Reads the experience afresh at each call, whereas before keeps the starting value.
        const auto exp = [&] { return Number(world.common()["guilds"][guildId], "exp"); };
        const int before = exp();
        ServerRecords& missions = world.common()["guildMissions"];
        // Counting something makes the server set up the week's missions, so there is a first
        // record to take. A count of a million lies far beyond the target and completes it.
        CountForGuild(world, uid, DEFEAT_JOB);
        const auto first = missions.begin()->first;
        missions.Change(first)["count"] = 1'000'000;
        world.PassTime(TimeSpan::FromDays(7));
        CountForGuild(world, uid, DEFEAT_JOB);
        EXPECT_EQ(exp(), before) << "members can ask for it in this week";
        EXPECT_TRUE(missions.Find(first));
        // After one week the reward is still open and the record is kept. After a second week the
        // next count pays the experience to the guild and drops the record, though nobody asked
        // for it.
        world.PassTime(TimeSpan::FromDays(7));
        CountForGuild(world, uid, DEFEAT_JOB);
        EXPECT_GT(exp(), before);
        EXPECT_FALSE(missions.Find(first));
        world.PassTime(TimeSpan::FromDays(28));
    });
    EXPECT_EQ(Ask(GuildManager::RequestMissionReward()), "") << "the other members went on";
}

TEST_F(GuildPlayer, LeadsOneOfTheBestGuildsWhichPeopleWantToJoin) {
    LogIn("20001", "lord");
    const GuildInfo& guild = GuildManager::myGuild();
    EXPECT_EQ(guild.guildwarRank(), 2);
    // The second rank shows as the rank mark two places after the lowest index, until the guild's
    // own emblem is chosen below.
    EXPECT_EQ(guild.markTextureIndex(), ClientConst::GuildRankMarkMin + 2);
    const int gold = MyUserData::instance().info->gold;
    const json::object own{{"sprite", guild.oriMarkTextureIndex}};
    EXPECT_EQ(Ask(GuildManager::SendHttpRequest("/guild/set_emblem", {{"emblem", own}})), "");
    EXPECT_EQ(guild.markTextureIndex(), guild.oriMarkTextureIndex);
    EXPECT_EQ(MyUserData::instance().info->gold, gold) << "the guild's own emblem costs nothing";

    // The ranks are those of the last season, whoever comes or goes now.
    EXPECT_EQ(Ask(GuildManager::RequestApplicants()), "");
    // A copy, because accepting applicants empties the original list while the loop runs, and the
    // newcomers have to be recognised later.
    const GuildMembers newcomers = MyGuildData::instance().applicants;
    for (const auto& each : newcomers) EXPECT_EQ(Ask(GuildManager::ProcessApplicant(each->uid, true)), "");
    EXPECT_EQ(guild.guildwarRank(), 2);
    // Finds a member of long standing who is neither the owner nor a newcomer. Expelling such a
    // member as well shows that the rank does not follow the present membership.
    std::uint64_t veteran = 0;
    for (const auto& each : MyGuildData::instance().members)
        if (each->uid != guild.owner && !newcomers[each->uid]) veteran = each->uid;
    for (const auto& each : newcomers) EXPECT_EQ(Ask(GuildManager::KickMember(each->uid)), "");
    EXPECT_EQ(Ask(GuildManager::KickMember(veteran)), "");
    EXPECT_EQ(guild.guildwarRank(), 2);

    EXPECT_EQ(Ask(GuildManager::RequestApplicants()), "");
    const int applicants = MyGuildData::instance().applicants.size();
    // Nine hours are enough for exactly one more applicant to come.
    app.server().Visit([](World& world) { world.PassTime(TimeSpan::FromHours(9)); });
    EXPECT_EQ(Ask(GuildManager::RequestApplicants()), "");
    EXPECT_EQ(MyGuildData::instance().applicants.size(), applicants + 1);

    app.server().Visit([](World& world) { world.PassTime(TimeSpan::FromDays(60)); });
    EXPECT_EQ(Ask(GuildManager::RequestApplicants()), "");
    // The uids are gathered first, since each rejection alters the applicant list. Asking again at
    // once must give an empty list: the sixty days may not leave a queue that refills it.
    std::vector<std::uint64_t> asking;
    for (const auto& each : MyGuildData::instance().applicants) asking.push_back(each->uid);
    for (const std::uint64_t uid : asking) EXPECT_EQ(Ask(GuildManager::ProcessApplicant(uid, false)), "");
    EXPECT_EQ(Ask(GuildManager::RequestApplicants()), "");
    EXPECT_EQ(MyGuildData::instance().applicants.size(), 0) << "nobody has waited for a place";
}

TEST_F(GuildPlayer, BuysWhatTheGuildsLevelAllows) {
    LogIn("20001", "lord");
    const int points = GuildManager::guildPoint();
    EXPECT_EQ(Ask(GuildManager::PurchaseItem(4, 1)), "") << "the item takes the third grade";
    // Item 4 costs 500 guild points, taken at once from the client's balance too.
    EXPECT_EQ(GuildManager::guildPoint(), points - 500);
    EXPECT_EQ(Ask(GuildManager::PurchaseItem(5, 1)), "lack guild level");
    // Thirty pieces are accepted in one order and use up the allowance, so a single further piece
    // is refused.
    EXPECT_EQ(Ask(GuildManager::PurchaseItem(1, 30)), "");
    EXPECT_EQ(Ask(GuildManager::PurchaseItem(1, 1)), "cannot buy more");
}

TEST_F(GuildPlayer, LooksAfterMembersAndApplicantsFromOneScreen) {
    LogIn("20001", "lord");
    app.MakeUIRoot();
    const MyGuildData& guild = MyGuildData::instance();
    GuildPanelInformation::Show();
    EXPECT_TRUE(app.WaitUntil([&] { return guild.members.size() > 1; }));
    app.Step(30);
    app.SavePicture("guild_information");
    app.Tap("GuildPanelInformation/Tabs/Ranking");
    app.Step(30);
    app.SavePicture("guild_ranking");
    // Waits until input is accepted again before the next tab is tapped.
    EXPECT_TRUE(app.WaitUntil(Util::GetInputState));
    app.Tap("GuildPanelInformation/Tabs/History");
    EXPECT_TRUE(app.WaitUntil([&] { return !guild.histories.days.empty(); }));
    app.Step(10);
    app.SavePicture("guild_history");
    app.Tap("GuildPanelInformation/Tabs/Applicants");
    EXPECT_TRUE(app.WaitUntil([&] { return guild.applicants.size() == 4; }));
    app.Step(10);
    app.SavePicture("guild_applicants");

    const int members = guild.members.size();
    // Accepts one applicant, so four become three. The members are then fetched again by a request
    // before their number is compared.
    app.Tap("GuildPanelInformation/Buttons/Apply");
    EXPECT_TRUE(app.WaitUntil([&] { return guild.applicants.size() == 3; }));
    EXPECT_EQ(Ask(GuildManager::GetGuildMember(GuildManager::myGuildId())), "");
    EXPECT_EQ(guild.members.size(), members + 1);
    app.Step(30);
    // Closes the popup that follows the acceptance, which would otherwise cover the button tapped
    // next.
    app.Tap("Common_popup_btn2/Bg/1btn/btn");
    app.Step(30);
    app.Tap("GuildPanelInformation/Buttons/RejectAll");
    EXPECT_TRUE(app.WaitUntil([&] { return guild.applicants.size() == 0; }));

    for (const auto& member : guild.members) {
        if (member->guildJob != Office::Admiral) continue;
        GuildPopupChangePosition::Show(*member);
        break;
    }
    const auto& face = *app.Get("GuildPopupChangePosition/Face").Get<engine::TextureView>();
    // The portrait arrives some time after the popup opens, so the picture has to wait for its
    // texture.
    EXPECT_TRUE(app.WaitUntil([&] { return face.texture() != nullptr; }));
    app.Step(60);
    app.SavePicture("guild_position");
    GuildPopupChangeNotice::Show();
    app.Step(60);
    app.SavePicture("guild_notice");
}

TEST_F(GuildPlayer, HandsOutWhatTheStoreHolds) {
    LogIn("20001", "lord");
    app.MakeUIRoot();
    const GuildStorage& storage = MyGuildData::instance().storage;
    GuildPanelPresent::Show();
    EXPECT_TRUE(app.WaitUntil([&] { return storage.all.size() >= 3; }));
    const auto isQuiet = [] { return Util::GetInputState(); };  // taps are lost while requests run
    app.Step(20);
    EXPECT_TRUE(app.WaitUntil(isQuiet));
    app.Step(20);
    EXPECT_TRUE(app.WaitUntil([&] {
        return app.Get("GuildPanelPresent/History").GetInChildren<GuildUIPresentHistoryListItem>();
    })) << "the history lists the guild's gifts";
    app.Step(5);
    app.SavePicture("guild_storage");
    app.Tap(app.Get("GuildPanelPresent/Inventory").GetInChildren<GuildUIInventoryItem>()->object());
    app.Step(30);
    app.SavePicture("guild_storage_tooltip");
    app.Tap("Tooltip_GuildPresent/Contents/Tail/GuildPresentButtons/BtnCondition");
    app.Step(40);
    app.Tap("GuildPopupPresentCondition/Close");
    app.Step(20);
    EXPECT_EQ(Ask(GuildManager::GetGuildMember(GuildManager::myGuildId())), "");
    const int itemId = 3100028;
    // The popups below take a reference to this stored item, so the test stops here if the store
    // lacks it.
    ASSERT_TRUE(storage[itemId]);
    GuildPopupPresentCondition::Show(*storage[itemId]);
    app.Step(40);
    app.SavePicture("guild_present_condition");
    app.Tap("GuildPopupPresentCondition/Close");
    app.Step(20);
    GuildPopupSharePresent::Show(*storage[itemId], [] {});
    app.Step(40);
    EXPECT_TRUE(app.WaitUntil(isQuiet));
    app.Tap("GuildPopupSharePresent/Contribution");
    app.Step(10);
    app.SavePicture("guild_present");
    // Copies the amount before the gift is sent. The server decides how many pieces go, so the
    // test just waits for the stock to fall.
    const int before = storage[itemId]->amount;
    app.Tap("GuildPopupSharePresent/Present");
    EXPECT_TRUE(app.WaitUntil([&] { return storage[itemId]->amount < before; }));
    const std::uint64_t me = MyUserData::instance().info->uid;
    // The two refusals differ: a hundred pieces for oneself exceed the limit, while a single piece
    // fails because its receiver is not a member of the guild.
    EXPECT_EQ(Ask(GuildManager::PresentItems(itemId, {{me, 100}})), "over max limit");
    EXPECT_EQ(Ask(GuildManager::PresentItems(itemId, {{20001, 1}})), "exit member");
}
