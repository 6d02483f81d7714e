/*
 * Shows a treasure's current effect beside newly drawn ones, or beside one the player has chosen,
 * and sends the decision. ShowPanelImpl gathers the ids into m_ids, with the current effect in row
 * 0 and the others behind it, and the rows, the selection and the request all go by that order.
 * Decide settles a draw, Apply puts on a chosen effect, and both end in Finish, which closes the
 * popup and runs the caller's callback. The place tells an enhancement effect from the socket,
 * which has its own table and request.
 */
#include "heroes/treasures/popup_treasure_effect_result.h"

#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "data/passive_util.h"
#include "data/tables/items.h"
#include "data/tables/passives.h"
#include "data/tables/treasures.h"
#include "data/treasure_passives.h"
#include "heroes/treasures/enhance_passives.h"
#include "net/http_request.h"
#include "player/goods/user_item.h"
#include "player/goods/user_treasures.h"
#include "player/my_user_data.h"
#include "ui/construction.h"
#include "ui/tooltips/tooltip.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/item_ui.h"
#include "ui/widgets/heroes/special_state_ui.h"

COMPONENT(PopupTreasureEffectResult)

static int ListOf(int place, int id) {
    // The same id means different effects in the two tables, so an id is only useful together with
    // its place. An unknown id gives 0, which ShowRow presents as no effect.
    if (place == PopupTreasureEffectResult::socket) {
        const CraftTreasurePassive* const effect = Rows<CraftTreasurePassive>()[id];
        return effect ? effect->passiveListId : 0;
    }
    const TreasureEnhancePassive* const effect = Rows<TreasureEnhancePassive>()[id];
    return effect ? effect->passiveListId : 0;
}

void PopupTreasureEffectResult::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("Confirm", &PopupTreasureEffectResult::Confirm);
}

// Only prepares the popup. Opening is left to the callers, because ShowPanelImpl reads m_chosen,
// which Offer has to set first.
PopupTreasureEffectResult* PopupTreasureEffectResult::Create(const std::shared_ptr<UserItem>& treasure,
                                                             int place, engine::Callback<void()> decided) {
    auto* const popup =
        Util::InstantiateOnUIRoot<PopupTreasureEffectResult>(PrefabsLib::treasurePassiveChangeResultPopup());
    if (!popup) return nullptr;
    popup->m_treasure = treasure;
    popup->m_place = place;
    popup->m_decided = std::move(decided);
    return popup;
}
void PopupTreasureEffectResult::Show(const std::shared_ptr<UserItem>& treasure, int place,
                                     engine::Callback<void()> decided) {
    auto* const popup = Create(treasure, place, decided);
    // The callback was copied into Create, not moved, because it is needed here: without a popup
    // the caller is told at once and isn't left waiting.
    popup ? popup->ShowPanel() : decided();
}
void PopupTreasureEffectResult::Offer(const std::shared_ptr<UserItem>& treasure, int place, Chosen effect,
                                      engine::Callback<void()> decided) {
    auto* const popup = Create(treasure, place, std::move(decided));
    // Without a popup nothing has been applied, so the callback isn't run.
    if (!popup) return;
    popup->m_chosen = std::move(effect);
    popup->ShowPanel();
}

void PopupTreasureEffectResult::ShowEffect(int place, int id) {
    // The tooltip gets this row only for enhancement effects; for the socket it stays null.
    const TreasureEnhancePassive* const drawn =
        place == socket ? nullptr : Rows<TreasureEnhancePassive>()[id];
    const PassiveList* const entry = Rows<PassiveList>()[ListOf(place, id)];
    if (!entry) return;
    Util::ShowTooltip(PrefabsLib::passiveTooltip(),
                      {.type = TooltipSubject::Type::Passive,
                       .id = entry->passive,
                       .passive = {.passiveId = entry->passive, .val = entry->val},
                       .passiveList = entry,
                       .enhancePassive = drawn});
}

void PopupTreasureEffectResult::ShowPanelImpl() {
    const auto take = [this](int current, const std::array<int, 5>& drawn) {
        m_ids[0] = current;
        std::ranges::copy(drawn, m_ids.begin() + 1);
    };
    if (m_chosen) {
        // The list holds one value and the rest of the array becomes 0, so only row 1 appears
        // beside the current effect: with 12 in place and 31 chosen, the ids begin 12, 31, 0.
        take(m_treasure->GetDBEnhancePassiveId(m_place), {m_chosen->TreasureEnhancePassiveId()});
    } else if (m_place != socket) {
        take(m_treasure->GetDBEnhancePassiveId(m_place), m_treasure->suggestedEnhancePassiveIDs);
    } else if (const auto& own = Mine().treasureSockets->GetSocketByItemSrl(m_treasure->srl)) {
        // A negative previous id is treated as 0, no effect.
        take(std::max(0, own->prevPassiveId), own->suggestedPassiveIDs);
    }
    Util::SetUILabel(
        object().Find("Number"),
        m_place == socket
            ? LocalizedText("특수효과 부여 완료")
            : LocalizedText("LV {0} {1}", Util::GetTreasurePassiveUnlockLevel(m_place), "강화 효과"));
    Util::SetUILabel(object().Find("Name"),
                     {"+{0} {1}", m_treasure->dbEnhanceLevel(), m_treasure->itemInfo->name});
    if (auto* const icon = object().Find("Treasure")->GetInChildren<ItemUI>(true))
        icon->SetUserItem(m_treasure);
    Util::SetObjectVisible(object().Find("Close"), m_chosen != nullptr);
    ShowTickets();
    for (int row = 0; row < static_cast<int>(m_ids.size()); ++row)
        ShowRow(row, m_ids[static_cast<std::size_t>(row)]);
    // Preselects the first drawn effect: ids 12, 0, 31 select row 2. If nothing was drawn, the
    // current effect in row 0 is selected.
    const auto drawn = std::find_if(m_ids.begin() + 1, m_ids.end(), [](int id) { return id > 0; });
    Select(drawn == m_ids.end() ? 0 : static_cast<int>(drawn - m_ids.begin()));
}

// Each draw by enhancement also brings tickets, with which the player can choose effects.
void PopupTreasureEffectResult::ShowTickets() const {
    const Item* const ticket = Rows<Item>()[ClientConst::treasureEnhancePassiveTicketId];
    const bool bringsTickets = m_place != socket && !m_chosen && ticket;
    Util::SetObjectVisible(object().Find("Ticket"), bringsTickets);
    if (!bringsTickets) return;
    // Row 0 isn't a draw and is skipped. Three drawn effects at a place that pays 2 tickets each
    // announce 6.
    const auto draws = std::count_if(m_ids.begin() + 1, m_ids.end(), [](int id) { return id > 0; });
    Util::SetUILabel(object().Find("Ticket"), {"{0}\n{1}장 획득", ticket->name,
                                               draws * ClientConst::paybackPassiveTicketCnt[m_place]});
}

void PopupTreasureEffectResult::ShowRow(int row, int id) {
    engine::Object* const line = object().Find("Effects/" + std::to_string(row));
    if (!line) return;
    // The current state keeps its row even without an effect, so that the player can compare;
    // empty draws are hidden.
    line->SetActive(row == 0 || id > 0);
    const int list = ListOf(m_place, id);
    if (auto* const icon = line->GetInChildren<EnhancePassiveUI>(true)) {
        icon->UpdateWithPassiveListId(list);
        icon->SetClickHandler({});
    }
    Util::SetUILabel(line->Find("Name"), list > 0 ? LocalizedText(Util::GetPassiveNameByList(list)) : "없음");
    Util::SetUILabel(line->Find("Desc"), list > 0 ? Util::GetPassiveDescByList(list, true) : LocalizedText());
    // Replaces the description set above, as a chosen effect is described by its maximum.
    if (m_chosen && row > 0) Util::SetUILabel(line->Find("Desc"), m_chosen->GetMaxDesc(true));
    // The first tap on a row selects it and a tap on the selected row opens its details. When an
    // effect is offered, rows aren't tappable, so the preselected row stays.
    if (id > 0 && !m_chosen)
        Util::ReplaceButtonClick(
            line, {this, [this, row, id] { row == m_selected ? ShowEffect(m_place, id) : Select(row); }});
}

void PopupTreasureEffectResult::Select(int row) {
    m_selected = row;
    for (int i = 0; i < static_cast<int>(m_ids.size()); ++i)
        Util::SetObjectVisible(object().Find("Effects/" + std::to_string(i) + "/Select"), i == row);
}

engine::Routine PopupTreasureEffectResult::Decide() {
    // The row selected on confirming decides which id is sent; row 0 keeps the current effect.
    const int chosen = m_ids[static_cast<std::size_t>(m_selected)];
    if (m_place == socket)
        co_await HttpRequest::SendAndWait("/item/decideSocketPassiveChange",
                                          {{"srl", m_treasure->srl}, {"selectedPassiveId", chosen}});
    else
        co_await HttpRequest::SendAndWait("/item/decidePassiveChange",
                                          {{"srl", m_treasure->srl},
                                           {"passiveIndex", m_place},
                                           {"selectedPassiveId", chosen},
                                           {"selectNew", m_selected > 0 ? 1 : 0}});
    Finish();  // a refused decision stays open, and is offered again later
}
engine::Routine PopupTreasureEffectResult::Apply() {
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/item/selectEnhancePassive", {{"srl", m_treasure->srl},
                                       {"passiveIndex", m_place},
                                       {"enhancePassiveId", m_chosen->TreasureEnhancePassiveId()}});
    // Unlike a decision about a draw, this closes only on success; otherwise the popup stays open
    // and the callback doesn't run.
    if (reply.success()) Finish();
}
void PopupTreasureEffectResult::Finish() {
    // Copied first, because closing may destroy this popup along with its members.
    const auto decided = m_decided;
    ClosePanel();
    decided();
}
