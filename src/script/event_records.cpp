/*
 * Turns the changes that event scripts make into actions that the battle's record can do again or
 * take back. The Record functions at the end build an action and hand it to the recorder; its
 * _Apply and _Revert later carry the change out in either direction. Actions hold indexes,
 * addresses and values instead of pointers and look up the script when they are used, so a record
 * needs the script it was made with.
 */
#include "script/event_records.h"

#include "battle/record/battle_recorder.h"
#include "player/missions/user_save_flags.h"
#include "player/my_user_data.h"
#include "script/event_scenario.h"

using BattleRecorder::Action;

namespace {

EventScenario& Script() { return EventScenario::instance(); }

class EventCmdExecution final : public Action {
public:
    explicit EventCmdExecution(EventScenario::Addr addr) : m_addr(std::move(addr)) {}
    RECORD(EventCmdExecution, 35, m_addr)
    bool NeedToRecord() const override { return true; }
    void _Apply() override { Command()._Apply(); }
    // Passed on separately from _Apply, because a command may do something else on loading and its
    // result tells whether the battle needs a frame.
    bool _ApplyOnLoading() override { return Command()._ApplyOnLoading(); }
    void _Revert() override { Command()._Revert(); }

private:
    // The command is looked up at each use, since the action may outlive the objects it was
    // recorded from. An address that leads nowhere ends in an error instead of a skipped step.
    EventCmdBase& Command() const {
        if (EventCmdBase* const command = Script().GetEvent(m_addr)) return *command;
        throw RecordError("the record names a command that the event script doesn't have");
    }
    EventScenario::Addr m_addr;
};

class EventSceneClosed final : public Action {
public:
    EventSceneClosed(int index, bool closed) : m_index(index), m_closed(closed) {}
    RECORD(EventSceneClosed, 33, m_index, m_closed)
    bool NeedToRecord() const override { return true; }
    void _Apply() override { Set(m_closed); }
    // The opposite state is the earlier one only because SetClosed records real changes alone.
    void _Revert() override { Set(!m_closed); }

private:
    void Set(bool closed) const {
        const EventScenes& scenes = Script().scenes();
        if (m_index < 0 || m_index >= static_cast<int>(scenes.size()))
            throw RecordError("the record names a scene that the event script doesn't have");
        // Goes past SetClosed on purpose: that would record the change once more while the record
        // is being played.
        scenes[static_cast<std::size_t>(m_index)]->ApplyOrRevertSceneClose(closed);
    }
    int m_index = 0;
    bool m_closed = false;
};

class EventMenuOnChange final : public Action {
public:
    explicit EventMenuOnChange(bool isMenuOn) : m_eventMenuOn(isMenuOn) {}
    RECORD(EventMenuOnChange, 34, m_eventMenuOn)
    bool NeedToRecord() const override { return true; }
    void _Apply() override { runningScript.isMenuOn = m_eventMenuOn; }
    // Keeps no earlier state, so the action must stand for a real switch: on after off, or off
    // after on.
    void _Revert() override { runningScript.isMenuOn = !m_eventMenuOn; }

private:
    bool m_eventMenuOn = false;
};

class EventVariableChange final : public Action {
public:
    EventVariableChange(int index, int value, int prevValue)
        : m_index(index), m_value(value), m_prevValue(prevValue) {}
    RECORD(EventVariableChange, 32, m_index, m_value, m_prevValue)
    bool NeedToRecord() const override { return true; }
    void _Apply() override { Script().ApplyOrRevertVariable(m_index, m_value); }
    // The old value can't be worked out from the new one, so both are kept: for a change from 3 to
    // 5, _Apply sets 5 and _Revert sets 3.
    void _Revert() override { Script().ApplyOrRevertVariable(m_index, m_prevValue); }

private:
    int m_index = 0, m_value = 0, m_prevValue = 0;
};

// A decision that the server keeps, and hears of at the end of the battle.
class SaveFlagChange final : public Action {
public:
    SaveFlagChange(int flagId, int value, int before) : m_flagId(flagId), m_value(value), m_before(before) {}
    RECORD(SaveFlagChange, 76, m_flagId, m_value, m_before)
    bool NeedToRecord() const override { return true; }
    void _Apply() override { Mine().saveflags->RegisterSaveFlag(m_flagId, m_value); }
    void _Revert() override {
        // A flag that had no decision before is removed again; writing the marker as a value would
        // make it look decided.
        if (m_before == BattleRecorder::Manager::undecided)
            Mine().saveflags->UnregisterSaveFlag(m_flagId);
        else
            Mine().saveflags->RegisterSaveFlag(m_flagId, m_before);
    }

private:
    int m_flagId = 0, m_value = 0, m_before = 0;
};

class EventTriggerOccured final : public Action {
public:
    explicit EventTriggerOccured(int index) : m_index(index) {}
    RECORD(EventTriggerOccured, 59, m_index)
    bool NeedToRecord() const override { return true; }
    void _Apply() override { Script()._OccurTrigger(m_index); }
    void _Revert() override { Script()._CancelTrigger(m_index); }

private:
    int m_index = 0;
};

template <class Change>
void Record(auto&&... values) {
    BattleRecorder::Manager::Record(std::make_shared<Change>(std::move(values)...));
}

// The place of the command's scene in the leading script; -1 for commands of other scripts.
int IndexOf(const EventCmdBase& command) {
    // The topmost ancestor of a command is its scene, which is then compared by address with the
    // scenes of the leading script.
    const EventCmdBase* top = &command;
    while (top->parent) top = top->parent;
    const EventScenes& scenes = Script().scenes();
    const auto found = std::ranges::find(scenes, top, &std::shared_ptr<EventScene>::get);
    return found == scenes.end() ? -1 : static_cast<int>(found - scenes.begin());
}

}  // namespace

namespace BattleRecorder::Manager {

void RecordEventExecution(const EventCmdBase& command) {
    // Commands of other scripts are left out, as their place couldn't be found again. The leading
    // colons are needed because a plain Record would find the recorder's own function in this
    // namespace first.
    if (IndexOf(command) >= 0) ::Record<EventCmdExecution>(EventScenario::GetAddr(command));
}
void RecordEventSceneClose(const EventScene& scene, bool closed) {
    // Index 0 is a valid scene; only -1 means that there is nothing to record.
    if (const int index = IndexOf(scene); index >= 0) ::Record<EventSceneClosed>(index, closed);
}
void RecordEventMenuOnChange(bool isMenuOn) { ::Record<EventMenuOnChange>(isMenuOn); }
void RecordEventVariableChange(int index, int value, int prevValue) {
    ::Record<EventVariableChange>(index, value, prevValue);
}
void RecordSaveFlagChange(int flagId, int value, int before) {
    ::Record<SaveFlagChange>(flagId, value, before);
}
void RecordEventTriggerOccured(int index) { ::Record<EventTriggerOccured>(index); }

}  // namespace BattleRecorder::Manager
