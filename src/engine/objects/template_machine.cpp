/*
 * Turns a script text into one flat list of steps, with rules that point at the step where each
 * state begins, and plays it for one object. The script stays as it was read; a machine itself
 * keeps just its values and its place in the steps. Set, Send and Enter run no steps: they move
 * that place through EnterRule, and OnLateUpdate then takes steps until one waits or ends the
 * list. Tweens that steps start bear a name of the machine's own, by which a bare wait tells
 * whether they still go on.
 */
#include "engine/objects/template_machine.h"

#include <charconv>

#include "engine/application.h"
#include "engine/drawing/tint.h"
#include "engine/log.h"
#include "engine/objects/tween.h"

namespace engine {

struct MachineStep {
    // The order is shared with `verbs` below and with the table of word counts in ReadStep, which
    // both go by the number of the verb. A new verb needs its place in all three.
    enum class Verb { wait, tween, play, show, hide, set, send, call, jump, disable, destroy, end };
    static constexpr std::initializer_list<std::string_view> verbs = {
        "wait", "tween", "play", "show", "hide", "set", "send", "call", "jump", "disable", "destroy", "end"};

    Verb verb;
    std::vector<std::string> words;  // the words after the verb; of a tween: child, property, seconds
    // `to` also holds the value of a set step, already in the variable's kind. An empty `from`
    // means that the tween starts from what the child shows.
    Value from = {}, to = {};        // of a tween
    EaseType ease = EaseType::linear;
};

struct MachineScript {
    struct Variable {
        std::string name;
        Value value;
    };
    // The trigger of a list of steps.
    struct Rule {
        enum class Kind { start, event, condition, state } kind;
        Name state;
        // Several rules may have the same index: they then lead to the same steps.
        std::size_t first;  // index of the rule's first step
        // The variable's index and the awaited value count for conditions only.
        std::size_t variable = 0;
        Value value = {};
    };

    std::vector<Variable> variables;
    std::vector<Rule> rules;
    std::vector<MachineStep> steps;

    // The first variable of that name wins; -1 when there is none.
    int Find(std::string_view variable) const {
        const auto found = std::ranges::find(variables, variable, &Variable::name);
        return found == variables.end() ? -1 : static_cast<int>(found - variables.begin());
    }
};

namespace {

using Verb = MachineStep::Verb;
using Rule = MachineScript::Rule;

// The values are set back to false at the start because they outlast a hidden object: only Reset
// clears them. Each spelling is a variable of its own, as names are compared letter by letter.
constexpr std::string_view defaultText = R"(
    bool isFinished = false
    bool isFinish = false
    bool IsFinish = false
    bool "is Opened" = false
    on start
        set isFinished = false
        set isFinish = false
        set IsFinish = false
        set "is Opened" = false
        wait 0.5
        set isFinished = true
        set isFinish = true
        set IsFinish = true
        set "is Opened" = true
)";

// Converts a value to the kind of another one.
Value Like(const Value& kind, const Value& value) {
    // Only the alternative that `kind` holds matters, not its content: a float variable that is
    // given an int keeps a float.
    return std::visit(
        [&](const auto& typed) -> Value { return ValueAs<std::remove_cvref_t<decltype(typed)>>(value); },
        kind);
}

// Reads a text as a value of the same kind.
bool ReadLike(Object& owner, std::string_view text, Value& value) {
    // The text goes into the alternative that `value` holds already, so callers put in a value of
    // the wanted kind first.
    return std::visit(
        [&](auto& typed) {
            using T = std::remove_cvref_t<decltype(typed)>;
            if constexpr (std::same_as<T, std::monostate> || std::same_as<T, Ref<Object>>) {
                return false;  // the script serves every copy of the template: it can't name objects
            } else {
                return ReadField(owner, text, typed);
            }
        },
        value);
}

std::optional<float> NumberIn(std::string_view text) {
    float number = 0;
    // The number must fill the whole text: "0.5" is one, "0.5s" and "Duration" are none, which
    // lets callers try a variable instead.
    const auto result = std::from_chars(text.data(), text.data() + text.size(), number);
    return result.ec == std::errc() && result.ptr == text.data() + text.size() ? std::optional(number)
                                                                               : std::nullopt;
}

// The words of a line: parted by blanks, except in quotes, up to a "#".
std::vector<std::string> WordsOf(std::string_view line) {
    std::vector<std::string> words;
    // The line `set "is Opened" = true # x` gives four words: set, is Opened, =, true. A "#"
    // counts only where a word would begin, so `Bg#1` stays whole.
    for (std::size_t i = 0;
         (i = line.find_first_not_of(" \t\r", i)) != std::string_view::npos && line[i] != '#';) {
        const bool isQuoted = line[i] == '"';
        if (isQuoted) ++i;
        // Without a closing quote the word goes on to the end of the line; two quotes in a row
        // give an empty word.
        const std::size_t end = std::min(line.find_first_of(isQuoted ? "\"" : " \t\r", i), line.size());
        words.emplace_back(line.substr(i, end - i));
        i = std::min(end + 1, line.size());
    }
    return words;
}

// Reads line by line in a single pass, with the words of the current line in m_words for all its
// methods. Conditions and set steps look their variable up at once, so it must be declared above
// them.
class ScriptReader {
public:
    explicit ScriptReader(Object& owner) : m_owner(owner) {}

    MachineScriptPtr Read(std::string_view text) {
        while (!text.empty()) {
            const std::size_t end = std::min(text.find('\n'), text.size());
            const std::string_view line = text.substr(0, end);
            m_words = WordsOf(line);
            // Each reader returns false for a line that isn't its own or has a bad value, and the
            // next one tries. The check for an empty line comes first because ReadStep takes the
            // first word unasked.
            if (!m_words.empty() && !ReadVariable() && !ReadRule() && !ReadStep())
                LogWarning(m_owner.name() + ": the machine can't read: " + std::string(line));
            text.remove_prefix(std::min(end + 1, text.size()));
        }
        // Stops the last list, and gives a rule at the very end of the text a step to point at.
        m_script->steps.push_back({Verb::end, {}});
        return m_script;
    }

private:
    // Whether the words are these; "*" stands for any.
    bool Are(std::initializer_list<std::string_view> pattern) const {
        // Both lengths must agree too, so a pattern also fixes the number of words.
        return std::ranges::equal(m_words, pattern,
                                  [](auto word, auto wanted) { return wanted == "*" || word == wanted; });
    }

    bool ReadVariable() {
        const std::pair<std::string_view, Value> kinds[] = {
            {"bool", false},    {"int", 0},         {"float", 0.f},           {"text", std::string()},
            {"vector", Vec3()}, {"color", Color()}, {"object", Ref<Object>()}};
        // The neutral value sets the kind and is the first value where the line gives none.
        // `object Target` is thus an empty reference, while `object Target = Bg` is refused, as
        // ReadLike reads no objects.
        for (const auto& [kind, neutral] : kinds) {
            const bool hasValue = Are({kind, "*", "=", "*"});
            if (!hasValue && !Are({kind, "*"})) continue;
            Value value = neutral;
            if (hasValue && !ReadLike(m_owner, m_words[3], value)) return false;
            m_script->variables.push_back({m_words[1], std::move(value)});
            return true;
        }
        return false;
    }

    bool ReadRule() {
        Rule rule{Rule::Kind::start, {}, 0};
        if (Are({"on", "start"})) {
            rule.state = "start";
        } else if (Are({"on", "event", "*"})) {
            rule.kind = Rule::Kind::event;
            rule.state = m_words[2];
        } else if (Are({"state", "*"})) {
            rule.kind = Rule::Kind::state;
            rule.state = m_words[1];
        } else if (Are({"when", "*", "=", "*"})) {
            const int variable = m_script->Find(m_words[1]);
            if (variable < 0) return false;
            rule.kind = Rule::Kind::condition;
            rule.variable = static_cast<std::size_t>(variable);
            // The declared value is copied for its kind alone; ReadLike overwrites it below. For a
            // float, `when Duration = 2.0` waits for the number 2 but names the state "2.0".
            rule.value = m_script->variables[rule.variable].value;
            rule.state = m_words[3];
            if (!ReadLike(m_owner, m_words[3], rule.value)) return false;
        } else {
            return false;
        }
        auto& steps = m_script->steps;
        // Rules without steps between them share those that follow.
        if (!m_script->rules.empty() && m_script->rules.back().first < steps.size())
            steps.push_back({Verb::end, {}});
        rule.first = steps.size();
        m_script->rules.push_back(std::move(rule));
        return true;
    }

    bool ReadStep() {
        const int verb = PlaceOf(m_words[0], MachineStep::verbs);
        // Steps before the first rule are refused, since nothing could lead to them.
        if (verb < 0 || m_script->rules.empty()) return false;
        MachineStep step{static_cast<Verb>(verb), {m_words.begin() + 1, m_words.end()}};
        // Tween and set bring their words into the short form first, three words and one, because
        // the counts below are those of that form.
        if (step.verb == Verb::tween && !ReadTween(step)) return false;
        if (step.verb == Verb::set && !(Are({"set", "*", "=", "*"}) && ReadSet(step))) return false;
        // How many words each kind of step may have.
        constexpr std::pair<std::size_t, std::size_t> counts[] = {
            {0, 1}, {3, 3}, {2, 2}, {1, 1}, {1, 1}, {1, 1}, {1, 2}, {1, 2}, {1, 1}, {0, 0}, {0, 0}, {0, 0}};
        // Run takes words by index without asking, and relies on these limits.
        const auto [least, most] = counts[verb];
        if (step.words.size() < least || step.words.size() > most) return false;
        m_script->steps.push_back(std::move(step));
        return true;
    }

    bool ReadSet(MachineStep& step) {
        const int variable = m_script->Find(step.words[0]);
        if (variable < 0) return false;
        step.to = m_script->variables[static_cast<std::size_t>(variable)].value;
        // A copy, because the next line drops the word that it comes from.
        const std::string text = step.words[2];
        step.words.resize(1);
        return ReadLike(m_owner, text, step.to);
    }

    // tween CHILD PROPERTY [from VALUE] to VALUE in SECONDS [EASE]
    bool ReadTween(MachineStep& step) {
        const std::pair<std::string_view, Value> properties[] = {
            {"position", Vec3()}, {"scale", Vec3()}, {"rotation", 0.f}, {"alpha", 0.f}, {"color", Color()}};
        // For `Bg alpha from 0 to 1 in 0.3 easeOutQuad`, `next` becomes 4, the place of "to", and
        // the nine words are next + 5, so the last is the ease. What is kept is Bg, alpha, 0.3.
        // Without "from", `next` stays 2 and six or seven words are right.
        const auto& words = step.words;
        if (words.size() < 6) return false;
        const auto property =
            std::ranges::find(properties, words[1], [](const auto& entry) { return entry.first; });
        if (property == std::end(properties)) return false;
        std::size_t next = 2;
        if (words[next] == "from") {
            step.from = property->second;
            if (!ReadLike(m_owner, words[3], step.from)) return false;
            next = 4;
        }
        step.to = property->second;
        // The number of words is tested first, which keeps the indexes after it within range.
        if (words.size() < next + 4 || words.size() > next + 5 || words[next] != "to" ||
            words[next + 2] != "in" || !ReadLike(m_owner, words[next + 1], step.to))
            return false;
        if (words.size() == next + 5 && !ReadField(m_owner, words[next + 4], step.ease)) return false;
        // The seconds stay a text, as they may name a variable whose value is known only when the
        // step runs. The list copies the strings before the assignment replaces what `words`
        // refers to.
        step.words = {words[0], words[1], words[next + 3]};
        return true;
    }

    Object& m_owner;
    std::shared_ptr<MachineScript> m_script = std::make_shared<MachineScript>();
    std::vector<std::string> m_words;
};

}  // namespace

bool ReadField(Object& owner, std::string_view text, MachineScriptPtr& script) {
    // Even an empty text gives a script, with just the closing end step, so the default text is
    // then not used.
    script = ScriptReader(owner).Read(text);
    return true;  // lines that can't be read have been told
}

void TemplateMachine::Describe(ComponentClass& type) {
    type.Field("text", &TemplateMachine::m_script);
    type.Field("callback", &TemplateMachine::m_callback);
    type.Field("selfEnding", &TemplateMachine::m_selfEnding);
    type.Operation("OnClick", &TemplateMachine::OnClick);
}
COMPONENT(TemplateMachine)

const MachineScript& TemplateMachine::Script() const {
    // Read at the first need and kept for the rest of the program; all machines without text share
    // it. The object serves only as the owner that reading asks for.
    static const MachineScriptPtr withoutText = [] {
        Object nobody("");
        return ScriptReader(nobody).Read(defaultText);
    }();
    return m_script ? *m_script : *withoutText;
}

// ---- Variables

const Value* TemplateMachine::Find(std::string_view variable) const {
    const int place = Script().Find(variable);
    if (place < 0) return nullptr;
    const auto index = static_cast<std::size_t>(place);
    // Until the first change the values are those of the script. The pointer is good only until
    // the values are filled or cleared, so it shouldn't be kept across Set or Reset.
    return m_values.empty() ? &Script().variables[index].value : &m_values[index];
}

bool TemplateMachine::Set(std::string_view variable, const Value& value) {
    const MachineScript& script = Script();
    const int place = script.Find(variable);
    if (place < 0) return false;
    // All values are copied at once, so that an index into the script's variables also fits
    // m_values.
    if (m_values.empty())
        for (const auto& declared : script.variables) m_values.push_back(declared.value);
    Value& current = m_values[static_cast<std::size_t>(place)];
    Value now = Like(current, value);
    // An equal value changes nothing and checks no condition: setting the same value again doesn't
    // start its state anew.
    if (now == current) return true;
    current = std::move(now);
    // While the machine is off the value is only stored; OnEnabled makes up for the check.
    if (IsActive()) CheckConditions(static_cast<std::size_t>(place));
    return true;
}

// Needs m_values to be filled. The first rule in the script's order that fits is entered, and
// later ones for the same value are passed over.
void TemplateMachine::CheckConditions(std::size_t variable) {
    const auto& rules = Script().rules;
    for (std::size_t i = 0; i < rules.size(); ++i) {
        if (rules[i].kind == Rule::Kind::condition && rules[i].variable == variable &&
            rules[i].value == m_values[variable])
            return EnterRule(i);
    }
}

// ---- States

void TemplateMachine::EnterRule(std::size_t rule) {
    // Nothing runs here, so this can be called from within a step: the loop in OnLateUpdate goes
    // on at the new place. A wait of the list that is left is dropped, while its tweens go on.
    m_state = Script().rules[rule].state;
    m_next = Script().rules[rule].first;
    m_isRunning = true;
    m_waitUntil = 0;
    m_waitsForTweens = false;
}

void TemplateMachine::Send(std::string_view event) {
    // An event isn't kept for later: one that comes while the machine is off, or that no rule
    // awaits, is lost.
    if (!IsActive()) return;
    const auto& rules = Script().rules;
    for (std::size_t i = 0; i < rules.size(); ++i)
        if (rules[i].kind == Rule::Kind::event && rules[i].state.text() == event) return EnterRule(i);
}

bool TemplateMachine::Enter(std::string_view state) {
    const auto& rules = Script().rules;
    for (std::size_t i = 0; i < rules.size(); ++i) {
        // The kind of rule doesn't matter, so `jump angry` also reaches the list of `when Mood =
        // angry`, and `jump start` that of "on start". Unlike Send, this also works while the
        // machine is off.
        if (rules[i].state.text() != state) continue;
        EnterRule(i);
        return true;
    }
    return false;
}

bool TemplateMachine::HasState(std::string_view state) const {
    return std::ranges::any_of(Script().rules, [&](const Rule& rule) { return rule.state.text() == state; });
}

void TemplateMachine::Reset() {
    m_values.clear();
    // A machine that is off begins again when it is next enabled.
    if (IsActive()) OnEnabled();
}

void TemplateMachine::OnEnabled() {
    // A script may have no "on start"; the list from the last showing would then go on where it
    // stood.
    m_isRunning = false;
    Enter("start");
    // Values that were set while the machine was off count now.
    for (std::size_t i = 0; i < m_values.size(); ++i)
        if (m_values[i] != Script().variables[i].value) CheckConditions(i);
}

// ---- Steps

bool TemplateMachine::IsWaiting() {
    if (Application::instance().time().sinceStart < m_waitUntil) return true;
    // Once no tween is left the flag stays false, so tweens started later don't bring the wait
    // back. Children are included because the steps mostly move them, not the object itself.
    m_waitsForTweens = m_waitsForTweens && Tween::CountByName(object(), m_tweenName.text(), true) > 0;
    return m_waitsForTweens;
}

void TemplateMachine::OnLateUpdate() {
    // Keeps the script alive should a step replace m_script, since Run holds a reference into it.
    const MachineScriptPtr held = m_script;
    const MachineScript& script = Script();
    // Steps that go round without a wait go round once a frame.
    for (std::size_t i = 0; i < script.steps.size() && m_isRunning && IsActive() && !IsWaiting(); ++i)
        Run(script.steps[m_next++]);
}

void TemplateMachine::Run(const MachineStep& step) {
    const auto& words = step.words;
    // Children are looked up at each step, so they may come and go; a step whose child isn't there
    // does nothing.
    const auto child = [&](std::size_t word) { return FindFrom(object(), words[word]); };
    const auto call = [&](std::string_view operation, const Value& argument) {
        if (Object* const offering = object().FindOffering(operation)) offering->Send(operation, argument);
    };
    const auto argument = [&]() -> Value {
        if (words.size() < 2) return {};
        // A variable comes before a number, and a number before true and false; what is left is
        // passed as text.
        if (const Value* const value = Find(words[1])) return *value;
        if (const auto number = NumberIn(words[1])) return *number;
        if (words[1] == "true" || words[1] == "false") return words[1] == "true";
        return words[1];
    };
    switch (step.verb) {
        case Verb::wait:
            // Skips both kinds of wait, so a whole list can run within one frame.
            if (Application::instance().time().showsAtOnce) break;
            m_waitsForTweens = words.empty();
            if (!words.empty()) m_waitUntil = Application::instance().time().sinceStart + Seconds(words[0]);
            break;
        case Verb::tween:
            if (Object* const moved = child(0)) Animate(step, *moved);
            break;
        case Verb::play:
            if (Object* const player = child(0)) player->Send("Play", words[1]);
            break;
        case Verb::show:
        case Verb::hide:
            if (Object* const shown = child(0)) shown->SetActive(step.verb == Verb::show);
            break;
        case Verb::set:
            // This may enter another state by a condition; the remaining steps of this list are
            // then left out.
            Set(words[0], step.to);
            break;
        case Verb::send: {
            Object* const receiver = words.size() > 1 ? child(1) : &object();
            // Without a child the event goes to this object's own machine.
            TemplateMachine* const machine = receiver ? receiver->Get<TemplateMachine>() : nullptr;
            if (machine) machine->Send(words[0]);
            break;
        }
        case Verb::call:
            call(words[0], argument());
            break;
        case Verb::jump:
            Enter(words[0]);
            break;
        case Verb::disable:
            SetEnabled(false);
            break;
        case Verb::destroy:
            object().Destroy();
            break;
        case Verb::end:
            // Cleared before the callback, so that a state which the callback enters isn't stopped
            // again.
            m_isRunning = false;
            // Only the default text goes on to `callback` and `selfEnding`; a script calls and
            // destroys by its own steps.
            if (m_script) break;
            if (!m_callback.empty()) call(m_callback, {});
            if (m_selfEnding) object().Destroy();
            break;
    }
}

float TemplateMachine::Seconds(std::string_view numberOrVariable) const {
    // A number wins over a variable, and an unknown name counts as 0 seconds.
    return NumberIn(numberOrVariable).value_or(Get<float>(numberOrVariable));
}

void TemplateMachine::Animate(const MachineStep& step, Object& child) {
    const std::string& property = step.words[1];
    const auto show = [&](const Value& value) {
        if (property == "position") child.SetLocalPosition(ValueAs<Vec3>(value));
        if (property == "scale") child.SetLocalScale(ValueAs<Vec2>(value));
        if (property == "rotation") child.SetLocalRotation(ValueAs<float>(value));
        if (property == "alpha") SetAlpha(child, ValueAs<float>(value));
        if (property == "color") SetColor(child, ValueAs<Color>(value), false);
    };
    if (Application::instance().time().showsAtOnce) return show(step.to);
    // Index 0 is the empty value, a tween without "from". The tween reads its start from the child
    // when it begins, so showing the value here is what makes it start there.
    if (step.from.index() != 0) show(step.from);

    // The closing bracket matters: CountByName compares beginnings, and "TemplateMachine(1" would
    // also fit machine 12.
    if (m_tweenName.IsEmpty()) m_tweenName = "TemplateMachine(" + std::to_string(object().id()) + ")";
    TweenSettings settings{.name = m_tweenName,
                           .time = Seconds(step.words[2]),
                           .easeType = step.ease,
                           .ignoreTimeScale = true,
                           .isLocal = true,
                           .includeChildren = false};
    if (property == "position") Tween::MoveTo(child, ValueAs<Vec3>(step.to), settings);
    if (property == "scale") Tween::ScaleTo(child, ValueAs<Vec2>(step.to), settings);
    if (property == "rotation") Tween::RotateTo(child, ValueAs<float>(step.to), settings);
    if (property == "alpha") Tween::AlphaTo(child, ValueAs<float>(step.to), settings);
    if (property == "color") Tween::ColorTo(child, ValueAs<Color>(step.to), settings);
}

}  // namespace engine
