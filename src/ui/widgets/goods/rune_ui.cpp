/*
 * Draws a rune that comes from the inventory, a place on a hero's page, another player or the game
 * data. Every setter goes through Show, which moves the subscriptions from the old content to the
 * new and redraws. runePd reduces these sources to one rune row, from which UpdateUI and ShowFrame
 * draw under the public flags. ClearIsAdded takes the "new" mark away once the rune was touched or
 * the icon is disabled.
 */
#include "ui/widgets/goods/rune_ui.h"

#include "core/looks/sprites_lib.h"
#include "data/tables/runes.h"
#include "player/my_user_data.h"
#include "ui/widget_util.h"

COMPONENT(RuneUI)

void RuneUI::Describe(engine::ComponentClass& type) {
    Icon::Describe(type);
    type.Field("showHave", &RuneUI::showHave);
    type.Field("useIconSelect", &RuneUI::useIconSelect);
}

// ---- Contents

void RuneUI::Show(Content content) {
    const engine::Event<>::Handler refresh(this, &RuneUI::UpdateUI);
    // The old item and slot must be released before m_content is overwritten; otherwise they would
    // go on redrawing this icon.
    if (m_content.item) m_content.item->deserializeCallback.Remove(refresh);
    if (m_content.slot) m_content.slot->deserializeCallback.Remove(refresh);
    m_content = std::move(content);
    if (m_content.item) m_content.item->deserializeCallback.Add(refresh);
    if (m_content.slot) m_content.slot->deserializeCallback.Add(refresh);
    UpdateUI();
}

void RuneUI::SetUserRune(ItemPointer item) { Show({.item = std::move(item)}); }
void RuneUI::SetUserRune(SlotPointer slot, int idxBaseOne) {
    Show({.slot = std::move(slot), .place = idxBaseOne});
}
void RuneUI::SetRuneItemSlot(const RuneItemSlot& rune) { Show({.others = rune}); }
void RuneUI::SetRune(const Rune* rune, bool showStar) {
    // The flag stays off for contents that are set later, until the owner turns it on again.
    showDesc = false;
    Show({.rune = rune, .showsStar = showStar});
}
void RuneUI::SetReward(const RewardInfo& reward, bool showStar) {
    if (reward.type == RewardInfo::Type::Rune)
        Show({.rune = Rows<Rune>()[reward.id],
              .passive = Rows<RunePassive>()[reward.passiveId],
              .showsStar = showStar});
}

// A slot is asked anew at each call, so a rune changed on the page shows at the next redraw. The
// pointer to another player's rune leads into m_content and ends with the next Show.
const RuneItemSlot* RuneUI::runeItemSlot() const {
    return m_content.slot     ? m_content.slot->GetEquippedRune(m_content.place)
           : m_content.others ? &*m_content.others
                              : nullptr;
}
// For an empty place on a page, item and rune are both null, so the result is null and the icon
// shows the picture for no rune.
const Rune* RuneUI::runePd() const {
    if (const RuneItemSlot* const worn = runeItemSlot()) return worn->runePd;
    return m_content.item ? m_content.item->runeInfo() : m_content.rune;
}

// ---- Looks

void RuneUI::UpdateUI() {
    const Rune* const rune = runePd();
    const RuneItemSlot* const worn = runeItemSlot();
    const ItemPointer& item = m_content.item;
    const SlotPointer& slot = m_content.slot;
    const MyUserData& mine = Mine();

    Util::SetUITexture(object().Find("iconFrame/icon"), isHidden ? SpritesLib::GetNoItemTexture()
                                                        : rune   ? SpritesLib::GetRuneTexture(rune)
                                                                 : SpritesLib::GetNoRuneTexture());
    // Colours by tier.
    static const engine::Rgba starColors[] = {
        {255, 255, 255}, {255, 223, 124}, {255, 216, 0}, {255, 159, 19}};
    Util::ShowStars(object().Find("Star"), rune && !isHidden && m_content.showsStar ? rune->tier : 0,
                    starColors);
    ShowFrame();
    // The mark needs the very object that the inventory holds under this srl; a rune that has been
    // removed or replaced there doesn't get it.
    Util::SetObjectVisible(object().Find("iconFrame/new"),
                           item && item->isAdded && (*mine.userRuneItems)[item->srl] == item);
    const bool showsAmount = showDesc && !worn && item && item->amount > 0;
    Util::SetUILabel(object().Find("desc"),
                     showsAmount ? LocalizedText("x{0}", item->amount) : LocalizedText());

    // Being shut off wins over wearing. A restricted rune counts as shut off even when
    // showAvailable is false.
    const bool isShutOff = (showAvailable && slot && !slot->CanUseRune()) || (worn && worn->isRestricted);
    Util::ShowBadge(object().Find("WearNow"), isShutOff ? "deck_defensesub_bg" : "deck_defense_bg",
                    isShutOff ? "미적용"
                    : wearing ? "착용중"
                              : "");
    Util::SetObjectVisible(object().Find("RuneNotice"), slot && slot->runeSetActivated());
    Util::SetObjectVisible(object().Find("Possess"),
                           showHave && !isEquipped && rune && mine.userRuneItems->IsExistRuneId(rune->id));
}

void RuneUI::ShowFrame() const {
    constexpr const char* frames[] = {"itembox_Str",  "itembox_Cha", "itembox_Wis", "itembox_Dex",
                                      "itembox_Luck", "itembox_HP",  "itembox_MP"};  // frames by main stat
    IconFrame* const shown = frame();
    if (!shown) return;
    const Rune* const rune = runePd();
    // Without a rune, stat becomes 7, the size of the table, and fails the range check below,
    // which gives "itembox_None". A mainStat of 2 gives "itembox_Wis".
    const auto stat = rune ? static_cast<std::size_t>(rune->mainStat) : std::size(frames);
    const std::string name = stat < std::size(frames) ? frames[stat] : "itembox_None";
    // The order ranks the states: an empty place beats darkening, and darkening beats selection. A
    // selected rune with isDim set gets "_p", not "_o".
    if (isNone) {
        shown->SetPicture(name + "_noitem");
    } else if (isDim || (useUnequippedDimming && !isEquipped)) {
        shown->SetPicture(name + "_p");
    } else if (m_isSelected && useIconSelect) {
        shown->SetPicture(name + "_o");
    } else {
        shown->SetLook(name);
    }
}
void RuneUI::SetIsSelected(bool isSelected) {
    m_isSelected = isSelected;
    ShowFrame();
}

// ---- Touches

void RuneUI::OnClick() {
    Icon::OnClick();
    ClearIsAdded();
    OnClickNoCheckValidHandler(*this);
}
void RuneUI::OnSelect(bool selected) {
    Icon::OnSelect(selected);
    if (selected) ClearIsAdded();
}
// The flag belongs to the shared item, so other icons of this rune lose the mark at their next
// redraw; here it is hidden at once.
void RuneUI::ClearIsAdded() const {
    if (!m_content.item) return;
    m_content.item->isAdded = false;
    Util::SetObjectVisible(object().Find("iconFrame/new"), false);
}
