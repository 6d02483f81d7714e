// The lineages of heroes: a board for each, where the player recruits them, and the list of all lineages.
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
    // The scene's screen, made when it is first needed; null in scenes without one.
    static UnitTreeUI* instance();

    // ShowPanel opens the list, or the board when the player has only one lineage. The next two functions
    // open a certain place of the screen.
    void ShowUnitTreeList(int unitTreeId);  // 0: the lineage that was opened last
    bool ShowUnitTreeNode(int nodeId);      // false for an unknown hero

    void UnitTreeListItemClicked(int unitTreeId);  // opens the lineage's board
    void FocusUnitTreeNode(int nodeId);            // does nothing when another lineage's board is open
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
    int m_id = 0;           // the UnitTrees id of the open board
    engine::Vec2 m_middle;  // the middle of all heroes' places on the board
    // whether the back button on the list closes the screen; else it leads to the board
    bool m_willCloseUnitTreeUI = true;
    bool m_isOld = false;
    engine::Ref<engine::AudioSource> m_voice;
    engine::AudioClipPtr m_voiceClip;
};
