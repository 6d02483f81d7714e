/*
 * Gives the workshop's tabs their shared steps: questions to the player, the check before a
 * treasure is used up, the display of a chosen treasure and the answer to a refusal. Ask and
 * CanUseUp are coroutines, so a tab has to wait for their result before it goes on. The helpers
 * keep no state of their own; those that need the panel look it up among the page's parents.
 */
#include "heroes/treasures/workshop_page.h"

#include "core/looks/sounds_lib.h"
#include "data/tables/items.h"
#include "data/treasure_workshop.h"
#include "engine/device/sound.h"
#include "heroes/treasures/panel_treasure_craft.h"
#include "net/http_request.h"
#include "net/server_time.h"
#include "player/goods/goods.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/item_ui.h"

using engine::Routine;
using engine::RoutineOf;
using Toast = PanelPopupCenterText;

// The page must stand below a PanelTreasureCraft, for the result is dereferenced.
PanelTreasureCraft& WorkshopPage::workshop() const { return *object().GetInParents<PanelTreasureCraft>(); }

Routine WorkshopPage::Choose(Treasure) { co_return; }

WorkshopPage::Offer WorkshopPage::OfferForItems(LocalizedText label, int itemId, int amount) {
    return {std::move(label), {Price::OfItem(itemId, amount)}};
}

RoutineOf<bool> WorkshopPage::Ask(LocalizedText title, LocalizedText text, LocalizedText yes) {
    const engine::Ref popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) co_return false;
    popup->SetTitle(title);
    popup->SetLabel2(text);
    popup->SetYes(yes);
    popup->ShowPanel();
    co_return co_await WaitForYes(popup);
}

// A locked treasure ends the check, a worn one is asked about and taken off, and an enhanced one
// is asked about last. A treasure both worn and enhanced therefore brings two questions.
RoutineOf<bool> WorkshopPage::CanUseUp(Treasure treasure, MaterialTexts texts) {
    if (treasure->locked) {
        PanelPopupConfirm::ShowPopup("재료 사용 불가", "잠금 상태의 보물을 재료로 사용할 수 없습니다.");
        co_return false;
    }
    if (const UserUnit* const wearer = Mine().units->WearerOf(treasure->srl)) {
        const std::uint64_t hero = wearer->srl;
        if (!co_await Ask(texts.wornTitle, texts.wornText, "재료 사용")) co_return false;
        const Reply reply = co_await HttpRequest::SendAndWait(
            "/item/EquipItem",
            {{"unitSrl", hero}, {"slotType", treasure->itemInfo->slot}, {"itemSrl", 0}, {"prevUnitSrl", 0}});
        if (!reply.success()) {
            // A reply that is neither a success nor failed() ends without a toast.
            if (reply.failed()) Toast::Show("보물 탈착에 실패했습니다.", 1.6f);
            co_return false;
        }
    }
    // Level 0 passes without a question; from level 1 on the player's answer is the result.
    co_return treasure->dbEnhanceLevel() < 1 ||
        co_await Ask(texts.enhancedTitle, texts.enhancedText, "재료 사용");
}

void WorkshopPage::ShowTreasure(engine::Object* holder, const Treasure& treasure) const {
    auto* const icon = holder ? holder->GetInChildren<ItemUI>(true) : nullptr;
    if (!icon) return;
    Util::SetObjectVisible(holder->Find("Free"), !treasure);
    icon->SetSlotType(EnumData::ItemSlotType::WEAPON_TREASURE);
    icon->SetUserItem(treasure);
    treasure ? icon->SetShowEquippedInfo(nullptr, true, false) : icon->HideEquippedInfo();
    // The handler holds the panel, not the page, and reads the item at the time of the tap.
    icon->OnClickHandler = {&workshop(), [&panel = workshop()](ItemUI& touched) {
                                panel.ShowRegisterTooltip(touched.userItem());
                            }};
}

bool WorkshopPage::HasStones(int count) {
    const Item* const stone = Rows<Item>()[TreasureWorkshop::stone];
    // If the stone has no row in the table, the check passes.
    if (!stone || Util::GetItemCount(stone->id) >= count) return true;
    PanelPopupConfirm::ShowPopup("알림", {"{0}이(가) 부족합니다.", stone->name});
    return false;
}

void WorkshopPage::PlaySwap(const Treasure& before, const Treasure& next) {
    // Filling an empty place is silent; taking a treasure away sounds too, since null differs from
    // before.
    if (before && before != next) engine::SoundManager::PlaySE(SoundsLib::audioclip_equip());
}

void WorkshopPage::CheckWearer(const UserItem& treasure) {
    const UserUnits& heroes = *Mine().units;
    if (const UserUnit* const wearer = heroes.WearerOf(treasure.srl))
        heroes[wearer->srl]->CheckTreasurePassives(EnumData::ItemSlotType{treasure.itemInfo->slot});
}

void WorkshopPage::Explain(const Reply& reply) const {
    if (reply.errorType() == "Invalid weekday") {
        // The server's time is stored before the panel is invalidated, so that what it shows next
        // can follow the new day.
        ServerTime::Deserialize(reply.packet().Object("myData"));
        workshop().Invalidate();
        PanelPopupConfirm::ShowPopup("안내", "날짜 변동으로 확률이 변경되었습니다.\n다시 시도해주세요.",
                                     {.ignoreTappingOutside = true});
    } else if (reply.errorType() == "locked item") {
        Toast::Show("잠금 상태의 보물은 재료로 사용할 수 없습니다.", 3);
    }
}
