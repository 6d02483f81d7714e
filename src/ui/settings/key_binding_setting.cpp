/*
 * Lists the key bindings and lets the player change them one at a time. UIKeyBindingSetting sets
 * up a UIKeyBindingButton for each listed action; a tap makes that button s_current, and its
 * OnUpdate then gathers the pressed keys until OnKey hands them to KeyBindingSettingDatas.
 * SetCurrent begins and ends a capture, so at most one button takes keys, and it redraws the
 * buttons concerned from the stored bindings. Disabling the list or confirming a reset ends a
 * capture too.
 */
#include "ui/settings/key_binding_setting.h"

#include "engine/application.h"
#include "engine/widgets/grid.h"
#include "ui/construction.h"
#include "ui/key_events.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"

using engine::Key;

COMPONENT(UIKeyBindingButton)
COMPONENT(UIKeyBindingSetting)

// ---- An action

void UIKeyBindingButton::Describe(engine::ComponentClass& type) {
    type.Operation("Capture", &UIKeyBindingButton::OnClick);
}

void UIKeyBindingButton::Init(KeyBindId id) {
    // Has to come first, since Reload looks up the binding of m_id.
    m_id = id;
    Util::SetUILabel(object().Find("Label"), KeyBindingSettingDatas::GetDescription(id));
    const bool isFixed = !KeyBindingSettingDatas::IsEditable(id);
    Util::SetButtonEnable(&object(), !isFixed);
    Util::SetObjectVisible(object().Find("Fixed"), isFixed);
    Reload();
}

void UIKeyBindingButton::Reload() { Show(KeyBindingSettingDatas::GetBindKey(m_id), s_current == this); }

void UIKeyBindingButton::Show(const KeyBindData& binding, bool isCapturing) {
    Util::SetUILabel(object().Find("Keys"),
                     isCapturing ? engine::Color{1, 118 / 255.f, 30 / 255.f} : engine::Color(),
                     {"{0}", KeyCodeUtil::ToName(binding)});
}

void UIKeyBindingButton::SetCurrent(UIKeyBindingButton* button) {
    UIKeyBindingButton* const former = s_current;
    // Set before the loop, because Reload compares s_current with the button to choose the colour:
    // the former button loses the highlight and the new one gets it. Either can be null, as when a
    // capture ends.
    s_current = button;
    for (UIKeyBindingButton* const changed : {former, button}) {
        if (!changed) continue;
        changed->m_modifiers = {};
        changed->Reload();
    }
}

// Takes the keys that are pressed for this action. The first key that can stand alone completes the binding.
void UIKeyBindingButton::OnUpdate() {
    if (s_current != this) return;
    KeyEventListenerBase::Rest();
    const engine::Input& input = engine::Application::instance().input();
    constexpr std::pair<Key, int> places[] = {{Key::LeftControl, 0}, {Key::RightControl, 0},
                                              {Key::LeftShift, 1},   {Key::RightShift, 1},
                                              {Key::LeftAlt, 2},     {Key::RightAlt, 2}};
    for (const auto& [key, name] : engine::allKeys) {
        const auto* const place = std::ranges::find(places, key, &std::pair<Key, int>::first);
        if (place != std::end(places)) {
            // Left and right share a slot and a later press replaces the earlier one, so a binding
            // has at most one Control, one Shift and one Alt.
            Key& held = m_modifiers[static_cast<std::size_t>(place->second)];
            if (input.WentDown(key)) held = key;
            if (input.WentUp(key)) held = Key::None;
        } else if (input.WentDown(key) && KeyBindingHelper::isCustomizable(key)) {
            // The slots give a fixed order, whatever was pressed first: LeftShift, then
            // LeftControl, then S becomes LeftControl, LeftShift, S.
            KeyBindData binding;
            std::ranges::copy_if(m_modifiers, std::back_inserter(binding),
                                 [](Key held) { return held != Key::None; });
            binding.push_back(key);
            // Leaves the loop, so a second key that goes down in the same frame isn't bound as
            // well.
            return OnKey(binding);
        }
    }
}

void UIKeyBindingButton::OnKey(const KeyBindData& binding) {
    const KeySettingError result = KeyBindingSettingDatas::SetBindKey(m_id, binding, false);
    if (result == KeySettingError::DUPLICATE_KEY)
        PanelPopupCenterText::ShowCenterMiddle(
            {"{0} ({1})", "이미 사용 중인 키를 입력하셨습니다.",
             KeyBindingSettingDatas::GetDescription(
                 KeyBindingSettingDatas::CheckDuplicateKeySetting(binding))},
            0.5f);
    else if (result == KeySettingError::UNDEFINED_ID)
        PanelPopupCenterText::ShowCenterMiddle("키 셋팅중 오류가 발생하였습니다.", 0.5f);
    // Ends the capture after a refused binding too; the button then shows what is stored.
    SetCurrent(nullptr);
}

// ---- The list of actions

void UIKeyBindingSetting::Describe(engine::ComponentClass& type) {
    type.Operation("ResetAll", &UIKeyBindingSetting::ResetAll);
}

void UIKeyBindingSetting::OnStarted() {
    engine::Object* const grid = object().Find("Scroll View/Grid");
    if (!grid || grid->childCount() == 0) return;
    const engine::Object* const first = grid->Child(0);
    int place = 0;
    for (const bool isEditable : {true, false})  // what can't be changed stands at the end
        for (int i = 1; i <= ToInt(KeyBindId::ENTER); ++i) {
            if (KeyBindingSettingDatas::IsEditable(KeyBindId{i}) != isEditable) continue;
            // The grid's first child is both the first row and the template for the others;
            // Child(place) relies on a copy being added at the end. It is copied after its own
            // Init, so Init must set everything that differs between actions.
            if (place > 0) Util::InstantiateOn(first, grid);
            grid->Child(place++)->Get<UIKeyBindingButton>()->Init(KeyBindId{i});
        }
    grid->Get<engine::Grid>()->Reposition();
}

void UIKeyBindingSetting::ResetAll() { StartRoutine(AskToReset()); }

engine::Routine UIKeyBindingSetting::AskToReset() {
    const engine::Ref popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) co_return;
    popup->SetTitle("단축키 초기화");
    popup->SetLabel2("시스템에서 제공하는 단축키 세팅으로 초기화됩니다.");
    popup->SetYes("진행");
    popup->ShowPanel();
    if (!co_await WaitForYes(popup)) co_return;
    // Ends a running capture before the bindings are replaced, so no key is taken for it
    // afterwards.
    UIKeyBindingButton::SetCurrent(nullptr);
    KeyBindingSettingDatas::ResetBindKeys();
    for (UIKeyBindingButton* const button : object().GetAllInChildren<UIKeyBindingButton>(true))
        button->Reload();
}
