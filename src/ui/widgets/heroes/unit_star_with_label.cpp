/*
 * Writes the number below "Bg" and hides both for 0; negative numbers stay visible.
 */
#include "ui/widgets/heroes/unit_star_with_label.h"

#include "ui/widget_util.h"

COMPONENT(UnitStarWithLabel)

void UnitStarWithLabel::UpdateUI(int count) const {
    Util::SetObjectVisible(object().Find("Bg"), count != 0);
    Util::SetUILabel(object().Find("Bg/Label"), std::to_string(count));
}
