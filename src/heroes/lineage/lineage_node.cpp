/*
 * Takes a snapshot of the player's standing at one node and derives from it how the hero can be
 * got. The constructor reads the tables and the player's data once, ways() works only on those
 * fields, and PriceOf dresses the result of CostOf for display. Nothing is refreshed later, so a
 * new node must be built after the player's progress changes.
 */
#include "heroes/lineage/lineage_node.h"

#include "core/looks/sprites_lib.h"
#include "data/kinds.h"
#include "data/tables/units.h"
#include "player/missions/user_save_flags.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"

using EnumData::GoodsType;

static UnitTreeNodeStatus StatusOf(int nodeId) {
    const auto& known = (*Mine().unitTreeNodes)[nodeId];
    // A node without a record counts as locked, and a status below locked is raised to it, so
    // ways() can test for equality.
    return known ? std::max(known->status, UnitTreeNodeStatus::locked) : UnitTreeNodeStatus::locked;
}

// This hero only becomes available late in the story.
static bool IsHeldBack(int unitId) {
    constexpr int unit = 1100002, reached = 5;
    // The value 5 still holds the hero back, and 6 releases it.
    return unitId == unit && Mine().saveflags->GetSaveFlagValue(Ids::taxTutorial) <= reached;
}

static bool AreEnoughReached(const UnitTreeNode& row) {
    const auto isReached = [](int id) { return StatusOf(id) > UnitTreeNodeStatus::locked; };
    // A node without predecessors is open from the start; any_of would return false for the empty
    // list. With one of two predecessors unlocked, andOr 1 gives false and other values give true.
    if (row.unit.empty()) return true;
    return row.andOr == 1 ? std::ranges::all_of(row.unit, isReached)
                          : std::ranges::any_of(row.unit, isReached);
}

LineageNode::LineageNode(int nodeId) : row(Rows<UnitTreeNode>()[nodeId]) {
    // An unknown id keeps the defaults, so ways() returns an empty list.
    if (!row) return;
    const MyUserData& mine = Mine();
    unit = Rows<Unit>()[row->getId];
    hero = mine.units->GetUserUnitFromID(row->getId);
    status = StatusOf(nodeId);
    isOpen = (*mine.unitTrees)[row->setId] && AreEnoughReached(*row) && !IsHeldBack(row->getId);
}

std::vector<LineageNode::Way> LineageNode::ways() const {
    if (!row || !isOpen) return {};
    // A ticket node ignores the status and offers nothing but the ticket, until the player has the
    // hero.
    if (row->ticketID > 0) return hero ? std::vector<Way>() : std::vector{Way::bypassByTicket};
    std::vector<Way> ways;
    if (status == UnitTreeNodeStatus::locked) {
        // The order decides which button a way gets. Honor and gold prices together give unlock,
        // then bypass; the stele counts only when both are absent.
        if (row->honor > 0) ways.push_back(Way::unlock);
        if (row->gold > 0) ways.push_back(Way::bypass);
        if (ways.empty() && row->steleId > 0) ways.push_back(Way::unlockByStele);
    } else if (status == UnitTreeNodeStatus::unlocked) {
        if (row->silver > 0)
            ways.push_back(Way::purchase);
        else if (row->soulId > 0)
            ways.push_back(Way::purchaseBySoul);
    }
    return ways;
}

LineageNode::Cost LineageNode::CostOf(Way way) const {
    // Needs a node with a row, which holds for every way that ways() returns.
    switch (way) {
        case Way::unlock:
            return {.goods = GoodsType::Stamp, .amount = row->honor};
        case Way::unlockByStele:
            return {.itemId = row->steleId, .amount = row->steleAmount};
        case Way::bypass:
            return {.goods = GoodsType::Gold, .amount = row->gold};
        case Way::purchase:
            return {.goods = GoodsType::Silver, .amount = row->silver};
        case Way::purchaseBySoul:
            return {.itemId = row->soulId, .amount = row->soulAmount};
        case Way::bypassByTicket:
            return {.itemId = row->ticketID, .amount = 1};
    }
    return {};
}
Price LineageNode::PriceOf(Way way) const {
    const Cost cost = CostOf(way);
    if (cost.itemId == 0) return {cost.goods, cost.amount};
    Price price = Price::OfItem(cost.itemId, cost.amount);
    const UnitTree* const tree = Rows<UnitTree>()[row->setId];
    const auto ticket =
        way == Way::bypassByTicket && tree ? SpritesLib::GetTreeTicketIcon(tree->ticketIcon) : nullptr;
    if (ticket) {
        price.icon.texture = ticket;
        // The part is set to the full texture, since a region meant for the item's own icon need
        // not fit this one.
        price.icon.part = {0, 0, ticket->size().x, ticket->size().y};
    }
    return price;
}
