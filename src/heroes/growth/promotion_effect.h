// An effect over the screen for a hero who was promoted or has otherwise grown.
#pragma once

#include "core/texts/localized_text.h"
#include "engine/objects/object.h"

class UserUnit;

namespace PromotionEffect {

// The effect ends by itself. Null without a template.
engine::Object* Show(const UserUnit& hero, LocalizedText title, const std::vector<LocalizedText>& lines);

}  // namespace PromotionEffect
