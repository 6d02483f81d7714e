// A small bar in the scene. It shows a value, and the part that is about to be gained (blue) or lost (red).
#pragma once

#include "engine/objects/object.h"

class Custom2DSlider : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnStarted() override;

private:
    float m_currentValue = 1, m_deltaValue = 0;  // shares of the whole bar
    engine::Vec2 m_size{78, 6};                  // in pixels, a hundred to a unit
    engine::Color m_colorGreen{0.117f, 1, 0};
};
