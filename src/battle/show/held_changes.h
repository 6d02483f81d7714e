// Holds back the look of changes: the rules change units at once, but players see a change only when the blow
// or the skill lands. Until then marks over units, fires and the weather stay as they were.
#pragma once

class HeldChanges {
public:
    HeldChanges() { ++s_count; }
    ~HeldChanges() { --s_count; }
    HeldChanges(const HeldChanges&) = delete;
    HeldChanges& operator=(const HeldChanges&) = delete;

    // Gauges, marks and weather keep their look as long as changes are held.
    static bool areThere() { return s_count > 0; }

private:
    static inline int s_count = 0;
};
