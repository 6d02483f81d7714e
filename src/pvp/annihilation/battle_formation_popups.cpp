/*
 * Runs two popups for one formation: the first shows its effects and offers it for sale, the
 * second raises its level. Show stores the formation and the callback before ShowPanel, because
 * filling the panel already reads the formation. Buying and upgrading are routines that wait for
 * the payment popup, send the request and change the local state only after a successful reply.
 * Both popups hold the same formation object, so a level raised in the second is seen by the first
 * when the closing callback redraws it. A common helper walks through the effects and leaves the
 * values to its caller.
 */
#include "pvp/annihilation/battle_formation_popups.h"

#include "battle/deck/ui_battle_formation.h"
#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "data/tables/battle_formations.h"
#include "data/tables/lords.h"
#include "engine/widgets/grid.h"
#include "net/http_request.h"
#include "player/contests/user_battle_formations.h"
#include "player/land/user_techs.h"
#include "player/my_user_data.h"
#include "ui/construction.h"
#include "ui/effects.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/price.h"
#include "ui/widget_util.h"
#include "ui/widgets/quantity_slider.h"

COMPONENT(PopupBattleFormationInfo)
COMPONENT(PopupBattleFormationUpgrade)

using EnumData::BattleFormationEffectType;
using EnumData::GoodsType;

// Values of effects are stored in hundredths.
static std::string ValueText(int value) { return Format("{0:+0.#;-0.#;0}", value * 0.01); }

// Calls show for each effect of the formation. The window's list has a row for each type of effect; the
// others are hidden.
template <class Show>
static void ShowEachEffect(const engine::Object& window, const BattleFormation& formation, const Show& show) {
    engine::Object* const list = window.Find("Effects");
    if (!list) return;
    // The child's index is the number of the effect type, so the order of the rows in the prefab
    // has to follow that enum. With the effect types 2 and 0, children 0 and 2 are shown and the
    // rest are hidden.
    for (int type = 0; type < list->childCount(); ++type)
        list->Child(type)->SetActive(formation.effectType.Contains(type));
    // The index i ties together effectType, effectTarget and effectAttribute, which describe the
    // same effect at the same position. It is also passed to show, as the kind of value can depend
    // on the position.
    for (int i = 0; i < formation.effectType.size(); ++i) {
        const int type = formation.effectType[i];
        // A type for which the window has no row is skipped, as Child would be asked for an index
        // outside the list.
        if (type < 0 || type >= list->childCount()) continue;
        const engine::Object& row = *list->Child(type);
        Util::SetUILabel(row.Find("Name"),
                         {"{0}의 {1}",
                          LocalizedText(Util::GetBattleFormationTargetString(
                                            EnumData::BattleFormationTarget{formation.effectTarget[i]}))
                              .Build(),
                          LocalizedText(Util::GetBattleFormationAttributeString(
                                            EnumData::BattleFormationAttribute{formation.effectAttribute[i]}))
                              .Build()});
        show(row, i, BattleFormationEffectType{type});
    }
    // Comes after the loops, when it is settled which rows are visible.
    if (auto* const rows = list->Get<engine::Grid>()) rows->Reposition();
}
static void TellFailure() { PanelPopupCenterText::Show("네트워크 에러 발생", 1.6f); }

// ---- The effects of a formation

void PopupBattleFormationInfo::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnClickPurchase", &PopupBattleFormationInfo::OnClickPurchase);
    type.Operation("OnClickUpgrade", &PopupBattleFormationInfo::OnClickUpgrade);
}

void PopupBattleFormationInfo::Show(std::shared_ptr<UserBattleFormation> userBattleFormation,
                                    std::shared_ptr<UserUnitGroup> userUnitGroup, Mode mode,
                                    engine::Callback<void()> onClose) {
    auto* const popup =
        Util::InstantiateOnUIRoot<PopupBattleFormationInfo>(PrefabsLib::pvpArmyPositionInfo());
    if (!popup) return;
    // All members have to be set before ShowPanel, since ShowPanelImpl calls UpdateUi, which reads
    // the formation, the units and the mode.
    popup->m_userBattleFormation = std::move(userBattleFormation);
    popup->m_userUnitGroup = std::move(userUnitGroup);
    popup->m_mode = mode;
    popup->m_onClose = std::move(onClose);
    popup->ShowPanel();
}

void PopupBattleFormationInfo::UpdateUi() {
    if (auto* const formation = object().GetInChildren<UIBattleFormation>(true))
        formation->Init(m_userBattleFormation, m_userUnitGroup, false, m_mode != Mode::Upgrade);
    // Purchase and Upgrade each have an action button next to the left close button. Recon offers
    // no action and has just the centred close button.
    Util::SetObjectVisible(object().Find("Purchase"), m_mode == Mode::Purchase);
    Util::SetObjectVisible(object().Find("Upgrade"), m_mode == Mode::Upgrade);
    Util::SetObjectVisible(object().Find("CloseLeft"), m_mode != Mode::Recon);
    Util::SetObjectVisible(object().Find("CloseCenter"), m_mode == Mode::Recon);
    ShowEffects();
}

void PopupBattleFormationInfo::ShowEffects() const {
    const UserBattleFormation& formation = *m_userBattleFormation;
    const BattleFormation* const row = formation.battleFormation();
    if (!row) return;
    Price(GoodsType{row->goodType}, row->cost).Show(object().Find("Purchase/Icon"));
    ShowEachEffect(object(), *row, [&](const engine::Object& entry, int i, BattleFormationEffectType type) {
        // Effects on lines depend on the formation's level, which is only known for the player's own
        // formations.
        const bool isRange = m_mode != Mode::Upgrade && i >= 2;
        // Outside Upgrade mode, effects from index 2 on are shown as a span from level 0 to the
        // highest level. Stored values of 100 and 250 read as "+1 ~ +2.5". The first two effects,
        // and all effects in Upgrade mode, show a single value.
        Util::SetUILabel(entry.Find("Value"),
                         isRange ? ValueText(formation.GetEffectValue(type, 0)) + " ~ " +
                                       ValueText(formation.GetEffectValue(type, formation.GetMaxLevel()))
                                 : ValueText(formation.GetEffectValue(type)));
    });
}

void PopupBattleFormationInfo::OnClickPurchase() {
    // A second tap is ignored while the payment popup or the request of the first is still
    // pending.
    if (!m_request.IsRunning()) m_request = StartRoutine(Purchase());
}
engine::Routine PopupBattleFormationInfo::Purchase() {
    const BattleFormation* const row = m_userBattleFormation->battleFormation();
    // A missing table row ends the routine before the payment popup is opened, and a payment that
    // isn't confirmed ends it before anything is sent to the server.
    if (!row || !co_await ConsumingGoodsPopupController::WaitForPayment(
                    {.title = "진형 구매",
                     .text = {"진형 '{0}'(을)를 구매합니다.", LocalizedText(row->name).Build()},
                     .button = "구매"},
                    {{GoodsType{row->goodType}, row->cost}}))
        co_return;
    const Reply reply =
        co_await HttpRequest::SendAndWait("/pvp/purchaseBattleFormation", {{"formation_id", row->id}});
    if (reply.failed()) TellFailure();
    if (!reply.success()) co_return;
    // The popup stays open and turns into the one for an owned formation: the upgrade button
    // replaces the purchase button, and spans become single values. The mode has to change first,
    // because UpdateUi reads it.
    m_mode = Mode::Upgrade;
    UpdateUi();
}

void PopupBattleFormationInfo::OnClickUpgrade() {
    PopupBattleFormationUpgrade::Show(m_userBattleFormation, {this, &PopupBattleFormationInfo::UpdateUi});
}

// ---- Raising a formation's level

void PopupBattleFormationUpgrade::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnClickUpgrade", &PopupBattleFormationUpgrade::OnClickUpgrade);
}

void PopupBattleFormationUpgrade::Show(std::shared_ptr<UserBattleFormation> userBattleFormation,
                                       engine::Callback<void()> onClose) {
    auto* const popup =
        Util::InstantiateOnUIRoot<PopupBattleFormationUpgrade>(PrefabsLib::popupArmyPositionUpgrade());
    if (!popup) return;
    popup->m_userBattleFormation = std::move(userBattleFormation);
    popup->m_onClose = std::move(onClose);
    popup->ShowPanel();
}

static bool IsResearched(const BattleFormationFunc& level) {
    // A technology the player doesn't have counts as level 0, so a formation level that needs 0 is
    // allowed without it.
    const auto& tech = (*Mine().techs)[level.techId];
    return (tech ? tech->level : 0) >= level.needLv;
}
// The highest level that the player's research allows.
static int GetLimitLevel(const UserBattleFormation& formation) {
    // Climbs from the current level and stops at the first one whose research is lacking, so a
    // higher level that would qualify by itself doesn't count. At level 2 with 3 and 4 researched
    // but not 5, the result is 4. The comparison with the maximum comes first, so that no level
    // beyond it is looked up and dereferenced.
    int level = formation.level;
    while (level < formation.GetMaxLevel() && IsResearched(*formation.GetBattleFormationFunc(level + 1)))
        ++level;
    return level;
}

void PopupBattleFormationUpgrade::Init() {
    const UserBattleFormation& formation = *m_userBattleFormation;
    const BattleFormation* const row = formation.battleFormation();
    if (!row) return;
    // Levels count from 0 in the data and from 1 on the screen, hence the additions of 1 here and
    // in the slider.
    const int level = formation.level, maxLevel = formation.GetMaxLevel();
    const bool canGrow = level < maxLevel;
    Util::SetUILabel(object().Find("Name"), row->name);
    Util::SetUILabel(object().Find("Level"), {"LV {0}", level + 1});
    // Only the current values are written here. The values after the upgrade depend on the chosen
    // level and are filled in by UpdateLevelUi.
    ShowEachEffect(object(), *row, [&](const engine::Object& entry, int, BattleFormationEffectType type) {
        Util::SetUILabel(entry.Find("From"), ValueText(formation.GetEffectValue(type)));
        Util::SetObjectVisible(entry.Find("Arrow"), canGrow);
        Util::SetObjectVisible(entry.Find("To"), canGrow);
    });
    for (const char* const part : {"Slider", "Growing"}) Util::SetObjectVisible(object().Find(part), canGrow);
    Util::SetObjectVisible(object().Find("Done"), !canGrow);
    auto* const slider = Util::GetSpecificComponent<QuantitySlider>(&object(), "Slider");
    // At the highest level there is nothing to choose, so the slider is left without a range.
    if (!canGrow || !slider) return;
    // Attached before Set, so that a value reported during Set isn't missed. The slider works with
    // displayed levels, and the subtraction turns them back into those of the data.
    slider->OnChanged = {this, [this](int shown) { UpdateLevelUi(shown - 1); }};
    // The choice starts at the level after the current one. At level 2 with a maximum of 9, the
    // display says 3 and the slider runs from 4 to 10, which stands for levels 3 to 9.
    slider->Set({.min = level + 2, .max = maxLevel + 1, .value = level + 2, .scaleMin = 1});
    // Higher levels than the limit can be looked at, but not bought.
    engine::Object* const limit = slider->object().Find("SliderControl/Back/Limit");
    Util::SetObjectVisible(limit, true);
    // Both numbers count from 0: a limit of 4 with a maximum of 9 fills four ninths. The casts are
    // needed because integer division would give 0 for every limit below the maximum.
    Util::SetUIGauge(limit, static_cast<float>(GetLimitLevel(formation)) / static_cast<float>(maxLevel));
}

void PopupBattleFormationUpgrade::UpdateLevelUi(int targetLevel) {
    // Remembered for Upgrade, which starts from the button and gets no level passed.
    m_targetLevel = targetLevel;
    const UserBattleFormation& formation = *m_userBattleFormation;
    // Can be dereferenced without a test, because Init connects the slider only after it has found
    // the row.
    const BattleFormation& row = *formation.battleFormation();
    ShowEachEffect(object(), row, [&](const engine::Object& entry, int, BattleFormationEffectType type) {
        Util::SetUILabel(entry.Find("To"), ValueText(formation.GetEffectValue(type, targetLevel)));
    });
    // The costs cover the whole way from the current level to the chosen one, which may span
    // several levels.
    const auto costs = PermanentDataUtil::GetBattleFormationCosts(row.id, formation.level, targetLevel);
    engine::Object* const prices = object().Find("Growing/Prices");
    for (int i = 0; prices && i < prices->childCount(); ++i) {
        const auto place = static_cast<std::size_t>(i);
        // The prefab has a fixed set of price entries, and those without a cost are hidden. They
        // are switched on again when another level needs more kinds of goods.
        prices->Child(i)->SetActive(place < costs.size());
        if (place < costs.size())
            Price(costs[place].first, costs[place].second).Show(prices->Child(i), "Sprite/Label");
    }
    if (auto* const grid = prices ? prices->Get<engine::Grid>() : nullptr) grid->Reposition();

    const bool isAllowed = targetLevel <= GetLimitLevel(formation);
    const BattleFormationFunc* const needed = formation.GetBattleFormationFunc(targetLevel);
    const Tech* const tech = needed ? Rows<Tech>()[needed->techId] : nullptr;
    // Levels above the limit still show their effects and prices, but the button is disabled.
    Util::SetButtonEnable(object().Find("Growing/Upgrade"), isAllowed);
    // Names the research needed for the chosen level itself, even if a level below it is lacking
    // research too. For an allowed level the empty text removes a message left from an earlier
    // choice.
    Util::SetUILabel(object().Find("Growing/Needed"),
                     !isAllowed && tech ? LocalizedText("연구 {0} {1}LV 이상 필요.",
                                                        LocalizedText(tech->name).Build(), needed->needLv)
                                        : LocalizedText());
}

void PopupBattleFormationUpgrade::OnClickUpgrade() {
    if (!m_request.IsRunning()) m_request = StartRoutine(Upgrade());
}
engine::Routine PopupBattleFormationUpgrade::Upgrade() {
    const BattleFormation& row = *m_userBattleFormation->battleFormation();
    // Copied before the first wait, because moving the slider changes m_targetLevel. The costs,
    // the question to the player and the request thus all refer to the same level.
    const int targetLevel = m_targetLevel;
    // A free formation has to be stored before its first upgrade.
    if (!Mine().battleFormations->Contains(row.name)) {
        const Reply reply = co_await HttpRequest::SendAndWait(
            "/pvp/setBattleFormation",
            {{"formation_srl", 0}, {"formation_name", std::string_view(row.name)}});
        if (reply.failed()) TellFailure();
        // Without a stored formation there is nothing to upgrade, so the routine ends before any
        // payment is asked for.
        if (!reply.success()) co_return;
    }
    std::vector<ConsumingGoodsPopupController::Cost> costs;
    for (const auto& [type, amount] :
         PermanentDataUtil::GetBattleFormationCosts(row.id, m_userBattleFormation->level, targetLevel))
        costs.push_back({type, amount});
    // Declining ends the routine here, but a formation stored by the step above is not removed
    // again.
    if (!co_await ConsumingGoodsPopupController::WaitForPayment(
            {.title = "진형 효과 강화",
             .text = {"진형 효과를 '{0}'(으)로 강화합니다.", targetLevel + 1},
             .button = "강화"},
            std::move(costs)))
        co_return;
    // The server gets the level counted from 0, while the question showed it counted from 1:
    // target 3 is announced as 4 and sent as 3.
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/pvp/practiceBattleFormation", {{"formation_id", row.id}, {"target_level", targetLevel}});
    if (reply.failed()) TellFailure();
    if (!reply.success()) co_return;
    // Has to be set before Init, which rebuilds the popup from it: the slider then starts one
    // level higher than the new level, or the finished state appears if the maximum is reached.
    m_userBattleFormation->level = targetLevel;
    Util::PlayOnUIRoot(PrefabsLib::fxArmyPositionUpgrade());
    Init();
}
