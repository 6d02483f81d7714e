// The stock popups: a window with a title, a text, something in the middle and a row of buttons. All of them
// are set up first and then shown:
//
//     const engine::Ref popup = PanelPopup2Buttons::CreateInstance();
//     if (!popup) co_return;
//     popup->SetTitle("탈퇴");
//     popup->SetLabel1({"{0}에서 탈퇴하시겠습니까?", guild.name});
//     popup->ShowPanel();
//     if (!co_await WaitForYes(popup)) co_return;
//
// Who doesn't wait gives its buttons handlers: popup->OnYes.Add({this, &GuildPanel::Leave}). The battle
// stands still while one is open.
#pragma once

#include "core/texts/localized_text.h"
#include "ui/price.h"
#include "ui/widgets/quantity_slider.h"
#include "ui/zorvik_ui_modal_popup.h"

enum class PopupState { KeepOpen, Close };

// What a button does. A handler that answers nothing closes the popup.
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

// Which button the player has pressed in the end. Buttons with a price say yes.
enum class PopupAnswer { none, yes, cancel, confirm, first, second, third, fourth };

// The handlers of one button. The last one's answer counts; a button without any closes its popup.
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
    const std::string& title() const;  // as the player reads it
    // The number tells for how many lines the letters are made.
    void SetLabel1(LocalizedText text) { SetText("Center text_1line", std::move(text)); }
    void SetLabel2(LocalizedText text) { SetText("Center text_2line", std::move(text)); }
    void SetLabel4(LocalizedText text) { SetText("Center text_4line", std::move(text)); }
    void SetNoTitleLabel(LocalizedText text);

    // What the question is about, below the text.
    void SetResource(const Price& price);
    void SetResource(const Price& first, const Price& second);

    // A part of the window by its path, such as "Center_1/Gold".
    engine::Object* Part(std::string_view path) const;
    // Shows one of the parts that take turns in the middle, such as "Center_2", or "Center_1/Gold" alone of
    // all that stands in "Center_1". Gives it.
    engine::Object* ShowCenter(std::string_view path);

    int GetSliderValue() const;

    // For what may be refused, such as a name: the popup stays open with what was typed, until its owner
    // closes it or the player gives up.
    bool StaysOpen = false;

    void OnFocusOn() override { OnSetContext(); }

protected:
    // Fills in what may have changed while another popup lay above. Runs when the popup is shown, and
    // whenever it gets the focus back: also after each toast.
    virtual void OnSetContext() {}

    void Press(const PopupEvent& event);
    // Shows one of the texts, or none when the name is empty.
    engine::Object* ShowText(std::string_view name);
    engine::Object* ShowRow(std::string_view row);
    // Shows a row of buttons, and of them only these.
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

    // Outlives the popup, for whoever waits.
    std::shared_ptr<PopupAnswer> m_answer = std::make_shared<PopupAnswer>();

    bool m_timePaused = false;  // by this popup
};

// Goes on when the popup is gone, or at each answer if it stays open. None when it went without one.
engine::RoutineOf<PopupAnswer> WaitForAnswer(engine::Ref<PanelPopupBase> popup);
engine::RoutineOf<bool> WaitForYes(engine::Ref<PanelPopupBase> popup);
