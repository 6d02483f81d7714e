// The client's balance numbers, limits, row ids, presentation values, names and keys.
#pragma once

#include <string>

#include "engine/math.h"

namespace ClientConst {

// Splits a 32-bit number into four bytes, red in the highest and alpha in the lowest, and maps 0
// to 255 onto 0 to 1. Shifts bind tighter than &, so each byte is moved down before it is masked;
// the highest needs no mask. The code needs all eight digits: 0xFFFFFF would be read as
// 0x00FFFFFF, which has no red.
constexpr engine::Color Rgba(unsigned code) {
    return {(code >> 24) / 255.f, (code >> 16 & 255) / 255.f, (code >> 8 & 255) / 255.f,
            (code & 255) / 255.f};
}

// Values that the server may change (ClientConstParser); the store link comes with a refused old version.
inline std::string iOSAppStoreUrl;
// These are variables, one for the whole program, so read them at the time of use. A copy made at
// startup would miss a later change, and they can't serve in constant expressions.
inline int costUnitExpBoost = 30;
// Holds as many entries as treasureEnhancePassiveSetCostTicket, treasureEnhancePassiveUnlockLevel
// and paybackPassiveTicketCnt, and as maxTreasureEnhancePassive says. The size is fixed at two;
// only the values can change.
inline int treasureEnhancePassiveSetCost[] = {250000, 500000};
inline int ChattingAllSendCost = 50;
inline int ChattingAllSendMinLevel = 15;
inline int BattleFieldAttackCostMultiple = 1;
// A tenth has no exact binary form, so products may need rounding before they become whole
// numbers: a plain cast cuts off the fraction.
inline float RaidExchangeRate = 0.1f;
inline int RaidRefreshUnitsCost = 1000;
inline int RaidMaxRage = 1000;
inline int WorldBossTicketPrice = 1000;

// Numbers of the battle rules
constexpr int minPoisonHp = 1, maxTurnHealHp = 100, maxTurnHealHpPercent = 100, maxTurnHealMp = 100,
              maxTurnHealMpPercent = 100, doubleAttackRate = 100, doubleAttackEffectRate = 75,
              doubleSkillRate = 100, doubleSkillEffectRate = 75, minHitRatio = 30, maxHitRatio = 100,
              minSkillRatio = 30, maxSkillRatio = 100, maxUndoActionVisualRatio = 95;
// A float of 30, not a fraction of one like groggyHpPct.
constexpr float maxUndoActionSuccessRate = 30;
constexpr const char* titleGameObjectName = "Title_KR";

// Experience from attacks and arts.
constexpr int getArmorExpNormalATTDefSuxX = 1, getArmorExpNormalATTATLVLessThanDELV = 3,
              getArmorExpNormalATTATLVHighThanDELV = 4, getArmorExpARTDefSuxX = 1,
              getArmorExpARTATTATLVLessThanDELV = 2, getArmorExpARTATTATLVHighThanDELV = 3;
// The names pair up by case: L and Less for one, GE and GreaterEqual for the other, and the Min of
// a case goes with the Max of the same case. A base needn't lie within the bounds of its case: 16
// stands beside 20 to 150, and 24 beside 2 to 20. All are floats, so quotients of them keep their
// fraction.
constexpr float Exp_NoHit = 1, Exp_ArtImitation = 2, MinExp_DamageType_Atk_L_Def = 20,
                MaxExp_DamageType_Atk_L_Def = 150, MinExp_DamageType_Atk_GE_Def = 2,
                MaxExp_DamageType_Atk_GE_Def = 20, MinExp_DamageType_Alive_Atk_L_Def = 10,
                MaxExp_DamageType_Alive_Atk_L_Def = 50, MinExp_DamageType_Alive_Atk_GE_Def = 2,
                MaxExp_DamageType_Alive_Atk_GE_Def = 10, MinExp_NoDamage_Atk_L_Def = 10,
                MaxExp_NoDamage_Atk_L_Def = 25, MinExp_NoDamage_Atk_GE_Def = 2,
                MaxExp_NoDamage_Atk_GE_Def = 10, BaseExp_DamageType_Atk_L_Def = 16,
                BaseExp_DamageType_Atk_GE_Def = 24, BaseExp_DamageType_TargetAlive_Atk_L_Def = 8,
                BaseExp_DamageType_TargetAlive_Atk_GE_Def = 10, BaseExp_NoDamage = 10,
                Exp_TargetType_All = 20, ExpMultiFactor_Defender_Is_Leader = 2,
                ExpMultiFactor_DamageType_Less = 8, ExpMultiFactor_DamageType_TargetAlive_Less = 2,
                ExpMultiFactor_DamageType_TargetAlive_GreaterEqual = 1,
                ExpMultiFactor_DamageType_GreaterEqual = 4, ExpMultiFactor_NoDamage_Less = 2,
                ExpMultiFactor_NoDamage_GreaterEqual = 1;

// Hit points, magic points, damage over time.
constexpr int minDmgHp = 1, poisonHpDmgRate = 10, burnsHpDmgRate = 10, bleedingHpDmgRate = 10,
              deadlyWoundHpDmgRate = 100, skillAtk17BonusDmgRate = 20, turnHealHp = 20, turnHealOtherHp = 10,
              regenerationHpRate = 10, turnHealMp = 10, turnHealOtherMp = 5;
// Fractions of one, unlike the whole-number rates above: 0.3 of 200 hit points is 60. Compare them
// with a quotient computed in floating point, since dividing int by int would give 0 for any part
// below the whole.
constexpr float groggyHpPct = 0.3f, lowManaPct = 0.2f;

// Experience of weapons.
constexpr int noHitGetWeaponExp = 1, minGetWeaponExp = 2, maxGetWeaponExp = 3;

// Limits of stats and runes; passives that go by the units around, in percent.
constexpr int maxStr = 255, maxCha = 255, maxWis = 255, maxDex = 255, maxLuck = 255, maxTrainingStat = 500,
              maxStrForRune = 200, maxChaForRune = 200, maxWisForRune = 200, maxDexForRune = 200,
              maxLuckForRune = 200, maxRuneEnhanceLevel = 5, maxRuneSlotCount = 3, ikkitosenRate = 10,
              cohesionPerUnitRate = 3, cohesionMaxRate = 24, struggleRate = 2, struggleMaxRate = 48,
              angerRate = 10;

// Id bases.
constexpr int SKILL_TYPE_1ST_NO = 9000010, ITEM_EFFECT_1ST_NO = 9010200;

// Screen, camera and sprites.
constexpr int SCREEN_WIDTH = 1280, SCREEN_HEIGHT = 720, EVENT_UNIT_NOTHING = 65535;
// Some of these depend on each other and must change together. The ratio is 1280 / 720, and
// UNIT_SIZE_INVERSE is 1 / 0.96, which saves a division. An orthographic size is half the height
// of the view, so 3.6 shows 720 pixels at 100 pixels a unit; 1.8 shows half of that height, and 5
// shows 1000 pixels.
constexpr float BASE_SCREEN_RATIO = 1.7777778f, ORTHOGRAPHICSIZE_ZOOM_IN = 1.8f,
                ORTHOGRAPHICSIZE_DEFAULT = 3.6f, ORTHOGRAPHICSIZE_ZOOM_OUT = 5, ORTHOGRAPHIC_INIT = 3.4f,
                UNIT_SIZE = 0.96f, UNIT_SIZE_INVERSE = 1.0416667f;
// Is const but not constexpr, so other constexpr values can't be built from it. Being inline, it
// is one object shared by the source files that include this header.
inline const engine::Vec3 UNIT_SPRITE_OFFSET = {0, -0.31f, 0};

// The computer's plans, tiles and map objects.
constexpr int MAX_AIUNITS_NEIGHBOR_DISTANCE_X = 5, MAX_AIUNITS_NEIGHBOR_DISTANCE_Y = 3,
              TILE_FLATLAND = 4200001, TILE_GRASSLAND = 4200002, TILE_WASTELAND = 4200004,
              TILE_PALACE_INSIDE = 4200017, MAP_OBJECT_FIRE = 4300165;

// Stat grades and automatic equipment.
constexpr int AUTOEQUIPTEIPCONST = 3;
// The steps between the grades widen downwards: 0.5, then 1, then 2. All four values are exact in
// binary, so comparing a float with them brings no rounding surprise of its own.
constexpr float constStatX = 5, constStatS = 4.5f, constStatA = 3.5f, constStatB = 1.5f;

// World map and towns.
constexpr int resourceLow = 500, resourceHigh = 3000, USER_TOTAL_FOOD_TOWNFUNCTIONGROUP_ID = 1,
              USER_TOTAL_SILVER_TOWNFUNCTIONGROUP_ID = 1001, WORLDMAP_BATTLEFIELD_SHORTCUT_ID = 5500005,
              GM_UNIT_ID = 1100001, ZORVIK = 1100001, JENAM = 4500014;

// Promotion, classes and levels.
constexpr int maxJobLv = 4, MAX_UNIT_REINFORCE_LEVEL = 11, scenario1stId = 4110001;
// Valid places are 0 to 4, and 4 is also maxJobLv. A higher maxJobLv would call for more entries
// wherever a level serves as the place.
constexpr int addCostByUnitPromotion[] = {0, 3, 5, 8, 10};
// The last entry is over a hundred times the one before. It fits an int, but 22 times it doesn't,
// so sums and multiples of it belong in 64 bits.
constexpr int silverByClassUp[] = {10000, 100000, 500000, 900000, 99999999};

// Tooltip text ids.
constexpr int ITEM_TOOLTIP_TEXT_KEY_WHATKINDOF = 9009141, ITEM_TOOLTIP_TEXT_KEY_EXP = 9009142,
              ITEM_TOOLTIP_TEXT_KEY_EFFECT = 9009144, ITEM_TOOLTIP_TEXT_KEY_EXPLAIN = 9009145,
              ITEM_TOOLTIP_TEXT_KEY_ATT = 9009146, ITEM_TOOLTIP_TEXT_KEY_DEF = 9009147,
              ITEM_TOOLTIP_TEXT_KEY_EACH_LEVEL = 9009148;

// How fast a battle is shown
constexpr float BATTLE_OWN_UNIT_MOVE_SPEED_FACTOR = 1, BATTLE_OTHER_UNIT_MOVE_SPEED_FACTOR = 1.5f,
                FLOW_DOUBLECLICK_TIME = 0.4f, SELECTION_SPREAD_INTERVAL_TIME = 0.035f,
                SELECTION_SPREAD_FAST_SPEED_LIMITATION = 3.98f, DIMMING_DIRECTION_TIME = 0.3f,
                DIMMING_FACTOR_DARK = 0.4f, UNIT_FLICKERING_TIME = 1;

// Item and goods ids.
constexpr int ITEM_ID_GOLD_CHARGED = 3090001, ITEM_ID_GOLD_FREE = 3090002, ITEM_ID_SILVER = 3090003,
              ITEM_ID_FOOD = 3090004, ITEM_ID_STAMP = 3090005, ITEM_ID_EXP = 3090006,
              ITEM_ID_ALLIENCE_POINT = 3090014, ITEM_ID_TRACE = 3100041;

// Portrait panel animation.
constexpr float PANELFACE_ATTACK_CRIT_DELAY_TIME = 0.4f, PANELFACE_SHAKE_FACTOR = 10,
                PANELFACE_SHAKE_DURATION = 0.5f, PANELFACE_SCALE_FACTOR = 1.1f,
                PANELFACE_SCALE_DURATION = 0.6f;

// Sorting order, ambition and likeability.
constexpr int BATTLEMAPFADE_SORTINGORDER = 3000, MAX_AMBITION = 100, AMBITION_DEFAULT = 50,
              MAX_LIKEABILITY = 100;

// Training, exchange, button timing and scenario modes.
constexpr int ITEM_STR_UP = 3090007, ITEM_WIS_UP = 3090008, ITEM_CHA_UP = 3090009, ITEM_DEX_UP = 3090010,
              ITEM_LUCK_UP = 3090011, RESET_TRAINED_UNIT = 3100030, REDISTRIBUTION_TRAIN_COST = 1000,
              REDISTRIBUTION_TICKET_ID = 3100167, COST_GOLD_PER_STAT_UP = 200, STAT_PER_JOBLEVEL = 20,
              MAX_UNIT_NOTIFICATION_FLICKER_COUNT = 50, m_scenarioHardModeModifyLv = 5,
              m_scenarioHardModeModifyMinLv = 20, m_scenarioHardModeModifyMaxLv = 20,
              scenarioHardModeAttackFood2 = 15000;
// scenarioHardModeAttackFood1 stands apart from scenarioHardModeAttackFood2 because one
// declaration has one type, and 1.5 can't be an int. A product with a float is a float too, exact
// for whole numbers only up to 16777216.
constexpr float goldExchangeRate = 250, watingTimeOnAutoprocess = 1.5f, m_pressableBtnActivateTimeGap = 0.45f,
                m_pressableBtnFastStepTime = 1.5f, m_pressableLogicElapsingTime = 0.08f,
                scenarioHardModeAttackFood1 = 1.5f;

// Boxes, mail and the guide of battles.
constexpr int TREASUREBOX_TICKET_ID = 3050001, BIGWARBOX_TICKET_ID = 3100297, WEAPONBOX_TICKET_ID = 3100298,
              CHECK_NEW_MAIL_SECONDS = 600, CHECK_NEW_MAIL_MIN_SECONDS = 10,
              CHECK_UPDATE_GM_MAIL_SECONDS = 3600;
constexpr float UNIT_SELECT_GUIDE_TIME = 4;

// Ranking ids.
constexpr int RANK_SIEGE = 7300002, RANK_SHAM = 7300003, RANK_COMPETITION = 7300011,
              RANK_COMPETITION_GUILD_RANKER = 7300013, RANK_ANNIHILATION_GUILD_RANKER = 7300014,
              RANK_GUILD_WAR_RANKER = 7300016;

// Missions, notices and social limits.
constexpr int MAX_EPIC_COMMONMISSION = 1, MAX_NORMAL_COMMONMISSION = 2, MAX_ALL_MISSION_IN_BATTLE = 3,
              MAX_DIFFICULTY = 5, MAX_REWARD_EXPLOIT = 4, MAX_COMMON_MISSION_RESET_COUNT = 3,
              MAX_EXPLOIT = 100, MAX_MISSION_SEAL = 3, CHANGE_NATION_NAME_COST = 1000,
              MAX_FOLLOW_USER_NUM = 20;
// Starts with a small letter, and the comparison of names is sensitive to case in C++ strings.
constexpr const char* NOTICE_OBJ_NAME = "missionNotice";

// Instance bounds and tutorial scripts.
constexpr const char* WORLDMAP_TUTO_SCRIPT = "Lobby";
// Like the other names here this is a pointer, so == between two of them compares addresses.
// Compare the text through std::string_view or std::string.
constexpr const char* CHRONICLE_TUTO_SCRIPT = "Chronicle";
constexpr const char* BATTLE_END_TUTO_SCRIPT = "BattleEnd";
constexpr const char* TOWN_TUTO_SCRIPT = "Town";
constexpr const char* RECON_TUTO_SCRIPT = "Recon";
constexpr const char* ANNIHILATION_WAR_TUTO_SCRIPT = "AnnihilationWar";
constexpr const char* THOUSAND_BATTLE_TUTO_SCRIPT = "ThousandBattle";
constexpr const char* INSTANCE_TUTO_SCRIPT = "Instance";
constexpr const char* GUILD_SIEGEWAR_TUTO_SCRIPT = "GuildSiegeWar";
constexpr const char* COMPETITION_TUTO_SCRIPT = "Competition";
constexpr const char* ARENA_TUTO_SCRIPT = "Arena";
// The guild war has two scripts, told apart by the digit at the end; the other names above have
// none.
constexpr const char* GUILDWAR_TUTO_SCRIPT_1 = "GuildWar1";
constexpr const char* GUILDWAR_TUTO_SCRIPT_2 = "GuildWar2";
// Six points around the origin, in pairs of equal x and opposite y: places 0 and 1 are in the
// middle, 2 and 3 on the side of positive x, 4 and 5 on the other. A place with its lowest bit
// flipped is thus the mirror image, as 2 (190, -110) and 3 (190, 110). Reordering the entries
// breaks this pairing.
constexpr engine::Vec2 INSTANCE_BOUND_BASE[] = {{0, -160},  {0, 160},     {190, -110},
                                                {190, 110}, {-190, -110}, {-190, 110}};
// A low and a high end rather than a point: the Vec2's x is -20 and its y is 20, though both
// concern X. Added to a base of 190, for example, they span 170 to 210.
constexpr engine::Vec2 INSTANCE_BOUND_X = {-20, 20};
// Low and high end again, here for Y: a base of 110 would span 90 to 130.
constexpr engine::Vec2 INSTANCE_BOUND_Y = {-20, 20};

// Times and costs around battles
constexpr int SHAM_BATTLE_COOLTIME = 600, AUTOUSE_ITEM_PASSIVE_ID = 2200091, AI_FOR_VIP = 9500008,
              UNIT_MAX_ENERGY = 100, ENERGY_RECOVER_TIME = 120;
// Ends with a slash, so a file name can be appended directly. Dropping it would fuse the last
// folder with the name.
constexpr const char* LOADING_SCENE_PATH = "TextureAtlas/UI/Loading/";
constexpr const char* loadingSceneName = "Loading";
// Twelve entries, with places 0 to 11, and 11 is MAX_UNIT_REINFORCE_LEVEL, so the two must grow
// together. Place 0 costs nothing. The whole table adds up to 1534000.
constexpr int UNIT_REINFORCE_COST[] = {0,     1000,  3000,   5000,   10000,  20000,
                                       35000, 60000, 100000, 200000, 400000, 700000};
// A dark red that lets the map show through: 0xC4 is 196, so red is 196 / 255 or about 0.77; green
// and blue are 2 / 255, nearly nothing; alpha is 168 / 255 or about 0.66.
constexpr engine::Color OCCUPIED_COLOR_ONTACTICMAP = Rgba(0xC40202A8);
constexpr const char* failErrorType[] = {"session expired", "server mainternance"};
// Shares no entry with failErrorType, and no text of one list occurs within a text of the other,
// so an error that equals an entry belongs to one list at most. Keep it so when adding to either.
constexpr const char* retryErrorType[] = {"dbError", "internalTimeout"};
// The three voice lists have two entries each, so one random place from 0 to 1 can serve whichever
// list is chosen. Their ids don't follow the order of the lists: the base ids come after those of
// both holidays.
constexpr int VOICE_BASE[] = {9218007, 9218008};
constexpr int VOICE_CHRISTMAS[] = {9218001, 9218002};
constexpr int VOICE_NEWYEAR[] = {9218003, 9218004};

// The way to a battle, and places with a part in it
constexpr int RECON_ATTACK_MIN_LEVEL = 5, attackFoodLevelCorrection = 5, attackFoodMinCorrection = 50,
              PASSIVE_EQUIP_COST = 100, UNIFICATION_ID = 4600000, BATTLEFIELD_ID = 4600019,
              pedlarAlivenessTime = 30, STORYBOOK_ZORVIK = 6100002;
// A double, so an expression with floats is computed in double precision. It doesn't equal 0.2f,
// which is rounded to fewer digits.
constexpr double battleFastForwardCoef = 0.2;
constexpr const char* KIV_LOGIN_MAIL_ADDR = "KIV_LOGIN_MAIL_ADDR";
// The text lacks the _KEY of the constant's name, while the one above repeats its name whole. For
// a key the text is what counts: a value stored under the old text isn't found under a new one.
constexpr const char* STORED_UID_KEY = "STORED_UID";
// Ten edges enclose nine ranges, so a loop that reads a place and the next one must stop at place
// 8. The steps aren't even: the first spans 1 to 20 and the last 90 to 99, so a division by ten
// can't replace the table.
constexpr int EventListFilterRange[] = {1, 20, 30, 40, 50, 60, 70, 80, 90, 99};
// From place 2 on the bonus equals the place, but place 1 gives 0 and not 1, so the place itself
// can't stand in for the table. The last valid place is 6.
constexpr int mayorEffectBonus[] = {0, 0, 2, 3, 4, 5, 6};

// Guilds and their sieges
constexpr int GuildCreationCost = 1500, GuildMarkCost = 1000, GuildMasterMinRank = 75, GuildJoinMinRank = 15,
              GuildRecruitMsgLength = 300, GuildNameCost = 4000, GuildRankMarkMin = 10000,
              GuildDonationGoldCapacity = 10000, GuildDonationSilverCapacity = 1000000,
              GuildDonationGoldStep = 100, GuildDonationSilverStep = 10000,
              GuildSiegeWarDefaultDefenceDeckNum = 3, GuildSiegeWarFortressDefDeckNum = 10,
              GuildSiegeWarFacilityDefDeckNum = 6, GuildSiegeWarFortressAtkDeckNum = 10,
              GuildSiegeWarFacilityAtkDeckNum = 6, GuildSiegeWarFortressPositionNum = 1,
              GuildSiegeWarFacilityPositionNum = 2, GuildSiegeWarSupportNum = 4,
              GuildSiegeWarFacilityTotalNum = 9, GuildSiegeWarReconNum = 5, GuildSiegeWarAttackDeckUnit = 16,
              GuildSiegeWarFortressMemberNum = 16, GuildSiegeWarFacilityMemberNum = 8,
              GuildSiegeWarFacilityLvUpCostPerExp = 10, GuildSiegeWarSiegePerLeague = 2,
              GuildSiegeWarBattleExpireTime = 30, GuildSiegeWarBattleAlarmTime = 300,
              ProloguBattleDoneFlag = 3015, AllTutorialDoneFlag = 3014, QuickEquipSlotNum = 6,
              QuickEquipFreeNum = 2, QuickSlotCost = 500, QuickSlotNameLen = 10;
// The {0} is a placeholder to fill in before use: with 3 the result is AssaultShip_3.
constexpr const char* assaultShipPrefixFormat = "AssaultShip_{0}";

// Terrain, levels, dates and turns.
constexpr int turnAddEp = 10, avrgLevAdjust = 15, maxTurnInBattle = 60, maxExtendTurnOnce = 3;
// The first two are amounts in whole steps, the last two fractions of one: 0.05 of 400 is 20.
constexpr float tileUnitLvHp = 5, tileUnitLvMp = 7, tileAddHp = 0.05f, tileAddMp = 0.05f;
// Case matters in this pattern: MM is the month and mm the minute, and HH counts hours to 23. It
// isn't in the form of strftime. With the largest unit first and fixed widths, the texts sort in
// the order of time.
constexpr const char* DATE_STRING_FORMAT = "yyyy/MM/dd HH:mm";

// Modes that players come back to each week
constexpr int annihilationWarExpireTime = 20, annihilationWarAlarmTime = 180,
              annihilationWarDeckMaxUnitCount = 5, AWTicket_MaxCount = 5,
              AnnihilationWarRankingRewardsID = 7300001, AnnihilationWarEnterRemainingTime = 25,
              annihilationWar_eloWinningPercentage = 380, annihilationWar_eloWinFactor = 15,
              annihilationWar_eloWinMin = 5, annihilationWar_eloWinMax = 40, nationPopularityFoodAdd = 200,
              popularityPerTownFood = 15000, nationPopularitySilverAdd = 400, popularityPerTownSilver = 20000,
              nationPopularityItemAdd = 400, popularityPerTownItem = 1, CheckReturnUserConditionDays = 28,
              MaxConsecutivePlay = 30, InstanceExpeditionUnitCount = 4, InstanceExpeditionLimitLevel = 20;
constexpr float thousandBattleMpAttackMultiplier = 0.5f, AutoInstanceActionDelay = 1.5f;
// Places 1 to 6 hold 7 minus the place, but both ends differ: place 0 holds 0 rather than 7, and
// place 7 holds 1 rather than 0. The formula can't replace the table, and a division by an entry
// has to leave out place 0.
constexpr int popularityRewardTerm[] = {0, 6, 5, 4, 3, 2, 1, 1};
// Five rows of eight lower bounds, each row rising from 0, so the section of a value is the last
// place whose bound isn't above it. In row 0, 10000 lies between 6000 and 12000 and gives place 2.
// Rows 1 and 2 are six tenths and one tenth of row 0; rows 3 and 4 follow no such scale. Place 7
// has no bound after it, so code that looks at the next one must stop there.
constexpr int townPopularitySectionByGrade[5][8] = {{0, 3000, 6000, 12000, 21000, 27000, 30000, 33000},
                                                    {0, 1800, 3600, 7200, 12600, 16200, 18000, 19800},
                                                    {0, 300, 600, 1200, 2100, 2700, 3000, 3300},
                                                    {0, 100, 300, 600, 900, 1100, 1200, 1300},
                                                    {0, 100, 200, 400, 700, 900, 1000, 1100}};
// As many colors as a row of townPopularitySectionByGrade has sections, so one place can serve
// both. All are opaque, with FF in the lowest byte; the second has red 1, green 205 / 255 or about
// 0.8, and no blue.
constexpr engine::Color popularityGradeColor[] = {Rgba(0xFFFFFFFF), Rgba(0xFFCD00FF), Rgba(0xFF761DFF),
                                                  Rgba(0xB1FF1DFF), Rgba(0x1DFF60FF), Rgba(0x1DE3FFFF),
                                                  Rgba(0x00A0FFFF), Rgba(0x951DFFFF)};

// Experience boost and treasure enhancement.
constexpr int percentUnitExpBoost = 100, maxTreasureEnhanceLevel = 12, maxTreasureEnhancePassive = 2,
              treasureEnhanceTicketId = 3100028, treasureEnhanceKeeperId = 3100029,
              treasureCreateTicketId = 3043622, treasureEnhanceGuaranteeId = 3100060,
              treasureEnhanceFixedLimitLevel = 7, treasureEnhancePassiveTicketId = 3100318;
// The second entry is ten times the first, while in treasureEnhancePassiveSetCost it starts out as
// twice the first, so one list can't be derived from the other by a fixed rate.
constexpr int treasureEnhancePassiveSetCostTicket[] = {96, 960};
// The second level equals maxTreasureEnhanceLevel, so it is reached only at the very top; raising
// that maximum alone would end this.
constexpr int treasureEnhancePassiveUnlockLevel[] = {6, 12};
// Each entry is its place plus one.
constexpr int paybackPassiveTicketCnt[] = {1, 2};

// Chat.
constexpr int ChattingNoticeBoxOpenTreasureItemTierLimit = 7, ChattingNoticeTreasureEnhanceLevelLimit = 12,
              ChattingNormalChatSendCountLimit = 5, ChattingMakeRoomUserCount = 3,
              ChattingReconnectDelaySec = 5, ChattingMsgMaxSaveValue = 200, ChattingBlockMaxUserValue = 30;
// A double, while the durations below are floats; 30 is exact in both.
constexpr double ChattingNormalChatIntervalSec = 30;
constexpr float ChattingNotificationViewDuration = 5;
// Six places, of which place 4 holds 0, so don't divide by an entry without a test, for example to
// get the progress of a fade. Several values repeat, so a time doesn't tell its place.
constexpr float ChattingOneLineVisibleTime[] = {3, 5, 10, 5, 0, 10};

// Places that are defended
constexpr int BattleFieldReconDuration = 180, BattleFieldCheckWaitUserDuration = 15,
              BattleFieldExpireTime = 20, BattleFieldAlarmTime = 300, BattleFieldMaxSoldierCount = 4,
              BattleFieldOccupiedSaveflagId = 3201, BattleFieldDefenseDeckMinCount = 5,
              BattleFieldRematchingTerm = 15, CONDITION_ROTATION_TERM = 1,
              QUICK_BATTLEDECK_DEF_BATTLEFIELD_COST = 1000, QUICK_BATTLEDECK_DEF_MAX_SLOT = 3,
              QUICK_BATTLEDECK_NAME_MAX_LENGTH = 10, QUICK_BATTLEDECK_WORLDBOSS_FACE_LENTGH = 20,
              QUICK_BATTLEDECK_SEQUENTIAL_INSTANCE_FACE_LENTGH = 6;

// Raids and multiplay.
constexpr int RaidStuffSoulBD = 3100042, RaidStuffSoulVB = 3100058, RaidStuffSoulWT = 3100090,
              RaidStuffSoulBT = 3100092, RaidStuffSteleBD = 3100043, RaidStuffSteleVB = 3100059,
              RaidStuffSteleWT = 3100091, RaidStuffSteleBT = 3100093, MaxSoulAmount = 999999,
              MultiplayReconnectDelaySec = 3;
// The zoom is a little more than ORTHOGRAPHICSIZE_ZOOM_OUT, which is 5, so limiting it to that
// value would cut it short.
constexpr float Raid_BirdFly_Zoom = 5.2f, Raid_BirdFly_ZoomTime = 0.15f;

// Competition, emoticons, brawl and friendly matches.
constexpr int CompetitionMinLevel = 90, competitionEnterRemainingTime = 10,
              competitionMatchingExpiredTime = 5, competitionAlarmTime = 5, competitionFastStep = 3,
              CompetitionMatchmakingCheckMin = 5, emoticonAllowTime = 5, emoticonAllowCount = 3,
              emoticonBlockTime = 10, competitionMinimumMatchesForReward = 10, UserSpellInitPayWallet = 1,
              UserSpellMaxPossessionWallet = 15, UserSpellAutoPayWallet = 1,
              competitionBrawlGoingToWarCnt = 3, competitionBrawlSupportBFIndex = 6,
              competitionBrawlSupportNonAggressionRelease = 4, competitionBrawlBloodyStartTurn = 5,
              competitionBrawlBloodyMax = 3, competitionBrawlAllInStartTurn = 10,
              competitionBrawlAllInMax = 2, competitionDeniedInvitingDelaySec = 300,
              competitionResponseInvitingWaitSec = 5;
// A time scale of 64 makes game time run 64 times as fast: at 60 frames a second one frame covers
// more than a second of it, so a test for an exact moment could be skipped over.
// SceneLoadingPerOnContinue is a fraction of one.
constexpr float competitionContinueTimeScale = 64, competitionBanTime = 20, competitionFormationTime = 40,
                competitionOrderTime = 20, SceneLoadingPerOnContinue = 0.68f,
                CompetitionOpponentWaitExpireSec = 10, CompetitionOpponentWaitActiveDelaySec = 3;
constexpr const char* competitionBrawlSupportUnitEffectName = "BrawlSupportEffect";
// Has one placeholder, so each value filled in has a key of its own.
constexpr const char* COMPETITION_FRIENDLY_MAP_ID_KEY = "C_F_MAP_ID_{0}";
// Needs both placeholders filled. The underscore between them keeps pairs apart: 1 with 23 gives
// C_F_U_SRL_1_23 and 12 with 3 gives C_F_U_SRL_12_3, where without it both would end in 123.
constexpr const char* COMPETITION_FRIENDLY_UNITS_SRL_KEY = "C_F_U_SRL_{0}_{1}";

// Time boxes.
constexpr int TIMEBOX_COST_GOLD_PER_MIN = 5, TIMEBOX_FREE_SLOT_COUNT = 3, TIMEBOX_MAX_SLOT_COUNT = 4,
              TIMEBOX_SLOT_ADD_GOLD_COST = 10000, TIMEBOX_RESERVED_SLOT_START_INDEX = 100,
              TIMEBOX_MAIL_SLOT_START_INDEX = 200, TIMEBOX_WEEKLY_BOX_SLOT_COUNT = 4,
              TIMEBOX_RESERVED_ARENA_SLOT_START_INDEX = 300, TIMEBOX_ARENA_BOX_SLOT_COUNT = 2,
              TIMEBOX_ARENA_SLOT_ADD_GOLD_COST = 15000;

// Classic scenarios, secret gems and passives.
constexpr int ScenarioClassicStampItemID = 3100108, ScenarioClassicResetItemID = 3100109,
              ScenarioClassicStampBoxID_1 = 6210001, ScenarioClassicStampBoxID_10 = 6210002,
              SecretGemItemBD = 3028704, SecretGemItemVB = 3028701, SecretGemItemWT = 3028703,
              SecretGemItemBT = 3028702, SecretGemItemBD_WakeUP = 3100209, SecretGemItemVB_WakeUP = 3100210,
              SecretGemItemWT_WakeUP = 3100211, SecretGemItemBT_WakeUP = 3100212, ExpItemPassiveId = 2200130,
              WeaponExpItemPassiveId = 2200131, ArmorExpItemPassiveId = 2200132, MaxPassiveResetCount = 2,
              RepresentUnitCount = 7;
// Each entry is 250 times its place, so the first is free and all five together cost 2500. The
// last valid place is 4.
constexpr int PassiveResetRefillCost[] = {0, 250, 500, 750, 1000};

// The newest modes
constexpr int GuildWarMaxUnitCount = 20, DiplomaItemId = 3043623, GuildWarWarPointRankingID = 7300017,
              MaxWeaknessCount = 5, MaxRandomPassiveCount = 5, WorldBossTokenItemId = 3100271,
              FreeParticipationCountBySeasonPass = 2, WorldBossLimitLevel = 99, ArenaBattleUnitNum = 5,
              ArenaUnitPassiveNum = 5, ArenaTotalLockRecordNum = 5, ArenaCoinItemId = 3100362,
              attendanceContinueCostPerDay = 300;
constexpr float VoiceChatSpeakingDefaultVolume = 0.5f, VoiceChatListeningDefaultVolume = 0.5f;
// Korean letters take three bytes each in UTF-8, so the length of this text is 13 bytes, not 5
// characters. Cutting it at a byte count may split a letter.
constexpr const char* VoiceChatCompetitionChannelUIName[] = {"내 관전자"};
constexpr const char* VoiceChatGuildWarChannelUIName[] = {"아군 연합"};

// Percent that a stat adds, in the order of TroopStat. Each job style has its own.
namespace CombatPower {
// CalcCombatPower reads places 0 to 4 through a plain pointer, without checking a length, so each
// of these lists needs at least five entries. They are for atk, def, inte, agi and mor; with 100
// in each, this style has a power of 400.
constexpr int Almighty[] = {100, 100, 75, 65, 60};
// With 100 in each stat the power is 395, and inte adds only a quarter of its value.
constexpr int MilitaryOfficier[] = {100, 100, 25, 85, 85};
// 100 more inte adds 135 and 100 more atk only 10, so the same stats count very differently here
// than in MilitaryOfficier.
constexpr int CivilOfficer[] = {10, 75, 135, 50, 100};
// All weights are 100, which makes the power the plain sum of the five stats.
constexpr int ETC[] = {100, 100, 100, 100, 100};
}  // namespace CombatPower

// Values that no rule uses: numbers of formulas and screens that the client doesn't have, limits and times
// that the game data, the templates or the server tell, and second names of other constants.
constexpr int goodConditionClearMaxRate = 10, goodConditionClearMinRate = 60, conditionPhaseMin = 10,
              conditionPhaseMax = 15, missingNormalATTDamage = 1, getWeaponExpNormalATTFail = 1,
              getWeaponExpNormalATTATLVLessThanDELV = 2, getWeaponExpNormalATTATLVHighThanDELV = 3,
              getWeaponExpARTATTFail = 1, getWeaponExpARTATTATLVLessThanDELV = 2,
              getWeaponExpARTATTATLVHighThanDELV = 3, defaultHp = 100, minPoisionHp = 1,
              deadlyPoisonHpDmgRate = 20, incMaxHp = 15, groggyHp = 10, defaultMp = 10, incMaxMp = 15,
              minExp = 0, maxExp = 100, minItemExp = 0, maxItemExp = 100, incExp = 15, upperMinGetExp = 10,
              upperMaxGetExp = 100, lowerMinGetExp = 1, lowerMaxGetExp = 8, minLevel = 1, minStr = 1,
              minCha = 1, minWis = 1, minDex = 1, minLuck = 1, minMove = 1, maxUnitMove = 9, maxAddMove = 3,
              incMove = 1, PIXELS_PER_UNIT = 100, MINIMAP_CAMERA_VALUE = 360, MAX_EVENT_BFINDEX = 20,
              MAX_ADDITIONAL_SLOT_COUNT = 3, MIN_TEAMFACTION_VALUE = 1, MAX_TEAMFACTION_VALUE = 16,
              MIN_GROUP_VALUE = 1, MAX_GROUP_VALUE = 10, MAX_SLOT_NUMBER = 99, MAX_COORD_COUNT = 10,
              AI_MOVE_PINCERRATE = 100, AI_RECOVERTILE_DISTANCE = 50, AI_RECOVERTILE_GOAL = 50,
              AI_RUNAWAY_DST = -50, userFoodStorage = 5000, userSilverStorage = 5000, userFoodPerHour = 800,
              LOOTING_VALUE = 30, CLOUD_LEVEL_GAP = 100, TownRankPoint = 20, TownGradeRank = 50,
              resourceTotal = 5, addCostByChange = 2, userMaxLevel = 255, SOLDIER_TRAINING_NEXT_LEVEL = 1,
              RESOURCE_TOOLTIP_TEXT_KEY_PRODUCTION = 9009131,
              RESOURCE_TOOLTIP_TEXT_KEY_HOLDING_AMOUNT = 9009132,
              RESOURCE_TOOLTIP_TEXT_KEY_HOLDING_AMOUNT_MAX = 9009133,
              ITEM_TOOLTIP_TEXT_KEY_CONDITION = 9009143, AUTO_BATTLE_PLAY = 2, ITEM_ID_EXPLOIT = -1,
              ITEM_ID_FAME = -1, ITEM_ID_SILVER_FREE = 3090003, ITEM_ID_GUILD_MONEY = -1, MIN_AMBITION = 0,
              ADD_STAT_PER_STAT_UP = 1, scenarioClassicModeAttackFood2 = 15000, m_constWorldSearchGold = 300,
              DEFAULT_NORMAL_ITEM_MAX_LEVEL = 5, DEFAULT_TREASURE_ITEM_MAX_LEVEL = 9,
              constWorldSearchGold = 300, constSearchPay = 1, SECONDS_OF_A_WEEK = 604800,
              LOADING_TIP_START = 9100000, LOADING_TIP_END = 9100039, RANK_BOSS = 7300004,
              RANK_DEFENSE = 7300005, MAX_ALL_COMMONMISSION = 2, LIMIT_ACHIEVEMENT_UNIT_TREE = 6,
              SPACTION_ITEM_TURN_DURATION = 3, LOOTING_BONUS_PER = 4500, GuildDonationTermMinute = 1440,
              maxLevAdjust = 4, annihilationWarMaxUnitCost = 99, PopularityCheckInterval = 600,
              incCastleUnitLevel = 8, QUICK_BATTLEDECK_DEF_GUILDWAR_COST = 0,
              QUICK_BATTLEDECK_DEF_GUILDWAR_MAX_SLOT = 1, QUICK_BATTLEDECK_NAME_GUILDWAR_MAX_LENGTH = 10,
              MultiplayPingInterval = 5, competitionInitTierNeedBattleCntMin = 5,
              competitionInitTierNeedBattleCntMax = 10, competitionBrawlSupportCnt = 1,
              GuildWarMaxLordLevel = 20, GuildWarMaxRequestCollectFoodUnit = 5, ArenaAIFastButtonTurn = 0,
              ArenaBattleAbleCount = 1, GrowthPackageId = 9900001;
// SELECTION_SIZE equals UNIT_SIZE, and scenarioClassicModeAttackFood1 equals
// scenarioHardModeAttackFood1, but each is a number of its own: changing one leaves the other as
// it is.
constexpr float SELECTION_SIZE = 0.96f, DOUBLE_TAB_INTERVAL = 0.25f, ZOOM_ORTHOGRAPHIC_VALUE = 0.2f,
                ZOOM_NORMAL_RETURN_VALUE = 0.1f, ZOOM_SPEED = 0.8f, MOUSE_UP_MIN_TIME = 0.5f,
                CAMERA_BOARD_SIZE = 2.5f, EVENT_SCRIPT_TIME_INTERVAL_BASE = 0.05f, TURN_PANEL_LIVE_TIME = 2,
                TURN_INFO_LIVE_TIME = 6.5f, BATTLE_MAP_OPENING = 8, BATTLE_MAP_OPENING_CLOUD_REMOVE = 5,
                EVENT_UNIT_MOVE_SPEED_FACTOR = 1.25f, DIMMING_FACTOR_LIGHT = 0.8f,
                DIMMING_FACTOR_MIDDLE = 0.6f, DIMMING_FAST_SPEED_LIMITATION = 3.98f,
                EXPECTED_DAMAGE_FLICKERING_TIME = 0.5f, PANELFACE_ARTIFICE_DELAY_TIME = 0,
                PANELFACE_DAMAGED_DELAY_TIME = 0.5f, PANELFACE_DAMAGED_CRIT_ADD_DELAY_TIME = 1,
                scenarioClassicModeAttackFood1 = 1.5f, LOADINGSCENE_MIN_TIME = 0, ENERGY_RECOVER_GOLD = 0.1f,
                multiplayWaitSeconds = 60;
// Its y is 0.13 less than that of UNIT_SPRITE_OFFSET.
inline const engine::Vec3 UNIT_SHADOW_OFFSET = {0, -0.44f, 0};
// Both distances are half of UNIT_SIZE, 0.96 / 2 = 0.48, so the offset leads from the middle of a
// square of that size to one of its corners.
inline const engine::Vec3 MO_SPRITE_OFFSET = {-0.48f, 0.48f, 0};
// A text with six digits and no alpha, so it doesn't suit Rgba, which takes a number of eight.
constexpr const char* COLOR_RGB_WHITE = "#FFFFFF";
constexpr const char* UNIT_FLICKERING_EASETYPE = "easeinoutcirc";
constexpr const char* PANELFACE_SHAKE_EASETYPE = "linear";
constexpr const char* PANELFACE_SCALE_EASETYPE = "easeoutquint";
constexpr const char* SHOP_LIST = "ShopList";
constexpr const char* SERVER_DATA_VERSION = "Version";
constexpr const char* RECON_REMAIN_TIMER_TEXT_FLICKER_EASETYPE = "linear";
// A text, though it consists of digits; comparing it with a number takes a conversion first.
constexpr const char* KIV_LOGIN_TYPE_GUEST = "9999";
constexpr const char* assaultShipPrefabName = "kit2dMasking_Water_AssaultShip";
// A text like CurrentBundleVersion::version. Compare versions as numbers: as texts, 9999 would
// come after 35814, since the first digit decides.
constexpr const char* versionTW = "35814";
constexpr const char* COMPETITION_FRIENDLY_MODE_ID_KEY = "C_F_MODE_ID_{0}";
// Known at compile time, so an if constexpr on it drops the branch that isn't taken.
constexpr bool withoutServer = false;
constexpr double MultiplayPingTimeout = 5;

}  // namespace ClientConst
