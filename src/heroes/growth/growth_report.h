// Reports a hero's growth to missions and achievements.
#pragma once

class UserUnit;

struct GrowthReport {
    int levels = 0, reinforcements = 0, classes = 0;

    void Send(const UserUnit& hero) const;
};
