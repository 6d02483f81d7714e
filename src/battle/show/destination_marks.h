// Tiles that a script tells the player to look at. They blink; those that the player should go for stay.
#pragma once

#include "core/int_vector2.h"
#include "engine/drawing/drawable.h"

class DestinationMarks : public engine::Drawable {
public:
    static void Describe(engine::ComponentClass& type) { Drawable::Describe(type); }
    static void Remind();  // lets the important marks blink again

    void OnCreated() override;
    void OnUpdate() override;
    void Draw(engine::Canvas& canvas) override;

private:
    struct Mark {
        IntVector2 gridPos;
        bool stays;
        float time = 0;  // seconds since the mark came, or was called to mind
    };
    void OnMarksChanged();

    std::vector<Mark> m_marks;
    static inline engine::Ref<DestinationMarks> s_shown;
};
