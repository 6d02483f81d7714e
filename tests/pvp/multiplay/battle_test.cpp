// A match between two clients. Each is a process of its own, as players' clients are; the computer
// leads both sides. The match server sees that both come to the same battle.
#include "battle/flow/control_flow.h"
#include "battle/show/battle_input.h"
#include "battle/units/troop_man.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/battle_formations.h"
#include "data/tables/stickers.h"
#include "net/server_setting.h"
#include "player/user_pvp_decks.h"
#include "player/user_unit_groups.h"
#include "player/user_units.h"
#include "pvp/multiplay/battle_play_data.h"
#include "pvp/multiplay/battle_stickers.h"
#include "pvp/multiplay/competition_battle.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "pvp/multiplay/replay.h"
#include "server/matches.h"
#include "support/lord_at_home.h"
#include "support/second_client.h"

using Multiplay::Step;

namespace {

constexpr int annihilation = 14010001, brawl = 14010002, turns = 40;
constexpr const char* competitionOfTwin = "CLIENT_MATCH_COMPETITION";

const SampleData::Tables::value_type cheapSpells{
    "UserSpells",
    "id:int\tcost:int\teffectTarget:ints\ttargetAmount:ints\teffectFunc:int\teffectValue:int\tname:"
    "text\tdesc:text\n"
    "14100002\t1\t0\t1\t0\t-20\t천벌\t적 한 부대가 최대 체력의 {0}%를 잃습니다."};

class Player {
public:
    Player(TestApplication& app, const std::string& account, int competition)
        : app(app), competition(competition) {
        ::setenv("CLIENT_BEGINNING", "lord", 1);
        HttpRequest::Send("/user/login", {{"authID", account}});
        EXPECT_TRUE(app.WaitUntil([] { return HttpRequest::instance().HasSession(); }));
        app.MakeUIRoot();
        const MyUserData& mine = MyUserData::instance();
        const auto group = std::make_shared<UserUnitGroup>();
        for (const auto& hero : *mine.units)
            if (group->unitList.size() < 8) {
                const auto& entry = group->unitList.emplace_back(std::make_shared<UserUnitGroup::UnitInfo>());
                entry->unitId = hero->id;
            }
        mine.unitGroups->Add(1, group);
        const auto deck = std::make_shared<UserPvpDeck>();
        deck->warId = competition;
        deck->groupSrl = 1;
        mine.pvpDecks->Add(1, deck);
        CompetitionManager::instance().SetCompetitionId(competition);
        CompetitionBattle::SetBattleMapInfo(competition);
        const auto picks = static_cast<std::size_t>(match.pickCount);
        if (group->unitList.size() > picks) group->unitList.resize(picks);
    }

    // Through all steps, as the screens lead there.
    bool Meet() {
        match.ConnectToMultiplayServer();
        match.RequestMatchmaking(competition, 1000, 1000, 0, 1);
        if (!Reach(Step::Match)) return false;
        match.GoToStep(Step::Pick);
        if (!Reach(Step::Pick)) return false;
        BattlePlay::BattleUser &host = *match.battlePlayData->host(),
                               &other = *match.battlePlayData->opponent();
        if (competition == brawl) {  // whoever stands by comes last
            host.order = {0, 1, 2, 6};
            for (int& place : host.order) place = host.pickedUnits[static_cast<std::size_t>(place)].unitId;
            return Begin();
        }
        match.GoToStep(Step::Ban);
        other.bannedUnitIds = {other.pickedUnits[6].unitId, other.pickedUnits[7].unitId};
        match.SelectBan();
        if (!Reach(Step::Ban)) return false;
        match.GoToStep(Step::Formation);
        int place = 0;
        for (const auto& hero : host.battleUnits()) {
            host.order[static_cast<std::size_t>(place)] = hero->id;
            host.formation.Add(place++, hero->id);
        }
        host.formation.id = PermanentData::instance().battleFormations.begin()->id;
        match.SetFormation();
        return Begin();
    }
    bool Begin() {
        const BattlePlay::BattleUser &host = *match.battlePlayData->host(),
                                     &other = *match.battlePlayData->opponent();
        match.GoToStep(Step::Order);
        match.SetOrder();
        if (!Reach(Step::Order)) return false;
        match.StartRoutine(CompetitionBattle::GotoBattleMap());
        const bool begun =
            app.WaitUntil([&] { return app.activeScene() == "BattleMap" && match.IsStep(Step::Battle); });
        EXPECT_TRUE(begun) << app.activeScene() << " step " << ToInt(match.step()) << " ready "
                           << host.readyToBattle << other.readyToBattle << " started " << host.startBattle
                           << other.startBattle << " battle " << runningBattle.isBattleStart
                           << runningBattle.isEndBattle;
        return begun;
    }
    void Press(const std::string& path) {
        EXPECT_TRUE(app.WaitUntil([&] {
            const engine::Object* const button = app.stage().Find("UI Root/" + path);
            return button && button->IsActive() && Util::GetInputState();
        })) << path;
        app.Step(10);
        app.Tap("UI Root/" + path);
        app.Step(5);
    }
    // For the one whose turn it is, which goes on.
    void ChangeUnit() {
        EXPECT_TRUE(app.WaitUntil([] {
            return runningBattle.currentTurnOwner == Zorvik::UnitSide::OWN &&
                   runningBattle.controlStatus == ControlStatus::IDLE;
        }));
        ControlFlow& turns = ControlFlow::instance();
        const UnitData* const before = turns.unitTurnOwner();
        const BattlePlay::BattleUser& host = *match.battlePlayData->host();
        const int waiting = host.queueUnits[1], place = runningBattle.currentUnitIdx;
        BattleInput::instance().SelectUnit(*turns.unitTurnOwner());
        app.Step(10);
        Press("BattleHud/Buttons/BtnUnitChange");
        app.Step(20);
        Press("Popup_BrawlChangeUnitList/Grid/" + std::to_string(waiting) + "/Change");
        EXPECT_TRUE(app.WaitUntil([&] { return turns.unitTurnOwner() != before; }));
        app.Step(10);
        EXPECT_EQ(turns.unitTurnOwner()->unitId(), waiting);
        EXPECT_EQ(runningBattle.currentUnitIdx, place);
        EXPECT_EQ(host.queueUnits.back(), before->unitId());
        EXPECT_TRUE(before->isHiddenByEvent());
    }
    // At an enemy, as players do: from the list of spells to the order of turns.
    void CastSpell() {
        Press("BattleHud/Buttons/BtnUserSpellInfo");
        app.Step(20);
        Press("PopupUserSpell/List/Scroll View/Grid/14100002/Use");
        const UnitData& enemy = *TroopMan::instance().GetUnitsBySide(Zorvik::UnitSide::ENEMY)[0];
        const auto hp = [&] { return enemy.userUnit().GetResPercentage(EnumData::UnitResType::HP); };
        Press("BattleHud/Buttons/UnitOrderPanel/Order/" + std::to_string(enemy.unitIndex) + "/Touch");
        EXPECT_EQ(hp(), 1) << "it is on its way";
        app.Step(20);
        EXPECT_TRUE(app.WaitUntil([&] { return hp() < 1; }));
    }
    // Both send three stickers at once, and can't send more for a while.
    void Greet() {
        const int sticker = PermanentData::instance().stickers.begin()->id;
        for (int i = 0; i < 4; ++i) StickerManager::instance().EmitSticker(sticker);
        const auto& seen = match.battlePlayData->stickers;
        EXPECT_TRUE(app.WaitUntil(
            [&] { return std::ranges::count(seen, true, &BattlePlay::BattleSticker::applied) == 6; }));
    }
    // What has happened happens again.
    void SeeAgain() {
        const auto units = [] {
            std::vector<std::pair<int, int>> units;
            for (const UnitData* const unit : TroopMan::instance().allUnitData())
                units.emplace_back(
                    unit->unitId(),
                    static_cast<int>(1000 * unit->userUnit().GetResPercentage(EnumData::UnitResType::HP)));
            std::ranges::sort(units);
            return units;
        };
        const auto before = units();
        match.GoToCompetitionLobby();
        const auto isIn = [&](const char* scene) {
            return app.activeScene() == scene && !ZorvikLoadIndicator::instance().isLoading();
        };
        ASSERT_TRUE(app.WaitUntil([&] { return isIn("Competition") && Util::GetInputState(); }));
        Press("PanelCompetitionLobby/Side/Replays");
        const std::string list = "PopupWatchReplayList/List/Scroll View/Grid";
        ASSERT_TRUE(app.WaitUntil([&] { return app.Get("UI Root/" + list).childCount() > 0; }));
        app.Step(40);
        app.SavePicture("replay_list");
        ASSERT_TRUE(app.WaitUntil(Util::GetInputState));
        app.Tap(*app.Get("UI Root/" + list).Child(0)->Find("Play"));
        ASSERT_TRUE(app.WaitUntil([&] { return isIn("BattleMap") && runningBattle.isBattleStart; }));
        app.Step(60);
        app.SavePicture("match_replay");
        for (int i = 0; i < 3000 && !match.IsStep(Step::Result); ++i) app.Step(1, 0.1);
        EXPECT_EQ(units(), before);
        Press("Common_popup_btn2/Bg/1btn/btn");
        EXPECT_TRUE(app.WaitUntil([&] { return isIn("Competition"); }));
    }
    // To the end; one of them gives up after some turns.
    bool Fight(std::optional<int> givesUpAfter = {}) {
        ControlFlow::instance().TurnOnAI();
        if (givesUpAfter) {
            EXPECT_TRUE(
                app.WaitUntil([&] { return ControlFlow::instance().currentUnitTurnIdx >= *givesUpAfter; }));
            match.Retreat();
        }
        return app.WaitUntil([&] { return runningBattle.isEndBattle || match.isStepInvalid(); });
    }

private:
    bool Reach(Step step) {
        bool reached = false;  // on a busy machine the other client takes its time to come up
        for (int i = 0; i < 3 && !reached; ++i)
            reached = app.WaitUntil([&] { return match.IsStepComplete(step); });
        EXPECT_TRUE(reached) << "step " << ToInt(step);
        return reached;
    }

    TestApplication& app;
    const int competition;
    MultiplayManager& match = MultiplayManager::instance();
};

}  // namespace

TEST(MatchTwin, PlaysTheOtherSide) {
    if (!SecondClient::server()) GTEST_SKIP() << "somebody else's part in the tests below";
    const char* const told = std::getenv(competitionOfTwin);
    const SampleData data = {cheapSpells};
    TestApplication app;
    app.settings().Set("GAME_SERVER_HOST_URL", SecondClient::server());
    ServerSetting::Reset();
    Player player(app, "20008", told ? std::atoi(told) : annihilation);
    ASSERT_TRUE(player.Meet());
    if (told) player.Greet();  // others don't
    EXPECT_TRUE(player.Fight());
    app.Step(20);
}

// The other client plays the same, and the match's server has seen no difference.
static void PlayMatch(int competition, void (Player::*play)(), BattlePlay::ControlType decision) {
    const SampleData data = {cheapSpells};
    TestApplication app;
    ::setenv(competitionOfTwin, std::to_string(competition).c_str(), 1);
    SecondClient twin(app, "MatchTwin.*");
    ::unsetenv(competitionOfTwin);
    Player player(app, "20007", competition);
    if (player.Meet()) {
        player.Greet();
        app.Step(10);
        app.SavePicture("match_stickers");
        (player.*play)();
        EXPECT_TRUE(player.Fight(turns));
        if (competition == annihilation) player.SeeAgain();
    }
    app.Step(20);
    EXPECT_TRUE(twin.HasPassed());
    app.server().Visit([&](World& world) {
        ASSERT_TRUE(world.matches && !world.matches->matches.empty());
        const MatchRooms::Match& match = world.matches->matches.back();
        EXPECT_EQ(match.desyncs, 0);
        EXPECT_GE(match.agreedTurnIdx, turns - 3) << "one client may be ahead";
        EXPECT_GE(std::ssize(match.controls), turns);
        EXPECT_EQ(
            std::ranges::count(match.controls, ToInt(decision),
                               [](const json::value& each) { return JsonObject(each).Get("type", -1); }),
            1);
        EXPECT_NE(match.players[0].result, match.players[1].result);
    });
}

TEST(MatchBattle, BothClientsSeeTheSameToTheEnd) {
    PlayMatch(annihilation, &Player::CastSpell, BattlePlay::ControlType::UserSpell);
}
TEST(MatchBattle, UnitsOfABrawlTakeEachOthersPlace) {
    PlayMatch(brawl, &Player::ChangeUnit, BattlePlay::ControlType::UnitTag);
}
