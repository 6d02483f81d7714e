/*
 * Shows the player's gold and silver, split into paid and free, together with the VIP points. Fill
 * is static and needs only an object with the right child paths, so it can also write the balances
 * into a panel other than this popup.
 */
#include "commerce/shop/popup_gain_vip_point.h"

#include "core/looks/prefabs_lib.h"
#include "core/texts/number_util.h"
#include "player/my_user_data.h"
#include "ui/construction.h"
#include "ui/widget_util.h"

COMPONENT(PopupGainVipPoint)

void PopupGainVipPoint::Show() {
    if (auto* const popup = Util::InstantiateOnUIRoot<PopupGainVipPoint>(PrefabsLib::gainVipPoint()))
        popup->ShowPanel();
}

void PopupGainVipPoint::Fill(const engine::Object& balance) {
    const UserInfo& player = *Mine().info;
    const std::pair<const char*, int> balances[] = {{"Gold/Cash", player.chargedGold},
                                                    {"Gold/Free", player.freeGold},
                                                    {"Silver/Cash", player.chargedSilver},
                                                    {"Silver/Free", player.freeSilver},
                                                    {"VIPPoint/Cash", player.vipPoint}};
    // A balance below zero is shown as 0.
    for (const auto& [path, amount] : balances)
        Util::SetUILabel(balance.Find(path), Util::Commify(std::max(amount, 0)));
}
