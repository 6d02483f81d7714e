// The popup about a bond between heroes: its story, its benefits, the steps that are still to be done, and
// the way into the battle that completes it.
#pragma once

#include "heroes/relations/relation_view.h"
#include "ui/zorvik_ui_modal_popup.h"

class PopupRelationDetail : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show(const RelationList& relation);

private:
    using Step = RelationView::Step;

    void ShowPanelImpl() override;
    void UpdateUI();
    void UpdateMissionUI();
    void OnPurchaseButton();
    void OnGoBattleButton();
    void OnShortcutButton(const Step& step) const;
    void FollowHeroes() const;
    engine::Routine Pay(int missionId);
    engine::Routine GoBattle();

    const RelationList* m_relation = nullptr;
};
