/*
 * Gives map objects their sprites and plays their changes of state in order. BattleMapObjects
 * makes a view for each object that has a template, at the start or when the map reports a new
 * one, and lets the views go on in its late update. Enqueue gathers clips and ShowChanges plays
 * them, so what is seen may lag behind the map object's real state. Changes of owner and size are
 * applied at once.
 */
#include "battle/show/map_object_view.h"

#include "battle/field/battle_map_object.h"
#include "battle/show/held_changes.h"
#include "battle/units/unit_data.h"
#include "core/battle/coordinate_system.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "data/tables/map_objects.h"
#include "data/tables/units.h"
#include "ui/construction.h"
#include "ui/widgets/heroes/unit_material.h"

COMPONENT(MapObjectView)
COMPONENT(BattleMapObjects)

void BattleMapObjects::OnCreated() {
    GeoMan& map = GeoMan::instance();
    for (const auto& mapObject : map.mapObjects()) Show(*mapObject);
    map.OnMapObjectCreated.Add({this, &BattleMapObjects::Show});
}

void BattleMapObjects::Show(BattleMapObject& mapObject) {
    // The number of views made so far serves as the drawing order, so later objects get a higher
    // one.
    if (auto* const view = Util::InstantiateOn<MapObjectView>(
            PrefabsLib::GetMapObjectPrefab(mapObject.mapObjectId()), &object()))
        view->Show(mapObject, static_cast<int>(m_views.size())), m_views.emplace_back(view);
}

void BattleMapObjects::OnLateUpdate() {
    // While changes are held back, no view starts a clip, appears or vanishes; the clips stay
    // queued until then.
    if (HeldChanges::areThere()) return;
    for (const engine::Ref<MapObjectView>& view : m_views)
        if (view) view->ShowChanges();
}

void MapObjectView::Describe(engine::ComponentClass& type) { type.Field("dyes", &MapObjectView::m_dyes); }

void MapObjectView::Show(BattleMapObject& mapObject, int order) {
    m_mapObject = &mapObject;
    // From here on the map object can reach this view through its figure, so m_mapObject is set
    // first.
    mapObject.figure = this;
    const MapObject& row = mapObject.row;
    const engine::Vec2 first = CoordinateSystem::convertGridPosToWorldPos(mapObject.placement.pivotPos);
    // The way from the pivot tile to the middle of the object: 3 columns and 2 rows give one tile
    // along x and half a tile towards negative y. A single tile gives zero.
    const engine::Vec2 toMiddle{static_cast<float>(row.col - 1) * tileSize / 2,
                                static_cast<float>(1 - row.row) * tileSize / 2};
    object().SetPosition(first + toMiddle);
    if (auto* const sprite = object().Get<engine::SpriteRenderer>()) {
        sprite->SetOrder(order);
        if (row.isFloor) sprite->SetSortingLayer("FloorMapObjects");
        if (mapObject.unitData) {  // a building hides units behind it
            const IntVector2 at = mapObject.unitData->gridPos();
            sprite->SetSortingLayer("Character");
            // Tiles are numbered row by row: on a map 20 tiles wide, 3, 2 gives 43. A greater y
            // thus outweighs any x within the map.
            sprite->SetOrder(at.x + at.y * GeoMan::instance().dimension().x);
        }
        // A layer named by the placement wins over those chosen above, so it is set last.
        if (!mapObject.placement.sortingLayer.empty())
            sprite->SetSortingLayer(mapObject.placement.sortingLayer);
    }
    m_animator = object().Get<kit2dSpriteAnimator>();
    if (m_animator) {
        m_animator->SetLibrary(object().Get<kit2dSpriteAnimation>());
        // The object may already be in a later state when its view is made, so the clip is that of
        // its present state. Without one, the animator's default clip plays.
        const MapObjectStatus* const status = mapObject.property.GetStatus(mapObject.currentState());
        if (status && !status->aniType.empty())
            m_animator->Play(status->aniType);
        else
            m_animator->Play();
    }
    if (!row.sprite.empty())
        if (auto* const sprite = object().Get<engine::SpriteRenderer>())
            sprite->SetSprite(
                engine::Textures::Current().LoadFrame("TextureAtlas/MapObjects/Objects", row.sprite));
    if (!row.marker.empty()) {
        m_colorBox = object().CreateChild("UnitColorBox");
        m_colorBox->SetLayer("UnitColorBox");
        auto* const box = m_colorBox->Add<engine::SpriteRenderer>();
        box->SetSortingLayer("Selection");
        box->SetSprite(SpritesLib::GetMapObjectColorBox(mapObject.mapObjectId()));
        OnUnitSizeChanged();
    }
    OnOwnerChanged();
    object().SetActive(false);  // hidden until its changes may be seen
}

// Clips that loop don't count as busy, or an object with a looping clip would keep its next one
// waiting forever.
bool MapObjectView::IsBusy() const {
    return m_animator && m_animator->Playing() && m_animator->CurrentClip() &&
           m_animator->CurrentClip()->wrapMode == kit2dSpriteAnimationClip::WrapMode::Once;
}

void MapObjectView::Enqueue(const MapObjectStatus& status) {
    // Nothing is queued without an animator; ShowChanges relies on this when it plays the first
    // clip unchecked.
    if (m_animator && !status.aniType.empty()) m_clips.push_back(status.aniType);
}
void MapObjectView::OnActiveChanged() {
    if (m_mapObject->isActive()) m_clips.clear();  // clips of its destruction are out of date
}

void MapObjectView::ShowChanges() {
    // An object that is gone stays visible until its clips have been played. With two clips
    // queued, one call starts the first, a later one the second, and the object is hidden once
    // that has ended too.
    const bool isThere = m_mapObject && m_mapObject->isActive();
    if (isThere && !object().IsActiveSelf()) object().SetActive(true);
    if (!object().IsActiveSelf() || IsBusy()) return;
    if (!m_clips.empty()) {
        m_animator->Play(m_clips.front());
        m_clips.pop_front();
    } else if (!isThere) {
        object().SetActive(false);
    }
}

void MapObjectView::OnOwnerChanged() {
    auto* const sprite = object().Get<engine::SpriteRenderer>();
    if (m_mapObject->row.dyeing && sprite && !m_dyes.empty())
        sprite->material =
            UnitMaterialPool::instance().GetMaterial(m_dyes, true, Unit(), m_mapObject->owner());
}

void MapObjectView::OnUnitSizeChanged() {
    if (!m_colorBox) return;
    const MapObject& row = m_mapObject->row;
    // The size of the unit, if there is one, counts before that of the row. A size of 2 by 1 tiles
    // gives a scale of 4 by 2.
    const IntVector2 size =
        m_mapObject->unitData ? m_mapObject->unitData->unitSize() : IntVector2(row.col, row.row);
    m_colorBox->SetLocalScale(size.ToVector() * 2);
}
