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

    // Shows the arrows of a new turn, and where the next ones will fall. The label tells what happens.
    engine::Routine DoArrowRain(engine::Ref<engine::Object> label);
    // Players can have the areas marked all the time, which the device remembers. Answers whether they are
    // marked now.
    bool ToggleShowAlertArea();

    void OnCreated() override { s_shown = this; }
    void OnUpdate() override;
    void Draw(engine::Canvas& canvas) override;

private:
    CLASS_ENUM(Look, Quiet, Steady, Blinking)
    struct Mark {
        IntVector2 gridPos;
        float age = 0;  // in seconds; the mark appears at 0
    };
    bool MarkNewTiles();  // marks tiles row by row; answers whether there are new ones
    void MarkWhenMissed();
    engine::Routine Strike(std::size_t side);
    engine::Routine Overlook();
    float Alpha() const;

    static inline engine::Ref<DangerAreas> s_shown;
    std::vector<Mark> m_marks;
    Look m_look = Look::Quiet;
    float m_lookTime = 0;
};
