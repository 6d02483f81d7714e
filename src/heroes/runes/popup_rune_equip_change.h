// Another rune takes the place of one that a hero wears, and with it a part of its experience. The old one
// breaks, unless steles bring it back; they also take it off without a new one.
#pragma once

#include "core/texts/localized_text.h"
#include "heroes/runes/rune_requests.h"
#include "ui/zorvik_ui_modal_popup.h"

struct UserRuneItem;

class PopupRuneEquipChange : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    // Without a new rune the old one is only taken off. Calls back once that is decided.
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
    int m_steleId = 0;  // that is to be spent; 0: none
    engine::Callback<void()> m_callback;
};
