/*
 * Shows one bond and takes the player through it, from the purchase over its steps to its battle.
 * ShowPanelImpl fills the fixed parts once and registers UpdateUI for new bond and mission data;
 * UpdateUI sets whatever depends on the state and leaves the steps to UpdateMissionUI. A step is
 * furthered either by a shortcut to another screen or by Pay, which asks for an amount, has the
 * player obtain missing goods and then sends the payment to the server. The battle begins with a
 * start popup, chosen by whether the bond has an event script.
 */
#include "heroes/relations/popup_relation_detail.h"

#include "battle/hud/popup_battle_map_start.h"
#include "core/battle/scene_data_pipe.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sounds_lib.h"
#include "core/texts/number_util.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/missions.h"
#include "data/tables/relations.h"
#include "data/tables/story.h"
#include "engine/device/sound.h"
#include "heroes/relations/relation_actions.h"
#include "net/http_request.h"
#include "player/goods/goods.h"
#include "player/missions/user_common_missions.h"
#include "player/my_user_data.h"
#include "player/units/user_unit_relations.h"
#include "player/units/user_units.h"
#include "ui/construction.h"
#include "ui/navigation/common_mission_short_cut.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/favorite_marks.h"
#include "world/storybook/popup_scenario_info.h"

COMPONENT(PopupRelationDetail)

using EnumData::GoodsType;
using EnumData::ShortCutType;
using RelationView::Progress;

void PopupRelationDetail::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnPurchaseButton", &PopupRelationDetail::OnPurchaseButton);
    type.Operation("OnGoBattleButton", &PopupRelationDetail::OnGoBattleButton);
}

void PopupRelationDetail::Show(const RelationList& relation) {
    auto* const popup = Util::InstantiateOnUIRoot<PopupRelationDetail>(PrefabsLib::popupRelationDetail());
    if (!popup) return;
    // Only the address is kept, so the row has to outlive the popup.
    popup->m_relation = &relation;
    popup->ShowPanel();
}

void PopupRelationDetail::ShowPanelImpl() {
    if (auto* const mark = object().GetInChildren<RelationFavoriteUI>()) mark->SetRelation(m_relation->id);
    RelationView::ShowTier(object().Find("Tier"), m_relation->tier);
    Util::SetUILabel(object().Find("Title/Label"), m_relation->name);
    Util::SetUILabel(object().Find("Scenario/ScrollView/Grid/Desc"), m_relation->desc);
    RelationView::ShowStats(object().Find("Relation/Stats"), *m_relation);
    RelationView::ShowPassives(object().Find("Relation/ScrollView/Grid"), *m_relation);
    const MyUserData& mine = Mine();
    // Two sources can change what is shown: bond data the state, mission data the progress of the
    // steps. Both lead to the same full update.
    mine.unitRelations->deserializeCallback.Add({this, &PopupRelationDetail::UpdateUI});
    mine.commonMissions->deserializeCallback.Add({this, &PopupRelationDetail::UpdateUI});
    UpdateUI();
}

void PopupRelationDetail::UpdateUI() {
    const Progress state = RelationView::StateOf(*m_relation);
    RelationView::ShowFaces(object().Find("Faces"), *m_relation);
    RelationView::ShowState(object().Find("State"), *m_relation);
    if (auto* const mark = object().GetInChildren<RelationFavoriteUI>()) mark->UpdateUI();
    Util::SetObjectVisible(object().Find("Btn_RelationPay"), state == Progress::Locked);
    Price::OfItem(UnitRelationUIUtil::RelationItemID, m_relation->needStringCount)
        .ShowWithOwned(object().Find("Btn_RelationPay/Icon"));
    Util::SetObjectVisible(object().Find("BtnGoScenario"), state == Progress::CompleteAble);
    Util::SetObjectVisible(object().Find("BtnRestart"), state == Progress::Completed);
    // The hint is for the state that remains once the three buttons above are ruled out, so either
    // one button or the hint is visible.
    Util::SetObjectVisible(object().Find("Hint"), state != Progress::Locked &&
                                                      state != Progress::CompleteAble &&
                                                      state != Progress::Completed);
    UpdateMissionUI();
}

void PopupRelationDetail::UpdateMissionUI() {
    engine::Object* const rows = object().Find("Condition");
    const auto steps = RelationView::StepsOf(*m_relation);
    const bool isLocked = RelationView::StateOf(*m_relation) == Progress::Locked;
    // Steps go to the template's rows by position. Rows without a step are switched off, and they
    // are switched on again if a later update has more steps.
    for (int i = 0; rows && i < rows->childCount(); ++i) {
        engine::Object& row = *rows->Child(i);
        const auto at = static_cast<std::size_t>(i);
        row.SetActive(at < steps.size());
        if (at >= steps.size()) continue;
        const Step& step = steps[at];
        // A step with a task gets it on a second line; otherwise the text stands alone, without an
        // empty line below.
        Util::SetUILabel(row.Find("Title"), step.task.empty() ? step.text : step.text + '\n' + step.task);
        Util::SetUILabel(row.Find("Value"),
                         Format("{0} / {1}", Util::Commify(step.progress), Util::Commify(step.maximum)));
        Util::SetObjectVisible(row.Find("Complete"), step.IsDone());
        // A step that isn't done gets exactly one button: Give if it is paid with goods, otherwise
        // the link. A finished step has neither.
        Util::SetObjectVisible(row.Find("BtnLink"), !step.IsDone() && !step.isPaid);
        Util::SetObjectVisible(row.Find("BtnGive"), !step.IsDone() && step.isPaid);
        // A tap on the dimmed button tells why.
        Util::SetUISpriteColor(row.Find("BtnGive"),
                               isLocked ? engine::Color{0.5f, 0.5f, 0.5f} : engine::Color{1, 1, 1});
        // The handlers are replaced, not added, because this method runs again on each update and
        // one tap would otherwise act several times. The step is captured by copy, as the list it
        // comes from is gone when the player taps.
        Util::ReplaceButtonClick(row.Find("BtnLink"), {this, [this, step] { OnShortcutButton(step); }});
        Util::ReplaceButtonClick(row.Find("BtnGive"), {this, [this, step] { StartRoutine(Pay(step.id)); }});
    }
}

void PopupRelationDetail::OnPurchaseButton() {
    StartRoutine(UnitRelationUIUtil::PurchaseUnitRelation(m_relation->id));
}

// ---- Shortcuts for the steps

void PopupRelationDetail::OnShortcutButton(const Step& step) const {
    // The shortcuts below close all panel popups and lead to another screen, so a running match is
    // ruled out first.
    if (UnitRelationUIUtil::RefuseDuringMatch()) return;
    if (step.kind == Step::Kind::Heroes) {
        FollowHeroes();
    } else if (step.kind == Step::Kind::Achievement) {
        constexpr int tutorial = 122;
        // For this kind the step's id is that of an achievement, whose checkVal is looked up as a
        // scenario; the shortcut opens the storybook of that scenario. If either row is missing,
        // nothing happens.
        const Achievement* const achievement = Rows<Achievement>()[step.id];
        if (const Scenario* const scenario = achievement ? Rows<Scenario>()[achievement->checkVal] : nullptr)
            CommonMissionShortCut::ShortCut(ShortCutType::SHOW_STORYBOOK, scenario->StorybookId,
                                            {.tutorialId = tutorial, .closeAllPanelPopup = true});
    } else if (const CommonMission* const mission = Rows<CommonMission>()[step.id]) {
        // For the other kinds the mission row itself names the goal: quick is the type of the
        // shortcut and quickdetail its argument.
        CommonMissionShortCut::ShortCut(ShortCutType{mission->quick}, mission->quickdetail,
                                        {.tutorialId = mission->checkTutorId1, .closeAllPanelPopup = true});
    }
}

// Missing heroes come first: the shortcut leads to their lineage. Then it leads to heroes whose level is too
// low.
void PopupRelationDetail::FollowHeroes() const {
    // 0 means not found for both. Among missing heroes the last one with a lineage node is taken,
    // among weak ones the first: missing heroes with nodes 5 and 7 lead to node 7.
    int node = 0, weak = 0;
    for (const int unitId : m_relation->unitId) {
        const auto& hero = Mine().units->GetUserUnitFromID(unitId);
        if (!hero) {
            // A missing hero without a lineage node gives 0 and must not wipe out a node that was
            // found before.
            if (const int found = UnitRelationUIUtil::FindLineageNode(unitId)) node = found;
        } else if (weak == 0 && hero->realLevel() < m_relation->unitLevel) {
            weak = unitId;
        }
    }
    // A lineage node wins even if a weak hero stands earlier in the bond. Arena mode bars only the
    // way to a hero's info, not the one to the lineage. If neither is found, nothing opens.
    if (node > 0)
        CommonMissionShortCut::ShortCut(ShortCutType::SHOW_UNIT_TREE_SPECIFIC, node,
                                        {.closeAllPanelPopup = true});
    else if (weak > 0 && TheBattle().isArenaMode())
        PanelPopupCenterText::Show("무장전에서는 장수 정보에 진입할 수 없습니다.", 1.5f);
    else if (weak > 0)
        CommonMissionShortCut::ShortCut(ShortCutType::SHOW_UNIT_INFO, weak, {.closeAllPanelPopup = true});
}

// ---- Goods for a step

// Asks how much of the missing amount the player wants to give, at first all that the player has of it; 0
// when the player cancels.
static engine::RoutineOf<int> AskAmount(GoodsType goods, int progress, int maximum) {
    // At least 1, so that the slider keeps a valid range when the step is already full.
    const int missing = std::max(maximum - progress, 1);
    // With 300 missing, an owned 120 starts at 120, an owned 5000 at 300, and nothing owned at 1.
    // The clamp works in 64 bits and only its result, at most the missing amount, is cut to int.
    // The number is shared because the slider's callback writes it while this routine waits, and
    // it lives as long as either holds it.
    const auto chosen = std::make_shared<int>(
        static_cast<int>(std::clamp<std::int64_t>(Util::GetOwnedGoods(goods), 1, missing)));
    const engine::Ref popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) co_return 0;
    popup->SetTitle({"인연에 필요한 {0}을(를) 납부합니다.", Util::GetGoodsTypeName(goods)});
    popup->SetPurchase("납부", {goods, *chosen});
    popup->SetCancel("취소");
    // The slider reaches the whole missing amount, even beyond what the player owns; Pay takes
    // care of the shortfall.
    popup->SetSlider({.min = 1, .max = missing, .value = *chosen}, goods, [](int amount) { return amount; },
                     {"{0} / {1}", Util::Commify(progress), Util::Commify(maximum)});
    popup->OnSlider.Add([chosen](int amount) { *chosen = amount; });
    popup->ShowPanel();
    if (!co_await WaitForYes(popup)) co_return 0;
    // Undoes the lower limit of 1 from above: at 20 of 20 the slider gives 1, but min(0, 1)
    // returns 0 and Pay stops.
    co_return std::min(maximum - progress, *chosen);
}

engine::Routine PopupRelationDetail::Pay(int missionId) {
    // The Give button stays active for a locked bond, so the refusal and its reason come from
    // here.
    if (RelationView::StateOf(*m_relation) == Progress::Locked) {
        UnitRelationUIUtil::TellError("notPurchased");
        co_return;
    }
    const CommonMission* const mission = Rows<CommonMission>()[missionId];
    if (!mission) co_return;
    // In a mission that is paid with goods, checkVal holds the type of goods and countVal the full
    // amount.
    const GoodsType goods{mission->checkVal};
    const auto& record = (*Mine().commonMissions)[missionId];
    // Without a record nothing has been given yet, so the progress is 0. The record is read before
    // the wait begins and not used after it.
    const int amount = co_await AskAmount(goods, record ? record->value : 0, mission->countVal);
    if (amount < 1) co_return;
    const PaymentQuestion question{
        .title = "납부",
        .text = {"인연에 필요한 {0}을(를) 납부합니다.", Util::GetGoodsTypeName(goods)},
        .button = "예",
        .skipStartingPopup = true};
    // Asks only when the chosen amount is more than the player owns. If the player doesn't go
    // through with it, nothing is sent to the server.
    if (Util::GetOwnedGoods(goods) < amount &&
        !co_await ConsumingGoodsPopupController::WaitForPayment(question, {{goods, amount}}))
        co_return;
    const Reply reply =
        co_await HttpRequest::SendAndWait("/relation/payGoodsForMission", {{"relation_id", m_relation->id},
                                                                           {"mission_id", missionId},
                                                                           {"goods", ToInt(goods)},
                                                                           {"amount", amount}});
    if (!reply.success()) {
        UnitRelationUIUtil::TellError(reply.errorType());
        co_return;
    }
    engine::SoundManager::PlaySE(SoundsLib::GetAudioClip("SE/SE_Money"));
    UpdateUI();
}

// ---- The bond's battle

void PopupRelationDetail::OnGoBattleButton() {
    // Without an event script the popup for the battle map takes over with the bond itself; with
    // one, the scenario's start popup comes first and its callback runs GoBattle.
    if (m_relation->eventScript.empty())
        PopupBattleMapStart::Show(*m_relation);
    else
        PopupScenarioStart::Show(m_relation->scenarioName, m_relation->scenarioImage, m_relation->desc,
                                 {this, [this] { StartRoutine(GoBattle()); }});
}
engine::Routine PopupRelationDetail::GoBattle() {
    // Taken before the wait, so that the steps after it don't depend on the popup's fields.
    const int id = m_relation->id;
    if (!co_await UnitRelationUIUtil::CheckSceneForRelationBattle()) co_return;
    // LoadScene gets only the name of the scene, so the mode and the bond have to be in the battle
    // data before it is called.
    TheBattle().Prepare({.mode = EnumData::BattleMode::Relation, .relationId = id});
    ZorvikLoadIndicator::instance().LoadScene("ScenarioMap");
}
