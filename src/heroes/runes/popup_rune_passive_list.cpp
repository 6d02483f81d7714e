/*
 * Lists the rune sets of one beast under a hero's rune page and marks the runes that the page
 * already wears. The chosen tab sets m_beast, UpdatePassiveListUI turns it into a list of set ids,
 * and the grid hands each id to a row. Rows keep no state of their own: they ask the enclosing
 * popup for the hero and the page. Changing the page, changing the tab or receiving new rune data
 * therefore all lead to the same rebuild of the list.
 */
#include "heroes/runes/popup_rune_passive_list.h"

#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "data/passive_util.h"
#include "data/tables/passives.h"
#include "data/tables/runes.h"
#include "heroes/runes/panel_unit_rune.h"
#include "player/goods/user_runes.h"
#include "player/my_user_data.h"
#include "player/units/user_unit.h"
#include "player/user_options.h"
#include "ui/construction.h"
#include "ui/tooltips/icon_tooltips.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "ui/widgets/heroes/rune_slot_ui.h"

COMPONENT(PopupRunePassiveList)
COMPONENT(RunPassiveListListItem)

void PopupRunePassiveList::Show(std::shared_ptr<UserUnit> unit, int runeSlotIndex) {
    auto* const popup = Util::InstantiateOnUIRoot<PopupRunePassiveList>(PrefabsLib::RunePassiveListPopup());
    if (!popup) return;
    popup->m_unit = std::move(unit);
    popup->m_runeSlotIndex = runeSlotIndex;
    popup->ShowPanel();
}

void PopupRunePassiveList::OnEnabled() {
    // Paired with the removal in OnDisabled, so that rune data arriving while the popup is
    // disabled doesn't reach it.
    Mine().userRuneSlots->deserializeCallback.Add({this, &PopupRunePassiveList::UpdatePassiveListUI});
}
void PopupRunePassiveList::OnDisabled() {
    Mine().userRuneSlots->deserializeCallback.Remove({this, &PopupRunePassiveList::UpdatePassiveListUI});
}

// The embedded panel knows the page the player has turned to. The index given to Show is only the
// start value and the fallback when there is no panel.
int PopupRunePassiveList::page() const {
    const auto* const panel = object().GetInChildren<PanelUnitRune>(true);
    return panel ? panel->page() : m_runeSlotIndex;
}

void PopupRunePassiveList::ShowPanelImpl() {
    if (auto* const panel = object().GetInChildren<PanelUnitRune>(true)) {
        panel->ShowPanel(true, m_unit);
        panel->ShowPage(m_runeSlotIndex);
        // Attached after the first ShowPage, so that showing the start page doesn't build a list
        // before a beast is chosen.
        panel->OnPageChanged = {this, &PopupRunePassiveList::UpdatePassiveListUI};
    }
    const UserOptions& options = UserOptions::instance();
    // The order must match that of the tabs, since both are addressed by the same index below.
    const bool isOpen[] = {options.raidBlueDragonEnable, options.raidVermilionBirdEnable,
                           options.raidWhiteTigerEnable, options.raidBlackTortoiseEnable};
    auto* const tabs = Util::GetSpecificComponent<ZorvikTabButtons>(&object(), "Beasts");
    if (!tabs) return;
    // Added before SelectTab, so that the first selection can reach the handler and fill the list.
    tabs->OnTabChanged.Add({this, &PopupRunePassiveList::OnTabChanged});
    for (std::size_t i = 0; i < tabs->buttons().size() && i < std::size(isOpen); ++i)
        tabs->buttons()[i]->SetEnabled(isOpen[i]);
    const auto* const first = std::ranges::find(isOpen, true);
    // The first open beast is selected: with {false, false, true, true} this is tab 2. If none is
    // open, no tab is selected here and m_beast stays -1.
    if (first != std::end(isOpen)) tabs->SelectTab(static_cast<int>(first - isOpen));
}

void PopupRunePassiveList::OnTabChanged(ZorvikButton& tab) {
    // The tab's position among its siblings is used directly as the rune type, so reordering the
    // tabs in the prefab would change which sets they show.
    m_beast = tab.object().siblingIndex();
    UpdatePassiveListUI();
    // Only a change of tab scrolls back to the top. Updates through the other callbacks leave this
    // step out.
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) grid->SetPostion(0);
}
void PopupRunePassiveList::UpdatePassiveListUI() {
    std::vector<int> sets;
    // The type of a set's first rune decides its beast. Sets without runes are left out, which
    // also keeps the index 0 valid.
    for (const RuneSet& set : Rows<RuneSet>())
        if (!set.type.empty() && set.type[0] == m_beast) sets.push_back(set.id);
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) grid->ChangeItem(std::move(sets));
}

void RunPassiveListListItem::UpdateData(const int& runeSetId) {
    // The row must sit inside the popup, as the pointer is used below without a test.
    const auto* const popup = object().GetInParents<PopupRunePassiveList>();
    const RuneSet& set = *Rows<RuneSet>()[runeSetId];
    const PassiveList* const entry = Rows<PassiveList>()[set.passiveListId];
    if (auto* const icon = object().GetInChildren<PassiveUI>(true); icon && entry)
        icon->SetPassive(Rows<Passive>()[entry->passive], entry->val);
    Util::SetUILabel(object().Find("Name"), Util::GetPassiveNameByList(set.passiveListId));
    Util::SetUILabel(object().Find("Desc"), Util::GetPassiveDescByList(set.passiveListId));

    // The runes of a set are hidden until the player has completed it once, except for sets that are known
    // from the start.
    const MyUserData& mine = Mine();
    const bool isKnown = set.unlock == 1 || mine.userRuneSetHistories->HaveRuneSetHistory(set.id);
    const auto& page = mine.userRuneSlots->GetPage(popup->unit()->id, popup->page());
    // Counts the icons in step with the set's runes. Icon n shows type[n] and mainStat[n], and
    // surplus icons are switched off: a set of 4 runes in a row of 6 icons hides the last two.
    std::size_t at = 0;
    for (RuneUI* const icon : object().GetAllInChildren<RuneUI>(true)) {
        const bool isUsed = at < static_cast<std::size_t>(set.type.size());
        icon->object().SetActive(isUsed);
        if (!isUsed) continue;
        const int type = set.type[at], stat = set.mainStat[at];
        ++at;
        // A row can be given another set later, so each flag is written for both cases. Otherwise
        // an icon could keep the look of the previous set.
        icon->isHidden = !isKnown;
        icon->showHave = true;
        icon->useUnequippedDimming = isKnown;
        // A rune counts as worn by its type, main stat and the set's lowest tier, not by its
        // identity. For an unknown set it stays false, so that the mark doesn't give away a hidden
        // rune.
        icon->wearing = icon->isEquipped = isKnown && page && page->IsEquippedLike(type, stat, set.minTier);
        icon->SetRune(isKnown ? PermanentDataUtil::GetRune(EnumData::RuneType{type},
                                                           EnumData::RuneMainStat{stat}, set.minTier)
                              : nullptr,
                      true);
        icon->OnClickHandler = [](const RuneUI& rune) { IconTooltip::Show(rune); };
    }
}
