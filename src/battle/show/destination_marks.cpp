/*
 * Draws blinking marks on the tiles that MapLoader lists as destinations. A change of that list
 * calls OnMarksChanged, which brings the marks in line with it; OnUpdate ages them, and Draw
 * derives the look from the age alone. Remind sets the age of lasting marks back to 0, which makes
 * them blink anew.
 */
#include "battle/show/destination_marks.h"

#include "battle/field/map_loader.h"
#include "core/battle/coordinate_system.h"
#include "core/looks/sprites_lib.h"
#include "engine/application.h"
#include "script/event_scenario.h"

COMPONENT(DestinationMarks)

static constexpr float timeOfAMarksBlink = 1;  // a mark is bright in the first half, and dim in the other
static constexpr int blinks = 3;

void DestinationMarks::OnCreated() {
    s_shown = this;
    MapLoader::instance().OnMarksChanged.Add({this, &DestinationMarks::OnMarksChanged});
}

void DestinationMarks::Remind() {
    if (!s_shown || !EventScenario::instance().importantAreas.remind) return;
    for (Mark& mark : s_shown->m_marks)
        if (mark.stays) mark.time = 0;
}

static bool IsImportant(IntVector2 tile) {
    const auto& areas = EventScenario::instance().importantAreas.tiles;
    return std::ranges::any_of(areas, [&](const auto& area) { return std::ranges::count(area, tile) > 0; });
}

void DestinationMarks::OnMarksChanged() {
    const std::vector<IntVector2>& wanted = MapLoader::instance().destinations;
    // Marks that are still wanted keep their age, so a change elsewhere doesn't make them blink
    // again. Whether a mark stays is settled once, when it is added.
    std::erase_if(m_marks, [&](const Mark& mark) { return std::ranges::count(wanted, mark.gridPos) == 0; });
    for (const IntVector2 tile : wanted)
        if (std::ranges::find(m_marks, tile, &Mark::gridPos) == m_marks.end())
            m_marks.push_back({tile, IsImportant(tile)});
}

void DestinationMarks::OnUpdate() {
    for (Mark& mark : m_marks) mark.time += engine::Application::instance().time().delta;
}

void DestinationMarks::Draw(engine::Canvas& canvas) {
    const engine::SpriteFrame sprite = SpritesLib::sprite_tile_destination();
    for (const Mark& mark : m_marks) {
        const bool isBlinking = mark.time < timeOfAMarksBlink * blinks;
        if (!isBlinking && !mark.stays) continue;
        // At 2.3 seconds a mark is bright, at 2.7 dim. From 3 seconds on it is gone, or dim for
        // good if it stays.
        const bool isBright = isBlinking && std::fmod(mark.time, timeOfAMarksBlink) < timeOfAMarksBlink / 2;
        const engine::Vec2 center =
            CoordinateSystem::convertGridPosToWorldPos(mark.gridPos) - object().position().xy();
        canvas.Quad(sprite, {center.x - tileSize / 2, center.y - tileSize / 2, tileSize, tileSize},
                    isBright ? engine::Color() : engine::Color{0.5f, 0.5f, 0.5f});
    }
}
