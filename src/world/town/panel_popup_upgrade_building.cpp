/*
 * Shows a building's effect and the price of its next level, and raises it for goods or for gold.
 * Building, town and current level lead to a function id, from which effects, conditions and
 * prices are read. An upgrade checks the conditions, waits for the payment dialog, sends the
 * request and then brings player, town, scene and missions up to date before the popup closes. The
 * nation's stores take the same path, but their levels belong to the player and their castle
 * condition to the capital.
 */
#include "world/town/panel_popup_upgrade_building.h"

#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sounds_lib.h"
#include "core/texts/number_util.h"
#include "data/tables/towns.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/land/town_rules.h"
#include "player/land/user_towns.h"
#include "player/my_user_data.h"
#include "player/user_info.h"
#include "ui/application_popups.h"
#include "ui/celebrations/rank_up_effect.h"
#include "ui/construction.h"
#include "ui/popups/consuming_popups.h"
#include "ui/price.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/top_goods_info.h"
#include "world/map/world_map_control_flow.h"
#include "world/town/building_upgrades.h"
#include "world/town/town_buttons.h"
#include "world/town/town_info.h"
#include "world/town/town_main_controller.h"

using EnumData::GoodsType;
using TownUtil::UpgradeCostType;

COMPONENT(PanelPopupUpgradeBuilding)

void PanelPopupUpgradeBuilding::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("NextTownBuilding", &PanelPopupUpgradeBuilding::NextTownBuilding);
    type.Operation("PrevTownBuilding", &PanelPopupUpgradeBuilding::PrevTownBuilding);
    type.Operation("PayWithGoods", &PanelPopupUpgradeBuilding::PayWithGoods);
    type.Operation("PayWithGold", &PanelPopupUpgradeBuilding::PayWithGold);
}

void PanelPopupUpgradeBuilding::Show(TownBuildingType building) { Show(building, false); }
void PanelPopupUpgradeBuilding::ShowByShortcut(TownBuildingType building) { Show(building, true); }
void PanelPopupUpgradeBuilding::Show(TownBuildingType building, bool byShortcut) {
    auto* const popup = Util::InstantiateOnUIRoot<PanelPopupUpgradeBuilding>(PrefabsLib::upgradeBuilding());
    if (!popup) return;
    // Shortcuts only open the nation's stores, which are the same for every town.
    constexpr int townOfShortcuts = ClientConst::JENAM;
    // Everything the popup shows is derived from these three fields, so they are set before the
    // panel appears.
    popup->m_building = building;
    popup->m_byShortcut = byShortcut;
    popup->m_townId = byShortcut ? townOfShortcuts : ActingTownId();
    popup->ShowPanel();
}

// Read from the player's data at each call and not kept, which lets Upgrade find out whether a
// reply has already raised the level.
int PanelPopupUpgradeBuilding::level() const {
    const UserInfo& user = *Mine().info;
    if (m_building == TownBuildingType::USER_TOTAL_FOOD) return user.maxFoodLev;
    if (m_building == TownBuildingType::USER_TOTAL_SILVER) return user.maxSilverLev;
    return TownUtil::GetBuildingLevel((*Mine().towns)[m_townId].get(), m_building);
}
int PanelPopupUpgradeBuilding::maxLevel() const {
    return TownUtil::GetBuildingMaxLevel(m_townId, m_building);
}
int PanelPopupUpgradeBuilding::FunctionAt(int level) const {
    return TownUtil::GetFunctionIdByLevel(TownUtil::GetFunctionGroupId(m_townId, m_building), level);
}

void PanelPopupUpgradeBuilding::Step(int direction) {
    const auto town = (*Mine().towns)[m_townId];
    // In the capital the round includes the two stores of the nation after the six buildings of
    // the town.
    const int count = town && town->isCapital ? 8 : 6;
    // Adding the count keeps the sum from going negative, since the remainder in C++ takes the
    // sign of the dividend. Back from building 0 with six gives (0 - 1 + 6) % 6 = 5, and forward
    // from 5 gives 0.
    m_building = TownBuildingType{(ToInt(m_building) + direction + count) % count};
    UpdateDetailInfo();
}

void PanelPopupUpgradeBuilding::ClosePanelImpl() {
    // The player may have moved on to another clip by now, and that one must go on.
    if (m_player && m_player->clip == m_sound) m_player->Stop();
}

// ---- Contents

void PanelPopupUpgradeBuilding::UpdateDetailInfo() {
    const TownFunctionGroup* const group = BuildingUpgrades::GroupOf(m_townId, m_building);
    const int functionId = FunctionAt(level());
    const TownFunction* const now = Rows<TownFunction>()[functionId];
    // Without a function row there is neither an effect nor a price to show, so the contents stay
    // as they are.
    if (!now) return;
    // Kept for ClosePanelImpl, which recognizes the popup's own sound by it.
    m_sound = SoundsLib::GetBuildingUpgradeSE(m_townId, m_building);
    m_player = engine::SoundManager::PlaySE(m_sound);
    if (group) {
        Util::SetUILabel(object().Find("Title/Label"), group->name);
        Util::SetUISprite(object().Find("Icon"), group->icon);
        Util::SetUILabel(object().Find("Desc"), group->desc);
    }
    Util::SetUILabel(object().Find("Level"), {"LV.{0}", level()});
    // From a shortcut, stepping would lead to the buildings of the town that merely serves to look
    // up the stores.
    Util::SetObjectVisible(object().Find("Prev"), !m_byShortcut);
    Util::SetObjectVisible(object().Find("Next"), !m_byShortcut);
    ShowEffects(*now);
    ShowPrice(functionId);
}

void PanelPopupUpgradeBuilding::ShowEffects(const TownFunction& now) const {
    const auto& functions = Rows<TownFunction>();
    const bool isHighest = level() >= maxLevel();
    // Null at the highest level, which empties the gain and the second gauge below.
    const TownFunction* const next = isHighest ? nullptr : functions[FunctionAt(level() + 1)];
    const TownFunction* const top = functions[FunctionAt(maxLevel())];
    // The part of the top level's value that a level reaches: 300 of 1000 fills 0.3 of the gauge.
    // A missing row or a top value of 0 gives 0 instead of a division by zero.
    const auto share = [&](const TownFunction* of) {
        return of && top && top->resultValue > 0
                   ? static_cast<float>(of->resultValue) / static_cast<float>(top->resultValue)
                   : 0;
    };
    const auto town = (*Mine().towns)[m_townId];
    // The town's leader has no influence on the nation's stores.
    const int bonus = town && !IsOfNation() ? town->GetLeaderEffectBonus(m_building) : 0;
    const engine::Object* const effect = object().Find("Effects/1");
    Util::SetUILabel(effect->Find("Label"), BuildingUpgrades::GetFigureName(now.resultType));
    Util::SetUILabel(effect->Find("Value"), TownUtil::GetUpgradeEffectString(now.id, bonus));
    const int effectNow = TownUtil::GetUpgradeEffect(now, bonus);
    Util::SetUILabel(
        effect->Find("Delta"),
        next ? LocalizedText(" + {0}", Util::Commify(TownUtil::GetUpgradeEffect(*next, bonus) - effectNow))
             : LocalizedText());
    Util::SetUIGauge(effect->Find("Sprite_g"), share(&now));
    Util::SetUIGauge(effect->Find("Sprite_y"), share(next));

    // The experience is a reward for the next rise, so the line disappears at the highest level
    // even if the row names an amount.
    Util::SetObjectVisible(object().Find("Effects/2"), now.resultLordExp > 0 && !isHighest);
    Util::SetUILabel(object().Find("Effects/2/Label"), {"군주EXP: {0} 획득", now.resultLordExp});
    Util::SetObjectVisible(object().Find("Effects/3"), m_building == TownBuildingType::CASTLE && !isHighest);
    // Sent after the lines have been shown or hidden, so that the remaining ones can be arranged
    // anew.
    object().Find("Effects")->Send("Reposition");
}

// The reason why the building can't be raised; empty when it can.
std::string PanelPopupUpgradeBuilding::WhyNot(int functionId) const {
    // The row of the current level holds the conditions for leaving it. Only the first unmet one
    // is reported, the lord level before the castle.
    const int lordLevel = TownUtil::GetBuildingUpgradeCost(UpgradeCostType::LORDLV, functionId);
    if (Mine().info->level() < lordLevel)
        return LocalizedText("군주 레벨 {0} 이상 필요합니다.", lordLevel).Build();
    const int bound = TownUtil::GetBuildingUpgradeCost(UpgradeCostType::CASTLE, functionId);
    // The nation's stores need a high castle in the capital.
    const auto town = IsOfNation() ? Mine().towns->GetCapital() : (*Mine().towns)[m_townId];
    // The castle must be above the bound, not just equal to it: with a bound of 4, a castle of
    // level 4 is refused and the message asks for 5.
    if (TownUtil::GetBuildingLevel(town.get(), TownBuildingType::CASTLE) <= bound)
        return LocalizedText("내성 레벨 {0} 이상 필요합니다.", bound + 1).Build();
    return {};
}

void PanelPopupUpgradeBuilding::ShowPrice(int functionId) const {
    const bool isHighest = level() >= maxLevel();
    for (const char* const part : {"BtnGoods", "BtnGold"})
        Util::SetObjectVisible(object().Find(part), !isHighest);
    Util::SetObjectVisible(object().Find("Highest"), isHighest);
    // At the highest level no reason is looked for, so the lock stays hidden and only the note
    // about the highest level appears.
    const std::string why = isHighest ? std::string() : WhyNot(functionId);
    // Buttons that are locked stay visible, so the player can still read the price beside the
    // reason.
    for (const char* const part : {"BtnGoods", "BtnGold"})
        Util::SetButtonEnable(object().Find(part), why.empty());
    Util::SetObjectVisible(object().Find("Lock"), !why.empty());
    Util::SetUILabel(object().Find("Lock/Label"), why);
    const auto cost = [&](UpgradeCostType type) {
        return TownUtil::GetBuildingUpgradeCost(type, functionId);
    };
    Util::SetGoodsText(object().Find("BtnGoods/Food/Label"), GoodsType::Food, cost(UpgradeCostType::FOOD));
    Util::SetGoodsText(object().Find("BtnGoods/Silver/Label"), GoodsType::Silver,
                       cost(UpgradeCostType::SILVER));
    Util::SetGoodsText(object().Find("BtnGold/Gold/Label"), GoodsType::Gold, cost(UpgradeCostType::GOLD));
}

// ---- Raising the building

engine::Routine PanelPopupUpgradeBuilding::Upgrade(bool isByGold) {
    MyUserData& player = Mine();
    // Remembered from before the request, to tell afterwards what the reply's player data have
    // changed.
    const int levelBefore = level(), lordBefore = player.info->level();
    const int functionId = FunctionAt(levelBefore);
    // Checked here as well as in the display, so the upgrade doesn't depend on the state of the
    // buttons.
    if (levelBefore >= maxLevel() || !WhyNot(functionId).empty()) co_return;

    const TownFunctionGroup* const group = BuildingUpgrades::GroupOf(m_townId, m_building);
    const std::string_view name = group ? std::string_view(group->name) : std::string_view();
    const Town* const town = Rows<Town>()[m_townId];
    const auto cost = [&](UpgradeCostType type) {
        return TownUtil::GetBuildingUpgradeCost(type, functionId);
    };
    std::vector<ConsumingGoodsPopupController::Cost> costs;
    // Gold replaces both goods; the two kinds of payment are never mixed.
    if (isByGold)
        costs = {{GoodsType::Gold, cost(UpgradeCostType::GOLD)}};
    else
        costs = {{GoodsType::Silver, cost(UpgradeCostType::SILVER)},
                 {GoodsType::Food, cost(UpgradeCostType::FOOD)}};
    // The nation's stores belong to no single town, so the question leaves the town's name out.
    const LocalizedText question =
        IsOfNation() || !town
            ? LocalizedText("{0}을(를) 아래 비용으로 강화하시겠습니까?", name)
            : LocalizedText("{0}의 {1}을(를) 아래 비용으로 강화하시겠습니까?", town->name, name);
    // Nothing is sent until the player has agreed to the payment.
    if (!co_await ConsumingGoodsPopupController::WaitForPayment(
            {.title = "강화", .text = question, .button = "강화"}, costs))
        co_return;

    const Reply reply = co_await HttpRequest::SendAndWait(
        "/town/upgradeBuilding", {{"townid", m_townId},
                                  {"buildingType", std::string(EnumName(m_building))},
                                  {"isUsingGold", isByGold}});
    // A failed request closes the popup. After other unsuccessful replies it stays open and
    // nothing is changed.
    if (reply.failed()) ClosePanel();
    if (!reply.success()) co_return;
    // When the reply tells of an invasion, the routine ends before anything is raised, tracked or
    // counted.
    if (Util::TellTownInvaded(reply)) co_return;
    player.towns->RemoveMatchUp(m_townId);
    const char* const cause = isByGold ? "거점 건물 업그레이드(금전)" : "거점 건물 업그레이드(재화)";
    for (const auto& [type, member] :
         {std::pair(GoodsType::Silver, "deltaSilver"), std::pair(GoodsType::Food, "deltaFood"),
          std::pair(GoodsType::Gold, "deltaGold")})
        if ((type == GoodsType::Gold) == isByGold)
            PluginManager::TrackCommodity(type, cause, reply.body().Get(member, 0), true);
    engine::SoundManager::PlaySE(SoundsLib::GetAudioClip("SE/SE_Money"));
    // The upgrade can bring lord experience, so the player may have risen along with the building.
    if (player.info->level() > lordBefore) RankUpEffect::ShowRankUpEffect();

    // The level is only raised here when the reply's player data haven't done so.
    if (IsOfNation()) {
        // Without the comparison, a level already raised by the reply would go up twice.
        if (level() == levelBefore) player.info->UpgradeGoodsMax(m_building);
        Util::InstantiateOnUIRoot(PrefabsLib::m_totalFoodOrSilverBuildingUpgradeEffect());
        TopGoodsInfo::Update();
        if (TownButtons* const buttons = TownButtons::instance()) buttons->UpdateButtonsUI();
    } else {
        // The town is looked up anew after the waits and may be absent; then only the scene and
        // the info are updated.
        if (const auto upgraded = (*Mine().towns)[m_townId]; upgraded && level() == levelBefore)
            upgraded->UpgradeBuilding(m_building);
        if (TownMainController* const scene = TownMainController::instance())
            scene->UpgradeBuilding(m_building);
        TownInfo::Refresh();
    }
    // Has to follow the rise above, because the missions are given the levels that the town has
    // now.
    BuildingUpgrades::CountUpgrade(m_townId, m_building, 1);
    ClosePanel();
}
