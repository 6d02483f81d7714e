/*
 * Settles what has to be asked before a reward is taken, and answers with an optional id. Ask
 * first checks the room for runes, then lets the first ticket that needs a decision open its
 * selection list. The list's callback writes into a shared value, and the routine waits for that
 * value or for the list to close. A refused confirmation leads back to the open list, so only
 * closing it cancels.
 */
#include "heroes/treasures/ticket_choice.h"

#include "data/tables/items.h"
#include "heroes/treasures/popup_treasure_select.h"
#include "player/goods/user_runes.h"
#include "player/my_user_data.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/popup_center.h"
#include "ui/tooltips/tooltip.h"

using enum EnumData::ItemType;
using EnumData::ItemType;

static const Item* ItemOf(const RewardInfo& reward) {
    return reward.type == RewardInfo::Type::Item ? Rows<Item>()[reward.id] : nullptr;
}

static bool HasRoomForRunes(const std::vector<RewardInfo>& rewards, const char* refusal) {
    int runes = 0;
    for (const RewardInfo& reward : rewards) {
        const Item* const item = ItemOf(reward);
        if (reward.type == RewardInfo::Type::Rune) runes += reward.count;
        // A rune ticket is counted by its max, as its result isn't known yet: 5 plain runes and a
        // ticket with max 3 need room for 8.
        if (item && item->itemType == ToInt(TICKET_RAND_TIER_RUNE)) runes += reward.max;
    }
    // Rewards without runes pass without a look at the inventory, so a full one doesn't block
    // them.
    if (runes <= 0 || !Mine().userRuneItems->isInvenMaxAmount(runes)) return true;
    PanelPopup1BtnConfirm::ShowPopup("보패 보유량 초과", refusal);
    return false;
}

// ---- Texts for each kind of draw

namespace {

struct Draw {
    const char *title, *question, *nothingTitle, *nothing;
};
constexpr Draw ofLooks{
    "장수 외형 확정", "보유하지 않은 장수 외형 중 하나를 무작위로 획득합니다.\n{0}을 사용하시겠습니까?",
    "모든 장수 외형 보유",
    "확정권으로 획득 가능한 모든 장수 전용 외형을 보유하여,\n현재 확정권 사용이 불가능합니다."};
constexpr Draw ofTreasures{
    "장수 전용 보물 확정",
    "보유하지 않은 장수 전용 보물 중 하나를 무작위로 획득합니다.\n{0}을 사용하시겠습니까?",
    "모든 장수 보물 보유",
    "확정권으로 획득 가능한 모든 장수 전용 보물을 보유하여,\n현재 확정권 사용이 불가능합니다."};

}  // namespace

static engine::RoutineOf<bool> Confirm(LocalizedText title, LocalizedText question, int itemId) {
    const engine::Ref popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) co_return false;
    popup->SetTitle(std::move(title));
    popup->SetLabel2(std::move(question));
    if (const Item* const item = Rows<Item>()[itemId])
        PopupCenter::SetItemResource(*popup, *item, 1, false, [itemId](ItemUI&) {
            Util::ShowTooltip(PrefabsLib::itemTooltip2Reward(), {.id = itemId});
        });
    popup->SetYes("확인");
    popup->SetCancel("아니오");
    popup->ShowPanel();
    co_return co_await WaitForYes(popup);
}

// Asks whether to use a ticket for a random item that the player lacks; there is nothing to choose.
static engine::RoutineOf<std::optional<int>> AskForDraw(const Item& ticket) {
    const Draw& draw = ticket.boxType == PopupTreasureSelect::looks ? ofLooks : ofTreasures;
    // Has three states: empty while the player hasn't acted, then true or false for whether
    // anything is left to draw. It is shared because the callback belongs to the list and can
    // outlive this routine.
    const auto canDraw = std::make_shared<std::optional<bool>>();
    const engine::Ref list = PopupTreasureSelect::Show(TICKET_RAND_UNIQUE, ticket.boxType,
                                                       [canDraw](bool hasAny) { *canDraw = hasAny; });
    while (list) {
        co_await engine::Until([=] { return !list || *canDraw; });
        // Taking the answer out resets it, so each press is handled once and the next round waits
        // again. No answer here means that the list was closed.
        const std::optional<bool> answer = std::exchange(*canDraw, std::nullopt);
        if (!answer) break;
        if (!*answer) {
            PanelPopup1BtnConfirm::ShowPopup(draw.nothingTitle, draw.nothing);
        } else if (co_await Confirm(draw.title, {draw.question, ticket.name}, ticket.id)) {
            // The list may have been closed while the confirmation was open, hence the second
            // test. The result is 0 because a draw has no chosen id.
            if (list) list->ClosePanel();
            co_return 0;
        }
    }
    co_return std::nullopt;
}

static engine::RoutineOf<std::optional<int>> AskForItem(const Item& ticket) {
    const auto chosen = std::make_shared<int>(0);
    const engine::Ref list =
        PopupTreasureSelect::Show(ticket.id, ticket.tier, ticket.boxType, [chosen](int id) { *chosen = id; });
    while (list) {
        co_await engine::Until([=] { return !list || *chosen != 0; });
        // Same hand-over as in AskForDraw, with 0 for "nothing chosen". If the list was closed
        // instead, no item is found, and the loop ends by its own condition.
        const int id = std::exchange(*chosen, 0);
        const Item* const item = Rows<Item>()[id];
        if (item && co_await Confirm("보물 선택", {"{0}을(를) 선택합니다.", item->name}, id)) {
            if (list) list->ClosePanel();
            co_return id;
        }
    }
    co_return std::nullopt;
}

engine::RoutineOf<std::optional<int>> TicketChoice::Ask(std::vector<RewardInfo> rewards,
                                                        const char* noRoomForRunes) {
    if (!HasRoomForRunes(rewards, noRoomForRunes)) co_return std::nullopt;
    // The first matching ticket decides and returns at once; later rewards aren't asked about.
    // Rewards without such a ticket fall through to 0, which callers must tell apart from none.
    for (const RewardInfo& reward : rewards) {
        const Item* const item = ItemOf(reward);
        const ItemType type{item ? item->itemType : 0};
        if (type == TICKET_SPEC_TIER_ITEM || type == TICKET_SPEC_TIER_RUNE)
            co_return co_await AskForItem(*item);
        if (type == TICKET_RAND_UNIQUE) co_return co_await AskForDraw(*item);
        if (type == TICKET_RAND_TIER_ITEM) break;  // this ticket brings a random treasure without a choice
    }
    co_return 0;
}
