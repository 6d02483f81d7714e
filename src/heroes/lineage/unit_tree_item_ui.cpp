/*
 * Draws one hero's tile from a LineageNode that is built anew on each UpdateTech, so the tile
 * itself keeps just the node id. SetNode stores the id and draws at once; later calls of
 * UpdateTech follow the player's progress. The same tile passes through several states, so parts
 * that depend on progress are hidden again as well as shown. Clicks hand the id to OnClickHandler,
 * and SetIsSelected changes a mark that UpdateTech leaves alone.
 */
#include "heroes/lineage/unit_tree_item_ui.h"

#include "core/texts/number_util.h"
#include "data/tables/jobs.h"
#include "data/tables/units.h"
#include "engine/widgets/label.h"
#include "heroes/lineage/lineage_node.h"
#include "player/units/user_unit.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/job_style_ui.h"
#include "ui/widgets/heroes/reinforce_lev.h"
#include "ui/widgets/heroes/unit_star_with_label.h"
#include "ui/widgets/heroes/unit_ui.h"

COMPONENT(UnitTreeItemUI)

void UnitTreeItemUI::Describe(engine::ComponentClass& type) {
    type.Operation("Select", &UnitTreeItemUI::OnClick);
}

void UnitTreeItemUI::SetNode(int nodeId) {
    m_nodeID = nodeId;
    UpdateTech();
}
void UnitTreeItemUI::SetIsSelected(bool isSelected) const {
    Util::SetObjectVisible(object().Find("selected"), isSelected);
}

void UnitTreeItemUI::UpdateTech() const {
    const LineageNode node(m_nodeID);
    // An id without a node row or a hero row hides the tile, and the return below keeps the rest
    // from using null rows.
    object().SetActive(node.row && node.unit);
    if (!object().IsActiveSelf()) return;
    using enum UnitTreeNodeStatus;
    // Relies on the order of the statuses: those below purchased get the shade.
    const bool isPurchased = node.status >= purchased;

    if (auto* const face = object().GetInChildren<UnitUI>(true))
        node.hero ? face->SetUserUnit(node.hero.get()) : face->SetUnit(node.unit->id, 0);
    if (const auto* const style = object().GetInChildren<JobStyleUI>(true))
        node.hero ? style->SetUserUnit(*node.hero)
                  : style->SetUserUnit(UserUnit(UserUnit::Description{.id = node.unit->id}));
    constexpr engine::Color ordinary, forGold{1, 0.6f, 0};
    Util::SetUISpriteColor(&object(), node.row->gold > 0 ? forGold : ordinary);
    constexpr engine::Color dark{0.04f, 0.05f, 0.06f, 0.75f}, dim{0.04f, 0.05f, 0.06f, 0.4f};
    Util::SetObjectVisible(object().Find("shade"), !isPurchased);
    Util::SetUISpriteColor(object().Find("shade"), node.status == unlocked ? dim : dark);
    Util::SetUILabel(object().Find("name"), node.unit->name);
    const JobType* const line = Rows<JobType>()[node.unit->jobType];
    Util::SetUILabel(object().Find("job"), line ? line->name : Text());
    Util::SetObjectVisible(object().Find("lock"), !isPurchased && !node.isOpen);
    // Without a hero of the player's the cost is a sum from the tables: a unit cost of 5 with
    // jobLv 2 shows 7.
    Util::SetUILabel(
        object().Find("deckCost/Label"),
        std::to_string(node.hero ? node.hero->unitConsumptionCost() : node.unit->cost + node.row->jobLv));

    // The first way decides the price shown. With no way left the whole cost part is hidden.
    const auto ways = node.ways();
    Util::SetObjectVisible(object().Find("cost"), !ways.empty());
    if (!ways.empty()) {
        const Price price = node.PriceOf(ways.front());
        price.Show(object().Find("cost/Icon"));
        const bool takesTicket = ways.front() == LineageNode::Way::bypassByTicket;
        if (takesTicket) Util::SetUILabel(object().Find("cost/Icon/Label"), "등용권 사용");
        // The ticket's words need more room than a price.
        if (const engine::Object* const label = object().Find("cost/Icon/Label"))
            label->Get<engine::Label>()->style.maxLines = takesTicket ? 2 : 1;
    }

    // The pointer belongs to node, which lives until the end of this method.
    const UserUnit* const hero = isPurchased ? node.hero.get() : nullptr;
    Util::SetObjectVisible(object().Find("purchased"), hero);
    if (!hero) return;
    Util::SetUILabel(object().Find("purchased/level"), {"LV.{0}", hero->level()});
    Util::SetUILabel(object().Find("purchased/power"), Util::Commify(hero->combatPower()));
    // The count starts at 1, so a job level of 0 is shown as 1.
    if (const auto* const star = object().GetInChildren<UnitStarWithLabel>(true))
        star->UpdateUI(hero->jobLevel() + 1);
    if (const auto* const grade = object().GetInChildren<ReinforceLev>(true))
        grade->UpdateUI(hero->reinforceLevel());
}
