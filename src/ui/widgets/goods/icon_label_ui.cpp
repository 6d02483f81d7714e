/*
 * Shows a count and its effect, and can let the number run from the old count to the new one.
 */
#include "ui/widgets/goods/icon_label_ui.h"

#include "core/scene_util.h"
#include "core/texts/number_util.h"
#include "ui/value_tweens.h"
#include "ui/widget_util.h"

COMPONENT(IconLabelUI)

void IconLabelUI::Describe(engine::ComponentClass& type) {
    type.Field("doLabelTween", &IconLabelUI::doLabelTween);
}

void IconLabelUI::SetCount(int count) {
    const int before = std::exchange(m_count, count);
    Util::SetObjectVisible(object().Find("Effect"), count > 0);
    auto* const label = Util::GetSpecificComponent<UILabelLocalized>(&object(), "text");
    if (!label) return;
    // A tween from 3 to 8 starts with 3 on the label and gets to 8 in half a second.
    label->SetKey(Util::Commify(doLabelTween ? before : count));
    if (doLabelTween && before != count) NumberLabelTween::Apply(label, before, count, 0.5f);
    label->SetColor(count > 0 ? engine::Color{1, 121 / 255.0f, 0} : engine::Color{0.5f, 0.5f, 0.5f});
}
