/*
 * Shows the end of a raid battle, reports it to the server and offers to summon the boss again.
 * ShowFinish fills in what is known locally and starts SendRaidBattleEnd; rewards, total damage
 * and the replay button wait for a successful reply. A tap on that button leads through
 * SummonAgain to the replay of the base class, for which RestartBattle prepares the next fight.
 * The row in m_raidData is set by ShowFinish and may be none, so it is tested before the replay
 * path uses it.
 */
#include "modes/raids/finish_raid.h"

#include "battle/flow/control_flow.h"
#include "battle/record/battle_recorder.h"
#include "core/battle/scene_data_pipe.h"
#include "core/scene_util.h"
#include "core/texts/number_util.h"
#include "data/tables/raids.h"
#include "modes/raids/raid_battle.h"
#include "modes/raids/raid_manager.h"
#include "player/goods/goods.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/raid_util.h"
#include "player/missions/user_achievements.h"
#include "player/missions/user_raids.h"
#include "player/my_user_data.h"
#include "script/event_scenario.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"

COMPONENT(FinishRaid)

using EnumData::GoodsType;
using EnumData::RaidUseType;
using EnumData::UnitResType;

// Pairs the name of each gauge's object with the resource it shows. ShowFinish and ShowDamage both
// walk this table, so a gauge that is set up is also animated.
static constexpr std::pair<const char*, UnitResType> gauges[] = {{"Boss", UnitResType::HP},
                                                                 {"Mp", UnitResType::MP}};

void FinishRaid::Describe(engine::ComponentClass& type) {
    FinishBase::Describe(type);
    type.Operation("OnReplayClicked", &FinishRaid::OnReplayClicked);
}

void FinishRaid::UpdatePanelUI() {
    FinishBase::UpdatePanelUI();
    // Hidden from the start; UpdateReplayButtonState shows it once the server has accepted the
    // result.
    Util::SetObjectVisible(object().Find("BottomMenu/BtnReplay"), false);
}

void FinishRaid::ShowFinish() {
    FinishBase::ShowFinish();
    const RaidSelectInfo& raid = TheBattle().raidSelectInfo;
    m_raidData = PermanentDataUtil::GetRaidData(raid.RaidType, raid.UseType, raid.Difficulty);
    Util::SetUILabel(object().Find("Name"), Util::GetRaidTitle(EnumData::RaidType{raid.RaidType},
                                                               RaidUseType{raid.UseType}, "강림"));
    Util::SetUILabel(object().Find("LV"), Util::GetRaidDifficultyString(raid.Difficulty));
    // In such raids the goal is to restore the boss, so the captions speak of healing and not of
    // damage.
    if (Util::IsRaidGoalReversed(raid.RaidType)) {
        Util::SetUILabel(object().Find("RaidInfo/ScoreTitle"), "회복량");
        Util::SetUILabel(object().Find("RaidInfo/TotalScoreTitle"), "총 회복량");
    }
    for (const auto& [name, type] : gauges)
        if (auto* const gauge = Util::GetSpecificComponent<RaidBossState>(&object(), name);
            gauge && RaidBattleController::hasInstance()) {
            const RaidBattleController& boss = RaidBattleController::instance();
            // A boss without a resource has a maximum of 0, and that gauge is hidden. The others
            // begin at the value from the battle's start, from which ShowDamage later moves them.
            gauge->object().SetActive(boss.GetMaxRes(type) > 0);
            gauge->InitRes(boss.GetMaxRes(type), boss.GetBattleStartRes(type));
        }
    if (isWin())
        Mine().achievements->OnUpdateAchievement(EnumData::AchievementCheckType::VICTORY_SPECIFIC_MAP,
                                                 TheBattle().battlemapID, 1);
    StartRoutine(SendRaidBattleEnd());
}

engine::Routine FinishRaid::SendRaidBattleEnd() {
    // This reference is used again after the reply, so the selection must stay unchanged until
    // then.
    const RaidSelectInfo& raid = TheBattle().raidSelectInfo;
    const auto delta = [](UnitResType type) {
        // Without a controller the battle is reported with changes of 0.
        return RaidBattleController::hasInstance() ? RaidBattleController::instance().GetDeltaRes(type) : 0;
    };
    const std::string result = PrepareBattleResult(isWin(), true, false);
    const auto known = RaidManager::FindMyRaidInfo(raid.RaidType, raid.UseType, raid.Difficulty);
    // Kept as a value, because the request can change the Hp in the record that known points to.
    // With 1200 before and 0 after, the message below appears; with 0 before, the boss had already
    // fallen and it doesn't.
    const bool stoodBefore = known && known->Hp > 0;
    const Reply reply = co_await RaidManager::instance().RequestEndRaidBattle(
        {{"raidType", raid.RaidType},
         {"useType", raid.UseType},
         {"difficulty", raid.Difficulty},
         {"raidId", raid.RaidId},
         {"deltaHp", delta(UnitResType::HP)},
         {"deltaMp", delta(UnitResType::MP)},
         {"isWin", isWin()},
         {"gainedItems", EventScenario::instance().SerializeGainedRewards()},
         {"data", result}});
    // After a failure the routine ends here, so no rewards are shown, the replay button stays
    // hidden, and the buttons aren't enabled by this method.
    if (!reply.success()) {
        co_await ShowResultFail(reply);
        co_return;
    }
    UpdateReplayButtonState();
    // Each member fights a beast of full strength, whose gauge doesn't tell that the guild has felled it.
    if (raid.UseType == ToInt(RaidUseType::GUILD) && stoodBefore && known->Hp <= 0)
        PanelPopupCenterText::Show("연합이 각성한 사신을 토벌했습니다!", 2);
    const int addUserExp = TakeResult(reply, [&] {
        // The lambda fills the panel from the reply and holds its variables by reference, so it
        // may not be kept beyond this routine.
        SetRewardsGainedInThisBattle(reply.packet().Array("gainedItemsInBattle"));
        ShowDamage(reply);
        UpdateRewardUI(1, RewardInfo::Deserialize(reply.body().Object("rewardSet")),
                       object().Find("Item/Scroll View/Grid"), false);
    });
    CommonMissionsDistribution::CheckMissions();
    co_await ShowCelebrations(addUserExp);
    // The buttons are enabled last, so that the player can't leave in the middle of the
    // celebrations.
    SetButtonsEnable(true);
}

void FinishRaid::ShowDamage(const Reply& reply) const {
    if (!RaidBattleController::hasInstance()) return;
    const RaidBattleController& boss = RaidBattleController::instance();
    const int damage = boss.GetDeltaRes(UnitResType::HP);
    // Each gauge runs from its value at the start of the battle to the present one, for instance
    // from 5000 to 3800 after a change of 1200.
    for (const auto& [name, type] : gauges)
        if (auto* const gauge = Util::GetSpecificComponent<RaidBossState>(&object(), name))
            gauge->Animate(boss.GetBattleStartRes(type), boss.GetCurRes(type), 1);
    // A change of 0 or less is shown as the word for none, and 12345 as a number with separators.
    Util::SetUILabel(object().Find("RaidInfo/Score"),
                     damage < 1 ? LocalizedText("없음") : LocalizedText(Util::Commify(damage)));
    // If the reply has no total, this battle's own damage stands in for it.
    Util::SetUILabel(object().Find("RaidInfo/TotalScore"),
                     Util::Commify(reply.body().Get("totalDamage", damage)));
}

// ---- Fighting the boss again

static bool CanSummonAgain() {
    // Asked both when the button is shown and when it is tapped, as the answer can change in
    // between.
    return Mine().raidInfos->IsCleardToday() && Mine().raidInfos->IsEnableResummon();
}

void FinishRaid::UpdateReplayButtonState() const {
    engine::Object* const button = object().Find("BottomMenu/BtnReplay");
    // Each return leaves the button as UpdatePanelUI set it, hidden. A raid of the guild never
    // offers a replay here.
    if (!isWin() || !m_raidData || !button || m_raidData->useType == ToInt(RaidUseType::GUILD) ||
        !CanSummonAgain())
        return;
    button->SetActive(true);
    // Too little gold turns the price red but leaves the button active; SummonAgain then explains
    // the refusal.
    const bool isAffordable = Util::GetOwnedGoods(GoodsType::Gold) >= m_raidData->recallCost;
    Util::SetUILabel(button->Find("Icon/Label"), Util::Commify(m_raidData->recallCost));
    Util::SetLabelColor(button->Find("Icon/Label"),
                        isAffordable ? engine::Color{} : engine::Color{1, 0.2f, 0.2f});
}

void FinishRaid::OnReplayClicked() {
    // SummonAgain follows m_raidData without a test of its own, so this one is needed.
    if (m_raidData) StartRoutine(SummonAgain());
}
engine::Routine FinishRaid::SummonAgain() {
    // Gives back nothing, so that co_return can show the message and end the routine in one
    // statement.
    const auto refuse = [](const char* title, const char* text) {
        PanelPopup1BtnConfirm::ShowPopup(title, text);
    };
    if (!CanSummonAgain())
        co_return refuse("재소환 불가", "재소환에 실패하였습니다.\n[사신전]에서 상태를 확인해 주세요.");
    // Gold equal to the price is enough: at a cost of 500, 500 passes and 499 is refused.
    if (Util::GetOwnedGoods(GoodsType::Gold) < m_raidData->recallCost)
        co_return refuse("금전 부족", "재소환에 필요한 금전이 부족합니다.");
    auto* const question = PanelPopup2Buttons::CreateInstance();
    if (!question) co_return;
    question->SetTitle("사신 재소환");
    question->SetLabel4("현재 편성된 부대로 사신전을 한 번 더 진행합니다.");
    question->SetPurchase("재소환", {GoodsType::Gold, m_raidData->recallCost});
    question->ShowPanel();
    if (!co_await WaitForYes(question)) co_return;
    // The entry cost in traces is separate from the gold and is tested after the player agrees,
    // still before anything is requested.
    if (Util::GetOwnedGoods(GoodsType::Trace) < m_raidData->entCost)
        co_return refuse("사신의 흔적 부족", "사신의 흔적이 부족합니다.");
    const Reply reply = co_await RaidManager::instance().RequestSummonAgain(*m_raidData);
    // If the summons fails, the player stays on this screen; if the replay fails later,
    // OnFailedProcessReplay leads to the world map.
    if (reply.success()) co_await ProcessReplay();
}

void FinishRaid::RestartBattle() {
    // Clearing comes first, since the selection written below must survive it.
    TheBattle().ClearInfo(true);
    // Looked up anew, as the summons may have changed the record. Without one there is no RaidId
    // to fight with, and the player goes back to the world map.
    const auto& info = m_raidData ? Mine().raidInfos->GetRaidInfoByType(m_raidData->raidType) : nullptr;
    if (!info) return GoToWorldMap();
    TheBattle().raidSelectInfo = {m_raidData->raidType, m_raidData->useType, m_raidData->difficulty,
                                  info->RaidId};
    BattleRecorder::Manager::Delete();
    Turns().Clear();  // paid options ended with the last battle
    // The routine belongs to the manager and not to this panel, so it doesn't end if the panel is
    // destroyed on the way into battle.
    RaidManager::instance().StartRoutine(RaidManager::instance().StartBattle());
}
