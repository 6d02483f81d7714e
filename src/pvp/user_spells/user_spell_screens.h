// The screens for players' spells in a match: the points, the list of spells, and the spell that is being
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

// The list from which the player chooses a spell.
class PanelUserSpell : public ZorvikUIModalPopup {
public:
    static void Show();

private:
    void ShowPanelImpl() override;
    void Use(const UserSpell& spell);
};

// Both sides' points, and their income in the next turn. The player of the left camp is shown on the left.
class PanelTopUserSpellGauge : public SelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass& type);
    void OnStarted() override;

private:
    void UpdateUI();
    void ShowSide(const char* place, Zorvik::UnitSide side);
    void ToggleTooltip();
};

// The description of a spell, which stays until the player closes it.
class PopupNoticeUserSpell : public ZorvikUIModalPopup {
public:
    static void Show(const UserSpell& spell);
};

// The spell that either player is casting. The popup stays until UserSpellAction closes it.
class PopupPlayUserSpell : public ZorvikUIModalPopup {
public:
    static PopupPlayUserSpell* Show(const UserSpell& spell);
    void OnTappingOutSide() override {}
};
