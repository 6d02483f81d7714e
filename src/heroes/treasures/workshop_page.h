// The base class of the treasure workshop's tabs. The workshop shows the player's treasures, the settings,
// the chances and the prices; the open tab shows the chosen treasures and does the work.
#pragma once

#include <functional>
#include <optional>

#include "core/enums/items.h"
#include "core/rounding.h"
#include "core/texts/localized_text.h"
#include "engine/objects/routine.h"
#include "player/goods/user_items.h"
#include "ui/price.h"

class ItemUI;
class PanelTreasureCraft;
class Reply;
struct TreasureMix;

class WorkshopPage : public engine::Component {
public:
    using Treasure = std::shared_ptr<UserItem>;

    virtual void UpdateUI() = 0;
    virtual void Clear() {}  // removes all chosen treasures

    // ---- What the workshop shows for the open tab

    struct Chance {
        LocalizedText what;
        int percent;
        std::vector<std::pair<int, int>> items = {};  // Items ids, each with the smallest amount
    };
    static int Percent(int weight, int sum) { return sum > 0 ? RoundToInt(100.0 * weight / sum) : 0; }
    virtual LocalizedText GetDescription() const { return {}; }
    virtual std::vector<Chance> GetChances() const { return {}; }

    virtual LocalizedText GetListTitle() const { return "보유 재료"; }
    virtual UserItems::List GetItems() const = 0;
    virtual bool ListsBestFirst() const { return false; }
    // labels for the list of tiers; empty: no such list
    virtual std::vector<LocalizedText> GetTiers() const { return {}; }
    std::size_t tier = 0;  // the chosen index in GetTiers
    virtual std::optional<EnumData::TreasureFilterMode> GetFilterMode() const { return {}; }

    // With a recipe the player can exclude slots, and make several treasures at once with some recipes.
    virtual const TreasureMix* GetRecipe() const { return nullptr; }
    virtual LocalizedText GetCountLabel() const { return {}; }

    // Whether the player can add treasures to the page. Choosing an added treasure again removes it.
    virtual bool TakesTreasures() const { return true; }
    virtual bool IsChosen(std::uint64_t /*itemSrl*/) const { return false; }
    virtual engine::Routine Choose(Treasure treasure);

    struct Offer {
        LocalizedText label;
        std::vector<Price> prices = {};
        bool isEnabled = true;
    };
    virtual Offer GetOffer() const = 0;
    virtual std::optional<Offer> GetTicketOffer() const { return {}; }
    virtual engine::Routine Run(bool withTickets) = 0;

protected:
    PanelTreasureCraft& workshop() const;
    static Offer OfferForItems(LocalizedText label, int itemId, int amount);

    static engine::RoutineOf<bool> Ask(LocalizedText title, LocalizedText text, LocalizedText yes);
    // Asks whether the treasure may be used up. A worn one is taken off its hero first.
    struct MaterialTexts {
        const char *wornTitle, *wornText, *enhancedTitle, *enhancedText;
    };
    engine::RoutineOf<bool> CanUseUp(Treasure treasure, MaterialTexts texts);
    // a tap shows the button that removes the treasure
    void ShowTreasure(engine::Object* icon, const Treasure& treasure) const;
    static bool HasStones(int count);  // tells the player when there are too few
    // Plays a sound when another treasure replaces the chosen one.
    static void PlaySwap(const Treasure& before, const Treasure& next);
    // Call it after the treasure's effects have changed, to update the hero who wears it.
    static void CheckWearer(const UserItem& treasure);
    // Tells the player why the server has refused.
    void Explain(const Reply& reply) const;
};
