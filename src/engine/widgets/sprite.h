// Pictures in widgets: parts of atlases, and whole textures.
#pragma once

#include "engine/drawing/texture.h"
#include "engine/widgets/widget.h"

namespace engine {

enum class Flip : std::uint8_t { none, horizontal, vertical, both };
bool ReadField(Object& owner, std::string_view text, Flip& value);

class Sprite : public Widget {
public:
    static void Describe(ComponentClass& type);

    // A frame of an atlas, by its resource path and the frame's name. Without an atlas the name is the path
    // of a whole picture. What is missing shows nothing.
    const std::string& atlas() const { return m_atlas; }
    void SetAtlas(std::string_view path);
    const std::string& sprite() const { return m_sprite; }
    void SetSprite(std::string_view name);
    const SpriteFrame& frame() const;
    void SetFrame(SpriteFrame frame);
    void SetNaturalSize();  // as large as the picture

    // How the frame fills the rectangle. A sliced frame keeps its border's width; one without a border is
    // stretched.
    enum class Drawing : std::uint8_t { sliced, stretched, tiled } drawing = Drawing::sliced;
    Flip flip = Flip::none;
    // The share of the picture that is drawn, beginning at one side.
    float fillAmount = 1;
    enum class FillFrom : std::uint8_t { left, right, bottom, top } fillFrom = FillFrom::left;

    void Draw(Canvas& canvas) override;

private:
    std::string m_atlas, m_sprite;
    mutable SpriteFrame m_frame;
    mutable bool m_isLoaded = true;
};
bool ReadField(Object& owner, std::string_view text, Sprite::Drawing& value);
bool ReadField(Object& owner, std::string_view text, Sprite::FillFrom& value);

class TextureView : public Widget {
public:
    static void Describe(ComponentClass& type);

    const std::string& path() const { return m_path; }
    void SetPath(std::string_view path);
    const std::shared_ptr<Texture>& texture() const;  // none: nothing is shown
    void SetTexture(std::shared_ptr<Texture> texture);
    void SetNaturalSize();

    Rect part{0, 0, 1, 1};  // the part of the texture that is shown, from its lower left corner
    Flip flip = Flip::none;

    void Draw(Canvas& canvas) override;

private:
    std::string m_path;
    mutable std::shared_ptr<Texture> m_texture;
    mutable bool m_isLoaded = true;
};

}  // namespace engine
