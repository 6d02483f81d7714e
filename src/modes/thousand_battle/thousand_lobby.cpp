/*
 * Runs the lobby from the server's answer to the player's next step. FetchInfo loads the state
 * into RideOfThousand, and the display methods then draw from that shared state, so they are
 * called again after each change of it. From here the player either opens the deck for a battle or
 * pays food in Pass to skip several gates at once. Pass replaces the state with the server's reply
 * and hands over to UpdateCurrentStage, which redraws the lobby behind the overlay. Long steps are
 * routines, so objects may be gone and the state may be new after each wait.
 */
#include "modes/thousand_battle/thousand_lobby.h"

#include "battle/deck/battle_deck.h"
#include "core/battle/scene_data_pipe.h"
#include "core/central_timer.h"
#include "core/loaded_scene_check_util.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sounds_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "core/texts/time_texts.h"
#include "core/tutorial_util.h"
#include "core/zorvik_load_indicator.h"
#include "data/passive_util.h"
#include "data/tables/battle_maps.h"
#include "data/tables/thousand_battles.h"
#include "data/tables/units.h"
#include "engine/device/sound.h"
#include "engine/objects/tween.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/scroll_view.h"
#include "guild/missions/guild_missions.h"
#include "modes/enemy_passives.h"
#include "modes/hero_recovery.h"
#include "modes/thousand_battle/popup_thousand_reward.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "net/server_time.h"
#include "player/goods/reward_info.h"
#include "player/user_options.h"
#include "ui/construction.h"
#include "ui/input_state.h"
#include "ui/overlay.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_get_reward.h"
#include "ui/reward_grid.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/unit_grade_frame_controller.h"

COMPONENT(PanelThousandBattleLobby)

using EnumData::GoodsType;

static ThousandBattleInfo& Info() { return RideOfThousand().currentInfo; }
static void Refuse(const char* why) { PanelPopupCenterText::Show(why, 1); }
// The last gate stays in sight when all have fallen.
static const ThousandBattle* ShownStage() {
    // With a last stage of 99, a currentId of 100 is held at 99. The result is still null when the
    // table has no such row.
    return RideOfThousand().GetStageInfo(std::min(Info().currentId, RideOfThousand().lastStage()));
}

void PanelThousandBattleLobby::Describe(engine::ComponentClass& type) {
    type.Field("progressColors", &PanelThousandBattleLobby::m_progressColors);
    type.Operation("GotoBattle", &PanelThousandBattleLobby::GotoBattle);
    type.Operation("ClearBattle", &PanelThousandBattleLobby::ClearBattle);
    type.Operation("GotoWorldMap", &PanelThousandBattleLobby::GotoWorldMap);
    type.Operation("ShowBattleInfo", &PanelThousandBattleLobby::ShowBattleInfo);
}

void PanelThousandBattleLobby::OnStarted() {
    TheBattle().SetBattleMode(EnumData::BattleMode::ThousandBattle);
    StartRoutine(FetchInfo());
    PluginManager::ShowPlacementContent("thousandbattle_lobby");
    TutorialUtil::RunTutorialCheckingScript(TutorialUtil::TutorialType::ThousandBattle);
}
void PanelThousandBattleLobby::OnDestroyed() {
    // The timer was added with the same object and method, and must go before this component does.
    // HasInstance keeps the call from touching a timer that no longer exists.
    if (CentralTimer::HasInstance())
        CentralTimer::instance().RemoveTimer({this, &PanelThousandBattleLobby::UpdateRemainingSeasonTime});
}

engine::Routine PanelThousandBattleLobby::FetchInfo() {
    const Reply reply = co_await HttpRequest::SendAndWait("/thousandbattle/getinfo", {});
    // Comes before the check for success, so a failed request does not leave the loading display
    // on the screen.
    ZorvikLoadIndicator::instance().DestroyLoadingUI();
    if (!reply.success()) co_return;
    RideOfThousand().Deserialize(reply);
    UpdateUi();
    // Called once by hand so that the time shows at once and not a second later. It has to follow
    // Deserialize, since an expireDate that is not yet filled could be taken for a season that is
    // over.
    UpdateRemainingSeasonTime();
    CentralTimer::instance().AddTimer(CentralTimer::SEC,
                                      {this, &PanelThousandBattleLobby::UpdateRemainingSeasonTime});
    // Without beforeID the value is 0 and no result is shown.
    if (const int before = reply.packet().Get("beforeID", 0); before >= 1)
        UIThousandBattleResult::Show(before);
}

// ---- Display

void PanelThousandBattleLobby::UpdateUi() {
    UpdateStage();
    UpdateEnemyInfo();
}

// Picture, mark and number are set together, so the same call draws a gate standing or fallen. The
// number is the stage plus 1: stage 0 shows as 1.
static void ShowGate(const engine::Object& place, const ThousandBattle& gate, bool hasFallen) {
    Util::SetUITexture(place.Find("Picture"), SpritesLib::GetTexture("TextureAtlas/UI/Thousand/Gate/" +
                                                                     std::string(gate.gatePrefab) +
                                                                     (hasFallen ? "_destroyed" : "")));
    Util::SetObjectVisible(place.Find("Fallen"), hasFallen);
    Util::SetUILabel(place.Find("Number"), {"{0}", gate.stage + 1});
}
// The gate that the player has taken still stands when he comes back: it shakes, and then it burns.
engine::Routine PanelThousandBattleLobby::ShowFall(engine::Ref<engine::Object> place,
                                                   const ThousandBattle* gate, float waitSeconds) {
    constexpr float shaking = 0.8f;
    co_await engine::Seconds(waitSeconds);
    // The lobby may have been left during the wait. The Ref is checked after each wait, before the
    // place is touched again.
    if (!place) co_return;
    engine::Tween::ShakePosition(*place, {12, 6, 0}, {.time = shaking});
    engine::SoundManager::PlaySE(SoundsLib::m_audioclip_critical_atk_success());
    co_await engine::Seconds(shaking);
    if (!place) co_return;
    ShowGate(*place, *gate, true);
    if (engine::Object* const mark = place->Find("Fallen")) {
        // The mark starts at double size and shrinks to its normal size in 0.3 seconds, so it
        // seems to be stamped on the gate.
        mark->SetLocalScale({2, 2});
        engine::Tween::ScaleTo(*mark, engine::Vec2{1, 1}, {.time = 0.3f});
    }
}

void PanelThousandBattleLobby::UpdateStage() {
    const ThousandBattle* const shown = ShownStage();
    if (!shown) return;
    // lastStage is at least 0, so count is at least 1 and the divisions below are sound. current
    // equals count when all gates have fallen.
    const int current = Info().currentId, count = RideOfThousand().lastStage() + 1;
    Util::SetUITexture(object().Find("Background"),
                       SpritesLib::GetTexture("TextureAtlas/UI/Thousand/" + std::string(shown->bgTexture)));
    Util::SetUILabel(object().Find("Title/Name"), {"제 {0} 관문", shown->stage + 1});
    Util::SetUILabel(object().Find("Progress/Value"), {"{0}/{1}", current, count});
    // Whole-number division rounds down: 7 of 30 gates shows 23%, and 100% appears only when the
    // last gate has fallen.
    Util::SetUILabel(object().Find("Progress/Percent"), {"{0}%", current * 100 / count});
    Util::SetUIGauge(object().Find("Progress/Fill"), static_cast<float>(current) / static_cast<float>(count));
    if (!m_progressColors.empty()) {
        // Dividing by count + 1 keeps the index inside the list even at the end. With 100 gates
        // and 5 colours, current 0 gives 0, and current 100 gives 500 / 101 = 4, the last colour.
        const auto band = static_cast<std::size_t>(std::min(current, count)) * m_progressColors.size() /
                          static_cast<std::size_t>(count + 1);
        Util::SetUISpriteColor(object().Find("Progress/Fill"), m_progressColors[band]);
    }
    Util::SetUITexture(object().Find("Title/MiniMap/Picture"),
                       SpritesLib::GetThousandBattleMiniMapTexture(shown->miniMap));
    const engine::Object* const grades = object().Find("Title/Grades");  // the grade that heroes need
    for (int grade = 0; grades && grade < static_cast<int>(grades->childCount()); ++grade)
        grades->Child(grade)->SetActive(grade <= shown->needUpgrade);
    // The lobby shows the last two fallen gates, this one and the next.
    const bool isNews =
        RideOfThousand().needAnimate && current > 0 && LoadedSceneCheckUtil::lastLoadedScene != "WorldMap";
    // Slot 2 is the shown gate. At stage 5 the slots hold stages 3, 4, 5 and 6; at stage 0 the
    // first two have no gate and are hidden. When all have fallen, the last gate stays in slot 2
    // and can still play its fall there.
    for (int slot = 0; slot < 4; ++slot) {
        engine::Object* const place = object().Find("Gates/" + std::to_string(slot));
        const ThousandBattle* const gate = RideOfThousand().GetStageInfo(shown->stage + slot - 2);
        Util::SetObjectVisible(place, gate != nullptr);
        if (!place || !gate) continue;
        const bool fallsNow = isNews && gate->stage == current - 1;
        // A gate that falls now is first drawn standing, though its stage is already below
        // current; ShowFall swaps the picture later. Without the exception it would lie in ruins
        // before it shakes.
        ShowGate(*place, *gate, gate->stage < current && !fallsNow);
        if (fallsNow) StartRoutine(ShowFall(place, gate, m_waitSeconds));
    }
    if (auto* const tokens = object().GetInChildren<UIThousandBattleTreasurePiece>(true))
        tokens->UpdateUI(isNews);
    // Asks for the real current stage and not the shown one. After the last gate it is null, so
    // both buttons disappear while that gate stays in sight.
    const bool isAnyLeft = RideOfThousand().currentStage() != nullptr;
    Util::SetObjectVisible(object().Find("Buttons/Battle"), isAnyLeft);
    Util::SetObjectVisible(object().Find("Buttons/Pass"), isAnyLeft);
    constexpr engine::Color grey{0.5f, 0.5f, 0.5f};  // a tap on a dimmed button tells why
    Util::SetLabelColor(object().Find("Buttons/Pass/Label"),
                        Info().isBelowStartStage() ? engine::Color{} : grey);
    UpdateRecovery();

    std::vector<RewardInfo> rewards =
        RewardInfo::GetRewardInfos(shown->reward1, EnumData::RewardType{shown->Type1}, 1);
    std::ranges::copy(RewardInfo::GetRewardInfosFromBattlemap(shown->battleMap), std::back_inserter(rewards));
    rewards = RewardInfo::DistinctRewards(rewards);
    // The grid displays count, so each reward is set to the most it can give.
    for (RewardInfo& reward : rewards) reward.count = reward.max;
    Util::AddRewardUI(object().Find("Rewards/Grid"), rewards, {.scale = 0.8f, .depth = 4});
}

void PanelThousandBattleLobby::UpdateRecovery() const {
    if (auto* const recovery = object().GetInChildren<UIThousandBattleRecoveryButton>(true))
        recovery->UpdateRecoveryCount();
}

void PanelThousandBattleLobby::UpdateEnemyInfo() const {
    engine::Object* const grid = object().Find("Enemies/Scroll View/Grid");
    const ThousandBattle* const shown = ShownStage();
    if (!grid || !shown) return;
    // The old cards go first, since this method runs again after gates are passed and would
    // otherwise add the new enemies to the old ones.
    Extensions::DeleteChild(*grid);
    const BattleMap* const map = Rows<BattleMap>()[shown->battleMap];
    // Enemy levels are counted from here: a minLv of 40 and a correctedLevel of 3 show as LV 43.
    // Without a map the count starts at 1.
    const int baseLevel = map ? map->minLv : 1;
    Util::SetUILabel(object().Find("Title/Map"), map ? map->mapTitle : Text());
    const ThousandBattleInfo::UnitInfo& enemies = Info().unitInfo;
    ShowEnemies("Boss", enemies.bosses, baseLevel, *grid);
    ShowEnemies("Elite", enemies.elites, baseLevel, *grid);
    ShowEnemies("Soldier", enemies.soldiers, baseLevel, *grid);
    // The grid can only lay out cards that exist, so this follows all three calls; the view is
    // then reset to the new content.
    grid->GetOrAdd<engine::Grid>()->Reposition();
    if (auto* const view = grid->GetInParents<engine::ScrollView>()) view->ResetPosition();
}

// The enemy's passives stand below its name.
void PanelThousandBattleLobby::ShowEnemies(std::string_view kind,
                                           const std::vector<ThousandBattleInfo::UnitInfoBase>& units,
                                           int baseLevel, engine::Object& grid) const {
    for (const ThousandBattleInfo::UnitInfoBase& enemy : units) {
        const int unitId = enemy.GetUnitId(kind == "Soldier");
        const Unit* const unit = Rows<Unit>()[unitId];
        // An enemy without a place in the gate's script gets no card, even if the server listed
        // it.
        if (!enemy.used || !unit) continue;
        engine::Object* const card = Util::InstantiateOn(PrefabsLib::thousandBattleUnitGridItem(), &grid);
        if (!card) return;
        Util::SetUITexture(card->Find("Face"), SpritesLib::GetFaceTextureByUnitId(unitId));
        if (auto* const frame = card->GetInChildren<UnitGradeFrameController>(true))
            frame->UpdateProfileFrame(unitId);
        Util::SetUILabel(card->Find("Name"), unit->name);
        Util::SetUILabel(card->Find("Level"), {"LV {0}", baseLevel + enemy.correctedLevel});
        for (const char* const frame : {"Boss", "Elite"})
            Util::SetObjectVisible(card->Find(frame), kind == frame);
        // The click keeps its own copy of the enemy, because a later reply replaces the lists
        // while the card may still be there. The popup gathers passives from the enemy, its three
        // treasures, its class at this level and the script.
        Util::ReplaceButtonClick(
            card, {this, [enemy, unit, level = baseLevel + enemy.correctedLevel] {
                       EnemyPassives all;
                       for (const int id : enemy.passives)
                           if (const auto* const passive = Rows<ThousandPassive>()[id])
                               all.Add(passive->PassiveId, passive->value);
                       for (const int treasure :
                            {enemy.weaponTreasureId, enemy.armorTreasureId, enemy.kitTreasureId})
                           all.AddOfItem(treasure);
                       all.AddOfClass(*unit, level);
                       for (const auto& [id, value] : enemy.scriptPassives) all.Add(id, value);
                       PopupThousandPassiveInfo::Show({unit->id, level}, all.all);
                   }});
        std::string passives;
        // The card names only the enemy's own passives; those of treasures, class and script
        // appear in the popup. Ids without a row are left out, and the comma is added only once
        // the text has begun.
        for (const int id : enemy.passives)
            if (const ThousandPassive* const passive = Rows<ThousandPassive>()[id])
                passives += (passives.empty() ? "" : ", ") +
                            LocalizedText(Util::GetPassiveName(passive->PassiveId, passive->value)).Build();
        Util::SetUILabel(card->Find("Passives"), {"{0}", passives});
    }
}

// Runs every second. An empty text counts as the season's end, and the exchange sets m_isOver at
// the same time as it reads it, so the message opens once and not at each tick.
void PanelThousandBattleLobby::UpdateRemainingSeasonTime() {
    const std::string left = Util::GetRemainingTime(Info().expireDate - ServerTime::Now(), 2);
    Util::SetUILabel(object().Find("Title/Time"), {"{0}", left.empty() ? "-" : left});
    if (!left.empty() || std::exchange(m_isOver, true)) return;
    PanelPopup1BtnConfirm::ShowPopup(
        "천리행 종료", "지난 천리행이 종료되고 새로운 천리행이 곧 시작됩니다.\n전략 지도로 이동합니다.",
        {.onConfirm = {this, &PanelThousandBattleLobby::GotoWorldMap}});
}

engine::Routine PanelThousandBattleLobby::UpdateCurrentStage() {
    constexpr float fadeTime = 0.5f;
    // The overlay may be missing. The stage is then redrawn without a fade, and the input lock is
    // still taken and released.
    Overlay* const overlay = Overlay::instance();
    // The overlay's end allows input again, as a new scene does.
    Util::AddInputQueue(Util::InputPriority::Normal, false, *this);
    if (overlay) {
        overlay->FadeOut(fadeTime);
        co_await overlay->WaitFadeFinish();
    }
    // UpdateStage plays no fall when the last scene was the world map, so the name is changed
    // before UpdateUi.
    LoadedSceneCheckUtil::lastLoadedScene = "BattleMap";  // the gate falls as after a battle
    // As long as the fade in that follows, so the gate begins to shake about when the curtain has
    // lifted. The longer pause of 2 seconds is for entering the lobby.
    m_waitSeconds = 0.5f;
    UpdateUi();
    if (overlay) {
        overlay->FadeIn(fadeTime);
        co_await overlay->WaitFadeFinish();
    }
    Util::RemoveInputQueue(Util::InputPriority::Normal, *this);
}

// ---- Attacking or passing a gate

void PanelThousandBattleLobby::GotoBattle() {
    if (TheBattle().GetUnits().empty()) return Refuse("출진 가능 장수가 없습니다.");
    const ThousandBattle* const stage = RideOfThousand().currentStage();
    BattleDeck* const deck = BattleDeck::Begin(
        {.mode = EnumData::BattleMode::ThousandBattle, .battlemapID = stage ? stage->battleMap : 0});
    if (!deck) return;
    // the deck has the same recovery button
    deck->OnPickUpFinished = {this, &PanelThousandBattleLobby::UpdateRecovery};
    deck->ShowPanel();
}
void PanelThousandBattleLobby::ShowBattleInfo() { PopupThousandReward::Show(); }
void PanelThousandBattleLobby::GotoWorldMap() { ZorvikLoadIndicator::instance().LoadScene("WorldMap"); }

void PanelThousandBattleLobby::ClearBattle() {
    // One passing at a time: a second tap while Pass still runs is ignored. With the option off,
    // the button does nothing.
    if (m_request.IsRunning() || !UserOptions::instance().thousandBattlePassSectionEnabled) return;
    // LastPassStage is a number from 1 and currentId a stage from 0. If it is 50, stage 49 may
    // still be passed and stage 50 may not. Both checks together guarantee Pass a slider whose
    // least value does not exceed its greatest.
    if (!Info().isBelowStartStage() || RideOfThousand().LastPassStage() <= Info().currentId)
        return Refuse("지난 주 천리행 결과에 따라 해당 관문은 돌파를 할 수 없습니다.");
    m_request = StartRoutine(Pass());
}

// Gates are told by their numbers, which begin with 1.
engine::Routine PanelThousandBattleLobby::Pass() {
    // Kept for the whole routine, because Deserialize below moves currentId on while the missions
    // still need the gate where the passing began.
    const int current = Info().currentId;
    // The lower of two limits: with seasonStartStageId 9 and LastPassStage 8, the slider ends at
    // gate 8.
    const int most = std::min(Info().seasonStartStageId + 1, RideOfThousand().LastPassStage());
    auto* const slider = PanelPopup2Buttons::CreateInstance();
    if (!slider) co_return;
    // Adds the price of each stage from the current one up to the chosen gate. From stage 4 to
    // gate 7 these are stages 4, 5 and 6, which the player sees as gates 5, 6 and 7.
    const auto costOf = [current](int gate) {
        int sum = 0;
        for (int stage = current; stage < gate; ++stage) sum += ThousandBattleManager::PassSectionCost(stage);
        return sum;
    };
    // Shared by the slider's handler and this routine, which reads it after the wait. It starts at
    // the slider's first value, so a player who never moves the slider still has a valid gate.
    const auto chosen = std::make_shared<int>(current + 1);
    slider->SetTitle("돌파");
    slider->SetPurchase("돌파", {GoodsType::Food, 0});
    slider->SetSlider({.min = current + 1,
                       .max = most,
                       .value = current + 1,
                       .scaleMin = 1,
                       .scaleMax = RideOfThousand().LastPassStage()},
                      GoodsType::Food, {slider, costOf},
                      {"제 {0} 관문까지 돌파 가능", Info().seasonStartStageId + 1});
    slider->OnSlider.Add({slider, [chosen](int gate) { *chosen = gate; }});
    slider->SetCancel("취소");
    slider->ShowPanel();
    if (!co_await WaitForYes(slider)) co_return;

    const int gate = *chosen;
    // The chosen gate is a number, so its stage is one less: gate 7 is stage 6. The server is told
    // the ids of the rows, not the stages.
    const ThousandBattle *const first = RideOfThousand().GetStageInfo(current),
                                *const last = RideOfThousand().GetStageInfo(gate - 1);
    // Nothing is sent unless both rows exist and the payment is confirmed, with the cost worked
    // out again for the chosen gate.
    if (!first || !last ||
        !co_await ConsumingGoodsPopupController::WaitForPayment(
            {.title = "돌파", .text = {"제 {0} 관문까지 돌파합니다.", gate}, .button = "돌파"},
            {{GoodsType::Food, costOf(gate)}}))
        co_return;
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/thousandbattle/passSection",
        {{"info_id", Info().infoId}, {"battle_id", first->id}, {"destination_battle_id", last->id}});
    if (!reply.success()) co_return;
    RideOfThousand().Deserialize(reply);
    // A reply can succeed and still carry an error. The state it brought is kept, the message is
    // shown, and the lobby is redrawn without a fall.
    const std::string error = reply.packet().Get("errorType", "");
    RideOfThousand().needAnimate = error.empty();
    if (!error.empty()) {
        PanelPopupCenterText::Show(error, 1);
        co_return co_await UpdateCurrentStage();
    }
    // Each passed gate counts as one victory under its own number, so going from stage 4 to gate 7
    // reports 5, 6 and 7. They are collected first and sent by the one Flush after the loop.
    for (int passed = current + 1; passed <= gate; ++passed)
        GuildMissions::OnUpdateMission(EnumData::GuildMissionCheckType::VICTORY_THOUSAND_BATTLE, 1,
                                       GuildMissions::FlushType::Manually, {passed});
    GuildMissions::Flush();
    // The lobby is redrawn only from the popup's callback, so the gate does not fall unseen behind
    // the rewards.
    PopupAutoClearInstanceReward::Show(RewardInfo::Deserialize(reply.body().Object("successRewardItems")),
                                       "돌파 완료", false,
                                       {this, [this] { StartRoutine(UpdateCurrentStage()); }});
}
