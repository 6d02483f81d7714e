#include "pvp/multiplay/battle_play_manager.h"

#include "battle/units/unit_data.h"
#include "pvp/multiplay/battle_play_data.h"
#include "pvp/multiplay/multiplay_manager.h"

using BattlePlay::BattleUser;

COMPONENT(BattlePlayManager)

static BattlePlay::BattlePlayData* Record() { return MultiplayManager::instance().battlePlayData.get(); }
static BattleUser* UserOf(std::uint64_t uid) { return Record() ? (*Record())[uid] : nullptr; }

int BattlePlayManager::GetLastRandomIndex() const { return Record() ? Record()->GetLastRandomIndex() : 0; }

// ---- How long players have for a unit's turn

// The turns of others don't count as ones that somebody has let pass.
void BattlePlayManager::UpdateLastControlTurns(UnitData& unit) {
    if (!Record()) return;
    for (BattleUser& user : Record()->users())
        if (unit.isDead() || user.uid != unit.uid()) ++user.lastControlTurn;
}
std::optional<int> BattlePlayManager::GetTurnTime(std::uint64_t uid, int unitTurn) const {
    if (!Record() || Record()->turnTime.empty()) return std::nullopt;
    const std::vector<int>& times = Record()->turnTime;
    const BattleUser* const user = UserOf(uid);
    const int passed =
        user ? std::clamp(unitTurn - user->lastControlTurn - 1, 0, static_cast<int>(times.size()) - 1) : 0;
    return times[static_cast<std::size_t>(passed)];
}

// ---- Whom a player has sent

std::vector<int> BattlePlayManager::GetUnitOrder(std::uint64_t uid) const {
    const BattleUser* const user = UserOf(uid);
    return user ? user->order : std::vector<int>();
}
bool BattlePlayManager::IsInQueue(std::uint64_t uid, int unitId) const {
    const BattleUser* const user = UserOf(uid);
    const BattlePlay::BattleUnit* const unit = user ? user->GetBattleUnit(unitId) : nullptr;
    return unit && unit->brawlUnitState != EnumData::Brawl_Unit_State::Fight &&
           unit->brawlUnitState != EnumData::Brawl_Unit_State::Support;
}
bool BattlePlayManager::IsResting(const UnitData& unit) const {
    const BattleUser* const user = UserOf(unit.uid());
    return user && user->GetBrawlUnitState(unit.unitId()) == EnumData::Brawl_Unit_State::Queue_Rest;
}
