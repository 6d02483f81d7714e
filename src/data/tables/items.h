#pragma once

#include <span>
#include <vector>

#include "data/table.h"

// Equipment, treasures, consumables and everything else that is kept in the inventory.
struct Item {
    Text name;
    int id;
    int tier;
    int slot;      // kind of item, EnumData::ItemSlotType
    int itemType;  // finer kind, EnumData::ItemType
    int boxType;   // for tickets: the box whose treasures they can bring
    int price;     // price in silver
    int gold;
    int tresureType;  // EnumData::TreasureType
    int enhanceType;  // EnumData::EnhanceType, of treasures
    int unitLv;       // the level that a hero needs to wear the item
    int itemEffect;   // effect of a consumable, EnumData::ItemEffect, read together with effectValue
    int effectValue;  // how strong the effect is; itemEffect and itemType say in what
    int maxValue;     // most pieces in a shop's basket; 0: 99
    int typeValue;    // for subscriptions: how many days they last
    int payType;      // for subscription items: the subscription kind, EnumData::SubScriptionType
    Ints passive;     // Passives ids that the item gives to its wearer
    Ints passiveVal;  // value of each passive
    int skillId;      // Skills id of the skill that using the item casts
    int skillVal;
    int unitId;  // Units id of the only hero for whom the item is
    Text atlas;  // folder of the item's large picture
    Text icon;
    int atk;     // attack at item level 1
    int atkUp;   // attack added per item level above 1
    int def;     // defence at item level 1
    int defUp;   // defence added per level above 1
    int inte;    // intelligence at item level 1
    int inteUp;  // intelligence added per level above 1
    int agi;     // agility at item level 1
    int agiUp;   // agility added per level above 1
    int mor;     // morale at item level 1
    int morUp;   // morale added per level above 1
    int hp, hpUp, mp, mpUp;
    int maxLv;       // highest level of the item
    int targetType;  // the possible targets of a battle item
    int targetArea;  // ExpandPassiveItems id
    int effectArea;
    int canUseThousandBattle;
    int canUseWorldBoss;
    int skinId;     // for skins (slot 17): Skins id that the item stands for
    int stickerId;  // for emoticons (itemType 106, EMOTICON): StickerSets id that the item unlocks
    int country;
    Text desc;
    COLUMNS(name, id, tier, slot, itemType, boxType, price, gold, tresureType, enhanceType, unitLv,
            itemEffect, effectValue, maxValue, typeValue, payType, passive, passiveVal, skillId, skillVal,
            unitId, atlas, icon, atk, atkUp, def, defUp, inte, inteUp, agi, agiUp, mor, morUp, hp, hpUp, mp,
            mpUp, maxLv, targetType, targetArea, effectArea, canUseThousandBattle, canUseWorldBoss, skinId,
            stickerId, country, desc)
};

// A possible content of a box, with its chance.
struct ItemRatio {
    int id;
    int boxType;       // the box that the row belongs to
    int itemId;        // Items id that the row yields
    int treasureType;  // 0: whichever
    int tier;          // 0: whichever
    int slot;          // 0: whichever
    Ints itemType;
    int runeType;
    int runeTier;
    int runeAttribute, goodsType, goodsValue;
    int itemCount;  // pieces that the row gives
    int itemRatio;  // weight
    int cardTier, replaceitemId, replaceitemCount, country;
    COLUMNS(id, boxType, itemId, treasureType, tier, slot, itemType, runeType, runeTier, runeAttribute,
            goodsType, goodsValue, itemCount, itemRatio, cardTier, replaceitemId, replaceitemCount, country)
};

// Where the player is led to get more of an item.
struct ItemLocker {
    int id;
    int itemId;     // Items id
    int itemtype;   // EnumData::ItemType
    int quickFlag;  // buttons of the goods tooltip, EnumData::QuickFlag
    int quick1, quickDetail1;
    Text quickText1;
    int quick2, quickDetail2;
    Text quickText2;
    int goodsType;     // EnumData::GoodsType
    int showInLocker;  // 0: the inventory leaves it out
    int shortcutId1;   // Shortcuts id: where the gain-info button leads
    int shortcutId2;   // id of a second Shortcuts row
    int popupButton;   // EnumData::ShortcutButtonType
    Text popupDesc;
    COLUMNS(id, itemId, itemtype, quickFlag, quick1, quickDetail1, quickText1, quick2, quickDetail2,
            quickText2, goodsType, showInLocker, shortcutId1, shortcutId2, popupButton, popupDesc)
};

// The recipe of an item.
struct Mix {
    int id;
    int price;  // silver for crafting one piece
    int gold;
    int isUse;   // not 0: the recipe may be used
    Ints mixId;  // Items ids used as materials, in display order
    Ints cnt;    // how much of each material
    COLUMNS(id, price, gold, isUse, mixId, cnt)
};

// The meaning of 0 in a class of items in a box.
enum class BoxClassZero { any, none };

namespace PermanentDataUtil {

// Possible contents of some boxes, each item once, as far as it is open in this country. A row of a box names
// an item or a class of items.
std::vector<const Item*> GetBoxItems(std::span<const int> boxTypes, BoxClassZero zero = BoxClassZero::any);

// The first item of a tier and an itemType; none without one.
const Item* GetItemWithTier(int tier, int itemType);

}  // namespace PermanentDataUtil
