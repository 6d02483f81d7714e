// Setting up the widgets of a screen, each by the object that bears it. What a template leaves out is
// skipped.
#pragma once

#include "core/localized_text.h"
#include "engine/object.h"
#include "engine/texture.h"

namespace Util {

void SetObjectVisible(engine::Object* object, bool isActive);
void SetUILabel(engine::Object* label, LocalizedText text);
void SetUILabel(engine::Object* label, engine::Color color, LocalizedText text);
void SetLabelColor(engine::Object* label, engine::Color color);
void SetUISprite(engine::Object* sprite, std::string_view spriteName);
void SetUISprite(engine::Object* sprite, engine::SpriteFrame frame);
void SetUITexture(engine::Object* picture, std::shared_ptr<engine::Texture> texture);
void SetButtonEnable(engine::Object* button, bool isEnable);

}  // namespace Util
