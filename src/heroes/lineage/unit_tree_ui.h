// The lineages of heroes: a board for each, on which the player recruits them, and the list of all lineages.
//
//     if (UnitTreeUI* const screen = UnitTreeUI::instance()) screen->ShowUnitTreeNode(nodeId);
#pragma once

#include "engine/device/sound.h"
#include "heroes/lineage/lineage_node.h"
#include "ui/zorvik_ui_panel.h"

class PopupUnitTreeSelect;
class UnitDescOnTree;
class UnitTreeItemUI;

class UnitTreeUI : public ZorvikUIPanel {
public:
    static void Describe(engine::ComponentClass& type);
    // The scene's, made when it is first asked for; none in scenes without it.
    static UnitTreeUI* instance();

    // Shown, it begins with the list, or with the board when the player has one lineage only. These lead
    // there from elsewhere.
    void ShowUnitTreeList(int unitTreeId);  // 0: the one that was opened last
    bool ShowUnitTreeNode(int nodeId);      // false for a hero who isn't there

    void UnitTreeListItemClicked(int unitTreeId);  // opens its board
    void FocusUnitTreeNode(int nodeId);            // if he is on the board that is open
    void HideUnitDesc() { OnClickTreeNode(0); }
    int id() const { return m_id; }

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnLateUpdate() override;

private:
    void ShowPanelImpl() override;
    void ClosePanelImpl() override;
    void OnClickBackBtn();
    void OnClickTreeList() { ShowList(0); }
    void ShowHeroListPopup();
    void RecoverAllUnitEnergies();
    void ShowList(int unitTreeId);
    void ShowContent(bool isBoard);

    void DeployTree();
    engine::Vec2 PlaceOf(const UnitTreeNode& node) const;
    void DeployLine() const;
    void CheckRaidGoodsState() const;
    void OnClickTreeNode(int nodeId);
    void SpeakFor(int unitId);
    void Listen(bool listens);
    void Invalidate() { m_isOld = true; }
    void Recruit(int nodeId, LineageNode::Way way) { StartRoutine(RunRecruiting(nodeId, way)); }
    engine::Routine RunRecruiting(int nodeId, LineageNode::Way way);

    engine::Ref<PopupUnitTreeSelect> m_list;
    engine::Ref<UnitDescOnTree> m_description;
    std::vector<engine::Ref<UnitTreeItemUI>> m_nodes;
    int m_id = 0;                       // of the board
    engine::Vec2 m_middle;              // of its heroes' places
    bool m_willCloseUnitTreeUI = true;  // at the next step back from the list; else that leads to the board
    bool m_isOld = false;
    engine::Ref<engine::AudioSource> m_voice;
    engine::AudioClipPtr m_voiceClip;
};
