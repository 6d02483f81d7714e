/*
 * Keeps the open popups on a stack, oldest first, and derives from it their drawing depth, focus,
 * back key listeners and the input lock of urgent ones. PushPopup places a popup above the newest
 * of its grade and lays a veil just beneath it; PopPopup undoes this and gives focus back to the
 * one below. Both go through TakeOut, which removes what a push has added. Taps on a veil lead to
 * the popup, which decides whether it closes.
 */
#include "ui/depth_manager.h"

#include "battle/time_controller.h"
#include "core/back_button.h"
#include "core/looks/common_sounds.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sounds_lib.h"
#include "engine/application.h"
#include "engine/device/pointers.h"
#include "engine/widgets/panel.h"
#include "ui/click_handler.h"
#include "ui/construction.h"
#include "ui/input_state.h"
#include "ui/navigation/tutorial_ui_controller.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/ui_toolkit_util.h"
#include "ui/zorvik_ui_modal_popup.h"

namespace {

// AddVeil names the veil with this and TakeOut finds it by the same name.
constexpr const char* veilName = "popupBG";

bool IsUrgent(DepthManager::Grade grade) { return grade >= DepthManager::Grade::Urgent5th; }
bool IsToast(const ZorvikUIModalPopup& popup) {
    return dynamic_cast<const PanelPopupCenterText*>(&popup) != nullptr;
}

}  // namespace

std::optional<DepthManager::Tap> DepthManager::CurrentTap() {
    const engine::Pointer* const pointer = engine::Pointers::Current().current();
    if (!pointer) return std::nullopt;
    return Tap{engine::Application::instance().time().sinceStart, pointer->position};
}
bool DepthManager::IsDoubleTap(const std::optional<Tap>& first, const std::optional<Tap>& second) {
    constexpr double longest = 0.4;  // seconds
    constexpr float slip = 24;
    // A popup opened at 10.0 s and a tap at 10.3 s close to the same place count as one double
    // tap. If either tap is unknown, the answer is no.
    return first && second && second->time - first->time < longest &&
           (second->place - first->place).Length() < slip;
}

void DepthManager::PushPopup(ZorvikUIModalPopup& popup) {
    if (TutorialUIController::WillHidePopup(popup.object())) return;
    // A popup that is already open is taken out first, so it moves to the top without a second
    // veil, listener or opening sound.
    const bool wasOpen = TakeOut(popup).has_value();
    Grade grade = popup.DepthGrade;
    // An open popup with LiftsOthers raises newcomers to at least its own grade. The entry stores
    // the raised grade, which can therefore differ from the popup's DepthGrade.
    for (const Entry& entry : m_open)
        if (entry.popup && entry.popup->LiftsOthers) grade = std::max(grade, entry.popup->DepthGrade);
    if (IsUrgent(grade)) Util::AddInputQueue(Util::InputPriority::UrgentPopup, true);

    int base = ToInt(grade);
    if (ZorvikUIModalPopup* const covered = NewestOf(grade)) {
        base = Wendrake::UIToolkitUtil::CalculateNextPanelDepth(&covered->object());
        covered->OnFocusOut();
    }
    const engine::Panel* const panel = popup.object().Get<engine::Panel>();
    // The shift is relative to the panel's present depth. With base 100 and a panel at 5 it is 97,
    // which puts the panel at 102 and leaves 101 for the veil.
    Util::AddPanelDepth(popup.object(), base + 2 - (panel ? panel->depth() : 0));
    m_open.push_back({&popup, grade, CurrentTap()});
    // Toasts don't take the back key, so that it reaches the popup below.
    if (BackButtonManager* const backButton = BackButtonManager::instance(); backButton && !IsToast(popup))
        backButton->AddBackButtonListener({&popup, &ZorvikUIModalPopup::OnBackKey});
    if (popup.HasBg) AddVeil(popup, base + 1);
    if (popup.HasBg && popup.HasVisibleBg && !wasOpen)
        CommonSounds::instance().Play(SoundsLib::m_audioclip_popupOn());
}

void DepthManager::AddVeil(ZorvikUIModalPopup& popup, int depth) {
    engine::Object* const veil = Util::InstantiateOn(PrefabsLib::GetPrefab("Prefabs/Popup/BlackBG"),
                                                     &popup.object(), {.targetName = veilName});
    if (!veil) return;
    if (engine::Object* const collider = veil->Find("CloseCollider")) {
        collider->GetOrAdd<ClickHandler>()->OnClickEvent.Add({&popup, [&popup] { OnTappingVeil(popup); }});
        if (auto* const picture = collider->Get<engine::Widget>()) {
            picture->SetSize({2560, 1440});
            // A colour set in advance serves one veil only. The alpha comes afterwards, so that
            // this colour can't make a hidden veil visible.
            if (m_nextVeilColor) picture->SetColor(*std::exchange(m_nextVeilColor, std::nullopt));
            if (!popup.HasVisibleBg) picture->SetAlpha(0);
        }
    }
    veil->SetActive(true);
    if (auto* const panel = veil->Get<engine::Panel>()) panel->SetDepth(depth);
}

void DepthManager::OnTappingVeil(ZorvikUIModalPopup& popup) {
    if (popup.IgnoreTappingOutSide) return;
    const auto entry = instance().Find(&popup);
    // The second tap of a double tap that opened the popup lands on the new veil and must not
    // close it at once.
    if (entry != instance().m_open.end() && IsDoubleTap(entry->openingTap, CurrentTap())) return;
    // The tap may destroy the popup, so this reference is checked before the popup is touched
    // again.
    const engine::Ref<ZorvikUIModalPopup> alive = &popup;
    popup.OnTappingOutSide();
    // A popup that was only hidden has to be taken off the stack here.
    if (alive && !popup.object().IsActiveSelf()) instance().PopPopup(popup);
}

ZorvikUIModalPopup* DepthManager::NewestOf(Grade grade) const {
    for (const Entry& entry : m_open | std::views::reverse)
        if (entry.popup && entry.grade == grade) return entry.popup;
    return nullptr;
}

DepthManager::Grade DepthManager::highestGrade() const {
    // Only popups with a background count; without any, the lowest starting value is returned.
    Grade highest = Grade::Normal5th;
    for (const Entry& entry : m_open)
        if (entry.popup && entry.popup->HasBg) highest = std::max(highest, entry.grade);
    return highest;
}

bool DepthManager::HasUrgentPopup() const {
    return std::ranges::any_of(m_open,
                               [](const Entry& entry) { return entry.popup && IsUrgent(entry.grade); });
}

std::vector<DepthManager::Entry>::iterator DepthManager::Find(const ZorvikUIModalPopup* popup) {
    // A null popup matches nothing, not even an entry whose own popup is gone.
    return std::ranges::find_if(m_open, [=](const Entry& entry) { return popup && entry.popup == popup; });
}

std::optional<DepthManager::Grade> DepthManager::TakeOut(ZorvikUIModalPopup& popup) {
    const auto entry = Find(&popup);
    if (entry == m_open.end()) return std::nullopt;
    const Grade grade = entry->grade;
    m_open.erase(entry);
    // The entry is already erased here, so the lock stays as long as another urgent popup remains.
    if (IsUrgent(grade) && !HasUrgentPopup()) Util::RemoveInputQueue(Util::InputPriority::UrgentPopup);
    if (BackButtonManager* const backButton = BackButtonManager::instance())
        backButton->RemoveBackButtonListener({&popup, &ZorvikUIModalPopup::OnBackKey});
    if (engine::Object* const veil = popup.object().Find(veilName)) veil->DestroyNow();
    return grade;
}

void DepthManager::PopPopup(ZorvikUIModalPopup& popup) {
    const std::optional<Grade> grade = TakeOut(popup);
    if (!grade) return;
    // Focus returns within the same grade only. When that grade has no popup left, the battle
    // resumes instead.
    if (ZorvikUIModalPopup* const uncovered = NewestOf(*grade)) {
        uncovered->OnFocusOn();
    } else if (TimeController::hasInstance() && !IsToast(popup)) {  // toasts don't pause the battle either
        TimeController::instance().Resume();
    }
}

void DepthManager::PopAllNormalPopups() {
    // ClosePanel can change m_open, so the loop runs over a copy. Reversing before the stable sort
    // closes lower grades first and the newest first within a grade: A and C of a low grade with B
    // of a higher one, opened as A, B, C, go in the order C, A, B.
    std::vector<Entry> open(m_open.rbegin(), m_open.rend());
    std::ranges::stable_sort(open, {}, &Entry::grade);
    // Closing one popup may have taken others off the stack, so each is looked up again before it
    // is used.
    for (const Entry& entry : open)
        if (Find(entry.popup) != m_open.end() && !IsUrgent(entry.popup->DepthGrade))
            entry.popup->ClosePanel();
}

void DepthManager::OnDestroyed() {
    // The lock has to be checked before the stack is cleared, since the answer comes from its
    // entries.
    if (HasUrgentPopup()) Util::RemoveInputQueue(Util::InputPriority::UrgentPopup);
    m_open.clear();
}
