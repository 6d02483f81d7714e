/*
 * Runs a popup in which the player picks a target level and a means of payment, confirms the cost
 * and watches the gauge rise. UpdateUI reads the target afresh from the derived class and sets up
 * the slider, whose handler stores the chosen level and shows its cost. Grow is the routine behind
 * the pay button: it confirms, sends the request, plays the effects and then refreshes the
 * display. The chosen means and level are shared between these steps, and one request runs at a
 * time.
 */
#include "heroes/growth/popup_level_plus.h"

#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "data/tables/items.h"
#include "player/goods/goods.h"
#include "ui/effects.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/value_tweens.h"
#include "ui/widget_util.h"

using EnumData::GoodsType;

void PopupLevelPlus::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnPopupLevelPlusMethod", &PopupLevelPlus::OnPopupLevelPlusMethod);
    type.Operation("PlusUnitLevel", &PopupLevelPlus::PlusUnitLevel);
}

void PopupLevelPlus::ShowPanelImpl() {
    const std::vector<Means> choices = GetMeans();
    // With no choices at all, the means keeps its previous value.
    if (!choices.empty()) m_means = choices.front();
    UpdateUI();
}

// ---- Display

static bool CanPay(const PopupLevelPlus::Means& means, int cost) {
    // Items and goods are counted in different places, so the id has a meaning only together with
    // its type.
    return means.type == PopupLevelPlus::IdType::Item ? Util::GetItemCount(means.id) >= cost
                                                      : Util::CanUseGoods(GoodsType{means.id}, cost);
}

void PopupLevelPlus::UpdateUI() {
    const Target target = GetTarget();
    const bool canGrow = target.level < target.maxLevel;
    Util::SetUILabel(object().Find("Info/Name"), target.name);
    Util::SetUILabel(object().Find("Info/Level"), {"LV.{0}", target.level});
    if (auto* const bar = Util::GetSpecificComponent<engine::ProgressBar>(&object(), "Info/Exp"))
        if (!GaugeAnimation::isPlaying(*bar)) {
            // Experience 30 of 120 fills a quarter. At the highest level, or when no experience is
            // needed, the bar is full, which also avoids a division by zero.
            bar->SetValue(canGrow && target.needExp > 0
                              ? static_cast<float>(target.exp) / static_cast<float>(target.needExp)
                              : 1);
            Util::SetUILabel(object().Find("Info/Exp/Value"),
                             canGrow ? LocalizedText("{0}/{1}", target.exp, target.needExp) : "MAX");
        }
    for (const char* const part : {"Slider", "Target", "Buttons"})
        Util::SetObjectVisible(object().Find(part), canGrow);
    Util::SetObjectVisible(object().Find("Done"), !canGrow);
    if (!canGrow) return;
    Util::SetUILabel(object().Find("Buttons/Pay/Label"), GetWords().action);
    Util::SetButtonEnable(object().Find("Buttons/Change"), GetMeans().size() > 1);
    // The choice starts at 0, so the first refresh picks a level here. A choice that the target
    // has already reached is replaced, too: at level 12 a choice of 12 becomes 13 by default.
    if (m_currTargetLevel <= target.level) m_currTargetLevel = GetFirstChoice(target);
    if (auto* const slider = Util::GetSpecificComponent<QuantitySlider>(&object(), "Slider")) {
        const int payable = GetPayableLevel(target);
        // This is the one place that calls ShowCost, so the cost and OnTarget follow the slider's
        // reports and not UpdateUI itself.
        slider->OnChanged = {this, [this](int level) {
                                 m_currTargetLevel = level;
                                 ShowCost();
                             }};
        slider->Set({.min = target.level + 1,
                     .max = target.maxLevel,
                     .value = m_currTargetLevel,
                     .scaleMin = target.scaleMin,
                     .scaleMax = target.maxLevel,
                     .limit = payable,
                     .dragMax = payable});
    }
}

void PopupLevelPlus::ShowCost() {
    const int cost = GetLevelUpCost(m_currTargetLevel, m_means);
    Util::SetUILabel(object().Find("Target"), {"목표 LV.{0}", m_currTargetLevel});
    const Price price =
        m_means.type == IdType::Item ? Price::OfItem(m_means.id, cost) : Price(GoodsType{m_means.id}, cost);
    price.ShowWithOwned(object().Find("Buttons/Pay/Icon"));
    OnTarget(m_currTargetLevel);
}

void PopupLevelPlus::SetMeans(const Means& means) {
    // The target level is kept, but its cost and the payable limit depend on the means, hence the
    // full refresh.
    m_means = means;
    UpdateUI();
}
void PopupLevelPlus::OnPopupLevelPlusMethod() {
    PopupLevelPlusMethod::Show("성장 도구 변경", GetMeans(), m_means, {this, &PopupLevelPlus::SetMeans});
}

// ---- Growing

void PopupLevelPlus::PlusUnitLevel() {
    // A second tap while a request is running is ignored, so the player cannot pay twice.
    if (!m_request.IsRunning()) m_request = StartRoutine(Grow());
}

// The means is passed by value because the coroutine outlives the call and must not refer to a
// variable that may change while the question is open.
engine::RoutineOf<bool> PopupLevelPlus::Confirm(Means means, int cost) {
    const Item* const item = means.type == IdType::Item ? Rows<Item>()[means.id] : nullptr;
    const std::string_view name =
        item ? std::string_view(item->name) : Util::GetGoodsTypeName(GoodsType{means.id});
    if (!CanPay(means, cost)) {
        PanelPopup1BtnConfirm::ShowPopup("알림", {"{0}이(가) 부족합니다.", name},
                                         {.depthGrade = DepthManager::Grade::Urgent1st});
        co_return false;
    }
    const Words words = GetWords();
    const engine::Ref question = PanelPopup2Buttons::CreateInstance();
    if (!question) co_return false;
    question->SetTitle(words.question);
    question->SetLabel2({"{0} {1}개를 지불하고 훈련합니다.", name, cost});
    question->SetYes(words.action);
    question->SetCancel("취소");
    question->ShowPanel();
    co_return co_await WaitForYes(question);
}

engine::Routine PopupLevelPlus::Grow() {
    // Level, means and cost are fixed before the first wait, so what the player confirms is what
    // is requested, even if the selection changes meanwhile.
    const Means means = m_means;
    const int toLevel = m_currTargetLevel, cost = GetLevelUpCost(toLevel, means);
    if (!co_await Confirm(means, cost)) co_return;
    // The old state must be read before the request, as the gauge's animation starts from it.
    const Target before = GetTarget();
    if (!co_await Request(toLevel, means, cost)) co_return;
    Util::PlayOnUIRoot(GetEffect());
    PanelPopupCenterText::Show(GetWords().done, 1.6f);
    // The animation starts before UpdateUI, which then leaves the gauge alone while it plays.
    AnimateGauge(before);
    // At the highest level this goes one beyond the limit, but UpdateUI returns before it uses the
    // value.
    m_currTargetLevel = GetTarget().level + 1;
    UpdateUI();
    OnUpdatedLev();
}
const engine::Object* PopupLevelPlus::GetEffect() const { return PrefabsLib::unitTrainingLevUpEffect(); }

// The gauge fills once for each level on the way, and stays full at the highest.
void PopupLevelPlus::AnimateGauge(const Target& before) const {
    // Suppose level 3 with 40 experience becomes level 5 with 10, and the levels take 100, 150 and
    // 200. The moves are 40 to 100, 0 to 150 and 0 to 10. If 5 is the highest level, the loop ends
    // at level 4 and the bar stays full.
    const Target now = GetTarget();
    std::vector<GaugeAnimation::AnimValues> moves;
    for (int level = before.level; level <= std::min(now.level, now.maxLevel - 1); ++level) {
        const int length = GetExpOfLevel(level).second;
        moves.push_back(
            {level == before.level ? before.exp : 0, level == now.level ? now.exp : length, length});
    }
    GaugeAnimation::StartAnimation(Util::GetSpecificComponent<engine::ProgressBar>(&object(), "Info/Exp"),
                                   Util::GetSpecificComponent<UILabelLocalized>(&object(), "Info/Exp/Value"),
                                   std::move(moves));
}
