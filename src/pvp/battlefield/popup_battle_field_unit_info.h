// The details of the hero, or the tower of a castle, that the player is placing or has touched: the ground's
// effect on it, its treasures, and those that the server has stored for the defence. Part of
// PanelBattleFieldDefense.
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
