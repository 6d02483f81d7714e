#pragma once

#include <vector>

#include "data/columns.h"

// A hero or another fighter.
struct Unit {
    int id;
    Text name;
    Text name2;         // the unit's alias
    int heroId;         // Heros id; 0: none
    Text battlePrefab;  // name of the unit's battle sprite set
    Text bColorR;       // colour text: the dye colour of the red channel of the battle sprite's dye mask
    Text bColorG;       // as bColorR, for the green channel of the battle sprite
    Text bColorB;       // as bColorR, for the blue channel of the battle sprite
    Text eventPrefab;   // name of the unit's sprite set on event (story) maps
    Text eColorR;       // as bColorR, for the red channel of the event-map sprite
    Text eColorG;       // as bColorR, for the green channel of the event-map sprite
    Text eColorB;       // as bColorR, for the blue channel of the event-map sprite
    int faction, deckType;
    int jobType;  // JobTypes id
    int level;
    int str;  // base value; so are the next four
    int cha, wis, dex, luck, statSum;
    int hp;  // base maximum HP
    int mp;  // base maximum MP
    int ep;  // maximum EP of a unit whose resource is EP, taken unchanged
    int gold, silver, honor;
    int grade;     // grade of the unit, higher is better
    int cost;      // base consumption cost of the unit (its cost when deployed in a deck)
    int lordFood;  // food per period that the unit costs in office
    int mayorFood;
    int foodLooting;    // food the unit plunders from a food storage building
    int silverLooting;  // as foodLooting, for the silver of a silver storage building
    int weapon;         // Items id, for units that the client makes itself
    int armor;          // as weapon, for the armour
    int kit;            // as weapon, for the accessory; the accessory is always given at item level 1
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
    int shadowSize;    // scale of the unit's shadow on event maps, in percent of the shadow sprite's size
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
    Text criticalMsg;  // what the hero calls out at a critical hit; empty: a line of the CharType
    Text defeatMsg;    // what the hero says when defeated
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
    Texts criticalMsg;  // what heroes without a line of their own call out at critical hits
    int criticalRate, autoRebirth, deathcounter;
    COLUMNS(name, id, criticalMsg, criticalRate, autoRebirth, deathcounter)
};

// Another look of a hero.
struct Skin {
    Text name;
    int id;
    int face;           // face id of the portrait shown for a unit wearing the skin
    Text battlePrefab;  // name of the battle sprite set of a unit wearing the skin
    int unitId;         // the unit (hero) the skin belongs to, a Units id
    COLUMNS(name, id, face, battlePrefab, unitId)
};

// What a hero needs for a promotion, condition by condition.
struct UnitJobLv {
    int id;
    int unitId;  // the unit promoted, a Units id
    int jobLv;   // the job level that the promotion reaches
    Ints type;   // the kind of each condition, 1 to 5
    Ints rank;
    Ints typeTree;   // scope of a kind-2 condition
    Ints treeId1;    // the tree (a UnitTrees id) of a kind-2 condition of scope 2
    Ints num1;       // generals required by a kind-2 condition
    Ints typeUp;     // scope of a kind-3 condition
    Ints treeId2;    // the tree of a kind-3 condition of scope 2
    Ints unitId2;    // the unit of a kind-3 condition of scope 1
    Ints equipLv;    // the reinforce level that a kind-3 condition requires
    Ints num2;       // generals required by a kind-3 condition of scope 2 or 3
    Ints typeLv;     // scope of a kind-4 condition
    Ints treeId3;    // the tree of a kind-4 condition of scope 2
    Ints unitId3;    // the unit of a kind-4 condition of scope 1
    Ints lv;         // the unit level that a kind-4 condition requires
    Ints num3;       // generals required by a kind-4 condition of scope 2 or 3
    Ints typejobLv;  // scope of a kind-5 condition
    Ints treeId4;    // the tree of a kind-5 condition of scope 2
    Ints unitId4;    // the unit of a kind-5 condition of scope 1
    Ints jobLv4;     // the job level (promotion grade) that a kind-5 condition requires
    Ints num4;       // generals required by a kind-5 condition of scope 2 or 3
    Ints itemId;
    Ints num5;  // the lord rank (the player's account level) that a kind-1 condition requires
    COLUMNS(id, unitId, jobLv, type, rank, typeTree, treeId1, num1, typeUp, treeId2, unitId2, equipLv, num2,
            typeLv, treeId3, unitId3, lv, num3, typejobLv, treeId4, unitId4, jobLv4, num4, itemId, num5)
};

// Heroes that are recruited along a tree.
struct UnitTree {
    Text name;
    int id;
    int country;  // country mask
    int unlock;   // nonzero: the tree is shown as a tab of the tree screen under its name
    int state;    // States id: free to unlock once the player has conquered it
    Ints flag;    // SaveFlags ids; condition i wants the player's flag to equal value[i]
    Ints value;   // the required flag values, parallel to flag
    Texts desc;   // localization key of the text that describes condition i, parallel to flag
    int silver;
    int gold;  // price in gold
    int honor;
    Text ticketIcon;  // name of the icon of the tree's recruit ticket
    COLUMNS(name, id, country, unlock, state, flag, value, desc, silver, gold, honor, ticketIcon)
};

struct UnitTreeNode {
    Text name;
    int id;
    int setId;  // the tree (a UnitTrees id) that the node belongs to
    int tier;   // the tier (row) of the node in the tree's layout
    int slot;   // the position of the node within its tier, from 1
    int getId;  // the unit (a Units id) that the node recruits
    int jobLv;  // the job level at which the node's unit joins
    int andOr;  // 1: open when all parent nodes are, else when one is
    Ints unit;  // the parent node ids (the lines of the tree are drawn from each parent to this node)
    int loadFlag, getVal, saveFlag, setVal;
    int gold;           // price in gold (goods type 5) of unlocking and recruiting the node in one step
    int honor;          // unlock price in goods type 6 (Stamp)
    int silver;         // recruit price in silver (goods type 14, Silver)
    int steleId;        // item (an Items id) paid to unlock the node when honor is below 1
    int steleAmount;    // amount of that item
    int soulId;         // item (an Items id) paid to recruit the unit when silver is below 1
    int soulAmount;     // amount of that item
    int ticketID;       // recruit ticket item (an Items id) that unlocks and recruits the node in one step
    int goldBonusItem;  // item (an Items id) given in addition when the node is bought with gold
    int itemCount;  // amount of that bonus item; above 0, buying with gold first shows a notice of the bonus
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
const UnitJobLv* GetUnitJobLevel(int unitId, int jobLevel);  // what it takes; none for the first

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
