// The menu over the world map: pages of buttons, one at a time. Its template names the pages.
//
//     WorldMapMenu::Navigator::Show("상점");
#pragma once

#include "ui/ui_label_localized.h"
#include "ui/zorvik_ui_modal_popup.h"

namespace WorldMapMenu {

// Navigator::Show finds a page by its name.
struct PageBase : engine::Component {
    static void Describe(engine::ComponentClass& type) { type.Field("pageName", &PageBase::pageName); }
    void Show() const;  // shows the buttons of all features that the player has now

    std::string pageName;
};

class Navigator : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);

    // Opens the first page when `pageName` is unknown.
    static void Show(std::string_view pageName, const std::vector<std::string_view>& excludePages = {});
    static void ShowGuildNavigator(std::string_view pageName);
    void SetCurrentPage(std::string_view pageName);
    const PageBase* currentPage() const { return m_currentPage; }

private:
    static Navigator* Create(const engine::Object* original);
    void ShowPanelImpl() override;
    void OnPrevClicked() { Turn(-1); }
    void OnNextClicked() { Turn(1); }
    void Turn(int pages);
    const PageBase* Neighbour(int distance) const;

    std::vector<engine::Ref<PageBase>> m_pages;
    engine::Ref<UILabelLocalized> m_title, m_prevPage, m_nextPage;
    engine::Ref<PageBase> m_currentPage;
};

}  // namespace WorldMapMenu
