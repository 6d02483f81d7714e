/*
 * Describes the hero of one node on the lineage board and offers up to two ways to get that hero.
 * Only the node's id is kept; each redraw and each press builds a new LineageNode, so both work
 * from the player's current data. A press does not pay for anything here: Choose passes the node
 * and the way on to OnChoose.
 */
#include "heroes/lineage/unit_desc_on_tree.h"

#include "core/texts/number_util.h"
#include "data/job_util.h"
#include "data/tables/jobs.h"
#include "data/tables/units.h"
#include "engine/widgets/scroll_view.h"
#include "heroes/details/panel_unit_tree_info.h"
#include "heroes/details/unit_energy.h"
#include "heroes/lineage/unit_tree_ui.h"
#include "heroes/lists/hero_info_tag.h"
#include "player/my_user_data.h"
#include "player/units/user_unit.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/unit_sprite_rotate.h"

COMPONENT(UnitDescOnTree)

using Way = LineageNode::Way;

void UnitDescOnTree::Describe(engine::ComponentClass& type) {
    type.Operation("OnClickFirst", &UnitDescOnTree::OnClickFirst);
    type.Operation("OnClickSecond", &UnitDescOnTree::OnClickSecond);
    type.Operation("OnClickInfo", &UnitDescOnTree::OnClickInfo);
}

void UnitDescOnTree::SetNodeID(int nodeID) {
    // The exchange stores the new id and yields the old one for the comparison. The story scrolls
    // back only for another node, so refreshing the same node keeps the reading position.
    const bool isOther = std::exchange(m_nodeID, nodeID) != nodeID;
    UpdateUI();
    auto* const story = object().GetInChildren<engine::ScrollView>(true);
    if (isOther && story) story->ResetPosition();
}

static const char* NameOf(Way way) {
    switch (way) {
        case Way::unlock:
        case Way::unlockByStele:
            return "잠금 해제";
        case Way::bypass:
            return "즉시 등용";
        case Way::purchase:
        case Way::purchaseBySoul:
            return "등용";
        case Way::bypassByTicket:
            return "등용권 사용";
    }
    return "";
}

void UnitDescOnTree::UpdateUI() const {
    const LineageNode node(m_nodeID);
    object().SetActive(node.row && node.unit);
    // The panel hides itself when the node or its hero has no row, and the code below relies on
    // both.
    if (!object().IsActiveSelf()) return;
    const UserUnit* const hero = node.hero.get();

    // A recruited hero is shown with at least the job level of the node: level 1 at a node with
    // jobLv 3 shows 3, while level 4 stays 4. Without the hero it is 0.
    const int jobLevel = hero ? std::max(hero->jobLevel(), node.row->jobLv) : 0;
    const Job* const job = Rows<Job>()[Util::GetJobId(node.unit->jobType, jobLevel)];
    Util::SetUILabel(object().Find("Name"), node.unit->name);
    Util::SetUILabel(object().Find("Job"), job ? job->name : Text());
    Util::SetObjectVisible(object().Find("Lev"), hero);
    Util::SetObjectVisible(object().Find("Power"), hero);
    if (hero) {
        Util::SetUILabel(object().Find("Lev"), {"LV.{0}", hero->level()});
        Util::SetUILabel(object().Find("Power/Value"), Util::Commify(hero->combatPower()));
    }
    if (auto* const figure = object().GetInChildren<UnitSpriteRotate>(true))
        figure->Show(hero ? LookOf(*hero) : LookOf(UserUnit(UserUnit::Description{.id = node.unit->id})));
    if (const auto* const tags = object().GetInChildren<HeroInfoTag>(true)) tags->SetUnitId(node.unit->id);
    const Hero* const person = Rows<Hero>()[node.unit->heroId];
    Util::SetUILabel(object().Find("Story/Scroll View/Desc"), person ? person->desc : Text());

    const auto ways = node.ways();
    // Stories can bring heroes whose places in the lineage are still closed.
    Util::SetObjectVisible(object().Find("BtnInfo"), !hero || !ways.empty());
    // This overrides the visibility set further up, so it must come later. As a result, Power and
    // BtnInfo do not show together.
    if (hero && !ways.empty()) Util::SetObjectVisible(object().Find("Power"), false);
    if (auto* const energy = object().GetInChildren<UnitEnergy>(true))
        energy->ShowPanel(hero && ways.size() < 2, node.hero);
    // Two buttons suffice, since a locked node offers at most unlock and bypass, and other nodes
    // at most one way.
    for (std::size_t i = 0; i < 2; ++i) {
        engine::Object* const button = object().Find(i == 0 ? "Ways/First" : "Ways/Second");
        Util::SetObjectVisible(button, i < ways.size());
        if (!button || i >= ways.size()) continue;
        Util::SetUILabel(button->Find("Label"), NameOf(ways[i]));
        node.PriceOf(ways[i]).Show(button->Find("Icon"));
    }
    // With no way left, a recruited hero gets the button to the details and a missing one gets the
    // hint.
    Util::SetObjectVisible(object().Find("Ways/BtnGoInfo"), hero && ways.empty());
    Util::SetObjectVisible(object().Find("Ways/Locked"), !hero && ways.empty());
    // The hint names the nearer obstacle: without a record of the lineage, that must be opened
    // first.
    const bool hasLineage = (*Mine().unitTrees)[node.row->setId] != nullptr;
    Util::SetUILabel(object().Find("Ways/Locked"),
                     hasLineage ? "이어진 장수를 먼저 잠금 해제하세요." : "계보를 먼저 열어야 합니다.");
}

void UnitDescOnTree::Choose(std::size_t way) const {
    const auto ways = LineageNode(m_nodeID).ways();
    // The ways are worked out anew, so an index that was valid at the last redraw may be out of
    // range by now and is then ignored.
    if (way < ways.size()) OnChoose(m_nodeID, ways[way]);
}
void UnitDescOnTree::OnClickInfo() {
    const LineageNode node(m_nodeID);
    // Only a recruited hero's details close this description; for others the general information
    // opens and the description stays.
    if (node.hero) {
        PanelUnitTreeInfo::ShowPopup(node.hero);
        if (auto* const lineages = object().GetInParents<UnitTreeUI>()) lineages->HideUnitDesc();
    } else if (node.row) {
        PanelUnitTreeInfo::ShowInfoPopup(node.row->getId, 1, 0);
    }
}
