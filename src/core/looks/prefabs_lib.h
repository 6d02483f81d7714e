// The catalogue of object templates: screens, popups, list rows, icons, markers and effects by name.
//
//     stage.Instantiate(*PrefabsLib::arenaSlot(), panel);
//
// A template that is not there is none. Templates live until resources are unloaded, so ask again each time.
#pragma once

#include "core/enums/battle.h"
#include "core/enums/units.h"
#include "core/looks/catalogue.h"

namespace PrefabsLib {

using Prefab = CatalogueEntry<engine::Object>;
using Template = const engine::Object*;

// Effects by the row of a skill; none for an id below 1 and for an empty name.
Template GetSkillPrefab(int skillId);
// The name is only the last part of the path: "Fx_return" gives Prefabs/EffectPrefabs/Fx_return,
// which undoEffect names too. The three functions that take a skill id end here, with a name from
// the skill's row.
Template GetSkillPrefab(std::string_view prefabName);
// Takes the row's sfxPrefab where GetSkillPrefab takes fxPrefab. A skill may fill either, both or
// neither, so check each answer by itself.
Template GetSkillSpcPrefab(int skillId);
// Reads the same column as GetSkillPrefab but cuts "_hit" out of the name first. Since a name
// without it leads to the same template, the answer doesn't tell whether the skill has a chain
// effect of its own.
Template GetSkillChainPrefab(int skillId);
// An id without a row is an error.
Template GetConditionInvokePrefab(int conditionID);
// Throws a std::runtime_error when the table has no such row, before it asks for a template. A row
// whose template isn't there is the milder case and answers none.
Template GetMapObjectPrefab(int mapObjectId);
// For BONUS_HP and BONUS_MP; any other type is an error.
Template GetHealingTileEffectPrefab(EnumData::ConditionAniType type);
// The number in the path is one higher than the argument, so 1 leads to Change_2Tier. The argument
// isn't checked; a tier without such a template answers none.
Template GetTreasureCreCompChangeTier(int tier);
// The daily gift's look depends on whether the continuous gift is on.
Template attendPanel();
// Follows the same option as attendPanel, so that rows and panel come in the same look, provided
// that the option doesn't change between the two calls.
Template attendListItem();
// The path ends in PopupDailyGiftWithContinuous while the option is on, otherwise in
// PopupDailyGift. PopupDailyGift_NewMember is a template apart, specialAttendPopup, which the
// option doesn't touch.
Template attendPopup();
// None while there is no resource manager, since screens ask for it when they are torn down.
Template m_common_goods_popupBtn2();

// By name.
constexpr Prefab GetPrefab{"{0}"};
// A call puts its argument in the place of {0}. GetPrefab above consists of that alone and so
// takes a whole path, as PrefabPreloader gives it. The entries that follow take only the last
// part; a whole path given to one of them would contain the folders twice.
constexpr Prefab GetEventMapEnvObjPrefab{"Prefabs/Map/EventEnv/{0}"};
// The folder is written Unitclass here, but UnitClass at GetBuffDebuff and the m_kit2dUnit
// entries. These are different strings, so change one only together with the place where its
// template is kept.
constexpr Prefab GetUnitScreenFxPrefab{"Prefabs/Unitclass/ScreenFx_{0}"};  // EnumData::UnitScreenFx
// The pattern covers the folder without a limit: "kit2dUnitShadow" would give the path that
// m_unitShadow holds.
constexpr Prefab GetBuffDebuff{"Prefabs/UnitClass/{0}"};
// GuildWar is a folder within the one that GetSkillPrefab uses, so that function would build the
// same path from a name with "GuildWar/" in front.
constexpr Prefab GetGuildWarFxPrefab{"Prefabs/EffectPrefabs/GuildWar/{0}"};
// The argument "GuildWarTileSightMask" makes the path that the entry of that name holds as a
// whole.
constexpr Prefab GetGuildWarBuildObj{"Prefabs/GuildWar_MapObject/{0}"};

// Below here GetDuelWeather is the one entry with a {0}; the others hold a whole path and are
// called without an argument. As they are constexpr, the compiler builds them, and nothing is
// loaded until one is called. Blocks go by the folder of the path, so a new entry belongs in the
// block of its folder.
constexpr Prefab arenaSlot{"Prefabs/ArenaSlot"};
// The condition and passive icons have counterparts with Small at the end, further down in this
// block. The tech icon has none here.
constexpr Prefab bottomUnitInfoConditionIcon{"Prefabs/ConditionIcon"};
constexpr Prefab bottomUnitInfoPassiveIcon{"Prefabs/PassiveIcon"};
constexpr Prefab bottomUnitInfoTechIcon{"Prefabs/TechIcon"};
// The template's name speaks of a sort type, like those of the hero lists below, but it isn't the
// one that itemTierGridItem uses.
constexpr Prefab craftCountGridItem{"Prefabs/TreasureSettingListSortType"};
// The ending _new belongs to the path, as it does at skillListPopup. There is no entry for a plain
// ItemList.
constexpr Prefab itemListPopup{"Prefabs/ItemList_new"};
// Shares its template with storeItemListSortType and storybookSeriesTypeListItem. A change to
// Prefabs/StoreItemListSortType therefore shows at the users of all three, so give one of them its
// own path before it is to look different.
constexpr Prefab itemTierGridItem{"Prefabs/StoreItemListSortType"};
// The compiler doesn't notice when a template is renamed or moved: the entry still compiles and
// then answers none when it is called.
constexpr Prefab m_BasicRewardItem{"Prefabs/BasicRewardItem"};
constexpr Prefab m_bottomUnitInfoConditionIconSmall{"Prefabs/ConditionIconSmall"};
constexpr Prefab m_bottomUnitInfoPassiveIconSmall{"Prefabs/PassiveIconSmall"};
constexpr Prefab m_goodsTemplate{"Prefabs/GoodsTemplate"};
constexpr Prefab m_heroDeckListSortType{"Prefabs/HeroDeckListSortType"};
constexpr Prefab m_heroListSortType{"Prefabs/HeroListSortType"};
constexpr Prefab m_heroListUnit{"Prefabs/HeroListUnit"};
constexpr Prefab m_itemIcon{"Prefabs/ItemIcon"};
// The template's name begins with a small letter, unlike that of m_goodsTemplate.
constexpr Prefab m_itemTemplate{"Prefabs/itemTemplate"};
constexpr Prefab m_myItemDetail{"Prefabs/MyItemDetail"};
constexpr Prefab m_myItemListItem{"Prefabs/MyItemListItem"};
constexpr Prefab m_myItemListUnitNew{"Prefabs/MyItemListUnitNew"};
// Two templates, without and with a name. The caller chooses by the entry, since no option
// switches between them as one does for the daily gift.
constexpr Prefab m_ownTroopUnitPath{"Prefabs/OwnTroopUnit"};
constexpr Prefab m_ownTroopUnitPathWithName{"Prefabs/OwnTroopUnitWithName"};
constexpr Prefab m_prefabCustomLabelObj{"Prefabs/CustomLabel"};
// Leads to a slider. unitEnergyBar isn't a second name for it: that one leads to ChrStatusUI in
// GUIPrefabs.
constexpr Prefab m_prefabEnergyBarObj{"Prefabs/CustomSlider"};
constexpr Prefab m_shopItemListItem{"Prefabs/ShopItemListItem"};
constexpr Prefab m_skillIcon{"Prefabs/SkillIcon"};
constexpr Prefab m_treasureIcon{"Prefabs/TreasureIcon"};
constexpr Prefab m_turnUnDo1ActionUnit{"Prefabs/TurnUnDo1ActionUnit"};
constexpr Prefab moviePlayer{"Prefabs/MoviePlayer"};
constexpr Prefab skillListPopup{"Prefabs/SkillList_new"};
// The second of the three names for this template; see itemTierGridItem.
constexpr Prefab storeItemListSortType{"Prefabs/StoreItemListSortType"};
// The third name for the same template, so nothing in the path tells its rows from those of the
// store.
constexpr Prefab storybookSeriesTypeListItem{"Prefabs/StoreItemListSortType"};

// The block follows the folder CashShop, not the prefix of the entries: those for gifts and for
// VIP levels stand here too.
constexpr Prefab cashShopGridItem{"Prefabs/CashShop/CashShopGridItem"};
constexpr Prefab cashShopPayment{"Prefabs/CashShop/Popup_CashShopPayment"};
constexpr Prefab cashShopPopup{"Prefabs/CashShop/CashShopPopup"};
constexpr Prefab dwarfCanvas{"Prefabs/CashShop/DwarfCanvas"};
constexpr Prefab gainVipPoint{"Prefabs/CashShop/GainVipPoint"};
constexpr Prefab lordGiftGridItem{"Prefabs/CashShop/LordGiftGridItem"};
// The template is plain LordGift, without Popup, and its grid item is LordGiftGridItem. The
// rankupGift entries are made in the same way.
constexpr Prefab lordGiftPopup{"Prefabs/CashShop/LordGift"};
// Search for UserGift to find the template, since the path has none of the first words of the
// entry.
constexpr Prefab newcombackUserMissionPopup{"Prefabs/CashShop/UserGift"};
constexpr Prefab panelBoxShop{"Prefabs/CashShop/BoxShop"};
// The last part is written Cashshop with a small s, unlike its folder. CashShopPopup is a
// different template, that of cashShopPopup.
constexpr Prefab panelCashShop{"Prefabs/CashShop/Cashshop"};
constexpr Prefab panelVipLvReward{"Prefabs/CashShop/VipLvReward"};
constexpr Prefab rankupGiftGridItem{"Prefabs/CashShop/RankupGiftGridItem"};
constexpr Prefab rankupGiftPopup{"Prefabs/CashShop/RankupGift"};
constexpr Prefab vipLvDesc{"Prefabs/CashShop/VipLvDesc"};
// The plain row and the Dim one have separate paths, so a change to the layout of one has to be
// checked in the other.
constexpr Prefab vipLvRewardListItem{"Prefabs/CashShop/VipLvRewardListItem"};
constexpr Prefab vipLvRewardListItemDim{"Prefabs/CashShop/VipLvRewardListItemDim"};

// Several entries come close to this one by name: itemUI is inst_item in Prefabs/instance,
// m_itemIcon is ItemIcon and m_itemTemplate is itemTemplate. They have different paths and can't
// stand in for each other unseen.
constexpr Prefab itemListUI{"Prefabs/Component/item"};
// The path ends in ListUnit where the entry ends in ListItem.
constexpr Prefab m_unitNameListItem{"Prefabs/Component/UnitNameListUnit"};

// m_duelStartScene isn't in this folder: it leads to SingleCombat in GUIPrefabs.
constexpr Prefab duelStage{"Prefabs/Duel/DuelHierarchy"};
// Needs an argument: "Rain" would give Prefabs/Weather/Duel_Rain. It stands with the duel entries
// although its path lies in the Weather folder, where the m_weather entries name fixed templates.
constexpr Prefab GetDuelWeather{"Prefabs/Weather/Duel_{0}"};
constexpr Prefab m_duelStartBattleLabel{"Prefabs/Duel/StartBattleLabel"};

// The name begins with Get, but the path has no {0} to fill, so the call takes no part of the path
// from its caller. GetDuelDustPrefab is alike.
constexpr Prefab GetDuelDashAttackEffect{"Prefabs/Duel/Effect/MomentAttack"};
constexpr Prefab GetDuelDustPrefab{"Prefabs/Duel/Effect/BlockDust"};

// A fixed effect, whichever skill is used. GetSkillChainPrefab is the way to the one that follows
// from a skill's row.
constexpr Prefab chainEffect{"Prefabs/EffectPrefabs/skill_effect_Thunder1"};
constexpr Prefab fxArmyPositionUpgrade{"Prefabs/EffectPrefabs/Fx_ArmyPositionUpgrade"};
constexpr Prefab fxThousandRecovery{"Prefabs/EffectPrefabs/Fx_ThousandRecovery"};
// The entry counts from 1 and the template from 0.
constexpr Prefab god1Cloud{"Prefabs/EffectPrefabs/skill_effect_god0"};
constexpr Prefab m_effect_phenix{"Prefabs/EffectPrefabs/skill_spc_effect7"};
// This is the effect; m_getItem is a template in the PopUp folder, named GetItem.
constexpr Prefab m_getItemFx{"Prefabs/EffectPrefabs/Fx_ItemGet"};
constexpr Prefab m_touchEffect{"Prefabs/EffectPrefabs/Fx_Point"};
constexpr Prefab spawnEffect{"Prefabs/EffectPrefabs/spActionEffect_010"};
constexpr Prefab undoEffect{"Prefabs/EffectPrefabs/Fx_return"};

// Emoticons come in pairs: the right one has the plain name, the left one is a template of its own
// with _Flip at the end. Nothing here mirrors a picture, so the caller has to ask for the proper
// side.
constexpr Prefab emoticon_frighten_left{"Prefabs/Emoticon/emoticon_Frighten_Flip"};
constexpr Prefab emoticon_frighten_right{"Prefabs/Emoticon/emoticon_Frighten"};
// The word talk is written small in these two paths, while Frighten and Think have a capital. A
// path put together from the other pairs would differ.
constexpr Prefab emoticon_talk_left{"Prefabs/Emoticon/emoticon_talk_Flip"};
constexpr Prefab emoticon_talk_right{"Prefabs/Emoticon/emoticon_talk"};
constexpr Prefab emoticon_think_left{"Prefabs/Emoticon/emoticon_Think_Flip"};
constexpr Prefab emoticon_think_right{"Prefabs/Emoticon/emoticon_Think"};

constexpr Prefab GuildWarTileSightMask{"Prefabs/GuildWar_MapObject/GuildWarTileSightMask"};

// Templates for the guild war are spread over several folders: this one, GuildWar_MapObject,
// EffectPrefabs/GuildWar and GUIPrefabs/GuildWar. Compare the whole path before you move an entry.
constexpr Prefab m_corpsPortrate{"Prefabs/GuildWarObjects/GuildWarCorpsPortrate"};

// This longest block holds the templates that lie directly in GUIPrefabs; its subfolders have
// blocks of their own further down. The entries go roughly by name without regard to case, but not
// strictly, so search for a name before you add it.
constexpr Prefab achievementItem{"Prefabs/GUIPrefabs/AchieveListItem"};
constexpr Prefab achievementPanel{"Prefabs/GUIPrefabs/Achievement"};
constexpr Prefab ambitionGauge{"Prefabs/GUIPrefabs/Ambition_Gauge"};
constexpr Prefab areaInfo{"Prefabs/GUIPrefabs/Tooltip_AreaInfo_new"};
// The path is written UserInfomation, as are those of popupUserInfo and userInfoStorybookListItem.
// A search for the usual spelling doesn't find them.
constexpr Prefab arenaScenarioRecordItem{"Prefabs/GUIPrefabs/UserInfomationArenaInfoAllListItem"};
// soldierDeckListItem leads to DeckSetListItem, without Arrange in front. The popup with the same
// words as this row, ArrangeDeckSetPopup, lies in the PopUp folder.
constexpr Prefab arrangeDeckSetListItem{"Prefabs/GUIPrefabs/ArrangeDeckSetListItem"};
// Nothing in the path recalls the entry: the template is BattleSequence.
constexpr Prefab autoInstancePopup{"Prefabs/GUIPrefabs/BattleSequence"};
constexpr Prefab battleStart{"Prefabs/GUIPrefabs/Battle_start"};
constexpr Prefab battleTitle{"Prefabs/GUIPrefabs/Battle_title"};
constexpr Prefab bfDefenseDeckItem{"Prefabs/GUIPrefabs/Battlefield_DefenseDeckItem"};
// The bingo templates are named CombineEventBingo, and the customEvent entries below lead to
// CombineEvent templates too. The word Bingo in the path is what tells the two groups apart.
constexpr Prefab bingoEventCompleteRewardListItem{"Prefabs/GUIPrefabs/CombineEventBingoReward"};
constexpr Prefab bingoEventGridItem{"Prefabs/GUIPrefabs/CombineEventBingoList"};
constexpr Prefab bingoEventSpecialGridItem{"Prefabs/GUIPrefabs/CombineEventBingoSpecialList"};
constexpr Prefab bingoSpecialCompleteEffect{"Prefabs/GUIPrefabs/Fx_BingoSpecialComplete"};
// The path has no word for the opening: Fx_BingoSpecial is this effect, and the same with Complete
// is the one above.
constexpr Prefab bingoSpecialOpenEffect{"Prefabs/GUIPrefabs/Fx_BingoSpecial"};
// The guild has a board of its own: guildBoard and guildBoardWrite lead to GuildBoard and
// Popup_GuildBoardInput in the Guild folder.
constexpr Prefab boardPanel{"Prefabs/GUIPrefabs/Popup_Board"};
constexpr Prefab boardRatingPopup{"Prefabs/GUIPrefabs/Popup_BoardInput"};
// Five numbered templates make up a family: 01 is centerMiddlePopupText, 02
// overlayCenterPopupText, 03 overlayCenterMiddleAutoPopupText, 04 this one and 05
// overlayCenterPopupTextNoInput. In the paths 01 and 03 begin with a small p, the others with a
// capital.
constexpr Prefab bottomCenterPopup{"Prefabs/GUIPrefabs/Popup_center_text_04"};
constexpr Prefab btnDim{"Prefabs/GUIPrefabs/Btn_dim"};
constexpr Prefab buttonEffect{"Prefabs/GUIPrefabs/ButtonEffect"};
constexpr Prefab centerMiddlePopupText{"Prefabs/GUIPrefabs/popup_center_text_01"};
constexpr Prefab changeFacePanel{"Prefabs/GUIPrefabs/ChangeFace"};
constexpr Prefab changeLeaderPanel{"Prefabs/GUIPrefabs/ChangeLeader"};
// What the entries call Block is ShutOff in the paths, for the row and for its popup.
constexpr Prefab chatBlockListItem{"Prefabs/GUIPrefabs/ChatShutOffListItem"};
constexpr Prefab chatBlockListPopup{"Prefabs/GUIPrefabs/Popup_ChatShutOffList"};
constexpr Prefab chatChannelListItem{"Prefabs/GUIPrefabs/ChatChannelListSortItem"};
constexpr Prefab chatGlobalChannelSetting{"Prefabs/GUIPrefabs/Popup_GlobalChannelSetting"};
constexpr Prefab chatListItem{"Prefabs/GUIPrefabs/ChatListItem"};
constexpr Prefab chatStickerListItem{"Prefabs/GUIPrefabs/Chat_StickerListItem"};
constexpr Prefab commonMissionListItem{"Prefabs/GUIPrefabs/MissionListItem"};
// The continuous option has no effect on this row, as its path is whole; only attendPanel,
// attendListItem and attendPopup follow it.
constexpr Prefab consecutiveAttendListItem{"Prefabs/GUIPrefabs/DailyGiftConsecutiveListItem"};
constexpr Prefab coupon{"Prefabs/GUIPrefabs/Coupon"};
// Ingame has no trace in the path: this is the plain CombineEventListItem, while
// customEventUnitListItem takes CombineEventDetailItem.
constexpr Prefab customEventIngameListItem{"Prefabs/GUIPrefabs/CombineEventListItem"};
constexpr Prefab customEventPopup{"Prefabs/GUIPrefabs/Popup_CombineEvent"};
constexpr Prefab customEventUnitListItem{"Prefabs/GUIPrefabs/CombineEventDetailItem"};
constexpr Prefab dailyMissionDetailItem{"Prefabs/GUIPrefabs/DailyMissionDetailItem"};
constexpr Prefab dailyMissionTopItem{"Prefabs/GUIPrefabs/DailyMissionTopItem"};
// The Event_dailygift templates are a set apart from those of attendPanel. Row, panel and popup
// have whole paths, so they look the same whether the continuous gift is on or not.
constexpr Prefab eventAttendListItem{"Prefabs/GUIPrefabs/Event_dailygiftListItem"};
constexpr Prefab eventAttendPanel{"Prefabs/GUIPrefabs/Event_dailygift"};
constexpr Prefab eventAttendPopup{"Prefabs/GUIPrefabs/Popup_Event_dailygift"};
constexpr Prefab eventInformation{"Prefabs/GUIPrefabs/EventInformation"};
constexpr Prefab eventLobbyState{"Prefabs/GUIPrefabs/EventLobbyState"};
constexpr Prefab eventMissionShortcutListItem{"Prefabs/GUIPrefabs/HistoryEventMissionShortcutListItem"};
constexpr Prefab exchangeShop{"Prefabs/GUIPrefabs/ExchangeShop"};
// Filter buttons come as a pair, one for all and a normal one. Treasures and runes have such pairs
// too, where the normal button has no extra word in its path; heroFilterBtn has no counterpart for
// all.
constexpr Prefab filterAllButton{"Prefabs/GUIPrefabs/FilterBtnAll"};
constexpr Prefab filterNormalButton{"Prefabs/GUIPrefabs/FilterBtnNormal"};
// Each Finish entry has a template of its own for one kind of battle. The path doesn't always
// repeat the kind: the annihilation war is PVP here, as it is in the block for the PVP folder.
constexpr Prefab FinishAnnihilationWar{"Prefabs/GUIPrefabs/Finish_PVP"};
constexpr Prefab FinishArena{"Prefabs/GUIPrefabs/Finish_Arena"};
constexpr Prefab FinishGuildSiegeWar{"Prefabs/GUIPrefabs/Finish_GuildSiegeWar"};
constexpr Prefab FinishBattleField{"Prefabs/GUIPrefabs/Finish_BattleField"};
constexpr Prefab FinishCompetition{"Prefabs/GUIPrefabs/Finish_Competition"};
constexpr Prefab FinishGuildWar{"Prefabs/GUIPrefabs/Finish_GuildWar"};
constexpr Prefab FinishInstance{"Prefabs/GUIPrefabs/Finish_Instance"};
constexpr Prefab FinishRaid{"Prefabs/GUIPrefabs/Finish_Raid"};
// The one Finish entry whose template begins with Popup_, so a path put together from Finish_ and
// the kind of battle would miss it.
constexpr Prefab FinishRelationBattle{"Prefabs/GUIPrefabs/Popup_RelationResult"};
constexpr Prefab FinishScenario{"Prefabs/GUIPrefabs/Finish_Scenario"};
constexpr Prefab FinishSham{"Prefabs/GUIPrefabs/Finish_ShamBattle"};
constexpr Prefab FinishSiege{"Prefabs/GUIPrefabs/Finish_Siege"};
constexpr Prefab FinishThousandBattle{"Prefabs/GUIPrefabs/Finish_Thousand"};
constexpr Prefab FinishWorldBoss{"Prefabs/GUIPrefabs/Finish_WorldBoss"};
// The dot and the letters after it are part of the path. getUnitEffect is a different template,
// Fx_UnitGet in the WorldMap folder.
constexpr Prefab getUnitOne{"Prefabs/GUIPrefabs/UnitGet.JP"};
constexpr Prefab growUpPopup{"Prefabs/GUIPrefabs/Popup_Growup"};
constexpr Prefab helpPanel{"Prefabs/GUIPrefabs/HelpPanel"};
constexpr Prefab helpPanelItem{"Prefabs/GUIPrefabs/HelpPanelItem"};
constexpr Prefab heroFilterBtn{"Prefabs/GUIPrefabs/HeroFilterBtn"};
constexpr Prefab historyBattleAttackableListItem{"Prefabs/GUIPrefabs/HistoryBattleAttackableListItem"};
constexpr Prefab historyBattleDetailListItem{"Prefabs/GUIPrefabs/HistoryBattleDetailListItem"};
constexpr Prefab historyBattleListItem{"Prefabs/GUIPrefabs/HistoryBattleListItem"};
constexpr Prefab historyBattleShamInfoListItem{"Prefabs/GUIPrefabs/HistoryBattleShamInfoListItem"};
constexpr Prefab historyBattleText{"Prefabs/GUIPrefabs/HistoryBattleText"};
constexpr Prefab historyEventListItem{"Prefabs/GUIPrefabs/HistoryEventListItem"};
constexpr Prefab historyEventStorybookInfoListItem{"Prefabs/GUIPrefabs/HistoryEventStorybookInfoListItem"};
constexpr Prefab historyNoticeListItem{"Prefabs/GUIPrefabs/HistoryNoticeListItem"};
// The guild's history is panelGuildHistory, with GuildHistory. Those of units and of the common
// popup lie in Prefabs/Popup.
constexpr Prefab historyPanel{"Prefabs/GUIPrefabs/History"};
constexpr Prefab itemEquipEffect{"Prefabs/GUIPrefabs/ItemEquipFx"};
// The path speaks of mail, the entry only of an item, so search for MailItemOver to find the
// template.
constexpr Prefab itemOverUI{"Prefabs/GUIPrefabs/MailItemOver"};
constexpr Prefab itemPlaceListItem{"Prefabs/GUIPrefabs/ItemPlaceListItem"};
constexpr Prefab languagePopup{"Prefabs/GUIPrefabs/Popup_Language"};
constexpr Prefab linkedGoodsPopup{"Prefabs/GUIPrefabs/Popup_LinkedGoods"};
constexpr Prefab loadingBlock{"Prefabs/GUIPrefabs/LoadingBlock"};
// The path is that of m_battleFaceFx with _Melee added, so a search for Battle_FaceFx finds both.
// The entry's word for it is attackCrit.
constexpr Prefab m_attackCritFaceFx{"Prefabs/GUIPrefabs/Battle_FaceFx_Melee"};
constexpr Prefab m_battleFaceFx{"Prefabs/GUIPrefabs/Battle_FaceFx"};
constexpr Prefab m_changeFace_unitListItem{"Prefabs/GUIPrefabs/ChangeFaceUnitListItem"};
constexpr Prefab m_changeSkinUnitSpriteListItem{"Prefabs/GUIPrefabs/ChangeSkin_UnitSpriteListItem"};
// The m_CharacterRole entries lead to Marker_ templates, except m_CharacterRoleTargetName, which
// leads to BattleHeroName. The words after the prefix often differ as well: VIPTarget, for one, is
// ImportantTarget in the path.
constexpr Prefab m_CharacterRoleBoss{"Prefabs/GUIPrefabs/Marker_ThousandBoss"};
constexpr Prefab m_CharacterRoleBossTarget{"Prefabs/GUIPrefabs/Marker_BossTarget"};
constexpr Prefab m_CharacterRoleElite{"Prefabs/GUIPrefabs/Marker_ThousandElite"};
// Enermy is how the path is written, and m_enermyTurn has it too. Another spelling here alone
// would be another path and find nothing under this one.
constexpr Prefab m_CharacterRoleEnemy{"Prefabs/GUIPrefabs/Marker_EnermyLeader"};
constexpr Prefab m_CharacterRoleFocus{"Prefabs/GUIPrefabs/Marker_UnitFocus"};
constexpr Prefab m_CharacterRoleNPC{"Prefabs/GUIPrefabs/Marker_NPC"};
constexpr Prefab m_CharacterRolePlayerLeader{"Prefabs/GUIPrefabs/Marker_PlayerLeader"};
// The entry lacks an n that the path has. Marker_SingleCombat isn't the template of
// m_duelStartScene, which is SingleCombat without the prefix.
constexpr Prefab m_CharacterRoleSigleCombat{"Prefabs/GUIPrefabs/Marker_SingleCombat"};
constexpr Prefab m_CharacterRoleTargetName{"Prefabs/GUIPrefabs/BattleHeroName"};
constexpr Prefab m_CharacterRoleVIPTarget{"Prefabs/GUIPrefabs/Marker_ImportantTarget"};
constexpr Prefab m_duelStartScene{"Prefabs/GUIPrefabs/SingleCombat"};
// The turns of the player and the enemy have their templates here; m_brawlTurn and
// m_competitionTurn have theirs in the folders of their modes.
constexpr Prefab m_enermyTurn{"Prefabs/GUIPrefabs/EnermyTurn"};
constexpr Prefab m_equippableUnitTemplate{"Prefabs/GUIPrefabs/EquippableUnitTemplate"};
constexpr Prefab m_flowChartEmptyItem{"Prefabs/GUIPrefabs/FlowChartEmptyItem"};
constexpr Prefab m_flowChartItem{"Prefabs/GUIPrefabs/FlowChartItem"};
constexpr Prefab m_flowLine{"Prefabs/GUIPrefabs/FlowLine"};
constexpr Prefab m_infoMsgLabel{"Prefabs/GUIPrefabs/LabelInfoMsg"};
constexpr Prefab m_moveCapitalEffect{"Prefabs/GUIPrefabs/ChangeCapital"};
constexpr Prefab m_playerTurn{"Prefabs/GUIPrefabs/PlayerTurn"};
constexpr Prefab m_scenario_face{"Prefabs/GUIPrefabs/Event_cha_frame"};
constexpr Prefab m_speedInfoLabel{"Prefabs/GUIPrefabs/LabelSpeedInfo"};
// Called an effect by the entry, but the template is VictoryPopup.
constexpr Prefab m_StampingEffect{"Prefabs/GUIPrefabs/VictoryPopup"};
constexpr Prefab m_stateConquered{"Prefabs/GUIPrefabs/GetState"};
// The plain row and the one with Job, which the next entry calls a popup's, are separate
// templates.
constexpr Prefab m_tileListItem{"Prefabs/GUIPrefabs/TileInfoListItem"};
constexpr Prefab m_tilePopupListItem{"Prefabs/GUIPrefabs/TileInfoJobListItem"};
// Tooltip_Item stands directly in GUIPrefabs. itemInfoPopup, itemTooltip and itemTooltip2Reward
// have paths with longer endings in the folder Tooltip, so compare the folder before you take one
// for another.
constexpr Prefab m_toolTipItem{"Prefabs/GUIPrefabs/Tooltip_Item"};
constexpr Prefab m_toolTipUnitSkill{"Prefabs/GUIPrefabs/Tooltip_UnitSkill"};
// Towncitylist is one word with a capital only in front; the counterpart for the world map is
// city_list, at m_worldMap_citylist.
constexpr Prefab m_townMap_citylist{"Prefabs/GUIPrefabs/Towncitylist"};
constexpr Prefab m_turnToolTip{"Prefabs/GUIPrefabs/TurnToolTip"};
constexpr Prefab m_unitBurnFont{"Prefabs/GUIPrefabs/BurnFont"};
// Lists for PrefabPreloader name templates by path and not by entry. If DamageFont moves, a list
// that holds its path has to change with this line, or the template isn't loaded ahead any more.
constexpr Prefab m_unitDamageFont{"Prefabs/GUIPrefabs/DamageFont"};
// Ep in the entry is Energy in the path. Damage and recovery have separate templates, here as for
// mana and for the plain DamageFont and RecoverFont.
constexpr Prefab m_unitEpDamageFont{"Prefabs/GUIPrefabs/EnergyDamageFont"};
constexpr Prefab m_unitEpRecoverFont{"Prefabs/GUIPrefabs/EnergyRecoverFont"};
constexpr Prefab m_unitExpectDmgLabel{"Prefabs/GUIPrefabs/LabelExpectDmg"};
constexpr Prefab m_unitGoldFont{"Prefabs/GUIPrefabs/GoldFont"};
constexpr Prefab m_unitManaDamageFont{"Prefabs/GUIPrefabs/ManaDamageFont"};
constexpr Prefab m_unitManaRecoverFont{"Prefabs/GUIPrefabs/ManaRecoverFont"};
// The template is plain Miss, without the Font that its neighbours have at the end.
constexpr Prefab m_unitMissFont{"Prefabs/GUIPrefabs/Miss"};
constexpr Prefab m_unitPoisonFont{"Prefabs/GUIPrefabs/PoisonFont"};
constexpr Prefab m_unitPromotion_listItem{"Prefabs/GUIPrefabs/PromotionListItem"};
constexpr Prefab m_unitRecoverFont{"Prefabs/GUIPrefabs/RecoverFont"};
constexpr Prefab m_unitSpActionLabel{"Prefabs/GUIPrefabs/SpActionFont"};
constexpr Prefab m_unitTrainingInfoPopup{"Prefabs/GUIPrefabs/Popup_UnitTrainingInfo"};
// A user's level has RankUp as its template, the VIP level has VIPLevelUp and a grid item besides.
constexpr Prefab m_UserLevUpEffect{"Prefabs/GUIPrefabs/RankUp"};
constexpr Prefab m_VipLevUpEffect{"Prefabs/GUIPrefabs/VIPLevelUp"};
constexpr Prefab m_VipLevUpGridItem{"Prefabs/GUIPrefabs/VIPLevelUpGridItem"};
constexpr Prefab m_worldMap_citylist{"Prefabs/GUIPrefabs/city_list"};
constexpr Prefab mailListItem{"Prefabs/GUIPrefabs/MailListItem"};
constexpr Prefab mailPanel{"Prefabs/GUIPrefabs/Mail"};
constexpr Prefab minimissionGridItem{"Prefabs/GUIPrefabs/MiniMissionGridItem"};
constexpr Prefab missionAttendanceListItem{"Prefabs/GUIPrefabs/MissionAttendanceListItem"};
constexpr Prefab missionDetailItemSmall{"Prefabs/GUIPrefabs/MissionDetailItemSmall"};
constexpr Prefab missionInfo{"Prefabs/GUIPrefabs/MissionInfo"};
constexpr Prefab monthlyGoodsPopup{"Prefabs/GUIPrefabs/Popup_MonthlyGoods"};
constexpr Prefab nationPanel{"Prefabs/GUIPrefabs/WorldmapNation"};
constexpr Prefab obtainableTreasurePopup{"Prefabs/GUIPrefabs/PopupObtainableTreasureComp"};
// Number 03 of the family described at bottomCenterPopup. Neither Auto here nor NoInput at number
// 05 has a trace in the path, so the number alone decides which template comes.
constexpr Prefab overlayCenterMiddleAutoPopupText{"Prefabs/GUIPrefabs/popup_center_text_03"};
constexpr Prefab overlayCenterPopupText{"Prefabs/GUIPrefabs/Popup_center_text_02"};
constexpr Prefab overlayCenterPopupTextNoInput{"Prefabs/GUIPrefabs/Popup_center_text_05"};
// Applicants are WaitingJoin in the paths, for the list and for its row.
constexpr Prefab panelGuildApplicantList{"Prefabs/GUIPrefabs/Guild_WaitingJoin"};
constexpr Prefab panelGuildApplicantListItem{"Prefabs/GUIPrefabs/Guild_WaitingJoinListItem"};
// These guild panels lie directly in GUIPrefabs and have the guild in the template's name. Others,
// such as panelGuildMain, are in the block for the folder Guild.
constexpr Prefab panelGuildBattle{"Prefabs/GUIPrefabs/Guild_GuildBattle"};
constexpr Prefab panelGuildHistory{"Prefabs/GUIPrefabs/GuildHistory"};
constexpr Prefab panelGuildMemberList{"Prefabs/GUIPrefabs/Guild_MemberList"};
constexpr Prefab panelGuildMemberListItem{"Prefabs/GUIPrefabs/Guild_MemberListItem"};
// By their paths this and the next entry belong to GuildHistory, although the entries leave the
// guild out. Don't take them for rows of historyPanel.
constexpr Prefab panelHistoryDecoItem{"Prefabs/GUIPrefabs/GuildHistoryTopItem"};
constexpr Prefab panelHistoryListItem{"Prefabs/GUIPrefabs/GuildHistoryListItem"};
constexpr Prefab panelInventory{"Prefabs/GUIPrefabs/Inventory"};
// The ending _all belongs to the path; there is no entry for PanelBuyItem without it.
constexpr Prefab panelTacticStore{"Prefabs/GUIPrefabs/PanelBuyItem_all"};
constexpr Prefab panelWorldTacticMap{"Prefabs/GUIPrefabs/WorldTacticMap"};
constexpr Prefab passiveEquipGridItem{"Prefabs/GUIPrefabs/PassiveEquipGridItem"};
constexpr Prefab passiveTooltipGridItem{"Prefabs/GUIPrefabs/PassiveTooltipGridItem"};
// Here the entry without an addition has the _new template, and the plain PlaceInformation is the
// one called Simple. Mind this when you go from a path to its entry.
constexpr Prefab placeInformation{"Prefabs/GUIPrefabs/PlaceInformation_new"};
constexpr Prefab placeInformationSimple{"Prefabs/GUIPrefabs/PlaceInformation"};
// The entry is written Defence, while bfDefenseDeckItem has Defense. Search for both spellings.
constexpr Prefab popupBattleFieldQuickDefenceDeck{"Prefabs/GUIPrefabs/Popup_QuickDeckSetting"};
// Two entries with general names lead to relation templates: this one to Popup_RelationBattle and
// popupScenarioStart to Popup_RelationEvent. A change made there for relations shows wherever
// these entries are used.
constexpr Prefab popupBattleMapStart{"Prefabs/GUIPrefabs/Popup_RelationBattle"};
constexpr Prefab popupDailyMission{"Prefabs/GUIPrefabs/Popup_DailyMission"};
// The template is GetRewardPopup, but the entry getRewardPopup leads elsewhere, to
// Popup_GetItemSimple in the PopUp folder. The name of the one is the path of the other.
constexpr Prefab popupGetGulidReward{"Prefabs/GUIPrefabs/GetRewardPopup"};
constexpr Prefab popupGuildMemberInfo{"Prefabs/GUIPrefabs/GuildMemberInfoPopup"};
constexpr Prefab popupInstanceExpedition{"Prefabs/GUIPrefabs/Popup_InstanceExpedition"};
constexpr Prefab popupMissions{"Prefabs/GUIPrefabs/Popup_Mission"};
constexpr Prefab popupPrivacySetting{"Prefabs/GUIPrefabs/Popup_PrivacySetting"};
constexpr Prefab popupQuickEquip{"Prefabs/GUIPrefabs/Popup_QuickEquip"};
constexpr Prefab popupRelationBook{"Prefabs/GUIPrefabs/Popup_RelationDictionary"};
constexpr Prefab popupRelationDetail{"Prefabs/GUIPrefabs/Popup_RelationDetail"};
// Popups that combine and create runes lie here; those for equipping, upgrading and decomposing
// them are in the block for the Raid folder.
constexpr Prefab PopupRuneCombine{"Prefabs/GUIPrefabs/PopupRuneCombine"};
constexpr Prefab PopupRuneCreate{"Prefabs/GUIPrefabs/PopupRuneCreate"};
constexpr Prefab popupScenarioStart{"Prefabs/GUIPrefabs/Popup_RelationEvent"};
constexpr Prefab popupSeasonPass{"Prefabs/GUIPrefabs/Popup_SeasonPass"};
constexpr Prefab popupSeasonPassPay{"Prefabs/GUIPrefabs/Popup_SeasonPassPay"};
constexpr Prefab popupSeasonPassReward{"Prefabs/GUIPrefabs/Popup_SeasonPassReward"};
constexpr Prefab popupShareBattle{"Prefabs/GUIPrefabs/Popup_ShareMethod"};
// The row with the same prefix is m_changeSkinUnitSpriteListItem, while m_changeFace_unitListItem
// goes with ChangeFace.
constexpr Prefab popupSkinItem{"Prefabs/GUIPrefabs/ChangeSkin"};
constexpr Prefab popupStageNeedUnit{"Prefabs/GUIPrefabs/PopupStageNeedUnit"};
constexpr Prefab popupStampRewardList{"Prefabs/GUIPrefabs/PopupStampRewardList"};
constexpr Prefab popupStampRewardListItem{"Prefabs/GUIPrefabs/PopupStampRewardListItem"};
// By its path the submenu belongs to the user info, though the entry sounds general.
constexpr Prefab popupSubMenuButtons{"Prefabs/GUIPrefabs/Popup_UserInfoSubMenu"};
constexpr Prefab popupTextInput{"Prefabs/GUIPrefabs/Popup_Input"};
constexpr Prefab popupTimeBox{"Prefabs/GUIPrefabs/Popup_TimeBox"};
constexpr Prefab popupTimeBoxInfo{"Prefabs/GUIPrefabs/Popup_TimeBoxInfo"};
constexpr Prefab popupTownInfoList{"Prefabs/GUIPrefabs/Popup_TownInfoList"};
// Creating is written in several ways in the paths: SelectDirect here, Select at
// popupTreasureCreateSelect and CraftTreasure at the rows and the result. Leaving out Direct gives
// the path of the other popup.
constexpr Prefab popupTreasureCreate{"Prefabs/GUIPrefabs/PopupTreasureSelectDirect"};
// This is the list of passives and popupTreasureSelectPassive the choice among them, by the last
// word of the path. treasureEnahncePassiveList is a third one, with TreasureEnchant in its path.
constexpr Prefab popupTreasureCreatePassiveList{"Prefabs/GUIPrefabs/Popup_CraftTreasurePassiveList"};
constexpr Prefab popupTreasureCreateSelect{"Prefabs/GUIPrefabs/PopupTreasureSelect"};
constexpr Prefab popupTreasureFilter{"Prefabs/GUIPrefabs/PopupTreasureFilter"};
constexpr Prefab popupTreasureSelectPassive{"Prefabs/GUIPrefabs/Popup_CraftTreasurePassiveSelect"};
constexpr Prefab popupUserInfo{"Prefabs/GUIPrefabs/Popup_UserInfomation"};
constexpr Prefab popupVisit{"Prefabs/GUIPrefabs/Popup_Visit"};
constexpr Prefab predictListItem{"Prefabs/GUIPrefabs/PredictListItem"};
constexpr Prefab predictListSmallTitle{"Prefabs/GUIPrefabs/PredictListSmallTitle"};
// The popup with the same word, provokePopup, lies in Prefabs/Popup. A list and its rows needn't
// share a folder.
constexpr Prefab provokeListItem{"Prefabs/GUIPrefabs/ProvokeListItem"};
constexpr Prefab pvpMapInfoListItem{"Prefabs/GUIPrefabs/PVPInfoListItem"};
// The statistics use RecommendUnitListItem. toolTipRecommendedUnits has a template of its own,
// Tooltip_RecommendUnit.
constexpr Prefab pvpUnitStatisticListItem{"Prefabs/GUIPrefabs/RecommendUnitListItem"};
// Statistics in the entry is Info in the path, as it is at brawlUnitStatisticsPopup.
constexpr Prefab pvpUnitStatisticsPopup{"Prefabs/GUIPrefabs/Popup_PVPInfo"};
constexpr Prefab quickEquipListItem{"Prefabs/GUIPrefabs/QuickEquipListItem"};
constexpr Prefab rankGuildRankerListItem{"Prefabs/GUIPrefabs/PopupGuildRankerListItem"};
constexpr Prefab ranking{"Prefabs/GUIPrefabs/Popup_Ranking"};
// Rewards of a ranking are Compensate or Comp in the paths: RankingCompensate here and
// RankCompListItem for the row below.
constexpr Prefab rankingReward{"Prefabs/GUIPrefabs/RankingCompensate"};
constexpr Prefab rankRewardPopupListItem{"Prefabs/GUIPrefabs/RankCompListItem"};
constexpr Prefab rankTypeListItem{"Prefabs/GUIPrefabs/RankingTypeListItem"};
constexpr Prefab rankTypeTitleListItem{"Prefabs/GUIPrefabs/RankingTypeColumn"};
// shamRewardListItemInst leads to inst_RewardGridItem in Prefabs/Instance, which isn't this
// template in spite of the common ending.
constexpr Prefab rewardGridItem{"Prefabs/GUIPrefabs/RewardGridItem"};
constexpr Prefab rewardListItem{"Prefabs/GUIPrefabs/RewardListItem"};
constexpr Prefab rewardStamp{"Prefabs/GUIPrefabs/RewardStamp"};
// Popularity in other entries is Riot in their paths: nationPopularityPopup, townPopularityPopup
// and popularityRecoverEffect lead to Popup_NationRiot, Popup_Riot and Fx_Riot. Search for Riot to
// find the templates together.
constexpr Prefab riotOccurredPopup{"Prefabs/GUIPrefabs/RiotEvent"};
constexpr Prefab RunePassiveListListItem{"Prefabs/GUIPrefabs/RunePassiveListItem"};
constexpr Prefab RunePassiveListPopup{"Prefabs/GUIPrefabs/Popup_RunePassiveList"};
constexpr Prefab scenarioInfo{"Prefabs/GUIPrefabs/ScenarioInfo"};
constexpr Prefab seasonPassListItem{"Prefabs/GUIPrefabs/SeasonPassListItem"};
constexpr Prefab kivPlacement{"Prefabs/GUIPrefabs/KivPlacement"};
constexpr Prefab kivPlacementButton{"Prefabs/GUIPrefabs/KivPlacementButton"};
constexpr Prefab selectBoxOpen{"Prefabs/GUIPrefabs/SelectBoxOpen"};
constexpr Prefab selectGovernor{"Prefabs/GUIPrefabs/SelectGovernor"};
constexpr Prefab settingPanel{"Prefabs/GUIPrefabs/Setting_new"};
// The popup writes ShamBattle out, but its rows begin with SBListItem, and a town is a City there.
// A search for Sham in the paths misses them.
constexpr Prefab shamBattlePopup{"Prefabs/GUIPrefabs/PopupShamBattle"};
constexpr Prefab shamRewardListItem{"Prefabs/GUIPrefabs/SBListItemReward"};
constexpr Prefab shamTownListItem{"Prefabs/GUIPrefabs/SBListItemCity"};
constexpr Prefab soldierDeckListItem{"Prefabs/GUIPrefabs/DeckSetListItem"};
// The _NewMember look is fixed in the path. Take this row together with specialAttendPopup, so
// that the two match whatever the continuous option says.
constexpr Prefab specialAttendListItem{"Prefabs/GUIPrefabs/DailyGiftListItem_NewMember"};
constexpr Prefab specialAttendPopup{"Prefabs/GUIPrefabs/PopupDailyGift_NewMember"};
constexpr Prefab stageNeedUnitListItem{"Prefabs/GUIPrefabs/StageNeedUnitListItem"};
constexpr Prefab stageSelectEnding{"Prefabs/GUIPrefabs/StageSelect_EndingScenario"};
constexpr Prefab stageSelectExplain{"Prefabs/GUIPrefabs/StageSelect_ExplainScenario"};
constexpr Prefab stageSelectSubItem{"Prefabs/GUIPrefabs/StageSelect_SubItem"};
// State in the entry is Nation in the path, whereas stateRewardPopup has State in both.
constexpr Prefab stateRewardListItem{"Prefabs/GUIPrefabs/NationInfoListItem"};
constexpr Prefab timeBoxInfoListItem{"Prefabs/GUIPrefabs/TimeBoxInfoListItem"};
constexpr Prefab timeBoxListItem{"Prefabs/GUIPrefabs/TimeBoxListItem"};
constexpr Prefab timeBoxOpen{"Prefabs/GUIPrefabs/TimeBoxOpen"};
constexpr Prefab timeBoxSlotListItem{"Prefabs/GUIPrefabs/TimeBoxSlotListItem"};
constexpr Prefab toolTipRecommendedUnits{"Prefabs/GUIPrefabs/Tooltip_RecommendUnit"};
constexpr Prefab toolTipResearch{"Prefabs/GUIPrefabs/Tooltip_research"};
constexpr Prefab townEffect{"Prefabs/GUIPrefabs/TownEffect"};
constexpr Prefab townInfoListItem{"Prefabs/GUIPrefabs/TownInfoListItem"};
// The _2 is part of the path. itemEquipPopup also has a TreasureBook template, TreasureBookPopup
// in the PopUp folder.
constexpr Prefab treasureBookPanel{"Prefabs/GUIPrefabs/TreasureBookPanel_2"};
// This and the next path differ by the digit alone, so a search for the shorter one finds both.
constexpr Prefab treasureBoxOpen{"Prefabs/GUIPrefabs/TreasureBoxOpen"};
constexpr Prefab treasureBoxOpen1{"Prefabs/GUIPrefabs/TreasureBoxOpen1"};
// The result popups have a past form in the path: Changed, Composed, PassiveChanged and
// Reinforced. Crafting and creating don't follow this; they have PopupTreasureCreComp and
// PopupCraftTreasure.
constexpr Prefab treasureChangeResultPopup{"Prefabs/GUIPrefabs/PopupTreasureChanged"};
constexpr Prefab treasureComposeResultPopup{"Prefabs/GUIPrefabs/PopupTreasureComposed"};
// TreasureCreComp is the name of this template and of a folder beside it. The templates in the
// folder, such as Change and Compose, have a block of their own below.
constexpr Prefab treasureCraftPopup{"Prefabs/GUIPrefabs/TreasureCreComp"};
constexpr Prefab treasureCraftResultPopup{"Prefabs/GUIPrefabs/PopupTreasureCreComp"};
constexpr Prefab treasureCreateListItem{"Prefabs/GUIPrefabs/CraftTreasureListItem"};
constexpr Prefab treasureCreatePassiveListItem{"Prefabs/GUIPrefabs/CraftTreasurePassiveListItem"};
constexpr Prefab treasureCreateResultPopup{"Prefabs/GUIPrefabs/PopupCraftTreasure"};
constexpr Prefab treasureEnahncePassiveList{"Prefabs/GUIPrefabs/Popup_TreasureEnchantPassiveList"};
constexpr Prefab treasureFilterBtn{"Prefabs/GUIPrefabs/TreasureFilterBtn"};
constexpr Prefab treasureFilterBtnAll{"Prefabs/GUIPrefabs/TreasureFilterBtnAll"};
constexpr Prefab treasureFilterListitem{"Prefabs/GUIPrefabs/TreasureFilterListitem"};
constexpr Prefab treasurePassiveChangeResultPopup{"Prefabs/GUIPrefabs/PopupTreasurePassiveChanged"};
constexpr Prefab treasureReinforceResultPopup{"Prefabs/GUIPrefabs/PopupTreasureReinforced"};
constexpr Prefab underDescript{"Prefabs/GUIPrefabs/UnderDescript"};
constexpr Prefab unitEnergyBar{"Prefabs/GUIPrefabs/ChrStatusUI"};
constexpr Prefab unitForm{"Prefabs/GUIPrefabs/UnitForm"};
constexpr Prefab unitIndroduction{"Prefabs/GUIPrefabs/UnitExplain"};
// What the entry calls a unit is a hero in the path. m_heroListUnit, with HeroListUnit, lies
// directly in Prefabs.
constexpr Prefab unitListPopup{"Prefabs/GUIPrefabs/HeroListPopup"};
// The popup with the same words is unitTreeHeroSearchOverlapPopup, in the PopUp folder.
constexpr Prefab unitSearchOverlapListItem{"Prefabs/GUIPrefabs/UnitSearchOverlapListItem"};
constexpr Prefab unitTreeInfo{"Prefabs/GUIPrefabs/UnitTreeInfo"};
constexpr Prefab unitTreeInfoGroup{"Prefabs/GUIPrefabs/UnitTreeInfoGroup"};
// The passive part of UnitTreeInfo comes in three templates: this plain one, LordEffect and
// MayorEffect. The caller chooses by the entry.
constexpr Prefab unitTreeInfoPassive{"Prefabs/GUIPrefabs/UnitTreeInfoPassive"};
constexpr Prefab unitTreeInfoPassiveLordEffect{"Prefabs/GUIPrefabs/UnitTreeInfoPassiveLordEffect"};
constexpr Prefab unitTreeInfoPassiveMayorEffect{"Prefabs/GUIPrefabs/UnitTreeInfoPassiveMayorEffect"};
constexpr Prefab unitTreeItem{"Prefabs/GUIPrefabs/UnitTreeItem"};
// The path is written Unittree with a small t, unlike UnitTreeItem above.
constexpr Prefab unitTreeListItem{"Prefabs/GUIPrefabs/UnittreeListItem"};
constexpr Prefab userInfoPvpScoreItem{"Prefabs/GUIPrefabs/UserInfoPVPScoreListItem"};
// A storybook is a Scenario in this path. The row for PVP scores above begins with UserInfo
// instead of UserInfomation.
constexpr Prefab userInfoStorybookListItem{"Prefabs/GUIPrefabs/UserInfomationScenarioListItem"};
constexpr Prefab watchReplayButtons{"Prefabs/GUIPrefabs/WatchReplayButtons"};
// Competitions have their own template for this, Popup_CompetitionWatchReplay, at
// watchReplayPreBattlePopup.
constexpr Prefab watchReplayPopup{"Prefabs/GUIPrefabs/Popup_WatchReplay"};
constexpr Prefab watchWatingPopup{"Prefabs/GUIPrefabs/Popup_WatchReplayWating"};
// The three worldEvent rows are written unevenly, with Rankingt, WorldEvenRewardt and a small i in
// Listitem. The letters are part of the paths, so copy them as they stand; a tidier spelling here
// would be a different path.
constexpr Prefab worldEventRankingDetailListItem{"Prefabs/GUIPrefabs/WorldEventListitem"};
constexpr Prefab worldEventRankingListItem{"Prefabs/GUIPrefabs/WorldEventRankingtListitem"};
constexpr Prefab worldEventRewardListItem{"Prefabs/GUIPrefabs/WorldEvenRewardtListitem"};

constexpr Prefab battleUnitInfoListPopup{"Prefabs/GUIPrefabs/BattleUnit/Popup_BattleUnitInfoList"};

constexpr Prefab guildBoard{"Prefabs/GUIPrefabs/Guild/GuildBoard"};
// Two rows hold numbers: ReplyNumber in the path is the one for counts, PageNumber the one for
// pages.
constexpr Prefab guildBoardReplyCountTableItem{"Prefabs/GUIPrefabs/Guild/GuildBoardReplyNumberListItem"};
constexpr Prefab guildBoardReplyListItem{"Prefabs/GUIPrefabs/Guild/GuildBoardReplyListItem"};
constexpr Prefab guildBoardReplyPageTableItem{"Prefabs/GUIPrefabs/Guild/GuildBoardPageNumberListItem"};
constexpr Prefab guildBoardWrite{"Prefabs/GUIPrefabs/Guild/Popup_GuildBoardInput"};
// The rows with GuildInfoHistory come as Day, plain and Multi. panelHistoryListItem isn't one of
// them: its template is GuildHistoryListItem in GUIPrefabs.
constexpr Prefab guildInfoHistoryDayListItem{"Prefabs/GUIPrefabs/Guild/GuildInfoHistoryDayListItem"};
constexpr Prefab guildInfoHistoryListItem{"Prefabs/GUIPrefabs/Guild/GuildInfoHistoryListItem"};
constexpr Prefab guildInfoHistoryMultiListItem{"Prefabs/GUIPrefabs/Guild/GuildInfoHistoryMultiListItem"};
// An item in the entry is a GuildPresent in the path.
constexpr Prefab guildItemTooltip{"Prefabs/GUIPrefabs/Guild/Tooltip_GuildPresent"};
constexpr Prefab guildMenuNavigator{"Prefabs/GUIPrefabs/Guild/GuildMenuNavigator"};
constexpr Prefab guildPopupDonateAmount{"Prefabs/GUIPrefabs/Guild/Popup_DonateAmount"};
constexpr Prefab guildPopupDonateType{"Prefabs/GUIPrefabs/Guild/Popup_DonateType"};
constexpr Prefab panelGuildInfomation{"Prefabs/GUIPrefabs/Guild/GuildInfomation"};
constexpr Prefab panelGuildListItem{"Prefabs/GUIPrefabs/Guild/GuildListItem"};
constexpr Prefab panelGuildMain{"Prefabs/GUIPrefabs/Guild/GuildMain"};
// Popup_GuildInfo is the popup for applying; the panel with the longer word, GuildInfomation, is
// panelGuildInfomation.
constexpr Prefab popupApplyGuild{"Prefabs/GUIPrefabs/Guild/Popup_GuildInfo"};
constexpr Prefab popupChangeGuildNotice{"Prefabs/GUIPrefabs/Guild/Popup_EditNotice"};
constexpr Prefab popupChoiceGuildIdentity{"Prefabs/GUIPrefabs/Guild/Popup_CreateJoinGuild"};
constexpr Prefab popupGuildContribution{"Prefabs/GUIPrefabs/Guild/Popup_MissionContributionList"};
constexpr Prefab popupGuildCreate{"Prefabs/GUIPrefabs/Guild/Popup_GuildCreate"};
// The fair share is GiveAll in the path. popupGuildSharePresent has the plain Popup_GuildPresent,
// whose name is the beginning of this one, so a search for that finds both.
constexpr Prefab popupGuildFairSharePresent{"Prefabs/GUIPrefabs/Guild/Popup_GuildPresentGiveAll"};
constexpr Prefab popupGuildJoinConfig{"Prefabs/GUIPrefabs/Guild/Popup_JoinTerms"};
constexpr Prefab popupGuildList{"Prefabs/GUIPrefabs/Guild/Popup_GuildList"};
// The entry begins with popup, but the template is a row, GuildMarkSelectListItem. The popup
// itself is the next entry; the guild missions below are named in the same way.
constexpr Prefab popupGuildMarkListItem{"Prefabs/GUIPrefabs/Guild/GuildMarkSelectListItem"};
constexpr Prefab popupGuildMarkSelect{"Prefabs/GUIPrefabs/Guild/Popup_GuildMarkSelect"};
constexpr Prefab popupGuildMemberPosition{"Prefabs/GUIPrefabs/Guild/Popup_GuildPosition"};
constexpr Prefab popupGuildMission{"Prefabs/GUIPrefabs/Guild/Popup_GuildMission"};
constexpr Prefab popupGuildMissionListItem{"Prefabs/GUIPrefabs/Guild/GuildMissionListItem"};
constexpr Prefab popupGuildMissionReward{"Prefabs/GUIPrefabs/Guild/Popup_GuildMissionReward"};
constexpr Prefab popupGuildPresentCondition{"Prefabs/GUIPrefabs/Guild/Popup_GuildPresentCondition"};
constexpr Prefab popupGuildSharePresent{"Prefabs/GUIPrefabs/Guild/Popup_GuildPresent"};
// Popup_GuildMemberList lies in the Guild folder. It is easily taken for Guild_MemberList in
// GUIPrefabs, which is panelGuildMemberList.
constexpr Prefab popupRecruitGuildMemberList{"Prefabs/GUIPrefabs/Guild/Popup_GuildMemberList"};

// Defence in the entry is Defense in the path, here and wherever the word appears in this block's
// paths.
constexpr Prefab guildSiegeWarDefenceUserListItem{
    "Prefabs/GUIPrefabs/GuildSiegeWar/GuildSiegeWarDefenseListItem"};
constexpr Prefab guildSiegeWarFacilityListItem{
    "Prefabs/GUIPrefabs/GuildSiegeWar/GuildSiegeDefenseSettingPlaceListItem"};
constexpr Prefab guildSiegeWarPopupAttackDeck{"Prefabs/GUIPrefabs/GuildSiegeWar/Popup_Entry"};
// A facility has no fixed word in the paths of this block: it is Institution here, SettingPlace in
// the row above and DefenseUpgrade in the entries below.
constexpr Prefab guildSiegeWarPopupFacilityChange{"Prefabs/GUIPrefabs/GuildSiegeWar/Popup_InstitutionChange"};
constexpr Prefab guildSiegeWarPopupFacilityListItem{
    "Prefabs/GUIPrefabs/GuildSiegeWar/DefenseUpgradeListItem"};
constexpr Prefab guildSiegeWarPopupFacilityManage{"Prefabs/GUIPrefabs/GuildSiegeWar/Popup_DefenseUpgrade"};
// The path is that of the popup for managing with Setting added, so the two are found together.
constexpr Prefab guildSiegeWarPopupFacilityReinforce{
    "Prefabs/GUIPrefabs/GuildSiegeWar/Popup_DefenseUpgradeSetting"};
constexpr Prefab guildSiegeWarPopupFortressChange{"Prefabs/GUIPrefabs/GuildSiegeWar/Popup_FortressChange"};
constexpr Prefab guildSiegeWarPopupHeadquarter{"Prefabs/GUIPrefabs/GuildSiegeWar/Popup_HeadquarterConfirm"};

constexpr Prefab GuildWarBattleFieldTileMap{"Prefabs/GUIPrefabs/GuildWar/GuildWarBattleFieldTileMap"};
constexpr Prefab GuildWarBattleHistory{"Prefabs/GUIPrefabs/GuildWar/Popup_BattleHistory"};
constexpr Prefab GuildWarBattleNotice{"Prefabs/GUIPrefabs/GuildWar/BattleNotice"};
constexpr Prefab GuildWarBuildingInfo{"Prefabs/GUIPrefabs/GuildWar/Popup_BuildingInfo"};
// The path is written Guildwar with a small w, while the others in this block have GuildWar.
constexpr Prefab GuildWarCorpsBattleInformation{"Prefabs/GUIPrefabs/GuildWar/GuildwarCorpsBattleInformation"};
constexpr Prefab GuildWarCorpsDetails{"Prefabs/GUIPrefabs/GuildWar/Popup_CorpsDetails"};
constexpr Prefab GuildWarCorpsInfo{"Prefabs/GUIPrefabs/GuildWar/Popup_CorpsInfo"};
constexpr Prefab GuildWarCorpsInfoJobTypeListItem{"Prefabs/GUIPrefabs/GuildWar/CorpsInfoJobTypeListItem"};
constexpr Prefab GuildWarCorpsInfoNameListItem{"Prefabs/GUIPrefabs/GuildWar/CorpsInfoNameListItem"};
// One line and two lines are separate templates, so the number has to be known before Instantiate.
constexpr Prefab GuildWarCorpsMenu1Line{"Prefabs/GUIPrefabs/GuildWar/GuildWarCorpsMenu1Line"};
constexpr Prefab GuildWarCorpsMenu2Line{"Prefabs/GUIPrefabs/GuildWar/GuildWarCorpsMenu2Line"};
constexpr Prefab GuildWarCorpsPassiveListItem{"Prefabs/GUIPrefabs/GuildWar/CorpsPassiveListItem"};
// Skills are Artifice in the path, so a search for Skill among the templates misses this one.
constexpr Prefab GuildWarCorpsSkillList{"Prefabs/GUIPrefabs/GuildWar/Popup_CorpsArtificeList"};
constexpr Prefab GuildWarFocusListItem{"Prefabs/GUIPrefabs/GuildWar/GuildWarFocusListItem"};
constexpr Prefab GuildWarHelper{"Prefabs/GUIPrefabs/GuildWar/Popup_GuildWarHelp"};
// PassiveItem and PassiveListItem are two templates, and the corps has a third,
// CorpsPassiveListItem. Only the word List separates this path from the next.
constexpr Prefab GuildWarPassiveItem{"Prefabs/GUIPrefabs/GuildWar/GuildWarPassiveItem"};
constexpr Prefab GuildWarPassiveListItem{"Prefabs/GUIPrefabs/GuildWar/GuildWarPassiveListItem"};
// A skin in the entry is a CorpsFace in the path.
constexpr Prefab GuildWarPopupChangeSkin{"Prefabs/GUIPrefabs/GuildWar/Popup_ChangeCorpsFace"};
constexpr Prefab GuildWarPopupDeclareWar{"Prefabs/GUIPrefabs/GuildWar/Popup_DeclareWar"};
constexpr Prefab GuildWarPopupMapPreview{"Prefabs/GUIPrefabs/GuildWar/Popup_GuildWarMap"};
constexpr Prefab GuildWarPopupPassiveList{"Prefabs/GUIPrefabs/GuildWar/GuildWarPopupPassiveList"};
constexpr Prefab GuildWarPopupSiegeWeaponCreate{"Prefabs/GUIPrefabs/GuildWar/Popup_SiegeWeaponCreate"};
// The fonts for corps are apart from those for units, such as DamageFont, and begin with a small
// c. Damage has a second template with My, healing has just one.
constexpr Prefab m_corpsDamageHPFont{"Prefabs/GUIPrefabs/GuildWar/corpsDamageHPFont"};
constexpr Prefab m_corpsHealHPFont{"Prefabs/GUIPrefabs/GuildWar/corpsHealHPFont"};
constexpr Prefab m_corpsMyDamageHPFont{"Prefabs/GUIPrefabs/GuildWar/corpsMyDamageHPFont"};
constexpr Prefab m_guildWarTreasureSuppliesPopup{"Prefabs/GUIPrefabs/GuildWar/Popup_TreasureSupplies"};
constexpr Prefab PopupGuildWarBarracks{"Prefabs/GUIPrefabs/GuildWar/Popup_GuildWarBarracks"};
constexpr Prefab PopupGuildWarFocus{"Prefabs/GUIPrefabs/GuildWar/Popup_GuildWarFocus"};
constexpr Prefab PopupGuildWarReady{"Prefabs/GUIPrefabs/GuildWar/Popup_GuildWarReady"};
constexpr Prefab PopupGuildWarSeasonResult{"Prefabs/GUIPrefabs/GuildWar/Popup_GuildWarResult"};

constexpr Prefab localeItem{"Prefabs/GUIPrefabs/Locale/LocaleItem"};
// languagePopup is a different template, Popup_Language directly in GUIPrefabs.
constexpr Prefab popupLocaleSetting{"Prefabs/GUIPrefabs/Locale/Popup_LocaleSetting"};

// Multiplay has a subfolder for each mode, Arena being the first here. Stage in the entries is
// left out of the paths: this is ArenaInfoPassiveList, and popupArenaStageInfo is Popup_ArenaInfo.
constexpr Prefab arenaStageInfoPassiveList{"Prefabs/GUIPrefabs/Multiplay/Arena/ArenaInfoPassiveList"};
constexpr Prefab popupArenaPassiveEquip{"Prefabs/GUIPrefabs/Multiplay/Arena/Popup_ArenaPassiveEquip"};
constexpr Prefab popupArenaResult{"Prefabs/GUIPrefabs/Multiplay/Arena/Popup_ArenaResult"};
constexpr Prefab popupArenaShop{"Prefabs/GUIPrefabs/Multiplay/Arena/Popup_ArenaShop"};
// The entry calls it an item, the path ends in ItemList. The preset item, with UnitList, and
// popupArenaUnitsInfoItem, with ArenaUnitInfoList, are likewise called items here.
constexpr Prefab popupArenaShopBonusItem{"Prefabs/GUIPrefabs/Multiplay/Arena/ArenaShopItemList"};
constexpr Prefab popupArenaShopPresetItem{"Prefabs/GUIPrefabs/Multiplay/Arena/ArenaShopUnitList"};
constexpr Prefab popupArenaStageInfo{"Prefabs/GUIPrefabs/Multiplay/Arena/Popup_ArenaInfo"};
constexpr Prefab popupArenaSupply{"Prefabs/GUIPrefabs/Multiplay/Arena/Popup_ArenaSupply"};
constexpr Prefab popupArenaSynergyInfo{"Prefabs/GUIPrefabs/Multiplay/Arena/Popup_ArenaSynergyInfo"};
constexpr Prefab popupArenaUnitsInfo{"Prefabs/GUIPrefabs/Multiplay/Arena/Popup_ArenaUnitInfo"};
constexpr Prefab popupArenaUnitsInfoItem{"Prefabs/GUIPrefabs/Multiplay/Arena/ArenaUnitInfoList"};

constexpr Prefab brawlChangeUnitListPopup{"Prefabs/GUIPrefabs/Multiplay/Brawl/Popup_BrawlChangeUnitList"};
// brawlSupportUnitEffect belongs to the brawl by its name but isn't in this folder; it lies with
// the map objects.
constexpr Prefab brawlUnitConditionItem{"Prefabs/GUIPrefabs/Multiplay/Brawl/BrawlUnitConditionItem"};
constexpr Prefab brawlUnitStatisticsPopup{"Prefabs/GUIPrefabs/Multiplay/Brawl/Popup_BrawlInfo"};
constexpr Prefab m_brawlTurn{"Prefabs/GUIPrefabs/Multiplay/Brawl/BrawlTurn"};

constexpr Prefab competitionBanPopup{"Prefabs/GUIPrefabs/Multiplay/Competition/Popup_CompetitionBan"};
constexpr Prefab competitionBattleEmoticon{"Prefabs/GUIPrefabs/Multiplay/Competition/Popup_BattleEmoticon"};
constexpr Prefab competitionBattleInfo{
    "Prefabs/GUIPrefabs/Multiplay/Competition/Popup_CompetitionBattleInfo"};
constexpr Prefab competitionBattleInfoRule{
    "Prefabs/GUIPrefabs/Multiplay/Competition/CompetitionBattleInfo_Rule"};
// Leads to CompetitionProfile; the path doesn't mention a timer.
constexpr Prefab competitionBattleTimer{"Prefabs/GUIPrefabs/Multiplay/Competition/CompetitionProfile"};
constexpr Prefab competitionFriendly{"Prefabs/GUIPrefabs/Multiplay/Competition/Popup_CompetitionFriendly"};
constexpr Prefab competitionFriendlyAwait{
    "Prefabs/GUIPrefabs/Multiplay/Competition/Popup_CompetitionFriendlyAwait"};
// The paths of the friendly popups aren't uniform: BattleMapSelect and Join follow an underscore,
// Await and Option don't. Option is what competitionFriendlyFairRuleSetting leads to.
constexpr Prefab competitionFriendlyBattleMapSelect{
    "Prefabs/GUIPrefabs/Multiplay/Competition/Popup_CompetitionFriendly_BattleMapSelect"};
constexpr Prefab competitionFriendlyFairRuleSetting{
    "Prefabs/GUIPrefabs/Multiplay/Competition/Popup_CompetitionFriendlyOption"};
constexpr Prefab competitionFriendlyJoin{
    "Prefabs/GUIPrefabs/Multiplay/Competition/Popup_CompetitionFriendly_Join"};
// Written WatherList in the path, and the one friendly entry whose template doesn't begin with
// Popup_.
constexpr Prefab competitionFriendlyWatcherList{
    "Prefabs/GUIPrefabs/Multiplay/Competition/CompetitionFriendlyWatherList"};
// HoldUnit, NormalUnit and OrderSelectUnit don't mention the competition in their own names. Only
// the folder says it, so search with the folder in front.
constexpr Prefab competitionHoldUnit{"Prefabs/GUIPrefabs/Multiplay/Competition/HoldUnit"};
constexpr Prefab competitionNormalUnit{"Prefabs/GUIPrefabs/Multiplay/Competition/NormalUnit"};
constexpr Prefab competitionOrderSelectUnit{"Prefabs/GUIPrefabs/Multiplay/Competition/OrderSelectUnit"};
constexpr Prefab competitionReward{"Prefabs/GUIPrefabs/Multiplay/Competition/Popup_CompetitionReward"};
constexpr Prefab competitionRewardInfo{
    "Prefabs/GUIPrefabs/Multiplay/Competition/Popup_CompetitionRewardInfo"};
constexpr Prefab competitionRewardInfoListItem{
    "Prefabs/GUIPrefabs/Multiplay/Competition/CompetitionRewardInfoListItem"};
constexpr Prefab competitionSelectOrderPopup{
    "Prefabs/GUIPrefabs/Multiplay/Competition/Popup_CompetitionOrderSelect"};
constexpr Prefab competitionStart{"Prefabs/GUIPrefabs/Multiplay/Competition/Popup_CompetitionStart"};
constexpr Prefab competitionTierChange{"Prefabs/GUIPrefabs/Multiplay/Competition/CompetitionTierChange"};
constexpr Prefab competitionUnitListPopup{
    "Prefabs/GUIPrefabs/Multiplay/Competition/Popup_CompetitionUnitList"};
constexpr Prefab m_competitionTurn{"Prefabs/GUIPrefabs/Multiplay/Competition/CompetitionTurn"};
// Stands here because of its path. The match template for the annihilation war is PVPMatch.
constexpr Prefab matchmakingPopup{"Prefabs/GUIPrefabs/Multiplay/Competition/Popup_CompetitionMatch"};
// The chat has its own sticker row, Chat_StickerListItem in GUIPrefabs. The next entry here is the
// row for a set of stickers.
constexpr Prefab stickerListItem{"Prefabs/GUIPrefabs/Multiplay/Competition/StickerListItem"};
constexpr Prefab stickerSetListItem{"Prefabs/GUIPrefabs/Multiplay/Competition/StickerSetListItem"};
constexpr Prefab watchReplayPreBattlePopup{
    "Prefabs/GUIPrefabs/Multiplay/Competition/Popup_CompetitionWatchReplay"};

// The two cells have Info at the end of their paths but not in the entries. Popups of this folder
// are written without the underscore that those of Competition have.
constexpr Prefab cellUserSpell{"Prefabs/GUIPrefabs/Multiplay/UserSpell/CellUserSpellInfo"};
constexpr Prefab cellUserSpellTurn{"Prefabs/GUIPrefabs/Multiplay/UserSpell/CellUserSpellTurnInfo"};
constexpr Prefab noticeUserSpellPopup{"Prefabs/GUIPrefabs/Multiplay/UserSpell/PopupUserSpellNotice"};
constexpr Prefab popupPlayUserSpell{"Prefabs/GUIPrefabs/Multiplay/UserSpell/PopupPlayUserSpell"};
constexpr Prefab userSpellPopup{"Prefabs/GUIPrefabs/Multiplay/UserSpell/PopupUserSpell"};

// The annihilation war is PVP in the paths. The entries that have pvp themselves lie here as well,
// but pvpUnitStatisticsPopup and pvpMapInfoListItem stand directly in GUIPrefabs.
constexpr Prefab annihilationWarLobby{"Prefabs/GUIPrefabs/PVP/PVPLobby"};
constexpr Prefab annihilationWarMatch{"Prefabs/GUIPrefabs/PVP/PVPMatch"};
constexpr Prefab annihilationWarRankingRewardListItem{"Prefabs/GUIPrefabs/PVP/RankingRewardListItem"};
constexpr Prefab annihilationWarResultRewardListItem{"Prefabs/GUIPrefabs/PVP/ResultRewardListItem"};
// PVPRewardList is this one and PVPReward that of the season, so the last word decides between
// them.
constexpr Prefab annihilationWarRewardList{"Prefabs/GUIPrefabs/PVP/PVPRewardList"};
constexpr Prefab annihilationWarScoreDetail{"Prefabs/GUIPrefabs/PVP/PVPScoreDetail"};
constexpr Prefab annihilationWarSeasonReward{"Prefabs/GUIPrefabs/PVP/PVPReward"};
constexpr Prefab battleFormationPreset{"Prefabs/GUIPrefabs/PVP/BattleFormationPreset"};
// fxArmyPositionUpgrade has the same words but is an effect, in EffectPrefabs.
constexpr Prefab popupArmyPositionUpgrade{"Prefabs/GUIPrefabs/PVP/Popup_ArmyPositionUpgrade"};
constexpr Prefab pvpArmyPositionInfo{"Prefabs/GUIPrefabs/PVP/PVPArmyPositionInfo"};
constexpr Prefab pvpScoreDetailListItem{"Prefabs/GUIPrefabs/PVP/PVPScoreDetailListItem"};

// The folder Raid also holds the templates for the world boss and many of those for runes, so look
// here before you add an entry for either.
constexpr Prefab fxWorldBossGive{"Prefabs/GUIPrefabs/Raid/Fx_WorldBossGive"};
// The rune shop's template is just Popup_Rune, the beginning of several longer names in this
// folder. Search for it with its closing quote.
constexpr Prefab panelRuneShop{"Prefabs/GUIPrefabs/Raid/Popup_Rune"};
constexpr Prefab popupRuneDecomposition{"Prefabs/GUIPrefabs/Raid/Popup_RuneDecomposition"};
constexpr Prefab popupRuneEquip{"Prefabs/GUIPrefabs/Raid/Popup_RuneEquipList"};
constexpr Prefab popupRuneEquipChange{"Prefabs/GUIPrefabs/Raid/Popup_RuneEquipChange"};
constexpr Prefab popupRuneFilter{"Prefabs/GUIPrefabs/Raid/PopupRuneFilter"};
constexpr Prefab popupRuneUpgrade{"Prefabs/GUIPrefabs/Raid/Popup_RuneUpgrade"};
constexpr Prefab PopupWorldBoss{"Prefabs/GUIPrefabs/Raid/Popup_WorldBoss"};
constexpr Prefab RaidAchievementPopup{"Prefabs/GUIPrefabs/Raid/Popup_RaidAchievement"};
constexpr Prefab RaidAwakenListItem{"Prefabs/GUIPrefabs/Raid/RaidAwakenListItem"};
constexpr Prefab RaidAwakenReserveSetup{"Prefabs/GUIPrefabs/Raid/Popup_RaidBossReservation"};
// Head and Body are separate templates; asking for one doesn't bring the other.
constexpr Prefab RaidBossInfoListItemBody{"Prefabs/GUIPrefabs/Raid/RaidBossInfoListItem_Body"};
constexpr Prefab RaidBossInfoListItemHead{"Prefabs/GUIPrefabs/Raid/RaidBossInfoListItem_Head"};
constexpr Prefab RaidBossInfoPopup{"Prefabs/GUIPrefabs/Raid/Popup_RaidBossInfo"};
constexpr Prefab RaidBossLvSetting{"Prefabs/GUIPrefabs/Raid/Popup_RaidBossLVSetting"};
constexpr Prefab RaidListItem{"Prefabs/GUIPrefabs/Raid/RaidListItem"};
// RaidLobby and RaidLobby2 are two fixed templates. The 2 isn't an argument, so the choice between
// them lies with the caller.
constexpr Prefab RaidLobby{"Prefabs/GUIPrefabs/Raid/RaidLobby"};
constexpr Prefab RaidLobby2{"Prefabs/GUIPrefabs/Raid/RaidLobby2"};
constexpr Prefab RaidNormalListItem{"Prefabs/GUIPrefabs/Raid/RaidNormalListItem"};
constexpr Prefab RaidPassiveUnitItem{"Prefabs/GUIPrefabs/Raid/RaidPassiveUnitItem"};
// The general ranking popup is the entry ranking, with Popup_Ranking in GUIPrefabs.
constexpr Prefab RaidPopupRanking{"Prefabs/GUIPrefabs/Raid/Popup_RaidRanking"};
constexpr Prefab RaidRankingListItem{"Prefabs/GUIPrefabs/Raid/RaidRankingListItem"};
constexpr Prefab RuneDecompositionListItem{"Prefabs/GUIPrefabs/Raid/RuneDecompositionListItem"};
constexpr Prefab runeFilterBtn{"Prefabs/GUIPrefabs/Raid/RuneFilterBtn"};
constexpr Prefab runeFilterBtnAll{"Prefabs/GUIPrefabs/Raid/RuneFilterBtnAll"};
constexpr Prefab runeFilterListitem{"Prefabs/GUIPrefabs/Raid/RuneFilterListitem"};
constexpr Prefab runeListItem{"Prefabs/GUIPrefabs/Raid/RuneListItem"};
// A row of the shop by its entry, but of rewards by its path.
constexpr Prefab worldBossShopListItem{"Prefabs/GUIPrefabs/Raid/WorldBossRewardListItem"};
constexpr Prefab worldBossState{"Prefabs/GUIPrefabs/Raid/Battle_WorldBossState"};

constexpr Prefab staffRoll{"Prefabs/GUIPrefabs/StaffRoll/StaffRoll"};
constexpr Prefab staffRollChild{"Prefabs/GUIPrefabs/StaffRoll/StaffRollChild"};

constexpr Prefab thousandBattlePassiveGridItem{"Prefabs/GUIPrefabs/Thousand/ThousandPassiveGridItem"};
constexpr Prefab thousandBattlePopupPassiveInfo{"Prefabs/GUIPrefabs/Thousand/Popup_ThousandPassiveInfo"};
constexpr Prefab thousandBattlePopupReward{"Prefabs/GUIPrefabs/Thousand/Popup_ThousandReward"};
// FinishThousandBattle is another template, Finish_Thousand in GUIPrefabs.
constexpr Prefab thousandBattleResult{"Prefabs/GUIPrefabs/Thousand/ThousandResult"};
constexpr Prefab thousandBattleRewardListItem{"Prefabs/GUIPrefabs/Thousand/ThousandRewardListItem"};
// Dim follows an underscore here, while the VIP row in CashShop has it joined on. The plain and
// the dim row are separate templates in both places.
constexpr Prefab thousandBattleRewardListItemDim{"Prefabs/GUIPrefabs/Thousand/ThousandRewardListItem_Dim"};
constexpr Prefab thousandBattleUnitGridItem{"Prefabs/GUIPrefabs/Thousand/ThousandUnitGridItem"};

constexpr Prefab goodsTooltip2{"Prefabs/GUIPrefabs/Tooltip/Tooltip_Goods_new"};
// Called a popup by the entry, though its path is a tooltip's. It differs from that of itemTooltip
// by the 2 at the end alone.
constexpr Prefab itemInfoPopup{"Prefabs/GUIPrefabs/Tooltip/Tooltip_Item_new"};
constexpr Prefab itemRegisterTooltip{"Prefabs/GUIPrefabs/Tooltip/Tooltip_Item_Register"};
constexpr Prefab itemTooltip{"Prefabs/GUIPrefabs/Tooltip/Tooltip_Item_new2"};
constexpr Prefab itemTooltip2Reward{"Prefabs/GUIPrefabs/Tooltip/Tooltip_Item_Reward"};
constexpr Prefab lordEffectTooltip{"Prefabs/GUIPrefabs/Tooltip/Tooltip_LordEffect"};
constexpr Prefab mayorEffectTooltip{"Prefabs/GUIPrefabs/Tooltip/Tooltip_MayorEffect"};
constexpr Prefab passiveTooltip{"Prefabs/GUIPrefabs/Tooltip/Tooltip_passive_new"};
constexpr Prefab reinforceTooltip{"Prefabs/GUIPrefabs/Tooltip/Tooltip_Reinforce"};
constexpr Prefab runeTooltip{"Prefabs/GUIPrefabs/Tooltip/Tooltip_Rune"};
// A treasure counts as an item in this path and the next but one before the block ends its
// treasure entries, so both begin with Tooltip_Item.
constexpr Prefab treasureEquipTooltip{"Prefabs/GUIPrefabs/Tooltip/Tooltip_Item_Equip"};
constexpr Prefab treasureReinforcePassiveTooltip{"Prefabs/GUIPrefabs/Tooltip/Tooltip_Item_ReinforcePassive"};
constexpr Prefab unitTooltip{"Prefabs/GUIPrefabs/Tooltip/Tooltip_Unit"};
// The 2 of the entry stands for _new in the path, as it does at goodsTooltip2. The plain
// Tooltip_Unit remains reachable through unitTooltip.
constexpr Prefab unitTooltip2{"Prefabs/GUIPrefabs/Tooltip/Tooltip_Unit_new"};

// The entries for the folder Body are list and grid items and not whole tooltips. Desc in an entry
// is Explain in the path, for goods, items and units alike.
constexpr Prefab goodDescListItem{"Prefabs/GUIPrefabs/Tooltip/Body/Tooltip_Item_ExplainGoods"};
constexpr Prefab itemDescListItem{"Prefabs/GUIPrefabs/Tooltip/Body/Tooltip_Item_ExplainItem"};
constexpr Prefab itemJobTypeListItem{"Prefabs/GUIPrefabs/Tooltip/Body/Tooltip_Item_WearJobTypeItem"};
// Multi has no trace in the path, which says PrivateTreasureSP. The plain row for the special
// action is SPItem, at the next entry.
constexpr Prefab itemMultiSpActionListItem{"Prefabs/GUIPrefabs/Tooltip/Body/Tooltip_Item_PrivateTreasureSP"};
constexpr Prefab itemSpActionListItem{"Prefabs/GUIPrefabs/Tooltip/Body/Tooltip_Item_SPItem"};
constexpr Prefab itemStatListItem{"Prefabs/GUIPrefabs/Tooltip/Body/Tooltip_Item_statItem"};
constexpr Prefab passiveTermsListItem{"Prefabs/GUIPrefabs/Tooltip/Body/Tooltip_PassiveTermsItem"};
constexpr Prefab toolTipResearchItem{"Prefabs/GUIPrefabs/Tooltip/Body/Tooltip_researchItem"};
constexpr Prefab tooltipUnitFaceGridItem{"Prefabs/GUIPrefabs/Tooltip/Body/Tooltip_Unit_FaceGridItem"};
// The path begins with Tooltip_Item although the entry is for a unit; the two rows below begin
// with Tooltip_Unit.
constexpr Prefab unitDescListItem{"Prefabs/GUIPrefabs/Tooltip/Body/Tooltip_Item_ExplainUnit"};
constexpr Prefab unitStatListItem{"Prefabs/GUIPrefabs/Tooltip/Body/Tooltip_Unit_statItem"};
constexpr Prefab unitSubRewardListItem{"Prefabs/GUIPrefabs/Tooltip/Body/Tooltip_Unit_SubItem"};

constexpr Prefab tailSkinDetailBtn{"Prefabs/GUIPrefabs/Tooltip/Tail/Tooltip_Item_SkinDetailBtn"};

// GetTreasureCreCompChangeTier writes out this same path with an underscore and the tier behind
// it, such as Change_2Tier. It doesn't use this entry, so a move of the folder has to be made in
// prefabs_lib.cpp too.
constexpr Prefab treasureCreCompChange{"Prefabs/GUIPrefabs/TreasureCreComp/Change"};
constexpr Prefab treasureCreCompCompose{"Prefabs/GUIPrefabs/TreasureCreComp/Compose"};
constexpr Prefab treasureCreCompCreate{"Prefabs/GUIPrefabs/TreasureCreComp/Create"};
constexpr Prefab treasureCreCompPassiveChange{"Prefabs/GUIPrefabs/TreasureCreComp/ReinforcePassiveChange"};
constexpr Prefab treasureCreCompPiece{"Prefabs/GUIPrefabs/TreasureCreComp/Piece"};
constexpr Prefab treasureCreCompReinforce{"Prefabs/GUIPrefabs/TreasureCreComp/Reinforce"};
// Not the same as treasureCreCompCreate, whose path ends in plain Create.
constexpr Prefab treasureCreCompTreasureCreate{"Prefabs/GUIPrefabs/TreasureCreComp/CraftTreasure"};

constexpr Prefab dialogBlackBg{"Prefabs/GUIPrefabs/Tutorial/DialogFadeOut"};
// Lies with the tutorial's templates and not in the folder TreasureCreComp, despite the beginning
// of the entry.
constexpr Prefab treasureCreCompTutorial{"Prefabs/GUIPrefabs/Tutorial/Tutorial_TreasureCreCompList"};
constexpr Prefab tutorialArrow{"Prefabs/GUIPrefabs/Tutorial/TutorialArrow"};

// This block has Prefabs/Instance with a capital I, the next one has a small i. Keep each path as
// it is written, since the two are different strings, and move an entry only together with its
// template.
constexpr Prefab inst_FaceList{"Prefabs/Instance/inst_FaceList"};
constexpr Prefab itemCompose{"Prefabs/Instance/inst_ItemCompose"};
constexpr Prefab itemHistoryListItem{"Prefabs/Instance/inst_ComposeHistoryItem"};
// A seal in the entry is a Stamp in the path.
constexpr Prefab m_SealRewardItem{"Prefabs/Instance/inst_itemStampComp"};
constexpr Prefab m_skillWithNameUI{"Prefabs/Instance/inst_SkillWithName"};
constexpr Prefab m_unitAppointmentProfile{"Prefabs/Instance/inst_profile_appointment"};
constexpr Prefab RuneCompose{"Prefabs/Instance/inst_RuneCompose"};
// Inst at the end of the entry keeps it apart from shamRewardListItem, which leads to
// SBListItemReward in GUIPrefabs.
constexpr Prefab shamRewardListItemInst{"Prefabs/Instance/inst_RewardGridItem"};
constexpr Prefab storeItem{"Prefabs/Instance/inst_itemStore"};
constexpr Prefab techItem{"Prefabs/Instance/inst_TechsIcon"};

constexpr Prefab goodUI{"Prefabs/instance/inst_good"};
constexpr Prefab itemUI{"Prefabs/instance/inst_item"};
// The form with a name, m_skillWithNameUI, is in the block above, so its folder is written with a
// capital I.
constexpr Prefab m_skillUI{"Prefabs/instance/inst_Skill"};
constexpr Prefab reuseItemUI{"Prefabs/instance/inst_item_reuse"};
constexpr Prefab runeUI{"Prefabs/instance/inst_rune"};
constexpr Prefab unitUI{"Prefabs/instance/inst_unit"};

constexpr Prefab m_slotTemplate{"Prefabs/Map/SlotTemplate"};
constexpr Prefab m_tileMaker{"Prefabs/Map/TileMaker"};
constexpr Prefab m_tileTemplate{"Prefabs/Map/TileTemplate"};

// GetEventMapEnvObjPrefab can't reach this one by its plain name, because its pattern has the
// folder EventEnv and not Env.
constexpr Prefab m_Ocean{"Prefabs/Map/Env/Ocean"};

// Lies in the folder that GetMapObjectPrefab uses. That function would find it through a row with
// this name in its prefab column; the entry needs no row.
constexpr Prefab brawlSupportUnitEffect{"Prefabs/MapObjects/Brawl_Leader_Platform_Effect"};

// The folder is written PopUp with a capital U in this block. The path of m_common_goods_popupBtn2
// belongs here too, but stands in prefabs_lib.cpp because that function checks for the resource
// manager first.
constexpr Prefab arrangeDeckSetPopup{"Prefabs/PopUp/ArrangeDeckSetPopup"};
constexpr Prefab deadUnit{"Prefabs/PopUp/DeadUnit"};
constexpr Prefab getRewardPopup{"Prefabs/PopUp/Popup_GetItemSimple"};
constexpr Prefab itemEquipPopup{"Prefabs/PopUp/TreasureBookPopup"};
constexpr Prefab likeAbilityPopup{"Prefabs/PopUp/Popup_Likeability"};
// Likeability has a small a in the paths and a capital in the entries, so search without regard to
// case.
constexpr Prefab likeAbilityStateListItem{"Prefabs/PopUp/LikeabilityStateListItem"};
constexpr Prefab likeAbilityStatePopup{"Prefabs/PopUp/Popup_LikeabilityState"};
// An ordinary entry, without the check that m_common_goods_popupBtn2 makes before it asks for its
// template. Mind the difference in code that runs while a screen is torn down.
constexpr Prefab m_common_popupBtn4{"Prefabs/PopUp/Common_popup_btn4"};
constexpr Prefab m_gameSpec{"Prefabs/PopUp/Popup_gamespec"};
constexpr Prefab m_getItem{"Prefabs/PopUp/GetItem"};
constexpr Prefab packmanPopup{"Prefabs/PopUp/Popup_Packman"};
constexpr Prefab passiveEquipPopup{"Prefabs/PopUp/PassiveEquipPopup"};
constexpr Prefab passiveInfoPopup{"Prefabs/PopUp/PassiveInfoPopup"};
constexpr Prefab popularityReceivePopup{"Prefabs/PopUp/Popup_RiotReceve"};
// Reset in the entry is Withdraw in the path.
constexpr Prefab popup_resetTrainedUnit{"Prefabs/PopUp/Popup_WithdrawTraining"};
constexpr Prefab popupAutoClearReward{"Prefabs/PopUp/Popup_AutoClearReward"};
// Left and right are separate templates, as with the emoticons, but here both sides are named in
// the path.
constexpr Prefab popUpDialogWindowLeft{"Prefabs/PopUp/PopUpDialogWindowLeft"};
constexpr Prefab popUpDialogWindowRight{"Prefabs/PopUp/PopUpDialogWindowRight"};
// The filters for events and heroes lie in this folder, that for treasures in GUIPrefabs and that
// for runes in its Raid folder.
constexpr Prefab popupEventListFilter{"Prefabs/PopUp/PopupHistoryEventListFilter"};
constexpr Prefab popupGamePause{"Prefabs/PopUp/Popup_GamePause"};
constexpr Prefab popupHeroListFilter{"Prefabs/PopUp/PopupHeroListFilter"};
// The path of unitLevelPlusPopup is the beginning of this one, so a search for Popup_LevelPlus
// finds both.
constexpr Prefab popupLevelPlusMethod{"Prefabs/PopUp/Popup_LevelPlusMethod"};
constexpr Prefab popupMissionComplete{"Prefabs/PopUp/Popup_MissionComplete"};
constexpr Prefab popUpSelectWindow{"Prefabs/PopUp/PopUpSelectWindow"};
constexpr Prefab ResurrectionUnit{"Prefabs/PopUp/ResurrectionUnit"};
constexpr Prefab riotPlusPopup{"Prefabs/PopUp/Popup_RiotPlus"};
constexpr Prefab SelectMercenaryPopup{"Prefabs/PopUp/SelectMercenaryPopup"};
constexpr Prefab slider2BtnPopup{"Prefabs/PopUp/Popup_Slider2Btn"};
constexpr Prefab stateRewardPopup{"Prefabs/PopUp/Popup_StateReward"};
constexpr Prefab unitLevelPlusPopup{"Prefabs/PopUp/Popup_LevelPlus"};
constexpr Prefab unitTreeHeroSearchOverlapPopup{"Prefabs/PopUp/Popup_UnitSearchOverlap"};
constexpr Prefab unitTreeHeroSearchPopup{"Prefabs/PopUp/Popup_UnitSearch"};

// From here on the folder is written Popup with a small u. This template shares the beginning
// Common_popup_ with those for two and four buttons, but theirs is the other folder.
constexpr Prefab commonPopupHistory{"Prefabs/Popup/Common_popup_history"};
// Craft in the entry is Compose in the path, as at itemCraftEffect. treasureCraftPopup doesn't
// follow this: it leads to TreasureCreComp.
constexpr Prefab itemCraftPopup{"Prefabs/Popup/ComposePopup"};
constexpr Prefab itemPlacePopup{"Prefabs/Popup/ItemPlacePopup"};
constexpr Prefab nationPopularityPopup{"Prefabs/Popup/Popup_NationRiot"};
constexpr Prefab provokePopup{"Prefabs/Popup/Popup_Provoke"};
// The town has the plain Popup_Riot and the nation Popup_NationRiot.
constexpr Prefab townPopularityPopup{"Prefabs/Popup/Popup_Riot"};
constexpr Prefab unitHistoryPopup{"Prefabs/Popup/UnitHistoryPopup"};

constexpr Prefab m_prefabAttackSelectionObj{"Prefabs/Selection/AttackSelection"};
constexpr Prefab m_prefabEffectSelectionObj{"Prefabs/Selection/EffectSelection"};
constexpr Prefab m_prefabItemSelectionObj{"Prefabs/Selection/ItemSelection"};
constexpr Prefab m_prefabMoveSelectionObj{"Prefabs/Selection/MoveSelection"};
// The entry and the path spell the word differently: the template is TargetFocusing.
constexpr Prefab m_prefabTargetFocusungObj{"Prefabs/Selection/TargetFocusing"};

constexpr Prefab townShortcuts{"Prefabs/Town/TownShortcuts"};

// The shadow for event units is a template apart from kit2dUnitShadow, which is m_unitShadow.
constexpr Prefab m_eventUnitShadow{"Prefabs/UnitClass/kit2dEventUnitShadow"};
// Arranged and Reflected below are templates of their own and not switches on this one, so a
// change to the unit has to be checked in all three.
constexpr Prefab m_kit2dUnit{"Prefabs/UnitClass/kit2dUnit"};
constexpr Prefab m_kit2dUnitArranged{"Prefabs/UnitClass/kit2dUnitArranged"};
constexpr Prefab m_kit2dUnitReflected{"Prefabs/UnitClass/kit2dUnitReflected"};
// An effect by its path, though it lies with the units; spawnEffect is a different one, in
// EffectPrefabs.
constexpr Prefab m_unitAppearEffect{"Prefabs/UnitClass/Fx_UnitAppear"};
constexpr Prefab m_unitConditionMarker{"Prefabs/UnitClass/kit2dConditionMarker2"};
constexpr Prefab m_unitMasking{"Prefabs/UnitClass/kit2dMasking"};
constexpr Prefab m_unitShadow{"Prefabs/UnitClass/kit2dUnitShadow"};

// Cloud and fog have a second template with _World, the other kinds of weather have one each. The
// space in Random Cloud belongs to the path.
constexpr Prefab m_weather_cloud{"Prefabs/Weather/Random Cloud"};
constexpr Prefab m_weather_cloud_world{"Prefabs/Weather/Random Cloud_World"};
constexpr Prefab m_weather_fog{"Prefabs/Weather/Fog"};
constexpr Prefab m_weather_fog_world{"Prefabs/Weather/Fog_World"};
constexpr Prefab m_weather_rain{"Prefabs/Weather/Rain"};
// Serenity is Sun in the path, and the storm below is RainStorm.
constexpr Prefab m_weather_serenity{"Prefabs/Weather/Sun"};
constexpr Prefab m_weather_snow{"Prefabs/Weather/Snow"};
constexpr Prefab m_weather_storm{"Prefabs/Weather/RainStorm"};

// Change in the entry is Reinforce in the path, for armor, kit and weapon alike.
// itemReinforceEffect breaks the pattern with Fx_ItemUpEffect3.
constexpr Prefab armorChangeEffect{"Prefabs/WorldMap/Fx_ReinforceArmor"};
constexpr Prefab changeLeaderEffect{"Prefabs/WorldMap/ChangeLeaderFx"};
// The effects for a single town are m_townUpgradeEffect and its Short form. Their paths begin like
// this one up to the word All.
constexpr Prefab fxWorldMapTownUpgradeAll{"Prefabs/WorldMap/Fx_WorldMap_TownUpgradeAll"};
constexpr Prefab getUnitEffect{"Prefabs/WorldMap/Fx_UnitGet"};
constexpr Prefab harvestHonor{"Prefabs/WorldMap/Fx_Honor"};
constexpr Prefab itemCraftEffect{"Prefabs/WorldMap/Fx_ComposePopupEffect"};
constexpr Prefab itemReinforceEffect{"Prefabs/WorldMap/Fx_ItemUpEffect3"};
constexpr Prefab kitChangeEffect{"Prefabs/WorldMap/Fx_ReinforceKit"};
constexpr Prefab m_changeKing_unitListItem{"Prefabs/WorldMap/ChangeKingUnitListItem"};
// Two sets of harvest effects: those with all lead to Fx_WorldResource templates, the others to
// Fx_Food and Fx_SilverCoin. The number is part of the entry and can't be passed as an argument,
// so code with a number has to choose among the three itself.
constexpr Prefab m_harvest_all_food1{"Prefabs/WorldMap/Fx_WorldResource_Food1"};
constexpr Prefab m_harvest_all_food2{"Prefabs/WorldMap/Fx_WorldResource_Food2"};
constexpr Prefab m_harvest_all_food3{"Prefabs/WorldMap/Fx_WorldResource_Food3"};
// Silver is Coin in this set's paths, but SilverCoin in the set below.
constexpr Prefab m_harvest_all_silver1{"Prefabs/WorldMap/Fx_WorldResource_Coin1"};
constexpr Prefab m_harvest_all_silver2{"Prefabs/WorldMap/Fx_WorldResource_Coin2"};
constexpr Prefab m_harvest_all_silver3{"Prefabs/WorldMap/Fx_WorldResource_Coin3"};
constexpr Prefab m_harvest_food1{"Prefabs/WorldMap/Fx_Food1"};
constexpr Prefab m_harvest_food2{"Prefabs/WorldMap/Fx_Food2"};
constexpr Prefab m_harvest_food3{"Prefabs/WorldMap/Fx_Food3"};
// The Plus form exists for food and silver in the plain set only; the set with all has no such
// entry.
constexpr Prefab m_harvest_food_plus{"Prefabs/WorldMap/Fx_Food_Plus"};
constexpr Prefab m_harvest_silver1{"Prefabs/WorldMap/Fx_SilverCoin1"};
constexpr Prefab m_harvest_silver2{"Prefabs/WorldMap/Fx_SilverCoin2"};
constexpr Prefab m_harvest_silver3{"Prefabs/WorldMap/Fx_SilverCoin3"};
constexpr Prefab m_harvest_silver_plus{"Prefabs/WorldMap/Fx_SilverCoin_Plus"};
constexpr Prefab m_totalFoodOrSilverBuildingUpgradeEffect{"Prefabs/WorldMap/Fx_Total_Effect"};
constexpr Prefab m_townUpgradeEffect{"Prefabs/WorldMap/Fx_WorldMap_TownUpgrade"};
constexpr Prefab m_townUpgradeShortEffect{"Prefabs/WorldMap/Fx_WorldMap_TownUpgradeShort"};
constexpr Prefab m_unitHeal_effect{"Prefabs/WorldMap/Fx_UnitHealEffect"};
constexpr Prefab m_unitTraining_effect1{"Prefabs/WorldMap/Fx_UnitTrainingEffect1"};
// The numbers don't go together: effect2 leads to Fx_UnitTrainingEffect3, while
// Fx_UnitTrainingEffect2 belongs to unitReinforceEffect. Its template is shared with
// unitTrainingLevUpEffect, so a change to it shows at both.
constexpr Prefab m_unitTraining_effect2{"Prefabs/WorldMap/Fx_UnitTrainingEffect3"};
constexpr Prefab m_unitTraining_listItem{"Prefabs/WorldMap/UnitTrainingListItem"};
constexpr Prefab m_worldMap_openRegion1{"Prefabs/WorldMap/OpenRegion1"};
constexpr Prefab m_worldMap_openRegion2{"Prefabs/WorldMap/OpenRegion2"};
constexpr Prefab m_worldMap_town{"Prefabs/WorldMap/Town"};
constexpr Prefab m_worldMap_townListItem{"Prefabs/WorldMap/TownListItem"};
constexpr Prefab popularityRecoverEffect{"Prefabs/WorldMap/Fx_Riot"};
constexpr Prefab purchaseRelationEffect{"Prefabs/WorldMap/Fx_Relation"};
constexpr Prefab storybookListItem{"Prefabs/WorldMap/StorybookListItem"};
constexpr Prefab storybookSelectPopup{"Prefabs/WorldMap/StorybookSelectPopup"};
constexpr Prefab tacticMapTown{"Prefabs/WorldMap/PowerTown"};
// FX_ is in capitals here, while the other effects of the folder that begin with this prefix have
// Fx_. The counterpart for ordinary towns is the next entry.
constexpr Prefab tacticTownAttackableEffect{"Prefabs/WorldMap/FX_PowerTownAttackAvailable"};
constexpr Prefab townAttackableEffect{"Prefabs/WorldMap/Fx_TownAttackAvailable"};
constexpr Prefab townBossAppearEffect{"Prefabs/WorldMap/Fx_TownBossAppear"};
constexpr Prefab townBossRetreatEffect{"Prefabs/WorldMap/Fx_TownBossRetreat"};
constexpr Prefab townLostEffect{"Prefabs/WorldMap/Fx_TownLost"};
constexpr Prefab townOccupyEffect{"Prefabs/WorldMap/Fx_TownOccupy"};
constexpr Prefab unitFormChange{"Prefabs/WorldMap/Fx_UnitFormChange"};
constexpr Prefab unitPromotionEffect{"Prefabs/WorldMap/Fx_UnitPromotion"};
// Has the number that m_unitTraining_effect2 leaves out, so the two aren't the same effect.
constexpr Prefab unitReinforceEffect{"Prefabs/WorldMap/Fx_UnitTrainingEffect2"};
// A second name for the template of m_unitTraining_effect2. Give it a path of its own if the
// level-up is to look different.
constexpr Prefab unitTrainingLevUpEffect{"Prefabs/WorldMap/Fx_UnitTrainingEffect3"};
// The two upgrade templates differ in the prefix as well: Panel for one building, Popup_ for all
// of them.
constexpr Prefab upgradeBuilding{"Prefabs/WorldMap/PanelUpgradeBuilding"};
constexpr Prefab upgradeBuildingAll{"Prefabs/WorldMap/Popup_UpgradeBuildingAll"};
constexpr Prefab weaponChangeEffect{"Prefabs/WorldMap/Fx_ReinforceWeapon"};
// Leads to Eventplace and has nothing from Prefabs/Instance in its path, despite its name.
constexpr Prefab worldMapInstance{"Prefabs/WorldMap/Eventplace"};

// The guild has a navigator too, GuildMenuNavigator in GUIPrefabs/Guild.
constexpr Prefab worldMapMenuNavigator{"Prefabs/WorldMap/MenuPanels/WorldMapMenuNavigator"};

}  // namespace PrefabsLib
