// Beside a field to type into that binds change="OnTextChanged": keeps it to some lines.
#pragma once

#include "engine/objects/object.h"

class InputMaxLine : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

private:
    void OnTextChanged();

    int m_maxLine = 3;
};
