// The panel of one of two fighting units, at the lower edge of the screen. Its gauges show what
// the fight changes: hit and magic points, and the experience of the unit and its equipment.
#pragma once

#include "battle/rules/attack_result.h"
#include "data/tables/jobs.h"
#include "ui/self_registering.h"
#include "ui/value_tweens.h"

// The objects "AttackStatusLeft" and "AttackStatusRight".
class ShowPanelAnimation : public SelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass&) {}
    enum class Target { left, right };
    static ShowPanelAnimation* Get(Target side);  // none where battles are shown without these panels
    static void HideAll();

    using Effects = std::vector<EffectBase::Pointer>;
    static Effects EffectsOf(const AttackBase& blow);
    // the effects of a blow on one of its targets
    static Effects EffectsOf(const AttackBase::TargetResult& reached);

    // Shows the unit as it was before these effects, beside the panel of the other unit.
    void InitPanel(const UnitData& unit, const UnitData& other, const Effects& effects);
    void StartAnimation();
    // Shows the effects on a single unit, from start to end. Does nothing while that side's panel tells of
    // another unit.
    static engine::Routine ShowAlone(Target side, const UnitData* unit, Effects effects);
    void ShowCriticalAttack();  // the unit's face comes nearer

private:
    using Moves = std::vector<GaugeAnimation::AnimValues>;
    struct Gauge {
        const char* name;
        Moves moves;
    };
    void ShowUnit(const UnitData& unit, const UnitData& other) const;
    void Fit(float height) const;
    void ShowPoints(const UnitData& unit, const Effects& effects);
    void ShowExperience(const UnitData& unit, const Effects& effects);
    void ShowLoss(const GaugeAnimation::AnimValues& move) const;
    engine::Object* Find(const char* gauge) const;
    void ShowGauge(const char* name, int value, int max, Moves moves);

    std::vector<Gauge> m_gauges;  // gauges that will change
};

namespace GaugeMoves {

// The columns of a level: the sum of experience with which it begins, and how much it takes.
struct Levels {
    int LevelExp::*sum;
    int LevelExp::*need;
};
inline constexpr Levels ofUnits{&LevelExp::unitExpSum, &LevelExp::unitNeedEXP};

// Splits a gain of experience by level. Totals become what was gained within each level.
std::vector<GaugeAnimation::AnimValues> ThroughLevels(int from, int to, int firstLevel, int lastLevel,
                                                      Levels levels = ofUnits);

}  // namespace GaugeMoves
