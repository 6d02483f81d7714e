#include "ui/depth_manager.h"

#include "battle/time_controller.h"
#include "core/back_button.h"
#include "core/resource_manager.h"
#include "engine/widgets/panel.h"
#include "ui/click_handler.h"
#include "ui/construction.h"
#include "ui/input_state.h"
#include "ui/tutorial_ui_controller.h"
#include "ui/ui_toolkit_util.h"
#include "ui/zorvik_ui_modal_popup.h"

namespace {

constexpr const char* veilName = "popupBG";

bool IsUrgent(DepthManager::Grade grade) { return grade >= DepthManager::Grade::Urgent5th; }

// Moves all panels of a tree by the same amount, so that its own has that depth.
void SetPanelDepth(engine::Object& tree, int depth) {
    const engine::Panel* const own = tree.Get<engine::Panel>();
    const int shift = depth - (own ? own->depth() : 0);
    for (engine::Panel* const panel : tree.GetAllInChildren<engine::Panel>(true))
        panel->SetDepth(panel->depth() + shift);
}

}  // namespace

bool DepthManager::PushPopup(ZorvikUIModalPopup& popup) {
    if (TutorialUIController::WillHidePopup(popup.object())) return false;
    if (IsUrgent(popup.DepthGrade)) Util::AddInputQueue(Util::InputPriority::UrgentPopup, true);

    Popups& popups = m_popups[popup.DepthGrade];
    std::erase(popups, &popup);
    int base = ToInt(popup.DepthGrade);
    if (!popups.empty()) {
        base = Wendrake::UIToolkitUtil::CalculateNextPanelDepth(&popups.back()->object());
        popups.back()->OnFocusOut();
    }
    SetPanelDepth(popup.object(), base + 2);
    m_popups[popup.DepthGrade].push_back(&popup);
    if (BackButtonManager* const backButton = BackButtonManager::instance())
        backButton->AddBackButtonListener({&popup, &ZorvikUIModalPopup::OnTappingOutSide});
    if (popup.HasBg) AddVeil(popup, base + 1);
    return true;
}

void DepthManager::AddVeil(ZorvikUIModalPopup& popup, int depth) {
    const engine::Object* const original =
        ResourceManager::instance().LoadResource<engine::Object>("Prefabs/Popup/BlackBG");
    engine::Object* const veil = Util::InstantiateOn(original, &popup.object(), {.targetName = veilName});
    if (!veil) return;
    if (engine::Object* const collider = veil->Find("CloseCollider")) {
        collider->GetOrAdd<ClickHandler>()->OnClickEvent.Add({&popup, [&popup] {
                                                                  if (!popup.IgnoreTappingOutSide)
                                                                      popup.OnTappingOutSide();
                                                              }});
        if (auto* const picture = collider->Get<engine::Widget>()) {
            picture->SetSize({2560, 1440});
            if (m_nextVeilColor) picture->SetColor(*std::exchange(m_nextVeilColor, std::nullopt));
            if (!popup.HasVisibleBg) picture->SetAlpha(0);
        }
    }
    veil->SetActive(true);
    if (auto* const panel = veil->Get<engine::Panel>()) panel->SetDepth(depth);
}

void DepthManager::PopPopup(ZorvikUIModalPopup& popup) {
    Popups& popups = m_popups[popup.DepthGrade];
    if (std::erase(popups, &popup) == 0) return;
    if (IsUrgent(popup.DepthGrade) && !HasUrgentPopup())
        Util::RemoveInputQueue(Util::InputPriority::UrgentPopup);
    if (BackButtonManager* const backButton = BackButtonManager::instance())
        backButton->RemoveBackButtonListener({&popup, &ZorvikUIModalPopup::OnTappingOutSide});
    if (engine::Object* const veil = popup.object().Find(veilName)) veil->Destroy();

    if (!popups.empty()) {
        popups.back()->OnFocusOn();
    } else if (TimeController::hasInstance()) {
        TimeController::instance().Resume();
    }
}

void DepthManager::PopAllNormalPopups() {
    for (const EnumMember& grade : TableOf<Grade>().members()) {
        if (IsUrgent(Grade{grade.value})) continue;
        const Popups open = m_popups[Grade{grade.value}];
        for (ZorvikUIModalPopup* const popup : open | std::views::reverse)
            if (std::ranges::count(m_popups[Grade{grade.value}], popup) > 0) popup->ClosePanel();
    }
}

bool DepthManager::HasUrgentPopup() const {
    return std::ranges::any_of(
        m_popups, [](const auto& grade) { return IsUrgent(grade.first) && !grade.second.empty(); });
}

void DepthManager::OnDestroyed() {
    if (HasUrgentPopup()) Util::RemoveInputQueue(Util::InputPriority::UrgentPopup);
    m_popups.clear();
}
