// Pages that give effects to treasures: effects are drawn at random, and the player keeps one of them.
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
    // The treasure's place with drawn effects that the player hasn't decided on; none when there are none.
    virtual std::optional<int> GetUndecided(const UserItem& treasure) const = 0;
    // Offers to finish a draw that the player has left undecided.
    void OfferUndecided();
    void Decide(const Treasure& treasure, int place);
    // Asks for the number of draws, up to five; 0 when the player cancels.
    engine::RoutineOf<int> AskCount(LocalizedText title, engine::Callback<LocalizedText(int)> textOf,
                                    std::function<Price(int)> priceOf);

    Treasure m_treasure;

private:
    bool m_looksForUndecided = false, m_isDeciding = false;
};

// Draws effects for the two places that enhancement opens.
class TreasurePassiveChangePage : public EffectPage {
public:
    TreasurePassiveChangePage() { tier = 6; }  // the index of the highest ordinary tier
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

// Draws the special effect of treasures that were crafted for heroes.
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
