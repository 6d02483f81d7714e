#include "battle/flow/fast_forward.h"

#include "battle/flow/control_flow.h"
#include "battle/record/battle_save.h"
#include "battle/units/troop_man.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/rounding.h"
#include "core/texts/format.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/goods/goods.h"
#include "player/goods/user_subscriptions.h"
#include "player/my_user_data.h"
#include "player/user_daily_counts.h"
#include "player/user_options.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_question.h"

using EnumData::GoodsType;

static DateTime paidWithGold;  // when the battle began for which gold was paid last
bool FastForward::WasPaidWithGold() {
    return paidWithGold != DateTime() && paidWithGold == TheBattle().battleStartDateTime;
}

static constexpr auto subscription = EnumData::SubScriptionType::FastForward_Day_31;
static bool IsSubscribed() { return Mine().subScriptions->ActiveSelf(subscription); }

static int RemainingTurns() {
    return runningBattle.turnLimitation() - std::max(runningBattle.currentTurn, 0);
}
static int LivingEnemies() { return TroopMan::instance().GetAliveUnitCnt(Zorvik::UnitSide::ENEMY); }

int FastForward::GetFastForwardCost() {
    if (Mine().dailyCounts->IsFreeFastForwardAvailable()) return 0;
    return CeilToInt(RemainingTurns() * LivingEnemies() * ClientConst::battleFastForwardCoef);
}

void FastForward::ToggleFastForward() {
    if (runningBattle.isFastforwardOn || runningBattle.used.fastforwardPaid || IsSubscribed())
        SetFastforward(!runningBattle.isFastforwardOn);
    else
        Turns().StartRoutine(PayFastForward());
}

engine::Routine FastForward::PayFastForward() {
    const int cost = GetFastForwardCost();
    if (!co_await ConsumingGoodsPopupController::WaitForPayment(
            {.title = "쾌속",
             .text = cost > 0 ? "이번 전투를 빠르게 진행할 수 있습니다." : "무료 사용 횟수를 차감합니다.",
             .button = "예"},
            {{GoodsType::Gold, cost}}))
        co_return;
    co_await Hurry();
}

// Pays for fast forward with goods, or by a subscription.
static engine::RoutineOf<bool> SendPayment(int cashShopId, const char* refusal) {
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/goods/PayBattleFastForward",
        {{"remainTurn", RemainingTurns()}, {"remainEnemy", LivingEnemies()}, {"cashshop_id", cashShopId}});
    if (reply.failed()) PanelPopupCenterText::Show(refusal, 1);
    if (!reply.success()) co_return false;
    runningBattle.used.fastforwardPaid = true;
    FastForward::instance().SetFastforward(true);
    if (TheBattle().isBattleSave()) BattleRecorder::Manager::SaveUses();
    co_return true;
}
engine::Routine FastForward::Hurry() {
    if (runningBattle.used.fastforwardPaid || IsSubscribed()) {
        SetFastforward(true);
        co_return;
    }
    const int cost = GetFastForwardCost();
    if (!Util::CanUseGoods(GoodsType::Gold, cost)) co_return;
    if (!co_await SendPayment(0, "자원이 부족합니다.") || cost == 0) co_return;
    paidWithGold = TheBattle().battleStartDateTime;
    PluginManager::TrackCommodity(GoodsType::Gold, "쾌속", cost, true);
}
engine::Routine FastForward::HurryBySubscription() {
    const UserSubScriptions& mine = *Mine().subScriptions;
    if (co_await PopupQuestion::Ask({.title = "쾌속",
                                     .text = {"쾌속 정기권을 사용해 전투를 쾌속 진행합니다.\n({0}일 남음)",
                                              mine.RemainTime(subscription).days()}}))
        co_await SendPayment(mine.GetCashShopId(subscription),
                             "쾌속 정기권을 사용하지 못했습니다. 다시 시도해주세요.");
}

// ---- Switching it on and off

static std::string FastforwardKey() { return Format("FAST_FORWARD_USED_{0}", Mine().info->uid); }

void FastForward::SetFastforward(bool on) {
    const bool isBefore = TheBattle().isArenaMode() && runningBattle.currentTurn < 0;
    runningBattle.isFastforwardOn = on && !isBefore;
    engine::Preferences& preferences = engine::Stored();
    preferences.SetBool(FastforwardKey(), runningBattle.isFastforwardOn);
    preferences.Flush();
    OnFastForwardChange.Raise(runningBattle.isFastforwardOn);
}

void FastForward::GoOnAsLastTime() {
    if (engine::Stored().GetBool(FastforwardKey()) && IsSubscribed()) SetFastforward(true);
}

bool FastForward::skipAnimate() {
    if (runningBattle.fastforward()) return true;
    const UserOptions& options = UserOptions::instance();
    if (!options.playAnimationOptionEnabled || !runningBattle.isFastforwardOn ||
        TheBattle().isMultiplayMode())
        return false;
    if (Turns().flowAtkType == EnumData::AttackType::pincerAttack) return options.skipPincerAtk;
    return Turns().flowAtkType == EnumData::AttackType::supportAttack && options.skipSupportAtk;
}
