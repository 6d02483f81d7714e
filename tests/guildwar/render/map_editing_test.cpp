/*
 * Builds a small land from tile and place components, writes it as XML and reads the text back
 * with GuildWarMapData::Parse, so that the writer and the reader are held to the same format.
 */
#include "guildwar/render/map_editing.h"

#include <gtest/gtest.h>

#include <pugixml.hpp>
#include <sstream>

#include "engine/stage.h"
#include "support/test_application.h"

TEST(GuildWarMapEditing, WritesLandsThatTheClientReads) {
    TestApplication app;
    engine::Object& land = *app.stage().Create("Land");
    std::vector<const GuildWarTileData*> tiles;
    // The tiles are made out of order and their Ids follow x, so (1, 0) gets 15140002. Of the four
    // places in a map of 2 by 2, (0, 0) stays empty, which the reader accepts.
    for (const IntVector2 at : {IntVector2(1, 1), {0, 1}, {1, 0}}) {
        auto& tile = *land.CreateChild("Tile")->Add<GuildWarTileData>();
        tile.GridPos = at;
        tile.Id = 15140001 + at.x;
        tiles.push_back(&tile);
    }
    std::ranges::sort(tiles, [](const auto* a, const auto* b) { return *a < *b; });
    auto& place = *land.CreateChild("Place")->Add<GuildWarBuildPlaceData>();
    place.Id = 15150001;

    pugi::xml_document document;
    pugi::xml_node root = document.append_child("GuildWarMap");
    root.append_child("XCount").text() = 2;
    root.append_child("YCount").text() = 2;
    pugi::xml_node list = root.append_child("Tiles");
    for (const GuildWarTileData* const tile : tiles) tile->ToXML(list);
    place.ToXML(root.append_child("Builds"));
    std::ostringstream text;
    document.save(text);
    const GuildWarMapData map = GuildWarMapData::Parse(text.str());
    ASSERT_EQ(map.Tiles.size(), 3u);
    EXPECT_EQ(map.Tiles[0].GridPos, IntVector2(1, 0)) << "row by row";
    EXPECT_EQ(map.Tiles[0].Id, 15140002);
    EXPECT_EQ(map.BuildPlaceDatas[0].Id, 15150001);
}
