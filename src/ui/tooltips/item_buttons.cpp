// The buttons of an item's tooltip: to put the item on or take it off, to enhance it, to look where to get
// it.
#include "core/battle/scene_data_pipe.h"
#include "core/loaded_scene_check_util.h"
#include "data/tables/items.h"
#include "data/tables/units.h"
#include "heroes/growth/level_plus_popups.h"
#include "heroes/items/equipping.h"
#include "heroes/items/popup_item_equip.h"
#include "heroes/items/popup_item_place.h"
#include "heroes/looks/popup_skin_item_info.h"
#include "player/contests/arena_own_data.h"
#include "ui/messages/popup_emoticon.h"
#include "ui/navigation/common_mission_short_cut.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/tooltips/tooltip_parts.h"

using EnumData::ItemSlotType;

namespace {

// Offers what fits the hero in view: a worn treasure can be taken off or changed, an item not worn
// can be put on, and other worn items can be enhanced or just confirmed. The handlers run after
// this returns, so they copy the shared pointers to the item and the hero.
void OfferWearing(TooltipParts::Tail& buttons, engine::Object& tail, const TooltipSubject& subject) {
    const auto& [item, hero] = std::tie(subject.userItem, subject.userUnit);
    // In the arena a hero with ARENA_UID counts as the player's own too.
    const bool isOwn =
        hero && (hero->isMyUnit() || (TheBattle().isArenaMode() && hero->uid == ArenaOwnData::ARENA_UID));
    if (!item || !isOwn || hero->isSoldierUnit() || LoadedSceneCheckUtil::isBattleMap()) return;

    const ItemSlotType slot{item->itemInfo->slot};
    const auto change = [&tail, hero, slot] {
        PopupItemEquip::ShowPopup(hero, slot);
        TooltipParts::Close(tail);
    };
    // Passed to Equip, so the tooltip closes when that calls back and not at the click itself.
    const engine::Callback<void()> close{&tail, [&tail] { TooltipParts::Close(tail); }};
    const bool isWorn = TooltipParts::Wears(*hero, *item);
    if (isWorn && item->isTreasure()) {
        // Serial 0 in place of an item's serial empties the slot.
        buttons.Offer("BtnClear", [hero, slot, close] { Equipping::Equip(hero, slot, 0, close); });
        buttons.Offer("BtnChange", change, "변경");
    } else if (!isWorn) {
        buttons.Offer("BtnWear", [=] { Equipping::Equip(hero, slot, item->srl, close); });
        // A change is offered only while something else fills the slot; for an empty one the wear
        // button suffices.
        if (hero->GetEquippedEquipment(slot)) buttons.Offer("BtnChange", change, "변경");
    } else if (item->isBattleItem() && hero->isMyUnit() && !TheBattle().isScenarioClassicMode() &&
               !TheBattle().isArenaMode()) {
        buttons.Offer(
            "BtnReinforce", [item, hero] { PopupItemLevelPlus::Show(hero->srl, item); }, "강화");
    } else {
        // Where enhancing isn't offered, the same button just closes the tooltip.
        buttons.Offer("BtnReinforce", close, "확인");
    }
}

void OfferObtaining(TooltipParts::Tail& buttons, const Item& item) {
    const bool isCrafted = item.tresureType == ToInt(EnumData::TreasureType::HERO_OWNED);
    // The battle is checked at the click, not when the button is offered, so the button stays
    // visible in battle and answers with a message.
    buttons.Offer(isCrafted ? "BtnCraftTreasure" : "BtnObtainInfo", [&item, isCrafted] {
        if (LoadedSceneCheckUtil::isBattleState()) {
            PanelPopupCenterText::Show("전투 중에는 입수 정보를 확인할 수 없습니다.", 1);
        } else if (isCrafted) {
            constexpr int tutorial = 333;
            CommonMissionShortCut::ShortCut(EnumData::ShortCutType::SHOW_TREASURE_CRAFT_OWNED, 0,
                                            {.tutorialId = tutorial, .closeAllPanelPopup = true});
        } else {
            PopupItemPlace::Show(item);
        }
    });
}

void OfferDetail(TooltipParts::Tail& buttons, const Item& item) {
    switch (EnumData::ItemType{item.itemType}) {
        case EnumData::ItemType::UNIT_SKIN:
            return buttons.Offer(
                "BtnDetail",
                [&item] {
                    // A skin id without a row falls back to unit 0.
                    const Skin* const skin = Rows<Skin>()[item.skinId];
                    PopupSkinItemInfo::ShowChangeUnitSkin(skin ? skin->unitId : 0);
                },
                "장수 외형 상세 보기");
        case EnumData::ItemType::EMOTICON:
            return buttons.Offer(
                "BtnDetail", [&item] { PopupEmoticon::Show(item.stickerId, true, true); },
                "감정 표현 상세 보기");
        default:
            return;
    }
}

}  // namespace

bool TooltipParts::ItemButtons(engine::Object& part, const TooltipSubject& subject) {
    Tail buttons(part, subject);
    if (const Item* const item = Rows<Item>()[subject.id]) {
        // A subject that brings its own buttons gets none for wearing, but still those for
        // obtaining and details.
        if (subject.buttons.empty()) OfferWearing(buttons, part, subject);
        OfferObtaining(buttons, *item);
        OfferDetail(buttons, *item);
    }
    return buttons.HasButtons();
}
