/*
 * Draws the guild war's data tables as a map: land, buildings, corps, effects on tiles and the
 * blows between them. RenderingDataInit has to run first; it links the tables, draws what they
 * already hold and subscribes to later additions and combat events. From then on OnUpdate tells
 * the tables what the camera shows, and UpdateDatas refreshes the renderers and drops those that
 * have ended. Renderers are kept by id, which is how a combat event finds the corps or building it
 * names.
 */
#include "guildwar/render/battle_field_tile_map.h"

#include "battle/show/map_border.h"
#include "core/looks/catalogue.h"
#include "core/looks/prefabs_lib.h"
#include "data/tables/guild_war.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/log.h"
#include "ui/construction.h"

COMPONENT(GuildWarBattleFieldTileMap)

using namespace GuildWar;
using engine::Vec2;

// Filled with the map's name and the number of the quarter, 1 to 4.
static constexpr CatalogueEntry<engine::SpriteFrame> mapTexture{"TextureAtlas/GuildWarMap/{0}_{1}"};

void GuildWarBattleFieldTileMap::Describe(engine::ComponentClass& type) {
    type.Field("land", &GuildWarBattleFieldTileMap::m_land);
    type.Field("mapBorder", &GuildWarBattleFieldTileMap::m_mapBorder);
    type.Field("vision", &GuildWarBattleFieldTileMap::m_vision);
    type.Field("tiles", &GuildWarBattleFieldTileMap::m_tiles);
    type.Field("water", &GuildWarBattleFieldTileMap::m_water);
    type.Field("objects", &GuildWarBattleFieldTileMap::m_objects);
    type.Field("marks", &GuildWarBattleFieldTileMap::m_marks);
}

void GuildWarBattleFieldTileMap::RenderingDataInit(DataTables& tables, const std::string& mapName) {
    m_tables = &tables;
    // The map's size has to be known before the steps below, since the land, the border and the
    // tile positions are worked out from it.
    m_mapInfo = GuildWarMapInfo(tables.tileDataTables.mapSizeX, tables.tileDataTables.mapSizeY);
    ChangeGuildWarMapTexture(mapName);
    if (m_mapBorder) {
        const Vec2 half = m_mapInfo.Size() / 2;
        m_mapBorder->GuildWarSetup(half.x, half.y);
    }
    // The vision layers and the tiles are required in the scene, while the border and the water
    // may be left out.
    m_vision->Init(tables, m_mapInfo);
    m_tiles->Init(tables, m_mapInfo);
    if (m_water) m_water->Init(tables, m_mapInfo);

    // The shown range is set before the first renderers are made, so that they don't start with an
    // outdated one.
    RefreshCamera();
    // Rows already in the tables are drawn here; the subscriptions below take care of those that
    // come later.
    for (BuildingData& building : tables.buildingDataTables) RenderingBuilding(building);
    for (CorpsData& corps : tables.corpsDataTables) RenderingCorps(corps);
    tables.buildingDataTables.onAdded.Add({this, &GuildWarBattleFieldTileMap::RenderingBuilding});
    tables.corpsDataTables.onAdded.Add({this, &GuildWarBattleFieldTileMap::RenderingCorps});
    tables.onDirectionCombatSource.Add({this, &GuildWarBattleFieldTileMap::OnDirectionCombatSource});
    tables.onDirectionCombatTarget.Add({this, &GuildWarBattleFieldTileMap::OnDirectionCombatTarget});
    tables.onDirectionChangeHp.Add({this, &GuildWarBattleFieldTileMap::OnDirectionChangeHp});
}

// The land has four pictures: its quarters, from the upper left.
void GuildWarBattleFieldTileMap::ChangeGuildWarMapTexture(const std::string& mapName) {
    constexpr float overlap = 0.01f;  // no seams
    const Vec2 size = m_mapInfo.Size() / 2;
    // Without m_land the loop ends before its first turn; a missing quarter is only skipped.
    for (int i = 1; m_land && i <= 4; ++i) {
        engine::Object* const part = m_land->Find(Format("GuildWarMap_0{0}", i));
        auto* const picture = part ? part->Get<engine::SpriteRenderer>() : nullptr;
        if (!picture) continue;
        picture->SetSprite(mapTexture(mapName, i));
        picture->stretchedSize = size + Vec2{overlap, overlap};
        // Odd numbers lie on the left and the first two above. `size` is half the map, so on a map
        // 40 wide the quarters are centred at x = -10 and 10.
        part->SetLocalPosition({i % 2 == 1 ? -size.x / 2 : size.x / 2, i <= 2 ? size.y / 2 : -size.y / 2});
    }
}

// Tells the tables which tiles the camera shows, with a margin. Beyond it, corps and buildings aren't drawn.
void GuildWarBattleFieldTileMap::RefreshCamera() {
    const engine::Camera* const camera = engine::Camera::Main();
    if (!m_tables || !camera) return;
    constexpr int margin = 2;
    const TileKey center = m_mapInfo.GetHexTilePosByWorldPosition(camera->object().position().xy());
    // Rounds up to whole tiles: half a view of 5 over tiles of 2 gives 3, and 5 with the margin.
    const auto reach = [](float half, float tile) { return CeilToInt(half / tile) + margin; };
    // The camera's size is half the height of its view, so the aspect turns it into half the
    // width.
    m_tables->cameraData.SetCamera(center.x, center.y,
                                   reach(camera->size() * camera->aspect(), GuildWarMapInfo::tileWidth),
                                   reach(camera->size(), GuildWarMapInfo::rowHeight));
}

// ---- Buildings and corps

void GuildWarBattleFieldTileMap::RenderingBuilding(BuildingData& building) {
    constexpr CatalogueEntry<engine::Object> place{"Prefabs/GuildWarObjects/GuildWarBuilding"};
    // Looking up a new place adds an empty entry, which is filled below. A renderer that is still
    // there is set up again with the new data instead of being doubled.
    auto& renderer = m_rendererBuildings[building.p_place_id()];
    if (!renderer)
        renderer = Util::InstantiateOn<GuildWarRendererBuild>(
            place(), m_objects, {.targetName = std::to_string(building.p_place_id())});
    if (renderer) renderer->RenderringInit(building, m_mapInfo);
}
void GuildWarBattleFieldTileMap::RenderingCorps(CorpsData& corps) {
    auto& renderer = m_rendererCorps[corps.corps_id()];
    if (!renderer)
        renderer = Util::InstantiateOn<GuildWarRendererCorps>(
            PrefabsLib::m_corpsPortrate(), m_objects, {.targetName = std::to_string(corps.corps_id())});
    if (renderer) renderer->RenderringInit(corps, m_mapInfo);
}

// Returning true from `update` removes the entry. That happens when the renderer is missing, or
// when RenderingUpdate reports that it has ended; in the second case its object is destroyed
// first, since erasing the entry alone would leave it in the scene.
void GuildWarBattleFieldTileMap::UpdateDatas() {
    if (!m_tables) return;
    m_vision->Refresh();
    const auto update = [](auto& entry) {
        if (!entry.second) return true;
        if (entry.second->RenderingUpdate()) return false;
        entry.second->object().Destroy();
        return true;
    };
    std::erase_if(m_rendererBuildings, update);
    std::erase_if(m_rendererCorps, update);
    UpdateTileEffects();
}

void GuildWarBattleFieldTileMap::UpdateTileEffects() {
    const int now = m_tables->GetCurrentTimeStamp();
    // An end date below 1 means that the effect has no end. Otherwise the end itself still counts:
    // with an end of 500, it is shown at 500 and gone at 501.
    const auto isSeen = [now](const TileEffectData* effect) {
        return effect && effect->tile && effect->tile->isInSight() && effect->p_tileEffect &&
               (effect->end_date() < 1 || effect->end_date() >= now);
    };
    // Effects are looked up again by key, so one that has left the table, run out or gone out of
    // sight is disposed of. If it comes into sight again, the loop below makes a new one.
    std::erase_if(m_tileEffects, [&](auto& entry) {
        if (isSeen(m_tables->tileEffectDataTables[entry.first])) return false;
        DisposeGuildWarEffect(entry.second);
        return true;
    });
    // The key is entered whatever ShowLastingEffect returns, so an effect is started once and not
    // on each frame.
    for (const TileEffectData& effect : m_tables->tileEffectDataTables)
        if (isSeen(&effect) && !m_tileEffects.contains(effect.GetKey()))
            m_tileEffects[effect.GetKey()] =
                ShowLastingEffect(effect.p_tileEffect->tileEffectPrefab, *m_marks,
                                  m_mapInfo.GetHexTileWorldPosition(effect.tile->GridPos));
}

// The `true` stands where combat effects pass IsMyEffect, so a ping is treated like an effect that
// concerns the player.
void GuildWarBattleFieldTileMap::AddPing(const GuildWarPing& ping, TileKey tile) {
    const engine::Ref<engine::Object> effect =
        ShowGuildWarEffect(ping.pingPrefab, *m_marks, true, m_mapInfo.GetHexTileWorldPosition(tile));
    if (!effect) return;
    constexpr const char* aboveLand = "Fog";  // pings are needed most where nobody sees
    for (engine::Drawable* const picture : effect->GetAllInChildren<engine::Drawable>()) {
        // Pictures already on this layer are left alone, so their order isn't raised a second
        // time.
        if (picture->sortingLayer() == engine::Name(aboveLand)) continue;
        picture->SetSortingLayer(aboveLand);
        // All moved pictures rise by the same amount and keep their order among themselves: 3 and
        // 5 become 103 and 105.
        picture->SetOrder(picture->order() + 100);
    }
}

// ---- Effects

std::vector<GuildWarRendererObject*> GuildWarBattleFieldTileMap::RenderersOf(int corpsId, int placeId) const {
    // Holds two renderers at most, the corps before the building. An id of 0 or less means that
    // the event names none.
    std::vector<GuildWarRendererObject*> found;
    const auto add = [&found](const auto& renderers, int id) {
        const auto renderer = renderers.find(id);
        if (id > 0 && renderer != renderers.end() && renderer->second) found.push_back(renderer->second);
    };
    add(m_rendererCorps, corpsId);
    add(m_rendererBuildings, placeId);
    return found;
}

// Some effects have a look for each direction: left and right (1), or the six sides of a tile (2).
std::string GuildWarBattleFieldTileMap::EffectName(std::string_view name, int type, TileKey from,
                                                   TileKey to) const {
    constexpr float degrees = 57.29578f;
    // The vector points from `to` back to `from`. Two equal tiles give an angle of 0.
    const Vec2 way = m_mapInfo.GetHexTileWorldPosition(from) - m_mapInfo.GetHexTileWorldPosition(to);
    float angle = std::atan2(way.y, way.x) * degrees;
    // atan2 gives -180 to 180; negative angles are turned into 180 to 360, so -60 becomes 300.
    if (angle < 0) angle += 360;
    std::string full(name);
    // An empty name stays empty, without a suffix, so that callers can tell that there is no
    // effect.
    if (full.empty()) return full;
    // When `from` lies to the right of `to`, the effect heads left and gets "_L". Exactly 90 and
    // 270 degrees count as "_R".
    if (type == 1) full += angle < 90 || angle > 270 ? "_L" : "_R";
    // Adding 30 centres each side on a multiple of 60. Angle 0 gives 0 + 1 + 1 = 2, 60 gives 3,
    // and 300 gives (5 + 1) % 6 + 1 = 1. At 345, 375 / 60 is 6, and the remainder brings it back
    // to 2, the same side as 0.
    if (type == 2) full += std::to_string((static_cast<int>(angle + 30) / 60 + 1) % 6 + 1);
    return full;
}

// Id 0 stands for a blow without an action and passes silently; another id that isn't in the table
// is logged.
static const GuildWarCombatAction* FindAction(int id) {
    const GuildWarCombatAction* const action = Rows<GuildWarCombatAction>()[id];
    if (!action && id != 0)
        engine::LogError(Format("연합전 개발자를 찾아주세요. 컴벳 테이블에 {0}  가 없다.", id));
    return action;
}

void GuildWarBattleFieldTileMap::OnDirectionCombatSource(const DirectionCombatSource& blow) {
    const GuildWarCombatAction* const action = FindAction(blow.p_combat_action());
    if (!action) return;
    const std::string effect =
        EffectName(action->attackEffectPrefab, action->attackEffectType,
                   {blow.source_pos_x(), blow.source_pos_y()}, {blow.target_pos_x(), blow.target_pos_y()});
    // Without an effect the attacker doesn't play its attack either.
    if (effect.empty()) return;
    for (GuildWarRendererObject* const attacker :
         RenderersOf(blow.source_corps_id(), blow.source_place_id())) {
        attacker->ShowEffect(effect, blow.source_user_id(), blow.target_user_id());
        attacker->Attack();
    }
}

// Shows a blow where it lands. The direction is taken from the target to the source, the reverse
// of OnDirectionCombatSource: with the attacker on the right, the attack gets "_L" and the damage
// "_R".
void GuildWarBattleFieldTileMap::OnDirectionCombatTarget(const DirectionCombatTarget& blow) {
    const GuildWarCombatAction* const action = FindAction(blow.p_combat_action());
    const TileKey target(blow.target_pos_x(), blow.target_pos_y());
    const TileData* const tile = m_tables->tileDataTables[target];
    if (!action || !tile) return;
    // The tile under the target decides between the look for water and the one for land, each with
    // its own direction type.
    const bool isWet = tile->isWater();
    const std::string effect =
        EffectName(isWet ? action->damagedEffectPrefabOnWater : action->damagedEffectPrefab,
                   isWet ? action->damagedEffectTypeOnWater : action->damagedEffectType, target,
                   {blow.source_pos_x(), blow.source_pos_y()});
    const std::uint64_t from = blow.source_user_id(), to = blow.target_user_id();
    for (GuildWarRendererObject* const hurt : RenderersOf(blow.target_corps_id(), blow.target_place_id()))
        hurt->ShowEffect(effect, from, to);
    // The tile that is hit is named apart from the target's position. Its effect lies on the land,
    // needs no renderer, and is left out where the player can't see.
    const TileData* const burnt = m_tables->tileDataTables[{blow.target_tile_x(), blow.target_tile_y()}];
    if (burnt && burnt->isInSight() && !effect.empty())
        ShowGuildWarEffect(effect, *m_marks, IsMyEffect(from, to),
                           m_mapInfo.GetHexTileWorldPosition(burnt->GridPos));
    // The attacker of the player is marked.
    if (IsMyEffect(0, to))
        for (GuildWarRendererObject* const attacker :
             RenderersOf(blow.source_corps_id(), blow.source_place_id()))
            attacker->ShowEffect(action->attackCheckPrefab, from, to);
}

// A change whose corps or building has no renderer shows nothing; the list is simply empty then.
void GuildWarBattleFieldTileMap::OnDirectionChangeHp(const DirectionChangeHp& change) {
    for (GuildWarRendererObject* const target :
         RenderersOf(change.target_corps_id(), change.target_place_id()))
        target->HPChangeEffect(change.before_hp(), change.after_hp(), change.source_user_id(),
                               change.target_user_id());
}
