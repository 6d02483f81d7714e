#pragma once

#include <vector>

#include "data/table.h"

// A hero or another fighter.
struct Unit {
    int id;
    Text name;
    Text name2;  // the unit's alias
    int heroId;  // Heros id; 0: none
    Text battlePrefab;
    Text bColorR;      // the colour that replaces red in the picture
    Text bColorG;      // the colour that replaces green in the picture
    Text bColorB;      // the colour that replaces blue in the picture
    Text eventPrefab;  // template of the unit's figure in stories
    Text eColorR;
    Text eColorG;
    Text eColorB;
    int faction, deckType;
    int jobType;  // JobTypes id
    int level;
    int str;  // base value; so are the next four
    int cha, wis, dex, luck, statSum;
    int hp;  // base maximum HP
    int mp;  // base maximum MP
    int ep;  // base maximum EP, for units that fight with EP
    int gold, silver, honor;
    int grade;     // grade of the unit, higher is better
    int cost;      // cost in a deck
    int lordFood;  // food for the hero's upkeep as lord
    int mayorFood;
    int foodLooting;    // the unit's share in the food that attackers plunder
    int silverLooting;  // the unit's share in the silver that attackers plunder
    int weapon;         // Items id, for units that the client makes itself
    int armor;          // as weapon, for the armour
    int kit;            // Items id of the kit, which is always at level 1
    int weaponT, armorT, kitT;
    int priority;     // above 0: the unit is a general
    Ints passive;     // Passives ids: the unit's own special actions
    Ints passiveVal;  // value of each
    int dialogSnd;    // SoundGroups id: the unit's dialogue voices
    int selectSE;     // SoundGroups id: when the unit is selected
    int groggySE;
    int retreatSE;   // SoundGroups id: when it is defeated
    int criticalSE;  // SoundGroups id: at its critical attack
    int unitTreeSE;
    int shadowSize;    // size of the shadow in percent
    int lordSkill;     // LordEffects id
    int mayorSkill;    // MayorEffects id
    int arenaSynergy;  // ArenaSynergies id
    COLUMNS(id, name, name2, heroId, battlePrefab, bColorR, bColorG, bColorB, eventPrefab, eColorR, eColorG,
            eColorB, faction, deckType, jobType, level, str, cha, wis, dex, luck, statSum, hp, mp, ep, gold,
            silver, honor, grade, cost, lordFood, mayorFood, foodLooting, silverLooting, weapon, armor, kit,
            weaponT, armorT, kitT, priority, passive, passiveVal, dialogSnd, selectSE, groggySE, retreatSE,
            criticalSE, unitTreeSE, shadowSize, lordSkill, mayorSkill, arenaSynergy)
};

// The person behind a unit.
struct Hero {
    int id;
    int faceId;    // Faces id
    int charType;  // CharTypes id
    int state;
    int kingdom;  // EnumData::Kingdoms
    int birth, death;
    Text criticalMsg;  // the hero's line at a critical hit; empty: a line of the CharType
    Text defeatMsg;    // the hero's last words
    int gender;
    int prefab;   // 1 to 3: has that special tag
    int voice;    // 1: has the voice tag
    int modmain;  // 1: has the second mod tag
    int modsub;   // 1: has the first mod tag, unless it has the second
    int passive;  // 1: has the passive tag
    int relation, canDesc;
    Text desc;
    COLUMNS(id, faceId, charType, state, kingdom, birth, death, criticalMsg, defeatMsg, gender, prefab, voice,
            modmain, modsub, passive, relation, canDesc, desc)
};

struct Face {
    Text name;
    int id;
    Texts face;  // "TextureAtlas/Face/{0}" by type of face: face.Nearest(type)
    COLUMNS(name, id, face)
};

// A character, told by what it calls out.
struct CharType {
    Text name;
    int id;
    Texts criticalMsg;  // lines at critical hits, for heroes without a line of their own
    int criticalRate, autoRebirth, deathcounter;
    COLUMNS(name, id, criticalMsg, criticalRate, autoRebirth, deathcounter)
};

// Another look of a hero.
struct Skin {
    Text name;
    int id;
    int face;  // Faces
    Text battlePrefab;
    int unitId;  // Units
    COLUMNS(name, id, face, battlePrefab, unitId)
};

// The conditions of a hero's promotion.
struct UnitJobLv {
    int id;
    int unitId;  // the unit promoted, a Units id
    int jobLv;   // the job level that the promotion reaches
    Ints type;   // 1 to 5: which of the lists below count
    Ints rank;
    Ints typeTree;  // scope of a kind-2 condition
    Ints treeId1;   // UnitTrees
    Ints num1;      // generals required by a kind-2 condition
    Ints typeUp;    // scope of a kind-3 condition
    Ints treeId2;   // UnitTrees
    Ints unitId2;   // Units
    Ints equipLv;
    Ints num2;     // generals required by a kind-3 condition
    Ints typeLv;   // scope of a kind-4 condition
    Ints treeId3;  // UnitTrees
    Ints unitId3;  // Units
    Ints lv;
    Ints num3;       // generals required by a kind-4 condition
    Ints typejobLv;  // scope of a kind-5 condition
    Ints treeId4;    // UnitTrees
    Ints unitId4;    // Units
    Ints jobLv4;
    Ints num4;  // generals required by a kind-5 condition
    Ints itemId;
    Ints num5;  // lord level that the condition requires
    COLUMNS(id, unitId, jobLv, type, rank, typeTree, treeId1, num1, typeUp, treeId2, unitId2, equipLv, num2,
            typeLv, treeId3, unitId3, lv, num3, typejobLv, treeId4, unitId4, jobLv4, num4, itemId, num5)
};

// Heroes that are recruited along a tree.
struct UnitTree {
    Text name;
    int id;
    int country;  // country mask
    int unlock;
    int state;   // States id: free to unlock once the player has conquered it
    Ints flag;   // SaveFlags ids; condition i wants the player's flag to equal value[i]
    Ints value;  // the required flag values, parallel to flag
    Texts desc;  // text for each condition in flag
    int silver;
    int gold;  // price in gold
    int honor;
    Text ticketIcon;
    COLUMNS(name, id, country, unlock, state, flag, value, desc, silver, gold, honor, ticketIcon)
};

struct UnitTreeNode {
    Text name;
    int id;
    int setId;  // UnitTrees id of the lineage
    int tier;   // row on the lineage's board
    int slot;   // place in the row, from 1
    int getId;  // Units id of the hero
    int jobLv;
    int andOr;  // 1: open when all parent nodes are, else when one is
    Ints unit;  // UnitTreeNodes ids of the nodes before this one
    int loadFlag, getVal, saveFlag, setVal;
    int gold;   // gold for unlocking and recruiting at once
    int honor;  // unlock price in goods type 6 (Stamp)
    int silver;
    int steleId;        // Items: the price without honor
    int steleAmount;    // amount of that item
    int soulId;         // Items: the price without silver
    int soulAmount;     // amount of that item
    int ticketID;       // Items id of a ticket that pays for unlocking and recruiting
    int goldBonusItem;  // Items id of a gift for players who pay with gold
    int itemCount;      // how many of goldBonusItem are given
    COLUMNS(name, id, setId, tier, slot, getId, jobLv, andOr, unit, loadFlag, getVal, saveFlag, setVal, gold,
            honor, silver, steleId, steleAmount, soulId, soulAmount, ticketID, goldBonusItem, itemCount)
};

struct StartRandomUnit {
    int id;
    int unitTreeNodeID;  // a unit tree node (UnitTreeNodes id)
    int ratio;
    COLUMNS(id, unitTreeNodeID, ratio)
};

namespace Util {

// The first node of the lineages that gives a unit, and its lineage; 0 for none.
int GetUnitTreeNodeId(int unitId);
int GetUnitTreeId(int unitId);
// The units of a lineage, those of the highest tier first.
std::vector<int> GetUnitTreeUnitOrderByTierDesc(int unitTreeId);
// what the promotion takes; none for the first job level
const UnitJobLv* GetUnitJobLevel(int unitId, int jobLevel);

}  // namespace Util

namespace PermanentDataUtil {

// Items that give a skin, as far as they are open in this country: that of one skin (0 without one), all of
// them, and those of one unit.
int GetSkinItemID(int skinId);
std::vector<int> GetSkinItemIDs();
std::vector<int> GetUnitSkins(int unitID);

// Faces ids, 0 for none. The skin counts only when it is one of the unit's.
int GetFaceIdFromUnitId(int unitId);
int GetFaceIdFromSkinId(int unitIdForCheck, int skinId);
int GetFaceIdFromSkinItemId(int unitIdForCheck, int skinItemId);
// The skin's face, or else the unit's own.
int GetFaceIdFromUnitIdAndSkinId(int unitId, int skinId);
int GetFaceIdFromUnitIdAndSkinItemId(int unitId, int skinItemId);

}  // namespace PermanentDataUtil
