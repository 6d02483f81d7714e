// The points for a victory in the annihilation war. Screens promise it, and the server gives it.
#pragma once

struct WarScore {
    int base = 0, relative = 0, streak = 0;  // relative: for an opponent who is ahead, or behind
    int sum() const { return base + relative + streak; }

    static WarScore OfVictory(bool isOverNpc, int pointsAhead, int victoriesInARow);
};
