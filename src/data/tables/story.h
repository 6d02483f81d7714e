#pragma once

#include <array>
#include <vector>

#include "core/date_time.h"
#include "core/enums/missions.h"
#include "data/table.h"

// A campaign. The server corrects where and in which languages it is open.
struct Storybook {
    Text name;  // the title
    int id;
    Text image;
    int preStorybook;     // Storybooks id of the one to finish before; 0: none
    int classicModeFlag;  // 1: the storybook has a classic mode
    int goodsType;        // currency of price, EnumData::GoodsType
    int price;
    int gold;
    int language;  // mask of the languages that it supports
    int country;
    int classicCountry;  // country mask of the classic mode
    int rollBack;        // 1: played along one current scenario for each mode
    int serialization;   // 1: the storybook comes in episodes
    Text dayofWeek;      // the weekdays of episodes, a digit for each
    Ints needUnit;       // Units: all of them
    Ints whitelist;      // Units ids of further heroes who may fight
    COLUMNS(name, id, image, preStorybook, classicModeFlag, goodsType, price, gold, language, country,
            classicCountry, rollBack, serialization, dayofWeek, needUnit, whitelist)
};

// A stage of a storybook, with its battle.
struct Scenario {
    int id;
    int StorybookId;   // Storybooks id that the scenario belongs to
    int scenarioKind;  // EnumData::ScenarioKind
    int BattlemapId;   // BattleMaps id of the scenario's battle
    Text accidentName;
    Text placeName;  // the place of the event
    int year;        // negative: before our era
    Text eraName;
    int eraYear;  // year within the era
    Text atlas;
    Text chartImage;
    Text battleImage;  // sprite name of the stage thumbnail
    Text cutInImage;
    int chartRow;     // from the top, from 1
    int chartColumn;  // 1 to 3
    int chapterNo;    // chapter number
    Text episodeNo;
    Ints nextScenario;  // Scenarios ids that follow, one for each way
    int difficulty, bossName, chartType, needGold, needFood;
    int needAttackFood;  // food for beginning the battle
    Text needAmbition;   // on which way it lies: "Plus", "Minus" or, for both, "None"
    Ints checkSaveFlag;  // SaveFlags ids: each closes the scenario once it is set
    Ints needUnit;       // Units ids: the hero whose loss each flag of checkSaveFlag tells
    Text eventScript;
    int shopLv, shopId;
    Text mapDescription;
    int missionsId01;         // Missions
    int missionsId02;         // second mission, normal mode
    int missionsId03;         // third mission, normal mode
    int missionsId01Hard;     // first mission, hard mode
    int missionsId02Hard;     // second mission, hard mode
    int missionsId03Hard;     // third mission, hard mode
    int missionsId01Classic;  // first mission, classic mode
    int missionsId02Classic;  // second mission, classic mode
    int missionsId03Classic;  // third mission, classic mode
    Ints banSkill;            // Skills that nobody may use there
    int type0;                // reward type of reward0
    int reward0;              // the first reward, of the type in type0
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
    int time;       // minutes
    Text openDate;  // when the scenario opens; empty: at once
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
    int storyType;      // EnumData::ScenarioModeLevel
    Ints missionCount;  // thresholds, ascending
    Ints rewardType;    // reward type of each step
    Ints reward;        // reward of each step, as rewardType explains
    COLUMNS(id, storyID, storyType, missionCount, rewardType, reward)
};

// A box that is opened with stamps, which the classic mode gives.
struct StoryStampBox {
    Text name;
    int id, country, boxType;
    Text perDesc;
    int needItemId;     // Items id of the stamp
    int needItemCount;  // how many stamps the box takes
    Text icon;
    Text boxEffect;
    int achievementCnt;
    COLUMNS(name, id, country, boxType, perDesc, needItemId, needItemCount, icon, boxEffect, achievementCnt)
};

// A gauge of how much a hero likes the player.
struct ScenarioFlag {
    Text flagName;  // the gauge's name
    int id;
    int storyBookId;  // storybook (Storybooks id) of the gauge
    int unitId;       // Units
    int startGuage;   // value before any decision
    Text colorCode;   // colour of the gauge's bar
    COLUMNS(flagName, id, storyBookId, unitId, startGuage, colorCode)
};

// A decision or event that the player's records remember.
struct SaveFlag {
    int id;
    int useType;  // where the player's value is stored, EnumData::SaveFlagUseType
    int isUseBattle;
    int useScenarioId;    // Scenarios
    int orderInScenario;  // order among the flags of that scenario
    int scenarioFlag;     // ScenarioFlags whose gauge it moves; 0: none
    int value0_Ambition;  // how far the gauge moves when 0 was decided; so for the next three
    int value1_Ambition;
    int value2_Ambition;
    int value3_Ambition;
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
// The rewards of a scenario in a mode: for the victory, and then for each of its seals.
struct StageReward {
    int id;
    int type;  // EnumData::RewardType
};
std::array<StageReward, 4> GetStageRewards(const Scenario& scenario, EnumData::ScenarioModeLevel modeLevel);
// None for a storybook that is not open in this country.
const std::vector<const Scenario*>* GetScenarioListInStorybook(int storybookId);
// The opening date of the scenario with this event script, or with a battle of this script; the least date if
// unknown.
DateTime GetOpenDateByEventScriptName(std::string_view scriptName);

}  // namespace PermanentDataUtil

namespace Util {

const Scenario* GetScenarioFromBattleMapId(int battleMapId);
bool IsEnding(int scenarioId);
int GetTotalScenarioMissionCount(int storybookId);  // endings have no missions

}  // namespace Util
