// Fonts: how wide letters are and what they look like. Texts ask for them through TextLayout.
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

// The textures that letters of all fonts and sizes share, so that neighbouring texts are drawn together.
class GlyphPages {
public:
    // Adds a picture and tells where it lies on its page.
    Glyph Add(const Pixels& picture, Vec2 place);
    int count() const { return static_cast<int>(m_pages.size()); }
    void Clear();
    // The version grows when all letters have lost their places.
    unsigned version() const { return m_version; }

private:
    static constexpr int pageSize = 1024;

    std::vector<std::shared_ptr<Texture>> m_pages;
    int m_x = 0, m_y = pageSize, m_rowHeight = 0;  // the next free place on the last page
    unsigned m_version = 1;
};

// A font looks for each letter in its files, one after the other; for kana and Chinese characters it begins
// with the last. Sizes are told in units of the letter size.
class Font {
public:
    // A file that is content stays in memory, where its face reads it.
    using Contents = std::vector<std::unique_ptr<const std::string>>;
    Font(std::vector<FT_FaceRec_*> faces, Contents contents, GlyphPages& pages);
    ~Font();
    Font(const Font&) = delete;

    float ascent() const { return m_ascent; }    // height of a line above the letters' feet
    float descent() const { return m_descent; }  // depth of a line below the letters' feet
    float Advance(char32_t letter);
    bool Has(char32_t letter) { return Find(letter).index != 0; }
    // An outline makes the letter bigger and filled: it is drawn behind the letter.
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

    const std::vector<FT_FaceRec_*> m_faces;
    const Contents m_contents;
    GlyphPages& m_pages;
    float m_ascent = 0.9f, m_descent = 0.3f;
    std::unordered_map<char32_t, Place> m_places;
    std::unordered_map<std::uint64_t, Glyph> m_glyphs;
};

// Fonts by the names that "Fonts.txt" gives them, one a line:
//     default = /usr/share/fonts/truetype/nanum/NanumGothic.ttf Fonts/Signs.ttf Collection.ttc#2
//     default@TW = …                                   replaces it in that language
// Texts that name no font have the first one. A file after a question mark may be missing.
class Fonts {
public:
    explicit Fonts(const Resources& resources);
    ~Fonts();
    static Fonts& Current();  // the fonts of the running application

    void Reload();  // reads "Fonts.txt" again, which a download can have replaced
    Font& Find(std::string_view name);
    void ChooseLanguage(std::string_view code);
    // Forgets all letters when there are too many. Called between frames, since texts that are being drawn
    // would lose theirs.
    void MakeRoom();
    const GlyphPages& pages() const { return m_pages; }

private:
    std::unique_ptr<Font> Open(std::string_view files);
    void ForgetLetters();

    const Resources& m_resources;
    FT_LibraryRec_* m_library = nullptr;
    GlyphPages m_pages;
    std::unordered_map<std::string, std::string> m_files;  // files by the font's name
    std::string m_default, m_language;
    std::unordered_map<std::string, std::unique_ptr<Font>> m_fonts;  // fonts that were asked for
};

}  // namespace engine
