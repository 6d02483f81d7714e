/*
 * Checks the game's tables and files against rules and returns a text for each problem. The rules
 * are constant lists that name tables and columns as text; ColumnsNamed turns the names into
 * Columns, which read cells by their offset, so one check works for any table. ContentCheck::Run
 * takes the lists one after another, hands each to the check made for it, and gathers the findings
 * in m_problems in that order. A name in a rule that fits no table or column throws and ends the
 * run, instead of being listed as a problem.
 */
#include "data/content_check.h"

#include <set>

#include "core/battle/coordinate_system.h"
#include "core/enums/items.h"
#include "core/enums/shops.h"
#include "core/enums/world.h"
#include "core/texts/format.h"
#include "data/content_files.h"
#include "data/job_util.h"
#include "data/permanent_data.h"
#include "data/tables/battle_fields.h"
#include "data/tables/instances.h"
#include "data/tables/rewards.h"
#include "data/tables/towns.h"
#include "data/tables/units.h"
#include "data/tables/world_boss.h"
#include "engine/drawing/text.h"

namespace {

// Rules for columns, which are named as "Table.column,column Table.column".

// Columns that hold ids of a table, or of one of several. With a base, they hold what the ids have beyond it.
// 0 and below stand for none.
constexpr struct {
    // Both are split at spaces. With several tables it is enough that one of them has the id:
    // EventRewards.mapId may name a row of BattleMaps or of Scenarios.
    const char *tables, *columns;
    // Added to a cell before the lookup. With 2100000, a cell of 18 stands for the row 2100018.
    int base = 0;
} references[] = {
    {"AIs", "ArenaAIs.ai"},
    {"AISets", "AIs.aiSet"},
    {"AISkills", "AISets.spellParts,recoverSpell,hpRecoverSpell,mpRecoverSpell"},
    {"AITendencies", "AISets.tendencyParts,recoverTendency,hpRecoverTendency,mpRecoverTendency"},
    {"Achievements", "RelationLists.missionStoryBook Vips.achievementID"},
    {"ArenaAIs", "ArenaNPCSettings.ai ArenaPresets.ai"},
    {"ArenaGetUnits", "ArenaPresets.getUnit"},
    {"ArenaNPCFormations", "ArenaStages.npcFormation"},
    {"ArenaNPCSettings", "ArenaNPCFormations.npcSetting"},
    {"ArenaPassiveLists",
     "ArenaStages.globalPassive ArenaNPCSettings.passive ArenaPresets.defaultPassive "
     "ArenaGetPassives.passive ArenaGetBonuses.passive ArenaSynergyLists.passive"},
    {"ArenaPresets", "ArenaPresets.nextPreset"},
    {"ArenaScenarios", "ArenaDialogs.scenario"},
    {"ArenaStages", "ArenaThemes.stage"},
    {"ArenaSynergies", "Units.arenaSynergy ArenaSynergyLists.synergy"},
    {"ArenaSynergyLists", "ArenaSynergyLists.prevSynergy,nextSynergy"},
    {"ArenaThemes", "ArenaStages.theme ArenaDialogs.theme"},
    {"AutoEquips", "JobTypes.autoWeaponId,autoArmorId,autoAccId"},
    {"BattleFields", "BattleFieldNpcGroups.battleFieldId BattleFieldNpcGroupTypes.battleFieldId"},
    {"BattleFormations", "BattleFormationFuncs.formationId"},
    {"BattleMaps",
     "AnnihilationWars.BattlemapId ArenaStages.battleMap BattleFields.battleMap CompetitionMaps.battleMapId "
     "GuildSiegeTownFacilities.battleMapId Instances.battlemap Raids.battleMap RelationLists.battleMapId "
     "Scenarios.BattlemapId ThousandBattles.battleMap Towns.battleMap TutorialFlows.battleMap "
     "WorldBosses.battleMapID"},
    {"BattleMaps Scenarios", "EventRewards.mapId"},
    {"BattleRules", "GuildSiegeTownFacilityByLVs.battleRule"},
    {"CashShops", "PurchaseEvents.cashShopID"},
    {"CashShops GoodsShops", "LinkedGoodses.productID"},
    {"CharTypes", "Heros.charType"},
    {"Clouds", "Towns.cloud States.cloud Instances.cloud"},
    {"CommonMissions", "Instances.objectiveId RelationLists.mission"},
    {"CommonMissiontitles", "CommonMissions.subcategory"},
    {"CompetitionMaps", "CompetitionModes.battleMap Seasons.map"},
    {"Conditions", "ArenaPassiveLists.conditionVal PassiveLists.conditionVal", 2100000},
    {"Conditions",
     "Conditions.cancelCondition,prevCondition Skills.conditionEffect "
     "WeakPassives.conditionHarden,conditionSoften"},
    {"EventDailyGifts", "DailyGifts.eventdailygift"},
    {"ExpandPassiveDamages", "Jobs.effectArea Skills.effectArea"},
    {"ExpandPassiveItems", "Items.targetArea"},
    {"ExpandPassiveMelees", "Jobs.targetArea"},
    {"ExpandPassiveSkills", "Skills.targetArea"},
    {"Faces",
     "ArenaScenarios.face ArenaSynergies.face GuildWarCombatMessages.faceId Heros.faceId Mails.face "
     "Skins.face"},
    {"GuildSiegeCommanders", "GuildSiegeTownFacilityByLVs.commander"},
    {"GuildSiegeObjectByLVs",
     "GuildSiegeTownFacilityByLVs.tower,obstacle,spawner,spcObject SpawnerSets.unitId"},
    {"GuildSiegeTownFacilities", "GuildSiegeSlots.defaultFacility GuildSiegeTownFacilities.linkedFacility"},
    {"GuildSiegeTownFacilityByLVs", "GuildSiegeTownFacilities.byLv"},
    {"GuildWarBuildingBattleDatas", "GuildWarBuildings.buildingBattleData"},
    {"GuildWarBuildings", "GuildWarPlaces.buliding"},
    {"GuildWarCombatActions", "GuildWarCombatActiveFunctions.actionId"},
    {"GuildWarCombatActiveFunctions",
     "GuildWarBuildingBattleDatas.autoFunctionId,counterFunctionId "
     "GuildWarCorpsJobs.basicAttackFunctionId,counterFunctionId,functionId"},
    {"GuildWarCorpsJobs", "GuildWarSiegeWeapons.corpsJobId GuildWarTileCorpsCosts.left"},
    {"GuildWarPassiveAttributes", "GuildWarPassiveLists.passiveAttributeId"},
    {"GuildWarPassiveLists",
     "GuildWarBuildingBattleDatas.passiveListId GuildWarCorpsJobs.passiveListId "
     "GuildWarSiegeWeapons.temporaryPassiveListId,productPassiveListId"},
    {"GuildWarPassives", "GuildWarPassiveAttributes.passiveId"},
    {"GuildWarTileTypes", "GuildWarTiles.tileType GuildWarTowns.mainTileType GuildWarTileCorpsCosts.right"},
    {"GuildWarTowns", "GuildWarTowns.linkedTown"},
    {"Heros", "Units.heroId GuildWarBuildings.faceHeroId"},
    {"Items",
     "ArenaGetBonuses.treasure ArenaGetTreasures.item ArenaNPCTreasures.treasure AutoEquips.equip "
     "BoxShops.needItemId "
     "CraftTreasures.baseTreasure,recipe,resultTreasure ExchangeShops.openItemID,tradeItemID,itemId "
     "GuildPresents.item GuildShops.item GuildSiegeNPCEquipSettings.weaponTreasure,armorTreasure,kitTreasure "
     "Instances.item,itemUse ItemLockers.itemId ItemRatios.itemId,replaceitemId Mixes.id,mixId "
     "PurchaseEvents.itemId RuneBoxShops.needItemId Runes.decomposeType,reinforceType "
     "SeasonRewards.replaceitemId Seasons.itemId SetItems.item StoryStampBoxes.needItemId "
     "TicketShops.item,itemtype TreasureMixes.mixId UnitTreeNodes.steleId,soulId,ticketID,goldBonusItem "
     "Units.weapon,armor,kit WorldBossOfferings.itemId"},
    {"JobTypes",
     "AnnihilationWars.jobtype BrawlRotations.whiteList CompetitionMaps.jobtype GetSkills.id "
     "GuildSiegeCommanders.target JobPassives.right JobRelations.left,right Missions.jobType TierUps.id "
     "TileJobCosts.left TileJobDefenses.left Units.jobType"},
    {"Jobs", "JobTypes.job"},
    {"Leagues", "RankingRewards.leagueId Rankings.leagueId Tiers.leagueId"},
    {"LordEffects", "Units.lordSkill"},
    {"Mails", "BoxShops.mailId States.dailyMail"},
    {"MapObjects",
     "MapObjectLevels.id,objectLV01_0,objectLV02_0,objectLV03_0,objectLV04_0,objectLV05_0,objectLV06_0,"
     "objectLV07_0,objectLV08_0,objectLV09_0,objectLV10_0,objectLV01_1,objectLV02_1,objectLV03_1,"
     "objectLV04_1,objectLV05_1,objectLV06_1,objectLV07_1,objectLV08_1,objectLV09_1,objectLV10_1"},
    {"MayorEffects", "Units.mayorSkill"},
    {"Missions",
     "ArenaStages.mission Instances.mission1,mission2,mission3 TutorialFlows.mission1,mission2,mission3 "
     "Scenarios.missionsId01,missionsId02,missionsId03,missionsId01Hard,missionsId02Hard,missionsId03Hard,"
     "missionsId01Classic,missionsId02Classic,missionsId03Classic"},
    {"PassiveLists",
     "CraftTreasurePassives.passiveListId GuildSiegeObjectByLVs.passiveList JobPassives.left "
     "RelationLists.passive RuneSets.passiveListId TreasureEnhancePassives.passiveListId "
     "TreasureEnhances.growPassiveListId UnitPassives.listId"},
    {"Passives",
     "ArenaPassiveLists.passive BattleRules.passiveId Conditions.auraPassive "
     "GameModeRules.blackListPassive GuildSiegeCommanders.passiveId Items.passive Jobs.passive "
     "PassiveLists.passive Passives.passiveId RunePassives.passive ThousandPassives.PassiveId Units.passive "
     "WorldBossPassives.passiveId"},
    {"RankUpGifts", "CashShops.rankUpGiftID RankUpGiftRewards.rankupgiftid RankUpGifts.needComplete"},
    {"Rankings", "CompetitionModes.ranking RankingRewards.rankingsID"},
    {"Rewards",
     "ArenaLevels.rewardClear,rewardPerfect,rewardMission GuildWarContributionRewards.reward0 "
     "GuildWarTowns.Reward0,Reward1,Reward2,Reward3 RewardLvs.reward RewardRanks.reward RewardVips.reward "
     "SeasonPassRewards.rewardID WorldBossShops.rewardId WorldBosses.reward1"},
    {"SaveFlags",
     "CommonMissions.checkFlag EventRewards.saveFlag Instances.getFlag,coolTimeFlag MatchPresets.saveflagId "
     "Scenarios.checkSaveFlag States.flag TutorialUIs.saveflagId UnitTrees.flag"},
    {"ScenarioFlags", "SaveFlags.scenarioFlag"},
    {"Scenarios", "SaveFlags.useScenarioId Scenarios.nextScenario"},
    {"SeasonPasses", "SeasonPassRewards.seasonPassID"},
    {"Seasons", "SeasonRewards.seasonId"},
    {"SelectBoxes", "CashShops.boxId"},
    {"SetGoods", "Rewards.setGood"},
    {"SetItems", "Rewards.setItem"},
    {"SetTimeBoxes", "Rewards.setTimeBox"},
    {"Shortcuts", "ExchangeShops.shortcutId1,shortcutId2 ItemLockers.shortcutId1,shortcutId2"},
    {"Skills", "GetSkills.skillId Items.skillId Scenarios.banSkill Skills.prevSkill"},
    {"Skills Passives", "RaidGuides.icon"},
    {"Skins", "Items.skinId"},
    {"SoundGroups",
     "Jobs.selectSE Skills.speechSE Tiles.duelBGM Units.dialogSnd,selectSE,retreatSE,criticalSE"},
    {"Sounds", "SoundGroups.snd"},
    {"SpawnerSets", "GuildSiegeTownFacilityByLVs.spawnerSet,spcSpawnerSet"},
    {"SpecialInstances", "Instances.specialType"},
    {"States", "BattleFields.state Instances.state Towns.state UnitTrees.state"},
    {"StickerSets", "Items.stickerId"},
    {"Stickers", "StickerSets.stickerId"},
    {"Storybooks",
     "ScenarioFlags.storyBookId Scenarios.StorybookId StoryMissions.storyID Storybooks.preStorybook"},
    {"StringDefines", "GuildWarCombatActiveFunctions.functionTypeId"},
    {"Teches", "BattleFormationFuncs.techId Soldiers.techId Teches.previous"},
    {"Tiles",
     "AnnihilationWars.tileId1,tileId2 ArenaStages.tile BattleFields.tileId "
     "BattleFieldNpcGroupTypes.bfGroupTile_0,bfGroupTile_1,bfGroupTile_2,bfGroupTile_3,"
     "bfGroupTile_4,bfGroupTile_5 BattleMaps.mainTile CompetitionMaps.tileId "
     "Passives.triggerTileValue ThousandBattles.tileId TileJobCosts.right TileJobDefenses.right"},
    {"TimeBoxes", "SetTimeBoxes.timeBox TimeBoxOrders.boxId"},
    {"TownFunctionGroups",
     "Towns.castleFunctionGroups,foodPlantFunctionGroups,silverPlantFunctionGroups,"
     "foodStorageFunctionGroups,silverStorageFunctionGroups,safeFunctionGroups"},
    {"TownFunctions",
     "CapitalFunctionGroups.foodFunction,silverFunction TownFunctionGroups.lv01Function,lv02Function,"
     "lv03Function,lv04Function,lv05Function,lv06Function,lv07Function,lv08Function,lv09Function,"
     "lv10Function"},
    {"Towns", "Instances.town MatchPresets.town Worldmaps.id,link"},
    {"TutorialFlows", "TutorialFlows.nextId"},
    {"TutorialUIs", "CommonMissions.checkTutorId1 Shortcuts.checkTutorId1"},
    {"UnitTreeNodes", "UnitTreeNodes.unit"},
    {"UnitTrees", "UnitJobLvs.treeId1,treeId2,treeId3,treeId4 UnitTreeNodes.setId"},
    {"Units",
     "ArenaDialogs.speechUnit ArenaGetUnits.unit ArenaScenarios.unit BossSettings.unitid "
     "GuildSiegeObjectByLVs.targetUnit Instances.unit Items.unitId MapObjects.unit "
     "MatchPresets.lordUnitId,mayorUnitId,unitId Missions.unitId01,unitId02,unitId03 RaidGuides.unitId "
     "Raids.unitId RelationLists.unitId ScenarioFlags.unitId Scenarios.needUnit Skins.unitId "
     "Soldiers.unitId Storybooks.needUnit,whitelist ThousandSoldiers.unitId Towers.tower "
     "UnitJobLvs.unitId,unitId2,unitId3,unitId4 UnitPassives.id UnitTreeNodes.getId WorldBosses.bossUnitID"},
    {"Weathers", "ArenaStages.weather,displayWeather BattleMaps.weather Passives.triggerWeatherValue"},
    {"WorldBossPassives", "WorldBosses.fixedBossPassive"},
    {"WorldBossSeasons", "WorldBossOfferings.seasonId WorldBossShops.seasonId WorldBossTiers.seasonId"},
    {"WorldBosses", "WorldBossDmgRewards.bossId WorldBossSeasons.WorldBossID"},
};

// Reward references: a reward type and the id that it makes one of the tables here.
constexpr const char* rewardTables[] = {"Rewards", "RewardRanks", "RewardVips", "RewardLvs"};
// Each group names two columns, the type first and the id second; CheckRewards and CheckSources
// count on that order. The type is an index into rewardTables, so type 2 with id 5 needs a row 5
// in RewardVips. Types beyond that list are not looked up.
constexpr const char* rewards =
    "Achievements.type0,reward0 CashShops.type0,reward0 CommonMissions.type0,reward0 "
    "CommonRewards.type0,reward0 DailyGifts.type,reward EventRewards.rewardType,rewardId "
    "GoodsShops.type0,reward0 GuildSiegeTownFacilities.type0,reward0 "
    "GuildWeeklyMissions.adminRewardType,adminReward GuildWeeklyMissions.guildRewardType,guildReward "
    "GuildWeeklyMissions.masterRewardType,masterReward GuildWeeklyMissions.soloRewardType,soloReward "
    "Instances.type0,reward0 Mails.type0,reward0 "
    "RankUpGiftRewards.rewardType,reward RankingRewards.type0,reward0 Scenarios.type0,reward0 "
    "Scenarios.type1,rewardM1 Scenarios.type2,rewardM2 Scenarios.type3,rewardM3 Scenarios.typeH,rewardH "
    "Scenarios.typeH1,rewardM1H Scenarios.typeH2,rewardM2H Scenarios.typeH3,rewardM3H "
    "Scenarios.typeC,rewardC Scenarios.typeC1,rewardM1C Scenarios.typeC2,rewardM2C "
    "Scenarios.typeC3,rewardM3C StoryMissions.rewardType,reward ThousandBattles.Type1,reward1 "
    "Tiers.type0,reward0 Towns.type0,reward0 Towns.type1,reward1 Towns.popularityType,popularityReward "
    "TreasureChanges.minusRewardType,minusReward TreasureChanges.itemRewardType,itemReward "
    "TreasureChanges.itemRewardType2,itemReward2";

// Columns with what players can come to: items, save flags, and the kinds of boxes that hold items. All
// rewards above are given, too.
constexpr const char* given =
    "BoxShops.boxType EventRewards.saveFlag GuildPresents.item GuildShops.item HonorShops.item "
    "Instances.setFlag MarketShops.itemId PurchaseEvents.itemId Scenarios.id SeasonRewards.replaceitemId "
    "SecretShops.item SelectBoxes.boxType States.flag TimeBoxRatios.itemId TradeShops.item "
    "UnitTreeNodes.goldBonusItem VIPShops.item";

// Items and save flags that rules give without any table, or that newcomers begin with.
constexpr const char* givenByRules =
    "3019 3022 3027 3051 3100010 3100041-3100043 3100058-3100059 3100090-3100093 3100132 3100224 3100271 "
    "3100291 3100318 3100362";

// Columns that make something of something else: whoever has all that the first one names can come to what
// the others name.
constexpr struct {
    // Both sides lie in the same table, since CheckSources uses one row number for both. Only the
    // first column of the left side is read, while the right side may name several.
    const char *from, *to;
} ways[] = {{"CraftTreasures.recipe", "CraftTreasures.resultTreasure"},
            {"ExchangeShops.tradeItemID", "ExchangeShops.itemId"},
            {"ItemRatios.boxType", "ItemRatios.itemId,replaceitemId"},
            {"Mixes.mixId", "Mixes.id"},
            {"Rewards.id", "Rewards.setGood,setItem"},
            {"SaveFlags.useScenarioId", "SaveFlags.id"},
            {"SetItems.id", "SetItems.item"},
            {"StoryStampBoxes.needItemId", "StoryStampBoxes.boxType"},
            {"TicketShops.itemtype", "TicketShops.item"}};

// Columns with items and save flags that players need for something, or are promised.
constexpr const char* needed =
    "BoxShops.needItemId CommonMissions.checkFlag CraftTreasures.recipe ExchangeShops.tradeItemID "
    "Instances.getFlag Mixes.mixId RuneBoxShops.needItemId Runes.reinforceType Scenarios.checkSaveFlag "
    "Seasons.itemId StoryStampBoxes.needItemId TicketShops.itemtype TreasureMixes.mixId "
    "TutorialUIs.saveflagId UnitTreeNodes.steleId,soulId,ticketID UnitTrees.flag WorldBossOfferings.itemId";

// Items that rules take without any table.
constexpr const char* neededByRules =
    "3050002-3050003 3090007-3090011 3090021-3090024 3100028-3100030 3100060 3100076 3100109 3100133 3100167 "
    "3100207 3100269 3100291 3100318";

// Columns with kinds of goods that players need, and with those that they get. Rewards give goods, too.
constexpr const char* neededGoods =
    "BattleFormationFuncs.goodType BattleFormations.goodType BoxShops.goodType GoodsShops.goodType "
    "GuildSiegeTownFacilities.costType HonorShops.goodType MarketShops.goodType SecretShops.goodType "
    "Soldiers.upType Storybooks.goodsType Teches.cType ThousandBattles.goodsType TradeShops.goodType "
    "TreasureChanges.changeCostType TreasureEnhances.goodsType VIPShops.goodType "
    "WorldBossOfferings.goodsType";
// A kind of goods counts as given as soon as one row names it, whatever the amount or the price in
// that row.
constexpr const char* givenGoods = "ExchangeShops.goodsType TimeBoxRatios.goodsType";

// Goods that rules take without any table, and goods that they give: taxes, the spoils of sieges, tickets
// that come back, and what purchases and deeds for a guild are worth.
constexpr EnumData::GoodsType goodsNeededByRules[] = {EnumData::GoodsType::Gold, EnumData::GoodsType::Exploit,
                                                      EnumData::GoodsType::Trace};
// CheckGoods starts out with these, so a column of needed goods may name them though no row gives
// them.
constexpr EnumData::GoodsType goodsGivenByRules[] = {
    EnumData::GoodsType::Food,      EnumData::GoodsType::Silver,   EnumData::GoodsType::Stamp,
    EnumData::GoodsType::Fame,      EnumData::GoodsType::VipPoint, EnumData::GoodsType::AnnihilationTicket,
    EnumData::GoodsType::GuildPoint};

// Lists whose entries belong together by their position.
constexpr const char* parallelLists =
    "AIs.aiRole,aiSet AISets.tendencyParts,spellParts AISets.hpRecoverTendency,hpRecoverSpell "
    "AISets.mpRecoverTendency,mpRecoverSpell ArenaDialogs.speechUnit,speechWindow,speech "
    "ArenaStages.globalPassiveType,globalPassive AutoEquips.Lv,equip BattleFormationFuncs.goodType,cost "
    "BattleFormationFuncs.effectType,effectVal "
    "BattleFormations.effectType,effectTarget,effectAttribute,effectValue BattleRules.passiveId,passiveVal "
    "BoxShops.openCount,goodType,cost,needItemId,needItemCount Conditions.markerName,viewLoc "
    "DailyGifts.type,reward ExchangeShops.itemId,goodsType,amount,cost,maxNum,storage "
    "GameModeRules.fairTreasureEnhance,fairTreasureEnhancePassive,fairRune,fairRuneSet,fairRuneEnhance "
    "GetSkills.skillId,lv "
    "GuildPresents.contribution,maxLimit GuildSiegeCommanders.passiveId,passiveVal "
    "GuildWarTowns.attackerAmount,defenderAmount GuildWeeklyMissions.checkVal,checkCompare "
    "Items.passive,passiveVal JobTypes.job,lv Jobs.passive,passiveVal LinkedGoodses.productID,saleCount "
    "LordEffects.level,effectVal,effectTime,coolTime,silver MatchPresets.unitId,unitLv,slot "
    "MatchPresets.soldierId,soldierLv MayorEffects.level,effectVal Mixes.mixId,cnt "
    "PurchaseEvents.slotName,itemId,price,priceString RaidGuides.icon,description "
    "RankUpGiftRewards.lordRank,rewardType,reward RelationLists.baseStatType,baseStatVal "
    "RelationLists.isBuff,passiveType,passiveUnitCount,passive RewardLvs.reward,lv RewardRanks.reward,rank "
    "RewardVips.reward,vipLv RunePassiveExps.needEXP,expSum RuneSets.type,mainStat "
    "Scenarios.checkSaveFlag,needUnit SetGoods.good,min,max SetItems.item,min,max "
    "SetTimeBoxes.timeBox,min,max Shortcuts.quick,quickDetail StoryMissions.missionCount,rewardType,reward "
    "Teches.cType,cVal,needRank TierUps.tier,atkUp,defUp,intUp,agiUp,morUp TreasureMixes.mixId,cnt "
    "UnitJobLvs.type,typeTree,treeId1,num1,typeUp,treeId2,unitId2,equipLv,num2,typeLv,treeId3,unitId3,lv,"
    "num3,typejobLv,treeId4,unitId4,jobLv4,num4,num5 UnitTrees.flag,value Units.passive,passiveVal "
    "UserSpells.effectTarget,targetAmount VipFeatures.vipLV,val WeakPassives.weakAttackType,weakOpenType";

// Lists of levels or amounts: each entry is above the one before.
constexpr const char* risingLists =
    "AutoEquips.Lv JobTypes.lv LordEffects.level MayorEffects.level "
    "RankUpGiftRewards.lordRank RewardLvs.lv RewardRanks.rank RewardVips.vipLv StoryMissions.missionCount "
    "VipFeatures.vipLV";

// Columns that count up from a number, row by row.
constexpr struct {
    // One column for each entry, as Run takes only the first that the name yields.
    const char* column;
    // What the first row holds. Stages of ThousandBattles start at 0, so the fourth row must hold
    // 3.
    int first;
} counts[] = {{"CapitalFunctionGroups.id", 1},
              {"DigitValues.id", 1},
              {"GuildWarLevelExps.id", 1},
              {"Guilds.level", 1},
              {"LevelExps.id", 1},
              {"SoldierSlots.id", 1},
              {"ThousandBattles.stage", 0},
              {"Vips.id", 0}};

// Columns with the experience that a level needs to the next one, and with the sum at which it begins: each
// level begins where the one before ends, and the last has no end. They stand in rows, or in lists of one
// row.
constexpr const char* levels =
    "Guilds.needExp,expSum LevelExps.armorNeedEXP,armorExpSum "
    "LevelExps.unitNeedEXP,unitExpSum LevelExps.userNeedEXP,userExpSum LevelExps.weaponNeedEXP,weaponExpSum "
    "RunePassiveExps.needEXP,expSum Vips.needVipPoint,vipPointSum";

// Pairs of columns of which the first is at most the second.
constexpr const char* limits =
    "ArenaLevels.shopUnitMin,shopUnitMax ArenaLevels.shopUnitMax,shopCountMin "
    "ArenaLevels.shopCountMin,shopCountMax";

// Tables with a row for each row of another one.
constexpr struct {
    // The first table must have all ids of the second. More rows than that in the first one are
    // not reported, so the rule works in one direction.
    const char *table, *others;
} companions[] = {{"GetSkills", "JobTypes"}, {"TierUps", "JobTypes"}, {"Worldmaps", "Towns"}};

// Matrices with a number for each pair.
constexpr struct {
    // The matrix needs columns called left and right. The other two tables give the ids that have
    // to meet there, each of one with each of the other.
    const char *matrix, *left, *right;
} fullMatrices[] = {{"GuildWarTileCorpsCosts", "GuildWarCorpsJobs", "GuildWarTileTypes"},
                    {"JobRelations", "JobTypes", "JobTypes"},
                    {"TileJobCosts", "JobTypes", "Tiles"},
                    {"TileJobDefenses", "JobTypes", "Tiles"}};

// Columns that name pictures, sounds and templates. Where a path has two places, two columns fill them.
constexpr struct {
    // In a path with {0} alone, each text of each column makes a path of its own, and a second {0}
    // takes the same text again. In a path with {1}, a group's first column fills {0} and its last
    // one {1}, so such a group must name two columns of one table.
    const char *path, *columns;
} files[] = {
    {"Events/{0}",
     "ArenaStages.eventScript BattleMaps.eventScript RelationLists.eventScript Scenarios.eventScript "
     "Towns.eventScript TutorialFlows.EventScript"},
    {"MapObject/{0}", "MapObjects.xml"},
    {"Prefabs/ConditionPrefabs/{0}", "Conditions.prefab"},
    {"Prefabs/EffectPrefabs/GuildWar/{0}",
     "GuildWarCombatActions.attackCheckPrefab,damagedEffectPrefab,damagedEffectPrefabOnWater "
     "GuildWarPings.pingPrefab "
     "GuildWarTileEffects.tileEffectPrefab"},
    {"Prefabs/EffectPrefabs/GuildWar/{0}_L", "GuildWarCombatActions.attackEffectPrefab"},
    {"Prefabs/EffectPrefabs/{0}", "Passives.applyEffect Skills.fxPrefab,sfxPrefab"},
    {"Prefabs/GUIPrefabs/Multiplay/Competition/{0}", "GameModeRules.rulePrefab"},
    {"Prefabs/GuildWar_MapObject/{0}", "GuildWarBuildings.prefab"},
    {"Prefabs/UnitClass/{0}", "Conditions.markerName"},
    {"Sound/SE/{0}", "Conditions.castSE,clearSE Jobs.moveSE Skills.SE,specialSE"},
    {"Sound/{0}", "Sounds.path"},
    {"TextureAtlas/BattleMap/{0}", "BattleMaps.prefab"},
    {"TextureAtlas/Condition/Condition_icon:{0}", "Conditions.icon"},
    {"TextureAtlas/Corps/{0}/01/ANI_Corps#{0}#01",
     "GuildWarCorpsJobs.corpsPrefab1,corpsPrefab2,corpsPrefab3,shipPrefab "
     "GuildWarSiegeWeapons.temporaryPrefab"},
    {"TextureAtlas/CutIn/{0}", "Scenarios.cutInImage"},
    {"TextureAtlas/EventMap/{0}", "EventMaps.prefab"},
    {"TextureAtlas/EventUnit/{0}/ANI_EventUnit#{0}", "Units.eventPrefab"},
    {"TextureAtlas/Face/{0}", "Faces.face RankUpGifts.faceTexture"},
    {"TextureAtlas/GameModeRule/{0}", "GameModeRuleItems.icon"},
    {"TextureAtlas/Magic/{0}", "Passives.iconDeco Skills.icon"},
    {"TextureAtlas/Magic/{0}:{1}",
     "ExpandPassiveDamages.atlas,icon ExpandPassiveItems.atlas,icon ExpandPassiveMelees.atlas,icon "
     "ExpandPassiveSkills.atlas,icon GuildWarCombatActiveFunctions.atlas,icon "
     "GuildWarPassiveAttributes.atlas,icon Passives.atlas,icon"},
    {"TextureAtlas/Mission/Mission:{0}", "Achievements.icon CommonMissions.icon"},
    {"TextureAtlas/StageSelect/Battle/{0}", "RelationLists.battleImage Scenarios.battleImage"},
    {"TextureAtlas/UI/Buildings:{0}", "TownFunctionGroups.icon"},
    {"TextureAtlas/UI/Chronicles/{0}/{1}", "Scenarios.atlas,chartImage"},
    {"TextureAtlas/UI/Guild/Siege/{0}", "GuildSiegeTownFacilities.thumbnail"},
    {"TextureAtlas/UI/Guild/{0}", "Guilds.bgTexture"},
    {"TextureAtlas/UI/GuildWar:{0}", "GuildWarCorpsJobs.emblem"},
    {"TextureAtlas/UI/Icon/{0}", "MapObjects.marker RankUpGifts.icon"},
    {"TextureAtlas/UI/Items/{0}/{1}", "Items.atlas,icon Runes.atlas,icon"},
    {"TextureAtlas/UI/LeaderEffect:{0}", "LordEffects.icon MayorEffects.icon"},
    {"TextureAtlas/UI/PVE/Arena/BattleMapImages/{0}", "ArenaStages.battleMapImage"},
    {"TextureAtlas/UI/PVE/Arena/TileImages/{0}", "Tiles.tileIcon"},
    {"TextureAtlas/UI/PVP/BattleMapImages/{0}",
     "AnnihilationWars.battleMapImage CompetitionMaps.battleMapImage"},
    {"TextureAtlas/UI/PVP/CompetitionBox/{0}", "TimeBoxes.icon"},
    {"TextureAtlas/UI/PVP/CompetitionTierIcon/{0}", "Tiers.icon"},
    {"TextureAtlas/UI/PVP/ReagueIcons/{0}", "Leagues.icon"},
    {"TextureAtlas/UI/PVP/SeasonIcons/{0}", "Seasons.seasonTexture"},
    {"TextureAtlas/UI/ShopIcon/{0}",
     "BoxShops.icon,itemTypeIcon CashShops.texture GoodsShops.texture StoryStampBoxes.icon"},
    {"TextureAtlas/UI/Sticker/{0}", "StickerSets.thumbnail Stickers.icon"},
    {"TextureAtlas/UI/StorybookCover/StorybookCover:{0}", "Storybooks.image"},
    {"TextureAtlas/UI/Synergy:{0}", "ArenaSynergies.icon"},
    {"TextureAtlas/UI/Tech:{0}", "Teches.icon"},
    {"TextureAtlas/UI/Thousand/Gate/{0}", "ThousandBattles.gatePrefab"},
    {"TextureAtlas/UI/Thousand/Minimaps/{0}", "ThousandBattles.miniMap"},
    {"TextureAtlas/UI/Thousand/{0}", "ThousandBattles.bgTexture"},
    {"TextureAtlas/UI/UnitTicket/{0}", "UnitTrees.ticketIcon"},
    {"TextureAtlas/UI/Weather:{0}", "Weathers.icon"},
    {"TextureAtlas/WorldMap/Force:{0}", "Towns.forcePrefab"},
    {"TextureAtlas/WorldMap/Place/{0}", "BattleFields.prefab"},
    {"TextureAtlas/WorldMap/Town/{0}", "Towns.prefab,bgTexture"},
};

// Rows that the client finds by a fixed id.
constexpr struct {
    // Single ids and ranges with both ends included, separated by spaces, as IdsOf reads them.
    const char *table, *ids;
} fixedRows[] = {
    {"AIs", "9500001-9500012"},
    {"CommonMissions", "4970058"},
    {"CommonRewards", "4990001-4990004"},
    {"CompetitionModes", "14000001-14000002"},
    {"Conditions", "2100001-2100018 2100073 2100999"},
    {"EventMaps", "4100015"},
    {"ExpandPassiveMelees", "1"},
    {"GameModeRules", "0-20"},
    {"GuildWarConstants", "15280001-15280027 15280036-15280048 15280132-15280135 15280137-15280138"},
    {"GuildWarPassives", "15240001-15240126"},
    {"GuildWarPings", "15520001-15520002"},
    {"GuildWarSiegeWeapons", "15470001-15470002"},
    {"ItemLockers", "6220027 6220029"},
    {"Items",
     "3043622-3043623 3050001-3050003 3090001-3090011 3100028-3100030 3100037 3100041-3100043 3100060 "
     "3100108 3100132-3100133 3100207 3100269 3100271 3100291 3100318 3100362"},
    {"MapObjects", "4300165"},
    {"Passives", "2200091 2200122 2200234-2200240 2200242-2200253 2200403-2200408"},
    {"RankUpGifts", "9900001-9900003"},
    {"Rankings", "7300001 7300003 7300013-7300017"},
    {"RuneBoxShops", "13040001-13040004"},
    {"Scenarios", "4110001"},
    {"ShopOrders", "5080001-5080007"},
    {"Skills", "2000999-2001002"},
    {"Soldiers", "1600208 1600210 1600212"},
    {"SoundGroups", "9218001-9218004 9218007-9218008"},
    {"SpecialInstances", "4790001-4790003"},
    {"States", "4600000 4600019"},
    {"StoryStampBoxes", "6210001-6210002"},
    {"Storybooks", "6100002"},
    {"StringDefines",
     "9000480-9000487 9000504-9000505 9001000-9001007 9005060 9009000-9009006 9009141-9009142 "
     "9009144-9009148 9010036 9010121-9010133"},
    {"Tiles", "4200001-4200002 4200004 4200017"},
    {"TutorialFlows", "4110101"},
    {"Units", "1100001"},
};

// A column of a table whose rows are read without knowing their type.
struct Column {
    // Neither pointer owns what it points to. Both come from the global tables, and a Column is
    // only good for as long as those stay in place.
    const TableBase* table;
    // Must belong to the row type of the table above, because its offset is applied to that
    // table's rows as it is.
    const RowType::Column* column;

    // Adds the column's offset to the start of the row. The row has to lie between 0 and the
    // table's size, as nothing is checked here.
    const std::byte* At(int row) const { return table->RowAt(row) + column->offset; }
    // The numbers of a cell; a single one as a list of one.
    Ints Numbers(int row) const {
        // A single number is wrapped where it lies, as a list of length 1 that points into the
        // row; nothing is copied. The column has to be of type int_ or ints, because any other
        // cell would be read as if it were a list of numbers.
        return column->type == ColumnType::int_ ? Ints(reinterpret_cast<const int*>(At(row)), 1)
                                                : *reinterpret_cast<const Ints*>(At(row));
    }
    // The texts of a cell; a single one as a list of one, and none for numbers.
    Texts Words(int row) const {
        // Picks the reading by the column's type. For a column of numbers the list is empty, so a
        // loop over it does nothing and its entry 0 is an empty text.
        return column->type == ColumnType::text    ? Texts(reinterpret_cast<const Text*>(At(row)), 1)
               : column->type == ColumnType::texts ? *reinterpret_cast<const Texts*>(At(row))
                                                   : Texts();
    }
    // The number of entries in a cell, for comparing lists that may hold different types. A column
    // of type int_ has the size 1, so it matches a list with exactly one entry.
    int Size(int row) const {
        return column->type == ColumnType::texts ? reinterpret_cast<const Texts*>(At(row))->size()
                                                 : Numbers(row).size();
    }
};

// Finds a table by its exact name. The exception makes a misspelt name in the rules show at once;
// with an empty result the rule would check nothing and seem to be kept.
const TableBase& TableNamed(std::string_view name) {
    const auto tables = Tables().tables();
    // The list holds pointers to tables, and the search compares the name of each table with the
    // one wanted.
    const auto table = std::ranges::find(tables, name, &TableBase::name);
    if (table == tables.end()) throw std::invalid_argument("no table " + std::string(name));
    return **table;
}

Column ColumnNamed(const TableBase& table, std::string_view name) {
    // Bound by reference, because the Column returned below keeps a pointer to an entry of this
    // list.
    const auto& columns = table.rowType().columns;
    const auto column = std::ranges::find(columns, name, &RowType::Column::name);
    if (column == columns.end())
        throw std::invalid_argument("no column " + std::string(name) + " in " + table.name());
    return {&table, &*column};
}

// Turns "Table.column,column Table.column" into Columns, in the order of the text. The checks rely
// on that order: "Tiers.type0,reward0" puts the type at 0 and the id at 1. Groups of different
// tables may stand in one text, so the result can mix tables.
std::vector<Column> ColumnsNamed(std::string_view names) {
    std::vector<Column> columns;
    for (const std::string_view group : text::Split(names, ' ')) {
        // Splits "AIs.aiRole,aiSet" into the table AIs and the names aiRole and aiSet, which are
        // then looked up in that one table.
        const auto dot = group.find('.');
        const TableBase& table = TableNamed(group.substr(0, dot));
        for (const std::string_view name : text::Split(group.substr(dot + 1), ','))
            columns.push_back(ColumnNamed(table, name));
    }
    return columns;
}

// Holds the findings of one run. Its checks return nothing and only add to m_problems, so a new
// check needs a method that reports and a line in Run that calls it.
class ContentCheck {
public:
    // Hands the content on to ContentFiles, which answers whether a file exists and brings some
    // checks of its own.
    explicit ContentCheck(const engine::Resources& content) : m_content(content) {}

    // Meant to be called once for each object, since the findings are moved out at the end.
    std::vector<std::string> Run() {
        for (const auto& [tables, columns, base] : references) CheckReferences(tables, columns, base);
        // The text is split here, so that each call gets one group: its columns belong to the same
        // table and are read together, row by row. The same holds for the lists below that are
        // split in this way, while columns of risingLists stand alone and are passed one at a
        // time.
        for (const auto columns : text::Split(rewards, ' ')) CheckRewards(ColumnsNamed(columns));
        for (const auto columns : text::Split(parallelLists, ' ')) CheckLengths(ColumnsNamed(columns));
        for (const Column& column : ColumnsNamed(risingLists)) CheckRising(column);
        // Only the first column is taken, as a rule about counting names just one.
        for (const auto& [name, first] : counts) CheckCount(ColumnsNamed(name)[0], first);
        for (const auto columns : text::Split(levels, ' ')) CheckLevels(ColumnsNamed(columns));
        for (const auto columns : text::Split(limits, ' ')) CheckLimit(ColumnsNamed(columns));
        for (const auto& [table, others] : companions) CheckCompanions(TableNamed(table), TableNamed(others));
        for (const auto& [matrix, left, right] : fullMatrices)
            CheckPairs(TableNamed(matrix), TableNamed(left), TableNamed(right));
        CheckPlaces();
        CheckSources();
        CheckHeroes();
        CheckBossShops();
        // The ids are looked up one by one, so each missing row of a range gets its own entry.
        for (const auto& [table, ids] : fixedRows)
            for (const int id : IdsOf(ids))
                if (!TableNamed(table).Contains(id)) Report(TableNamed(table), id, "is missing");
        // Goes through all tables rather than a list of rules, so a new table with a country
        // column is covered without any change here.
        for (const TableBase* const table : Tables().tables()) CheckCountries(*table);
        // A group is passed whole, because a path with two places needs both columns of the same
        // row.
        for (const auto& [path, columns] : files)
            for (const std::string_view group : text::Split(columns, ' '))
                CheckFiles(path, ColumnsNamed(group));
        // These checks belong to ContentFiles and return their findings as lists, which are joined
        // to the end of what the rules have found.
        for (const auto& found : {m_content.CheckTables(), m_content.CheckTexts(), m_content.CheckTemplates(),
                                  m_content.CheckScripts(), m_content.CheckStrikes()})
            m_problems.insert(m_problems.end(), found.begin(), found.end());
        // Without the move the whole list would be copied, since a member isn't moved out of its
        // object by itself.
        return std::move(m_problems);
    }

private:
    // A row of a matrix goes by its left key.
    static int IdOf(const TableBase& table, int row) {
        // A table with an id column is known by that column, wherever it stands in the row.
        // Otherwise the first column serves as the name of the row, so in a table without an id
        // the order of the columns matters for reports.
        const auto& columns = table.rowType().columns;
        const auto id = std::ranges::find(columns, "id", &RowType::Column::name);
        // Only the first number of the cell is used, and the chosen column has to hold numbers.
        return Column{&table, id == columns.end() ? &columns[0] : &*id}.Numbers(row)[0];
    }
    // The common form of a finding: table, id, problem. The id is passed in rather than a row, so
    // a row that doesn't exist can be reported as missing.
    void Report(const TableBase& table, int id, std::string_view problem) {
        m_problems.push_back(Format("{0} {1}: {2}", table.name(), id, problem));
    }
    // Puts the column's name before the problem and finds the id of the row. CheckLimit, for
    // example, ends up with "ArenaLevels 3: shopUnitMin is more than 5, its shopUnitMax".
    void Report(const Column& column, int row, std::string_view problem) {
        Report(*column.table, IdOf(*column.table, row), Format("{0} {1}", column.column->name, problem));
    }

    // The ids of "5 7-9".
    static std::vector<int> IdsOf(std::string_view ranges) {
        // Expands the text in its own order. Ranges that overlap would yield an id twice; nothing
        // is sorted or removed.
        std::vector<int> ids;
        for (const std::string_view range : text::Split(ranges, ' ')) {
            // Without a dash, find returns npos, and npos + 1 is 0, so the whole text is parsed as
            // the end. The start below is then the whole text as well, and "5" becomes the range
            // from 5 to 5. For "7-9" the two parts are 9 and 7.
            const int last = *text::Parse<int>(range.substr(range.find('-') + 1));
            for (int id = *text::Parse<int>(range.substr(0, range.find('-'))); id <= last; ++id)
                ids.push_back(id);
        }
        return ids;
    }

    // Looks up each positive number of each cell in the named tables and reports it when none of
    // them has it. Numbers of 0 and below are skipped before the base is added, so an empty cell
    // doesn't turn into the id of the base itself.
    void CheckReferences(std::string_view tableNames, std::string_view columns, int base) {
        std::vector<const TableBase*> tables;
        // The tables are looked up once, before the loops over the rows, and kept as pointers
        // because TableBase is used by its address here.
        for (const std::string_view name : text::Split(tableNames, ' ')) tables.push_back(&TableNamed(name));
        for (const Column& column : ColumnsNamed(columns))
            for (int row = 0; row < column.table->size(); ++row)
                for (const int id : column.Numbers(row))
                    if (id > 0 && std::ranges::none_of(tables, [&](const TableBase* table) {
                            // The base belongs to the rule, not to a table, so it is the same for
                            // all tables of one rule.
                            return table->Contains(base + id);
                        }))
                        Report(column, row, Format("names {0}, which is not in {1}", base + id, tableNames));
    }

    // Reports rows that are open in no country, so that nobody ever sees them.
    void CheckCountries(const TableBase& table) {
        // The column is sought by name, because tables have it in different places or not at all.
        const auto& columns = table.rowType().columns;
        const auto country = std::ranges::find(columns, "country", &RowType::Column::name);
        // Tables without such a column pass. One that holds something other than a single number
        // is left out too, as the test below reads one mask.
        if (country == columns.end() || country->type != ColumnType::int_) return;
        const Column column{&table, &*country};
        // The mask has a bit for each place where the row is open, so only 0 means that it is open
        // nowhere. Other values are not examined further.
        for (int row = 0; row < table.size(); ++row)
            if (column.Numbers(row)[0] == 0) Report(column, row, "opens it nowhere");
    }

    // Builds the path for each name in the columns and asks the content for it. An empty name
    // means that the row uses no file, and is passed over.
    void CheckFiles(std::string_view path, const std::vector<Column>& columns) {
        const auto check = [&](const Column& column, int row, const std::string& name) {
            if (!m_content.Has(name)) Report(column, row, Format("names {0}, which is missing", name));
        };
        // Decides how the columns are read: with {1} they form a pair, without it they are
        // independent of each other.
        const bool isPair = path.find("{1}") != std::string_view::npos;
        for (const Column& column : columns)
            for (int row = 0; row < column.table->size(); ++row) {
                // The last column of the group. In a pair that is the second one; in a group
                // without a pair the value goes unused.
                const Text second = columns.back().Words(row)[0];
                // The loop comes by once for each column, but a pair should be checked once for
                // each row, so only the turn of the first column does it. For "Items.atlas,icon"
                // that is the turn of atlas, and a missing file is reported under icon.
                if (isPair && &column == &columns[0] && !second.empty())
                    check(columns.back(), row, Format(path, column.Words(row)[0], second));
                // Here the cell may be a list, and each of its texts is a file of its own.
                for (const Text name : column.Words(row))
                    if (!isPair && !name.empty()) check(column, row, Format(path, name));
            }
    }

    // Takes a type column and an id column and compares them entry by entry, so a row may hold one
    // reward or a list of them.
    void CheckRewards(const std::vector<Column>& typeAndId) {
        for (int row = 0; row < typeAndId[0].table->size(); ++row) {
            // Both are views into the same row, so the entry i of one belongs to the entry i of
            // the other.
            const Ints types = typeAndId[0].Numbers(row), ids = typeAndId[1].Numbers(row);
            // The ids set the length. Where the list of types is shorter, the missing type reads
            // as 0, which is the table Rewards.
            for (int i = 0; i < ids.size(); ++i) {
                // An id of 0 or below means no reward. Types outside rewardTables have no table
                // here in which the id could be looked up, and the test also keeps the index below
                // within bounds.
                if (ids[i] <= 0 || types[i] < 0 || types[i] >= static_cast<int>(std::size(rewardTables)))
                    continue;
                const char* const table = rewardTables[types[i]];
                if (!TableNamed(table).Contains(ids[i]))
                    Report(typeAndId[1], row, Format("names {0}, which is not in {1}", ids[i], table));
            }
        }
    }

    // Measures the columns of a group against its first one, in every row. The first is compared
    // with itself and never differs, so a finding names one of the others, such as "cost has 3
    // entries, goodType has 2". When the first is the wrong one, all the others are reported.
    void CheckLengths(const std::vector<Column>& columns) {
        for (int row = 0; row < columns[0].table->size(); ++row)
            for (const Column& column : columns)
                if (const int size = column.Size(row), first = columns[0].Size(row); size != first)
                    Report(column, row,
                           Format("has {0} entries, {1} has {2}", size, columns[0].column->name, first));
    }

    // Looks within each cell, not from row to row.
    void CheckRising(const Column& column) {
        for (int row = 0; row < column.table->size(); ++row) {
            const Ints numbers = column.Numbers(row);
            // Finds two neighbours of which the left is at least as great as the right. 1, 5, 9
            // passes, and 1, 5, 5 is reported because equal entries don't rise either. A list with
            // no entry or just one has no neighbours and passes.
            if (std::ranges::adjacent_find(numbers, std::greater_equal()) != numbers.end())
                Report(column, row, "doesn't rise");
        }
    }

    // Compares each row with the number that its position calls for. After a gap all later rows
    // are off as well, so one missing row leads to a finding for each row behind it.
    void CheckCount(const Column& column, int first) {
        for (int row = 0; row < column.table->size(); ++row)
            if (column.Numbers(row)[0] != first + row)
                Report(column, row, Format("should be {0}", first + row));
    }

    // Compares two columns of the same row, and only their first entries. Equal values are
    // allowed. The finding is put down to the lower limit, though the upper one may be what needs
    // changing.
    void CheckLimit(const std::vector<Column>& leastAndMost) {
        const Column &least = leastAndMost[0], &most = leastAndMost[1];
        for (int row = 0; row < least.table->size(); ++row)
            if (const int limit = most.Numbers(row)[0]; least.Numbers(row)[0] > limit)
                Report(least, row, Format("is more than {0}, its {1}", limit, most.column->name));
    }

    // Checks that needs and sums fit together. Needs of 10, 20, 0 go with sums of 0, 10, 30: the
    // first level ends at 0 + 10, the second at 10 + 20, and the third has no need because no
    // level follows.
    void CheckLevels(const std::vector<Column>& needAndSum) {
        const Column &need = needAndSum[0], &sum = needAndSum[1];
        const int rows = need.table->size();
        // The type of the need column tells the two layouts apart. Single numbers mean one level
        // for each row and a chain through the whole table; lists mean a chain of levels within
        // each row.
        const bool isInRows = need.column->type == ColumnType::int_;
        for (int row = 0; row < rows; ++row) {
            // In the layout with rows both have one entry, and the loop below runs once.
            const Ints needs = need.Numbers(row), sums = sum.Numbers(row);
            for (int i = 0; i < needs.size(); ++i) {
                // The last level is the last row in the one layout and the last entry of the list
                // in the other.
                const bool isLast = isInRows ? row + 1 == rows : i + 1 == needs.size();
                // A need of 0 or less marks the end of the chain, and it must stand at the last
                // level and nowhere else. The comparison catches both mistakes: a last level that
                // still needs something, and an earlier one that needs nothing.
                if ((needs[i] <= 0) != isLast) {
                    Report(need, row, isLast ? "has no end" : "ends too early");
                } else if (!isLast) {
                    // The next sum stands in the next row or in the next entry. The row exists,
                    // because the last level never gets here.
                    const int next = isInRows ? sum.Numbers(row + 1)[0] : sums[i + 1];
                    // Added in 64 bits, because a large sum and its need could go beyond an int
                    // together, and the overflow would be undefined.
                    if (next != std::int64_t{sums[i]} + needs[i])
                        Report(sum, row, Format("and need don't lead to {0}, the next one's", next));
                }
            }
        }
    }

    // Reports what lies on the world map where the player can't look.
    void CheckPlaces() {
        // Shared by the loops below, whose row types name their coordinates differently. It takes
        // the numbers of the table as they are and converts them itself.
        const auto check = [this](const TableBase& table, int id, int x, int y) {
            const engine::Vec3 place =
                Util::GetScreenPosByPixelPos({static_cast<float>(x), static_cast<float>(y)});
            // The position is measured from the middle of the map, so its size without the sign is
            // compared with half the map's width and height. A place right on the edge is still
            // allowed.
            if (std::abs(place.x) > halfWorldMap.x || std::abs(place.y) > halfWorldMap.y)
                Report(table, id, Format("can't be reached at {0}, {1} of the world map", x, y));
        };
        for (const Town& town : Rows<Town>()) check(Rows<Town>(), town.id, town.position_X, town.position_Y);
        for (const Cloud& cloud : Rows<Cloud>()) check(Rows<Cloud>(), cloud.id, cloud.posX, cloud.posY);
        for (const BattleField& field : Rows<BattleField>())
            check(Rows<BattleField>(), field.id, field.position_X, field.position_Y);
        // Of the instances only those of the tutorial with a fixed entry are checked for their
        // place; the others are passed over.
        for (const Instance& instance : Rows<Instance>())
            if (instance.eventType == ToInt(EnumData::EventType::Tutorial) &&
                instance.entry == ToInt(EnumData::InstanceEntry::Fix))
                check(Rows<Instance>(), instance.id, instance.x, instance.y);
    }

    // Reports what players need and can't come to, once for each thing.
    void CheckSources() {
        // One set for all kinds of things: items, save flags, scenarios, rewards and sets are told
        // apart by their ids alone. The steps below depend on their order: first what is given
        // outright, then what can be made of it, and only then the needs.
        std::set<int> found;
        const auto add = [&](const Column& column, int row) {
            // Takes all numbers of a cell, and leaves out 0 and below, which stand for nothing.
            for (const int id : column.Numbers(row))
                if (id > 0) found.insert(id);
        };
        // Gathers the columns first, so that one loop can read them all. The list may contain a
        // column twice, which does no harm, as the set keeps an id once.
        std::vector<Column> sources = ColumnsNamed(given);
        // Of each pair only the id column counts. The type isn't looked at, so the id goes in
        // whichever table it belongs to.
        for (const auto typeAndId : text::Split(rewards, ' ')) sources.push_back(ColumnsNamed(typeAndId)[1]);
        // A column that refers to Rewards names rewards that are given, too. Their ids are the way
        // into Rewards.setGood and Rewards.setItem further down, so a new entry for Rewards in the
        // references widens what counts as given.
        for (const auto& [tables, columns, base] : references)
            if (std::string_view(tables) == "Rewards")
                for (const Column& column : ColumnsNamed(columns)) sources.push_back(column);
        // Reads these columns in all rows, whatever else the row says about when or to whom it is
        // open.
        for (const Column& column : sources)
            for (int row = 0; row < column.table->size(); ++row) add(column, row);
        // Goes in before the ways are followed, so that these items can be used for making others.
        for (const int id : IdsOf(givenByRules)) found.insert(id);

        // What is made of something can be needed for the next thing.
        for (std::size_t before = 0; before != found.size();) {
            // Remembers the size before a pass, and the loop ends after a pass that adds nothing.
            // If B is made of A, and C of B, C may only turn up one pass after B, depending on the
            // order of the ways. The set only grows and the tables are finite, so the end is
            // certain.
            before = found.size();
            for (const auto& [from, to] : ways) {
                // Holds what a row demands. The columns of the other side are in the same table,
                // so the row number fits both. All numbers of the cell must have been found; an
                // empty list demands nothing, and its row always counts.
                const Column source = ColumnsNamed(from)[0];
                for (const Column& column : ColumnsNamed(to))
                    for (int row = 0; row < column.table->size(); ++row)
                        if (std::ranges::all_of(source.Numbers(row),
                                                [&](int id) { return found.contains(id); }))
                            add(column, row);
            }
        }

        // Runs after the ways, because it puts missing things into the set as well, and those must
        // not open any further way. An insert that succeeds means that the thing was not there
        // before: it is reported at the first row that needs it, and later rows find it present.
        for (const Column& column : ColumnsNamed(needed))
            for (int row = 0; row < column.table->size(); ++row)
                for (const int id : column.Numbers(row))
                    if (id > 0 && found.insert(id).second)
                        Report(column, row, Format("names {0}, which nothing gives", id));
        // There is no row that needs these, so the finding goes to the Items table under the id
        // itself. One that a column above has already reported isn't repeated.
        for (const int id : IdsOf(neededByRules))
            if (found.insert(id).second) Report(TableNamed("Items"), id, "is needed, and nothing gives it");
        // By now the set holds the ids of set goods that some reward leads to, by way of
        // Rewards.setGood. CheckGoods needs them to tell which sets of goods a player can get.
        CheckGoods(found);
    }
    // Reports kinds of goods that players need and can't come to, once for each, when they have found these
    // rewards.
    void CheckGoods(const std::set<int>& rewardIds) {
        // A set of its own, since kinds of goods are values of an enum and must not mix with the
        // ids of rows.
        std::set<int> found;
        // These need no row, so they are there from the start.
        for (const auto goods : goodsGivenByRules) found.insert(ToInt(goods));
        // A set of goods counts only when its id is among the rewards that were found; one that no
        // reward names gives nothing.
        for (const SetGood& reward : Rows<SetGood>())
            if (rewardIds.contains(reward.id)) found.insert(reward.good.begin(), reward.good.end());
        // A 0 may get into the set here. It changes nothing, because the needs below skip 0.
        for (const Column& column : ColumnsNamed(givenGoods))
            for (int row = 0; row < column.table->size(); ++row)
                for (const int goods : column.Numbers(row)) found.insert(goods);
        // Turns the number back into the name of the enum's value, so that a finding can be read
        // without looking the number up.
        const auto nameOf = [](int goods) { return EnumName(EnumData::GoodsType{goods}); };
        // Works like the search for items: the insert both tests and remembers, which keeps a kind
        // from being reported for every row that costs it.
        for (const Column& column : ColumnsNamed(neededGoods))
            for (int row = 0; row < column.table->size(); ++row)
                for (const int goods : column.Numbers(row))
                    if (goods > 0 && found.insert(goods).second)
                        Report(column, row, Format("names {0}, which nothing gives", nameOf(goods)));
        // Comes last, so a kind that a column has already reported is left out. With no row or
        // table to name, the text is added directly instead of through Report.
        for (const auto goods : goodsNeededByRules)
            if (found.insert(ToInt(goods)).second)
                m_problems.push_back(Format("{0} is needed, and no reward gives it", EnumName(goods)));
    }

    // Reports heroes whom no lineage offers for any price.
    void CheckHeroes() {
        // Tells whether a node has a price that can be paid. Honor and silver go together, as do
        // stele and soul, while gold or a ticket is enough alone. A node with honor 100 and silver
        // 0 is not for sale unless one of the other ways is open.
        const auto isForSale = [](const UnitTreeNode& node) {
            return (node.honor > 0 && node.silver > 0) || node.gold > 0 || node.ticketID > 0 ||
                   (node.steleId > 0 && node.soulId > 0);
        };
        // Searches all nodes for each hero, and one node that offers the hero for a price is
        // enough. Units that are not heroes are left out.
        for (const Unit& unit : Rows<Unit>())
            if (Util::IsHero(unit) &&
                std::ranges::none_of(Rows<UnitTreeNode>(), [&](const UnitTreeNode& node) {
                    // The node must both yield this unit and have a price; a node that only lists
                    // the hero doesn't count.
                    return node.getId == unit.id && isForSale(node);
                }))
                Report(Rows<Unit>(), unit.id, "can be recruited in no lineage");
    }

    // Reports offers for which the world boss's shop has no room: WorldBossRewardListItem shows five of a
    // grade.
    void CheckBossShops() {
        // Has to be kept equal to the number of offers that the list item shows, as nothing ties
        // the two together.
        constexpr int room = 5;
        // Counts offers for each pair of season and grade. A new pair starts at 0, and the count
        // goes up before the comparison, so the sixth offer is the first to be reported. Which one
        // is the sixth depends on the order of the rows.
        std::map<std::pair<int, int>, int> offers;
        for (const WorldBossShop& offer : Rows<WorldBossShop>())
            if (++offers[{offer.seasonId, offer.grade}] > room)
                Report(Rows<WorldBossShop>(), offer.id, "is never shown, since its grade has five offers");
    }

    // Goes through the second table and looks up each of its ids in the first. The finding is
    // listed under the table that lacks the row, with the id that has to be added there.
    void CheckCompanions(const TableBase& table, const TableBase& others) {
        for (int row = 0; row < others.size(); ++row)
            if (const int id = IdOf(others, row); !table.Contains(id))
                Report(table, id, "is missing, which " + others.name() + " has");
    }

    // Gathers the pairs that the matrix has, then goes through all pairs that it should have. With
    // 3 rows on the left and 4 on the right it looks for 12 pairs.
    void CheckPairs(const TableBase& matrix, const TableBase& left, const TableBase& right) {
        const Column lefts = ColumnNamed(matrix, "left"), rights = ColumnNamed(matrix, "right");
        // Collected beforehand, so that a lookup doesn't go through the whole matrix for each
        // pair. A pair that stands there twice counts once and isn't reported.
        std::set<std::pair<int, int>> pairs;
        for (int row = 0; row < matrix.size(); ++row)
            pairs.emplace(lefts.Numbers(row)[0], rights.Numbers(row)[0]);
        // Loops over the two tables rather than the matrix, because a missing pair has no row of
        // its own to be found by. Rows of the matrix whose ids are in neither table don't show up
        // here.
        for (int i = 0; i < left.size(); ++i)
            for (int k = 0; k < right.size(); ++k)
                if (const std::pair pair(IdOf(left, i), IdOf(right, k)); !pairs.contains(pair))
                    Report(matrix, pair.first, Format("has nothing for {0}", pair.second));
    }

    // Answers for files and for what is written in them; the rows of the tables are read
    // elsewhere, through Tables() and Rows.
    ContentFiles m_content;
    // Grows in the order in which Run calls the checks, and is left without its content when Run
    // has returned.
    std::vector<std::string> m_problems;
};

}  // namespace

// An empty list means that no rule was found broken. The content passed in serves only the checks
// of files; the rows come from the global tables.
std::vector<std::string> CheckContent(const engine::Resources& content) {
    return ContentCheck(content).Run();
}
