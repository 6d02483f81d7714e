/*
 * Sends the request that puts a rune into a hero's place, reports failed replies, and reacts to
 * taps on a place or its passive. EquipRune builds its arguments from the hero's pages and the
 * inventory, waits for the reply and passes it to ShowResponseError; after success it applies the
 * runes and shows a short message. A tap leads to the equip popup if the place is empty, otherwise
 * to a tooltip.
 */
#include "heroes/runes/rune_requests.h"

#include "core/client_const.h"
#include "core/loaded_scene_check_util.h"
#include "core/looks/prefabs_lib.h"
#include "core/texts/number_util.h"
#include "data/tables/runes.h"
#include "heroes/runes/popup_rune_equip.h"
#include "heroes/runes/popup_rune_reinforce.h"
#include "net/http_request.h"
#include "player/goods/rune_util.h"
#include "player/goods/user_runes.h"
#include "player/my_user_data.h"
#include "player/units/fair_rule.h"
#include "player/units/user_unit.h"
#include "player/user_options.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/tooltips/tooltip.h"

using EnumData::RuneEquipType;

bool RuneUtil::ShowResponseError(const Reply& reply) {
    // True tells the caller to stop. A dropped reply does so without a message, unlike an error.
    if (reply.wasDropped()) return true;
    // Both levels must succeed; a packet without the field counts as success.
    if (reply.success() && reply.packet().Get("success", true)) return false;
    const std::string inPacket = reply.packet().Get("errorType", "");
    // The packet's own error type has priority over that of the reply.
    const std::string error = inPacket.empty() ? reply.errorType() : inPacket;
    const LocalizedText text = error == "itemCount"
                                   ? LocalizedText("영혼은 최대 {0}를 초과할 수 없습니다.",
                                                   Util::Commify(ClientConst::MaxSoulAmount))
                                   : LocalizedText("오류가 발생했습니다. 다시 시도해 주세요. (code : {0})",
                                                   Util::GetRuneErrorCode(error));
    PanelPopup1BtnConfirm::ShowPopup(
        "안내", text, {.depthGrade = DepthManager::Grade::Urgent5th, .ignoreTappingOutside = true});
    return true;
}

const RuneItemSlot* RuneUtil::Place::rune() const {
    // Looked up at every call, so a stored Place sees the runes of the moment; null if the page or
    // its rune is missing.
    const auto& runes = Mine().userRuneSlots->GetPage(hero->id, page);
    return runes ? runes->GetEquippedRune(number) : nullptr;
}

bool RuneUtil::CanChangeRunes() {
    return !LoadedSceneCheckUtil::isBattleMap() && UserOptions::instance().runeEnable;
}

void RuneUtil::ApplyRunes() { FairRuleManager::instance().UpdateFairRule(); }

engine::RoutineOf<bool> RuneUtil::EquipRune(Place place, std::uint64_t runeItemSrl, RuneEquipType type,
                                            int steleId) {
    const MyUserData& mine = Mine();
    const auto& page = mine.userRuneSlots->GetPage(place.hero->id, place.page);
    const auto& rune = (*mine.userRuneItems)[runeItemSrl];
    // The request names the sets before and after: for an empty place those of the page that the hero uses,
    // otherwise those of the changed page.
    const UserRuneSlot* const counted = type == RuneEquipType::Base ? place.hero->runeSlot() : page.get();
    // Places count from 1 and this call from 0: place 1 becomes index 0. Without a page or rune
    // the expected set is 0.
    const int expectedSet =
        counted && rune ? counted->GetExpectedRuneSetIdForZtLog(place.number - 1, rune->id) : 0;
    RequestArguments arguments{{"unitId", place.hero->id},    {"runeSlotSrl", page ? page->Srl : 0},
                               {"runeSlotIndex", place.page}, {"runeSlotId", place.number},
                               {"runeItemSrl", runeItemSrl},  {"runeEquipType", ToInt(type)}};
    if (type != RuneEquipType::Base) arguments.emplace_back("needItemId", steleId);
    arguments.emplace_back("prevRuneSetId", counted ? counted->runeSetId() : 0);
    arguments.emplace_back("curRuneSetId", expectedSet);
    const Reply reply = co_await HttpRequest::SendAndWait("/rune/equipRune", std::move(arguments));
    // Checked before ShowResponseError, which returns true for a dropped reply too. The result
    // tells that a reply was handled, not that the rune was equipped: an error also gives true.
    if (reply.wasDropped()) co_return false;
    if (ShowResponseError(reply)) co_return true;
    ApplyRunes();
    PanelPopupCenterText::Show(
        type == RuneEquipType::Restore ? "보패를 회수했습니다." : "보패를 장착했습니다.", 1);
    co_return true;
}

void RuneUtil::OnPlaceTapped(const Place& place) {
    if (!place.rune()) return PopupRuneEquip::Show(place);
    std::vector<TooltipButton> buttons;
    // If this fails, the tooltip still opens, but without buttons. The handlers copy the place, as
    // they run after this call has returned.
    if (place.hero->isMyUnit() && CanChangeRunes())
        buttons = {{"BtnReinforce", [place] { PopupRuneReinforce::ShowPopup(place); }},
                   {"BtnChange", [place] { PopupRuneEquip::Show(place); }}};
    Util::ShowTooltip(PrefabsLib::runeTooltip(),
                      {.type = TooltipSubject::Type::Rune,
                       .id = place.rune()->id(),
                       .userUnit = place.hero,
                       .buttons = std::move(buttons),
                       .runePage = Mine().userRuneSlots->GetPage(place.hero->id, place.page),
                       .runePlace = place.number});
}

void RuneUtil::OnPassiveTapped(const Place& place) {
    const RuneItemSlot* const rune = place.rune();
    // An empty place has no passive to show, so the tap ends in the equip popup.
    if (!rune) return OnPlaceTapped(place);
    const int passive = rune->runePassiveInfo->passive;
    Util::ShowTooltip(PrefabsLib::passiveTooltip(),
                      {.type = TooltipSubject::Type::Passive,
                       .id = passive,
                       .userUnit = place.hero,
                       .passive = {.passiveId = passive, .val = rune->passiveValue()},
                       .runePage = Mine().userRuneSlots->GetPage(place.hero->id, place.page)});
}
