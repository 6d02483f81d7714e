// The popup about one passive: its effect, what the hero needs for it, and whether the hero has it.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class UserUnit;
struct Passive;

class PopupPassiveInfo : public ZorvikUIModalPopup {
public:
    struct Terms {
        int level = 0, jobLevel = 0;
    };
    static void Describe(engine::ComponentClass& type);
    static void Show(std::shared_ptr<UserUnit> userUnit, Terms needed, const Passive* passive, int value,
                     bool isAcquired, bool canChange);

    void OnFocusOn() override { UpdateUI(); }

private:
    void ShowPanelImpl() override { UpdateUI(); }
    void UpdateUI();

    std::shared_ptr<UserUnit> m_userUnit;
    Terms m_needed;
    const Passive* m_passive = nullptr;
    int m_passiveValue = 0;
    bool m_isAcquired = false, m_canChange = false;
};
