// A hero's five stats as a pentagon: strength at the top, then clockwise wisdom, luck, dexterity and
// charisma.
#pragma once

#include "core/battle/troop_stat.h"
#include "core/enum.h"
#include "engine/objects/object.h"

class Polygon : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    // None draws nothing, Base the whole pentagon, the others stats
    CLASS_ENUM(Type, None, Base, Basic, Buffed)

    void SetStat(const GeneralStat& stat);
    std::array<engine::Vec2, 5> GetVertices() const;

    void OnStarted() override { Draw(); }

private:
    void Draw() const;

    Type polygonType = Type::Base;
    float m_radius = 100;  // the distance of a full stat from the middle
    engine::Color m_color;
    GeneralStat m_stat;
};
