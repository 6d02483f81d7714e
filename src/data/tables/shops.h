#pragma once

#include "core/date_time.h"
#include "data/columns.h"

// A product that is bought with money.
struct CashShop {
    int id;
    Text title;  // product title: the confirmation popup's title and the select box's item name
    Text name;   // content text shown beside the reward goods icon in the confirmation popup
    int order;
    int type;          // delivery kind, EnumData::SubScriptionType
    int rankUpGiftID;  // for RankUpGift rows: the rank-up gift row (table RankUpGifts) the product sells
    int pType;
    int rType;  // goods type (EnumData::GoodsType) whose icon is shown with name in the confirmation popup
    int scope;  // product scope, CashShopItemInfo.ScopeType
    Text atlas;
    Text texture;    // shop icon texture of the product in the confirmation popup
    int saleRibbon;  // ribbon of the confirmation popup, CashShopItemInfo.SaleRibbon
    int is1st, nextId, saleType;
    int saleCount;  // purchase limit: the confirmation popup shows "{0}/{1} 구매가능"
    int salePeriod;
    Text startDate;  // beginning of a select box's offer, a date-time text in server time
    Text endDate;    // end of a select box's offer (inclusive), same form
    Text currencyCode, serverPrice, redeem;
    Text price;  // price text shown for a select box when the store reports no price of its own
    Text priceIos;
    int vipExp, country;
    int market;  // store mask (lord gifts)
    int type0, reward0;
    int boxId;  // for LobbyEvent rows: the select box (table SelectBoxes) the product sells; 0 means none
    int mailId;
    Ints ArenaPrice;
    Text desc;
    COLUMNS(id, title, name, order, type, rankUpGiftID, pType, rType, scope, atlas, texture, saleRibbon,
            is1st, nextId, saleType, saleCount, salePeriod, startDate, endDate, currencyCode, serverPrice,
            redeem, price, priceIos, vipExp, country, market, type0, reward0, boxId, mailId, ArenaPrice, desc)
};

struct GoodsShop {
    int id;
    Text title;  // the product's name in the purchase confirmation
    Text name;
    int order, type;
    int tabInfo;  // cash-shop tab of the product, as PanelPopupBaseShop.TabMenu uses it: 0, the goods tab
    int rankUpGiftID, pType, rType;
    Text atlas, texture;
    int saleRibbon, is1st, nextId, saleType, saleCount;
    Text startDate, endDate;
    int goodType;  // goods type paid, EnumData::GoodsType
    int cost;      // amount of goodType paid for one purchase
    int country, type0, reward0, mailId;
    Text desc;
    int market;
    COLUMNS(id, title, name, order, type, tabInfo, rankUpGiftID, pType, rType, atlas, texture, saleRibbon,
            is1st, nextId, saleType, saleCount, startDate, endDate, goodType, cost, country, type0, reward0,
            mailId, desc, market)
};

// A box of the shop.
struct BoxShop {
    Text name;  // box name, a localisation key shown on the grid item, in purchase and result popups
    int id, country;
    int groupId;       // above 0: the row is one VIP variant of a box group
    Text startDate;    // beginning of the sale period, a date-time text (game-zone time)
    Text endDate;      // end of the sale period
    int boxType;       // contents: the ItemRatios rows with the same boxType
    int tabInfo;       // shop tab: 0 puts the box on the treasure tab
    int order;         // grid order: ascending order, ties by ascending id
    int needLordRank;  // lowest player level at which the box is shown
    int needVipLevel;  // VIP level of the variant
    int boxOption;     // purchase form, EnumData::TreasureBoxOption
    int bonusBoxType;
    Text perDesc;        // tooltip description of the box
    int detail;          // 1 shows an information button that lists the unique items obtainable from the box
    Ints openCount;      // per purchase option: the number of boxes one purchase opens
    Ints goodType;       // per purchase option: the goods type paid, EnumData::GoodsType
    Ints cost;           // per purchase option: the amount of goodType paid per purchase
    Ints needItemId;     // per purchase option: the token item (table Items) that can be paid instead
    Ints needItemCount;  // per purchase option: the number of tokens paid per purchase
    int coolTime;        // above 0: the box also has a free opening that comes back
    Text icon;           // shop icon texture name of the box (box shop grid and cash shop grid)
    Text boxEffect;      // name of the box model shown in the opening scenes
    int alram;
    int bonusCount;  // mileage target: above 0 shows a gauge of the player's mileage on this box
    int mailId;      // mail row (table Mails) whose reward names the mileage bonus
    int canMergeMail;
    int boxId;           // box id credited to the box-opening achievements that name a box
    int achievementCnt;  // how many openings one purchase counts as for achievements and missions
    int getPlace;        // shortcut (EnumData::ShortCutType) offered when the player lacks tokens
    Text desc;           // text of the token-shortage popup
    Text itemTypeIcon;   // type icon texture shown on the box's cash shop grid item
    COLUMNS(name, id, country, groupId, startDate, endDate, boxType, tabInfo, order, needLordRank,
            needVipLevel, boxOption, bonusBoxType, perDesc, detail, openCount, goodType, cost, needItemId,
            needItemCount, coolTime, icon, boxEffect, alram, bonusCount, mailId, canMergeMail, boxId,
            achievementCnt, getPlace, desc, itemTypeIcon)
};

// A tab of exchanges; its lists tell its slots.
struct ExchangeShop {
    int id;
    int slotType;  // shop kind, EnumData::ExchangeShopSlotType: NONE 0 (never shown), SPECIAL 1, EVENT 2
    int country;
    Text Title;       // tab label
    int openItemID;   // when it names an item: open while the player holds it, whatever the dates
    Text startDate;   // beginning of the shop's period (inclusive), a date-time text (game-zone time)
    Text endDate;     // end of the period (exclusive); also the target of the shop's countdown
    int dateHidden;   // non-zero hides the countdown
    int alarmRibbon;  // caption of the countdown: 1 change, 2 end
    Text icon;        // icon of the ticket item, shown with the ticket count and on the prices
    int tradeItemID;  // the ticket item (table Items) that pays for every slot of the shop
    int getPlace;
    int shortcutId1;  // first shortcut (table Shortcuts) offered when the player lacks tickets
    int shortcutId2;  // second shortcut of that popup, offered only together with the first
    Text desc;        // text of the ticket-shortage popup "수량 부족"
    int mailId;
    Ints itemId;     // per slot: the item bought (table Items); 0 or less means the slot sells goods instead
    Ints goodsType;  // per slot: the goods type bought (EnumData::GoodsType) when itemId is 0 or less
    Ints amount;     // per slot: the quantity received per purchase
    Ints cost;       // per slot: the number of tickets per purchase
    Ints maxNum;     // per slot: the largest count one purchase may buy
    Ints storage;    // per slot: the stock per player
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
    int cost;      // price of one purchase in pieces of itemtype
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

struct TradeShop {
    int id, item, lordLv, goodType, cost;
    Text weekDay;
    int minNum, maxNum, ratio;
    Text slot;
    int country;
    COLUMNS(id, item, lordLv, goodType, cost, weekDay, minNum, maxNum, ratio, slot, country)
};

struct VIPShop {
    int id, item, lordLv, goodType, cost;
    Text weekDay;
    int minNum, maxNum, ratio;
    Text slot;
    int country;
    COLUMNS(id, item, lordLv, goodType, cost, weekDay, minNum, maxNum, ratio, slot, country)
};

struct HonorShop {
    int id;
    int item;      // item offered
    int lordLv;    // lord level
    int goodType;  // goods type paid
    int cost;      // price
    Text weekDay;  // week days
    int minNum;    // smallest number
    int maxNum;    // largest number
    int ratio;
    Text slot;
    int country;
    COLUMNS(id, item, lordLv, goodType, cost, weekDay, minNum, maxNum, ratio, slot, country)
};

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
    Text startDate;  // beginning of the event, a date and time as text
    Text endDate;    // end of the event, likewise; the event runs while start ≤ now < end
    Text currencyCode;
    int totalPrice, country;
    Texts slotName;     // the name of each bonus slot
    Ints itemId;        // Items id given as each slot's bonus
    Ints price;         // cumulative purchase amount that earns each slot's bonus
    Texts priceString;  // what the caption of each slot says instead of its price
    Ints cashShopID;    // ids of the cash-shop products that the event's popup offers, in display order
    COLUMNS(id, title, desc, startDate, endDate, currencyCode, totalPrice, country, slotName, itemId, price,
            priceString, cashShopID)
};

// Products that are offered one after the other.
struct LinkedGoods {
    int id;
    Text title;      // the linked-goods popup's title
    Text desc;       // the popup's subtitle
    Text startDate;  // beginning of the sale, a date and time as text
    Text endDate;    // end of the sale, likewise; the popup counts the remaining time down to it
    int country;     // country mask
    int cycleCount;  // how many times the player may reset the chain (set all its purchase counts back)
    Ints shopType;
    Ints productID;  // the chain's products
    Ints saleCount;  // how many times the product of step k may be bought, entry k for entry k of productID
    COLUMNS(id, title, desc, startDate, endDate, country, cycleCount, shopType, productID, saleCount)
};

// A box whose treasures the player can have changed before buying it.
struct SelectBox {
    Text name;
    int id, country, boxType, boxOption, bonusBoxType;
    Ints refreshcost;  // gold (EnumData::GoodsType 5) cost of each refresh
    Text boxEffect;    // name of the box's look on the box-opening screen
    Text title, desc;
    COLUMNS(name, id, country, boxType, boxOption, bonusBoxType, refreshcost, boxEffect, title, desc)
};

namespace PermanentDataUtil {

// Whether the box is on sale; `now` is told in the game's zone (Util::GetGMTTime).
bool IsOnTreasureBox(DateTime now, const BoxShop* pdBoxShop);

}  // namespace PermanentDataUtil
