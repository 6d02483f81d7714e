/*
 * Lets the player pick equal runes and a result with another main stat, then takes the payment and
 * asks the server for the exchange. Choosing a beast tab rebuilds the cells in LoadCategory; a
 * tapped cell opens a tooltip whose button calls AddMaterial or RemoveMaterial. The chosen cells
 * and the id of the wanted rune are the shared state, and changes to them end in UpdateUI, which
 * derives selection, dimming and hint anew. Compose reads the same state and reloads the category
 * after a successful reply.
 */
#include "heroes/runes/rune_compose_page.h"

#include "core/looks/prefabs_lib.h"
#include "data/kinds.h"
#include "data/tables/runes.h"
#include "heroes/runes/popup_rune_reward.h"
#include "heroes/runes/rune_requests.h"
#include "net/http_request.h"
#include "player/goods/user_runes.h"
#include "player/my_user_data.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/tooltips/tooltip.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/button_purchase.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "ui/widgets/heroes/rune_slot_ui.h"

COMPONENT(RuneComposePage)

using EnumData::GoodsType;
using EnumData::RuneType;

using RuneUtil::bestTier, RuneUtil::ComposePrice;

void RuneComposePage::Describe(engine::ComponentClass& type) {
    type.Operation("OnClickCompose", &RuneComposePage::OnClickCompose);
}

void RuneComposePage::OnCreated() {
    if (auto* const beasts = object().GetInChildren<ZorvikTabButtons>(true))
        beasts->OnTabChanged.Add({this, [this](ZorvikButton& tab) {
                                      // The tab's position among its siblings is cast straight to
                                      // RuneType, so the tabs must stand in the order of the
                                      // enum's values.
                                      LoadCategory(RuneType{tab.object().siblingIndex()});
                                      if (auto* const grid = object().GetInChildren<UIReuseGrid>(true))
                                          grid->SetPostion(0);
                                  }});
}
void RuneComposePage::OnEnabled() {
    // A beast's runes can be composed while its box is sold.
    if (auto* const beasts = object().GetInChildren<ZorvikTabButtons>(true)) {
        // Tab i belongs to the box with id firstRuneBox + i, so the box ids have to run without
        // gaps in tab order.
        for (int i = 0; i < std::ssize(beasts->buttons()); ++i)
            beasts->buttons()[static_cast<std::size_t>(i)]->SetEnabled(
                PermanentDataUtil::isRuneShopValid(Ids::firstRuneBox + i));
        beasts->ClearSelection();
        // Opening the page relies on SelectTab raising OnTabChanged, since no other call here
        // fills the list at that moment.
        beasts->SelectTab(0);
    }
}

// ---- The list, with a cell for each single rune

void RuneComposePage::LoadCategory(RuneType type) {
    m_type = type;
    // Materials are cells of the old list, and UpdateUI matches them by pointer. They have to go
    // together with that list, and the target with them.
    m_cells.clear();
    m_materials.clear();
    m_target = 0;
    for (const auto& rune : RuneUtil::GetSortedRunes(false)) {
        const Rune& row = *rune->runeInfo();
        if (row.type != ToInt(type) || row.tier < bestTier) continue;
        // A stack with amount 3 gives three cells that share one UserRuneItem, so its pieces can
        // be picked separately.
        for (int piece = 0; piece < rune->amount; ++piece) {
            auto& cell = *m_cells.emplace_back(std::make_shared<RuneCell>());
            cell.rune = rune;
            cell.showsAmount = false;
            cell.OnClickHandler = {this, &RuneComposePage::OnClickCell};
        }
    }
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) grid->ChangeItem(m_cells);
    Util::SetObjectVisible(object().Find("Empty"), m_cells.empty());
    UpdateUI();
}

void RuneComposePage::UpdateUI() {
    // The first material fixes the kind: cells with another rune id are dimmed. 0 means that
    // nothing is picked yet and leaves all cells bright.
    const int materialId = m_materials.empty() ? 0 : m_materials.front()->rune->id;
    const bool isFull = m_materials.size() == MaxSlotCount;
    for (const auto& cell : m_cells) {
        // Compares cells, not rune ids, so picking one piece of a stack doesn't mark the others.
        cell->isSelected = std::ranges::count(m_materials, cell) > 0;
        cell->isDim = materialId != 0 && cell->rune->id != materialId;
    }
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) grid->Refresh();

    const engine::Object* const places = object().Find("Materials");
    for (int i = 0; places && i < places->childCount(); ++i) {
        const auto* const place = places->Child(i)->Get<RuneSlotUI>();
        if (!place) continue;
        // Captured by value below, so the handler keeps its cell alive and stays tied to what the
        // place shows; the next refresh replaces it.
        const RuneCell::Pointer material =
            i < std::ssize(m_materials) ? m_materials[static_cast<std::size_t>(i)] : nullptr;
        if (RuneUI* const icon = place->runeUI()) icon->showDesc = false;
        place->SetUserRuneItem(material ? material->rune : nullptr);
        place->SetOnClick({this, [this, material] {
                               if (material) return OnClickCell(material);
                               PanelPopupCenterText::Show("재료로 사용할 보패 3개를 선택하세요.", 2);
                           }});
    }
    // The player chooses the new rune by its main stat.
    const engine::Object* const targets = object().Find("Targets");
    for (int stat = 0; targets && stat < targets->childCount(); ++stat) {
        const engine::Object& target = *targets->Child(stat);
        // The child's index is taken as the RuneMainStat, so the order of the children under
        // Targets must follow that enum.
        const Rune* const rune = PermanentDataUtil::GetRune(m_type, EnumData::RuneMainStat{stat}, bestTier);
        auto* const icon = target.GetInChildren<RuneUI>(true);
        if (!icon) continue;
        icon->isDim = !isFull || !rune || rune->id == materialId;
        icon->SetRune(rune, false);
        icon->OnClickHandler = {this, [this](const RuneUI& chosen) {
                                    if (chosen.runePd()) ToggleTarget(*chosen.runePd());
                                }};
        Util::SetObjectVisible(target.Find("Select"), rune && rune->id == m_target);
    }
    const Rune* const wanted = Rows<Rune>()[m_target];
    Util::SetUILabel(object().Find("Hint"), wanted   ? LocalizedText("[{0}]", wanted->name)
                                            : isFull ? "원하는 보패의 속성을 선택하세요."
                                                     : "재료로 사용할 보패 3개를 선택하세요.");
    ButtonPurchase::Show(object().Find("BtnCombine"), GoodsType::Silver, ComposePrice);
}

// ---- Materials and result

void RuneComposePage::OnClickCell(const RuneCell::Pointer& cell) {
    if (!cell->isSelected && cell->isDim)
        return PanelPopupCenterText::Show("재료로 사용할 보패 3개는 모두 같은 속성이어야 합니다.", 2);
    const TooltipButton button =
        cell->isSelected ? TooltipButton{"BtnDeselect", {this, [this, cell] { RemoveMaterial(cell); }}}
                         : TooltipButton{"BtnSelect", {this, [this, cell] { AddMaterial(cell); }}};
    Util::ShowTooltip(PrefabsLib::runeTooltip(), {.type = TooltipSubject::Type::Rune,
                                                  .id = cell->rune->id,
                                                  .buttons = {button},
                                                  .runeItem = cell->rune});
}
void RuneComposePage::AddMaterial(const RuneCell::Pointer& cell) {
    // The tooltip offers its select button even when all places are taken, so the limit is checked
    // here.
    if (m_materials.size() == MaxSlotCount)
        return PanelPopupCenterText::Show("이미 모든 재료가 선택되었습니다.", 2);
    m_materials.push_back(cell);
    UpdateUI();
}
void RuneComposePage::RemoveMaterial(const RuneCell::Pointer& cell) {
    // Removes this piece alone, as other pieces of the stack are different cells. The target is
    // dropped because it may be chosen only with all materials in place.
    std::erase(m_materials, cell);
    m_target = 0;
    UpdateUI();
}
void RuneComposePage::ToggleTarget(const Rune& rune) {
    if (m_materials.size() < MaxSlotCount)
        return PanelPopupCenterText::Show("재료로 사용할 보패 3개를 선택하세요.", 2);
    if (rune.id == m_materials.front()->rune->id)
        return PanelPopupCenterText::Show("재료로 사용된 보패와 같은 속성의 보패는 선택할 수 없습니다.", 2);
    // A second tap on the chosen rune takes the choice back: with m_target 7, tapping 7 gives 0
    // and tapping 9 gives 9.
    m_target = m_target == rune.id ? 0 : rune.id;
    UpdateUI();
}

engine::Routine RuneComposePage::Compose() {
    const Rune* const wanted = Rows<Rune>()[m_target];
    if (m_materials.size() < MaxSlotCount || !wanted) {
        PanelPopupCenterText::Show(m_materials.size() < MaxSlotCount ? "재료로 사용할 보패 3개를 선택하세요."
                                                                     : "원하는 보패의 속성을 선택하세요.",
                                   2);
        co_return;
    }
    // Collected before the first wait, so the request keeps the pieces chosen at the start. Pieces
    // of one stack repeat its srl: three of them send the same number three times.
    std::vector<std::uint64_t> srls;
    for (const auto& material : m_materials) srls.push_back(material->rune->srl);
    if (!co_await ConsumingGoodsPopupController::WaitForPayment(
            {.title = "보패 합성",
             .text = {"[{0}]의 보패 1개를 획득합니다.\n재료로 사용된 보패는 사라집니다.", wanted->name},
             .button = "합성"},
            {{GoodsType::Silver, ComposePrice}}))
        co_return;
    const Reply reply =
        co_await HttpRequest::SendAndWait("/rune/composeRunes", {{"runeSrls", srls}, {"itemId", wanted->id}});
    if (RuneUtil::ShowResponseError(reply)) co_return;
    // The new rune is looked up in the player's inventory, so it must already be there when the
    // reply is handled. If it isn't found, the popup is left out and the list is reloaded all the
    // same.
    const auto& rune = (*Mine().userRuneItems)[reply.body().Get("newItemSrl", std::uint64_t{0})];
    if (rune) PopupRuneCombine::Show({RewardInfo::CreateRuneInfo(rune->id, rune->passiveId, 1)});
    LoadCategory(m_type);
}
