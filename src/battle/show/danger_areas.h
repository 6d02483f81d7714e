// The areas at the edges of a competition's field that archers shoot into: marks on their tiles, and what a
// turn brings there.
#pragma once

#include "battle/field/arrow_rain.h"
#include "engine/drawing/drawable.h"
#include "engine/objects/routine.h"

class DangerAreas : public engine::Drawable {
public:
    static DangerAreas* Shown() { return s_shown; }
    static void Describe(engine::ComponentClass& type) { Drawable::Describe(type); }

    // The arrows of a new turn, and where the next ones will fall. Tells it on that label.
    engine::Routine DoArrowRain(engine::Ref<engine::Object> label);
    // The player can have them marked all the time, which the device remembers. Whether they are now.
    bool ToggleShowAlertArea();

    void OnCreated() override { s_shown = this; }
    void OnUpdate() override;
    void Draw(engine::Canvas& canvas) override;

private:
    CLASS_ENUM(Look, Quiet, Steady, Blinking)
    struct Mark {
        IntVector2 gridPos;
        float age = 0;  // it appears at 0
    };
    bool MarkNewTiles();  // row by row; whether there are any
    void MarkWhenMissed();
    engine::Routine Strike(std::size_t side);
    engine::Routine Overlook();
    float Alpha() const;

    static inline engine::Ref<DangerAreas> s_shown;
    std::vector<Mark> m_marks;
    Look m_look = Look::Quiet;
    float m_lookTime = 0;
};
