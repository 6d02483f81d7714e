// The base of what shows pictures in the scene: sprites, meshes and particles. Renderers share materials and
// may put values of their own over them.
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
    MaterialValues overrides;  // go before the material's values
    Material& OwnMaterial();   // makes a copy of the shared material for this renderer alone

protected:
    // The look of a picture, after dyes, status and colours.
    struct Look {
        const Texture* texture = nullptr;
        Color tint;
        Blend blend = Blend::alpha;
        const Texture* cover = nullptr;  // drawn over the picture when there is a status colour
        Color coverTint;
        const ShareGrid* shares = nullptr;  // set when only a part of the picture is seen
    };
    Look LookOf(const std::shared_ptr<Texture>& own) const;

private:
    const Color* FindColor(Name name) const;
    const std::shared_ptr<Texture>* FindTexture(Name name) const;

    std::shared_ptr<Material> m_ownMaterial;
};

}  // namespace engine
