// A number beside a picture: orange while there is any, with an effect around it, grey when there is none.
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
