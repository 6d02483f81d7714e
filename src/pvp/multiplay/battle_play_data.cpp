/*
 * Builds the record of a match and keeps it up to date, either fresh from a map id and the own
 * player or from the server's JSON. Reading into an existing record matches players by uid and
 * updates them in place, while controls and stickers are added to those already there. Reading
 * also sets shared state outside the record: the fair rule of the battle mode and the list of
 * random numbers. Controls stay in order and are flagged once carried out, so the first unflagged
 * one is the next to run. Sides are relative to the host uid given at construction, whereas camps
 * are the same for everybody.
 */
#include "pvp/multiplay/battle_play_data.h"

#include "core/battle/random_generater.h"
#include "data/tables/competitions.h"
#include "player/contests/user_competition_stats.h"
#include "player/my_user_data.h"
#include "pvp/multiplay/multiplay_manager.h"

using namespace BattlePlay;
using EnumData::CampLocation;

static EnumData::BattleMode ModeOf(int battleId) {
    return PermanentDataUtil::GetCompetitionBattleModeByBattleMapId(battleId);
}

BattlePlayData::BattlePlayData(std::uint64_t hostUid, const JsonObject& json) : m_hostUid(hostUid) {
    Read(json);
    if (!host() || !opponent()) throw JsonError("a match without its players");
}

BattlePlayData::BattlePlayData(int battleId, const UserInfo& player)
    : battleId(battleId), m_hostUid(player.uid) {
    const UserCompetitionStats& stats = *Mine().competitionStats;
    // A player without a latest season entry starts with 0 points.
    const UserCompetitionInfo* const season = stats.getLatest();
    const int tierGrade = FairRuleManager::instance().GetTierGrade(ModeOf(battleId));
    BattleUser& host =
        m_users.emplace_back(player, season ? season->point : 0, tierGrade, Match().battleUnitCount);
    host.fairRule = FairRuleManager::instance().GetFairRuleByTier(ModeOf(battleId), tierGrade);
}

// ---- Reading

// The host takes the camp that the opponent leaves free.
void BattlePlayData::ReadUsers(const json::array& rows) {
    constexpr std::size_t players = 2;
    for (const json::value& row : rows) {
        const auto uid = JsonObject(row).Get("uid", std::uint64_t{0});
        BattleUser* const known = (*this)[uid];
        // A row for a player already in the record is an update and is accepted; only a third
        // distinct uid is an error.
        if (!known && m_users.size() >= players) throw JsonError("more than two players");
        // The row is read into a copy and assigned afterwards. A row that throws thus leaves a
        // known player unchanged, and the assignment keeps the address that others may hold.
        BattleUser user = known ? *known : BattleUser();
        if (!known) user.order.resize(static_cast<std::size_t>(Match().battleUnitCount));
        user.Read(JsonObject(row));
        if (known)
            *known = std::move(user);
        else
            m_users.push_back(std::move(user));
    }
    // This overrides the slot read from the host's own row. With the opponent at Left the host
    // gets Right; with any other slot there the host gets Left.
    if (host() && opponent())
        host()->slot = opponent()->slot == CampLocation::Left ? CampLocation::Right : CampLocation::Left;
}

// Falls back to the known tier when the host has no row or the row has no tierGrade.
static int TierOfHost(const json::array& users, std::uint64_t hostUid, int known) {
    for (const json::value& user : users)
        if (JsonObject(user).Get("uid", std::uint64_t{0}) == hostUid)
            return JsonObject(user).Get("tierGrade", known);
    return known;
}

// Whether the fair rule was applied when the players sent their heroes: then it has lowered the level of a
// treasure or rune; if not, one exceeds what the rule allows. None when no hero wears anything that would
// tell.
static std::optional<bool> HasHeld(const FairRule& rule, const json::array& users) {
    // The first item that tells anything decides, and the rest isn't looked at.
    for (const json::value& user : users)
        for (const json::value& each : JsonObject(user).Array("units")) {
            BattleUnit unit;
            unit.Read(JsonObject(each));
            for (const BattleTreasure& treasure : unit.treasures) {
                // A treasure at level 3 with a dbLevel of 5 was lowered, so the rule was applied.
                // One at level 7 with a dbLevel of 7 under a limit of 5 was not.
                if (treasure.level < treasure.dbLevel || treasure.passive1 != treasure.dbPassive1 ||
                    treasure.passive2 != treasure.dbPassive2)
                    return true;
                if (treasure.level > rule.treasureEnhance) return false;
            }
            // Runes tell something only when the rule forbids them, and an id of 0 is an empty
            // place.
            for (const BattleRune& rune : unit.runes)
                if (rune.id != 0 && !rule.rune) return rune.isRestricted;
        }
    return std::nullopt;
}

void BattlePlayData::Read(const JsonObject& json) {
    json.Read("id", battleId);
    json.Read("key", battleKey);
    // The fair rule is read before the players, because it counts for what their heroes wear.
    FairRuleManager& rules = FairRuleManager::instance();
    // On the first reading no host is known yet, so the tier is 1 unless the rows tell it. Later
    // readings fall back to the tier already known.
    fairRule = rules.GetFairRuleByTier(
        ModeOf(battleId), TierOfHost(json.Array("users"), m_hostUid, host() ? host()->tierGrade : 1));
    // What the record says about the rule goes over the values found by tier, and the result is
    // then made the rule of the whole battle mode.
    json.Read("fairRule", fairRule);
    rules.OverrideFairRule(ModeOf(battleId), fairRule);
    json.Read("friendly", friendly);
    // Friendly matches always apply their fair rule. In others it depends on the week, which can have changed
    // since. Records that don't tell it show it by their heroes, if at all.
    const JsonObject told = json.Object("fairRule");
    const bool isTold = friendly || told.Find("applied");
    // An empty result means that nothing could be told, and the current setting of the mode then
    // stays.
    if (const auto held =
            isTold ? friendly || told.Get("applied", false) : HasHeld(fairRule, json.Array("users")))
        rules.SetApplyFairRule(ModeOf(battleId), *held);
    ReadUsers(json.Array("users"));
    for (const json::value& control : json.Array("controls"))
        m_controls.emplace_back().Read(JsonObject(control));
    for (const json::value& sticker : json.Array("stickers"))
        stickers.emplace_back().Read(JsonObject(sticker));
    // The present list is the default, so a record without one sets the same numbers again.
    SetRandomList(json.Get("randomList", m_randomList));
    if (const auto times = json.Get("turnTime", std::vector<int>()); !times.empty()) turnTime = times;
}

// ---- The players

BattleUser* BattlePlayData::operator[](std::uint64_t uid) {
    const auto user = std::ranges::find(m_users, uid, &BattleUser::uid);
    return user == m_users.end() ? nullptr : &*user;
}
BattleUser* BattlePlayData::opponent() {
    // Any player other than the host counts, so this is null as long as only the host is known.
    const auto user =
        std::ranges::find_if(m_users, [&](const BattleUser& each) { return each.uid != m_hostUid; });
    return user == m_users.end() ? nullptr : &*user;
}
const BattleUser* BattlePlayData::WithResult(EnumData::MultiplayBattleResult result) const {
    const auto user = std::ranges::find(m_users, result, &BattleUser::result);
    return user == m_users.end() ? nullptr : &*user;
}

CampLocation BattlePlayData::SideToSlot(Zorvik::UnitSide side) {
    const BattleUser* const user = side == Zorvik::UnitSide::OWN ? host() : opponent();
    return user ? user->slot : CampLocation::Left;
}
// Without a host every slot counts as the enemy's.
Zorvik::UnitSide BattlePlayData::SlotToSide(CampLocation slot) {
    return host() && slot == host()->slot ? Zorvik::UnitSide::OWN : Zorvik::UnitSide::ENEMY;
}

// ---- The controls

void BattlePlayData::SetRandomList(std::vector<int> randoms) {
    if (randoms.empty()) return;
    m_randomList = std::move(randoms);
    RandomGenerater::SetRandomList(m_randomList);
}

// The count only moves forward over applied controls, which is why RollBack has to set it back to
// 0. The result points into the vector and is no longer valid once a control is added.
BattleControl* BattlePlayData::battleControl() {
    while (m_appliedCount < m_controls.size() && m_controls[m_appliedCount].applied) ++m_appliedCount;
    return m_appliedCount < m_controls.size() ? &m_controls[m_appliedCount] : nullptr;
}
int BattlePlayData::GetLastRandomIndex() const {
    // The index is lowered after the comparison, so the loop runs from the last control down to 0
    // and isn't entered for an empty list.
    for (std::size_t i = m_controls.size(); i-- > 0;)
        if (m_controls[i].applied) return m_controls[i].randomIdx;
    return 0;
}
void BattlePlayData::RollBack(int turnIdx) {
    // With turnIdx 7, the controls of turns 0 to 6 stay and those of turn 7 and later go.
    std::erase_if(m_controls, [=](const BattleControl& control) { return control.turnIdx >= turnIdx; });
    for (BattleControl& control : m_controls) control.applied = false;
    for (BattleUser& user : m_users) user.BeginAgain();
    m_appliedCount = 0;
}
void BattlePlayData::CompleteControls() {
    for (BattleControl& control : m_controls) control.applied = true;
}

void BattlePlayData::SerializeLastControlTurn(JsonWriter& writer) const {
    writer.BeginArray();
    for (const BattleUser& user : m_users) {
        writer.BeginObject();
        writer.Write("uid", user.uid);
        writer.Write("lastControlTurn", user.lastControlTurn);
        writer.EndObject();
    }
    writer.EndArray();
}
void BattlePlayData::ReadLastControlTurns(const json::array& turns) {
    for (const json::value& turn : turns) {
        const JsonObject each(turn);
        // Rows of players who aren't in the record are skipped.
        if (BattleUser* const user = (*this)[each.Get("uid", std::uint64_t{0})])
            each.Read("lastControlTurn", user->lastControlTurn);
    }
}
