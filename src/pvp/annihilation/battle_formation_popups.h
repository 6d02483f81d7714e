// What a formation does for those who stand on it, and how players get it and make it stronger.
#pragma once

#include "core/enum.h"
#include "engine/objects/callback.h"
#include "ui/zorvik_ui_modal_popup.h"

class UserUnitGroup;
struct UserBattleFormation;

class PopupBattleFormationInfo : public ZorvikUIModalPopup {
public:
    // Of a formation that the player lacks, of an own one, and of an opponent's.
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

// Raises a formation by as many levels as research allows.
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
