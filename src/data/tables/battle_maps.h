#pragma once

#include <vector>

#include "core/enums/battle.h"
#include "data/table.h"

// A map and the level of its units.
struct BattleMap {
    Text name;
    int id;
    Text mapTitle;
    int mapType;      // EnumData::BattleMapType
    int turn;         // turn limit
    int lvCorrect;    // levels added to the average of the player's deck
    int minLv;        // lowest reference level
    int maxLv;        // highest reference level
    int lvCorrectH;   // on hard difficulty; -1: lvCorrect
    int minLvH;       // on hard difficulty; -1: minLv + 20
    int maxLvH;       // on hard difficulty; -1: maxLv + 20
    int lvClassicMy;  // on classic difficulty the level of every unit of the player
    int lvCorrectC;   // added to lvClassicMy, which gives the reference level; -1: lvCorrect
    int maxUnits;
    Text eventScript;  // "Events/{0}"; it may end with ".xml"
    Text prefab;       // "TextureAtlas/BattleMap/{0}"
    int mapLoader;
    int weather;  // Weathers id
    int ignition;
    Text BGM;
    int kingdoms, year, month;
    int mainTile;  // Tiles id that stands for the map
    COLUMNS(name, id, mapTitle, mapType, turn, lvCorrect, minLv, maxLv, lvCorrectH, minLvH, maxLvH,
            lvClassicMy, lvCorrectC, maxUnits, eventScript, prefab, mapLoader, weather, ignition, BGM,
            kingdoms, year, month, mainTile)
};

// A background of the story screen.
struct EventMap {
    Text name;
    int id;
    Text mapTitle;
    Text prefab;  // "TextureAtlas/EventMap/{0}"
    int isFlip;   // above 0: mirrored
    int weather;
    COLUMNS(name, id, mapTitle, prefab, isFlip, weather)
};

// Passives that hold for whole sides of a battle.
struct BattleRule {
    int id;
    int ruleTarget;   // EnumData::ForceType
    Ints passiveId;   // Passives ids
    Ints passiveVal;  // value of each
    int isDisplay;
    Text desc;
    COLUMNS(id, ruleTarget, passiveId, passiveVal, isDisplay, desc)
};

// The rules of a battle mode; the id is the mode, EnumData::BattleMode.
struct GameModeRule {
    int id;
    int pRawDmg;          // per ten thousand: weight of attack minus defence in physical damage
    int sRawDmg;          // per ten thousand: weight of attack minus defence in skill damage
    int randDmg;          // damage varies by less than this
    int multipleDmg;      // of 10000
    int multipleHeal;     // of 10000
    int multipleHPBase;   // per ten thousand: factor of the heroes' maximum HP at level 1
    int multipleHPByLv;   // per ten thousand: what that factor gains up to level 99
    int toughFightRange;  // per cent of HP under which units with passive 2200011 fight harder
    int maxCost;          // most that the units of a deck may cost together; -1: by the player's level
    int canPause;         // 0: no pause
    int canContinue;      // 1: a battle can be left and continued
    int canGetExp;        // 1: units gain experience
    int canTag;           // 1: listed among the rules
    int isItemOn;         // 0: no items
    int isUndoOn;         // 1: actions and turns can be taken back
    int countUnit, countHoldUnit, countBanUnit, initUserSpellpt, maxUserSpellpt, turnUserSpellPt;
    Texts rulePrefab;                 // templates in "Prefabs/GUIPrefabs/Multiplay/Competition/"
    Ints blackListPassive;            // Passives ids that are barred
    Ints fairTreasureEnhance;         // fair matches, by tier grade from 1: level of treasures
    Ints fairTreasureEnhancePassive;  // fair matches: level of the treasures' passives
    Ints fairRune;                    // fair matches: 1: runes take effect
    Ints fairRuneSet;                 // fair matches: 1: sets of runes take effect
    Ints fairRuneEnhance;             // fair matches: highest level of runes that counts
    Texts fairDesc;                   // fair matches: what players are told
    COLUMNS(id, pRawDmg, sRawDmg, randDmg, multipleDmg, multipleHeal, multipleHPBase, multipleHPByLv,
            toughFightRange, maxCost, canPause, canContinue, canGetExp, canTag, isItemOn, isUndoOn, countUnit,
            countHoldUnit, countBanUnit, initUserSpellpt, maxUserSpellpt, turnUserSpellPt, rulePrefab,
            blackListPassive, fairTreasureEnhance, fairTreasureEnhancePassive, fairRune, fairRuneSet,
            fairRuneEnhance, fairDesc)
};

// A rule of a mode as it is told to the player.
struct GameModeRuleItem {
    Text name;
    int id;
    Text columnName;  // the column of GameModeRule that it tells of
    Text icon;        // "TextureAtlas/GameModeRule/{0}"
    Text desc;        // may have a place {0} for the value
    COLUMNS(name, id, columnName, icon, desc)
};

namespace PermanentDataUtil {

// Whether the battle's mode bars a passive.
bool IsBlacklistPassive(int spAction);
std::vector<int> GetBattleMapsByMode(EnumData::BattleMapType mapType);

}  // namespace PermanentDataUtil
