// The defenders of the battle field that the player scouts: the strongest hero of each area.
#pragma once

#include "engine/objects/object.h"

class UserUnit;

class PopupBattleFieldDefenseDeck : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void OnStarted() override;
};

class BattleFieldDefenseDeckItem : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void SetUnitInfo(const UserUnit& hero) const;
};
