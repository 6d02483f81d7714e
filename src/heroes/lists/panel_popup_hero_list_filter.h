// Where the player chooses what to see of a list of heroes.
#pragma once

#include "heroes/lists/hero_list_filter.h"
#include "ui/zorvik_ui_modal_popup.h"

class PanelPopupHeroListFilter : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    // Not shown yet; none without its template.
    static PanelPopupHeroListFilter* Create(HeroListFilter::Mode mode);

    engine::Callback<void(const HeroListFilter&)> onClickConfirm;  // it is stored by then
    engine::Callback<void()> onCancel;

    void OnTappingOutSide() override { OnClickCancel(); }

private:
    using Category = HeroListFilter::Category;

    void ShowPanelImpl() override;
    void AddGroup(engine::Object& contents, Category category);
    void OnClickButton(Category category, int value);
    void ShowChoice();
    void OnClickConfirm();
    void OnClickCancel();

    struct Button {
        Category category;
        int value;
        engine::Ref<engine::Object> object;
    };
    std::vector<Button> m_buttons;
    HeroListFilter::Mode m_mode = HeroListFilter::Mode::BattleDeck;
    HeroListFilter m_filter;
};
