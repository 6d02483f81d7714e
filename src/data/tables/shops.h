#pragma once

#include "core/date_time.h"
#include "data/table.h"

// A product that is bought with money.
struct CashShop {
    int id;
    Text title;
    Text name;  // name of the content; empty: not shown
    int order;
    int type;          // EnumData::SubScriptionType
    int rankUpGiftID;  // RankUpGifts id
    int pType;
    int rType;  // EnumData::GoodsType that is shown with the name
    int scope;  // CashShopItemInfo::ScopeType
    Text atlas, texture;
    int saleRibbon;  // CashShopItemInfo::SaleRibbon
    int is1st, nextId, saleType;
    int saleCount;  // how often it can be bought
    int salePeriod;
    Text startDate;  // in the server's time; unreadable: the least date
    Text endDate;    // end of the sale in the server's time, inclusive
    Text currencyCode, serverPrice, redeem;
    Text price;  // price text when the store tells no price
    Text priceIos;
    int vipExp, country;
    int market;  // mask of stores, as country
    int type0, reward0;
    int boxId;  // SelectBoxes id
    int mailId;
    Ints ArenaPrice;
    Text desc;
    COLUMNS(id, title, name, order, type, rankUpGiftID, pType, rType, scope, atlas, texture, saleRibbon,
            is1st, nextId, saleType, saleCount, salePeriod, startDate, endDate, currencyCode, serverPrice,
            redeem, price, priceIos, vipExp, country, market, type0, reward0, boxId, mailId, ArenaPrice, desc)
};

// A product that is bought with goods. The server tells which are on sale.
struct GoodsShop {
    int id;
    Text title, name;
    int order, type;
    int tabInfo;  // 0: the goods tab; 1: the special tab
    int rankUpGiftID, pType, rType;
    Text atlas, texture;
    int saleRibbon, is1st, nextId, saleType, saleCount;
    Text startDate, endDate;
    int goodType;  // EnumData::GoodsType of its price
    int cost, country, type0, reward0, mailId;
    Text desc;
    int market;
    COLUMNS(id, title, name, order, type, tabInfo, rankUpGiftID, pType, rType, atlas, texture, saleRibbon,
            is1st, nextId, saleType, saleCount, startDate, endDate, goodType, cost, country, type0, reward0,
            mailId, desc, market)
};

// A box of the shop.
struct BoxShop {
    Text name;
    int id, country;
    int groupId;       // above 0: the row is the box of the VIP level in needVipLevel
    Text startDate;    // of the sale, inclusive; see PermanentDataUtil::IsOnTreasureBox
    Text endDate;      // end of the sale, inclusive
    int boxType;       // the box's contents are the ItemRatios rows of this type
    int tabInfo;       // 0: among the treasures
    int order;         // order in the shop; equal ones are sorted by id
    int needLordRank;  // lord level from which it is shown
    int needVipLevel;  // VIP level; boxes of a group are shown at exactly this one
    int boxOption;     // how it is bought, EnumData::TreasureBoxOption
    int bonusBoxType;
    Text perDesc;
    int detail;          // 1: its unique items can be looked at
    Ints openCount;      // how many boxes each way to buy gives
    Ints goodType;       // EnumData::GoodsType of the price of each; 0: only for tokens
    Ints cost;           // the price of each way to buy
    Ints needItemId;     // Items id of the tokens that can be paid instead; 0: none
    Ints needItemCount;  // how many tokens
    int coolTime;        // 0: it is never free
    Text icon;
    Text boxEffect;  // the box's look when it opens
    int alram;
    int bonusCount;  // above 0: every so many boxes give a bonus
    int mailId;      // Mails id whose reward is that bonus
    int canMergeMail;
    int boxId;           // the box that achievements count; below 1: this box
    int achievementCnt;  // how many boxes the achievements count; below 1: as many as are opened
    int getPlace;        // where to get tokens, EnumData::ShortCutType
    Text desc;           // told when there are too few tokens
    Text itemTypeIcon;
    COLUMNS(name, id, country, groupId, startDate, endDate, boxType, tabInfo, order, needLordRank,
            needVipLevel, boxOption, bonusBoxType, perDesc, detail, openCount, goodType, cost, needItemId,
            needItemCount, coolTime, icon, boxEffect, alram, bonusCount, mailId, canMergeMail, boxId,
            achievementCnt, getPlace, desc, itemTypeIcon)

    int recordId() const { return groupId > 0 ? groupId : id; }  // boxes of a group share the player's record
    bool IsForVip(int vipLevel) const { return groupId <= 0 || needVipLevel == vipLevel; }
};

// A tab of exchanges; its lists tell its slots.
struct ExchangeShop {
    int id;
    int slotType;  // EnumData::ExchangeShopSlotType; tabs go by it
    int country;
    Text Title;
    int openItemID;   // Items id that opens the shop to its owner, whatever the dates
    Text startDate;   // inclusive, in the game's zone as a box's
    Text endDate;     // exclusive
    int dateHidden;   // not 0: without a countdown
    int alarmRibbon;  // the text of the countdown: 1 change, 2 end
    Text icon;        // icon of the shop's tickets
    int tradeItemID;  // Items id of the shop's tickets
    int getPlace;
    int shortcutId1;  // Shortcuts id: where to get tickets
    int shortcutId2;  // Shortcuts id: a second way to get tickets
    Text desc;        // told when there are too few tickets
    int mailId;
    Ints itemId;     // Items id in each slot; below 1: goods
    Ints goodsType;  // EnumData::GoodsType in each slot
    Ints amount;     // how much one purchase gives
    Ints cost;       // the price in tickets
    Ints maxNum;     // most that are bought at once
    Ints storage;    // most that a player can buy; 0: any number
    COLUMNS(id, slotType, country, Title, openItemID, startDate, endDate, dateHidden, alarmRibbon, icon,
            tradeItemID, getPlace, shortcutId1, shortcutId2, desc, mailId, itemId, goodsType, amount, cost,
            maxNum, storage)
};

// An offer of the material store.
struct TicketShop {
    int id;
    int item;      // Items id sold
    int amount;    // pieces of item that one purchase gives
    int itemtype;  // Items id paid with (the ticket)
    int cost;      // of itemtype
    Text slot;
    int country;
    COLUMNS(id, item, amount, itemtype, cost, slot, country)
};

struct MarketShop {
    Text name;
    int id, lv;
    Text weekDay;
    Ints itemId, goodType, cost;
    COLUMNS(name, id, lv, weekDay, itemId, goodType, cost)
};

// An offer that a store may draw for one of its slots.
struct DrawnOffer {
    int id, item, lordLv, goodType, cost;
    Text weekDay;
    int minNum, maxNum, ratio;
    Text slot;
    int country;
    COLUMNS(id, item, lordLv, goodType, cost, weekDay, minNum, maxNum, ratio, slot, country)
};
struct TradeShop : DrawnOffer {};
struct VIPShop : DrawnOffer {};
struct HonorShop : DrawnOffer {};

struct SecretShop {
    int id, item, difficulty, lordLv, goodType, cost;
    Text weekDay;
    int minNum, maxNum, ratio;
    Text slot;
    int country;
    COLUMNS(id, item, difficulty, lordLv, goodType, cost, weekDay, minNum, maxNum, ratio, slot, country)
};

struct SecretPlan {
    Text name;
    int id, skillId, runArea, hp;
    Text desc;
    COLUMNS(name, id, skillId, runArea, hp, desc)
};

struct RecommendShop {
    int id, order, shopType, productID, saleRibbon, country;
    COLUMNS(id, order, shopType, productID, saleRibbon, country)
};

// A tab of the store.
struct ShopOrder {
    Text name;
    int id, country;
    COLUMNS(name, id, country)
};

// Bonuses for what is bought within a month.
struct PurchaseEvent {
    int id;
    Text title;      // the event popup's title
    Text desc;       // the event popup's subtitle
    Text startDate;  // start of the event, inclusive
    Text endDate;    // end of the event, exclusive
    Text currencyCode;
    int totalPrice, country;
    Texts slotName;     // the name of each bonus slot
    Ints itemId;        // Items id given as each slot's bonus
    Ints price;         // the amount that must have been spent for each slot
    Texts priceString;  // caption of each slot, in place of its price
    Ints cashShopID;    // CashShops
    COLUMNS(id, title, desc, startDate, endDate, currencyCode, totalPrice, country, slotName, itemId, price,
            priceString, cashShopID)
};

// Products that are offered one after the other.
struct LinkedGoods {
    int id;
    Text title;      // the linked-goods popup's title
    Text desc;       // the popup's subtitle
    Text startDate;  // start of the offer, inclusive
    Text endDate;    // end of the offer, exclusive
    int country;     // country mask
    int cycleCount;  // how often a player may start the chain again
    Ints shopType;
    Ints productID;  // the chain's products
    Ints saleCount;  // how often each product can be bought
    COLUMNS(id, title, desc, startDate, endDate, country, cycleCount, shopType, productID, saleCount)
};

// A box whose treasures the player can have changed before buying it.
struct SelectBox {
    Text name;
    int id, country, boxType, boxOption, bonusBoxType;
    Ints refreshcost;  // gold for each change, one after the other
    Text boxEffect;
    Text title, desc;
    COLUMNS(name, id, country, boxType, boxOption, bonusBoxType, refreshcost, boxEffect, title, desc)
};

namespace PermanentDataUtil {

// Whether the box is on sale; `now` is told in the game's zone (Util::GetGMTTime).
bool IsOnTreasureBox(DateTime now, const BoxShop* pdBoxShop);

}  // namespace PermanentDataUtil
