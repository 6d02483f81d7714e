// How a brawl begins, beside the heroes who are picked for it: who fights, who waits, and who stands by.
#pragma once

#include "engine/objects/object.h"

// The part of the map where both sides stand.
class UIBrawlArmyPlace : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void UpdateUI() const;

    void OnEnabled() override { UpdateUI(); }
};

// All heroes of a brawl in a row.
class UIBrawlArmyPosition : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void UpdateUI() const;

    void OnEnabled() override { UpdateUI(); }
};
