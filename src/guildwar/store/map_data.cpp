/*
 * Reads a guild war's land from XML and converts between tile positions and points in the scene.
 * Load fetches the text and leaves the parsing to Parse, which checks the size before ReadEntries
 * uses it for its bounds and its table of taken places. Every broken rule goes through Fail as an
 * exception, and Load turns that into a log line and no map. The conversions need only the counts
 * of columns and rows; odd rows lie half a tile to the right.
 */
#include "guildwar/store/map_data.h"

#include <pugixml.hpp>

#include "core/resource_manager.h"
#include "core/texts/format.h"
#include "engine/log.h"

namespace {

constexpr int largest = 1000;  // columns and rows

[[noreturn]] void Fail(const std::string& what) { throw std::runtime_error("no guild war map: " + what); }

// Reads tiles and build places alike: the id is the entry's first child, whatever its name, so it
// must come before Position. The size must already be checked.
std::vector<GuildWarMapData::Entry> ReadEntries(const pugi::xml_node& list, IntVector2 size) {
    std::vector<GuildWarMapData::Entry> entries;
    std::vector<bool> isTaken(static_cast<std::size_t>(size.x * size.y));
    for (const pugi::xml_node entry : list) {
        const pugi::xml_node position = entry.child("Position");
        // A missing coordinate becomes -1 and so fails as off the map, instead of passing as
        // column or row 0.
        const IntVector2 at(position.child("X").text().as_int(-1), position.child("Y").text().as_int(-1));
        if (at.x < 0 || at.y < 0 || at.x >= size.x || at.y >= size.y) Fail("off the map: " + at.ToString());
        const auto index = static_cast<std::size_t>(at.x + at.y * size.x);
        if (isTaken[index]) Fail("two at one place: " + at.ToString());
        isTaken[index] = true;
        entries.push_back({at, entry.first_child().text().as_int()});
    }
    return entries;
}

}  // namespace

GuildWarMapData GuildWarMapData::Parse(std::string_view xml) {
    pugi::xml_document document;
    if (const auto result = document.load_buffer(xml.data(), xml.size()); !result) Fail(result.description());
    const pugi::xml_node root = document.child("GuildWarMap");
    GuildWarMapData map;
    map.XCount = root.child("XCount").text().as_int();
    map.YCount = root.child("YCount").text().as_int();
    // A missing count reads as 0 and fails here. The upper bound keeps the table of taken places
    // at 1,000,000 entries or fewer.
    if (map.XCount < 1 || map.YCount < 1 || map.XCount > largest || map.YCount > largest) Fail("its size");
    map.Tiles = ReadEntries(root.child("Tiles"), {map.XCount, map.YCount});
    map.BuildPlaceDatas = ReadEntries(root.child("Builds"), {map.XCount, map.YCount});
    return map;
}

std::optional<GuildWarMapData> GuildWarMapData::Load(std::string_view mapName) {
    const auto xml =
        ResourceManager::instance().LoadResource<std::string>(Format("GuildWarMap/{0}.asset", mapName));
    if (!xml) return std::nullopt;
    try {
        return Parse(*xml);
    } catch (const std::runtime_error& error) {
        engine::LogError(Format("{0}: {1}", mapName, error.what()));
        return std::nullopt;
    }
}

// With 20 columns and 20 rows, tile (0, 0) has its middle at (-8.3, -7.2) and tile (0, 1) at
// (-7.885, -6.48).
engine::Vec2 GuildWarMapInfo::GetHexTileWorldPosition(IntVector2 tile) const {
    const float shift = tile.y & 1 ? tileWidth / 2 : 0;
    return {static_cast<float>(tile.x) * tileWidth - FaceWidth() / 2 + shift,
            static_cast<float>(tile.y) * rowHeight - FaceHeight() / 2};
}

// The extra half column makes room for the shifted odd rows. Rows overlap by 0.24, so only one of
// them counts with its full height: 20 rows cover 0.72 * 19 + 0.96 = 14.64.
engine::Rect GuildWarMapInfo::GetHexTileWorldPositionRange() const {
    return {-FaceWidth() / 2 - tileWidth / 2, -FaceHeight() / 2 - tileHeight / 2,
            tileWidth * (static_cast<float>(TileXCount) + 0.5f),
            rowHeight * static_cast<float>(TileYCount - 1) + tileHeight};
}

IntVector2 GuildWarMapInfo::GetHexTilePosByWorldPosition(engine::Vec2 point) const {
    constexpr float slope = 0.5783132f, corner = 0.24f;
    // Measured from the lower left corner of the box around tile (0, 0).
    const float x = point.x + FaceWidth() / 2 + tileWidth / 2,
                y = point.y + FaceHeight() / 2 + tileHeight / 2;
    int row = TruncToInt(y / rowHeight);
    const bool isOdd = row % 2 == 1;
    const float shift = isOdd ? tileWidth / 2 : 0;
    int column = TruncToInt((x - shift) / tileWidth);
    // Below the slanted edges lie the tiles of the row beneath.
    const float height = y - static_cast<float>(row) * rowHeight;
    // Rises from 0 at the cell's left side to 0.48 at its right, so it meets the corner height of
    // 0.24 in the middle.
    const float edge = (x - static_cast<float>(column) * tileWidth - shift) * slope;
    // The column changes only on the side where the row beneath is shifted away. For x = 0.93 and
    // y = 1.49 the first guess is column 1, row 2; the height 0.05 is less than 0.24 - 0.058, so
    // the tile is (0, 1).
    if (height < corner - edge) {
        --row;
        if (!isOdd) --column;
    } else if (height < edge - corner) {
        --row;
        if (isOdd) ++column;
    }
    return {column, row};
}
