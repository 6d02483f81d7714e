// The popups about formations: their effects, buying one, and raising its level.
#pragma once

#include "core/enum.h"
#include "engine/objects/callback.h"
#include "ui/zorvik_ui_modal_popup.h"

class UserUnitGroup;
struct UserBattleFormation;

class PopupBattleFormationInfo : public ZorvikUIModalPopup {
public:
    // For a formation that the player can buy, one of his own, or an opponent's.
    CLASS_ENUM(Mode, Purchase, Upgrade, Recon)

    static void Describe(engine::ComponentClass& type);
    static void Show(std::shared_ptr<UserBattleFormation> userBattleFormation,
                     std::shared_ptr<UserUnitGroup> userUnitGroup, Mode mode,
                     engine::Callback<void()> onClose = {});

protected:
    void ShowPanelImpl() override { UpdateUi(); }
    void ClosePanelImpl() override { engine::TakeAndCall(m_onClose); }

private:
    void UpdateUi();
    void ShowEffects() const;
    void OnClickPurchase();
    void OnClickUpgrade();
    engine::Routine Purchase();

    std::shared_ptr<UserBattleFormation> m_userBattleFormation;
    std::shared_ptr<UserUnitGroup> m_userUnitGroup;
    Mode m_mode = Mode::Recon;
    engine::Callback<void()> m_onClose;
    engine::RoutineHandle m_request;
};

// Raises a formation's level, as far as the player's research allows.
class PopupBattleFormationUpgrade : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show(std::shared_ptr<UserBattleFormation> userBattleFormation,
                     engine::Callback<void()> onClose);

protected:
    void ShowPanelImpl() override { Init(); }
    void ClosePanelImpl() override { engine::TakeAndCall(m_onClose); }

private:
    void Init();
    void UpdateLevelUi(int targetLevel);
    void OnClickUpgrade();
    engine::Routine Upgrade();

    std::shared_ptr<UserBattleFormation> m_userBattleFormation;
    int m_targetLevel = 0;
    engine::Callback<void()> m_onClose;
    engine::RoutineHandle m_request;
};
