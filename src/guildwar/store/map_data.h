// The land of a guild war ("GuildWarMap/GuildWar_1.asset"), and where its hexagons lie in the scene:
//
//     <GuildWarMap><XCount>20</XCount><YCount>20</YCount>
//     <Tiles><Tile><TileId>15000001</TileId><Position><X>0</X><Y>0</Y></Position></Tile>…</Tiles>
//     <Builds><Build><Id>15010001</Id><Position><X>4</X><Y>7</Y></Position></Build>…</Builds></GuildWarMap>
#pragma once

#include <optional>
#include <vector>

#include "core/int_vector2.h"

struct GuildWarMapData {
    struct Entry {
        IntVector2 GridPos;
        int Id = 0;
    };

    int XCount = 0, YCount = 0;
    std::vector<Entry> Tiles;            // GuildWarTiles ids
    std::vector<Entry> BuildPlaceDatas;  // GuildWarPlaces ids

    // None without such a map. One that can't be read is logged.
    static std::optional<GuildWarMapData> Load(std::string_view mapName);
    // Throws std::runtime_error for a text that isn't a map.
    static GuildWarMapData Parse(std::string_view xml);
};

// Where tiles lie in the scene, whose origin is the middle of the land.
class GuildWarMapInfo {
public:
    static constexpr float tileWidth = 0.83f, tileHeight = 0.96f, rowHeight = 0.72f;
    // The corners of a hexagon, from its middle: clockwise from the top.
    static constexpr engine::Vec2 corners[] = {{0, 0.48f},  {0.415f, 0.24f},   {0.415f, -0.24f},
                                               {0, -0.48f}, {-0.415f, -0.24f}, {-0.415f, 0.24f}};

    GuildWarMapInfo() = default;
    GuildWarMapInfo(int columns, int rows) : TileXCount(columns), TileYCount(rows) {}

    float FaceWidth() const { return static_cast<float>(TileXCount) * tileWidth; }
    float FaceHeight() const { return static_cast<float>(TileYCount) * rowHeight; }
    // The size of the land's pictures, at whose edge the clouds begin.
    engine::Vec2 Size() const { return {FaceWidth() + tileWidth, FaceHeight() + tileHeight}; }
    engine::Vec2 GetHexTileWorldPosition(IntVector2 tile) const;
    // All that the land's hexagons cover.
    engine::Rect GetHexTileWorldPositionRange() const;
    // Also gives positions off the map.
    IntVector2 GetHexTilePosByWorldPosition(engine::Vec2 point) const;

    int TileXCount = 0, TileYCount = 0;
};
