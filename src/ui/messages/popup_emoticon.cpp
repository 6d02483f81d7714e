/*
 * Runs the popup in which a player picks stickers by tab and set. Both ways to show it go through
 * Create, which selects the set first; ShowPanelImpl then restores the tab and the used stickers,
 * and ClosePanelImpl stores them again. Whatever changes the tab, page or set ends in UpdateUI,
 * which redraws the set cells and fills the grid. Each grid cell carries a callback that leads a
 * tap back to OnStickerClick. Outside a preview the selections of the All and Buy tabs live in the
 * stored preferences, so they outlast the popup.
 */
#include "ui/messages/popup_emoticon.h"

#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "data/tables/stickers.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "player/goods/user_items.h"
#include "player/my_user_data.h"
#include "ui/construction.h"
#include "ui/messages/stickers.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"

COMPONENT(PopupEmoticon)
COMPONENT(StickerListItem)

namespace {

// Has to match the number of cells under "Sets": with fewer cells some sets would never appear,
// with more the next page would begin with sets already seen.
constexpr int PER_PAGE_MAX_SET_COUNT = 4;
constexpr std::size_t EMOTICON_SAVE_MAX_COUNT = 8;

// The user id gives each account on a device its own state: for uid 42 the used stickers are under
// "E_USED_IDS_42".
std::string KeyOf(std::string_view base) { return Format("{0}_{1}", base, Mine().info->uid); }
// Callers deal with the Used tab before they ask for a key, since its selection isn't stored.
std::string SelectionKey(PopupEmoticon::TabType tab) {
    return KeyOf(tab == PopupEmoticon::TabType::Buy ? "E_SELECTED_BUY_SS_ID" : "E_SELECTED_ALL_SS_ID");
}
const Table<StickerSet>& Sets() { return Rows<StickerSet>(); }

}  // namespace

void PopupEmoticon::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnPrevPage", &PopupEmoticon::OnPrevPage);
    type.Operation("OnNextPage", &PopupEmoticon::OnNextPage);
}

PopupEmoticon* PopupEmoticon::Create(int stickerSetId, bool preView) {
    auto* const popup = Util::InstantiateOnUIRoot<PopupEmoticon>(PrefabsLib::competitionBattleEmoticon());
    if (!popup) return nullptr;
    // Set before the selection, because SelectStickerSet keeps a preview's choice in a member and
    // leaves the player's preferences alone.
    popup->m_preView = preView;
    popup->SelectStickerSet(stickerSetId);
    return popup;
}
PopupEmoticon* PopupEmoticon::Show(int stickerSetId, bool preView, bool hasBg) {
    PopupEmoticon* const popup = Create(stickerSetId, preView);
    if (!popup) return nullptr;
    popup->HasVisibleBg = hasBg;
    popup->ShowPanel();
    return popup;
}
PopupEmoticon* PopupEmoticon::Show(DepthManager::Grade depthGrade) {
    PopupEmoticon* const popup = Create(-1, false);
    if (!popup) return nullptr;
    popup->DepthGrade = depthGrade;
    popup->ShowNoBgPanel();
    return popup;
}

void PopupEmoticon::ShowPanelImpl() {
    // With nothing stored the index is 1, the All tab. Clamping turns a stored 7 into 2, so the
    // value names a tab whatever was stored. A preview stays on the default, All.
    if (!m_preView)
        m_tabType = TabType{std::clamp(engine::Stored().GetInt(KeyOf("E_SELECTED_TAB_INDEX"), 1), 0, 2)};
    const std::string used = engine::Stored().GetText(KeyOf("E_USED_IDS"));
    // Parts that aren't numbers are skipped, and numbers after the eighth are ignored.
    for (const std::string_view id : text::Split(used, ','))
        if (const auto number = text::Parse<int>(id);
            number && m_usedStickerIds.size() < EMOTICON_SAVE_MAX_COUNT)
            m_usedStickerIds.push_back(*number);
    if (auto* const tabs = object().GetInChildren<ZorvikTabButtons>(true)) {
        tabs->SelectTab(ToInt(m_tabType));
        // Added after the tab is selected, so that this first selection can't run the handler.
        tabs->OnTabChanged.Add({this, &PopupEmoticon::OnTabChanged});
    }
    m_currentPage = PageOfSelection();
    UpdateUI();
}

void PopupEmoticon::ClosePanelImpl() {
    // A preview stores nothing and doesn't report its closing either.
    if (m_preView) return;
    std::string used;
    // {7, 3, 12} becomes "7,3,12". The order is kept, so the latest sticker is first again after
    // loading.
    for (const int id : m_usedStickerIds) used += (used.empty() ? "" : ",") + std::to_string(id);
    engine::Stored().SetText(KeyOf("E_USED_IDS"), used);
    engine::Stored().SetInt(KeyOf("E_SELECTED_TAB_INDEX"), ToInt(m_tabType));
    onPopupCloseFunc();
}

// ---- Sets

std::vector<const StickerSet*> PopupEmoticon::sets() const {
    std::vector<const StickerSet*> sets;
    // Only the Buy tab is limited to sets that the player has; Used and All list the whole table.
    // The pointers lead to the table's own rows.
    for (const StickerSet& set : Sets())
        if (m_tabType != TabType::Buy || Util::HasStickerSet(set.id)) sets.push_back(&set);
    return sets;
}
int PopupEmoticon::selectedStickerSetId() const {
    if (m_preView || m_tabType == TabType::Used) return m_preViewSelectedStickerSetId;
    // Without a stored choice the first set of the table counts as selected, or -1 if the table is
    // empty.
    return engine::Stored().GetInt(SelectionKey(m_tabType), Sets().empty() ? -1 : Sets().begin()->id);
}
void PopupEmoticon::SelectStickerSet(int id) {
    // An id that isn't in the table leaves the earlier selection in place.
    if (!Sets().Contains(id)) return;
    if (m_preView || m_tabType == TabType::Used)
        m_preViewSelectedStickerSetId = id;
    else
        engine::Stored().SetInt(SelectionKey(m_tabType), id);
}
int PopupEmoticon::PageOfSelection() const {
    const auto shown = sets();
    const auto found = std::ranges::find(shown, selectedStickerSetId(), &StickerSet::id);
    // The sixth set has index 5, and 5 / 4 + 1 = 2 puts it on page 2. A selection that the tab
    // doesn't list, such as a set the player lacks on the Buy tab, leads to page 1.
    return found == shown.end() ? 1 : static_cast<int>(found - shown.begin()) / PER_PAGE_MAX_SET_COUNT + 1;
}

void PopupEmoticon::UpdateUI() {
    const auto shown = sets();
    const int count = static_cast<int>(shown.size());
    // Rounds up: 9 sets give (9 + 3) / 4 = 3 pages. A tab without sets still has one page.
    const int pages = std::max((count + PER_PAGE_MAX_SET_COUNT - 1) / PER_PAGE_MAX_SET_COUNT, 1);
    Util::SetUILabel(object().Find("Page"), {"{0} / {1}", m_currentPage, pages});
    Util::SetButtonEnable(object().Find("Prev"), m_currentPage > 1);
    Util::SetButtonEnable(object().Find("Next"), m_currentPage < pages);
    engine::Object* const cells = object().Find("Sets");
    for (int i = 0; cells && i < cells->childCount(); ++i) {
        engine::Object& cell = *cells->Child(i);
        // On page 2 the cell with i = 1 stands for place (2 - 1) * 4 + 1 = 5.
        const int place = (m_currentPage - 1) * PER_PAGE_MAX_SET_COUNT + i;
        cell.SetActive(place < count);
        if (place >= count) continue;
        const StickerSet& set = *shown[static_cast<std::size_t>(place)];
        Util::SetUITexture(cell.Find("Picture"), Stickers::Picture(set.thumbnail));
        Util::SetObjectVisible(cell.Find("Select"), set.id == selectedStickerSetId());
        // Cells serve every page, so the click is replaced rather than added. The id is captured
        // by value because the list of sets ends with this call.
        Util::ReplaceButtonClick(&cell, {this, [this, id = set.id] { OnStickerSetClick(id); }});
    }

    auto* const grid = object().GetInChildren<UIReuseGrid>(true);
    const StickerSet* const selected = Sets()[selectedStickerSetId()];
    const bool isUsedTab = m_tabType == TabType::Used;
    // The Used tab needs no selected set. On the other tabs this check must come before
    // selected->id is read below.
    if (!grid || (!isUsedTab && !selected)) return;
    std::vector<StickerCellData> stickers;
    const bool isUsable = isUsedTab || Util::HasStickerSet(selected->id);
    const auto add = [&](int id) {
        if (Rows<Sticker>().Contains(id))
            stickers.push_back({id, isUsable, {this, &PopupEmoticon::OnStickerClick}});
    };
    if (isUsedTab)
        std::ranges::for_each(m_usedStickerIds, add);
    else
        std::ranges::for_each(selected->stickerId, add);
    Util::SetObjectVisible(object().Find("Stickers/Empty"), stickers.empty());
    grid->ChangeItem(std::move(stickers));
}

void PopupEmoticon::OnTabChanged(ZorvikButton& tab) {
    const std::string& name = tab.object().name();
    m_tabType = name == "Recently" ? TabType::Used : name == "All" ? TabType::All : TabType::Buy;
    m_currentPage = PageOfSelection();
    UpdateUI();
}
void PopupEmoticon::TurnTo(int page) {
    const int count = static_cast<int>(sets().size());
    const int last = std::max((count + PER_PAGE_MAX_SET_COUNT - 1) / PER_PAGE_MAX_SET_COUNT, 1);
    m_currentPage = std::clamp(page, 1, last);
    UpdateUI();
}
void PopupEmoticon::OnStickerSetClick(int stickerSetId) {
    if (m_tabType == TabType::Used) {
        // The handler of a tab change moves to the page of All's own selection. Used and All list
        // the same sets, so putting the page back keeps the tapped set in view.
        const int page = m_currentPage;
        if (auto* const tabs = object().GetInChildren<ZorvikTabButtons>(true)) tabs->SelectTab("All");
        m_currentPage = page;
    }
    // Comes after the switch: on the Used tab the id would only reach the member, while now it is
    // stored as the selection of All.
    SelectStickerSet(stickerSetId);
    UpdateUI();
}

void PopupEmoticon::OnStickerClick(int stickerId) {
    if (m_preView) return;
    // Erasing first moves a repeated sticker to the front without a duplicate. If eight others
    // remain, the list is cut to seven, which drops the oldest, and the insertion makes it eight
    // again.
    std::erase(m_usedStickerIds, stickerId);
    if (m_usedStickerIds.size() >= EMOTICON_SAVE_MAX_COUNT)
        m_usedStickerIds.resize(EMOTICON_SAVE_MAX_COUNT - 1);
    m_usedStickerIds.insert(m_usedStickerIds.begin(), stickerId);
    onEmoticonClickFunc(stickerId);
    // Without this callback the popup stays open for further picks.
    if (!onEmoticonClickToClosePopupFunc) return;
    onEmoticonClickToClosePopupFunc(stickerId);
    ClosePanel();
}

// ---- A sticker

void StickerListItem::Describe(engine::ComponentClass& type) {
    type.Operation("Pick", &StickerListItem::OnClick);
}
void StickerListItem::UpdateData(const StickerCellData& data) {
    m_data = data;
    const Sticker* const sticker = Rows<Sticker>()[data.id];
    Util::SetUITexture(object().Find("Picture"), sticker ? Stickers::Picture(sticker->icon) : nullptr);
    Util::SetObjectVisible(object().Find("Locked"), !data.isUsable);
}
void StickerListItem::OnClick() {
    // A locked sticker can be seen, but a tap on it does nothing.
    if (m_data.isUsable) m_data.onClick(m_data.id);
}
