/*
 * Shows the player's VIP level with the benefits of the levels, and the payment balance, as two
 * pages of one popup. Show creates the popup on the UI root and opens it. OnStarted fills both
 * pages and then connects the tabs, so that changing tabs only switches which page is visible. The
 * list of levels comes from the Vip table and is drawn by a reusable cell for each level.
 */
#include "commerce/shop/cash_shop_popup.h"

#include "commerce/shop/panel_vip_lv_reward.h"
#include "commerce/shop/popup_gain_vip_point.h"
#include "core/looks/prefabs_lib.h"
#include "core/texts/number_util.h"
#include "data/tables/lords.h"
#include "player/my_user_data.h"
#include "ui/construction.h"
#include "ui/ui_reuse_grid.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"

COMPONENT(CashShopPopup)

namespace {

struct VipLevel {
    int level = 0;
    std::string benefits;
};

}  // namespace

class VipLvDesc : public UIReuseScrollViewCell<VipLevel> {
public:
    static void Describe(engine::ComponentClass&) {}
    void UpdateData(const VipLevel& vip) override {
        Util::SetUILabel(object().Find("Lv"), {"{0}LV 혜택", vip.level});
        Util::SetUILabel(object().Find("explain"), {"{0}", vip.benefits});
    }
};

COMPONENT(VipLvDesc)

void CashShopPopup::Show() {
    if (auto* const popup = Util::InstantiateOnUIRoot<CashShopPopup>(PrefabsLib::cashShopPopup(),
                                                                     {.targetName = "CashShopPopup"}))
        popup->ShowPanel();
}

void CashShopPopup::OnStarted() {
    FillVipLevelPanel();
    if (const engine::Object* const balance = object().Find("Payment")) PopupGainVipPoint::Fill(*balance);
    auto* const tabs = object().GetInChildren<ZorvikTabButtons>();
    if (!tabs) return;
    // Added before the first tab is selected, so that a change raised by that selection already
    // sets which page is visible.
    tabs->OnTabChanged.Add({this, &CashShopPopup::OnTabChanged});
    tabs->SelectTab("BtnVIPLv");
}
void CashShopPopup::OnTabChanged(ZorvikButton& button) {
    // Any button but "BtnPayment" leads to the VIP page.
    const bool isBalance = button.object().name() == "BtnPayment";
    Util::SetObjectVisible(object().Find("VIPLv"), !isBalance);
    Util::SetObjectVisible(object().Find("Payment"), isBalance);
}

void CashShopPopup::FillVipLevelPanel() {
    const UserInfo& player = *Mine().info;
    const auto& vips = Rows<Vip>();
    const Vip* const own = vips[player.vipLevel()];
    const engine::Object* const panel = object().Find("VIPLv");
    if (!own || !panel) return;
    // If the row holds 100 and a sum of 50 and the player has 70 points, 100 + 50 - 70 = 80 are
    // still needed. A `needVipPoint` of -1 gives no further step to count towards, so the sum is
    // shown as it is.
    const int needed =
        own->needVipPoint == -1 ? own->vipPointSum : own->needVipPoint + own->vipPointSum - player.vipPoint;
    Util::SetUILabel(panel->Find("Lv"), {"VIP LV {0}", player.vipLevel()});
    Util::SetUILabel(panel->Find("CurPoint"), Util::Commify(player.vipPoint));
    Util::SetUILabel(panel->Find("NeedPoint"), Util::Commify(needed));
    Util::SetUILabel(panel->Find("GaugeBar/Text"), player.vipGaugeText());
    Util::SetUIGauge(panel->Find("GaugeBar/Sprite"), player.vipGaugeFillAmount());

    auto benefits = GetVipBenefits();
    std::vector<VipLevel> levels;
    for (const Vip& vip : vips)
        if (vip.id != 0) levels.push_back({vip.id, std::move(benefits[vip.id])});
    if (auto* const grid = panel->GetInChildren<UIReuseGrid>(true)) grid->ChangeItem(std::move(levels));
}
