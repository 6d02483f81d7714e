// Boxes whose rewards are dealt before they are bought.
#include <set>

#include "core/build.h"
#include "core/enums/shops.h"
#include "core/game_time.h"
#include "data/item_kinds.h"
#include "data/tables/items.h"
#include "data/tables/shops.h"
#include "server/commerce/boxes.h"
#include "server/commerce/shops.h"
#include "server/goods.h"

using EnumData::SelectBoxStatus;

namespace {

const json::object* BoxOf(Call& call, int cashShopId) {
    return call.player["selectBoxes"].First("cashshop_id", cashShopId);
}

void GetProductId(Call& call) { call.packet["productId"] = ProductId(call.arguments.Get("cashshop_id", 0)); }

// Six different rewards. What one can only have once is dealt to its owner only when many draws have brought
// nothing else.
json::array DealRewards(Call& call, int boxType) {
    constexpr int places = 6, patience = 100;
    std::set<int> dealt;
    json::array rewards;
    for (int draws = 1; rewards.size() < places; ++draws) {
        const auto [itemId, amount] = DrawFromBox(call.world, boxType);
        const Item* const item = Rows<Item>()[itemId];
        const bool isSpare = item && Util::IsUnique(*item) && CountItems(call.player, itemId) > 0;
        if ((isSpare && draws < patience) || (dealt.contains(itemId) && draws < 2 * patience)) continue;
        dealt.insert(itemId);
        rewards.push_back({{"itemID", itemId}, {"amount", amount}});
    }
    return rewards;
}

// The first rewards, and those after a purchase, cost nothing. Refreshing them has a price that rises during
// the day.
void Refresh(Call& call) {
    const int cashShopId = call.arguments.Get("cashshop_id", 0);
    const CashShop* const product = Rows<CashShop>()[cashShopId];
    const SelectBox* const row = product ? Rows<SelectBox>()[product->boxId] : nullptr;
    Require(row && Util::OpenedContentByCountryCode(row->country), "no such box");
    ServerRecords& boxes = call.player["selectBoxes"];
    const json::object* const before = BoxOf(call, cashShopId);
    json::object& box = before ? boxes.Change(boxes.KeyOf(*before))
                               : boxes.Add({{"cashshop_id", cashShopId},
                                            {"selectbox_id", row->id},
                                            {"purchase_count", 0},
                                            {"refresh_count", 0},
                                            {"selectbox_status", ToInt(SelectBoxStatus::Purchase)}});
    Require(NumberOf(box, "purchase_count") < product->saleCount, "cannot buy more");
    const DateTime now = call.world.Now();
    const DateTime last = JsonObject(box).Get("refresh_last_date", DateTime::MinValue);
    auto count = Number(box, "refresh_count");
    if (Util::GetGMTTime(last).date() < Util::GetGMTTime(now).date()) count = 0;
    if (NumberOf(box, "selectbox_status") == ToInt(SelectBoxStatus::Refresh)) {
        Require(count < row->refreshcost.size(), "cannot refresh more");
        Pay(call.player, EnumData::GoodsType::Gold, row->refreshcost[count]);
        ++count;
    }
    box["rewards"] = DealRewards(call, row->boxType);
    box["refresh_count"] = count;
    box["refresh_last_date"] = DateOf(now);
    box["selectbox_status"] = ToInt(SelectBoxStatus::Refresh);
}

const Serves selectBoxes({{"/selectbox/getProductId", GetProductId},
                          {"/selectbox/refreshSelectBox", Refresh}});

}  // namespace

bool HasChosenBox(Call& call, int cashShopId) {
    const json::object* const box = BoxOf(call, cashShopId);
    return box && NumberOf(*box, "selectbox_status") == ToInt(SelectBoxStatus::Refresh);
}
void GiveChosenBox(Call& call, int cashShopId, json::object& given) {
    ServerRecords& boxes = call.player["selectBoxes"];
    json::object& box = boxes.Change(boxes.KeyOf(*BoxOf(call, cashShopId)));
    json::object drawn{{"items", box["rewards"]}};
    GiveDrawn(call, drawn, given);
    box["purchase_count"] = NumberOf(box, "purchase_count") + 1;
    box["selectbox_status"] = ToInt(SelectBoxStatus::Purchase);
}
