// A tab of the treasure workshop. The workshop lists the player's treasures, and shows the settings, chances
// and prices of what the open tab does; the tab shows what it was given, and does it.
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
    virtual void Clear() {}  // gives back what was chosen

    // ---- What the workshop shows around it

    struct Chance {
        LocalizedText what;
        int percent;
        std::vector<std::pair<int, int>> items = {};  // Items ids, each with the least number that comes
    };
    static int Percent(int weight, int sum) { return sum > 0 ? RoundToInt(100.0 * weight / sum) : 0; }
    virtual LocalizedText GetDescription() const { return {}; }
    virtual std::vector<Chance> GetChances() const { return {}; }

    virtual LocalizedText GetListTitle() const { return "보유 재료"; }
    virtual UserItems::List GetItems() const = 0;
    virtual bool ListsBestFirst() const { return false; }
    virtual std::vector<LocalizedText> GetTiers() const { return {}; }  // to narrow the list by
    std::size_t tier = 0;                                               // of these
    virtual std::optional<EnumData::TreasureFilterMode> GetFilterMode() const { return {}; }

    // A recipe lets players leave out slots; some make several at once.
    virtual const TreasureMix* GetRecipe() const { return nullptr; }
    virtual LocalizedText GetCountLabel() const { return {}; }

    // Treasures that can be given to it: again takes one back.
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

    static engine::RoutineOf<bool> Ask(LocalizedText title, LocalizedText text, LocalizedText yes);
    // Whether the treasure may be used up. A worn one is taken off its hero first.
    struct MaterialTexts {
        const char *wornTitle, *wornText, *enhancedTitle, *enhancedText;
    };
    engine::RoutineOf<bool> CanUseUp(Treasure treasure, MaterialTexts texts);
    void ShowTreasure(engine::Object* icon, const Treasure& treasure) const;  // a tap takes it back
    static bool HasStones(int count);  // the player hears when they don't suffice
    // When another treasure takes the place of the chosen one.
    static void PlaySwap(const Treasure& before, const Treasure& next);
    // Its effects have changed, and with them the hero who wears it.
    static void CheckWearer(const UserItem& treasure);
    // Tells why the server has refused.
    void Explain(const Reply& reply) const;
};
