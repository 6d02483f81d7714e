/*
 * Keeps one list of units in which places 0 and 1, 2 and 3 and so on are pairs, and walks through
 * it with runningBattle.currentUnitIdx. InitUnitTurn builds the list from both parties for each
 * turn of the battle, and NextUnit moves the index on and starts a new turn when it runs past the
 * end. Changes of stats raise m_version, and UpdateUnitTurnOrder sorts again when that number
 * differs from m_sortedVersion. Sorting can put another unit at the same index, so
 * DescribeUnitInTurn has to copy the unit in turn to runningBattle after each change of list or
 * index.
 */
#include "battle/flow/unit_turn_order.h"

#include "battle/effects/effect_turn.h"
#include "battle/flow/battle_match.h"
#include "battle/flow/control_flow.h"
#include "battle/record/battle_recorder.h"
#include "battle/record/unit_records.h"
#include "battle/units/troop_man.h"
#include "battle/units/unit_figure.h"
#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "player/user_data_util.h"
#include "pvp/arena/arena_util.h"
#include "pvp/brawl/brawl_tags.h"
#include "pvp/user_spells/order_spells.h"

using EnumData::BattleMode;
using Units = UnitTurnOrder::Units;
using SpecificCount = UnitData::SpecificCount;
using Zorvik::UnitSide;

static const char* const turnTypeKey = "turntype";
void UnitTurnOrder::LoadLastTurnType() {
    const int stored = engine::Stored().GetInt(turnTypeKey);
    // Any stored number other than that of OneByOne counts as BySide, so an unknown value can't
    // end up in PvpTurnType.
    PvpTurnType = stored == ToInt(TurnType::OneByOne) ? TurnType::OneByOne : TurnType::BySide;
}
void UnitTurnOrder::SaveTurnTypeTo(TurnType type) {
    PvpTurnType = type;
    engine::Stored().SetInt(turnTypeKey, ToInt(type));
}

// ---- The order

static bool IsQuicker(const UnitData* a, const UnitData* b) {
    // Null entries go behind units, and two nulls count as equal, which keeps the comparison valid
    // for a sort.
    if (!a || !b) return a != nullptr;
    return TheBattle().isArenaMode() ? ByAgiArenaMode(*a, *b) : ByAgi(*a, *b);
}
void UnitTurnOrder::SortUnitByAgi(Units& units) { std::ranges::stable_sort(units, IsQuicker); }

// Swaps each named unit into its place. Units 7, 8, 9 with the ids 9, 0, 7 become 9, 8, 7: the
// first step swaps 7 and 9, the 0 leaves its place alone, and 7 already stands last. An id without
// a unit is skipped too, and lists of different lengths change nothing. The ids other than 0 must
// be distinct, since a repeated one would pull a unit out of the place it has just got.
void UnitTurnOrder::SortUnitOrder(Units& units, std::span<const int> unitIds) {
    if (units.size() != unitIds.size()) return;
    for (std::size_t i = 0; i < unitIds.size(); ++i) {
        const auto found = std::ranges::find_if(
            units, [id = unitIds[i]](const UnitData* unit) { return unit && unit->unitId() == id; });
        if (unitIds[i] != 0 && found != units.end()) std::swap(units[i], *found);
    }
}

// Own units A, B, C against X, Y give the pairs A X, B Y, C X, because the remainder makes the
// smaller party start over. Neither party may be empty, or the remainder would divide by zero;
// InitUnitTurn checks this first.
Units UnitTurnOrder::BuildUnitTurnOrderOneByOne(const Units& own, const Units& opponents) {
    Units order;
    for (std::size_t i = 0; i < std::max(own.size(), opponents.size()); ++i) {
        order.push_back(own[i % own.size()]);
        order.push_back(opponents[i % opponents.size()]);
    }
    SortUnitTurnOrderOneByOne(order, true);
    return order;
}

void UnitTurnOrder::SortUnitTurnOrderOneByOne(Units& order, bool sortAgi) {
    // A unit with a SwapSlot count stays where a spell put it, and so does its partner, until
    // FinishTurnCycle sets the count back to 0.
    const auto keepsItsPlace = [](const UnitData* unit) {
        return !unit || unit->specificCounts[ToInt(SpecificCount::SwapSlot)] > 0;
    };
    // Compares within pairs, never across them. Units of equal speed aren't swapped.
    for (std::size_t i = 0; sortAgi && i + 1 < order.size(); i += 2)
        if (!keepsItsPlace(order[i]) && !keepsItsPlace(order[i + 1]) && IsQuicker(order[i + 1], order[i]))
            std::swap(order[i], order[i + 1]);
    // A spell can put a unit elsewhere in the order, once.
    std::vector<std::pair<std::size_t, UnitData*>> moved;
    // All moved units are lifted out before the first is put down. If the unit at 0 goes to 3 and
    // the one at 3 goes to 0, writing at once would lose one of them. A place that is vacated and
    // not filled stays null, so readers of the order have to expect null entries.
    for (UnitData*& unit : order)
        if (const auto place = unit ? OrderSpells::TakeSwapOrder(*unit) : std::nullopt;
            place && *place < order.size())  // the opponent's client can name any place
            moved.emplace_back(*place, std::exchange(unit, nullptr));
    for (const auto& [place, unit] : moved) order[place] = unit;
}

void UnitTurnOrder::UpdateUnitTurnOrder(bool sortAgi) {
    if (m_sortedVersion == m_version) return;
    // When sides take turns there is nothing to sort, but the version is still marked as seen and
    // the event raised.
    if (runningBattle.isOrderedUnitTurn) SortUnitTurnOrderOneByOne(unitTurnOrder, sortAgi);
    m_sortedVersion = m_version;  // sorting reads stats, which may count as a change
    DescribeUnitInTurn();
    OnUpdatedUnitTurnOrder.Raise();
}

static std::vector<int> PickedOrder() {
    // The result has five places, with 0 where nobody was picked. SortUnitOrder thus leaves a
    // party of another size as it is.
    std::vector<int> ids(5);
    for (const auto& [place, pick] : TheBattle().pickedUnitSrls)
        if (pick.order >= 0 && pick.order < static_cast<int>(ids.size()))
            ids[static_cast<std::size_t>(pick.order)] = pick.unitID;
    return ids;
}

// The side with which the unit has its turns. A unit with HIDE_DEF always belongs to the side that acts, but
// has its turns with the party that it came with.
static UnitSide SideInOrder(const UnitData& unit) {
    if (!unit.Has(EnumData::spAction::HIDE_DEF)) return unit.unitSide();
    return unit.uid() == UserDataUtil::Side2UId(UnitSide::OWN) ? UnitSide::OWN : UnitSide::ENEMY;
}

static Units Party(UnitSide side) {
    const SceneDataPipe& battle = TheBattle();
    // In other modes both parties are empty, and InitUnitTurn then leaves the order empty.
    if (!battle.isArenaMode() && !battle.isMultiplayMode()) return {};
    const bool isOwn = side == UnitSide::OWN;
    Units party = TroopMan::instance().allUnitData();
    // A large unit has one turn, not one for each of its tiles.
    std::erase_if(party,
                  [side](const UnitData* unit) { return unit->isExtraTile() || SideInOrder(*unit) != side; });
    if (battle.isArenaMode()) {  // doubles follow the heroes, whose order was chosen
        const auto isHero = [](const UnitData* unit) { return !unit->userUnit().isClone; };
        // The doubles are cut off before the sort because SortUnitOrder wants as many units as
        // ids. With five heroes and two doubles, the party shrinks from 7 to 5, is sorted, and
        // gets the two back at its end.
        const Units doubles(std::ranges::stable_partition(party, isHero).begin(), party.end());
        party.resize(party.size() - doubles.size());
        UnitTurnOrder::SortUnitOrder(party, isOwn ? PickedOrder() : ArenaUtil::GetEnemyNpcUnitIdOrder());
        party.insert(party.end(), doubles.begin(), doubles.end());
        return party;
    }
    if (battle.isCompetitionBrawlMode())
        std::erase_if(party, [](const UnitData* unit) { return BrawlTags::IsInQueue(*unit); });
    const std::uint64_t uid = isOwn ? runningMatch.hostUid : runningMatch.opponentUid;
    if (const BattleMatch* const match = BattleMatch::Current())
        UnitTurnOrder::SortUnitOrder(party, match->GetUnitOrder(uid));
    return party;
}

// LeaveTurnTo corrects a pair whose speeds have changed since the two were put in order: whoever was in turn
// as the player left the battle goes on.
static void LeaveTurnTo(UnitSide side, Units& order) {
    // An index of -1 becomes a huge number here and fails the check below.
    const auto place = static_cast<std::size_t>(runningBattle.currentUnitIdx);
    if (place >= order.size()) return;
    // Flipping the lowest bit gives the partner: 4 leads to 5, and 5 to 4. The order is built in
    // pairs, so the partner of a valid place exists.
    UnitData *&inTurn = order[place], *&other = order[place ^ 1];
    if (inTurn && other && inTurn->unitSide() != side && other->unitSide() == side) std::swap(inTurn, other);
}

void UnitTurnOrder::InitUnitTurn() {
    // Read before the reset below, since LeaveTurnTo needs the side that was stored.
    const UnitSide owner = runningBattle.currentTurnOwner;
    m_version = 0;
    // Differs from m_version, so the next UpdateUnitTurnOrder sorts even if no stat changes until
    // then.
    m_sortedVersion = -1;
    unitTurnOrder.clear();
    runningBattle.currentTurnOwner = UnitSide::NUM;
    // With the list empty this clears the unit in turn, so the early returns below leave no unit
    // of the previous order behind.
    DescribeUnitInTurn();
    if (!runningBattle.isOrderedUnitTurn) return;
    m_ownOrder = Party(UnitSide::OWN);
    m_opponentOrder = Party(UnitSide::ENEMY);
    if (m_ownOrder.empty() || m_opponentOrder.empty()) return;

    unitTurnOrder = BuildUnitTurnOrderOneByOne(m_ownOrder, m_opponentOrder);
    if (TheBattle().isLoadedBattle && !runningBattle.isBattleStart) LeaveTurnTo(owner, unitTurnOrder);
    for (UnitData* const unit : unitTurnOrder) unit->specificCounts[ToInt(SpecificCount::Pincer)] = 0;
    DescribeUnitInTurn();
    // Before the battle starts nobody else marks the first unit. Later NextUnit, which calls this
    // method for a new turn, shows the marker itself.
    if (!runningBattle.isBattleStart) ChangeUnitInTurn(nullptr, unitTurnOwner());
    OnUpdatedUnitTurnOrder.Raise();
}

void UnitTurnOrder::FollowStats() {
    for (UnitData* const unit : unitTurnOrder)
        unit->userUnit().onChangedStat.Add({this, &UnitTurnOrder::OnChangedUnitStat});
}

// ---- The next unit

UnitData* UnitTurnOrder::unitTurnOwner() const {
    // The cast turns a negative index into a huge one, so a single comparison covers both ends.
    const auto place = static_cast<std::size_t>(runningBattle.currentUnitIdx);
    return place < unitTurnOrder.size() ? unitTurnOrder[place] : nullptr;
}

int UnitTurnOrder::currentUnitTurn() const {
    // In an order of 10 units, place 3 of turn 2 gives 3 + 2 * 10 = 23. Units that were passed
    // over count as well.
    return runningBattle.currentUnitIdx + runningBattle.currentTurn * static_cast<int>(unitTurnOrder.size());
}

void UnitTurnOrder::SetCurrentUnitIdx(int idx) {
    runningBattle.currentUnitIdx = idx;
    DescribeUnitInTurn();
}

bool UnitTurnOrder::StillHasItsTurn(const UnitData& unit) const {
    if (!runningBattle.isOrderedUnitTurn) return true;
    // Looks from the current place to the end. In A X B Y C X at place 2, X still has a turn at
    // place 5, while A has none left. The index can be negative, hence the lower bound.
    const auto passed = static_cast<std::size_t>(std::max(runningBattle.currentUnitIdx, 0));
    return std::ranges::count(unitTurnOrder | std::views::drop(passed), &unit) > 0;
}

void UnitTurnOrder::DescribeUnitInTurn() {
    const UnitData* const unit = unitTurnOwner();
    runningBattle.unitInTurn = unit ? unit->unitIndex : 0;
    runningBattle.unitTurnOwner = unit ? std::optional(unit->unitSide()) : std::nullopt;
}

// No event tells of this change: the turn that has begun goes on with another unit.
void UnitTurnOrder::ChangeUnitInTurn(const UnitData* from, const UnitData* to) {
    // Hiding comes before showing, so a unit that is both from and to ends up marked.
    if (from && from->figure) from->figure->ShowRoleMarker(false);
    if (to && to->figure) to->figure->ShowRoleMarker(true);
    if (!to) return;
    runningBattle.currentTurnOwner = to->unitSide();
    if (runningBattle.isBattleStart) std::make_shared<EffectTurnOwner>(to->unitSide())->Apply();
}

// Dead units are passed over, and once also a unit that a spell holds back.
static bool IsPassedOver(UnitData* unit) {
    // The pause is asked for last because asking uses it up; a dead unit is passed over without
    // spending it.
    return !unit || unit->isDead() || OrderSpells::TakePauseOrder(*unit);
}

// False when the order has no further unit.
bool UnitTurnOrder::GoToNextUnit() {
    // The index moves even when the answer is false. It then equals the size of the order,
    // unitTurnOwner() gives null, and NextUnit takes that as the end of the turn.
    SetCurrentUnitIdx(runningBattle.currentUnitIdx + 1);
    return runningBattle.currentUnitIdx < static_cast<int>(unitTurnOrder.size());
}

// The match hears of each turn: it notices by that when a player does nothing for long.
void UnitTurnOrder::NoteControlTurn() const {
    UnitData* const unit = unitTurnOwner();
    BattleMatch* const match = BattleMatch::Current();
    if (unit && match) match->UpdateLastControlTurns(*unit);
}

// Goes from the unit in turn to the first one that can act, or past the end.
void UnitTurnOrder::SkipUnitsThatCantAct() {
    while (IsPassedOver(unitTurnOwner()) && GoToNextUnit()) NoteControlTurn();
}

// Reading a speed computes it anew, which tells when it has changed.
void UnitTurnOrder::ReadSpeeds() const {
    for (const UnitData* const unit : unitTurnOrder)
        if (unit) unit->userUnit().agi();
}

UnitSide UnitTurnOrder::NextUnit(bool frontCheck) {
    runningBattle.currentTurnOwner = UnitSide::NUM;
    for (UnitData* const unit : unitTurnOrder)
        if (unit) unit->userUnit().InvalidateStat();
    // Has to precede the sorting below: a changed speed raises m_version through
    // OnChangedUnitStat, and without that UpdateUnitTurnOrder would see nothing to do.
    ReadSpeeds();
    if (!unitTurnOwner()) return UnitSide::NUM;
    // Two separate variables, since joining the calls with || would skip the fallen units whenever
    // a resting one was replaced.
    const bool isUnitTagged = SetUnitTag(), isDeadTagged = SetDeadTag();
    if (isUnitTagged || isDeadTagged) TroopMan::instance().UpdateAllSongAura();

    const int turnBefore = runningBattle.currentTurn, pairBefore = runningBattle.currentUnitIdx / 2;
    // After SetUnitTag the index stays, because the replacement acts in this very turn.
    if (frontCheck && !isUnitTagged) {
        bool isSorted = false;
        while (GoToNextUnit()) {
            // Sorting waits for an even place, where neither unit of the pair has acted. A swap
            // after stepping from 4 to 5 could give the first unit a second turn and the other
            // none. One sort per call is enough, as it covers all pairs.
            const bool startsPair = runningBattle.currentUnitIdx % 2 == 0;
            if (startsPair && !std::exchange(isSorted, true)) UpdateUnitTurnOrder(true);
            NoteControlTurn();
            if (!IsPassedOver(unitTurnOwner())) break;
        }
    }
    if (!unitTurnOwner()) {
        std::make_shared<EffectUnitTurnIdx>(0)->Apply();
        Turns().EndTurn();
        Turns().NextTurn();
        InitUnitTurn();
        NoteControlTurn();
    }
    // The pair number alone doesn't show a new turn: in an order of two units, place 1 and the
    // following place 0 both belong to pair 0.
    const bool isNewTurn = runningBattle.currentTurn != turnBefore;
    m_hasPairChanged = isNewTurn || runningBattle.currentUnitIdx / 2 != pairBefore;
    if (runningBattle.isBattleStart) {
        if (m_hasPairChanged) {
            UpdateUnitTurnOrder(true);
            // The sort may have brought a dead or paused unit to the current place.
            SkipUnitsThatCantAct();
            if (!unitTurnOwner()) SetCurrentUnitIdx(0);
        }
        // Rises by one per call, however many units were passed over, unlike currentUnitTurn().
        ++currentUnitTurnIdx;
    }
    std::make_shared<EffectUnitTurnIdx>(runningBattle.currentUnitIdx)->Apply();
    if (isNewTurn) FinishTurnCycle();
    UnitData* const next = unitTurnOwner();
    if (!next) return UnitSide::NUM;
    // A unit with HIDE_DEF may stand on the other side at this moment; it is brought back to its
    // own party for its turn. The side to return is read after that.
    if (const UnitSide side = SideInOrder(*next); next->unitSide() != side)
        BattleRecorder::Manager::RecordChangeUnitSide(*next, side);
    if (next->figure) next->figure->ShowRoleMarker(true);
    return next->unitSide();
}

void UnitTurnOrder::FinishTurnCycle() {
    Turns().OnTurnCycleCompleted.Raise();
    for (UnitData* const unit : unitTurnOrder) {
        if (!unit) continue;
        // The answer is dropped on purpose: a swap that is still waiting gets used up here instead
        // of moving the unit in a later sort.
        OrderSpells::TakeSwapOrder(*unit);
        unit->specificCounts[ToInt(SpecificCount::SwapSlot)] = 0;
    }
    if (TheBattle().isCompetitionBrawlMode()) BrawlTags::instance().FinishQueueRest();
}

void UnitTurnOrder::OnUnitTurnComplete(UnitData& unit) {
    ++unit.specificCounts[ToInt(SpecificCount::ActionTurn)];
    BattleRecorder::Manager::Record(
        std::make_shared<EffectUnitSpecificCount>(SpecificCount::ActionTurn, unit, 1));
    if (unit.figure) unit.figure->ShowRoleMarker(false);
    OnUnitTurnCompleted.Raise();
}

// ---- The beginning of a turn

void UnitTurnOrder::RefreshAtTurnStart() {
    // Clearing the flag lets a pair be sorted here once, at its first turn, and not when its
    // second unit begins.
    if (!std::exchange(m_hasPairChanged, false)) return;
    if (!runningBattle.isOrderedUnitTurn || m_sortedVersion == m_version) return;
    const UnitData* const before = unitTurnOwner();
    UpdateUnitTurnOrder(true);
    const UnitData* const now = unitTurnOwner();
    if (now == before) return;
    const auto place = std::ranges::find(unitTurnOrder, before);
    // If a dead unit was sorted into the current place, the index follows the living one. With the
    // living unit at 4 and the dead one at 5, the sort swaps them and the index goes to 5.
    if (now && now->isDead() && before && place != unitTurnOrder.end())
        std::make_shared<EffectUnitTurnIdx>(static_cast<int>(place - unitTurnOrder.begin()))->Apply();
    else
        ChangeUnitInTurn(before, now);
}

bool UnitTurnOrder::RepairUnitInTurn() {
    const UnitData* const before = unitTurnOwner();
    if (!runningBattle.isOrderedUnitTurn || !before || before->isAlive()) return false;
    // Forces the sort, for UpdateUnitTurnOrder returns at once while the two versions agree.
    InvalidateUnitTurnOrder();
    UpdateUnitTurnOrder(true);
    SkipUnitsThatCantAct();
    // Past the end the turn goes to place 0 of the same order; no new turn of the battle begins
    // here.
    if (!unitTurnOwner()) std::make_shared<EffectUnitTurnIdx>(0)->Apply();
    ChangeUnitInTurn(before, unitTurnOwner());
    return true;
}

// ---- Units that wait take the place of others

// A unit that has to rest gives this very turn to the unit that was chosen to replace it.
bool UnitTurnOrder::SetUnitTag() {
    UnitData* const resting = unitTurnOwner();
    if (!TheBattle().isCompetitionBrawlMode() || !resting || !BrawlTags::taggingUnitData() ||
        !BrawlTags::IsResting(*resting))
        return false;
    resting->ConditionTriggerUnitDied();
    ReplaceInOrder(*resting, *BrawlTags::taggingUnitData());
    OnUnitTagCompleted.Raise();
    return true;
}

// Replaces units that have fallen, beginning with the one that fell last.
bool UnitTurnOrder::SetDeadTag() {
    if (!TheBattle().isCompetitionBrawlMode()) return false;
    // A copy, because ReplaceInOrder writes into unitTurnOrder during the loop.
    Units dead = unitTurnOrder, replacements;
    std::erase_if(dead, [](const UnitData* unit) { return !unit || unit->isAlive(); });
    // Deaths in turns 3, 9 and 5 are handled as 9, 5, 3. A unit for which no replacement is found
    // keeps its place.
    std::ranges::stable_sort(dead, std::greater(), &UnitData::deadUnitTurn);
    for (UnitData* const unit : dead) {
        UnitData* const replacement = BrawlTags::instance().UnitAutoTagAction(*unit);
        if (!replacement) continue;
        replacements.push_back(replacement);
        ReplaceInOrder(*unit, *replacement);
    }
    if (replacements.empty()) return false;
    BrawlTags::instance().SetAutoTagUnitDatas(replacements);
    for (UnitData* const unit : replacements)
        unit->SetCompleteAction(false, EnumData::UnitActionChangeReason::normal);
    OnUnitTagCompleted.Raise();
    return true;
}

void UnitTurnOrder::ReplaceInOrder(UnitData& unit, UnitData& replacement) {
    // A unit of the smaller party can stand in several places, and a search would find the first.
    // For the unit in turn the index names the right one: in A X B Y C X at place 5, searching for
    // X would give 1. The unit must be in the order, or the write below would go past its end.
    const auto place = unitTurnOwner() == &unit ? unitTurnOrder.begin() + runningBattle.currentUnitIdx
                                                : std::ranges::find(unitTurnOrder, &unit);
    *place = &replacement;
    // The newcomer brings its own speed, so the pair has to be compared anew.
    InvalidateUnitTurnOrder();
    DescribeUnitInTurn();
    BrawlTags::NoteReplacement(unit, replacement);
}
