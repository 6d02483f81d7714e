// The stages of a run through the arena: the next one, or all of them. An open battle is paused meanwhile.
#pragma once

#include "core/enum.h"
#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_modal_popup.h"

struct UserArenaLevel;
class ZorvikButton;

class PopupArenaStageInfo : public ZorvikUIModalPopup {
public:
    CLASS_ENUM(TabType, Current, All)

    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    static void Show(TabType tab);

private:
    void ShowPanelImpl() override;
    void ClosePanelImpl() override;
    void OnTabChanged(ZorvikButton& tab);
    void UpdateCurrentStageUI();
    void UpdateAllStageUI();
    void ShowFormation(const UserArenaLevel& level);

    TabType m_tab = TabType::Current;
    bool m_hasStoppedBattle = false;
};

class ArenaAllStageInfoListItem : public UIReuseScrollViewCell<std::shared_ptr<UserArenaLevel>> {
public:
    static void Describe(engine::ComponentClass&) {}
    void UpdateData(const std::shared_ptr<UserArenaLevel>& level) override;
};
