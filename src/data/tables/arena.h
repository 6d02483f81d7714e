#pragma once

#include <span>
#include <vector>

#include "core/enums/modes.h"
#include "data/table.h"

// One battle of an arena run, found by its level.
struct ArenaLevel {
    Text name;
    int id;
    int level;   // counted from 1 within a run
    int isLast;  // 1: the last level of a run
    int nextId;
    int isBoss;          // 1: marked as a boss
    int unitLevel;       // of every unit in the battle
    int rewardClear;     // Rewards id, given when this is the last level won in a run
    int rewardPerfect;   // Rewards id that replaces rewardClear when all missions of the run were met
    Ints rewardMission;  // Rewards ids, one for each mission of the stage
    int refreshType;     // EnumData::GoodsType paid to refresh the supply
    int refreshCost;     // price of a refresh
    int refreshLimit;    // how often the supply can be refreshed
    int shopGroup, shopRate;
    int shopCountMin;      // fewest offers in the arena shop, units and bonuses together
    int shopCountMax;      // most offers
    int shopUnitMin;       // fewest units among the offers
    int shopUnitMax;       // most units
    int shopRefreshCost;   // gold for a refresh of the arena shop
    int shopRefreshLimit;  // how often the shop can be refreshed in a run
    int getCoinMin;
    int getCoinMax;  // above 0: a victory shows the arena coin reward
    COLUMNS(name, id, level, isLast, nextId, isBoss, unitLevel, rewardClear, rewardPerfect, rewardMission,
            refreshType, refreshCost, refreshLimit, shopGroup, shopRate, shopCountMin, shopCountMax,
            shopUnitMin, shopUnitMax, shopRefreshCost, shopRefreshLimit, getCoinMin, getCoinMax)
};

// A set of stages from which a run takes some.
struct ArenaTheme {
    Text name;
    int id;
    Ints stage;  // ArenaStages ids by level, from level 1
    COLUMNS(name, id, stage)
};

struct ArenaStageGroup {
    int id, group, level;
    Ints stage;
    COLUMNS(id, group, level, stage)
};

// A stage of the arena: its map and its opponents.
struct ArenaStage {
    int id;
    int theme;  // ArenaThemes id
    Text name;
    int battleMap;        // BattleMaps id
    Ints tile;            // Tiles ids of its featured terrain
    Text eventScript;     // "Events/{0}", in place of the map's own
    Text battleMapImage;  // "TextureAtlas/UI/PVE/Arena/BattleMapImages/{0}"
    int countUnit;
    int turn;                // turn limit
    int npcFormation;        // ArenaNPCFormations id
    int enemyFace;           // the enemy whose face stands for all: a place in the group, from 0
    int weather;             // Weathers id whose weights decide each random weather
    Ints displayWeather;     // Weathers ids shown to the player as the stage's weather
    Ints globalPassiveType;  // the units that each of globalPassive affects, EnumData::ArenaGloalPassiveType
    Ints globalPassive;      // ArenaPassiveLists ids of the stage-wide passives
    Ints mission;            // Missions ids
    Ints presetType, bonusGroup, getPresetGroupMin;
    Ints getPresetGroupMax;  // by supply step
    Text desc;
    COLUMNS(id, theme, name, battleMap, tile, eventScript, battleMapImage, countUnit, turn, npcFormation,
            enemyFace, weather, displayWeather, globalPassiveType, globalPassive, mission, presetType,
            bonusGroup, getPresetGroupMin, getPresetGroupMax, desc)
};

// A choice of heroes with which an arena run starts.
struct ArenaScenario {
    Text name;
    int id;
    int order;        // order in lists
    int deckSetting;  // not 0: the starting units stay undisclosed
    int isLock;       // not 0: has to be bought
    int price;        // in gold
    int face;         // Faces id
    Ints unit;        // Units ids to start with
    Ints preset;
    Text country;  // mask written as a text
    Text desc;
    COLUMNS(name, id, order, deckSetting, isLock, price, face, unit, preset, country, desc)
};

// Lines spoken in an arena battle.
struct ArenaDialog {
    int id;
    int scenario;       // ArenaScenarios id
    int theme;          // ArenaThemes id of the stage; 0: any
    int level;          // level of the run; 0: any
    int needAllUnit;    // above 0: spoken only when all of speechUnit stand on the player's side
    int speechType;     // EnumData::ArenaSpeechType
    Ints speechUnit;    // Units id of the speaker of each line
    Ints speechWindow;  // kind of dialogue box of each line
    Texts speech;       // text of each line
    COLUMNS(id, scenario, theme, level, needAllUnit, speechType, speechUnit, speechWindow, speech)
};

// An AI choice that arena units can be given.
struct ArenaAI {
    int id;
    Text name, icon;
    int ai;  // AIs id, see nAI::CorrectId
    Text desc;
    COLUMNS(id, name, icon, ai, desc)
};

// The line-up of a stage.
struct ArenaNPCFormation {
    int id;
    Ints npcSetting;  // ArenaNPCSettings ids, one for each enemy that the server names
    COLUMNS(id, npcSetting)
};

// How one enemy of a line-up stands and fights.
struct ArenaNPCSetting {
    int id;
    Ints unit;
    int ai;         // ArenaAIs id
    int tileIndex;  // the tile where the enemy stands
    int order;      // place in the enemies' turn order, 1 to 5; others have none
    int weapon, armor, kit;
    Ints passive;  // ArenaPassiveLists ids
    Text desc;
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
    Ints unit;  // Units ids
    COLUMNS(id, jobType, unit)
};

struct ArenaGetTreasure {
    int id, tier, treasureType, item, rate;
    COLUMNS(id, tier, treasureType, item, rate)
};

// A passive that comes with an offered unit.
struct ArenaGetPassive {
    int id;  // the server's offers name a pick by this
    int tier, group;
    Ints passive;  // ArenaPassiveLists ids by the preset's grade: passive.Nearest(preset.group - 1)
    int rate;
    COLUMNS(id, tier, group, passive, rate)
};

// A gift of a supply or of the arena shop: a passive, a treasure or coins, whichever is not 0.
struct ArenaGetBonus {
    Text name;
    int id;
    int tier;  // above 1: shown in the style of treasure passives
    int group;
    int passive;        // ArenaPassiveLists id
    int treasure;       // Items id, usable in this run only
    int getCoinAmount;  // arena coins (item 3100362)
    int isLock;         // not 0: shown with a lock
    int rate, costMin, costMax;
    int shopRate;  // weight in the arena shop's draw; below 1: never offered there
    COLUMNS(name, id, tier, group, passive, treasure, getCoinAmount, isLock, rate, costMin, costMax, shopRate)
};

struct ArenaDeckSetting {
    int id, progress, getPresetMin, getPresetMax;
    COLUMNS(id, progress, getPresetMin, getPresetMax)
};

// The grade of an arena unit: its passives, its AI, and what it can be promoted to.
struct ArenaPreset {
    int id;
    Text presetName;
    int group;    // grade, counted from 1
    int getUnit;  // ArenaGetUnits id: the units that the shop offers in this grade
    int ai;       // ArenaAIs id
    int treasureTierMin, treasureTierMax;
    Ints weapon, armor, kit;
    int passiveTierMin, passiveTierMax;
    Ints defaultPassive;  // ArenaPassiveLists
    int commonPassiveCount;
    Ints commonPassive;
    int jobPassiveCount;
    Ints jobPassive;
    int autoPosition;  // column at which automatic arrangement places the unit, from the left
    int costMin, costMax;
    int shopRate;     // weight in the arena shop's draw; below 1: never offered there
    int nextPreset;   // ArenaPresets id after a promotion; without such a row there is none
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
    int passive;  // Passives id
    int value;
    int triggerRateValue;  // per cent; below 1: always
    Ints conditionVal;     // up to two Conditions ids less 2100000; below 0 or missing, Get(i, -1): none
    COLUMNS(id, passive, value, triggerRateValue, conditionVal)
};

// A kind of heroes that profit from one another.
struct ArenaSynergy {
    Text name;
    int id;
    Text icon;  // sprite of the type; with "A" at its end when active
    int face;   // Faces id
    Text desc;
    COLUMNS(name, id, icon, face, desc)
};

// One level of a synergy; the levels form a chain.
struct ArenaSynergyList {
    int id;
    int prevSynergy;      // below 1: the first level
    int nextSynergy;      // the last level names no row
    Ints synergy;         // ArenaSynergies ids of the units that it needs beside those of earlier levels
    Ints jobStyleTarget;  // Job::style of the units that profit; 99: all
    Ints synergyTarget;   // ArenaSynergies ids of further units that profit
    Ints passive;         // ArenaPassiveLists ids that these units get
    COLUMNS(id, prevSynergy, nextSynergy, synergy, jobStyleTarget, synergyTarget, passive)
};

namespace PermanentDataUtil {

// The highest level of each synergy that units reach together, or all levels reached. A unit counts by its
// synergy type (Unit::arenaSynergy), once for each synergy.
std::vector<const ArenaSynergyList*> GetUnitSynergy(std::span<const int> unitSynergyTypes,
                                                    bool getAll = false);
// The levels for which units of this type matter, in every synergy.
std::vector<const ArenaSynergyList*> GetSynergyLists(int arenaSynergyId);

// ArenaPassiveLists ids: what heroes of that preset have, and what was drawn for one of them
// (ArenaGetPassives ids), in the preset's grade.
std::vector<int> GetPresetPassives(const ArenaPreset& preset, std::span<const int> drawn);

const ArenaDialog* GetArenaDialog(int scenarioId, EnumData::ArenaSpeechType speechType, int themeValue,
                                  int level);

}  // namespace PermanentDataUtil
