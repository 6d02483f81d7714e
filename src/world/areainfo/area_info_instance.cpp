// The panel about an instance: what entering it costs, and what it brings.
#include "core/texts/number_util.h"
#include "data/tables/instances.h"
#include "engine/widgets/grid.h"
#include "modes/instances/auto_clear.h"
#include "modes/instances/instance_details.h"
#include "player/goods/goods.h"
#include "player/missions/user_instance.h"
#include "ui/reward_grid.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/item_ui.h"
#include "world/areainfo/panel_area_info.h"
#include "world/map/world_map_controller.h"
#include "world/map/world_map_instance.h"

using EnumData::GoodsType;
using AutoClearState = UserInstance::AutoClearState;

// Draws the instance in m_userInstance, which must be set; the static overload with an id is the
// one that chooses the place. m_userTown may be set as well, but nothing of the town is drawn
// here.
void PanelAreaInfo::ShowInstance() {
    ShowGroups({"Top/AutoClear", "Top/AutoClearState", "InfoListEvent", "BottomBtn/BtnEnter",
                "BottomBtn/BtnAutoClear"});
    const Instance& row = *m_userInstance->instData;
    InstanceDetails::ShowStamps(*Part("Top"), row, m_userInstance.get());
    const engine::Object* const list = Part("InfoListEvent");
    InstanceDetails::Show(*list, row, m_userInstance.get());
    // As with battle fields, difficulty counts from zero: 0 lights one star, 3 lights four.
    for (int i = 0; i < 5; ++i)
        Util::SetUISprite(list->Find("Difficulty/Sprite" + std::to_string(i)),
                          i <= row.difficulty ? "star_n" : "star_d");
    // Shows or hides the price box, which lies in the table below, and so has to come before the
    // table is laid out.
    ShowPriceOfInstance();

    const engine::Object* const table = list->Find("Scroll View/Table");
    // Without units in the row the whole section is hidden, not just left with an empty grid.
    Util::SetObjectVisible(table->Find("UnitList"), !row.unit.empty());
    std::vector<RewardInfo> heroes;
    for (const int id : row.unit) heroes.push_back({.type = RewardInfo::Type::Unit, .id = id});
    Util::AddRewardUI(table->Find("UnitList/Scroll View/Grid"), heroes, {.scale = 0.7f});
    InstanceDetails::ResetScroll(table->Find("UnitList/Scroll View"));
    // Laid out only after its sections have been shown, hidden and filled, as their places depend
    // on that. The outer scroll view is reset last, over the finished table.
    if (auto* const layout = table->Get<engine::Table>()) layout->Reposition();
    InstanceDetails::ResetScroll(list->Find("Scroll View"));

    // A grey button still takes taps, and then says why the instance can't be cleared.
    constexpr engine::Color white, grey{0.5f, 0.5f, 0.5f};
    // The comparison relies on the order of the enum: CanFreeAutoClear and every state after it
    // count as clearable.
    const bool canClear = m_userInstance->GetAutoClearState() >= AutoClearState::CanFreeAutoClear;
    // Both colours are set on each drawing, because the panel is reused and would otherwise keep
    // the grey of the instance before.
    Util::SetUISpriteColor(Part("BottomBtn/BtnAutoClear"), canClear ? white : grey);
    Util::SetLabelColor(Part("BottomBtn/BtnAutoClear/Label"), canClear ? white : grey);
}

// The panel has room for two kinds of goods; silver alone goes to the second place.
void PanelAreaInfo::ShowPriceOfInstance() const {
    const Instance& row = *m_userInstance->instData;
    std::vector<std::pair<GoodsType, int>> prices;
    // The order of this list decides the places: food 300 and silver 200 put food first and silver
    // second. Amounts below 1 are left out, and the honor column is paid in stamps.
    for (const auto& price :
         {std::pair(GoodsType::Gold, row.gold), std::pair(GoodsType::Food, row.food),
          std::pair(GoodsType::Silver, row.silver), std::pair(GoodsType::Stamp, row.honor)})
        if (price.second >= 1) prices.push_back(price);
    const engine::Object* const box = Part("InfoListEvent/Scroll View/Table/Costbg");
    Util::SetObjectVisible(Part("InfoListEvent/Scroll View/Table/Costbg"), !prices.empty());
    if (prices.empty()) return;
    // Silver 500 alone becomes food 0, silver 500. The list then has two entries, so the next step
    // adds nothing.
    if (prices.size() == 1 && prices[0].first == GoodsType::Silver)
        prices.insert(prices.begin(), {GoodsType::Food, 0});
    // Any other single kind gets a zero of silver behind it: gold 10 becomes gold 10, silver 0.
    // Without this prices[1] below wouldn't exist.
    if (prices.size() == 1) prices.push_back({GoodsType::Silver, 0});
    // The paths name places, not kinds: icon_food may well show gold, which is why the picture is
    // set along with the amount.
    for (const auto& [path, price] :
         {std::pair("Goods/icon_food", prices[0]), std::pair("Goods/icon_silver", prices[1])}) {
        engine::Object* const icon = box->Find(path);
        Util::SetUISprite(icon, Util::GetGoodsSpriteNameOfIconAtlas(price.first));
        if (icon) Util::SetUILabel(icon->Find("value"), Util::Commify(price.second));
    }
    engine::Object* const item = box->Find("inst_item");
    Util::SetObjectVisible(item, !row.itemUse.empty());
    // Only the first entry of itemUse is shown, and the widget is looked for only when there is
    // one.
    if (auto* const icon = item && !row.itemUse.empty() ? item->GetInChildren<ItemUI>(true) : nullptr)
        icon->SetItem(*row.itemUse.begin());
}

void PanelAreaInfo::EnterInstance() {
    // Its own shared pointer keeps the instance alive while the panel closes, whatever that does
    // to the member.
    const auto instance = m_userInstance;
    ClosePanel();
    if (instance) WorldMapInstance::EnterInstance(*instance);
}

void PanelAreaInfo::AutoClearInstance() {
    if (!m_userInstance) return;
    // The callback captures nothing of the panel and goes through the static ClosePopup, which
    // does nothing if the panel is no longer open when the clearing ends.
    AutoClear::Clear(m_userInstance, [](const AutoClear::List&) {
        PanelAreaInfo::ClosePopup();
        if (WorldMapController* const map = WorldMapController::instance()) map->ShowInstance(true);
    });
}
