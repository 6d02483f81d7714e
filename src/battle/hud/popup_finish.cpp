/*
 * Ends a battle on the screen: stores the result, puts up the result screen of the mode, advances
 * missions and achievements, makes offers after a defeat and plays the closing sounds.
 * ShowFinishPanel runs these steps in an order that matters, since later ones read what earlier
 * ones left in the shared battle. ShowResult only redraws the outcome from that state, so it can
 * run again without reporting anything twice.
 */
#include "battle/hud/popup_finish.h"

#include "battle/field/battle_missions.h"
#include "battle/flow/battle_statistics.h"
#include "battle/flow/fast_forward.h"
#include "battle/results/finish_base.h"
#include "battle/show/battle_camera_controller.h"
#include "core/battle/running_battle.h"
#include "core/battle/scene_data_pipe.h"
#include "core/looks/bgm_player.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sounds_lib.h"
#include "core/looks/vibrations_lib.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/units.h"
#include "engine/device/sound.h"
#include "guild/missions/guild_missions.h"
#include "net/plugin_manager.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_achievements.h"
#include "player/missions/user_common_missions.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "ui/construction.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "ui/zorvik_ui_panel.h"

COMPONENT(PopupFinish)

using EnumData::BattleMode;

// ---- Missions and achievements

static void Report(EnumData::CommonMissionCheckType what, int value, int amount = 1) {
    const MyUserData& mine = Mine();
    mine.commonMissions->OnUpdateCommonMission(what, value, amount, false);
    // The mission's number is reused as the achievement's, so both enums must give the same number
    // to each kind that is reported here.
    mine.achievements->OnUpdateAchievement(static_cast<EnumData::AchievementCheckType>(ToInt(what)), value,
                                           amount, false);
}

// Reports each picked unit by itself, then the totals of the whole team. A guild war reports
// nothing here.
static void ReportVictory() {
    using enum EnumData::CommonMissionCheckType;
    const SceneDataPipe& battle = TheBattle();
    if (battle.isGuildWarMode()) return;
    int count = 0, costs = 0;
    for (const auto& [place, pick] : battle.pickedUnitSrls) {
        ++count;
        const Unit* const unit = Rows<Unit>()[pick.unitID];
        if (!unit) continue;
        const UserUnit* const hero = battle.GetUserUnit(pick.srl);
        // A pick without a user unit is reported with cost 0 and so lowers the average.
        const int cost = hero ? hero->unitConsumptionCost() : 0;
        costs += cost;
        Report(VICTORY_USE_JOB, unit->jobType);
        Report(VICTORY_USE_COST_OVER, cost);
        Report(VICTORY_USE_COST_LOWER, cost);
        Report(VICTORY_SPECIFIC_UNIT, unit->id);
        if (const Hero* const person = Rows<Hero>()[unit->heroId]) Report(VICTORY_USE_GENDER, person->gender);
        if (unit->priority > 0) Report(VICTORY_USE_UNIT_GENERAL, unit->id);
    }
    Report(VICTORY_BATTLE, 0);
    Report(VICTORY_USE_UNIT, 0, count);
    // Whole division drops the remainder: costs 10, 12 and 15 make 37 / 3 = 12. The test for an
    // empty team keeps it from dividing by zero.
    Report(VICTORY_USE_COST_AVERAGE_LOWER, count > 0 ? costs / count : 0);
}

// Runs for victories only, and before the result screen is updated and shown, so that the missions
// are already judged by then.
static void JudgeMissions() {
    using enum EnumData::BattleMissionType;
    BattleMissions& missions = BattleMissions::instance();
    missions.RecordMissionStatus(Win, -1);
    for (const auto type : {Survive, SurviveAll, SurviveCount}) missions.RecordMissionStatus(type);
}

// ---- Offers after a defeat

static void OfferHelp(BattleMode mode) {
    for (const char* const guide : {"DefeatGuide1", "DefeatGuide2", "DefeatGuide3"})
        PluginManager::ShowPlacementContent(guide);
    // Adds at most one offer to the three guides above. A mode without an entry, such as Scenario,
    // gets the guides alone.
    static constexpr std::pair<BattleMode, const char*> ofMode[] = {
        {BattleMode::Instance, "instance_defeat"},
        {BattleMode::ThousandBattle, "thousandbattle_defeat"},
        {BattleMode::Raid, "ancient_defeat"},
        {BattleMode::AnnihilationWar, "annihilation_defeat"},
        {BattleMode::Competition_Annihilation, "competition_defeat"},
        {BattleMode::GuildSiegeWar, "siege_defeat"},
        {BattleMode::BattleField, "battlefield_defeat"}};
    for (const auto& [of, placement] : ofMode)
        if (of == mode) PluginManager::ShowPlacementContent(placement);
}

// ---- The end

static PrefabsLib::Template ResultScreenOf(BattleMode mode) {
    // Some modes share a screen, such as Tutorial with Instance. A mode that has no case of its
    // own falls to the scenario's screen, so a new mode still gets one.
    switch (mode) {
        case BattleMode::Siege:
            return PrefabsLib::FinishSiege();
        case BattleMode::Instance:
        case BattleMode::Tutorial:
            return PrefabsLib::FinishInstance();
        case BattleMode::Sham:
            return PrefabsLib::FinishSham();
        case BattleMode::AnnihilationWar:
            return PrefabsLib::FinishAnnihilationWar();
        case BattleMode::GuildSiegeWar:
        case BattleMode::GuildSiegeWarSham:
            return PrefabsLib::FinishGuildSiegeWar();
        case BattleMode::ThousandBattle:
            return PrefabsLib::FinishThousandBattle();
        case BattleMode::BattleField:
            return PrefabsLib::FinishBattleField();
        case BattleMode::Raid:
            return PrefabsLib::FinishRaid();
        case BattleMode::Competition_Annihilation:
        case BattleMode::Competition_Brawl:
            return PrefabsLib::FinishCompetition();
        case BattleMode::WorldBoss:
            return PrefabsLib::FinishWorldBoss();
        case BattleMode::Relation:
            return PrefabsLib::FinishRelationBattle();
        case BattleMode::GuildWar:
            return PrefabsLib::FinishGuildWar();
        case BattleMode::Arena:
            return PrefabsLib::FinishArena();
        default:
            return PrefabsLib::FinishScenario();
    }
}

// The result is read to a quiet tune, unless a script has chosen another one.
static engine::Routine PlayMusicAfter(engine::AudioClipPtr call) {
    // Waits for as long as the closing call lasts. Without a clip the wait is 0 seconds.
    co_await engine::RealSeconds(call ? call->length() : 0);
    BGMPlayer& music = BGMPlayer::instance();
    // Tested after the wait and not before, because a tune or a scene's loading may have begun in
    // the meantime.
    if (!music.playingBgm() && !ZorvikLoadIndicator::instance().isLoading())
        music.Play(SoundsLib::GetAudioClip("BGM/Track16"), true);
}

void PopupFinish::ShowFinishPanel(bool isWin, const std::string& why) {
    if (auto* const camera = BattleCameraController::Main()) camera->SetZoomSize();
    SceneDataPipe& battle = TheBattle();
    // Stored before any screen is built: ShowResult takes no argument and asks the battle who has
    // won.
    battle.lastBattleResult = isWin ? EnumData::BattleResult::WIN : EnumData::BattleResult::LOSE;
    // Older popups go before the panel opens below, so this call can't close the result along with
    // them.
    DepthManager::instance().PopAllNormalPopups();
    auto* const result = Util::InstantiateOn<FinishBase>(ResultScreenOf(battle.battleMode()), &object(),
                                                         {.preserveLocalPosition = true});
    // A missing screen only skips the calls on it; missions, sounds and the common panel go on
    // without it.
    if (result) result->m_trParent = &object();
    ShowPanel();
    if (UIComponents::instance().IsExist("Chat"))
        if (auto* const chat = UIComponents::instance().Item("Chat")->Get<ZorvikUIModalPopup>();
            chat && chat->object().IsActiveSelf())
            chat->ClosePanel();
    // Silences the battle's tune so that the closing call is heard alone and PlayMusicAfter
    // doesn't find the old tune still playing.
    BGMPlayer::instance().StopImmediately();
    if (FastForward::WasPaidWithGold())
        for (const char* const guide : {"CashGuide1", "CashGuide2", "CashGuide3"})
            PluginManager::ShowPlacementContent(guide);
    // Counts defeats in a row: after two defeats a third makes it 3, and a victory sets it back to
    // 0.
    battle.battleDefeatSeq = isWin ? 0 : battle.battleDefeatSeq + 1;
    if (isWin)
        JudgeMissions();
    else
        OfferHelp(battle.battleMode());
    CommonMissionsDistribution::CheckDefeatUnits();
    ShowResult();
    // Must follow ShowResult, which empties this label. In a relation battle it stays empty.
    if (!battle.isRelationMode()) Util::SetUILabel(object().Find("Why"), {"{0}", why});
    if (result) {
        result->UpdatePanelUI();
        result->ShowFinish();
    }
    using enum BattleMode;
    // Only these four modes are tracked. The battle has one mode, so at most one pass of the loop
    // matches and the finish is tracked once.
    for (const BattleMode mode : {Scenario, Instance, Relation, Siege})
        if (battle.battleMode() == mode) BattleStatistics::TrackBattleFinish(isWin);
    GuildMissions::Flush();
    if (isWin) {
        ReportVictory();
        PluginManager::SteamAchievementAdvance(EnumData::SteamAchievement::ACH_WIN_ONE, 1);
    }
    // Comes after ReportVictory so that the check already sees the counts of this battle. It runs
    // after a defeat too.
    CommonMissionsDistribution::CheckMissions();
    const engine::AudioClipPtr call = SoundsLib::GetEndPopupSoundEffect(isWin);
    engine::SoundManager::PlaySE(call);
    // Gets the same clip that has just started, since its length decides when the quiet tune may
    // begin.
    StartRoutine(PlayMusicAfter(call));
    VibrationsLib::Vibrate();
}

void PopupFinish::ShowResult() const {
    const SceneDataPipe& battle = TheBattle();
    const bool isRelation = battle.isRelationMode();  // a relation's own screen covers all
    // The running turn counts from 0, the shown one from 1.
    const int turn = runningBattle.currentTurn + 1;
    // True when the battle ended by passing its last turn. With a limit of 20 and currentTurn at
    // 20, turn is 21, and the label shows turn 20 with 0 actions instead of a turn beyond the
    // limit.
    const bool hasRunOut = runningBattle.isEndBattle && turn > runningBattle.turnLimitation();
    // Both are set at each call, so a changed verdict hides the one that was shown before.
    Util::SetObjectVisible(object().Find("Victory"), battle.isWin() && !isRelation);
    Util::SetObjectVisible(object().Find("Lose"), !battle.isWin() && !isRelation);
    Util::SetObjectVisible(object().Find("bg"), !isRelation);
    Util::SetObjectVisible(object().Find("SmT"), !isRelation && !battle.isGuildWarMode());
    // A victory with currentTurn 4 and 3 actions reads "5턴 - 3수 승리".
    Util::SetUILabel(object().Find("SmT"),
                     {"{0}턴 - {1}수 {2}", hasRunOut ? runningBattle.turnLimitation() : turn,
                      hasRunOut ? 0 : runningBattle.ownerActionCount,
                      LocalizedText(battle.isWin() ? "승리" : "패배").Build()});
    Util::SetUILabel(object().Find("Why"), "");  // a server that decides otherwise doesn't tell why
}
