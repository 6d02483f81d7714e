// One of the two who fight, at the lower edge of the screen: its points and experience run from what they
// were to what the blow has made of them.
#pragma once

#include "battle/rules/attack_result.h"
#include "ui/self_registering.h"
#include "ui/value_tweens.h"

// "AttackStatusLeft" and "AttackStatusRight"
class ShowPanelAnimation : public SelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass&) {}
    enum class Target { left, right };
    static ShowPanelAnimation* Get(Target side);
    static void HideAll();

    // Shows the unit as it was before the blow, against the other one.
    void InitPanel(const UnitData& unit, const UnitData& other, const AttackBase& blow);
    void StartAnimation();

private:
    using Moves = std::vector<GaugeAnimation::AnimValues>;
    struct Gauge {
        const char* name;
        Moves moves;
    };
    void ShowUnit(const UnitData& unit, const UnitData& other) const;
    engine::Object* Find(const char* gauge) const;
    void ShowGauge(const char* name, int value, int max, Moves moves);

    std::vector<Gauge> m_gauges;  // that change
};

namespace GaugeMoves {

// Experience, level by level. Totals become what was gained within each.
std::vector<GaugeAnimation::AnimValues> ThroughLevels(int from, int to, int firstLevel, int lastLevel);

}  // namespace GaugeMoves
