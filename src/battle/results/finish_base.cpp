/*
 * Holds what the result screens of battles share: the player's profile, the rewards, the report to
 * the server and the ways out. A finished battle goes through TakeResult, which shows the result
 * and closes the battle, and then through ShowCelebrations; a report that failed goes through
 * ShowResultFail. A replay is checked for tired heroes, paid for and then restarted. Both a
 * restart and a departure clear the battle's data and end in ChangeScene, which decides whether
 * the scene is loaded at once, after news of the pedlar, or by the running script.
 */
#include "battle/results/finish_base.h"

#include "battle/flow/control_flow.h"
#include "battle/record/battle_save.h"
#include "battle/results/finish_user_profile_exp.h"
#include "core/back_button.h"
#include "core/battle/running_script.h"
#include "core/battle/scene_data_pipe.h"
#include "core/looks/sprites_lib.h"
#include "core/restart.h"
#include "core/tutorial_util.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/instances.h"
#include "data/tables/units.h"
#include "engine/objects/tween.h"
#include "heroes/energy_recovery.h"
#include "modes/instances/instance_run.h"
#include "modes/pedlar_state_manager.h"
#include "net/plugin_manager.h"
#include "player/land/user_defense_decks.h"
#include "player/land/user_towns.h"
#include "player/my_user_data.h"
#include "player/own_nation_name.h"
#include "player/units/compare_func.h"
#include "player/units/user_units.h"
#include "ui/celebrations/pending_effect_manager.h"
#include "ui/celebrations/rank_up_effect.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/reward_grid.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "world/map/world_map_control_flow.h"

using EnumData::BattleMode;
using EnumData::GoodsType;

void FinishBase::Describe(engine::ComponentClass& type) {
    // The strings are the names by which the methods are registered; renaming a method doesn't
    // change them.
    type.Operation("GoToWorldMap", &FinishBase::GoToWorldMap);
    type.Operation("Replay", &FinishBase::Replay);
}

bool FinishBase::isWin() { return TheBattle().isWin(); }

void FinishBase::UpdatePanelUI() {
    SetButtonsEnable(false);
    UIComponents::instance().UpdateButtonStates();
}
void FinishBase::SetButtonsEnable(bool isEnable) const {
    // Of the bottom menu, only the close button is switched here.
    Util::SetButtonEnable(object().Find("BottomMenu/BtnClose"), isEnable);
}

void FinishBase::ShowFinish() {
    // Without a parent there is no title to set, but the profile is still filled in, with no
    // experience added yet.
    if (m_trParent) Util::SetUILabel(m_trParent->Find("Title"), isWin() ? "전투 승리" : "전투 패배");
    UpdateUserProfile(0);
}

// ---- Rewards

void FinishBase::UpdateUserProfile(int addUserExp) const {
    const engine::Object* const profile = object().Find("BottomMenu/Profile_01");
    // A screen without a profile is left alone, and so is any screen in a guild war.
    if (!profile || TheBattle().isGuildWarMode()) return;
    const UserInfo& player = *Mine().info;
    Util::SetUILabel(profile->Find("Name"), {"{0}", OwnNationName()});
    Util::SetUITexture(profile->Find("Img_frame/Img"), SpritesLib::GetUserVisibleFaceUnitTexture(&player));
    if (auto* const exp = profile->Get<FinishUserProfileExp>()) {
        // The gain is set first, since the animation that follows shows it.
        exp->Apply(addUserExp);
        exp->Animate();
    }
}

void FinishBase::OnAppearBottomMenu(int addUserExp) {
    engine::Object* const menu = object().Find("BottomMenu");
    if (!menu) return;
    constexpr engine::Vec2 way{0, 270};  // templates have the menu below the highest screen
    // The move is relative: a menu at -270 ends at 0, and a second call would lift it by another
    // 270. So this is meant to run once for a screen.
    engine::Tween::MoveBy(*menu, way, {.time = 0.4f, .easeType = engine::EaseType::easeOutCubic});
    UpdateUserProfile(addUserExp);
}

void FinishBase::SetRewardsGainedInThisBattle(const json::array& gainedItems) {
    // The list is replaced, not added to, so calling this again doesn't count an item twice.
    m_rewardsGainedInThisBattle.clear();
    for (const json::value& each : gainedItems) {
        const JsonObject item(each);
        // An entry without a positive id is dropped. One without an amount is kept, with a count
        // of 0.
        if (const int id = item.Get("item_id", 0); id > 0)
            m_rewardsGainedInThisBattle.push_back(
                {.type = RewardInfo::Type::Item, .id = id, .count = item.Get("amount", 0)});
    }
}

void FinishBase::UpdateRewardUI(int stampCnt, std::vector<RewardInfo> items, engine::Object* grid,
                                bool onlyItems) {
    // A lost battle without stamps leaves the grid as it is. With even one stamp, a lost battle
    // goes on to show its rewards.
    if (stampCnt < 1 && !isWin()) return;
    // The items gained in battle are joined before the filters, so that both lists are treated
    // alike. The caller's list isn't touched, as items is a copy.
    items.insert(items.end(), m_rewardsGainedInThisBattle.begin(), m_rewardsGainedInThisBattle.end());
    items = RewardInfo::DistinctRewards(items);
    if (onlyItems) items = RewardInfo::ExceptNotItemRewards(items);
    // The text for an empty list depends on what is left after filtering: with onlyItems it can
    // appear even though other rewards were given.
    Util::SetObjectVisible(object().Find("Item/Dimtext"), items.empty());
    Util::AddRewardUI(grid, items);
}

engine::Routine FinishBase::ShowPedlarInstanceEffect() {
    // Stays null outside instance mode or when the instance has no row, and then no rescue is
    // shown.
    const Instance* const instance = TheBattle().isInstanceMode()
                                         ? Rows<Instance>()[WorldMapControlFlow::instance().controlInstanceId]
                                         : nullptr;
    if (isWin() && pedlarStoreOpened && instance &&
        instance->type == PedlarStateManager::PEDLAR_INSTANCE_TYPE)
        co_await PedlarStateManager::ShowPedlarRescued();
    // Independent of the rescue above: a newly opened instance is told of after a defeat too.
    if (!PedlarStateManager::newPedlarInstanceOpened) co_return;
    // During a run the news is shown at once. Otherwise it is only noted here, and ChangeScene
    // asks for untold news before it leaves the battle.
    if (InstanceRun::IsOn())
        co_await PedlarStateManager::ShowPedlarInstanceFoundEffect();
    else
        PedlarStateManager::isPedlarUntold = true;
}
// The name is taken as a string of its own, because the routine goes on after the caller's view of
// it may have ended.
engine::Routine FinishBase::TellOfPedlarAndLeave(std::string sceneName, bool autoDestroy) {
    co_await PedlarStateManager::ShowPedlarInstanceFoundEffect();
    // The player can have gone to the pedlar instead.
    if (!ZorvikLoadIndicator::instance().isLoading()) ChangeScene(sceneName, autoDestroy);
}

// ---- The report to the server

std::string FinishBase::PrepareBattleResult(bool win, bool setInjury, bool cancelProtect) {
    MyUserData& mine = Mine();
    // Injuries and the end of protection are dealt with first, so that the result is written out
    // after both.
    if (setInjury) {
        std::vector<std::uint64_t> picked;
        for (const auto& [place, pick] : TheBattle().pickedUnitSrls) picked.push_back(pick.srl);
        mine.units->InjuryUnits(picked);
    }
    if (win && cancelProtect) mine.CancelToProtection();
    JsonWriter writer;
    mine.battleResult.Serialize(writer);
    return writer.text();
}

engine::Routine FinishBase::ShowResultFail(Reply reply) {
    // The battle is ended for each kind of failure, even when the reply was dropped and nothing
    // more is shown.
    Turns().BattleEnd();
    if (reply.wasDropped()) co_return;  // the player is on the way to the login
    // The server already has the result of this battle, so its save is deleted and the player logs
    // in again to get the outcome. After other failures the save isn't deleted here.
    const bool wasTaken = reply.errorType() == "duplicatedRequest";
    if (wasTaken) BattleRecorder::Manager::DeleteSaveFile();
    co_await engine::Seconds(1.5f);
    if (wasTaken)
        PanelPopup1BtnConfirm::ShowPopup(
            "알림", "이전 전투가 이미 정상적으로 종료되었습니다.\n결과 반영을 위해 다시 로그인합니다.",
            {.onConfirm = Util::Restart});
    else if (reply.errorType() == "pvpScheduleChanged")
        PanelPopup1BtnConfirm::ShowPopup("알림", seasonOverText(),
                                         {.onConfirm = {this, &FinishBase::GoToWorldMap}});
    else
        PanelPopup1BtnConfirm::ShowPopup("비정상처리", failureText(),
                                         {.onConfirm = {this, &FinishBase::GoToWorldMap}});
}

// ---- The same battle once more

int FinishBase::GetReplayFood() {
    return Util::IsTutorialMode() ? 0 : TheBattle().GetNeedAttackFood(TheBattle().isRestartBattle);
}

// With nobody tired the replay goes straight to its payment. Otherwise the player is offered to
// restore the heroes' energy, and this routine ends after that without starting the replay.
engine::Routine FinishBase::CheckReplay() {
    const auto [tired, gold] = TheBattle().GetNeedEnergyUnitSrlsForCostOnPickedUnits();
    if (tired.empty()) {
        co_await ProcessReplay();
        co_return;
    }
    // Three tired heroes give a text with the number 3. A single one is called by name, but if the
    // hero or its row isn't found, the text with the number stays.
    LocalizedText text{"장수 {0}명의 기력을 회복합니다.", static_cast<int>(tired.size())};
    if (tired.size() == 1)
        if (const UserUnit* const hero = TheBattle().GetUserUnit(tired[0]))
            if (const Unit* const row = Rows<Unit>()[hero->id])
                text = {"{0}의 기력을 회복합니다.", row->name};
    co_await EnergyRecovery::Recover({.title = "일괄 회복", .text = text, .button = "회복"}, tired, gold);
}

engine::Routine FinishBase::ProcessReplay() {
    const bool isPaid = co_await ConsumingGoodsPopupController::WaitForPayment(
        {.title = "재출진", .text = "아래의 비용으로 재출진합니다.", .button = "재출진"},
        {{GoodsType::Food, GetReplayFood()}});
    // When the player declines, nothing has been sent yet.
    if (!isPaid) {
        OnFailedProcessReplay();
        co_return;
    }
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/goods/UseFoodByReplay", {{"scenarioId", TheBattle().isScenarioMode() ? TheBattle().scenarioId : 0},
                                   {"isFighting", TheBattle().isRestartBattle},
                                   {"isHardMode", ToInt(TheBattle().scenarioModeLevel)},
                                   {"unitSrls", TheBattle().GetPickedUnitSrlsString()},
                                   {"isTutorial", Util::IsTutorialMode()},
                                   {"isShamMode", TheBattle().isShamMode()}});
    // This failure gets a message of its own; the check below then ends the replay as for other
    // failures.
    if (reply.errorType() == "invalid instance")
        PanelPopup1BtnConfirm::ShowPopup("알림", "지금은 이 전투에 출진할 수 없습니다.");
    if (!reply.success()) co_return;
    // What is tracked is the cost that the server reports, not the price that was shown.
    PluginManager::TrackCommodity(GoodsType::Food,
                                  TheBattle().isRestartBattle ? "출진(재시작)" : "출진(재시도)",
                                  reply.body().Get("cost", 0), true);
    // Comes before the popup is hidden: a running script must already know the next scene when the
    // hiding lets it go on.
    RestartBattle();
    if (m_trParent) m_trParent->SetActive(false);
}

void FinishBase::RestartBattle() {
    // A restart passes true where leaving the battle passes false, and the data is cleared before
    // the scene changes.
    TheBattle().ClearInfo(true);
    ChangeScene("BattleMap", false);
}

// ---- Leaving the battle

void FinishBase::GoToWorldMap() { LeaveBattle("WorldMap", true); }

void FinishBase::LeaveBattle(std::string_view sceneName, bool autoDestroy) {
    TheBattle().ClearInfo(false);
    ChangeScene(sceneName, autoDestroy);
}

void FinishBase::ChangeScene(std::string_view sceneName, bool autoDestroy) {
    // News of the pedlar goes before any departure except into another battle. The routine then
    // calls ChangeScene again, which goes on once there is nothing left to tell.
    if (sceneName != "BattleMap" && PedlarStateManager::TakePedlarToTell()) {
        StartRoutine(TellOfPedlarAndLeave(std::string(sceneName), autoDestroy));
        return;
    }
    // Without a running main script nobody else would load the scene, so it is done here.
    if (!runningScript.isRunningMain) {
        ZorvikLoadIndicator::instance().LoadScene(sceneName, autoDestroy);
        return;
    }
    // Scene and flag are set before the popup is hidden, so that the script finds them when it
    // goes on.
    runningScript.nextSceneName = sceneName;
    runningScript.nextSceneAutoDestroy = autoDestroy;
    if (m_trParent) m_trParent->SetActive(false);  // the script waits until the popup is hidden
}

// ---- After a siege

int FinishBase::GetTemporaryMayorUnitID(int townId) {
    const MyUserData& mine = Mine();
    // Mayors and the king are left out in any case, defenders only in the first pass. If hero 11
    // is a mayor, 12 defends and 13 is free, the first pass leaves 13; without 13 it leaves
    // nobody, and the second pass finds 12.
    const auto candidates = [&](bool alsoDefenders) {
        UserUnits::List units = mine.units->unitList();
        std::erase_if(units, [&](const UserUnits::Pointer& unit) {
            return mine.towns->IsMayorUnit(unit->id) || mine.info->IsKing(unit->id) ||
                   (!alsoDefenders && mine.defenseDecks->IsDefenseUnit(unit->id));
        });
        return units;
    };
    UserUnits::List units = candidates(false);
    if (units.empty()) units = candidates(true);
    // 0 means that there is nobody to appoint.
    if (units.empty()) return 0;
    CompareFunc::Sort(units, CompareFunc::ByUserUnitMayorEffectBonus(townId));
    return units[0]->id;
}

// ---- Leaving the battle for good

void FinishBase::CloseBattle() {
    // The save goes as soon as the result is taken, so that a finished battle can't be continued
    // from it.
    BattleRecorder::Manager::DeleteSaveFile();
    TheBattle().battleSrl = 0;
    Turns().BattleEnd();
}

int FinishBase::TakeResult(const Reply& reply, const std::function<void()>& show) {
    // Stays 0 if nothing is read into it, and the celebrations then add no experience.
    int addUserExp = 0;
    // Showing and reading are guarded separately, and the battle is closed after both.
    engine::Guard("the result of a battle", show);
    engine::Guard("the result of a battle", [&] { reply.body().Read("addUserExp", addUserExp); });
    CloseBattle();
    return addUserExp;
}

engine::Routine FinishBase::ShowCelebrations(int addUserExp) {
    // Has to come first: it starts the experience animation whose state the waiting below looks
    // at.
    OnAppearBottomMenu(addUserExp);
    co_await WaitForCelebrations();
}
engine::Routine FinishBase::WaitForCelebrations() {
    // The manager may be missing, and is looked up again after the waits rather than kept across
    // them.
    if (BackButtonManager* const back = BackButtonManager::instance()) back->showLockMessage = true;
    // For a level up, both the experience bar and the rank effect have to be finished. Otherwise
    // the pending effects are started here; in both cases the wait below lasts until none is on.
    if (FinishUserProfileExp::willLevelUp)
        co_await engine::While(
            [] { return !FinishUserProfileExp::isComplete || !RankUpEffect::isCompleted(); });
    else
        PendingEffectManager::instance().CallEffect();
    co_await engine::While([] { return PendingEffectManager::IsOn(); });
    if (BackButtonManager* const back = BackButtonManager::instance()) back->showLockMessage = false;
}
engine::Routine FinishBase::WaitForConquest() {
    // A popup that doesn't exist counts as closed, just like a hidden one. The wait lasts while
    // either of the two is open, so one may follow the other without a gap.
    const auto isOpen = [](const char* name) {
        const engine::Object* const popup = Util::GetUIObjectOnRoot(name);
        return popup && popup->IsActive();
    };
    co_await engine::While([isOpen] { return isOpen("SelectGovernor") || isOpen("Popup_Provoke"); });
}
