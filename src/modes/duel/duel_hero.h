// A hero who fights a duel, on the duel's stage: 19 by 19 cells, of which row 0 is at the top. Each of the
// hero's deeds is a routine; its end needn't be waited for.
#pragma once

#include "core/enums/scripts.h"
#include "core/int_vector2.h"
#include "ui/widgets/heroes/hero_figure.h"

class DuelHero : public engine::Component {
public:
    using Direction = Zorvik::UnitDirection;
    static constexpr int cellsOfStage = 19;

    static void Describe(engine::ComponentClass&) {}
    // The middle of a cell; the stage's own middle is 0,0.
    static engine::Vec2 PlaceOf(engine::Vec2 cell);
    static IntVector2 CellAt(engine::Vec2 place);

    // The hero is unseen until the fade-in begins.
    void Enter(const UnitLook& look, const UnitLook& opponent, IntVector2 cell);
    void Dress(int lookUnitId);  // Units id of the hero whose look is taken
    IntVector2 cell() const { return CellAt(object().localPosition().xy()); }
    Direction facing() const { return m_figure ? m_figure->look().faceDirection : Direction::left; }
    IntVector2 ahead() const;  // the cell in front of the hero
    void Turn();

    // A pose is held for the seconds; a blow lasts as long as its pictures.
    engine::Routine Act(EnumData::DuelAction action, float seconds);
    engine::Routine Walk(IntVector2 way, float secondsForACell);
    engine::Routine Slide(IntVector2 way, float seconds);  // stops at the stage's edge
    engine::Routine Flash(float seconds, bool isRising);
    engine::Routine Vanish(float seconds);  // the figure narrows to a line, then stands turned around
    engine::Routine Fade(float from, float to, float seconds);
    void RaiseDust();
    void Fall();

private:
    void Hold(std::string_view clip);
    void Begin(std::string_view clip);
    engine::Routine Strike();
    IntVector2 WithinStage(IntVector2 way) const;
    void Shine(float alpha);
    void StandReady();

    engine::Ref<HeroFigure> m_figure;
};
