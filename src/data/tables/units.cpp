/*
 * Finds skins, faces, lineages and promotion rows by joining the tables on their ids. Skins are
 * reached through the items that give them: SkinOf decides whether an item counts, and the item
 * searches filter by it. A face comes from the unit's hero or straight from a skin that belongs to
 * the unit; the combined lookups try the skin first. Searches that find nothing end in 0, null or
 * an empty list.
 */
#include "data/tables/units.h"

#include "core/build.h"
#include "core/enums/items.h"
#include "data/derived.h"
#include "data/tables/items.h"

namespace {

// Id 0 stands for none, whatever a table has there.
template <class Row>
const Row* RowUnlessZero(const Table<Row>& table, int id) {
    return id == 0 ? nullptr : table[id];
}

// The skin that an item gives; none for other items and those that are not open in this country.
const Skin* SkinOf(const Item& item) {
    if (item.slot != ToInt(EnumData::ItemSlotType::SKIN) || !Util::OpenedContentByCountryCode(item.country))
        return nullptr;
    // Can still be null when skinId has no row, so callers test the result.
    return Rows<Skin>()[item.skinId];
}

template <class Matches>
std::vector<int> SkinItemsWhere(Matches matches) {
    std::vector<int> ids;
    for (const Item& item : Rows<Item>())
        if (const Skin* skin = SkinOf(item); skin && matches(*skin)) ids.push_back(item.id);
    return ids;
}

}  // namespace

namespace PermanentDataUtil {

int GetSkinItemID(int skinId) {
    // If several open items give the skin, the first one found wins.
    const Item* const item = Rows<Item>().First([&](const Item& row) {
        const Skin* const skin = SkinOf(row);
        return skin && skin->id == skinId;
    });
    return item ? item->id : 0;
}

std::vector<int> GetSkinItemIDs() {
    return SkinItemsWhere([](const Skin&) { return true; });
}

std::vector<int> GetUnitSkins(int unitID) {
    return SkinItemsWhere([&](const Skin& skin) { return skin.unitId == unitID; });
}

int GetFaceIdFromUnitId(int unitId) {
    const Unit* const unit = RowUnlessZero(Rows<Unit>(), unitId);
    const Hero* const hero = unit ? RowUnlessZero(Rows<Hero>(), unit->heroId) : nullptr;
    return hero ? hero->faceId : 0;
}

int GetFaceIdFromSkinId(int unitIdForCheck, int skinId) {
    const Skin* const skin = RowUnlessZero(Rows<Skin>(), skinId);
    return skin && skin->unitId == unitIdForCheck ? skin->face : 0;
}

int GetFaceIdFromSkinItemId(int unitIdForCheck, int skinItemId) {
    // Neither the slot nor the country is checked here, so a face is found even for an item that
    // SkinOf turns down.
    const Item* const item = RowUnlessZero(Rows<Item>(), skinItemId);
    return item ? GetFaceIdFromSkinId(unitIdForCheck, item->skinId) : 0;
}

int GetFaceIdFromUnitIdAndSkinId(int unitId, int skinId) {
    const int face = GetFaceIdFromSkinId(unitId, skinId);
    // A face of 0 covers another unit's skin, an unknown skin and a skin without a face; each
    // falls back to the hero's face.
    return face != 0 ? face : GetFaceIdFromUnitId(unitId);
}

int GetFaceIdFromUnitIdAndSkinItemId(int unitId, int skinItemId) {
    const int face = GetFaceIdFromSkinItemId(unitId, skinItemId);
    return face != 0 ? face : GetFaceIdFromUnitId(unitId);
}

}  // namespace PermanentDataUtil

// ---- Lineages and promotions

static const UnitTreeNode* NodeOf(int unitId) {
    return Rows<UnitTreeNode>().First(&UnitTreeNode::getId, unitId);
}
int Util::GetUnitTreeNodeId(int unitId) { return NodeOf(unitId) ? NodeOf(unitId)->id : 0; }
int Util::GetUnitTreeId(int unitId) { return NodeOf(unitId) ? NodeOf(unitId)->setId : 0; }
std::vector<int> Util::GetUnitTreeUnitOrderByTierDesc(int unitTreeId) {
    auto nodes =
        Rows<UnitTreeNode>().Where([=](const UnitTreeNode& node) { return node.setId == unitTreeId; });
    // Negating the tier puts high tiers first while slot and id still ascend: (tier, slot) pairs
    // (1,1), (3,2), (3,1) come out as (3,1), (3,2), (1,1).
    std::ranges::sort(nodes, {},
                      [](const UnitTreeNode* node) { return std::tuple(-node->tier, node->slot, node->id); });
    std::vector<int> units;
    for (const UnitTreeNode* const node : nodes) units.push_back(node->getId);
    return units;
}

const UnitJobLv* Util::GetUnitJobLevel(int unitId, int jobLevel) {
    // The grouped rows are shared between calls, so a lookup scans just the rows of one unit.
    static Derived rowsByUnit([] { return RowGroups(Rows<UnitJobLv>(), &UnitJobLv::unitId); });
    const auto rows = (*rowsByUnit)[unitId];
    const auto row = std::ranges::find(rows, jobLevel, &UnitJobLv::jobLv);
    return row == rows.end() ? nullptr : *row;
}
