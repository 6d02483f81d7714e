/*
 * Shows how popular the player is in one castle or in the whole nation, collects tributes, and
 * raises popularity for food, silver or royal letters. The two popups built on
 * PanelPopupPopularityBase redraw themselves whenever the player's towns are deserialized, so a
 * request needn't refresh them itself. Single steps from the nation's popup and several at once
 * from PopupRiotPlusByNation both pass through CanRecover and then WinOver, which takes the
 * payment, asks the server and reports what was spent. Popularity isn't changed here directly; it
 * is read from the player's towns and states.
 */
#include "world/nation/popularity.h"

#include <numeric>

#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "core/texts/time_texts.h"
#include "data/kinds.h"
#include "data/tables/towns.h"
#include "data/town_util.h"
#include "guild/missions/guild_missions.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/land/user_states.h"
#include "player/land/user_towns.h"
#include "player/my_user_data.h"
#include "ui/application_popups.h"
#include "ui/construction.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/popup_get_reward.h"
#include "ui/reward_grid.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "ui/widgets/quantity_slider.h"
#include "world/map/world_map_control_flow.h"
#include "world/menu/panel_world_map_main.h"
#include "world/nation/tributes.h"
#include "world/town/town_display.h"

COMPONENT(PanelPopupPopularityTown)
COMPONENT(PanelPopupPopularityNation)
COMPONENT(PopupRiotPlusByNation)

using EnumData::GoodsType;
using EnumData::PopularityRecoveryType;

// Colours are mixed with some white, since violet and blue could hardly be read on dark panels.
void ShowPopularityGrade(engine::Object* label, int grade) {
    // The grade is used as an index without a check, so it must lie within popularityGradeColor.
    // With 0.35 of white mixed in, a channel of 0.2 becomes 0.2 + 0.8 * 0.35 = 0.48.
    Util::SetUILabel(label, engine::Lerp(ClientConst::popularityGradeColor[grade], engine::Color(), 0.35f),
                     Util::GetPopularityGradeString(grade));
}

namespace {

// The ways to raise popularity, by PopularityRecoveryType; the one without goods costs royal letters.
constexpr struct {
    // The entries are indexed by the enum's number, and the loops of the nation's popup run up to
    // Max, so each way below Max needs its entry here in the same order.
    GoodsType goods;
    // The resource is named to the player in the popup for several steps; the cause labels the
    // spending in PluginManager::TrackCommodity.
    const char *resource, *cause;
} ways[] = {{GoodsType::Food, "군량", "국가민심(연회)"},
            {GoodsType::Silver, "은전", "국가민심(은휼)"},
            {GoodsType::None, "칙서", "국가민심(토벌)"}};

Price RecoveryPrice(PopularityRecoveryType way, int amount) {
    const GoodsType goods = ways[ToInt(way)].goods;
    return goods == GoodsType::None ? Price::OfItem(Ids::royalLetter, amount) : Price(goods, amount);
}
// Covers one step over the towns together. CanRecover takes a cost of 0 to mean that there is no
// castle to raise.
int CostOfOneStep(PopularityRecoveryType way) { return Mine().towns->GetTotalPopularityRecoverCost(way, 1); }

// Whether popularity can still rise in any castle; otherwise the player is told so.
bool CanRecover(PopularityRecoveryType way) {
    // The share is a fraction, with 1 for full. It is tested first, so that a nation at its
    // maximum gets this message and not the one about missing castles.
    if (Mine().states->GetNationPopularityPercent() >= 1) {
        PanelPopup1BtnConfirm::ShowPopup("민심 최대치",
                                         "보유한 거점들의 민심이 두터워 더 이상 증가시킬 수 없습니다.");
        return false;
    }
    if (CostOfOneStep(way) > 0) return true;
    PanelPopup1BtnConfirm::ShowPopup("알림", "대상 거점이 없습니다.");
    return false;
}

// Raises popularity in `steps` steps; 0 asks the server for its plain single step. False when the player
// doesn't pay.
engine::RoutineOf<bool> WinOver(PopularityRecoveryType way, int steps, int cost) {
    // These refer to the constant table, so they stay valid while the routine waits for the
    // payment and the reply.
    const auto& [goods, resource, cause] = ways[ToInt(way)];
    PaymentQuestion question{.title = "민심 증가",
                             .text = "보유한 거점들의 민심을 아래 비용으로 증가시키겠습니까?",
                             .button = "증가"};
    const bool isPaid = goods == GoodsType::None ? co_await ConsumingItemsPopupController::WaitForPayment(
                                                       std::move(question), {{Ids::royalLetter, cost}})
                                                 : co_await ConsumingGoodsPopupController::WaitForPayment(
                                                       std::move(question), {{goods, cost}});
    if (!isPaid) co_return false;
    RequestArguments arguments{{"recoverType", ToInt(way)}};
    // Left out for 0, so the request then carries the way alone.
    if (steps > 0) arguments.push_back({"applyCount", steps});
    // The server knows this address only with the blank at its end.
    const Reply reply =
        co_await HttpRequest::SendAndWait("/town/manageNationPopularity ", std::move(arguments));
    // True says only that the player agreed to pay, not that the server did its part, so the popup
    // for several steps closes after a failed request too.
    if (!reply.success()) co_return true;

    // What is reported comes from the reply and not from the agreed cost, since the server may
    // have raised only some of the castles.
    const JsonObject spent = reply.body().Object("cost");
    for (const auto& [name, type] :
         {std::pair("food", GoodsType::Food), std::pair("silver", GoodsType::Silver),
          std::pair("honor", GoodsType::Fame), std::pair("gold", GoodsType::Gold)})
        if (const int amount = spent.Get(name, 0); amount > 0)
            PluginManager::TrackCommodity(type, cause, amount, true);
    // Letters are an item and not goods, so they count towards the guild's mission for used items
    // instead of being tracked as a commodity.
    if (const int letters = spent.Get("item", 0); letters > 0)
        GuildMissions::OnUpdateMission(EnumData::GuildMissionCheckType::USE_ITEM, letters,
                                       GuildMissions::FlushType::Immediately, {Ids::royalLetter});
    Util::InstantiateOnUIRoot(PrefabsLib::popularityRecoverEffect());
    if (reply.body().Get("haveLostTowns", false))
        Util::ShowTownsFallenPopup(
            "일부 거점이 함락되어 가능한 거점에 대해서만 비용을 소비해 민심이 증가되었습니다.",
            PanelPopupPopularityNation::Close);
    co_return true;
}

}  // namespace

void PanelPopupPopularityBase::ShowPanelImpl() {
    // Subscribed before the first drawing; from then on new town data calls UpdateUI by itself.
    Mine().towns->deserializeCallback.Add({this, &PanelPopupPopularityBase::UpdateUI});
    UpdateUI();
}
void PanelPopupPopularityBase::OnDestroyed() {
    // Must name the same object and method as the Add in ShowPanelImpl, or the towns would go on
    // calling a destroyed popup.
    Mine().towns->deserializeCallback.Remove({this, &PanelPopupPopularityBase::UpdateUI});
}

// ---- Popularity in a castle

void PanelPopupPopularityTown::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("Receive", &PanelPopupPopularityTown::Receive);
}
void PanelPopupPopularityTown::Show(int townId) {
    auto* const popup =
        Util::InstantiateOnUIRoot<PanelPopupPopularityTown>(PrefabsLib::townPopularityPopup());
    if (!popup) return;
    // Set before ShowPanel, because the first UpdateUI looks the town up by this id.
    popup->m_townId = townId;
    popup->ShowPanel();
}

void PanelPopupPopularityTown::UpdateUI() {
    const auto& town = (*Mine().towns)[m_townId];
    // The town may be missing from the player's towns when new data arrives; the popup then keeps
    // what it last showed.
    if (!town) return;
    TownDisplay::ShowPicture(object().Find("Picture"), *town);
    ShowPopularityGrade(object().Find("Grade"), town->popularityGrade());
    Util::SetUILabel(object().Find("Popularity"), {"({0}/{1})", town->popularity, town->maxPopularity()});
    Util::SetUILabel(object().Find("Standard/Value"), {"민심 {0}이상", town->GetMinPopularityForReward()});
    const bool paysTributes = town->GetPopularityRewardTerm() > 0;
    const TimeSpan remaining = town->GetTributeRemainingTime();
    // Due only once the remaining time is below zero; at exactly zero the countdown is still shown
    // and the button stays disabled. A town without a reward term shows a dash and is never due.
    const bool isDue = paysTributes && remaining < TimeSpan();
    Util::SetUILabel(object().Find("Remaining/Value"), !paysTributes ? LocalizedText("-")
                                                       : isDue       ? LocalizedText("수령 가능")
                                                                     : Util::GetRemainingTime(remaining));
    Util::SetButtonEnable(object().Find("BtnReceive"), isDue);
    Util::SetUILabel(object().Find("Tribute"),
                     {"{0} {1}의 진상품", town->localizedRegionName(), town->localizedTownName()});
    Util::AddRewardUI(object().Find("Rewards"),
                      RewardInfo::GetRewardInfos(town->townInfo->popularityReward,
                                                 EnumData::RewardType{town->townInfo->popularityType}),
                      {.scale = 0.8f});
}

void PanelPopupPopularityTown::Receive() {
    if (!m_request.IsRunning()) m_request = StartRoutine(RequestTribute());
}
engine::Routine PanelPopupPopularityTown::RequestTribute() {
    // The request takes a list of towns, so the single id is wrapped in one.
    const std::vector<int> towns{m_townId};
    const Reply reply = co_await HttpRequest::SendAndWait("/town/getPopularityReward", {{"townIds", towns}});
    if (!reply.success()) co_return;
    const auto rewards = RewardInfo::Deserialize(reply.body().Object("providedItems"));
    // An empty list opens no reward popup and isn't counted as a tribute.
    if (!rewards.empty()) {
        PopupGetReward::Show(rewards);
        Tributes::Count();
    }
    GuildMissions::OnUpdateMission(EnumData::GuildMissionCheckType::GET_RIOT_ITEMS, 1,
                                   GuildMissions::FlushType::Immediately);
}

// ---- Popularity in all castles

void PanelPopupPopularityNation::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("Receive", &PanelPopupPopularityNation::Receive);
}
void PanelPopupPopularityNation::Show() {
    if (auto* const popup =
            Util::InstantiateOnUIRoot<PanelPopupPopularityNation>(PrefabsLib::nationPopularityPopup()))
        popup->ShowPanel();
}
// Static and without a pointer to the popup, so it can be handed to another popup as a callback:
// it looks the screen up by name and does nothing if that is already gone.
void PanelPopupPopularityNation::Close() {
    UIComponents& screens = UIComponents::instance();
    if (screens.IsExist("Popup_NationRiot"))
        screens.Item("Popup_NationRiot")->Get<PanelPopupPopularityNation>()->ClosePanel();
}

void PanelPopupPopularityNation::ShowPanelImpl() {
    for (int i = 0; i < ToInt(PopularityRecoveryType::Max); ++i) {
        const PopularityRecoveryType way{i};
        // The cards are numbered from 1 and the ways from 0, so way 0 belongs to Buttons/1.
        const engine::Object* const card = object().Find(Format("Buttons/{0}", i + 1));
        if (!card) continue;
        Util::SetUILabel(card->Find("Increase"), {"민심 +{0}", TownUtil::GetPopularityUnitIncrease(way)});
        // The way is captured by value, as the loop's variable is gone by the time of the click.
        Util::SetButtonClick(card->Find("BtnRecover"), {this, [this, way] { OnRecoveryBtnClick(way); }});
        Util::SetButtonClick(card->Find("BtnMore"), {this, [way] {
                                                         if (CanRecover(way))
                                                             PopupRiotPlusByNation::Show(way);
                                                     }});
    }
    // Called last, so the buttons are wired once here, while the base's UpdateUI fills in what
    // changes with the towns.
    PanelPopupPopularityBase::ShowPanelImpl();
    if (Mine().towns->CheckPopularityRewardReceivedToday()) Tributes::Count();
}

void PanelPopupPopularityNation::ClosePanelImpl() { PanelWorldMapMain::UpdateAlarms(); }

void PanelPopupPopularityNation::UpdateUI() {
    ShowPopularityGrade(object().Find("Info/Grade"), Mine().towns->GetNationPopularityGrade());
    const int waiting = Mine().towns->GetPopularityRewardReceivableCount();
    Util::SetObjectVisible(object().Find("Info/ReceiveBtn/Badge"), waiting > 0);
    Util::SetUILabel(object().Find("Info/ReceiveBtn/Badge/Count"), {"{0}", waiting});
    for (int i = 0; i < ToInt(PopularityRecoveryType::Max); ++i) {
        const PopularityRecoveryType way{i};
        RecoveryPrice(way, CostOfOneStep(way))
            .Show(object().Find(Format("Buttons/{0}/BtnRecover/Icon", i + 1)));
    }
}

void PanelPopupPopularityNation::Receive() { PanelPopupRiotReceive::Show(); }

void PanelPopupPopularityNation::OnRecoveryBtnClick(PopularityRecoveryType way) {
    // The running request is tested first, so that a second tap during it doesn't bring up a
    // message from CanRecover.
    if (!m_request.IsRunning() && CanRecover(way)) m_request = StartRoutine(Recover(way));
}
engine::Routine PanelPopupPopularityNation::Recover(PopularityRecoveryType way) {
    // The result isn't needed, since this popup stays open whether or not the player pays.
    co_await WinOver(way, 0, CostOfOneStep(way));
}

// ---- Several steps at once

void PopupRiotPlusByNation::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnClickPlusPopularity", &PopupRiotPlusByNation::OnClickPlusPopularity);
}

void PopupRiotPlusByNation::Show(PopularityRecoveryType way) {
    auto* const popup = Util::InstantiateOnUIRoot<PopupRiotPlusByNation>(PrefabsLib::riotPlusPopup());
    if (!popup) return;
    popup->recoverType = way;
    popup->ShowPanel();
    const int count = Mine().towns->GetMaxPopularityRecoverAvailableCount(way);
    popup->costs = Mine().towns->GetCostsByRecoverType(way, count);
    // Steps already behind the player: with 10 in all and 6 still available, 4 are reached. The
    // slider counts from the very first step, so it then runs from 5 to 10 on a scale that begins
    // at 0.
    popup->currentRecoveredCount = std::max(0, Mine().towns->GetMaximumPopularityRecoverCount(way) - count);
    Util::SetUILabel(popup->object().Find("Text"),
                     {"{0}을(를) 사용해 민심을 높입니다.", ways[ToInt(way)].resource});
    auto* const slider = popup->object().GetInChildren<QuantitySlider>();
    if (!slider) return;
    const int reached = popup->currentRecoveredCount;
    int payable = 0;
    // Counts how many steps the player can pay for in a row. With costs of 100, 120 and 150 and
    // 230 in hand, the sums 100 and 220 pass and 370 fails, so payable is 2. With 4 of 10 steps
    // reached the gauge shows (4 + 2) / 10 = 0.6.
    for (int sum = 0; payable < count; ++payable) {
        sum += popup->costs[static_cast<std::size_t>(payable)];
        if (!RecoveryPrice(way, sum).canPay) break;
    }
    Util::SetUIGauge(
        popup->object().Find("Slider/SliderControl/Back/Payable"),
        static_cast<float>(reached + payable) / static_cast<float>(std::max(reached + count, 1)));
    // Set before the slider's range, so that a change raised by Set already reaches
    // OnThumbUpdated.
    slider->OnChanged = {popup, &PopupRiotPlusByNation::OnThumbUpdated};
    slider->Set({.min = reached + 1, .max = reached + count, .value = reached + 1, .scaleMin = 0});
}

int PopupRiotPlusByNation::TotalCost() const {
    // Each entry is the cost of one step, so the first currentCount entries make up the total:
    // 100, 120 and 150 with a count of 2 give 220. The count mustn't exceed the list, which the
    // clamp in OnThumbUpdated ensures.
    return std::accumulate(costs.begin(), costs.begin() + currentCount, 0);
}

void PopupRiotPlusByNation::OnThumbUpdated(int step) {
    // Turns the slider's absolute step into the number of steps to buy: step 7 with 4 reached
    // gives 3. It comes first, since the increase, the grade and TotalCost below depend on it. The
    // list of costs must have an entry, as std::clamp needs an upper bound not below 1.
    currentCount = std::clamp(step - currentRecoveredCount, 1, static_cast<int>(costs.size()));
    const int increase = TownUtil::GetPopularityUnitIncrease(recoverType) * currentCount;
    Util::SetUILabel(object().Find("Increase"), {"민심 +{0}", increase});
    // The grade is a preview of the nation with the chosen increase added, not its present one.
    ShowPopularityGrade(object().Find("Grade"), Mine().towns->GetNationPopularityGrade(increase));
    RecoveryPrice(recoverType, TotalCost()).Show(object().Find("BtnYes/Icon"));
}

void PopupRiotPlusByNation::OnClickPlusPopularity() {
    // Asked again although the popup was opened through the same test, because the towns may have
    // changed since.
    if (!m_request.IsRunning() && CanRecover(recoverType)) m_request = StartRoutine(Recover());
}
engine::Routine PopupRiotPlusByNation::Recover() {
    // A player who declines the payment returns to the popup with the chosen count unchanged.
    if (co_await WinOver(recoverType, currentCount, TotalCost())) ClosePanel();
}
