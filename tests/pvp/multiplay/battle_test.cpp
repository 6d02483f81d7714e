// A match between two clients. Each is a process of its own, as players' clients are; the computer
// leads both sides. The match server sees that both come to the same battle.
#include "battle/battle_timer.h"
#include "battle/flow/ai_turns.h"
#include "battle/flow/battle_clock.h"
#include "battle/flow/unit_turn_order.h"
#include "battle/hud/battle_choice.h"
#include "battle/hud/watched_unit.h"
#include "battle/show/battle_input.h"
#include "battle/show/selection_display.h"
#include "battle/units/troop_man.h"
#include "core/battle/coordinate_system.h"
#include "core/battle/running_battle.h"
#include "core/client_const.h"
#include "core/restart.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/battle_formations.h"
#include "data/tables/stickers.h"
#include "engine/device/preferences.h"
#include "engine/drawing/camera.h"
#include "engine/files/files.h"
#include "engine/widgets/label.h"
#include "net/server_setting.h"
#include "net/server_time.h"
#include "net/socket_io_client.h"
#include "player/contests/user_pvp_decks.h"
#include "player/units/user_unit_groups.h"
#include "player/units/user_units.h"
#include "pvp/brawl/brawl_tags.h"
#include "pvp/competition/panel_competition_lobby.h"
#include "pvp/multiplay/battle_play_data.h"
#include "pvp/multiplay/battle_play_manager.h"
#include "pvp/multiplay/battle_stickers.h"
#include "pvp/multiplay/competition_battle.h"
#include "pvp/multiplay/multiplay_indicator.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "pvp/multiplay/replay.h"
#include "server/call.h"
#include "server/contests/matches.h"
#include "server/contests/seasons.h"
#include "server/game_server.h"
#include "support/lord_at_home.h"
#include "support/second_client.h"
#include "support/temporary_folder.h"

using Multiplay::Step;

namespace {

constexpr int annihilation = 14010001, brawl = 14010002;
constexpr const char* competitionOfTwin = "CLIENT_MATCH_COMPETITION";
constexpr const char *accountOfTwin = "CLIENT_MATCH_ACCOUNT", *turnsOfTwin = "CLIENT_MATCH_TURNS",
                     *signOfViewer = "CLIENT_MATCH_SIGN";

const SampleData::Tables::value_type cheapSpells{
    "UserSpells",
    "id:int\tcost:int\teffectTarget:ints\ttargetAmount:ints\teffectFunc:int\teffectValue:int\tname:"
    "text\tdesc:text\n"
    "14100002\t1\t0\t1\t0\t-20\t천벌\t적 한 부대의 체력이 최대 체력의 {0}%만큼 변합니다."};

MultiplayManager& Match() { return MultiplayManager::instance(); }

class Player {
public:
    const SecondClient* opponent = nullptr;  // none where it never hangs

    ~Player() { ::unsetenv("CLIENT_BEGINNING"); }  // the other clients inherit the variable
    Player(TestApplication& app, const std::string& account, int competition)
        : app(app), account(account), competition(competition) {
        ::setenv("CLIENT_BEGINNING", "lord", 1);
        HttpRequest::Send("/user/login", {{"authID", account}});
        EXPECT_TRUE(app.WaitUntil([] { return HttpRequest::instance().HasSession(); }));
        HttpRequest::Send("/user/changeNationName", {{"aftNationName", "Danha" + account}});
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
        const auto picks = static_cast<std::size_t>(Match().pickCount);
        if (group->unitList.size() > picks) group->unitList.resize(picks);
    }

    // Takes the match through all steps up to the battle, as the screens do.
    bool Meet() {
        Match().ConnectToMultiplayServer();
        Match().RequestMatchmaking(competition, 1000, 1000, 0, 1);
        if (!Reach(Step::Match)) return false;
        Match().GoToStep(Step::Pick);
        if (!Reach(Step::Pick)) return false;
        BattlePlay::BattleUser &host = *Match().battlePlayData->host(),
                               &other = *Match().battlePlayData->opponent();
        if (competition == brawl) {  // the hero who stands by comes last
            host.order = {0, 1, 2, 6};
            for (int& place : host.order) place = host.pickedUnits[static_cast<std::size_t>(place)].unitId;
            return Begin();
        }
        Match().GoToStep(Step::Ban);
        other.bannedUnitIds = {other.pickedUnits[6].unitId, other.pickedUnits[7].unitId};
        Match().SelectBan();
        if (!Reach(Step::Ban)) return false;
        Match().GoToStep(Step::Formation);
        int place = 0;
        for (const auto& hero : host.battleUnits()) {
            host.order[static_cast<std::size_t>(place)] = hero->id;
            host.formation.Add(place++, hero->id);
        }
        host.formation.id = Rows<BattleFormation>().begin()->id;
        Match().SetFormation();
        return Begin();
    }
    bool Begin() {
        const BattlePlay::BattleUser &host = *Match().battlePlayData->host(),
                                     &other = *Match().battlePlayData->opponent();
        Match().GoToStep(Step::Order);
        Match().SetOrder();
        if (!Reach(Step::Order)) return false;
        Match().StartRoutine(CompetitionBattle::GotoBattleMap());
        if (opponent) WaitWhileItLoads();
        const bool begun =
            WaitLong([&] { return app.activeScene() == "BattleMap" && Match().IsStep(Step::Battle); });
        EXPECT_TRUE(begun) << app.activeScene() << " step " << ToInt(Match().step()) << " ready "
                           << host.readyToBattle << other.readyToBattle << " started " << host.startBattle
                           << other.startBattle << " battle " << runningBattle.isBattleStart
                           << runningBattle.isEndBattle;
        return begun;
    }
    // Whoever comes first reads whom he waits for, however long that takes, and keeps his first turn.
    void WaitWhileItLoads() {
        opponent->Hang();
        EXPECT_TRUE(WaitLong([&] { return app.activeScene() == "BattleMap" && MultiplayIndicator::isOn(); }));
        app.Step(700, 0.1);  // longer than a turn
        EXPECT_TRUE(app.WaitUntil(&MultiplayIndicator::isOn));
        opponent->Wake();
        // This client hears in one frame that the opponent is ready and has started.
        bool hasStarted = false;
        for (int tries = 0; tries < 20000 && !hasStarted; ++tries) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            app.server().Visit([&](World& world) {
                for (const MatchRooms::Match& match : world.matches->matches)
                    hasStarted |= std::ranges::any_of(match.players, &MatchRooms::Player::startBattle);
            });
        }
        EXPECT_TRUE(hasStarted);
        opponent->Hang();
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        app.Step(3, 0.2);
        opponent->Wake();
    }
    // Taps the button when no request is running, because a request would swallow the tap.
    void Press(const std::string& path) {
        int calm = 0;
        EXPECT_TRUE(app.WaitUntil([&] {
            const engine::Object* const button = app.stage().Find("UI Root/" + path);
            calm = button && button->IsActive() && Util::GetInputState() ? calm + 1 : 0;
            return calm > 15;
        })) << path;
        app.Tap("UI Root/" + path);
        app.Step(5);
    }
    // Waits until the server takes the player's orders, for which the other client has to come to this turn,
    // too.
    void WaitForOwnTurn() {
        EXPECT_TRUE(WaitLong([] {
            return runningBattle.currentTurnOwner == Zorvik::UnitSide::OWN && IsIn(ControlStatus::IDLE) &&
                   runningBattle.canTouchUnits && Match().IsOpponentInTurn(UnitTurns().currentUnitTurnIdx);
        }));
    }
    // Exchanges the unit whose turn it is for one that waits in the queue and goes on with the turn. The
    // other client hangs meanwhile.
    void ChangeUnit() {
        WaitForOwnTurn();
        LoseOpponentForAMoment();
        opponent->Hang();
        const UnitData* const before = UnitTurns().unitTurnOwner();
        const BattlePlay::BattleUser& host = *Match().battlePlayData->host();
        const int waiting = host.queueUnits[1], place = runningBattle.currentUnitIdx;
        BattleInput::instance().SelectUnit(*UnitTurns().unitTurnOwner());
        app.Step(10);
        Press("BattleHud/Buttons/BtnUnitChange");
        app.Step(20);
        Press("Popup_BrawlChangeUnitList/Grid/" + std::to_string(waiting) + "/Change");
        EXPECT_TRUE(app.WaitUntil([&] { return UnitTurns().unitTurnOwner() != before; }));
        app.Step(10);
        EXPECT_EQ(UnitTurns().unitTurnOwner()->unitId(), waiting);
        EXPECT_EQ(runningBattle.currentUnitIdx, place);
        EXPECT_EQ(host.queueUnits.back(), before->unitId());
        EXPECT_TRUE(before->isHiddenByEvent());
        WaitForOpponent();
    }
    // A client whose clock is ahead when it sees the replacement takes over the time that the other has left.
    void SeeChange() {
        EXPECT_TRUE(Watch([] {
            if (BrawlTags::taggingUnitData()) return true;
            if (runningBattle.isBattleStart && runningBattle.currentTurnOwner == Zorvik::UnitSide::ENEMY)
                BattleClock::instance().SetExpireTime(UnitTurns().currentUnitTurnIdx,
                                                      ServerTime::Now() + TimeSpan::FromSeconds(20));
            return false;
        }));
        EXPECT_GT(BattleTimer::Shown()->remainSec(), 25);
    }
    // The other client says again that it is in this turn, whose time goes on.
    void LoseOpponentForAMoment() {
        app.Step(500);
        const int left = BattleTimer::Shown()->remainSec();
        const std::uint64_t uid = Match().battlePlayData->opponent()->uid;
        HttpRequest::Send("/test/breakLine", {{"uid", uid}});
        EXPECT_TRUE(WaitLong([&] {
            bool isBack = false;
            app.server().Visit([&](World& world) {
                isBack = world.matches->lostAt.contains(uid) &&
                         world.matches->states[uid] == EnumData::MultiplayUserState::Battle;
            });
            return isBack;
        }));
        app.Step(50);
        EXPECT_LT(BattleTimer::Shown()->remainSec(), left);
    }
    // The player reads whom he waits for, and keeps his time. Then he can leave, or try again.
    void WaitForOpponent() {
        const BattleTimer& clock = *BattleTimer::Shown();
        const auto isWaiting = [&] { return clock.competitionOpponentWait(); };
        EXPECT_TRUE(app.WaitUntil(isWaiting));
        const int left = clock.remainSec();
        EXPECT_TRUE(app.WaitUntil([] { return MultiplayIndicator::isOn(); }));
        EXPECT_EQ(clock.remainSec(), left);
        EXPECT_TRUE(app.WaitUntil([&] { return !isWaiting(); }));
        Press("BattleHud/Buttons/BtnRetreat");
        Press("Common_popup_btn2/Bg/2btn/btn_cancel");
        const UnitData& unit = *UnitTurns().unitTurnOwner();
        Tap(unit.gridPos());
        EXPECT_TRUE(app.WaitUntil(isWaiting)) << "the server doesn't take the order yet";
        opponent->Wake();
        EXPECT_TRUE(WaitLong(
            [&] { return Match().IsOpponentInTurn(UnitTurns().currentUnitTurnIdx) && !isWaiting(); }));
        Tap(unit.gridPos());
        EXPECT_TRUE(app.WaitUntil([] { return IsIn(ControlStatus::SELECT_UNIT); }));
    }
    static bool IsIn(ControlStatus status) { return runningBattle.controlStatus == status; }
    static engine::Vec2 PlaceOf(IntVector2 tile) {
        return engine::Camera::Main()->WorldToScreen(CoordinateSystem::convertGridPosToWorldPos(tile));
    }
    void Tap(IntVector2 tile) {
        EXPECT_TRUE(app.WaitUntil([] { return Util::GetInputState() && !Match().isProcessingControl(); }));
        app.Tap(PlaceOf(tile));
    }
    // Selects the unit whose turn comes next, by a tap.
    UnitData& SelectByHand() {
        WaitForOwnTurn();
        UnitData& unit = *UnitTurns().unitTurnOwner();
        app.Step(40);  // the camera moves to the unit
        Tap(unit.gridPos());
        EXPECT_TRUE(app.WaitUntil([] { return IsIn(ControlStatus::SELECT_UNIT); }));
        app.Step(10);
        return unit;
    }
    void LeaveTurnToComputer() {
        const int turn = UnitTurns().currentUnitTurnIdx;
        AiTurns::instance().TurnOnAIAtMyTurn();
        EXPECT_TRUE(WaitLong([&] { return UnitTurns().currentUnitTurnIdx > turn; }));
    }
    // What a tap on the tile would do. Nothing, when the screen's edge or its buttons cover the tile.
    static EnumData::TileStatus MarkOn(IntVector2 tile) {
        const auto [x, y] = PlaceOf(tile);
        const bool isInSight = x > 450 && x < 1050 && y > 260 && y < 520;
        return isInSight ? SelectionDisplay::instance().marks().StatusOf(tile) : EnumData::TileStatus::None;
    }
    // Strikes an enemy by taps, as soon as one of the player's heroes reaches an enemy. The computer leads
    // the other heroes.
    void StrikeByHand() {
        for (int i = 0; i < 30; ++i) {
            SelectByHand();
            const int turn = UnitTurns().currentUnitTurnIdx;
            const auto isOver = [&] { return UnitTurns().currentUnitTurnIdx > turn; };
            auto enemies = TroopMan::instance().GetUnitsBySide(Zorvik::UnitSide::ENEMY);
            std::erase_if(enemies, [](const UnitData* enemy) {
                using enum EnumData::TileStatus;
                const auto mark = MarkOn(enemy->gridPos());
                return enemy->IsDead() || (mark != AvailableToAttack && mark != AvailableToPincer);
            });
            if (enemies.empty()) {
                LeaveTurnToComputer();
                continue;
            }
            const IntVector2 target = enemies.front()->gridPos();
            Tap(target);
            ASSERT_TRUE(WaitLong([&] { return isOver() || IsIn(ControlStatus::MULTI_TARGET_ATK); }));
            if (!isOver()) Tap(target);
            ASSERT_TRUE(WaitLong(isOver));
            const auto orders = Match().battlePlayData->controls() | std::views::reverse;
            const auto last = std::ranges::find(orders, turn, &BattlePlay::BattleControl::turnIdx);
            ASSERT_NE(last, orders.end());
            EXPECT_EQ(last->type, BattlePlay::ControlType::SelectTile) << "the turn ends without an attack";
            return;
        }
        ADD_FAILURE() << "no enemy came near";
    }
    // Where the selected unit can go.
    static std::optional<IntVector2> FindGoal(IntVector2 home) {
        for (const int x : {-2, -1, 0, 1, 2})
            for (const int y : {0, -1, 1, -2, 2})
                if (MarkOn(home + IntVector2(x, y)) == EnumData::TileStatus::AvailableToMove)
                    return home + IntVector2(x, y);
        return std::nullopt;
    }
    // Moves a unit there and back, there again, and ends its turn: by taps. The computer leads units that are
    // hemmed in.
    void MoveByHand() {
        UnitData* moved = nullptr;
        std::optional<IntVector2> goal;
        for (int i = 0; i < 6 && !goal; ++i) {
            if (moved) LeaveTurnToComputer();
            moved = &SelectByHand();
            goal = FindGoal(moved->gridPos());
        }
        ASSERT_TRUE(goal);
        UnitData& unit = *moved;
        const int turn = UnitTurns().currentUnitTurnIdx;
        const IntVector2 home = unit.gridPos();
        for (const bool isTakenBack : {true, false}) {
            Tap(*goal);
            ASSERT_TRUE(app.WaitUntil([&] { return IsIn(ControlStatus::MOVED); })) << isTakenBack;
            EXPECT_EQ(unit.gridPos(), *goal);
            ASSERT_TRUE(app.WaitUntil([] { return BattlePlayManager::instance().IsWaitingForOrder(); }));
            if (!isTakenBack) break;
            BattleChoice::TakeAttack(ControlStatus::ATTACK);  // the other client is told of this choice, too
            EXPECT_TRUE(IsIn(ControlStatus::MOVED));
            ASSERT_TRUE(app.WaitUntil([&] { return IsIn(ControlStatus::ATTACK); }));
            BattlePlayManager::instance().CancelAction();
            ASSERT_TRUE(app.WaitUntil([&] { return unit.gridPos() == home; }));
            app.Step(40);
        }
        // A client can ask for anything: a unit that hasn't learnt to call the rain can't do it, on either
        // side. Nor does the battle stand still after a cancellation in a step that is never the player's.
        constexpr int callRain = 2000059;
        const auto isAnswered = [orders = Match().battlePlayData->controls().size()](std::size_t more) {
            return Match().battlePlayData->controls().size() >= orders + more &&
                   !Match().isProcessingControl();
        };
        BattleChoice::Cast(unit, unit, callRain);
        EXPECT_TRUE(app.WaitUntil([&] { return isAnswered(1); }));
        BattlePlay::BattleControl stop = Match().battlePlayData->controls().back();
        stop.type = BattlePlay::ControlType::Cancel;
        stop.status = ControlStatus::DOSOMETHING;
        ++stop.controlIdx;
        EXPECT_TRUE(Match().EmitControl(stop));
        EXPECT_TRUE(app.WaitUntil([&] { return isAnswered(2); }));
        EXPECT_EQ(UnitTurns().currentUnitTurnIdx, turn);
        const auto mp = [&] { return unit.userUnit().res()[EnumData::UnitResType::MP]; };
        const int before = mp();
        BattleChoice::Cast(unit, unit, unit.userUnit().skillArr().back());
        EXPECT_TRUE(app.WaitUntil([&] { return UnitTurns().currentUnitTurnIdx > turn; }));
        EXPECT_LT(mp(), before);
    }
    // Casts a spell at an enemy by taps, from the list of spells to the order of turns.
    void CastSpell() {
        WaitForOwnTurn();
        Press("BattleHud/Buttons/BtnUserSpellInfo");
        app.Step(20);
        Press("PopupUserSpell/List/Scroll View/Grid/14100002/Use");
        const UnitData& enemy = *TroopMan::instance().GetUnitsBySide(Zorvik::UnitSide::ENEMY)[0];
        const auto hp = [&] { return enemy.userUnit().GetResPercentage(EnumData::UnitResType::HP); };
        Press("BattleHud/Buttons/UnitOrderPanel/Order/" + std::to_string(enemy.unitIndex) + "/Touch");
        EXPECT_EQ(hp(), 1) << "the spell is on its way to the server";
        app.Step(20);
        EXPECT_TRUE(app.WaitUntil([&] { return hp() < 1; }));
    }
    // Both players send three stickers at once, and can't send more for a while.
    void Greet() {
        const int sticker = Rows<Sticker>().begin()->id;
        for (int i = 0; i < 4; ++i) StickerManager::instance().EmitSticker(sticker);
        const auto& seen = Match().battlePlayData->stickers;
        EXPECT_TRUE(WaitLong(
            [&] { return std::ranges::count(seen, true, &BattlePlay::BattleSticker::applied) == 6; }));
    }
    void LookAtFirst(const char* picture) {
        const engine::Object& list = app.Get("UI Root/PopupWatchReplayList/List/Scroll View/Grid");
        EXPECT_TRUE(app.WaitUntil(
            [&] { return list.childCount() > 0 && list.Child(0)->IsActive() && Util::GetInputState(); }));
        app.Step(20);
        app.SavePicture(picture);
        app.Tap(*list.Child(0)->Find("Look"));
    }
    // Plays the recorded match again, which must end as it did.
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
        Match().GoToCompetitionLobby();
        const auto isIn = [&](const char* scene) {
            return app.activeScene() == scene && !ZorvikLoadIndicator::instance().isLoading();
        };
        ASSERT_TRUE(app.WaitUntil([&] { return isIn("Competition") && Util::GetInputState(); }));
        Press("PanelCompetitionLobby/Side/Replays");
        Press("PopupWatchReplayList/Tabs/Replay");
        Press("PopupWatchReplayList/Filter");
        app.SavePicture("match_filters");
        app.Tap(*app.Get("UI Root/PopupWatchReplayList/Filters/List/Scroll View/Grid").Child(5));
        LookAtFirst("replay_list");
        ASSERT_TRUE(app.WaitUntil([&] { return isIn("BattleMap") && runningBattle.isBattleStart; }));
        const std::string order = "UI Root/BattleHud/Buttons/UnitOrderPanel/";
        const auto watched = [&]() -> const UnitData* {
            const engine::Object* const panel = app.stage().Find(order + "Watch");
            const auto* const shown =
                panel && panel->IsActive() ? panel->GetInChildren<WatchedUnit>() : nullptr;
            return shown ? shown->unit() : nullptr;
        };
        EXPECT_TRUE(app.WaitUntil([&] { return watched() != nullptr; }));
        app.Step(20);
        app.SavePicture("match_replay");
        const UnitData* const enemy = TroopMan::instance().GetUnitsBySide(Zorvik::UnitSide::ENEMY)[0];
        app.Tap(order + "Watch/WatchedUnit/UnitInfoToggle");  // the watched unit no longer follows the turns
        EXPECT_TRUE(app.WaitUntil([&] {
            const engine::Object* const card =
                app.stage().Find(order + "Order/" + std::to_string(enemy->unitIndex) + "/Touch");
            if (card && card->IsActive()) app.Tap(*card);
            return watched() == enemy;
        }));
        for (int i = 0; i < 20'000 && !Match().IsStep(Step::Result); ++i) app.Step(1, 0.1);
        app.WaitUntil([&] { return units() == before; });  // the last blow is still on its way
        EXPECT_EQ(units(), before);
        Press("Common_popup_btn2/Bg/1btn/btn");
        EXPECT_TRUE(app.WaitUntil([&] { return isIn("Competition"); }));
    }
    bool IsInTurn(int turnIdx) {
        return Match().isMyActiveBattle() && runningBattle.isBattleStart &&
               !ZorvikLoadIndicator::instance().isLoading() && UnitTurns().currentUnitTurnIdx >= turnIdx;
    }
    // Waits until the time of an own turn is up.
    void DoNothing() {
        BattlePlay::BattlePlayData& match = *Match().battlePlayData;
        const auto timeOf = [](const BattlePlay::BattleUser& user) {
            return BattlePlayManager::instance().GetTurnTime(user.uid, UnitTurns().currentUnitTurn());
        };
        EXPECT_TRUE(WaitLong([] { return runningBattle.currentTurnOwner == Zorvik::UnitSide::OWN; }));
        EXPECT_EQ(timeOf(*match.host()), match.turnTime[0]) << "the player has let no turn pass yet";
        const int turn = UnitTurns().currentUnitTurnIdx;
        EXPECT_TRUE(WaitLong([&] { return UnitTurns().currentUnitTurnIdx > turn; }));
        EXPECT_EQ(timeOf(*match.opponent()), match.turnTime[0]) << "nor has the opponent";
    }
    // The client stops in the middle of the match, can't reach its server, and comes back into it from the
    // map.
    void ComeBack() {
        Restart();
        EXPECT_TRUE(WaitLong([&] {
            const engine::Object* const toTheMap = app.stage().Find("Common_popup_btn2/Bg/2btn/btn_cancel");
            if (!Match().isContinuedBattle())
                GoOn();
            else if (toTheMap && toTheMap->IsActive() && Util::GetInputState())
                app.Tap(*toTheMap);
            Match().Disconnect();
            return app.activeScene() == "WorldMap" && !ZorvikLoadIndicator::instance().isLoading();
        }));
        ZorvikLoadIndicator::instance().StartInScene(EnterCompetition());
        TapGiveUp();
        EXPECT_TRUE(WaitLong([&] { return GoOn() || IsInTurn(8); }));
        app.SavePicture("match_again");
        // The other client may have gone on alone for some turns. From here on both tell again what they see.
        const int turn = UnitTurns().currentUnitTurnIdx;
        EXPECT_TRUE(Watch([&] { return IsInTurn(turn + 6); }));
    }
    // Whoever taps "Give up" is asked again, even if it costs no more points than a defeat. A second tap at
    // the same place goes on.
    void TapGiveUp() {
        app.server().Visit([](World& world) {
            for (auto& player : world.matches->matches.back().players) player.turn = 10;
        });
        const auto isAsked = [&](const char* title) {
            const engine::Object* const popup = app.stage().Find("UI Root/Common_popup_btn2");
            return popup && std::ranges::count(popup->GetAllInChildren<engine::Label>(),
                                               LocalizedText(title).Build(), &engine::Label::text) > 0;
        };
        EXPECT_TRUE(WaitLong([&] {
            // The client has some seconds to reach the match's server, and those are the machine's.
            std::this_thread::sleep_for(std::chrono::milliseconds(16));
            return isAsked("경쟁전 이어하기");
        }));
        const std::string giveUp = "Common_popup_btn2/Bg/2btn/btn_cancel";
        const engine::Vec2 place = app.PlaceOf(app.Get("UI Root/" + giveUp));
        Press(giveUp);
        EXPECT_TRUE(WaitLong([&] { return isAsked("총 퇴각"); }));
        app.Step(30);
        app.SavePicture("match_give_up");
        app.Tap(place);
    }
    // The same in a match of friends, who fight on another map than this device has chosen last.
    void ComeBackToFriends() {
        app.server().Visit([](World& world) {
            MatchRooms::Match& match = world.matches->matches.back();
            match.isFriendly = true;
            match.fairRule = ParseJson(FairRule().ToString());  // one that changes nobody
        });
        Match().SetFriendly(true);
        CompetitionManager::instance().SetCompetitionId(brawl);
        Match().SetFriendly(false);
        ComeBack();
        EXPECT_EQ(CompetitionManager::instance().competitionId(), annihilation);
    }
    // The client stops, and comes back when the last blow has fallen.
    void ComeBackTooLate() {
        Restart();
        EXPECT_TRUE(WaitLong([&] { return GoOn() || Match().isContinuedBattle(); }));
        EXPECT_TRUE(WaitLong(
            [&] { return GoOn() || (app.activeScene() == "BattleMap" && runningBattle.isBattleStart); }));
        ASSERT_TRUE(Match().isContinuedBattle());
        Match().SetLose();
        EXPECT_TRUE(WaitLong([&] {
            return !ZorvikLoadIndicator::instance().isLoading() &&
                   app.stage().Find("UI Root/VictoryPanel/Finish_Competition") != nullptr;
        }));
        app.Step(50);
        app.SavePicture("match_too_late");
    }
    void Restart() {
        EXPECT_TRUE(Watch([&] { return IsInTurn(8); }));
        app.preferences().SetText(ClientConst::STORED_UID_KEY, account);
        EXPECT_TRUE(app.files().Write("account", account));
        app.preferences().SetBool("LOCAL_ACCOUNT_LOGGED_IN", true);
        Util::Restart();
    }
    // Answers that the match shall go on. Always false, so that a condition can call it while it waits.
    bool GoOn() {
        const engine::Object* const yes = app.stage().Find("Common_popup_btn2/Bg/2btn/btn_yes");
        if (yes && yes->IsActive() && Util::GetInputState()) app.Tap(*yes);
        // The client has some seconds to reach the match's server, and those are the machine's.
        if (Match().isContinuedBattle() && !Match().registered())
            std::this_thread::sleep_for(std::chrono::milliseconds(16));
        else
            app.Step(10);
        return false;
    }
    // The client sees something else than the other: both go back to the turn on which they agreed.
    void SeeSomethingElse() {
        EXPECT_TRUE(Watch([&] { return IsInTurn(4); }));
        Match().generateUnitDesync = true;
        EXPECT_TRUE(Watch([&] { return Match().isContinuedBattle(); }));
        EXPECT_TRUE(Watch([&] { return IsInTurn(8); }));
    }
    // Over a bad line: orders get lost, come twice, late, or before others; then it breaks.
    void PlayOverABadLine() {
        auto& line = *Match().object().Get<SocketIoClient>();
        const auto late = std::make_shared<std::vector<BattlePlay::BattleControl>>();
        line.On("control", {&line, [late, count = std::make_shared<int>()](const JsonObject& data) {
                                BattlePlay::BattleControl control;
                                control.Read(data);
                                Match().didEmitControl = false;
                                const auto take = [](const auto& each) {
                                    BattlePlayManager::instance().AddControl(each);
                                };
                                const int chance = ++*count % 4;
                                if (chance == 1) return;  // this order gets lost
                                if (chance == 2) return late->push_back(control);
                                take(control);
                                if (chance == 3) take(control);
                                for (const auto& each : std::exchange(*late, {})) take(each);
                            }});
        EXPECT_TRUE(Watch([&] { return IsInTurn(8); }));
        HttpRequest::Send("/test/breakLine", {});
        EXPECT_TRUE(Watch([&] { return !Match().registered(); }));
        EXPECT_TRUE(Watch([&] { return Match().registered() && IsInTurn(12); }));
    }
    void GoToLobby() {
        app.LoadScene("Competition");
        EXPECT_TRUE(app.WaitUntil([] {
            return Match().registered() && !ZorvikLoadIndicator::instance().isLoading() &&
                   Util::GetInputState();
        }));
    }
    // Watches a player who searches for an opponent: through all decisions, in the battle, and until no match
    // follows. Writes the sign when it sees the battle.
    void WatchFromTheBeginning(const std::filesystem::path& sign,
                               const std::function<void()>& bringOpponent) {
        GoToLobby();
        std::uint64_t host = 0;
        ASSERT_TRUE(WaitLong([&] {
            app.server().Visit([&](World& world) {
                if (world.matches && !world.matches->searches.empty())
                    host = world.matches->searches.front().player.uid;
            });
            return host != 0;
        }));
        Match().RequestWatch(host);
        const auto isShown = [&](const char* popup) {
            const engine::Object* const object = app.stage().Find("UI Root/" + std::string(popup));
            return object && object->IsActive();
        };
        ASSERT_TRUE(WaitLong([&] { return isShown("WatchWaiting"); }));
        app.Step(20);
        app.SavePicture("watch_waiting");
        bringOpponent();
        const auto haveBanned = [] {
            return !Match().isStepInvalid() &&
                   std::ranges::all_of(Match().battlePlayData->users(),
                                       [](const auto& user) { return user.step >= Step::Ban; });
        };
        ASSERT_TRUE(WaitLong([&] { return isShown("WatchPreBattle") && haveBanned(); }));
        app.Step(5);
        app.SavePicture("watch_draft");
        const auto isFought = [] { return Match().isWatchingBattle() && runningBattle.isBattleStart; };
        ASSERT_TRUE(WaitLong([&] {
            const engine::Object* const turns = app.stage().Find("UI Root/WatchPreBattle/Turns");
            return isFought() || (turns && turns->childCount() == 12);  // a busy machine comes too late
        }));
        app.SavePicture("watch_turns");
        ASSERT_TRUE(WaitLong(isFought));
        EXPECT_TRUE(engine::WriteFile(sign, ""));
        ASSERT_TRUE(WaitLong([] { return runningBattle.isEndBattle; }));
        EndWatching();
        EXPECT_FALSE(isShown("WatchWaiting"));
    }
    // A viewer waits in the lobby for the player's next match, until that player leaves.
    void EndWatching() {
        EXPECT_TRUE(WaitLong([&] {
            Confirm();
            app.Step(10);
            return Match().isMyActiveBattle() && app.activeScene() == "Competition" &&
                   !ZorvikLoadIndicator::instance().isLoading();
        }));
    }
    // Watches a match of two others that has already begun, and writes the sign when it sees them.
    void WatchOthers(const std::filesystem::path& sign) {
        GoToLobby();
        std::uint64_t host = 0;
        const auto isFought = [&] {
            app.server().Visit([&](World& world) {
                if (world.matches && !world.matches->matches.empty() &&
                    world.matches->matches.back().controls.size() > 4)
                    host = world.matches->matches.back().players[0].uid;
            });
            return host != 0;
        };
        ASSERT_TRUE(WaitLong(isFought));
        Press("PanelCompetitionLobby/Side/Replays");
        LookAtFirst("watch_list");
        ASSERT_TRUE(WaitLong([] {
            return Match().isWatchingBattle() && runningBattle.isBattleStart &&
                   !ZorvikLoadIndicator::instance().isLoading();
        })) << app.activeScene()
            << " mode " << ToInt(Match().mode()) << " step " << ToInt(Match().step()) << " battle "
            << runningBattle.isBattleStart << runningBattle.isEndBattle;
        const int seenFrom = UnitTurns().currentUnitTurnIdx;
        EXPECT_GE(seenFrom, 4);
        HttpRequest::Send("/test/breakLine", {});  // what happens meanwhile is seen later
        EXPECT_TRUE(WaitLong([] { return !Match().registered(); }));
        EXPECT_TRUE(engine::WriteFile(sign, ""));
        app.Step(30);
        app.SavePicture("match_watched");
        EXPECT_TRUE(WatchBattle([] { return runningBattle.isEndBattle; }));
        EXPECT_GT(UnitTurns().currentUnitTurnIdx, seenFrom);
        EndWatching();
    }
    // Fights to the end, or gives up after this turn if the battle is still undecided.
    bool Fight(std::optional<int> givesUpAfter = {}) {
        const auto isOver = [] {
            return (runningBattle.isEndBattle && Match().isMyActiveBattle()) || Match().isStepInvalid();
        };
        if (givesUpAfter) {
            EXPECT_TRUE(WatchBattle([&] { return isOver() || IsInTurn(*givesUpAfter); }));
            if (!isOver()) Match().Retreat();
        }
        return WatchBattle(isOver);
    }

    // The page of a friendly match leaves time to be read, and then leads back to the friends.
    void ReadResult() {
        const std::string close = "UI Root/VictoryPanel/Finish_Competition/BottomMenu/BtnClose/Label";
        EXPECT_TRUE(WaitLong([&] {
            const engine::Object* const label = app.stage().Find(close);
            return label && label->Get<engine::Label>()->text().find('(') != std::string::npos;
        }));
        app.Step(30);
        app.SavePicture("friendly_result");
        EXPECT_TRUE(WaitLong([&] {
            return app.activeScene() == "Competition" && !ZorvikLoadIndicator::instance().isLoading();
        }));
    }

    // Begins the fight, and stands still until a viewer has written the sign.
    void WaitForViewer(const std::filesystem::path& sign) {
        EXPECT_TRUE(Watch([&] { return IsInTurn(6); }));
        AiTurns::instance().TurnOffAI();
        EXPECT_TRUE(WaitLong([&] {
            std::this_thread::sleep_for(std::chrono::milliseconds(20));
            return std::filesystem::exists(sign);
        }));
    }

private:
    void Confirm() {
        const engine::Object* const yes = app.stage().Find("Common_popup_btn2/Bg/1btn/btn");
        if (yes && yes->IsActive() && Util::GetInputState()) app.Tap(*yes);
    }
    // Waits while the computer leads the player's side, also when the battle has begun again.
    bool Watch(const std::function<bool()>& condition) {
        return WaitLong([&] {
            if (Match().isMyActiveBattle() && runningBattle.isBattleStart && !runningBattle.isEndBattle &&
                !runningBattle.entrustBattle)
                AiTurns::instance().TurnOnAI();
            const bool haveTurnsRunOut = runningBattle.currentTurn >= runningBattle.turnLimitation();
            if (runningBattle.isBattleStart && haveTurnsRunOut) Confirm();
            return condition();
        });
    }
    // Waits as long as the battle doesn't stand still: a busy machine takes its time.
    bool WatchBattle(const std::function<bool()>& condition) {
        for (int turn = -1; turn != UnitTurns().currentUnitTurnIdx;) {
            turn = UnitTurns().currentUnitTurnIdx;
            if (Watch(condition)) return true;
        }
        return false;
    }
    bool WaitLong(const std::function<bool()>& condition) { return SecondClient::WaitLong(app, condition); }
    bool Reach(Step step) {
        const bool reached = WaitLong([&] { return Match().IsStepComplete(step); });
        EXPECT_TRUE(reached) << "step " << ToInt(step);
        return reached;
    }

    TestApplication& app;
    const std::string account;
    const int competition;
};

const Serves breaksLine{{"/test/breakLine", [](Call& call) {
                             const auto uid = call.arguments.Get("uid", call.player.uid);
                             for (SocketIoServer::Peer* const peer : call.sockets.PeersOf(uid))
                                 if (peer->service() == "register") peer->Close();
                         }}};

}  // namespace

TEST(MatchTwin, PlaysTheOtherSide) {
    if (!SecondClient::server()) GTEST_SKIP() << "somebody else's part in the tests below";
    const char* const told = std::getenv(competitionOfTwin);
    const SampleData data = {cheapSpells};
    TestApplication app;
    app.settings().Set("GAME_SERVER_HOST_URL", SecondClient::server());
    ServerSetting::Reset();
    const char *const account = std::getenv(accountOfTwin), *const turns = std::getenv(turnsOfTwin);
    Player player(app, account ? account : "20008", told ? std::atoi(told) : annihilation);
    ASSERT_TRUE(player.Meet());
    if (told) player.Greet();  // only tests that name the competition send stickers
    if (told && std::atoi(told) == brawl) player.SeeChange();
    if (const char* const sign = std::getenv(signOfViewer)) player.WaitForViewer(sign);
    EXPECT_TRUE(player.Fight(turns ? std::optional(std::atoi(turns)) : std::nullopt));
    app.Step(20);
}

// How a match is played. The other client plays the same, and the match's server must see `desyncs`
// differences.
struct Course {
    void (Player::*play)();
    std::optional<BattlePlay::ControlType> decision = {};  // an order that is given meanwhile
    int turns = 40, desyncs = 0;
    bool isSeenAgain = false;
    bool isLate = false;          // the season ends in some minutes
    bool isAmongFriends = false;  // the match counts for no ranking
    bool hangs = false;           // the other client, now and then
};
static void PlayMatch(int competition, const Course& course) {
    const SampleData data = {cheapSpells};
    TestApplication app;
    if (course.isLate)
        app.server().Visit([](World& world) {
            world.PassTime(EndOfWeek(world.Now()) - world.Now() - TimeSpan::FromMinutes(8));
        });
    ::setenv(competitionOfTwin, std::to_string(competition).c_str(), 1);
    SecondClient twin(app, "MatchTwin.*");
    ::unsetenv(competitionOfTwin);
    Player player(app, "20007", competition);
    if (course.hangs) player.opponent = &twin;
    int turns = course.turns;
    if (player.Meet()) {
        player.Greet();
        app.Step(10);
        app.SavePicture("match_stickers");
        (player.*course.play)();
        app.server().Visit([&](World& world) {  // there is none when the match has ended too early
            for (MatchRooms::Match& match : world.matches->matches) match.isFriendly = course.isAmongFriends;
        });
        EXPECT_TRUE(player.Fight(course.turns));
        if (course.isAmongFriends) player.ReadResult();
        turns = std::min(turns, UnitTurns().currentUnitTurnIdx);  // somebody can have won before
        if (course.isSeenAgain) player.SeeAgain();
    }
    app.Step(20);
    EXPECT_TRUE(twin.HasPassed());
    app.server().Visit([&](World& world) {
        ASSERT_TRUE(world.matches);
        const MatchRooms& rooms = *world.matches;  // the match may already be among the finished ones
        ASSERT_FALSE(rooms.matches.empty() && rooms.finished.empty());
        const MatchRooms::Match& match = rooms.matches.empty() ? rooms.finished.back() : rooms.matches.back();
        EXPECT_EQ(match.desyncs, course.desyncs);
        EXPECT_GE(match.agreedTurnIdx, turns - 3) << "one client may be ahead";
        EXPECT_GE(std::ssize(match.controls), turns);
        if (course.decision)
            EXPECT_EQ(
                std::ranges::count(match.controls, ToInt(*course.decision),
                                   [](const json::value& each) { return JsonObject(each).Get("type", -1); }),
                1);
        EXPECT_NE(match.players[0].result, match.players[1].result);
    });
}

TEST(MatchBattle, BothClientsSeeTheSameToTheEnd) {
    PlayMatch(
        annihilation,
        {.play = &Player::CastSpell, .decision = BattlePlay::ControlType::UserSpell, .isSeenAgain = true});
}
TEST(MatchBattle, SkipsTurnsOfAnIdlePlayer) {
    PlayMatch(annihilation, {.play = &Player::DoNothing,
                             .decision = BattlePlay::ControlType::SkipTurn,
                             .turns = 6,
                             .isAmongFriends = true});
}
TEST(MatchBattle, UnitsOfABrawlTakeEachOthersPlace) {
    PlayMatch(brawl,
              {.play = &Player::ChangeUnit, .decision = BattlePlay::ControlType::UnitTag, .hangs = true});
}
TEST(MatchBattle, IsPlayedByTaps) {
    PlayMatch(annihilation,
              {.play = &Player::MoveByHand, .decision = BattlePlay::ControlType::SetAttackState, .turns = 8});
}
TEST(MatchBattle, BothClientsStrikeTheSameUnit) {
    PlayMatch(annihilation, {.play = &Player::StrikeByHand, .turns = 18});
}
TEST(MatchBattle, AStoppedClientComesBackIntoTheMatch) {
    PlayMatch(annihilation,
              {.play = &Player::ComeBackToFriends, .turns = 14, .isLate = true, .isAmongFriends = true});
}
TEST(MatchBattle, ShowsItsEndToAPlayerWhoComesBackTooLate) {
    const SampleData data = {cheapSpells};
    TestApplication app;
    SecondClient twin(app, "MatchTwin.*");
    Player player(app, "20007", annihilation);
    if (player.Meet()) player.ComeBackTooLate();
}
TEST(MatchBattle, EndsAlikeOverABadLine) {
    PlayMatch(annihilation, {.play = &Player::PlayOverABadLine, .turns = 14});
}
TEST(MatchBattle, BeginsAgainWhenTheClientsDiffer) {
    PlayMatch(annihilation, {.play = &Player::SeeSomethingElse, .turns = 14, .desyncs = 1});
}
TEST(MatchBattle, IsWatchedByOthers) {
    const SampleData data = {cheapSpells};
    const engine::LogCapture log;
    TestApplication app;
    const TemporaryFolder folder;
    const std::filesystem::path sign = folder / "sign";
    ::setenv(turnsOfTwin, "150", 1);
    ::setenv(signOfViewer, sign.c_str(), 1);
    SecondClient first(app, "MatchTwin.*");
    ::unsetenv(turnsOfTwin);
    ::unsetenv(signOfViewer);
    ::setenv(accountOfTwin, "20009", 1);
    SecondClient second(app, "MatchTwin.*");
    ::unsetenv(accountOfTwin);
    Player(app, "20007", annihilation).WatchOthers(sign);
    EXPECT_TRUE(first.HasPassed());
    EXPECT_TRUE(second.HasPassed());
    EXPECT_FALSE(log.Has("match: order")) << "all orders could be carried out";
    EXPECT_EQ(log.Count(engine::LogLevel::error), 0);
}
TEST(MatchBattle, IsWatchedFromTheFirstDecisionOn) {
    const SampleData data = {cheapSpells};
    TestApplication app;
    Player watcher(app, "20007", annihilation);
    const TemporaryFolder folder;
    const std::filesystem::path sign = folder / "sign";
    ::setenv(turnsOfTwin, "3", 1);
    ::setenv(signOfViewer, sign.c_str(), 1);
    SecondClient first(app, "MatchTwin.*");
    ::unsetenv(turnsOfTwin);
    ::unsetenv(signOfViewer);
    std::optional<SecondClient> second;
    watcher.WatchFromTheBeginning(sign, [&] {
        ::setenv(accountOfTwin, "20009", 1);
        second.emplace(app, "MatchTwin.*");
        ::unsetenv(accountOfTwin);
    });
    EXPECT_TRUE(first.HasPassed());
    EXPECT_TRUE(second && second->HasPassed());
}
