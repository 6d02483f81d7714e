// A price: a picture, an amount, and whether the player can pay it.
//
//     popup->SetPurchase("구매", {GoodsType::Gold, 1500});
#pragma once

#include "engine/drawing/texture.h"
#include "player/goods/goods.h"

struct Price {
    Price(EnumData::GoodsType goodsType, int amount);
    // A price in something that has only a picture in the icon atlas.
    Price(std::string_view iconName, int amount, bool canPay);
    static Price OfItem(int itemId, int amount);
    // Amounts that aren't compared with what the player has: Lacking shows what is missing, in red, Earned
    // what is gained.
    static Price Lacking(EnumData::GoodsType goodsType, int amount);
    static Price Earned(EnumData::GoodsType goodsType, int amount);

    engine::SpriteFrame icon;
    int amount = 0;
    bool canPay = true;
    std::optional<int> owned = {};  // what the player has of an item; goods always stand on the screen

    // Shows the amount, in red when the player can't pay it.
    void ShowAmount(engine::Object* label) const;
    void Show(engine::Object* icon, std::string_view labelPath = "Label") const;
    // Shows an item's price as "3 / 10", where nothing else tells how many the player has.
    void ShowWithOwned(engine::Object* icon, std::string_view labelPath = "Label") const;
};

namespace Util {

inline constexpr engine::Color payable{1, 1, 1}, lacking{1, 0.34f, 0.27f};

void SetAmount(engine::Object* label, std::int64_t amount, bool canPay);
void SetGoodsText(engine::Object* label, EnumData::GoodsType goodsType, int value);
void SetItemIconsText(engine::Object* label, int itemID, int value);

}  // namespace Util
