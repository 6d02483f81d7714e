// What players see of their spells in a match: what they can pay, which spells there are, and which one is
// cast.
#pragma once

#include "core/enums/sides.h"
#include "ui/widgets/buttons/zorvik_ui_button.h"
#include "ui/zorvik_ui_modal_popup.h"

struct UserSpell;

class ClickUserSpell : public ZorvikUIButton {
public:
    void OnStarted() override;

private:
    void UpdateButtonState() override {}
    void OnClickImpl() override;
};

// The list to choose from.
class PanelUserSpell : public ZorvikUIModalPopup {
public:
    static void Show();

private:
    void ShowPanelImpl() override;
    void Use(const UserSpell& spell);
};

// Both sides' points, and what the next turn brings. Whoever plays in the left camp stands on the left.
class PanelTopUserSpellGauge : public SelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass& type);
    void OnStarted() override;

private:
    void UpdateUI();
    void ShowSide(const char* place, Zorvik::UnitSide side);
    void ToggleTooltip();
};

// What a spell does, to be read in peace.
class PopupNoticeUserSpell : public ZorvikUIModalPopup {
public:
    static void Show(const UserSpell& spell);
};

// The spell that is being cast, by whomever. Its caster closes it.
class PopupPlayUserSpell : public ZorvikUIModalPopup {
public:
    static PopupPlayUserSpell* Show(const UserSpell& spell);
    void OnTappingOutSide() override {}
};
