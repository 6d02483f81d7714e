// A small state machine that stands in a template and moves what the template shows:
//
//     <TemplateMachine>
//         bool "is Opened" = false            # also int, float, text, vector, color and object
//         float Duration = 2
//         text Mood
//
//         on start                            # whenever the object is shown
//             tween Bg alpha from 0 to 1 in 0.3 easeOutQuad
//             wait                            # until what was started is over
//             set "is Opened" = true
//             wait Duration                   # seconds, of a variable or a number
//             jump Leave
//         when Mood = angry                   # as soon as the variable has that value
//             play Face Angry
//         on event Close
//         state Leave                         # both lead here
//             tween Bg position to 0,-80 in 0.2
//             wait
//             call OnClosed                   # of the nearest object upwards that offers it
//             destroy                         # the object
//     </TemplateMachine>
//
// Further steps: show CHILD, hide CHILD, send EVENT [CHILD], disable (the machine), end. "." is the object
// itself, names with blanks stand in quotes. One list of steps runs at a time: whatever leads to another ends
// it. Each is a state, named after its event, its value or "start". Time is real time: screens go on while
// the game stands still; no step takes any while Time::showsAtOnce is set.
//
// Without text, "isFinished" and "is Opened" turn true after half a second; then the operation `callback` is
// called and, with `selfEnding`, the object destroyed.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/object.h"

namespace engine {

struct MachineScript;
using MachineScriptPtr = std::shared_ptr<const MachineScript>;
bool ReadField(Object& owner, std::string_view text, MachineScriptPtr& script);

class TemplateMachine : public Component {
public:
    static void Describe(ComponentClass& type);

    // Code waits only for variables that a machine has.
    bool Has(std::string_view variable) const { return Find(variable) != nullptr; }
    template <class T>
    T Get(std::string_view variable) const {
        const Value* const value = Find(variable);
        return value ? ValueAs<T>(*value) : T();
    }
    // Keeps the variable's type; false when there is no such variable.
    bool Set(std::string_view variable, const Value& value);

    void Send(std::string_view event);
    void OnClick() { Send("click"); }  // also called by a tap on the object

    // Goes straight into a state; false when there is none of that name.
    bool Enter(std::string_view state);
    bool HasState(std::string_view state) const;
    const std::string& activeState() const { return m_state.text(); }
    void Reset();  // to the first values and "on start"

    void OnEnabled() final;
    void OnLateUpdate() final;

private:
    const MachineScript& Script() const;
    const Value* Find(std::string_view variable) const;
    void EnterRule(std::size_t rule);
    void CheckConditions(std::size_t variable);
    void Run(const struct MachineStep& step);
    void Animate(const struct MachineStep& step, Object& child);
    float Seconds(std::string_view numberOrVariable) const;
    bool IsWaiting();

    MachineScriptPtr m_script;
    std::string m_callback;
    bool m_selfEnding = false;

    std::vector<Value> m_values;  // in the order of the script's variables; empty before the first change
    Name m_state;
    std::size_t m_next = 0;  // index of the next step
    bool m_isRunning = false;
    double m_waitUntil = 0;  // real time
    bool m_waitsForTweens = false;
    Name m_tweenName;
};

}  // namespace engine
