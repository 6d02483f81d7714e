/*
 * Builds a menu of pages from a template, opens it at a page found by name and lets the player
 * turn the pages in a circle. Both static ways in make a new menu, choose its page and then show
 * the panel. SetCurrentPage sets the title and the two arrows, then has ShowPanelImpl hide the
 * other pages and fit the window's height to the buttons.
 */
#include "world/menu/navigator.h"

#include "core/looks/prefabs_lib.h"
#include "core/tutorial_util.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/widget.h"
#include "player/user_options.h"
#include "ui/construction.h"
#include "world/menu/page_button.h"

namespace WorldMapMenu {

COMPONENT(Navigator)
COMPONENT(PageBase)

void PageBase::Show() const {
    object().SetActive(true);
    // Each button decides here whether it is visible, so the grid can be arranged only afterwards.
    for (const PageButton* const button : object().GetAllInChildren<PageButton>(true)) button->UpdateUI();
    if (auto* const grid = object().Get<engine::Grid>()) grid->Reposition();
}

void Navigator::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Field("pages", &Navigator::m_pages);
    type.Field("title", &Navigator::m_title);
    type.Field("prevPage", &Navigator::m_prevPage);
    type.Field("nextPage", &Navigator::m_nextPage);
    type.Operation("OnPrevClicked", &Navigator::OnPrevClicked);
    type.Operation("OnNextClicked", &Navigator::OnNextClicked);
}

Navigator* Navigator::Create(const engine::Object* original) {
    auto* const menu = Util::InstantiateOnUIRoot<Navigator>(original);
    if (!menu) return nullptr;
    for (PageButton* const button : menu->object().GetAllInChildren<PageButton>(true))
        button->OnClickCallback.Add({menu, &Navigator::ClosePanel});
    return menu;
}

void Navigator::Show(std::string_view pageName, const std::vector<std::string_view>& excludePages) {
    Navigator* const menu = Create(PrefabsLib::worldMapMenuNavigator());
    if (!menu) return;
    // This must come before the page is chosen, as an unknown name falls back to the first page
    // left. The erased pages stay in the object's tree, where ShowPanelImpl still hides them.
    std::erase_if(menu->m_pages, [&](const engine::Ref<PageBase>& page) {
        return std::ranges::count(excludePages, page->pageName) > 0;
    });
    menu->SetCurrentPage(pageName);
    menu->ShowPanel();
}

void Navigator::ShowGuildNavigator(std::string_view pageName) {
    Navigator* const menu = Create(PrefabsLib::guildMenuNavigator());
    if (!menu) return;
    menu->SetCurrentPage(pageName);
    if (UserOptions::instance().guildWarEnabled)
        TutorialUtil::RunTutorialCheckingScript(TutorialUtil::TutorialType::GuildWar1);
    menu->ShowPanel();
}

void Navigator::SetCurrentPage(std::string_view pageName) {
    const auto page =
        std::ranges::find_if(m_pages, [&](const auto& each) { return each->pageName == pageName; });
    // An unknown name keeps the current page if there is one. Without any page, the return below
    // comes before Neighbour could divide by zero.
    if (page != m_pages.end())
        m_currentPage = *page;
    else if (!m_currentPage && !m_pages.empty())
        m_currentPage = m_pages.front();
    if (!m_currentPage) return;
    m_title->SetKey(m_currentPage->pageName);
    m_prevPage->SetKey(Neighbour(-1)->pageName);
    m_nextPage->SetKey(Neighbour(1)->pageName);
    m_nextPage->object().parent()->SetActive(m_pages.size() > 1);
    // with two pages both buttons would lead to the same one
    m_prevPage->object().parent()->SetActive(m_pages.size() > 2);
    ShowPanelImpl();
}

void Navigator::ShowPanelImpl() {
    for (const PageBase* const page : object().GetAllInChildren<PageBase>(true))
        if (page != m_currentPage) page->object().SetActive(false);
    if (!m_currentPage) return;
    m_currentPage->Show();
    // The window is as high as the page's rows of buttons.
    constexpr int perRow = 5, rowHeight = 164;
    const int around = m_pages.size() > 1 ? 212 : 140;
    // Counted after Show has updated the buttons. Six buttons make (6 + 4) / 5 = 2 rows, so a menu
    // of several pages is 212 + 2 * 164 = 540 high. An empty page still gets one row.
    const auto buttons = std::ssize(m_currentPage->object().GetAllInChildren<PageButton>());
    const auto rows = std::max<std::ptrdiff_t>((buttons + perRow - 1) / perRow, 1);
    if (auto* const window = object().Get<engine::Widget>())
        window->SetHeight(static_cast<float>(around + rows * rowHeight));
}

// The first page follows the last one.
const PageBase* Navigator::Neighbour(int distance) const {
    const auto count = std::ssize(m_pages);
    const auto current = std::ranges::find(m_pages, m_currentPage) - m_pages.begin();
    // Adding the count keeps the sum from going negative: from page 0 of 3, a step of -1 gives (0
    // - 1 + 3) % 3 = 2.
    return m_pages[static_cast<std::size_t>((current + distance + count) % count)];
}
void Navigator::Turn(int pages) {
    if (m_currentPage) SetCurrentPage(Neighbour(pages)->pageName);
}

}  // namespace WorldMapMenu
