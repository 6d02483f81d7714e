/*
 * Sends the requests that put items on heroes, take them off or fill quick slots, tells the player
 * the result and then runs the caller's callback. Equip picks one of two ways: heroes of the
 * arena's run go through EquipInArena, which translates the ids first, and all others use the
 * player's own data. Both ways end in Send, whose reply handler runs the callback only after
 * success. OwnerOf applies the same test for heroes, so that a screen lists items from the side
 * Equip will use.
 */
#include "heroes/items/equipping.h"

#include "core/battle/scene_data_pipe.h"
#include "net/http_request.h"
#include "player/contests/arena_own_data.h"
#include "player/contests/user_arena_units.h"
#include "player/goods/item_stats.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "pvp/arena/arena_util.h"
#include "ui/popups/panel_popup_center_text.h"

using engine::Callback;
using EnumData::ItemSlotType;

namespace {

// Item 0 takes off what is in the slot, and wearer 0 means that no hero has to give the item up.
// `path` has to view a string that lasts, such as a literal, since the reply handler keeps a copy
// of the request.
struct Request {
    std::string_view path;
    std::uint64_t unit;
    ItemSlotType slot;
    std::uint64_t item, wearer;
};
constexpr const char *putOn = "물품을 장착했습니다", *takenOff = "물품을 해제했습니다";
constexpr std::string_view inArena = "/arena/EquipItem";

void Send(const Request& request, const Callback<void()>& onDone) {
    HttpRequest::Send(request.path,
                      {{"unitSrl", request.unit},
                       {"slotType", ToInt(request.slot)},
                       {"itemSrl", request.item},
                       {"prevUnitSrl", request.wearer}},
                      [request, onDone](const Reply& reply) {
                          const bool isOfArena = request.path == inArena;
                          // Arena replies have their own check. When either check fails, neither
                          // the notice nor the callback follows, so callers mustn't wait for
                          // onDone to learn of a failure.
                          if (isOfArena ? !ArenaUtil::CheckHttpResponse(reply) : !reply.success()) return;
                          // GetEquipNotice warns of an effect that the battle forbids, but only when the item
                          // is worn by now.
                          PanelPopupCenterText::Show(request.item == 0 ? LocalizedText(takenOff)
                                                     : isOfArena       ? LocalizedText(putOn)
                                                                 : Util::GetEquipNotice(request.item, putOn),
                                                     PanelPopupCenterText::toRead);
                          onDone();
                      });
}

void EquipInArena(const UserUnit& hero, ItemSlotType slot, std::uint64_t itemSrl,
                  const Callback<void()>& onDone) {
    const MyUserData& mine = Mine();
    // The arena has its own numbers for heroes and items, so the ids from the screen are
    // translated before they are sent.
    const std::uint64_t unit = mine.userArenaUnits->UnitSrl2Srl(hero.srl);
    // Taking off names no item, so it needs neither the translation nor the lock check.
    if (itemSrl == 0) return Send({inArena, unit, slot, 0, 0}, onDone);
    const std::uint64_t treasure = mine.userArenaTreasures->ItemSrl2Srl(itemSrl);
    // The capture copies the ids and the callback, since the continuation may run after this
    // function has returned.
    ArenaUtil::CheckLockItemEquip(treasure, [=] {
        // The wearer is looked up by the untranslated itemSrl, whereas the request carries the
        // translated `treasure`.
        const std::uint64_t wearer = ArenaOwnData::instance().GetUnitEquippedSrl(itemSrl);
        Send({inArena, unit, slot, treasure, wearer}, onDone);
    });
}

// Both conditions count: the player's own hero is equipped in the normal way even in arena mode.
bool IsOfArena(const UserUnit& hero) {
    return TheBattle().isArenaMode() && hero.uid == ArenaOwnData::ARENA_UID;
}

}  // namespace

const UserData& Equipping::OwnerOf(const UserUnit* userUnit) {
    const bool isOfArena = userUnit ? IsOfArena(*userUnit) : TheBattle().isArenaMode();
    // The two owners are of different classes; the cast gives the choice a common type, so a
    // reference to the real object is returned.
    return isOfArena ? static_cast<const UserData&>(ArenaOwnData::instance()) : Mine();
}

void Equipping::Equip(const std::shared_ptr<UserUnit>& userUnit, ItemSlotType slot, std::uint64_t itemSrl,
                      Callback<void()> onDone) {
    if (IsOfArena(*userUnit)) return EquipInArena(*userUnit, slot, itemSrl, onDone);
    // The request also names the hero who wears the item now, or 0 if there is none.
    const UserUnit* const wearer = Mine().units->WearerOf(itemSrl);
    Send({"/item/EquipItem", userUnit->srl, slot, itemSrl, wearer ? wearer->srl : 0}, onDone);
}

void Equipping::EquipToQuickSlot(const UserUnit& userUnit, int deckId, ItemSlotType slot,
                                 std::uint64_t itemSrl, Callback<void()> onDone) {
    // The set belongs to a class and not to one hero, so the request carries the jobType and names
    // neither a hero nor an earlier wearer.
    HttpRequest::Send("/user/EquipQuickSlotItem",
                      {{"jobType", userUnit.jobType()},
                       {"deckId", deckId},
                       {"slotType", ToInt(slot)},
                       {"itemSrl", itemSrl}},
                      [itemSrl, onDone](const Reply& reply) {
                          if (!reply.success()) return;
                          PanelPopupCenterText::Show(itemSrl == 0 ? "빠른 착용 칸의 물품을 해제했습니다"
                                                                  : "빠른 착용 칸에 물품을 장착했습니다",
                                                     PanelPopupCenterText::toRead);
                          onDone();
                      });
}
