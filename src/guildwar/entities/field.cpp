/*
 * Connects records of effects and sight to the tiles they lie on, and works out which tiles one
 * chosen guild sees and what colour the minimap gives them. A change to a record runs OnModified,
 * which looks up its owners by key and joins their lists. Sight is passed on to SetVisible, which
 * flips the tile's flag and queues the tile; changed minimap marks queue tiles too.
 * UpdateObjectTiles empties that queue, so colours are out of date until it runs.
 */
#include "guildwar/entities/field.h"

#include "data/tables/guild_war.h"
#include "guildwar/entities/data_tables.h"

namespace GuildWar {

namespace {

const GuildWarTileType* TypeOf(const GuildWarTile* tile) {
    return tile ? Rows<GuildWarTileType>()[tile->tileType] : nullptr;
}
TileKey PlaceOf(const auto& record) { return {record.pos_x(), record.pos_y()}; }

}  // namespace

void TileEffectData::OnModified(DataTables& tables) {
    // The place may lie outside the map, which gives no tile; the link is then joined to null.
    TileData* const at = tables.tileDataTables[PlaceOf(*this)];
    tile.Join(at ? &at->tileEffects : nullptr);
    p_tileEffect = Rows<GuildWarTileEffect>()[p_tile_effect()];
}

void VisionData::OnModified(DataTables& tables) {
    TileData* const at = tables.tileDataTables[PlaceOf(*this)];
    GuildData* const guild = tables.guildDataTables[GuildKey(guild_id())];
    // Must be read before ownerGuild joins below, or a record new to the guild would look as if it
    // had belonged to it already.
    const bool wasTold = ownerGuild && ownerGuild == guild;
    tile.Join(at ? &at->guildVisions : nullptr);
    ownerGuild.Join(guild ? &guild->visions : nullptr);
    const bool isSeen = vision_count() > 0;
    // The exchange stands first so that m_isSeen is updated even when the turn isn't counted.
    // wasTold also implies that guild isn't null.
    if (std::exchange(m_isSeen, isSeen) != isSeen && wasTold) ++guild->visionTurns;
    tables.clientVisionData.SetVisible(guild_id(), at, isSeen);
}
void VisionData::OnDestroy(DataTables& tables) {
    tables.clientVisionData.SetVisible(guild_id(), tile, false);
}

void VisionBuildingData::OnModified(DataTables& tables) {
    TileData* const at = tables.tileDataTables[PlaceOf(*this)];
    VisionData* const vision = tables.visionDataTables[KeyOf<VisionKey>(*this)];
    BuildingData* const source = tables.buildingDataTables[KeyOf<BuildingKey>(*this)];
    tile.Join(at ? &at->buildingVisions : nullptr);
    guildVision.Join(vision ? &vision->buildingVisions : nullptr);
    building.Join(source ? &source->visions : nullptr);
}

void VisionCorpsData::OnModified(DataTables& tables) {
    TileData* const at = tables.tileDataTables[PlaceOf(*this)];
    VisionData* const vision = tables.visionDataTables[KeyOf<VisionKey>(*this)];
    CorpsData* const source = tables.corpsDataTables[KeyOf<CorpsKey>(*this)];
    tile.Join(at ? &at->corpsVisions : nullptr);
    guildVision.Join(vision ? &vision->corpsVisions : nullptr);
    corps.Join(source ? &source->visions : nullptr);
}

TileData::TileData(DataTables& tables, TileKey position, int p_tile_id)
    : GridPos(position),
      p_tile_id(p_tile_id),
      p_tile(Rows<GuildWarTile>()[p_tile_id]),
      p_tileType(TypeOf(p_tile)),
      m_tables(tables) {}

int TileData::p_tile_type_id() const { return p_tileType ? p_tileType->id : 0; }
bool TileData::isWater() const { return p_tileType && p_tileType->isWater == 1; }
bool TileData::isInCameraSight() const { return m_tables.cameraData.Contains(GridPos); }

std::vector<TileData*> TileTable::Ring(TileKey center, int range) const {
    std::vector<TileData*> ring;
    ForEachOnRing(center, range, [&](TileKey at) {
        // Places off the map are left out, so a ring at the edge is shorter.
        if (TileData* const tile = (*this)[at]) ring.push_back(tile);
    });
    return ring;
}
std::vector<TileData*> TileTable::Around(TileKey center, int range) const {
    std::vector<TileData*> tiles;
    for (int distance = 1; distance <= range; ++distance) {
        const auto ring = Ring(center, distance);
        tiles.insert(tiles.end(), ring.begin(), ring.end());
    }
    return tiles;
}

void ClientVisionData::SetClientVisionGuildId(std::uint64_t guild_id) {
    if (guild_id == m_guildId) return;
    // Has to change before the loop, because SetVisible ignores any guild but m_guildId.
    m_guildId = guild_id;
    for (TileData* const tile : m_tables.tileDataTables) {
        const VisionData* const vision =
            m_tables.visionDataTables[VisionKey(guild_id, static_cast<std::int16_t>(tile->GridPos.x),
                                                static_cast<std::int16_t>(tile->GridPos.y))];
        // A tile without a vision record for the new guild goes dark here, which clears what the
        // former guild saw.
        SetVisible(guild_id, tile, vision && vision->vision_count() > 0);
    }
}

void ClientVisionData::SetVisible(std::uint64_t guild_id, TileData* tile, bool visible) {
    if (!tile || guild_id != m_guildId || tile->m_isInClientVision == visible) return;
    tile->m_isInClientVision = visible;
    ++m_visibleSeqKey;
    // The colour depends on sight, so it has to be found again as well.
    InvalidateObjectTile(tile);
}

void ClientVisionData::InvalidateObjectTile(TileData* tile) {
    // The flag is true only while the tile isn't queued, so a tile that changes several times
    // before the next update is queued once.
    if (tile && std::exchange(tile->m_isObjectValid, false)) m_invalidObjectTiles.push_back(tile);
}

int ClientVisionData::UpdateObjectTiles() {
    if (m_invalidObjectTiles.empty()) return m_objectSeqKey;
    for (TileData* const tile : std::exchange(m_invalidObjectTiles, {})) {
        tile->m_isObjectValid = true;
        const BuildingData* const building = tile->OnBuild();
        if (!tile->isInClientVision() || (!building && !tile->OnCorps())) {
            tile->m_objectColor.reset();
        } else if (!building) {
            tile->m_objectColor = tile->OnCorps()->GetGuildColors()[0];
            // Ruins keep the colour of their last owner.
        } else if (building->building_hp() > 0 || !tile->m_objectColor) {
            // Reached by a standing building, even if a corps is there too, and by ruins on a tile
            // without a colour, such as one that has just come into sight.
            tile->m_objectColor = building->GetGuildColors()[0];
        }
    }
    return ++m_objectSeqKey;
}

void MinimapMark::Set(DataTables& tables, TileData* tile, std::uint64_t guild_id, bool stands) {
    if (tile == m_tile && guild_id == m_guildId && stands == m_stands) return;
    // An object that moves changes two tiles: the one it left and the one it reached.
    if (tile != m_tile) tables.clientVisionData.InvalidateObjectTile(m_tile);
    tables.clientVisionData.InvalidateObjectTile(tile);
    m_tile = tile;
    m_guildId = guild_id;
    m_stands = stands;
}

}  // namespace GuildWar
