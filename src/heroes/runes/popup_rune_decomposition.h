// Shows the souls that runes become, and decomposes the runes.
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
    // A single pile can be decomposed in part, several only as a whole. The callback runs when at least one
    // pile was decomposed.
    static void Show(std::vector<Pile> piles, engine::Callback<void()> onDecomposition);

private:
    void ShowPanelImpl() override;
    std::vector<std::pair<int, int>> GetSouls() const;  // Items ids with their amounts
    bool HasRoom() const;
    void OnBtnDecomposition();
    engine::Routine Run();
    engine::RoutineOf<bool> RequestPart();               // decomposes a part of the only pile
    engine::RoutineOf<bool> Request(std::size_t count);  // decomposes the first `count` piles as a whole

    std::vector<Pile> m_piles;
    engine::Callback<void()> m_onDecomposition;
    engine::RoutineHandle m_request;
};
