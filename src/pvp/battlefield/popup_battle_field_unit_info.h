// The hero whom the player wants to put somewhere, or who stands there: how the ground suits him, what he
// wears, and with what he is known to defend the field. Stands on PanelBattleFieldDefense.
#pragma once

#include "engine/objects/object.h"

class ItemUI;
class UserUnit;

class PopupBattleFieldUnitInfo : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    void OnEnabled() override;
    void OnDisabled() override;
    void OnLateUpdate() override;

private:
    void OnChanged() { m_isOld = true; }
    void UpdateUI();
    void UpdateTileAttribute() const;
    void UpdateDefenseTreasure();
    void OnClickQuickEquip();
    void OnClickUnitInfo();

    bool m_isOld = false;
    std::shared_ptr<UserUnit> m_userUnit;
};
