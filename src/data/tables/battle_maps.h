#pragma once

#include <vector>

#include "core/enums/battle.h"
#include "data/columns.h"

// A map and the level of its units.
struct BattleMap {
    Text name;  // the map's place name
    int id;
    Text mapTitle;    // the battle's title
    int mapType;      // kind of map, EnumData::BattleMapType
    int turn;         // the battle's turn limit
    int lvCorrect;    // added to the average level of the player's deck: the map's reference level
    int minLv;        // lower bound of the reference level (normal difficulty)
    int maxLv;        // upper bound of the reference level (normal difficulty)
    int lvCorrectH;   // hard difficulty's replacement for lvCorrect; -1: lvCorrect applies
    int minLvH;       // hard difficulty's lower bound; -1: minLv + 20
    int maxLvH;       // hard difficulty's upper bound; -1: maxLv + 20
    int lvClassicMy;  // classic difficulty: every unit of the player fights at this level
    int lvCorrectC;   // added to lvClassicMy; -1: lvCorrect applies
    int maxUnits;
    Text eventScript;  // file name of the battle's event script, with or without the ending ".xml"
    Text prefab;       // name of the map's background art
    int mapLoader;
    int weather;  // Weathers id: the map's climate
    int ignition;
    Text BGM;
    int kingdoms, year, month;
    int mainTile;  // the terrain tile that stands for the map
    COLUMNS(name, id, mapTitle, mapType, turn, lvCorrect, minLv, maxLv, lvCorrectH, minLvH, maxLvH,
            lvClassicMy, lvCorrectC, maxUnits, eventScript, prefab, mapLoader, weather, ignition, BGM,
            kingdoms, year, month, mainTile)
};

// A background of the story screen.
struct EventMap {
    Text name;
    int id;
    Text mapTitle;
    Text prefab;  // name of the background picture: the texture "TextureAtlas/EventMap/{0}" ({0} = prefab)
    int isFlip;   // 1 or more: the picture is shown mirrored left to right; 0: unmirrored
    int weather;
    COLUMNS(name, id, mapTitle, prefab, isFlip, weather)
};

// Passives that hold for everybody in a battle.
struct BattleRule {
    int id;
    int ruleTarget;   // the sides the rule applies to, EnumData::ForceType
    Ints passiveId;   // special action (passive) ids; each entry pairs by position with passiveVal
    Ints passiveVal;  // the value of the special action at the same position
    int isDisplay;
    Text desc;
    COLUMNS(id, ruleTarget, passiveId, passiveVal, isDisplay, desc)
};

// What holds in a battle mode; its id is the mode, EnumData::BattleMode.
struct GameModeRule {
    int id;
    int pRawDmg;          // per ten thousand: weight of attack minus defence in physical damage
    int sRawDmg;          // per ten thousand: the same for skill damage
    int randDmg;          // exclusive bound of the damage spread of attacks, skills and EP skills
    int multipleDmg;      // per ten thousand: final factor of the raw damage of attacks, skills and EP skills
    int multipleHeal;     // per ten thousand: final factor of the healing of a skill
    int multipleHPBase;   // per ten thousand: a hero's maximum-HP factor at level 1
    int multipleHPByLv;   // per ten thousand: the factor's growth with the level
    int toughFightRange;  // HP per cent under which a unit with the special action 2200011 fights harder
    int maxCost;          // most that the units of a deck may cost together; -1: by the player's level
    int canPause;         // 0: no pause
    int canContinue;      // 1: a battle can be left and continued
    int canGetExp;        // flag: 1 makes units earn experience in this mode
    int canTag;           // 1: listed among the rules
    int isItemOn;         // 0: no items
    int isUndoOn;         // flag: 1 offers the undo buttons (undo one action, undo one turn)
    int countUnit, countHoldUnit, countBanUnit, initUserSpellpt, maxUserSpellpt, turnUserSpellPt;
    Texts rulePrefab;                 // templates in "Prefabs/GUIPrefabs/Multiplay/Competition/"
    Ints blackListPassive;            // passive (special action) ids banned in this mode
    Ints fairTreasureEnhance;         // by tier grade: the enhancement of treasures in fair matches
    Ints fairTreasureEnhancePassive;  // same positions: the enhancement level of treasure passives
    Ints fairRune;                    // same positions: 1 lets runes take effect
    Ints fairRuneSet;                 // same positions: 1 lets rune sets take effect
    Ints fairRuneEnhance;             // same positions: the highest rune enhancement level that counts
    Texts fairDesc;                   // same positions: the description of the tier grade's fair rule
    COLUMNS(id, pRawDmg, sRawDmg, randDmg, multipleDmg, multipleHeal, multipleHPBase, multipleHPByLv,
            toughFightRange, maxCost, canPause, canContinue, canGetExp, canTag, isItemOn, isUndoOn, countUnit,
            countHoldUnit, countBanUnit, initUserSpellpt, maxUserSpellpt, turnUserSpellPt, rulePrefab,
            blackListPassive, fairTreasureEnhance, fairTreasureEnhancePassive, fairRune, fairRuneSet,
            fairRuneEnhance, fairDesc)
};

// A rule of a mode as it is told to the player.
struct GameModeRuleItem {
    Text name;  // the entry's title on the competition rule list
    int id;
    Text columnName;  // the GameModeRules column that the entry describes
    Text icon;  // name of the entry's icon texture, loaded from "TextureAtlas/GameModeRule/" plus the name
    Text desc;  // the entry's text; for value columns a format whose {0} receives the value
    COLUMNS(name, id, columnName, icon, desc)
};

// Equipment of a boss or elite of the thousand battle.
struct BossSetting {
    int id;  // the unit-info id by which the server's stage data names a boss or elite
    int type;
    int unitid;  // the unit (Units id) that the slot spawns and shows
    Ints weapon, armor, kit;
    COLUMNS(id, type, unitid, weapon, armor, kit)
};

// Places from which units join a battle.
struct SpawnerSet {
    int id;
    Ints unitId;  // GuildSiegeObjectByLVs ids, one per spawn index
    COLUMNS(id, unitId)
};

namespace PermanentDataUtil {

// Whether a passive is barred in a battle mode.
bool IsBlacklistPassive(int spAction, EnumData::BattleMode battleMode);
std::vector<int> GetBattleMapsByMode(EnumData::BattleMapType mapType);

}  // namespace PermanentDataUtil
