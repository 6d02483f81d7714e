/*
 * Runs the goods bar from one table of counters, in which a row gives a widget's path, its goods
 * type, the event for its changes and, for some, a getter for the limit. Enabling the bar starts
 * the counters with the current amounts and then subscribes them to the events; disabling it
 * unsubscribes them. The events carry only the new amount, so Update has to write amount and limit
 * again when a limit changes. The static calls reach the bar through ms_self, which is set to the
 * bar created last.
 */
#include "ui/widgets/goods/top_goods_info.h"

#include "commerce/shop/panel_popup_cash_shop.h"
#include "core/scene_util.h"
#include "player/my_user_data.h"
#include "ui/tooltips/goods_tooltips.h"
#include "ui/widgets/goods/goods_ui.h"

COMPONENT(TopGoodsInfo)

using EnumData::GoodsType;

namespace {

constexpr int unlimited = std::numeric_limits<int>::max();

struct Counter {
    const char* path;
    GoodsType type;
    // Pointers to members, so that the static table needs no player; ForEachCounter binds them to
    // the current one at each call.
    engine::Event<int> UserData::*changed;
    int (UserData::*max)() const = nullptr;
};
constexpr Counter counters[] = {
    {"FoodsUI/Goods", GoodsType::Food, &UserData::OnFoodsUpdated, &UserData::GetUserMaxFood},
    {"SilverUI/Goods", GoodsType::Silver, &UserData::OnSilverUpdated, &UserData::GetUserMaxSilver},
    {"GoldUI/Goods", GoodsType::Gold, &UserData::OnGoldUpdated},
    {"StampUI/Goods", GoodsType::Stamp, &UserData::OnStampUpdated},
    {"HonorUI/Goods", GoodsType::Fame, &UserData::OnFameUpdated},
};

// Calls back for each counter, with its widget, the player's amount, and the limit.
template <class Call>
void ForEachCounter(const engine::Component& bar, Call call) {
    MyUserData& mine = Mine();
    // A bar may lack some of the widgets; their rows are skipped.
    for (const Counter& counter : counters)
        if (auto* const shown = Util::GetSpecificComponent<GoodsUI>(&bar.object(), counter.path))
            call(*shown, mine.*counter.changed, mine.info->GetOwnedGoods(counter.type),
                 counter.max ? (mine.*counter.max)() : unlimited);
}

// SetValue also has a form with a limit, so the cast picks the one that fits the event. OnDisabled
// builds the handler anew instead of keeping it, so Remove must be given the same widget and
// method as Add.
engine::Event<int>::Handler Follow(GoodsUI& counter) {
    return {&counter, static_cast<void (GoodsUI::*)(int)>(&GoodsUI::SetValue)};
}

}  // namespace

void TopGoodsInfo::Describe(engine::ComponentClass& type) {
    type.Operation("ShowFoodDetail", &TopGoodsInfo::ShowFoodDetail);
    type.Operation("ShowSilverDetail", &TopGoodsInfo::ShowSilverDetail);
    type.Operation("ShowStampDetail", &TopGoodsInfo::ShowStampDetail);
    type.Operation("ShowHonorDetail", &TopGoodsInfo::ShowHonorDetail);
}

void TopGoodsInfo::SetShown(bool isShown) {
    if (ms_self) ms_self->object().SetActive(isShown);
}
void TopGoodsInfo::Update() {
    if (ms_self)
        ForEachCounter(*ms_self,
                       [](GoodsUI& counter, auto&, int amount, int max) { counter.SetValue(amount, max); });
}

void TopGoodsInfo::OnEnabled() {
    ForEachCounter(*this, [](GoodsUI& counter, auto& changed, int amount, int max) {
        counter.Init(amount, max, 1.5f, false);
        changed.Add(Follow(counter));
    });
    if (auto* const gold = Util::GetSpecificComponent<GoodsUI>(&object(), "GoldUI/Goods"))
        gold->OnGoodsBtnClicked = PanelPopupCashShop::MoveToGoldTab;
}
void TopGoodsInfo::OnDisabled() {
    // The events are reached through the player's data, so once that is gone there is nothing to
    // unsubscribe from.
    if (!MyUserData::hasInstance()) return;
    ForEachCounter(*this, [](GoodsUI& counter, auto& changed, int, int) { changed.Remove(Follow(counter)); });
}

// A bar without that counter opens the tooltip at its own place.
static engine::Vec3 PlaceOf(const engine::Component& bar, std::string_view counter) {
    const engine::Object* const shown = bar.object().Find(counter);
    return shown ? shown->position() : bar.object().position();
}
void TopGoodsInfo::ShowFoodDetail() { PanelTooltipMoney::Show(GoodsType::Food, PlaceOf(*this, "FoodsUI")); }
void TopGoodsInfo::ShowSilverDetail() {
    PanelTooltipMoney::Show(GoodsType::Silver, PlaceOf(*this, "SilverUI"));
}
void TopGoodsInfo::ShowStampDetail() {
    PopupTooltipGoods::Show(PopupTooltipGoods::stamps, PlaceOf(*this, "StampUI"));
}
void TopGoodsInfo::ShowHonorDetail() {
    PopupTooltipGoods::Show(PopupTooltipGoods::honor, PlaceOf(*this, "HonorUI"));
}
