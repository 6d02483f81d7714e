/*
 * Runs the screen with the map of one castle, for attack, scouting, defence or its preparation.
 * Show stores the guild and the panel type, and Init then loads guild, members or league data, and
 * decks, redrawing in between. The buttons act on the chosen place and defender, m_facility and
 * m_defender; choosing a place drops the defender. An attack passes the checks in
 * GoSiegeWarButton, is prepared by PrepareAttack, and leaves its ids in SiegeWar() and SiegeFlow()
 * before the deck screen opens. Loading runs in m_course, the players' actions in m_request.
 */
#include "guild/siege/siege_match.h"

#include "battle/deck/battle_deck.h"
#include "core/client_const.h"
#include "core/guarded.h"
#include "core/looks/prefabs_lib.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/guild_siege.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/widget.h"
#include "guild/guild_manager.h"
#include "guild/guild_permission.h"
#include "guild/guild_ui_mark_name.h"
#include "guild/siege/guild_siege_war.h"
#include "guild/siege/guild_siege_war_flow_controller.h"
#include "guild/siege/guild_siege_war_manager.h"
#include "guild/siege/siege_defenders.h"
#include "guild/siege/siege_facility_popups.h"
#include "guild/siege/siege_facility_view.h"
#include "guild/siege/siege_lobby.h"
#include "guild/siege/siege_member_places.h"
#include "guild/siege/siege_popups.h"
#include "guild/siege/siege_slots.h"
#include "player/my_user_data.h"
#include "social/chat/chatting.h"
#include "ui/construction.h"
#include "ui/navigation/common_mission_short_cut.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"

COMPONENT(GuildPanelSiegeWarMatch)

using EnumData::BattleMode;
using Phase = GuildSiegeWarWar::GuildSiegeWarPhase;

static const GuildSiegeTownFacility* RowOf(int facilityId) {
    return Rows<GuildSiegeTownFacility>()[facilityId];
}

void GuildPanelSiegeWarMatch::Describe(engine::ComponentClass& type) {
    using Self = GuildPanelSiegeWarMatch;
    type.Operation("ClosePanel", &Self::ClosePanel);
    type.Operation("GoSiegeWarButton", &Self::GoSiegeWarButton);
    type.Operation("SetDefenceDeckButton", &Self::SetDefenceDeckButton);
    type.Operation("OnShamButton", &Self::OnShamButton);
    type.Operation("ReconButton", &Self::ReconButton);
    type.Operation("SetPointButton", &Self::SetPointButton);
    type.Operation("ChangePhaseButton", &Self::ChangePhaseButton);
    type.Operation("OnMemberFacilityMngButton", &Self::OnMemberFacilityMngButton);
    type.Operation("OnManageFacilityButton", &Self::OnManageFacilityButton);
    type.Operation("OnChangeFacilityButton", &Self::OnChangeFacilityButton);
    type.Operation("OnTestFallButton", &Self::OnTestFallButton);
}

// ---- Opening and closing

GuildPanelSiegeWarMatch* GuildPanelSiegeWarMatch::Find() {
    engine::Object* const screen = UIComponents::instance().Item("GuildPanelSiegeWarMatch");
    return screen ? screen->Get<GuildPanelSiegeWarMatch>() : nullptr;
}
void GuildPanelSiegeWarMatch::Show(std::uint64_t guildId, PanelType type) {
    GuildPanelSiegeWarMatch* const screen = Find();
    if (!screen) return;
    // Both values must be in place before ShowPanel, because Init reads them.
    screen->m_guildId = guildId;
    screen->m_panelType = type;
    screen->ShowPanel();
}
void GuildPanelSiegeWarMatch::Show() {
    // Opens the screen with the guild and panel type of the last call that gave them.
    if (GuildPanelSiegeWarMatch* const screen = Find()) screen->ShowPanel();
}
void GuildPanelSiegeWarMatch::RefreshUI() {
    GuildPanelSiegeWarMatch* const screen = Find();
    // Runs only on an active screen. The chosen place is kept, since Init chooses one only when
    // there is none.
    if (screen && screen->IsActive()) screen->m_course = screen->StartRoutine(screen->Init());
}

void GuildPanelSiegeWarMatch::LeaveEndedSequence() {
    GuildPanelSiegeWarMatch* const screen = Find();
    // A test isn't bound to the season's sequence, so it stays open.
    if (screen && screen->IsActive() && !SiegeFlow().testMode) screen->ClosePanel();
}

void GuildPanelSiegeWarMatch::ShowPanel() {
    PanelSelfRegister2UIComponentsBehaviour::ShowPanel();
    setVisible(true);
    m_course = StartRoutine(PrepareScene(Init()));
}
void GuildPanelSiegeWarMatch::ClosePanel() {
    PanelSelfRegister2UIComponentsBehaviour::ClosePanel();
    setVisible(false);
    m_facility = nullptr;  // the next visit is about another castle, or another phase
    m_defender = nullptr;
    // Outside a test the way back is the siege lobby. A test is ended first and leads to the
    // guild's hall instead.
    if (!SiegeFlow().testMode) return GuildPanelSiegeWarLobby::Show();
    SiegeFlow().EndTest();
    ZorvikLoadIndicator::instance().DestroyLoadingUI();  // the next scene waits until this one is there
    CommonMissionShortCut::ShortCut(EnumData::ShortCutType::SHOW_GUILD_LOBBY);
}

engine::Routine GuildPanelSiegeWarMatch::Init() {
    m_guild = GuildDataSet::instance()[m_guildId];
    // Outside a test, a guild that isn't in the data set is taken as dissolved without asking the
    // server. A test may open any guild, so it is requested once and looked up again.
    if (!m_guild && SiegeFlow().testMode && (co_await GuildManager::RequestGuildInfo(m_guildId)).success())
        m_guild = GuildDataSet::instance()[m_guildId];
    if (!m_guild) {
        PanelPopup1BtnConfirm::ShowPopup("알림", "상대 연합이 해산되었습니다.");
        co_return ClosePanel();
    }
    // The screen is drawn three times: with what is known already, with the members or the league
    // data, and with the decks. UpdateUI therefore has to cope with data that hasn't come yet.
    UpdateUI();
    const bool isSetting = m_panelType == PanelType::DefenceSetting;
    if (isSetting)
        co_await GuildManager::GetGuildMember(m_guildId);
    else
        co_await SiegeWar().GetLeagueData();
    UpdateUI();
    // From here on each failed step closes the screen. The places are updated before
    // CheckInitFacilities judges whether any exist.
    if (isSetting && !co_await m_guild->siegeWar().UpdateAllFacilityWars()) co_return ClosePanel();
    if (isSetting && SiegeFlow().testMode && !co_await CheckInitFacilities()) co_return ClosePanel();
    // All decks are needed, the enemy's too: each place tells how many of its defenders still stand.
    if (!co_await m_guild->siegeWar().GetAllDefenceDecks()) co_return ClosePanel();
    UpdateUI();
    // Comes last because it starts a request of its own. After a return from the deck screen or a
    // refresh the earlier choice still stands.
    if (!m_facility) ChooseFirstFacility();
    ZorvikLoadIndicator::instance().DestroyLoadingUI();
}

// Founds the facilities of a guild that has none, for players who haven't come through the lobby.
engine::RoutineOf<bool> GuildPanelSiegeWarMatch::CheckInitFacilities() {
    const GuildSiegeWar& castle = m_guild->siegeWar();
    const RequestArguments arguments{{"guild_id", m_guildId}};
    // Facilities come before places. Each request is sent only when its data is missing, and the
    // first failure makes the result false, which closes the screen.
    if (castle.facilities.Count() == 0 &&
        !(co_await GuildManager::SendHttpRequest("/guildSiegeWar/initFacilities", arguments)).success())
        co_return false;
    co_return castle.facilityWars.facilities.size() > 0 ||
        (co_await GuildManager::SendHttpRequest("/guildSiegeWar/initFacilityWars", arguments)).success();
}

// ---- Display

const GuildSiegeWarWar* GuildPanelSiegeWarMatch::war() const {
    // Scouting concerns the same war as attacking. The result can be null, so callers have to test
    // it.
    const bool isAttack = m_panelType == PanelType::Attack || m_panelType == PanelType::Recon;
    return isAttack ? SiegeWar().GetCurrentAtkWar() : SiegeWar().GetCurrentDefWar();
}

void GuildPanelSiegeWarMatch::UpdateUI() {
    if (!m_guild) return;
    if (auto* const tag = object().GetInChildren<GuildUIMarkName>(true)) tag->ShowGuild(&m_guild->info);
    const GuildSiegeWarWar* const war = this->war();
    Util::SetUILabel(object().Find("Phase/Label"), m_panelType == PanelType::DefenceSetting ? "방어 준비 단계"
                                                   : war ? war->GetPhaseStr()
                                                         : "");
    ShowButtons();
    UpdateMapUI();
    UpdateDefenceInfoUI();
}

// Places the buttons from the right edge to the left.
void GuildPanelSiegeWarMatch::ShowButtons() const {
    const GuildSiegeWarWar* const war = this->war();
    const bool isSetting = m_panelType == PanelType::DefenceSetting,
               isAttack = m_panelType == PanelType::Attack;
    // The phase can be moved on by hand only from these two; in any other phase, or without a war,
    // the button is hidden.
    const bool isBeforeFortress = war && (war->phase == Phase::Stanby || war->phase == Phase::Facility);
    // The first entry stands at the right edge. Buttons that are hidden take no room, so the order
    // here is the order on the screen.
    const std::pair<const char*, bool> buttons[] = {
        {"BtnAttack", isAttack},
        {"BtnDefenceSetting", isSetting},
        {"BtnRecon", (isAttack || m_panelType == PanelType::Recon) && mayManage()},
        {"BtnPoint", isAttack && mayManage()},
        {"BtnChangePhase", isAttack && isBeforeFortress && mayManage()},
        {"BtnSham", isSetting},
        {"BtnDefenceMng", isSetting && mayManage()},
        {"BtnReinforceBase", isSetting},
        {"BtnFacilityMng", isSetting || m_panelType == PanelType::Defence},
    };
    float right = 0;
    for (const auto& [name, isThere] : buttons) {
        engine::Object* const button = object().Find(std::string("Actions/") + name);
        Util::SetObjectVisible(button, isThere);
        const auto* const frame = button ? button->Get<engine::Widget>() : nullptr;
        if (!isThere || !frame) continue;
        // The position is the button's centre. With widths of 100 and 80, the first is placed at
        // -50, the edge moves to -108 with the gap of 8, and the second is placed at -148.
        button->SetLocalPosition({right - frame->width() / 2, 0, 0});
        right -= frame->width() + 8;
    }
    Util::SetObjectVisible(object().Find("BtnTestFall"), SiegeFlow().testMode);
    if (war)
        Util::SetUILabel(object().Find("Actions/BtnRecon/Label"),
                         {"정찰 ({0}/{1})", war->reconNum, ClientConst::GuildSiegeWarReconNum});
}

void GuildPanelSiegeWarMatch::UpdateMapUI() {
    for (GuildSiegeUIFacility* const facility : object().GetAllInChildren<GuildSiegeUIFacility>(true)) {
        facility->Initiate(*m_guild, m_panelType, {this, &GuildPanelSiegeWarMatch::OnSelectFacility});
        // Initiate has just removed the highlight, so the chosen marker gets it back here.
        facility->Select(facility == m_facility);
    }
}

// Lists the player first, then other members, then the computer's soldiers; among each of these the weakest
// first.
void GuildPanelSiegeWarMatch::UpdateDefenceInfoUI() {
    engine::Object* const view = object().Find("Place");
    engine::Object* const list = view ? view->Find("List/Scroll View/Grid") : nullptr;
    if (!list || !m_guild) return;
    GuildSiegeWar& siege = m_guild->siegeWar();
    const GuildSiegeTownFacility* const row = m_facility ? RowOf(m_facility->facilityId) : nullptr;
    const GuildSiegeWarFacilityWar* const place =
        m_facility ? siege.facilityWars[m_facility->facilitySlot] : nullptr;
    Util::SetUILabel(view->Find("Name"), row ? row->name : Text());
    Util::SetUILabel(view->Find("Level"), place ? LocalizedText("LV {0}", place->level()) : LocalizedText());

    struct Defender {
        const GuildMember* member;
        int deckSlot;
    };
    // A loaded member whom the guild's data doesn't contain is left out, so the total below counts
    // the listed defenders.
    std::vector<Defender> defenders;
    if (place)
        for (const auto& loaded : place->loadedMembers)
            if (const GuildMember* const member = m_guild->GetMember(loaded.memberId))
                defenders.push_back({member, loaded.slot});
    const std::uint64_t me = Mine().info->uid;
    // False sorts before true, so the test for "not me" puts the player in front. A soldier with
    // power 100, a member with 500, the player with 900 and a member with 300 become: player, 300,
    // 500, soldier. Equal entries keep their order.
    std::ranges::stable_sort(defenders, {}, [me](const Defender& each) {
        return std::tuple(each.member->uid != me, each.member->isNpc(), each.member->combatPower);
    });

    int standing = 0;
    // The rows are filled anew and may then stand for other members, so the choice is carried over
    // by member id instead of by row.
    const std::uint64_t chosen = m_defender ? m_defender->memberId : 0;
    m_defender = nullptr;  // a defender who has moved to another place isn't chosen any more
    for (std::size_t i = 0; i < defenders.size(); ++i) {
        const auto& [member, deckSlot] = defenders[i];
        // Entries are reused, and new ones are made only when the list is too short. With 5
        // entries and 3 defenders the last two are hidden below; with 7 defenders two are added.
        engine::Object* const entry =
            i < static_cast<std::size_t>(list->childCount())
                ? list->Child(static_cast<int>(i))
                : Util::InstantiateOn(PrefabsLib::guildSiegeWarDefenceUserListItem(), list);
        auto* const line = entry ? entry->Get<GuildSiegeUIDefenceMemberListItem>() : nullptr;
        if (!line) return;
        entry->SetActive(true);
        // m_facility can't be null here: defenders are collected only for a place, and a place is
        // looked up only through the chosen facility.
        line->SetData(m_panelType, m_facility->facilitySlot, *member, deckSlot,
                      {this, &GuildPanelSiegeWarMatch::OnSelectDefenceUser});
        line->Select(member->uid == chosen);
        if (member->uid == chosen) m_defender = line;
        const GuildSiegeWarDefenceDeck* const deck = member->GetSiegeWarDefenceDeck(deckSlot);
        // A defender without a deck doesn't count as standing. Of 4 defenders, one fallen and one
        // without a deck, the label shows "2/4".
        standing += deck && !deck->isFallen();
    }
    for (int i = static_cast<int>(defenders.size()); i < list->childCount(); ++i)
        list->Child(i)->SetActive(false);
    // Comes after entries were shown and hidden, so that the layout fits the final list.
    if (auto* const grid = list->Get<engine::Grid>()) grid->Reposition();
    Util::SetUILabel(view->Find("Defenders"),
                     m_facility ? LocalizedText("{0}/{1}", standing, defenders.size()) : LocalizedText());
    // The hint fills an empty list and tells whether no place is chosen or the chosen one has no
    // defenders.
    Util::SetObjectVisible(view->Find("Hint"), defenders.empty());
    Util::SetUILabel(view->Find("Hint"),
                     m_facility ? "방어하는 연합원이 없습니다." : "시설을 선택해 주세요.");
}

// ---- Choosing a place and a defender

// Chooses a place where something can be done now: an attack begins with the facilities, and ends with the
// fortresses.
void GuildPanelSiegeWarMatch::ChooseFirstFacility() {
    const GuildSiegeWarWar* const war = this->war();
    // Only an attack before the fortress phase looks for a facility; the other panel types, and an
    // attack without a war, look for a fortress.
    const bool wantsFacility = m_panelType == PanelType::Attack && war && war->phase != Phase::Fortress;
    GuildSiegeUIFacility* first = nullptr;
    // Only active markers are visited, which leaves out empty places. If none is of the wanted
    // kind, the first marker is taken.
    for (GuildSiegeUIFacility* const facility : object().GetAllInChildren<GuildSiegeUIFacility>(false)) {
        if (!first) first = facility;
        // Equal values mean the wrong kind. When a facility is wanted, a fortress gives true on
        // both sides and is skipped, while a facility gives false and is chosen.
        if (GuildManager::IsFortressSlot(facility->facilitySlot) == wantsFacility) continue;
        first = facility;
        break;
    }
    if (first) OnSelectFacility(*first);
}
void GuildPanelSiegeWarMatch::OnSelectFacility(GuildSiegeUIFacility& facility) {
    // The highlight has to go before the list is drawn again, because the row may then belong to
    // another member.
    if (m_defender) m_defender->Select(false);
    m_defender = nullptr;
    if (m_facility) m_facility->Select(false);
    m_facility = &facility;
    facility.Select(true);
    // Unlike the actions of the buttons, this isn't held back while another request runs.
    m_request = StartRoutine(AskForDefenders(facility.facilitySlot));
}
engine::Routine GuildPanelSiegeWarMatch::AskForDefenders(EnumData::GuildSiegeFacilitySlot slot) {
    // Shows at once what is known, and draws again only if the request succeeds. The drawing reads
    // m_facility and not the slot, so a late answer for an earlier place still shows the place
    // chosen now.
    UpdateDefenceInfoUI();
    if (co_await m_guild->siegeWar().GetFacilityDefenceInfo(slot, true)) UpdateDefenceInfoUI();
}
void GuildPanelSiegeWarMatch::OnSelectDefenceUser(GuildSiegeUIDefenceMemberListItem& row) {
    if (m_defender) m_defender->Select(false);
    m_defender = &row;
    row.Select(true);
}

const GuildSiegeWarDefenceDeck* GuildPanelSiegeWarMatch::selectedDeck() const {
    // The deck is looked up afresh by member id and deck slot on each call, so callers see its
    // present state after a refresh. Null when no defender is chosen, or when the guild, the
    // member or the deck isn't found.
    const GuildMember* const member =
        m_defender && m_guild ? m_guild->GetMember(m_defender->memberId) : nullptr;
    return member ? member->GetSiegeWarDefenceDeck(m_defender->defenceDeckSlot) : nullptr;
}
bool GuildPanelSiegeWarMatch::mayManage() const {
    return GuildPermission::HasPermission(GuildPermission::SiegeWarMng);
}

// ---- Attacking

static void Refuse(LocalizedText text, engine::Callback<void()> then = {}) {
    // Returns without waiting for the player; the given callback belongs to the popup's confirm
    // button.
    PanelPopup1BtnConfirm::ShowPopup("알림", std::move(text), {.onConfirm = std::move(then)});
}

void GuildPanelSiegeWarMatch::GoSiegeWarButton() {
    if (!GuildManager::myInfo()) return;
    // The checks go from the player's choice to the time, the phase and the state of the deck. The
    // first that fails tells its reason and ends the attempt.
    if (!m_facility) return Refuse("공격할 장소를 선택해주세요.");
    if (!m_defender) return Refuse("공격할 방어덱를 선택해주세요.");
    if (!SiegeWar().CanAttackNow())
        return Refuse("공격 가능 시간이 아닙니다.", {this, &GuildPanelSiegeWarMatch::ClosePanel});
    if (!CheckPhase()) return;
    const GuildSiegeWarDefenceDeck* const deck = selectedDeck();
    // A deck that can't be found is treated like a fallen one.
    if (!deck || deck->isFallen()) return Refuse("이미 함락되었습니다.");
    // A lock held by the player doesn't stop the attack, only one held by somebody else.
    if (deck->isLocked() && deck->lockUser != Mine().info->uid) {
        if (!m_request.IsRunning())  // the attack may be over
            m_request = StartRoutine(AskForDefenders(m_facility->facilitySlot));
        return Refuse("다른 연합원이 현재 공격 중입니다.");
    }
    if (!m_request.IsRunning()) m_request = StartRoutine(PrepareAttack());
}

// Tells players when the chosen place isn't attacked in the war's present phase.
bool GuildPanelSiegeWarMatch::CheckPhase() {
    const GuildSiegeWarWar* const war = this->war();
    // Without a war or a place the answer is no, and nothing is told.
    if (!war || !m_facility) return false;
    const bool isFortressPhase = war->phase == Phase::Fortress;
    // The kind of place has to match the phase: fortresses in the fortress phase, facilities in
    // the phases before it. A facility chosen in the fortress phase gives false against true and
    // is refused.
    if (GuildManager::IsFortressSlot(m_facility->facilitySlot) == isFortressPhase) return true;
    Refuse(isFortressPhase ? "요새 공략 단계 입니다." : "기관 공략 단계 입니다.",
           {this, &GuildPanelSiegeWarMatch::UpdateUI});
    return false;
}

engine::Routine GuildPanelSiegeWarMatch::PrepareAttack() {
    co_await SiegeWar().GetLeagueData();  // the next phase may have begun since the screen was opened
    // The same check as at the press of the button, now against the new league data.
    if (!CheckPhase()) co_return;
    // The player's attack deck has to be loaded before the entry is tested. A valid entry leads
    // straight to the march; otherwise the popup comes first, and its callback passes on what the
    // deck is for.
    if (!co_await GuildSiegeWar::GetMyAttackDeck()) co_return ClosePanel();
    const GuildMember* const me = GuildManager::myInfo();
    if (me && me->hasValidAttackEntry())
        co_return ShowGuildSiegeWarAttackEntrySelect(ComingBattle::For::march);
    const auto enemy = SiegeWar().GetEnemyGuildData();
    GuildPopupSiegeWarAttackDeck::Show(enemy ? enemy->info.name : "",
                                       {this, &GuildPanelSiegeWarMatch::ShowGuildSiegeWarAttackEntrySelect});
}

void GuildPanelSiegeWarMatch::ShowGuildSiegeWarAttackEntrySelect(ComingBattle::For deckIsFor) {
    BattleDeck* const deck = SetGuildSiegeBattleInfo(deckIsFor);
    // The map is hidden only when there is a deck screen to take its place.
    if (!deck) return;
    setVisible(false);
    // Listens only while the deck screen is open. OnPickUpFinished removes the listener before it
    // shows the map again, otherwise each visit would add another.
    SiegeFlow().onAttackDeckRegistered.Add({this, &GuildPanelSiegeWarMatch::OnAttackDeckRegistered});
    deck->OnPickUpFinished = {this, [this] {
                                  SiegeFlow().onAttackDeckRegistered.Remove(
                                      {this, &GuildPanelSiegeWarMatch::OnAttackDeckRegistered});
                                  ShowPanel();
                              }};
    deck->ShowPanel();
}

BattleDeck* GuildPanelSiegeWarMatch::SetGuildSiegeBattleInfo(ComingBattle::For deckIsFor) {
    ComingBattle battle{.mode = BattleMode::GuildSiegeWar, .deckIsFor = deckIsFor};
    const GuildMember* const me = GuildManager::myInfo();
    const auto mine = me ? me->siegeWarAttackDeck : nullptr;
    const GuildSiegeWarWar* const war = this->war();
    const GuildSiegeWarDefenceDeck* const deck = selectedDeck();
    // If one of these is missing, for example because the player has no attack deck yet, the deck
    // screen still begins, but with only the mode and the purpose set. The ids in SiegeWar() then
    // stay as they were.
    if (mine && war && deck && m_facility) {
        const GuildSiegeTownFacility* const row = RowOf(m_facility->facilityId);
        battle.battlemapID = row ? row->battleMapId : 0;
        GuildSiegeWarManager& siege = SiegeWar();
        // The enemy, the place, the facility and the deck slot go both to the manager and to the
        // flow controller below. They have to describe the same battle, so change them together.
        siege.leagueId = war->leagueId;
        siege.warId = war->warId;
        siege.atkDeckSrl = mine->srl;
        siege.defDeckSrl = deck->srl;
        siege.usedType = siege.GetAttackUnitUsedType(war);
        siege.facilityId = m_facility->facilityId;
        siege.facilityWarSlot = m_facility->facilitySlot;
        siege.enemyGuildId = m_guildId;
        // m_defender is set here, because selectedDeck() finds no deck without it.
        siege.enemyUserId = m_defender->memberId;
        siege.defencedeckSlot = m_defender->defenceDeckSlot;
        SiegeFlow().InitBattle(m_guildId, m_defender->memberId, m_facility->facilitySlot,
                               m_defender->defenceDeckSlot, m_facility->facilityId);
    }
    return BattleDeck::Begin(std::move(battle));
}

void GuildPanelSiegeWarMatch::ReconButton() {
    if (!m_defender) return Refuse("정찰할 방어덱을 선택해 주세요.");
    const GuildSiegeWarWar* const war = this->war();
    // Tests the permission itself and doesn't rely on the button being hidden.
    if (!mayManage() || !war || !selectedDeck()) return;
    // reconNum counts the scoutings already made. With a limit of 3, for example, the button works
    // at 0, 1 and 2 and is refused at 3.
    if (war->reconNum >= ClientConst::GuildSiegeWarReconNum) return Refuse("더 이상 정찰할 수 없습니다.");
    if (!m_request.IsRunning()) m_request = StartRoutine(Recon());
}
engine::Routine GuildPanelSiegeWarMatch::Recon() {
    // Taken before the wait, during which the list may be drawn again and the choice dropped. That
    // is why m_defender is tested once more at the end.
    const std::uint64_t uid = m_defender->memberId;
    if (!co_await GuildSiegeWar::ReconDefenceDeck(m_guildId, uid, m_defender->defenceDeckSlot)) co_return;
    // The label of the scouting button carries the used number and has to be drawn again.
    ShowButtons();
    const GuildMember* const member = m_guild->GetMember(uid);
    if (m_defender && member) m_defender->OnRecon(*member);
}

// Tells the guild in its chat where to strike.
void GuildPanelSiegeWarMatch::SetPointButton() {
    if (!mayManage()) return;
    if (!m_facility) return Refuse("공격할 장소를 선택해주세요.");
    const GuildSiegeTownFacility* const row = RowOf(m_facility->facilityId);
    if (!row) return;
    // The order holds the player's name and the facility's; Build turns it into plain text before
    // it goes to the chat.
    const LocalizedText order("{0}가 {1}을(를) 지목하였습니다.", Mine().info->nationName, row->name);
    Chatting::instance().ChatToChannel(Chatting::GetGuildRoomId(GuildManager::myGuildId()), order.Build(),
                                       Chatting::Type::Guild, Chatting::InputType::Text);
    PanelPopupCenterText::Show("연합원에게 공격할 곳을 알렸습니다.", 1.5f);
}

void GuildPanelSiegeWarMatch::ChangePhaseButton() {
    if (war() && !m_request.IsRunning()) m_request = StartRoutine(ChangePhase());
}
engine::Routine GuildPanelSiegeWarMatch::ChangePhase() {
    co_await SiegeWar().ChangePhase(war()->warId);
    // Redraws the buttons as well: the one for changing the phase disappears once the war is in
    // the fortress phase.
    UpdateUI();
}

// ---- Defending

void GuildPanelSiegeWarMatch::SetDefenceDeckButton() {
    if (!m_facility) return Refuse("시설을 선택해 주세요.");
    if (!m_defender) return Refuse("배치할 방어덱을 선택해 주세요.");
    const std::uint64_t uid = m_defender->memberId;
    const bool isNpc = GuildMember::IsNpcId(uid), isMe = uid == Mine().info->uid;
    // Players may place their own decks, and those with the permission also the decks of the
    // computer's soldiers. A deck of another member is refused even to them.
    if (!isMe && !(isNpc && mayManage())) return Refuse("다른 연합원의 방어덱은 배치할 수 없습니다.");
    SiegeFlow().GoToDefence(m_facility->facilitySlot, uid);
}

// Begins practice against a defence of the player's own guild.
void GuildPanelSiegeWarMatch::OnShamButton() {
    if (!m_facility) return Refuse("시설을 선택해 주세요.");
    if (!m_defender) return Refuse("공격할 방어덱를 선택해주세요.");
    if (!m_request.IsRunning()) m_request = StartRoutine(Practise());
}
engine::Routine GuildPanelSiegeWarMatch::Practise() {
    // ShowPanel is handed over as the way back to this screen, so the map is hidden only when the
    // practice has really opened.
    const bool isOpen = co_await SiegeFlow().GotoShamBattle(m_facility->facilityId, m_facility->facilitySlot,
                                                            m_defender->memberId,
                                                            {this, &GuildPanelSiegeWarMatch::ShowPanel});
    if (isOpen) setVisible(false);
}

void GuildPanelSiegeWarMatch::OnMemberFacilityMngButton() {
    // Hidden, not closed: ClosePanel would drop the chosen place and defender and lead to another
    // screen.
    setVisible(false);
    GuildPanelSiegeMemberFacilityMng::Show();
}
void GuildPanelSiegeWarMatch::OnManageFacilityButton() {
    GuildPopupSiegeWarFacilitySelect::Show(GuildPopupSiegeWarFacilitySelect::Mode::Management);
}
void GuildPanelSiegeWarMatch::OnChangeFacilityButton() {
    GuildPopupSiegeWarFacilitySelect::Show(GuildPopupSiegeWarFacilitySelect::Mode::ChangeFrom);
}

void GuildPanelSiegeWarMatch::OnTestFallButton() {
    if (!m_facility) return Refuse("시설을 선택해 주세요.");
    // A reference, so the flip changes the flag in the flow controller itself and not a copy. The
    // slot's number is the index.
    bool& hasFallen =
        SiegeFlow().testSubFacilityFall.at(static_cast<std::size_t>(ToInt(m_facility->facilitySlot)));
    hasFallen = !hasFallen;
    // Initiate asks HasFallen again for each place that isn't empty.
    UpdateMapUI();
}
