// The curves along which things move.
#pragma once

#include <optional>
#include <string_view>

namespace engine {

// Declares the curves and keeps the text of their list, since templates and settings name them.
#define DECLARE_EASE_TYPES(...)          \
    enum class EaseType { __VA_ARGS__ }; \
    inline constexpr std::string_view easeTypeNames = #__VA_ARGS__;

// Event scripts store the numbers of these curves.
DECLARE_EASE_TYPES(easeInQuad, easeOutQuad, easeInOutQuad, easeInCubic, easeOutCubic, easeInOutCubic,
                   easeInQuart, easeOutQuart, easeInOutQuart, easeInQuint, easeOutQuint, easeInOutQuint,
                   easeInSine, easeOutSine, easeInOutSine, easeInExpo, easeOutExpo, easeInOutExpo, easeInCirc,
                   easeOutCirc, easeInOutCirc, linear, spring, easeInBounce, easeOutBounce, easeInOutBounce,
                   easeInBack, easeOutBack, easeInOutBack, easeInElastic, easeOutElastic, easeInOutElastic,
                   punch)
#undef DECLARE_EASE_TYPES

// The share of the way that is done at that share of the time. A punch comes back to its start, so its way is
// linear.
float Ease(EaseType type, float time);

// Finds a curve by its name; letter case doesn't matter.
std::optional<EaseType> FindEaseType(std::string_view name);

class Object;
bool ReadField(Object& owner, std::string_view text, EaseType& value);

}  // namespace engine
