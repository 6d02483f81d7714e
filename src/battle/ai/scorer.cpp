// The points of attacks, of damage and of tiles.
#include "battle/ai/scorer.h"

#include <cmath>

#include "battle/ai/skill_choice.h"
#include "battle/field/geo_man.h"
#include "battle/field/quick_path_finder_context.h"
#include "battle/rules/attack_rules.h"
#include "battle/rules/range_shape.h"
#include "battle/rules/skill_rules.h"
#include "battle/rules/skill_targets.h"
#include "battle/rules/units_on_grid.h"
#include "battle/units/troop_man.h"
#include "core/battle/scene_data_pipe.h"
#include "data/tables/ai.h"
#include "data/tables/skills.h"
#include "data/tables/tiles.h"

using EnumData::TargetType;
using EnumData::UnitResType;
using nAI::Action;
using nAI::Scorer;
using ActionType = Action::ActionType;

static int MaxHp(const UnitData& unit) { return unit.userUnit().maxRes()[UnitResType::HP]; }
static const Skill* SkillOf(const Action& action) { return Rows<Skill>()[action.skillID]; }

// ---- The unit's surroundings

void Scorer::Way::Set(const std::vector<IntVector2>& path, const QuickPathFinderContext& reach) {
    steps.clear();
    // This tells of the path as it was given, not of the steps that were kept. A path of which the
    // unit reaches no tile has isEmpty false and no steps, and GetAiTileGoalPoint treats that case
    // differently from having no path.
    isEmpty = path.empty();
    for (const IntVector2 gridPos : path)
        if (const TileNode* const node = reach.GetTileNode(gridPos);
            node && node->movePower != TileNode::unreachable)
            steps.push_back({gridPos, node->movePower});
}
// Adds to each step's movePower the Manhattan distance from gridPos to that step, and takes the
// least sum. A step with movePower 2 at distance 3 gives 5, one with movePower 4 at distance 0
// gives 4, so the result is 4.
std::optional<int> Scorer::Way::CostFrom(IntVector2 gridPos) const {
    std::optional<int> least;
    for (const Step& step : steps) {
        const int cost = step.movePower + gridPos.ManhattanDistance(step.gridPos);
        if (!least || cost < *least) least = cost;
    }
    return least;
}

// Appends without clearing, so that Prepare can gather several enemy sides in one list.
static void FindLiving(const TroopMan::Units& units, std::vector<IntVector2>& gridPositions) {
    for (const UnitData* const unit : units)
        if (!unit->IsDead()) gridPositions.push_back(unit->gridPos());
}

// Has to run before Rate whenever the unit, its reach or the positions of units have changed,
// because the lists and the tile points are kept from here on. AdjustTile must come after it,
// since the adjustment is cleared at the end.
void Scorer::Prepare(UnitData& actor, Parts parts, const QuickPathFinderContext& reach, const Ways& ways) {
    m_actor = &actor;
    m_tendency = parts.tendency;
    m_likings = parts.skill;
    m_reach = &reach;
    m_toClosestEnemy.Set(ways.toClosestEnemy, reach);
    m_toGoal.Set(ways.toGoal, reach);
    // Stays null when the tendency gives no points for the wanted target, and then
    // GetAiActionGoalPoint finds no action wanted.
    m_wanted = parts.tendency->cTarget != 0 ? Find(actor.aiOrders.target.unit) : nullptr;
    // The pivot serves only the bonus areas, so without bonuses it needn't be looked up.
    m_pivot = actor.aiOrders.bonuses.empty() ? nullptr : Find(actor.aiOrders.area.pivotUnit);
    m_own.clear();
    m_enemies.clear();
    FindLiving(TroopMan::instance().GetUnitsBySide(actor.unitSide()), m_own);
    for (const Zorvik::UnitSide side : UnitCommonFunc::GetOppositSides(actor.unitSide()))
        FindLiving(TroopMan::instance().GetUnitsBySide(side), m_enemies);
    // One unknown entry for each node, at the node's own index in reach.nodes(). PointsOf relies
    // on that match.
    m_tiles.assign(reach.nodes().size(), {});
    // Zero points, so a tile that happens to match the default position gains nothing.
    m_adjusted = {};
}

// The action's own score comes from GetScore alone. When the deed doesn't depend on the tile, the
// tiles keep the scores and the order they came with.
void Scorer::Rate(Action& action) {
    const Deed deed = GetScore(action);
    action.actionScore = deed.points;
    if (deed.dependsOnTile) RateTiles(action);
}

// ---- Attacks

// The damage that can be expected of a blow: it can miss, be critical, or be followed by a second.
struct Chances {
    float hit, critical, again;  // from 0 to 1
};
// `damage` gives the damage of a blow by its count, 0 for the first and 1 for the second, and by
// whether it is critical. With 20 plain and 60 critical damage for both blows, critical 0.1, again
// 0.5 and hit 0.8, a blow is worth 0.9 * 20 + 0.1 * 60 = 24, and the result is 0.8 * (24 + 0.5 *
// 24) = 28.8. The chance to hit is applied once to the whole sum, and the cap is the target's full
// health, not what is left of it.
template <class Damage>
static float Expect(const Chances& chances, const UnitData& target, const Damage& damage) {
    const auto blow = [&](int count) {
        const float plain = F(damage(count, false)), great = F(damage(count, true));
        return (1 - chances.critical) * plain + chances.critical * great;
    };
    const float first = blow(0), second = blow(1);
    return std::min(F(MaxHp(target)), chances.hit * (first + chances.again * second));
}

// The rates come as percentages, hence the factors of 0.01. GetDefencePoint calls this with the
// roles swapped to estimate the counterattack.
static float GetPDPA(UnitData& attacker, UnitData& defender) {
    using enum EnumData::AttackType;
    const Chances chances{
        .hit = UnitCommonFunc::GetAttackSuccessRate(
                   {.attacker = attacker, .defender = defender, .isSimulate = true}) *
               0.01f,
        .critical = UnitCommonFunc::GetCriticalSuccessRate(attacker, defender) * 0.01f,
        .again = UnitCommonFunc::GetDoubleAttackRate(attacker, defender, normalAttack) * 0.01f};
    return Expect(chances, defender, [&](int count, bool isCritical) {
        return UnitCommonFunc::GetRawAttackDamage({.attacker = attacker,
                                                   .defender = defender,
                                                   .attackCount = count,
                                                   .isCritical = isCritical,
                                                   .isSimulate = true});
    });
}

float Scorer::GetAtkDamagePoint(const Action& action) const {
    const float damage = GetPDPA(*m_actor, *action.target) / F(MaxHp(*action.target)) * F(m_tendency->cAtk) +
                         F(m_tendency->cMinAtk);
    const int bonus = damage >= F(HpLeft(*action.target)) ? m_tendency->cDefeat : 0;
    // The factor for further targets multiplies the bonus too, not just the damage.
    return (damage + F(bonus)) * GetDamageMultiTargetPoint(action);
}

static int CountStruckEnemies(const UnitData& actor, const UnitData& target) {
    const int rangeType = actor.userUnit().normalAttackEffectRangeType();
    if (rangeType == 0) return 1;
    const auto group = UnitCommonFunc::GetOppositGroup(actor.unitSide());
    const auto grids = UnitMetaData::GetEffectAreaGrid(rangeType, actor.gridPos(), target.gridPos());
    return static_cast<int>(std::ranges::count_if(grids, [&](IntVector2 gridPos) {
        const UnitData* const unit = UnitCommonFunc::GetGridUnitData(gridPos, group);
        return unit && unit != &target;
    }));
}
float Scorer::GetDamageMultiTargetPoint(const Action& action) const {
    const int further = action.type == ActionType::Attack ? CountStruckEnemies(*m_actor, *action.target) - 1
                                                          : CountFurtherTargets(action);
    // A factor that is 1 when there are no further targets. For a skill with cMultiAtk 50 and
    // cMaxMulti 3, two further targets give 0.5 * 2 + 1 = 2, while five are cut to three and give
    // 2.5.
    return F(m_tendency->cMultiAtk) * 0.01f * F(std::min(m_tendency->cMaxMulti, further)) + 1;
}

// The points that the target's counterattack costs, on tiles that the target reaches from where it stands.
float Scorer::GetDefencePoint(const Action& action) const {
    const float counter = GetPDPA(*action.target, *m_actor) / F(MaxHp(*m_actor)) * F(m_tendency->cDef);
    return counter < F(HpLeft(*m_actor)) ? -counter : -counter - F(m_tendency->cRetire);
}

// ---- The damage of skills

static float GetSDPA(const Action& action) {
    using enum EnumData::damageType;
    UnitData &actor = *action.actor, &target = *action.target;
    const int skillId = action.skillID;
    const auto type = static_cast<EnumData::damageType>(SkillOf(action)->damageType);
    // For other damage types the critical and second-blow chances are 0, so the expectation
    // shrinks to the chance to hit times the plain first blow.
    const bool canDoBetter =
        type == NORMAL_DAMAGE || type == DRAGON_BIRD || type == FIXED_DAMAGE || type == PHYSICAL_DAMAGE;
    const Chances chances{
        .hit = UnitCommonFunc::GetSkillSuccessRate(actor, target, target, skillId, true) * 0.01f,
        .critical = canDoBetter ? UnitCommonFunc::GetCriticalSuccessRate(actor, target) * 0.01f : 0,
        .again = canDoBetter ? UnitCommonFunc::GetDoubleSkillRate(actor, target, skillId, true) * 0.01f : 0};
    return Expect(chances, target, [&](int count, bool isCritical) {
        return UnitCommonFunc::GetRawSkillDamage({.attacker = actor,
                                                  .defender = target,
                                                  .skillId = skillId,
                                                  .castCount = count,
                                                  .isCritical = isCritical,
                                                  .isSimulate = true});
    });
}
float Scorer::GetSkillDamage(const Action& action) const {
    // A share of the target's full health: 15 expected damage against a maximum of 60 gives a
    // quarter of cSp. Unlike attacks, skills get no flat minimum here.
    return GetSDPA(action) / F(MaxHp(*action.target)) * F(m_tendency->cSp);
}
float Scorer::GetSkillDamagePoint(const Action& action) const {
    const float damage = GetSkillDamage(action);
    const int bonus = damage >= F(HpLeft(*action.target)) ? m_tendency->cDefeat : 0;
    return (damage + F(bonus)) * GetDamageMultiTargetPoint(action);
}

// ---- The targets of actions

// Whether a skill is aimed at nobody in particular.
static bool IsForAll(const Action& action) {
    // Other kinds of action are never for all, so the functions that ask this go on to read
    // action.target, which must then be set.
    if (action.type != ActionType::Skill) return false;
    return SkillOf(action)->targetType == ToInt(TargetType::NONE) ||
           UserUnit::GetSkillEffectRangeType(action.skillID) == UserUnit::wholeMap;
}
float Scorer::GetTargetValuePoint(const Action& action) const {
    if (IsForAll(action)) return 0;
    // The clamp keeps the logarithm between 0 and 5, so a target of far lower level gives 0 rather
    // than an invalid value. A target of level 12, an actor of level 10 and cPrice2 6 make 8,
    // which gives three times cPrice1.
    const int value = action.target->userUnit().level() + m_tendency->cPrice2 - m_actor->userUnit().level();
    return F(m_tendency->cPrice1) * std::log2(F(std::clamp(value, 1, 32)));
}
float Scorer::GetTargetAdditionalScore(const Action& action) const {
    return F(action.target->aiOrders.targetedScore);
}
float Scorer::GetActorSpActionPoint(const Action& action) const {
    const bool isSkill = action.type == ActionType::Skill;
    const bool isPlainSkill = isSkill && SkillOf(action)->skillEffect == 0;
    int sum = 0;
    for (const auto& passive : m_actor->userUnit().spActions()) {
        const int type = passive->spActionData().aiBonusType;
        // Type 1 favours attacks, type 2 skills whose skillEffect is 0, and type 3 all skills. A
        // plain skill thus gains from passives of both type 2 and type 3.
        const bool favours = (type == 1 && action.type == ActionType::Attack) ||
                             (type == 2 && isPlainSkill) || (type == 3 && isSkill);
        if (passive->active() && favours) sum += passive->spActionData().atkVal;
    }
    return F(sum);
}
float Scorer::GetTargetSpActionPoint(const Action& action) const {
    if (IsForAll(action)) return 0;
    int sum = 0;
    for (const auto& passive : action.target->userUnit().spActions())
        if (passive->active()) sum += passive->spActionData().aiTarget;
    return F(sum);
}

// ---- Tiles

void Scorer::RateTiles(Action& action) {
    // Stays empty for anything but an attack, so only attacks lose points for a counterattack.
    std::vector<IntVector2> struckBack;
    if (action.type == ActionType::Attack)
        struckBack = action.target->GetAttackableGrid(action.target->gridPos());
    std::optional<float> defence;  // the same on all tiles where the target reaches the unit
    for (Action::Tile& tile : action.tiles) {
        const IntVector2 gridPos = tile.node->gridPos;
        const TilePoints& points = PointsOf(*tile.node);
        float sum = 0;
        if (std::ranges::find(struckBack, gridPos) != struckBack.end()) {
            if (!defence) defence = GetDefencePoint(action);
            sum = *defence;
        }
        // The terms from `points` are the same for all actions of the unit and come from the
        // cache. GetAiActionGoalPoint depends on the action's type and target, so it is computed
        // each time.
        for (const float term : {points.threatDistance, points.ownDistance, points.safeDistance, points.move,
                                 points.bonus, points.job, points.goal, GetAiActionGoalPoint(action, gridPos),
                                 points.preference, points.adjusted})
            sum += term;
        tile.score = sum;
    }
    // This sort isn't stable, so equal scores are settled by the node's place in the array.
    // Without that, the choice between equal tiles could vary.
    std::ranges::sort(action.tiles, [](const Action::Tile& a, const Action::Tile& b) {
        return a.score != b.score ? a.score > b.score : a.node < b.node;
    });
}

// Units add points to a tile, by how far away they stand. Only the good points count, or only the bad ones.
static float GetDistancePoints(const std::vector<IntVector2>& units, IntVector2 gridPos, int start,
                               int change, bool isGood) {
    float sum = 0;
    for (const IntVector2 unit : units) {
        // A unit next to the tile gives exactly `start`, and each further step adds `change`. With
        // start -10, change 2 and only bad points counting, distance 1 gives -10, distance 4 gives
        // -4, and distance 7 would give 2 and is cut to 0. The cut is made for each unit, so
        // distant units can't make up for a near one.
        const float points = F(start) + F(change) * F(unit.ManhattanDistance(gridPos) - 1);
        sum += isGood ? std::max(0.0f, points) : std::min(0.0f, points);
    }
    return sum;
}

// Computes a tile's points once and keeps them until the next Prepare. An adjustment made after
// the tile was first asked for therefore has no effect on it.
const Scorer::TilePoints& Scorer::PointsOf(const TileNode& node) {
    // The index comes from the node's address, so the node must be an element of m_reach->nodes()
    // itself. A copy of it would lead outside the table.
    TilePoints& points = m_tiles[static_cast<std::size_t>(&node - m_reach->nodes().data())];
    if (points.isKnown) return points;
    const AITendency& t = *m_tendency;
    const IntVector2 gridPos = node.gridPos;
    const int tileId = GeoMan::instance().GetTileByGridPos(gridPos);
    const Tile* const tile = Rows<Tile>()[tileId];
    const int away = gridPos.ManhattanDistance(m_actor->gridPos());
    // Turns the count of the unit's own side around: normally its units can only add points to a
    // tile, in this mode they can only take points away.
    const bool isWar = TheBattle().isAnnihilationWarMode();
    // Zero for a unit that can't move, and for one that reaches no tile of the way. The term is
    // then equal on all tiles and doesn't affect their order.
    const int toEnemy = m_actor->userUnit().move() > 0 ? m_toClosestEnemy.CostFrom(gridPos).value_or(0) : 0;
    // Terms that hold percentages are scaled by 0.01. The job's term counts from 100: a value of
    // 120 gives 0.2 times cTile, 100 gives nothing, and less than 100 turns the sign.
    points = {
        .isKnown = true,
        .threatDistance = GetDistancePoints(m_enemies, gridPos, t.cThreatStart, t.cThreat, false),
        .ownDistance = GetDistancePoints(m_own, gridPos, t.cOwnStart, t.cOwn, !isWar),
        .safeDistance = -F(toEnemy * t.cDst),
        .move = F(away * t.cMoveCostF) * 0.01f,
        .bonus = GetTileBonusPoint(gridPos),
        .job = F(m_actor->userUnit().GetTileJobDefenese(tileId) - 100) * 0.01f * F(t.cTile),
        .goal = GetAiTileGoalPoint(gridPos),
        .preference = tile ? F(t.cTileScore * tile->tileScoreForAI) : 0,
        .adjusted = F(GetMovableBonusScore(gridPos)) + (gridPos == m_adjusted.first ? m_adjusted.second : 0)};
    return points;
}

int Scorer::GetMovableBonusScore(IntVector2 gridPos) const {
    int sum = 0;
    for (const AiOrders::Bonus& bonus : m_actor->aiOrders.bonuses)
        if (Contains(bonus.area, gridPos, m_pivot ? m_pivot->gridPos() : IntVector2())) sum += bonus.score;
    return sum;
}

float Scorer::GetTileBonusPoint(IntVector2 gridPos) const {
    const Tile* const tile = Rows<Tile>()[GeoMan::instance().GetTileByGridPos(gridPos)];
    if (!tile) return 0;
    // A tile that sets a condition gets these points alone; its hp and mp aren't looked at.
    if (!tile->setCondition.empty()) return F(m_tendency->cConditionTile);
    // With cHpRecoverTile 50, a tile with hp 10 gives 0.5 * 10 = 5 points.
    return F(m_tendency->cHpRecoverTile) * 0.01f * F(tile->hp) +
           F(m_tendency->cMpRecoverTile) * 0.01f * F(tile->mp);
}

float Scorer::GetAiTileGoalPoint(IntVector2 gridPos) const {
    // Stands in for the cost when there is no way, or the unit can't move. Being negative, it
    // turns into a bonus: with cDistance 2 each tile gets 510, where a real cost of 4 gives -8. As
    // all tiles get the same, their order doesn't change.
    constexpr int nowhereToGo = -255;
    const AITendency& t = *m_tendency;
    const bool isBound = m_toGoal.isEmpty || m_actor->userUnit().move() == 0;
    // When no tile of the way can be reached, all tiles are alike.
    const int cost = isBound ? nowhereToGo : m_toGoal.CostFrom(gridPos).value_or(0);
    float points = -F(cost * t.cDistance);
    const IntVector2 goal = m_actor->aiOrders.target.position;
    // The position (0, 0) means that no goal is set, so the tile there must not earn cGoal.
    if (goal != IntVector2::zero && gridPos == goal) points += F(t.cGoal);
    return points + F(gridPos.ManhattanDistance(m_actor->gridPos()) * t.cMove);
}

float Scorer::GetAiActionGoalPoint(const Action& action, IntVector2 gridPos) const {
    // m_wanted is tested first, since without it an action that has no target would match a
    // missing wanted unit.
    const bool isWanted = m_wanted && m_wanted == action.target;
    // cTurn rewards distance only for a mere move, while cMove in GetAiTileGoalPoint counts it for
    // every rated action.
    const int away = action.type == ActionType::Move ? gridPos.ManhattanDistance(m_actor->gridPos()) : 0;
    return F(isWanted ? m_tendency->cTarget : 0) + F(away * m_tendency->cTurn);
}
