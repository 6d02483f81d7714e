// Offers a package that pays out as the player's level rises. When all of one has been paid, the next of its
// chain takes its place.
#pragma once

#include <set>

#include "engine/objects/callback.h"
#include "engine/objects/object.h"
#include "player/goods/cash_shop_item_info.h"

struct RankUpGift;

class LordGiftButton : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    // Asks the server again; the callback is told whether the player has bought it.
    void Refresh(engine::Callback<void(bool)> callback);
    void SetGotReward(int rankupGiftIndex);  // from the popup in which it is taken
    // Shows it when there is something to show.
    void Toggle(bool isOn) const;

    void OnStarted() override;

private:
    void Offer(int rankupGiftId);
    void OfferNext();
    void Withdraw();
    engine::Routine AskServer(engine::Callback<void(bool)> callback);
    bool IsForLevel() const;  // players beyond it aren't offered it any more
    void UpdateUI();
    void SetShown(bool isShown) const;
    void ShowRankupGift();

    int m_rankupGiftId = 0;  // the first of the chain in the template; 0: there is none
    int m_cashshopId = 0;
    CashShopItemInfo m_product;
    bool m_isKnown = false;  // the server has told of its sale
    bool m_isPurchased = false;
    std::set<int> m_taken;  // places of its rewards
};
