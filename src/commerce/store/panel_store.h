// The stores of the realm, one behind each tab, and the guild's own.
#pragma once

#include "commerce/store/store_lists.h"
#include "commerce/store/store_screen.h"

class ZorvikButton;

class PanelStore : public StoreScreen {
public:
    using ShopMode = EnumData::ShopMode;

    static void Describe(engine::ComponentClass& type);
    static void Show(ShopMode mode);

    void OnStarted() override;
    void OnUpdate() override;
    void OnDisabled() override;

private:
    engine::Routine Trade(StoreItem entry, int count) override;
    engine::Routine Buy(StoreItem entry, int count);
    engine::Routine BuyFromGuild(StoreItem entry, int count);
    engine::Routine Sell(StoreItem entry, int count);
    void Refresh();
    engine::Routine AskToRefresh();

    void OpenStore(ShopMode mode);
    void ShowTabs();
    engine::Routine Fetch();
    void OnTabChanged(ZorvikButton& button);
    void OnFilterChanged(ZorvikButton& button);
    void OnGuildError(const std::string& error, bool& isTold);
    void SetDirty() { m_isDirty = true; }
    void UpdateItemList();
    void ShowBottomInfo() const;
    void OnTick();

    ShopMode m_mode = ShopMode::NUM;
    EnumData::ItemFilterType m_filter = EnumData::ItemFilterType::NONE;
    bool m_isDirty = false;                    // the list is made anew once a frame, however much comes
    std::map<ShopMode, DateTime> m_nextFetch;  // each store rests for a while after it was asked
};
