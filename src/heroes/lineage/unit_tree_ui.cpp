/*
 * Runs the lineage screen, which shows either the list or the board of the lineage m_id.
 * UnitTreeListItemClicked opens a board: DeployTree places the tiles and DeployLine the links
 * between them. Clicking a tile selects it, fills the description and scrolls there; a choice in
 * the description starts RunRecruiting, which asks the player, sends the request and shows the
 * result. Changes of the player's data just set m_isOld, and OnLateUpdate redraws what is open.
 */
#include "heroes/lineage/unit_tree_ui.h"

#include "core/looks/prefabs_lib.h"
#include "core/looks/sounds_lib.h"
#include "core/scene_util.h"
#include "data/tables/units.h"
#include "engine/device/sound.h"
#include "engine/objects/tween.h"
#include "engine/widgets/anchor.h"
#include "heroes/energy_recovery.h"
#include "heroes/growth/popup_get_unit_effect.h"
#include "heroes/lineage/popup_unit_tree_select.h"
#include "heroes/lineage/unit_desc_on_tree.h"
#include "heroes/lineage/unit_tree_item_ui.h"
#include "heroes/lineage/unit_tree_navigator.h"
#include "heroes/lists/popup_hero_list.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/goods/user_items.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "ui/construction.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/stock_messages.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "world/map/world_map_controller.h"

COMPONENT(UnitTreeUI)

using EnumData::GoodsType;
using Way = LineageNode::Way;

namespace {

constexpr const char* objectName = "UnitTree8Base";
constexpr int defaultUnitTreeID = 1510001;

// The board has four rows with the greatest heroes at the top. Every other row is moved by half a place, so
// that lines slant.
engine::Vec2 GridPlaceOf(const UnitTreeNode& node) {
    // Tier 4, slot 1 gives x = (1 + 0.5) * 216 = 324 and y = 4 * 126 = 504; tier 1, slot 0 gives 0
    // and 126.
    constexpr engine::Vec2 interval{216, 126};
    const float shift = node.tier % 2 == 0 ? 0.5f : 0;
    return {(static_cast<float>(node.slot) + shift) * interval.x, static_cast<float>(node.tier) * interval.y};
}
auto NodesOf(int treeId) {
    return Rows<UnitTreeNode>().Where([=](const UnitTreeNode& node) { return node.setId == treeId; });
}

}  // namespace

void UnitTreeUI::Describe(engine::ComponentClass& type) {
    ZorvikUIPanel::Describe(type);
    type.Operation("OnClickBackBtn", &UnitTreeUI::OnClickBackBtn);
    type.Operation("OnClickTreeList", &UnitTreeUI::OnClickTreeList);
    type.Operation("ShowHeroListPopup", &UnitTreeUI::ShowHeroListPopup);
    type.Operation("RecoverAllUnitEnergies", &UnitTreeUI::RecoverAllUnitEnergies);
}

UnitTreeUI* UnitTreeUI::instance() {
    engine::Object* const screen = UIComponents::instance().Item(objectName);
    return screen ? screen->Get<UnitTreeUI>() : nullptr;
}

void UnitTreeUI::ShowHeroListPopup() { PopupHeroList::Show(nullptr); }

// Takes the vector by value so that the routine's frame owns it, as RecoverAllUnitEnergies returns
// while the offer is still waiting for the player.
static engine::Routine Recover(std::vector<std::uint64_t> tired) { co_await EnergyRecovery::Offer(tired); }
void UnitTreeUI::RecoverAllUnitEnergies() {
    std::vector<std::uint64_t> tired;
    for (const auto& hero : *Mine().units)
        if (hero->persist && !hero->isMaxEnergy()) tired.push_back(hero->srl);
    if (tired.empty()) return PanelPopupCenterText::Show("회복할 장수가 없습니다.", 1.6f);
    StartRoutine(Recover(std::move(tired)));
}

void UnitTreeUI::OnCreated() {
    m_list = object().GetInChildren<PopupUnitTreeSelect>(true);
    m_description = object().GetInChildren<UnitDescOnTree>(true);
    if (m_description) m_description->OnChoose = {this, &UnitTreeUI::Recruit};
}
void UnitTreeUI::OnEnabled() { Listen(true); }
void UnitTreeUI::OnDisabled() { Listen(false); }
// Add and Remove get the same pair of object and method, so OnDisabled takes back what OnEnabled
// added. An event put into this list is covered both ways.
void UnitTreeUI::Listen(bool listens) {
    const MyUserData& mine = Mine();
    for (engine::Event<>* const event :
         {&mine.units->deserializeCallback, &mine.unitTreeNodes->deserializeCallback,
          &mine.unitTrees->deserializeCallback, &mine.items->deserializeCallback,
          &mine.info->deserializeCallback})
        listens ? event->Add({this, &UnitTreeUI::Invalidate})
                : void(event->Remove({this, &UnitTreeUI::Invalidate}));
}

// ---- The board and the list

static void ShowWorldMap(bool isShown) {
    if (WorldMapController* const map = WorldMapController::instance())
        map->ToggleAllUIOnToggleUnitTree(isShown);
}
void UnitTreeUI::ClosePanelImpl() { ShowWorldMap(true); }
void UnitTreeUI::ShowPanelImpl() {
    ShowWorldMap(false);
    // With fewer than two unlocked lineages a list would offer no choice, so a board opens: the
    // last one, or the default while m_id is still 0.
    const int known = Mine().unitTrees->Count(
        [](const UserUnitTree& tree) { return tree.status >= UnitTreeStatus::unlocked; });
    if (known >= 2)
        ShowList(0);
    else
        UnitTreeListItemClicked(m_id != 0 ? m_id : defaultUnitTreeID);
    m_willCloseUnitTreeUI = true;
}

void UnitTreeUI::ShowUnitTreeList(int unitTreeId) {
    ShowPanel();
    ShowList(unitTreeId);
    // Set after ShowPanel, because ShowPanelImpl sets it to true. The back button then leads from
    // the list to the board, a second press returns to the list, and a third closes the screen.
    m_willCloseUnitTreeUI = false;
}
bool UnitTreeUI::ShowUnitTreeNode(int nodeId) {
    const UnitTreeNode* const node = Rows<UnitTreeNode>()[nodeId];
    if (!node) return false;
    ShowPanel();
    // The board must be open before the focus, since FocusUnitTreeNode ignores nodes of another
    // lineage and DeployTree clears the selection when it ends.
    UnitTreeListItemClicked(node->setId);
    FocusUnitTreeNode(nodeId);
    return true;
}

void UnitTreeUI::OnClickBackBtn() {
    const bool isBoard = !m_list->object().IsActiveSelf();
    if (isBoard)
        ShowList(m_id);
    else if (m_willCloseUnitTreeUI)
        ClosePanel();
    else
        UnitTreeListItemClicked(m_id != 0 ? m_id : defaultUnitTreeID);
    m_willCloseUnitTreeUI = true;
}

void UnitTreeUI::ShowList(int unitTreeId) {
    HideUnitDesc();
    ShowContent(false);
    m_list->ShowPanel(unitTreeId);
}
void UnitTreeUI::ShowContent(bool isBoard) {
    Util::SetObjectVisible(object().Find("Board"), isBoard);
    Util::SetObjectVisible(object().Find("Head/Tree"), isBoard);
    Util::SetObjectVisible(object().Find("Head/Raid_Goods"), isBoard);
    Util::SetUILabel(object().Find("Head/Title"), isBoard ? "계보" : "장수 계보");
    if (isBoard) m_list->ClosePanel();
}

void UnitTreeUI::UnitTreeListItemClicked(int unitTreeId) {
    ShowContent(true);
    m_id = unitTreeId;
    const UnitTree* const tree = Rows<UnitTree>()[unitTreeId];
    if (tree) Util::SetUILabel(object().Find("Head/Tree/Label"), tree->name);
    DeployTree();
    if (auto* const navigator = object().GetInChildren<UnitTreeNavigator>(true)) {
        navigator->Reset();
        // This changes the object's scale but not the navigator's m_zoom, which Reset has put at
        // 1, the scale where the tween ends.
        navigator->object().SetLocalScale({0.9f, 0.9f});  // the board grows a little as it opens
        engine::Tween::ScaleTo(navigator->object(), {1, 1}, {.time = 0.4f});
    }
}

// Works in two passes, because PlaceOf needs the middle of all places before the first tile can be
// set. It runs when a board is opened; for changed data OnLateUpdate updates the existing tiles
// instead.
void UnitTreeUI::DeployTree() {
    engine::Object* const board = object().Find("Board/Scroll View/Content/Nodes");
    if (!board) return;
    Extensions::DeleteChild(*board);
    m_nodes.clear();
    std::optional<engine::Rect> covered;
    for (const UnitTreeNode* const node : NodesOf(m_id)) {
        const engine::Vec2 place = GridPlaceOf(*node);
        const engine::Rect one{place.x, place.y, 0, 0};
        covered = covered ? covered->With(one) : one;
    }
    // For places (0, 126) and (324, 504) the middle is (162, 315), which puts the heroes at (-162,
    // -189) and (162, 189), around the board's origin. A lineage without nodes uses the default
    // rectangle.
    m_middle = covered.value_or(engine::Rect()).center();
    for (const UnitTreeNode* const node : NodesOf(m_id)) {
        auto* const item = Util::InstantiateOn<UnitTreeItemUI>(PrefabsLib::unitTreeItem(), board,
                                                               {.targetName = std::to_string(node->id)});
        if (!item) return;
        item->object().SetLocalPosition(engine::Vec3(PlaceOf(*node)));
        item->SetNode(node->id);
        item->OnClickHandler = {this, &UnitTreeUI::OnClickTreeNode};
        m_nodes.emplace_back(item);
    }
    DeployLine();
    CheckRaidGoodsState();
    HideUnitDesc();
}

engine::Vec2 UnitTreeUI::PlaceOf(const UnitTreeNode& node) const { return GridPlaceOf(node) - m_middle; }

// The stock of those items that the lineage's greatest hero costs.
void UnitTreeUI::CheckRaidGoodsState() const {
    const auto nodes = NodesOf(m_id);
    // Tier 4 is the top row. Without a hero there both ids become 0 and the counters are hidden;
    // otherwise they show how many the player has, not the price.
    const auto greatest = std::ranges::find(nodes, 4, &UnitTreeNode::tier);
    const auto show = [&](const char* part, int itemId) {
        engine::Object* const stock = object().Find(part);
        Util::SetObjectVisible(stock, itemId > 0);
        if (itemId > 0) Price::OfItem(itemId, Util::GetItemCount(itemId)).Show(stock);
    };
    show("Head/Raid_Goods/Ticket_God", greatest == nodes.end() ? 0 : (*greatest)->steleId);
    show("Head/Raid_Goods/Ticket_Soul", greatest == nodes.end() ? 0 : (*greatest)->soulId);
}

// Lines lead to each hero from those who must come before.
void UnitTreeUI::DeployLine() const {
    engine::Object* const lines = object().Find("Board/Scroll View/Content/Line");
    if (!lines) return;
    Extensions::DeleteChild(*lines);
    for (const UnitTreeNode* const node : NodesOf(m_id)) {
        for (const int before : node->unit) {
            // The values in node->unit are looked up as node ids, not as hero ids. One without a
            // row draws no line.
            const UnitTreeNode* const from = Rows<UnitTreeNode>()[before];
            engine::Object* const line =
                from ? Util::InstantiateOn(PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/UnitTreeLine"), lines)
                     : nullptr;
            if (!line) continue;
            // From (0, 126) to (108, 252) the way is (108, 126): the line is put at the first
            // place, turned by about 49 degrees and made 165 wide, cut down from 165.95.
            const engine::Vec2 start = PlaceOf(*from), way = PlaceOf(*node) - start;
            line->SetLocalPosition(engine::Vec3(start));
            line->SetLocalRotation(std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>);
            line->Get<engine::Widget>()->SetWidth(std::trunc(way.Length()));
            // The sprite follows the earlier hero's status, not that of the hero the line leads
            // to. Once the earlier hero is past unlocked, andOr no longer matters.
            const UnitTreeNodeStatus status = LineageNode(before).status;
            const bool needsAll = node->andOr == 1;
            Util::SetUISprite(line, status == UnitTreeNodeStatus::locked
                                        ? (needsAll ? "unittreeline3" : "unittreeline1")
                                    : status == UnitTreeNodeStatus::unlocked
                                        ? (needsAll ? "unittreeline4" : "unittreeline2")
                                        : "unittreeline5");
        }
    }
}

void UnitTreeUI::OnLateUpdate() {
    // Several callbacks in one frame cost one redraw. The flag is cleared before the work, so a
    // change that arrives meanwhile is kept for the next frame.
    if (!std::exchange(m_isOld, false)) return;
    for (const auto& node : m_nodes)
        if (node) node->UpdateTech();
    DeployLine();
    CheckRaidGoodsState();
    if (m_description) m_description->UpdateUI();
    if (m_list->object().IsActiveSelf()) m_list->UpdateUI();
}

// ---- A hero of the board

void UnitTreeUI::FocusUnitTreeNode(int nodeId) {
    const UnitTreeNode* const row = Rows<UnitTreeNode>()[nodeId];
    if (row && row->setId == m_id) OnClickTreeNode(nodeId);
}

void UnitTreeUI::OnClickTreeNode(int nodeId) {
    // Must be read before SetNodeID changes the description's id. Clicking the same hero again
    // centres the board but does not repeat the voice.
    const bool isOther = m_description && m_description->nodeID() != nodeId;
    for (const auto& node : m_nodes) node->SetIsSelected(node->nodeID() == nodeId);
    if (m_description) m_description->SetNodeID(nodeId);
    // The board leaves room for the description beside it.
    if (auto* const window = Util::GetSpecificComponent<engine::Anchor>(&object(), "Board/Scroll View")) {
        constexpr float description = 424;
        window->margin.right = nodeId != 0 ? description : 0;
        window->Apply();
    }
    const UnitTreeNode* const row = Rows<UnitTreeNode>()[nodeId];
    // The 0 from HideUnitDesc ends here, with no tile selected and the margin taken back.
    if (!row) return;
    if (isOther) SpeakFor(row->getId);
    // PlaceOf counts in unscaled board units; the navigator multiplies by its zoom itself.
    if (auto* const navigator = object().GetInChildren<UnitTreeNavigator>()) navigator->MoveTo(PlaceOf(*row));
}

void UnitTreeUI::SpeakFor(int unitId) {
    const auto& hero = Mine().units->GetUserUnitFromID(unitId);
    if (!hero) return;
    // The source may hold another clip by now, so it is stopped just while it still has the one
    // started here. Heroes the player does not have stay silent and leave the earlier voice
    // running.
    if (m_voice && m_voice->clip == m_voiceClip) m_voice->Stop();
    m_voiceClip = SoundsLib::GetUnitVoice(hero.get());
    m_voice = engine::SoundManager::PlayVoice(m_voiceClip);
}

engine::Routine UnitTreeUI::RunRecruiting(int nodeId, Way way) {
    constexpr struct {
        const char *path, *question, *button, *cause;
    } requests[] = {
        // in the order of LineageNode::Way
        {"/UnitTreeNode/unlock", "{0}을 잠금 해제합니다.", "잠금 해제", "계보 장수 해금"},
        {"/UnitTreeNode/unlockByStele", "{0}을 잠금 해제합니다.", "잠금 해제", "계보 장수 해금"},
        {"/UnitTreeNode/bypass", "{0}을 즉시 등용합니다.", "즉시 등용", "계보 장수 구매"},
        {"/UnitTreeNode/purchase", "{0}을 등용합니다.", "등용", "계보 장수 등용"},
        {"/UnitTreeNode/purchaseBySoul", "{0}을 등용합니다.", "등용", "계보 장수 등용"},
        {"/UnitTreeNode/bypassByTicket", "", "", ""},
    };
    // The value of Way is the index, so a new one needs an entry at the same position. The last
    // entry has no texts because the ticket branch asks no question.
    const auto& request = requests[ToInt(way)];
    const LineageNode node(nodeId);
    const LineageNode::Cost cost = node.CostOf(way);
    const PaymentQuestion question{
        .title = "장수 등용", .text = {request.question, node.unit->name}, .button = request.button};
    RequestArguments arguments{{"nodeID", nodeId}};
    // A ticket is spent without a question, while other items and goods wait for a confirmed
    // payment. A missing ticket or a refusal ends the routine before anything is sent.
    if (way == Way::bypassByTicket) {
        const auto& ticket = Mine().items->GetItem(cost.itemId);
        if (!ticket) {
            PanelPopupNeedTicket::Show(cost.itemId);
            co_return;
        }
        arguments.emplace_back("ticketSrl", ticket->srl);
    } else if (cost.itemId != 0) {
        if (!co_await ConsumingItemsPopupController::WaitForPayment(question, {{cost.itemId, cost.amount}}))
            co_return;
    } else {
        const bool hasGift = way == Way::bypass && node.row->itemCount > 0;
        if (hasGift && !co_await WaitForYes(PanelPopupBuyUnit::Show(nodeId, {}))) co_return;
        if (!co_await ConsumingGoodsPopupController::WaitForPayment(question, {{cost.goods, cost.amount}}))
            co_return;
    }

    const Reply reply = co_await HttpRequest::SendAndWait(request.path, arguments);
    if (reply.failed()) PanelPopupCenterText::Show("등용하지 못했습니다. 잠시 후 다시 시도해 주세요.", 2);
    if (!reply.success()) co_return;
    if (cost.itemId == 0) PluginManager::TrackCommodity(cost.goods, request.cause, cost.amount, true);
    // Unlocking ends here, as it brings no hero to track or to show. The routine does not redraw
    // the board; that is left to the callbacks added in Listen.
    if (way == Way::unlock || way == Way::unlockByStele) co_return;
    if (const UnitTree* const tree = Rows<UnitTree>()[node.row->setId])
        PluginManager::TrackGetGeneral(tree->name, node.unit->id);
    PopupGetUnitEffect::Show(reply.body().Get("unitSrl", std::uint64_t{0}), nodeId, way == Way::bypass);
}
