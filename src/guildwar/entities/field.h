// The land of a guild war: its tiles, what lies on them, and who sees them.
#pragma once

#include <optional>

#include "engine/math.h"
#include "guildwar/store/data_table.h"
#include "guildwar/store/hex.h"

struct GuildWarTile;
struct GuildWarTileType;
struct GuildWarTileEffect;

namespace GuildWar {

class TileData;

class TileEffectData : public Entity<TileEffectData, TileEffect, TileEffectKey> {
public:
    void OnModified(DataTables& tables);

    Belongs<TileEffectData, TileData> tile{*this};
    const GuildWarTileEffect* p_tileEffect = nullptr;
};

// A record that a guild sees a tile, and through how many buildings and corps.
class VisionData : public Entity<VisionData, Vision, VisionKey> {
public:
    void OnModified(DataTables& tables);
    void OnDestroy(DataTables& tables);

    Belongs<VisionData, TileData> tile{*this};
    Belongs<VisionData, class GuildData> ownerGuild{*this};
    ListRef<class VisionBuildingData, VisionData> buildingVisions{*this};
    ListRef<class VisionCorpsData, VisionData> corpsVisions{*this};

private:
    bool m_isSeen = false;
};

class VisionBuildingData : public Entity<VisionBuildingData, VisionBuilding, VisionBuildingKey> {
public:
    void OnModified(DataTables& tables);

    Belongs<VisionBuildingData, TileData> tile{*this};
    Belongs<VisionBuildingData, VisionData> guildVision{*this};
    Belongs<VisionBuildingData, class BuildingData> building{*this};
};

class VisionCorpsData : public Entity<VisionCorpsData, VisionCorps, VisionCorpsKey> {
public:
    void OnModified(DataTables& tables);

    Belongs<VisionCorpsData, TileData> tile{*this};
    Belongs<VisionCorpsData, VisionData> guildVision{*this};
    Belongs<VisionCorpsData, class CorpsData> corps{*this};
};

class TileData : public Linked {
public:
    TileData(DataTables& tables, TileKey position, int p_tile_id);

    const TileKey GridPos;
    const int p_tile_id;
    const GuildWarTile* const p_tile;  // none when the tables lack the tile
    const GuildWarTileType* const p_tileType;
    int p_tile_type_id() const;  // 0 when the tile has no type
    bool isWater() const;

    ListRef<BuildingData, TileData> buildings{*this};
    ListRef<CorpsData, TileData> corps{*this};
    ListRef<TileEffectData, TileData> tileEffects{*this};
    ListRef<VisionData, TileData> guildVisions{*this};
    ListRef<VisionBuildingData, TileData> buildingVisions{*this};
    ListRef<VisionCorpsData, TileData> corpsVisions{*this};
    BuildingData* OnBuild() const { return buildings.first(); }
    CorpsData* OnCorps() const { return corps.first(); }

    // Whether the tile is in sight of the guild whose view the client shows.
    bool isInClientVision() const { return m_isInClientVision; }
    bool isInCameraSight() const;
    bool isInSight() const { return isInClientVision() && isInCameraSight(); }
    // The colour of the building or corps that the minimap shows on the tile.
    const std::optional<engine::Color>& objectColor() const { return m_objectColor; }

    // Used by the search for ways: the cost of coming to the tile, and the tile before it.
    int moveCost = -1;
    TileKey moveBeforePath{-1, -1};

private:
    friend class ClientVisionData;
    DataTables& m_tables;
    bool m_isInClientVision = false, m_isObjectValid = true;
    std::optional<engine::Color> m_objectColor;
};

// Every tile of the land, for as long as its world is followed.
class TileTable {
public:
    TileData* operator[](TileKey at) const {
        if (at.x < 0 || at.y < 0 || at.x >= mapSizeX || at.y >= mapSizeY) return nullptr;
        return m_places[static_cast<std::size_t>(at.x + at.y * mapSizeX)].get();
    }
    // The tiles at that distance, clockwise from the upper left.
    std::vector<TileData*> Ring(TileKey center, int range) const;
    // The tiles within that distance, ring by ring, without the centre.
    std::vector<TileData*> Around(TileKey center, int range) const;

    auto begin() const { return m_all.begin(); }
    auto end() const { return m_all.end(); }
    int size() const { return static_cast<int>(m_all.size()); }

    int mapSizeX = 0, mapSizeY = 0;

private:
    friend DataTables;
    std::vector<std::unique_ptr<TileData>> m_places;  // column + row x columns
    std::vector<TileData*> m_all;
};

// The tiles that the camera shows, around `pos_x` and `pos_y`.
struct CameraData {
    int pos_x = -1, pos_y = -1, half_width = 0, half_height = 0;

    void SetCamera(int posX, int posY, int halfWidth, int halfHeight) {
        *this = {posX, posY, halfWidth, halfHeight};
    }
    bool Contains(TileKey at) const {
        return std::abs(at.x - pos_x) <= half_width && std::abs(at.y - pos_y) <= half_height;
    }
};

// The land as one guild sees it. Both numbers grow when the minimap has to be drawn anew.
class ClientVisionData {
public:
    explicit ClientVisionData(DataTables& tables) : m_tables(tables) {}

    std::uint64_t guildId() const { return m_guildId; }
    void SetClientVisionGuildId(std::uint64_t guild_id);
    int visibleSeqKey() const { return m_visibleSeqKey; }

    // Notes that what stands on the tile has changed. Does nothing without a tile.
    void InvalidateObjectTile(TileData* tile);
    // Finds the colours of the tiles whose objects have changed.
    int UpdateObjectTiles();

    void SetVisible(std::uint64_t guild_id, TileData* tile, bool visible);

private:
    DataTables& m_tables;
    std::uint64_t m_guildId = 0;
    int m_visibleSeqKey = 0, m_objectSeqKey = 0;
    std::vector<TileData*> m_invalidObjectTiles;
};

// The tile and the guild under which the minimap has drawn a building or corps.
class MinimapMark {
public:
    void Set(DataTables& tables, TileData* tile, std::uint64_t guild_id, bool stands = true);

private:
    TileData* m_tile = nullptr;
    std::uint64_t m_guildId = 0;
    bool m_stands = false;
};

}  // namespace GuildWar
