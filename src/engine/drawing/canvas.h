// A canvas on which drawables draw. Places are told in the axes of the object that is being drawn, y up; the
// canvas brings them to the screen and hands neighbouring draws of one texture to the graphics card together.
#pragma once

#include <span>
#include <vector>

#include "engine/drawing/texture.h"
#include "engine/math.h"

namespace engine {

enum class Blend : std::uint8_t { alpha, additive };

struct Vertex {
    Vec2 place;
    Rgba color;
    Vec2 texture;  // from 0 to 1, from the picture's top left corner; pictures don't repeat
};

// All that a picture shows, in its order.
struct Drawing {
    struct Area {
        int x, y, width, height;  // pixels, downwards
        friend bool operator==(const Area&, const Area&) = default;
    };
    // Neighbouring draws that have their texture, blend and clip in common.
    struct Batch {
        SDL_Texture* texture;
        unsigned content;  // Texture::m_content, as it was drawn
        Blend blend;
        Area clip;
        std::size_t verticesEnd, indicesEnd;  // indices count from the batch's first vertex
        friend bool operator==(const Batch&, const Batch&) = default;
    };
    std::vector<Vertex> vertices;
    std::vector<int> indices;  // three for each triangle
    std::vector<Batch> batches;

    // The parts of the whole area in which this drawing looks different from another one: a few, as each of
    // them is drawn on its own.
    std::vector<Area> DifferencesFrom(const Drawing& other, const Area& whole) const;
};

class Canvas {
public:
    // A rectangle of the texture, given in texture coordinates; no texture gives the plain colour.
    void Quad(const Texture* texture, const Rect& place, const Rect& coordinates, const Color& color = {},
              Blend blend = Blend::alpha);
    void Quad(const SpriteFrame& frame, const Rect& place, const Color& color = {},
              Blend blend = Blend::alpha) {
        Quad(frame.texture.get(), place, frame.Coordinates(), color, blend);
    }
    void Fill(const Rect& place, const Color& color) { Quad(nullptr, place, {}, color); }
    // Each quad has four vertices, in the order around it; their colours are multiplied by the tint.
    void Quads(const Texture* texture, std::span<const Vertex> vertices, const Color& tint = {},
               Blend blend = Blend::alpha, Vec2 shift = {});
    void Triangles(const Texture* texture, std::span<const Vertex> vertices, std::span<const int> indices,
                   const Color& tint = {}, Blend blend = Blend::alpha);

    // Nothing outside of the rectangle is drawn until the matching PopClip. Clips are combined; a turned one
    // clips to the upright rectangle around it.
    void PushClip(const Rect& area);
    void PopClip();

    // What can be seen, in the axes of the drawn object.
    Rect Seen() const;

    // For sharp pictures: the pixels that one unit of the object covers, and the nearest place on a whole
    // pixel.
    float pixelsPerUnit() const { return m_toScreen.yAxis.Length(); }
    Vec2 SnapToPixel(Vec2 place) const;

private:
    friend class Graphics;
    using Area = Drawing::Area;

    // whether any part of the area is seen; an empty area always counts as seen
    bool IsSeen(const Rect& area) const;
    void SetState(const Texture* texture, Blend blend);
    void AddQuadIndices(int offset);
    void AddVertices(std::span<const Vertex> vertices, const Color& tint, Vec2 shift);
    void Begin();
    void Flush();
    void Submit(const Area& part) const;  // gives that part of the drawing to the graphics card

    SDL_Renderer* m_renderer = nullptr;
    Placement m_toScreen;       // from the axes of the drawn object to the target's pixels
    std::vector<Area> m_clips;  // the first is the camera's viewport
    Drawing m_drawing;
    std::size_t m_firstVertex = 0;  // of the batch that is being drawn
    const Texture* m_texture = nullptr;
    Blend m_blend = Blend::alpha;
    Area m_clip{};
};

}  // namespace engine
