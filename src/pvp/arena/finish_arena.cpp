/*
 * Shows the result of an arena battle, reports it to the server and lets the player go on.
 * UpdatePanelUI fills the screen from local data and locks the buttons; ShowFinish then starts
 * SendArenaBattleEnd, which sends the result, adds the coins from the answer, updates the
 * achievements and plays the celebrations. The buttons are unlocked only at the end of that
 * routine. After a win below the highest level the player gets the supply button first, and the
 * button to leave replaces it once TakeSupply is through.
 */
#include "pvp/arena/finish_arena.h"

#include "battle/field/battle_missions.h"
#include "battle/flow/control_flow.h"
#include "core/battle/running_battle.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/json.h"
#include "core/looks/sprites_lib.h"
#include "core/rounding.h"
#include "data/tables/arena.h"
#include "player/contests/arena_own_data.h"
#include "player/contests/user_arenas.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_achievements.h"
#include "player/my_user_data.h"
#include "pvp/arena/arena_util.h"
#include "pvp/arena/popup_arena_supply.h"
#include "ui/reward_grid.h"
#include "ui/tooltips/icon_tooltips.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/item_ui.h"

COMPONENT(FinishArena)

void FinishArena::Describe(engine::ComponentClass& type) {
    FinishBase::Describe(type);
    type.Operation("GoToArena", &FinishArena::GoToArena);
    type.Operation("TakeSupply", &FinishArena::OnSupplyButton);
}

void FinishArena::UpdatePanelUI() {
    const auto level = Mine().userArenas->GetCurrentArenaLevel();
    const ArenaLevel* const row = level ? level->GetPd() : nullptr;
    if (!row) return;
    // The reward depends on the missions' state.
    if (isWin()) BattleMissions::instance().UpdateKillAllMission();
    Util::SetUITexture(object().Find("Stage/Face"),
                       SpritesLib::GetFaceTextureByUnitId(ArenaUtil::GetEnemyFaceUnitId(level->level)));
    Util::SetObjectVisible(object().Find("Stage/Clear"), isWin());
    Util::SetObjectVisible(object().Find("Stage/Boss"), row->isBoss != 0);
    Util::SetUILabel(object().Find("StageName"), {"{0} {1}", LocalizedText(row->name).Build(),
                                                  LocalizedText(isWin() ? "승리" : "패배").Build()});
    ShowVictoryGrade(0);
    ShowRewards(*row);
    // The two buttons exclude each other: supplies are offered only if another level follows, so a
    // defeat or a win on the last level leads straight to the button to leave.
    const bool goesOn = isWin() && level->level < UserArenaLevels::maxLevel();
    Util::SetObjectVisible(object().Find("BottomMenu/BtnSupply"), goesOn);
    Util::SetObjectVisible(object().Find("BottomMenu/BtnClose"), !goesOn);
    // Leaving now would cut off the report to the server; SendArenaBattleEnd enables the buttons
    // when it's done.
    SetButtonsEnable(false);
    UIComponents::instance().UpdateButtonStates();
}

// After a defeat only the text remains, as all reward blocks are hidden. After a win the coin
// block appears only if the level can yield coins at all.
void FinishArena::ShowRewards(const ArenaLevel& level) const {
    for (const char* const block : {"Reward1", "Reward2"})
        Util::SetObjectVisible(object().Find(block), isWin());
    Util::SetObjectVisible(object().Find("Reward3"), isWin() && level.getCoinMax > 0);
    Util::SetUILabel(object().Find("Desc"), isWin() ? "보상은 무장전 종료 후 획득할 수 있습니다."
                                                    : "마지막으로 승리한 경기의 보상을 지급받습니다.");
    if (!isWin()) return;
    ShowCoins(0);  // unknown until the server answers
    ArenaUtil::UpdateRewardTimeBoxUI(object().Find("Reward1/Box"), level.rewardClear);
    const auto& missions = BattleMissions::instance().missions();
    std::vector<RewardInfo> rewards;
    // Reward i belongs to mission i, so a failed mission withholds the rewards at its index. This
    // is why UpdatePanelUI updates the missions before it calls this method.
    for (int i = 0; i < level.rewardMission.size(); ++i)
        if (i >= static_cast<int>(missions.size()) || missions[static_cast<std::size_t>(i)].IsSucceed())
            for (RewardInfo& reward :
                 RewardInfo::GetRewardInfos(level.rewardMission[i], EnumData::RewardType::Normal, 1))
                rewards.push_back(std::move(reward));
    Util::AddRewardUI(object().Find("Reward2/Grid"), RewardInfo::DistinctRewards(rewards),
                      {.scale = 0.8f, .depth = 4, .showsRange = true});
}

// Called twice after a win: with 0 while the panel is filled, and with the real gain once the
// answer is there.
void FinishArena::ShowCoins(int amount) const {
    const engine::Object* const coins = object().Find("Reward3");
    auto* const icon = coins ? coins->GetInChildren<ItemUI>(true) : nullptr;
    if (!icon) return;
    icon->SetItem(ClientConst::ArenaCoinItemId, amount);
    icon->OnClickHandler = [](ItemUI& touched) { IconTooltip::Show(touched); };
}

void FinishArena::SetButtonsEnable(bool isEnable) const {
    for (const char* const name : {"BottomMenu/BtnSupply", "BottomMenu/BtnClose"})
        Util::SetButtonEnable(object().Find(name), isEnable);
}

void FinishArena::ShowFinish() {
    FinishBase::ShowFinish();
    StartRoutine(SendArenaBattleEnd());
}

// The heroes' state as JSON text; it travels with the result as the field "data".
static std::string HeroesOfRun() {
    JsonWriter writer;
    ArenaOwnData::instance().Serialize(writer);
    return writer.text();
}

// Runs from the report to the last celebration. Each early exit leaves the buttons disabled, since
// they are enabled only in the last line.
engine::Routine FinishArena::SendArenaBattleEnd() {
    const auto run = Mine().userArenas->GetCurrentArenaInfo();
    const auto level = Mine().userArenas->GetCurrentArenaLevel();
    if (!run || !level) co_return GoToWorldMap();
    // Both numbers are copied before the request, because the answer may change the current run
    // and level. The coins serve to work out the gain: with 120 before and 150 after it, ShowCoins
    // gets 30.
    const int coinsBefore = run->coin, number = level->level;
    const auto& missions = BattleMissions::instance().missions();
    // A mission that the battle doesn't have counts as not met, so three stamps can be sent
    // whatever the number of missions.
    const auto isMet = [&](std::size_t i) { return i < missions.size() && missions[i].IsSucceed(); };
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/arena/endBattle", {{"level_srl", level->srl},
                             {"isWin", isWin()},
                             {"stamp1", isMet(0)},
                             {"stamp2", isMet(1)},
                             {"stamp3", isMet(2)},
                             {"battlePlayTime", RoundToInt(runningBattle.used.battlePlayTime)},
                             {"battleStartDateTime", TheBattle().battleStartDateTime},
                             {"data", HeroesOfRun()}});
    if (reply.errorType() == "duplicatedRequest") {  // the first answer was lost
        co_await ShowResultFail(reply);
        co_return;
    }
    // After another refusal this screen can't go on: CheckHttpResponse leads to the world map, a dropped
    // request to the login. An answer that can't be read is none.
    bool isTaken = true;
    engine::Guard("the arena's answer", [&] { isTaken = ArenaUtil::CheckHttpResponse(reply, true); });
    if (reply.wasDropped() || !isTaken) {
        Turns().BattleEnd();
        co_return;
    }
    // Without a current run there is no new sum to compare, and the display stays as it is.
    if (const auto now = Mine().userArenas->GetCurrentArenaInfo()) ShowCoins(now->coin - coinsBefore);
    // The number from before the request names the level just fought, even if the run has moved on
    // to the next one.
    CountBattle(number);
    const int addUserExp = TakeResult(reply);
    CommonMissionsDistribution::CheckMissions();
    if (isWin()) ShowStampingEffect();
    co_await ShowCelebrations(addUserExp);
    // From here on the player may leave or choose supplies, since the result has been reported and
    // shown.
    SetButtonsEnable(true);
}

// Lets the player choose the next level's supplies. Afterwards only the button to leave remains.
engine::Routine FinishArena::TakeSupply() {
    if (ArenaUtil::CheckNeedDecideSupply()) {
        const engine::Ref supply = PopupArenaSupply::Show();
        // The reference becomes empty when the popup is destroyed, which ends the wait. The
        // buttons are swapped only after that.
        co_await engine::Until([supply] { return !supply; });
    }
    Util::SetObjectVisible(object().Find("BottomMenu/BtnSupply"), false);
    Util::SetObjectVisible(object().Find("BottomMenu/BtnClose"), true);
}

// Stamps are reported after a defeat too; the achievements for wins, stages, themes and scenarios
// need a victory.
void FinishArena::CountBattle(int number) const {
    const auto& level = (*Mine().userArenaLevels)[number];
    if (!level) return;
    using enum EnumData::AchievementCheckType;
    UserAchievements& achievements = *Mine().achievements;
    achievements.OnUpdateAchievement(ARENA_STAMP, 0, level->stamp());
    // The stage stays null after a defeat, so the next line ends the method for a lost battle as
    // well as for a missing stage.
    const ArenaStage* const stage = isWin() ? level->GetStagePd() : nullptr;
    if (!stage) return;
    achievements.OnUpdateAchievement(ARENA_WIN, 0, 1);
    achievements.OnUpdateAchievement(ARENA_CLEAR_STAGE, stage->id, 1);
    achievements.OnUpdateAchievement(ARENA_CLEAR_THEME, stage->theme, 1);
    const auto run = Mine().userArenas->GetCurrentArenaInfo();
    // A scenario counts as cleared only by winning the highest level of a run that has one; a win
    // on an earlier level adds just to the three achievements above.
    if (run && run->scenario != 0 && number == UserArenaLevels::maxLevel())
        achievements.OnUpdateAchievement(ARENA_CLEAR_SCENARIO, run->scenario, 1);
}
