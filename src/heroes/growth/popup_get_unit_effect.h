// A hero joins the player: over everything else, until the player has seen enough.
#pragma once

#include "engine/callback.h"
#include "ui/zorvik_ui_modal_popup.h"

class UserUnit;
struct UnitTreeNode;

class PopupGetUnitEffect : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    // The hero's serial, and the place of the lineages where he was found. Who pays with gold gets a gift.
    static void Show(std::uint64_t srl, int unitTreeNodeId, bool byGold,
                     engine::Callback<void()> callback = {});

    void OnTappingOutSide() override {}

private:
    void Fill(const UserUnit& hero, const UnitTreeNode* giftFrom) const;
    void ClosePanelImpl() override { engine::TakeAndCall(m_callback); }

    engine::Callback<void()> m_callback;
};
