/*
 * Lets the player choose a passive for one place of a hero, and equip it, reset the hero's
 * passives or buy points. Show stores the hero and the place, ShowPanelImpl collects the
 * candidates and picks the first selection, and UpdateUI draws the cells and the details from
 * m_candidates and m_selected. Equip, Reset and Buy are coroutines that ask the player, send a
 * request and refresh the display only if it succeeds. The inventory of the hero decides prices
 * and refunds, so LoadInventory should have finished before the popup opens for one of the
 * player's heroes.
 */
#include "heroes/passives/popup_passive_equip.h"

#include "core/battle/running_battle.h"
#include "core/client_const.h"
#include "core/loaded_scene_check_util.h"
#include "core/looks/prefabs_lib.h"
#include "core/texts/number_util.h"
#include "data/item_kinds.h"
#include "data/kinds.h"
#include "data/permanent_data.h"
#include "data/tables/items.h"
#include "data/tables/passives.h"
#include "data/tables/units.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/goods/goods.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_common_missions.h"
#include "player/my_user_data.h"
#include "player/units/user_unit.h"
#include "player/units/user_unit_passives.h"
#include "ui/construction.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_3buttons.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_get_reward.h"
#include "ui/popups/stock_messages.h"
#include "ui/tooltips/tooltip.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/special_state_ui.h"

COMPONENT(PopupPassiveEquip)
COMPONENT(PassiveEquipGridItem)

using engine::Routine;
using engine::RoutineOf;
using EnumData::GoodsType;
using Toast = PanelPopupCenterText;

// ---- Opening

RoutineOf<bool> PopupPassiveEquip::LoadInventory(int unitId) {
    UserUnitPassiveInvens& known = *Mine().unitPassiveInvens;
    if (known.isCached(unitId)) co_return true;
    const Reply reply = co_await HttpRequest::SendAndWait("/unit/getPassiveInven", {{"unit_id", unitId}});
    if (!reply.success()) co_return false;
    // Marked only after a successful reply, so a failed request is sent again the next time.
    known.SetCached(unitId);
    co_return true;
}

void PopupPassiveEquip::Show(UnitPointer userUnit, int place) {
    // Checked before anything is created: during a running battle the player gets a message and no
    // popup.
    if (LoadedSceneCheckUtil::isBattleState() && runningBattle.isBattleStart)
        return Toast::Show("전투중에는 장수효과 변경이 불가능 합니다.", 1.6f, Toast::Color::red);
    auto* const popup = Util::InstantiateOnUIRoot<PopupPassiveEquip>(PrefabsLib::passiveEquipPopup(),
                                                                     {.targetName = "PassiveEquipPopup"});
    if (!popup) return;
    // The hero and the place must be set before the panel is shown, because ShowPanelImpl
    // dereferences the hero at once.
    popup->m_userUnit = std::move(userUnit);
    popup->m_place = place;
    popup->ShowPanel();
}

// Passives that can be equipped at a lower level come first.
std::vector<PopupPassiveEquip::Candidate> PopupPassiveEquip::GetCandidates(const UserUnit& hero) {
    std::vector<Candidate> candidates;
    // Skips ids without an entry and entries already in the list. The hero's own passives are
    // added first, so one that the class offers as well appears once and keeps isOwn.
    const auto add = [&](int listId, bool isOwn) {
        const PassiveList* const entry = Rows<PassiveList>()[listId];
        if (entry && std::ranges::count(candidates, entry, &Candidate::entry) == 0)
            candidates.push_back({entry, isOwn});
    };
    if (const UnitPassive* const own = Rows<UnitPassive>()[hero.id])
        for (const int listId : own->listId) add(listId, true);
    // In this matrix left is the id in PassiveList, right the job type, and a value of 1 means
    // that the class may use the passive.
    for (const MatrixRow& row : Tables().jobPassives)
        if (row.right == hero.jobType() && row.value == 1) add(row.left, false);
    // false sorts before true, so among entries of equal lv those with silver of at least 1 come
    // first. For example, lv 1 with silver 5 precedes lv 1 with silver 0, and both precede lv 10.
    // The sort is stable, so on a tie the hero's own passives stay ahead of those of the class.
    std::ranges::stable_sort(candidates, {}, [](const Candidate& candidate) {
        return std::pair(candidate.entry->lv, candidate.entry->silver < 1);
    });
    return candidates;
}

void PopupPassiveEquip::ShowPanelImpl() {
    m_candidates = GetCandidates(*m_userUnit);
    // Starts with the passive equipped in this place, or with the first candidate if there is
    // none. The selection stays null only when there are no candidates either.
    m_selected = Rows<PassiveList>()[m_userUnit->GetUnitPassive(m_place)];
    if (!m_selected && !m_candidates.empty()) m_selected = m_candidates.front().entry;
    UpdateUI();
}

void PopupPassiveEquip::UpdateUI() {
    std::vector<PassiveEquipCellData> cells;
    // Cells are matched to the selection by address. That works because the candidates and
    // m_selected both point at entries of the PassiveList table and not at copies.
    for (const auto& [entry, isOwn] : m_candidates)
        cells.push_back(
            {m_userUnit, entry, isOwn, entry == m_selected, {this, [this](const PassiveList& chosen) {
                                                                 m_selected = &chosen;
                                                                 UpdateUI();
                                                             }}});
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) grid->ChangeItem(std::move(cells));
    auto* const details = object().GetInChildren<TooltipContentsGenerator>(true);
    // Without a selection no buttons are set up here. Equip depends on that, as it dereferences
    // m_selected without a check.
    if (!details || !m_selected) return;
    TooltipSubject subject{.type = TooltipSubject::Type::Passive,
                           .id = m_selected->passive,
                           .userUnit = m_userUnit,
                           .passive = {.passiveId = m_selected->passive, .val = m_selected->val},
                           .passiveList = m_selected};
    // For heroes that are not the player's, the popup is only for viewing and offers no buttons.
    if (m_userUnit->isMyUnit())
        subject.buttons = {{"BtnReset", {this, &PopupPassiveEquip::ResetPassive}, false},
                           {"BtnPurchase", {this, &PopupPassiveEquip::BuyPassive}, false},
                           {"BtnChange", {this, &PopupPassiveEquip::EquipPassive}, false}};
    details->Embed();
    details->UpdateTooltip(std::move(subject));
}

void PopupPassiveEquip::Start(Routine work) {
    // Work that arrives while another routine is running is dropped, not queued. A second click
    // therefore can't send a second request or open a second question.
    if (!m_work.IsRunning()) m_work = StartRoutine(std::move(work));
}

// ---- Equipping

// The reason why the hero can't equip the passive; empty when it is possible.
static LocalizedText Refusal(const UserUnit& hero, const PassiveList& entry) {
    // The first condition that fails provides the message, in the order level, class, other place.
    // Job levels count from 0 and the text from 1, so a jobLv of 2 is shown as 3.
    if (hero.realLevel() < entry.lv) return {"LV.{0} 부터 장착 할 수 있습니다.", entry.lv};
    if (hero.realJobLevel() < entry.jobLv) return {"{0}차 승급 부터 장착 할 수 있습니다.", entry.jobLv + 1};
    if (hero.GetUnitPassiveIndex(entry.id) >= 0) return "다른 슬롯에 장착 중인 효과 입니다.";
    return {};
}

Routine PopupPassiveEquip::Equip() {
    // Both are copied because the selection can change while the routine waits for an answer.
    // Payment, request and message then still concern the same passive and hero.
    const PassiveList* const entry = m_selected;
    const UnitPointer hero = m_userUnit;
    // Must come before Refusal, which would otherwise report a passive in this very place as
    // equipped in another one.
    if (hero->GetUnitPassiveIndex(entry->id) == m_place) co_return;
    if (const LocalizedText refusal = Refusal(*hero, *entry); !refusal.IsEmpty()) {
        PanelPopupConfirm::ShowPopup("착용 불가", refusal);
        co_return;
    }
    const MyUserData& mine = Mine();
    // A passive that the hero already owns costs nothing to equip again; otherwise the price is
    // the entry's point value. The question is asked in both cases, with a cost of 0 in the first.
    const int cost = mine.unitPassiveInvens->Get(hero->id, entry->id) ? 0 : entry->point;
    const std::string_view name = hero->unitInfo()->name;
    if (!co_await ConsumingPassivePointPopupController::WaitForPayment(
            {.title = "장수 효과", .text = {"{0}의 장수 효과를 변경합니다.", name}, .button = "변경"}, cost))
        co_return;
    // Places count from 0 here but from 1 in the request, so place 2 is sent as index 3.
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/unit/changePassive", {{"unitId", hero->id}, {"passiveListId", entry->id}, {"index", m_place + 1}});
    if (!reply.success()) co_return;
    // Only a newly paid passive counts for this mission. Switching to one that is already owned
    // skips the step.
    if (cost > 0) {
        mine.commonMissions->OnUpdateCommonMission(EnumData::CommonMissionCheckType::GET_UNIT_PASSIVE, 0, 1);
        CommonMissionsDistribution::CheckMissions();
    }
    CommonMissionsDistribution::CheckUnitPassive();
    Toast::Show({"{0}의 장수 효과를 변경하였습니다.", name}, 2);
    // The special actions are invalidated before the callback is raised, so that listeners do not
    // read the ones from before the change.
    hero->InvalidateSpAction();
    hero->deserializeCallback.Raise();
    ClosePanel();
}

// ---- Resetting

int PopupPassiveEquip::GetRefund() const {
    // Adds up the recorded purchase prices and not the current point values of the table. With two
    // owned passives bought for 10 and 25 and a third one not owned, the refund is 35.
    int refund = 0;
    for (const auto& [entry, isOwn] : m_candidates)
        if (const auto owned = Mine().unitPassiveInvens->Get(m_userUnit->id, entry->id))
            refund += owned->purchase_price;
    return refund;
}

Routine PopupPassiveEquip::Reset() {
    const MyUserData& mine = Mine();
    const UnitPointer hero = m_userUnit;
    // Both numbers are read before the question and stay fixed afterwards. The count of free
    // resets chooses the branch below and is also what the request reports as isFree.
    const int refund = GetRefund(), free = mine.userUnitPassiveInfo->remainResetCount();
    // Stops before any question, so that neither a free reset nor a ticket or gold is spent when
    // no points would come back.
    if (refund == 0) {
        PanelPopupConfirm::ShowPopup("장수 효과 초기화", "초기화할 효과가 없습니다.");
        co_return;
    }
    bool useTicket = false;
    if (free > 0) {
        const engine::Ref question = PanelPopup2Buttons::CreateInstance();
        if (!question) co_return;
        question->SetTitle("장수 효과 초기화");
        question->SetLabel2(
            {"장수의 효과를 초기화합니다. ({0}회 남음)\n초기화 시 {1}의 효과 점수를 돌려 받습니다.", free,
             refund});
        // No callback is needed, because the routine itself waits for the answer below.
        question->SetYes({});
        question->ShowPanel();
        if (!co_await WaitForYes(question)) co_return;
    } else {
        const int tickets = Util::GetItemCount(Ids::passiveReset),
                  gold = mine.userUnitPassiveInfo->refillCost();
        const engine::Ref question = PanelPopup3Buttons::CreateInstance();
        if (!question) co_return;
        question->SetTitle("기본 초기화 횟수 소진");
        question->SetLabel2(
            {"장수 효과를 초기화하여 {0}의 효과 점수를 돌려 받습니다.\n(초기화 횟수는 매주 월요일 "
             "충전됩니다.)",
             refund});
        question->SetCenterItemResource(Ids::passiveReset, tickets);
        question->SetButton2("초기화", Price::OfItem(Ids::passiveReset, 1));
        question->SetButton3("초기화", {GoodsType::Gold, gold});
        question->ShowPanel();
        const PopupAnswer answer = co_await WaitForAnswer(question);
        // The second button pays with a ticket and the third with gold. Any other answer, such as
        // closing the popup, ends the routine.
        if (answer != PopupAnswer::second && answer != PopupAnswer::third) co_return;
        // The count is read again after the wait. Going on would send isFree as false and charge
        // the player although a free reset is available.
        if (mine.userUnitPassiveInfo->remainResetCount() > 0) {  // a new week has begun meanwhile
            Toast::Show("효과 초기화 횟수가 남아있어 충전이 진행되지 않았습니다.", 3);
            co_return;
        }
        useTicket = answer == PopupAnswer::second;
        // Uses the number of tickets shown in the question. The check stands after the answer
        // because a player without tickets can still choose gold.
        if (useTicket && tickets < 1) {
            const Item* const ticket = Rows<Item>()[Ids::passiveReset];
            PanelPopupConfirm::ShowPopup("확인(알림)",
                                         {"{0}이(가) 부족합니다.", ticket ? ticket->name : Text()});
            co_return;
        }
        if (!useTicket && !PanelPopupNeedGold::CheckGold(gold)) co_return;
    }
    // The two flags tell three ways of paying apart: isFree alone for a free reset, useTicket
    // alone for a ticket, and neither for gold.
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/unit/resetPassive", {{"unit_id", hero->id}, {"isFree", free > 0}, {"useTicket", useTicket}});
    if (!reply.success()) {
        // The message is tied to failed(); other unsuccessful replies end the routine without one
        // here.
        if (reply.failed()) Toast::Show("오류가 발생했습니다. 다시 시도해주세요.", 3);
        co_return;
    }
    Toast::Show("성공적으로 효과를 초기화하였습니다.", 3);
    PopupGetReward::Show({RewardInfo::DeserializeItem(reply.body().Object("gainedItem"))});
    hero->InvalidateSpAction();
    hero->deserializeCallback.Raise();
    // The popup stays open with the same selection, but the cells must be rebuilt because
    // ownership, and with it the displayed prices, depends on the inventory.
    UpdateUI();
}

// ---- Buying points

Routine PopupPassiveEquip::Buy() {
    constexpr int most = 999, price = ClientConst::PASSIVE_EQUIP_COST;
    const engine::Ref question = PanelPopup2Buttons::CreateInstance();
    if (!question) co_return;
    question->SetTitle("구매");
    question->SetSlider(
        {.min = 1, .max = most, .value = 1}, price, Util::GetOwnedGoods(GoodsType::Gold),
        {"{0}을(를) 사용해 {1}를 구매할 수 있습니다.", Util::GetGoodsTypeName(GoodsType::Gold), "효과 점수"});
    question->SetPurchase("구매", {GoodsType::Gold, price});
    question->SetCancel("취소");
    // Starts at 1 like the slider, and is shared by the handler and this routine.
    auto points = std::make_shared<int>(1);  // the answer comes when the popup is already gone
    // Added before the popup is shown, so that the slider value is stored before the routine goes
    // on with the answer.
    question->OnPurchase.Add([points, question] { *points = question->GetSliderValue(); });
    question->ShowPanel();
    if (!co_await WaitForYes(question)) co_return;
    // The price is for one point, so 3 points need three times as much gold. Too little gold stops
    // the purchase before the request is sent.
    if (!PanelPopupNeedGold::CheckGold(*points * price)) co_return;
    const Reply reply = co_await HttpRequest::SendAndWait("/unit/purchasePassivePoint", {{"point", *points}});
    if (!reply.success()) {
        // The server can still find too little gold after the check above; that answer opens the
        // popup about missing gold. Other errors end the routine silently.
        if (reply.errorType() == "lack money") PanelPopupNeedGold::Show(*points * price);
        co_return;
    }
    // Reached only after a successful reply, so refused purchases are not tracked.
    PluginManager::TrackCommodity(GoodsType::Gold, "PurchasePassivePoint", *points * price, true);
    PopupGetReward::Show({RewardInfo::DeserializeItem(reply.body().Object("gainedItem"))});
    UpdateUI();
}

// ---- A cell of the list

void PassiveEquipGridItem::UpdateData(const PassiveEquipCellData& data) {
    const UserUnit& hero = *data.userUnit;
    const PassiveList& entry = *data.passiveList;
    const Passive* const passive = Rows<Passive>()[entry.passive];
    // Uses the same level and class conditions as Refusal. Heroes that are not the player's are
    // never shown as locked, since nothing can be equipped on them here.
    const bool isLocked =
        hero.isMyUnit() && (hero.realJobLevel() < entry.jobLv || hero.realLevel() < entry.lv);
    const bool isBought = hero.isMyUnit() && Mine().unitPassiveInvens->Get(hero.id, entry.id) != nullptr;
    if (auto* const icon = object().GetInChildren<PassiveUI>(true)) {
        icon->SetPassive(passive, entry.val);
        icon->SetIsTreasurePassive(data.isUnitPassive);
        icon->SetIsLocked(isLocked);
        // Marks a passive that is equipped in any place of the hero, not just in the one this
        // popup was opened for.
        icon->SetEquipStateType(hero.GetUnitPassiveIndex(entry.id) >= 0
                                    ? SpecialStateUI::EquipStateType::Equipped
                                    : SpecialStateUI::EquipStateType::None);
        // Captures a copy of the data, because the reference is only good for this call while the
        // click comes later.
        icon->OnClickCallback = [data](SpecialStateUI&) { data.onClick(*data.passiveList); };
    }
    Util::SetUILabel(object().Find("Name"), Util::GetPassiveName(passive, entry.val));
    // Shows 0 for an owned passive, in line with the cost that Equip asks for.
    Util::SetUILabel(object().Find("Value"), isBought ? "0" : Util::Commify(entry.point));
    Util::SetObjectVisible(object().Find("Own"), data.isUnitPassive);
    Util::SetObjectVisible(object().Find("Focus"), data.isSelected);
    Util::SetObjectVisible(object().Find("Dim"), isLocked);
    // The whole cell reacts like its icon. The handler is replaced because the grid reuses its
    // cells, and an old one would select the passive shown there before.
    Util::ReplaceButtonClick(&object(), [data] { data.onClick(*data.passiveList); });
}
