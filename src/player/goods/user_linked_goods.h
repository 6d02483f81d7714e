// The player's progress in chains of products, each of which opens the next. Some chains can be started
// again.
#pragma once

#include "player/records.h"

struct UserLinkedGoods {
    std::uint64_t srl = 0, uid = 0;
    int id = 0;          // LinkedGoodses id of the chain
    int resetCount = 0;  // how often the chain was started again

    void Read(const JsonObject& json) {
        json.Read("srl", srl);
        json.Read("user_id", uid);
        json.Read("id", id);
        json.Read("reset_count", resetCount);
    }
    int maxCycleCount() const;
    bool CycleRepeatable() const { return resetCount < maxCycleCount(); }
    bool CanResetCycle() const;  // the chain is repeatable, and its last product was bought
};

class UserLinkedGoodses : public Records<UserLinkedGoods> {
public:
    UserLinkedGoodses() : Records("linkedGoodses") {}

    const Pointer& GetUserLinkedGoods(int id) const { return First(&UserLinkedGoods::id, id); }
    // Whether a product is open: the one before it in the chain was bought. Products outside of the chain are
    // open.
    static bool CheckPrecedingCondition(int linkedGoodsId, int productId);
};

struct UserLinkedGoodsNode {
    std::uint64_t srl = 0, uid = 0;
    std::uint64_t linkedGoodsSrl = 0;  // srl of the UserLinkedGoods
    int linkedGoodsPdId = 0;           // LinkedGoodses id
    int pdId = 0;                      // the product's id
    int purchaseCount = 0;

    void Read(const JsonObject& json) {
        json.Read("srl", srl);
        json.Read("linked_goods_srl", linkedGoodsSrl);
        json.Read("linked_goods_id", linkedGoodsPdId);
        json.Read("user_id", uid);
        json.Read("id", pdId);
        json.Read("purchase_count", purchaseCount);
    }
};

class UserLinkedGoodsNodes : public Records<UserLinkedGoodsNode> {
public:
    UserLinkedGoodsNodes() : Records("linkedGoodsNodes") {}

    std::vector<Pointer> GetNodesByLinkedGoodsId(int linkedGoodsId) const {
        return Where([&](const UserLinkedGoodsNode& node) { return node.linkedGoodsPdId == linkedGoodsId; });
    }
};
