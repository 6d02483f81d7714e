/*
 * Creates a popup and fills it with the hero's profile, story, class description and grade before
 * showing it. Everything happens in Show, which keeps no reference to the hero, so the popup does
 * not follow later changes to it.
 */
#include "heroes/details/popup_unit_history.h"

#include "core/looks/prefabs_lib.h"
#include "data/tables/jobs.h"
#include "data/tables/units.h"
#include "player/units/user_unit.h"
#include "ui/construction.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/job_style_ui.h"
#include "ui/widgets/heroes/reinforce_lev.h"
#include "ui/widgets/heroes/unit_common_profile.h"

COMPONENT(PopupUnitHistory)

void PopupUnitHistory::Show(const std::shared_ptr<UserUnit>& userUnit) {
    auto* const popup = Util::InstantiateOnUIRoot<PopupUnitHistory>(PrefabsLib::unitHistoryPopup());
    if (!popup) return;
    const UserUnit& hero = *userUnit;
    const engine::Object& parts = popup->object();
    // Serial 0 marks a soldier, whose profile is filled by a separate method.
    if (auto* const profile = parts.GetInChildren<UnitCommonProfile>(true))
        hero.srl != 0 ? profile->UpdateUI(hero) : profile->UpdateUIBySoldier(hero);
    // The story belongs to the hero row that the unit row points to. Units without such a row get
    // an empty text.
    const Hero* const figure = Rows<Hero>()[hero.unitInfo()->heroId];
    Util::SetUILabel(parts.Find("Story/Label"), figure ? LocalizedText(figure->desc) : LocalizedText());
    Util::SetUILabel(parts.Find("Class/Name"), hero.job()->name);
    Util::SetUILabel(parts.Find("Class/Label"), hero.job()->desc);
    if (const auto* const style = parts.GetInChildren<JobStyleUI>(true)) style->SetUserUnit(hero);
    // Both the "Grade" object and its component may be missing from the template.
    if (const auto* const grade =
            popup->object().Find("Grade") ? parts.Find("Grade")->Get<ReinforceLev>() : nullptr)
        grade->UpdateUI(hero.reinforceLevel());
    popup->ShowPanel();
}
