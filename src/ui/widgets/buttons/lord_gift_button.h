// Offers a package that pays out as the player's level rises. When a package has paid out everything, the
// next of its chain replaces it.
#pragma once

#include <set>

#include "engine/objects/callback.h"
#include "engine/objects/object.h"
#include "player/goods/cash_shop_item_info.h"

class Reply;
struct RankUpGift;

class LordGiftButton : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    // Asks the server for the package's state. The callback is told whether the player has bought the
    // package.
    void Refresh(engine::Callback<void(bool)> callback);
    void SetGotReward(int rankupGiftIndex);  // called by the popup in which the reward is taken
    // Shows the button if there is a package to show.
    void Toggle(bool isOn) const;

    void OnStarted() override;

private:
    void Offer(int rankupGiftId);
    void OfferNext();
    void Withdraw();
    void TakeAnswer(const Reply& reply);
    bool IsForLevel() const;  // false when the player's level is too high for a new offer
    void UpdateUI();
    void SetShown(bool isShown) const;
    void ShowRankupGift();

    int m_rankupGiftId = 0;  // the current package, first that of the template; 0: none
    int m_cashshopId = 0;
    CashShopItemInfo m_product;
    bool m_isKnown = false;  // the server has told whether the package is on sale
    bool m_isPurchased = false;
    std::set<int> m_taken;  // places of rewards that were taken
};
