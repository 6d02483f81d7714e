/*
 * Fills a popup about one passive from values that the caller hands over. Show stores them all in
 * the new popup before it opens the panel, because UpdateUI works from these fields alone, both on
 * opening and whenever the popup gets the focus back.
 */
#include "heroes/passives/popup_passive_info.h"

#include "core/looks/prefabs_lib.h"
#include "data/tables/passives.h"
#include "player/units/user_unit.h"
#include "ui/construction.h"
#include "ui/price.h"
#include "ui/tooltips/tooltip_parts.h"
#include "ui/widget_util.h"

COMPONENT(PopupPassiveInfo)

void PopupPassiveInfo::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    // ChangePassive does no more here than close the panel; m_canChange alters only the label on
    // the button.
    type.Operation("ChangePassive", &PopupPassiveInfo::ClosePanel);
}

void PopupPassiveInfo::Show(std::shared_ptr<UserUnit> userUnit, Terms needed, const Passive* passive,
                            int value, bool isAcquired, bool canChange) {
    // UpdateUI dereferences the passive, so without one no popup is made.
    if (!passive) return;
    auto* const popup = Util::InstantiateOnUIRoot<PopupPassiveInfo>(PrefabsLib::passiveInfoPopup(),
                                                                    {.targetName = "PopupPassiveInfo"});
    if (!popup) return;
    popup->m_userUnit = std::move(userUnit);
    popup->m_needed = needed;
    popup->m_passive = passive;
    popup->m_passiveValue = value;
    popup->m_isAcquired = isAcquired;
    popup->m_canChange = canChange;
    popup->ShowPanel();
}

void PopupPassiveInfo::UpdateUI() {
    const Util::PassiveInUse passive{.passiveId = m_passive->id, .val = m_passiveValue};
    TooltipParts::ShowPassive(object(), passive.passiveId, passive.val, Util::GetPassiveDesc(passive));
    // A needed level of 0, the default, is shown as 1, while the job level goes through unchanged.
    if (const engine::Object* const terms = object().Find("Terms"))
        TooltipParts::ShowTerms(*terms, *m_userUnit, std::max(1, m_needed.level), m_needed.jobLevel);
    Util::SetUILabel(object().Find("Cond"), m_isAcquired ? Util::payable : Util::lacking,
                     m_isAcquired ? "획득" : "미획득");
    Util::SetUILabel(object().Find("BtnChange/Label"), m_canChange ? "변경" : "확인(보기)");
}
