// The memory of event scripts, and values that commands leave for each other.

#include "battle/units/unit_data.h"
#include "core/battle/running_battle.h"
#include "script/event_records.h"
#include "script/event_scenario.h"

namespace Recorder = BattleRecorder::Manager;

// ---- Numbers

static bool IsVariable(int index) { return index >= 0 && index < EventScenario::maxLocalVarCount; }

int EventScenario::GetVariable(int index) const {
    return IsVariable(index) ? m_localVariables[static_cast<std::size_t>(index)] : 0;
}
// The bare write: nothing is recorded and no trigger is checked. SetVariable and ClearVariables
// build on it.
void EventScenario::ApplyOrRevertVariable(int index, int value) {
    if (IsVariable(index)) m_localVariables[static_cast<std::size_t>(index)] = value;
}
void EventScenario::SetVariable(int index, int value) {
    const int before = GetVariable(index);
    // Writing the value that is already there does nothing, so it can't set off a trigger again.
    if (!IsVariable(index) || value == before) return;
    Recorder::RecordEventVariableChange(index, value, before);
    ApplyOrRevertVariable(index, value);
    // Runs after the write, as Check must see the new value. A trigger on variable 3 being 1 and 5
    // being 0 occurs when 3 turns to 1 while 5 is 0; a change of variable 7 leaves it alone. It
    // occurs again if 3 goes back to 0 and then to 1.
    for (const auto& [each, trigger] : m_triggers)
        if (trigger && trigger->variables.ContainsKey(index) && trigger->Check(m_localVariables))
            OccurTrigger(each);
}

void EventScenario::ClearVariables() {
    for (int index = 0; index < maxLocalVarCount; ++index) {
        const int before = GetVariable(index);
        // Variables that are 0 already are passed over, so the record holds only real changes.
        if (before == 0) continue;
        Recorder::RecordEventVariableChange(index, 0, before);
        ApplyOrRevertVariable(index, 0);
    }
}

// ---- Triggers

bool EventScenario::VariableTrigger::Check(const std::vector<int>& values) const {
    // An index out of range makes the trigger impossible to fulfil. A trigger without variables is
    // fulfilled at all times, but SetVariable never reaches it.
    for (const auto& [index, value] : variables)
        if (!IsVariable(index) || values[static_cast<std::size_t>(index)] != value) return false;
    return true;
}

EventScenario::VariableTrigger EventScenario::MakeTrigger(const std::vector<int>& trueVariables,
                                                          const std::vector<int>& falseVariables) {
    VariableTrigger trigger;
    for (const int index : trueVariables) trigger.variables[index] = 1;
    // Written last, so an index in both lists must be 0.
    for (const int index : falseVariables) trigger.variables[index] = 0;
    return trigger;
}
void EventScenario::SetVariableTrigger(int index, Trigger trigger, bool doTrigger) {
    // The turns counted so far go with the old trigger. An empty one switches the index off.
    m_triggers[index] = std::move(trigger);
    if (doTrigger && m_triggers[index] && m_triggers[index]->Check(m_localVariables)) OccurTrigger(index);
}

void EventScenario::OccurTrigger(int index) {
    _OccurTrigger(index);
    Recorder::RecordEventTriggerOccured(index);
}
// Counts the occurrence without recording it; OccurTrigger does both.
void EventScenario::_OccurTrigger(int index) {
    Trigger* const trigger = m_triggers.Find(index);
    // currentTurn counts from 0 and the list from 1, so turn 0 is kept as 1. Below 0 nothing is
    // counted.
    if (trigger && *trigger && runningBattle.currentTurn >= 0)
        (*trigger)->triggeredTurns.push_back(runningBattle.currentTurn + 1);
}
// Takes back the latest occurrence: turns 2 and 5 become 2 alone.
void EventScenario::_CancelTrigger(int index) {
    Trigger* const trigger = m_triggers.Find(index);
    if (trigger && *trigger && !(*trigger)->triggeredTurns.empty()) (*trigger)->triggeredTurns.pop_back();
}

int EventScenario::GetTriggeredCount(int index) const {
    const Trigger* const trigger = m_triggers.Find(index);
    return trigger && *trigger ? static_cast<int>((*trigger)->triggeredTurns.size()) : 0;
}
int EventScenario::GetTriggeredFirstTurn(int index) const {
    // IsTriggered has made sure that the trigger exists and has a turn, so neither access can
    // fail.
    return IsTriggered(index) ? (*m_triggers.Find(index))->triggeredTurns[0] : -1;
}

// ---- State that commands share

void EventScenario::SetMenuOn(bool on) {
    // Only a real switch is recorded, so callers may set the same state repeatedly.
    if (std::exchange(runningScript.isMenuOn, on) != on) Recorder::RecordEventMenuOnChange(on);
}

EventCmdBase* EventScenario::GetOngoingCmd(const UnitData& unit) const {
    const auto found = m_ongoingCommands.find(&unit);
    return found == m_ongoingCommands.end() ? nullptr : found->second.get();
}
void EventScenario::SetOnGoingCmd(const UnitData& unit, EventCmdBase& command) {
    if (!GetOngoingCmd(unit)) m_ongoingCommands[&unit] = &command;
}
void EventScenario::RemoveOngoingCmd(const UnitData& unit, const EventCmdBase& command) {
    // Only the command that was entered can remove itself. One that came later and was turned down
    // by SetOnGoingCmd leaves the first in place.
    if (GetOngoingCmd(unit) == &command) m_ongoingCommands.erase(&unit);
}

void EventScenario::DeleteGainedReward(int id, int saveFlag) {
    const auto found = std::ranges::find_if(gainedRewards, [=](const RewardItemInfo& reward) {
        // Amount and set aren't compared, so of several equal gifts the earliest goes.
        return reward.id == id && reward.saveFlag == saveFlag;
    });
    if (found != gainedRewards.end()) gainedRewards.erase(found);
}
std::string EventScenario::SerializeGainedRewards() const {
    // Keeps the order in which the rewards were gained; without any the text is an empty array.
    json::array list;
    for (const RewardItemInfo& reward : gainedRewards)
        list.push_back(json::object{{"item_id", reward.id},
                                    {"amount", reward.amount},
                                    {"save_flag", reward.saveFlag},
                                    {"set_id", reward.setId}});
    return json::serialize(list);
}

// ---- Addresses of commands

EventScenario::Addr EventScenario::GetAddr(const EventCmdBase& command) {
    Addr addr;
    // Climbs until a command has no parent. The third child of a scene's second child gives 2, 1,
    // and the scene itself an empty address. Which scene it was isn't kept.
    for (const EventCmdBase* each = &command; each->parent; each = each->parent) {
        const auto& siblings = each->parent->children;
        const auto place = std::ranges::find(siblings, each, &std::unique_ptr<EventCmdBase>::get);
        addr.push_back(static_cast<std::int16_t>(place - siblings.begin()));
    }
    return addr;
}
EventCmdBase* EventScenario::GetEvent(const Addr& addr) const {
    EventCmdBase* command = NextScene(main.scenes);
    // Read from the back, since the topmost index was added last: 2, 1 goes to child 1 and then to
    // its child 2. An index that doesn't fit ends the search with null, and an empty address gives
    // the scene.
    for (auto place = addr.rbegin(); command && place != addr.rend(); ++place)
        command = *place >= 0 && *place < static_cast<int>(command->children.size())
                      ? command->children[static_cast<std::size_t>(*place)].get()
                      : nullptr;
    return command;
}
