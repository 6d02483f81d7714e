// Orders about the files of maps, as developers type them. A changed file is read by the next battle, story
// or war. scripts/make-maps writes the sample's battle maps and lands anew: what shall stay is told there,
// too.
//
// In a battle, about its map:
//     Tile=3,4,4200003,2      changes a tile, and closes its sides (EnumData::NoPass)
//     MapObject=3,4,4300001   adds an object; without an id it takes the lowest one away
//     MapSize=30,20,4200003   adds tiles of this kind at all sides, or takes some away; the middle stays
//     Tiles                   tells how many tiles of each kind there are
//     Levels                  tells how strong the sides are: the mean level of their middle half
// Anywhere:
//     StoryTile=4100001,3,4   closes a place before a story's background (EventMaps) to people, or opens it
// In a guild war:
//     LandTile=15140002       shows the land's grid, and taps make tiles of this kind; without an id they end
#pragma once

#include <string>
#include <string_view>

// Returns what has been done or found. Empty for other orders, and for what the map doesn't have.
std::string RunMapOrder(std::string_view typed);
