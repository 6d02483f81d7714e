/*
 * Fills the named children of a row in a ranking. UpdateUI lights the row each time, so a caller
 * that wants it dark calls SetHighLight afterwards; InitUI leaves it dark and doesn't touch the
 * rank's number.
 */
#include "ui/widgets/user_ranking_ui.h"

#include "core/scene_util.h"
#include "core/texts/number_util.h"
#include "ui/ui_label_localized.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/unit_ui.h"

COMPONENT(UserRankingUI)

void UserRankingUI::InitUI() const {
    if (auto* const face = object().GetInChildren<UnitUI>(true)) face->SetUnknown();
    Util::SetUILabel(object().Find("nationName"), "-");
    Util::SetUILabel(object().Find("rankScore"), "0");
    SetHighLight(false);
}
void UserRankingUI::UpdateUI(int rank, const std::string& name, std::uint64_t score, int faceUnitId,
                             int skinItemId) const {
    if (auto* const face = object().GetInChildren<UnitUI>(true)) face->SetUnit(faceUnitId, skinItemId);
    if (auto* const label = Util::GetSpecificComponent<UILabelLocalized>(&object(), "nationName")) {
        // A player's name is no text key: translation is turned off before the name is set, so
        // that it isn't looked up.
        label->SetTransalatable(false);
        label->SetKey(text::AsWritten(name));
    }
    Util::SetUILabel(object().Find("rankScore"), Util::Commify(score));
    Util::SetUILabel(object().Find("rankNum"), Util::Commify(rank));
    SetHighLight(true);
}
void UserRankingUI::SetHighLight(bool isLit) const {
    Util::SetObjectVisible(object().Find("highlight"), isLit);
}
