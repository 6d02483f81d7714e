// The names under which screens and shows start, stop and count tweens.
#pragma once

#include "core/enum.h"
#include "engine/tween.h"

using _Tween = engine::Tween;
using TweenManager = engine::Tweens;
using itDic = engine::TweenSettings;

namespace engine {

// Event scripts name the curves or store their numbers.
constexpr EnumDeclaration DeclarationOf(EaseType) { return {"EaseType", easeTypeNames}; }

}  // namespace engine
