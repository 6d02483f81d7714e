/*
 * Reads treasure sockets and quick slots, and finds them by treasure, class or set number. Sockets
 * have an extra index by treasure, rebuilt after each merge that changes something, so lookups
 * rely on Deserialize having run. Putting on a set is left to the server: EquipToUnit starts a
 * routine that sends the request, waits, shows a notice and then calls back.
 */
#include "player/goods/user_treasures.h"

#include "data/tables/items.h"
#include "engine/objects/object.h"
#include "net/http_request.h"
#include "player/goods/item_stats.h"
#include "player/units/user_unit.h"
#include "player/user_data.h"
#include "ui/popups/panel_popup_center_text.h"

PLAYER_PART(UserTreasureSockets)
PLAYER_PART(UserTreasureQuickSlots)

namespace {

// The arguments are taken by value, so the routine refers to neither the quick slot nor the hero
// while it waits for the reply.
engine::Routine Equip(std::uint64_t quickSlotSrl, bool isEmpty, std::uint64_t kit, std::uint64_t unitSrl,
                      engine::Callback<void()> callback) {
    const Reply reply = co_await HttpRequest::SendAndWait("/user/EquipQuickSlot",
                                                          {{"srl", quickSlotSrl}, {"unitSrl", unitSrl}});
    // On failure neither the notice nor the callback follows, so a caller can't use the callback
    // to learn that the request has ended.
    if (!reply.success()) co_return;
    // GetEquipNotice warns only of what is worn by now.
    PanelPopupCenterText::Show(isEmpty
                                   ? LocalizedText(UserTreasureQuickSlot::emptyNotice)
                                   : Util::GetEquipNotice(kit, "빠른 착용 칸 물품들을 모두 장착했습니다."),
                               1.6f);
    callback();
}

}  // namespace

// ---- Sockets

void UserTreasureSocket::Read(const JsonObject& json) {
    json.Read("srl", srl);
    json.Read("user_id", uid);
    json.Read("socket_id", socketId);
    json.Read("item_srl", itemSrl);
    json.Read("passive_id", passiveId);
    json.Read("prev_passive_id", prevPassiveId);
    if (!json.Find("suggested_passive")) return;
    const json::value suggested = json.Nested("suggested_passive");
    // An explicit null clears the choices, while a missing key, handled above, leaves them as they
    // were.
    if (suggested.is_null()) suggestedPassiveIDs = {};
    JsonObject(suggested).Read("ids", suggestedPassiveIDs);
}

void UserTreasureSockets::Deserialize(const JsonObject& myData) {
    if (!Merge(myData)) return;
    // The index is built anew because a socket's itemSrl can change in a merge, which would leave
    // an entry under the old treasure.
    m_itemSrl2Socket.clear();
    // If two sockets name the same treasure, try_emplace keeps the first.
    for (const Pointer& socket : *this) m_itemSrl2Socket.try_emplace(socket->itemSrl, socket);
    deserializeCallback.Raise();
}
const UserTreasureSockets::Pointer& UserTreasureSockets::GetSocketByItemSrl(std::uint64_t itemSrl) const {
    // The function returns a reference, so the empty result needs an object that outlives the
    // call.
    static const Pointer none;
    const auto socket = m_itemSrl2Socket.find(itemSrl);
    return socket == m_itemSrl2Socket.end() ? none : socket->second;
}
bool UserTreasureSockets::IsMadeFor(int itemId, int unitId) {
    const Item* const item = Rows<Item>()[itemId];
    return item && item->unitId == unitId;
}

// ---- Sets

void UserTreasureQuickSlot::Read(const JsonObject& json) {
    json.Read("srl", srl);
    json.Read("user_id", uid);
    json.Read("job_type", jobType);
    json.Read("deck_id", deckId);
    name = json.Get("name", "");
    json.Read("weapon_tr", weapon);
    json.Read("armor_tr", armor);
    json.Read("kit_tr", kit);
}

std::uint64_t UserTreasureQuickSlot::GetEquippedItemSrl(EnumData::ItemSlotType itemSlotType) const {
    switch (itemSlotType) {
        case EnumData::ItemSlotType::WEAPON_TREASURE:
            return weapon;
        case EnumData::ItemSlotType::ARMOR_TREASURE:
            return armor;
        case EnumData::ItemSlotType::KIT_TREASURE:
            return kit;
        default:
            // The same value as for an empty place, so callers can't tell the two apart.
            return 0;
    }
}
bool UserTreasureQuickSlot::IsEquippedItem(std::uint64_t itemSrl) const {
    // Empty places hold 0. Without the first test, 0 would match each set that has a gap.
    return itemSrl != 0 && (itemSrl == weapon || itemSrl == armor || itemSrl == kit);
}
void UserTreasureQuickSlot::EquipToUnit(engine::Component& caller, const UserUnit& userUnit,
                                        engine::Callback<void()> callback) const {
    // Determined before the request, so the notice describes the set as it was when the player
    // asked for it.
    const bool isEmpty = weapon == 0 && armor == 0 && kit == 0;
    caller.StartRoutine(Equip(srl, isEmpty, kit, userUnit.srl, std::move(callback)));
}

const UserTreasureQuickSlots::Pointer& UserTreasureQuickSlots::GetQuickSlot(int jobType, int deckId) const {
    return First(
        [&](const UserTreasureQuickSlot& slot) { return slot.jobType == jobType && slot.deckId == deckId; });
}
std::vector<UserTreasureQuickSlots::Pointer> UserTreasureQuickSlots::GetQuickSlots(int jobType) const {
    return Where([&](const UserTreasureQuickSlot& slot) { return slot.jobType == jobType; });
}
std::vector<UserTreasureQuickSlots::Pointer> UserTreasureQuickSlots::GetQuickSlotsByItem(
    std::uint64_t itemSrl) const {
    // One treasure may belong to several sets, also of different classes.
    return Where([&](const UserTreasureQuickSlot& slot) { return slot.IsEquippedItem(itemSrl); });
}
