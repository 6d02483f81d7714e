// Runes with their passives, on a hero's page and in lists.
#pragma once

#include "ui/widgets/goods/rune_ui.h"
#include "ui/widgets/heroes/special_state_ui.h"

// The passive of a rune, with its level and the progress to the next one.
class RunePassiveUI : public PassiveUI {
public:
    static void Describe(engine::ComponentClass& type) { PassiveUI::Describe(type); }

    void SetRunePassive(const RunePassive* passive, int tier, int exp);  // null: an empty place
    void SetRune(const RuneItemSlot& rune);  // shows the level that a fair rule allows

private:
    void Show(const RunePassive* passive, int level, float progress, bool isLimited);
};

class RuneSlotUI : public engine::Component {
public:
    void SetUserRune(RuneUI::SlotPointer page, int idxBaseOne) const;
    void SetUserRuneItem(RuneUI::ItemPointer item) const;
    void SetNoneUI() const { SetUserRune(nullptr, 0); }
    void SetOnClick(engine::Callback<void()> onClick) const;  // for taps on any part
    // for taps on the passive; call it after SetOnClick
    void SetOnPassiveClick(engine::Callback<void()> onClick) const;

    RuneUI* runeUI() const { return object().GetInChildren<RuneUI>(true); }
    RunePassiveUI* runePassiveUI() const { return object().GetInChildren<RunePassiveUI>(true); }
};
