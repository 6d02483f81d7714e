// Uses of a deck: its heroes are sent into battle, defend a town, or represent the player.

#include "battle/deck/battle_deck.h"
#include "battle/deck/battle_deck_left_box.h"
#include "battle/deck/deck_formation.h"
#include "battle/deck/deck_rules.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/loaded_scene_check_util.h"
#include "core/texts/time_texts.h"
#include "core/tutorial_util.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/relations.h"
#include "data/tables/thousand_battles.h"
#include "data/tables/towns.h"
#include "guild/siege/guild_siege_war.h"
#include "guild/siege/guild_siege_war_flow_controller.h"
#include "guild/siege/guild_siege_war_manager.h"
#include "guildwar/lobby/barracks.h"
#include "heroes/growth/panel_popup_grow_up.h"
#include "modes/instances/popup_instance_expedition.h"
#include "modes/raids/raid_manager.h"
#include "modes/thousand_battle/thousand_battle_manager.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "net/server_time.h"
#include "player/land/user_defense_decks.h"
#include "player/land/user_towns.h"
#include "player/missions/user_instance_expedition.h"
#include "player/my_user_data.h"
#include "player/units/user_unit_groups.h"
#include "player/units/user_units.h"
#include "player/user_info.h"
#include "player/user_options.h"
#include "pvp/annihilation/annihilation_war_decks.h"
#include "pvp/arena/arena_util.h"
#include "pvp/competition/competition_manager.h"
#include "script/event_scenario.h"
#include "ui/application_popups.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/stock_messages.h"
#include "world/map/world_map_control_flow.h"

using EnumData::BattleMode;
using EnumData::GoodsType;
using Answer = engine::RoutineOf<bool>;

// Counts the places that have a hero, since the picks are kept by place. The checks on how many
// heroes go compare against this number.
static int PickedCount() { return static_cast<int>(TheBattle().pickedUnitSrls.size()); }
static void GoToWorldMap() { ZorvikLoadIndicator::instance().LoadScene("WorldMap"); }

// Shows the question at once and hands the popup back, so that the caller can pass it to
// WaitForYes and go on once the player has answered. The result is null when no popup could be
// created.
static engine::Ref<PanelPopup2Buttons> Ask(const char* title, const char* question) {
    auto* const popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) return nullptr;
    popup->SetTitle(title);
    popup->SetLabel4(question);
    popup->SetYes("확인");
    popup->SetCancel("취소");
    popup->ShowPanel();
    return popup;
}

// ---- Whether the heroes can go

// A story can need certain heroes: the player is told who is missing.
static bool CheckForcedUnits() {
    // The mode is looked at first, so outside these three modes the check passes without the list
    // of absent heroes being built.
    if (!TheBattle().IsInMode({BattleMode::Scenario, BattleMode::Instance, BattleMode::Relation}) ||
        TheBattle().GetAbsentUnits().empty())
        return true;
    PanelPopupNotUnitPossision::Show(TheBattle().GetAbsentUnitNames());
    return false;
}

// The functions named Why... share one convention: they return the objection as a text for the
// player, or an empty text when there is none. Callers hand the result to IsAllowed and stop when
// that returns false.
static LocalizedText WhyNobodyGoes() { return PickedCount() > 0 ? "" : "유닛을 선택하십시오"; }

// One tired hero is enough to hold back the whole deck. With nobody picked there is nobody tired,
// so the empty deck has to be caught by WhyNobodyGoes.
static LocalizedText WhyTooTired() {
    const auto units = TheBattle().GetPickedUserUnits();
    const bool isAnyTired =
        std::ranges::any_of(units, [](const UserUnit* unit) { return DeckRules::IsTooTired(*unit); });
    return isAnyTired ? "선택 부대 중 기력이 부족한 부대가 존재합니다.\n기력 회복 후 다시 시도해주세요." : "";
}

static bool CheckNeedMoreUnit() {
    using enum BattleMode;
    if (TheBattle().IsInMode({Scenario, Tutorial, Relation})) return true;
    // The least number is 2 unless the mode brings its own. In a thousand battle without a current
    // stage the 2 remains; with one, the stage decides, but at least one hero must go: a stage
    // with minUnits 0 needs 1, a stage with 4 refuses 3 picks and names 4 in the popup.
    int least = TheBattle().isInstanceExpeditionMode() ? ClientConst::InstanceExpeditionUnitCount : 2;
    if (TheBattle().isThousandBattleMode())
        if (const auto* const stage = RideOfThousand().currentStage()) least = std::max(1, stage->minUnits);
    if (PickedCount() >= least) return true;
    PanelPopup1BtnConfirm::ShowPopup("확인(알림)", {"최소 {0}부대 이상 출진해야 합니다.", least});
    return false;
}

// Why no hero would be left to become mayor of the town that is won; empty when there is one.
static LocalizedText WhyNoMayor() {
    const MyUserData& mine = Mine();
    // Looks through all heroes the player owns, not just the picked ones. A hero counts as free
    // when no town has it as mayor and it isn't the king.
    const bool isAnyFree = mine.units->Any([&](const UserUnit& unit) {
        return !mine.towns->GetTownWithMayorUnit(unit.id) && !mine.info->IsKing(unit.id);
    });
    // A missing mayor matters in a siege alone, so in other modes the result is empty whatever the
    // search found.
    return !TheBattle().isSiegeMode() || isAnyFree
               ? ""
               : "보유 장수 중에 태수가 아닌 장수가 1명 이상 있는 경우에만 출진할 "
                 "수 있습니다.\n"
                 "계보에서 장수를 추가 등용한 후 다시 시도해주세요.";
}

static LocalizedText WhyTooExpensive() {
    // The limit itself is still allowed: with a maximum of 20, picks that cost 20 may go and picks
    // that cost 21 may not. Modes without a budget and the tutorial skip the comparison.
    const bool isWithin = !DeckRules::HasBudget() || Util::IsTutorialMode() ||
                          TheBattle().GetPickedUnitCosts() <= Mine().maxUnitCost();
    return isWithin ? "" : "출진 Cost가 부족합니다.";
}

// Asks whether to leave places empty although there are heroes for them whom no mission keeps at home.
Answer BattleDeck::CheckSquadIsFull() const {
    const int places = TheBattle().GetRemainedSlotCount();
    // This is negative when the picks already cost too much. Candidates then normally don't fit
    // and no question is asked; WhyTooExpensive, which GoBattle and SetDefenceDeck call next,
    // refuses the deck.
    const int budget = Mine().maxUnitCost() - TheBattle().GetPickedUnitCosts();
    const auto candidates = places > 0 ? TheBattle().GetAutoAssignCandidates() : std::vector<UserUnit*>();
    // Each candidate is compared with the whole remaining budget, not with what the others would
    // leave. With 2 places and a budget of 5, heroes costing 3, 4 and 7 give left = 2, although 3
    // and 4 don't fit together. In a thousand battle neither cost nor missions are looked at.
    const auto left = static_cast<int>(std::ranges::count_if(candidates, [budget](const UserUnit* unit) {
        return TheBattle().isThousandBattleMode() ||
               (unit->unitConsumptionCost() <= budget && !DeckRules::WouldBreakMission(*unit));
    }));
    if (left == 0) co_return true;
    // The popup names no more heroes than there are places: 3 places and 2 fitting heroes give 2,
    // 1 place and 5 heroes give 1.
    co_return co_await WaitForYes(PanelPopupSlotAvailable::Show(std::min(places, left), [] {}));
}

Answer BattleDeck::CheckProtectMode() const {
    // The protection is over at the very moment of protectedLimitTime, since the comparison is
    // strict.
    const bool isProtected = ServerTime::Now() < Mine().info->protectedLimitTime;
    if (!TheBattle().isSiegeMode() || !isProtected) co_return true;
    co_return co_await WaitForYes(Ask("출진 확인", "승리하면 자동방어가 해제됩니다. 정말 출진하시겠습니까?"));
}

// A guild's siege costs nothing, but can't go on after the game was closed.
static Answer CheckGuildSiege() {
    if (!TheBattle().isGuildSiegeWarMode()) co_return true;
    co_return co_await WaitForYes(
        Ask("출진 확인", "전투 도중에 게임을 종료하면 패배로 처리됩니다.\n출진하시겠습니까?"));
}

// ---- The main button

void BattleDeck::Confirm() {
    // The routines below wait for popups and for the server while the panel can still be open. A
    // second press in that time is ignored, so that one deck isn't sent twice.
    if (m_sortie.IsRunning()) return;
    // The kind of panel goes before the battle mode: choosing a hero or setting the
    // representatives doesn't depend on the mode that is stored in TheBattle().
    switch (m_type) {
        case Type::UnitSelect:
            return ChooseUnit();
        case Type::RepresentDeck:
            m_sortie = StartRoutine(SetRepresentDeck());
            return;
        default:
            break;
    }
    switch (TheBattle().battleMode()) {
        using enum BattleMode;
        case DefenseDeck:
            m_sortie = StartRoutine(SetDefenceDeck());
            break;
        case AnnihilationWar:
            m_sortie = StartRoutine(SetWarDeck());
            break;
        case Arena:
            m_sortie = StartRoutine(SetArenaDeck());
            break;
        case Competition_Annihilation:
        case Competition_Brawl:
            // Both kinds of competition share this button; IsMatchFormation() decides between
            // arranging the heroes for the match and storing the deck they are taken from.
            m_sortie = StartRoutine(IsMatchFormation() ? SetMatchFormation() : SetCompetitionDeck());
            break;
        case GuildWar:
            // The barracks take the picks over directly, with no routine to wait for, so the panel
            // can close right after.
            GuildWarBarracks::instance().TakePicks();
            ClosePanel();
            break;
        case BattleFieldDefenseDeck:
        case GuildSiegeWarDefenceDeck:  // these decks are arranged on the map
            break;
        default:
            // Modes without a case of their own end up here, so a new mode goes into battle, or
            // into the guild's deck, unless it is given a case above.
            m_sortie = StartRoutine(IsForGuild() ? SetGuildDeck() : GoBattle());
    }
}

engine::Routine BattleDeck::GoBattle() {
    // The conditions run from left to right and the first refusal ends the routine, so later
    // questions aren't asked. Pay comes last because it sends the march to the server: whoever is
    // stopped earlier has paid nothing. CheckSquadIsFull precedes the check of the cost, so the
    // player can go back and add heroes first.
    if (!CheckForcedUnits() || !IsAllowed(WhyNobodyGoes()) || !IsAllowed(WhyTooTired()) ||
        !CheckNeedMoreUnit() || !IsAllowed(WhyNoMayor()) || !co_await CheckSquadIsFull() ||
        !IsAllowed(WhyTooExpensive()) || !co_await CheckProtectMode() || !co_await CheckGuildSiege() ||
        !co_await Pay())
        co_return;
    // An expedition is settled by the server's reply to Pay and has no battle to play, so its own
    // popup follows instead of a scene.
    if (TheBattle().isInstanceExpeditionMode()) {
        ClosePanel();
        PopupInstanceExpedition::Show();
    } else {
        StartBattle();
    }
}

// ---- Paying

static void TellDailyLimit() {
    // Used both when the client's own count is used up and when the server reports it. Confirming
    // leads to the world map, because this siege can't be started today.
    PanelPopup1BtnConfirm::ShowPopup(
        "알림",
        {"공성전 전투는 1일 최대 {0}회 까지만 출진 가능합니다. (매일 자정 초기화)",
         UserOptions::instance().multiBattleTryLimit},
        {.onConfirm = GoToWorldMap});
}

// The id by which the server knows the battle that is begun.
static int BattleId() {
    // Each mode keeps its id in a different place. Modes such as Siege and Raid get 0 here; what
    // they attack is named by AboutTarget instead.
    const SceneDataPipe& battle = TheBattle();
    switch (battle.battleMode()) {
        using enum BattleMode;
        case Instance:
            return WorldMapControlFlow::instance().controlInstanceId;
        case ThousandBattle:
            return RideOfThousand().currentInfo.infoId;
        case Arena:
            return battle.arenaStageId;
        case Relation:
            return battle.relationId;
        case Scenario:
            return battle.scenarioId;
        case GuildSiegeWar:
        case GuildSiegeWarSham:
            return battle.battlemapID;
        default:
            return 0;
    }
}

Answer BattleDeck::Pay() {
    const SceneDataPipe& battle = TheBattle();
    const UserOptions& options = UserOptions::instance();
    const bool isExpedition = battle.isInstanceExpeditionMode();
    // The question starts with the general text, and the steps below replace it where the mode has
    // more to say. It is shown only at the end, after the checks that can still refuse.
    PaymentQuestion question{
        .title = "출진 확인", .text = "아래의 비용을 지불하고 출진합니다.", .button = "출진"};
    if (options.multiBattleEnabled && battle.isSiegeMode()) {
        // The daily count is checked before the player is asked to pay. The server counts as well
        // and can still answer "countError", which SendPayment handles.
        if (!Mine().CheckMultiBattleCount()) {
            TellDailyLimit();
            co_return false;
        }
        question.text = {"아래의 비용을 지불하고 출진합니다.\n(공성전은 1일 최대 {0}회 출진 가능)",
                         options.multiBattleTryLimit};
    }
    if (!isExpedition && !battle.isBattleSave())
        question.text =
            battle.isRaidMode()
                ? "아래의 비용을 지불하고 출진합니다.\n(도중에 게임을 종료하면 그때까지 준 피해만 "
                  "인정됩니다.)"
                : "아래의 비용을 지불하고 출진합니다.\n(도중에 게임을 종료하면 패배로 처리됩니다.)";
    // Asked before the payment, so that a player who wants to change the equipment first can say
    // no without having paid.
    if (battle.isScenarioClassicMode() && !battle.CheckAllPickedUnitEquipmentAvailable() &&
        !co_await WaitForYes(
            Ask("확인",
                "전략 보물을 착용한 장수가 있으나, 이 모드에서는\n전략 보물이 적용되지 않습니다.\n"
                "정말 지금 상태로 출진하시겠습니까?")))
        co_return false;
    // The duration is worked out from the combined combat power of the picked heroes, so it
    // differs from deck to deck.
    if (isExpedition)
        question.text = {
            "사건 원정을 보냅니다.\n원정 완료시간:{0}",
            Util::GetRemainingTime(TimeSpan::FromSeconds(UserInstanceExpedition::CalculateExpeditionTime(
                                       battle.GetPickedUnitCombatPower())),
                                   3)};
    // An expedition is asked about even when m_needFood is 0, because the question also tells how
    // long the heroes will be away.
    const bool isFree = m_needFood == 0 && !isExpedition;  // a battle that costs nothing needs no question
    // A free battle skips the question but not SendPayment: the server has to be told of each
    // march, whatever it costs. A no in the question ends the expression before anything is sent.
    co_return (isFree || co_await ConsumingGoodsPopupController::WaitForPayment(
                             question, {{GoodsType::Food, m_needFood}})) &&
        co_await SendPayment();
}

// What is attacked, as the battle's start names it: others may be faster, or its time may be over.
static RequestArguments AboutTarget() {
    // The arguments returned here are appended to the common ones. In modes that match none of the
    // conditions the list is empty and the request stays as it is.
    if (TheBattle().isGuildSiegeWarMode()) return SiegeWar().AboutTarget();
    if (TheBattle().IsInMode({BattleMode::Raid})) return RaidManager::AboutTarget();
    if (TheBattle().isSiegeMode()) return {{"townID", ActingTownId()}};
    return {};
}
// The one place where a march is reported, shared by SendPayment and GoAgain, so that a first
// battle and a repeated one send the same arguments. It returns the reply unjudged; both callers
// interpret it themselves.
static engine::RoutineOf<Reply> RequestMarch() {
    const SceneDataPipe& battle = TheBattle();
    const bool isExpedition = battle.isInstanceExpeditionMode();
    const std::string units = battle.GetPickedUnitSrlsString();
    // Both kinds of sham battle set the same flag; the mode that is sent along still tells them
    // apart.
    const bool isSham = TheBattle().IsInMode({BattleMode::Sham, BattleMode::GuildSiegeWarSham});
    RequestArguments march{{"scenarioID", BattleId()},
                           {"mode", ToInt(battle.battleMode())},
                           {"hardMode", ToInt(battle.scenarioModeLevel)},
                           {"unitSrls", units},
                           {"isTutorial", Util::IsTutorialMode() ? "1" : "0"},
                           {"isShamMode", isSham ? "1" : "0"}};
    std::ranges::move(AboutTarget(), std::back_inserter(march));
    // An expedition has its own address and sends just its heroes and their power; the march built
    // above is used for the other battles.
    co_return isExpedition
        ? co_await HttpRequest::SendAndWait(
              "/instance/onStartInstanceExpedition",
              {{"totalCombatPower", battle.GetPickedUnitCombatPower()}, {"unitSrls", units}})
        : co_await HttpRequest::SendAndWait("/battle/payGoBattleCost", std::move(march));
}

// Shared by SendPayment, which shows it in a popup, and GoAgain, which returns it to its caller.
static LocalizedText WhyClosed() {
    return TheBattle().isInstanceMode() ? "출진 가능한 사건이 아닙니다."
                                        : "지금은 이 전투에 출진할 수 없습니다.";
}

// Returns true only when the server has accepted the march. A refusal comes in two forms: a reply
// that failed, or a successful reply whose packet carries an errorType. Both have to be checked
// before the battle may start.
Answer BattleDeck::SendPayment() {
    const Reply reply = co_await RequestMarch();
    if (!reply.success()) {
        // Confirming closes the deck, since this battle isn't open and other heroes wouldn't
        // change that.
        if (reply.errorType() == "invalid instance")
            PanelPopup1BtnConfirm::ShowPopup(
                "알림", WhyClosed(),
                {.onConfirm = {this, &BattleDeck::ClosePanel}, .depthGrade = DepthManager::Grade::Urgent5th});
        else if (TheBattle().isGuildSiegeWarMode())
            SiegeWar().CommonCallback(reply);  // tells why
        co_return false;
    }
    // A missing entry gives an empty text, which matches neither obstacle below, and the march
    // counts as accepted.
    const std::string obstacle = reply.packet().Get("errorType", "");
    if (obstacle == "MissMatch") {
        PanelPopup1BtnConfirm::ShowPopup(
            "천리행 종료", "지난 천리행이 종료되고 새로운 천리행이 곧 시작됩니다.\n전략 지도로 이동합니다.",
            {.onConfirm = GoToWorldMap});
        co_return false;
    }
    if (obstacle == "countError") {
        TellDailyLimit();
        co_return false;
    }
    // Recorded after the refusals above, so a march that didn't take place isn't counted. The
    // amount is the cost in the server's reply, not m_needFood; without such an entry it is 0.
    PluginManager::TrackCommodity(GoodsType::Food, "출진", reply.body().Get("cost", 0), true);
    co_return true;
}

// ---- Going into battle

engine::RoutineOf<LocalizedText> BattleDeck::GoAgain() {
    // Repeats the march with the heroes as they stand, without the checks and questions of
    // GoBattle. The result is empty when the battle starts and otherwise the reason why the series
    // of battles ends.
    const Reply reply = co_await RequestMarch();
    if (reply.errorType() == "invalid instance") co_return WhyClosed();
    if (!reply.success()) co_return "출진하지 못하여 위임을 종료합니다.";  // the player has been told why
    PluginManager::TrackCommodity(GoodsType::Food, "출진", reply.body().Get("cost", 0), true);
    StartBattle();
    co_return LocalizedText();
}

// Ends in one of three ways: a routine of the mode takes over, the story's script goes on, or the
// switch is left by break and the battle map is loaded directly. Call it after the server has
// accepted the march.
void BattleDeck::StartBattle() {
    const MyUserData& mine = Mine();
    using enum BattleMode;
    // A recon is treated like an instance whatever mode is stored, so it goes straight to the
    // battle map.
    switch (LoadedSceneCheckUtil::isRecon() ? Instance : TheBattle().battleMode()) {
        case Raid:
            // The raid's own routine carries on from here, so this method loads no scene for it.
            StartRoutine(RaidManager::instance().StartBattle());
            return;
        case GuildSiegeWar:
            m_sortie = StartRoutine(StartGuildSiege());
            return;
        case Siege: {
            const auto& town = (*mine.towns)[ActingTownId()];
            // On the world map there is no script that could lead into the battle.
            const bool hasScript = !EventScenario::instance().scenes().empty();
            // With a script at hand, a castle or a town that isn't found in the player's list goes
            // through the story. Another known town, or a siege without scenes, goes directly to
            // the map.
            if (hasScript && (!town || town->isCastle())) return StartScript();
            break;
        }
        case Relation: {
            const RelationList* const relation = Rows<RelationList>()[TheBattle().relationId];
            // The script is skipped only for a relation that has a row with an empty eventScript;
            // a relation without a row goes through the script too.
            if (!relation || !relation->eventScript.empty()) return StartScript();
            break;
        }
        case ThousandBattle:
        case Instance:
        case GuildSiegeWarSham:
        case WorldBoss:
            break;
        // Modes that aren't named above are led into battle by the script. A new mode that should
        // load the map directly needs a case that breaks.
        default:
            return StartScript();
    }
    ZorvikLoadIndicator::instance().LoadScene("BattleMap", false);
}
engine::Routine BattleDeck::StartGuildSiege() {
    GuildSiegeWarManager& siege = SiegeWar();
    // Cleared first, or the heroes of an earlier battle would be sent along with the present ones.
    siege.unitList.clear();
    for (const auto& [place, pick] : TheBattle().pickedUnitSrls) siege.unitList.push_back(pick.unitID);
    // The scene is loaded only if the manager reports success; otherwise the deck stays on the
    // screen.
    if (co_await siege.StartBattle()) ZorvikLoadIndicator::instance().LoadScene("BattleMap", false);
}
// The story's script goes on, and leads into the battle itself.
void BattleDeck::StartScript() {
    m_former.reset();
    ClosePanel();
    // Set before Run, so that the script already finds the battle ready when it continues.
    runningScript.battleReady = true;
    EventScenario::instance().Run();
}

// ---- Defending a town

engine::Routine BattleDeck::SetDefenceDeck() {
    // Tiredness and the least number of heroes aren't checked here, as they are in GoBattle: a
    // single hero can hold a town.
    if (!IsAllowed(WhyNobodyGoes()) || !co_await CheckSquadIsFull() || !IsAllowed(WhyTooExpensive()))
        co_return;
    const MyUserData& mine = Mine();
    const int townId = ActingTownId();
    // Looked up after the player's answer, so the test below sees the town as it is then and not
    // as it was before the question.
    const auto town = (*mine.towns)[townId];
    if (!town || !town->isCastle()) {
        const Town* const row = Rows<Town>()[townId];
        // On the world map it is enough to close the deck; elsewhere confirming has to load the
        // map first. The text announces the move only in the second case.
        const bool isWorldMap = LoadedSceneCheckUtil::isWorldMap();
        PanelPopup1BtnConfirm::ShowPopup(
            "장수 배치 실패",
            {isWorldMap ? "{0}은(는) 장수 배치가 불가능한 거점 입니다."
                        : "{0}은(는) 장수 배치가 불가능한 거점 입니다.\n전략 지도로 이동합니다.",
             LocalizedText(row ? row->name : Text()).Build()},
            {.onConfirm = {this, [this, isWorldMap] { isWorldMap ? ClosePanel() : GoToWorldMap(); }}});
        co_return;
    }
    JsonWriter deck;
    UserDefenseDecks::SerializeTownDefenseDeck(deck, TheBattle().pickedUnitSrls, mine.info->uid, townId);
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/defensedeck/setDefenseDeck",
        {{"townID", townId}, {"townDeck", deck.text()}, {"tacticType", ToInt(town->tacticType)}});
    if (!reply.success()) co_return;  // the player can try again with the same heroes
    // A reply can succeed and still report that the town is being invaded. The deck closes then
    // only if the town has fallen and the player is on the world map; in either case the steps for
    // a stored deck are skipped.
    const bool isInvaded = Util::TellTownInvaded(
        reply, {this, [this](EnumData::townStatusType status) {
                    if (status == EnumData::townStatusType::fallen && LoadedSceneCheckUtil::isWorldMap())
                        ClosePanel();
                }});
    if (isInvaded) co_return;
    // Reached only when the server has taken the deck and reported no invasion, so a refused deck
    // leaves the town's match-up in place.
    mine.towns->RemoveMatchUp(townId);
    ClosePanel();
}

// ---- Decks that are stored for later

engine::Routine BattleDeck::SetWarDeck() {
    if (!IsAllowed(WhyNobodyGoes()) || !IsAllowed(WhyTooExpensive())) co_return;
    UserUnitGroup::UnitList units;
    // Each spawn place gets an entry, and a place without a pick gets the id 0. Positions in the
    // list therefore keep matching the places: heroes 7 and 9 on the first and third of three
    // places are stored as 7, 0, 9.
    for (const auto& [place, slot] : TheBattle().spawnInfos) {
        units.push_back(std::make_shared<UserUnitGroup::UnitInfo>());
        units.back()->unitId = TheBattle().GetPickedUnitID(place).value_or(0);
    }
    const DeckFormation* const formation = deckFormation();
    if (co_await AnnihilationWarDecks::Save(std::move(units), formation ? formation->formationName() : ""))
        ClosePanel();
}
// A competition's deck must be full, since the opponent bans some of its heroes. The first ones can't be
// banned.
engine::Routine BattleDeck::SetCompetitionDeck() {
    CompetitionManager& competition = Competition();
    // A friendly battle doesn't depend on the season, so the test is left out for it.
    if (!runningMatch.isFriendlyBattle && !competition.CanEnterBattle()) {
        CompetitionManager::ShowSeasonOffPopup();
        co_return;
    }
    if (PickedCount() < competition.pickCount()) {
        // The result of IsAllowed isn't needed here: the call serves to tell the player the
        // number, and the routine ends anyway.
        IsAllowed({"출진할 부대를 {0}기 선택해주세요.", competition.pickCount()});
        co_return;
    }
    if (!IsAllowed(WhyTooExpensive())) co_return;
    if (runningMatch.isFriendlyBattle) {
        std::vector<std::uint64_t> srls;
        // Walks the places from 0 up to the number of picks, so it relies on the picks filling the
        // places from the front. The order has to be kept, because it decides who can't be banned.
        for (int place = 0; place < PickedCount(); ++place)  // the first ones can't be banned
            if (const auto srl = TheBattle().GetPickedUnitSrl(place)) srls.push_back(*srl);
        competition.SetFriendlyMatchPickUnits(srls);
        co_return ClosePanel();
    }
    UserUnitGroup::UnitList units;
    for (const auto& [place, slot] : TheBattle().spawnInfos) {
        units.push_back(std::make_shared<UserUnitGroup::UnitInfo>());
        units.back()->unitId = TheBattle().GetPickedUnitID(place).value_or(0);
        units.back()->idx = place;
        // With a holdCount of 2, the heroes on places 0 and 1 are marked as held.
        // UIBattleFormationFaces shows the marked ones first.
        units.back()->holdUnit = place < competition.holdCount();
    }
    if (co_await AnnihilationWarDecks::SaveFor(competition.competitionId(), std::move(units))) ClosePanel();
}
engine::Routine BattleDeck::SetArenaDeck() {
    constexpr int needed = ClientConst::ArenaBattleUnitNum;
    // The number has to match exactly; more heroes are refused as well as fewer.
    if (PickedCount() != needed) {
        IsAllowed({"출진을 위해 최소 {0} 부대 이상 편성해야 합니다.", needed});
        co_return;
    }
    if (!IsAllowed(WhyTooExpensive())) co_return;
    json::array units;
    // Places without a pick are left out rather than sent as 0, unlike in SetWarDeck. The heroes
    // keep the order of the places.
    for (const auto& [place, slot] : TheBattle().spawnInfos)
        if (const auto* const picked = TheBattle().pickedUnitSrls.Find(place))
            units.emplace_back(picked->srl);
    const Reply reply = co_await HttpRequest::SendAndWait("/arena/setGroupDeck", {{"unit_list", units}});
    if (ArenaUtil::CheckHttpResponse(reply)) ClosePanel();
}
// Stores who helps the guild in its siege, or with whom the player will attack.
engine::Routine BattleDeck::SetGuildDeck() {
    if (TheBattle().deckIsFor == ComingBattle::For::lend) {
        // Nothing is sent for an empty deck, and the panel closes only when the server has stored
        // the support.
        if (IsAllowed(WhyNobodyGoes()) && co_await GuildSiegeWar::SetSupportDeck()) ClosePanel();
        co_return;
    }
    // The message, the event and the fresh start of the panel all depend on the stored attack
    // deck; if storing fails, the panel stays as it was.
    if (!co_await GuildSiegeWar::InitAttackDeck()) co_return;
    PanelPopup1BtnConfirm::ShowPopup("알림", "공격군을 등록하였습니다.");
    SiegeFlow().onAttackDeckRegistered.Raise();
    Init();  // shows the deck for the siege's first battle, since the attack deck is stored
}
engine::Routine BattleDeck::SetRepresentDeck() {
    // A player with few heroes can still fill the deck: if RepresentUnitCount were 5 and the
    // player had 3 heroes, exactly 3 would be needed.
    const int needed = std::min(ClientConst::RepresentUnitCount, Mine().units->size());
    if (PickedCount() != needed) {
        IsAllowed("유닛을 선택하십시오");
        co_return;
    }
    std::vector<UserUnitGroup::UnitInfo> units(static_cast<std::size_t>(needed));
    for (int place = 0; place < needed; ++place) {
        const auto unitId = TheBattle().GetPickedUnitID(place);
        // The deck is sent whole or not at all: a place without a hero ends the routine before the
        // request.
        if (!unitId) co_return;
        units[static_cast<std::size_t>(place)].unitId = *unitId;
        // Called once the entry has its id, since the equipment belongs to that hero.
        units[static_cast<std::size_t>(place)].UpdateEquipment();
    }
    const Reply reply = co_await HttpRequest::SendAndWait("/user/setRepresentDeck", {{"units", units}});
    // The panel stays open after success and failure alike; just the text differs.
    PanelPopupCenterText::Show(
        reply.success() ? "대표 장수를 설정하였습니다." : "대표 장수 설정이 실패하였습니다.", 2);
}

void BattleDeck::ChooseUnit() {
    const BattleDeckLeftBox* const list = battleDeckLeftBox();
    const auto unit = list ? list->selectedUserUnit() : nullptr;
    // Without a chosen hero or without the item to use on it, the button does nothing.
    if (!unit || !m_growUpItem) return;
    // The hero is captured by value, so the handle is still held when the popup calls back later.
    // The callback is taken out of its member before the panel closes: closing can't affect the
    // local copy, and the emptied member can't be called a second time.
    PanelPopupGrowUp::Show(*unit, *m_growUpItem, {this, [this, unit] {
                                                      const auto callback =
                                                          std::exchange(OnSelectUnitCallback, {});
                                                      ClosePanel();
                                                      callback(unit.get());
                                                  }});
}
