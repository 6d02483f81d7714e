/*
 * Answers whether a product of a chain is open and whether the chain can start again, both from
 * the purchase counts in the player's nodes.
 */
#include "player/goods/user_linked_goods.h"

#include "data/tables/shops.h"
#include "player/my_user_data.h"
#include "player/user_data.h"

PLAYER_PART(UserLinkedGoodses)
PLAYER_PART(UserLinkedGoodsNodes)

namespace {

bool WasBought(int linkedGoodsId, int productId) {
    return Mine().userLinkedGoodsNodes->Any([=](const UserLinkedGoodsNode& node) {
        return node.linkedGoodsPdId == linkedGoodsId && node.pdId == productId && node.purchaseCount > 0;
    });
}

}  // namespace

int UserLinkedGoods::maxCycleCount() const {
    const LinkedGoods* const chain = Rows<LinkedGoods>()[id];
    return chain ? chain->cycleCount : 0;
}
bool UserLinkedGoods::CanResetCycle() const {
    // An unknown chain has 0 cycles and fails CycleRepeatable, so its missing row isn't read.
    return CycleRepeatable() && WasBought(id, Rows<LinkedGoods>()[id]->productID.Nearest(INT_MAX));
}

bool UserLinkedGoodses::CheckPrecedingCondition(int linkedGoodsId, int productId) {
    const LinkedGoods* const chain = Rows<LinkedGoods>()[linkedGoodsId];
    const int position = chain ? chain->productID.IndexOf(productId) : -1;
    // Position -1, a product outside of the chain, and 0, its first, are open at once.
    return position <= 0 ||
           WasBought(linkedGoodsId, chain->productID[static_cast<std::size_t>(position - 1)]);
}
