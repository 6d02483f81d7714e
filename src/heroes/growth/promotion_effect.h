// Over the screen for a moment: a hero who has become more than before.
#pragma once

#include "core/texts/localized_text.h"
#include "engine/objects/object.h"

class UserUnit;

namespace PromotionEffect {

// It ends by itself; none without its template.
engine::Object* Show(const UserUnit& hero, LocalizedText title, const std::vector<LocalizedText>& lines);

}  // namespace PromotionEffect
