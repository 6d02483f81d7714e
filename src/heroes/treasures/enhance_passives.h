// The effects that treasures can get by enhancement; similar ones are combined.
#pragma once

#include "core/texts/localized_text.h"
#include "data/columns.h"

struct Item;
struct Passive;
struct PassiveList;
struct TreasureEnhancePassive;

class TreasureEnhancePassiveCombinedData {
public:
    void AppendInfo(const PassiveList& list, const TreasureEnhancePassive& enhancePassive);

    // the id of the strongest effect
    int TreasureEnhancePassiveId() const { return m_treasureEnhancePassiveId; }
    const PassiveList& passiveList() const;
    Text GetName() const;
    LocalizedText GetDesc() const { return Describe(false, false); }
    LocalizedText GetMaxDesc(bool shortDesc) const { return Describe(true, shortDesc); }

private:
    struct Range {
        int min = 0, max = 0;  // 0: no value yet
        void Add(int value);
        std::string Text(bool maxOnly) const;
    };
    LocalizedText Describe(bool maxOnly, bool shortDesc) const;

    int m_treasureEnhancePassiveId = 0;
    Range m_value, m_rate;
    std::vector<int> m_tile, m_condition1, m_condition2;
};

namespace EnhancePassives {

using Combined = std::vector<std::shared_ptr<TreasureEnhancePassiveCombinedData>>;

// All effects that enhancement can bring to one of the treasure's two places.
Combined GetPossible(const Item& treasure, int place);
// The effects that the player can choose with tickets, without those that others surpass.
Combined GetSelectable(const Item& treasure, int place);

}  // namespace EnhancePassives
