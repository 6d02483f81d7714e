// The figure of a unit on a map. It walks, and shows its states one after the other, so that a hit, a level
// gained and a retreat of one moment can all be seen.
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
    // The figure faces that way until it is turned again. Rules turn the unit itself.
    void Face(Zorvik::UnitDirection direction);

    void OnTurned() override;
    void OnUnitChanged() override;
    void Enqueue(std::string_view state) override;
    engine::Routine AwaitStates() override;
    bool isBusy() const { return !m_states.empty(); }
    void OnUpdate() override;
    void OnDisabled() override { m_states.clear(); }

protected:
    using Path = std::vector<IntVector2>;

    void Bind(UnitData& unit);  // the unit whose figure stands on this object
    std::string_view state() const { return m_states.empty() ? std::string_view() : m_states.front(); }
    virtual void OnState() {}     // called when another state begins
    virtual void OnClipOver() {}  // called when the clip of the state is over
    virtual void Play(std::string_view action);

    // Walks along the path, and drops the states that are being shown. States that are asked for on the way
    // wait for the arrival.
    engine::Routine WalkAlong(Path path, float secondsOfATile);
    virtual std::string_view walking() const { return "Move"; }
    virtual void OnStep(std::size_t /*step*/, engine::Vec2 /*from*/) {}
    virtual void OnStepped() {}

private:
    void Next();
    bool IsFading() const { return state() == "WarpStart" || state() == "WarpEnd"; }
    bool IsClipRunning() const;  // whether a clip runs that comes to an end
    void OnClipCompleted(kit2dSpriteAnimator& animator, const kit2dSpriteAnimator::ClipPtr& clip);
    void Fade(float alpha);  // shows a state that fades the figure
    void ShowForAWhile();    // shows a state whose clip has no end
    void FinishState();

    engine::Ref<UnitData> m_unit;
    engine::Ref<kit2dSpriteAnimator> m_animator;
    engine::Ref<HeroFigure> m_figure;
    std::deque<std::string> m_states;  // the first state is being shown
    std::weak_ptr<bool> m_walk;        // holds as long as the figure is on its way
    Zorvik::UnitDirection m_direction = Zorvik::UnitDirection::front;
};
