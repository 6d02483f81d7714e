// Functions that set up the widgets of a screen, each by the object that bears it. Objects missing in a
// template are skipped.
#pragma once

#include <span>

#include "core/texts/localized_text.h"
#include "engine/drawing/texture.h"
#include "engine/objects/callback.h"
#include "engine/objects/object.h"

namespace Util {

void SetObjectVisible(engine::Object* object, bool isActive);
void SetUILabel(engine::Object* label, LocalizedText text);
void SetUILabel(engine::Object* label, engine::Color color, LocalizedText text);
// Gives each label a text, as long as there are any, such as FairRule::Limits; the other labels are hidden.
void SetUILabels(std::span<engine::Object* const> labels, const std::vector<LocalizedText>& texts);
void SetLabelColor(engine::Object* label, engine::Color color);
void SetUISprite(engine::Object* sprite, std::string_view spriteName);
void SetUISprite(engine::Object* sprite, engine::SpriteFrame frame);
void SetUISpriteColor(engine::Object* sprite, engine::Color color);
void SetUIGauge(engine::Object* sprite, float share);  // how much of the picture is seen
void SetUITexture(engine::Object* picture, std::shared_ptr<engine::Texture> texture);
void SetButtonEnable(engine::Object* button, bool isEnable);
// Adds a callback for clicks; an object without a button gets one.
void SetButtonClick(engine::Object* button, engine::Callback<void()> callback);
// removes all other callbacks
void ReplaceButtonClick(engine::Object* button, engine::Callback<void()> callback);
void SendFsmEvent(engine::Object* machine, std::string_view event);

}  // namespace Util
