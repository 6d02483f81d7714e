// Where tickets of events are exchanged: a tab for each shop that is open now.
#pragma once

#include "commerce/store/store_screen.h"

class ZorvikButton;

class PanelExchangeStore : public StoreScreen {
public:
    static void Show();

    // The shops that are open to the player, in the order of their tabs.
    static std::vector<const ExchangeShop*> GetActivateShopList();
    static bool InProgressEvent();
    static int CountNewShops();  // shops that have opened since the player last looked

    void OnStarted() override;
    void OnDisabled() override;

private:
    struct History {
        int shopId = 0, slot = 0, count = 0;
    };
    void TakeHistories(const JsonObject& packet);
    int BoughtOf(int shopId, int slot) const;
    engine::Routine AskForHistories();
    engine::Routine Trade(StoreItem entry, int count) override;
    engine::Routine TellMissing(const ExchangeShop& shop, int cost);

    void OnTick();
    void OnTabChanged(ZorvikButton& button);
    void ShowTabs();
    void UpdateItemList();
    void ShowTime() const;

    std::vector<const ExchangeShop*> m_shops;
    const ExchangeShop* m_current = nullptr;
    std::map<std::uint64_t, History> m_histories;  // the keys are the records' serials
};
