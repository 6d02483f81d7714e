/*
 * Shows the settlement notice first and starts the purchase only when it is answered with Success;
 * other answers go to Util::SettlementFailed. The routine takes its texts by value, since it runs
 * on after PurchaseItem has returned.
 */
#include "commerce/purchase/purchase_item.h"

#include "commerce/purchase/zorvik_iab_manager.h"
#include "net/plugin_manager.h"
#include "ui/application_popups.h"

using EnumData::QBErrorCode;

static engine::Routine BuyItem(std::string name, std::string price, std::string productId) {
    const QBErrorCode answer = co_await PluginManager::ShowSettlementFund(name, price, productId);
    if (answer == QBErrorCode::Success)
        ZorvikIABManager::instance().StartPurchaseItem(productId);
    else
        Util::SettlementFailed(answer);
}

void PurchaseItem(std::string name, std::string price, std::string productId) {
    ZorvikIABManager::instance().StartRoutine(
        BuyItem(std::move(name), std::move(price), std::move(productId)));
}
