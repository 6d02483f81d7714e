// The heroes of a run through the arena: what they wear, what acts on them, and a better grade for coins.
#pragma once

#include "core/enum.h"
#include "engine/objects/routine.h"
#include "ui/zorvik_ui_modal_popup.h"

struct UserArenaUnit;
class ZorvikButton;

class PopupArenaUnitsInfo : public ZorvikUIModalPopup {
public:
    // How they joined; who fights; the best grade first; those of a kind together.
    CLASS_ENUM(UnitSortType, None, Join, Deck, Preset, Synergy)

    static void Describe(engine::ComponentClass& type);
    static void Show(bool showPromotion);  // which only the shop offers
    void OnFocusOn() override { UpdateGridUI(); }

    static std::vector<std::shared_ptr<UserArenaUnit>> Sorted(UnitSortType order);  // who is still there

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
