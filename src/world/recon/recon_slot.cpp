#include "world/recon/recon_slot.h"

#include "core/coordinate_system.h"
#include "core/format.h"
#include "core/prefabs_lib.h"
#include "core/sprites_lib.h"
#include "engine/sprite_renderer.h"
#include "engine/text_mesh.h"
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
    constexpr float tile = 0.92f;
    if (auto* const ground = object().Get<engine::SpriteRenderer>()) {
        ground->SetSprite(TileOf(side));
        if (const engine::SpriteFrame& frame = ground->sprite())
            object().SetLocalScale(
                {tile * frame.pixelsPerUnit / frame.size().x, tile * frame.pixelsPerUnit / frame.size().y});
    }
    auto* const label = object().GetInChildren<engine::TextMesh>(true);
    if (!label) return;
    label->object().SetActive(side == UnitSide::OWN);
    label->SetText(Format("{0}", number));
}
