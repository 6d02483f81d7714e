/*
 * Runs a button that makes used heroes available again, for a thousand battle or a raid. Recover()
 * refuses with a short message or starts the routine for the current battle mode, kept in
 * m_request. Each routine sends its request, and only a successful reply leads to ShowRecovery(),
 * which refreshes the count, tells the owner and plays the effect. In other modes neither the
 * label nor a tap does anything.
 */
#include "modes/hero_recovery.h"

#include "battle/flow/battle_statistics.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "core/texts/number_util.h"
#include "data/tables/raids.h"
#include "data/tables/thousand_battles.h"
#include "modes/raids/raid_manager.h"
#include "modes/thousand_battle/thousand_battle_manager.h"
#include "net/plugin_manager.h"
#include "player/missions/user_raids.h"
#include "ui/effects.h"
#include "ui/input_state.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"

COMPONENT(UIThousandBattleRecoveryButton)

static void Refuse(const char* why) { PanelPopupCenterText::Show(why, 1); }
static bool IsOf(EnumData::BattleMode mode) { return TheBattle().battleMode() == mode; }
static const RaidSelectInfo& Chosen() { return TheBattle().raidSelectInfo; }
static std::size_t RestingAfterRaid() {
    return RaidManager::GetUsedUnits(Chosen().RaidType, Chosen().UseType, Chosen().Difficulty).size();
}

void UIThousandBattleRecoveryButton::Describe(engine::ComponentClass& type) {
    // Recover() is private and not called by the class itself; it is reached through this name.
    type.Operation("Recover", &UIThousandBattleRecoveryButton::Recover);
}

// The count is the recoveries left in a thousand battle, and the resting heroes in a raid.
void UIThousandBattleRecoveryButton::UpdateRecoveryCount() const {
    if (IsOf(EnumData::BattleMode::ThousandBattle))
        Util::SetUILabel(object().Find("Count"), {"{0}", RideOfThousand().currentInfo.recoveryCount});
    if (IsOf(EnumData::BattleMode::Raid))
        Util::SetUILabel(object().Find("Count"),
                         {"{0} ({1})", RestingAfterRaid(), Util::Commify(ClientConst::RaidRefreshUnitsCost)});
}

void UIThousandBattleRecoveryButton::Recover() {
    // A second tap while the payment question or the request is still pending must not start
    // another recovery.
    if (m_request.IsRunning()) return;
    const bool hasHeroes = !TheBattle().GetUnits().empty();
    if (IsOf(EnumData::BattleMode::ThousandBattle)) {
        if (RideOfThousand().currentInfo.recoveryCount < 1) return Refuse("남아 있는 회복 횟수가 없습니다.");
        if (RideOfThousand().currentInfo.usedUnits.empty() || !hasHeroes)
            return Refuse("회복할 장수가 없습니다.");
        // RecoverThousandBattle() dereferences the current stage without a test, so this check has
        // to come before it starts.
        if (!RideOfThousand().currentStage()) return Refuse("모든 스테이지를 완료하셨습니다.");
        m_request = StartRoutine(RecoverThousandBattle());
    } else if (IsOf(EnumData::BattleMode::Raid)) {
        if (RestingAfterRaid() == 0 || !hasHeroes) return Refuse("회복할 장수가 없습니다.");
        m_request = StartRoutine(RecoverRaid());
    }
}

engine::Routine UIThousandBattleRecoveryButton::RecoverThousandBattle() {
    // The price asked for, the id sent and the amount tracked all come from this one stage.
    const ThousandBattle& stage = *RideOfThousand().currentStage();
    if (!co_await ConsumingGoodsPopupController::WaitForPayment(
            {.title = "장수 회복",
             .text = "출진이 불가능한 장수들을 출진 가능 상태로 변경합니다.",
             .button = "회복"},
            {{EnumData::GoodsType{stage.goodsType}, stage.price}}))
        co_return;
    const Reply reply =
        co_await HttpRequest::SendAndWait("/thousandbattle/recovery", {{"battle_id", stage.id}});
    // A failed request is told to the player; a reply that came but was not successful ends the
    // routine without a message from here.
    if (reply.failed()) Refuse("네트워크 에러 발생");
    if (!reply.success()) co_return;
    // The reply has to be read in first, since ShowRecovery() shows the recoveries left from
    // currentInfo.
    RideOfThousand().Deserialize(reply);
    PluginManager::TrackCommodity(EnumData::GoodsType{stage.goodsType}, "천리행 회복", stage.price, true);
    BattleStatistics::TrackThousandBattleUnitRecover();
    ShowRecovery();
}

engine::Routine UIThousandBattleRecoveryButton::RecoverRaid() {
    const RaidSelectInfo which = Chosen();
    const auto raid = RaidManager::FindMyRaidInfo(which.RaidType, which.UseType, which.Difficulty);
    const Raid* const row = PermanentDataUtil::GetRaidData(which.RaidType, which.UseType, which.Difficulty);
    // Without the player's raid or its table row there is nothing to ask for, and the tap ends
    // silently.
    if (!raid || !row) co_return;
    const Reply reply = co_await RaidManager::instance().RequestRefreshUnits(*row, *raid);
    if (reply.success()) ShowRecovery();
}

void UIThousandBattleRecoveryButton::ShowRecovery() {
    UpdateRecoveryCount();
    m_onRecover();
    const engine::Ref effect = Util::PlayOnUIRoot(PrefabsLib::fxArmyPositionUpgrade());
    // taps are blocked until the effect is over
    if (effect) Util::AddInputQueue(Util::InputPriority::Normal, false, *effect);
}
