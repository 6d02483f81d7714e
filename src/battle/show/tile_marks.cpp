/*
 * Keeps marks for the tiles of the battle map and draws them. One list holds at most one mark for
 * each tile and also answers what can be done there; two more lists hold grounds drawn below it
 * and frames drawn above it, and these may repeat a tile. The marking methods give a mark its
 * sprite through Show, which does nothing while the battle is fast-forwarded. Updates count the
 * delays down, and drawing turns the time since a delay ran out into size and opacity.
 */
#include "battle/show/tile_marks.h"

#include "battle/time_controller.h"
#include "battle/units/unit_data.h"
#include "core/battle/coordinate_system.h"
#include "core/battle/running_battle.h"
#include "core/client_const.h"
#include "core/looks/sprites_lib.h"
#include "engine/application.h"

COMPONENT(TileMarks)

// Marks appear at once when the battle runs fast, or the computer plays.
static float DelayAt(int distance) {
    using namespace ClientConst;
    constexpr float slowEnough = SELECTION_SPREAD_FAST_SPEED_LIMITATION;
    const bool spreads = runningBattle.isUserMode() && TimeController::instance().timeScale() <= slowEnough;
    // A tile at distance 3 waits three intervals, so nearer tiles appear before it.
    return spreads ? static_cast<float>(distance) * SELECTION_SPREAD_INTERVAL_TIME : 0;
}

TileMarks::TileStatus TileMarks::StatusOf(IntVector2 gridPos) const {
    const auto mark = std::ranges::find(m_marks, gridPos, &Mark::gridPos);
    // None has two meanings: the tile has no mark, or its mark came from a method that sets no
    // status, such as MarkAsAttackRange. IsMarked tells them apart.
    return mark == m_marks.end() ? TileStatus::None : mark->status;
}

bool TileMarks::IsMarked(IntVector2 gridPos) const {
    return std::ranges::find(m_marks, gridPos, &Mark::gridPos) != m_marks.end();
}

bool TileMarks::IsEnabled(IntVector2 gridPos) const {
    const auto mark = std::ranges::find(m_marks, gridPos, &Mark::gridPos);
    return mark != m_marks.end() && mark->enabled;
}

TileMarks::Mark& TileMarks::Place(IntVector2 gridPos) {
    const auto mark = std::ranges::find(m_marks, gridPos, &Mark::gridPos);
    // The reference holds until m_marks next grows or is cleared, so callers finish with one mark
    // before they place another. A tile marked again keeps the fields that its caller doesn't set.
    return mark == m_marks.end() ? m_marks.emplace_back(gridPos) : *mark;
}

// Marks stay hidden while the battle hurries: nobody chooses anything then.
void TileMarks::Show(Mark& mark, engine::SpriteFrame sprite, bool enabled) {
    // A status that the caller has set stays, so StatusOf still answers; a new mark is left
    // without a sprite, and DrawMark skips it.
    if (runningBattle.fastforward()) return;
    mark.sprite = std::move(sprite);
    mark.enabled = enabled;
}

void TileMarks::MarkAsMovable(const UnitData& unit, IntVector2 gridPos, int distance) {
    Mark& mark = Place(gridPos);
    mark.status = TileStatus::AvailableToMove;
    mark.delay = DelayAt(distance);
    // Returning this late leaves the unit's own tile with its status.
    if (gridPos == unit.gridPos()) return;
    const auto& described = runningBattle.controllingUnit;
    // In ordered turns the controlled unit decides, not the one passed in, and without a
    // controlled unit the answer is no. When all sides are controlled, the unit must belong to the
    // side whose turn it is; otherwise it must be the player's own.
    const bool isOurs = runningBattle.isOrderedUnitTurn  ? described && described->isItsTurn
                        : runningBattle.isAllControlMode ? unit.unitSide() == runningBattle.currentTurnOwner
                                                         : unit.unitSide() == Zorvik::UnitSide::OWN;
    Show(mark, isOurs ? SpritesLib::m_sprite_selection_b() : SpritesLib::m_sprite_selection_g());
}
void TileMarks::MarkAsAttackable(const UnitData& unit, IntVector2 gridPos) {
    Mark& mark = Place(gridPos);
    mark.status = TileStatus::AvailableToAttack;
    if (gridPos != unit.gridPos()) Show(mark, SpritesLib::m_sprite_target_focusing_enemy());
}
void TileMarks::MarkAsPincerable(IntVector2 gridPos) {
    Mark& mark = Place(gridPos);
    mark.status = TileStatus::AvailableToPincer;
    Show(mark, SpritesLib::m_sprite_target_focusing_enemy_both());
}
void TileMarks::MarkAsArtificial(IntVector2 gridPos, bool enabled, int distance) {
    Mark& mark = Place(gridPos);
    mark.delay = DelayAt(distance);
    mark.status = TileStatus::AvailableToUseArtificaial;
    Show(mark, SpritesLib::m_sprite_selection_r(), enabled);
}
void TileMarks::MarkAsAvailableToUseItem(IntVector2 gridPos) {
    Mark& mark = Place(gridPos);
    mark.status = TileStatus::AvailableToUseItem;
    Show(mark, SpritesLib::m_sprite_selection_r());
}
void TileMarks::MarkAsMultiTarget(IntVector2 gridPos, EnumData::MultiTileStatus status, int distance) {
    using enum EnumData::MultiTileStatus;
    // The status isn't touched: a tile that could be moved to stays so under the new sprite, and a
    // new mark has None.
    Mark& mark = Place(gridPos);
    mark.delay = DelayAt(distance);
    Show(mark, status == Center  ? SpritesLib::m_sprite_selection_y2()
               : status == Enemy ? SpritesLib::m_sprite_selection_y_enemy()
                                 : SpritesLib::m_sprite_selection_y());
}
void TileMarks::MarkAsAttackRange(IntVector2 gridPos, bool canAttack) {
    Show(Place(gridPos), SpritesLib::m_sprite_frame_range(), canAttack);
}

void TileMarks::Surround(IntVector2 gridPos, bool canAttack) {
    // Goes into a list of its own, so the tile's mark keeps its sprite, and IsMarked doesn't see
    // the frame.
    Show(m_frames.emplace_back(gridPos), SpritesLib::m_sprite_frame_range(), canAttack);
}
void TileMarks::Underlay(IntVector2 gridPos) {
    Show(m_grounds.emplace_back(gridPos), SpritesLib::m_sprite_selection_y());
}
void TileMarks::MarkAsGround(IntVector2 gridPos, engine::Color color, bool isFocused) {
    Mark& mark = m_grounds.emplace_back(gridPos);
    mark.color = isFocused ? engine::Color{1, 1, 1, 0.6f} : color;
    Show(mark, isFocused ? SpritesLib::m_sprite_selection_y2() : SpritesLib::m_sprite_selection_w());
}
void TileMarks::Clear() {
    for (std::vector<Mark>* const marks : {&m_marks, &m_frames, &m_grounds}) marks->clear();
}

void TileMarks::OnUpdate() {
    // Delays run on below zero, and DrawMark reads the negative part as the time since the mark
    // appeared.
    const float delta = engine::Application::instance().time().delta;
    for (std::vector<Mark>* const marks : {&m_marks, &m_frames, &m_grounds})
        for (Mark& mark : *marks) mark.delay -= delta;
}

void TileMarks::DrawMark(engine::Canvas& canvas, const Mark& mark, engine::Vec2 here) {
    constexpr float appearsIn = 0.12f;  // in seconds
    if (!mark.sprite || mark.delay > 0) return;
    // At a delay of -0.06 the share is 0.5, so the mark is 0.8 of a tile wide and has half its
    // colour's opacity; from -0.12 on it is full.
    const float share = std::min(-mark.delay / appearsIn, 1.0f), size = tileSize * (0.6f + 0.4f * share);
    const engine::Vec2 center = CoordinateSystem::convertGridPosToWorldPos(mark.gridPos) - here;
    const engine::Color color = mark.enabled ? mark.color : engine::Color{0, 0, 0};
    canvas.Quad(mark.sprite, {center.x - size / 2, center.y - size / 2, size, size},
                color.WithAlpha(share * color.a));
}
void TileMarks::Draw(engine::Canvas& canvas) {
    const engine::Vec2 here = object().position().xy();
    for (const std::vector<Mark>* const marks : {&m_grounds, &m_marks, &m_frames})
        for (const Mark& mark : *marks) DrawMark(canvas, mark, here);
}
