#pragma once

#include <span>
#include <vector>

#include "data/columns.h"

// Equipment, treasures, consumables and everything else that is kept in the inventory.
struct Item {
    Text name;
    int id;
    int tier;      // tier of equipment and treasures, higher is better
    int slot;      // kind of item, EnumData::ItemSlotType
    int itemType;  // finer kind, EnumData::ItemType
    int boxType;   // for the ticket items of itemType 74 (TICKET_SPEC_TIER_ITEM) and 135 (TICKET_RAND_UNIQUE)
    int price;     // price in silver
    int gold;
    int tresureType;  // EnumData::TreasureType
    int enhanceType;  // enhancement class of a treasure (slot 4 to 6), EnumData::EnhanceType
    int unitLv;       // lowest unit level at which a unit may equip the item
    int itemEffect;   // effect of a consumable, EnumData::ItemEffect, read together with effectValue
    int effectValue;  // size of the effect; its unit depends on itemEffect and itemType
    int maxValue;     // most pieces of the item that one line of a shop basket takes; below 1: 99
    int typeValue;    // for subscription items (slot 20): the days that one use adds to the subscription
    int payType;      // for subscription items: the subscription kind, EnumData::SubScriptionType
    Ints passive;     // Passives ids: the special actions that the item gives the unit that wears it
    Ints passiveVal;  // value of each passive: entry k belongs to entry k of passive, one entry per passive
    int skillId;      // Skills id that the item casts when used in battle
    int skillVal;
    int unitId;  // Units id of the hero to whom the item belongs
    Text atlas;  // folder of the item's large picture
    Text icon;   // name of the item's picture: the icon sprite "TextureAtlas/Items/{0}" with {0} = icon
    int atk;     // attack that the item adds at item level 1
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
    int targetType;  // whom a battle item may target
    int targetArea;  // ExpandPassiveItems id
    int effectArea;
    int canUseThousandBattle;  // 1: the item may be used in the thousand battle
    int canUseWorldBoss;       // 1: the item may be used in world boss battles
    int skinId;                // for skins (slot 17): Skins id that the item stands for
    int stickerId;             // for emoticons (itemType 106, EMOTICON): StickerSets id that the item unlocks
    int country;
    Text desc;
    COLUMNS(name, id, tier, slot, itemType, boxType, price, gold, tresureType, enhanceType, unitLv,
            itemEffect, effectValue, maxValue, typeValue, payType, passive, passiveVal, skillId, skillVal,
            unitId, atlas, icon, atk, atkUp, def, defUp, inte, inteUp, agi, agiUp, mor, morUp, hp, hpUp, mp,
            mpUp, maxLv, targetType, targetArea, effectArea, canUseThousandBattle, canUseWorldBoss, skinId,
            stickerId, country, desc)
};

// What can come out of a box, and how likely.
struct ItemRatio {
    int id;
    int boxType;       // the box that the row belongs to
    int itemId;        // Items id that the row yields
    int treasureType;  // for a class row: the tresureType (in Items) of its items; 0: any
    int tier;          // for a class row: the tier (in Items) of its items; 0: any
    int slot;          // for a class row: the slot (in Items) of its items; 0: any
    Ints itemType;
    int runeType;  // kind of rune that a rune row yields
    int runeTier;  // tier of the rune that a rune row yields
    int runeAttribute, goodsType, goodsValue;
    int itemCount;  // pieces that the row gives
    int itemRatio;  // the row's weight in the box's draw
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
    int showInLocker;  // not 0: the row takes part in the inventory's list and in its gain-info button
    int shortcutId1;   // Shortcuts id: where the gain-info button leads
    int shortcutId2;   // id of a second Shortcuts row
    int popupButton;   // label of the inventory's gain-info button, EnumData::ShortcutButtonType
    Text popupDesc;    // the description in the goods tooltip and in the popup that uses a subscription item
    COLUMNS(id, itemId, itemtype, quickFlag, quick1, quickDetail1, quickText1, quick2, quickDetail2,
            quickText2, goodsType, showInLocker, shortcutId1, shortcutId2, popupButton, popupDesc)
};

// The recipe of an item.
struct Mix {
    int id;
    int price;  // silver (goods type Silver) that crafting one piece costs; n pieces cost n × price
    int gold;
    int isUse;   // not 0: the recipe may be used
    Ints mixId;  // Items ids used as materials, in display order
    Ints cnt;    // pieces of each material needed per crafted piece: entry k belongs to entry k of mixId
    COLUMNS(id, price, gold, isUse, mixId, cnt)
};

// What the 0 of a class of items in a box stands for.
enum class BoxClassZero { any, none };

namespace PermanentDataUtil {

// What can come out of some boxes, each item once, as far as it is open in this country. A row of a box names
// an item or a class of items.
std::vector<const Item*> GetBoxItems(std::span<const int> boxTypes, BoxClassZero zero = BoxClassZero::any);

// The first of a tier and an itemType; none without one.
const Item* GetItemWithTier(int tier, int itemType);

}  // namespace PermanentDataUtil
