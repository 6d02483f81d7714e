// Questions about the units on the map: where they are, whom they meet, how they are.

#include "battle/ai/skill_choice.h"
#include "battle/field/battle_missions.h"
#include "battle/rules/range_shape.h"
#include "battle/rules/sides.h"
#include "battle/rules/skill_util.h"
#include "battle/rules/units_on_grid.h"
#include "battle/skills/dragon_skills.h"
#include "battle/units/troop_man.h"
#include "core/battle/running_script.h"
#include "core/enums/signs.h"
#include "core/texts/number_util.h"
#include "data/tables/units.h"
#include "script/event_cmd_base.h"
#include "script/target_info.h"

using EnumData::Attribution;
using EnumData::CheckCompare;
using EnumData::CompareSign;
using EnumData::ForceType;
using EnumData::UnitResType;

namespace {

using Units = std::vector<UnitData*>;

// Dead units are erased from a local list, so the target keeps its own. The rest stay in the order
// GetUnits gave them, and the list may end up empty.
Units LivingUnits(const TargetInfo& target) {
    Units units = target.GetUnits();
    std::erase_if(units, &UnitData::IsDead);
    return units;
}

// The tiles on which a unit stands; a large unit covers several.
std::vector<IntVector2> TilesOf(const UnitData& unit) {
    // The unit's own tile always comes first, so the list is never empty, and an ordinary unit
    // needs no search through its side.
    std::vector<IntVector2> tiles{unit.gridPos()};
    if (!unit.isExUnit) return tiles;
    // The parts of a large unit are units of their own that point back to it through baseUnit.
    // They are sought on the unit's own side and compared by address, so callers must pass the
    // real unit and not a copy.
    for (const UnitData* const each : TroopMan::instance().GetUnitsBySide(unit.unitSide()))
        if (&each->baseUnit() == &unit) tiles.push_back(each->gridPos());
    return tiles;
}
// One touching pair of tiles is enough, so a large unit is beside whatever one of its parts is
// beside.
bool AreBeside(const UnitData& a, const UnitData& b, bool withCorners) {
    return std::ranges::any_of(TilesOf(a), [&](IntVector2 from) {
        return std::ranges::any_of(TilesOf(b), [&](IntVector2 to) {
            const int distance = (to - from).SqrMagnitude();
            // Squared distances keep this in whole numbers: a step of (1, 0) gives 1, a corner
            // step of (1, 1) gives 2, and (2, 0) already gives 4. With corners allowed, a shared
            // tile at distance 0 passes too; without them only 1 does.
            return distance == 1 || (withCorners && distance <= 2);
        });
    });
}

// One living unit on the position is enough. When the target yields no living unit, the answer is
// no and the command fails.
struct EventCmd0x25 final : EventCondition {
    COMMAND(EventCmd0x25, 703, "CheckUnitLocate", targetUnitInfo, position)
    TargetInfo targetUnitInfo;
    IntVector2 position;
    bool Holds() override {
        return std::ranges::any_of(LivingUnits(targetUnitInfo), [this](const UnitData* unit) {
            // A large unit counts with each of its tiles, not only with the one gridPos names.
            return std::ranges::count(TilesOf(*unit), position) > 0;
        });
    }
};

// Works like the test for a single position, but against an area. A large unit that reaches into
// the area with one tile is already there; it needn't fit inside.
struct EventCmd0x26 final : EventCondition {
    COMMAND(EventCmd0x26, 704, "CheckUnitLocateArea", targetUnitInfo, startPosition, endPosition)
    TargetInfo targetUnitInfo;
    IntVector2 startPosition, endPosition;
    bool Holds() override {
        return std::ranges::any_of(LivingUnits(targetUnitInfo), [this](const UnitData* unit) {
            return std::ranges::any_of(TilesOf(*unit), [this](IntVector2 tile) {
                return IsInArea(tile, startPosition, endPosition);
            });
        });
    }
};

// Whether the player has just touched one of the units.
struct EventCmd0x2D final : EventCondition {
    COMMAND(EventCmd0x2D, 705, "CheckUnitTouch", targetUnitInfo)
    TargetInfo targetUnitInfo;
    bool Holds() override {
        // The touched unit is only compared by address. The check for null comes first, so that
        // nothing matches while no unit has been selected.
        const UnitData* const touched = runningScript.lastSelectedUnit;
        return touched && std::ranges::count(targetUnitInfo.GetUnits(), touched) > 0;
    }
};

// Goes through the pairs of both groups and stops at the first that meets. Asking has an effect of
// its own: that one pair is also reported to the missions.
struct EventCmd0x2E final : EventCondition {
    COMMAND(EventCmd0x2E, 706, "CheckUnitNearby", targetUnitInfo1, targetUnitInfo2, neighboring)
    TargetInfo targetUnitInfo1, targetUnitInfo2;
    bool neighboring = false;  // units that only meet at corners don't count
    bool Holds() override {
        const Units first = targetUnitInfo1.GetUnits();
        for (const UnitData* const a : LivingUnits(targetUnitInfo1))
            for (const UnitData* const b : LivingUnits(targetUnitInfo2)) {
                // A unit that belongs to both groups is passed over as the second partner,
                // otherwise it could meet itself or its own group. With the groups {A, B} and {B,
                // C}, only C can be met. The flag is negated because AreBeside asks whether
                // corners are allowed.
                if (std::ranges::count(first, b) > 0 || !AreBeside(*a, *b, !neighboring)) continue;
                // Only the first pair found is recorded, with the unit of the first group leading.
                // The order of the two loops therefore decides which meeting the missions hear of.
                BattleMissions::instance().RecordMissionStatus(EnumData::BattleMissionType::Meet, a->unitId(),
                                                               b->unitId());
                return true;
            }
        return false;
    }
};

// Whether units have certain numbers and conditions.
struct EventCmd0x36 final : EventCondition {
    COMMAND(EventCmd0x36, 707, "CheckUnitParam", targetUnitInfo, numericAttribution, trueCondition,
            falseCondition, excludePassive, useCheckEmpty, useMultiTargetOption, checkAnyTarget)
    struct NumericAttribution {
        Attribution attributiton = {};
        int param = 0;
        CompareSign sign = {};
        bool usePercent = false;  // param is a percentage of the unit's maximum
        PARAMETERS(attributiton, param, sign, usePercent)

        bool Holds(const UnitData& unit) const {
            // An attribute that ValueOf doesn't know has no value, and the test then fails
            // whatever the sign asks.
            const std::optional<int> value = ValueOf(unit);
            return value && CheckCompare(*value, param, sign);
        }
        std::optional<int> ValueOf(const UnitData& unit) const;
    };
    TargetInfo targetUnitInfo;
    std::vector<NumericAttribution> numericAttribution;
    std::vector<int> trueCondition, falseCondition;  // Conditions ids
    std::vector<int> excludePassive;                 // Passives ids: units that have one don't count
    bool useCheckEmpty = false;                      // units that have left the map count, too
    bool useMultiTargetOption = false, checkAnyTarget = false;

    void ImportXmlData(const ScriptElement& script) override {
        ReadParameters(script);
        // Older scripts write a single test without an element of its own.
        const char* const parts[] = {"Attributiton", "Param", "Sign", "UsePercent"};
        // One of the four elements directly below the command is enough to add a test; those left
        // out keep their defaults. It is added behind the tests that ReadParameters has read and
        // doesn't replace them.
        if (std::ranges::any_of(parts, [&](const char* part) { return !script.Children(part).empty(); }))
            script.Get(numericAttribution.emplace_back());
    }

    bool Holds() override {
        Units units = targetUnitInfo.GetUnits();
        // Without the option for several targets only the first unit is asked. The list is cut
        // before the passives are looked at, so if that unit is excluded, no other takes its place
        // and the answer is no.
        if (!useMultiTargetOption && units.size() > 1) units.resize(1);
        std::erase_if(units, [this](const UnitData* unit) {
            return std::ranges::any_of(excludePassive,
                                       [&](int id) { return unit->Has(EnumData::spAction{id}); });
        });
        // For a single unit, one test that passes is enough. With several targets, checkAnyTarget
        // chooses between one passing test among all units and every test passing for every unit.
        const bool anyIsEnough = !useMultiTargetOption || checkAnyTarget;
        bool hasAsked = false;
        for (const UnitData* const unit : units) {
            // A unit that is gone ends the question with no, even where one passing test would do
            // and a later unit might have passed. Units before it have already had their say.
            if (!useCheckEmpty && !engine::Ref<const UnitData>(unit)) return false;
            for (const bool answer : Answers(*unit)) {
                // The first decisive answer ends the search. For the answers {false, true}, the
                // second one decides for yes when any is enough, while the first one decides for
                // no when all are needed.
                if (answer == anyIsEnough) return answer;
                hasAsked = true;
            }
        }
        // No answer was decisive here: all were false where one true was wanted, or all were true
        // where all had to be. Only the latter is a yes, and hasAsked keeps an empty list of units
        // or tests from passing as one.
        return hasAsked && !anyIsEnough;
    }
    // The answers for falseCondition are turned round, so that true means "as wanted" in the whole
    // list and Holds needn't know which kind of test gave it.
    std::vector<bool> Answers(const UnitData& unit) const {
        std::vector<bool> answers;
        for (const NumericAttribution& test : numericAttribution) answers.push_back(test.Holds(unit));
        for (const int id : trueCondition) answers.push_back(unit.HasConditions(EnumData::Conditions{id}));
        for (const int id : falseCondition) answers.push_back(!unit.HasConditions(EnumData::Conditions{id}));
        return answers;
    }
};

std::optional<int> EventCmd0x36::NumericAttribution::ValueOf(const UnitData& unit) const {
    const UserUnit& hero = unit.userUnit();
    // Only the current HP, MP and EP go through here, so usePercent has no effect on the other
    // attributes. With 30 of 120 HP, a test with usePercent compares 25 with param, and one
    // without it compares 30.
    const auto current = [&](UnitResType type) {
        return usePercent ? Util::GetIntPercent(hero.res()[type], hero.maxRes()[type]) : hero.res()[type];
    };
    switch (attributiton) {
        case Attribution::ATT:
            return hero.atk();
        case Attribution::DEF:
            return hero.def();
        case Attribution::SPR:
            return hero.inte();
        case Attribution::CRI:
            return hero.agi();
        case Attribution::MOR:
            return hero.mor();
        // The plain HP, MP and EP stand for the maximum; what the unit has left is asked for with
        // the _CUR values below.
        case Attribution::HP:
            return hero.maxRes()[UnitResType::HP];
        case Attribution::MP:
            return hero.maxRes()[UnitResType::MP];
        case Attribution::EP:
            return hero.maxRes()[UnitResType::EP];
        case Attribution::HP_CUR:
            return current(UnitResType::HP);
        case Attribution::MP_CUR:
            return current(UnitResType::MP);
        case Attribution::EP_CUR:
            return current(UnitResType::EP);
        case Attribution::LV:
            return hero.level();
        case Attribution::POWER:
            return hero.str();
        case Attribution::LEADERSHIP:
            return hero.cha();
        case Attribution::INTELLIGENCE:
            return hero.wis();
        case Attribution::AGILITY:
            return hero.dex();
        case Attribution::LUCK:
            return hero.luck();
        case Attribution::FACE:
            return PermanentDataUtil::GetFaceIdFromUnitId(hero.id);
        default:
            return std::nullopt;
    }
}

// Compares how many units of forceType there are in an area.
struct EventCmd0x41 final : EventCondition {
    COMMAND(EventCmd0x41, 712, "CheckUnitCountArea", forceType, param, sign, areaType, startPosition,
            endPosition, attackAreaIndex, attackAreaPivot, targetUnitInfo)
    ForceType forceType = {};
    int param = 0;
    CompareSign sign = {};
    // 0: the whole map, 1: a rectangle, 2: what an attack would reach from a tile, 3: from units
    int areaType = 0;
    IntVector2 startPosition, endPosition;
    int attackAreaIndex = 0;
    IntVector2 attackAreaPivot;
    TargetInfo targetUnitInfo;

    // The count goes first and param second, as in the tests of a unit's numbers, so sign reads
    // the same way in both commands.
    bool Holds() override { return CheckCompare(Count(), param, sign); }
    int Count() const {
        const TroopMan& troops = TroopMan::instance();
        int count = 0;
        switch (areaType) {
            // A force type can stand for several sides, so their counts are added up.
            case 0:
                for (const Zorvik::UnitSide side :
                     Util::ForceFalgs2UnitSides(Util::ForceType2FoceFlags(forceType)))
                    count += troops.GetAvailableUnitCnt(side);
                return count;
            // The rectangle is handed to a target search made for this count alone; targetUnitInfo
            // plays no part in it. The dead are left out.
            case 1: {
                TargetInfo there;
                there.targetRange = EnumData::TargetRange::AREA;
                there.forceFlags = Util::ForceType2FoceFlags(forceType);
                there.startPos = startPosition, there.endPos = endPosition;
                return static_cast<int>(LivingUnits(there).size());
            }
            case 2:
                return CountAround(attackAreaPivot);
            // The counts around the units are added up without looking for duplicates: one unit
            // within reach of two targets counts as 2. A large target is measured from its gridPos
            // alone.
            case 3:
                for (const UnitData* const unit : targetUnitInfo.GetUnits())
                    count += CountAround(unit->gridPos());
                return count;
            // An unknown area type counts as 0 units, and that 0 is still compared with param.
            default:
                return 0;
        }
    }
    // Looks up the unit on each tile of the shape placed around centre. Empty tiles and units of
    // other sides are passed over.
    int CountAround(IntVector2 centre) const {
        const auto grids = UnitMetaData::GetAttackAreaShape(attackAreaIndex).GridsAround(centre);
        return static_cast<int>(std::ranges::count_if(grids, [this](IntVector2 grid) {
            const UnitData* const unit = UnitCommonFunc::GetUnitDataByGridPos(grid);
            return unit && Util::IsMatchedUnitSide(Util::ForceType2FoceFlags(forceType), unit->unitSide());
        }));
    }
};

// ---- Looks and passives

struct EventCmd732 final : EventCondition {
    COMMAND(EventCmd732, 732, "CheckBattleTexture", target, lookUnitId)
    TargetInfo target;
    int lookUnitId = 0;
    bool Holds() override {
        const UnitData* const unit = target.GetUnit();
        if (!unit) return true;
        const UnitLook look = unit->look();
        // A look of its own goes before the unit's id, and 0 means that there is none. With
        // lookUnitId 12 and unitId 5 the unit looks like 12; with 0 and 5 it looks like 5.
        return (look.lookUnitId ? look.lookUnitId : look.unitId) == lookUnitId;
    }
};

// Whether the unit could fly to a fire beside one of its enemies.
struct EventCmd730 final : EventCondition {
    COMMAND(EventCmd730, 730, "CheckFireWarp", triggerUnitInfo)
    TargetInfo triggerUnitInfo;
    bool Holds() override {
        constexpr int skill = ToInt(EnumData::Skills::BIRD_FIRE_RETURN);
        UnitData* const unit = triggerUnitInfo.GetUnit();
        // The search is given a test for the other unit, whose parts run in order and stop at the
        // first no: hostile, a valid target, usable on its tile, approved by the AI's scoring.
        // Only whether a place was found matters here; the place itself is dropped.
        return unit && SkillBirdFireReturn::GetTeleportGridPos(
                           *unit,
                           [unit](UnitData& other) {
                               return UnitCommonFunc::IsHostile(unit->unitSide(), other.unitSide()) &&
                                      SkillUtil::IsAvailableSkillTarget(other, skill) &&
                                      unit->CanUseSkillOnTile(skill, other.GetTileId()) &&
                                      nAI::Score::WillAllowUseSkill(*unit, other, skill);
                           },
                           true)
                           .has_value();
    }
};

struct EventCmd735 final : EventCondition {
    COMMAND(EventCmd735, 735, "CheckHasPassive", targetInfo, eventPassive, passive, passiveValue)
    ::TargetInfo targetInfo;
    bool eventPassive = false;  // only a passive from a script counts
    int passive = 0, passiveValue = 0;
    bool Holds() override {
        const UnitData* const unit = targetInfo.GetUnit();
        // A missing unit and a missing passive both end as null, so one check below covers them.
        const auto held = unit ? unit->userUnit().GetSpAction(passive, passiveValue) : nullptr;
        // The origin is asked only of the passive that GetSpAction returned.
        return held && (!eventPassive || held->origin() == SpActionBase::Origin::Event);
    }
};

}  // namespace
