/*
 * Sells protection for gold and works out when a kind can be bought again. The routine asks the
 * player, checks the gold, sends the request and reads the receipt into the shared record of
 * purchase times. CashShopProtectInfo joins that record with the table row to tell the time left.
 */
#include "commerce/shop/protect_offers.h"

#include "data/tables/towns.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "net/server_time.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/stock_messages.h"

using EnumData::GoodsType;

void ProtectPurchasedInfo::Read(const JsonObject& protectReceipt) {
    for (const Protect& row : Rows<Protect>())
        protectReceipt.Read(std::to_string(row.id), m_purchasedTimes[row.id]);
}
DateTime ProtectPurchasedInfo::operator[](int protectId) const {
    const auto found = m_purchasedTimes.find(protectId);
    return found == m_purchasedTimes.end() ? DateTime::MaxValue : found->second;
}

CashShopProtectInfo::CashShopProtectInfo(int protectId, const ProtectPurchasedInfo& purchased)
    : row(Rows<Protect>()[protectId]) {
    // The largest date stands for an unknown kind; taken over, it would put the pause far in the
    // future, so purchasedTime keeps its smallest date.
    const DateTime told = purchased[protectId];
    if (told != DateTime::MaxValue) purchasedTime = told;
}

TimeSpan CashShopProtectInfo::repurchaseLeftTime() const {
    // With a pause of 8 hours, a purchase at 10:00 leaves 3 hours at 15:00. At 18:00 the rest is
    // zero, which canPurchaseNow still refuses.
    return purchasedTime - ServerTime::Now() + TimeSpan::FromHours(row ? row->coolTime : 0);
}
bool CashShopProtectInfo::canPurchaseNow() const { return row && repurchaseLeftTime() < TimeSpan(); }

static engine::Routine BuyProtection(const Protect& kind, std::shared_ptr<ProtectPurchasedInfo> purchased) {
    const engine::Ref popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) co_return;
    popup->SetTitle("구매");
    popup->SetLabel2({"{0}를 구매합니다.", kind.title});
    popup->SetPurchase("구매", {GoodsType::Gold, kind.gold});
    popup->SetCancel("취소");
    popup->ShowPanel();
    if (!co_await WaitForYes(popup) || !PanelPopupNeedGold::CheckGold(kind.gold)) co_return;
    const Reply reply =
        co_await HttpRequest::SendAndWait("/user/prolongProtectTime", {{"protectID", kind.id}});
    if (reply.wasDropped()) co_return;
    if (reply.success()) {
        purchased->Read(reply.packet().Object("protectReceipt"));
        PluginManager::TrackCommodity(GoodsType::Gold, "보호모드 구매", kind.gold, true);
    }
    PanelPopupCenterText::Show(reply.success() ? "구매에 성공하였습니다." : "구매에 실패하였습니다.", 1);
}

void PopupBuyProtects::Show(const Protect& kind, std::shared_ptr<ProtectPurchasedInfo> purchased) {
    // The routine holds `kind` by reference across its waits, so the row must outlive it; the
    // shared pointer keeps the record alive.
    HttpRequest::instance().StartRoutine(BuyProtection(kind, std::move(purchased)));
}
