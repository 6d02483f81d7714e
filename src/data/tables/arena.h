#pragma once

#include <span>
#include <vector>

#include "core/enums/modes.h"
#include "data/columns.h"

// One battle of an arena run, found by its level.
struct ArenaLevel {
    Text name;
    int id;
    int level;   // the level's number within a run, counted from 1
    int isLast;  // flag: this is the run's last level
    int nextId;
    int isBoss;          // flag: boss level; shows a boss marker on the level in the run's stage list
    int unitLevel;       // the level at which every unit fights in this arena level
    int rewardClear;     // id in the Rewards table: the level's clear reward
    int rewardPerfect;   // Rewards id that replaces rewardClear when all missions of the run were met
    Ints rewardMission;  // ids in the Rewards table, one per mission of the level's stage
    int refreshType;     // EnumData::GoodsType paid to refresh the supply
    int refreshCost;     // amount of it
    int refreshLimit;    // the number of supply refreshes allowed at this level
    int shopGroup, shopRate;
    int shopCountMin;      // fewest offers in the arena shop, units and bonuses together
    int shopCountMax;      // most offers
    int shopUnitMin;       // fewest units among the offers
    int shopUnitMax;       // most units
    int shopRefreshCost;   // the amount of goods type Gold paid per arena shop refresh
    int shopRefreshLimit;  // the number of arena shop refreshes allowed
    int getCoinMin;
    int getCoinMax;  // above 0: a victory shows the arena coin reward
    COLUMNS(name, id, level, isLast, nextId, isBoss, unitLevel, rewardClear, rewardPerfect, rewardMission,
            refreshType, refreshCost, refreshLimit, shopGroup, shopRate, shopCountMin, shopCountMax,
            shopUnitMin, shopUnitMax, shopRefreshCost, shopRefreshLimit, getCoinMin, getCoinMax)
};

// A set of stages from which a run takes some.
struct ArenaTheme {
    Text name;  // the theme's name
    int id;
    Ints stage;  // ArenaStages ids of the theme, one per arena level: position level − 1
    COLUMNS(name, id, stage)
};

struct ArenaStageGroup {
    int id;
    int group;   // group number
    int level;   // arena level
    Ints stage;  // stage ids
    COLUMNS(id, group, level, stage)
};

// What an arena battle is fought on, and against whom.
struct ArenaStage {
    int id;
    int theme;            // ArenaThemes id
    Text name;            // the stage's name on the stage information screen
    int battleMap;        // BattleMaps id: the map the battle is fought on
    Ints tile;            // ids of the tile table Tiles, the stage's featured terrain
    Text eventScript;     // file name of the battle's event script (text asset "Events/{0}")
    Text battleMapImage;  // texture name of the lobby's stage picture
    int countUnit;
    int turn;                // the battle's turn limit, taken at battle start unless a limit is already set
    int npcFormation;        // id of a row of the arena NPC formation table ArenaNPCFormations
    int enemyFace;           // place in the enemy group, from 0, of the unit whose face stands for the enemy
    int weather;             // Weathers id whose weights decide each random weather
    Ints displayWeather;     // Weathers ids shown to the player as the stage's weather
    Ints globalPassiveType;  // whom each of globalPassive affects, EnumData::ArenaGloalPassiveType
    Ints globalPassive;      // ArenaPassiveLists ids of the stage-wide passives
    Ints mission;            // ids of the battle mission table Missions: the stage's battle missions
    Ints presetType, bonusGroup, getPresetGroupMin;
    Ints getPresetGroupMax;  // highest unit grade of each supply step of the stage, by position
    Text desc;               // the stage's description on the stage information screen
    COLUMNS(id, theme, name, battleMap, tile, eventScript, battleMapImage, countUnit, turn, npcFormation,
            enemyFace, weather, displayWeather, globalPassiveType, globalPassive, mission, presetType,
            bonusGroup, getPresetGroupMin, getPresetGroupMax, desc)
};

// What a player starts an arena run with.
struct ArenaScenario {
    Text name;  // the scenario's name: scenario list, scenario details, the profile's arena record
    int id;
    int order;        // sort key of the scenario list and of the profile's record list, ascending
    int deckSetting;  // not 0: the starting units stay undisclosed
    int isLock;       // not 0: has to be bought
    int price;        // price of unlocking, in EnumData::GoodsType Gold (5)
    int face;         // face id of the portrait shown for the scenario (list and profile record)
    Ints unit;        // Units ids of the starting units shown in the scenario details
    Ints preset;
    Text country;
    Text desc;  // the scenario's description in the details
    COLUMNS(name, id, order, deckSetting, isLock, price, face, unit, preset, country, desc)
};

// Lines spoken in an arena battle.
struct ArenaDialog {
    int id;
    int scenario;       // the arena scenario the lines belong to
    int theme;          // ArenaThemes id of the stage; 0: any
    int level;          // level of the run; 0: any
    int needAllUnit;    // above 0: spoken only when all of speechUnit stand on the player's side
    int speechType;     // the moment of the lines, EnumData::ArenaSpeechType: 1 BattleStart, 2 Win
    Ints speechUnit;    // per line, the unit id of the speaker
    Ints speechWindow;  // per line, the dialogue box type handed to the dialogue popup
    Texts speech;       // per line, the text shown in the dialogue box
    COLUMNS(id, scenario, theme, level, needAllUnit, speechType, speechUnit, speechWindow, speech)
};

// An AI choice that arena units can be given.
struct ArenaAI {
    int id;
    Text name, icon;
    int ai;  // id of a row of the AI table AIs
    Text desc;
    COLUMNS(id, name, icon, ai, desc)
};

// The line-up of a stage.
struct ArenaNPCFormation {
    int id;
    Ints npcSetting;  // ids in ArenaNPCSettings, one per NPC slot
    COLUMNS(id, npcSetting)
};

// How one enemy of a line-up stands and fights.
struct ArenaNPCSetting {
    int id;
    Ints unit;
    int ai;         // ArenaAIs id
    int tileIndex;  // the NPC's deployment slot
    int order;      // the NPC's place, 1 to 5, in the enemy side's turn order; other values give no place
    int weapon, armor, kit;
    Ints passive;  // ArenaPassiveLists ids
    Text desc;     // the NPC's description in the NPC-information popup; empty: the description row is hidden
    COLUMNS(id, unit, ai, tileIndex, order, weapon, armor, kit, passive, desc)
};

struct ArenaNPCTreasure {
    int id;
    Ints treasure;
    COLUMNS(id, treasure)
};

// The heroes that a preset can bring.
struct ArenaGetUnit {
    int id, jobType;
    Ints unit;  // unit ids of the candidate heroes
    COLUMNS(id, jobType, unit)
};

struct ArenaGetTreasure {
    int id, tier, treasureType, item, rate;
    COLUMNS(id, tier, treasureType, item, rate)
};

// A passive that comes with an offered unit.
struct ArenaGetPassive {
    int id;  // what the server's offers name a pick by
    int tier, group;
    Ints passive;  // ArenaPassiveLists ids, one per arena preset group; never empty
    int rate;
    COLUMNS(id, tier, group, passive, rate)
};

// What a supply or the arena shop gives: a passive, a treasure or coins, whichever is not 0.
struct ArenaGetBonus {
    Text name;  // the bonus's name, a localisation key; no screen shows it
    int id;
    int tier;  // greater than 1: the shop's list shows the bonus's passive in the treasure-passive style
    int group;
    int passive;   // ArenaPassiveLists id (an arena passive with its value) that the bonus grants; 0 = none
    int treasure;  // Items id: a treasure granted as one piece, usable only in the current arena run
    int getCoinAmount;  // number of arena coins granted (the coin is the item with id 3100362); 0 = none
    int isLock;         // non-zero: the supply offer and the shop show the bonus with its lock mark
    int rate, costMin, costMax;
    int shopRate;  // weight of the bonus in the arena shop's random offer
    COLUMNS(name, id, tier, group, passive, treasure, getCoinAmount, isLock, rate, costMin, costMax, shopRate)
};

struct ArenaDeckSetting {
    int id, progress, getPresetMin, getPresetMax;
    COLUMNS(id, progress, getPresetMin, getPresetMax)
};

// The grade of an arena unit: its passives, its AI, and what it can be promoted to.
struct ArenaPreset {
    int id;
    Text presetName;  // the preset's name, shown on the arena unit list, the shop and supply offers
    int group;        // grade, counted from 1
    int getUnit;      // ArenaGetUnits id: the units that the shop offers in this grade
    int ai;           // ArenaAIs id of the AI that the arena AI script command gives to units of this preset
    int treasureTierMin, treasureTierMax;
    Ints weapon, armor, kit;
    int passiveTierMin, passiveTierMax;
    Ints defaultPassive;  // ArenaPassiveLists ids of the passives that every unit of the preset has
    int commonPassiveCount;
    Ints commonPassive;
    int jobPassiveCount;
    Ints jobPassive;
    int autoPosition;  // column at which automatic arrangement places the unit, from the left
    int costMin, costMax;
    int shopRate;     // weight of the preset when the arena shop draws the units it offers
    int nextPreset;   // id of the preset that a promotion turns this one into
    int upgradeCost;  // price of the promotion in arena coins
    int rate;
    COLUMNS(id, presetName, group, getUnit, ai, treasureTierMin, treasureTierMax, weapon, armor, kit,
            passiveTierMin, passiveTierMax, defaultPassive, commonPassiveCount, commonPassive,
            jobPassiveCount, jobPassive, autoPosition, costMin, costMax, shopRate, nextPreset, upgradeCost,
            rate)
};

// A passive as the arena hands it out.
struct ArenaPassiveList {
    int id;
    int passive;  // id of a row of the passive table Passives: the special action that the row creates
    int value;    // the special action's value
    int triggerRateValue;  // the special action's trigger rate, in per cent
    Ints conditionVal;     // up to two Conditions ids less 2100000; below 0 or missing, Get(i, -1): none
    COLUMNS(id, passive, value, triggerRateValue, conditionVal)
};

// A kind of heroes that profit from one another.
struct ArenaSynergy {
    Text name;  // the synergy type's name
    int id;
    Text icon;  // sprite of the type; with "A" at its end when active
    int face;   // face id of the portrait shown in the synergy information popup
    Text desc;  // the type's description in the synergy information popup
    COLUMNS(name, id, icon, face, desc)
};

// One level of a synergy; the levels form a chain.
struct ArenaSynergyList {
    int id;
    int prevSynergy;      // id of the previous level of the chain; below 1 marks the first level
    int nextSynergy;      // id of the next level of the chain; an id with no row (such as 0) ends the chain
    Ints synergy;         // synergy types (ArenaSynergies ids) that this level adds to the requirement
    Ints jobStyleTarget;  // job styles (Job.style) whose units profit from the level
    Ints synergyTarget;   // synergy types whose units profit from the level, in addition to jobStyleTarget
    Ints passive;  // ArenaPassiveLists ids of the passives that each profiting unit gets, in list order
    COLUMNS(id, prevSynergy, nextSynergy, synergy, jobStyleTarget, synergyTarget, passive)
};

namespace PermanentDataUtil {

// The highest level of each synergy that units reach together, or all levels reached. A unit counts by its
// synergy type (Unit::arenaSynergy), once for each synergy.
std::vector<const ArenaSynergyList*> GetUnitSynergy(std::span<const int> unitSynergyTypes,
                                                    bool getAll = false);
// The levels for which units of this type matter, in every synergy.
std::vector<const ArenaSynergyList*> GetSynergyLists(int arenaSynergyId);

const ArenaDialog* GetArenaDialog(int scenarioId, EnumData::ArenaSpeechType speechType, int themeValue,
                                  int level);

}  // namespace PermanentDataUtil
