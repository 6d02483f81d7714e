// Tweens: places, scales, colours and plain values that change over time.
//
//     Tween::MoveTo(popup, Vec2{0, 150}, {.time = 0.3f, .easeType = EaseType::easeInQuad, .isLocal = true});
//     Tween::ValueTo(object(), 100, 0, {.name = "gauge", .delay = 0.2f, .onUpdate = {this, &Gauge::Show}});
//
// A tween belongs to the object that it runs on and ends, without a word, when that is gone or inactive.
// Tweens are stepped in the order of their starts. Their calls may start and stop any, themselves included.
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/objects/callback.h"
#include "engine/objects/ease.h"
#include "engine/objects/object.h"

namespace engine {

enum class LoopType { none, loop, pingPong };
bool ReadField(Object& owner, std::string_view text, LoopType& value);  // by name

// Whom a tween tells of its start, its values and its end:
//     {this, &Gauge::Show}         an operation or lambda of something Living, with the value or without
//     "OnGaugeUpdated"             every operation of that name on the tween's object
//     {unit, "OnStep", stepIndex}  … or on another one, here with an argument in place of the tween's value
class TweenCall {
public:
    TweenCall() = default;
    TweenCall(const char* operation, Value argument = {})
        : m_operation(operation), m_argument(std::move(argument)) {}
    TweenCall(Object* target, std::string_view operation, Value argument = {})
        : m_target(target), m_operation(operation), m_argument(std::move(argument)), m_hasTarget(true) {}
    template <std::derived_from<Living> T, class Call>
    requires(!std::convertible_to<Call, std::string_view>) TweenCall(T* owner, Call call, Value argument = {})
        : m_callback(owner,
                     [=](const Value& value) {
                         if constexpr (std::invocable<Call>) {
                             call();
                         } else if constexpr (std::invocable<Call, T&>) {
                             std::invoke(call, *owner);
                         } else if constexpr (std::invocable<Call, T&, Any>) {
                             std::invoke(call, *owner, Any{value});
                         } else {
                             call(Any{value});
                         }
                     }),
          m_argument(std::move(argument)) {}

    void operator()(Object& tweened, const Value& value) const;

private:
    // An argument that becomes whatever the called operation takes.
    struct Any {
        const Value& value;
        template <class T>
        operator T() const {
            return ValueAs<T>(value);
        }
    };

    Callback<void(const Value&)> m_callback;
    Ref<Object> m_target;
    Name m_operation;
    Value m_argument;
    bool m_hasTarget = false;
};

struct TweenSettings {
    Name name = {};  // by which it can be stopped and counted
    float time = 1;
    float speed = 0;                        // units a second; when set, the time follows from the way
    float delay = 0;                        // counted in game time, always
    std::optional<EaseType> easeType = {};  // values and colours: linear, all else: easeOutExpo
    LoopType loopType = LoopType::none;     // each turn waits the delay and tells its start and end
    bool ignoreTimeScale = false;
    bool isLocal = false;         // MoveTo, ShakePosition: relative to the parent
    bool inWorldAxes = false;     // MoveBy: not along the object's own
    bool includeChildren = true;  // for ColorTo
    TweenCall onStart = {}, onUpdate = {}, onComplete = {};
};

// Selects tweens: all, an object's, or those of a type as well, which is the beginning of "value", "moveTo",
// "moveBy", "scale", "rotate", "shake", "color" or "alpha", whatever its letter case.
struct TweenFilter {
    TweenFilter(std::string_view type = {}) : type(type) {}
    TweenFilter(const Object& target, std::string_view type = {}, bool includeChildren = false)
        : target(&target), type(type), includeChildren(includeChildren) {}

    const Object* target = nullptr;
    std::string_view type;
    bool includeChildren = false;
};

class Tween {
public:
    // From and to are numbers, points, colours or rectangles, both the same; otherwise nothing starts.
    static void ValueTo(Object& target, Value from, Value to, TweenSettings settings);

    // The tweens below start from the state at the end of their delay. A new tween replaces running ones of
    // its kind on the object.
    static void MoveTo(Object& target, Vec2 place, TweenSettings settings = {});  // z stays as it is
    static void MoveTo(Object& target, Vec3 place, TweenSettings settings = {});
    static void MoveBy(Object& target, Vec3 way, TweenSettings settings = {});
    static void ScaleTo(Object& target, Vec2 scale, TweenSettings settings = {});
    static void RotateTo(Object& target, float degrees, TweenSettings settings = {});
    static void ShakePosition(Object& target, Vec3 amount, TweenSettings settings = {});
    static void ColorTo(Object& target, Color color, TweenSettings settings = {});
    static void AlphaTo(Object& target, float alpha, TweenSettings settings = {});

    static void Stop(const TweenFilter& which = {});
    static void Pause(const TweenFilter& which = {});
    static void Resume(const TweenFilter& which = {});
    static int Count(const TweenFilter& which = {});
    static void StopByName(std::string_view name);
    static void StopByName(const Object& target, std::string_view name, bool includeChildren = false);
    // Counts tweens whose names begin with `name`, whatever their letter case.
    static int CountByName(const Object& target, std::string_view name, bool includeChildren = false);
};

// The tweens of an application.
class Tweens {
public:
    Tweens();
    ~Tweens();
    void Step();

private:
    friend class Tween;
    enum class Kind { value, moveTo, moveBy, scale, rotate, shake, color, alpha };
    struct Running;
    static Running& Add(Kind kind, Object& target, Value to, TweenSettings settings);
    template <class Call>
    static void ForEach(const TweenFilter& which, Call&& call);

    std::vector<std::unique_ptr<Running>> m_all;
};

}  // namespace engine
