// Letters: how wide they are and what they look like. Texts ask for them through TextLayout.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/drawing/texture.h"

struct FT_FaceRec_;
struct FT_LibraryRec_;

namespace engine {

class Resources;

// A letter's picture on one of the shared pages, measured in pixels from the pen's place on the line.
struct Glyph {
    const Texture* page = nullptr;  // none for a space
    Rect coordinates;
    Rect place;
};

// Textures that letters of all fonts and sizes share, so that neighbouring texts are drawn together.
class GlyphPages {
public:
    // Adds a picture and tells where it lies.
    Glyph Add(const Pixels& picture, Vec2 place);
    int count() const { return static_cast<int>(m_pages.size()); }
    void Clear();
    // Grows when all letters have lost their places.
    unsigned version() const { return m_version; }

private:
    static constexpr int pageSize = 1024;

    std::vector<std::shared_ptr<Texture>> m_pages;
    int m_x = 0, m_y = pageSize, m_rowHeight = 0;  // the next free place on the last page
    unsigned m_version = 1;
};

// Files in which a letter is looked for one after the other, kana and Chinese characters from the last. Sizes
// are told in units of the letter size.
class Font {
public:
    Font(std::vector<FT_FaceRec_*> faces, GlyphPages& pages);
    ~Font();
    Font(const Font&) = delete;

    float ascent() const { return m_ascent; }    // of a line above …
    float descent() const { return m_descent; }  // … and below the letters' feet
    float Advance(char32_t letter);
    bool Has(char32_t letter) { return Find(letter).index != 0; }
    // The outline's width makes it a bigger, filled shape that lies behind the letter.
    const Glyph& Draw(char32_t letter, int pixels, float outline);

private:
    friend class Fonts;
    struct Place {
        FT_FaceRec_* face;
        unsigned index;
        float advance;
    };
    const Place& Find(char32_t letter);
    Glyph Make(const Place& place, int pixels, float outline);

    std::vector<FT_FaceRec_*> m_faces;
    GlyphPages& m_pages;
    float m_ascent = 0.9f, m_descent = 0.3f;
    std::unordered_map<char32_t, Place> m_places;
    std::unordered_map<std::uint64_t, Glyph> m_glyphs;
};

// Fonts by the names that "Fonts.txt" gives them, one a line:
//     default = /usr/share/fonts/truetype/nanum/NanumGothic.ttf Fonts/Signs.ttf Collection.ttc#2
//     default@TW = …                                   stands in for it in that language
// The first is also the font of whoever names none. A file after a question mark may be missing.
class Fonts {
public:
    explicit Fonts(const Resources& resources);
    ~Fonts();
    static Fonts& Current();  // the running application's

    Font& Find(std::string_view name);
    void ChooseLanguage(std::string_view code);
    // Forgets all letters when there are too many; between frames, since texts on their way would lose
    // theirs.
    void MakeRoom();
    const GlyphPages& pages() const { return m_pages; }

private:
    std::unique_ptr<Font> Open(std::string_view files);
    void ForgetLetters();

    const Resources& m_resources;
    FT_LibraryRec_* m_library = nullptr;
    GlyphPages m_pages;
    std::unordered_map<std::string, std::string> m_files;  // by the names of their fonts
    std::string m_default, m_language;
    std::unordered_map<std::string, std::unique_ptr<Font>> m_fonts;  // those that were asked for
};

}  // namespace engine
