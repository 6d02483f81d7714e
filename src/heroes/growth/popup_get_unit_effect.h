// A hero joins the player: over everything else, until the player has seen enough.
#pragma once

#include "engine/objects/callback.h"
#include "ui/zorvik_ui_modal_popup.h"

class UserUnit;
struct UnitTreeNode;

class PopupGetUnitEffect : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    // The hero's serial, and the place of the lineages where he was found. Who pays with gold gets a gift.
    static void Show(std::uint64_t srl, int unitTreeNodeId, bool byGold,
                     engine::Callback<void()> callback = {});
    // One of the arena's run: who has joined it, or has now reached that grade (ArenaPresets id).
    static void ShowArenaGetUnit(std::uint64_t arenaUnitSrl, int promotionPresetId,
                                 engine::Callback<void()> callback = {});

    void OnTappingOutSide() override {}

private:
    static PopupGetUnitEffect* Open(const UserUnit* hero, engine::Callback<void()> callback);
    void Fill(const UserUnit& hero, const UnitTreeNode* giftFrom) const;
    void ClosePanelImpl() override { engine::TakeAndCall(m_callback); }

    engine::Callback<void()> m_callback;
};
