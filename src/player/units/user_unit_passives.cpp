/*
 * Holds the player's passive points and bought passives as read from server replies. The weekly
 * counters are stored with their dates and judged against the current week whenever they are read,
 * so a new week clears them without a new reply. The bought passives are also indexed by hero, and
 * OfUnit and Get read that index.
 */
#include "player/units/user_unit_passives.h"

#include "core/client_const.h"
#include "core/game_time.h"
#include "net/server_time.h"
#include "player/user_data.h"

PLAYER_PART(UserUnitPassiveInvens)
PLAYER_PART(UserUnitPassiveInfo)

namespace {

// A week begins on Monday in the game's time zone.
bool IsOfThisWeek(DateTime date) {
    const DateTime now = Util::GetGMTTime(ServerTime::Now());
    return Util::GetGMTTime(date) >= Util::BeginOfWeek(now, DayOfWeek::Monday);
}

}  // namespace

void UserUnitPassiveInfo::Deserialize(const JsonObject& myData) {
    if (!myData.Find("userUnitPassiveInfo")) return;
    const JsonObject json = myData.Object("userUnitPassiveInfo");
    json.Read("srl", srl);
    json.Read("user_id", user_id);
    json.Read("current_point", current_point);
    json.Read("max_point", max_point);
    json.Read("reset_count", m_resetCount);
    json.Read("reset_date", m_resetDate);
    json.Read("refill_count", m_refillCount);
    json.Read("refill_date", m_refillDate);
    deserializeCallback.Raise();
}

int UserUnitPassiveInfo::remainResetCount() const {
    // A count from an earlier week is worth 0. The lower bound keeps a count above the maximum
    // from giving a negative number.
    return std::max(0, ClientConst::MaxPassiveResetCount - (IsOfThisWeek(m_resetDate) ? m_resetCount : 0));
}
int UserUnitPassiveInfo::refillCount() const { return IsOfThisWeek(m_refillDate) ? m_refillCount : 0; }
int UserUnitPassiveInfo::refillCost() const {
    const auto& costs = ClientConst::PassiveResetRefillCost;
    // The index is the number of the next reset, held at the last entry. With four entries, no
    // refill this week reads costs[1], and two or more read costs[3].
    return costs[std::min<std::size_t>(static_cast<std::size_t>(refillCount() + 1), std::size(costs) - 1)];
}

void UserUnitPassiveInvens::Deserialize(const JsonObject& myData) {
    if (!Merge(myData)) return;
    // Rebuilt from nothing, so that entries dropped by the merge leave the index too. References
    // handed out by OfUnit don't outlast this.
    m_unitId2PassiveInvens.clear();
    for (const Pointer& inven : *this) m_unitId2PassiveInvens[inven->unit_id].push_back(inven);
    deserializeCallback.Raise();
}
const UserUnitPassiveInvens::List& UserUnitPassiveInvens::OfUnit(int unitId) const {
    static const List none;
    const auto invens = m_unitId2PassiveInvens.find(unitId);
    return invens == m_unitId2PassiveInvens.end() ? none : invens->second;
}
UserUnitPassiveInvens::Pointer UserUnitPassiveInvens::Get(int unitId, int passiveListId) const {
    for (const Pointer& inven : OfUnit(unitId))
        if (inven->purchased && inven->passive_list_id == passiveListId) return inven;
    return nullptr;
}
