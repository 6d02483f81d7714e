#include "battle/show/map_border.h"

#include "core/battle/coordinate_system.h"
#include "core/scene_util.h"
#include "engine/drawing/particle_system.h"
#include "engine/drawing/sprite_renderer.h"

COMPONENT(MapBorder)

void MapBorder::Setup(IntVector2 mapDimension) {
    // The map's middle lies half a tile from the scene's, which is the middle of a tile.
    object().SetPosition({-tileSize / 2, -tileSize / 2, object().position().z});
    PlaceBoards(mapDimension.ToVector() * (tileSize / 2));
    SetupCloudBorders((mapDimension + cloudOccupiedSize).ToVector() * tileSize);
}

void MapBorder::SetupCloudBorders(engine::Vec2 total) {
    for (const std::string_view board : {"NorthBoard", "SouthBoard"}) SetupCloudBorder(board, total.x);
    for (const std::string_view board : {"EastBoard", "WestBoard"}) SetupCloudBorder(board, total.y);
}

void MapBorder::GuildWarSetup(float halfWidth, float halfHeight) {
    PlaceBoards({halfWidth, halfHeight});
    SetupCloudBorders(
        {halfWidth * 2 + cloudOccupiedSize * tileSize, halfHeight * 2 + cloudOccupiedSize * tileSize});
}

void MapBorder::PlaceBoards(engine::Vec2 half) {
    const std::pair<std::string_view, engine::Vec3> places[] = {{"NorthBoard", {0, half.y, 1}},
                                                                {"EastBoard", {half.x, 0, 1}},
                                                                {"WestBoard", {-half.x, 0, 1}},
                                                                {"SouthBoard", {0, -half.y, 1}}};
    for (const auto& [name, place] : places)
        if (engine::Object* const board = object().Find(name)) board->SetLocalPosition(place);
}

void MapBorder::SetupCloudBorder(std::string_view name, float length) {
    engine::Object* const board = object().Find(name);
    if (!board) return;
    constexpr float depth = cloudOccupiedSize * tileSize;
    board->SetActive(true);
    if (auto* const wall = Util::GetSpecificComponent<engine::SpriteRenderer>(board, "Wall")) {
        constexpr float more = 4;  // wide screens see further beyond small maps than the clouds drift
        wall->stretchedSize = {length + more, depth + more};
        wall->offset = {0, (depth + more) / 2};
    }
    if (auto* const gradation = Util::GetSpecificComponent<engine::SpriteRenderer>(board, "Gradation")) {
        // how far the fog reaches into the map: the ground of the last row is still seen
        constexpr float reach = tileSize / 2;
        gradation->stretchedSize = {length, reach};
        gradation->offset = {0, -reach / 2};
    }
    if (auto* const cloud = Util::GetSpecificComponent<engine::ParticleSystem>(board, "Cloud")) {
        cloud->object().SetLocalPosition({-length / 2, 1.36f});
        cloud->startLifetimeMultiplier = length;  // clouds drift from one end to the other
        cloud->Play();
        cloud->Prewarm(length);
    }
}
