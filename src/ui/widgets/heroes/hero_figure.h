// A hero as a small figure: on the battle map, and wherever a screen shows one.
//
//     HeroFigure* const figure = HeroFigure::Create(LookOf(hero), slot, 160);
//     if (figure) figure->Play("Attack", Zorvik::UnitDirection::left);
//
// Its object's place is the middle of the tile that it stands on.
#pragma once

#include "core/enums/sides.h"
#include "player/units/unit_look.h"
#include "ui/construction.h"

class HeroFigure : public engine::Component {
public:
    using Direction = Zorvik::UnitDirection;

    static void Describe(engine::ComponentClass&) {}
    // Below the parent, on a tile as large as that in the parent's units. None without the template.
    static HeroFigure* Create(const UnitLook& look, engine::Object* parent, float tileSize = 96);

    void Show(const UnitLook& look);  // goes on with what it does, if its new look can do that, too
    const UnitLook& look() const { return m_look; }
    // "Ready", "Move", "Attack", "Cast" … A look that lacks the clip stands ready.
    void Play(std::string_view action, Direction direction);
    void Play(std::string_view action) { Play(action, m_look.faceDirection); }
    void Face(Direction direction) { Play(m_action, direction); }
    const std::string& action() const { return m_action; }
    // Among the widgets of its panel. Its shadow lies right behind it.
    void SetDepth(int depth);

private:
    bool IsOfStory() const;
    void ScaleShadow();

    UnitLook m_look;
    std::string m_action = "Ready";
};
