// The effects that treasures can get by enhancement, like ones together.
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

    int TreasureEnhancePassiveId() const { return m_treasureEnhancePassiveId; }  // the strongest
    const PassiveList& passiveList() const;
    Text GetName() const;
    LocalizedText GetDesc() const { return Describe(false, false); }
    LocalizedText GetMaxDesc(bool shortDesc) const { return Describe(true, shortDesc); }

private:
    struct Range {
        int min = 0, max = 0;  // 0: none yet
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

// All that enhancing can bring to one of the two places of a treasure.
Combined GetPossible(const Item& treasure, int place);
// Those among which tickets let the player choose: without any that others surpass.
Combined GetSelectable(const Item& treasure, int place);

}  // namespace EnhancePassives
