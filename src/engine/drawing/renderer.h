// What shows pictures in the scene: sprites, meshes and particles. They share materials and may each put
// values of their own over them.
#pragma once

#include "engine/drawing/drawable.h"
#include "engine/drawing/material.h"
#include "engine/drawing/recolor.h"

namespace engine {

class Renderer : public Drawable {
public:
    static void Describe(ComponentClass& type);

    Color color;
    std::shared_ptr<Material> material;
    MaterialValues overrides;  // stand before the material's
    Material& OwnMaterial();   // a copy that nobody shares; the shared one has no part in it from now on

protected:
    // What to draw with for a picture, after dyes, status and colours.
    struct Look {
        const Texture* texture = nullptr;
        Color tint;
        Blend blend = Blend::alpha;
        const Texture* cover = nullptr;  // to be drawn over it, when there is a status colour
        Color coverTint;
        const ShareGrid* shares = nullptr;  // when not all of the picture is seen
    };
    Look LookOf(const std::shared_ptr<Texture>& own) const;

private:
    const Color* FindColor(Name name) const;
    const std::shared_ptr<Texture>* FindTexture(Name name) const;

    std::shared_ptr<Material> m_ownMaterial;
};

}  // namespace engine
