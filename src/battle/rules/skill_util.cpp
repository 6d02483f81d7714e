/*
 * Answers questions about skills by looking up their rows in the data tables and comparing them
 * with short lists of special ids. The checks build on one another: whether a unit is a valid
 * target depends on castle immunity and, for healing, on the needs of the units around it, and the
 * chain of leaps asks this again for each candidate. Terrain and weather are judged together for
 * the elements, with passives that can lift either limit. Nothing is stored here; the answers come
 * from the arguments, the tables and the running battle, and for leaps and healing from random
 * draws too.
 */
#include "battle/rules/skill_util.h"

#include "battle/rules/game_mode.h"
#include "battle/rules/range_shape.h"
#include "battle/rules/units_on_grid.h"
#include "battle/units/troop_man.h"
#include "core/battle/random_generater.h"
#include "core/battle/running_battle.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "data/kinds.h"
#include "data/tables/skills.h"
#include "data/tables/story.h"
#include "data/tables/tiles.h"

using EnumData::Conditions;
using EnumData::healType;
using EnumData::SkillEffect;
using EnumData::SkillTypes;
using EnumData::spAction;
using EnumData::UnitResType;
using enum EnumData::Skills;

// ---- Kinds of skills

static const Skill* Find(int skillId) { return Rows<Skill>()[skillId]; }
static bool IsOneOf(int skillId, std::initializer_list<EnumData::Skills> skills) {
    return std::ranges::find(skills, static_cast<EnumData::Skills>(skillId)) != skills.end();
}
// An unknown id has no row and so matches no type, which makes the questions built on this answer
// no instead of failing.
static bool IsOfType(int skillId, std::initializer_list<SkillTypes> types) {
    const Skill* const skill = Find(skillId);
    return skill && std::ranges::find(types, static_cast<SkillTypes>(skill->skillType)) != types.end();
}

bool SkillUtil::IsAttackSkill(int skillId) {
    using enum SkillTypes;
    return IsOfType(
        skillId, {ATK_FIRE, ATK_WATER, ATK_GROUND, ATK_WIND, ATK, HP_ABSORB, POISON, NONE_MOVE, SWORDSKILL});
}
bool SkillUtil::IsElementalSkill(int skillId) {
    using enum SkillTypes;
    return IsOfType(skillId, {ATK_FIRE, ATK_WATER, ATK_GROUND, ATK_WIND});
}
bool SkillUtil::IsHealSkill(int skillId) {
    return IsOfType(skillId, {SkillTypes::HP_HEAL, SkillTypes::MP_HEAL, SkillTypes::HP_CONDITION_HEAL});
}
bool SkillUtil::IsEnvoySkill(int skillId) { return IsOfType(skillId, {SkillTypes::ENVOY}); }
bool SkillUtil::IsRetreatHitTheSkill(int skillId) {
    const Skill* const skill = Find(skillId);
    return skill && skill->skillEffect == ToInt(SkillEffect::WITHDRAW);
}
bool SkillUtil::IgnoreConditionDefSkill(int skillId) { return IsOneOf(skillId, {DRAGON_SHOUT}); }
bool SkillUtil::ImmediatelyShotSkill(int skillId) {
    return IsOneOf(skillId, {GOD1, GOD1BOSS, THUNDER_LIGHTNING});
}

// A count above 1 has a second effect: GetSkillArea then lays the area around the caster. Giving a
// skill more hits here therefore also moves its area.
int SkillUtil::GetSkillIterAtkCount(int skillId) {
    if (IsOneOf(skillId, {GOD1, DRAGON_SPOUT})) return 5;
    return IsOneOf(skillId, {BIRD_FIRE_MOMENT}) ? 9 : 1;
}
bool SkillUtil::IsSkillStartFromCaster(int skillId) {
    return IsOneOf(skillId, {DRAGON_WAVE1, DRAGON_WAVE2, BIRD_FIRE_PUSH, BIRD_FIRE_PULL, WIND_GUIDE,
                             SHOUT_VERMILIONBIRD, SHOUT_BLACKTORTOISE, SHOUT_BLUEDRAGON, SHOUT_WHITETIGER});
}
// The skills refused here get their targets elsewhere in GetSkillTargets: those that start from
// the caster from their area, and the two BIRD_FIRE_THUNDER skills by distance.
bool SkillUtil::IsAvailableSkillTargetBaseUnit(int skillId) {
    return !IsSkillStartFromCaster(skillId) && !IsOneOf(skillId, {BIRD_FIRE_THUNDER1, BIRD_FIRE_THUNDER2});
}

bool SkillUtil::WorksByItself(int skillId) {
    using EnumData::TargetType;
    const Skill* const skill = Find(skillId);
    return skill &&
           (skill->targetType == ToInt(TargetType::NONE) || skill->targetType == ToInt(TargetType::ME) ||
            UserUnit::GetSkillEffectRangeType(skillId) == UserUnit::wholeMap);
}
std::vector<int> SkillUtil::CheckMultiSkill(int skillId) {
    std::vector<int> skillIds;
    if (skillId == ToInt(BIRD_FLY)) {
        // The bird's companions add their skills while they live.
        const auto joins = [&](int unitId, EnumData::Skills skill) {
            const auto units = TroopMan::instance().GetUnitID2Units(unitId);
            if (std::ranges::any_of(units, &UnitData::isAlive)) skillIds.push_back(ToInt(skill));
        };
        joins(1101110, BIRD_FLY_PUSH);
        joins(1101111, BIRD_FLY_PULL);
    }
    // The ordered skill goes last, so the list is never empty. BIRD_FLY with both companions alive
    // gives push, pull, fly; any other skill gives just itself.
    skillIds.push_back(skillId);
    return skillIds;
}
Conditions SkillUtil::GetReadyConditionId(int skillId) {
    if (IsOneOf(skillId, {BIRD_FIRE_PUSH})) return Conditions::BIRD_PUSH_READY_ID;
    if (IsOneOf(skillId, {BIRD_FIRE_PULL})) return Conditions::BIRD_PULL_READY_ID;
    // The three BIRD_FLY skills, which one order can cast together, share a single condition.
    return IsOneOf(skillId, {BIRD_FLY, BIRD_FLY_PUSH, BIRD_FLY_PULL}) ? Conditions::BIRD_FLY_READY_ID
                                                                      : Conditions::NONE;
}

// ---- Where skills work

bool SkillUtil::CanUseSkillOnTile(int skillId, int tileId, const UserUnit* unit) {
    // Skills without an element can be used on any known tile, since CanUseElementOnTile restricts
    // just the four elements.
    const Skill* const skill = Find(skillId);
    return skill && CanUseElementOnTile(static_cast<SkillTypes>(skill->skillType), tileId, unit);
}
bool SkillUtil::CanUseElementOnTile(SkillTypes element, int tileId, const UserUnit* unit) {
    const Tile* const tile = Rows<Tile>()[tileId];
    if (!tile) return false;
    // Without a unit no passive counts, and the bare rules of tile and weather apply.
    const auto has = [unit](spAction id) { return unit && unit->HasActiveSpAction(id); };
    const bool isTileIgnored = has(spAction::MAP_IGNORE_ART),
               isWeatherIgnored = has(spAction::WEATHER_IGNORE_ART);
    const bool isAllIgnored = has(spAction::BOTH_IGNORE_ART);
    using Zorvik::Weather;
    const Weather weather = runningBattle.weather;
    const bool isWet = weather == Weather::rain || weather == Weather::storm;
    switch (element) {
        case SkillTypes::ATK_FIRE:
            // Fire needs both a tile that burns and weather without rain, storm or snow. Each of
            // the two ignoring passives lifts one of these limits, so on a burning tile in rain
            // MAP_IGNORE_ART alone doesn't help, while WEATHER_IGNORE_ART does.
            return isAllIgnored || has(spAction::FIRE_ASS_SPECIAL) ||
                   ((tile->canFire == 1 || isTileIgnored) &&
                    ((!isWet && weather != Weather::snow) || isWeatherIgnored));
        case SkillTypes::ATK_WATER: {
            // These tiles carry water skills only while it is wet, or for a unit that ignores the
            // weather. A tile with canIce set needs neither, and for a tile that is in neither
            // group, ignoring the weather changes nothing.
            const bool turnsToIce = Util::IsAnyOf(
                tileId, {ClientConst::TILE_FLATLAND, ClientConst::TILE_GRASSLAND, ClientConst::TILE_WASTELAND,
                         4201001, 4201002, 4201004, ClientConst::TILE_PALACE_INSIDE, 4200048, 4200049,
                         4200055, 4201017, 4201048, 4201049, 4201055});
            return isAllIgnored || isTileIgnored || has(spAction::WATER_ASS_SPECIALIZE) ||
                   tile->canIce == 1 || ((isWet || isWeatherIgnored) && turnsToIce);
        }
        case SkillTypes::ATK_GROUND:
            return isAllIgnored || isTileIgnored || tile->canStone == 1;
        case SkillTypes::ATK_WIND:
            return isAllIgnored || isTileIgnored || has(spAction::WIND_ASS_SPECIAL) || tile->canWind == 1;
        default:
            return true;
    }
}

bool SkillUtil::CanUseSkillOnWeather(int skillId, Zorvik::Weather weather) {
    using Zorvik::Weather;
    const Skill* const skill = Find(skillId);
    if (!skill) return false;
    switch (weather) {
        case Weather::serenity:
            return skill->canSerenity == 1;
        case Weather::cloud:
            return skill->canCloud == 1;
        case Weather::rain:
            return skill->canRain == 1;
        case Weather::snow:
            return skill->canSnow == 1;
        case Weather::storm:
            return skill->canStorm == 1;
        case Weather::fog:
            return skill->canFog == 1;
        // A weather added to the enum must get a case here, or each known skill asked about it
        // throws.
        default:
            throw std::invalid_argument(EnumName(weather) + " is not implemented.");
    }
}
bool SkillUtil::CanUseSkillMode(int skillId) {
    const Skill* const skill = Find(skillId);
    const auto mode = static_cast<std::size_t>(ToInt(TheBattle().battleMode()));
    // The text holds one character per mode, indexed by the mode's number: with \"101\", modes 0
    // and 2 are allowed and 1 is not. A mode past its end is refused, as is a negative one, which
    // turns into a huge index.
    return skill && mode < skill->canUseGameMode.size() && skill->canUseGameMode[mode] == '1';
}
bool SkillUtil::CanUseSkillOnScenario(int skillId, int scenarioId) {
    const Scenario* const scenario = Rows<Scenario>()[scenarioId];
    // The ban list counts in scenario mode only, and a scenario without a row bans nothing.
    return !TheBattle().isScenarioMode() || !scenario ||
           std::ranges::find(scenario->banSkill, skillId) == scenario->banSkill.end();
}

int SkillUtil::GetLongestSkillRangeType(const std::vector<int>& skillIds) {
    int longest = 0, most = 0;
    for (const int skillId : skillIds) {
        const int rangeType = UserUnit::GetSkillAttackRangeType(skillId);
        const int length = UnitMetaData::GetAttackAreaShape(rangeType).Length();
        // Of ranges with equal length the first one stays. An empty list, or one whose ranges all
        // have length 0, gives range type 0.
        if (length > most) longest = rangeType, most = length;
    }
    return longest;
}

// ---- On whom skills work

bool SkillUtil::IsAvailableSkillTarget(const UnitData& target, int skillId) {
    const Skill* const skill = Find(skillId);
    if (!skill || CheckCastleSkill(target, skillId)) return false;
    // Full immunity lapses while the unit is confused.
    if (target.Has(spAction::ART_FULL_IMMUNE) && !target.HasConditions(Conditions::CONFUSE_ID)) return false;
    // Units that can't move are reached only by skills meant for the caster itself.
    if (skill->targetType != ToInt(EnumData::TargetType::ME) && target.IsNoMoveUnit()) return false;
    auto type = static_cast<SkillTypes>(skill->skillType);
    // GOD4 is judged as a skill that heals points and conditions, whatever type its row gives, so
    // it passes over units that need neither.
    if (skillId == ToInt(GOD4)) type = SkillTypes::HP_CONDITION_HEAL;
    switch (type) {
        case SkillTypes::HP_HEAL:
            return IsAvailableHealTarget(target, UnitResType::HP, *skill);
        case SkillTypes::MP_HEAL:
            return IsAvailableHealTarget(target, UnitResType::MP, *skill);
        case SkillTypes::CONDITION_HEAL:
            return IsAvailableConditionHealTarget(target, *skill);
        case SkillTypes::HP_CONDITION_HEAL:
            return IsAvailableHealTarget(target, UnitResType::HP, *skill) ||
                   IsAvailableConditionHealTarget(target, *skill);
        default:
            return true;
    }
}
bool SkillUtil::CheckCastleSkill(const UnitData& target, int skillId) {
    // A castle yields to fire skills alone, so an unknown skill counts as blocked here. For a
    // facility, an unknown skill isn't blocked.
    if (target.Has(spAction::CASTLE)) return !IsOfType(skillId, {SkillTypes::ATK_FIRE});
    const Skill* const skill = Find(skillId);
    // This compares enum numbers: a facility is immune to the types numbered after ATK. Reordering
    // SkillTypes, or adding a type, changes what facilities withstand.
    return target.Has(spAction::FACILITY) && skill && skill->skillType > ToInt(SkillTypes::ATK);
}

// Tests the target first and looks around it only if that fails and the skill has an area. The
// target's tile serves as both origin and aim, because the caster isn't known here. Neighbours
// count if they are on the target's side and can move.
template <class Needs>
static bool IsAnyoneInNeed(const UnitData& target, const Skill& skill, const Needs& needs) {
    if (needs(target)) return true;
    if (skill.effectArea <= 0) return false;
    const auto area = UnitMetaData::GetEffectAreaGrid(UserUnit::GetSkillEffectRangeType(skill.id),
                                                      target.gridPos(), target.gridPos());
    return std::ranges::any_of(area, [&](IntVector2 gridPos) {
        const UnitData* const unit = UnitCommonFunc::GetGridUnitData(gridPos, target.unitSide());
        return unit && !unit->IsNoMoveUnit() && needs(*unit);
    });
}
bool SkillUtil::IsAvailableHealTarget(const UnitData& target, UnitResType resType, const Skill& skill) {
    return IsAnyoneInNeed(target, skill, [=](const UnitData& unit) {
        return unit.userUnit().res()[resType] < unit.userUnit().maxRes()[resType];
    });
}
bool SkillUtil::IsAvailableConditionHealTarget(const UnitData& target, const Skill& skill) {
    return IsAnyoneInNeed(target, skill, std::mem_fn(&UnitData::HasAnyDebuffCondition));
}

// Builds the chain step by step: it gathers the valid units around the last one struck, picks one
// at random and goes on from there. The caster's tile is passed along at each step to shape the
// area.
Wendrake::PooledList<UnitData*> SkillUtil::GetTargetDatasByMetastasis(int skillId, const UnitData& caster,
                                                                      UnitData& baseTarget,
                                                                      Zorvik::UnitGroup oppositeGroup,
                                                                      bool isSimulate) {
    const Skill* const skill = Find(skillId);
    if (!skill || skill->skillEffect != ToInt(SkillEffect::METASTASIS)) return {};
    // Chains without a fixed limit end when no new unit is in reach. They can't run forever,
    // because each step adds a unit that wasn't in the list.
    const std::size_t most = skillId == ToInt(THUNDER_LIGHTNING) ? 2 : SIZE_MAX;
    const int rangeType = UserUnit::GetSkillEffectRangeType(skillId);
    Wendrake::PooledList<UnitData*> found, candidates;
    // The step to the next unit runs after one has been added, so there is a last element to read.
    for (const UnitData* from = &baseTarget; found.size() < most; from = found.back()) {
        candidates.clear();
        for (const IntVector2 gridPos :
             UnitMetaData::GetEffectAreaGrid(rangeType, caster.gridPos(), from->gridPos())) {
            UnitData* const unit = UnitCommonFunc::GetGridUnitData(gridPos, oppositeGroup);
            // The base target and the units already found are left out, so the chain neither turns
            // back nor strikes a unit twice.
            if (unit && unit != from && unit != &baseTarget && IsAvailableSkillTarget(*unit, skillId) &&
                std::ranges::find(found, unit) == found.end() &&
                caster.CanUseSkillOnTile(skillId, unit->GetTileId()))
                candidates.push_back(unit);
        }
        // This must come before the draw, which needs at least one candidate to give a valid
        // index.
        if (candidates.empty()) break;
        found.push_back(candidates[static_cast<std::size_t>(
            RandomGenerater::Next(0, static_cast<int>(candidates.size()), isSimulate))]);
    }
    return found;
}

// ---- Healing

int SkillUtil::GetHealAmount(int skillId, const UnitData& caster, const UnitData& target, bool isSimulate) {
    const Skill* const skill = Find(skillId);
    if (!skill) throw std::invalid_argument("SkillUtil::GetHealAmount: no such skill");
    const auto type = static_cast<healType>(skill->healType);
    // A unit that can't be healed still regains magic points. The others leave here, before the
    // luck draws below are made.
    if (target.HasConditions(Conditions::NOHEAL_ID) && type != healType::MP_HEAL) return 0;

    int bonus = 0;
    // The chance grows with luck: 50 gives about one in four, and from 200 on the bonus is
    // certain. The bonus is at least 5.
    if (RandomGenerater::Next(200, isSimulate) < caster.userUnit().luck())
        bonus = RandomGenerater::Next(6, isSimulate) + 5;
    const float terrain = static_cast<float>(caster.GetTileJobDefenese()) / 100;
    // Terrain counts twice, in the intelligence and in the cap. With intelligence 80 and a terrain
    // value of 110, this is 88; a small heal gives min(110, 48.8), rounded to 49, and a big one
    // min(275, 102), which is 102, each before the bonus.
    const auto inte = static_cast<float>(RoundToInt(static_cast<float>(caster.userUnit().inte()) * terrain));
    int amount = 0;
    switch (type) {
        case healType::NO_HEAL:
            break;
        case healType::SMALL_HEAL:
            amount = RoundToInt(std::min(terrain * 100, inte / 10 + 40)) + bonus;
            break;
        case healType::WHITE_TIGER:
        case healType::BIG_HEAL:
            amount = RoundToInt(std::min(terrain * 250, inte * 0.25f + 80)) + bonus;
            break;
        case healType::MP_HEAL:
            // Magic points come straight from the skill's row, without luck, terrain or
            // intelligence.
            amount = skill->mp;
            break;
        default:
            throw std::invalid_argument("SkillUtil::GetHealAmount");
    }
    // The passives work one after the other, the second on the rounded-down result of the first,
    // so their order can change the amount.
    for (const spAction id : {spAction::SUPPLY_ASS, spAction::SUPPLY_ART_UP_RUNE})
        amount = FloorToInt(
            caster.OnGetCalculatedFloatBySkillID(id, skillId, static_cast<float>(amount), isSimulate));
    // The mode's factor is in ten-thousandths: 10000 leaves the amount as it is, and 5000 turns 49
    // into 24. It also applies to magic points.
    return FloorToInt(static_cast<float>(amount) * static_cast<float>(CurrentGameModeRule().multipleHeal) /
                      10000);
}

int SkillUtil::GetHPCostAmount(const UnitData& unit) {
    constexpr float part = 5 / 100.0f;
    // Rounding up makes the cost at least 1 for a unit with any hit points at all: a maximum of
    // 101 gives 5.05, so 6. The maximum counts, not what the unit has left.
    return CeilToInt(static_cast<float>(unit.userUnit().maxRes()[UnitResType::HP]) * part);
}
