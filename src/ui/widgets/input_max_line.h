// Limits the number of lines in the text field beside it, which binds change="OnTextChanged".
#pragma once

#include "engine/objects/object.h"

class InputMaxLine : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

private:
    void OnTextChanged();

    int m_maxLine = 3;
};
