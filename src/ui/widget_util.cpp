#include "ui/widget_util.h"

#include "core/scene_util.h"
#include "engine/widgets/button.h"
#include "engine/widgets/sprite.h"
#include "ui/ui_label_localized.h"

namespace Util {

void SetObjectVisible(engine::Object* object, bool isActive) {
    if (object) object->SetActive(isActive);
}

void SetUILabel(engine::Object* object, LocalizedText text) {
    if (auto* const label = GetSpecificComponent<UILabelLocalized>(object))
        label->SetContext(std::move(text));
}
void SetUILabel(engine::Object* object, engine::Color color, LocalizedText text) {
    SetUILabel(object, std::move(text));
    SetLabelColor(object, color);
}
void SetLabelColor(engine::Object* object, engine::Color color) {
    if (auto* const label = GetSpecificComponent<engine::Label>(object)) label->SetColor(color);
}

void SetUISprite(engine::Object* object, std::string_view spriteName) {
    if (auto* const sprite = GetSpecificComponent<engine::Sprite>(object)) sprite->SetSprite(spriteName);
}
void SetUISprite(engine::Object* object, engine::SpriteFrame frame) {
    if (auto* const sprite = GetSpecificComponent<engine::Sprite>(object)) sprite->SetFrame(std::move(frame));
}
void SetUITexture(engine::Object* object, std::shared_ptr<engine::Texture> texture) {
    if (auto* const view = GetSpecificComponent<engine::TextureView>(object))
        view->SetTexture(std::move(texture));
}

void SetButtonEnable(engine::Object* object, bool isEnable) {
    if (auto* const button = GetSpecificComponent<engine::Button>(object)) button->SetEnabled(isEnable);
}

}  // namespace Util
