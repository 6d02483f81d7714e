/*
 * Runs small scripts of states, tweens, waits and calls that are written as the text of a
 * component in a template. Make reads such a template and puts a copy under the screen object,
 * whose listener records the calls in a shared string. Nothing clears that string between tests,
 * so a test must leave it empty. States are entered at the start, by events, by jumps, by name or
 * when a variable takes a given value.
 */
#include "engine/objects/template_machine.h"

#include <gtest/gtest.h>

#include "engine/objects/template.h"
#include "support/test_application.h"

using namespace engine;

namespace {

std::string heard;
std::string Heard() { return std::exchange(heard, {}); }

class Screen : public Component {
public:
    static void Describe(ComponentClass& type) {
        type.Operation("Opened", &Screen::Opened);
        type.Operation("Count", &Screen::Count);
    }
    void Opened() { heard += "opened "; }
    void Count(int value) { heard += std::to_string(value) + " "; }
};

class TemplateMachineTest : public testing::Test {
protected:
    // The template is released on return, while the copy belongs to the stage and lives on with
    // the machine inside it. The empty child Bg is there for scripts to animate.
    TemplateMachine& Make(std::string_view attributes, std::string_view text) {
        const auto original =
            app.templates().Read("<object><object name=\"Bg\"/><TemplateMachine " + std::string(attributes) +
                                     ">" + std::string(text) + "</TemplateMachine></object>",
                                 "test");
        return *app.stage().Instantiate(*original, &screen)->Get<TemplateMachine>();
    }

    TestApplication app;
    Object& screen = *app.stage().Create("screen");
    Screen& listener = *screen.Add<Screen>();
};

}  // namespace

TEST_F(TemplateMachineTest, RunsItsStepsInRealTime) {
    TemplateMachine& machine = Make("", R"(
        float Duration = 0.1        # comments are skipped
        bool "is Opened" = false
        on start
            tween Bg position from 0,100 to 0,0 in 0.1
            wait
            set "is Opened" = true
            call Opened
            wait Duration
            jump Leave
        on event Close
        state Leave
            call Count Duration
            hide Bg
            wait 0.1
            destroy
    )");
    // Game time stands still for the whole test, so progress shows that tweens and waits count
    // real time.
    app.time().scale = 0;
    Object& object = machine.object();
    Object& bg = *object.Find("Bg");
    // Replaces the declared 0.1 before the script begins. The wait now lasts 3 seconds, or 150
    // steps, which keeps the machine in its start state until the event arrives.
    EXPECT_TRUE(machine.Set("Duration", 3));
    EXPECT_FALSE(machine.Set("Size", 3)) << "only declared variables can be set";
    app.Step(1);
    EXPECT_EQ(bg.localPosition().y, 100);
    app.Step(4);
    EXPECT_GT(bg.localPosition().y, 0);
    EXPECT_FALSE(machine.Get<bool>("is Opened"));
    // Ten steps make 0.2 seconds: the tween of 0.1 has ended, and the steps behind its wait have
    // run.
    app.Step(5);
    EXPECT_EQ(bg.localPosition().y, 0);
    EXPECT_TRUE(machine.Get<bool>("is Opened"));
    EXPECT_EQ(machine.activeState(), "start");
    // An event without a state of its own changes nothing.
    machine.Send("Nothing");
    machine.Send("Close");
    EXPECT_EQ(machine.activeState(), "Close");
    // Close has no steps, so the machine runs on into Leave, the state written below it. The float
    // 3 reaches Count as an int.
    app.Step(1);
    EXPECT_EQ(Heard(), "opened 3 ");
    EXPECT_FALSE(bg.IsActive());
    const Ref<Object> ref = &object;
    app.Step(7);
    EXPECT_FALSE(ref);
}

TEST_F(TemplateMachineTest, FollowsItsVariables) {
    constexpr const char* text = R"(
        text State
        int Hits = 0
        on start
            call Count 0
        when State = Damage
            call Count 1
            set State = ""
        when State = Recover
            call Count 2
            set Hits = 5
        when Hits = 5
            call Count true
        state Round
            jump Round
    )";
    // Starts switched off so that a variable can be set before the first state is chosen.
    TemplateMachine& machine = Make("enabled=\"false\"", text);
    machine.Set("State", std::string("Damage"));
    machine.SetEnabled(true);
    app.Step(2);
    EXPECT_EQ(Heard(), "1 ") << "a value that was set early replaces the first one";
    // Counts as a new change because the Damage state overwrote the variable after its first run.
    machine.Set("State", std::string("Damage"));
    app.Step(1);
    // One change sets off the next: Recover calls 2 and sets Hits to 5, whose own state then calls
    // with true, which arrives as 1.
    machine.Set("State", std::string("Recover"));
    app.Step(1);
    EXPECT_EQ(Heard(), "1 2 1 ");
    // A state that waits for a value is named after that value.
    EXPECT_EQ(machine.activeState(), "5");

    EXPECT_TRUE(machine.HasState("Recover"));
    EXPECT_FALSE(machine.Enter("Sleep"));
    EXPECT_TRUE(machine.Enter("Round"));
    // The step has to return, so a state that jumps to itself must not go round endlessly within
    // one frame.
    app.Step(2);  // the state Round jumps to itself
    // Variables go back to their declared values and the script begins again at start, which is
    // the 0 heard below.
    machine.Reset();
    app.Step(1);
    EXPECT_EQ(Heard(), "0 ");
    EXPECT_EQ(machine.Get<int>("Hits"), 0);

    LogCapture log;
    // Four lines are reported: an unknown step, an undeclared variable, a colour where a number is
    // needed and a condition on an undeclared variable. The final wait is valid.
    Make("", "on start\nfly Bg\nset Speed = 1\ntween Bg alpha to red in 1\nwhen Mood = good\nwait 1");
    EXPECT_EQ(log.Count(LogLevel::warning), 4);
}

TEST_F(TemplateMachineTest, ReportsItsEndWithoutText) {
    // Without text the machine falls back on built-in behaviour: it is unfinished after 20 steps,
    // or 0.4 seconds, and by 0.6 it has made the callback and destroyed its object.
    TemplateMachine& machine = Make("callback=\"Opened\" selfEnding=\"true\"", "");
    const Ref<Object> object = &machine.object();
    app.Step(20);
    EXPECT_TRUE(machine.Has("isFinished"));
    EXPECT_FALSE(machine.Get<bool>("isFinished"));
    EXPECT_FALSE(machine.Has("Duration"));
    EXPECT_EQ(Heard(), "");
    app.Step(10);
    EXPECT_EQ(Heard(), "opened ");
    EXPECT_FALSE(object);
}

TEST_F(TemplateMachineTest, CompletesAtOnceWhenAsked) {
    app.time().showsAtOnce = true;
    TemplateMachine& machine = Make("", R"(
        on start
            tween Bg scale to 2,2 in 5
            wait
            wait 10
            call Opened
            jump start
    )");
    // One step covers the tween of 5 seconds and the wait of 10. The jump back to start must not
    // run the script again in the same step, so the call is heard once.
    app.Step(1);
    EXPECT_EQ(machine.object().Find("Bg")->localScale().x, 2);
    EXPECT_EQ(Heard(), "opened ");
    TemplateMachine& plain = Make("", "");
    app.Step(1);
    EXPECT_TRUE(plain.Get<bool>("is Opened"));
    // Empties the shared string for whichever test runs next.
    Heard();
}
