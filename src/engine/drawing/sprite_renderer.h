// Shows a frame of an atlas, or a picture, at its object's place.
#pragma once

#include "engine/drawing/renderer.h"
#include "engine/objects/callback.h"

namespace engine {

class SpriteRenderer : public Renderer {
public:
    static void Describe(ComponentClass& type);

    const SpriteFrame& sprite() const { return m_sprite; }
    void SetSprite(SpriteFrame sprite);
    Event<SpriteRenderer&> spriteChanged;

    bool flipX = false, flipY = false;  // mirror the picture around the object's place
    Vec2 offset;
    Vec2 tiledSize;      // when set, the picture is repeated over this area and cut at its edges
    Vec2 stretchedSize;  // when set, the picture fills this area as a whole

    void Draw(Canvas& canvas) override;
    Rect Bounds() const override;

private:
    void DrawPicture(Canvas& canvas, const Texture* texture, const Color& tint, Blend blend,
                     const ShareGrid* shares) const;

    SpriteFrame m_sprite;
};

}  // namespace engine
