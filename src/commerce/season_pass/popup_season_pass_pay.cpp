/*
 * Sells the season pass in a popup and afterwards celebrates the levels it brought. The server is
 * asked which offer it sells both before the popup opens and again before the purchase starts, so
 * that the player pays for what was shown. Once a purchase has changed things, Refresh closes the
 * popup, loads the season data anew and compares the level before and after.
 */
#include "commerce/season_pass/popup_season_pass_pay.h"

#include "commerce/purchase/purchase_item.h"
#include "commerce/season_pass/season_pass.h"
#include "core/looks/prefabs_lib.h"
#include "core/outside_pages.h"
#include "core/texts/localization.h"
#include "data/tables/seasons.h"
#include "player/goods/user_season_passes.h"
#include "player/my_user_data.h"
#include "ui/celebrations/rank_up_effect.h"
#include "ui/construction.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"

COMPONENT(PopupSeasonPassPay)

void PopupSeasonPassPay::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnPurchaseButton", &PopupSeasonPassPay::OnPurchaseButton);
    type.Operation("OnShowTermsButton", &PopupSeasonPassPay::OnShowTermsButton);
}

// There is no popup yet that could run the routine, so HttpRequest does.
void PopupSeasonPassPay::Show(const SeasonPass* shown) { HttpRequest::instance().StartRoutine(Open(shown)); }

// The server names the one of its two offers that it sells now.
static const CashShopItemInfo* FindOffer(int cashShopId) {
    // An offer that hasn't been loaded is passed over, and an id of 0 matches none. The pointer
    // leads into the player's data, so Open copies the offer before it waits for anything again.
    for (const auto* const offer :
         {&Mine().userSeasonPasses->cashshopItemInfo, &Mine().userSeasonPasses->discountedCashshopItemInfo})
        if (*offer && cashShopId != 0 && (*offer)->id == cashShopId) return &**offer;
    return nullptr;
}

engine::Routine PopupSeasonPassPay::Open(const SeasonPass* shown) {
    const SeasonPass* const pass = SeasonPassUIUtil::FindRunningPass();
    // With no season running the sale is refused as too late; with another one than the player
    // looked at, as changed. A null `shown` accepts whichever runs.
    if (!pass || (shown && shown != pass)) {
        SeasonPassUIUtil::ShowErrorMessage(pass ? "changedPurchaseInfo" : "cannotPurchaseLastDay");
        co_return;
    }
    // FindOffer can only match offers that are loaded, so they are fetched first if the regular
    // one is missing.
    if (!Mine().userSeasonPasses->cashshopItemInfo && !co_await SeasonPassUIUtil::RequestInfo()) co_return;
    const Reply reply = co_await HttpRequest::SendAndWait("/seasonpass/getTicketInfo", {});
    if (!SeasonPassUIUtil::CheckResponse(reply)) co_return;
    const CashShopItemInfo* const offer = FindOffer(reply.packet().Get("cashshopId", 0));
    if (!offer) {
        SeasonPassUIUtil::ShowErrorMessage("invalid");
        co_return;
    }
    // Refresh finds the popup by this name, so the two have to stay the same.
    auto* const popup = Util::InstantiateOnUIRoot<PopupSeasonPassPay>(PrefabsLib::popupSeasonPassPay(),
                                                                      {.targetName = "Popup_SeasonPassPay"});
    if (!popup) co_return;
    popup->m_cashshopItemInfo = *offer;
    Util::SetUILabel(popup->object().Find("Desc1"), pass->desc);
    Util::SetUILabel(popup->object().Find("Desc2"), pass->warningDesc);
    Util::SetUILabel(popup->object().Find("Buy/Price"), {"{0}", offer->price});
    popup->ShowPanel();
}

// The popup may have been open for long, so the offer is checked again. If it holds offer 12 and
// the server now names 13, the popup closes, as its price is out of date. If the server names
// none, an error is shown and the popup stays.
engine::Routine PopupSeasonPassPay::Buy() {
    const Reply reply = co_await HttpRequest::SendAndWait("/seasonpass/getTicketInfo", {});
    if (!SeasonPassUIUtil::CheckResponse(reply)) co_return;
    if (const int offered = reply.packet().Get("cashshopId", 0); offered == m_cashshopItemInfo.id) {
        PurchaseItem(std::string(Localization::Get(m_cashshopItemInfo.name)), m_cashshopItemInfo.price,
                     m_cashshopItemInfo.productId);
    } else {
        SeasonPassUIUtil::ShowErrorMessage(offered == 0 ? "invalid" : "changedPurchaseInfo");
        if (offered != 0) ClosePanel();
    }
}
void PopupSeasonPassPay::OnShowTermsButton() { Util::ShowTerms(); }

// Does nothing unless the popup is open. Celebrate is static and run by HttpRequest, so it doesn't
// depend on the popup that has just been closed.
void PopupSeasonPassPay::Refresh() {
    engine::Object* const open = UIComponents::instance().Item("Popup_SeasonPassPay");
    auto* const popup = open ? open->Get<PopupSeasonPassPay>() : nullptr;
    if (!popup) return;
    popup->ClosePanel();
    HttpRequest::instance().StartRoutine(Celebrate());
}
engine::Routine PopupSeasonPassPay::Celebrate() {
    // Has to be read before RequestInfo renews the data: level 4 before and 9 after celebrates 5
    // levels. Without a gain, or if the request fails, there is neither effect nor event, so a
    // listener can't count on being told after a purchase.
    const int before = Mine().userSeasonPasses->GetCurrentLevel();
    if (!co_await SeasonPassUIUtil::RequestInfo()) co_return;
    const int levels = Mine().userSeasonPasses->GetCurrentLevel() - before;
    if (levels <= 0) co_return;
    RankUpEffect::ShowSeasonPassLevelUpEffect(levels);
    OnLevelsCelebrated.Raise();
}
