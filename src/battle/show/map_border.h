// Frames the battle map with clouds, one board along each edge.
#pragma once

#include "core/int_vector2.h"
#include "engine/objects/object.h"

class MapBorder : public engine::Component {
public:
    static constexpr int cloudOccupiedSize = 6;  // in tiles, on both sides of the map together

    void Setup(IntVector2 mapDimension);
    void GuildWarSetup(float halfWidth, float halfHeight);  // around a land of hexagons

private:
    void PlaceBoards(engine::Vec2 half);
    void SetupCloudBorders(engine::Vec2 total);
    void SetupCloudBorder(std::string_view board, float length);
};
