/*
 * Decides whether a unit may use a skill, how far its skills and items reach, and where it may
 * step. CanUseOwnedSkill first asks what the unit itself must bring (passives, points, beans) and
 * then hands over to CanUseSkill, which asks about battle mode, scenario, weather, targets and
 * seals. Both write a text for the player into reason and stop at the first obstacle, so the order
 * of the checks decides which text appears. Points are compared with the result of GetSkillCost,
 * so saving passives and the item in use count there too.
 */
#include "battle/deck/battle_modes.h"
#include "battle/field/geo_man.h"
#include "battle/rules/skill_targets.h"
#include "battle/rules/skill_util.h"
#include "battle/rules/units_on_grid.h"
#include "battle/units/unit_data.h"
#include "core/battle/running_battle.h"
#include "core/battle/scene_data_pipe.h"
#include "core/texts/localized_text.h"
#include "data/kinds.h"
#include "data/permanent_data.h"
#include "data/tables/items.h"
#include "data/tables/passives.h"
#include "data/tables/skills.h"
#include "player/goods/user_items.h"
#include "player/user_data.h"
#include "player/user_data_set.h"

using EnumData::NoPass;
using EnumData::Skills;
using EnumData::SkillTypes;
using EnumData::UnitResType;

// Null for an id without a row. IsOfType takes that as "not of this type", so the envoy and song
// checks let an unknown id pass and CanUseSkill refuses it.
static const Skill* Find(int skillId) { return Rows<Skill>()[skillId]; }
static bool IsOfType(int skillId, SkillTypes type) {
    const Skill* const skill = Find(skillId);
    return skill && skill->skillType == ToInt(type);
}

// ---- Skills

static bool HasPoints(const UnitData& unit, int skillId) {
    // The cost names its own type of points, so one comparison serves them all. Having just enough
    // will do: 20 points pay for a cost of 20.
    const UserUnit::SkillCost cost = unit.GetSkillCost(skillId);
    return unit.userUnit().res()[cost.type] >= cost.amount;
}
// BUFF13 takes hit points, too, and must leave some.
static bool CanBearSkill(const UnitData& unit, int skillId) {
    // The comparison is strict: at 30 HP a cost of 29 passes, while one of 30 fails because
    // nothing would be left.
    return skillId != ToInt(Skills::BUFF13) ||
           SkillUtil::GetHPCostAmount(unit) < unit.userUnit().res()[UnitResType::HP];
}
// Joins the two tests that CanUseOwnedSkill makes one by one in order to name the shortage.
bool UnitData::HasEnoughRes(int skillId) const {
    return HasPoints(*this, skillId) && CanBearSkill(*this, skillId);
}

bool UnitData::CanUseOwnedSkill(int skillId, LocalizedText& reason) {
    // Returns false so that a check can set the text and leave in a single statement.
    const auto refuse = [&reason](const char* because) {
        reason = because;
        return false;
    };
    if (!CheckEnvoySkill(skillId)) return refuse("보옥 장비를 착용해야만 사용이 가능합니다.");
    if (!CheckSongSkill(skillId)) return refuse("가무 효과가 있어야 사용이 가능합니다.");
    // Every type other than MP gets the EP text, so another type of cost would need its own text
    // here.
    if (!HasPoints(*this, skillId))
        return refuse(GetSkillCost(skillId).type == UnitResType::MP ? "MP가 부족하여 사용이 불가능 합니다."
                                                                    : "EP가 부족하여 사용이 불가능 합니다.");
    if (!CanBearSkill(*this, skillId)) return refuse("HP가 부족하여 사용이 불가능합니다.");
    // The stock that counts is that of the unit's owner; a uid without user data is treated like
    // an owner without beans.
    if (skillId == ToInt(Skills::THROW_BEAN)) {
        const UserData* const owner = UserDataSet::instance().GetUserData(uid());
        if (!owner || owner->items->GetItemCount(Ids::healingBean) == 0)
            return refuse("회복의 콩이 부족하여 사용이 불가능합니다.");
    }
    return CanUseSkill(skillId, reason);
}

static bool DoesSkillTargetExist(UnitData& unit, int skillId) {
    // GOD4 and WIND5 look for their targets by themselves.
    if (skillId != ToInt(Skills::GOD4) && skillId != ToInt(Skills::WIND5)) return true;
    return !UnitCommonFunc::GetSkillTargets(unit, unit, skillId, true).empty();
}

// Doesn't ask about the cost or about the passives that open envoy and song skills; a caller that
// needs those answers has to go through CanUseOwnedSkill.
bool UnitData::CanUseSkill(int skillId, LocalizedText& reason) {
    const auto refuse = [&reason](LocalizedText because) {
        reason = std::move(because);
        return false;
    };
    const Skill* const skill = Find(skillId);
    // A missing row ends here, which is why the lines below can use skill without testing it
    // again.
    if (!skill || !SkillUtil::CanUseSkillMode(skillId)) {
        const std::string_view mode = Util::GetBattleModeName(TheBattle().battleMode());
        return refuse(mode.empty() ? LocalizedText("사용 할 수 없는 책략입니다.")
                                   : LocalizedText("\"{0}\"에서 사용 할 수 없는 책략입니다.", mode));
    }
    if (!SkillUtil::CanUseSkillOnScenario(skillId, TheBattle().scenarioId))
        return refuse("사용할 수 없는 책략입니다.");
    if (!CanUseSkillOnWeather(skillId, runningBattle.weather))
        return refuse({"\"{0}\" 일 때는 사용할 수 없는 책략입니다.",
                       EnumData::GetEnumDescription(runningBattle.weather)});
    if (!DoesSkillTargetExist(*this, skillId)) return refuse("책략 대상이 없습니다.");
    // The raw value of the seal is the id of the skill that it closes; a skill with another id
    // passes.
    if (const auto* const seal = Get(spAction::NOT_USE_ART); seal && seal->rawSpActionValue() == skillId)
        return refuse({"책략이 봉인되어 \"{0}\"을 사용할 수 없습니다.", skill->name});

    // Drops a text left by an earlier call. From here on the answer is yes, unless a healing skill
    // aimed at its user finds nothing to heal and sets a new text.
    reason = {};
    if (skill->targetType != ToInt(EnumData::TargetType::ME)) return true;
    const auto isWounded = [&](UnitResType type) {
        return SkillUtil::IsAvailableHealTarget(*this, type, *skill);
    };
    switch (static_cast<SkillTypes>(skill->skillType)) {
        case SkillTypes::HP_HEAL:
            return isWounded(UnitResType::HP) || refuse("선택한 유닛은 HP가 최대치입니다.");
        case SkillTypes::MP_HEAL:
            return isWounded(UnitResType::MP) || refuse("선택한 유닛은 MP가 최대치입니다.");
        // Missing HP is enough. At full HP the case falls through, so a condition to heal still
        // makes the skill usable, and a refusal speaks of conditions instead of HP.
        case SkillTypes::HP_CONDITION_HEAL:
            if (isWounded(UnitResType::HP)) return true;
            [[fallthrough]];
        case SkillTypes::CONDITION_HEAL:
            return SkillUtil::IsAvailableConditionHealTarget(*this, *skill) ||
                   refuse("선택한 유닛은 정상상태입니다.");
        default:
            return true;
    }
}

UserUnit::SkillCost UnitData::GetSkillCost(int skillId) const {
    // A skill of the item in use costs no points.
    if (const Item* const item = Rows<Item>()[runningBattle.controlItemId]; item && item->skillId == skillId)
        return {static_cast<UnitResType>(m_userUnit->resourceType()), 0};
    UserUnit::SkillCost cost = m_userUnit->GetSkillCost(skillId);
    // The savings work on the base cost. A cost has one type, so at most one of the two applies.
    if (cost.type == UnitResType::MP) cost.amount = OnGetCalculatedInt(spAction::MP_SAVING, cost.amount);
    if (cost.type == UnitResType::EP) cost.amount = OnGetCalculatedInt(spAction::EP_SAVING, cost.amount);
    return cost;
}
bool UnitData::CanUseSkillOnWeather(int skillId, Zorvik::Weather weather) const {
    if (Has(spAction::WEATHER_IGNORE_ART) || Has(spAction::BOTH_IGNORE_ART)) return true;
    // The fire passive goes before the water one: a unit with both is freed for its fire skills,
    // while its water skills still follow the weather.
    const bool isFireMaster = Has(spAction::FIRE_ASS_SPECIAL);
    if (isFireMaster && IsOfType(skillId, SkillTypes::ATK_FIRE)) return true;
    if (!isFireMaster && Has(spAction::WATER_ASS_SPECIALIZE) && IsOfType(skillId, SkillTypes::ATK_WATER))
        return true;
    if (skillId == ToInt(Skills::GOD1) && Has(spAction::DEMONS_GATEWAY)) return true;
    return SkillUtil::CanUseSkillOnWeather(skillId, weather);
}
bool UnitData::CanUseSkillOnTile(int skillId, int tileId) const {
    // BOTH_IGNORE_ART also counts in CanUseSkillOnWeather; MAP_IGNORE_ART isn't asked about there.
    return Has(spAction::MAP_IGNORE_ART) || Has(spAction::BOTH_IGNORE_ART) ||
           SkillUtil::CanUseSkillOnTile(skillId, tileId, m_userUnit.get());
}

// The digits of the passive's value tell which envoy skills are open.
static bool IsExistSecretSkill(int value, int skillId) {
    // Reads one decimal digit, and only a 1 opens. With the value 1010, 1010 / 1000 % 10 is 1 and
    // opens GOD1 and DRAGON_WRATH, 1010 / 100 % 10 is 0 and keeps GOD4 shut, 1010 / 10 % 10 is 1
    // and opens GOD2, and the last digit 0 keeps GOD3 shut.
    const auto isOpen = [value](int place) { return value / place % 10 == 1; };
    switch (static_cast<Skills>(skillId)) {
        case Skills::GOD1:
        case Skills::DRAGON_WRATH:
            return isOpen(1000);
        case Skills::GOD4:
            return isOpen(100);
        case Skills::GOD2:
            return isOpen(10);
        case Skills::GOD3:
            return isOpen(1);
        default:
            return false;
    }
}
bool UnitData::CheckEnvoySkill(int skillId) const {
    if (!IsOfType(skillId, SkillTypes::ENVOY) || Util::IsRaidJobType(m_userUnit->jobType())) return true;
    if (skillId == ToInt(Skills::GOD1) && Has(spAction::DEMONS_GATEWAY)) return true;
    const SpActionBase* const secret = Get(spAction::SECRET_ARTIFICE);
    if (!secret) return false;
    // A passive that comes from the treasure counts only while the unit has a treasure that it can
    // use; one of another origin doesn't need it.
    const UserUnit::ItemPointer& treasure = m_userUnit->kitTreItem();
    if (secret->origin() == SpActionBase::Origin::KitTreasure &&
        !(treasure && Util::IsAvailableItemWithItemId(*m_userUnit, treasure->id)))
        return false;
    return IsExistSecretSkill(secret->spActionValue(), skillId);
}
bool UnitData::CheckSongSkill(int skillId) const {
    return !IsOfType(skillId, SkillTypes::SONG) || Has(spAction::SONGS_AND_DANCES);
}

std::vector<int> UnitData::GetImitatedSkills() const {
    std::vector<int> skills;
    const SpActionBase* const passive = Get(spAction::ART_IMITATION);
    if (!passive) return skills;
    // The passive's value tells whose skills are copied: 0 of all units around, 1 only of those along the
    // edges.
    std::vector<UnitData*> around;
    // With any other value the list stays empty and nothing is copied.
    if (passive->spActionValue() == 0) around = UnitCommonFunc::Get9UnitOnZOC(*this);
    if (passive->spActionValue() == 1) around = UnitCommonFunc::Get4UnitOnZOC(*this, m_gridPos);
    const auto has = [](const std::vector<int>& list, int skillId) {
        return std::ranges::find(list, skillId) != list.end();
    };
    // Keeps the order of the neighbours and skips what the unit owns or has copied already. If it
    // owns 3 and its neighbours have 3, 5 and 5, 8, the result is 5, 8, provided that both may be
    // copied.
    for (const UnitData* const other : around)
        for (const int skillId : other->m_userUnit->skillArr())
            if (const Skill* const skill = Find(skillId); skill && skill->canSkillCopy == 1 &&
                                                          !has(m_userUnit->skillArr(), skillId) &&
                                                          !has(skills, skillId))
                skills.push_back(skillId);
    return skills;
}

// ---- Ranges

int UnitData::GetSkillAttackRangeType(int skillId) const {
    // Asked first, so DISTURB overrules ART_RANGE_FIX. With that passive skillId no longer
    // matters: each skill gets the longest type among the unit's own skills.
    if (HasConditions(EnumData::Conditions::DISTURB)) return 1;
    return Has(spAction::ART_RANGE_FIX) ? SkillUtil::GetLongestSkillRangeType(m_userUnit->skillArr())
                                        : UserUnit::GetSkillAttackRangeType(skillId);
}
int UnitData::GetItemRangeType(int itemId) const {
    const SpActionBase* const passive = Get(spAction::ITEM_RANGE_UP);
    if (!passive) return UserUnit::GetItemRangeType(itemId);
    // The passive's value is the key of a row, and the row holds the range type. The item itself
    // then plays no part, and a missing row gives 0.
    const ExpandPassive* const row = Tables().expandPassiveItems[passive->spActionValue()];
    return row ? row->value : 0;
}

// ---- Moves

// In the arena some tiles can't be left on every side.
static bool IsWayOpen(IntVector2 from, IntVector2 to) {
    if (!TheBattle().isArenaMode()) return true;
    const GeoMan::Cell* const cell = GeoMan::instance().GetCell(from);
    if (!cell) return true;
    // noPass is a set of bits, so several sides of a tile can be shut at once.
    const auto isShut = [&](NoPass side) { return (ToInt(cell->noPass) & ToInt(side)) != 0; };
    // Only the tile being left is asked, so a way can be open in one direction and shut in the
    // other. y grows to the south. A diagonal step needs both of its sides open: from (2, 2) to
    // (3, 3) these are East and South.
    return !(to.x > from.x && isShut(NoPass::East)) && !(to.x < from.x && isShut(NoPass::West)) &&
           !(to.y > from.y && isShut(NoPass::South)) && !(to.y < from.y && isShut(NoPass::North));
}
static bool CanStep(const UnitData& unit, IntVector2 from, IntVector2 to) {
    return UnitCommonFunc::IsUnitMoveableGrid(to, unit.userUnit().jobType()) &&
           !UnitCommonFunc::GetUnitDataByGridPos(to) && IsWayOpen(from, to);
}

bool UnitData::CanMoveOn(IntVector2 gridPos) const { return CanStep(*this, m_gridPos, gridPos); }
bool UnitData::CanMoveOn(const std::vector<IntVector2>& path) const {
    if (path.size() < 3) return false;
    // Starts from where the unit stands, so path[0] isn't checked. With four tiles the steps are
    // own tile to path[1], path[1] to path[2] and path[2] to path[3]; one blocked step rejects the
    // whole path.
    IntVector2 from = m_gridPos;
    for (std::size_t i = 1; i < path.size(); from = path[i++])
        if (!CanStep(*this, from, path[i])) return false;
    return true;
}
