// The base of the stock popups: a window with a title, a text, a middle part and a row of buttons. A popup is
// set up first and then shown:
//
//     const engine::Ref popup = PanelPopup2Buttons::CreateInstance();
//     if (!popup) co_return;
//     popup->SetTitle("탈퇴");
//     popup->SetLabel1({"{0}에서 탈퇴하시겠습니까?", guild.name});
//     popup->ShowPanel();
//     if (!co_await WaitForYes(popup)) co_return;
//
// Code that doesn't wait adds handlers to the buttons: popup->OnYes.Add({this, &GuildPanel::Leave}). The
// battle stands still while a popup is open.
#pragma once

#include "core/texts/localized_text.h"
#include "ui/price.h"
#include "ui/widgets/quantity_slider.h"
#include "ui/zorvik_ui_modal_popup.h"

enum class PopupState { KeepOpen, Close };

// The handler of a button. One that returns nothing closes the popup.
class PopupHandler : public engine::Callback<PopupState()> {
public:
    using Callback::Callback;
    template <class T, class Owner>
    requires std::derived_from<T, Owner> PopupHandler(T* target, void (Owner::*operation)())
        : Callback(target, [=] { return (target->*operation)(), PopupState::Close; }) {}
    template <class Call>
    requires std::is_void_v<std::invoke_result_t<Call&>> PopupHandler(Call call)
        : Callback([=]() mutable { return call(), PopupState::Close; }) {}
    template <class T, class Call>
    requires std::is_void_v<std::invoke_result_t<Call&>> PopupHandler(T* owner, Call call)
        : Callback(owner, [=]() mutable { return call(), PopupState::Close; }) {}
};

// The button that the player has pressed in the end. Buttons with a price answer yes.
enum class PopupAnswer { none, yes, cancel, confirm, first, second, third, fourth };

// The handlers of one button. The last handler decides whether the popup closes; without handlers it does.
class PopupEvent {
public:
    explicit PopupEvent(PopupAnswer answer) : answer(answer) {}

    const PopupAnswer answer;
    void Add(PopupHandler handler) { m_handlers.push_back(std::move(handler)); }
    bool IsEmpty() const { return m_handlers.empty(); }
    PopupState Raise() const;

private:
    std::vector<PopupHandler> m_handlers;
};

class PanelPopupBase : public ZorvikUIModalPopup {
public:
    void SetTitle(LocalizedText text);
    const std::string& title() const;  // the title in the player's language
    // The number is that of the lines for which the letters' size is made.
    void SetLabel1(LocalizedText text) { SetText("Center text_1line", std::move(text)); }
    void SetLabel2(LocalizedText text) { SetText("Center text_2line", std::move(text)); }
    void SetLabel4(LocalizedText text) { SetText("Center text_4line", std::move(text)); }
    void SetNoTitleLabel(LocalizedText text);

    // Shows one or two prices below the text.
    void SetResource(const Price& price);
    void SetResource(const Price& first, const Price& second);

    // A part of the window by its path, such as "Center_1/Gold".
    engine::Object* Part(std::string_view path) const;
    // Shows one of the middle parts and hides the others, such as "Center_2", or "Center_1/Gold" alone of
    // everything in "Center_1". Gives the part.
    engine::Object* ShowCenter(std::string_view path);

    int GetSliderValue() const;

    // Keeps the popup open after an answer that may be refused, such as a name, until its owner closes it or
    // the player gives up.
    bool StaysOpen = false;

    void OnFocusOn() override { OnSetContext(); }

protected:
    // Fills in content that may have changed while another popup lay above. Runs when the popup is shown, and
    // whenever it gets the focus back, which it also does after each toast.
    virtual void OnSetContext() {}

    void Press(const PopupEvent& event);
    // Shows one of the window's texts and hides the others; an empty name hides all.
    engine::Object* ShowText(std::string_view name);
    engine::Object* ShowRow(std::string_view row);
    // Shows a row with only these buttons.
    void ShowButtons(std::string_view row, std::initializer_list<std::string_view> buttons);
    void ShowSlider(QuantitySlider::Range range, engine::Callback<void(int)> onChanged);

    void OnAlive(bool alive) override;
    void ShowPanelImpl() override;
    void ClosePanelImpl() override { ResumeBattle(); }

    bool m_pausesBattle = true;

private:
    friend engine::RoutineOf<PopupAnswer> WaitForAnswer(engine::Ref<PanelPopupBase> popup);

    void SetText(std::string_view name, LocalizedText text);
    void ResumeBattle();

    // The answer outlives the popup, since WaitForAnswer reads it afterwards.
    std::shared_ptr<PopupAnswer> m_answer = std::make_shared<PopupAnswer>();

    bool m_timePaused = false;  // the battle was paused by this popup
};

// Waits until the popup is gone, or until the next answer if it stays open. Gives none when the popup went
// without an answer.
engine::RoutineOf<PopupAnswer> WaitForAnswer(engine::Ref<PanelPopupBase> popup);
engine::RoutineOf<bool> WaitForYes(engine::Ref<PanelPopupBase> popup);
