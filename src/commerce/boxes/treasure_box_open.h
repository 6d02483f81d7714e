// Opened boxes. Each card hides a gain until it is turned; only then can the screen be left.
#pragma once

#include "commerce/boxes/treasure_purchase_popup.h"
#include "ui/zorvik_ui_modal_popup.h"

class TreasureBoxOpen : public ZorvikUIModalPopup {
public:
    using Results = std::vector<TreasurePurchasePopup::TreasureBoxResult>;

    static void Describe(engine::ComponentClass& type);
    struct Box {
        std::shared_ptr<engine::Texture> picture;
        std::string_view boxEffect;  // the name of what shines around the box
    };
    // Some openings bring an extra reward: `bonusRewardId` of Rewards, `bonusShares` times.
    static TreasureBoxOpen* Show(const Box& box, const Results& results, int bonusRewardId = 0,
                                 int bonusShares = 1);

    // Tells everybody of a rare treasure, or of a new look for a hero.
    static void Announce(std::string_view boxName, int itemId);

    void OnTappingOutSide() override;

protected:
    static constexpr std::size_t MAX_COUNT_GACHA = 11;
    void Fill(const Box& box, const Results& results);
    std::vector<engine::Object*> Cards() const;
    void OnOpenAll();
    bool IsAllOpen() const;
    virtual void OnAllOpen();

private:
    void ShowCard(engine::Object& card, const TreasurePurchasePopup::TreasureBoxResult& result);
    void Open(engine::Object& card);
    engine::Routine OpenAll();

    std::vector<engine::Ref<engine::Object>> m_cards;
    bool m_isReplaced = false;  // there is one card, and the text below it explains the replacement
};
