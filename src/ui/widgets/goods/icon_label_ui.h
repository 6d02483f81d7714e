// A number beside a picture: orange with an effect around it, or grey when the number is 0.
#pragma once

#include "engine/objects/object.h"

class IconLabelUI : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    int count() const { return m_count; }
    void SetCount(int count);
    bool doLabelTween = true;  // the number runs to its new value

private:
    int m_count = 0;
};
