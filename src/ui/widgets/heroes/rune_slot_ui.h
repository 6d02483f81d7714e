// Runes with their passives: in the places of a hero's page, and in lists.
#pragma once

#include "ui/widgets/goods/rune_ui.h"
#include "ui/widgets/heroes/special_state_ui.h"

// The passive of a rune, its level, and how far the next one is.
class RunePassiveUI : public PassiveUI {
public:
    static void Describe(engine::ComponentClass& type) { PassiveUI::Describe(type); }

    void SetRunePassive(const RunePassive* passive, int tier, int exp);  // none: an empty place
    void SetRune(const RuneItemSlot& rune);  // as strong as a fair rule lets it be

private:
    void Show(const RunePassive* passive, int level, float progress, bool isLimited);
};

class RuneSlotUI : public engine::Component {
public:
    void SetUserRune(RuneUI::SlotPointer page, int idxBaseOne) const;
    void SetUserRuneItem(RuneUI::ItemPointer item) const;
    void SetNoneUI() const { SetUserRune(nullptr, 0); }
    void SetOnClick(engine::Callback<void()> onClick) const;         // wherever it is touched …
    void SetOnPassiveClick(engine::Callback<void()> onClick) const;  // … but for the passive

    RuneUI* runeUI() const { return object().GetInChildren<RuneUI>(true); }
    RunePassiveUI* runePassiveUI() const { return object().GetInChildren<RunePassiveUI>(true); }
};
