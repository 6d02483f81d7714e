/*
 * Lets the player choose one of the opponents found, pay gold for others, or go into battle. The
 * enemies live in the manager's matchInfo; UpdateUI draws them on the cards and ends with Select,
 * which copies the chosen one to selectedEnemy, where GotoBattleMap picks it up. Finding other
 * enemies, entering the battle and leaving for the lobby share m_request, so only one of them runs
 * at a time. A timer watches each second for the end of the season while the panel is open.
 */
#include "pvp/annihilation/annihilation_war_match.h"

#include "battle/deck/battle_deck.h"
#include "battle/deck/ui_battle_formation.h"
#include "battle/flow/unit_turn_order.h"
#include "core/battle/scene_data_pipe.h"
#include "core/central_timer.h"
#include "core/looks/sprites_lib.h"
#include "core/texts/number_util.h"
#include "core/texts/time_texts.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/competitions.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/contests/opponent_user_data.h"
#include "player/contests/user_battle_formations.h"
#include "player/contests/user_pvp_decks.h"
#include "player/contests/user_pvp_stats.h"
#include "player/goods/goods.h"
#include "player/my_user_data.h"
#include "player/nation_name.h"
#include "player/units/user_units.h"
#include "player/user_data_util.h"
#include "pvp/annihilation/annihilation_war_decks.h"
#include "pvp/annihilation/annihilation_war_lobby.h"
#include "pvp/annihilation/annihilation_war_manager.h"
#include "pvp/annihilation/battle_formation_popups.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"

COMPONENT(PanelAnnihilationWarMatch)

using EnumData::GoodsType;

void PanelAnnihilationWarMatch::Describe(engine::ComponentClass& type) {
    type.Operation("OnClickRefreshMatchInfo", &PanelAnnihilationWarMatch::OnClickRefreshMatchInfo);
    type.Operation("GotoBattle", &PanelAnnihilationWarMatch::GotoBattle);
    type.Operation("GotoEditDeck", &PanelAnnihilationWarMatch::GotoEditDeck);
    type.Operation("GotoLobby", &PanelAnnihilationWarMatch::GotoLobby);
}

// With init the second card (index 1) is selected; otherwise the former selection stays. Select
// brings the index into range if there are fewer enemies.
void PanelAnnihilationWarMatch::Show(bool init) {
    engine::Object* const screen = UIComponents::instance().Item("PanelAnnihilationWarMatch");
    auto* const match = screen ? screen->Get<PanelAnnihilationWarMatch>() : nullptr;
    if (!match) return;
    if (init) match->m_selected = 1;
    match->ShowPanel();
}

void PanelAnnihilationWarMatch::ShowPanel() {
    UnitTurnOrder::LoadLastTurnType();
    setVisible(true);
    UpdateUI();
    // Removed before it is added, so that showing an open panel again doesn't leave two timers.
    CentralTimer::instance().RemoveTimer({this, &PanelAnnihilationWarMatch::CheckEnd});
    CentralTimer::instance().AddTimer(CentralTimer::SEC, {this, &PanelAnnihilationWarMatch::CheckEnd});
}
void PanelAnnihilationWarMatch::ClosePanel() {
    // Avoids asking for the timer when there is no instance, as may happen while the program shuts
    // down.
    if (CentralTimer::HasInstance())
        CentralTimer::instance().RemoveTimer({this, &PanelAnnihilationWarMatch::CheckEnd});
    setVisible(false);
}
void PanelAnnihilationWarMatch::CheckEnd() {
    // The timer goes on after the end, so m_isOver makes sure that the player is told once. The
    // exchange is only reached when the time is up.
    if (WarOfAnnihilation().SeasonRemainingTime().totalSeconds() <= 0 && !std::exchange(m_isOver, true))
        AnnihilationWarScreens::TellEnd();
}

void PanelAnnihilationWarMatch::UpdateUI() {
    // Null until the player has a standing; the 1,000 points shown then match the starting points
    // in winningScore.
    const UserPvpInfo* const season = Mine().pvpStats->getLatest();
    const Tier* const tier = Mine().pvpStats->GetTier();
    Util::SetUILabel(object().Find("Record"),
                     {"{0} 점 \"{1} 등급\"", season ? Util::Commify(season->point) : "1,000",
                      tier ? LocalizedText(tier->name).Build() : ""});
    AnnihilationWarScreens::ShowTier(object(), tier);
    Util::SetUILabel(object().Find("Streak"),
                     {"{0} 연승 중", season ? Util::Commify(season->streakWinCnt) : "1"});
    Util::SetUILabel(object().Find("Refresh/Icon/Label"),
                     Util::Commify(WarOfAnnihilation().matchInfo.refreshGold));
    const engine::Object* const cards = object().Find("Enemies");
    // The screen has a fixed set of cards: spare ones are hidden, and enemies beyond the last card
    // aren't drawn.
    for (int i = 0; cards && i < cards->childCount(); ++i) {
        const auto index = static_cast<std::size_t>(i);
        const bool isThere = index < WarOfAnnihilation().matchInfo.enemies.size();
        cards->Child(i)->SetActive(isThere);
        if (isThere) ShowEnemy(*cards->Child(i), index);
    }
    if (auto* const formation = object().GetInChildren<UIBattleFormation>(true))
        formation->Init(Mine().currentUserBattleFormation(), Mine().currentUserUnitGroup(), true, false);
    // Must come after the list is settled, as it brings m_selected into range and copies the enemy
    // anew.
    Select(m_selected);
}

// Wraps the enemy's deck in a formation and a group made for the popup. Only the formation's name
// is filled in, and the unit entries are shared with the enemy, not copied.
static void ShowFormation(const AnnihilationWarEnemy& enemy) {
    const auto formation = std::make_shared<UserBattleFormation>();
    formation->formationName = enemy.formationName;
    const auto group = std::make_shared<UserUnitGroup>();
    group->unitList = enemy.unitList;
    PopupBattleFormationInfo::Show(formation, group, PopupBattleFormationInfo::Mode::Recon);
}

void PanelAnnihilationWarMatch::ShowEnemy(const engine::Object& card, std::size_t index) {
    const AnnihilationWarEnemy& enemy = WarOfAnnihilation().matchInfo.enemies[index];
    // In the order of DifficultyType, whose value is the index.
    static constexpr const char* difficulties[] = {"약한 상대", "대등한 상대", "강한 상대"};
    Util::SetUILabel(card.Find("Name"), {"{0}", NationName(enemy.userId, enemy.nationName)});
    Util::SetUILabel(card.Find("Difficulty"),
                     {"{0} · {1}", LocalizedText("{0}위", Util::Commify(enemy.rank)).Build(),
                      LocalizedText(difficulties[ToInt(enemy.difficulty())]).Build()});
    AnnihilationWarScreens::ShowTier(card, Util::GetTierByGrade(enemy.tier));
    // Only places 1 to 10 of the last season are honoured; 0 means that the player had none.
    const bool wasAmongTheBest = !enemy.isNpc && enemy.anniPrevRank >= 1 && enemy.anniPrevRank <= 10;
    Util::SetObjectVisible(card.Find("LastSeason"), wasAmongTheBest);
    Util::SetUILabel(card.Find("LastSeason/Label"), std::to_string(enemy.anniPrevRank));
    Util::SetObjectVisible(card.Find("Dummy"), enemy.isNpc);
    Util::SetUILabel(card.Find("Point"), enemy.isNpc ? "----" : Util::Commify(enemy.point));
    // \"Power\" shows the points that a victory brings; the strength of the deck goes to
    // \"CombatPower\".
    Util::SetUILabel(card.Find("Power"), {"{0}점 획득", enemy.winningScore()});
    Util::SetUILabel(card.Find("CombatPower"), Util::Commify(enemy.combatPower));
    Util::SetUILabel(card.Find("Formation/Label"), enemy.formationName);
    // Captures a copy of the enemy, since the reference would dangle once a refresh has replaced
    // the list. The click is replaced, not added, because UpdateUI runs this again for the same
    // card.
    Util::ReplaceButtonClick(card.Find("Formation"), {this, [enemy] { ShowFormation(enemy); }});
    const engine::Object* const faces = card.Find("Faces");
    for (int i = 0; faces && i < faces->childCount(); ++i) {
        const auto slot = static_cast<std::size_t>(i);
        // A unit id of 0 marks an empty slot.
        const bool isThere = slot < enemy.unitList.size() && enemy.unitList[slot]->unitId != 0;
        faces->Child(i)->SetActive(isThere);
        if (isThere)
            Util::SetUITexture(faces->Child(i),
                               SpritesLib::GetFaceTextureByUnitIdAndSkinItemId(
                                   enemy.unitList[slot]->unitId, enemy.unitList[slot]->skinItemId));
    }
    Util::ReplaceButtonClick(const_cast<engine::Object*>(&card), {this, [this, index] { Select(index); }});
}

// Selects an enemy. If there are fewer enemies than that, the last one is selected.
void PanelAnnihilationWarMatch::Select(std::size_t index) {
    AnnihilationWarMatchInfo& match = WarOfAnnihilation().matchInfo;
    match.selectedEnemy.reset();
    // The empty list is handled first, because size() - 1 would wrap around. With one enemy, index
    // 1 becomes 0; with none, m_selected is 0 and selectedEnemy stays empty.
    m_selected = match.enemies.empty() ? 0 : std::min(index, match.enemies.size() - 1);
    if (m_selected < match.enemies.size()) match.selectedEnemy = match.enemies[m_selected];
    const engine::Object* const cards = object().Find("Enemies");
    for (int i = 0; cards && i < cards->childCount(); ++i)
        Util::SetObjectVisible(cards->Child(i)->Find("Select"), static_cast<std::size_t>(i) == m_selected);
}

void PanelAnnihilationWarMatch::OnClickRefreshMatchInfo() {
    // Clicks are ignored while a request runs, which includes the time that its question is open.
    if (!m_request.IsRunning()) m_request = StartRoutine(RefreshMatchInfo());
}
engine::Routine PanelAnnihilationWarMatch::RefreshMatchInfo() {
    // Read once, so that the price in the question, in the request and in the tracking is the
    // same.
    const int price = WarOfAnnihilation().matchInfo.refreshGold;
    if (!Util::CanUseGoods(GoodsType::Gold, price))
        co_return PanelPopupCenterText::Show("금전이 부족합니다.", 1);
    auto* const question = PanelPopup2Buttons::CreateInstance();
    if (!question) co_return;
    question->SetTitle("상대 변경");
    question->SetLabel2({"금전 {0}을 소모하여 상대를 변경합니다.\n정말로 변경하시겠습니까?", price});
    question->SetYes("확인");
    question->ShowPanel();
    if (!co_await WaitForYes(question)) co_return;
    std::vector<std::uint64_t> before;
    for (const AnnihilationWarEnemy& enemy : WarOfAnnihilation().matchInfo.enemies)
        before.push_back(enemy.userId);
    // ReadOpponents also reads a war id from the reply, so the current one is kept here and put
    // back afterwards.
    const int war = WarOfAnnihilation().selectedAnnihilationWarId;
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/pvp/findOpponents", {{"prevOpponents", before}, {"ticket", 0}, {"gold", price}});
    // On a refusal the old enemies and the selection stay as they were.
    if (!reply.success()) co_return AnnihilationWarScreens::TellRefusal(reply.errorType());
    WarOfAnnihilation().ReadOpponents(reply);
    WarOfAnnihilation().selectedAnnihilationWarId = war;
    PluginManager::TrackCommodity(GoodsType::Gold, "섬멸전 상대 변경", price, true);
    m_selected = 1;
    UpdateUI();
}

// ---- Entering the battle

void PanelAnnihilationWarMatch::GotoBattle() {
    if (!m_request.IsRunning()) m_request = StartRoutine(GotoBattleMap());
}

// The deck stores its own treasures for each hero. This tells whether any of them differs from
// what the hero wears now; entries without an owned hero are passed over.
static bool HasChangedTreasures(const UserUnitGroup& group) {
    return std::ranges::any_of(group.unitList, [](const auto& entry) {
        const auto& hero = Mine().units->GetUserUnitFromID(entry->unitId);
        return hero && (entry->weaponTreasure != hero->weaponTre() ||
                        entry->armorTreasure != hero->armorTre() || entry->kitTreasure != hero->kitTre());
    });
}

// Gives the opponent the deck and the points that the player was shown, because both may have changed since.
static void ApplyOpponentInfo(const AnnihilationWarEnemy& enemy) {
    const UserData& opponent = OpponentUserData::instance();
    UserPvpInfo standing;
    standing.leagueId = Mine().pvpStats->curLeagueId();
    standing.point = enemy.point;
    // Replaces all standings of the opponent with one in the player's current league.
    opponent.pvpStats->pvpInfos = {standing};
    const auto deck = opponent.currentUserPvpDeck();
    const std::uint64_t formation = opponent.battleFormations->GetSrl(enemy.formationName);
    // A serial of 0 means that the opponent has no such formation; then his own deck's formation
    // stays.
    if (deck && formation != 0) deck->formationSrl = formation;
    const auto group = opponent.currentUserUnitGroup();
    if (!group) return;
    // Goes slot by slot up to the shorter list; further slots keep the opponent's own units. A
    // hero is equipped only if he is in the opponent's data.
    for (std::size_t i = 0; i < std::min(group->unitList.size(), enemy.unitList.size()); ++i) {
        const UserUnitGroup::UnitInfo& shown = *enemy.unitList[i];
        group->unitList[i]->unitId = shown.unitId;
        if (const auto& hero = opponent.units->GetUserUnitFromID(shown.unitId)) shown.EquipOn(*hero);
    }
}

engine::Routine PanelAnnihilationWarMatch::GotoBattleMap() {
    // A copy, because the enemy must stay the same across the waits below even if matchInfo
    // changes.
    const std::optional<AnnihilationWarEnemy> enemy = WarOfAnnihilation().matchInfo.selectedEnemy;
    const auto group = Mine().currentUserUnitGroup();
    if (!enemy || !group) co_return;
    // This only warns: once the popup is answered, the way into the battle goes on.
    if (!WarOfAnnihilation().CanEnterBattle()) {
        const DateTime end = WarOfAnnihilation().warEndTime.ToLocalTime();
        auto* const warning = PanelPopup1BtnConfirm::ShowPopup(
            "섬멸전 정산 중",
            {"섬멸전의 주간 결과를 정산 중입니다.\n{0} 이전에 끝난 전투 결과만이 순위에 반영됩니다.",
             LocalizedText(Util::GetDayOfWeekFullString(end.dayOfWeek())).Build() + end.ToString(" HH:mm")});
        co_await WaitForAnswer(warning);
    } else if (AnnihilationWarDecks::GetCost(*group) > Mine().maxUnitCost()) {
        auto* const notice = PanelPopup1BtnConfirm::ShowPopup(
            "알림", {"출진 부대의 Cost가 최대치인 {0}보다 큽니다.\n출진하시려면 부대를 다시 편집해 주세요.",
                     Mine().maxUnitCost()});
        co_await WaitForAnswer(notice);
        co_return GotoEditDeck();
    }
    UnitTurnOrder::SaveTurnTypeTo(UnitTurnOrder::PvpTurnType);
    // Saves only when a treasure differs, and a failed save ends the attempt before the opponent
    // is requested.
    if (HasChangedTreasures(*group) && !co_await AnnihilationWarDecks::Save(group->unitList)) co_return;
    const int war = WarOfAnnihilation().selectedAnnihilationWarId;
    const bool hasCome =
        co_await (enemy->isNpc ? UserDataUtil::RequestPVPNPCOpponentUserData(enemy->userId, war)
                               : UserDataUtil::RequestOpponentUserDataWithBattleMode(
                                     enemy->userId, EnumData::BattleMode::AnnihilationWar, war));
    if (!hasCome) co_return;
    // Has to follow the request, since it overwrites parts of the opponent's data that the request
    // has brought.
    ApplyOpponentInfo(*enemy);
    const AnnihilationWar* const row = Rows<AnnihilationWar>()[war];
    TheBattle().Prepare(
        {.mode = EnumData::BattleMode::AnnihilationWar, .battlemapID = row ? row->BattlemapId : 0});
    WarOfAnnihilation().ApplyUnitsToPickedUnit();
    // Also removes the timer, so that the end of the season isn't told while the battle scene
    // loads.
    ClosePanel();
    ZorvikLoadIndicator::instance().LoadScene("BattleMap", false);
}

// Doesn't check m_request, because GotoBattleMap calls this from within its own running request
// and would be turned away.
void PanelAnnihilationWarMatch::GotoEditDeck() {
    BattleDeck::ShowInPlaceOf(*this, {.mode = EnumData::BattleMode::AnnihilationWar});
}
void PanelAnnihilationWarMatch::GotoLobby() {
    if (!m_request.IsRunning()) m_request = StartRoutine(LeaveForLobby());
}
engine::Routine PanelAnnihilationWarMatch::LeaveForLobby() {
    auto* const question = PanelPopup2Buttons::CreateInstance();
    if (!question) co_return;
    question->SetTitle("경고");
    question->SetLabel2("소비된 출정서는 회복되지 않습니다.\n나가시겠습니까?");
    question->SetYes("나가기");
    question->SetCancel("취소");
    question->ShowPanel();
    // Any answer but yes leaves the panel, its timer and the selection as they are.
    if (!co_await WaitForYes(question)) co_return;
    ClosePanel();
    PanelAnnihilationWarLobby::Show();
}
