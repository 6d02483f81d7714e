// Marks on the tiles of the battle map: where the selected unit can go, and whom it can reach.
#pragma once

#include "core/enums/battle.h"
#include "core/int_vector2.h"
#include "engine/drawing/drawable.h"

class UnitData;

class TileMarks : public engine::Drawable {
public:
    using TileStatus = EnumData::TileStatus;

    static void Describe(engine::ComponentClass& type) { Drawable::Describe(type); }

    // The tile's status, which tells what a tap there would do.
    TileStatus StatusOf(IntVector2 gridPos) const;
    bool IsMarked(IntVector2 gridPos) const;
    bool IsEnabled(IntVector2 gridPos) const;  // a black tile is marked, but nothing can be done there

    // The unit's own tile is never shown. Marks spread out from where they begin, ring by ring.
    void MarkAsMovable(const UnitData& unit, IntVector2 gridPos, int distance);
    void MarkAsAttackable(const UnitData& unit, IntVector2 gridPos);
    void MarkAsPincerable(IntVector2 gridPos);
    void MarkAsArtificial(IntVector2 gridPos, bool enabled, int distance);
    void MarkAsAvailableToUseItem(IntVector2 gridPos);
    void MarkAsMultiTarget(IntVector2 gridPos, EnumData::MultiTileStatus status, int distance);
    void MarkAsAttackRange(IntVector2 gridPos, bool canAttack);  // a frame without a ground
    // Adds to the tile's mark, if there is any: a frame for what an attack reaches, a light ground for an
    // aura.
    void Surround(IntVector2 gridPos, bool canAttack);
    void Underlay(IntVector2 gridPos);
    // Marks all of the map, each tile in the colour of its ground, and the kind of ground that is looked at.
    void MarkAsGround(IntVector2 gridPos, engine::Color color, bool isFocused);
    void Clear();

    void OnUpdate() override;
    void Draw(engine::Canvas& canvas) override;

private:
    struct Mark {
        IntVector2 gridPos;
        TileStatus status = TileStatus::None;
        engine::SpriteFrame sprite = {};
        bool enabled = true;
        float delay = 0;
        engine::Color color = {};
    };
    Mark& Place(IntVector2 gridPos);
    static void DrawMark(engine::Canvas& canvas, const Mark& mark, engine::Vec2 here);
    void Show(Mark& mark, engine::SpriteFrame sprite, bool enabled = true);

    std::vector<Mark> m_marks, m_frames, m_grounds;
};
