/*
 * Gives heroes passives when partners from their relations fight on the same side, and takes them
 * back. Build lists the passives of each user; after that OnStatusChanged, or Follow while a
 * record plays, has Update weigh each one by its trigger. Giving a passive can change a hero's
 * points, so the points are noted under the sequence of a timeline marker and set again when the
 * player goes back. Give and Take set m_hasChanged to tell NoteOrRecallPoints that points may have
 * to be restored.
 */
#include "battle/units/unit_relations.h"

#include "battle/effects/effect_turn.h"
#include "battle/flow/control_flow.h"
#include "battle/record/undo.h"
#include "battle/record/unit_records.h"
#include "battle/rules/units_on_grid.h"
#include "battle/units/troop_man.h"
#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "data/tables/passives.h"
#include "data/tables/relations.h"
#include "data/tables/units.h"
#include "player/my_user_data.h"
#include "player/units/npc_data.h"
#include "player/units/user_unit_relations.h"
#include "player/user_data_set.h"

using EnumData::UnitResType;

COMPONENT(UnitRelationMan)

// ---- Building the bonds

void UnitRelationMan::OnBattleStart() {
    // The flag is cleared as it is read, so one start uses the bonds of the record and the next
    // one builds its own.
    if (std::exchange(m_isRecorded, false)) return;  // the record has brought the bonds
    Build();
    // The status of a loaded battle can be set before Build starts to listen, so it is handled by
    // hand here.
    if (TheBattle().isLoadedBattle && runningBattle.controlStatus)
        OnStatusChanged(*runningBattle.controlStatus);
}

void UnitRelationMan::Follow(const BattleRecorder::Action& action) {
    // In a record a marker stands for the status IDLE and a movement for MOVED, so Update applies
    // the same rules as in a played battle. The bonds are built at a turn owner effect, once a
    // real side has the turn.
    const auto* const marker = dynamic_cast<const BattleRecorder::TimelineMarker*>(&action);
    if (m_isRecorded && marker) {
        UpdateAll(ControlStatus::IDLE);
        NoteOrRecallPoints(marker->sequence);
    } else if (m_isRecorded && BattleRecorder::Manager::IsMovement(action)) {
        UpdateAll(ControlStatus::MOVED);
    } else if (!m_isRecorded && dynamic_cast<const EffectTurnOwner*>(&action) &&
               runningBattle.currentTurnOwner != Zorvik::UnitSide::NUM) {
        Build();
        // A user whose list is empty counts as well. With no user at all the flag stays false, and
        // the next turn owner effect builds again.
        m_isRecorded = !m_userRelations.empty();
    }
}

void UnitRelationMan::Build() {
    // there are bonds already when the same battle begins anew
    for (auto& [uid, relations] : m_userRelations)
        for (PassiveData& passive : relations)
            for (Member& member : passive.members) Take(member);
    // Must follow the loop above: the members hold the pointers by which Take finds the passives,
    // and without them these would stay on the heroes.
    m_userRelations.clear();
    m_points.clear();

    if (TheBattle().isMultiplayMode()) {
        for (const auto& [uid, relationIds] : runningMatch.unitRelations)
            SetUserUnitRelation(uid, relationIds);
    } else {
        for (const auto& [uid, user] : UserDataSet::instance().Set()) {
            const bool isComputer = dynamic_cast<const NPCData*>(user.get());
            // Computer users get no bonds, except for ownArenaTroop, which fights with a copy of
            // the player's relations.
            if (isComputer && uid != ownArenaTroop) continue;
            if (isComputer) user->unitRelations->CopyFrom(uid, *Mine().unitRelations);
            SetUserUnitRelation(uid, user->unitRelations->GetCompletedIdList());
        }
    }
    // Build can run several times, but the handlers may be added only once, or each event would
    // call them repeatedly.
    if (!std::exchange(m_isFollowing, true)) {
        ControlFlow& flow = Turns();
        flow.OnStatusChanged.Add({this, &UnitRelationMan::OnStatusChanged});
        flow.OnActionReverted.Add({this, &UnitRelationMan::OnActionReverted});
        flow.OnTurnReverted.Add({this, &UnitRelationMan::OnActionReverted});
        flow.OnBattleEnd.Add({this, &UnitRelationMan::OnBattleEnd});
        BattleRecorder::Manager::OnTimelineChange.Add({this, &UnitRelationMan::OnActionReverted});
    }
}
void UnitRelationMan::OnDestroyed() {
    // The event belongs to the recorder class and not to this component, so it would go on calling
    // a destroyed object.
    BattleRecorder::Manager::OnTimelineChange.Remove({this, &UnitRelationMan::OnActionReverted});
}

void UnitRelationMan::SetUserUnitRelation(std::uint64_t uid, const std::vector<int>& relationIds) {
    const TroopMan& troops = TroopMan::instance();
    const Zorvik::UnitSide side = troops.GetSideByUserId(uid);
    // NUM means that the user has no side in this battle. A uid that has an entry is left as it
    // is, which keeps its passives from being listed twice.
    if (side == Zorvik::UnitSide::NUM || m_userRelations.contains(uid)) return;
    std::vector<PassiveData>& relations = m_userRelations[uid];
    for (const int id : relationIds) {
        const RelationList* const relation = Rows<RelationList>()[id];
        if (!relation) continue;
        int memberCount = 0;
        std::vector<Member> present;
        // memberCount counts the members that exist in the unit table, present only those that
        // fight on this side.
        for (const int unitId : relation->unitId) {
            if (!Rows<Unit>()[unitId]) continue;
            ++memberCount;
            const TroopMan::Units& units = troops.GetUnitsBySide(side);
            const auto found = std::ranges::find(units, unitId, &UnitData::unitId);
            if (found != units.end()) present.push_back({&(*found)->userUnit()});
        }
        bool givesAny = false;
        const std::size_t count = std::min(relation->passive.size(), relation->passiveUnitCount.size());
        for (std::size_t i = 0; i < count; ++i) {
            const PassiveList* const row = Rows<PassiveList>()[relation->passive[i]];
            // A count of 0 asks for all members. With three known members of whom two are present,
            // a count of 0 needs 3 and gives nothing, while a count of 2 is met.
            const int needed =
                relation->passiveUnitCount[i] == 0 ? memberCount : relation->passiveUnitCount[i];
            if (!row || static_cast<int>(present.size()) < needed) continue;
            // Each passive gets its own copy of present, since a member's passive pointer stands
            // for what this one entry has given.
            relations.push_back(
                {row, static_cast<Trigger>(relation->passiveType[i]), relation->isBuff[i] != 0, present});
            givesAny = true;
        }
        // Comes after the loop, so a relation is registered once, however many passives it gives.
        const bool isMine = uid == ownArenaTroop || uid == Mine().info->uid;
        if (givesAny && isMine) Mine().battleResult.RegisterRelations(id);
    }
}

// ---- Giving and taking passives

void UnitRelationMan::OnStatusChanged(ControlStatus status) {
    using enum ControlStatus;
    // In these statuses nothing is given or taken and no points are noted.
    for (const ControlStatus passing : {TURN_START, MOVING, END_OWN_TURN, DONE, CHECK_RESULT, TURN_TRANSITION,
                                        QUICK_ARTIFICE, QUICK_USEITEM})
        if (status == passing) return;
    // Has to come before the points are noted, so that they include what the passives have just
    // added.
    UpdateAll(status);
    const auto* const marker =
        dynamic_cast<const BattleRecorder::TimelineMarker*>(BattleRecorder::Manager::GetLastAction());
    if (marker && (status == IDLE || status == SELECT_UNIT)) NoteOrRecallPoints(marker->sequence);
}
void UnitRelationMan::UpdateAll(ControlStatus status) {
    for (auto& [uid, relations] : m_userRelations)
        for (PassiveData& passive : relations) Update(passive, status);
}

static const UnitData* UnitOf(const UserUnit& hero) {
    return static_cast<const UnitData*>(hero.unitData.get());
}

// Runs at many changes of status, so it must do nothing when all is as it should be. isGiven
// settles the triggers that give once; Adjacent leaves it false and is weighed anew each time.
void UnitRelationMan::Update(PassiveData& passive, ControlStatus status) {
    const auto isAlive = [](const Member& member) { return member.hero->isAlive(); };
    const auto isShown = [](const Member& member) {
        const UnitData* const unit = UnitOf(*member.hero);
        return unit && unit->isActive();
    };
    std::vector<Member>& members = passive.members;
    // With three living members of whom two are shown, 2 < 3 holds and the passive waits, unless
    // its trigger is Retreat.
    const auto living = std::ranges::count_if(members, isAlive);
    // Who mourns a fallen member doesn't wait for those who are still to come.
    const bool isWaiting =
        passive.trigger != Trigger::Retreat && std::ranges::count_if(members, isShown) < living;
    if (passive.isGiven || isWaiting) return;

    if (passive.trigger == Trigger::Adjacent) {
        const auto isBeside = [&](const Member& member, const Member& other) {
            const UnitData *const unit = UnitOf(*member.hero), *const another = UnitOf(*other.hero);
            return unit && another && unit->gridPos() != another->gridPos() && isAlive(other) &&
                   UnitCommonFunc::IsAroundAtTargetPos(unit->gridPos(), another->gridPos());
        };
        // Each member is judged alone and needs just one living partner beside it. If A stands
        // next to B while C is apart, A and B have the passive and C doesn't; if B walks off, A
        // and B both lose it.
        for (Member& member : members) {
            const bool isTogether = isAlive(member) && std::ranges::any_of(members, [&](const Member& other) {
                                        return &other != &member && isBeside(member, other);
                                    });
            if (!isTogether) Take(member);
            if (isTogether && !member.passive) Give(passive, member);
        }
        return;
    }
    // The other triggers give once, at IDLE, to those alive at that moment. Retreat needs at least
    // one fallen member for it.
    const bool hasFallen = living < std::ssize(members);
    if (status != ControlStatus::IDLE || (passive.trigger == Trigger::Retreat && !hasFallen)) return;
    // Stays set until OnActionReverted clears it, so later calls return early.
    passive.isGiven = true;
    for (Member& member : members)
        if (isAlive(member)) Give(passive, member);
}

void UnitRelationMan::Give(const PassiveData& passive, Member& member) {
    m_hasChanged = true;
    UserUnit& hero = *member.hero;
    const std::array types{UnitResType::HP, static_cast<UnitResType>(hero.resourceType())};
    // Read before the passive is added, as the difference in the maximum is what it brings.
    const std::array before{hero.maxRes()[types[0]], hero.maxRes()[types[1]]};
    member.passive = hero.AddSpAction(passive.row->passive, passive.row->val, SpActionBase::Origin::Relation);
    // The current points move along with the maximum: at 80 of 100 HP, a passive that lifts the
    // maximum to 120 leaves the hero at 100 of 120.
    for (std::size_t i = 0; i < types.size(); ++i)
        if (const int more = hero.maxRes()[types[i]] - before[i]; more != 0)
            hero.res().Set(types[i], hero.res()[types[i]] + more);
    if (hero.unitData)
        onPassiveGiven.Raise(static_cast<UnitData&>(*hero.unitData), passive.trigger, passive.isBuff);
}
void UnitRelationMan::Take(Member& member) {
    // Leaves null behind, so a second call does nothing and Update can give the passive again.
    const auto passive = std::exchange(member.passive, nullptr);
    if (!passive) return;
    m_hasChanged = true;
    member.hero->RemoveSpAction(passive.get());
}

// Starts afresh after a step back: everything is taken, the marks are cleared, and Update gives
// what fits the restored positions.
void UnitRelationMan::OnActionReverted() {
    // Noted before anything is taken, because giving a passive again can add to the current points
    // once more.
    const std::vector<Points> before = PointsOfMembers();
    for (auto& [uid, relations] : m_userRelations)
        for (PassiveData& passive : relations) {
            passive.isGiven = false;
            for (Member& member : passive.members) Take(member);
        }
    UpdateAll(ControlStatus::IDLE);
    const auto noted = m_points.find(BattleRecorder::Manager::ShownSequence());
    // Points noted for the shown sequence win; without them the heroes keep what they had before
    // the passives were changed.
    SetPoints(noted == m_points.end() ? before : noted->second);
    m_hasChanged = false;
}

// ---- Points

static constexpr std::array pointTypes{UnitResType::HP, UnitResType::MP, UnitResType::EP};

// A hero with several passives appears several times with the same values, so setting them again
// does no harm.
std::vector<UnitRelationMan::Points> UnitRelationMan::PointsOfMembers() const {
    std::vector<Points> points;
    for (const auto& [uid, relations] : m_userRelations)
        for (const PassiveData& passive : relations)
            for (const Member& member : passive.members) {
                const auto& res = member.hero->res();
                points.push_back({member.hero, {res[pointTypes[0]], res[pointTypes[1]], res[pointTypes[2]]}});
            }
    return points;
}
void UnitRelationMan::SetPoints(const std::vector<Points>& points) {
    for (const Points& each : points)
        for (std::size_t i = 0; i < pointTypes.size(); ++i)
            each.hero->res().Set(pointTypes[i], each.values[i]);
}

// A sequence that is known already means that the player is back at that marker: what was given or taken
// meanwhile came of a step that was taken back, so the noted points return.
void UnitRelationMan::NoteOrRecallPoints(int sequence) {
    // Inserts an empty entry only if the sequence is new, which tells a first visit from a return
    // in a single lookup.
    const auto [noted, isNew] = m_points.try_emplace(sequence);
    if (isNew)
        noted->second = PointsOfMembers();
    else if (m_hasChanged)
        SetPoints(noted->second);
    // The points now fit the marker, so the next call restores only after a further Give or Take.
    m_hasChanged = false;
}
