// The deck on its formation, beside the heroes who can be picked: the player chooses and improves formations.
#pragma once

#include "engine/objects/object.h"

class UserUnitGroup;
struct UserBattleFormation;

class DeckFormation : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    // Shows the deck on the formation with which it was stored. The stored one stays as it is until the deck
    // is stored again.
    void Begin(const UserBattleFormation& stored);
    void UpdateUnits();  // called after a pick
    std::string formationName() const;
    const std::shared_ptr<UserBattleFormation>& formation() const { return m_formation; }

private:
    void OnFormationChanged();
    void OnClickBattleFormationInfo();

    std::shared_ptr<UserBattleFormation> m_formation;
    std::shared_ptr<UserUnitGroup> m_units;
};
