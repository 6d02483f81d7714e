// Tells which souls runes become, and takes them apart.
#pragma once

#include "engine/objects/callback.h"
#include "engine/objects/routine.h"
#include "ui/zorvik_ui_modal_popup.h"

class PopupRuneDecomposition : public ZorvikUIModalPopup {
public:
    struct Pile {
        std::uint64_t srl;
        int amount;
    };

    static void Describe(engine::ComponentClass& type);
    // Some of one pile, or several whole ones. Calls back when any of them have gone.
    static void Show(std::vector<Pile> piles, engine::Callback<void()> onDecomposition);

private:
    void ShowPanelImpl() override;
    std::vector<std::pair<int, int>> GetSouls() const;  // Items ids, and how many
    bool HasRoom() const;
    void OnBtnDecomposition();
    engine::Routine Run();
    engine::RoutineOf<bool> RequestPart();               // of the only pile
    engine::RoutineOf<bool> Request(std::size_t count);  // the first piles as a whole

    std::vector<Pile> m_piles;
    engine::Callback<void()> m_onDecomposition;
    engine::RoutineHandle m_request;
};
