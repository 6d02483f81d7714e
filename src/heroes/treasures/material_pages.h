// The pages that use up treasures: two become one of the next tier, or each becomes something else.
#pragma once

#include "heroes/treasures/recipe_page.h"

// The base class of pages with slots for treasures of one tier.
class MaterialPage : public RecipePage {
public:
    static void Describe(engine::ComponentClass& type);  // registers AutoSelect for templates

    void UpdateUI() override;
    void Clear() override { m_srls.clear(); }
    UserItems::List GetItems() const override;
    std::vector<LocalizedText> GetTiers() const override;
    bool IsChosen(std::uint64_t itemSrl) const override { return std::ranges::count(m_srls, itemSrl) > 0; }
    engine::Routine Choose(Treasure treasure) override;

protected:
    virtual MaterialTexts GetTexts() const = 0;
    virtual std::size_t GetSlotCount() const = 0;
    virtual int GetTierCount() const = 0;
    virtual std::size_t GetLeastCount() const { return 1; }  // the number of treasures that are used together
    // The treasures in the slots, in order. Empty when they can't be used; the player is told why.
    std::vector<std::uint64_t> GetMaterials() const;

    std::vector<std::uint64_t> m_srls;  // the treasure in each slot; 0: empty

private:
    void AutoSelect();
    std::size_t Count() const;
};

class TreasureComposePage : public MaterialPage {
public:
    std::optional<EnumData::TreasureFilterMode> GetFilterMode() const override {
        return EnumData::TreasureFilterMode::Compose;
    }
    const TreasureMix* GetRecipe() const override;
    Offer GetOffer() const override;
    engine::Routine Run(bool withTickets) override;

private:
    MaterialTexts GetTexts() const override;
    std::size_t GetSlotCount() const override { return 10; }
    int GetTierCount() const override { return TreasureWorkshop::tiers - 1; }
    std::size_t GetLeastCount() const override { return 2; }
    std::vector<ConsumingGoodsPopupController::Cost> Costs(int count) const;
};

class TreasureChangePage : public MaterialPage {
public:
    std::optional<EnumData::TreasureFilterMode> GetFilterMode() const override {
        return EnumData::TreasureFilterMode::Change;
    }
    LocalizedText GetDescription() const override { return "변환 확률"; }
    std::vector<Chance> GetChances() const override;
    Offer GetOffer() const override;
    engine::Routine Run(bool withTickets) override;

private:
    MaterialTexts GetTexts() const override;
    std::size_t GetSlotCount() const override { return 14; }
    int GetTierCount() const override { return TreasureWorkshop::tiers; }
    const TreasureChange* Change() const { return TreasureWorkshop::GetChange(static_cast<int>(tier) + 1); }
    std::vector<ConsumingGoodsPopupController::Cost> Costs(int count) const;
};
