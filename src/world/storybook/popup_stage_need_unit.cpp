/*
 * Builds a list with a row for each needed hero: face, name, lineage and a button that leads to
 * the lineage. All rows are made in Show before the panel opens, and the buttons carry their own
 * targets, so the popup stores nothing.
 */
#include "world/storybook/popup_stage_need_unit.h"

#include "core/looks/prefabs_lib.h"
#include "data/tables/units.h"
#include "engine/widgets/grid.h"
#include "player/my_user_data.h"
#include "player/units/user_unit_trees.h"
#include "ui/construction.h"
#include "ui/navigation/common_mission_short_cut.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/unit_ui.h"

COMPONENT(PopupStageNeedUnit)

void PopupStageNeedUnit::Show(const std::vector<int>& unitIds) {
    auto* const popup = Util::InstantiateOnUIRoot<PopupStageNeedUnit>(PrefabsLib::popupStageNeedUnit());
    engine::Object* const grid = popup ? popup->object().Find("List/Scroll View/Grid") : nullptr;
    // The grid is null when the popup is, so this one check covers both.
    if (!grid) return;
    for (const int id : unitIds) {
        engine::Object* const row = Util::InstantiateOn(PrefabsLib::stageNeedUnitListItem(), grid);
        const Unit* const unit = Rows<Unit>()[id];
        if (!row || !unit) continue;
        if (auto* const face = row->GetInChildren<UnitUI>(true)) face->SetUnit(id, 0);
        const auto node = std::ranges::find(Rows<UnitTreeNode>(), id, &UnitTreeNode::getId);
        // A hero who is in no lineage gets tree 0; if no such tree exists, its name stays empty.
        const int treeId = node == Rows<UnitTreeNode>().end() ? 0 : node->setId;
        const UnitTree* const tree = Rows<UnitTree>()[treeId];
        const auto& known = (*Mine().unitTrees)[treeId];
        Util::SetUILabel(row->Find("Name"), unit->name);
        Util::SetUILabel(row->Find("TreeName"), tree ? tree->name : Text());
        // For a purchased lineage the button goes straight to the hero's node and passes the
        // node's id. Otherwise it opens the list of lineages and passes the tree's id.
        const bool isOpen = known && known->status == UnitTreeStatus::purchased;
        const int detail = isOpen ? node->id : treeId;
        Util::SetUILabel(row->Find("BtnGo/Label"), isOpen ? "계보 이동" : "계보 목록");
        // The values are captured by copy, because the click comes long after this loop has ended.
        Util::SetButtonClick(row->Find("BtnGo"), [isOpen, detail] {
            using enum EnumData::ShortCutType;
            CommonMissionShortCut::ShortCut(isOpen ? SHOW_UNIT_TREE_SPECIFIC : SHOW_UNIT_TREE, detail,
                                            {.closeAllPanelPopup = true});
        });
    }
    if (auto* const layout = grid->Get<engine::Grid>()) layout->Reposition();
    popup->ShowPanel();
}
