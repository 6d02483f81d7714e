#pragma once

#include <vector>

#include "core/date_time.h"
#include "data/columns.h"

// A campaign. The server corrects where and in which languages it is open.
struct Storybook {
    Text name;  // the title
    int id;
    Text image;        // sprite name of the storybook's cover in the atlas "UI/StorybookCover/StorybookCover"
    int preStorybook;  // storybook that has to be cleared before this one opens
    int classicModeFlag;  // 1: the storybook has a classic mode
    int goodsType;        // currency of price, EnumData::GoodsType
    int price;  // price of the storybook in that currency; the purchase sends the storybook id to the server
    int gold;
    int language;  // mask of the languages that it supports
    int country;
    int classicCountry;  // country mask of the classic mode
    int rollBack;        // 1: played along one current scenario for each mode
    int serialization;   // 1: a serialized storybook, released episode by episode
    Text dayofWeek;      // weekday of new episodes of a serialized storybook, written as a power of ten
    Ints needUnit;       // Units (Units ids) that the player must own for the storybook to open
    Ints whitelist;      // Units (Units ids) that may join the storybook's battles besides those of needUnit
    COLUMNS(name, id, image, preStorybook, classicModeFlag, goodsType, price, gold, language, country,
            classicCountry, rollBack, serialization, dayofWeek, needUnit, whitelist)
};

// A stage of a storybook, with its battle.
struct Scenario {
    int id;
    int StorybookId;    // Storybooks id that the scenario belongs to
    int scenarioKind;   // kind, EnumData::ScenarioKind: 0 Normal, 1 Last, 2 Ending
    int BattlemapId;    // BattleMaps id of the scenario's battle
    Text accidentName;  // the scenario's title, the historical event it tells
    Text placeName;     // the place of the event
    int year;           // year of the event: positive, a year of the common era; negative, a year before it
    Text eraName;       // the era name, shown with eraYear and year in the date caption of the story
    int eraYear;        // year within the era
    Text atlas;         // texture folder of the chart tile's picture
    Text chartImage;    // name of the chart tile's picture in the folder atlas
    Text battleImage;   // sprite name of the stage thumbnail
    Text cutInImage;    // picture of an ending, shown in its stage details
    int chartRow;       // row of the scenario's tile in the storybook's flow chart, counted from 1 at the top
    int chartColumn;    // column of the tile, 1 to 3 (the chart is three columns wide)
    int chapterNo;      // chapter number
    Text episodeNo;     // episode label, shown as the episode number in the scenario info
    Ints nextScenario;  // ids of the scenarios that follow this one, in branch order
    int difficulty, bossName, chartType, needGold, needFood;
    int needAttackFood;  // food paid to start the scenario's battle in normal mode
    Text needAmbition;   // ambition route: "None" (the scenario lies on every route), "Plus" or "Minus"
    Ints checkSaveFlag;  // save flags (SaveFlags ids) that bar the scenario
    Ints needUnit;       // Units (Units ids) paired index by index with checkSaveFlag
    Text eventScript;    // name of the scenario's event script, which loads by this name
    int shopLv, shopId;
    Text mapDescription;      // the stage description in the stage details and the scenario info
    int missionsId01;         // first mission of the battle in normal mode: a Missions id
    int missionsId02;         // second mission, normal mode
    int missionsId03;         // third mission, normal mode
    int missionsId01Hard;     // first mission, hard mode
    int missionsId02Hard;     // second mission, hard mode
    int missionsId03Hard;     // third mission, hard mode
    int missionsId01Classic;  // first mission, classic mode
    int missionsId02Classic;  // second mission, classic mode
    int missionsId03Classic;  // third mission, classic mode
    Ints banSkill;            // Skills (Skills ids) that cannot be used in this scenario's battles
    int type0;                // reward type of reward0
    int reward0;              // main reward of the stage in normal mode (reward reference with type0)
    int type1;                // reward type of rewardM1
    int rewardM1;             // first further reward, normal mode
    int type2;                // reward type of rewardM2
    int rewardM2;             // second further reward, normal mode
    int type3;                // reward type of rewardM3
    int rewardM3;             // third further reward, normal mode
    int typeH;                // reward type of rewardH
    int rewardH;              // main reward, hard mode
    int typeH1;               // reward type of rewardM1H
    int rewardM1H;            // first further reward, hard mode
    int typeH2;               // reward type of rewardM2H
    int rewardM2H;            // second further reward, hard mode
    int typeH3;               // reward type of rewardM3H
    int rewardM3H;            // third further reward, hard mode
    int typeC;                // reward type of rewardC
    int rewardC;              // main reward, classic mode
    int typeC1;               // reward type of rewardM1C
    int rewardM1C;            // first further reward, classic mode
    int typeC2;               // reward type of rewardM2C
    int rewardM2C;            // second further reward, classic mode
    int typeC3;               // reward type of rewardM3C
    int rewardM3C;            // third further reward, classic mode
    int rank;
    int time;       // expected playing time in minutes, shown in the stage details
    Text openDate;  // release date and time of the scenario; empty or unreadable: no release date
    COLUMNS(id, StorybookId, scenarioKind, BattlemapId, accidentName, placeName, year, eraName, eraYear,
            atlas, chartImage, battleImage, cutInImage, chartRow, chartColumn, chapterNo, episodeNo,
            nextScenario, difficulty, bossName, chartType, needGold, needFood, needAttackFood, needAmbition,
            checkSaveFlag, needUnit, eventScript, shopLv, shopId, mapDescription, missionsId01, missionsId02,
            missionsId03, missionsId01Hard, missionsId02Hard, missionsId03Hard, missionsId01Classic,
            missionsId02Classic, missionsId03Classic, banSkill, type0, reward0, type1, rewardM1, type2,
            rewardM2, type3, rewardM3, typeH, rewardH, typeH1, rewardM1H, typeH2, rewardM2H, typeH3,
            rewardM3H, typeC, rewardC, typeC1, rewardM1C, typeC2, rewardM2C, typeC3, rewardM3C, rank, time,
            openDate)
};

// The rewards for the missions met in a storybook, in one mode.
struct StoryMission {
    int id;
    int storyID;        // id of the storybook (Storybooks)
    int storyType;      // mode of the ladder, EnumData::ScenarioModeLevel: 0 normal, 1 hard, 2 classic
    Ints missionCount;  // thresholds, ascending
    Ints rewardType;    // reward type of each step
    Ints reward;        // reward id of each step (reward reference with rewardType)
    COLUMNS(id, storyID, storyType, missionCount, rewardType, reward)
};

// A box that the stamps of the classic mode open.
struct StoryStampBox {
    Text name;
    int id, country, boxType;
    Text perDesc;       // the box's description; the grade reward screen shows that of row 6210001
    int needItemId;     // item (Items id) that one opening consumes, the classic mode's stamp
    int needItemCount;  // number of such items that one opening consumes
    Text icon;
    Text boxEffect;  // name of the opening effect that the result popup plays
    int achievementCnt;
    COLUMNS(name, id, country, boxType, perDesc, needItemId, needItemCount, icon, boxEffect, achievementCnt)
};

// A gauge of how much a hero likes the player.
struct ScenarioFlag {
    Text flagName;  // the gauge's name
    int id;
    int storyBookId;  // storybook (Storybooks id) of the gauge
    int unitId;       // unit (Units id) whose face picture stands beside the gauge
    int startGuage;   // initial value of the gauge, before any flag
    Text colorCode;   // colour of the gauge's bar
    COLUMNS(flagName, id, storyBookId, unitId, startGuage, colorCode)
};

// A decision or event that the player's records remember.
struct SaveFlag {
    int id;
    int useType;  // where the player's value is stored, EnumData::SaveFlagUseType
    int isUseBattle;
    int useScenarioId;    // scenario (Scenarios id) whose script sets the flag
    int orderInScenario;  // order of the flag among the flags that the same scenario sets
    int scenarioFlag;     // like-ability gauge (ScenarioFlags id) that the flag moves; 0: none
    int value0_Ambition;  // change of the gauge when the player's value of the flag is 0
    int value1_Ambition;  // change of the gauge when the value is 1
    int value2_Ambition;  // change of the gauge when the value is 2
    int value3_Ambition;  // change of the gauge when the value is 3
    COLUMNS(id, useType, isUseBattle, useScenarioId, orderInScenario, scenarioFlag, value0_Ambition,
            value1_Ambition, value2_Ambition, value3_Ambition)
};

struct EventCommand {
    Text name;
    int id;
    Text Code, oldName;
    int SkipOption;
    Text key;
    COLUMNS(name, id, Code, oldName, SkipOption, key)
};

class JsonObject;

namespace PermanentDataUtil {

// Takes over where the server's "storybooks" are open, until the next load of the game data.
void CorrectStoryBooks(const JsonObject& reply);
bool IsStorybookClassicModeOpened(int storybookId);
// None for a storybook that is not open in this country.
const std::vector<const Scenario*>* GetScenarioListInStorybook(int storybookId);
// When the scenario with this event script, or with a battle of this script, opens; the least date if
// unknown.
DateTime GetOpenDateByEventScriptName(std::string_view scriptName);

}  // namespace PermanentDataUtil

namespace Util {

const Scenario* GetScenarioFromBattleMapId(int battleMapId);
bool IsEnding(int scenarioId);
int GetTotalScenarioMissionCount(int storybookId);  // endings have none

}  // namespace Util
