// A battle from its very start. Nobody watches it, and the computer's units stay where they are.
#pragma once

#include <gtest/gtest.h>

#include "battle/flow/control_flow.h"
#include "support/sample_battle.h"

struct TurnsBattle : SampleBattle {
    explicit TurnsBattle(std::initializer_list<spAction> passives = {}, const SampleData::Tables& own = {})
        : SampleBattle(passives, own) {
        runningBattle = {.controlStatus = ControlStatus::IDLE, .currentTurnOwner = UnitSide::OWN};
    }
    void Start() {
        flow.OnTurnOwnerChanged.Add([this] { course += EnumName(runningBattle.currentTurnOwner) + ' '; });
        flow.OnTurnCycleCompleted.Add([this] { course += std::to_string(runningBattle.currentTurn) + ' '; });
        flow.InitializeTurn();
        flow.BattleStart();
        flow.StartFlow();
        WaitForPlayer();
    }
    void WaitForPlayer() {
        const auto isPlayersTurn = [] {
            return runningBattle.isUserMode() && runningBattle.canTouchUnits &&
                   runningBattle.controlStatus == ControlStatus::IDLE;
        };
        EXPECT_TRUE(app.StepUntil(isPlayersTurn)) << course;
    }
    void Act(UnitData& unit) {
        flow.UnitActionCompleted(unit);
        WaitForPlayer();
    }
    static int Hp(const UnitData& unit) { return unit.userUnit().res()[EnumData::UnitResType::HP]; }

    ControlFlow& flow = ControlFlow::instance();
    std::string course;  // the sides' turns, with a number where a new turn begins
};
