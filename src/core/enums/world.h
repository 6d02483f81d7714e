// The world map: factions, towns, exploration, popularity, instances and raids.
#pragma once

#include "core/enum.h"

namespace EnumData {

// Factions, occupation and towns.
ENUM(Kingdoms, NONE, ZORVIK, TARNVOLD, KESTREM, MORVELLE, DASKARO, GREVANTH, FENDRAK, HOLMRIDE, OSTRAVEN,
     VELQUIST, CORBASTE, PELMIRA, TRUSKAVA, ETC)
ENUM(OccupyType, IMPOSSIBLE, OWN, ALLY, ENEMY, ENEMYALLY, NEUTRAL, ALL)
ENUM(townStatusType, none, reconnoitering, reconnoitered, invading, invaded, fallen)
ENUM(TownGrade, Huge, LARGE, MEDIUM, SMALL, Tiny)
ENUM(TownClimete, BASIC, SNOW, DESERT, SEA)
ENUM(TownBuildingType, CASTLE, SILVER_STORAGE, FOOD_STORAGE, SILVER_PLANT, FOOD_PLANT, SAFE, USER_TOTAL_FOOD,
     USER_TOTAL_SILVER)
ENUM(TownResultType, INNER_HP = 1, PRODUCT_FOOD_PER_TIME = 2, PRODUCT_SILVER_PER_TIME = 3, USER_MAX_FOOD = 4,
     USER_MAX_SILVER = 5, AMOUNT_OF_SAFE = 6, SPACE_TO_SAVE_FOOD = 7, SPACE_TO_SAVE_SILVER = 8)
ENUM(TownSortType, NAME, MAYOR_LV, DEFENSE_DECK_COUNT, FOOD_PLANT_LV, SILVER_PLANT_LV, COUNT)
ENUM(FoodPlantType, FISH, FRUIT, PIG, PLANT, NONE)
ENUM(SilverPlantType, MARKET, PORT, POTTERY, SILK, WOOD, NONE)
ENUM(PlunderType, FOOD, SILVER)
ENUM(RestartCostType, FOOD, GOLD)
ENUM(ConfirmMSGType, NONE, UNDO_ONE_TURN, AICANCEL, SHOP_PURCHASE, NOT_ENOUGH_UNIT_BATTLE, STILL_EMPTY_BATTLE,
     UNDO_ONE_ACTION, UNDO_ONE_ACTION_NOT_ENOUGH_MONEY, GO_BATTLE, LACK_SILVER, SET_CAPITAL,
     AI_MODE_AT_THIS_BATTLE, CHANGE_KING, CHANGE_MAYOR, NOT_UNIT_POSSESSION)

// Exploration, leader effects and popularity.
ENUM(ExplorationResultType, UNIT, ITEM, MONEY, COUPON, EXP)
ENUM(ExplorationType, OneState, World)
ENUM(ExplorationStateCond, None, Partial, Whole)
ENUM(ExplorationUnitPromote, NPC, Available, OnlyCash, NotAvailable)
ENUM(LeaderEffectKind, Affair, Battle)
ENUM(LeaderEffectType, HarvestAllAdd = 1, HarvestSilverAdd = 2, HarvestFoodAdd = 3, PlunderSilverAdd = 4,
     PlunderFoodAdd = 5, PlunderAllAdd = 6, StorageSilverAdd = 7, StorageFoodAdd = 8, StorageAllAdd = 9,
     SafeAdd = 10, TimeSub = 11, OccupationPctAdd = 12, CostGoldSub = 13, CostSilverSub = 14,
     CostFoodSub = 15, PlunderBattleFieldAdd = 16)
// Kinds of action up to 7, kinds of plant from 10001, and ids of regions.
ENUM(LeaderEffectRange, TradeShopRenew = 2, BrandShopRenew = 3, BattleCost = 4, ShamBattle = 5,
     SiegeBattle = 6, ChangeOpponent = 7, Silk = 10001, Pottery = 10002, Market = 10003, Wood = 10004,
     Port = 10005, Plant = 10006, Fruit = 10007, Fish = 10008, Pig = 10009, AllState = 4600000,
     TwoZhou = 4600019)
ENUM(PopularityRangeType, Town, Nation)
ENUM(PopularityRecoveryType, Party, Mercy, Sweep, Max)
ENUM(StateCondition, Conquered, Affected, Unaffected)

// Promotion, instances and automatic play.
ENUM(UnitPromotionNecessaryType, none, userLev, unitCount, reinforce, unitLev, promotion)
ENUM(UnitPromotionNecessarySubType, None, Target, Specific, Entire)
ENUM(InstanceEntry, Fix, Override, Bound, Area)
ENUM(AutoInstanceType, Normal, Sequential, Consecutive)
ENUM(AutoInstanceCancelReason, BattleLose, NeedFood, CompleteAll, InvalidInstance, TownLost, MaxPlayCount,
     MaxExp, UserCancel, AutoStateMoveError, SubScriptionsExpire)
ENUM(AutoMoveStateType, Left, Right)
ENUM(ExpeditionStateType, None, Enable, Expedition, CompleteNotReward)

// Raids.
ENUM(RaidType, NONE, BLUE_DRAGON, VERMILION_BIRD, WHITE_TIGER, BLACK_TORTOISE)
ENUM_DESCRIPTIONS(RaidType, "0.없음", "1.청룡", "2.주작", "3.백호", "4.현무")
ENUM(RaidUseType, PERSONAL, GUILD, ALL, NONE)
ENUM_DESCRIPTIONS(RaidUseType, "0.개인", "1.연합", "2.전체", "3.없음")
ENUM(RaidDifficulty, EASY, NORMAL, HARD, VERYHARD, NONE)
ENUM_DESCRIPTIONS(RaidDifficulty, "0.하급", "1.중급", "2.상급", "3.최상급", "4.없음")

}  // namespace EnumData
