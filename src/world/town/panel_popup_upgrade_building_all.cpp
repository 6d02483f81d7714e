/*
 * Lets the player aim sliders at new levels for the buildings of one town and raises them with a
 * single payment and request. Choosing a town makes it the acting one and builds a plan from its
 * present levels and the remembered wishes; the rows, the marks on the sliders and the total cost
 * are drawn from that plan. A moved slider goes through the plan, which may refuse the level, and
 * then everything is redrawn. A town has to be set before the panel is shown, because news from
 * the server rebuilds the plan from it.
 */
#include "world/town/panel_popup_upgrade_building_all.h"

#include "core/looks/prefabs_lib.h"
#include "core/texts/number_util.h"
#include "data/tables/towns.h"
#include "data/town_util.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/land/user_towns.h"
#include "player/my_user_data.h"
#include "player/user_info.h"
#include "ui/application_popups.h"
#include "ui/celebrations/pending_effect_manager.h"
#include "ui/celebrations/rank_up_effect.h"
#include "ui/construction.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/price.h"
#include "ui/widget_util.h"
#include "ui/widgets/quantity_slider.h"
#include "world/map/world_map_control_flow.h"
#include "world/town/popup_town_info_list.h"
#include "world/town/town_buttons.h"
#include "world/town/town_info.h"
#include "world/town/town_main_controller.h"

using EnumData::GoodsType;
using EnumData::TownBuildingType;

COMPONENT(PanelPopupUpgradeBuildingAll)

void PanelPopupUpgradeBuildingAll::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnPrevPageClick", &PanelPopupUpgradeBuildingAll::OnPrevPageClick);
    type.Operation("OnNextPageClick", &PanelPopupUpgradeBuildingAll::OnNextPageClick);
    type.Operation("OnUpgradeBtnClick", &PanelPopupUpgradeBuildingAll::OnUpgradeBtnClick);
}

void PanelPopupUpgradeBuildingAll::Show(std::shared_ptr<UserTown> userTown, bool hideInfoList) {
    if (!userTown) return;
    auto* const popup =
        Util::InstantiateOnUIRoot<PanelPopupUpgradeBuildingAll>(PrefabsLib::upgradeBuildingAll());
    if (!popup) return;
    if (hideInfoList) PopupTownInfoList::Close();  // gives the acting town back, so it goes first
    // The pointer is moved away here, so the test below reads the popup's own member, which
    // SetUserTown leaves null when it refuses the town.
    popup->SetUserTown(std::move(userTown));
    if (!popup->m_userTown) {  // a town under attack can't be entered
        if (hideInfoList) PopupTownInfoList::Show();
        return popup->object().Destroy();
    }
    // Set only once the town is accepted: from here on ClosePanelImpl reopens the list, while the
    // refusal above has done so by hand.
    popup->m_hidesInfoList = hideInfoList;
    popup->ShowPanel();
}

void PanelPopupUpgradeBuildingAll::ShowPanelImpl() {
    // Refill dereferences m_userTown without a test, which holds because Show calls ShowPanel only
    // after a town was set.
    Mine().towns->deserializeCallback.Add({this, &PanelPopupUpgradeBuildingAll::Refill});
}
void PanelPopupUpgradeBuildingAll::OnDestroyed() {
    Mine().towns->deserializeCallback.Remove({this, &PanelPopupUpgradeBuildingAll::Refill});
}
void PanelPopupUpgradeBuildingAll::ClosePanelImpl() {
    if (m_hidesInfoList) PopupTownInfoList::Show();
    PendingEffectManager::instance().CallEffect();
}

// ---- The chosen town

void PanelPopupUpgradeBuildingAll::SetUserTown(std::shared_ptr<UserTown> userTown) {
    if (!userTown || userTown == m_userTown) return;
    // The scene "Town" changes to the same town; if it can't, the popup keeps its town, too.
    TownButtons* const scene = TownButtons::instance();
    int& actingTown = ActingTownId();
    // A refusal returns before any member changes, so the popup goes on showing its former town.
    // ChangeTown tells the player the reason itself. Without the scene, or if the town is the
    // acting one already, there is nothing to change there and only the id is written below.
    if (scene && actingTown != userTown->id && !scene->ChangeTown(userTown->id)) return;
    actingTown = userTown->id;
    m_userTown = std::move(userTown);
    // This overwrites m_prev and m_next, one of which the arrows have just passed in. It does no
    // harm because the parameter is a copy.
    std::tie(m_prev, m_next) = TownNeighbours(m_userTown.get());
    Refill();
}
void PanelPopupUpgradeBuildingAll::Refill() {
    // The plan is built anew rather than patched, as the town or its levels may have changed. The
    // player's choice survives because ChooseLevel keeps it in ms_wishes.
    m_plan.emplace(*m_userTown, ms_wishes);
    UpdateUI();
}

void PanelPopupUpgradeBuildingAll::UpdateUI() {
    Util::SetUILabel(object().Find("Title/Label"), {"{0} 관리", m_userTown->townInfo->name});
    for (const auto& [name, town] : {std::pair("Prev", m_prev), std::pair("Next", m_next)}) {
        engine::Object* const arrow = object().Find(name);
        Util::SetObjectVisible(arrow, town != nullptr);
        if (arrow && town) Util::SetUILabel(arrow->Find("Label"), town->townInfo->name);
    }
    // Setting a slider from code may report a change like a drag does. The flag makes ChooseLevel
    // ignore it; otherwise it could call UpdateUI again in the middle of this loop.
    m_isFilling = true;
    for (int i = 0; i < TownUpgradePlan::buildingCount; ++i) ShowRow(TownBuildingType{i});
    m_isFilling = false;
    const TownUpgradePlan::Cost total = m_plan->GetTotalCost();
    Util::SetGoodsText(object().Find("Cost/Food/Label"), GoodsType::Food, total.food);
    Util::SetGoodsText(object().Find("Cost/Silver/Label"), GoodsType::Silver, total.silver);
}

void PanelPopupUpgradeBuildingAll::ShowRow(TownBuildingType building) {
    // The row is looked up by the enumerator's name, so the objects under "Buildings" have to be
    // named like the enumerators. A building without a row is skipped below.
    const engine::Object* const row = object().Find("Buildings/" + std::string(EnumName(building)));
    const TownFunctionGroup* const group = BuildingUpgrades::GroupOf(m_userTown->id, building);
    const int level = m_plan->level(building), target = m_plan->target(building);
    const int highest = TownUtil::GetBuildingMaxLevel(m_userTown->id, building);
    const auto functionAt = [&](int each) {
        // A missing group is looked up as id 0 to avoid following a null pointer; the test below
        // then leaves the row alone.
        return Rows<TownFunction>()[TownUtil::GetFunctionIdByLevel(group ? group->id : 0, each)];
    };
    const TownFunction *const now = functionAt(level), *const then = functionAt(target),
                              *const top = functionAt(highest);
    if (!row || !group || !now || !then || !top) return;

    Util::SetUILabel(row->Find("Name"), {"{0} {1}", group->name, LocalizedText("LV.{0}", level).Build()});
    Util::SetUISprite(row->Find("Icon"), group->icon);
    Util::SetUILabel(row->Find("Figure"), BuildingUpgrades::GetFigureName(now->resultType));
    const int bonus = m_userTown->GetLeaderEffectBonus(building);
    const std::string effect = TownUtil::GetUpgradeEffectString(now->id, bonus);
    // Both effects include the leader's bonus, so the gain does too. With effects of 1200 now and
    // 1500 at the target, the label gets 1200 and a gain of 300.
    const int gain = TownUtil::GetUpgradeEffect(*then, bonus) - TownUtil::GetUpgradeEffect(*now, bonus);
    Util::SetUILabel(row->Find("Value"),
                     target > level ? LocalizedText("{0} + [FFE63D]{1}[-]", effect, Util::Commify(gain))
                                    : LocalizedText(effect));
    // A share of the highest level's value, without the leader's bonus. The lower bound of 1
    // prevents a division by zero, and the casts prevent an integer division that would give 0
    // below the top.
    const auto share = [&](const TownFunction& of) {
        return static_cast<float>(of.resultValue) / static_cast<float>(std::max(top->resultValue, 1));
    };
    Util::SetUIGauge(row->Find("Bar/Now"), share(*now));
    // This bar gets the target's whole share, not just the gain: with values of 300 now, 600 at
    // the target and 1200 at the top, the bars get 0.25 and 0.5. It is emptied when nothing is to
    // be raised.
    Util::SetUIGauge(row->Find("Bar/Then"), target > level ? share(*then) : 0);

    const bool isHighest = level >= highest;
    Util::SetObjectVisible(row->Find("Slider"), !isHighest);
    Util::SetObjectVisible(row->Find("Highest"), isHighest);
    auto* const slider = isHighest ? nullptr : row->Find("Slider")->Get<QuantitySlider>();
    if (!slider) return;
    // The building is captured by value because the slider calls back long after this method has
    // returned.
    slider->OnChanged = {this, [=, this](int chosen) { ChooseLevel(building, chosen); }};
    // The castle has to rise for levels beyond the mark.
    const bool isCastle = building == TownBuildingType::CASTLE;
    // The minimum is the present level, so a building can't be lowered. The limit follows the
    // castle's target, not its level: a castle at 5 that is aimed at 7 gives the other rows a
    // limit of 8. That is why one moved slider redraws all rows.
    slider->Set({.min = level,
                 .max = highest,
                 .value = target,
                 .scaleMin = 1,
                 .scaleMax = highest,
                 .limit = isCastle ? highest : m_plan->target(TownBuildingType::CASTLE) + 1});
}

void PanelPopupUpgradeBuildingAll::ChooseLevel(TownBuildingType building, int level) {
    if (m_isFilling || level == m_plan->target(building)) return;
    // A positive result is the lord level that the message asks for. The redraw below happens in
    // that case too, and puts the slider back on the target that the plan holds.
    if (const int missing = m_plan->SetTarget(building, level); missing > 0)
        PanelPopupCenterText::Show({"군주 레벨 {0} 이상 필요합니다.", missing}, 1);
    // Keeps the plan's targets rather than the requested level, so that a refused wish isn't
    // carried to other towns.
    ms_wishes = m_plan->targets();
    UpdateUI();
}

// ---- Raising the buildings

engine::Routine PanelPopupUpgradeBuildingAll::Upgrade() {
    const TownUpgradePlan::Cost total = m_plan->GetTotalCost();
    if (total.food == 0 && total.silver == 0)
        co_return PanelPopupCenterText::Show("먼저 건물의 목표 단계를 올려 주세요.", 1.6f);
    std::string list;
    std::vector<std::string> names;
    // Runs parallel to `names`. It holds target levels, not differences: raising FOOD_PLANT from 3
    // to 5 adds its name and a 5.
    std::vector<int> levels;
    for (int i = 0; i < TownUpgradePlan::buildingCount; ++i) {
        const TownBuildingType building{i};
        const int target = m_plan->target(building);
        if (target <= m_plan->level(building)) continue;
        const TownFunctionGroup* const group = BuildingUpgrades::GroupOf(m_userTown->id, building);
        if (!list.empty()) list += ", ";
        list += LocalizedText("{0} LV.{1}(강화)", group ? std::string_view(group->name) : std::string_view(),
                              target)
                    .Build();
        names.emplace_back(EnumName(building));
        levels.push_back(target);
    }
    // The town, the names, the levels and the cost are all fixed before the first wait. News from
    // the server may replace the plan while the question is open, and the request must still match
    // what the player agreed to.
    const int townId = m_userTown->id;
    MyUserData& player = Mine();
    // Read before the request, because the comparison after the reply is what reveals a rise of
    // the lord.
    const int lordBefore = player.info->level();
    if (!co_await ConsumingGoodsPopupController::WaitForPayment(
            {.title = "강화",
             .text = {"{0}(으)로 아래 비용을 내고 강화하시겠습니까?", list},
             .button = "강화"},
            {{GoodsType::Food, total.food}, {GoodsType::Silver, total.silver}}))
        co_return;
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/town/upgradeTownBuildings", {{"townid", townId}, {"buildingTypes", names}, {"levels", levels}});
    if (!reply.success()) co_return;
    // A successful reply may still report that the town was invaded; then nothing below is counted
    // or celebrated.
    if (Util::TellTownInvaded(reply)) co_return;
    player.towns->RemoveMatchUp(townId);
    for (const auto& [type, member] :
         {std::pair(GoodsType::Silver, "deltaSilver"), std::pair(GoodsType::Food, "deltaFood")})
        PluginManager::TrackCommodity(type, "거점관리 건물강화", reply.packet().Get(member, 0), true);
    const auto raised = reply.packet().Get("buildingTypes", std::vector<TownBuildingType>());
    const auto gained = reply.packet().Get("deltaLevels", std::vector<int>());
    // The two lists belong together by index, and here they hold gained levels, not targets. The
    // shorter one sets the end, so three types with two gains count two upgrades, and a missing
    // list counts none.
    for (std::size_t i = 0; i < std::min(raised.size(), gained.size()); ++i)
        BuildingUpgrades::CountUpgrade(townId, raised[i], gained[i]);

    Util::InstantiateOnUIRoot(PrefabsLib::fxWorldMapTownUpgradeAll());
    if (player.info->level() > lordBefore) RankUpEffect::RegistRankUpEffect();
    PanelPopupCenterText::Show("성공적으로 강화되었습니다.", 1);
    PopupTownInfoList::RefreshUI();
    // The scene behind the popup shows the raised buildings.
    if (TownMainController* const scene = TownMainController::instance()) scene->ShowTown();
    TownInfo::Refresh();
}
