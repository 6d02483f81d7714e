// Possible contents of treasure boxes, as a popup lists them by tabs.
#pragma once

#include <string_view>
#include <vector>

#include "core/enums/items.h"

namespace TreasureBook {

class ObtainableBookMode {
public:
    virtual ~ObtainableBookMode() = default;
    virtual std::vector<std::string_view> GetTabs() const = 0;            // keys
    virtual std::vector<int> GetObtainableItems(int tabIndex) const = 0;  // Items ids
};

// The treasures that boxes of some tiers can give; `exclude` leaves out kinds of them.
class ObtainableTreasure : public ObtainableBookMode {
public:
    ObtainableTreasure(std::vector<int> tiers, std::vector<EnumData::ItemSlotType> exclude)
        : m_tiers(std::move(tiers)), m_exclude(std::move(exclude)) {}
    std::vector<std::string_view> GetTabs() const override { return {"전체", "무기", "방어구", "보조구"}; }
    std::vector<int> GetObtainableItems(int tabIndex) const override;

private:
    std::vector<int> m_tiers;
    std::vector<EnumData::ItemSlotType> m_exclude;
};

// The skins and heroes' own treasures that a box of the shop can give.
class ObtainableUniqueInBoxShop : public ObtainableBookMode {
public:
    explicit ObtainableUniqueInBoxShop(int boxShopId) : m_boxShopId(boxShopId) {}
    std::vector<std::string_view> GetTabs() const override { return {"전체", "장수외형", "장수보물"}; }
    std::vector<int> GetObtainableItems(int tabIndex) const override;

private:
    int m_boxShopId;
};

}  // namespace TreasureBook
