// Everything that designers decide, as tables. Only corrections from the server change them later.
//
// Row structs stand in data/tables/, by subject: Skill in skills.h, Unit, Hero and Skin in units.h. Who
// includes only those, and asks Rows<Skill>() for the table, isn't compiled anew when another table comes.
#pragma once

#include <functional>
#include <span>

#include "data/table.h"

// Owns the tables as members, along with a list of pointers to them, m_loadOrder. Each table
// receives that list and its asset name in its initializer, so a new table needs one member here
// and the header of its row struct in permanent_data.cpp. The pointers lead into this very object,
// so a PermanentData has to stay where it was built.
class PermanentData {
public:
    // Gives the text of an asset by its path ("PermanentData/Skills.asset"), or none.
    using ReadAsset = std::function<std::optional<std::string>(const std::string& path)>;

    // Without a Use this is one object for all threads, built at the first call; Reload must have
    // run before its rows are of use. The reference isn't const, unlike that of Tables(), so code
    // that corrects rows comes through here.
    static PermanentData& instance();
    // For as long as a Use lives, instance() means other tables on its thread: the local game server has its
    // own.
    class Use {
    public:
        // Only borrows `data`, which has to outlive the Use. Build and destroy a Use on the same
        // thread, because both steps change what the current thread sees and no other.
        explicit Use(PermanentData& data);
        ~Use();
        // With two copies, the first to be destroyed would end the redirection while the other
        // still lives.
        Use(const Use&) = delete;
    };
    // Both stand in permanent_data.cpp, the place where the row structs are complete. Defining
    // them inline here would make everyone who includes this header need all the headers of
    // data/tables/.
    PermanentData();
    ~PermanentData();

    // Loads every table; their assets are read in the order in which they stand here. One that can't be read
    // throws an AssetError after the others are loaded, and leaves its table as it was.
    void Reload(const ReadAsset& readAsset);
    // Fetches the assets as strings through ResourceManager and otherwise is the overload above,
    // with the same order and the same errors.
    void Reload();  // from the resource manager

    // A view of m_loadOrder, not a copy, so it is valid as long as this object. The index of a
    // table in it is the place that TableBase::PlaceOf gives and TableBase::At takes. The pointers
    // can't be exchanged through it, but the tables behind them can be changed, which Load relies
    // on.
    std::span<TableBase* const> tables() const { return m_loadOrder; }

private:
    // Has to be declared before the tables: members are built in the order of their declaration,
    // and each table's initializer already uses this list. For the same reason it is destroyed
    // after them.
    std::vector<TableBase*> m_loadOrder;

public:
    // From here on, the order of the members is the order of m_loadOrder, in which Reload asks for
    // the assets and picks the error to throw. It says nothing about which table is finished
    // first, as several threads load at once, so loading one table can't count on the rows of
    // another. Writing `struct Mail` also declares the row struct in the global namespace, which
    // spares this header the includes.
    Table<struct Mail> mails{m_loadOrder, "Mails"};
    Table<struct CashShop> cashShops{m_loadOrder, "CashShops"};
    Table<struct GoodsShop> goodsShops{m_loadOrder, "GoodsShops"};
    Table<struct ScenarioFlag> scenarioFlags{m_loadOrder, "ScenarioFlags"};
    Table<struct RecommendShop> recommendShops{m_loadOrder, "RecommendShops"};
    Table<struct PurchaseEvent> purchaseEvents{m_loadOrder, "PurchaseEvents"};
    // The quoted name makes the path of the asset: this one is read from
    // "PermanentData/LinkedGoodses.asset". Unusual plurals such as this, "Heros" or "Teches" are
    // therefore part of the data's names, and changing one here without renaming the asset leaves
    // the table without its text.
    Table<struct LinkedGoods> linkedGoodses{m_loadOrder, "LinkedGoodses"};
    Table<struct SeasonPassReward> seasonPassRewards{m_loadOrder, "SeasonPassRewards"};
    Table<struct RankUpGift> rankUpGifts{m_loadOrder, "RankUpGifts"};
    Table<struct SeasonPass> seasonPasses{m_loadOrder, "SeasonPasses"};
    Table<struct RankUpGiftReward> rankUpGiftRewards{m_loadOrder, "RankUpGiftRewards"};
    Table<struct SelectBox> selectBoxes{m_loadOrder, "SelectBoxes"};
    // Looking up a row by id gives a pointer that is null when there is no such row, so callers
    // check it, as ObtainableUniqueInBoxShop does before it takes the boxType of a shop for its
    // query.
    Table<struct BoxShop> boxShops{m_loadOrder, "BoxShops"};
    Table<struct ItemRatio> itemRatios{m_loadOrder, "ItemRatios"};
    Table<struct TimeBox> timeBoxes{m_loadOrder, "TimeBoxes"};
    Table<struct TimeBoxRatio> timeBoxRatios{m_loadOrder, "TimeBoxRatios"};
    Table<struct TimeBoxOrder> timeBoxOrders{m_loadOrder, "TimeBoxOrders"};
    Table<struct Season> seasons{m_loadOrder, "Seasons"};
    Table<struct SeasonReward> seasonRewards{m_loadOrder, "SeasonRewards"};
    Table<struct StickerSet> stickerSets{m_loadOrder, "StickerSets"};
    Table<struct Sticker> stickers{m_loadOrder, "Stickers"};
    // Code outside gets this table as Rows<Item>(), by the row struct alone, without this header.
    // That works because no other member here uses Item as its row. Besides the treasure popups,
    // the descriptions of passives read it: for the passive that uses an item, the value is an
    // Items id.
    Table<struct Item> items{m_loadOrder, "Items"};
    Table<struct TreasureMix> treasureMixes{m_loadOrder, "TreasureMixes"};
    Table<struct TreasureChange> treasureChanges{m_loadOrder, "TreasureChanges"};
    Table<struct ItemLocker> itemLockers{m_loadOrder, "ItemLockers"};
    Table<struct Shortcut> shortcuts{m_loadOrder, "Shortcuts"};
    Table<struct Face> faces{m_loadOrder, "Faces"};
    Table<struct Skin> skins{m_loadOrder, "Skins"};
    Table<struct Hero> heros{m_loadOrder, "Heros"};
    Table<struct Unit> units{m_loadOrder, "Units"};
    Table<struct UnitJobLv> unitJobLvs{m_loadOrder, "UnitJobLvs"};
    Table<struct UnitTreeNode> unitTreeNodes{m_loadOrder, "UnitTreeNodes"};
    Table<struct UnitTree> unitTrees{m_loadOrder, "UnitTrees"};
    Table<struct StartRandomUnit> startRandomUnits{m_loadOrder, "StartRandomUnits"};
    Table<struct CharType> charTypes{m_loadOrder, "CharTypes"};
    Table<struct AutoEquip> autoEquips{m_loadOrder, "AutoEquips"};
    Table<struct TierUp> tierUps{m_loadOrder, "TierUps"};
    Table<struct Mix> mixes{m_loadOrder, "Mixes"};
    // The column `passive` holds the Passives ids that a job brings, and GetMinJobLvToGetPassive
    // searches it.
    Table<struct Job> jobs{m_loadOrder, "Jobs"};
    // The column `job` lists Jobs ids, and the place in that list is the job level, counted from
    // 0. The order of the entries thus carries meaning: swapping the first two would swap the
    // levels at which their passives are reported.
    Table<struct JobType> jobTypes{m_loadOrder, "JobTypes"};
    Table<struct RelationList> relationLists{m_loadOrder, "RelationLists"};
    Table<struct RelationMission> relationMissions{m_loadOrder, "RelationMissions"};
    // A Matrix has no row struct in its type, so code asks for it by the member, as in
    // Tables().jobRelations, rather than through Rows. It takes the list and a name like the other
    // tables, so Reload loads it in the same way.
    Matrix jobRelations{m_loadOrder, "JobRelations"};
    // Descriptions of passives come here too: for the passive that seals a skill, and those that
    // inherit from it, the value is a Skills id and the text shows the skill's name.
    Table<struct Skill> skills{m_loadOrder, "Skills"};
    Table<struct LordEffect> lordEffects{m_loadOrder, "LordEffects"};
    Table<struct MayorEffect> mayorEffects{m_loadOrder, "MayorEffects"};
    Table<struct GetSkill> getSkills{m_loadOrder, "GetSkills"};
    Table<struct TreasureEnhancePassive> treasureEnhancePassives{m_loadOrder, "TreasureEnhancePassives"};
    Table<struct TreasureEnhance> treasureEnhances{m_loadOrder, "TreasureEnhances"};
    Table<struct CraftTreasure> craftTreasures{m_loadOrder, "CraftTreasures"};
    Table<struct CraftTreasurePassive> craftTreasurePassives{m_loadOrder, "CraftTreasurePassives"};
    // The type of a row decides where its texts are. For the four extending types they stand in
    // the expandPassive tables below, under the id that the owner's value gives; for the others
    // they are the row's own name, desc and icon. The column inheritId lets a passive share the
    // behaviour of another, so a test for a certain passive may have to compare both ids.
    Table<struct Passive> passives{m_loadOrder, "Passives"};
    // A row joins a Passives id with the numbers for one use of it: the value, the trigger rate,
    // the conditions, and the level and job level at which a hero learns it. Ids of this table and
    // of Passives are different things and both are plain ints; the functions whose names end in
    // ByList, and GetPassiveType, take the ones from here.
    Table<struct PassiveList> passiveLists{m_loadOrder, "PassiveLists"};
    Table<struct WeakPassive> weakPassives{m_loadOrder, "WeakPassives"};
    Matrix jobPassives{m_loadOrder, "JobPassives"};
    // Found by the id of a unit. The entries of listId are PassiveLists ids, not Passives ids, and
    // the first two are those that count as learnable when the needed levels are looked up.
    Table<struct UnitPassive> unitPassives{m_loadOrder, "UnitPassives"};
    // Four tables share the row struct ExpandPassive, so the struct doesn't tell which is meant,
    // and TableBase::PlaceOf, which asserts a single match, can't serve them. Code takes them by
    // member instead. ExtensionsOf pairs them with the types: AttackExtend with this one,
    // SkillExtend with the next, then ItemExtend, and EffectExtend with expandPassiveDamages. A
    // new extending type needs a table here and a case there.
    Table<struct ExpandPassive> expandPassiveMelees{m_loadOrder, "ExpandPassiveMelees"};
    Table<struct ExpandPassive> expandPassiveSkills{m_loadOrder, "ExpandPassiveSkills"};
    Table<struct ExpandPassive> expandPassiveItems{m_loadOrder, "ExpandPassiveItems"};
    Table<struct ExpandPassive> expandPassiveDamages{m_loadOrder, "ExpandPassiveDamages"};
    Table<struct EventDailyGift> eventDailyGifts{m_loadOrder, "EventDailyGifts"};
    Table<struct DailyGift> dailyGifts{m_loadOrder, "DailyGifts"};
    Table<struct Reward> rewards{m_loadOrder, "Rewards"};
    Table<struct RewardRank> rewardRanks{m_loadOrder, "RewardRanks"};
    Table<struct RewardVip> rewardVips{m_loadOrder, "RewardVips"};
    Table<struct RewardLv> rewardLvs{m_loadOrder, "RewardLvs"};
    Table<struct SetGood> setGoods{m_loadOrder, "SetGoods"};
    Table<struct SetItem> setItems{m_loadOrder, "SetItems"};
    Table<struct SetTimeBox> setTimeBoxes{m_loadOrder, "SetTimeBoxes"};
    Table<struct BattleMap> battleMaps{m_loadOrder, "BattleMaps"};
    Table<struct Cloud> clouds{m_loadOrder, "Clouds"};
    Table<struct Worldmap> worldmaps{m_loadOrder, "Worldmaps"};
    Table<struct Town> towns{m_loadOrder, "Towns"};
    Table<struct MapObjectLevel> mapObjectLevels{m_loadOrder, "MapObjectLevels"};
    Table<struct Storybook> storybooks{m_loadOrder, "Storybooks"};
    Table<struct StoryMission> storyMissions{m_loadOrder, "StoryMissions"};
    Table<struct Scenario> scenarios{m_loadOrder, "Scenarios"};
    Table<struct Instance> instances{m_loadOrder, "Instances"};
    Table<struct SpecialInstance> specialInstances{m_loadOrder, "SpecialInstances"};
    Table<struct WorldBossSeason> worldBossSeasons{m_loadOrder, "WorldBossSeasons"};
    Table<struct WorldBossOffering> worldBossOfferings{m_loadOrder, "WorldBossOfferings"};
    Table<struct WorldBoss> worldBosses{m_loadOrder, "WorldBosses"};
    Table<struct WorldBossDmgReward> worldBossDmgRewards{m_loadOrder, "WorldBossDmgRewards"};
    Table<struct WorldBossTier> worldBossTiers{m_loadOrder, "WorldBossTiers"};
    Table<struct WorldBossShop> worldBossShops{m_loadOrder, "WorldBossShops"};
    Table<struct WorldBossPassive> worldBossPassives{m_loadOrder, "WorldBossPassives"};
    Table<struct Achievement> achievements{m_loadOrder, "Achievements"};
    Table<struct CommonReward> commonRewards{m_loadOrder, "CommonRewards"};
    Table<struct CommonMission> commonMissions{m_loadOrder, "CommonMissions"};
    Table<struct Mission> missions{m_loadOrder, "Missions"};
    Table<struct EventMap> eventMaps{m_loadOrder, "EventMaps"};
    Table<struct MapObject> mapObjects{m_loadOrder, "MapObjects"};
    Table<struct ObjOverride> objOverrides{m_loadOrder, "ObjOverrides"};
    Table<struct Tower> towers{m_loadOrder, "Towers"};
    // A member is called like its asset with just the first letter made small, hence aIs for "AIs"
    // and, further down, vIPShops and nPCSettings. Keeping to this lets one name be found from the
    // other.
    Table<struct AI> aIs{m_loadOrder, "AIs"};
    Table<struct AISet> aISets{m_loadOrder, "AISets"};
    Table<struct AITendency> aITendencies{m_loadOrder, "AITendencies"};
    Table<struct AISkill> aISkills{m_loadOrder, "AISkills"};
    Table<struct SaveFlag> saveFlags{m_loadOrder, "SaveFlags"};
    Table<struct EventCommand> eventCommands{m_loadOrder, "EventCommands"};
    Table<struct TownFunctionGroup> townFunctionGroups{m_loadOrder, "TownFunctionGroups"};
    Table<struct CapitalFunctionGroup> capitalFunctionGroups{m_loadOrder, "CapitalFunctionGroups"};
    Table<struct TownFunction> townFunctions{m_loadOrder, "TownFunctions"};
    Table<struct DigitValue> digitValues{m_loadOrder, "DigitValues"};
    Table<struct State> states{m_loadOrder, "States"};
    Table<struct Soldier> soldiers{m_loadOrder, "Soldiers"};
    Table<struct SoldierSlot> soldierSlots{m_loadOrder, "SoldierSlots"};
    Table<struct LevelExp> levelExps{m_loadOrder, "LevelExps"};
    Table<struct VipFeature> vipFeatures{m_loadOrder, "VipFeatures"};
    Table<struct Vip> vips{m_loadOrder, "Vips"};
    // Passives refer to these rows by short numbers, to which NameOfCondition adds
    // firstConditionId. A number from such a column is therefore no id by itself and finds the
    // wrong row, or none, when used directly.
    Table<struct Condition> conditions{m_loadOrder, "Conditions"};
    Table<struct Tech> teches{m_loadOrder, "Teches"};
    Table<struct Ranking> rankings{m_loadOrder, "Rankings"};
    Table<struct RankingReward> rankingRewards{m_loadOrder, "RankingRewards"};
    // The column triggerTileValue of a passive is an id of this table if it is at least 1; lower
    // values mean that no tile is named in the description.
    Table<struct Tile> tiles{m_loadOrder, "Tiles"};
    // This and the next are matrices again, to be reached by their members and not by a row
    // struct.
    Matrix tileJobDefenses{m_loadOrder, "TileJobDefenses"};
    Matrix tileJobCosts{m_loadOrder, "TileJobCosts"};
    Table<struct StringDefine> stringDefines{m_loadOrder, "StringDefines"};
    Table<struct ShopOrder> shopOrders{m_loadOrder, "ShopOrders"};
    Table<struct MarketShop> marketShops{m_loadOrder, "MarketShops"};
    Table<struct TradeShop> tradeShops{m_loadOrder, "TradeShops"};
    Table<struct VIPShop> vIPShops{m_loadOrder, "VIPShops"};
    Table<struct HonorShop> honorShops{m_loadOrder, "HonorShops"};
    Table<struct TicketShop> ticketShops{m_loadOrder, "TicketShops"};
    Table<struct SecretShop> secretShops{m_loadOrder, "SecretShops"};
    Table<struct ExchangeShop> exchangeShops{m_loadOrder, "ExchangeShops"};
    Table<struct Protect> protects{m_loadOrder, "Protects"};
    Table<struct Weather> weathers{m_loadOrder, "Weathers"};
    Table<struct Loading> loadings{m_loadOrder, "Loadings"};
    Table<struct AutoText> autoTexts{m_loadOrder, "AutoTexts"};
    Table<struct Sound> sounds{m_loadOrder, "Sounds"};
    Table<struct SoundGroup> soundGroups{m_loadOrder, "SoundGroups"};
    Table<struct TutorialFlow> tutorialFlows{m_loadOrder, "TutorialFlows"};
    Table<struct TutorialUI> tutorialUIs{m_loadOrder, "TutorialUIs"};
    Table<struct MatchPreset> matchPresets{m_loadOrder, "MatchPresets"};
    Table<struct BattleFormation> battleFormations{m_loadOrder, "BattleFormations"};
    Table<struct BattleFormationFunc> battleFormationFuncs{m_loadOrder, "BattleFormationFuncs"};
    Table<struct AnnihilationWar> annihilationWars{m_loadOrder, "AnnihilationWars"};
    Table<struct Tier> tiers{m_loadOrder, "Tiers"};
    Table<struct League> leagues{m_loadOrder, "Leagues"};
    Table<struct NPCSetting> nPCSettings{m_loadOrder, "NPCSettings"};
    Table<struct NPCTreasureSetting> nPCTreasureSettings{m_loadOrder, "NPCTreasureSettings"};
    Table<struct NPCName> nPCNames{m_loadOrder, "NPCNames"};
    Table<struct ThousandBattle> thousandBattles{m_loadOrder, "ThousandBattles"};
    Table<struct BossSetting> bossSettings{m_loadOrder, "BossSettings"};
    Table<struct ThousandPassive> thousandPassives{m_loadOrder, "ThousandPassives"};
    Table<struct ThousandSoldier> thousandSoldiers{m_loadOrder, "ThousandSoldiers"};
    Table<struct Guild> guilds{m_loadOrder, "Guilds"};
    Table<struct GuildPresent> guildPresents{m_loadOrder, "GuildPresents"};
    Table<struct GuildShop> guildShops{m_loadOrder, "GuildShops"};
    Table<struct GuildWeeklyMission> guildWeeklyMissions{m_loadOrder, "GuildWeeklyMissions"};
    Table<struct GuildSupport> guildSupports{m_loadOrder, "GuildSupports"};
    Table<struct BattleField> battleFields{m_loadOrder, "BattleFields"};
    Table<struct BattleFieldNpcGroupType> battleFieldNpcGroupTypes{m_loadOrder, "BattleFieldNpcGroupTypes"};
    Table<struct BattleFieldNpcGroup> battleFieldNpcGroups{m_loadOrder, "BattleFieldNpcGroups"};
    Table<struct BattleFieldNpcUnit> battleFieldNpcUnits{m_loadOrder, "BattleFieldNpcUnits"};
    Table<struct SecretPlan> secretPlans{m_loadOrder, "SecretPlans"};
    Table<struct Raid> raids{m_loadOrder, "Raids"};
    Table<struct RaidGuide> raidGuides{m_loadOrder, "RaidGuides"};
    Table<struct RaidTier> raidTiers{m_loadOrder, "RaidTiers"};
    Table<struct ReentCost> reentCosts{m_loadOrder, "ReentCosts"};
    Table<struct GuildSiegeSlot> guildSiegeSlots{m_loadOrder, "GuildSiegeSlots"};
    Table<struct GuildSiegeTownFacility> guildSiegeTownFacilities{m_loadOrder, "GuildSiegeTownFacilities"};
    // Where the member and its asset name don't fit on one line the initializer is broken after
    // m_loadOrder; the name still has to match the asset letter for letter.
    Table<struct GuildSiegeTownFacilityByLV> guildSiegeTownFacilityByLVs{m_loadOrder,
                                                                         "GuildSiegeTownFacilityByLVs"};
    Table<struct GuildSiegeObjectByLV> guildSiegeObjectByLVs{m_loadOrder, "GuildSiegeObjectByLVs"};
    Table<struct GuildSiegeNPCSetting> guildSiegeNPCSettings{m_loadOrder, "GuildSiegeNPCSettings"};
    Table<struct GuildSiegeNPCEquipSetting> guildSiegeNPCEquipSettings{m_loadOrder,
                                                                       "GuildSiegeNPCEquipSettings"};
    Table<struct GuildSiegeCommander> guildSiegeCommanders{m_loadOrder, "GuildSiegeCommanders"};
    Table<struct SpawnerSet> spawnerSets{m_loadOrder, "SpawnerSets"};
    Table<struct BattleRule> battleRules{m_loadOrder, "BattleRules"};
    Table<struct Rune> runes{m_loadOrder, "Runes"};
    Table<struct RunePassive> runePassives{m_loadOrder, "RunePassives"};
    Table<struct RunePassiveExp> runePassiveExps{m_loadOrder, "RunePassiveExps"};
    Table<struct RuneSet> runeSets{m_loadOrder, "RuneSets"};
    Table<struct RuneBoxShop> runeBoxShops{m_loadOrder, "RuneBoxShops"};
    Table<struct RuneChangeRatio> runeChangeRatios{m_loadOrder, "RuneChangeRatios"};
    Table<struct CommonMissiontitle> commonMissiontitles{m_loadOrder, "CommonMissiontitles"};
    Table<struct ArenaLevel> arenaLevels{m_loadOrder, "ArenaLevels"};
    Table<struct ArenaTheme> arenaThemes{m_loadOrder, "ArenaThemes"};
    Table<struct ArenaStageGroup> arenaStageGroups{m_loadOrder, "ArenaStageGroups"};
    Table<struct ArenaStage> arenaStages{m_loadOrder, "ArenaStages"};
    Table<struct ArenaNPCFormation> arenaNPCFormations{m_loadOrder, "ArenaNPCFormations"};
    Table<struct ArenaNPCSetting> arenaNPCSettings{m_loadOrder, "ArenaNPCSettings"};
    Table<struct ArenaNPCTreasure> arenaNPCTreasures{m_loadOrder, "ArenaNPCTreasures"};
    // The arena's counterpart of PassiveLists, with a row struct of its own, so that Rows can tell
    // the two apart. Its value column is called `value` instead of `val`. Util::InUse copies a row
    // into a PassiveInUse, after which both kinds share the code that writes descriptions.
    Table<struct ArenaPassiveList> arenaPassiveLists{m_loadOrder, "ArenaPassiveLists"};
    Table<struct ArenaPreset> arenaPresets{m_loadOrder, "ArenaPresets"};
    Table<struct ArenaGetUnit> arenaGetUnits{m_loadOrder, "ArenaGetUnits"};
    Table<struct ArenaGetTreasure> arenaGetTreasures{m_loadOrder, "ArenaGetTreasures"};
    Table<struct ArenaGetPassive> arenaGetPassives{m_loadOrder, "ArenaGetPassives"};
    Table<struct ArenaDeckSetting> arenaDeckSettings{m_loadOrder, "ArenaDeckSettings"};
    Table<struct ArenaScenario> arenaScenarios{m_loadOrder, "ArenaScenarios"};
    Table<struct ArenaDialog> arenaDialogs{m_loadOrder, "ArenaDialogs"};
    Table<struct ArenaGetBonus> arenaGetBonuses{m_loadOrder, "ArenaGetBonuses"};
    Table<struct ArenaAI> arenaAIs{m_loadOrder, "ArenaAIs"};
    Table<struct ArenaSynergy> arenaSynergies{m_loadOrder, "ArenaSynergies"};
    Table<struct ArenaSynergyList> arenaSynergyLists{m_loadOrder, "ArenaSynergyLists"};
    Table<struct HotTimeReward> hotTimeRewards{m_loadOrder, "HotTimeRewards"};
    Table<struct CompetitionMode> competitionModes{m_loadOrder, "CompetitionModes"};
    Table<struct CompetitionMap> competitionMaps{m_loadOrder, "CompetitionMaps"};
    Table<struct UserSpell> userSpells{m_loadOrder, "UserSpells"};
    Table<struct BrawlRotation> brawlRotations{m_loadOrder, "BrawlRotations"};
    Table<struct GameModeRule> gameModeRules{m_loadOrder, "GameModeRules"};
    Table<struct GameModeRuleItem> gameModeRuleItems{m_loadOrder, "GameModeRuleItems"};
    Table<struct StaffRoll> staffRolls{m_loadOrder, "StaffRolls"};
    Table<struct StoryStampBox> storyStampBoxes{m_loadOrder, "StoryStampBoxes"};
    Table<struct GuildWarTile> guildWarTiles{m_loadOrder, "GuildWarTiles"};
    Table<struct GuildWarTileType> guildWarTileTypes{m_loadOrder, "GuildWarTileTypes"};
    Table<struct GuildWarTileEffect> guildWarTileEffects{m_loadOrder, "GuildWarTileEffects"};
    Matrix guildWarTileCorpsCosts{m_loadOrder, "GuildWarTileCorpsCosts"};
    Table<struct GuildWarTown> guildWarTowns{m_loadOrder, "GuildWarTowns"};
    Table<struct GuildWarPlace> guildWarPlaces{m_loadOrder, "GuildWarPlaces"};
    Table<struct GuildWarBuilding> guildWarBuildings{m_loadOrder, "GuildWarBuildings"};
    Table<struct GuildWarBuildingBattleData> guildWarBuildingBattleDatas{m_loadOrder,
                                                                         "GuildWarBuildingBattleDatas"};
    Table<struct GuildWarCorpsJob> guildWarCorpsJobs{m_loadOrder, "GuildWarCorpsJobs"};
    Table<struct GuildWarSiegeWeapon> guildWarSiegeWeapons{m_loadOrder, "GuildWarSiegeWeapons"};
    Table<struct GuildWarCombatActiveFunction> guildWarCombatActiveFunctions{m_loadOrder,
                                                                             "GuildWarCombatActiveFunctions"};
    Table<struct GuildWarInteractiveFunction> guildWarInteractiveFunctions{m_loadOrder,
                                                                           "GuildWarInteractiveFunctions"};
    Table<struct GuildWarCombatAction> guildWarCombatActions{m_loadOrder, "GuildWarCombatActions"};
    Table<struct GuildWarPassive> guildWarPassives{m_loadOrder, "GuildWarPassives"};
    Table<struct GuildWarPassiveAttribute> guildWarPassiveAttributes{m_loadOrder,
                                                                     "GuildWarPassiveAttributes"};
    Table<struct GuildWarPassiveList> guildWarPassiveLists{m_loadOrder, "GuildWarPassiveLists"};
    Table<struct GuildWarLevelExp> guildWarLevelExps{m_loadOrder, "GuildWarLevelExps"};
    Table<struct GuildWarWorld> guildWarWorlds{m_loadOrder, "GuildWarWorlds"};
    Table<struct GuildWarContributionReward> guildWarContributionRewards{m_loadOrder,
                                                                         "GuildWarContributionRewards"};
    Table<struct GuildWarConstant> guildWarConstants{m_loadOrder, "GuildWarConstants"};
    Table<struct GuildWarCombatMessage> guildWarCombatMessages{m_loadOrder, "GuildWarCombatMessages"};
    Table<struct GuildWarPing> guildWarPings{m_loadOrder, "GuildWarPings"};
    // A table may be added at any point of the list. Doing so moves the places of those behind it,
    // so a place from PlaceOf is good only while the program runs and shouldn't be saved; the
    // asset name is what stays.
    Table<struct EventReward> eventRewards{m_loadOrder, "EventRewards"};
};

// The usual way to read, const so that callers can't change rows by accident. Each call asks
// instance() anew and so follows a Use on the current thread. A reference kept from before a Use,
// or from within one, goes on meaning the tables it was taken from.
inline const PermanentData& Tables() { return PermanentData::instance(); }
