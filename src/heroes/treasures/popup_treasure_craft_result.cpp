/*
 * Lists what the workshop has made and, if the recipe permits it, lets the player tick treasures
 * and draw them again for gold. Both Show methods fill the popup before opening it, and UpdateUI
 * builds the entries from m_results. Ticks change m_retried, from which the button's state, the
 * counter and the price follow. Retry replaces the results with those from the server and drops
 * the recipe, which ends the offer. Showing results doesn't count them: CountMade is a separate
 * step, which Retry takes for its own draws.
 */
#include "heroes/treasures/popup_treasure_craft_result.h"

#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "data/tables/items.h"
#include "data/treasure_workshop.h"
#include "engine/widgets/grid.h"
#include "guild/missions/guild_missions.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/my_user_data.h"
#include "ui/construction.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/tooltips/tooltip.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/button_dim.h"
#include "ui/widgets/goods/item_ui.h"

COMPONENT(PopupTreasureCraftResult)

using EnumData::GoodsType;

static const char* TitleOf(PopupTreasureCraftResult::Type type) {
    using enum PanelTreasureCraft::TreasureCraftType;
    // Every type other than Compose and Piece gets the title for creation.
    return type == Compose ? "보물 합성" : type == Piece ? "조각 조합" : "보물 생성";
}

void PopupTreasureCraftResult::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnClickRetryBtn", &PopupTreasureCraftResult::OnClickRetryBtn);
}

void PopupTreasureCraftResult::Show(Type type, const TreasureMix& recipe,
                                    const std::vector<std::uint64_t>& srls,
                                    const std::vector<EnumData::ItemSlotType>& exclude) {
    auto* const popup =
        Util::InstantiateOnUIRoot<PopupTreasureCraftResult>(PrefabsLib::treasureCraftResultPopup());
    if (!popup) return;
    popup->m_type = type;
    // Only the address is kept, so the recipe passed in must outlive the popup; a temporary copy
    // would leave it dangling.
    popup->m_recipe = recipe.retryUse == 1 ? &recipe : nullptr;
    popup->IgnoreTappingOutSide = popup->m_recipe;  // closing by accident would lose the second attempt
    popup->m_exclude = exclude;
    for (const std::uint64_t srl : srls) popup->m_results.push_back({srl});
    Util::SetUILabel(popup->object().Find("Title/Label"), TitleOf(type));
    popup->ShowPanel();
}
void PopupTreasureCraftResult::Show(LocalizedText title, std::vector<Result> results, LocalizedText desc) {
    auto* const popup =
        Util::InstantiateOnUIRoot<PopupTreasureCraftResult>(PrefabsLib::treasureCraftResultPopup());
    if (!popup) return;
    popup->m_results = std::move(results);
    Util::SetUILabel(popup->object().Find("Title/Label"), std::move(title));
    // An empty description keeps the text that stands in the template.
    if (!desc.IsEmpty()) Util::SetUILabel(popup->object().Find("Complete"), std::move(desc));
    popup->ShowPanel();
}

void PopupTreasureCraftResult::CountMade(Type type, const std::vector<std::uint64_t>& srls) {
    using enum EnumData::GuildMissionCheckType;
    // Composed treasures count only as crafted; all others count as obtained, and once more by
    // tier. Updates are collected and sent by the single Flush at the end: three created treasures
    // give one update of 3 and up to three tier updates of 1.
    const int count = static_cast<int>(srls.size());
    const bool isComposed = type == Type::Compose;
    GuildMissions::OnUpdateMission(isComposed ? DO_CRAFT_ITEM : GET_ITEM_TREASURE, count,
                                   GuildMissions::FlushType::Manually);
    for (const std::uint64_t srl : srls) {
        PluginManager::TrackManufactureItem(srl);
        const auto& treasure = (*Mine().items)[srl];
        // The tier comes from the player's own items, so they must already contain the new
        // treasures when this runs; one not found there is left out of the tier count.
        if (treasure && !isComposed)
            GuildMissions::OnUpdateMission(GET_ITEM_TREASURE_TIER, 1, GuildMissions::FlushType::Manually,
                                           {treasure->itemInfo->tier});
    }
    GuildMissions::Flush();
}

void PopupTreasureCraftResult::UpdateUI() {
    engine::Object* const grid = object().Find("Results");
    if (!grid) return;
    // UpdateUI runs a second time after a retry, so the earlier entries have to go first.
    Extensions::DeleteChild(*grid);
    for (const auto& [srl, amount] : m_results) {
        const auto& item = (*Mine().items)[srl];
        if (!item) continue;
        engine::Object* const entry =
            Util::InstantiateOn(PrefabsLib::GetPrefab("Prefabs/Heroes/Treasures/Result"), grid);
        if (!entry) return;
        Util::SetUILabel(entry->Find("Name"), item->itemInfo->name);
        engine::Object* const check = entry->Find("RetryCheck");
        Util::SetObjectVisible(check, m_recipe);
        // The mark is set from m_retried after the toggle, so it shows what will be sent. The
        // serial is captured by value because the handler outlives this loop.
        Util::SetButtonClick(check, {this, [this, srl = srl, check] {
                                         OnClickRetryCheck(srl);
                                         Util::SetObjectVisible(check->Find("On"),
                                                                std::ranges::count(m_retried, srl) > 0);
                                     }});
        auto* const icon = entry->GetInChildren<ItemUI>(true);
        if (!icon) continue;
        // A treasure is shown through its own record, as its level and effects belong to that one
        // piece; other goods need only their id and amount.
        icon->IsCountable = !item->isTreasure();
        item->isTreasure() ? icon->SetUserItem(item) : icon->SetItem(item->id, amount);
        icon->OnClickHandler = [](ItemUI& touched) {
            Util::ShowTooltip(PrefabsLib::itemTooltip2Reward(),
                              {.id = touched.itemData()->id, .userItem = touched.userItem()});
        };
    }
    auto* const layout = grid->Get<engine::Grid>();
    // Results that don't fit in two lines are spread over three, rounding up. With 5 per line, 10
    // results stay as they are, while 11 give (11 + 2) / 3 = 4 per line, in lines of 4, 4 and 3.
    if (const int count = static_cast<int>(m_results.size()); count > 2 * layout->perLine) {
        // A third line takes the room of the ticks, which only smaller results have.
        layout->perLine = (count + 2) / 3;
        layout->cellSize.y = 138;
        grid->SetLocalPosition({});
    }
    layout->Reposition();
    for (const char* const part : {"Retry", "RetryDesc"})
        Util::SetObjectVisible(object().Find(part), m_recipe);
    Util::SetObjectVisible(object().Find("Complete"), !m_recipe);
    UpdateRetryUI();
}

// ---- The second attempt

void PopupTreasureCraftResult::OnClickRetryCheck(std::uint64_t srl) {
    // Erasing tells whether the treasure was ticked: if nothing was removed, this tap ticks it. A
    // serial therefore stands in the list at most once.
    if (std::erase(m_retried, srl) == 0) m_retried.push_back(srl);
    UpdateRetryUI();
}
void PopupTreasureCraftResult::UpdateRetryUI() const {
    // The price below is read from the recipe, which is null when no second attempt is open.
    if (!m_recipe) return;
    engine::Object* const button = object().Find("Retry");
    ButtonDim::Toggle(button, m_retried.empty());
    Util::SetUILabel(
        object().Find("RetryDesc"),
        {"1회에 한해 동일 등급을 제공하는 재시도가 가능합니다.\n선택하신 제외 기능은 그대로 유지됩니다.\n"
         "( {0} / {1}  선택 됨 )",
         m_retried.size(), m_results.size()});
    if (button) Price(GoodsType::Gold, GetTotalCostGold()).Show(button->Find("Icon"));
}
int PopupTreasureCraftResult::GetTotalCostGold() const {
    int gold = 0;
    // Each ticked treasure is priced by its own tier: two whose tiers cost 100 and 250 make 350.
    // One that is no longer among the player's items adds nothing.
    for (const std::uint64_t srl : m_retried)
        if (const auto& treasure = (*Mine().items)[srl])
            gold += TreasureWorkshop::RetryGold(*m_recipe, treasure->itemInfo->tier);
    return gold;
}

void PopupTreasureCraftResult::OnClickRetryBtn() {
    // A second tap during a running request is ignored, so the same draw isn't paid for twice.
    if (!m_retried.empty() && !m_request.IsRunning()) m_request = StartRoutine(Retry());
}
engine::Routine PopupTreasureCraftResult::Retry() {
    const auto isLocked = [](std::uint64_t srl) {
        const auto& treasure = (*Mine().items)[srl];
        return treasure && treasure->locked;
    };
    // Looked up at this moment, since a treasure can be locked after it was ticked. A single
    // locked one stops the whole retry before any payment is asked.
    if (std::ranges::any_of(m_retried, isLocked)) {
        PanelPopupCenterText::Show("잠긴 보물이 선택되었습니다.", PanelPopupCenterText::toRead);
        co_return;
    }
    // Kept for the statistics below: once the server has answered, the old treasures may be gone
    // from the player's items, and a new sum would come out too low.
    const int gold = GetTotalCostGold();
    const PaymentQuestion question{.title = TitleOf(m_type),
                                   .text = {"{0}개의 {1}을 재시도 하시겠습니까?", m_retried.size(),
                                            LocalizedText(TitleOf(m_type)).Build()},
                                   .button = "확인"};
    if (!co_await ConsumingGoodsPopupController::WaitForPayment(question, {{GoodsType::Gold, gold}}))
        co_return;
    std::vector<int> exclude;
    for (const auto slot : m_exclude) exclude.push_back(ToInt(slot));
    // Both lists travel as JSON text inside their fields, for example "[1,3]" for two excluded
    // slots.
    JsonWriter slots, srls;
    slots.Write(exclude);
    srls.Write(m_retried);
    const Reply reply = co_await HttpRequest::SendAndWait("/item/retryTreasure",
                                                          {{"treasureMixId", m_recipe->id},
                                                           {"retryCount", static_cast<int>(m_retried.size())},
                                                           {"exclude", slots.text()},
                                                           {"srls", srls.text()}});
    // The two states are asked separately: a failed reply brings the message, while any reply
    // short of success ends the routine with the ticks and the offer intact.
    if (reply.failed()) PanelPopupCenterText::Show("요청이 실패했습니다.", PanelPopupCenterText::toRead);
    if (!reply.success()) co_return;
    PluginManager::TrackCommodity(GoodsType::Gold, Format("{0} (재시도)", TitleOf(m_type)), gold, true);
    const auto made = reply.body().Get("crafted", std::vector<std::uint64_t>());
    CountMade(m_type, made);
    // The whole list is replaced, so the popup now shows only the serials in the reply.
    m_results.clear();
    for (const std::uint64_t srl : made) m_results.push_back({srl});
    m_retried.clear();
    // Must come before UpdateUI, which hides the ticks and the retry button when there is no
    // recipe. Tapping outside may close the popup again, as nothing can be lost any more.
    m_recipe = nullptr;
    IgnoreTappingOutSide = false;
    UpdateUI();
}
