// How commands of event scripts are written. What hangs below a command runs after it, unless it has failed.
// A command names its parameters, and says what it does:
//
//     // Turns are counted from 1.
//     struct EventCmd0x3F final : EventCondition {
//         COMMAND(EventCmd0x3F, 710, "CheckTurnCount", param, sign)
//         int param = 0;
//         EnumData::CompareSign sign = {};
//         bool Holds() override { return CheckCompare(runningBattle.currentTurn, param - 1, sign); }
//     };
//
// COMMAND registers the class for the id, gives it a name to speak of it, and reads those members from the
// elements of the same names, in whatever case: <Cmd ID="710"><Param>3</Param><Sign>2</Sign></Cmd>. Then, by
// what the command is:
//   - something that is done at once overrides Do
//   - something that takes time overrides Run, a routine; the script waits for its end
//   - a question is an EventCondition and overrides Holds
//   - what changes the battle beyond the effects that record themselves is a RecordedCmd and overrides _Apply
//     and _Revert: the battle's record does it again, or takes it back
// None of them says when it is done. One that can't be done calls Fail.
#pragma once

#include "engine/objects/routine.h"
#include "script/script_element.h"

class EventCmdBase : public engine::Living {
public:
    EventCmdBase() = default;
    EventCmdBase(const EventCmdBase&) = delete;
    virtual ~EventCmdBase() = default;

    // ---- Execution

    virtual void Do() {}
    virtual engine::Routine Run() {
        Do();
        co_return;
    }
    // replaces Run while the player hurries through the script
    virtual engine::Routine Skip() { return Run(); }

    // Whether the script ends after this command, because the game goes elsewhere.
    virtual bool EndsScript(bool /*isMain*/) const { return false; }

    virtual void _Apply() {}
    virtual void _Revert() {}
    // Repeats the command as a saved battle is loaded. True when the battle needs a frame before it goes on.
    virtual bool _ApplyOnLoading() {
        _Apply();
        return false;
    }

    // ---- Identity and parameters

    virtual int id() const { return 0; }
    virtual std::string ToString() const { return {}; }
    virtual void ReadParameters(const ScriptElement&) {}
    virtual void ImportXmlData(const ScriptElement& script) { ReadParameters(script); }

    // ---- The tree of commands

    EventCmdBase* parent = nullptr;
    std::vector<std::unique_ptr<EventCmdBase>> children;
    bool enable = true;  // false: the command is passed over with its children
    virtual bool CanBeDisabled() const { return true; }

    EventCmdBase& AddChild(std::unique_ptr<EventCmdBase> child);
    EventCmdBase* Seek(int offset) const;  // the sibling that many places on; none beyond the ends
    // A set-up command belongs to a route on which a town is defended: that of the RootCondition above it.
    virtual int GetRouteIndex() const { return parent ? parent->GetRouteIndex() : 0; }
    // Finds this command and all below it that are of a class, from the top down.
    template <class Command>
    void Find(std::vector<Command*>& found) {
        if (auto* const command = dynamic_cast<Command*>(this)) found.push_back(command);
        for (const auto& child : children) child->Find(found);
    }

    // ---- Progress

    bool isCompleted = false;
    bool isFailed = false;               // a completed command can have failed
    bool isFinished = false;             // the command's children have run too, or were left
    EventCmdBase* lastFailed = nullptr;  // the child that was the last to fail

    void InitStatus();  // resets the command and the whole tree below it
    // The next command to be run in this tree; this one itself when it is the next, or when nothing is left
    // below it.
    EventCmdBase& Next();
    // Marks the command as failed, which also ends the section around it.
    void Fail();

    // ---- The register of classes

    // Throws for an id that no command has.
    static std::unique_ptr<EventCmdBase> CreateCmd(int id);

protected:
    using Maker = std::unique_ptr<EventCmdBase> (*)();
    template <class Command>
    static int Register(int id) {
        return Register(id, []() -> std::unique_ptr<EventCmdBase> { return std::make_unique<Command>(); });
    }

private:
    // Throws for an id that is taken or too large: the game doesn't start then.
    static int Register(int id, Maker maker);

    static inline std::array<Maker, 1000> ms_makers = {};

    std::size_t m_next = 0;  // the place of the next child
};

#define COMMAND(Class, number, name, ...)                              \
    static inline const int ms_id = Register<Class>(number);           \
    int id() const override { return number; }                         \
    std::string ToString() const override { return #number ":" name; } \
    __VA_OPT__(void ReadParameters(const ScriptElement& script)        \
                   override { script.ReadAll(#__VA_ARGS__, __VA_ARGS__); })

struct EventCondition : EventCmdBase {
    virtual bool Holds() = 0;
    void Do() final {
        if (!Holds()) Fail();
    }
};

struct RecordedCmd : EventCmdBase {
    void Do() override;
};

// ---- The structure of a script

// A scene is played as a whole. Once closed it never comes again, unless the closing is undone.
class EventScene final : public EventCmdBase {
public:
    COMMAND(EventScene, 1, "Scene")
    bool CanBeDisabled() const override { return false; }

    bool isClosed() const { return m_isClosed; }
    void SetClosed(bool closed);  // the battle's record keeps the change
    void ApplyOrRevertSceneClose(bool closed) { m_isClosed = closed; }

private:
    bool m_isClosed = false;
};
using EventScenes = std::vector<std::shared_ptr<EventScene>>;

struct EventSection final : EventCmdBase {
    COMMAND(EventSection, 2, "Section")
    bool CanBeDisabled() const override { return false; }
};
