// Battles of the story as the chart begins them, with the computer leading both sides.
//
//     StoryBattles story("30002");
//     story.Begin(4110001, 4000001);
//     story.Fight();
#pragma once

#include <gtest/gtest.h>

#include "battle/flow/ai_turns.h"
#include "core/battle/running_battle.h"
#include "core/battle/scene_data_pipe.h"
#include "data/tables/battle_maps.h"
#include "data/tables/story.h"
#include "net/http_request.h"
#include "player/units/user_units.h"
#include "script/event_scenario.h"
#include "script/xml_importer.h"
#include "support/battle_player.h"
#include "support/known_player.h"
#include "ui/popups/panel_popup_4buttons.h"

// A player who ends the turn without a deed.
inline void EndTurn() {
    ControlFlow::Units units = TroopMan::instance().GetUnitsBySide(Zorvik::UnitSide::OWN);
    std::erase_if(units, [](const UnitData* unit) { return !unit->isActive() || unit->isCompleteAction(); });
    if (units.empty()) return;
    constexpr auto reason = EnumData::UnitActionChangeReason::turnComplete;
    Turns().StartRoutine(Turns().UnitActionCompleted(std::move(units), reason));
}
inline void LeaveToComputer() { AiTurns::instance().TurnOnAI(); }

// Plays the battle to its end, and answers what the computer can't. False when there is no end.
inline bool PlayToEnd(TestApplication& app, void (*takeTurn)()) {
    const auto isOver = [] { return runningBattle.isEndBattle; };
    EXPECT_TRUE(app.StepUntil([&] { return !isOver(); }));
    for (int frames = 0; frames < 20000 && !isOver(); frames += 10) {
        app.Step(10);
        if (auto* const offer = app.stage().FindComponent<PanelPopup4Buttons>())
            offer->ClosePanel();  // nobody pays to go on with a lost battle
        if (app.stage().Find("UI Root/PopUpSelectWindow"))
            app.Tap(*app.Get("UI Root/PopUpSelectWindow/Choices").Child(0));
        if (runningScript.isRunningMain && !runningScript.isFastForwardProcess)
            EventScenario::instance().SetFastForward(true);
        if (runningBattle.isUserMode() && runningBattle.controlStatus == ControlStatus::IDLE &&
            !runningScript.isRunning)
            takeTurn();
    }
    return isOver();
}

struct StoryBattles {
    explicit StoryBattles(const char* authID) {
        HttpRequest::Send("/user/login", {{"authID", std::string(authID)}});
        EXPECT_TRUE(app.WaitUntil([] { return HttpRequest::instance().HasSession(); }));
        battle.storybookId = 6100001;
        battle.SetBattleMode(EnumData::BattleMode::Scenario);
    }

    void Begin(int scenarioId, int battlemapID) {
        battle.scenarioId = scenarioId;
        battle.battlemapID = battlemapID;
        battle.battleSrl = 0;
        battle.ClearInfo(false);
        battle.SetScenarioClassicMode();  // does nothing in other modes
        EventScenes script, story;
        ASSERT_TRUE(XmlImporter::Import(Rows<BattleMap>()[battlemapID]->eventScript, script));
        ASSERT_TRUE(XmlImporter::Import(Rows<Scenario>()[scenarioId]->eventScript, story));
        EventScenario::ExtractSpawInfo(script, 0);
        EventScenario::ExtractForcedAndBannedUnit(story);
        battle.PickInitialUnits(false, false);
        for (const auto& hero : *mine.units)
            if (!battle.IsBannedByScenario(hero->id)) battle.PickUnit(hero->srl, hero->id, true);
        app.LoadScene("BattleMap");
    }
    // The battle ends, and the server has heard of it.
    void Fight(void (*takeTurn)() = LeaveToComputer) {
        ASSERT_TRUE(PlayToEnd(app, takeTurn));
        ASSERT_TRUE(app.WaitUntil([this] { return battle.battleSrl == 0; })) << "the server knows of its end";
    }

    const SampleData data;
    TestApplication app;
    BattlePlayer player{app};
    SceneDataPipe& battle = SceneDataPipe::instance();
    MyUserData& mine = MyUserData::instance();
};
