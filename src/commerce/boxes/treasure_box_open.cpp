/*
 * Builds the screen that shows what came out of a box as face-down cards, and lets the player turn
 * them one by one or all in a row. Show creates the popup, Fill makes the cards, and ShowCard
 * prepares each front before hiding it again. A tap on a card's back and the button's OpenAll both
 * end in Open, which calls OnAllOpen once no front is hidden. Whether a card has been turned is
 * recorded only by its front being active, so that state must not be changed for other reasons.
 */
#include "commerce/boxes/treasure_box_open.h"

#include "core/client_const.h"
#include "core/looks/color_util.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "data/item_kinds.h"
#include "data/tables/items.h"
#include "engine/objects/tween.h"
#include "engine/widgets/grid.h"
#include "player/goods/reward_info.h"
#include "player/my_user_data.h"
#include "social/chat/chatting.h"
#include "social/chat/chatting_message.h"
#include "ui/construction.h"
#include "ui/tooltips/icon_tooltips.h"
#include "ui/tooltips/tooltip.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/item_ui.h"
#include "ui/widgets/goods/rune_ui.h"

COMPONENT(TreasureBoxOpen)

using TreasurePurchasePopup::TreasureBoxResult;

// The colour of a card's frame tells how precious the card is.
static engine::Color ColorOf(int tier) {
    // Tiers 4 and 5 share a colour. A tier below 4, such as the 0 of an item that is no treasure,
    // falls to the default.
    switch (tier) {
        case 4:
        case 5:
            return Util::ToColor({232, 82, 0});
        case 6:
            return Util::ToColor({174, 0, 105});
        case 7:
            return Util::ToColor({139, 30, 227});
        default:
            return Util::ToColor({161, 82, 17});
    }
}
constexpr int rareTier = 6, rarestTier = 7;

// Does nothing when the place or its ItemUI is missing, so callers can pass on the result of Find
// unchecked.
static void ShowItem(engine::Object* place, int itemId, int count) {
    auto* const icon = place ? place->GetInChildren<ItemUI>() : nullptr;
    if (!icon) return;
    icon->IsCountable = true;
    icon->SetItem(itemId, count);
    icon->OnClickHandler = [](ItemUI& touched) { IconTooltip::Show(touched); };
}

void TreasureBoxOpen::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnOpenAll", &TreasureBoxOpen::OnOpenAll);
}

TreasureBoxOpen* TreasureBoxOpen::Show(const Box& box, const Results& results, int bonusRewardId,
                                       int bonusShares) {
    auto* const popup = Util::InstantiateOnUIRoot<TreasureBoxOpen>(PrefabsLib::treasureBoxOpen());
    if (!popup) return nullptr;
    popup->Fill(box, results);
    const auto& items = Rows<Item>();
    // The text below the cards is only for an opening with a single result. In larger ones each
    // card shows its own replacement.
    const Item* const found = results.size() == 1 ? items[results[0].id] : nullptr;
    const Item* const replacement = found ? items[results[0].replaceItemId] : nullptr;
    if (replacement)
        Util::SetUILabel(
            popup->object().Find("ReplacementText"),
            {"[FFE400][{0}][-]을 중복 획득하여 대체 보상으로\n[FF6000FF][{1}][-]이 서신으로 지급 됩니다.",
             found->name, replacement->name});
    // OnAllOpen reads this when the last card is turned, and sets the visibility of the text by
    // it.
    popup->m_isReplaced = replacement != nullptr;
    popup->ShowPanel();
    const auto rewards = bonusRewardId > 0
                             ? RewardInfo::GetRewardInfos(bonusRewardId, EnumData::RewardType::Normal)
                             : std::vector<RewardInfo>();
    // Only the first reward of type Item is shown. Its count is the minimum times the shares: a
    // minimum of 5 with 2 shares shows 10. Without a bonus id the list is empty and the part is
    // hidden.
    const auto bonus = std::ranges::find(rewards, RewardInfo::Type::Item, &RewardInfo::type);
    engine::Object* const extra = popup->object().Find("Bonus");
    Util::SetObjectVisible(extra, bonus != rewards.end());
    if (bonus != rewards.end()) ShowItem(extra, bonus->id, bonus->min * bonusShares);
    return popup;
}

void TreasureBoxOpen::Announce(std::string_view boxName, int itemId) {
    const Item* const item = Rows<Item>()[itemId];
    if (!item) return;
    // A treasure below the tier limit goes on to the skin test; an item that fails both is not
    // announced.
    if (Util::IsTreasure(EnumData::ItemSlotType{item->slot}) &&
        item->tier >= ClientConst::ChattingNoticeBoxOpenTreasureItemTierLimit)
        Chatting::Announce(ChatNotices::TreasureFound(boxName, item->name, item->tier));
    else if (item->itemType == ToInt(EnumData::ItemType::UNIT_SKIN))
        Chatting::Announce(ChatNotices::SkinFound(boxName, item->name));
}

void TreasureBoxOpen::Fill(const Box& box, const Results& results) {
    Util::SetUITexture(object().Find("Box"), box.picture);
    // The closed and the open box each have a child per effect. The same one is chosen in both, so
    // the effect stays when Open swaps the boxes. A name that fits no child turns them all off.
    for (const char* const path : {"BoxClose/Boxes", "BoxOpen/Boxes"})
        if (const engine::Object* const looks = object().Find(path))
            for (int i = 0; i < looks->childCount(); ++i)
                looks->Child(i)->SetActive(looks->Child(i)->name() == box.boxEffect);
    engine::Object* const grid = object().Find("Cards");
    // Results beyond MAX_COUNT_GACHA get no card, and a missing grid leaves m_cards empty.
    for (std::size_t i = 0; grid && i < std::min(results.size(), MAX_COUNT_GACHA); ++i) {
        engine::Object* const card = Util::InstantiateOn(PrefabsLib::treasureBoxOpen1(), grid);
        if (!card) continue;
        ShowCard(*card, results[i]);
        m_cards.emplace_back(card);
    }
    if (auto* const layout = grid ? grid->Get<engine::Grid>() : nullptr) {
        // 11 cards make a line of 6 and one of 5; up to 6 cards keep the grid's own setting.
        // perLine has to be set before Reposition uses it.
        constexpr int inLine = 6;
        if (m_cards.size() > inLine) layout->perLine = inLine;
        layout->Reposition();
        constexpr std::size_t few = 4;  // up to this many cards are shown larger
        if (m_cards.size() <= few) grid->SetLocalScale(engine::Vec2{1.6f, 1.6f});
    }
    Util::SetObjectVisible(object().Find("BtnOpenAll"), !m_cards.empty());
    Util::SetUILabel(object().Find("BtnOpenAll/Label"), m_cards.size() == 1 ? "열기" : "모두 열기");
    // Without cards no turn would ever bring up BtnClose, so the finished state is entered at
    // once.
    if (m_cards.empty()) OnAllOpen();
}

std::vector<engine::Object*> TreasureBoxOpen::Cards() const {
    std::vector<engine::Object*> cards;
    for (const auto& card : m_cards)
        if (card) cards.push_back(&*card);
    return cards;
}

void TreasureBoxOpen::ShowCard(engine::Object& card, const TreasureBoxResult& result) {
    engine::Object* const front = card.Find("Front");
    front->SetActive(true);  // parts are only found while the card is active
    // After a replacement the icon shows what the player gets instead, and Drawn shows what came
    // out of the box. GetTier doesn't look at the replacement, so frame and effects still belong
    // to the drawn item.
    const int shownId = result.isReplaced() ? result.replaceItemId : result.id;
    const Item* const item = Rows<Item>()[shownId];
    const int tier = result.GetTier();
    constexpr engine::Color sure{1, 0.84f, 0.36f};
    Util::SetUISpriteColor(card.Find("Front/Frame"),
                           result.isSure && tier >= rareTier ? sure : ColorOf(tier));
    // Tier 7 gets Rare and Sparks, tier 6 only Rare. Shine is withheld from a replaced result
    // however high its tier is.
    Util::SetObjectVisible(card.Find("Front/Rare"), tier >= rareTier);
    Util::SetObjectVisible(card.Find("Front/Shine"), tier >= rareTier && !result.isReplaced());
    Util::SetObjectVisible(card.Find("Front/Sparks"), tier == rarestTier);
    const bool isRune = result.type == TreasurePurchasePopup::TreasureBoxItemType::Rune;
    // The rune is the player's own, found by its serial. A null here switches the card to the
    // item's name and icon.
    const auto& rune = (*Mine().userRuneItems)[isRune ? result.srl : 0];
    Util::SetUILabel(card.Find("Front/Name"), rune   ? LocalizedText(rune->nameWithPrefix())
                                              : item ? LocalizedText(item->name)
                                                     : LocalizedText());
    Util::SetObjectVisible(card.Find("Front/Icon"), !rune);
    Util::SetObjectVisible(card.Find("Front/Rune"), rune != nullptr);
    if (auto* const icon = rune ? front->GetInChildren<RuneUI>() : nullptr) {
        icon->showDesc = false;
        icon->SetUserRune(rune);
        icon->OnClickHandler = [rune](RuneUI&) {
            Util::ShowTooltip(PrefabsLib::runeTooltip(),
                              {.type = TooltipSubject::Type::Rune, .id = rune->id, .runeItem = rune});
        };
    }
    Util::SetObjectVisible(card.Find("Front/Replaced"), result.isReplaced());
    Util::SetObjectVisible(card.Find("Front/Drawn"), result.isReplaced());
    if (result.isReplaced()) ShowItem(card.Find("Front/Drawn"), result.id, result.count);
    ShowItem(card.Find("Front/Icon"), shownId, result.isReplaced() ? result.replaceItemCount : result.count);
    front->SetActive(false);
    // The handler holds a Ref instead of the bare reference, so a tap that comes after the card is
    // gone does nothing.
    Util::ReplaceButtonClick(card.Find("Back"), {this, [this, opened = engine::Ref(&card)] {
                                                     if (opened) Open(*opened);
                                                 }});
}

void TreasureBoxOpen::Open(engine::Object& card) {
    engine::Object* const front = card.Find("Front");
    // Lets OpenAll run over cards that the player has already turned by hand, or turns while it is
    // running.
    if (front->IsActiveSelf()) return;
    Util::SetObjectVisible(object().Find("BoxClose"), false);
    Util::SetObjectVisible(object().Find("BoxOpen"), true);
    card.Find("Back")->SetActive(false);
    front->SetActive(true);
    // The card starts narrow and widens to full size, which looks like turning it over.
    card.SetLocalScale(engine::Vec2{0.1f, 1});
    engine::Tween::ScaleTo(card, {1, 1}, {.time = 0.25f, .easeType = engine::EaseType::easeOutBack});
    if (IsAllOpen()) OnAllOpen();
}

bool TreasureBoxOpen::IsAllOpen() const {
    return std::ranges::all_of(m_cards, [](const auto& card) { return card->Find("Front")->IsActiveSelf(); });
}
void TreasureBoxOpen::OnAllOpen() {
    Util::SetObjectVisible(object().Find("BtnOpenAll"), false);
    Util::SetObjectVisible(object().Find("BtnClose"), true);
    Util::SetObjectVisible(object().Find("ReplacementText"), m_isReplaced);
}

// Taps beside the cards and the back key turn all that are left.
void TreasureBoxOpen::OnTappingOutSide() {
    // OnOpenAll and OnAllOpen both hide this button, so further taps can't start a second OpenAll
    // routine from here.
    const engine::Object* const button = object().Find("BtnOpenAll");
    if (button && button->IsActiveSelf()) OnOpenAll();
}
void TreasureBoxOpen::OnOpenAll() {
    Util::SetObjectVisible(object().Find("BtnOpenAll"), false);
    StartRoutine(OpenAll());
}
engine::Routine TreasureBoxOpen::OpenAll() {
    for (const auto& card : m_cards) {
        if (card) Open(*card);
        // The wait follows cards that were already turned too; 11 cards take about a second.
        co_await engine::Seconds(0.1f);
    }
}
