// Event scripts name the curves of tweens or store their numbers.
#pragma once

#include "core/enum.h"
#include "engine/objects/ease.h"

namespace engine {

constexpr EnumDeclaration DeclarationOf(EaseType) { return {"EaseType", easeTypeNames}; }

}  // namespace engine
