// A hero's five stats as a pentagon: strength at the top, then, to the right, wisdom, luck, dexterity,
// charisma.
#pragma once

#include "core/battle/troop_stat.h"
#include "core/enum.h"
#include "engine/objects/object.h"

class Polygon : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    CLASS_ENUM(Type, None, Base, Basic, Buffed)  // nothing, the whole pentagon, and two for stats

    void SetStat(const GeneralStat& stat);
    std::array<engine::Vec2, 5> GetVertices() const;

    void OnStarted() override { Draw(); }

private:
    void Draw() const;

    Type polygonType = Type::Base;
    float m_radius = 100;  // of a stat that is full
    engine::Color m_color;
    GeneralStat m_stat;
};
