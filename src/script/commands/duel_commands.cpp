// Commands of a duel in a story: it is opened, both duellists appear, speak, strike and fall, and it is
// closed. A player who hurries through the script sees only the closing.

#include "battle/field/battle_missions.h"
#include "battle/units/unit_data.h"
#include "modes/duel/duel_manager.h"
#include "script/commands/battle_settings.h"

using EnumData::BattleMissionType;
using EnumData::DialogType;
using EnumData::DuelAction;
using EnumData::DuelAttack1;
using EnumData::DuelAttack2;

// Runs a duel as a chain of commands that share the one DuelManager. EventCmd0x68 records the duel
// for the missions and opens it, the steps derived from DuelCmd play their part through the
// manager, and EventCmd0x5F closes it and waits until the manager is gone. Steps and closing do
// nothing unless a duel is open, so the opening must come first. Record notes the pair only if
// both units are found, but raises the count of duels in any case.
void EventCmd0x68::Record() const {
    const UnitData *const own = targetUnitInfo1.GetUnit(), *const enemy = targetUnitInfo2.GetUnit();
    BattleMissions& missions = BattleMissions::instance();
    if (own && enemy) missions.RecordMissionStatus(BattleMissionType::Duel, own->unitId(), enemy->unitId());
    missions.RecordMissionStatus(BattleMissionType::DuelCount);
}

engine::Routine EventCmd0x68::Run() {
    // Comes before the units are looked for, so that the duel counts for the missions even if it
    // can't be shown.
    Record();
    const engine::Ref<UnitData> own = targetUnitInfo1.GetUnit(), enemy = targetUnitInfo2.GetUnit();
    if (!own || !enemy) co_return;  // one of the duellists isn't there
    DuelManager& duel = DuelManager::instance();
    co_await duel.StartRoutine(
        duel.Start({.unit = own, .kingdom = group1}, {.unit = enemy, .kingdom = group2}));
}
// Records the duel but doesn't open it, so the later commands find no duel and the closing has
// nothing to wait for.
engine::Routine EventCmd0x68::Skip() {
    Record();
    co_return;
}

namespace {

// A step of an open duel; without one it does nothing. An error ends the step, not the story.
struct DuelCmd : EventCmdBase {
    engine::Routine Run() override {
        if (!DuelManager::duelStarted()) co_return;
        // In stepwise mode each step waits for mayStep and uses it up by setting it back to false,
        // so one permission lets one step through. Outside this mode mayStep isn't touched.
        while (DuelManager::isStepwise && !std::exchange(DuelManager::mayStep, false))
            co_await engine::NextFrame();
        DuelManager& duel = DuelManager::instance();
        co_await duel.StartRoutine(Play(duel));
    }
    engine::Routine Skip() override { co_return; }

protected:
    // Called only while a duel is open; what it returns is run by the manager, so a step needn't
    // test duelStarted itself.
    virtual engine::Routine Play(DuelManager& duel) = 0;
};

struct EventCmd0x60 final : DuelCmd {
    COMMAND(EventCmd0x60, 402, "DualUnitSet", isOurTroop, dialog, dualAction, face, type)
    bool isOurTroop = false;
    std::vector<std::string> dialog;
    DuelAction dualAction = DuelAction::noneD;
    int face = 0;
    DialogType type = {};

protected:
    engine::Routine Play(DuelManager& duel) override {
        // Without dialogue there is still one empty line, as otherwise the loop wouldn't run and
        // the duellist wouldn't appear. Two lines call Appear twice with the same action.
        const std::vector<std::string> lines = dialog.empty() ? std::vector<std::string>{""} : dialog;
        for (const std::string& text : lines)
            co_await duel.Appear(isOurTroop, dualAction,
                                 {.faceType = face, .text = text, .type = type, .waiting = true});
    }
};

struct EventCmd0x61 final : DuelCmd {
    COMMAND(EventCmd0x61, 403, "DualStart")

protected:
    engine::Routine Play(DuelManager& duel) override { return duel.ShowStartLabel(); }
};

struct EventCmd0x64 final : DuelCmd {
    COMMAND(EventCmd0x64, 404, "DualUnitAction", isOurTroop, dualAction)
    bool isOurTroop = false;
    DuelAction dualAction = DuelAction::noneD;

protected:
    engine::Routine Play(DuelManager& duel) override { return duel.Act(isOurTroop, dualAction); }
};

struct EventCmd0x63 final : DuelCmd {
    COMMAND(EventCmd0x63, 405, "DualUnitDialog", isOurTroop, dialog, delay, face, type)
    bool isOurTroop = false, delay = false;
    std::vector<std::string> dialog;
    int face = 0;
    DialogType type = {};

protected:
    // Says the first line of dialog only, unlike EventCmd0x60, which goes through all of them. An
    // empty list gives an empty text.
    engine::Routine Play(DuelManager& duel) override {
        return duel.Say(
            isOurTroop,
            {.faceType = face, .text = dialog.empty() ? "" : dialog[0], .type = type, .waiting = true},
            delay ? 0.1f : 0);
    }
};

struct EventCmd0x65 final : DuelCmd {
    COMMAND(EventCmd0x65, 406, "DualUnitAttack", isOurTroop, isCritical, dualAttack_1)
    bool isOurTroop = false, isCritical = false;
    DuelAttack1 dualAttack_1 = DuelAttack1::hitD;

protected:
    engine::Routine Play(DuelManager& duel) override {
        // The type of dualAttack_1 picks the overload of Attack, whose last argument here is
        // whether the blow is critical.
        return duel.Attack(dualAttack_1, isOurTroop, isCritical);
    }
};

struct EventCmd0x66 final : DuelCmd {
    COMMAND(EventCmd0x66, 407, "DualUnitAttack2", isOurTroop, isHitable, dualAttack_2)
    bool isOurTroop = false, isHitable = false;  // isHitable: the blow is fended off
    DuelAttack2 dualAttack_2 = DuelAttack2::attack2D;

protected:
    engine::Routine Play(DuelManager& duel) override {
        // With a DuelAttack2 the last argument of Attack has another meaning than in EventCmd0x65:
        // whether the blow is fended off.
        return duel.Attack(dualAttack_2, isOurTroop, isHitable);
    }
};

struct EventCmd0x62 final : DuelCmd {
    COMMAND(EventCmd0x62, 408, "DualLose", isEnemyTroop)
    bool isEnemyTroop = false;

protected:
    // The side is given as isEnemyTroop here, where the other steps pass isOurTroop; don't
    // exchange one for the other.
    engine::Routine Play(DuelManager& duel) override { return duel.Die(isEnemyTroop); }
};

// Not a DuelCmd: it doesn't wait for mayStep, and it doesn't take over the empty Skip of the
// steps.
struct EventCmd0x5F final : EventCmdBase {
    COMMAND(EventCmd0x5F, 409, "DualEnd")
    engine::Routine Run() override {
        if (!DuelManager::duelStarted()) co_return;
        DuelManager& duel = DuelManager::instance();
        duel.StartRoutine(duel.End());
        // Waits for the manager to disappear instead of for the routine. The test is static and so
        // doesn't need the reference above, which is no longer valid by then.
        co_await engine::While(DuelManager::hasInstance);
    }
};

}  // namespace
