/*
 * Holds what the shop popups share: the information buttons, the VIP display, the grid of offers
 * and the check of the store. Describe makes the button handlers known by name, and OnStarted
 * chooses the buttons by country and ties the VIP display to the player's data. ShowOffers picks a
 * large or a small cell by the number of offers and hands them to the grid. CheckStore is a
 * routine that warns the player when the store isn't ready.
 */
#include "commerce/shop/panel_popup_base_shop.h"

#include "commerce/purchase/zorvik_iab_manager.h"
#include "commerce/shop/panel_vip_lv_reward.h"
#include "commerce/shop/popup_gain_vip_point.h"
#include "core/build.h"
#include "core/outside_pages.h"
#include "core/texts/localization.h"
#include "data/tables/lords.h"
#include "data/tables/missions.h"
#include "player/missions/user_achievements.h"
#include "player/my_user_data.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/widget_util.h"

using EnumData::CountryCode;

void PanelPopupBaseShop::Describe(engine::ComponentClass& type) {
    // This Describe hides the base popup's, so the base has to be called by name for its part to
    // be registered, too.
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnVipBtnClicked", &PanelPopupBaseShop::OnVipBtnClicked);
    type.Operation("OnHistoryBtnClicked", &PanelPopupBaseShop::OnHistoryBtnClicked);
    type.Operation("OnSpcCommActBtnClicked", &PanelPopupBaseShop::OnSpcCommActBtnClicked);
    type.Operation("OnSettlementActBtnClicked", &PanelPopupBaseShop::OnSettlementActBtnClicked);
    type.Operation("OnTreasureProbabilityBtnClicked", &PanelPopupBaseShop::OnTreasureProbabilityBtnClicked);
    type.Operation("OnChargeItemChanceInfoBtnClicked", &PanelPopupBaseShop::OnChargeItemChanceInfoBtnClicked);
}

void PanelPopupBaseShop::OnVipBtnClicked() { PanelVipLvReward::Show(); }
void PanelPopupBaseShop::OnHistoryBtnClicked() { PopupGainVipPoint::Show(); }
void PanelPopupBaseShop::OnSpcCommActBtnClicked() { Util::ShowSpcCommTransAct(); }
void PanelPopupBaseShop::OnSettlementActBtnClicked() { Util::ShowSettlementAct(); }
void PanelPopupBaseShop::OnTreasureProbabilityBtnClicked() { Util::ShowTreasureProbability(); }
void PanelPopupBaseShop::OnChargeItemChanceInfoBtnClicked() { Util::ShowChargeItemChanceInfo(); }

void PanelPopupBaseShop::OnStarted() {
    const bool isJapan = Util::IsValidCountryCode(CountryCode::JPN),
               isKorea = Util::IsValidCountryCode(CountryCode::KOR);
    // These three are for Japan and Btn_06 is for Korea; in other countries all four are hidden.
    for (const char* const button : {"Info/Buttons/Btn_03", "Info/Buttons/Btn_04", "Info/Buttons/Btn_05"})
        Util::SetObjectVisible(object().Find(button), isJapan);
    Util::SetObjectVisible(object().Find("Info/Buttons/Btn_06"), isKorea);
    Mine().info->deserializeCallback.Add({this, [this] { UpdateVipButton(); }});
    // The callback runs only when the player's data is next read in, so the first display has to
    // be filled here.
    UpdateVipButton();
    UpdateVipBtnNewTag();
}

void PanelPopupBaseShop::ShowOffers(std::vector<ShopOffer> offers) const {
    Util::SetObjectVisible(object().Find("Empty"), offers.empty());
    auto* const grid = object().GetInChildren<UIReuseGrid>();
    if (!grid) return;
    // A single row of offers is shown large. A row that isn't full ends in a picture of the market.
    const bool areFew = std::ssize(offers) <= grid->columns;
    // With 4 columns, up to 3 offers are large with the market beside them, and 4 are large
    // without it. From 5 to 7 they are small with the corner shown, and from 8 on neither picture
    // is.
    Util::SetObjectVisible(object().Find("LongList/Market"), std::ssize(offers) < grid->columns);
    Util::SetObjectVisible(object().Find("LongList/Corner"),
                           !areFew && std::ssize(offers) < 2 * grid->columns);
    const std::string cell =
        areFew ? "Prefabs/CashShop/CashShopBigItem" : "Prefabs/CashShop/CashShopGridItem";
    // The exchange sets the new template and gives back the old one. The cells are dropped only if
    // the two differ, so lists of the same kind go on using them. The height has to change along
    // with the template, as a large cell is twice as high, 448 against 224.
    if (std::exchange(grid->cellTemplate, cell) != cell) {
        grid->DropCells();
        grid->cellSize.y = areFew ? 448 : 224;
    }
    grid->ChangeItem(std::move(offers));
}

void PanelPopupBaseShop::ScrollToTop() const {
    if (auto* const grid = object().GetInChildren<UIReuseGrid>()) grid->SetPostion(0);
}

void PanelPopupBaseShop::UpdateVipButton() const {
    const UserInfo& player = *Mine().info;
    Util::SetUILabel(object().Find("Info/VIP/Lv"), {"VIP {0}", player.vipLevel()});
    Util::SetUILabel(object().Find("Info/VIP/GaugeBar/Value"), player.vipGaugeText());
    Util::SetUIGauge(object().Find("Info/VIP/GaugeBar/Sprite"), player.vipGaugeFillAmount());
}

void PanelPopupBaseShop::UpdateVipBtnNewTag() const {
    const MyUserData& mine = Mine();
    const bool waits = std::ranges::any_of(Rows<Vip>(), [&](const Vip& vip) {
        const Achievement* const row = Rows<Achievement>()[vip.achievementID];
        const auto& held = (*mine.achievements)[vip.achievementID];
        // An achievement without a row has no country to check and passes that test. `held` is
        // tested before it is dereferenced. At VIP level 3 the rows up to 3 can raise the tag, and
        // that of level 4 can't.
        return (!row || Util::OpenedContentByCountryCode(row->country)) && held &&
               mine.info->vipLevel() >= vip.id && !held->IsCleared();
    });
    Util::SetObjectVisible(object().Find("Info/newtag"), waits);
}

engine::Routine PanelPopupBaseShop::CheckStore() {
    const ZorvikIABManager& store = ZorvikIABManager::instance();
    // A store that is set up but has no product details yet counts as not ready.
    if (store.isInitialized() && store.HasSkuDetails()) co_return;
    const engine::Ref notice = PanelPopup1BtnConfirm::ShowUrgentPopup(
        "안내",
        {"결제 모듈 초기화가 정상적으로 진행되지 않아, 결제가 진행되지 않을 수 있습니다.\n{0}",
         Localization::Get(store.initErrMsg())},
        {});
    // Waits until the notice is gone, so a caller that awaits this routine goes on only after the
    // player has closed it. The store isn't set up again here. If no notice could be made, the
    // wait ends at once.
    co_await engine::Until([notice] { return !notice; });
}
