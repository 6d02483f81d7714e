// A deck on its formation: which hero stands where, in three lines, and the formations that the player can
// change to.
#pragma once

#include "core/enums/sides.h"
#include "core/enums/units.h"
#include "engine/objects/callback.h"
#include "engine/objects/object.h"

class UserUnitGroup;
struct BattleFormation;
struct UserBattleFormation;

// A cell of a formation. Brawls use cells without a formation.
class UIBattleFormationTile : public engine::Component {
public:
    void SetPositionType(EnumData::PvpPositionType line) const;
    void SetIndex(int index, bool useBigNumber) const;  // index: the place in the deck, from 0; -1: nobody's
    void SetFace(int unitId, int skinItemId) const;     // Units id; 0: nobody yet
    void SetBrawlFight(Zorvik::UnitSide side) const;    // side: who begins in this cell; NUM: nobody
};

class UIBattleFormation : public engine::Component {
public:
    // userBattleFormation changes when the player chooses another formation.
    void Init(std::shared_ptr<UserBattleFormation> userBattleFormation,
              std::shared_ptr<UserUnitGroup> userUnitGroup, bool useBigNumber, bool hideLevel);
    // Called after the player has got another formation. Where formations are only looked at, "Presets" isn't
    // shown.
    void UpdateBattleFormationPresets();
    void UpdateUI() const;
    void UpdateUnits() const;  // shows who stands where
    int CalculateCombatPower() const;

    engine::Callback<void()> OnFormationChanged;

    void OnEnabled() override { UpdateBattleFormationPresets(); }

private:
    void OnSelectPreset(const BattleFormation& formation);
    void OfferPreset(const BattleFormation& formation);  // formation: one that the player has to buy
    void ShowPreset(engine::Object& preset, const BattleFormation& formation);

    std::shared_ptr<UserBattleFormation> m_userBattleFormation;
    std::shared_ptr<UserUnitGroup> m_userUnitGroup;
    bool m_useBigNumber = false, m_hideLevel = false;
};

// The faces of a deck in a strip: those who keep their places first.
class UIBattleFormationFaces : public engine::Component {
public:
    void UpdateUI() const;  // shows the mode's own deck
    void UpdateUI(const UserUnitGroup* group) const;

    void OnEnabled() override { UpdateUI(); }
};
