/*
 * Runs a popup that raises a hero or an item by one paid request at a time and stays open for the
 * next. The base class holds the sequence in Grow: check the price, send the request, celebrate,
 * then move the gauge. The derived classes supply the progress, price, request and texts. The
 * handle m_work guards the whole sequence, so while it runs the popup cannot be closed by its
 * buttons or a tap outside, cannot be refilled from outside and cannot send a second request.
 */
#include "heroes/growth/practice_popups.h"

#include "data/tables/items.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/goods/goods.h"
#include "player/goods/user_item.h"
#include "player/missions/common_missions_distribution.h"
#include "player/units/user_unit.h"
#include "ui/effects.h"
#include "ui/popups/growth_popup.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"

COMPONENT(PopupItemReinforce)
COMPONENT(PopupUnitLevPractice)

using engine::Routine;
using EnumData::GoodsType;
using Toast = PanelPopupCenterText;

void PracticePopup::Open() {
    OnPurchase.Add({this, [this] {
                        if (!m_work.IsRunning()) m_work = StartRoutine(Grow());
                        return PopupState::KeepOpen;
                    }});
    for (PopupEvent* const button : {&OnCancel, &OnConfirm})
        button->Add({this, [this] { return m_work.IsRunning() ? PopupState::KeepOpen : PopupState::Close; }});
    ShowPanel();
}
void PracticePopup::OnTappingOutSide() {
    if (!m_work.IsRunning()) ClosePanel();
}
void PracticePopup::OnSetContext() {
    // A refill in the middle of the sequence would set the gauge to its new state before the
    // animation got there. Grow calls Fill itself at the right moment.
    if (!m_work.IsRunning()) Fill();
}

Routine PracticePopup::MoveGauge(int to) {
    // The flag is shared because the gauge's callback may run after this routine has been stopped
    // and its frame destroyed.
    const auto isThere = std::make_shared<bool>(false);
    GrowthPopup::ReinforceGaugeEffect(*this, to, [isThere] { *isThere = true; });
    co_await engine::Until([isThere] { return *isThere; });
}

Routine PracticePopup::Grow() {
    // Both values belong to the level before the request. The gauge has to fill to the old level's
    // length, which can no longer be read once the hero or item has changed.
    const int price = GetPrice(), fullGauge = GetProgress().needExp;
    if (!Util::CanUseGoods(GoodsType::Stamp, price)) {
        Toast::Show("전공이 부족합니다.", Toast::toRead);
        co_return;
    }
    const Reply reply = co_await Request();
    const JsonObject packet = reply.packet();  // the server can refuse within the packet of an accepted reply
    // A packet without the field counts as accepted. A refusal without any error code ends the
    // routine silently.
    if (!reply.success() || !packet.Get("success", true)) {
        if (const std::string code = packet.Get("errorType", reply.errorType()); !code.empty())
            PanelPopupConfirm::ShowPopup("안내",
                                         {"오류가 발생했습니다. 다시 시도해 주세요. (code : {0})", code});
        co_return;
    }
    Celebrate(price);
    co_await MoveGauge(fullGauge);
    Fill();
    // After the gauge has filled to the old length, say 200, it drops to 0, rests for 0.2 seconds
    // and climbs to the new level's experience. At the highest level it stays as Fill left it.
    if (const Progress now = GetProgress(); !now.isMaxLevel) {
        GrowthPopup::SetReinforceGauge(*this, 0);
        co_await engine::RealSeconds(0.2f);
        co_await MoveGauge(now.exp);
    }
    OnUpdatedUnitLev();
}

// ---- Weapons and armour

PopupItemReinforce* PopupItemReinforce::Apply(std::shared_ptr<UserItem> userItem, std::uint64_t unitSrl) {
    auto* const popup = CreateInstance<PopupItemReinforce>();
    if (!popup) return nullptr;
    popup->m_userItem = std::move(userItem);
    popup->m_unitSrl = unitSrl;
    // Open comes last because filling the popup and reading its price dereference the item. The
    // same holds for the hero below.
    popup->Open();
    return popup;
}
PracticePopup::Progress PopupItemReinforce::GetProgress() const {
    return {m_userItem->expOnCurrentLevToShow(), m_userItem->needExp(), m_userItem->isMaxLevel()};
}
int PopupItemReinforce::GetPrice() const { return m_userItem->needHonor(); }
void PopupItemReinforce::Fill() {
    SetTitle("강화");
    GrowthPopup::SetItemReinforce(*this, m_userItem);
}
engine::RoutineOf<Reply> PopupItemReinforce::Request() {
    // The server finds the item by its wearer and slot, not by an id of its own.
    co_return co_await HttpRequest::SendAndWait(
        "/unit/reinforceUnitItem", {{"unitSrl", m_unitSrl}, {"slot", m_userItem->itemInfo->slot}});
}
void PopupItemReinforce::Celebrate(int price) const {
    PluginManager::TrackCommodity(GoodsType::Stamp, "아이템 강화", price, true);
    Toast::Show("아이템이 강화되었습니다.", Toast::toRead);
    Util::PlayOnUIRoot(PrefabsLib::itemReinforceEffect());
}

// ---- Heroes

PopupUnitLevPractice* PopupUnitLevPractice::Apply(std::shared_ptr<UserUnit> userUnit) {
    auto* const popup = CreateInstance<PopupUnitLevPractice>();
    if (!popup) return nullptr;
    popup->m_userUnit = std::move(userUnit);
    popup->Open();
    return popup;
}
PracticePopup::Progress PopupUnitLevPractice::GetProgress() const {
    return {m_userUnit->expOnCurrentLevToShow(), m_userUnit->needExp(), m_userUnit->isMaxLevel()};
}
int PopupUnitLevPractice::GetPrice() const { return GrowthPopup::GetPracticeUnitLevNeedCost(*m_userUnit); }
void PopupUnitLevPractice::Fill() {
    SetTitle("성장");
    GrowthPopup::SetUnitLevPractice(*this, *m_userUnit);
}
engine::RoutineOf<Reply> PopupUnitLevPractice::Request() {
    // Remembered before sending, so that Celebrate can report the gain: 1500 before and 1620 after
    // gives 120.
    m_beforeExp = m_userUnit->exp();
    co_return co_await HttpRequest::SendAndWait("/unit/unitLevPractice", {{"unitID", m_userUnit->id}});
}
void PopupUnitLevPractice::Celebrate(int price) const {
    PluginManager::TrackTraining({}, m_userUnit->exp() - m_beforeExp);
    PluginManager::TrackCommodity(GoodsType::Stamp, "유닛 훈련", price, true);
    // The upgrade is counted before the missions are checked, so the check can take it into
    // account.
    CommonMissionsDistribution::CheckUnitUpgrade(1);
    CommonMissionsDistribution::CheckMissions();
    Toast::Show("성장이 완료되었습니다.", Toast::toRead);
    Util::PlayOnUIRoot(PrefabsLib::unitTrainingLevUpEffect());
}
