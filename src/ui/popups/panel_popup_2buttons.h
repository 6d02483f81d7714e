// The popup that asks most of the game's questions. Its buttons read "확인", "예" and "아니오" unless they
// are given a text.
#pragma once

#include "core/date_time.h"
#include "core/looks/prefabs_lib.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_base.h"

class PanelPopup2Buttons : public PanelPopupBase {
public:
    static void Describe(engine::ComponentClass& type);
    // Creates a popup from the stock template, which is not shown yet; none without the template.
    template <std::derived_from<PanelPopup2Buttons> T = PanelPopup2Buttons>
    static T* CreateInstance() {
        engine::Object* const object = Util::InstantiateOnUIRoot(PrefabsLib::m_common_goods_popupBtn2());
        return object ? object->Add<T>() : nullptr;
    }

    PopupEvent OnYes{PopupAnswer::yes}, OnPurchase{PopupAnswer::yes};
    // A tap beside the popup or the back key counts as cancel, or as confirm when OnCancel has no handlers.
    PopupEvent OnCancel{PopupAnswer::cancel}, OnConfirm{PopupAnswer::confirm};

    // SetYes, SetPurchase, SetTicketBtn, SetCancel and SetConfirm show their button in the lower row. A
    // button keeps its text when the new one is empty.
    void SetYes(LocalizedText text) { Offer("2btn", "btn_yes", "btn_cancel", std::move(text)); }
    void SetPurchase(LocalizedText text, const Price& price);
    void UpdatePurchase(const Price& price);
    void SetEnablePurchaseBtn(bool enable);
    void SetTicketBtn(int count);  // a yes button that is paid with tickets
    void SetCancel(LocalizedText text);
    void SetConfirm(LocalizedText text) { Offer("1btn", "btn", {}, std::move(text)); }
    // Shows the yes and cancel buttons in each other's places.
    void SetYesReverse(LocalizedText text) {
        Offer("2btn_Reverse", "btn_yes", "btn_cancel", std::move(text));
    }
    void ClickYes() { Press(OnYes); }

    void SetTicket(int count);  // shows tickets in place of the text
    void SetGuild(const std::string& guildName, std::shared_ptr<engine::Texture> mark, int guildWarRank);

    // Lets the player choose a quantity. Each piece costs that much; the button's price turns red above the
    // limit.
    void SetSlider(QuantitySlider::Range range, int each, int limit, LocalizedText text);
    // Lets the player choose a quantity whose price the caller calculates.
    void SetSlider(QuantitySlider::Range range, EnumData::GoodsType goodsType,
                   engine::Callback<int(int)> costOf, LocalizedText text);
    engine::Event<int> OnSlider;

    // Shows the time that is left, and closes the popup when it is over.
    void SetRemainedTime(DateTime expireTime, LocalizedText body,
                         std::string_view timeTextFormat = "{0} 남음");

    // Shows a field to type a name into, which holds this one at first.
    void SetNationName(std::string_view nationName);
    engine::Event<const std::string&> OnNationNameChange, OnNationNameSubmit;

    // Offers 1, 2, 3 or 5 more turns for gold.
    void SetTurn(int cost1, int cost2, int cost3, int cost5);
    engine::Event<int> OnAddTurnChangeSelection;

    void OnTappingOutSide() override { Press(OnCancel.IsEmpty() ? OnConfirm : OnCancel); }

private:
    // Shows the row with these two buttons, and gives the first of them.
    engine::Object* Offer(std::string_view row, std::string_view button, std::string_view other,
                          LocalizedText text);
    void ClickPurchase() { Press(OnPurchase); }
    void ClickCancel() { Press(OnCancel); }
    void ClickConfirm() { Press(OnConfirm); }

    void ShowRemainedTime();
    void OnTick();

    void OnInputChange();
    void OnInputSubmit();

    void OnAddTurnSelected();
    void SelectTurn(std::size_t option);

    DateTime m_expireTime;
    std::string m_remainTimeTextFormat;
    std::array<int, 4> m_turnCosts{};
};
