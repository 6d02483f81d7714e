// Scorer rates what a unit could do: it gives points to each action, and to each tile from which the action
// could be done. The weights are those of the unit's tendency and of its liking for skills.
//
// Scorer never draws from the battle's random list.
#pragma once

#include "battle/ai/action.h"
#include "battle/ai/unit_ai.h"
#include "core/enums/units.h"

class QuickPathFinderContext;
struct Skill;

// Game data and units have whole numbers, points are fractions.
inline float F(int n) { return static_cast<float>(n); }

namespace nAI {

class Scorer {
public:
    // Prepares the scorer for a unit. `reach` has the tiles that the unit can reach now, `ways` the paths to
    // its goals; both must stay as they are while actions are scored.
    struct Ways {
        std::vector<IntVector2> toClosestEnemy, toGoal;
    };
    void Prepare(UnitData& actor, Parts parts, const QuickPathFinderContext& reach, const Ways& ways);
    void AdjustTile(IntVector2 gridPos, float points) { m_adjusted = {gridPos, points}; }
    bool hasJustTeleported = false;  // the unit has just teleported, and shouldn't again

    // Sets the scores of the action and of its tiles, and puts the best tile first.
    void Rate(Action& action);

private:
    // The way to a place, as far as the unit comes now.
    struct Way {
        struct Step {
            IntVector2 gridPos;
            int movePower;
        };
        std::vector<Step> steps;
        bool isEmpty = true;
        void Set(const std::vector<IntVector2>& path, const QuickPathFinderContext& reach);
        // none when the unit reaches no tile of the way
        std::optional<int> CostFrom(IntVector2 gridPos) const;
    };
    struct TilePoints {
        bool isKnown = false;
        float threatDistance, ownDistance, safeDistance, move, bonus, job, goal, preference, adjusted;
    };

    // Deeds
    struct Deed {
        float points = 0;
        bool dependsOnTile = false;
    };
    Deed GetScore(const Action& action) const;
    Deed GetSkillScore(const Action& action, const Skill& skill) const;
    Deed GetItemScore(const Action& action) const;

    // Attacks and damage
    float GetAtkDamagePoint(const Action& action) const;
    float GetDamageMultiTargetPoint(const Action& action) const;
    float GetSkillDamage(const Action& action) const;
    float GetSkillDamagePoint(const Action& action) const;
    float GetTargetValuePoint(const Action& action) const;
    float GetTargetAdditionalScore(const Action& action) const;
    float GetActorSpActionPoint(const Action& action) const;
    float GetTargetSpActionPoint(const Action& action) const;
    float GetDefencePoint(const Action& action) const;

    // Skills and items
    int CountFurtherTargets(const Action& action) const;
    float GetSkillPoint(const Action& action) const;
    float GetMPUsePoint(const Skill& skill) const;
    float GetNonDamageSkillAccuracy(const Action& action) const;
    float GetNonDamageMultiTargetPoint(const Action& action) const;
    float GetHealPoint(const Action& action, EnumData::UnitResType type) const;
    float GetMoveSkillPoint() const;
    float GetItemHealPoint(const Action& action, EnumData::UnitResType type) const;

    // Tiles
    void RateTiles(Action& action);
    const TilePoints& PointsOf(const TileNode& node);
    int GetMovableBonusScore(IntVector2 gridPos) const;
    float GetTileBonusPoint(IntVector2 gridPos) const;
    float GetAiTileGoalPoint(IntVector2 gridPos) const;
    float GetAiActionGoalPoint(const Action& action, IntVector2 gridPos) const;

    UnitData* m_actor = nullptr;
    const AITendency* m_tendency = nullptr;
    const AISkill* m_likings = nullptr;
    const QuickPathFinderContext* m_reach = nullptr;
    Way m_toClosestEnemy, m_toGoal;
    const UnitData *m_wanted = nullptr, *m_pivot = nullptr;  // the units that its orders name
    std::vector<IntVector2> m_own, m_enemies;                // where living units stand
    std::vector<TilePoints> m_tiles;  // points of the tiles in reach, computed when they are first asked for
    std::pair<IntVector2, float> m_adjusted;
};

}  // namespace nAI
