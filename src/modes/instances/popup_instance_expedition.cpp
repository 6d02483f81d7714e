/*
 * Runs the popup for an expedition of heroes, whose state is read from the player's record at each
 * step and never kept in the popup. Confirm takes one of three paths by that state: Send opens the
 * deck to choose heroes, Cancel asks and then calls them back, Collect fetches the spoils. Cancel
 * passes on to Collect when the heroes turn out to be home already. The handle m_request covers
 * the two paths that wait for the server, so they can't overlap. After either of them the hall, if
 * it is the current scene, asks again which instances are open.
 */
#include "modes/instances/popup_instance_expedition.h"

#include "battle/deck/battle_deck.h"
#include "core/central_timer.h"
#include "core/enums/missions.h"
#include "core/looks/prefabs_lib.h"
#include "core/texts/time_texts.h"
#include "data/tables/instances.h"
#include "data/tables/towns.h"
#include "modes/instances/panel_instance_lobby.h"
#include "modes/pedlar_state_manager.h"
#include "net/http_request.h"
#include "net/server_time.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_achievements.h"
#include "player/missions/user_common_missions.h"
#include "player/missions/user_instance_expedition.h"
#include "player/missions/user_instances.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "player/user_info.h"
#include "ui/celebrations/rank_up_effect.h"
#include "ui/construction.h"
#include "ui/popups/auto_clear_indicator.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_get_reward.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/hero_figure.h"
#include "world/map/world_map_control_flow.h"

COMPONENT(PopupInstanceExpedition)

using EnumData::ExpeditionStateType;

// The pointer is followed without a test, so the player's data must be loaded before this popup
// opens.
static const UserInstanceExpedition& Expedition() { return *Mine().instanceExpedition; }

void PopupInstanceExpedition::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("Confirm", &PopupInstanceExpedition::Confirm);
    type.Operation("ChooseHeroes", &PopupInstanceExpedition::ChooseHeroes);
}

void PopupInstanceExpedition::Show() {
    if (auto* const popup =
            Util::InstantiateOnUIRoot<PopupInstanceExpedition>(PrefabsLib::popupInstanceExpedition()))
        popup->ShowPanel();
}
void PopupInstanceExpedition::ShowPanelImpl() {
    // The timer repeats only the texts. The figures are built by ShowHeroes, which is called here
    // and after a cancel, so that a tick doesn't create them anew.
    CentralTimer::instance().AddTimer(1, {this, &PopupInstanceExpedition::UpdateUI});
    UpdateUI();
    ShowHeroes();
}
void PopupInstanceExpedition::ShowHeroes() const {
    // In the state Enable nobody is away, so the places are hidden even if units still names the
    // last team. A hero whose id is no longer found also leaves his place hidden.
    const bool isOut = Expedition().GetExpeditionStateType() != ExpeditionStateType::Enable;
    for (std::size_t i = 0; i < Expedition().units.size(); ++i) {
        engine::Object* const place = object().Find("Heroes/" + std::to_string(i));
        const auto hero = Mine().units->GetUserUnitFromID(Expedition().units[i]);
        Util::SetObjectVisible(place, isOut && hero);
        if (!place || !isOut || !hero) continue;
        if (auto* const figure = HeroFigure::Create(LookOf(*hero), place->Find("Figure"), 150))
            figure->SetDepth(6);
        Util::SetUILabel(place->Find("Name"), {"{0}", hero->localizedName()});
        Util::SetUILabel(place->Find("LV"), {"LV {0}", hero->level()});
    }
}

void PopupInstanceExpedition::UpdateUI() {
    const auto all = Rows<Instance>().Where([](const Instance& row) {
        return EnumData::EventType{row.eventType} == EnumData::EventType::Normal;
    });
    Util::SetUILabel(object().Find("Count"),
                     {"3인장 획득 사건: {0} / {1}", Mine().instances->GetEnableExpeditionCount(),
                      static_cast<int>(all.size())});
    const ExpeditionStateType state = Expedition().GetExpeditionStateType();
    // One second is added so that the countdown doesn't reach zero while the heroes are still out:
    // 0.4 seconds left are passed on as 1.4.
    const TimeSpan left = Expedition().GetExpeditionRemainTime() + TimeSpan::FromSeconds(1);
    Util::SetUILabel(object().Find("Time"),
                     state == ExpeditionStateType::Expedition
                         ? LocalizedText("원정 완료: {0}", Util::GetRemainingTime(left, 3))
                         : LocalizedText());
    // These three cases must match the branches in Confirm, or the button would do something other
    // than it says.
    Util::SetUILabel(object().Find("BtnConfirm/Label"),
                     state == ExpeditionStateType::CompleteNotReward ? "전리품 획득"
                     : state == ExpeditionStateType::Expedition      ? "원정 중단"
                                                                     : "사건 원정 보내기");
}

void PopupInstanceExpedition::Confirm() {
    // A second tap is ignored while Cancel or Collect runs, which includes the time in which the
    // question is open.
    if (m_request.IsRunning()) return;
    // The state is read at the tap and not taken from the label, which may be older.
    const ExpeditionStateType state = Expedition().GetExpeditionStateType();
    if (state == ExpeditionStateType::Enable)
        Send();
    else
        m_request = StartRoutine(state == ExpeditionStateType::Expedition ? Cancel() : Collect());
}

// Called by a tap on an empty place.
void PopupInstanceExpedition::ChooseHeroes() {
    // While heroes are out or wait with their spoils, a tap on a place does nothing.
    if (Expedition().GetExpeditionStateType() == ExpeditionStateType::Enable) Send();
}

void PopupInstanceExpedition::Send() {
    // With nothing to clear the popup stays open under the message; otherwise it closes before the
    // deck is begun, and stays closed even if there is no deck.
    if (Mine().instances->GetEnableExpeditionCount() == 0)
        return PanelPopupCenterText::Show("원정 가능한 사건이 없습니다.", 1);
    ClosePanel();
    BattleDeck* const deck = BattleDeck::Begin({.mode = EnumData::BattleMode::InstanceExpeditionDeck});
    if (!deck) return;
    deck->ShowPanel();
    deck->InitOnInstanceExpedition();
}

static void RefreshHall() {
    if (PanelInstanceLobby* const lobby = PanelInstanceLobby::instance()) lobby->Check();
}

engine::Routine PopupInstanceExpedition::Cancel() {
    // The state is tested again after the answer, since time runs on while the player thinks. If
    // the heroes are back by then, no request is sent.
    auto* const question = PanelPopup2Buttons::CreateInstance();
    if (!question) co_return;
    question->SetTitle("알림");
    question->SetLabel1("소모된 군량은 반환되지 않습니다.\n정말로 원정을 중단하시겠습니까?");
    question->SetYes("원정 중단");
    question->ShowPanel();
    if (!co_await WaitForYes(question)) co_return;
    // The heroes may come home while the question is open.
    const auto areBack = [] {
        return Expedition().GetExpeditionStateType() == ExpeditionStateType::CompleteNotReward;
    };
    // An unsent reply must count as unsuccessful, for two cases share the branch below: the heroes
    // were home before the request, or came home while it was under way and the server refused it.
    // A failure with the heroes still out ends the routine and changes nothing.
    Reply reply;
    if (!areBack()) reply = co_await HttpRequest::SendAndWait("/instance/onCancelInstanceExpedition", {});
    if (!reply.success() && areBack()) {
        PanelPopupCenterText::Show("사건 원정이 완료되었습니다.", 1);
        // Collect is awaited inside this routine, so m_request keeps running and Confirm stays
        // blocked until the spoils are in.
        co_await Collect();
    }
    if (!reply.success()) co_return;
    PanelPopupCenterText::Show("사건 원정이 중단되었습니다.", 1);
    RefreshHall();
    UpdateUI();
    ShowHeroes();
}

// Level-ups by the spoils are shown, and the pedlar, who can appear after instances were cleared.
static engine::Routine ShowLevelUps(int levelBefore) {
    if (Mine().info->level() > levelBefore) RankUpEffect::ShowRankUpEffect();
    // This is awaited even if no level was gained, so isCompleted must hold when no effect was
    // started.
    co_await engine::Until(RankUpEffect::isCompleted);
    co_await PedlarStateManager::CheckPedlarFocibly();
    // The check just awaited has set this flag anew, so it must be read after it.
    if (!PedlarStateManager::newPedlarInstanceOpened) co_return;
    if (PanelInstanceLobby* const lobby = PanelInstanceLobby::instance())
        lobby->ChangeTab(EnumData::EventType::Limited);
    // IsShopOpen wants a limit later than now, so this closes the shop at once.
    PedlarStateManager::packManShopLimit = ServerTime::Now();
    co_await PedlarStateManager::ShowPedlarInstanceFoundEffect();
}

// Collects the spoils province by province, as the server tells how long each takes.
engine::Routine PopupInstanceExpedition::Collect() {
    // Both lists are filled before the first request, so the loop doesn't depend on the record
    // staying as it is. Instances in provinces 3, 3, 5, 3 give four rows in sent and the states 3,
    // 5. Ids without a row in the table are dropped.
    std::vector<const Instance*> sent;
    std::vector<int> states;  // provinces in the order in which the heroes went there
    for (const int id : Expedition().Instances)
        if (const Instance* const row = Rows<Instance>()[id]) {
            sent.push_back(row);
            if (std::ranges::find(states, row->state) == states.end()) states.push_back(row->state);
        }
    const auto nameOf = [](int stateId) {
        const State* const state = Rows<State>()[stateId];
        return state ? std::string_view(state->name) : "";
    };
    // Taken before the first request, since the spoils may raise the level and ShowLevelUps
    // compares with the old one.
    const int levelBefore = Mine().info->level();
    std::vector<RewardInfo> rewards;
    bool isBonus = false;
    int cleared = 0;
    std::optional<AutoClearIndicator> progress;
    for (const int state : states) {
        if (progress)
            progress->UpdateState(nameOf(state));
        else
            progress.emplace(AutoClearIndicator::Work::Expedition, nameOf(state),
                             static_cast<int>(states.size()));
        const Reply reply = co_await HttpRequest::SendAndWait(
            "/instance/onEndInstanceExpedition", {{"state", state}}, {.showNetworkIndicator = false});
        // A failure ends the loop but keeps what earlier provinces gave. In the example above, if
        // 3 succeeds and 5 fails, cleared is 3 and those rewards are still shown.
        if (!reply.success() || reply.body().Get("noInstance", false)) break;
        isBonus = reply.body().Get("isBonus", false);
        std::ranges::copy(RewardInfo::Deserialize(reply.body().Object("rewardSet")),
                          std::back_inserter(rewards));
        cleared += static_cast<int>(std::ranges::count(sent, state, &Instance::state));
        // The wait lies between provinces, so there is none after the last.
        if (state != states.back()) co_await engine::RealSeconds(reply.body().Get("waitTime", 0.0f));
    }
    progress.reset();
    // If the first request already failed, the popup stays open and the player can press the
    // button again.
    if (cleared == 0) co_return;
    const MyUserData& mine = Mine();
    mine.achievements->OnUpdateAchievement(EnumData::AchievementCheckType::VICTORY_INSTANCE_BATTLE, 0,
                                           cleared);
    mine.commonMissions->OnUpdateCommonMission(EnumData::CommonMissionCheckType::VICTORY_INSTANCE_BATTLE, 0,
                                               cleared);
    CommonMissionsDistribution::CheckMissions();
    // The callback holds the level by value and runs its routine on the world map's control flow,
    // because this popup closes below and can't carry it.
    PopupAutoClearInstanceReward::Show(
        RewardInfo::DistinctRewards(rewards), "원정 완료", isBonus,
        [levelBefore] { WorldMapControlFlow::instance().StartRoutine(ShowLevelUps(levelBefore)); });
    RefreshHall();
    ClosePanel();
}
