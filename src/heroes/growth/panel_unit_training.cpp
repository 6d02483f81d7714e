/*
 * Lets the player spread training manuals over a hero's stats, previews the outcome and sends it
 * to the server. The sliders write to m_plan through Choose, and each redraw fills the sliders,
 * graph, troop meter and buttons from that plan. The plan works in one of two modes: plain
 * training sends the amounts added, while redistribution sends the new totals. Both requests run
 * on m_request, and after success Celebrate begins a fresh plan.
 */
#include "heroes/growth/panel_unit_training.h"

#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "heroes/growth/level_plus_popups.h"
#include "heroes/growth/polygon.h"
#include "heroes/growth/training_popups.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/goods/goods.h"
#include "player/missions/common_missions_distribution.h"
#include "player/units/user_unit.h"
#include "player/user_options.h"
#include "ui/effects.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/button_dim.h"
#include "ui/widgets/heroes/stat_meters.h"
#include "ui/widgets/quantity_slider.h"

COMPONENT(PanelUnitTraining)

using EnumData::GoodsType;
using Toast = PanelPopupCenterText;

void PanelUnitTraining::Describe(engine::ComponentClass& type) {
    type.Operation("ClickTrainingBtn", &PanelUnitTraining::ClickTrainingBtn);
    type.Operation("ClickResetBtn", &PanelUnitTraining::ClickResetBtn);
    type.Operation("OnClickRedistributionBtn", &PanelUnitTraining::OnClickRedistributionBtn);
    type.Operation("OnClickResetTrainedUnitBtn", &PanelUnitTraining::OnClickResetTrainedUnitBtn);
    type.Operation("ShowInfoPopup", &PanelUnitTraining::ShowInfoPopup);
    type.Operation("ClickUnitLevTraining", &PanelUnitTraining::ClickUnitLevTraining);
}

// ---- The player's choice

void PanelUnitTraining::Begin(bool redistributes) {
    m_plan.Begin(userUnit(), redistributes);
    Invalidate();
}

void PanelUnitTraining::Choose(Stat stat, int value) {
    // Ignores changes reported while ShowSliders sets the sliders, and those that bring no new
    // value. Without this a redraw could ask for another redraw.
    if (m_isFilling || value == m_plan.values()[stat]) return;
    m_plan.Choose(stat, value);
    Invalidate();
}

void PanelUnitTraining::UpdateUI() {
    const UserUnit& hero = *userUnit();
    // An outdated plan is replaced before anything is drawn, since all the methods below read it.
    // This always returns to plain training, so an unfinished redistribution is dropped.
    if (m_plan.IsOld()) m_plan.Begin(userUnit(), false);
    ShowSliders();
    ShowGraph();
    ShowTroops();
    ShowButtons();
    // Counts the planned manuals as if already used: 40 trained and 5 chosen show as 45.
    Util::SetUILabel(object().Find("Total"),
                     {"훈련 교본 : {0}/{1}", hero.currentTotalTrainCount() + m_plan.change().sum(),
                      hero.maxTotalTrainCount()});
    const bool isClassic = TheBattle().isUsingUnitCustomLevel();
    Util::SetObjectVisible(object().Find("ClassicInfo"), isClassic);
    Util::SetObjectVisible(object().Find("Rule"), !isClassic);
}

void PanelUnitTraining::ShowSliders() {
    const UserUnit& hero = *userUnit();
    const int cap = hero.GetMaxTrainStatByLevelMode();
    // Set while the loop runs, because each slider gets its handler before its value, and a change
    // reported by Set would otherwise count as the player's choice.
    m_isFilling = true;
    for (const Stat stat : TrainingPlan::stats) {
        const engine::Object* const row = object().Find("Sliders/" + std::string(EnumName(stat)));
        if (!row) continue;
        const int value = m_plan.values()[stat];
        if (auto* const slider = row->Get<QuantitySlider>()) {
            slider->OnChanged = {this, [this, stat](int chosen) { Choose(stat, chosen); }};
            // The range that can be chosen comes from the plan, but the scale starts at 0. It
            // reaches up to the value if that exceeds the cap: with a cap of 50 and a value of 60
            // it runs to 60, so the handle stays on the bar.
            slider->Set({.min = m_plan.GetLeast(stat),
                         .max = m_plan.GetMost(stat),
                         .value = value,
                         .scaleMin = 0,
                         .scaleMax = std::max(cap, value)});
        }
        // The current mode counts less training than the hero really has. This yellow marking
        // takes precedence over the green cap of the costly heroes.
        const bool isHeldBack = hero.trainStatByLevelMode()[stat] < hero.trainStat()[stat];
        // Heroes with a high cost can be trained further, which the colour shows.
        Util::SetUILabel(row->Find("Value"), {isHeldBack                           ? "[FFFF00]{0}/{1}[-]"
                                              : hero.maxTrainStatByUnitCost() >= 1 ? "{0}/[1DFF60]{1}[-]"
                                                                                   : "{0}/{1}",
                                              value, cap});
        // Can be negative, when the plan needs more than is there; the number then appears in the
        // colour for lacking goods.
        const int rest = m_plan.GetRest(stat);
        Util::SetUILabel(row->Find("Rest"), rest < 0 ? Util::lacking : Util::payable, std::to_string(rest));
    }
    m_isFilling = false;
}

void PanelUnitTraining::ShowGraph() const {
    constexpr engine::Color grows{0, 228 / 255.0f, 1}, isHeldBack{1, 0.92f, 0.016f}, white;
    const UserUnit& hero = *userUnit();
    // "Now" draws the present stats and "Then" adds the plan: a stat of 80 with 5 chosen is drawn
    // at 80 and 85, and the label reads 85.
    const GeneralStat change = m_plan.change(), shown = hero.generalStat() + change;
    if (auto* const now = Util::GetSpecificComponent<Polygon>(&object(), "Graph/Now"))
        now->SetStat(hero.generalStat());
    if (auto* const then = Util::GetSpecificComponent<Polygon>(&object(), "Graph/Then")) then->SetStat(shown);
    for (const Stat stat : TrainingPlan::stats) {
        // A planned gain wins over the held-back colour. A change of zero or below doesn't count
        // as growth.
        const engine::Color color = change[stat] >= 1                                            ? grows
                                    : hero.trainStatByLevelMode()[stat] < hero.trainStat()[stat] ? isHeldBack
                                                                                                 : white;
        Util::SetUILabel(object().Find("Graph/" + std::string(EnumName(stat)) + "/Value"), color,
                         std::to_string(shown[stat]));
    }
}

// The troop stats after the training come from the hero itself, whose training is changed for a moment and
// restored.
void PanelUnitTraining::ShowTroops() const {
    auto* const meter = object().GetInChildren<TroopsStatMeter>(true);
    if (!meter) return;
    UserUnit& hero = *userUnit();
    // Saved to undo the trial below. The method is const for the page only; the hero itself is
    // modified, so no early return may come between the trial and the restoring.
    const GeneralStat trained = hero.trainStatByLevelMode();
    // Must be read before the trial values go in, as it is the base for the difference.
    const TroopStat before = hero.troopStat() + hero.GetTechTroopsStat();
    hero.SetTrainStatByLevelMode(m_plan.values());
    const TroopStat after = hero.troopStat() + hero.GetTechTroopsStat();
    hero.SetTrainStatByLevelMode(trained);
    // Restoring the training is not enough: the stats are worked out again so that the hero
    // doesn't keep those of the trial.
    hero.SetStat(false);
    meter->SetMaxStat(*hero.jobDesc());
    // The meter takes the base and the gain separately: 1200 before and 1260 after are passed as
    // 1200 and 60.
    meter->SetStatsImmediately(before, after - before);
}

void PanelUnitTraining::ShowButtons() const {
    const UserUnit& hero = *userUnit();
    const bool redistributes = m_plan.redistributes();
    engine::Object* const train = object().Find("BtnPractice");
    Util::SetUILabel(object().Find("BtnPractice/Label"), redistributes ? "재분배" : "훈련");
    // A redistribution is paid with one ticket or with gold, as the plan decides; plain training
    // shows the gold for its cost.
    const Price price = m_plan.usesTicket() ? Price("item_redistribution_80x80", 1, true)
                                            : Price(GoodsType::Gold, m_plan.cost());
    price.Show(object().Find("BtnPractice/Icon"));
    // Shows needed and owned tickets, so a player with three of them reads "1 / 3".
    if (m_plan.usesTicket())
        Util::SetUILabel(object().Find("BtnPractice/Icon/Label"),
                         {"{0} / {1}", 1, Util::GetItemCount(ClientConst::REDISTRIBUTION_TICKET_ID)});
    // Dimmed until the plan is ready; ClickTrainingBtn tests the same condition and tells the
    // player the reason.
    ButtonDim::Toggle(train, !m_plan.IsReady());
    Util::SetUILabel(object().Find("BtnReset/Label"), redistributes ? "취소" : "재분배");
    // There is nothing to redistribute without trained manuals, and the classic scenario mode
    // doesn't allow it.
    ButtonDim::Toggle(object().Find("BtnReset"),
                      TheBattle().isScenarioClassicMode() || hero.currentTotalTrainCount() == 0);
    for (const char* const button : {"BtnReset", "BtnWithdraw"})
        Util::SetObjectVisible(object().Find(button), UserOptions::instance().resetUnitTrainingEnabled);
    // Withdrawing needs a ticket and some training that counts in the current mode, and has to
    // wait until a redistribution is finished or cancelled.
    ButtonDim::Toggle(object().Find("BtnWithdraw"),
                      redistributes || hero.trainStatByLevelMode().sum() == 0 ||
                          Util::GetItemCount(ClientConst::RESET_TRAINED_UNIT) == 0);
}

// ---- Training

void PanelUnitTraining::ClickTrainingBtn() {
    // A running request must end first, since a new routine would take over m_request.
    if (isProcessing()) return;
    if (!m_plan.redistributes()) {
        if (!m_plan.IsReady()) return Toast::Show("훈련을 원하는 속성 버튼을 누르세요", 1);
        m_request = StartRoutine(Train());
        return;
    }
    if (!m_plan.IsReady())
        return Toast::Show("재분배가 완료되지 않았습니다. 재분배를 완료한 후 시도해 주십시오.", 3);
    // A redistribution that ends at the present values is turned down before the payment question,
    // so the player doesn't pay for no change.
    if (!m_plan.IsOther()) {
        PanelPopupConfirm::ShowPopup("알림", "기존 훈련과 동일하게 분배되어 재분배할 수 없습니다.");
        return;
    }
    m_request = StartRoutine(Redistribute());
}

// Takes the list by value and appends to it, so a caller can pass an empty one or one that already
// holds the hero's id. Stats with an amount of 0 are sent too.
static RequestArguments PerStat(RequestArguments arguments, const GeneralStat& amounts) {
    // Indexed by the number of the stat, so the order here has to follow the order of the enum; a
    // mismatch would train the wrong stat.
    constexpr const char* names[] = {"deltaStr", "deltaWis", "deltaCha", "deltaDex", "deltaLuck"};
    for (const TrainingPlan::Stat stat : TrainingPlan::stats)
        arguments.push_back({names[ToInt(stat)], amounts[stat]});
    return arguments;
}

engine::Routine PanelUnitTraining::Train() {
    // Copied before the first wait, because the sliders or a redraw can alter the plan while the
    // routine is suspended.
    const GeneralStat change = m_plan.change();
    // A cost above 0 means that manuals are missing. They are bought in a request of their own
    // before the training, and a refusal or a failed purchase ends the routine without training.
    if (const int cost = m_plan.cost(); cost > 0) {
        // Just the shortfall is bought, whereas the training request below sends the whole change.
        const GeneralStat missing = m_plan.ToBuy();
        if (!co_await ConsumingGoodsPopupController::WaitForPayment(
                {.title = "구매",
                 .text = "훈련권이 부족합니다.\n부족한 훈련권을 금전으로 대체하시겠습니까?",
                 .button = "예"},
                {{GoodsType::Gold, cost}}))
            co_return;
        const Reply bought =
            co_await HttpRequest::SendAndWait("/item/buyTrainingItemByGold", PerStat({}, missing));
        if (!bought.success()) co_return;
        PluginManager::TrackCommodity(GoodsType::Gold, "유닛 훈련교본 구매", cost, true);
        Invalidate();  // the manuals are bought now, even if the training fails
    }
    const Reply reply = co_await HttpRequest::SendAndWait("/unit/trainingUnit",
                                                          PerStat({{"unitId", userUnit()->id}}, change));
    if (!reply.success()) co_return;
    PluginManager::TrackTraining(change);
    // The missions count manuals, so the sum over all stats is passed.
    CommonMissionsDistribution::CheckUnitTraining(change.sum());
    Celebrate();
}

engine::Routine PanelUnitTraining::Redistribute() {
    // The totals wanted per stat, not differences: lowering a stat from 30 to 20 sends 20. Copied
    // for the same reason as the change in Train.
    const GeneralStat wanted = m_plan.values();
    const PaymentQuestion question{
        .title = "교본 재분배",
        .text = "현재 훈련된 교본을 재분배합니다.\n교본 재분배를 진행 하시겠습니까?",
        .button = "재분배"};
    // Set to 0 when a ticket pays, which leads to the item question below and also keeps the gold
    // tracking silent at the end.
    const int gold = m_plan.usesTicket() ? 0 : m_plan.cost();
    const bool isPaid =
        gold > 0 ? co_await ConsumingGoodsPopupController::WaitForPayment(question, {{GoodsType::Gold, gold}})
                 : co_await ConsumingItemsPopupController::WaitForPayment(
                       question, {{ClientConst::REDISTRIBUTION_TICKET_ID, 1}});
    if (!isPaid) co_return;
    const Reply reply =
        co_await HttpRequest::SendAndWait("/unit/redistributionTrainedUnit", {{"unit_id", userUnit()->id},
                                                                              {"str", wanted.str},
                                                                              {"wis", wanted.wis},
                                                                              {"cha", wanted.cha},
                                                                              {"dex", wanted.dex},
                                                                              {"luck", wanted.luck}});
    if (!reply.success()) co_return;
    if (gold > 0) PluginManager::TrackCommodity(GoodsType::Gold, "유닛 훈련교본 재분배", gold, true);
    Celebrate();
}

// Called after a successful reply only. Begin(false) makes the new training the starting point of
// the next plan and leaves redistribution.
void PanelUnitTraining::Celebrate() {
    Util::PlayOnUIRoot(PrefabsLib::unitTrainingLevUpEffect());
    Begin(false);
}

// ---- The other buttons

void PanelUnitTraining::OnClickRedistributionBtn() {
    // Switching the mode would discard the plan whose request is still under way.
    if (isProcessing()) return;
    if (TheBattle().isScenarioClassicMode()) {
        Toast::Show("무극 모드에서 사용할 수 없는 기능입니다.", 3);
        return Begin(false);
    }
    // The same button starts and cancels: the first press opens a redistribution, the second
    // returns to plain training and drops the choices made.
    Begin(!m_plan.redistributes());
}

void PanelUnitTraining::OnClickResetTrainedUnitBtn() {
    // Both obstacles are tested again on the click, the missing ticket first, so that the player
    // gets a reason where the button is merely dimmed.
    if (Util::GetItemCount(ClientConst::RESET_TRAINED_UNIT) == 0)
        return Toast::Show("교본 회수권이 부족합니다.", Toast::toRead);
    if (userUnit()->trainStatByLevelMode().sum() == 0)
        return Toast::Show("훈련된 교본이 없습니다.", Toast::toRead);
    // The popup gets a callback that begins a new plan, as the old one was based on training that
    // may be gone by then.
    PanelPopupResetUnitTraining::Show(*userUnit(), {this, [this] { Begin(false); }});
}

void PanelUnitTraining::ShowInfoPopup() { PopupUnitTrainingInfo::Show(); }

void PanelUnitTraining::ClickUnitLevTraining() {
    // Levels set by the mode leave no room for raising the hero's own, so the popup is not opened.
    if (TheBattle().isUsingUnitCustomLevel())
        return Toast::Show("현재 모드에서는 장수 성장을 사용할 수 없습니다.", Toast::toRead,
                           Toast::Color::red);
    PopupUnitLevelPlus::Show(userUnit());
}
