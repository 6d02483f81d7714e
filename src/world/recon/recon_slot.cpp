/*
 * Draws one place on the recon map as a tile with an optional number. Create sets the prefab on
 * its grid cell, and Show stores the side, from which the normal tile is restored after target
 * focusing. Sprites go through ShowTile, which brings different sizes to the same extent; only
 * HideTile bypasses it.
 */
#include "world/recon/recon_slot.h"

#include "core/battle/coordinate_system.h"
#include "core/looks/color_util.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/texts/format.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/drawing/text_mesh.h"
#include "engine/objects/tween.h"
#include "ui/construction.h"

COMPONENT(ReconSlot)

using Zorvik::UnitSide;

static engine::SpriteFrame TileOf(UnitSide side) {
    if (side == UnitSide::OWN) return SpritesLib::m_sprite_selection_r();
    return side == UnitSide::ALLY ? SpritesLib::m_sprite_selection_y() : SpritesLib::m_sprite_selection_b();
}

ReconSlot* ReconSlot::Create(engine::Object& parent, UnitSide side, int number, IntVector2 gridPos) {
    auto* const slot = Util::InstantiateOn<ReconSlot>(PrefabsLib::GetPrefab("Prefabs/ReconSlot"), &parent,
                                                      {.preserveLocalScale = true});
    if (!slot) return nullptr;
    slot->object().SetPosition(engine::Vec3(CoordinateSystem::convertGridPosToWorldPos(gridPos)));
    slot->Show(side, number);
    return slot;
}

void ReconSlot::Show(UnitSide side, int number) {
    m_side = side;
    ShowTile(TileOf(side));
    // Only the player's places are numbered; 0 makes ShowNumber hide the label.
    ShowNumber(side == UnitSide::OWN ? number : 0);
}
void ReconSlot::ShowNumber(int number, engine::Color tint) {
    auto* const label = object().GetInChildren<engine::TextMesh>(true);
    if (!label) return;
    label->object().SetActive(number > 0);
    label->SetText(Format("{0}", number));
    label->tint = tint;
}
void ReconSlot::SetDim() {
    ShowTile(SpritesLib::m_sprite_selection_w());
    if (auto* const ground = object().Get<engine::SpriteRenderer>())
        ground->color = Util::ToColor(engine::Rgba(85, 85, 85));
}
void ReconSlot::HideTile() {
    // The empty frame is set directly, because ShowTile ignores empty frames.
    if (auto* const ground = object().Get<engine::SpriteRenderer>()) ground->SetSprite({});
}
void ReconSlot::Twinkle() {
    constexpr float palest = 0.3f, seconds = 0.94f;
    engine::Tween::AlphaTo(object(), palest, {.time = seconds, .loopType = engine::LoopType::pingPong});
}
void ReconSlot::ShowTile(const engine::SpriteFrame& frame) {
    constexpr float tile = 0.92f;
    auto* const ground = object().Get<engine::SpriteRenderer>();
    if (!ground || !frame) return;
    ground->SetSprite(frame);
    // A frame 200 pixels wide at 100 pixels per unit gets the scale 0.46, and its 2 units shrink
    // to 0.92.
    object().SetLocalScale(
        {tile * frame.pixelsPerUnit / frame.size().x, tile * frame.pixelsPerUnit / frame.size().y});
}

void ReconSlot::SetTargetFocusing(bool isFocus) {
    // Repeating the current setting must not restart the animation.
    if (isFocus == m_focus.IsRunning()) return;
    m_focus.Stop();
    if (isFocus && object().IsActive())
        m_focus = StartRoutine(ChangeTargetFocus());
    else
        ShowTile(TileOf(m_side));
}
engine::Routine ReconSlot::ChangeTargetFocus() {
    // The first index without a sprite wraps to 0, so three frames run 0, 1, 2, 0 until the
    // routine is stopped.
    for (int index = 0;; ++index) {
        if (!SpritesLib::m_sprite_target_focusing(index)) index = 0;
        ShowTile(SpritesLib::m_sprite_target_focusing(index));
        co_await engine::Seconds(0.15f);
    }
}
