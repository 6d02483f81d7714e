// One of the two who fight a duel, on its stage: 19 by 19 cells, of which row 0 is at the top. What a hero
// does is a routine each. Whoever starts one needn't wait for its end.
#pragma once

#include "core/enums/scripts.h"
#include "core/int_vector2.h"
#include "ui/widgets/heroes/hero_figure.h"

class DuelHero : public engine::Component {
public:
    using Direction = Zorvik::UnitDirection;
    static constexpr int cellsOfStage = 19;

    static void Describe(engine::ComponentClass&) {}
    // The middle of a cell, where the middle of the stage is 0,0.
    static engine::Vec2 PlaceOf(engine::Vec2 cell);
    static IntVector2 CellAt(engine::Vec2 place);

    // It is unseen before it fades in.
    void Enter(const UnitLook& look, const UnitLook& opponent, IntVector2 cell);
    void Dress(int lookUnitId);  // as somebody else: Units id
    IntVector2 cell() const { return CellAt(object().localPosition().xy()); }
    Direction facing() const { return m_figure ? m_figure->look().faceDirection : Direction::left; }
    IntVector2 ahead() const;  // one cell
    void Turn();

    // Poses are held that long; a blow lasts as long as its pictures.
    engine::Routine Act(EnumData::DuelAction action, float seconds);
    engine::Routine Walk(IntVector2 way, float secondsForACell);
    engine::Routine Slide(IntVector2 way, float seconds);  // not beyond the stage's edge
    engine::Routine Flash(float seconds, bool isRising);
    engine::Routine Vanish(float seconds);  // into a thin line; then it stands turned around
    engine::Routine Fade(float from, float to, float seconds);
    void RaiseDust();
    void Fall();

private:
    void Hold(std::string_view clip);
    engine::Routine Strike();
    IntVector2 WithinStage(IntVector2 way) const;
    void Shine(float alpha);
    void StandReady();

    engine::Ref<HeroFigure> m_figure;
};
