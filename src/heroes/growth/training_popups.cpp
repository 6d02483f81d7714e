/*
 * Lets the player take back the manuals spent on a hero through either of two popups, and opens a
 * popup about training. Both withdrawal popups keep the hero's id and a callback from the moment
 * they are shown, start their Withdraw routine from the purchase button, and share
 * RequestWithdrawal, which asks once more and then calls the server. On success the callback runs
 * first and the popup closes last; otherwise the popup stays open for another try.
 */
#include "heroes/growth/training_popups.h"

#include "core/client_const.h"
#include "data/tables/items.h"
#include "heroes/growth/training_plan.h"
#include "net/http_request.h"
#include "player/goods/goods.h"
#include "player/goods/reward_info.h"
#include "player/units/user_unit.h"
#include "ui/popups/popup_center.h"
#include "ui/popups/popup_get_reward.h"
#include "ui/widget_util.h"

COMPONENT(PanelPopupResetUnitTraining)
COMPONENT(PanelPopupResetTrainedUnit)
COMPONENT(PopupUnitTrainingInfo)

// Asks a second time, since the withdrawal can't be undone.
static engine::RoutineOf<Reply> RequestWithdrawal(int unitId) {
    // Withdraw looks only at success(), so a missing popup and a "no" both come back as a default
    // Reply, without any request being sent.
    const engine::Ref question = PanelPopup2Buttons::CreateInstance();
    if (!question) co_return Reply();
    question->SetTitle("회수");
    question->SetLabel2("회수 완료 후 취소 불가능합니다.\n정말 회수를 진행 하시겠습니까?");
    question->SetYesReverse("확인");
    question->ShowPanel();
    if (!co_await WaitForYes(question)) co_return Reply();
    co_return co_await HttpRequest::SendAndWait("/unit/resetTrainedUnit", {{"unitId", unitId}});
}

// ---- PanelPopupResetUnitTraining

void PanelPopupResetUnitTraining::Show(const UserUnit& userUnit, engine::Callback<void()> callback) {
    auto* const popup = CreateInstance<PanelPopupResetUnitTraining>();
    if (!popup) return;
    popup->m_unitId = userUnit.id;
    popup->m_callback = std::move(callback);
    popup->IgnoreTappingOutSide = true;
    popup->OnPurchase.Add({popup, [popup] {
                               // While the question or the request is still pending, another tap
                               // starts nothing, so the popup never has two withdrawals under way.
                               if (!popup->m_request.IsRunning())
                                   popup->m_request = popup->StartRoutine(popup->Withdraw());
                               // The popup has to outlive the tap: Withdraw still needs its id and
                               // callback, and closes it after success.
                               return PopupState::KeepOpen;
                           }});
    popup->ShowPanel();
}

void PanelPopupResetUnitTraining::OnSetContext() {
    // The ticket's row may be missing from the game data; the popup then shows only its texts.
    const Item* const ticket = Rows<Item>()[ClientConst::RESET_TRAINED_UNIT];
    SetTitle("회수");
    SetLabel1("현재 훈련된 교본이 모두 회수됩니다.\n회수를 진행하시겠습니까?");
    if (ticket)
        PopupCenter::SetResetUnitTraining(*this, *ticket, Util::GetItemCount(ClientConst::RESET_TRAINED_UNIT),
                                          1);
}

engine::Routine PanelPopupResetUnitTraining::Withdraw() {
    const Reply reply = co_await RequestWithdrawal(m_unitId);
    if (!reply.success()) co_return;
    m_callback();
    // The returned manuals come from the server's reply, not from the hero's data, and an empty
    // set opens no reward popup.
    const auto manuals = RewardInfo::Deserialize(reply.body().Object("rewardSet"));
    if (!manuals.empty()) PopupGetReward::Show(manuals);
    ClosePanel();
}

// ---- PanelPopupResetTrainedUnit

void PanelPopupResetTrainedUnit::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnClickPurchaseBtn", &PanelPopupResetTrainedUnit::OnClickPurchaseBtn);
}
void PanelPopupResetTrainedUnit::ShowPopup(const UserUnit& userUnit, engine::Callback<void()> callback) {
    auto* const popup =
        Util::InstantiateOnUIRoot<PanelPopupResetTrainedUnit>(PrefabsLib::popup_resetTrainedUnit());
    if (!popup) return;
    popup->m_unitId = userUnit.id;
    popup->m_callback = std::move(callback);
    popup->IgnoreTappingOutSide = true;
    // The paths are built from the enum's names, so Stat::Str fills "RecoveryStr/Value"; renaming
    // a value in the enum or an object in the prefab breaks the link.
    for (const TrainingPlan::Stat stat : TrainingPlan::stats)
        Util::SetUILabel(popup->object().Find("Recovery" + std::string(EnumName(stat)) + "/Value"),
                         std::to_string(userUnit.trainStatByLevelMode()[stat]));
    popup->ShowPanel();
}
void PanelPopupResetTrainedUnit::OnClickPurchaseBtn() {
    if (!m_request.IsRunning()) m_request = StartRoutine(Withdraw());
}
engine::Routine PanelPopupResetTrainedUnit::Withdraw() {
    const Reply reply = co_await RequestWithdrawal(m_unitId);
    if (!reply.success()) co_return;
    // The reply's body isn't read here, as ShowPopup has already listed the amount for each stat.
    m_callback();
    ClosePanel();
}

void PopupUnitTrainingInfo::Show() {
    if (auto* const popup =
            Util::InstantiateOnUIRoot<PopupUnitTrainingInfo>(PrefabsLib::m_unitTrainingInfoPopup()))
        popup->ShowPanel();
}
