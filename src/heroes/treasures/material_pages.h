// The pages that use treasures up: two become one of the next tier, or each becomes something else.
#pragma once

#include "heroes/treasures/recipe_page.h"

// Has slots for treasures of one tier.
class MaterialPage : public RecipePage {
public:
    static void Describe(engine::ComponentClass& type);  // templates bind AutoSelect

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
    virtual std::size_t GetLeastCount() const { return 1; }  // that go together
    // Of the slots, in their order; none when something stands in the way, which the player hears.
    std::vector<std::uint64_t> GetMaterials() const;

    std::vector<std::uint64_t> m_srls;  // a treasure for each slot, 0 for none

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
