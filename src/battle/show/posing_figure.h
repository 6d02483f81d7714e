// A unit's figure, as maps show it: it walks, and shows what it is asked to one after the other, so that a
// hit, a level gained and a retreat of one moment can all be seen.
#pragma once

#include <deque>

#include "battle/units/unit_figure.h"
#include "core/enums/sides.h"
#include "core/looks/kit2d_sprite_animator.h"
#include "ui/widgets/heroes/hero_figure.h"

class UnitData;

class PosingFigure : public UnitFigure {
public:
    UnitData* unit() const { return m_unit; }
    Zorvik::UnitDirection direction() const { return m_direction; }
    // Until it is turned again. Rules turn the unit itself.
    void Face(Zorvik::UnitDirection direction);

    void OnTurned() override;
    void OnUnitChanged() override;
    void Enqueue(std::string_view state) override;
    engine::Routine AwaitStates() override;
    bool isBusy() const { return !m_states.empty(); }
    void OnDisabled() override { m_states.clear(); }

protected:
    using Path = std::vector<IntVector2>;

    void Bind(UnitData& unit);  // whose figure stands on this object
    std::string_view state() const { return m_states.empty() ? std::string_view() : m_states.front(); }
    virtual void OnState() {}     // another one begins
    virtual void OnClipOver() {}  // that showed it
    virtual void Play(std::string_view action);

    // Breaks off what it shows. What it is asked to show on the way waits for its arrival.
    engine::Routine WalkAlong(Path path, float secondsOfATile);
    virtual std::string_view walking() const { return "Move"; }
    virtual void OnStep(std::size_t /*step*/, engine::Vec2 /*from*/) {}
    virtual void OnStepped() {}

private:
    void Next();
    void OnClipCompleted(kit2dSpriteAnimator& animator, const kit2dSpriteAnimator::ClipPtr& clip);
    void Fade(float alpha);  // as a state of its own
    void ShowForAWhile();    // a state whose clip has no end
    void FinishState();

    engine::Ref<UnitData> m_unit;
    engine::Ref<kit2dSpriteAnimator> m_animator;
    engine::Ref<HeroFigure> m_figure;
    std::deque<std::string> m_states;  // the first one is being shown
    std::weak_ptr<bool> m_walk;        // as long as it is on its way
    Zorvik::UnitDirection m_direction = Zorvik::UnitDirection::front;
};
