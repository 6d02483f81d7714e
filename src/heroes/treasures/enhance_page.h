// The page for enhancing treasures, which shows the possible results before an attempt.
#pragma once

#include "heroes/treasures/workshop_page.h"
#include "ui/popups/consuming_popups.h"

struct TreasureEnhance;

class TreasureEnhancePage : public WorkshopPage {
public:
    TreasureEnhancePage() { tier = 6; }  // the index of the highest ordinary tier
    static void Describe(engine::ComponentClass& type);

    void UpdateUI() override;
    void Clear() override { Take(nullptr); }
    UserItems::List GetItems() const override;
    bool ListsBestFirst() const override { return true; }
    std::vector<LocalizedText> GetTiers() const override;
    std::optional<EnumData::TreasureFilterMode> GetFilterMode() const override {
        return EnumData::TreasureFilterMode::Enhance;
    }
    bool IsChosen(std::uint64_t itemSrl) const override;
    engine::Routine Choose(Treasure treasure) override;
    Offer GetOffer() const override;
    std::optional<Offer> GetTicketOffer() const override;
    engine::Routine Run(bool withTickets) override;

    // The labels of all tiers, followed by those for heroes' own treasures and for crafted ones.
    static std::vector<LocalizedText> GetAllTiers();
    static UserItems::List GetTreasures(std::size_t tier);

private:
    enum class Help { none, keeper, guarantee };

    void Take(Treasure treasure);
    const TreasureEnhance* NextStep() const;
    void ShowOutcome(std::string_view block, int rate, int change, bool isVisible) const;
    void AddFixedLevel();
    void RemoveFixedLevel();
    void UseKeeper() { StartRoutine(Switch(Help::keeper)); }
    void UseGuarantee() { StartRoutine(Switch(Help::guarantee)); }
    engine::Routine Switch(Help help);
    void ShowTreasurePassiveList();
    // Why the chosen treasure can't be enhanced now; nullptr: it can.
    const char* Refusal() const;
    // `help`: the tickets against a failure, which are taken as well; a count of 0: none
    static engine::RoutineOf<bool> AskToPay(Treasure treasure, int fixedLevels, bool withTickets,
                                            ConsumingItemsPopupController::Cost help);

    Treasure m_treasure;
    Help m_help = Help::none;
    int m_fixedLevels = 0;  // the number of levels in one attempt that can't fail; 0: an ordinary attempt
};
