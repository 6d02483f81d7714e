/*
 * Lets the player choose between two shortcuts on a three-button popup, then hands the choice and
 * both callbacks to CommonMissionShortCut.
 */
#include "ui/popups/popup_select_short_cut.h"

#include "data/tables/tutorials.h"
#include "ui/navigation/common_mission_short_cut.h"
#include "ui/popups/panel_popup_3buttons.h"

void PopupSelectShortCut::Show(const Shortcut& shortCut1, const Shortcut& shortCut2,
                               engine::Callback<void()> shortCutCallback,
                               engine::Callback<void()> failedCallback) {
    PanelPopup3Buttons* const popup = PanelPopup3Buttons::CreateInstance();
    if (!popup) return failedCallback();
    // Each handler keeps a reference to its shortcut, not a copy, so the caller's Shortcut objects
    // must live as long as the buttons can be pressed.
    const auto go = [=](const Shortcut& way) {
        return [=, &way] { CommonMissionShortCut::ShortCut(way, shortCutCallback, failedCallback); };
    };
    popup->SetTitle("이동 확인");
    popup->SetLabel2("아래 버튼을 눌러 관련 항목으로 이동할 수 있습니다.");
    popup->SetButton2(shortCut1.quickText);
    popup->SetButton3(shortCut2.quickText);
    popup->Btn2Pressed.Add(go(shortCut1));
    popup->Btn3Pressed.Add(go(shortCut2));
    popup->ShowPanel();
}
