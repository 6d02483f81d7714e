// Replaces a hero's rune by another, which takes over a part of the experience. The old rune breaks unless
// the player spends steles to get it back. With steles it can also be removed without a new one.
#pragma once

#include "core/texts/localized_text.h"
#include "heroes/runes/rune_requests.h"
#include "ui/zorvik_ui_modal_popup.h"

struct UserRuneItem;

class PopupRuneEquipChange : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    // Without `rune` the old one is only removed. The callback runs when the change is done.
    static void Show(const RuneUtil::Place& place, std::shared_ptr<UserRuneItem> rune,
                     engine::Callback<void()> callback);

private:
    void ShowPanelImpl() override;
    void UpdateUI() const;
    void OnToggleStele(int steleId);
    engine::Routine AskForStele(int steleId);
    void ChangeRune() { StartRoutine(RunChanging()); }
    engine::Routine RunChanging();
    engine::RoutineOf<bool> Confirm(LocalizedText title, LocalizedText text) const;

    RuneUtil::Place m_place;
    std::shared_ptr<UserRuneItem> m_rune;
    int m_steleId = 0;  // the kind of stele to be spent; 0: none
    engine::Callback<void()> m_callback;
};
