/*
 * Keeps the units of a battle and answers questions about them. One list owns the units, while the
 * others point to them by side, index, srl and joining order. RegisterUnit, UnregisterUnit and
 * ChangeUnitSide have to keep these views in step, since the searches and counts read them without
 * checking one against another. The two functions at the end give the orders in which units are
 * sorted by agility.
 */
#include "battle/units/troop_man.h"

#include "battle/ai/unit_ai.h"
#include "battle/rules/sides.h"
#include "battle/units/unit_figure.h"
#include "core/battle/running_battle.h"
#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "data/kinds.h"
#include "data/tables/units.h"

using UnitSide = TroopMan::UnitSide;

// GetUnitsBySide returns a reference, so the empty answer for a side without a list needs an
// object that outlives the call.
static const TroopMan::Units noUnits;

static bool IsCounted(const UnitData& unit) { return !unit.isMapObjectUnit; }

// m_owned keeps the unit for good: UnregisterUnit takes it out of the other views but doesn't free
// it, so the same unit can be registered again.
UnitData& TroopMan::Add(std::unique_ptr<UnitData> unit) {
    UnitData& added = *m_owned.emplace_back(std::move(unit));
    RegisterUnit(added);
    return added;
}

// May be called again for a unit that is already listed, because join adds only what is missing.
void TroopMan::RegisterUnit(UnitData& unit) {
    const auto join = [&unit](Units& units) {
        const bool isNew = std::ranges::find(units, &unit) == units.end();
        if (isNew) units.push_back(&unit);
        return isNew;
    };
    if (join(m_units)) {
        // A unit that comes back, since its spawn was undone and done again, keeps the index by which records
        // name it.
        if (unit.unitIndex == 0) {
            // Indexes begin at 1, as 0 means that none was given. The unit is pushed first, so the
            // new size is its index: the first unit gets 1 and sits in slot 0.
            m_index2Unit.push_back(&unit);
            unit.unitIndex = static_cast<std::uint32_t>(m_index2Unit.size());
        }
        // Fills the slot again that UnregisterUnit emptied when the unit left.
        m_index2Unit[unit.unitIndex - 1] = &unit;
    }
    // emplace keeps an existing entry, so a user's side is that of the first unit that joined with
    // this uid.
    if (join(m_side2Units.at(static_cast<std::size_t>(unit.unitSide()))))
        m_uid2Side.emplace(unit.uid(), unit.unitSide());
    m_srl2Unit.emplace(unit.srl(), &unit);
    // Raised last, when a listener can already find the unit in each view. A unit that still has
    // its figure isn't announced.
    if (!unit.figure) onJoined.Raise(unit);
}

void TroopMan::UnregisterUnit(UnitData& unit) {
    if (std::erase(m_units, &unit) == 0) return;
    std::erase(m_side2Units.at(static_cast<std::size_t>(unit.unitSide())), &unit);
    // The slot is emptied rather than erased. Erasing it would shift the units behind it away from
    // the indexes by which they are named.
    m_index2Unit[unit.unitIndex - 1] = nullptr;
    m_srl2Unit.erase(unit.srl());
    if (unit.figure) unit.figure->object().DestroyNow();
}

// Puts the units named in first at the front, in that order. A unit not in it gets the place
// first.size(), and the stable sort keeps such units in their old order behind the rest: with
// first {B, A}, the list A, C, B, D becomes B, A, C, D. Indexes are then given anew from 1 without
// gaps, so an index taken before the call may name another unit after it.
void TroopMan::JoinAnew(const Units& first) {
    const auto place = [&first](UnitData* unit) { return std::ranges::find(first, unit) - first.begin(); };
    std::ranges::stable_sort(m_units, {}, place);
    for (Units& side : m_side2Units) std::ranges::stable_sort(side, {}, place);
    m_index2Unit = m_units;
    for (std::size_t i = 0; i < m_units.size(); ++i)
        m_units[i]->unitIndex = static_cast<std::uint32_t>(i + 1);
}

void TroopMan::ChangeUnitSide(UnitData& unit, UnitSide side) {
    // Must come before SetUnitSide, because unitSide() still has to name the list that the unit is
    // leaving.
    std::erase(m_side2Units.at(static_cast<std::size_t>(unit.unitSide())), &unit);
    unit.SetUnitSide(side);
    Units& troop = m_side2Units.at(static_cast<std::size_t>(side));
    if (std::ranges::find(troop, &unit) == troop.end()) troop.push_back(&unit);
    // A unit of several parts takes them along to the new side. The call for an extra tile ends
    // here, so the parts don't go through the units again.
    if (!unit.isExUnit || unit.isExtraTile()) return;
    for (UnitData* const part : m_units)
        if (part != &unit && &part->baseUnit() == &unit) ChangeUnitSide(*part, side);
}

const TroopMan::Units& TroopMan::GetUnitsBySide(UnitSide side) const {
    const auto place = static_cast<std::size_t>(side);
    return place < m_side2Units.size() ? m_side2Units[place] : noUnits;
}

TroopMan::Units TroopMan::GetUnitsByGroup(UnitGroup group) const {
    Units units;
    for (const UnitSide side : {UnitSide::OWN, UnitSide::ALLY, UnitSide::ENEMY, UnitSide::ENEMYALLY}) {
        if (!UnitCommonFunc::CheckUnitGroup(side, group)) continue;
        const Units& troop = GetUnitsBySide(side);
        units.insert(units.end(), troop.begin(), troop.end());
    }
    return units;
}

TroopMan::Units TroopMan::GetOrderedUnits(UnitSide side) const {
    Units units = GetUnitsBySide(side);
    // Filters the copy, so the troop's own list keeps its extra tiles and inactive units.
    std::erase_if(units, [](UnitData* unit) { return unit->isExtraTile() || !unit->isActive(); });
    return units;
}

UnitData* TroopMan::GetUnitByIndex(std::uint32_t unitIndex) const {
    // The subtraction is unsigned, so index 0 wraps to the largest value and fails the range
    // check. Null also comes back for a unit that has left.
    return unitIndex - 1 < m_index2Unit.size() ? m_index2Unit[unitIndex - 1] : nullptr;
}

UnitData* TroopMan::GetUnitBySrl(std::uint64_t srl) const {
    const auto found = m_srl2Unit.find(srl);
    return found == m_srl2Unit.end() ? nullptr : found->second;
}

template <class Matches>
static UnitData* First(const TroopMan::Units& units, const Matches& matches) {
    const auto found = std::ranges::find_if(units, [&](UnitData* unit) { return matches(*unit); });
    return found == units.end() ? nullptr : *found;
}

UnitData* TroopMan::GetUnitID2Unit(int unitId, std::string_view nickName, UnitSide side) const {
    // Without a nickname, the unit that bears its table row's own name is meant, so one with a
    // special nick isn't found this way.
    if (nickName.empty())
        if (const Unit* const row = Rows<Unit>()[unitId]) nickName = row->name;
    return First(m_units, [&](const UnitData& unit) {
        return unit.unitId() == unitId && unit.nickName == nickName &&
               (side == UnitSide::NUM || unit.unitSide() == side);
    });
}

TroopMan::Units TroopMan::GetUnitID2Units(int unitId) const {
    Units units = m_units;
    std::erase_if(units, [=](const UnitData* unit) { return unit->unitId() != unitId; });
    return units;
}

UnitData* TroopMan::FindUnitOnGrid(IntVector2 gridPos) const {
    return First(m_units, [=](const UnitData& unit) { return !unit.IsDead() && unit.gridPos() == gridPos; });
}

UnitData* TroopMan::GetLeaderUnit(UnitSide side) const {
    UnitData* const leader = First(GetUnitsBySide(side), std::mem_fn(&UnitData::isLeader));
    // The leader found may be a part of a larger unit, so its base unit is given.
    return leader ? &leader->baseUnit() : nullptr;
}

UnitData* TroopMan::GetBackUpAliveUnit(int unitId, UnitSide side) const {
    return First(GetUnitsBySide(side), [=](const UnitData& unit) {
        return unit.unitId() != unitId && unit.isAlive() && !unit.isHiddenByEvent();
    });
}

UnitSide TroopMan::GetSideByUserId(std::uint64_t uid) const {
    const auto found = m_uid2Side.find(uid);
    return found == m_uid2Side.end() ? UnitSide::NUM : found->second;
}

template <class Matches>
int TroopMan::Count(UnitSide side, const Matches& matches) const {
    // Map object units are left out here, before the caller's test. A count that shouldn't skip
    // them can't go through this method.
    return static_cast<int>(std::ranges::count_if(
        GetUnitsBySide(side), [&](const UnitData* unit) { return IsCounted(*unit) && matches(*unit); }));
}

int TroopMan::GetAliveUnitCnt(UnitSide side) const {
    const bool isBrawl = TheBattle().isCompetitionBrawlMode();
    return Count(side, [=](const UnitData& unit) {
        // In a brawl, units that don't attack aren't counted as alive. The count by group below
        // makes no such exception.
        return unit.isAlive() && !(isBrawl && unit.userUnit().isNonAggressionUnit());
    });
}
int TroopMan::GetAliveUnitCnt(UnitGroup group) const {
    return static_cast<int>(std::ranges::count_if(
        GetUnitsByGroup(group), [](const UnitData* unit) { return IsCounted(*unit) && unit->isAlive(); }));
}
int TroopMan::GetDeadUnitCnt(UnitSide side) const {
    // isDead and IsDead are two different methods, and the counts around this one use IsDead;
    // exchanging them may change the result.
    return Count(side, [](const UnitData& unit) { return unit.isDead(); });
}
int TroopMan::GetAvailableUnitCnt(UnitSide side) const {
    return Count(side, [](const UnitData& unit) { return !unit.IsDead(); });
}
int TroopMan::GetRetreatUnitCnt(UnitSide side) const {
    // Goes over the troop directly instead of through Count, so map object units are counted here.
    return static_cast<int>(std::ranges::count_if(
        GetUnitsBySide(side), [](const UnitData* unit) { return unit->IsDead() && unit->isRetreatUnit; }));
}
int TroopMan::GetActionNoCompletedUnitCnt(UnitSide side) const {
    return Count(side, [](const UnitData& unit) { return !unit.IsDead() && !unit.isCompleteAction(); });
}
int TroopMan::CountUnitsByUnitType(UnitSide side, EnumData::unitType type) const {
    return Count(side,
                 [=](const UnitData& unit) { return unit.isAlive() && unit.userUnit().jobStyle() == type; });
}

// Above zero when the opposing sides together have more living military than civil officials: 3
// against 1 gives 2. Units of other types don't change the result.
int TroopMan::CompareOppositeUnitType(UnitSide side) const {
    int difference = 0;
    for (const UnitSide opposite : UnitCommonFunc::GetOppositSides(side))
        difference += CountUnitsByUnitType(opposite, EnumData::unitType::militaryOfficial) -
                      CountUnitsByUnitType(opposite, EnumData::unitType::civilOfficial);
    return difference;
}
int TroopMan::CountOppositeNoAtkUnits(UnitSide side) const {
    int count = 0;
    for (const UnitSide opposite : UnitCommonFunc::GetOppositSides(side))
        count += Count(opposite, [](const UnitData& unit) {
            // Healers are left out as well, so this is not simply the number of units that aren't
            // military officials.
            return unit.isAlive() && unit.userUnit().jobStyle() != EnumData::unitType::militaryOfficial &&
                   !Util::IsHealer(unit.userUnit().jobType());
        });
    return count;
}
int TroopMan::CountOppositeNoArtUnits(UnitSide side) const {
    int count = 0;
    for (const UnitSide opposite : UnitCommonFunc::GetOppositSides(side))
        count += Count(opposite, [](const UnitData& unit) {
            return unit.isAlive() && unit.userUnit().jobStyle() != EnumData::unitType::civilOfficial;
        });
    return count;
}

bool TroopMan::GetTurnCompleted(UnitSide side) const {
    // The player doesn't lead map objects; the computer leads those that can do something.
    const auto isLeft = [](const UnitData& unit) {
        return unit.isMapObjectUnit && (runningBattle.isUserMode() || !nAI::HasTurn(unit));
    };
    const auto isDone = [&](const UnitData* unit) {
        // One of these is enough for a unit not to hold up the end of the turn.
        return !unit->isActive() || unit->isCompleteAction() || unit->isExtraTile() || isLeft(*unit);
    };
    // When units take turns one by one, only the unit in turn decides and side is ignored. If its
    // index names no unit, the turn isn't complete.
    if (runningBattle.isOrderedUnitTurn) {
        const UnitData* const inTurn = GetUnitByIndex(runningBattle.unitInTurn);
        return inTurn && isDone(inTurn);
    }
    const Units& units = GetUnitsBySide(side);
    // all_of is true for an empty list, so the first test keeps a side without units from counting
    // as finished.
    return !units.empty() && std::ranges::all_of(units, isDone);
}

static int Looting(const UnitData& unit, EnumData::TownBuildingType store) {
    const Unit* const row = unit.userUnit().unitInfo();
    if (store == EnumData::TownBuildingType::SILVER_STORAGE) return row->silverLooting;
    return store == EnumData::TownBuildingType::FOOD_STORAGE ? row->foodLooting : 0;
}
int TroopMan::GetPlunder(EnumData::TownBuildingType store) const {
    int remaining = 0;
    for (const UnitData* const unit : GetUnitsByGroup(UnitGroup::ENEMYALLY))
        if (!unit->IsDead()) remaining += Looting(*unit, store);
    return remaining;
}
// Gives the share of the loot, in whole percent, that was carried by units now dead: with 300 in
// all and 200 still carried, 100 is taken and the result is 33. When total is 0, taken is 0 too,
// so the early answer also prevents a division by zero.
int TroopMan::GetPlunderPct(EnumData::TownBuildingType store) const {
    int total = 0;
    for (const UnitData* const unit : GetUnitsByGroup(UnitGroup::ENEMYALLY)) total += Looting(*unit, store);
    const int taken = total - GetPlunder(store);
    return taken < 1 ? 0 : taken * 100 / total;
}

void TroopMan::OnEndTurn() {
    // Runs over a copy, so a unit that joins or leaves m_units during OnEndTurn can't invalidate
    // the loop.
    for (const Units units = m_units; UnitData* const unit : units)
        if (unit->isAlive() && !unit->isExtraTile()) unit->OnEndTurn();
}

std::vector<UnitData::SpActionPointer> TroopMan::UpdateAllSongAura() {
    std::vector<UnitData::SpActionPointer> given;
    for (UnitData* const unit : m_units)
        std::ranges::move(unit->UpdateMovedAuraAura(), std::back_inserter(given));
    return given;
}

void TroopMan::InvalidateAllUnitStats() {
    for (UnitData* const unit : m_units) unit->userUnit().InvalidateStat();
}

void TroopMan::RefreshAllUnitAnimation() {
    for (UnitData* const unit : m_units)
        if (UnitFigure* const figure = UnitFigure::Of(unit); figure && !unit->IsDead())
            figure->Enqueue("FsmStart");
}

void TroopMan::SetUnitConditionEffects(bool shown) {
    for (const UnitData* const unit : m_units)
        if (unit->figure) unit->figure->ShowConditions(shown);
}

// Smaller keys go first, so agi and dex are negated to put the higher value in front: 50 goes
// before 40 because -50 is less than -40. Equal units are told apart by camp, where a uid without
// an entry counts as Left, and then by the lower unit id.
bool ByAgi(const UnitData& a, const UnitData& b) {
    const auto key = [](const UnitData& unit) {
        const auto camp = runningMatch.camps.find(unit.uid());
        return std::tuple(-unit.userUnit().agi(), -unit.userUnit().basicStat().dex,
                          camp == runningMatch.camps.end() ? EnumData::CampLocation::Left : camp->second,
                          unit.unitId());
    };
    return key(a) < key(b);
}

// The unit id is compared before the troop here, so the troop matters only between units of equal
// agi, dex and id. The player's own gives false, which sorts before true.
bool ByAgiArenaMode(const UnitData& a, const UnitData& b) {
    const auto key = [](const UnitData& unit) {
        return std::tuple(-unit.userUnit().agi(), -unit.userUnit().basicStat().dex, unit.unitId(),
                          unit.uid() != ownArenaTroop);  // the player's own troop goes first among equals
    };
    return key(a) < key(b);
}
