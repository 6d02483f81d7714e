// The heroes of a run through the arena: treasures, passives, and promotion to a better preset for coins.
#pragma once

#include "core/enum.h"
#include "engine/objects/routine.h"
#include "ui/zorvik_ui_modal_popup.h"

struct UserArenaUnit;
class ZorvikButton;

class PopupArenaUnitsInfo : public ZorvikUIModalPopup {
public:
    // Sorts heroes by: their arrival in the run; the deck; the best preset; the synergy type.
    CLASS_ENUM(UnitSortType, None, Join, Deck, Preset, Synergy)

    static void Describe(engine::ComponentClass& type);
    // showPromotion: heroes can be promoted, which only the shop offers
    static void Show(bool showPromotion);
    void OnFocusOn() override { UpdateGridUI(); }

    // Heroes who are still in the run.
    static std::vector<std::shared_ptr<UserArenaUnit>> Sorted(UnitSortType order);

private:
    using UnitPointer = std::shared_ptr<UserArenaUnit>;

    void ShowPanelImpl() override;
    void OnTabChanged(ZorvikButton& tab);
    void UpdateGridUI();
    void UpdateRow(engine::Object& row, const UnitPointer& unit);
    void UpdateTreasures(const engine::Object& row, const UnitPointer& unit);
    void UpdatePassives(const engine::Object& row, const UnitPointer& unit);
    void OnSelectItem(std::uint64_t srl);

    void OnTreasureListButton();
    void OnPassiveListButton();
    void OnPromotionButton();
    engine::Routine Promote();

    bool m_showPromotion = false;
    std::uint64_t m_selected = 0;
    engine::RoutineHandle m_request;
};
