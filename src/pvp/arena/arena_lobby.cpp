/*
 * Runs the arena's hall. On start the server is asked for the current run: without one, the intro
 * panel opens, which sells tickets and enters; with one, the lobby opens, which shows the level
 * and leads to the deck, the shop and the battle. Both panels read the player's data through
 * Mine() and subscribe to its deserialize callbacks, so a server reply redraws them without a
 * direct call. In a run, UpdateUI looks up the level's and stage's rows on which the deck, the
 * missions and the next battle rely, so it has to succeed before they are used.
 */
#include "pvp/arena/arena_lobby.h"

#include "battle/deck/battle_deck.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/guarded.h"
#include "core/looks/bgm_player.h"
#include "core/looks/sounds_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/texts/number_util.h"
#include "core/tutorial_util.h"
#include "core/zorvik_load_indicator.h"
#include "data/job_util.h"
#include "data/kinds.h"
#include "data/tables/arena.h"
#include "data/tables/battle_maps.h"
#include "data/tables/items.h"
#include "data/tables/missions.h"
#include "data/tables/units.h"
#include "engine/device/sound.h"
#include "engine/objects/tween.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/contests/arena_own_data.h"
#include "player/contests/user_arena_units.h"
#include "player/contests/user_arenas.h"
#include "player/goods/goods.h"
#include "player/goods/user_items.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_achievements.h"
#include "player/missions/user_common_missions.h"
#include "player/my_user_data.h"
#include "player/units/user_unit.h"
#include "player/user_info.h"
#include "pvp/arena/arena_shows.h"
#include "pvp/arena/arena_util.h"
#include "pvp/arena/popup_arena_result.h"
#include "pvp/arena/popup_arena_scenario.h"
#include "pvp/arena/popup_arena_shop.h"
#include "pvp/arena/popup_arena_stage_info.h"
#include "pvp/arena/popup_arena_supply.h"
#include "pvp/arena/popup_arena_units_info.h"
#include "pvp/competition/popup_competition_battle_info.h"
#include "social/missions/mission_info_ui.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_question.h"
#include "ui/profile/popup_user_info.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"

COMPONENT(ArenaController)
COMPONENT(PanelArenaIntroLobby)
COMPONENT(PanelArenaLobby)

using EnumData::ArenaState;
using EnumData::GoodsType;
using EnumData::MISSION_STATUS;
using Heroes = std::vector<std::shared_ptr<UserArenaUnit>>;

static void PlayMusic(const char* track) { BGMPlayer::instance().Play(SoundsLib::GetAudioClip(track), true); }

void PanelArenaIntroLobby::GotoWorldMap() { ArenaUtil::LeaveArena(); }
void PanelArenaLobby::GotoWorldMap() { ArenaUtil::LeaveArena(); }

template <class Panel>
static Panel* FindPanel(const char* name) {
    // The result is null both when no object has this name and when the object lacks the
    // component, so callers need only one test.
    engine::Object* const screen = UIComponents::instance().Item(name);
    return screen ? screen->Get<Panel>() : nullptr;
}

// Loads the current run. Without an answer the player leaves the arena.
static engine::RoutineOf<bool> LoadRun() {
    // Needs a current run, because its srl is read directly below. Both callers test for one
    // first.
    Mine().userArenaUnits->ClearSrls();
    Mine().userArenaTreasures->ClearSrls();
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/arena/getDetailInfo", {{"srl", Mine().userArenas->GetCurrentArenaInfo()->srl}});
    co_return ArenaUtil::CheckHttpResponse(reply, true);
}

void ArenaController::OnStarted() { StartRoutine(PrepareScene(Enter())); }
engine::Routine ArenaController::Enter() {
    const Reply reply = co_await HttpRequest::SendAndWait("/arena/getCurrentInfo", {});
    const bool isKnown = ArenaUtil::CheckHttpResponse(reply, true);
    const bool isRunning = isKnown && Mine().userArenas->GetCurrentArenaInfo();
    // The operators stop early, so LoadRun is requested only with a run. A known answer without a
    // run is ready at once; with a run, the details must have arrived too.
    const bool isReady = isKnown && (!isRunning || co_await LoadRun());
    // The loading screen is removed whatever the result, so that a failed request doesn't leave it
    // over the scene.
    ZorvikLoadIndicator::instance().DestroyLoadingUI();
    if (isReady) isRunning ? PanelArenaLobby::Show() : PanelArenaIntroLobby::Show();
}

// ---- Before a run

using Ids::arenaTicket, Ids::arenaTicketMission;

void PanelArenaIntroLobby::Describe(engine::ComponentClass& type) {
    type.Operation("OnEnterButton", &PanelArenaIntroLobby::OnEnterButton);
    type.Operation("OnBuyTicketButton", &PanelArenaIntroLobby::OnBuyTicketButton);
    type.Operation("OnBattleInfoButton", &PanelArenaIntroLobby::OnBattleInfoButton);
    type.Operation("GotoWorldMap", &PanelArenaIntroLobby::GotoWorldMap);
}

// The two leaves of the gate, with their positions while it is closed.
static std::vector<std::pair<engine::Object*, engine::Vec3>> LeavesOf(const PanelArenaIntroLobby& panel) {
    std::vector<std::pair<engine::Object*, engine::Vec3>> leaves;
    constexpr float middle = 430;
    // A leaf that the panel doesn't have is left out, so callers can move whatever is returned
    // without testing it.
    for (const auto& [path, x] : {std::pair("Gate/Left", -middle), {"Gate/Right", middle}})
        if (engine::Object* const leaf = panel.object().Find(path)) leaves.push_back({leaf, {x, 0, 0}});
    return leaves;
}

void PanelArenaIntroLobby::Show() {
    if (auto* const panel = FindPanel<PanelArenaIntroLobby>("PanelArenaIntroLobby")) panel->ShowPanel();
}
void PanelArenaIntroLobby::ShowPanel() {
    PlayMusic("BGM/Track17");
    TheBattle().SetBattleMode(EnumData::BattleMode::Arena);
    setVisible(true);
    // OpenGate leaves the front hidden and the leaves apart, so both are put back here for the
    // next visit.
    Util::SetObjectVisible(object().Find("Front"), true);
    for (const auto& [leaf, place] : LeavesOf(*this)) leaf->SetLocalPosition(place);
    // BuyTickets doesn't redraw the panel itself but relies on this callback to show the new
    // ticket count. ClosePanel must remove the same pair of object and method.
    Mine().items->deserializeCallback.Add({this, &PanelArenaIntroLobby::UpdateUI});
    UpdateUI();
    TutorialUtil::RunTutorialCheckingScript(TutorialUtil::TutorialType::Arena);
}
void PanelArenaIntroLobby::ClosePanel() {
    Mine().items->deserializeCallback.Remove({this, &PanelArenaIntroLobby::UpdateUI});
    setVisible(false);
}

void PanelArenaIntroLobby::UpdateUI() {
    const int tickets = Util::GetItemCount(arenaTicket);
    Util::SetUILabel(object().Find("Front/Ticket/Count"), Util::Commify(tickets));
    Util::SetUILabel(object().Find("Front/Message"),
                     tickets > 0 ? "터치하여 무장전을 시작하세요." : "입장권이 없습니다.");
    // Exactly one of the two buttons is visible: with 1 ticket the player can enter, with 0 he can
    // only buy.
    Util::SetObjectVisible(object().Find("Front/BtnEnter"), tickets > 0);
    Util::SetObjectVisible(object().Find("Front/BtnPay"), tickets < 1);
}

void PanelArenaIntroLobby::OnEnterButton() {
    // Entering and buying share m_request, so neither can begin while the other waits for the
    // server, and repeated taps are ignored.
    if (!m_request.IsRunning() && Util::GetItemCount(arenaTicket) > 0) m_request = StartRoutine(Enter());
}

engine::Routine PanelArenaIntroLobby::Enter() {
    const Reply reply = co_await HttpRequest::SendAndWait("/arena/Enter", {});
    if (!ArenaUtil::CheckHttpResponse(reply)) co_return;
    // A reply can pass the check and still bring no run. LoadRun needs one, so this has to be
    // tested before it.
    if (!Mine().userArenas->GetCurrentArenaInfo()) {
        PanelPopup1BtnConfirm::ShowPopup("입장 불가", "무장전에 입장할 수 없습니다.");
        co_return;
    }
    ArenaUtil::ResetPrevUnits();
    Mine().achievements->OnUpdateAchievement(EnumData::AchievementCheckType::ARENA_ENTER, 0, 1);
    CommonMissionsDistribution::CheckMissions();
    // The gate opens while the details are loading, so the player waits for the longer of the two
    // and not for their sum: if loading takes 2 seconds, the 0.9 seconds of the gate add nothing.
    const engine::RoutineHandle opening = StartRoutine(OpenGate());
    if (!co_await LoadRun()) co_return;
    // The handle may be captured by reference, because it lives in this routine's frame until the
    // wait is over.
    co_await engine::Until([&opening] { return !opening.IsRunning(); });
    // The lobby is shown before this panel closes, so that there is no gap between the two.
    PanelArenaLobby::Show();
    ClosePanel();
}

// Moves the gate's leaves apart.
engine::Routine PanelArenaIntroLobby::OpenGate() {
    constexpr float seconds = 0.9f;
    Util::SetObjectVisible(object().Find("Front"), false);
    engine::SoundManager::PlaySE(SoundsLib::GetAudioClip("SE/SE_Enter"));
    // Each leaf moves to three times its distance from the middle, the left one from -430 to -1290
    // and the right one from 430 to 1290.
    for (const auto& [leaf, place] : LeavesOf(*this))
        engine::Tween::MoveTo(
            *leaf, engine::Vec2{place.x * 3, place.y},
            {.time = seconds, .easeType = engine::EaseType::easeInOutQuad, .isLocal = true});
    // The tweens run on their own, so the routine waits for the same time. Enter takes its end as
    // the end of the movement.
    co_await engine::Seconds(seconds);
}

void PanelArenaIntroLobby::OnBattleInfoButton() {
    PopupCompetitionBattleInfo::Show(EnumData::BattleMode::Arena);
}

void PanelArenaIntroLobby::OnBuyTicketButton() {
    if (!m_request.IsRunning()) m_request = StartRoutine(BuyTickets());
}

// Buys tickets: each costs one of the goods that the mission names.
engine::Routine PanelArenaIntroLobby::BuyTickets() {
    const CommonMission* const mission = Rows<CommonMission>()[arenaTicketMission];
    const engine::Ref popup = mission ? PanelPopup2Buttons::CreateInstance() : nullptr;
    if (!popup) co_return;
    // The mission counts the tickets bought so far, and its row holds the limit. With a limit of 5
    // and 2 bought, 3 are left; a player without an entry has bought 0.
    const auto& held = (*Mine().commonMissions)[arenaTicketMission];
    const int bought = held ? held->value : 0, left = mission->countVal - bought;
    const GoodsType goods{mission->checkVal};
    if (left <= 0) {
        // The popup was already created above, so it has to be destroyed here before another
        // message takes its place.
        popup->object().Destroy();
        PanelPopup1BtnConfirm::ShowPopup("알림", "더 이상 구매할 수 없습니다.");
        co_return;
    }
    popup->SetTitle("입장권을 구매합니다.");
    popup->SetPurchase("구매", {goods, left});
    // The slider's callback and this routine both own the number, so it stays valid whichever of
    // them ends first. It begins at the slider's own starting value, so that an untouched slider
    // buys all that are left.
    const auto chosen = std::make_shared<int>(left);
    // The price function returns the number of tickets itself, as one ticket costs one unit of the
    // goods.
    popup->SetSlider({.min = 0, .max = left, .value = left}, goods, [](int tickets) { return tickets; },
                     {"{0} / {1}", Util::Commify(bought), Util::Commify(mission->countVal)});
    popup->OnSlider.Add([chosen](int tickets) { *chosen = tickets; });
    popup->ShowPanel();
    if (!co_await WaitForYes(popup)) co_return;
    // The slider goes down to 0, and then nothing is sent to the server.
    const int amount = std::min(left, *chosen);
    if (amount <= 0) co_return;
    // The extra payment step runs only when the player holds too little. If it isn't completed,
    // the purchase ends before the request.
    if (Mine().info->GetOwnedGoods(goods) < amount &&
        !co_await ConsumingGoodsPopupController::WaitForPayment({.title = "입장권 구매",
                                                                 .text = "입장권을 구매합니다.",
                                                                 .button = "예",
                                                                 .skipStartingPopup = true},
                                                                {{goods, amount}}))
        co_return;
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/arena/payGoodsForMission",
        {{"mission_id", arenaTicketMission}, {"goods", ToInt(goods)}, {"amount", amount}});
    if (!ArenaUtil::CheckHttpResponse(reply)) co_return;
    engine::SoundManager::PlaySE(SoundsLib::GetAudioClip("SE/SE_Money"));
    // The reply can name two costs, gold under its own key and the mission's goods under the
    // other. Each is tracked separately, and a missing key reads as 0 and is skipped.
    for (const auto& [key, type] : {std::pair("costGold", GoodsType::Gold), {"cost", goods}})
        if (const int cost = reply.body().Get(key, 0); cost > 0)
            PluginManager::TrackCommodity(type, "무장전 입장권 구입", cost, true);
}

// ---- In a run

void PanelArenaLobby::Describe(engine::ComponentClass& type) {
    type.Operation("OnDeckSettingButton", &PanelArenaLobby::OnDeckSettingButton);
    type.Operation("OnGoBattleButton", &PanelArenaLobby::OnGoBattleButton);
    type.Operation("OnGiveUpButton", &PanelArenaLobby::OnGiveUpButton);
    type.Operation("OnShopButton", &PanelArenaLobby::OnShopButton);
    type.Operation("OnCommandButton", &PanelArenaLobby::OnCommandButton);
    type.Operation("OnMatchInfoButton", &PanelArenaLobby::OnMatchInfoButton);
    type.Operation("OnBattleInfoButton", &PanelArenaLobby::OnBattleInfoButton);
    type.Operation("OnMyInfoButton", &PanelArenaLobby::OnMyInfoButton);
    type.Operation("GotoWorldMap", &PanelArenaLobby::GotoWorldMap);
}

void PanelArenaLobby::Show() {
    auto* const panel = FindPanel<PanelArenaLobby>("PanelArenaLobby");
    if (!panel) return;
    // Levels and heroes are kept in separate stores, so the panel follows both. The callback only
    // sets m_isOld, and the redraw waits for OnLateUpdate.
    Mine().userArenas->deserializeCallback.Add({panel, &PanelArenaLobby::OnDeserializeArena});
    Mine().userArenaUnits->deserializeCallback.Add({panel, &PanelArenaLobby::OnDeserializeArena});
    // These flags belong to a single visit. They are reset before StartLeadOn, which does nothing
    // while m_hasEnded is set.
    panel->m_hasEnded = panel->m_hasOpened = false;
    panel->ShowPanel();
    TutorialUtil::RunTutorialCheckingScript(TutorialUtil::TutorialType::Arena);
    panel->StartLeadOn();
}
void PanelArenaLobby::ShowPanel() {
    PlayMusic("BGM/Track10");
    TheBattle().SetBattleMode(EnumData::BattleMode::Arena);
    setVisible(true);
    UpdateUI();
}
void PanelArenaLobby::OnLateUpdate() {
    // Any number of changes since the last late update lead to one redraw. The mark is cleared
    // before the redraw, so a change that arrives during it is handled the next time.
    if (!std::exchange(m_isOld, false)) return;
    UpdateUI();
    const auto run = Mine().userArenas->GetCurrentArenaInfo();
    if (run && run->state != ArenaState::Open) StartLeadOn();  // the server has closed the run meanwhile
}
void PanelArenaLobby::ClosePanel() {
    Mine().userArenas->deserializeCallback.Remove({this, &PanelArenaLobby::OnDeserializeArena});
    Mine().userArenaUnits->deserializeCallback.Remove({this, &PanelArenaLobby::OnDeserializeArena});
    // LeadOn may still be waiting for a popup or a reply. Without the stop it would go on and open
    // its next popup over a closed panel.
    m_course.Stop();
    setVisible(false);
}

void PanelArenaLobby::StartLeadOn() {
    // Can be called at any time: a second call while LeadOn runs is ignored, and so is each call
    // after the result was shown, until Show resets the flag.
    if (!m_hasEnded && !m_course.IsRunning()) m_course = StartRoutine(LeadOn());
}

engine::Routine PanelArenaLobby::LeadOn() {
    // The end of the run is tested first, since an ended run goes straight to its result and its
    // open choices are passed over.
    const ArenaUtil::RunEnd end = co_await ArenaUtil::CheckEndArena();
    if (end == ArenaUtil::RunEnd::closedByAdmin) {
        const engine::Ref notice = PanelPopup1BtnConfirm::ShowPopup(
            "알림",
            "업데이트 전 마지막으로 진행한 무장전이 자동으로 종료되었습니다. 자세한 사항은 공식 카페의 "
            "공지사항을 확인해 주세요.");
        co_await engine::Until([notice] { return !notice; });
        // The player's confirmation is reported before the result is shown. If the request fails,
        // m_hasEnded stays false, so the next StartLeadOn can begin again.
        const Reply reply = co_await HttpRequest::SendAndWait(
            "/arena/giveUp", {{"state", ToInt(ArenaState::ConfirmClosedByUser)}});
        if (!ArenaUtil::CheckHttpResponse(reply)) co_return;
    }
    if (end != ArenaUtil::RunEnd::none) {
        // Set before the popup opens, because this routine ends right after it. Otherwise data
        // that changes behind the result would start LeadOn again and show the result twice.
        m_hasEnded = true;
        PopupArenaResult::Show({this, &PanelArenaLobby::GotoIntro});
        co_return;
    }
    if (ArenaUtil::CheckNeedDecideScenario()) {
        const engine::Ref chooser = PopupArenaScenario::Show();
        // Only the closing of the popup is awaited, not a choice. AskAndFight therefore tests
        // again for open choices before a battle.
        co_await engine::Until([chooser] { return !chooser; });
    }
    UpdateUI();
    if (ArenaUtil::CheckNeedDecideSupply()) {
        const engine::Ref supply = PopupArenaSupply::Show();
        co_await engine::Until([supply] { return !supply; });
    }
    UpdateUI();
    StartOpenEffect();
}

// Enlarges the enemies and the deck to their full size, once for each visit.
void PanelArenaLobby::StartOpenEffect() {
    // LeadOn can run several times in one visit, for example when the battle button finds an open
    // choice. The flag limits the effect to the first time.
    if (std::exchange(m_hasOpened, true)) return;
    for (const char* const party : {"Enemies", "Deck"})
        if (engine::Object* const block = object().Find(party)) {
            block->SetLocalScale({0.85f, 0.85f});
            engine::Tween::ScaleTo(*block, {1, 1}, {.time = 0.3f, .easeType = engine::EaseType::easeOutQuad});
        }
}

void PanelArenaLobby::UpdateUI() {
    const auto run = Mine().userArenas->GetCurrentArenaInfo();
    if (!run) return;
    // The level is kept between 1 and the highest one: with 10 levels, a curLevel of 0 is shown as
    // 1 and one of 11 as 10.
    const int shown = std::max(1, std::min(run->curLevel, UserArenaLevels::maxLevel()));
    const auto& level = (*Mine().userArenaLevels)[shown];
    m_pdArenaLevel = Rows<ArenaLevel>().First(&ArenaLevel::level, shown);
    m_pdStage = level ? level->GetStagePd() : nullptr;
    // UpdateMyDeckUI reads both rows without testing them, so it may be called only after this
    // point.
    if (!m_pdArenaLevel || !m_pdStage) return;
    // More than drawing happens here: the shared battle data, the enemies and the heroes' level
    // are set for the shown level too, so they follow each redraw.
    TheBattle().defaultUnitCustomLevel = m_pdArenaLevel->unitLevel;
    ArenaUtil::SetEnemyNpcUnits(*level);
    ArenaUtil::SetOwnUnitLevel(m_pdArenaLevel->unitLevel);

    const BattleMap* const map = Rows<BattleMap>()[m_pdStage->battleMap];
    Util::SetUILabel(object().Find("Stage/Name"), m_pdArenaLevel->name);
    Util::SetUILabel(object().Find("Stage/Map"), map ? map->mapTitle : Text());
    Util::SetUITexture(object().Find("Stage/Picture"),
                       SpritesLib::GetArenaBattleMapThumbnail(m_pdStage->battleMapImage));
    Util::SetUILabel(object().Find("Stage/Progress"), {"{0}/{1}", shown, UserArenaLevels::maxLevel()});
    ArenaUtil::SetWeatherUI(object().Find("Stage/Weathers"), *m_pdStage);
    std::vector<int> enemies;
    for (const ArenaUnitEntry& entry : level->npcGroup) enemies.push_back(entry.unitId);
    engine::Object* const faces = object().Find("Enemies/Faces");
    ArenaUtil::ShowFaces(faces, enemies, true);
    const ArenaNPCFormation* const formation = level->GetNpcFormationPd();
    // Faces, enemies and settings share one index, so the loop below must end at the shortest of
    // the three. With 5 faces, 5 enemies and 4 settings, only the first 4 faces get a click;
    // without a formation none does.
    const int enemyCount =
        formation ? std::min(formation->npcSetting.size(), static_cast<int>(enemies.size())) : 0;
    // The enemy's entry is copied into the click, so that a later tap doesn't depend on the group
    // that was current during this redraw.
    for (int i = 0; faces && i < std::min(faces->childCount(), enemyCount); ++i)
        Util::ReplaceButtonClick(
            faces->Child(i), [enemy = level->npcGroup[static_cast<std::size_t>(i)],
                              setting = Rows<ArenaNPCSetting>()[formation->npcSetting[i]],
                              row = m_pdArenaLevel] { ArenaUtil::ShowNpcUnitInfo(enemy, setting, *row); });
    ArenaUtil::SetGlobalPassiveUI(object().Find("Enemies/Passives"), *m_pdStage);
    ArenaUtil::UpdateRewardTimeBoxUI(object().Find("Box"), m_pdArenaLevel->rewardClear);
    Util::SetUILabel(object().Find("Coin/Count"), Util::Commify(run->coin));
    UpdateMyDeckUI();
    UpdateShopButton();
}

void PanelArenaLobby::UpdateShopButton() const {
    engine::Object* const button = object().Find("BtnShop");
    const auto run = Mine().userArenas->GetCurrentArenaInfo();
    const bool isOpen = run && run->IsOpenShop();
    // UpdateUI calls this at each redraw. Comparing with the button's present state lets the
    // message appear only when the shop changes from closed to open.
    if (!button || button->IsActiveSelf() == isOpen) return;
    button->SetActive(isOpen);
    if (isOpen) PanelPopupCenterText::Show("호송 마차가 출현했습니다.", 2);
}
void PanelArenaLobby::OnShopButton() { PopupArenaShop::Show(); }
void PanelArenaLobby::OnCommandButton() { PopupArenaUnitsInfo::Show(false); }
void PanelArenaLobby::OnMatchInfoButton() {
    PopupArenaStageInfo::Show(PopupArenaStageInfo::TabType::Current);
}

void PanelArenaLobby::OnBattleInfoButton() { PopupCompetitionBattleInfo::Show(EnumData::BattleMode::Arena); }
void PanelArenaLobby::OnMyInfoButton() { PopupUserInfo::Show(Mine().info->uid, PopupUserInfo::Tab::Arena); }

// The state of a mission that depends on the chosen heroes; other missions are decided in battle.
static MISSION_STATUS GetMissionState(const Mission& mission, const Heroes& heroes, int cost) {
    const auto wears = [&](std::uint64_t srl) {
        const auto& treasure = (*Mine().userArenaTreasures)[srl];
        const Item* const item = treasure ? Rows<Item>()[treasure->treasureId] : nullptr;
        // A srl without a treasure, or a treasure without a row, counts as not worn.
        return item && item->itemType == mission.treasureType;
    };
    const auto told = [](bool isMet) { return isMet ? MISSION_STATUS::Success : MISSION_STATUS::Fail; };
    using enum EnumData::BattleMissionType;
    switch (EnumData::BattleMissionType{mission.mission}) {
        case LessCost:
            // The limit itself is too much: with a count of 100, a cost of 99 succeeds and 100
            // fails.
            return told(cost < mission.count);
        case ExcludeJob:
            // With no heroes none_of is true, so an empty deck shows this mission and the next one
            // as met. A hero without a row can't break the rule either.
            return told(std::ranges::none_of(heroes, [&](const auto& hero) {
                const Unit* const row = Rows<Unit>()[hero->unitId];
                return row && row->jobType == mission.jobType;
            }));
        case NoTreasureItemType:
            return told(std::ranges::none_of(heroes, [&](const auto& hero) {
                return wears(hero->weapon) || wears(hero->armor) || wears(hero->kit);
            }));
        default:
            return MISSION_STATUS::None;
    }
}

// Whether a hero of the run has room for an effect or a treasure that nobody uses.
static bool HasIdleThings() {
    const MyUserData& mine = Mine();
    const ArenaOwnData& owned = ArenaOwnData::instance();
    // Searched once in advance, as this answer is the same for all heroes: an effect is idle if it
    // isn't deleted, belongs to no unit and isn't equipped.
    const bool hasPassive = std::ranges::any_of(*mine.userArenaPassives, [&](const auto& passive) {
        return !passive->deleted && passive->ownerUnit == 0 &&
               !mine.userArenaUnits->IsEquippedPassive(passive->srl);
    });
    const auto hasTreasure = [&](const UserUnit& hero, EnumData::ItemSlotType slot) {
        return std::ranges::any_of(owned.GetInventoryItems(slot, &hero, true), [&](std::uint64_t srl) {
            // A treasure that this hero can't use doesn't count, even if it lies unused.
            return Util::IsAvailableItemWithItemId(hero, (*owned.items)[srl]->id);
        });
    };
    return std::ranges::any_of(*mine.userArenaUnits, [&](const auto& unit) {
        if (unit->deleted) return false;
        // The run's own record tells which slots are empty, but the search for treasures needs the
        // matching UserUnit. Without one, only the effects are considered for this hero.
        const auto& hero = (*owned.units)[mine.userArenaUnits->Srl2UnitSrl(unit->srl)];
        using enum EnumData::ItemSlotType;
        // The inventory is searched only for slots that hold 0, that is, no treasure. The tests
        // stop at the first hit.
        return (hasPassive && unit->HasPassive(0)) ||
               (hero && ((unit->weapon == 0 && hasTreasure(*hero, WEAPON_TREASURE)) ||
                         (unit->armor == 0 && hasTreasure(*hero, ARMOR_TREASURE)) ||
                         (unit->kit == 0 && hasTreasure(*hero, KIT_TREASURE))));
    });
}

void PanelArenaLobby::UpdateMyDeckUI() const {
    Util::SetObjectVisible(object().Find("BtnUnits/newtag"), HasIdleThings());
    const auto group = Mine().userArenas->GetCurrentUnitGroup();
    Heroes heroes;
    std::vector<int> ids;
    int cost = 0;
    // Without a group the loop runs over an empty list, and the deck is drawn with no faces and a
    // cost of 0. A srl without a hero is skipped for the faces, the cost and the missions alike.
    for (const std::uint64_t srl : group ? group->unitList : std::vector<std::uint64_t>())
        if (const auto& hero = (*Mine().userArenaUnits)[srl]) {
            heroes.push_back(hero);
            ids.push_back(hero->unitId);
            if (const Unit* const row = Rows<Unit>()[hero->unitId])
                cost += Util::GetArenaUnitCost(*row, m_pdArenaLevel->unitLevel);
        }
    ArenaUtil::ShowFaces(object().Find("Deck/Faces"), ids);
    Util::SetUILabel(object().Find("Deck/Cost"), {"{0}", cost});
    std::vector<MissionInfoUI::Line> missions;
    // The missions are judged from the complete list of heroes and their total cost, so this has
    // to follow the loop above.
    for (const int id : m_pdStage->mission)
        if (const Mission* const mission = Rows<Mission>()[id])
            missions.push_back({id, GetMissionState(*mission, heroes, cost)});
    if (auto* const list = object().GetInChildren<MissionInfoUI>(true)) list->SetMissions(missions);
}

// The battle with the run's heroes. With prepareBattleMap they get no place yet, because the player places
// them on the map.
ComingBattle PanelArenaLobby::NextBattle(bool prepareBattleMap) const {
    ComingBattle battle{.mode = EnumData::BattleMode::Arena,
                        .battlemapID = m_pdStage->battleMap,
                        .arenaStageId = m_pdStage->id};
    for (int i = 0; i < ClientConst::ArenaBattleUnitNum; ++i) battle.spawnInfos[i] = {.bfIndex = i};
    const auto group = Mine().userArenas->GetCurrentUnitGroup();
    // Heroes to be placed by the player get keys counted down from INT_MAX; otherwise the keys
    // count up from 0. If the second of three heroes isn't found, the keys are INT_MAX and INT_MAX
    // - 2 in the first case, but 0 and 1 without a gap in the second, because the size grows only
    // with heroes that were added.
    for (int i = 0;
         group && i < static_cast<int>(group->unitList.size()) && i < ClientConst::ArenaBattleUnitNum; ++i)
        if (const auto& unit = (*Mine().userArenaUnits)[group->unitList[static_cast<std::size_t>(i)]])
            battle.pickedUnitSrls[prepareBattleMap ? INT_MAX - i
                                                   : static_cast<int>(battle.pickedUnitSrls.size())] = {
                .srl = unit->srl, .unitID = unit->unitId, .order = -1};
    ArenaUtil::SetOwnUnitLevel(m_pdArenaLevel->unitLevel);  // the heroes' level was lost with the last battle
    return battle;
}

void PanelArenaLobby::OnDeckSettingButton() {
    // The stage is null until UpdateUI has found the level's data, and NextBattle reads it
    // directly.
    if (!m_pdStage) return;
    BattleDeck::ShowInPlaceOf(*this, NextBattle(false));
}

void PanelArenaLobby::OnGoBattleButton() { StartRoutine(AskAndFight()); }

engine::Routine PanelArenaLobby::AskAndFight() {
    if (!m_pdStage) {
        PanelPopup1BtnConfirm::ShowPopup("알림", "데이터 오류 (Stage).");
        co_return;
    }
    if (ArenaUtil::CheckNeedDecideSupply() || ArenaUtil::CheckNeedDecideScenario()) {
        // The open choice is shown instead of the battle. The player has to press the button again
        // afterwards.
        StartLeadOn();
        co_return;
    }
    ComingBattle battle = NextBattle(true);
    // The map holds only heroes that were found, so a srl in the group without a hero also makes
    // the number too small.
    if (battle.pickedUnitSrls.size() != ClientConst::ArenaBattleUnitNum) {
        PanelPopup1BtnConfirm::ShowPopup(
            "알림", {"출진을 위해 최소 {0} 부대 이상 편성해야 합니다.", ClientConst::ArenaBattleUnitNum});
        co_return;
    }
    if (!co_await PopupQuestion::Ask({.title = "무장전 입장", .text = "무장전을 시작합니다.", .yes = "입장"}))
        co_return;
    // The battle is handed over before the scene is loaded, because the local one ends with this
    // routine.
    TheBattle().Prepare(std::move(battle));
    ZorvikLoadIndicator::instance().LoadScene("BattleMap", false);
}

void PanelArenaLobby::OnGiveUpButton() { StartRoutine(AskAndGiveUp()); }

engine::Routine PanelArenaLobby::AskAndGiveUp() {
    // Two questions guard a step that costs the ticket. The second is asked only after a yes to
    // the first, and a no to either leaves the run as it is.
    if (!co_await PopupQuestion::Ask(
            {.title = "무장전 종료",
             .text = "무장전 진행을 종료하고, 마지막으로 승리한 경기의 보상을 지급받습니다."}) ||
        !co_await PopupQuestion::Ask(
            {.title = "무장전 종료", .text = "정말로 종료하시겠습니까?\n소모된 입장권은 반환되지 않습니다."}))
        co_return;
    const Reply reply =
        co_await HttpRequest::SendAndWait("/arena/giveUp", {{"state", ToInt(ArenaState::GiveUp)}});
    // The result isn't opened here: LeadOn looks for the end of the run and shows it in the same
    // way as for other endings.
    if (ArenaUtil::CheckHttpResponse(reply)) StartLeadOn();
}

void PanelArenaLobby::GotoIntro() {
    // Closing first removes the callbacks and stops LeadOn, so that nothing of the finished run
    // redraws or opens behind the intro.
    ClosePanel();
    PanelArenaIntroLobby::Show();
}
