// The bars at a unit's feet: its hit points, and its magic or energy points. They show what it has, what a
// hit has just changed, or what an attack that the player weighs would change.
#pragma once

#include "battle/rules/attack_result.h"
#include "core/battle/running_battle.h"
#include "engine/drawing/drawable.h"

class EffectPointsBase;

class UnitGauge : public engine::Drawable {
public:
    static void Describe(engine::ComponentClass& type);

    // adds to the bar what an attack would change
    void ShowExpectDamage(const ExpectDmg& expected, bool isBest);
    void HideExpectDamage();
    // lets the bar run from the old value to the new one, then hides it
    void ShowChange(const EffectPointsBase& effect);
    void ShowCurrent(bool shown);
    float Shown(EnumData::UnitResType type) const;  // how full its bar looks at the moment

    void OnCreated() override;
    void OnUpdate() override;
    void Draw(engine::Canvas& canvas) override;
    engine::Rect Bounds() const override { return {-0.5f, -0.2f, 1, 0.3f}; }

    // Shows the bars of the player's own units while a unit is chosen, and those of enemies while a target
    // is.
    static void UpdateAll(ControlStatus status);

private:
    using ResType = EnumData::UnitResType;
    struct Bar {
        float from = 0, to = 0;  // parts of all that the unit can have
        float since = -1;        // in seconds; below 0 the bar doesn't change
    };
    float Share(ResType type) const;
    const Bar& BarOf(ResType type) const { return m_bars[type != ResType::HP]; }
    void DrawBar(engine::Canvas& canvas, float y, float height, ResType type,
                 const engine::Color& color) const;
    void DrawExpected(engine::Canvas& canvas, float y, float height, float share, float lost) const;
    float ExpectedLoss(ResType type) const;

    UnitData* unit() const;
    std::array<Bar, 2> m_bars;  // of the hit points, and of the other points
    std::vector<ExpectDmg> m_expected;
    float m_time = 0;
    bool m_isCurrentShown = false;
};
