// The season pass of each month: experience from missions brings levels, which carry rewards. A bought pass
// has a second row of rewards.
#pragma once

#include "player/goods/cash_shop_item_info.h"
#include "player/records.h"

struct SeasonPass;

struct UserSeasonPass {
    std::uint64_t srl = 0, uid = 0;
    std::string yyyymm;  // the pass's month
    int exp = 0;
    int normalLevel = 0, eliteLevel = 0;  // the levels up to which the rewards were taken
    bool purchased = false;

    void Read(const JsonObject& json) {
        json.Read("srl", srl);
        json.Read("user_id", uid);
        json.Read("yyyymm", yyyymm);
        json.Read("exp", exp);
        json.Read("normal_level", normalLevel);
        json.Read("elite_level", eliteLevel);
        purchased = json.Get("purchased", int{purchased}) != 0;
    }
};

class UserSeasonPasses : public Records<UserSeasonPass> {
public:
    UserSeasonPasses() : Records("userSeasonPasses") {}
    void Deserialize(const JsonObject& myData);

    // The current month by the server's clock. GetCurrentSeasonPass has none until the server has told of
    // that month.
    static std::string GetCurrentYYYYMM();
    const Pointer& GetCurrentSeasonPass() const { return First(&UserSeasonPass::yyyymm, GetCurrentYYYYMM()); }
    int GetCurrentLevel() const;
    static const SeasonPass* GetSeasonPassPd(const std::string& yyyymm);

    // ---- The shop's offer, which is in "packet" of the reply to "/seasonpass/getInfo"

    void DeserializeCashshopInfo(const JsonObject& packet);
    engine::Event<> deserializeCashShopInfoCallback;
    std::optional<CashShopItemInfo> cashshopItemInfo, discountedCashshopItemInfo;
    // The pass that was bought counts for its own month only.
    bool cashshopItemPurchased() const { return m_purchasedMonth == GetCurrentYYYYMM(); }
    int purchaseLastDay = 0;  // the pass is on sale until so many days before the month ends

private:
    std::string m_purchasedMonth;  // the month whose pass the player has; empty for none
};
