// Battles of several modes, one after the other: each begins as if there had been none before.
#include "battle/flow/ai_turns.h"
#include "battle/hud/popup_finish.h"
#include "battle/time_controller.h"
#include "core/battle/scene_data_pipe.h"
#include "core/texts/format.h"
#include "data/tables/instances.h"
#include "modes/played_mode.h"
#include "modes/raids/raid_lobby.h"
#include "player/land/user_towns.h"
#include "player/missions/user_instances.h"
#include "player/missions/user_raids.h"
#include "ui/navigation/go_to_scenario.h"
#include "ui/ui_components.h"
#include "world/map/world_map_control_flow.h"
#include "world/map/world_map_instance.h"

namespace {

// Fights battles of five modes in a single client and checks that a mode begins the same way
// whatever was fought before it. A way leads from the world map into a battle, Rules and About put
// its state at the first turn into text, and Fight then upsets what the modes share, such as pace
// and the computer's lead, before it returns to the map. The text from a mode's first battle is
// kept, and its second battle has to match it. Each way relies on Fight having come back to the
// world map.
struct ModesInTurn : PlayedMode {
    bool Arrive(const std::string& scene) {
        // The scene alone isn't enough: the loader has to be done and input allowed, or the next
        // tap would be lost.
        const bool isThere = app.WaitUntil([&] {
            return app.activeScene() == scene && !ZorvikLoadIndicator::instance().isLoading() &&
                   Util::GetInputState();
        });
        app.Step(60);
        return isThere;
    }
    bool GoTo(const char* scene) {
        ZorvikLoadIndicator::instance().LoadScene(scene, false);
        return Arrive(scene);
    }

    // The ways into the battles, each from the world map.
    bool BeginIncident() {
        // An incident without an event script is chosen, so no story has to be read before the
        // deck.
        WorldMapInstance::EnterInstance(*player.instances->First(
            [](const UserInstance& each) { return each.active() && each.instData->eventScript.empty(); }));
        return March();
    }
    bool BeginSiege() {
        const auto town = player.towns->First([&](const UserTown& each) {
            return !each.IsOwnTerritory() && !each.isCastle() && player.towns->IsBorder(each.id);
        });
        // AttackTown takes no argument, so the town has to be set before the call.
        ActingTownId() = town->id;
        WorldMapControlFlow::instance().AttackTown();
        return March();
    }
    bool BeginRaid() {
        const std::string row = "UI Root/RaidLobby2/Normal/Rows/0/Buttons/";
        RaidLobby2::Show(1);
        // The raid is opened only if there is none of this type. In the second round the one from
        // the first may still be there.
        if (!player.raidInfos->GetRaidInfoByType(1) && !(Tap(row + "Open") && Tap("2btn/btn_yes")))
            return false;
        return Tap(row + "Enter") && March();
    }
    bool BeginRide() {
        return GoTo("ThousandBattle") && Tap("PanelThousandBattleLobby/Buttons/Battle") && March();
    }
    bool BeginClassicStory() {
        Util::GoToScenario(4110001, EnumData::ScenarioModeLevel::Classic);
        if (!Arrive("StageSelect") || !Tap("Stage_Select2/Info/Buttons/Right_1Btn_first") ||
            !Arrive("ScenarioMap"))
            return false;
        const auto isRead = [this] {
            return app.stage().Find("ScenarioButtons/BtnDeck") && !runningScript.isRunning;
        };
        return BattlePlayer(app).ReadUntil(isRead, 400) && Tap("ScenarioButtons/BtnDeck") &&
               Tap("Battle_Deck/BottomButtons/BtnAutoAssign") && Tap("Battle_Deck/BtnGoBattle") &&
               TapUntilIn("BattleMap", "2btn/btn_yes");
    }

    // All that should be the same whenever the battle begins.
    static std::string Rules() {
        const auto& time = TimeController::instance();
        std::string told = Format("map {0}, {1} turns, pace {2}, led by the computer {3}, hurried {4}",
                                  TheBattle().battlemapID, runningBattle.turnLimitation(), time.timeScale(),
                                  runningBattle.isEntrust(), runningBattle.isFastforwardOn);
        // The enemies are written in the order in which the troop lists them, so a changed order
        // counts as a difference too.
        for (const UnitData* const unit : TroopMan::instance().GetUnitsBySide(Zorvik::UnitSide::ENEMY))
            told += '\n' + About(unit->userUnit());
        return told;
    }
    static std::string About(const UserUnit& hero) {
        std::vector<int> passives;
        for (const auto& passive : hero.spActions()) passives.push_back(passive->id());
        // Sorted, so that the same passives in another order give the same text.
        std::ranges::sort(passives);
        std::string told =
            Format("{0}, level {1}, {2} HP,", hero.id, hero.level(), hero.res()[EnumData::UnitResType::HP]);
        for (const int id : passives) told += ' ' + std::to_string(id);
        return told;
    }

    // The computer leads the battle for a while, as fast as it can, before it is lost.
    void Fight() {
        // The computer's lead and the fastest pace are both part of Rules, so a mode that doesn't
        // reset them shows up in the next comparison.
        AiTurns::instance().TurnOnAI();
        TimeController::instance().SetSpeed(TimeController::fastestStep);
        app.Step(100);
        // Lost on purpose: a conquered town would no longer be a target, and the second siege
        // would be fought elsewhere.
        UIComponents::instance().Item("VictoryPanel")->Get<PopupFinish>()->ShowFinishPanel(false);
        ASSERT_TRUE(app.WaitUntil([] { return TheBattle().battleSrl == 0; }));
        app.Step(150);
        ASSERT_TRUE(GoTo("WorldMap"));
        app.Step(60);
    }
};

}  // namespace

TEST_F(ModesInTurn, BeginAlikeWhateverWasFoughtBefore) {
    Enter("lord");
    using Way = bool (ModesInTurn::*)();
    const std::vector<std::pair<const char*, Way>> ways{{"a siege", &ModesInTurn::BeginSiege},
                                                        {"a ride", &ModesInTurn::BeginRide},
                                                        {"an incident", &ModesInTurn::BeginIncident},
                                                        {"a raid", &ModesInTurn::BeginRaid}};
    std::map<std::string, std::string> known;
    const auto play = [&](const auto& way) {
        SCOPED_TRACE(way.first);
        ASSERT_TRUE((this->*way.second)());
        BattlePlayer general(app);
        ASSERT_TRUE(general.ReadUntil(general.IsTurn, 400));
        const auto compare = [&](const std::string& what, const std::string& now) {
            // try_emplace stores the text only if the key is new and otherwise returns the one
            // kept. The first battle thus compares a text with itself, and the second compares
            // with the first.
            EXPECT_EQ(known.try_emplace(way.first + what, now).first->second, now);
        };
        compare("", Rules());
        // Own heroes are kept one by one under the mode and their id, so their order in the troop
        // doesn't matter.
        for (const UnitData* const unit : TroopMan::instance().GetUnitsBySide(Zorvik::UnitSide::OWN))
            compare(std::to_string(unit->userUnit().id), About(unit->userUnit()));
        Fight();
    };
    for (const auto& way : ways) play(way);
    play(std::pair("a classic story", &ModesInTurn::BeginClassicStory));  // where all heroes have one level
    // Going back gives the modes other predecessors: the ride follows the siege the first time and
    // the incident the second. The raid comes right after the classic story, whose levels must not
    // linger.
    for (const auto& way : ways | std::views::reverse) play(way);
}
