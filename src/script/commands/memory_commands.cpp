// Commands that change what scripts remember and what the player has decided.

#include "core/battle/scene_data_pipe.h"
#include "core/enums/scripts.h"
#include "core/enums/signs.h"
#include "core/loaded_scene_check_util.h"
#include "data/tables/story.h"
#include "net/http_request.h"
#include "player/missions/user_save_flags.h"
#include "player/my_user_data.h"
#include "script/commands/decisions.h"
#include "script/commands/run_memory.h"
#include "script/event_records.h"
#include "script/event_scenario.h"

using EnumData::SaveFlagUseType;

// Stores numbers under ids, in a place that depends on the id: the server, the player's saved
// flags or the variables of the running script. The row in SaveFlag names the keeper, and an id
// without a row counts as Client. The commands work out a value and give it to SaveDecision, which
// during most battles notes it for the record and otherwise passes it on to SaveChoice. The
// commands for clearing and for triggers go straight to EventScenario. The trigger command also
// remembers what it replaced, so that it can be undone.
static SaveFlagUseType KeeperOf(int id) {
    const SaveFlag* const row = Rows<SaveFlag>()[id];
    return row ? static_cast<SaveFlagUseType>(row->useType) : SaveFlagUseType::Client;
}

// The list is taken by value because this coroutine may continue long after the caller's temporary
// list is gone. An empty list ends in std::out_of_range from at().
engine::Routine SaveDecision(std::vector<int> ids, int value) {
    // The server learns the decisions of a battle at its end, except in those that arrange a field's defence.
    const bool isToldLater = LoadedSceneCheckUtil::isBattleState() && !TheBattle().isBattleFieldDefenseMode();
    if (KeeperOf(ids.at(0)) == SaveFlagUseType::Server && isToldLater) {
        const auto& held = (*Mine().saveflags)[ids[0]];
        // The old value has to be read before RegisterSaveFlag puts the new one in its place,
        // since the record needs both. An id without a flag is recorded as undecided, not as 0.
        const int before = held ? held->saveValue : BattleRecorder::Manager::undecided;
        Mine().saveflags->RegisterSaveFlag(ids[0], value);
        BattleRecorder::Manager::RecordSaveFlagChange(ids[0], value, before);
    } else {
        co_await SaveChoice(std::move(ids), value);
    }
}

// Keeps "no reply" apart from "refused": the result is empty without a reply, and otherwise holds
// true or false. Callers must test the optional before the bool in it.
static std::optional<bool> AnswerOf(const Reply& reply) {
    return reply ? std::optional(reply.success()) : std::nullopt;
}
// The first id alone chooses the keeper. The interactive request sends the whole list, while the
// other branches use just that first id.
engine::RoutineOf<std::optional<bool>> SaveChoice(std::vector<int> ids, int value) {
    const int id = ids.at(0);
    const SaveFlagUseType type = KeeperOf(id);
    if (type == SaveFlagUseType::Server) {
        const Reply reply =
            co_await HttpRequest::SendAndWait("/saveflag/save", {{"flagID", id}, {"saveValue", value}});
        co_return AnswerOf(reply);
    }
    if (type == SaveFlagUseType::ServerInteractive) {
        const Reply reply = co_await HttpRequest::SendAndWait(
            "/interactive/saveflags", {{"storybookId", TheBattle().storybookId},
                                       {"modeLevel", ToInt(TheBattle().scenarioModeLevel)},
                                       {"flagIdList", ids},
                                       {"saveValue", value}});
        co_return AnswerOf(reply);
    }
    // The local branches answer true at once, as they wait for no reply. Ids without a row end up
    // here too, as variables of the script.
    if (type == SaveFlagUseType::ClientSave)
        Mine().saveflags->RegisterClientSaveFlag(id, value);
    else
        EventScenario::instance().SetVariable(id, value);
    co_return true;
}

namespace {

struct EventCmd0x0B final : EventCmdBase {
    COMMAND(EventCmd0x0B, 807, "VariableValue", variableFlag, variableValue, useIntValue, useIntVariation,
            intValue)
    bool variableFlag = true;
    int variableValue = 0;  // SaveFlags id, or the index of a variable
    bool useIntValue = false, useIntVariation = false;
    int intValue = 0;  // the new value, or what is added to the present one

    engine::Routine Run() override {
        // With intValue 3 and a present value of 5, the result is 8 when useIntVariation is set
        // and 3 when it is not. Without useIntValue the flag itself is stored, as 1 or 0.
        const int value = useIntValue ? intValue + (useIntVariation ? Current() : 0) : variableFlag;
        return SaveDecision({variableValue}, value);
    }
    // A saved flag takes precedence over a script variable with the same number. Without a flag
    // the variable counts during a battle, and elsewhere the value starts from 0.
    int Current() const {
        if (const auto& flag = (*Mine().saveflags)[variableValue]) return flag->saveValue;
        return LoadedSceneCheckUtil::isBattleState() ? EventScenario::instance().GetVariable(variableValue)
                                                     : 0;
    }
};

struct EventCmd632 final : EventCmdBase {
    COMMAND(EventCmd632, 632, "CalculateVariable", variableFlag, variableValue, useIntValue, calcuType,
            intValue)
    bool variableFlag = true;
    int variableValue = 0;  // SaveFlags id, or the index of a variable
    bool useIntValue = false;
    EnumData::ArithmeticOperations calcuType = {};
    int intValue = 0;

    engine::Routine Run() override {
        return SaveDecision({variableValue}, useIntValue ? GetCalculationValue() : variableFlag);
    }
    int GetCalculationValue() const {
        using enum EnumData::ArithmeticOperations;
        const int base = Mine().saveflags->GetSaveFlagValue(variableValue);
        switch (calcuType) {
            case Addition:
                return base + intValue;
            case Subtraction:
                return base - intValue;
            case Multiplication:
                return base * intValue;
            // Division drops the fraction, so 7 by 2 gives 3, and a divisor of 0 gives 0. The 64
            // bits are for -2147483648 by -1, whose quotient does not fit an int.
            case Division:
                return intValue == 0 ? 0 : static_cast<int>(std::int64_t{base} / intValue);
        }
        // Reached by a calcuType outside the four operations, which leaves the value as it was.
        return base;
    }
};

struct EventCmd0x0A final : EventCmdBase {
    COMMAND(EventCmd0x0A, 806, "VariableClear")
    void Do() override { EventScenario::instance().ClearVariables(); }
};
struct EventCmd0x44 final : EventCmdBase {
    COMMAND(EventCmd0x44, 606, "BattleInitialize")
    void Do() override { EventScenario::instance().ClearVariables(); }
};

// Sets a trigger, which occurs once its variables are as they should be.
struct EventCmd834 final : RecordedCmd {
    COMMAND(EventCmd834, 834, "SetVariableTrigger", triggerIndex)
    int triggerIndex = 0;
    std::vector<int> trueVariable, falseVariable;
    // The two lists are not among the parameters named in COMMAND, so they are read here by hand.
    void ImportXmlData(const ScriptElement& script) override {
        ReadParameters(script);
        trueVariable = script.WholeNumbers("TrueVariable");
        falseVariable = script.WholeNumbers("FalseVariable");
    }
    void Do() override {
        // the command is recorded before the changes that the trigger sets off
        BattleRecorder::Manager::RecordEventExecution(*this);
        // This is the run that lets the trigger act. Applying again and undoing pass false, so
        // that they put the trigger in place without setting it off.
        Set(true);
    }
    void _Apply() override { Set(false); }
    void _Revert() override {
        EventScenario::instance().SetVariableTrigger(triggerIndex, m_before.Take(), false);
    }

private:
    void Set(bool doTrigger) {
        EventScenario& script = EventScenario::instance();
        // The trigger in place must be noted before it is replaced. Each Note here is matched by
        // one Take in _Revert.
        m_before.Note(script.GetVariableTrigger(triggerIndex));
        script.SetVariableTrigger(triggerIndex, EventScenario::MakeTrigger(trueVariable, falseVariable),
                                  doTrigger);
    }
    RunMemory<EventScenario::Trigger> m_before;
};

}  // namespace
