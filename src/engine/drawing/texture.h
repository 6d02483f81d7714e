// Pictures in memory, and parts of them with a name: atlases.
#pragma once

#include <compare>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/math.h"

struct SDL_Renderer;
struct SDL_Texture;

namespace engine {

class Object;
class Recolored;
class Resources;

// A colour as pictures and vertices hold it.
struct Rgba {
    std::uint8_t r = 255, g = 255, b = 255, a = 255;

    Rgba() = default;
    constexpr Rgba(std::uint8_t r, std::uint8_t g, std::uint8_t b, std::uint8_t a = 255)
        : r(r), g(g), b(b), a(a) {}
    Rgba(const Color& color) : r(Byte(color.r)), g(Byte(color.g)), b(Byte(color.b)), a(Byte(color.a)) {}
    friend auto operator<=>(const Rgba&, const Rgba&) = default;
    friend Rgba operator*(const Rgba& a, const Rgba& b) {
        const auto mix = [](int x, int y) { return static_cast<std::uint8_t>((x * y + 127) / 255); };
        return {mix(a.r, b.r), mix(a.g, b.g), mix(a.b, b.b), mix(a.a, b.a)};
    }

private:
    static std::uint8_t Byte(float channel) {
        return channel <= 0 ? 0 : channel >= 1 ? 255 : static_cast<std::uint8_t>(channel * 255 + 0.5f);
    }
};

// Rows of pixels, the top one first.
struct Pixels {
    int width = 0, height = 0;
    std::vector<Rgba> data;

    Pixels() = default;
    Pixels(int width, int height, Rgba fill = {0, 0, 0, 0})
        : width(width), height(height), data(static_cast<std::size_t>(width) * height, fill) {}
    Rgba& At(int x, int y) { return data[static_cast<std::size_t>(y) * width + x]; }
    const Rgba& At(int x, int y) const { return data[static_cast<std::size_t>(y) * width + x]; }

    // The picture in the bytes of a PNG or JPEG file; none when they are no picture.
    static std::shared_ptr<Pixels> Decode(std::string_view file);
    bool SavePng(const std::string& file) const;
};

// A picture that can be drawn. It reaches the graphics card when it is first drawn, so it can also be made
// and measured where nothing is shown.
class Texture {
public:
    explicit Texture(Pixels pixels);
    // A texture that a camera can draw into.
    static std::shared_ptr<Texture> ForDrawing(int width, int height);
    ~Texture();
    Texture(const Texture&) = delete;

    int width() const { return m_width; }
    int height() const { return m_height; }
    Vec2 size() const { return {static_cast<float>(m_width), static_cast<float>(m_height)}; }

    // The texture's pixels, fetched back from the graphics card if need be.
    Pixels Read() const;
    // Replaces the content by a picture of any size: a download, the next picture of a film.
    void Update(Pixels pixels);
    // Replaces the part whose top left corner is at x, y.
    void Update(int x, int y, const Pixels& part);

private:
    friend class Canvas;
    friend class Graphics;
    friend class Recolored;
    friend class Textures;
    Texture() = default;
    const Pixels& Unpacked() const;  // none when they are on the card
    SDL_Texture* Upload(SDL_Renderer* renderer) const;
    void NoteChange() const;

    int m_width = 0, m_height = 0;
    mutable Pixels m_pixels;  // kept until the texture is on the card
    std::string m_path;       // where Textures can unpack the pixels again; empty once they have changed
    mutable SDL_Texture* m_handle = nullptr;
    // Each content that a texture has had on the card has a number of its own among all textures.
    mutable unsigned m_content = 0;
    bool m_isTarget = false;
};

// How far a picture's edges reach in when it is stretched, in its pixels.
struct Border {
    float left = 0, bottom = 0, right = 0, top = 0;
    friend bool operator==(const Border&, const Border&) = default;
};

// A rectangle of a texture: what sprites show. A whole picture is one as well.
struct SpriteFrame {
    std::shared_ptr<Texture> texture;
    Rect part;  // in pixels, from the picture's top left corner downwards
    Border border;
    float pixelsPerUnit = 100;
    // the point of the frame that stands at a sprite's place, from the lower left corner
    Vec2 pivot{0.5f, 0.5f};

    explicit operator bool() const { return texture != nullptr; }
    Vec2 size() const { return part.size(); }
    // A rectangle within the frame (in its pixels, from its top left corner) as texture coordinates.
    Rect Coordinates(const Rect& within) const;
    Rect Coordinates() const { return Coordinates({0, 0, part.width, part.height}); }
};

// Fields of templates: the path of a picture, or "path of an atlas:name".
bool ReadField(Object& owner, std::string_view text, SpriteFrame& value);
bool ReadField(Object& owner, std::string_view text, std::shared_ptr<Texture>& value);

// Named frames of one picture: "UI/Common.atlas" beside "UI/Common.png". Lines of the text file:
//     pixels-per-unit 100                             (both hold for what follows;
//     pivot 0.5 0.5                                    these are the values without them)
//     name x y width height [left bottom right top]   (from the top left; the border when it has one)
class Atlas {
public:
    const SpriteFrame* Find(std::string_view name) const;
    int IndexOf(std::string_view name) const;  // -1 when the atlas has no such frame
    const std::vector<std::pair<std::string, SpriteFrame>>& frames() const { return m_frames; }

private:
    friend class Textures;
    void Read(std::string_view text, const std::shared_ptr<Texture>& texture, std::string_view source);

    std::vector<std::pair<std::string, SpriteFrame>> m_frames;  // in the file's order
    std::unordered_map<std::string_view, int> m_places;
};

// Pictures and atlases by resource path, each read once. A missing one is told once in the log and answers
// none.
class Textures {
public:
    // The endings of picture files, in the order in which they are looked for.
    static constexpr std::initializer_list<std::string_view> endings = {".png", ".jpg", ""};

    explicit Textures(const Resources& resources);
    ~Textures();
    static Textures& Current();  // the textures of the running application

    std::shared_ptr<Texture> Load(std::string_view path);
    // Unpacks pictures beside the frames, for a scene that will ask for them.
    void LoadAhead(const std::vector<std::string>& paths);
    bool IsLoadingAhead() const;
    // Once the scene stands: pixels that it only read, or never showed, give their memory back.
    void ReleaseUnshown();
    // The paths of pictures that take long to unpack, and were needed since LoadAhead was called.
    std::vector<std::string> LargePictures() const;
    std::shared_ptr<const Atlas> LoadAtlas(std::string_view path);
    // "frame_red" of the atlas "UI/Common"; without an atlas, the picture of that path.
    SpriteFrame LoadFrame(std::string_view atlas, std::string_view name);
    Recolored& recolored() { return *m_recolored; }
    // Drops textures that nobody holds any more.
    void ReleaseUnused();
    // Does so, too, whenever many new ones have come: players can look at all heroes without leaving a scene.
    void MakeRoom();
    std::size_t bytes() const;  // memory of all pictures that are kept

private:
    friend class Texture;
    std::shared_ptr<Pixels> Unpack(const std::string& path);

    const Resources& m_resources;
    std::unordered_map<std::string, std::shared_ptr<Texture>> m_textures;
    std::unordered_map<std::string, std::shared_ptr<const Atlas>> m_atlases;
    std::unique_ptr<Recolored> m_recolored;
    struct Ahead;
    std::unique_ptr<Ahead> m_ahead;
    std::size_t m_newBytes = 0;  // of the pictures that were loaded since unused ones were dropped
};

}  // namespace engine
