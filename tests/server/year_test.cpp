// A year passes for a lord and for a newcomer. Whatever returns is there again when its countdown says so,
// neither earlier nor later, and can be taken once.
#include <gtest/gtest.h>

#include "commerce/attendance/event_attendance.h"
#include "commerce/attendance/panel_attendance.h"
#include "commerce/events/custom_events.h"
#include "commerce/season_pass/season_pass.h"
#include "core/clock.h"
#include "core/game_time.h"
#include "data/kinds.h"
#include "data/tables/instances.h"
#include "data/tables/seasons.h"
#include "guild/guild_manager.h"
#include "guild/guild_member.h"
#include "guild/siege/guild_siege_war_manager.h"
#include "guild/siege/siege_season.h"
#include "guildwar/lobby/season.h"
#include "modes/thousand_battle/thousand_battle_manager.h"
#include "modes/world_boss/worldboss_data_set.h"
#include "net/http_request.h"
#include "net/server_time.h"
#include "player/contests/user_arenas.h"
#include "player/contests/user_competition_stats.h"
#include "player/contests/user_pvp_stats.h"
#include "player/goods/cash_shop_item_info.h"
#include "player/goods/user_boxes.h"
#include "player/goods/user_season_passes.h"
#include "player/goods/user_subscriptions.h"
#include "player/goods/user_time_boxes.h"
#include "player/land/user_towns.h"
#include "player/missions/user_common_missions.h"
#include "player/missions/user_instance_expedition.h"
#include "player/missions/user_instances.h"
#include "player/missions/user_raids.h"
#include "player/my_user_data.h"
#include "pvp/annihilation/annihilation_war_manager.h"
#include "pvp/competition/competition_manager.h"
#include "sample_data.h"
#include "server/game_server.h"
#include "server/land/towns.h"
#include "support/test_application.h"

namespace {

// Something that returns: a gift, an offer, the entry to a contest. `take` tells whether the server has given
// it.
struct Returning {
    // Also the key under which the promised time is kept from one day to the next, so two entries
    // of the same list need different names.
    const char* what;
    // Counted in days, with fractions: twenty minutes are 20 / 60 / 24.
    double days;  // the longest time until it returns
    // Both may send requests, and both are called twice a day. A second take must answer false,
    // and isDue has to look at fresh data after the first.
    std::function<bool()> isDue, take;
    // Asked after the taking, from what the client then knows. It is the time that the player's
    // countdown would show.
    std::function<DateTime()> returns;
};

// Runs a life at a pretended time, once for each beginning that is given as the parameter.
// LiveThrough sets the day with Come, collects all that returns and puts each thing to the same
// questions: is it due, does the server give it, does it give it twice, and when does it return.
// The functions that make a Returning hold only what is special about each thing. They refer to
// this object, so they mustn't outlive it.
struct YearTest : testing::TestWithParam<const char*> {
    // The app is closed before the clock is set, so nothing in it sees time jump back.
    ~YearTest() override {
        app.reset();
        SetUtcNow(DateTime::MinValue);
    }
    void LiveThrough(bool clientSleeps);
    // Starts the client anew on the same device, on that day; or goes on with one that has slept until then.
    void Come(const char* day, bool hasSlept) {
        // The former day is kept to know how long the client has slept.
        const DateTime before = std::exchange(now, *DateTime::Parse(day));
        SetUtcNow(now);
        // One single step covers the whole absence, with no new login, so the client must notice
        // by itself that days have passed. On the first day there is no app yet, and the normal
        // start follows even for a sleeper.
        if (app && hasSlept) return app->Step(1, (now - before).totalSeconds());
        app.reset();
        // The folder stays the same through all the days, so a new start finds the world that the
        // last one left.
        app.emplace(device);
        ::setenv("CLIENT_BEGINNING", GetParam(), 1);
        const Reply login = Ask("/user/login", {{"authID", std::string("20041")}});
        ::unsetenv("CLIENT_BEGINNING");
        ASSERT_TRUE(login.success());
        // The login's reply also has the guild in it, which the war and the siege ask for later.
        GuildManager::OnGuildResponse(login);
        app->server().Visit([](World& world) {
            Holder& player = world.Of(Mine().info->uid);
            // Filled up on each start, so that no purchase fails for want of goods. A refusal then
            // means that the thing wasn't due.
            SetAll(player.ChangeUser(), {"gold", "food", "silver"}, 5'000'000);
            player["states"].ChangeOrAdd(4600001)["isConquered"] = true;  // expeditions go there
        });
        // Client and server must agree on the date, or every promise below would be compared with
        // the wrong day.
        EXPECT_EQ(ServerTime::Now().date(), now.date());
    }
    Reply Ask(const char* path, RequestArguments arguments = {}) {
        Reply reply;
        HttpRequest::Send(path, std::move(arguments), [&](const Reply& answer) { reply = answer; });
        // The callback writes into a local variable, so the function can't return before the
        // answer is there. The path in the message tells which request stayed without one.
        EXPECT_TRUE(app->WaitUntil([&] { return static_cast<bool>(reply); })) << path;
        return reply;
    }
    bool Does(const char* path, RequestArguments arguments = {}) {
        return Ask(path, std::move(arguments)).success();
    }

    // ---- What returns for everybody

    Returning GiftOfTheDay() {
        return {"the gift of the day", 1, PanelAttendance::CheckDaily,
                [this] {
                    // Whoever has been away for long is first registered as returned. Only then is
                    // the gift asked for.
                    if (PanelAttendance::CheckReturnUser()) EXPECT_TRUE(Does("/user/changeUserType"));
                    const bool isGiven = Does("/user/getAttendReward");
                    if (PanelAttendance::CheckAbsenceDays()) {  // the days in a row begin anew
                        // Comes after the gift and only if days were missed. Afterwards the count
                        // of missed days must be 0, or the client would ask for it again.
                        EXPECT_TRUE(Does("/user/restartConsecutiveAttend"));
                        EXPECT_EQ(PanelAttendance::GetMissedDays(), 0);
                    }
                    return isGiven;
                },
                [] { return Mine().info->lastAttendDateAdd1Day(); }};
    }
    // Boxes of a group share one record.
    Returning FreeBox(const char* what, int box, int record) {
        // The waiting time is read from the record and not from the box. For the free box both
        // numbers are the same, but the VIP box 5300029 waits by the record 5300020.
        return {what, 1, [record] { return !Mine().treasureBoxes->IsOnCoolTime(record); },
                [this, box] {
                    return Does("/treasurebox/openBox",
                                {{"boxId", box}, {"openCostType", std::string("F")}, {"costIdx", 0}});
                },
                [record] { return Mine().treasureBoxes->GetUnlockDateTime(record); }};
    }
    // Reports a progress of 9 first, as the server gives a reward only for a mission that is
    // fulfilled. The result speaks of the reward alone, so a second call on the same day gives
    // false.
    bool Complete(int missionId) {
        const RequestArguments progress{
            {"missions", json::value(json::array{json::object{{"missionId", missionId}, {"value", 9}}})}};
        EXPECT_TRUE(Does("/commonMission/UpdateCommonMission", progress));
        return Does("/commonMission/CompleteMission", {{"missionId", missionId}});
    }
    Returning MissionOfTheDay() {
        static constexpr int stratagems = 4920002;
        return {"the mission of the day", 1,
                [] {
                    // The client begins the missions of a new day by itself. Without this call one
                    // that has slept would still show yesterday's.
                    Mine().commonMissions->RefreshDailyMissions();
                    const auto mission = (*Mine().commonMissions)[stratagems];
                    return mission && mission->value == 0 && !mission->AcceptedReward();
                },
                [this] { return Complete(stratagems); },
                [this] { return now.date() + TimeSpan::FromDays(1); }};
    }
    Returning Pass() {
        return {"the first reward of the pass", 31,
                [] {
                    // No reward taken yet means level 0. After a month has turned, that must be
                    // true again for the pass that is running then.
                    return SeasonPassUIUtil::FindRunningPass() &&
                           SeasonPassUIUtil::TakenLevel(SeasonPassUIUtil::Track::normal) == 0;
                },
                [this] {
                    // These missions bring the pass to its first level. Their results are ignored,
                    // since on the second call they have been rewarded already. The mission of the
                    // day isn't among them, so it stays due.
                    for (const int mission : {4920001, 4920003, 4920010}) Complete(mission);
                    const auto rewards = SeasonPassUIUtil::RewardsOf(*SeasonPassUIUtil::FindRunningPass(),
                                                                     SeasonPassUIUtil::Track::normal);
                    return Does("/seasonpass/getReward", {{"reward_id", rewards.at(0)->id}});
                },
                [this] { return NextMonth(); }};
    }
    DateTime NextMonth() const {
        // Day 32 of a month always lies in the next one. On 8 February 24 days are added, which
        // gives 4 March, and taking 3 off leads to 1 March. On 27 January 5 days lead straight to
        // 1 February.
        const DateTime next = now.date() + TimeSpan::FromDays(32 - now.day());
        return next - TimeSpan::FromDays(next.day() - 1);
    }

    // Buys a product for money, as the shop sells it.
    bool Buy(int id) {
        // The shop's name for a product ends with the number by which the game knows it.
        const std::string sku = "com.vornel.zorvik." + std::to_string(id);
        const Reply promise =
            Ask("/iab/startPurchase/", {{"itemId", sku}, {"itemType", std::string("inapp")}});
        // This is where a product that can't be bought now is turned down, before any payment:
        // either the request fails or it brings a billing error.
        if (!promise.success() || promise.packet().Find("billingError")) return false;
        // The payload from the promise goes back with the purchase and ties the two together. Each
        // order gets a new number, so no purchase looks like the repetition of an earlier one.
        const std::string purchase =
            ToJson(json::object{{"orderId", "order" + std::to_string(++orders)},
                                {"sku", sku},
                                {"developerPayload", promise.packet().Get("developerPayload", "")}});
        // Paying and consuming belong together and in this order. Once the purchase was promised,
        // neither may fail.
        for (const char* const path : {"/iab/purchaseProduct/", "/iab/consumePurchase"})
            EXPECT_FALSE(Ask(path, {{"purchaseMap", purchase}}).packet().Find("billingError"));
        return true;
    }
    Returning Offer(const char* what, int id, double days, std::function<DateTime()> returns) {
        return {what, days,
                [this, id] {
                    // The list is fetched each time, because what may still be bought is decided
                    // by the server and changes with each purchase.
                    const Reply list = Ask("/cashshop/requestShopList");
                    const auto products =
                        CashShopItemInfo::ReadList(list.packet().Array("cashShopItemList"), false);
                    // The product must be in the list, even when it is sold out.
                    return std::ranges::find(products, id, &CashShopItemInfo::id)->CanPurchase();
                },
                [this, id] {
                    bool isSold = false;
                    // Some offers can be bought more than once until they are used up. The loop
                    // buys till the server refuses, nine times at most. When nothing is left the
                    // first attempt fails, and the answer is false.
                    for (int i = 0; i < 9 && Buy(id); ++i) isSold = true;
                    return isSold;
                },
                std::move(returns)};
    }

    // The first stones for the common wall are rewarded each month.
    Returning EventOfTheMonth() {
        // Gives the number of the reward if it can be taken now. The list is read anew from the
        // server each time, so a reward that was just given is no longer found.
        const auto find = [this]() -> std::optional<std::uint64_t> {
            CustomEvents events;
            events.Deserialize(Ask("/customEvent/getEventInfo").packet());
            for (const auto& reward : events.rewards)
                if (constexpr int firstStones = 100; reward->goalMin == firstStones)
                    return events.canGetReward(*reward) ? std::optional(reward->srl) : std::nullopt;
            return std::nullopt;
        };
        return {"the event of the month", 31, [find] { return find().has_value(); },
                [this, find] {
                    const auto reward = find();
                    // If nothing was found, no request is sent and the answer is false.
                    return reward && Does("/customEvent/giveEventReward", {{"eventRewardId", *reward}});
                },
                [this] { return NextMonth(); }};
    }

    // Each week asks for ten victories of its own, which are noted here as if they had been won.
    Returning EventOfTheWeek() {
        const auto find = [this]() -> std::optional<std::uint64_t> {
            // Writes the victories before each look, because a new day has a new count. Without
            // them the event would never be fulfilled.
            app->server().Visit(
                [](World& world) { CountsOfToday(world, world.Of(Mine().info->uid))["victories"] = 10; });
            CustomEvents events;
            events.Deserialize(Ask("/customEvent/getEventInfo").packet());
            for (const auto& unit : events.units)
                if (constexpr int firstVictories = 10; unit->goal == firstVictories)
                    return events.canGetReward(*unit) ? std::optional(unit->id) : std::nullopt;
            return std::nullopt;
        };
        return {"the event of the week", 7, [find] { return find().has_value(); },
                [this, find] {
                    const auto unit = find();
                    return unit && Does("/customEvent/giveReward", {{"eventUnitId", *unit}});
                },
                [this] { return Util::NextWeekDay(now, DayOfWeek::Monday); }};
    }
    // A feast has some days with gifts, and the next one begins with the month.
    Returning Feast() {
        return {"the gift of the feast", 31, PanelEventAttendance::IsGiftDue,
                [this] { return Does("/user/getEventAttendReward"); },
                [this] {
                    // If the feast has another gift after the last one taken, that comes tomorrow.
                    // If the row is at its end, the wait lasts until the first of the next month.
                    const int next = Mine().info->eventAttendSeq + 1;
                    return PanelEventAttendance::GetAvailableDailyGift(Mine().info->eventAttendId, next)
                               ? now.date() + TimeSpan::FromDays(1)
                               : NextMonth();
                }};
    }

    // Looks among the places below 10 and leaves out boxes in the state Decide. The pointer is
    // empty if there is none.
    static UserTimeBoxes::Pointer TimeBoxOfPlayer() {
        return Mine().userTimeBoxes->First([](const UserTimeBox& box) {
            return box.index < 10 && box.status != EnumData::TimeBoxStatus::Decide;
        });
    }
    // All boxes that are ready are opened before the next ones are bought.
    Returning TimeBoxes() {
        return {"the time boxes", 1, [] { return TimeBoxOfPlayer() && TimeBoxOfPlayer()->canOpenNow(); },
                [this] {
                    bool isAnyOpened = false;
                    // Goes on until no box is left. The first one that isn't ready ends the taking
                    // before anything is bought, so a second call on the same day answers false
                    // and changes nothing.
                    while (const auto box = TimeBoxOfPlayer()) {
                        if (!box->canOpenNow()) return isAnyOpened;
                        if (!Does("/timebox/openTimeBox", {{"open_box_index", box->index}})) return false;
                        JsonWriter choice;
                        // An opened box wants a choice, and the first thing offered will do. The
                        // choice is made before the loop looks for the next box.
                        choice.Write(box->timeBoxDecideList.at(0));
                        isAnyOpened = Does("/timebox/decideTimeBox",
                                           {{"open_box_index", box->index}, {"decide", choice.text()}});
                        EXPECT_TRUE(isAnyOpened);
                        if (!isAnyOpened) return false;
                    }
                    // Reached only when no box is left. It is bought even if none has been opened,
                    // as on a first day without boxes, because the countdown below needs a box to
                    // read.
                    EXPECT_TRUE(Does("/goodsshop/goodsShopBuyItem", {{"pdID", 9800004}}));
                    return isAnyOpened;
                },
                [] { return TimeBoxOfPlayer()->unlockDateTime; }};
    }
    // A run through the arena waits for the player, however long, and the next one can be entered.
    void RunThroughArena() {
        // An earlier day has left a run open, and it must still be there, however long ago that
        // was. It is given up, and its reward comes once.
        if (Mine().userArenas->GetCurrentArenaInfo()) {
            EXPECT_TRUE(Does("/arena/giveUp"));
            EXPECT_TRUE(Does("/arena/getResultReward"));
            EXPECT_FALSE(Does("/arena/getResultReward"));
        }
        EXPECT_TRUE(
            Does("/arena/payGoodsForMission", {{"mission_id", Ids::arenaTicketMission}, {"amount", 1}}));
        EXPECT_TRUE(Does("/arena/Enter"));
        // Nobody can enter twice. The run stays open on purpose for the next day, which begins by
        // giving it up.
        EXPECT_FALSE(Does("/arena/Enter"));
    }

    // ---- Contests of a week

    Returning ThousandBattle() {
        static constexpr int firstGate = 6400001;
        return {"the ride through the gates", 7,
                [this] {
                    RideOfThousand().Deserialize(Ask("/thousandbattle/getinfo"));
                    // Without a current gate the ride of this week hasn't begun, which is what
                    // makes it due.
                    return RideOfThousand().currentInfo.currentId == 0;
                },
                [this] {
                    // The server wants the heroes as a text with a list of their numbers, such as
                    // "[5]" for one hero.
                    const std::string heroes = '[' + std::to_string((*Mine().units->begin())->srl) + ']';
                    if (!Does("/thousandbattle/start", {{"battle_id", firstGate}, {"unit_srl", heroes}}))
                        return false;
                    const Reply end = Ask("/thousandbattle/end", {{"battle_id", firstGate}, {"isWin", true}});
                    // The reply to the end tells the new state of the ride, from which the time of
                    // its return is read.
                    RideOfThousand().Deserialize(end);
                    return end.success();
                },
                [] { return RideOfThousand().currentInfo.expireDate; }};
    }
    // The war's times and the player's own record come in two replies, and both must be read
    // before the client's answers fit together.
    void LookAtWar() {
        WarOfAnnihilation().ReadWarInfo(Ask("/pvp/getAnnihilationWarInfo"));
        Mine().pvpStats->DeserializeExtras(Ask("/pvp/getPvpInfo").body());
    }
    // The next look finds a reward because War has fought a battle in the week before. A reward
    // waits for its player, so it is still there after half a year.
    Returning RewardOfWar() {
        return {"the reward of the last war", 7,
                [this] {
                    LookAtWar();
                    return Mine().pvpStats->HasPreviousSeasonReward();
                },
                [this] { return Does("/pvp/provideReward"); }, [] { return WarOfAnnihilation().warEndTime; }};
    }
    Returning War() {
        return {"the annihilation war", 7,
                [this] {
                    LookAtWar();
                    return !Mine().pvpStats->IsSeasonPlaying();
                },
                [this] {
                    // Fighting on would be allowed, so the server doesn't refuse a second time.
                    // This line says "taken" for the season in its place.
                    if (Mine().pvpStats->IsSeasonPlaying()) return false;  // there is no end to its battles
                    const Reply found = Ask("/pvp/findOpponents", {{"ticket", 0}, {"gold", 50}});
                    const JsonObject opponent(found.body().Array("opponents").at(0));
                    const RequestArguments about{{"opponentId", opponent.Get("id", std::uint64_t{0})},
                                                 {"battlemap_id", found.body().Get("selectedWarId", 0)},
                                                 {"isWin", true}};
                    // Both requests need the same opponent and map, and a battle can only be ended
                    // if it has been started.
                    return Does("/pvp/start", about) && Does("/pvp/end", about);
                },
                [] { return WarOfAnnihilation().warEndTime; }};
    }
    // With true the player enters the new season, with false he only looks. A mere question
    // whether it is due must not enter him.
    void LookAtCompetition(bool enters) {
        Competition().DeserializeWarInfo(
            Ask("/competition/getCompetitionInfo", {{"registerNewSeason", enters}}).body());
        Mine().competitionStats->DeserializeExtras(Ask("/competition/getCompetitionStat").body());
    }
    // The reward needs ten matches, which are noted here as if they had been fought.
    Returning CompetitionOfTheWeek() {
        return {"the competition", 7,
                [this] {
                    LookAtCompetition(false);
                    return Competition().weekFirst;
                },
                [this] {
                    if (!Competition().weekFirst) return false;
                    // Has to be read before entering, which changes the statistics. On the first
                    // visit there is no record and so no reward; later there is the one that got
                    // its ten wins below.
                    const bool hasFought = Mine().competitionStats->getLatest() != nullptr;
                    LookAtCompetition(true);
                    // Entering begins an empty season. The reward below is thus the one for the
                    // former matches.
                    EXPECT_FALSE(Mine().competitionStats->IsSeasonPlaying())
                        << "this week's matches are to come";
                    EXPECT_EQ(Mine().competitionStats->HasReward(), hasFought);
                    EXPECT_EQ(Does("/competition/provideReward"), hasFought);
                    EXPECT_FALSE(Does("/competition/provideReward"));
                    app->server().Visit([](World& world) {
                        Holder& player = world.Of(Mine().info->uid);
                        ServerRecords& matches = player["competitionStatSeason"];
                        // The wins are written after entering, so that the next week has something
                        // to reward.
                        matches.Change(matches.begin()->first)["win"] = 10;
                    });
                    // The client learns only here that it has entered, so that the next look no
                    // longer finds the first visit of the week.
                    LookAtCompetition(false);
                    return true;
                },
                [] { return Competition().seasonEndTime; }};
    }

    // A second one would prolong it.
    Returning Subscription() {
        static constexpr int energy = 9700021;
        return {"the subscription", 31,
                [this] {
                    Mine().subScriptions->Deserialize(Ask("/cashshop/getSubscriptions").body());
                    return !Mine().subScriptions->ActiveSelf(energy);
                },
                [this] {
                    // Checks by itself whether a subscription is running, as the shop wouldn't
                    // refuse another one.
                    const bool buys = !Mine().subScriptions->ActiveSelf(energy) && Buy(energy);
                    // Read again after the purchase, because the remaining time is counted from
                    // these data.
                    Mine().subScriptions->Deserialize(Ask("/cashshop/getSubscriptions").body());
                    return buys;
                },
                [this] { return now + Mine().subScriptions->RemainTime(energy); }};
    }

    // Whoever has given a beast up can summon the next one tomorrow.
    Returning Raid() {
        return {"the raid", 1, [] { return !Mine().raidInfos->IsCleardToday(); },
                [this] {
                    const RequestArguments beast{{"raidType", 1}, {"useType", 0}, {"difficulty", 0}};
                    // These replies tell of a refusal by a member of the packet, and one without
                    // that member counts as success. The beast is summoned and given up at once,
                    // which uses up the day.
                    return Ask("/raid/summon", beast).packet().Get("success", true) &&
                           Ask("/raid/cancelSummon", beast).packet().Get("success", true);
                },
                [this] { return now.date() + TimeSpan::FromDays(1); }};
    }
    // Each time a battle is won, for which the next week brings a reward.
    Returning PracticeBattles() {
        return {"the reward for practice battles", 7,
                [this] {
                    // Brings the client's number for the reward up to date. It is read in the next
                    // line.
                    EXPECT_TRUE(Does("/sham/requestShamInfos"));
                    return Mine().info->shamReward > 0;
                },
                [this] {
                    const int town = Mine().towns->GetMyCastleIDs().at(0);
                    // The battle is fought before the reward is asked for, in one's own castle. It
                    // counts for the coming week and so doesn't make the reward due today.
                    EXPECT_TRUE(Does("/sham/shamBattleStart", {{"townID", town}}));
                    EXPECT_TRUE(Does("/sham/shamBattleEnd", {{"townId", town}, {"isWin", true}}));
                    return Ask("/sham/requestReward").body().Get("rewardID", 0) > 0;
                },
                [this] { return now + ServerTime::GetRemainedTimeSpanTo(DayOfWeek::Monday, 5); }};
    }

    bool TellsBoss(const char* path, RequestArguments arguments = {}) {
        const Reply reply = Ask(path, std::move(arguments));
        // Refused replies are read as well, since the state of the trial is taken from whatever
        // the server tells last.
        BossTrial().Deserialize(reply);
        return reply.success();
    }
    Returning WorldBoss() {
        using enum Worldboss::SeasonStatus;
        return {
            "the world boss", 10,
            [this] {
                TellsBoss("/worldboss/sync");
                const Worldboss::SeasonStatus status = Worldboss::WorldBossUtil::getSeasonStatus();
                // A reward can be had while offerings are brought and while the boss is fought,
                // once for each phase.
                return (status == Contribution || status == Instance) &&
                       !BossTrial().curPhaseInfo()->rewardReceived;
            },
            [this] {
                // Noted at the beginning, because the requests below can move the trial on while
                // the reward belongs to this phase.
                const int phase = BossTrial().curPhase();
                if (Worldboss::WorldBossUtil::getSeasonStatus() == Contribution)
                    EXPECT_TRUE(TellsBoss("/worldboss/contributeItem", {{"offering_id", 1}, {"amount", 10}}));
                TellsBoss("/worldboss/release");
                // Not each of these requests must succeed, for it depends on the phase and on the
                // tries that are left. Only the reward at the end decides.
                for (int i = 0; i < 3; ++i) {
                    TellsBoss("/worldboss/buyParticipationCount");
                    TellsBoss("/worldboss/start", {{"phase", phase}});
                    TellsBoss("/worldboss/end", {{"phase", phase}, {"damage", 1'000'000'000}});
                }
                return TellsBoss("/worldboss/getReward", {{"phase", phase}});
            },
            [] {
                using namespace Worldboss::WorldBossUtil;
                const WorldBossServerSeason* const season = BossTrial().Season();
                // Without a running fight the next altar tells when it goes on, and without an
                // altar the end of the season does.
                if (const auto* const altar = BossTrial().curContribution(); !BossTrial().curInstance())
                    return altar ? altar->startDate : season->endDate;
                const DateTime leaves = BossTrial().curInstance()->endDate;
                // After the fight there may be time for another phase in this season. If so, its
                // offerings set the date, otherwise the season's end does.
                return checkStartNextPhase(season, leaves) ? calcNextContributionStart(season, leaves)
                                                           : season->endDate;
            }};
    }

    // ---- What only a lord has

    Returning SiegeOfGuilds() {
        return {"the application for the siege", 3.5,
                [this] {
                    EXPECT_TRUE(Await(*app, SiegeWar().AskForSchedule(false)));
                    const bool isIn = Does("/guildSiegeWar/getLeagueData");
                    // Happens on the first day only, when the set is still empty. The automatic
                    // application is switched off so that later seasons depend on what this test
                    // does, and the running season is noted as one applied for.
                    if (appliedFor.empty()) {  // until now the guild has applied by itself
                        EXPECT_TRUE(Does("/guildSiegeWar/setAutoApply", {{"autoApply", false}}));
                        EXPECT_TRUE(Await(*app, SiegeWar().AskForSchedule(false)));
                        appliedFor.insert(SiegeWar().begin());
                    }
                    // Holds both ways: a guild that has applied is in the league, and one that was
                    // away for a season is not.
                    EXPECT_EQ(isIn, appliedFor.contains(SiegeWar().begin()))
                        << "the guild has applied for that season";
                    return !SiegeWar().schedule()->isAppliedNext;
                },
                [this] {
                    const bool applies = Does("/guildSiegeWar/apply");
                    Await(*app, SiegeWar().AskForSchedule(false));
                    // The next season begins when this one ends, so the end is noted now and found
                    // again later as a beginning. A second call adds the same date, which a set
                    // takes only once.
                    appliedFor.insert(SiegeWar().schedule()->end);
                    return applies;
                },
                [] { return SiegeWar().schedule()->end; }};
    }
    // Finds the part of the running season that belongs to one battle world. It must exist at the
    // time that is pretended.
    static const GuildWarScheduleDetail& WarOfGuilds() {
        const GuildWarSeason& season = MyGuildWar::season();
        return *season.CurrentDetail(season.GetCurrentSeasonKey(ServerTime::Now()), 15490001,
                                     ServerTime::Now());
    }
    Returning DeclarationOfWar() {
        return {
            "the declaration of war", 20. / 60 / 24,
            [this] {
                // The schedules come first, because the second request takes the number of the
                // battle world from them.
                MyGuildWar::OnGuildWarResponse(Ask("/guildWar/getSchedules"));
                MyGuildWar::OnGuildWarResponse(
                    Ask("/guildWar/worldMapData", {{"p_battleworld_id", WarOfGuilds().pBattleWorldId}}));
                return !MyGuildWar::season().HasDeclared(WarOfGuilds());
            },
            [this] {
                const auto towns = MyGuildWar::season().TownStates(
                    WarOfGuilds(),
                    {GuildManager::myGuildId(), GuildManager::myInfo()->guildJob, GuildManager::myGuild()},
                    ServerTime::Now());
                // The last town that can be attacked is taken. On a second call there may be none,
                // and then the former one is asked for again, which the server must refuse.
                for (const auto& [id, state] : towns)
                    if (state == GuildWarSeason::TownState::Attendable) attacked = id;
                return Does("/guildWar/attend", {{"p_battleworld_id", WarOfGuilds().pBattleWorldId},
                                                 {"p_guildwar_town_id", attacked}});
            },
            [] { return WarOfGuilds().seasonDetailEnd; }};
    }
    Returning Expedition() {
        return {"the expedition", 3,
                [] {
                    return Mine().instanceExpedition->GetExpeditionStateType() !=
                           EnumData::ExpeditionStateType::Expedition;
                },
                [this] {
                    const UserInstanceExpedition& heroes = *Mine().instanceExpedition;
                    // Whatever the finished expedition has visited is closed first, one entry at a
                    // time, and each reply is expected to shorten the list. A refusal ends the
                    // loop. While an expedition is under way its end lies ahead, so nothing is
                    // closed, and the start below is refused.
                    while (!heroes.Instances.empty() && heroes.EndDate <= now)
                        if (!Does("/instance/onEndInstanceExpedition",
                                  {{"state", Rows<Instance>()[heroes.Instances[0]]->state}}))
                            return false;
                    const auto open = []() -> engine::RoutineOf<bool> {
                        UserInstances& instances = *Mine().instances;
                        co_return (co_await instances.CheckInstances(instances.GetIDsOnInstance())).success();
                    };
                    // The places where instances can be are checked with the server before the
                    // heroes are sent out.
                    EXPECT_TRUE(Await(*app, open()));
                    return Does("/instance/onStartInstanceExpedition",
                                {{"totalCombatPower", 100},
                                 {"unitSrls", '[' + std::to_string((*Mine().units->begin())->srl) + ']'}});
                },
                [] { return Mine().instanceExpedition->EndDate; }};
    }

    // Some places in this list matter: the reward of the last war is asked for before the new war
    // is fought. The limited offer changes its number with the month: January gives 9700006,
    // February 9700007, and both March and September give 9700008. Its name stays the same, so the
    // promise made for one bundle is kept by the next.
    std::vector<Returning> ForEverybody() {
        // Both are worked out when they are called, from the day that is pretended then.
        const auto tomorrow = [this] { return now.date() + TimeSpan::FromDays(1); };
        const auto monday = [this] { return Util::NextWeekDay(now, DayOfWeek::Monday); };
        return {
            Pass(), GiftOfTheDay(), FreeBox("the free box", 5300001, 5300001), MissionOfTheDay(), TimeBoxes(),
            Offer("the offer of the day", 9700004, 1, tomorrow),
            Offer("the offer of the week", 9700005, 7, monday),
            Offer("the offer of the month", 9700041, 31, [this] { return NextMonth(); }),
            // three bundles take turns, beginning with January
            Offer("the limited offer", 9700006 + (now.month() - 1) % 3, 31, [this] { return NextMonth(); }),
            EventOfTheMonth(), EventOfTheWeek(), Feast(), ThousandBattle(), RewardOfWar(), War(),
            CompetitionOfTheWeek(), Subscription(), Raid(), PracticeBattles(), WorldBoss()};
    }

    const SampleData data;
    // Stands before the app, so the folder is still there when the app closes.
    const TemporaryFolder device;
    std::optional<TestApplication> app;
    DateTime now;
    std::set<DateTime> appliedFor;  // seasons of the siege, by their beginnings
    // The count of orders goes on through all the days, since the world remembers former
    // purchases. The other number is the town that the guild has attacked last.
    int orders = 0, attacked = 0;
};

// Goes through the days one after the other and holds each thing to what was promised the time
// before. The argument decides whether the client starts anew on each day or sleeps in between.
void YearTest::LiveThrough(bool clientSleeps) {
    // Lives longer than a day, as a promise made on one is tested on the next.
    std::map<std::string, DateTime> promised;
    // The steps differ on purpose in what they cross: a night, some days within a week, and a
    // midnight that begins a day, a week and a month at once. Later come a week, a month, a single
    // day and half a year.
    for (const char* const day :
         {"2027-01-27 20:01:00", "2027-01-28 07:01:00", "2027-01-31 20:01:00", "2027-02-01 00:00:05",
          "2027-02-08 12:01:00", "2027-03-10 12:01:00", "2027-03-11 12:01:00", "2027-09-13 12:01:00"}) {
        SCOPED_TRACE(day);
        Come(day, clientSleeps);
        RunThroughArena();
        // Made anew each day, for the limited offer depends on the month.
        std::vector<Returning> things = ForEverybody();
        if (std::string_view(GetParam()) == "lord") {
            things.push_back(FreeBox("the box of the highest VIP rank", 5300029, 5300020));
            things.push_back(SiegeOfGuilds());
            things.push_back(DeclarationOfWar());
            things.push_back(Expedition());
        }
        for (const Returning& thing : things) {
            SCOPED_TRACE(thing.what);
            // Asked once and kept, because the taking changes the answer and both checks below
            // need the one from before.
            const bool isDue = thing.isDue();
            // A gift taken on 27 January at 20:01 is promised for midnight and must be due the
            // next morning at 07:01. An offer of the week from the same evening must still be
            // missing on Sunday the 31st and be there on Monday, five seconds after midnight. On
            // the first day nothing has been promised yet.
            if (promised.contains(thing.what)) EXPECT_EQ(isDue, now >= promised[thing.what]);
            // Tests both directions: what is due is given, and what isn't due is refused by the
            // server, even if the client asks.
            EXPECT_EQ(thing.take(), isDue);
            EXPECT_FALSE(thing.isDue());
            EXPECT_FALSE(thing.take()) << "nothing is given twice";
            // Replaced also when nothing was taken, since the countdown still runs and has to name
            // the same or a newer time.
            promised[thing.what] = thing.returns();
            // A countdown that has run out, or one longer than the thing ever takes, would mislead
            // the player just as a wrong date would.
            EXPECT_GT(promised[thing.what], now);
            EXPECT_LE(promised[thing.what], now + TimeSpan::FromDays(thing.days));
        }
    }
}

}  // namespace

TEST_P(YearTest, BringsEverythingBackInTime) { LiveThrough(false); }
TEST_P(YearTest, BringsEverythingBackToAClientThatWasNeverClosed) { LiveThrough(true); }

// Each test runs for both beginnings, so there are four lives. The name of the beginning ends the
// test's name and is also what Come hands to the server.
INSTANTIATE_TEST_SUITE_P(Beginnings, YearTest, testing::Values("lord", "newcomer"),
                         [](const auto& test) { return std::string(test.param); });
