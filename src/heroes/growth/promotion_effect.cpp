/*
 * Plays the promotion effect on the UI root and fills it with a title, lines of text and the
 * hero's figure. The effect object is returned to the caller, or null if it could not be created;
 * a missing label or figure is merely skipped.
 */
#include "heroes/growth/promotion_effect.h"

#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "player/units/unit_look.h"
#include "ui/effects.h"
#include "ui/ui_label_localized.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/unit_sprite_rotate.h"

engine::Object* PromotionEffect::Show(const UserUnit& hero, LocalizedText title,
                                      const std::vector<LocalizedText>& lines) {
    engine::Object* const effect = Util::PlayOnUIRoot(PrefabsLib::unitPromotionEffect());
    if (!effect) return nullptr;
    Util::SetUILabel(effect->Find("Title"), std::move(title));
    if (auto* const text = Util::GetSpecificComponent<UILabelLocalized>(effect, "Popup")) {
        // The first line replaces the template's text and the others are appended, so an empty
        // list clears it.
        text->SetContext(lines.empty() ? LocalizedText() : lines.front());
        for (std::size_t i = 1; i < lines.size(); ++i) {
            text->AppendLine();
            text->Append(lines[i]);
        }
    }
    if (auto* const figure = effect->GetInChildren<UnitSpriteRotate>(true)) figure->Show(LookOf(hero));
    return effect;
}
