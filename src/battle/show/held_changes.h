// What a blow or a skill has changed is there at once as far as the rules are concerned. It is seen when the
// blow lands: until then marks over units, fires and the weather stay as they were.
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
