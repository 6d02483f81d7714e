// The lineages of heroes on the local game server: what opens them, and who is recruited there.
#include "core/build.h"
#include "data/tables/story.h"
#include "data/tables/towns.h"
#include "data/tables/units.h"
#include "server/goods.h"

using EnumData::GoodsType;
using Key = ServerRecords::Key;

namespace {

// ---- Whole lineages

const UnitTree& TreeOf(Call& call) {
    // Both ways to open a lineage start here, so one that is open already is refused before
    // anything is paid.
    const UnitTree* const tree = Rows<UnitTree>()[call.arguments.Get("treeId", 0)];
    Require(tree && Util::OpenedContentByCountryCode(tree->country), "no such lineage");
    Require(!call.player["unitTrees"].Find(static_cast<Key>(tree->id)), "it is open already");
    return *tree;
}
// The record itself is what makes a lineage open: TreeOf and NodeOf look only for its presence,
// not at the status.
void Open(Call& call, const UnitTree& tree, const char* status) {
    call.player["unitTrees"].ChangeOrAdd(static_cast<Key>(tree.id))["status"] = status;
}

void UnlockTree(Call& call) {
    const UnitTree& tree = TreeOf(call);
    // A lineage whose state has no row in the table asks for no conquest.
    if (Rows<State>()[tree.state]) {
        const json::object* const state = call.player["states"].Find(static_cast<Key>(tree.state));
        Require(state && JsonObject(*state).Get("everConquered", false), "not conquered yet");
    }
    // flag and value run in parallel, and each flag must hold exactly its value. A flag without a
    // record refuses too, even where the value is 0; an empty list asks for nothing.
    for (std::size_t i = 0; i < static_cast<std::size_t>(tree.flag.size()); ++i) {
        const json::object* const flag = call.player["saveFlags"].Find(static_cast<Key>(tree.flag[i]));
        Require(flag && NumberOf(*flag, "save_value") == tree.value[i], "the story isn't there yet");
    }
    Open(call, tree, "unlocked");
}
// Gold replaces the conquest and the story flags, neither of which is tested here.
void BuyTree(Call& call) {
    const UnitTree& tree = TreeOf(call);
    Pay(call.player, GoodsType::Gold, tree.gold);
    Open(call, tree, "purchased");
}

// ---- Heroes of a lineage

enum class Progress { locked, unlocked, purchased };
// A node without a record, or with any other status, counts as locked.
Progress ProgressOf(Holder& player, int nodeId) {
    const json::object* const known = player["unitTreeNodes"].Find(static_cast<Key>(nodeId));
    const std::string status = known ? JsonObject(*known).Get("status", "") : "";
    return status == "purchased"  ? Progress::purchased
           : status == "unlocked" ? Progress::unlocked
                                  : Progress::locked;
}
// The node that the request names; its lineage must be open, and the player's progress there must be this
// one.
const UnitTreeNode& NodeOf(Call& call, Progress progress) {
    const UnitTreeNode* const node = Rows<UnitTreeNode>()[call.arguments.Get("nodeID", 0)];
    Require(node && call.player["unitTrees"].Find(static_cast<Key>(node->setId)), "the lineage isn't open");
    // The match is exact, so a step can't be paid for twice: a node that is unlocked already fails
    // where locked is asked for.
    Require(ProgressOf(call.player, node->id) == progress, "out of turn");
    // An unlocked predecessor is enough; its hero needn't be recruited.
    const auto isReached = [&](int id) { return ProgressOf(call.player, id) != Progress::locked; };
    // The empty list is tested apart because any_of is false on it, which would close the first
    // nodes for good. With predecessors 5 and 6 and only 5 unlocked, the node is refused if andOr
    // is 1 and allowed otherwise.
    Require(node->unit.empty() || (node->andOr == 1 ? std::ranges::all_of(node->unit, isReached)
                                                    : std::ranges::any_of(node->unit, isReached)),
            "others come first");
    return *node;
}
// A price of 0 means that this way isn't offered, not that it is free.
void PayFor(Call& call, GoodsType goods, int price) {
    Require(price > 0, "not for sale");
    Pay(call.player, goods, price);
}
// Chosen over the one above when the first argument is an item id instead of a GoodsType.
void PayFor(Call& call, int itemId, int amount) {
    Require(itemId > 0 && amount > 0, "not for sale");
    PayItems(call.player, itemId, amount);
}
void Unlock(Call& call, const UnitTreeNode& node) {
    call.player["unitTreeNodes"].ChangeOrAdd(static_cast<Key>(node.id))["status"] = "unlocked";
}
// The last step of every way to buy a hero; callers have paid by then. getId names the unit that
// is given, id the node itself.
void Recruit(Call& call, const UnitTreeNode& node) {
    call.reply["unitSrl"] = GiveUnit(call.player, node.getId);
    call.reply["nodeId"] = node.id;
    NoteInLineages(call.player, node.getId);
}

// The usual way has two steps: this one or UnlockByStele takes a node from locked to unlocked, and
// Purchase or PurchaseBySoul, which insist on unlocked, then give the hero.
void UnlockNode(Call& call) {
    const UnitTreeNode& node = NodeOf(call, Progress::locked);
    PayFor(call, GoodsType::Stamp, node.honor);
    Unlock(call, node);
}
void UnlockByStele(Call& call) {
    const UnitTreeNode& node = NodeOf(call, Progress::locked);
    PayFor(call, node.steleId, node.steleAmount);
    Unlock(call, node);
}
void Purchase(Call& call) {
    const UnitTreeNode& node = NodeOf(call, Progress::unlocked);
    PayFor(call, GoodsType::Silver, node.silver);
    Recruit(call, node);
}
void PurchaseBySoul(Call& call) {
    const UnitTreeNode& node = NodeOf(call, Progress::unlocked);
    PayFor(call, node.soulId, node.soulAmount);
    Recruit(call, node);
}
// Goes from locked straight to the hero, with bonus items where the node has some. A node that is
// unlocked already is refused.
void Bypass(Call& call) {
    const UnitTreeNode& node = NodeOf(call, Progress::locked);
    PayFor(call, GoodsType::Gold, node.gold);
    if (node.itemCount > 0) GiveItems(call.player, node.goldBonusItem, node.itemCount);
    Recruit(call, node);
}
// Older worlds hold nodes that were unlocked for another price before their heroes came for tickets.
void BypassByTicket(Call& call) {
    // Progress is read beforehand because NodeOf accepts just one value. A purchased node asks for
    // locked, which it isn't, and so is refused.
    const Progress progress = ProgressOf(call.player, call.arguments.Get("nodeID", 0));
    const UnitTreeNode& node =
        NodeOf(call, progress == Progress::unlocked ? Progress::unlocked : Progress::locked);
    const json::object& ticket = call.player["items"][call.arguments.Get("ticketSrl", Key{0})];
    // The request names a stack but the payment goes by item id, so the two have to agree.
    Require(NumberOf(ticket, "item_id") == node.ticketID, "another ticket");
    PayFor(call, node.ticketID, 1);
    Recruit(call, node);
}

// A story gives a hero whom the player hasn't met, by the chances of the game data.
void GiveUnitOne(Call& call) {
    const int flag = call.arguments.Get("saveFlag", 0);
    Require(flag > 0 && Rows<SaveFlag>()[flag], "no such gift");
    std::vector<const StartRandomUnit*> choices;
    int total = 0;
    for (const StartRandomUnit& row : Rows<StartRandomUnit>()) {
        const UnitTreeNode* const node = Rows<UnitTreeNode>()[row.unitTreeNodeID];
        // Skipped rows don't add to the total either, so the remaining heroes share the whole
        // chance in proportion to their ratios.
        if (!node || row.ratio <= 0 || call.player["units"].First("unit_id", node->getId)) continue;
        choices.push_back(&row);
        total += row.ratio;
    }
    // A flag gives once; a repeated request is answered with skip instead of a second hero.
    if (WasGiven(call.player, flag)) throw Refusal("", {{"skip", true}});
    if (choices.empty()) return NoteGiven(call.player, flag);  // the player has met them all
    // Each ratio is taken off the draw until it reaches 0 or less. With ratios 30, 50 and 20 and a
    // draw of 45, the first leaves 15 and the second -35, so the second row wins. A draw within 1
    // to total always ends on a row.
    int draw = call.world.Draw(1, total);
    const auto chosen =
        std::ranges::find_if(choices, [&](const auto* row) { return (draw -= row->ratio) <= 0; });
    // Can be dereferenced without a test, since rows without a node never became choices.
    const UnitTreeNode& node = *Rows<UnitTreeNode>()[(*chosen)->unitTreeNodeID];
    NoteGiven(call.player, flag);
    call.reply["srl"] = GiveUnit(call.player, node.getId);
    call.reply["nodeId"] = node.id;
}

// The two bypass paths differ: the one for UnitTree opens a lineage for gold, the one for
// UnitTreeNode recruits a hero.
const Serves lineages({{"/UnitTree/unlock", UnlockTree},
                       {"/UnitTree/bypass", BuyTree},
                       {"/UnitTreeNode/unlock", UnlockNode},
                       {"/UnitTreeNode/unlockByStele", UnlockByStele},
                       {"/UnitTreeNode/purchase", Purchase},
                       {"/UnitTreeNode/purchaseBySoul", PurchaseBySoul},
                       {"/UnitTreeNode/bypass", Bypass},
                       {"/UnitTreeNode/bypassByTicket", BypassByTicket},
                       {"/UnitTreeNode/giveUnitOne", GiveUnitOne}});

}  // namespace
