/*
 * Keeps the application's tweens in one list and moves them on once per Tweens::Step. The Tween
 * functions that start one only add it; it reads its start values later, when its delay is over
 * and it becomes active. From then on each step applies the current value, calls onUpdate and lets
 * time pass, until Complete ends it or begins another round. Callbacks may start or stop tweens in
 * the middle of a pass, so stopping just sets isOver and the list is cleared at the end of the
 * pass.
 */
#include "engine/objects/tween.h"

#include <random>

#include "engine/application.h"
#include "engine/drawing/tint.h"

namespace engine {
namespace {

// Indexed by Kind, so the order must be that of the enum. Filters compare beginnings: "move" means
// both moveTo and moveBy.
constexpr std::string_view kindNames[] = {"value",  "moveTo", "moveBy", "scale",
                                          "rotate", "shake",  "color",  "alpha"};

bool BeginsWith(std::string_view name, std::string_view begin) {
    return SameLetters(name.substr(0, begin.size()), begin);
}

Value Between(const Value& from, const Value& to, float share) {
    // The end value is returned as it is, without rounding. Below that, both values must be of one
    // kind, or std::get throws; a kind that can't be blended gives an empty value, which ValueTo
    // uses as its test.
    if (share == 1) return to;
    return std::visit(
        [&](const auto& start) -> Value {
            using T = std::remove_cvref_t<decltype(start)>;
            if constexpr (std::same_as<T, float> || std::same_as<T, Vec3> || std::same_as<T, Color> ||
                          std::same_as<T, Rect>) {
                return Lerp(start, std::get<T>(to), share);
            } else {
                return {};
            }
        },
        from);
}

float Distance(const Value& from, const Value& to) {
    // Places are measured along the straight line: from (0,0,0) to (3,4,0) is 5, which at a speed
    // of 10 takes 0.5 seconds.
    if (const Vec3* start = std::get_if<Vec3>(&from)) return (std::get<Vec3>(to) - *start).Length();
    return std::abs(ValueAs<float>(to) - ValueAs<float>(from));
}

float Shaken(float amount) {
    static std::minstd_rand random;  // a show: the game's own draws stay as they are
    return std::uniform_real_distribution<float>(-1, 1)(random) * amount;
}

}  // namespace

void TweenCall::operator()(Object& tweened, const Value& value) const {
    // An argument given with the call replaces the tween's value.
    const Value& argument = std::holds_alternative<std::monostate>(m_argument) ? value : m_argument;
    if (m_callback) {
        Guard("tween", [&] { m_callback(argument); });
    } else if (!m_operation.IsEmpty()) {
        // If a target was named but is gone, nothing is sent; the tweened object isn't taken in
        // its stead.
        if (Object* const target = m_hasTarget ? m_target.get() : &tweened)
            target->Send(m_operation.text(), argument);
    }
}

struct Tweens::Running {
    enum class State { registered, delayed, active };

    Running(Kind kind, Object& target, Value to, TweenSettings given)
        : kind(kind), target(&target), settings(std::move(given)), to(std::move(to)) {
        // Without a given ease, values, colours and alpha run evenly, while movements slow down
        // towards their end.
        const bool isPlain = kind == Kind::value || kind == Kind::color || kind == Kind::alpha;
        ease = settings.easeType.value_or(isPlain ? EaseType::linear : EaseType::easeOutExpo);
    }

    void Step(Tweens& all);
    void Start(Tweens& all);
    void Prepare(Object& object);
    void Apply(Object& object);
    void Advance();
    void Complete(Object& object);

    Kind kind;
    Ref<Object> target;
    TweenSettings settings;
    EaseType ease;
    // For colours and alpha `from` stays empty, as each tint has its own start. `now` is the value
    // applied last, which moveBy needs for its next difference.
    Value from, to, now;
    std::vector<std::pair<Tint, Value>> tints;  // with the colours that they had at the start
    State state = State::registered;
    float delayLeft = 0;
    float runningTime = 0;
    float share = 0;  // of the time that has passed, or that is left on the way back
    bool isBackwards = false;
    bool isPaused = false;
    bool hasLooped = false;
    bool isOver = false;
};

void Tweens::Running::Step(Tweens& all) {
    // An object that is gone or inactive ends its tween without onComplete.
    if (!target || !target->IsActive()) {
        isOver = true;
        return;
    }
    if (isPaused) return;
    // This step only sets the delay up; it runs from the next one. Each further round passes here
    // again, so the delay is repeated.
    if (state == State::registered && settings.delay > 0) {
        state = State::delayed;
        delayLeft = settings.delay;
        return;
    }
    if (state == State::delayed && (delayLeft -= Application::instance().time().delta) > 0) return;
    if (state != State::active) Start(all);
    // onStart may have stopped the tween or destroyed its target.
    if (isOver || !target) return;

    // The share is tested before it is applied, so the end comes one step after the time is up.
    // With a time of 1 and steps of 0.5, the first applies 0, the second 0.5 and the third
    // completes.
    if (isBackwards ? share <= 0 : share >= 1) return Complete(*target);
    Apply(*target);
    settings.onUpdate(*target, now);
    Advance();
}

void Tweens::Running::Start(Tweens& all) {
    state = State::active;
    // Called before Prepare, so a callback can still place the object where the tween shall start.
    settings.onStart(*target, {});
    // Later rounds keep the start values of the first.
    if (hasLooped || isOver || !target) return;
    if (kind != Kind::value) {
        // A newer tween takes over from an active one of the same kind on the same object, which
        // ends without onComplete. This happens only now, so the old one goes on during the new
        // one's delay. Value tweens may run side by side.
        for (const auto& other : all.m_all) {
            if (other.get() != this && other->kind == kind && other->state == State::active &&
                other->target == target)
                other->isOver = true;
        }
    }
    Prepare(*target);
    // Must follow Prepare, which finds the start that the distance is measured from.
    if (settings.speed > 0) settings.time = Distance(from, to) / settings.speed;
}

void Tweens::Running::Prepare(Object& object) {
    const Vec3 place = settings.isLocal ? object.localPosition() : object.position();
    switch (kind) {
        case Kind::value:
            break;
        case Kind::moveTo:
            from = place;
            // NaN is the mark of a two-dimensional MoveTo: the object keeps its depth.
            if (std::isnan(std::get<Vec3>(to).z)) std::get<Vec3>(to).z = place.z;
            break;
        case Kind::moveBy: {
            Vec3& way = std::get<Vec3>(to);
            // The way is turned into world axes without their scale. With an x axis of (0,2), a
            // way of (10,0) becomes (0,10). An axis of length 0 stays as it is, to avoid a
            // division by 0.
            if (!settings.inWorldAxes) {
                const auto unit = [](Vec2 axis) { return axis.Length() > 0 ? axis / axis.Length() : axis; };
                const Placement& axes = object.placement();
                way = Vec3(unit(axes.xAxis) * way.x + unit(axes.yAxis) * way.y, way.z);
            }
            // `now` must hold a Vec3 before the first Apply, which subtracts it from the next
            // value.
            from = now = Vec3();
            break;
        }
        case Kind::scale:
            from = Vec3(object.localScale());
            break;
        case Kind::rotate:
            from = object.localRotation();
            break;
        case Kind::shake:
            from = place;
            break;
        case Kind::color:
        case Kind::alpha: {
            std::vector<Tint> found;
            if (kind == Kind::color) {
                Tint::CollectColors(found, object, settings.includeChildren);
            } else {
                Tint::CollectAlphas(found, object);
            }
            for (const Tint& tint : found) tints.emplace_back(tint, tint.value());
            break;
        }
    }
}

void Tweens::Running::Apply(Object& object) {
    // At the end the ease isn't asked, so the target value is met exactly whatever the curve gives
    // there.
    const float way = share == 1 ? 1 : Ease(ease, share);
    const auto place = [&](Vec3 position) {
        if (settings.isLocal) {
            object.SetLocalPosition(position);
        } else {
            object.SetPosition(position);
        }
    };
    if (kind == Kind::color || kind == Kind::alpha) {
        // Every tint goes from its own start to the common end; `now` is left with the value of
        // the last one.
        for (const auto& [tint, start] : tints) tint.Set(now = Between(start, to, way));
    } else if (kind == Kind::shake) {
        // The shaking fades: an amount of 10 is 7.5 at a share of 0.25. At 1 it is 0, which puts
        // the object back in its place.
        const Vec3 amount = std::get<Vec3>(to) * (1 - share);
        place(std::get<Vec3>(from) + Vec3(Shaken(amount.x), Shaken(amount.y), Shaken(amount.z)));
    } else {
        const Value before = std::exchange(now, Between(from, to, way));
        switch (kind) {
            case Kind::moveTo:
                place(std::get<Vec3>(now));
                break;
            case Kind::moveBy:
                // Only the difference since the last step is added, so other movements of the
                // object are kept. If `now` goes from 25 to 50, the object moves by 25.
                object.SetPosition(object.position() + (std::get<Vec3>(now) - std::get<Vec3>(before)));
                break;
            case Kind::scale:
                object.SetLocalScale(ValueAs<Vec2>(now));
                break;
            case Kind::rotate:
                object.SetLocalRotation(std::get<float>(now));
                break;
            default:
                break;
        }
    }
}

void Tweens::Running::Advance() {
    const Time& time = Application::instance().time();
    runningTime += settings.ignoreTimeScale ? time.unscaledDelta : time.delta;
    // Very short times, 0 among them, are over after one step, which also avoids dividing by 0.
    const float passed = settings.time < 0.015f ? 1 : runningTime / settings.time;
    share = isBackwards ? 1 - passed : passed;
}

void Tweens::Running::Complete(Object& object) {
    // The share may have gone beyond its range in Advance; this sets it to the exact end.
    share = isBackwards ? 0 : 1;
    Apply(object);
    if (kind == Kind::value) settings.onUpdate(object, now);
    if (isOver || !target) return;
    // The next step goes through delay and onStart again if the tween loops.
    state = State::registered;
    settings.onComplete(object, {});
    // Set after onComplete, so a count made within that call still includes this tween.
    if (settings.loopType == LoopType::none) isOver = true;
    if (isOver || !target) return;
    runningTime = 0;
    hasLooped = true;
    if (settings.loopType == LoopType::pingPong) {
        // The share stays at the end just reached and runs back from there; the other loop jumps
        // to the start at once.
        isBackwards = !isBackwards;
    } else {
        share = 0;
        Apply(object);
    }
}

Tweens::Tweens() = default;
Tweens::~Tweens() = default;

Tweens::Running& Tweens::Add(Kind kind, Object& target, Value to, TweenSettings settings) {
    auto& all = Application::instance().tweens().m_all;
    // The reference stays good when the list grows, since the tweens are held by pointers; ValueTo
    // relies on this to add `from`.
    return *all.emplace_back(std::make_unique<Running>(kind, target, std::move(to), std::move(settings)));
}

void Tweens::Step() {
    if (m_all.empty()) return;
    // An index, because a callback may add tweens and so move the list's storage. Those added are
    // stepped in the same pass.
    for (std::size_t i = 0; i < m_all.size(); ++i) {  // calls may start more
        Running& tween = *m_all[i];
        if (!tween.isOver) tween.Step(*this);
    }
    std::erase_if(m_all, [](const auto& tween) { return tween->isOver; });
}

bool ReadField(Object&, std::string_view text, LoopType& value) {
    return ReadNamed(text, {"none", "loop", "pingPong"}, value);
}

// ---- Starting

void Tween::ValueTo(Object& target, Value from, Value to, TweenSettings settings) {
    for (Value* value : {&from, &to})
        if (const int* number = std::get_if<int>(value)) *value = static_cast<float>(*number);
    // Values of different kinds, or of one that can't be blended, start no tween, and no callback
    // is called.
    if (from.index() != to.index() || Between(from, to, 0).index() == 0) return;
    Tweens::Add(Tweens::Kind::value, target, std::move(to), std::move(settings)).from = std::move(from);
}

void Tween::MoveTo(Object& target, Vec2 place, TweenSettings settings) {
    MoveTo(target, Vec3(place, std::numeric_limits<float>::quiet_NaN()), std::move(settings));
}
void Tween::MoveTo(Object& target, Vec3 place, TweenSettings settings) {
    Tweens::Add(Tweens::Kind::moveTo, target, place, std::move(settings));
}
void Tween::MoveBy(Object& target, Vec3 way, TweenSettings settings) {
    Tweens::Add(Tweens::Kind::moveBy, target, way, std::move(settings));
}
void Tween::ScaleTo(Object& target, Vec2 scale, TweenSettings settings) {
    Tweens::Add(Tweens::Kind::scale, target, Vec3(scale), std::move(settings));
}
void Tween::RotateTo(Object& target, float degrees, TweenSettings settings) {
    Tweens::Add(Tweens::Kind::rotate, target, degrees, std::move(settings));
}
void Tween::ShakePosition(Object& target, Vec3 amount, TweenSettings settings) {
    Tweens::Add(Tweens::Kind::shake, target, amount, std::move(settings));
}
void Tween::ColorTo(Object& target, Color color, TweenSettings settings) {
    Tweens::Add(Tweens::Kind::color, target, color, std::move(settings));
}
void Tween::AlphaTo(Object& target, float alpha, TweenSettings settings) {
    Tweens::Add(Tweens::Kind::alpha, target, alpha, std::move(settings));
}

// ---- Finding

template <class Call>
void Tweens::ForEach(const TweenFilter& which, Call&& call) {
    for (const auto& tween : Application::instance().tweens().m_all) {
        // Null when the object is gone; only a filter without a target still finds such a tween.
        const Object* const object = tween->target;
        const bool isMeant = !which.target || object == which.target ||
                             (which.includeChildren && object && object->IsChildOf(*which.target));
        if (!tween->isOver && isMeant && BeginsWith(kindNames[static_cast<int>(tween->kind)], which.type))
            call(*tween);
    }
}

void Tween::Stop(const TweenFilter& which) {
    // Stopped tweens don't call onComplete.
    Tweens::ForEach(which, [](auto& tween) { tween.isOver = true; });
}
void Tween::Pause(const TweenFilter& which) {
    Tweens::ForEach(which, [](auto& tween) { tween.isPaused = true; });
}
void Tween::Resume(const TweenFilter& which) {
    Tweens::ForEach(which, [](auto& tween) { tween.isPaused = false; });
}
int Tween::Count(const TweenFilter& which) {
    int count = 0;
    Tweens::ForEach(which, [&](auto&) { ++count; });
    return count;
}
void Tween::StopByName(std::string_view name) {
    // Here the whole name must fit, while CountByName is content with its beginning.
    Tweens::ForEach({}, [&](auto& tween) { tween.isOver |= tween.settings.name.text() == name; });
}
void Tween::StopByName(const Object& target, std::string_view name, bool includeChildren) {
    Tweens::ForEach({target, {}, includeChildren},
                    [&](auto& tween) { tween.isOver |= tween.settings.name.text() == name; });
}
int Tween::CountByName(const Object& target, std::string_view name, bool includeChildren) {
    int count = 0;
    Tweens::ForEach({target, {}, includeChildren},
                    [&](auto& tween) { count += BeginsWith(tween.settings.name.text(), name); });
    return count;
}

}  // namespace engine
