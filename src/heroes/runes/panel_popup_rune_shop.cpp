/*
 * Opens a popup with two pages, one visible at a time, and switches between them by tabs. Show
 * stores the wanted tab before the panel opens, ShowPanelImpl selects it in the strip, and later
 * OnTabClicked turns the name of a button back into a TabMenu value, by which ShowTab picks the
 * page. CheckRunes guards the page for decomposing both on opening and on switching.
 */
#include "heroes/runes/panel_popup_rune_shop.h"

#include "core/looks/prefabs_lib.h"
#include "core/outside_pages.h"
#include "player/goods/user_runes.h"
#include "player/my_user_data.h"
#include "player/user_options.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"

COMPONENT(PanelPopupRuneShop)

namespace {

// The button and the page of each tab, in the order of TabMenu.
constexpr const char* tabs[] = {"BtnDecomposition", "BtnCombine"};
constexpr const char* pages[] = {"Decomposition", "Combine"};

}  // namespace

static bool CheckRunes() {
    if (Mine().userRuneItems->TotalAmount() > 0) return true;
    PanelPopupCenterText::Show("보유하고 있는 보패가 없습니다.", 1.6f);
    return false;
}

void PanelPopupRuneShop::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnChargeItemChanceInfoBtnClicked", &PanelPopupRuneShop::OnChargeItemChanceInfoBtnClicked);
}

void PanelPopupRuneShop::Show(TabMenu tab) {
    if (tab == TabMenu::DECOMPOSE && !CheckRunes()) return;
    auto* const panel = Util::InstantiateOnUIRoot<PanelPopupRuneShop>(PrefabsLib::panelRuneShop());
    if (!panel) return;
    panel->m_currentMenu = tab;
    panel->ShowPanel();
}

void PanelPopupRuneShop::ShowPanelImpl() {
    auto* const strip = object().GetInChildren<ZorvikTabButtons>(true);
    if (!strip) return;
    strip->SetActiveButton("BtnCombine", UserOptions::instance().runeComposeEnable);
    strip->OnCheckTabChange = [](ZorvikButton& tab) {
        // For other tabs the left side is already true, so CheckRunes isn't called and its message
        // doesn't appear.
        return tab.object().name() != "BtnDecomposition" || CheckRunes();
    };
    strip->SelectTab(tabs[ToInt(m_currentMenu)]);
    // The handler is added after the first selection and so doesn't hear of it; that is why
    // ShowTab is called by hand.
    strip->OnTabChanged.Add({this, &PanelPopupRuneShop::OnTabClicked});
    ShowTab();
}
void PanelPopupRuneShop::OnTabClicked(ZorvikButton& tab) {
    // The position in `tabs` is the value of TabMenu: "BtnCombine" is found at 1, which is
    // COMPOSE. Each button of the strip therefore needs its name in the table.
    const auto* const found = std::ranges::find(tabs, tab.object().name());
    m_currentMenu = TabMenu{static_cast<int>(found - std::begin(tabs))};
    ShowTab();
}
void PanelPopupRuneShop::ShowTab() const {
    for (std::size_t i = 0; i < std::size(pages); ++i)
        Util::SetObjectVisible(object().Find(pages[i]), static_cast<int>(i) == ToInt(m_currentMenu));
}
void PanelPopupRuneShop::OnChargeItemChanceInfoBtnClicked() { Util::ShowChargeItemChanceInfo(); }
