// A hero as a small figure, on the battle map and on screens.
//
//     HeroFigure* const figure = HeroFigure::Create(LookOf(hero), slot, 160);
//     if (figure) figure->Play("Attack", Zorvik::UnitDirection::left);
//
// The figure's place is the middle of the tile on which it stands.
#pragma once

#include "core/enums/sides.h"
#include "player/units/unit_look.h"
#include "ui/construction.h"

class HeroFigure : public engine::Component {
public:
    using Direction = Zorvik::UnitDirection;

    static void Describe(engine::ComponentClass&) {}
    // Creates a figure below the parent; none without its template. The size of the figure's tile is in the
    // parent's units.
    static HeroFigure* Create(const UnitLook& look, engine::Object* parent, float tileSize = 96);

    void Show(const UnitLook& look);  // changes the look, and goes on with the action if the new look has it
    const UnitLook& look() const { return m_look; }
    // Plays an action, such as "Ready", "Move", "Attack" or "Cast". A look without that action stands ready.
    void Play(std::string_view action, Direction direction);
    void Play(std::string_view action) { Play(action, m_look.faceDirection); }
    void Face(Direction direction) { Play(m_action, direction); }
    const std::string& action() const { return m_action; }
    // Sets the figure's depth among the widgets of its panel. The shadow lies right behind the figure.
    void SetDepth(int depth);

private:
    bool IsOfStory() const;
    void ScaleShadow();

    UnitLook m_look;
    std::string m_action = "Ready";
};
