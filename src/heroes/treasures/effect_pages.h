// The pages that give treasures effects: some are drawn, and the player decides which one stays.
#pragma once

#include "heroes/treasures/workshop_page.h"

struct CraftTreasure;

class EffectPage : public WorkshopPage {
public:
    void Clear() override;
    bool ListsBestFirst() const override { return true; }
    bool IsChosen(std::uint64_t itemSrl) const override { return m_treasure && m_treasure->srl == itemSrl; }
    engine::Routine Choose(Treasure treasure) override;

protected:
    virtual void Take(Treasure treasure) { m_treasure = std::move(treasure); }
    // Which place of the treasure waits for a decision; none when nothing does.
    virtual std::optional<int> GetUndecided(const UserItem& treasure) const = 0;
    // Brings the player back to a draw that was left open.
    void OfferUndecided();
    void Decide(const Treasure& treasure, int place);
    // How often, up to five times; 0 when the player gives up.
    engine::RoutineOf<int> AskCount(LocalizedText title, engine::Callback<LocalizedText(int)> textOf,
                                    std::function<Price(int)> priceOf);

    Treasure m_treasure;

private:
    bool m_looksForUndecided = false, m_isDeciding = false;
};

// The two places that enhancement opens.
class TreasurePassiveChangePage : public EffectPage {
public:
    TreasurePassiveChangePage() { tier = 6; }  // the highest of ordinary treasures
    static void Describe(engine::ComponentClass& type);

    void UpdateUI() override;
    UserItems::List GetItems() const override;
    std::vector<LocalizedText> GetTiers() const override;
    std::optional<EnumData::TreasureFilterMode> GetFilterMode() const override {
        return EnumData::TreasureFilterMode::PassiveChange;
    }
    Offer GetOffer() const override;
    std::optional<Offer> GetTicketOffer() const override;
    engine::Routine Run(bool withTickets) override;

private:
    void Take(Treasure treasure) override;
    std::optional<int> GetUndecided(const UserItem& treasure) const override;
    void SelectEnhancePassive(int place);
    void ShowTreasurePassiveList();
    void ProbabilityInformationClicked();

    int m_place = -1;
};

// The special effect of treasures that were crafted for heroes.
class TreasureSocketPage : public EffectPage {
public:
    static void Describe(engine::ComponentClass& type);

    void UpdateUI() override;
    LocalizedText GetListTitle() const override { return "특수효과 부여 대상 보물"; }
    LocalizedText GetDescription() const override;
    UserItems::List GetItems() const override;
    Offer GetOffer() const override;
    engine::Routine Run(bool withTickets) override;

private:
    std::optional<int> GetUndecided(const UserItem& treasure) const override;
    const CraftTreasure* Recipe() const;
    void OnPassiveListButton();
};
