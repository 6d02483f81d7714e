// Presents a hero who has joined the player, above everything else, until the player taps its button. The
// back key does nothing meanwhile.
#pragma once

#include "engine/objects/callback.h"
#include "ui/zorvik_ui_modal_popup.h"

class UserUnit;
struct UnitTreeNode;

class PopupGetUnitEffect : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    // `unitTreeNodeId` is the hero's place in a lineage. Heroes bought with gold bring a gift.
    static void Show(std::uint64_t srl, int unitTreeNodeId, bool byGold,
                     engine::Callback<void()> callback = {});
    // Presents a hero of the arena's run: a new one, or one who has reached the grade `promotionPresetId`
    // (ArenaPresets).
    static void ShowArenaGetUnit(std::uint64_t arenaUnitSrl, int promotionPresetId,
                                 engine::Callback<void()> callback = {});

    void OnTappingOutSide() override {}

private:
    static PopupGetUnitEffect* Open(const UserUnit* hero, engine::Callback<void()> callback);
    void Fill(const UserUnit& hero, const UnitTreeNode* giftFrom) const;
    void ShowPanelImpl() override;
    void ClosePanelImpl() override;

    engine::Callback<void()> m_callback;
};
