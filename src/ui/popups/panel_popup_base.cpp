/*
 * Holds what the popups with buttons share: finding parts of the template, choosing which are
 * visible, answering, and pausing the battle. The texts, centres and rows are three groups, and in
 * each of them showing one part hides the others. A click goes through Press, which raises the
 * event, records its answer and closes the popup; a routine in WaitForAnswer picks that answer up.
 * The pause is taken when the popup is shown and given back by the same popup.
 */
#include "ui/popups/panel_popup_base.h"

#include "battle/time_controller.h"
#include "core/battle/scene_data_pipe.h"
#include "core/loaded_scene_check_util.h"
#include "core/scene_util.h"
#include "ui/widget_util.h"

namespace {

constexpr std::string_view texts[] = {"Center text_1line", "Center text_2line", "Center text_4line",
                                      "Center text_NoTitle"};
constexpr std::string_view centers[] = {"Center_1", "Center_2", "NationName", "Center_turn_plus"};
constexpr std::string_view rows[] = {"1btn", "2btn", "2btn_Reverse", "3btn", "4btn"};

// Shows the named part, hides the others, and gives the part that is shown.
engine::Object* ShowOne(const PanelPopupBase& popup, std::span<const std::string_view> parts,
                        std::string_view name) {
    // An empty name matches no part, so it hides the whole group and gives null. Other names must
    // be in the list, since nothing else is made visible here.
    for (const std::string_view part : parts) Util::SetObjectVisible(popup.Part(part), part == name);
    return name.empty() ? nullptr : popup.Part(name);
}

// Looks at direct children by name. For the row "2btn" with btn_yes and btn_cancel, the purchase
// and ticket buttons are hidden. Without a parent nothing happens.
void ShowOnly(const engine::Object* parent, std::initializer_list<std::string_view> children) {
    for (int i = 0; parent && i < parent->childCount(); ++i)
        parent->Child(i)->SetActive(std::ranges::count(children, parent->Child(i)->name()) > 0);
}

}  // namespace

PopupState PopupEvent::Raise() const {
    // Without handlers the popup closes. With several, the last one decides: KeepOpen from the
    // first and Close from the second gives Close.
    PopupState state = PopupState::Close;
    const auto handlers = m_handlers;  // a handler may destroy the popup
    for (const PopupHandler& handler : handlers)
        if (handler) state = handler();
    return state;
}

engine::Object* PanelPopupBase::Part(std::string_view path) const {
    return object().Find("Bg/" + std::string(path));
}

void PanelPopupBase::SetTitle(LocalizedText text) {
    Util::SetObjectVisible(Part("Title"), true);
    Util::SetUILabel(Part("Title/Title_text"), std::move(text));
}

const std::string& PanelPopupBase::title() const {
    // The function returns a reference, so a popup without a title label needs an empty string
    // that outlives the call.
    static const std::string none;
    const auto* const label = Util::GetSpecificComponent<engine::Label>(Part("Title/Title_text"));
    return label ? label->text() : none;
}

engine::Object* PanelPopupBase::ShowText(std::string_view name) { return ShowOne(*this, texts, name); }

void PanelPopupBase::SetText(std::string_view name, LocalizedText text) {
    Util::SetUILabel(ShowText(name), std::move(text));
}

void PanelPopupBase::SetNoTitleLabel(LocalizedText text) {
    Util::SetObjectVisible(Part("Title"), false);
    SetText("Center text_NoTitle", std::move(text));
}

engine::Object* PanelPopupBase::ShowCenter(std::string_view path) {
    // "Center_1/Levelup" is split at index 8: Center_1 is shown among the centres, then Levelup
    // alone among its children. A path without a slash shows the centre and leaves its children as
    // they are.
    const std::size_t sign = path.find('/');
    const engine::Object* const center = ShowOne(*this, centers, path.substr(0, sign));
    if (sign != std::string_view::npos) ShowOnly(center, {path.substr(sign + 1)});
    return Part(path);
}

void PanelPopupBase::SetResource(const Price& price) {
    price.ShowWithOwned(ShowCenter("Center_1/Gold"), "Sprite/Label");
}

void PanelPopupBase::SetResource(const Price& first, const Price& second) {
    ShowCenter("Center_2");
    first.ShowWithOwned(Part("Center_2/Food"), "Sprite/Label");
    second.ShowWithOwned(Part("Center_2/Silver"), "Sprite/Label");
}

engine::Object* PanelPopupBase::ShowRow(std::string_view row) { return ShowOne(*this, rows, row); }

void PanelPopupBase::ShowButtons(std::string_view row, std::initializer_list<std::string_view> buttons) {
    ShowOnly(ShowRow(row), buttons);
}

void PanelPopupBase::ShowSlider(QuantitySlider::Range range, engine::Callback<void(int)> onChanged) {
    auto* const slider = Util::GetSpecificComponent<QuantitySlider>(Part("Slider"));
    if (!slider) return;
    slider->object().SetActive(true);
    // Set before the range, so that a change caused by setting the range already reaches the new
    // callback.
    slider->OnChanged = std::move(onChanged);
    slider->Set(range);
}

int PanelPopupBase::GetSliderValue() const {
    const auto* const slider = Util::GetSpecificComponent<QuantitySlider>(Part("Slider"));
    return slider ? slider->value() : 0;
}

void PanelPopupBase::Press(const PopupEvent& event) {
    const engine::Ref<PanelPopupBase> self = this;  // the handler may have closed the popup
    // Taken before the handlers run, because the popup and its members may be gone when the answer
    // is written. KeepOpen leaves the earlier answer untouched.
    const auto answer = m_answer;
    if (event.Raise() == PopupState::KeepOpen) return;
    *answer = event.answer;
    // The answer is written before closing, so a waiting routine finds it once the popup is gone.
    // A handler may have hidden the popup itself, and then it isn't closed twice. With StaysOpen
    // the answer still counts, but the popup remains.
    if (self && !StaysOpen && object().IsActiveSelf()) ClosePanel();
}

engine::RoutineOf<PopupAnswer> WaitForAnswer(engine::Ref<PanelPopupBase> popup) {
    if (!popup) co_return PopupAnswer::none;
    const auto answer = popup->m_answer;
    // An ordinary popup is waited for until it is gone, even after its answer is known. One that
    // stays open ends the wait as soon as it has an answer.
    co_await engine::While([=] { return popup && (!popup->StaysOpen || *answer == PopupAnswer::none); });
    // Taking the answer also clears it, so the next wait on a popup that stays open doesn't get
    // the old one. A popup that goes without a press gives none.
    co_return std::exchange(*answer, PopupAnswer::none);
}

engine::RoutineOf<bool> WaitForYes(engine::Ref<PanelPopupBase> popup) {
    // Confirm is an answer of its own and gives false here, as do cancel and none.
    co_return co_await WaitForAnswer(popup) == PopupAnswer::yes;
}

void PanelPopupBase::ShowPanelImpl() {
    // A match of two players goes on, whatever popup one of them opens.
    const bool isMatch = TheBattle().isMultiplayMode() && LoadedSceneCheckUtil::isBattleMap();
    TimeController& clock = TimeController::instance();
    // Just the popup that stopped the clock remembers it. If a second popup opens above, it finds
    // the clock paused and leaves it so; closing it doesn't resume the battle under the first.
    if (m_pausesBattle && !isMatch && !clock.paused()) {
        clock.Pause();
        m_timePaused = true;
    }
    OnSetContext();
}

void PanelPopupBase::ResumeBattle() {
    // The flag is cleared as it is read, so repeated calls resume once at most.
    if (std::exchange(m_timePaused, false) && TimeController::hasInstance())
        TimeController::instance().Resume();
}

void PanelPopupBase::OnAlive(bool alive) {
    // Covers a popup that disappears without being closed, for instance with its scene, which
    // would otherwise leave the clock stopped.
    if (!alive) ResumeBattle();
    ZorvikUIModalPopup::OnAlive(alive);
}
