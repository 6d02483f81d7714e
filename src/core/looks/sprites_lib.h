// The catalogue of pictures: by name, by number, or by the rows of the game's tables. What is not there is
// none.
#pragma once

#include "core/enums/battle.h"
#include "core/enums/units.h"
#include "core/looks/catalogue.h"

namespace engine {
class TextureView;
}
struct Item;
struct Rune;
class UserInfo;
class UserUnit;

namespace Util {

// The number, 1 to 3, that the pictures of a unit's job level have in their names.
int ConvertJobLevel2AppearanceLevel(int jobLevel);

}  // namespace Util

namespace SpritesLib {

using Picture = CatalogueEntry<engine::Texture>;
using Sprite = CatalogueEntry<engine::SpriteFrame>;
using Atlas = CatalogueEntry<engine::Atlas>;
using Prefab = CatalogueEntry<engine::Object>;

using TexturePtr = std::shared_ptr<engine::Texture>;
using Template = const engine::Object*;

// By path.
constexpr Picture GetTexture{"{0}"};
constexpr Sprite GetSprite{"{0}"};
constexpr Sprite GetEventMapEnvObjImage{"{0}"};

constexpr Sprite m_sprite_bg_box{"TextureAtlas/UI/Common/bg_box"};
constexpr Sprite m_sprite_selection_w{"TextureAtlas/UI/Battle_unit_move/w_tile"};
constexpr Sprite m_sprite_selection_b{"TextureAtlas/UI/Battle_unit_move/b_tile_2"};
constexpr Sprite m_sprite_selection_g{"TextureAtlas/UI/Battle_unit_move/g_tile_2"};
constexpr Sprite m_sprite_selection_r{"TextureAtlas/UI/Battle_unit_move/r_tile_2"};
constexpr Sprite m_sprite_selection_y{"TextureAtlas/UI/Battle_unit_move/y_tile_2"};
constexpr Sprite m_sprite_selection_y2{"TextureAtlas/UI/Battle_unit_move/y_tile_2_center"};
constexpr Sprite m_sprite_selection_y_enemy{"TextureAtlas/UI/Battle_unit_move/y_tile_2_enemy"};
constexpr Sprite m_sprite_frame_range{"TextureAtlas/UI/Battle_unit_move/frame_range"};
constexpr Sprite m_sprite_target_focusing_enemy{"TextureAtlas/UI/Battle_unit_move/target_focusing_enemy"};
constexpr Sprite m_sprite_target_focusing_enemy_both{
    "TextureAtlas/UI/Battle_unit_move/target_focusing_enemy_both"};
constexpr Sprite sprite_tile_destination{"TextureAtlas/UI/Battle_unit_move/tile_destination"};
constexpr Sprite sprite_tile_alert{"TextureAtlas/UI/Battle_unit_move/alert_temp"};
constexpr Sprite m_sprite_cbox_ally1{"TextureAtlas/UI/Icon/icon_ally1"};
constexpr Sprite m_sprite_cbox_ally2{"TextureAtlas/UI/Icon/icon_ally2"};
constexpr Sprite m_sprite_cbox_enemy{"TextureAtlas/UI/Icon/icon_enemy"};
constexpr Sprite m_sprite_cbox_own{"TextureAtlas/UI/Icon/icon_our_forces"};
constexpr Sprite m_sprite_cbox_leader{"TextureAtlas/UI/Icon/icon_star_w"};
constexpr Sprite m_sprite_cbox_base{"TextureAtlas/UI/Icon/minimap_icon_base"};
constexpr Sprite m_sprite_cbox_food{"TextureAtlas/UI/Icon/minimap_icon_food"};
constexpr Sprite m_sprite_cbox_silver{"TextureAtlas/UI/Icon/minimap_icon_silver"};
constexpr Sprite m_sprite_cbox_boss{"TextureAtlas/UI/Icon/minimap_icon_Thousandboss"};
constexpr Sprite m_sprite_cbox_elite{"TextureAtlas/UI/Icon/minimap_icon_Thousandelite"};
constexpr Sprite m_sprite_stat_bar_base{"TextureAtlas/UI/Common/stat_bar_bg_battle"};
constexpr Sprite m_sprite_stat_bar_battle{"TextureAtlas/UI/Common/stat_bar_battle"};
constexpr Sprite GetNationFlagSprite{"TextureAtlas/UI/Icon/{0}"};
constexpr Sprite GetDuelIntroImage{"temp"};
// The frames of the mark on a target, from 0 on; none behind the last.
engine::SpriteFrame m_sprite_target_focusing(int index);

constexpr Picture GetNoItemTexture{"TextureAtlas/UI/Items/Item1/item_icon_noitem"};
constexpr Picture GetNoRuneTexture{"TextureAtlas/UI/Items/Item1/item_icon_bg_rune"};
constexpr Picture GetCompetitionBoxItemTexture{"TextureAtlas/UI/Items/Item1/item_{0}"};
constexpr Picture GetCompetitionBoxTexture{"TextureAtlas/UI/PVP/CompetitionBox/{0}"};
constexpr Picture GetBingoTexture{"TextureAtlas/UI/PVP/BingoIcons/{0}"};
constexpr Picture GetAnnihilationWarBattleMapTexture{"TextureAtlas/UI/PVP/BattleMapImages/{0}"};
constexpr Picture GetAnnihilationWarLeagueTexture{"TextureAtlas/UI/PVP/ReagueIcons/{0}"};
constexpr Picture GetThousandBattleMiniMapTexture{"TextureAtlas/UI/Thousand/Minimaps/{0}"};
constexpr Picture GetThousandGateTexture{"TextureAtlas/UI/Thousand/Gate/{0}"};
constexpr Picture GetThousandBgTexture{"TextureAtlas/UI/Thousand/{0}"};
constexpr Picture GetArenaBattleMapThumbnail{"TextureAtlas/UI/PVE/Arena/BattleMapImages/{0}"};
constexpr Picture GetArenaBattleMapTileTexture{"TextureAtlas/UI/PVE/Arena/TileImages/{0}"};
constexpr Picture GetShopIcon{"TextureAtlas/UI/ShopIcon/{0}"};
constexpr Picture GetItemTypeIcon{"TextureAtlas/UI/Icon/{0}"};
constexpr Picture GetRankupGiftIcon{"TextureAtlas/UI/Icon/{0}"};
constexpr Picture GetGuildLobbyBg{"TextureAtlas/UI/Guild/{0}"};
constexpr Picture GetTreeTicketIcon{"TextureAtlas/UI/UnitTicket/{0}"};
constexpr Picture GetCronicleTexture{"TextureAtlas/UI/Chronicles/{0}/{1}"};
constexpr Picture GetChronicleEndingImage{"TextureAtlas/CutIn/{0}"};
constexpr Picture GetFaceWithName{"TextureAtlas/Face/{0}"};
constexpr Picture GetChronicleChapterImage{"TextureAtlas/StageSelect/Chapter/ChapterImg0{0}"};
constexpr Picture GetGuildMarkTexture{"TextureAtlas/UI/Guild/Mark/Guildmark_{0:D02}"};
constexpr Picture GetGuildWarTargetEffectTexture{"TextureAtlas/Range/GE_TYPE{0:00}"};
constexpr Picture GetGuildWarTargetRangeTexture{"TextureAtlas/Range/GH_TYPE{0:00}"};
TexturePtr GetItemTexture(std::string_view atlas, std::string_view icon);
TexturePtr GetItemTexture(const Item* item);
TexturePtr GetRuneTexture(const Rune* rune);
TexturePtr GetBaseStatIcon(EnumData::StatType statType);
TexturePtr GetWeaknessIcon(EnumData::WeaknessType weakness, bool isRevealed);

// By rows of the game's tables.
engine::SpriteFrame GetItemIcon(int itemId);
engine::SpriteFrame GetSkillIcon(int skillId);
engine::SpriteFrame GetMapObjectColorBox(int mapObjectId);
engine::SpriteFrame GetSkillHitRange(int skillId);
engine::SpriteFrame GetSkillEffectRange(int skillId);
engine::SpriteFrame GetJobHitRange(int jobId);
engine::SpriteFrame GetJobEffectRange(int jobId);
engine::SpriteFrame GetTownImage(int townId);
engine::SpriteFrame GetBattleMapThumnail(int scenarioId);
engine::SpriteFrame GetBattleMapThumnail(std::string_view battleImage);
engine::SpriteFrame GetBattleMapImage(int mapId);
engine::SpriteFrame GetEventMapImage(int eventMapId);
TexturePtr GetTownBGImage(int townID);

// Paths; empty without a row.
std::string GetTownBGImagePath(int townID);
std::string GetBattleMapPath(int mapId);
std::string GetBattleMapSubstancePath(int mapId);
std::string GetEventMapPath(int mapId);
std::string GetDuelBackgroundName(int duelMapId);
std::string GetDuelBackgroundPath(int duelMapId);
std::string GetDuelBackgroundPath(std::string_view fileName);

// Portraits. A face has one picture for each type; types beyond the last show that one.
std::string GetFacePath(int faceId, int faceType = 0);
std::string GetFacePathWithUnitID(int unitID);
TexturePtr GetFaceTextureByFaceId(int faceId, int faceType = 0);
TexturePtr GetFaceTextureByHeroId(int heroId);
TexturePtr GetFaceTextureByUnitId(int unitId);
TexturePtr GetFaceTextureBySkinId(int skinId);
TexturePtr GetFaceTextureBySkinItemId(int skinItemId);
// The unit's own face only when there is no skin (0); a skin without a face shows none.
TexturePtr GetFaceTextureByUnitIdAndSkinId(int unitId, int skinId);
TexturePtr GetFaceTextureByUnitIdAndSkinItemId(int unitId, int skinItemId);
TexturePtr GetFaceTexture(const UserUnit* userUnit);
TexturePtr GetUserVisibleFaceUnitTexture(const UserInfo* userInfo);

// The looks of units: that of the skin, of the unit as that job, of the unit as its own job, or the default
// look of the job, each at the highest job level that has one. Units on battle and event maps must have a
// look: without one, or without a row, these throw.
struct Sheet {
    TexturePtr texture;
    std::string path;
};
Sheet GetUnitTexture(int unitID, int skinId, int jobTypeID, int jobLevel);
Template GetUnitCollection(int unitID, int skinId, int jobTypeID, int jobLevel);
Sheet GetEventUnitTexture(int unitID);
Template GetEventUnitCollection(int unitID);
// Shows the small picture for lists, or none without a look; a missing row leaves the widget as it is.
void SetUnitGridTexture(engine::TextureView* unitTexture, int unitID, int skinId, int jobTypeID,
                        int jobLevel);

// Troops and buildings of the guild war, by name and size, or name and index.
constexpr Prefab GetForceSpriteCollection{
    "TextureAtlas/Corps/{0}/{1}/SPR_Corps#{0}#{1} Data/SPR_Corps#{0}#{1}"};
constexpr Prefab GetForceAnimation{"TextureAtlas/Corps/{0}/{1}/ANI_Corps#{0}#{1}"};
constexpr Picture GetForceTexture{"TextureAtlas/Corps/{0}/{1}/SPR_Corps#{0}#{1} Data/atlas0"};
constexpr Prefab GetGuildWarMapSpriteCollection{
    "TextureAtlas/GuildWarMap/MapObject/B_{0}_{1}/SPR_B_{0}#{1} Data/SPR_B_{0}#{1}"};
constexpr Prefab GetGuildWarMapAnimation{"TextureAtlas/GuildWarMap/MapObject/B_{0}_{1}/ANI_B_{0}#{1}"};
constexpr Picture GetGuildWarMapTexture{
    "TextureAtlas/GuildWarMap/MapObject/B_{0}_{1}/SPR_B_{0}#{1} Data/atlas0"};

// Atlases, and the templates that hold the animations of towns.
constexpr Atlas GetTextureAtlas{"TextureAtlas/{0}"};
constexpr Atlas GetGuildTextureAtlas{"TextureAtlas/UI/Guild/Guild"};
constexpr Atlas GetGuildWarPassiveAtlas{"TextureAtlas/Magic/{0}"};
constexpr Atlas GetGuildWarSkillAtlas{"TextureAtlas/Magic/{0}"};
constexpr Atlas GetConditionAtlas{"TextureAtlas/Condition/Condition_icon"};
std::shared_ptr<const engine::Atlas> GetPassiveAtlas(std::string_view atlasName);
// Passives that extend a range take the icon of the range `val`.
std::shared_ptr<const engine::Atlas> GetPassiveAtlas(int passiveId, int val);
constexpr Prefab GetTownBuilding{"TextureAtlas/WorldMap/Town/{0}/ANI_Town#{0}0{1}"};  // by name and grade
constexpr Prefab GetTownInterior{"TextureAtlas/WorldMap/Town/Interior/ANI_Town#{0}"};

}  // namespace SpritesLib
