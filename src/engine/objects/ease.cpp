/*
 * Turns a share of time into a share of the way. Ease splits the number of a curve into a family
 * and one of three directions, and derives all three from the slow start that SlowStart computes.
 * FindEaseType counts through the text of the same list, so the order of the enum decides both the
 * formula and the number a name yields.
 */
#include "engine/objects/ease.h"

#include <numbers>

#include "engine/objects/name.h"

namespace engine {
namespace {

constexpr float pi = std::numbers::pi_v<float>;

// The curves that start slowly; each also runs backwards (out) and there and back (in and out).
float Bounce(float t) {
    // The arcs below describe a fall that ends in bounces; mirroring time here and height at the
    // end makes it a slow start. For t = 0 the last arc gives 0.015625 + 0.984375 = 1, so the
    // result is 0.
    t = 1 - t;
    float height = 0;
    if (t < 1 / 2.75f) {
        height = 7.5625f * t * t;
    } else if (t < 2 / 2.75f) {
        height = 7.5625f * (t - 1.5f / 2.75f) * (t - 1.5f / 2.75f) + 0.75f;
    } else if (t < 2.5f / 2.75f) {
        height = 7.5625f * (t - 2.25f / 2.75f) * (t - 2.25f / 2.75f) + 0.9375f;
    } else {
        height = 7.5625f * (t - 2.625f / 2.75f) * (t - 2.625f / 2.75f) + 0.984375f;
    }
    return 1 - height;
}
float Back(float t, float overshoot) { return t * t * ((overshoot + 1) * t - overshoot); }
float Elastic(float t, float period) {
    // The formula isn't quite 0 at t = 0, so the ends are returned as they are.
    if (t <= 0 || t >= 1) return t;
    return -std::exp2(10 * (t - 1)) * std::sin((t - 1 - period / 4) * 2 * pi / period);
}

float SlowStart(int family, float t, bool bothWays) {
    switch (family) {
        case 0:
            return t * t;
        case 1:
            return t * t * t;
        case 2:
            return t * t * t * t;
        case 3:
            return t * t * t * t * t;
        case 4:
            return 1 - std::cos(t * pi / 2);
        case 5:
            // The power is still about 0.001 at t = 0, hence the explicit 0.
            return t <= 0 ? 0 : std::exp2(10 * (t - 1));
        case 6:
            // Keeps the root real when t lies outside -1 to 1.
            return 1 - std::sqrt(std::max(0.f, 1 - t * t));
        case 7:
            return Bounce(t);
        case 8:
            return Back(t, bothWays ? 1.70158f * 1.525f : 1.70158f);
        default:
            return Elastic(t, bothWays ? 0.45f : 0.3f);
    }
}

std::string_view Word(std::string_view text) {
    // The list's text has a space after each comma.
    const std::size_t begin = text.find_first_not_of(' ');
    return begin == std::string_view::npos ? std::string_view() : text.substr(begin);
}

}  // namespace

float Ease(EaseType type, float t) {
    if (type == EaseType::linear || type == EaseType::punch) return t;
    if (type == EaseType::spring) {
        // Beyond 1 the power below would have a negative base and give NaN.
        t = std::clamp(t, 0.f, 1.f);
        return (std::sin(t * pi * (0.2f + 2.5f * t * t * t)) * std::pow(1 - t, 2.2f) + t) *
               (1 + 1.2f * (1 - t));
    }
    // Families of three stand before and after linear and spring.
    const int number = static_cast<int>(type) - (type > EaseType::spring ? 2 : 0);
    // For example, easeOutBack is 27, less 2 is 25: family 8, remainder 1, so Back mirrored.
    const int family = number / 3;
    switch (number % 3) {
        case 0:
            return SlowStart(family, t, false);
        case 1:
            return 1 - SlowStart(family, 1 - t, false);
        default:
            // For easeInOutQuad at 0.75 the second half takes 0.5 squared, halves it to 0.125 and
            // returns 0.875.
            return t < 0.5f ? SlowStart(family, t * 2, true) / 2 : 1 - SlowStart(family, 2 - t * 2, true) / 2;
    }
}

std::optional<EaseType> FindEaseType(std::string_view name) {
    int number = 0;
    for (std::string_view rest = easeTypeNames; !rest.empty(); ++number) {
        // The last name has no comma after it, so its end is the end of the text.
        const std::size_t end = std::min(rest.find(','), rest.size());
        if (SameLetters(Word(rest.substr(0, end)), name)) return static_cast<EaseType>(number);
        rest.remove_prefix(std::min(end + 1, rest.size()));
    }
    return std::nullopt;
}

bool ReadField(Object&, std::string_view text, EaseType& value) {
    const auto found = FindEaseType(text);
    // An unknown name still sets the value, to linear, and is reported by the result.
    value = found.value_or(EaseType::linear);
    return found.has_value();
}

}  // namespace engine
