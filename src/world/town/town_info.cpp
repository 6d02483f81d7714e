/*
 * Keeps the acting town's figures on the panel current and collects taxes from one town or from
 * all. UpdateUI fills the whole panel, while UpdateHarvestAmount renews just the two goods
 * counters and is also driven by CentralTimer as long as the panel is enabled. The two tax
 * operations run as routines: they wait for the collecting to end, then redraw from the changed
 * town. Other screens reach the panel through Refresh.
 */
#include "world/town/town_info.h"

#include "core/central_timer.h"
#include "player/land/user_towns.h"
#include "ui/effects.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/goods_ui.h"
#include "world/map/harvest_town.h"
#include "world/map/world_map_control_flow.h"
#include "world/town/town_display.h"

using EnumData::GoodsType;
using EnumData::TownBuildingType;

COMPONENT(TownInfo)

void TownInfo::Describe(engine::ComponentClass& type) {
    type.Operation("HarvestTown", &TownInfo::HarvestTown);
    type.Operation("HarvestAllTowns", &TownInfo::HarvestAllTowns);
}

void TownInfo::Refresh() {
    if (ms_self) ms_self->UpdateUI();
}

void TownInfo::OnEnabled() { CentralTimer::instance().AddTimer(1, {this, &TownInfo::UpdateHarvestAmount}); }
void TownInfo::OnDisabled() {
    // The pair of object and method must equal the one given to AddTimer, as it identifies the
    // entry to be removed.
    if (CentralTimer::HasInstance())
        CentralTimer::instance().RemoveTimer({this, &TownInfo::UpdateHarvestAmount});
}

static std::shared_ptr<UserTown> ShownTown() { return ActingTown(); }

void TownInfo::UpdateUI() {
    const auto town = ShownTown();
    // Without an acting town the panel keeps what it shows.
    if (!town) return;
    Util::SetUILabel(object().Find("Castle/Size"), TownDisplay::CastleSize(*town));
    using enum TownBuildingType;
    for (const auto& [name, building] : {std::pair("Castle", CASTLE), std::pair("Farm", FOOD_PLANT),
                                         std::pair("Market", SILVER_PLANT), std::pair("Safe", SAFE)})
        if (const engine::Object* const row = object().Find(name))
            TownDisplay::ShowBuilding(*town, building, row->Find("Label"), row->Find("Value"));
    Util::SetUILabel(object().Find("Popularity/Value"), {"{0}/{1}", town->popularity, town->maxPopularity()});
    // Fills the counters at once instead of leaving them to the next call of the timer.
    UpdateHarvestAmount();
}

void TownInfo::UpdateHarvestAmount() {
    const auto town = ShownTown();
    if (!town) return;
    for (const auto& [path, type] :
         {std::pair("Food/Goods", GoodsType::Food), std::pair("Silver/Goods", GoodsType::Silver)}) {
        const engine::Object* const store = object().Find(path);
        if (auto* const counter = store ? store->Get<GoodsUI>() : nullptr)
            counter->Init(town->GetHarvestAmount(type), town->GetTownStorageMax(type), 1, true);
    }
}

// ---- Taxing

void TownInfo::HarvestTown() { StartRoutine(SendHarvest()); }
engine::Routine TownInfo::SendHarvest() {
    if (Harvest::TellStoresAreFull()) co_return;
    const auto taxes = co_await Harvest::CollectTown(ActingTownId());
    // No result means nothing was collected, so neither the panel nor the top goods change.
    if (!taxes) co_return;
    UpdateUI();
    Harvest::ShowOnTopGoods(*taxes);
}

void TownInfo::HarvestAllTowns() { StartRoutine(SendHarvestAll()); }
engine::Routine TownInfo::SendHarvestAll() {
    if (Harvest::TellStoresAreFull()) co_return;
    co_await WorldMapControlFlow::HarvestAll(WorldMapControlFlow::sortType::townName, true);
    // The sums are read from the shared instance after the wait, because HarvestAll leaves its
    // totals there.
    const WorldMapControlFlow& taxes = WorldMapControlFlow::instance();
    Util::ShowHarvestAll(taxes.sumFood, taxes.sumSilver);
    UpdateUI();
}
