// The base class of pages with a recipe of the day: its chances, the price for excluding slots, and the
// results.
#pragma once

#include "data/treasure_workshop.h"
#include "heroes/treasures/workshop_page.h"
#include "ui/popups/consuming_popups.h"

class RecipePage : public WorkshopPage {
public:
    LocalizedText GetDescription() const override;
    std::vector<Chance> GetChances() const override;

protected:
    std::string Excluded() const;  // the excluded slots as requests name them
    // The costs are silver, and gold for each excluded slot of each treasure.
    std::vector<ConsumingGoodsPopupController::Cost> CostsOf(int silver, int count) const;
    static std::vector<Price> PricesOf(const std::vector<ConsumingGoodsPopupController::Cost>& costs);
    // Shows and counts the new treasures, which the reply lists under `member`.
    void Finish(const TreasureMix& recipe, const Reply& reply, std::string_view member,
                std::string_view cause, const std::vector<ConsumingGoodsPopupController::Cost>& costs) const;
};

// Makes treasures of materials or of shards.
class MakingPage : public RecipePage {
public:
    void UpdateUI() override;
    UserItems::List GetItems() const override;
    std::vector<LocalizedText> GetTiers() const override;
    const TreasureMix* GetRecipe() const override;
    LocalizedText GetCountLabel() const override;
    bool TakesTreasures() const override { return false; }
    Offer GetOffer() const override;
    engine::Routine Run(bool withTickets) override;

protected:
    explicit MakingPage(EnumData::TreasureMixType type) : m_type(type) {}

private:
    struct MissingMaterial {
        int itemId, amount, silver;
    };
    bool IsCraft() const { return m_type == EnumData::TreasureMixType::Craft; }

    const EnumData::TreasureMixType m_type;
};
class TreasureCraftPage : public MakingPage {
public:
    TreasureCraftPage() : MakingPage(EnumData::TreasureMixType::Craft) {}
};
class TreasurePiecePage : public MakingPage {
public:
    TreasurePiecePage() : MakingPage(EnumData::TreasureMixType::Piece) {}
};
