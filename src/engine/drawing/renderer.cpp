/*
 * Works out how a renderer's picture is to look. Values are searched in the overrides first and
 * then in the shared material. LookOf starts with colour and picture, then applies dyes, a
 * covering and the status in this order, taking the painted sheets from the current Recolored.
 */
#include "engine/drawing/renderer.h"

#include "engine/drawing/recolor.h"

namespace engine {
namespace {

const Name mainTexture = "_MainTex", dyeTexture = "_DyeTex", tintColor = "_Color",
           statusColor = "_StatusColor", redColor = "_RedColor", greenColor = "_GreenColor",
           blueColor = "_BlueColor", coveringTexture = "_RippleTex";

// A status that weighs the channels as an eye does takes all colour away.
constexpr Color greyStatus{0.299f, 0.587f, 0.114f, 1};

}  // namespace

void Renderer::Describe(ComponentClass& type) {
    Drawable::Describe(type);
    type.Field("color", &Renderer::color);
    type.Copied(&Renderer::material);
    type.Copied(&Renderer::overrides);
}

Material& Renderer::OwnMaterial() {
    // A material assigned since the last call differs from the own one and is copied anew.
    // Otherwise the same copy is returned, so earlier changes to it remain.
    if (!m_ownMaterial || material != m_ownMaterial)
        material = m_ownMaterial =
            material ? std::make_shared<Material>(*material) : std::make_shared<Material>();
    return *material;
}

const Color* Renderer::FindColor(Name name) const {
    // An override of another type under this name counts as none, and the material is asked.
    const Color* const own = overrides.FindColor(name);
    return own || !material ? own : material->values.FindColor(name);
}

const std::shared_ptr<Texture>* Renderer::FindTexture(Name name) const {
    const auto* const own = overrides.FindTexture(name);
    return own || !material ? own : material->values.FindTexture(name);
}

Renderer::Look Renderer::LookOf(const std::shared_ptr<Texture>& own) const {
    Look look;
    look.tint = color;
    look.texture = own.get();
    // A renderer without material and overrides needs no searching.
    if (!material && overrides.IsEmpty()) return look;

    if (const Color* const tint = FindColor(tintColor)) look.tint = color * *tint;
    if (material) look.blend = material->blend;
    const auto* const main = own ? &own : FindTexture(mainTexture);
    if (!main || !*main) return look;

    Recolored& recolored = Textures::Current().recolored();
    const std::shared_ptr<Texture>* shown = main;
    if (const auto* const mask = FindTexture(dyeTexture); mask && *mask) {
        const auto dye = [this](Name name) {
            const Color* const color = FindColor(name);
            return color ? Rgba(*color) : Rgba();
        };
        shown = &recolored.Dyed(*main, *mask, dye(redColor), dye(greenColor), dye(blueColor));
    }
    if (const auto* const covering = FindTexture(coveringTexture); covering && *covering)
        look.shares = &recolored.Shares(*covering);
    const Color* const status = FindColor(statusColor);
    // Only this exact colour greys the picture, dyes included. Any other status is laid over it
    // instead.
    if (status && *status == greyStatus) {
        shown = &recolored.Grey(*shown);
    } else if (status && status->a > 0) {
        // Dyeing leaves alpha as it is, so the undyed sheet gives the right outline and one
        // silhouette serves all dyes.
        look.cover = recolored.Silhouette(*main).get();
        // The cover fades with the picture: a status alpha of 0.5 on a tint alpha of 0.5 gives
        // 0.25.
        look.coverTint = {status->r, status->g, status->b, status->a * look.tint.a};
    }
    // A bare pointer, which doesn't keep the texture in memory, so a look is for drawing at once
    // and not for storing.
    look.texture = shown->get();
    return look;
}

}  // namespace engine
