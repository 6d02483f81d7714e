/*
 * Runs two steps of the draft before a competition battle: each player bans units of the other,
 * and later puts his own in order. Both popups share the course in PopupDraft. Begin enters the
 * step and starts the clock, clicks change a local choice, and Confirm leads to Decide, which
 * sends the choice once. GoOn then waits for both players before it leads to the formation or to
 * the battle. When the time is over, DecideForPlayer fills the gaps in the choice and confirms it.
 * The players' data lie in Match().battlePlayData, which has to exist while a popup is open.
 */
#include "pvp/competition/popup_draft.h"

#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sounds_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "data/tables/units.h"
#include "engine/device/sound.h"
#include "engine/widgets/grid.h"
#include "player/contests/user_competition_stats.h"
#include "player/my_user_data.h"
#include "player/units/user_unit.h"
#include "pvp/competition/competition_manager.h"
#include "pvp/competition/draft_clock.h"
#include "pvp/competition/panel_competition_lobby.h"
#include "pvp/multiplay/battle_play_data.h"
#include "pvp/multiplay/competition_battle.h"
#include "pvp/multiplay/multiplay_indicator.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "ui/input_state.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/hero_figure.h"

COMPONENT(DraftUnit)
COMPONENT(PopupCompetitionBan)
COMPONENT(PopupCompetitionOrderSelect)

using BattlePlay::BattleUser;
using Multiplay::Step;
using Zorvik::UnitSide;

// Host is the side shown as "Own" here, and has nothing to do with the host of a friendly room.
// Both functions return references into the match's data, and ShowUnits depends on that when it
// compares addresses.
static BattleUser& Host() { return *Match().battlePlayData->host(); }
static BattleUser& Opponent() { return *Match().battlePlayData->opponent(); }

// ---- A hero

void DraftUnit::Show(const UserUnit& hero, UnitSide side) {
    m_unitId = hero.id;
    m_agi = hero.agi();
    UnitLook look = LookOf(hero);
    look.unitSide = side;
    // There may be no figure, so each later use tests for it.
    m_figure = HeroFigure::Create(look, object().Find("Figure"), 112);
    if (m_figure) m_figure->SetDepth(4);
    Util::SetUILabel(object().Find("Name"), hero.unitInfo()->name);
    Util::SetUILabel(object().Find("Agi"), {"민첩 {0}", m_agi});
    Util::SetUISpriteColor(object().Find("Side"), side == UnitSide::OWN ? engine::Color(0.86f, 0.3f, 0.24f)
                                                                        : engine::Color(0.36f, 0.62f, 0.9f));
}
void DraftUnit::SetHeld() const { Util::SetObjectVisible(object().Find("Held"), true); }
void DraftUnit::SetSupport() const {
    // The mark for support is the mark for held units with another text, so it has to be made
    // visible first.
    SetHeld();
    Util::SetUILabel(object().Find("Held"), "지원");
}
// Changes the label alone. The unit keeps its real value, and a new ShowUnits brings it back to
// the screen.
void DraftUnit::HideAgi() const { Util::SetUILabel(object().Find("Agi"), {"민첩 {0}", "?"}); }
void DraftUnit::SetBanned(bool isBanned) {
    m_isBanned = isBanned;
    Util::SetObjectVisible(object().Find("Banned"), isBanned);
    if (m_figure) m_figure->Play(isBanned ? "Groggy" : "Ready");
}
// Numbers start at 1, and 0 hides the label for a unit without a place.
void DraftUnit::SetNumber(int number) const {
    Util::SetObjectVisible(object().Find("Number"), number > 0);
    Util::SetUILabel(object().Find("Number"), std::to_string(number));
}
engine::Routine DraftUnit::PlayHandsUp() {
    if (m_figure) m_figure->Play("HandsUp");
    co_await engine::RealSeconds(0.3f);
    // The figure is tested again, since time has passed since the first test.
    if (m_figure) m_figure->Play("Ready");
}

// ---- PopupDraft

void PopupDraft::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnConfirm", &PopupDraft::Confirm);
    type.Operation("OnClose", &PopupDraft::StopCompetition);
}

void PopupDraft::Begin(Step step, float seconds) {
    // The step is entered before any units are drawn, because ShowUnits asks for it to decide
    // whether banned and held units show.
    Match().GoToStep(step);
    Match().OnMatchmakingCanceledCallback.Add({this, &PopupDraft::Close});
    ShowOpponent();
    // A popup without a clock works as well, but then nobody decides for a player who waits.
    if (auto* const clock = object().GetInChildren<DraftClock>(true))
        clock->Begin(step, seconds, {this, &PopupDraft::OnTimeUp});
}
// In the public tier, whose matches everybody may watch, opponents don't see each other's names.
void PopupDraft::ShowOpponent() const {
    // The player's own tier decides, and just for normal battles. Others show the name in any
    // tier.
    const bool isHidden = Match().isNormalBattle() && Mine().competitionStats->isPublicTier();
    const BattleUser& opponent = Opponent();
    Util::SetUITexture(
        object().Find("Opponent/Face"),
        isHidden ? SpritesLib::GetFaceWithName("Face_Shadow2")
                 : SpritesLib::GetFaceTextureByUnitIdAndSkinItemId(opponent.faceUnitID, opponent.skinItemID));
    Util::SetUILabel(
        object().Find("Opponent/Name"),
        isHidden ? LocalizedText("경쟁전 상대") : LocalizedText("{0}", text::AsWritten(opponent.nationName)));
}

// Fills a grid with the player's picked units and returns the cells in the order of the picks. The
// order counts: BanOpponentUnit tells held units by their position in this list. Without onClick
// the cells can't be pressed.
DraftView::Units DraftView::ShowUnits(const char* grid, const BattleUser& player,
                                      engine::Callback<void(DraftUnit&)> onClick) {
    const bool isBrawl = TheBattle().isCompetitionBrawlMode();
    // Bans show once both players have decided.
    const bool isBanning = Match().IsStep(Step::Ban) || Match().isWatchingBattle();
    Units units;
    engine::Object* const cells = object().Find(grid);
    if (!cells) return units;
    Extensions::DeleteChild(*cells);
    for (const BattlePlay::BattleUnit& picked : player.pickedUnits) {
        // In a brawl a hidden unit of the queue is left out, so that it isn't given away.
        const bool waits = isBrawl && picked.brawlUnitState == EnumData::Brawl_Unit_State::Queue_Hide;
        // During the bans a banned unit stays in its cell, so that it can be marked or freed. In
        // later steps it can't take part and is left out, unless the player is watching.
        if (!picked.hero || waits || (!isBanning && player.IsBanned(picked.unitId))) continue;
        auto* const unit = Util::InstantiateOn<DraftUnit>(PrefabsLib::competitionNormalUnit(), cells);
        if (!unit) break;
        // Compares addresses and not contents, so the caller has to pass Host() itself and not a
        // copy.
        unit->Show(*picked.hero, &player == &Host() ? UnitSide::OWN : UnitSide::ENEMY);
        if (isBrawl && picked.brawlUnitState == EnumData::Brawl_Unit_State::Support) unit->SetSupport();
        // Counts the cells made so far, before this one is added. With a holdCount of 2 the sizes
        // 0 and 1 get the mark, and the third cell, at size 2, doesn't.
        if (!isBrawl && isBanning && std::ssize(units) < Competition().holdCount()) unit->SetHeld();
        if (onClick) Util::SetButtonClick(&unit->object(), {unit, [onClick, unit] { onClick(*unit); }});
        units.emplace_back(unit);
    }
    if (auto* const layout = cells->Get<engine::Grid>()) layout->Reposition();
    return units;
}

namespace {

// One hero with its player, for the comparison within a round. Agility and dexterity are negated
// so that the greater value gives the lesser key. A hero with agility 120 and dexterity 80 has
// (-120, -80, slot) and comes before one with (-115, -95, slot). At the same agility dexterity
// decides, and then the slot.
struct DraftTurn {
    std::shared_ptr<UserUnit> hero;
    // Points into the match's data and doesn't keep them alive. ShowTurns holds the match for that
    // reason.
    const BattleUser* player;
    // The hero with the least key acts first, as in the battle.
    auto key() const { return std::tuple(-hero->agi(), -hero->basicStat().dex, player->slot); }
};
// The heroes of both players in the order of their turns: one of each player in every round, the quicker one
// first.
std::vector<DraftTurn> TurnsOfBoth() {
    std::vector<DraftTurn> turns;
    // Goes as far as the shorter order. If the own heroes have agility 100 and 90 and the
    // opponent's 95 and 120, the result is own 100, other 95, other 120, own 90: speed decides
    // within a round and not across rounds.
    for (std::size_t i = 0; i < std::min(Host().order.size(), Opponent().order.size()); ++i) {
        const DraftTurn own{Host().GetUserUnit(Host().order[i]), &Host()},
            other{Opponent().GetUserUnit(Opponent().order[i]), &Opponent()};
        // A round that lacks one hero is dropped as a whole, so that the list stays made of pairs.
        if (!own.hero || !other.hero) continue;
        const bool isOwnFirst = own.key() < other.key();
        turns.push_back(isOwnFirst ? own : other);
        turns.push_back(isOwnFirst ? other : own);
    }
    return turns;
}

}  // namespace

engine::Routine DraftView::ShowTurns() {
    // Keeps the players alive when another match replaces this one.
    const auto match = Match().battlePlayData;
    const std::vector<DraftTurn> turns = TurnsOfBoth();
    for (const char* const part : {"Own", "Opponents", "OwnName", "OpponentsName"})
        Util::SetObjectVisible(object().Find(part), false);
    Say("곧 전투가 시작됩니다.");
    engine::Object* const cells = object().Find("Turns");
    for (std::size_t i = 0; cells && i < turns.size(); ++i) {
        auto* const unit = Util::InstantiateOn<DraftUnit>(PrefabsLib::competitionNormalUnit(), cells);
        if (!unit) break;
        const auto& [hero, player] = turns[i];
        // Asks the match that was kept above and not Host(), which would already belong to the
        // next match after a replacement.
        unit->Show(*hero, player == match->host() ? UnitSide::OWN : UnitSide::ENEMY);
        unit->SetNumber(static_cast<int>(i) + 1);
        if (TheBattle().isCompetitionBrawlMode() && hero->id == player->supportUnitId) unit->SetSupport();
        if (auto* const layout = cells->Get<engine::Grid>()) layout->Reposition();
        // The cells appear one after another: 6 turns take about 0.7 seconds.
        co_await engine::RealSeconds(0.12f);
    }
}

void DraftView::Say(LocalizedText message) const {
    Util::SetUILabel(object().Find("Message"), std::move(message));
}
// Makes the choice final. From here on clicks and a second Confirm are refused by isDecided.
void PopupDraft::Decide(LocalizedText message) {
    m_isDecided = true;
    Say(std::move(message));
    Util::SetButtonEnable(object().Find("Confirm"), false);
    Send();
    // If the opponent was quicker, his message has come already and no other will call GoOn. If he
    // wasn't, this call returns at once and the callback makes the next one.
    GoOn();
}
void PopupDraft::OnTimeUp() {
    // A player who has confirmed in time keeps his choice.
    if (!m_isDecided) DecideForPlayer();
    StartRoutine(WaitForOpponent());
}
// The opponent's client decides for him when the time is over, too. If nothing comes although the own line
// stands, it can't be reached.
engine::Routine PopupDraft::WaitForOpponent() {
    constexpr float patience = 5;
    // The step is remembered at the start, so that the wait ends when the match moves on, when
    // both choices are there, or when the own line breaks.
    const auto isMissing = [step = Match().step()] {
        return Match().registered() && Match().IsStep(step) && !Match().IsStepComplete(step);
    };
    // A late answer is common, so the first 5 seconds pass without a notice.
    co_await engine::RealSeconds(patience);
    if (!isMissing()) co_return;
    MultiplayUserStatusPopup::On("");
    co_await engine::While(isMissing);
    MultiplayUserStatusPopup::Off();
}

void PopupDraft::StopCompetition() {
    // Keeps the question, so that repeated presses don't open several of them.
    if (!m_question) m_question = Match().CancelMatchmaking();
}
void PopupDraft::CloseQuestion() {
    if (m_question) m_question->ClosePanel();
}
void PopupDraft::Close() {
    Util::UseInput(true);  // input may have been blocked on the way to the battle
    CloseQuestion();
    ClosePanel();
}

// ---- Bans

void PopupCompetitionBan::Show() {
    auto* const popup = Util::InstantiateOnUIRoot<PopupCompetitionBan>(PrefabsLib::competitionBanPopup());
    if (popup) popup->ShowPanel();
}

void PopupCompetitionBan::ShowPanelImpl() {
    // Comes before the units, which are drawn differently in this step.
    Begin(Step::Ban, ClientConst::competitionBanTime);
    m_own = ShowUnits("Own", Host());
    m_opponents = ShowUnits("Opponents", Opponent(), {this, &PopupCompetitionBan::BanOpponentUnit});
    Say({"출진 금지할 부대를 {0}기 선택해주세요.", Match().banCount});
    Util::SetUILabel(object().Find("Count"), {"( {0} / {1} )", 0, Match().banCount});
    // Reports choices as they arrive. GoOn finds out by itself whether both are there.
    Match().OnBanSelectedCallback.Add({this, &PopupCompetitionBan::GoOn});
}

// The choice has no list of its own: the marks in the cells hold it, and this collects them. The
// count on the screen and the data sent thus can't differ.
std::vector<int> PopupCompetitionBan::banned() const {
    std::vector<int> ids;
    for (const auto& unit : m_opponents)
        if (unit->isBanned()) ids.push_back(unit->unitId());
    return ids;
}
// A click bans a unit or frees it again. Held units can't be banned, and they are the first
// holdCount cells, as in ShowUnits.
void PopupCompetitionBan::BanOpponentUnit(DraftUnit& unit) {
    const auto place = std::ranges::find(m_opponents, &unit, &engine::Ref<DraftUnit>::get);
    const bool isHeld = place - m_opponents.begin() < Competition().holdCount();
    if (isDecided()) return;
    // The limit applies to new bans alone. With a banCount of 2 and two units banned, a third
    // gives the sound of failure, while a click on one of the two still frees it.
    if (isHeld || (!unit.isBanned() && std::ssize(banned()) >= Match().banCount)) {
        engine::SoundManager::PlaySE(SoundsLib::m_audioclip_fail());
        return;
    }
    unit.SetBanned(!unit.isBanned());
    Util::SetUILabel(object().Find("Count"),
                     {"( {0} / {1} )", static_cast<int>(banned().size()), Match().banCount});
}

void PopupCompetitionBan::Confirm() {
    if (isDecided()) return;
    // The exact number is needed, since BanOpponentUnit doesn't let it grow beyond banCount.
    if (std::ssize(banned()) < Match().banCount)
        return PanelPopupCenterText::Show({"출진 금지할 부대는 {0}기 선택해야 합니다.", Match().banCount}, 1);
    Decide("상대의 출진 금지 부대 선택을 기다리고 있습니다.");
}
void PopupCompetitionBan::Send() {
    if (Match().isStepInvalid()) return;
    // The ids are kept with the player whose units are banned, not with the one who chose them.
    // GoOn therefore finds the opponent's choice under Host().
    Opponent().bannedUnitIds = banned();
    Match().SelectBan();
}
void PopupCompetitionBan::DecideForPlayer() {
    // Skips the held units and keeps the bans made so far. With a banCount of 2 and one ban made,
    // the first free unit behind the held ones is added. The number is counted anew for each unit,
    // and going through BanOpponentUnit keeps the label right.
    for (const auto& unit : m_opponents | std::views::drop(Competition().holdCount()))
        if (!unit->isBanned() && std::ssize(banned()) < Match().banCount) BanOpponentUnit(*unit);
    Confirm();
}

void PopupCompetitionBan::GoOn() {
    // Both Decide and the callback come here, and the second one may find the step complete again.
    // m_isOver is set only after the test for completeness, so an early call doesn't use up the
    // one passage.
    if (!Match().IsStepComplete(Step::Ban) || std::exchange(m_isOver, true)) return;
    // Until now the player didn't see which of his own units he has lost.
    for (const auto& unit : m_own)
        if (Host().IsBanned(unit->unitId())) unit->SetBanned(true);
    Match().GoToStep(Step::Formation);
    StartRoutine(GoToBattleDeck());
}
engine::Routine PopupCompetitionBan::GoToBattleDeck() {
    // The question about leaving goes first, as the draft is moving on by itself.
    CloseQuestion();
    // Gives the player time to see the bans.
    co_await engine::RealSeconds(1.5f);
    // The match may have been cancelled during the wait, so the step is tested again before the
    // lobby opens the formation.
    if (auto* const lobby = PanelCompetitionLobby::instance(); lobby && Match().IsStep(Step::Formation))
        lobby->GotoEditFormation();
    Close();
}

// ---- The order of turns

void PopupCompetitionOrderSelect::Show(float remainingTime) {
    auto* const popup =
        Util::InstantiateOnUIRoot<PopupCompetitionOrderSelect>(PrefabsLib::competitionSelectOrderPopup());
    if (!popup) return;
    // Has to be set before ShowPanel, because ShowPanelImpl reads it for the clock.
    popup->m_prevRemainingTime = remainingTime;
    popup->ShowPanel();
}

void PopupCompetitionOrderSelect::ShowPanelImpl() {
    // Time left from the step before is added: with 4 seconds left the clock starts at 4 plus the
    // usual time.
    Begin(Step::Order, m_prevRemainingTime + ClientConst::competitionOrderTime);
    CompetitionBattle::MakeSpawnInfos();
    // One entry for each place in the order, holding a unit's id. 0 marks a free place.
    m_orders.assign(static_cast<std::size_t>(Match().battleUnitCount), 0);
    m_own = ShowUnits("Own", Host(), {this, &PopupCompetitionOrderSelect::OrderOwnUnit});
    ShowOpponents();
    Say("아군 부대의 순서를 정해주세요.");
    // When a formation arrives, the opponent's units are drawn again, and this time perhaps with
    // their agility.
    Match().OnFormationSetCallback.Add({this, &PopupCompetitionOrderSelect::ShowOpponents});
    Match().OnOrderSetCallback.Add({this, &PopupCompetitionOrderSelect::GoOn});
}
// The opponent's agility is hidden until his formation is complete.
void PopupCompetitionOrderSelect::ShowOpponents() {
    // The cells are made anew, so a value that was hidden before comes back without further work
    // once isKnown holds.
    m_opponents = ShowUnits("Opponents", Opponent());
    const bool isKnown =
        TheBattle().isCompetitionBrawlMode() || Opponent().formation.Count() == Match().battleUnitCount;
    if (!isKnown)
        for (const auto& unit : m_opponents) unit->HideAgi();
}

// Gives the hero the first free place in the order, or takes its place away. The other heroes keep theirs.
void PopupCompetitionOrderSelect::OrderOwnUnit(DraftUnit& unit) {
    if (isDecided()) return;
    // With 11, 12 and 13 in place, a click on 12 leaves 11, 0 and 13. The next new unit then
    // becomes number 2, and 13 stays number 3. If no place is free, a unit without one stays
    // without.
    const auto own = std::ranges::find(m_orders, unit.unitId()), free = std::ranges::find(m_orders, 0);
    if (own != m_orders.end())
        *own = 0;
    else if (free != m_orders.end())
        *free = unit.unitId();
    // All labels are derived from m_orders again, so that they can't drift from what is sent. A
    // unit that isn't in the list gets 0, which hides its number.
    for (const auto& each : m_own) {
        const auto place = std::ranges::find(m_orders, each->unitId());
        each->SetNumber(place == m_orders.end() ? 0 : static_cast<int>(place - m_orders.begin()) + 1);
    }
    unit.RaiseHand();
}

void PopupCompetitionOrderSelect::Confirm() {
    if (isDecided()) return;
    // A single free place is enough to refuse.
    if (std::ranges::count(m_orders, 0) > 0)
        return PanelPopupCenterText::Show("모든 부대의 순서를 지정해야 합니다.", 1);
    Decide("상대의 부대 순서 설정을 기다리고 있습니다.");
}
void PopupCompetitionOrderSelect::Send() {
    if (Match().isStepInvalid()) return;
    Host().order = m_orders;
    Match().SetOrder();
}
void PopupCompetitionOrderSelect::DecideForPlayer() {
    // Units that have a place are skipped, because a click would take it away. If 12 was put first
    // and 11 and 13 have no place, the result is 12, 11, 13.
    for (const auto& unit : m_own)
        if (std::ranges::count(m_orders, unit->unitId()) == 0) OrderOwnUnit(*unit);
    Confirm();
}

void PopupCompetitionOrderSelect::GoOn() {
    // The same guard as for the bans: it lets one call through, and only when both orders are
    // known.
    if (!Match().IsStepComplete(Step::Order) || std::exchange(m_isOver, true)) return;
    CloseQuestion();
    // Nothing can be decided or left any more, so the controls go before the turns are shown.
    for (const char* const part : {"Confirm", "Leave", "Time"})
        Util::SetObjectVisible(object().Find(part), false);
    // The way to the battle and the display of the turns run side by side, and neither waits for
    // the other here.
    StartRoutine(CompetitionBattle::GotoBattleMap());
    StartRoutine(ShowTurns());
}
