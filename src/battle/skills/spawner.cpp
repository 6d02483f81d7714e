/*
 * Lets a building bring creatures onto the map when its skill is made. Spawn checks that the
 * building works, turns its SpawnInfo into one plan per creature, puts each on the map at once,
 * records it and adds an effect that shows it coming out. Once creatures have come, the ground
 * under the building goes to the player. The two recorded actions hold plain values, so loading
 * can make a creature again from its plan.
 */
#include "battle/ai/ai_manager.h"
#include "battle/effects/shown_effects.h"
#include "battle/field/geo_man.h"
#include "battle/field/map_common_func.h"
#include "battle/field/map_loader.h"
#include "battle/record/battle_recorder.h"
#include "battle/skills/skill_making.h"
#include "battle/units/unit_data.h"
#include "core/battle/running_battle.h"
#include "core/texts/format.h"
#include "data/level_util.h"
#include "data/tables/units.h"
#include "player/missions/user_save_flags.h"
#include "player/my_user_data.h"
#include "script/event_scenario.h"

using Zorvik::UnitDirection;

// The two kinds of trigger are tested differently: a save flag counts from 1 upwards, while a
// script variable must be exactly 1. With no save flag set, a variable of 2 leaves the building
// idle.
bool SpawnInfo::isActiveSpawner() const {
    return triggerVariable == 0 || Mine().saveflags->GetSaveFlagValue(triggerVariable) > 0 ||
           EventScenario::instance().GetVariable(triggerVariable) == 1;
}

// The y axis grows towards the front, so a building at (3, 3) that faces front gives (3, 4). An
// unlisted direction gives the building's own tile.
static IntVector2 Beside(IntVector2 gridPos, UnitDirection direction) {
    switch (direction) {
        case UnitDirection::back:
            return gridPos + IntVector2(0, -1);
        case UnitDirection::right:
            return gridPos + IntVector2(1, 0);
        case UnitDirection::left:
            return gridPos + IntVector2(-1, 0);
        case UnitDirection::front:
            return gridPos + IntVector2(0, 1);
        default:
            return gridPos;
    }
}

namespace {

// Creatures that came out of a building stay when the skill is undone.
class CreatureCame final : public BattleRecorder::Action {
public:
    explicit CreatureCame(const NewUnit& plan) : m_plan(plan) {}
    // These are the same seven fields that Spawn fills in. A field that Spawn begins to set must
    // be added here too, or a loaded creature would come without it.
    RECORD(CreatureCame, 70, m_plan.unitId, m_plan.nick, m_plan.deployPos, m_plan.direction, m_plan.aiType,
           m_plan.exp, m_plan.jobLevel)
    bool NeedToRecord() const override { return true; }
    bool OutlastsUndo() const override { return true; }
    bool _ApplyOnLoading() override {
        Come();
        return true;
    }
    // Each call makes another unit, so one plan must come only once on each path: from Spawn in
    // play, or from _ApplyOnLoading.
    UnitData& Come() const {
        UnitData& unit = MapLoader::instance().InstantiateNewUnit(m_plan);
        nAI::AiManager::ResetUnitAi(unit, EnumData::UnitActionChangeReason::eventEntryReturn);
        return unit;
    }

private:
    NewUnit m_plan;
};

// The map objects under the building become the player's.
class GroundGiven final : public BattleRecorder::Action {
public:
    explicit GroundGiven(IntVector2 gridPos) : m_gridPos(gridPos) {}
    RECORD(GroundGiven, 73, m_gridPos)
    bool NeedToRecord() const override { return true; }
    bool OutlastsUndo() const override { return true; }
    void _Apply() override { GeoMan::instance().CaptureMapObjects(m_gridPos, Zorvik::UnitSide::OWN); }

private:
    IntVector2 m_gridPos;
};

}  // namespace

// The creatures stand on the map as soon as the skill is made, before its effects are applied.
void SkillMaking::Spawn(SkillBase& skill, const SkillCast& cast) {
    const SpawnInfo& spawn = cast.caster.spawnInfo;
    const Unit* const row = Rows<Unit>()[spawn.creatureId];
    // Leaves before anything is added or recorded, so an idle building's skill has no condition,
    // creature or capture.
    if (!row || !spawn.isActiveSpawner()) return;
    AddCondition(skill, cast.caster, cast.target, EnumData::Conditions::ESCORT_ID);
    for (int i = 0; i < spawn.spawnAmount; ++i) {
        // The tile is looked up for each creature after the earlier ones have come. The turn and
        // the index tell the nicks apart: on turn 3 the first two end in 30 and 31.
        const auto creature = std::make_shared<CreatureCame>(
            NewUnit{.unitId = spawn.creatureId,
                    .nick = Format("creature_{0}{1}{2}", row->name, runningBattle.currentTurn, i),
                    .deployPos = MapCommonFunc::GetSettableGridPos(Beside(spawn.pos, spawn.spawnDirection)),
                    .direction = spawn.spawnDirection,
                    .aiType = spawn.aiIndex,
                    .exp = LevelUtil::GetUnitExpSum(spawn.creatureLevel),
                    .jobLevel = LevelUtil::GetJobLevelFromUnitLevel(row->jobType, spawn.creatureLevel)});
        // The unit has to exist before the effect is made, since the effect refers to it.
        UnitData& unit = creature->Come();
        BattleRecorder::Manager::Record(creature);
        skill.AddEffect(std::make_shared<EffectComeOut>(cast.caster, unit));
    }
    // A building that let nothing out keeps its ground, though its condition has been added.
    if (spawn.spawnAmount < 1) return;
    const auto given = std::make_shared<GroundGiven>(spawn.pos);
    given->_Apply();
    BattleRecorder::Manager::Record(given);
}
