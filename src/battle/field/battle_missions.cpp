/*
 * Follows the goals of a battle and says which are met. Events are reported through the Update
 * methods or RecordMissionStatus, which hands missions of the reported type to Judge. Judge
 * changes a mission's state, and a state that differs afterwards goes into the battle's history as
 * a BattleMissionChange, so undo and replay can set it again. InitMissions has to fill the list
 * first; the extra mission from the guild arrives later, by a request, and catches up from the
 * history.
 */
#include "battle/field/battle_missions.h"

#include "battle/record/battle_recorder.h"
#include "battle/rules/sides.h"
#include "battle/units/troop_man.h"
#include "core/battle/running_battle.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "data/tables/guilds.h"
#include "data/tables/items.h"
#include "data/tables/missions.h"
#include "guild/guild_manager.h"
#include "player/user_data.h"

using Type = BattleMission::Type;
using EnumData::ForceType;
using EnumData::MISSION_STATUS;
using Zorvik::UnitSide;

// ---- Records

namespace {

// Holds the whole state before and after, so applying or taking back is a plain overwrite that can
// be repeated. While the mission isn't there, as with a guild mission not yet told, the change
// does nothing, and SetMission4th applies it later.
class BattleMissionChange final : public BattleRecorder::Action {
public:
    BattleMissionChange(int missionId, const BattleMissionState& prev, const BattleMissionState& cur)
        : m_missionId(missionId), m_prev(prev), m_cur(cur) {}
    RECORD(BattleMissionChange, 41, m_missionId, m_prev, m_cur)

    bool NeedToRecord() const override { return true; }
    void _Apply() override { SetState(m_cur); }
    void _Revert() override { SetState(m_prev); }
    bool IsOf(const Mission& row) const { return m_missionId == row.id; }

private:
    void SetState(const BattleMissionState& state) const {
        if (BattleMission* const mission = BattleMissions::instance()[m_missionId]) mission->state = state;
    }

    int m_missionId = 0;
    BattleMissionState m_prev, m_cur;
};

// ---- The units that a mission is about

struct Force {
    explicit Force(const Mission& row) : Force(static_cast<ForceType>(row.forceType)) {}
    explicit Force(ForceType type)
        : type(type), sides(Util::ForceFalgs2UnitSides(Util::ForceType2FoceFlags(type))) {}

    ForceType type;
    std::vector<UnitSide> sides;

    TroopMan::Units Units() const {
        TroopMan::Units units;
        for (const UnitSide side : sides)
            std::ranges::remove_copy_if(TroopMan::instance().GetUnitsBySide(side), std::back_inserter(units),
                                        &UnitData::isExtraTile);
        return units;
    }
    TroopMan::Units ShownUnits() const {
        TroopMan::Units units = Units();
        std::erase_if(units, [](const UnitData* unit) { return unit->isHiddenByEvent(); });
        return units;
    }
    // Units that have retreated aren't defeated. The force of all units is never annihilated.
    bool IsAnnihilated() const {
        const TroopMan& troops = TroopMan::instance();
        // With 0 units available and 1 retreated, a side isn't annihilated. Without the test for
        // empty sides, all_of would call a force of nobody annihilated.
        return !sides.empty() && type != ForceType::AllForce &&
               std::ranges::all_of(sides, [&](UnitSide side) {
                   return troops.GetAvailableUnitCnt(side) + troops.GetRetreatUnitCnt(side) == 0;
               });
    }
};

}  // namespace

// ---- One mission

BattleMission::BattleMission(const Mission& row) : row(&row) {
    // For SurviveCount, count is a fixed border that Judge reads; for DuelCount it is a tally that
    // Judge raises.
    if (missionType() == Type::SurviveCount) state.count = row.count;
}

Type BattleMission::missionType() const { return static_cast<Type>(row->mission); }

bool BattleMission::IsSucceed() const {
    const Type type = missionType();
    // Judge sets only fail for these three, so they count as met from the start until a loss
    // breaks them.
    const bool isSurvival = type == Type::Survive || type == Type::SurviveAll || type == Type::SurviveCount;
    return isSurvival ? !state.fail : state.success;
}
MISSION_STATUS BattleMission::GetMissionState() const {
    // Equal flags mean undecided. A survival mission that holds has neither and gives None here,
    // though IsSucceed says true.
    if (state.success == state.fail) return MISSION_STATUS::None;
    return state.success ? MISSION_STATUS::Success : MISSION_STATUS::Fail;
}

// No value means that the mission isn't about the troop. An empty troop keeps the rules about jobs
// and gear, as all_of holds for nothing.
std::optional<bool> BattleMission::IsKeptBy(std::span<const UserUnit* const> troop, const Mission& row) {
    const auto keepsEach = [&](const auto& isGood) {
        return std::ranges::all_of(troop, [&](const UserUnit* hero) { return isGood(*hero); });
    };
    const auto nobodyWears = [&](const auto& isBarred) {
        return keepsEach([&](const UserUnit& hero) {
            return std::ranges::none_of(
                std::array{hero.weaponTreItem(), hero.armorTreItem(), hero.kitTreItem()},
                [&](const UserUnit::ItemPointer& item) { return item && isBarred(*item->itemInfo); });
        });
    };
    switch (Type{row.mission}) {
        case Type::EntryCount:
            return std::ssize(troop) <= row.count;
        case Type::LessCost: {
            int cost = 0;
            for (const UserUnit* const hero : troop) cost += hero->unitConsumptionCost();
            // Strictly less, unlike EntryCount: a count of 20 allows a cost of 19, while an
            // EntryCount of 5 allows 5 heroes.
            return cost < row.count;
        }
        case Type::ExcludeJob:
            return keepsEach([&](const UserUnit& hero) { return hero.jobType() != row.jobType; });
        case Type::NoPocket:
            return keepsEach([](const UserUnit& hero) {
                constexpr int pocket = ClientConst::AUTOUSE_ITEM_PASSIVE_ID;
                const auto& kit = hero.kitTreItem();
                return !kit ||
                       std::ranges::find(kit->itemInfo->passive, pocket) == kit->itemInfo->passive.end();
            });
        case Type::NoTreasure:
            return nobodyWears([](const Item& item) { return item.tier != 0; });
        case Type::NoTreasureItemType:
            return nobodyWears([&](const Item& item) { return item.itemType == row.treasureType; });
        default:
            return {};
    }
}

// ---- All missions

engine::Routine BattleMissions::SetMission4th(const Mission* row) {
    // Once no replay is running, each change of this mission in the history is applied in order,
    // so the state of the last one stays.
    co_await engine::While([] { return BattleRecorder::Manager::Replay::isGoingOn; });
    m_mission4th.emplace(*row);
    // A battle that goes on has changed the mission before the guild has told which one it is.
    for (const auto& turn : BattleRecorder::Manager::history.turns)
        for (const auto& action : turn->actions)
            if (auto* const change = dynamic_cast<BattleMissionChange*>(action.get());
                change && change->IsOf(*row))
                change->_Apply();
}

void BattleMissions::InitMissions() {
    const std::vector<int> ids = UserData::GetMissionIds();
    // The same ids again must not restart the missions, whose states would be lost.
    if (ids.empty() || ids == m_ids) return;
    m_ids = ids;
    // This ends the pointers into the list that operator[] and GetSortedMissions gave out.
    m_missions.clear();
    for (const int id : ids)
        if (const Mission* const row = Rows<Mission>()[id]) m_missions.emplace_back(*row);

    const SceneDataPipe& battle = TheBattle();
    if (!battle.isScenarioMode()) return;
    // The old extra mission goes before the request, as the answer comes later and may not fit
    // this battle.
    m_mission4th.reset();
    StartRoutine(GuildManager::Request4thStampMission(
        {this, [this](const GuildWeeklyMission& guildMission) {
             const SceneDataPipe& battle = TheBattle();
             const Ints& wanted = guildMission.checkVal;  // difficulty, scenario and mission
             // The level counts from 0 here and from 1 in checkVal, so level 0 matches a 1. The
             // size is tested first, as all three values are read.
             if (wanted.size() < 3 || wanted[0] != ToInt(battle.scenarioModeLevel) + 1 ||
                 wanted[1] != battle.scenarioId)
                 return;
             if (const Mission* const row = Rows<Mission>()[wanted[2]]) StartRoutine(SetMission4th(row));
         }}));
}

BattleMission* BattleMissions::operator[](int missionId) {
    // The battle's own missions come first, so an extra one with the same id isn't found here.
    for (BattleMission& mission : m_missions)
        if (mission.row->id == missionId) return &mission;
    return m_mission4th && m_mission4th->row->id == missionId ? &*m_mission4th : nullptr;
}

void BattleMissions::RecordMissionStatus(Type type, int arg1, int arg2) {
    const auto check = [&](BattleMission& mission) {
        if (mission.missionType() != type) return;
        const BattleMissionState before = mission.state;
        const int limit = mission.row->limitTurn;
        // With a limit of 5, missions are judged in currentTurn 0 to 4. From 5 on they keep their
        // state, save for Win, which then fails. A limit below 1 is none.
        if (limit < 1 || runningBattle.currentTurn < limit)
            Judge(mission, arg1, arg2);
        else if (type == Type::Win)
            mission.state.fail = true;
        if (mission.state != before)
            BattleRecorder::Manager::Record(
                std::make_shared<BattleMissionChange>(mission.row->id, before, mission.state));
    };
    std::ranges::for_each(m_missions, check);
    if (m_mission4th) check(*m_mission4th);
    // Raised also when no state has changed.
    OnMissionStateChecked.Raise();
}

void BattleMissions::Judge(BattleMission& mission, int arg1, int arg2) {
    const Mission& row = *mission.row;
    BattleMissionState& state = mission.state;
    const std::array<int, 3> heroes{row.unitId01, row.unitId02, row.unitId03};
    const auto setHero = [&](int unitId, bool holds) {
        for (std::size_t i = 0; i < heroes.size(); ++i)
            if (heroes[i] == unitId) state.unit[i] = holds;
    };

    switch (mission.missionType()) {
        case Type::Win:  // arg1: the turn that begins, or -1 once the battle is won
            if (arg1 < 0)
                state.success = true;
            else
                state.fail = false;
            break;
        case Type::DuelCount:
            // With a row.count of 3, the third duel meets the mission, and later ones leave
            // success as it is.
            if (++state.count == row.count) state.success = true;
            break;
        case Type::Duel:  // arg1 and arg2: both heroes
        case Type::Meet:
            if ((arg1 == heroes[0] && arg2 == heroes[1]) || (arg1 == heroes[1] && arg2 == heroes[0]))
                state.success = true;
            break;
        case Type::Kill:  // arg1: the hero who fell
            // The marks outlast the call, so heroes may fall in different turns. Slots below 1 ask
            // for nobody: with 7, 9 and 0, both 7 and 9 have to fall.
            setHero(arg1, true);
            state.success = heroes[0] >= 1 && state.unit[0] && (heroes[1] < 1 || state.unit[1]) &&
                            (heroes[2] < 1 || state.unit[2]);
            break;
        case Type::KillTarget:  // arg1: who did it; arg2: who fell
            // Order matters here, unlike in Duel: the first hero must be the one who did it.
            if (arg1 == heroes[0] && arg2 == heroes[1]) state.success = true;
            break;
        case Type::KillCount: {
            int kills = 0;
            // Counted from scratch each time. A unit that was revived once and died again counts
            // as 2 kills.
            for (const UnitData* const unit : Force(row).Units())
                kills += unit->isDead() + unit->specificCounts[ToInt(UnitData::SpecificCount::RevivalCnt)];
            if (kills >= row.count) state.success = true;
            break;
        }
        case Type::KillAll:
            if (Force(row).IsAnnihilated()) state.success = true;
            break;
        case Type::Survive:
            // The marks are renewed from all units, so a revived hero can clear the failure. The
            // third slot counts only if the second is filled.
            for (const UnitData* const unit : TroopMan::instance().allUnitData())
                setHero(unit->unitId(), unit->isAlive());
            if (heroes[0] >= 1)
                state.fail = !(state.unit[0] &&
                               (heroes[1] < 1 || (state.unit[1] && (heroes[2] < 1 || state.unit[2]))));
            break;
        case Type::SurviveAll:
            state.fail = !std::ranges::all_of(Force(row).ShownUnits(), &UnitData::isAlive);
            break;
        case Type::SurviveCount:
            // With a count of 3, two losses are fine and the third fails the mission; a revival
            // can take that back.
            state.fail = std::ranges::count_if(Force(row).ShownUnits(), &UnitData::isDead) >= state.count;
            break;
        case Type::NoConsumables:  // arg1: the kind of an item that was used, or -1 at the end
            if (arg1 == ToInt(EnumData::ItemSlotType::CONSUMABLE)) state.fail = true;
            // Success waits for the end, since a consumable could still be used until then.
            if (arg1 < 0 && !state.fail) state.success = true;
            break;
        default: {  // missions about the player's troop are decided once, at the start
            std::vector<const UserUnit*> troop;
            for (const UnitData* const unit : Force(ForceType::OwnForce).ShownUnits())
                troop.push_back(&unit->userUnit());
            // Types that IsKeptBy doesn't judge leave the state untouched.
            if (const std::optional<bool> isKept = BattleMission::IsKeptBy(troop, row)) {
                state.success = *isKept;
                state.fail = !*isKept;
            }
        }
    }
}

// Kill looks only at units of the two hostile sides, while KillTarget takes a fallen unit of any
// side but needs an attacker. KillCount and the survival missions look at the whole field, so one
// call after the loop is enough.
void BattleMissions::UpdateKillMissions(std::span<UnitData* const> targets, const UnitData* attacker) {
    for (const UnitData* const target : targets) {
        if (!target->isDead()) continue;
        if (target->unitSide() == UnitSide::ENEMY || target->unitSide() == UnitSide::ENEMYALLY)
            RecordMissionStatus(Type::Kill, target->unitId());
        if (attacker) RecordMissionStatus(Type::KillTarget, attacker->unitId(), target->unitId());
    }
    RecordMissionStatus(Type::KillCount);
    UpdateSurviveMission();
}
void BattleMissions::UpdateSurviveMission() {
    for (const Type type : {Type::Survive, Type::SurviveAll, Type::SurviveCount}) RecordMissionStatus(type);
}
void BattleMissions::UpdateKillAllMission() {
    RecordMissionStatus(Type::KillAll);
    UpdateSurviveMission();
}
void BattleMissions::UpdateNoConsumablesMission(const Item* item) {
    // A null item becomes -1, which Judge takes for the end.
    RecordMissionStatus(Type::NoConsumables, item ? item->slot : -1);
}
bool BattleMissions::WouldFailByConsumables() const {
    const auto wouldFail = [](const BattleMission& mission) {
        return mission.missionType() == Type::NoConsumables && !mission.state.fail;
    };
    return std::ranges::any_of(m_missions, wouldFail) || (m_mission4th && wouldFail(*m_mission4th));
}

std::vector<const BattleMission*> BattleMissions::GetSortedMissions() const {
    std::vector<const BattleMission*> sorted;
    for (const BattleMission& mission : m_missions) sorted.push_back(&mission);
    // Met missions move to the front, and stable_partition keeps the order within both groups. The
    // guild's mission isn't in the list.
    std::ranges::stable_partition(sorted, &BattleMission::IsSucceed);
    return sorted;
}
int BattleMissions::GetVictoryGrade() const {
    // Survival missions count until they fail, so during the battle the grade can fall as well as
    // rise. The guild's mission adds nothing.
    return static_cast<int>(std::ranges::count_if(m_missions, &BattleMission::IsSucceed));
}
