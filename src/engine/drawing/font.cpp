/*
 * Turns letters into widths and pictures with FreeType. Fonts reads the list of names and opens a
 * font when it is first asked for; the font picks a face for each letter, draws it once for each
 * size and outline, and puts the picture on pages that all fonts share. Drawn glyphs point to
 * those pages, so both are forgotten together. Faces must be closed before the library.
 */
#include "engine/drawing/font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H

#include "engine/application.h"
#include "engine/drawing/text.h"
#include "engine/files/resources.h"
#include "engine/log.h"

namespace engine {

// ---- Pages

Glyph GlyphPages::Add(const Pixels& picture, Vec2 place) {
    if (picture.width > pageSize || picture.height > pageSize) return {};
    // Pictures stand in rows as high as the highest of them. At x 1000 a picture 30 wide would end
    // at 1030, beyond 1024, so it begins a new row.
    if (m_x + picture.width > pageSize) {
        m_x = 0;
        m_y += m_rowHeight;
        m_rowHeight = 0;
    }
    // Without pages m_y is at the page's end, so the first picture comes through here and there is
    // a last page to update below.
    if (m_y + picture.height > pageSize) {
        m_pages.push_back(std::make_shared<Texture>(Pixels(pageSize, pageSize, {255, 255, 255, 0})));
        m_x = m_y = m_rowHeight = 0;
    }
    m_pages.back()->Update(m_x, m_y, picture);
    const auto part = [](int pixels) { return static_cast<float>(pixels) / pageSize; };
    const Glyph glyph{
        m_pages.back().get(),
        {part(m_x), part(m_y), part(picture.width), part(picture.height)},
        {place.x, place.y, static_cast<float>(picture.width), static_cast<float>(picture.height)}};
    // The free pixel keeps neighbours from showing at a letter's edge when it is drawn scaled.
    m_x += picture.width + 1;
    m_rowHeight = std::max(m_rowHeight, picture.height + 1);
    return glyph;
}

void GlyphPages::Clear() {
    m_pages.clear();
    m_x = m_rowHeight = 0;
    m_y = pageSize;
    ++m_version;
}

// ---- Fonts

Font::Font(std::vector<FT_FaceRec_*> faces, Contents contents, GlyphPages& pages)
    : m_faces(std::move(faces)), m_contents(std::move(contents)), m_pages(pages) {
    if (m_faces.empty()) return;
    const auto unit = static_cast<float>(m_faces.front()->units_per_EM);
    m_ascent = static_cast<float>(m_faces.front()->ascender) / unit;
    // FreeType gives depths below the line as negative numbers.
    m_descent = static_cast<float>(-m_faces.front()->descender) / unit;
}

Font::~Font() {
    for (const FT_Face face : m_faces) FT_Done_Face(face);
}

const Font::Place& Font::Find(char32_t letter) {
    const auto [entry, isNew] = m_places.try_emplace(letter, Place{nullptr, 0, 0.5f});
    Place& place = entry->second;
    if (!isNew || m_faces.empty()) return place;
    // Joiners and variation marks only matter to fonts with pictures.
    if ((letter >= 0x200B && letter <= 0x200F) || (letter >= 0xFE00 && letter <= 0xFE0F) ||
        letter == 0xFEFF) {
        place.advance = 0;
        return place;
    }
    // Korean and western fonts have some kana and Chinese characters, but not all: words must not mix two
    // hands.
    const bool isEastern = (letter >= 0x3000 && letter <= 0x30FF) || (letter >= 0x3400 && letter <= 0x9FFF) ||
                           (letter >= 0xFF00 && letter <= 0xFFEF);
    place.face = m_faces.front();  // the first font's empty box when no font has the letter
    // An eastern letter goes through all faces and the last that has it wins; others stop at the
    // first. If the first and third file have both U+4E00 and A, the third draws the former and
    // the first the latter.
    for (const FT_Face face : m_faces) {
        const unsigned index = FT_Get_Char_Index(face, letter);
        if (index == 0) continue;
        place.face = face;
        place.index = index;
        if (!isEastern) break;
    }
    if (FT_Load_Glyph(place.face, place.index, FT_LOAD_NO_SCALE) == 0) {
        place.advance =
            static_cast<float>(place.face->glyph->advance.x) / static_cast<float>(place.face->units_per_EM);
    }
    return place;
}

float Font::Advance(char32_t letter) { return Find(letter).advance; }

const Glyph& Font::Draw(char32_t letter, int pixels, float outline) {
    // Outlines are rounded to quarters of a pixel, so that close widths share a picture: 1.3 gives
    // 5, which is 1.25. Size and width have 16 bits each in the key; a larger size would run into
    // the letter.
    const auto width = static_cast<std::uint64_t>(outline * 4 + 0.5f);
    const std::uint64_t key =
        static_cast<std::uint64_t>(letter) << 32 | static_cast<std::uint64_t>(pixels) << 16 | width;
    const auto [entry, isNew] = m_glyphs.try_emplace(key);
    if (isNew) entry->second = Make(Find(letter), pixels, static_cast<float>(width) / 4);
    return entry->second;
}

Glyph Font::Make(const Place& place, int pixels, float outline) {
    if (!place.face) return {};
    FT_Set_Pixel_Sizes(place.face, 0, static_cast<FT_UInt>(pixels));
    FT_Glyph glyph = nullptr;
    if (FT_Load_Glyph(place.face, place.index, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) != 0 ||
        FT_Get_Glyph(place.face->glyph, &glyph) != 0)
        return {};
    if (outline > 0) {
        FT_Stroker stroker = nullptr;
        FT_Stroker_New(place.face->glyph->library, &stroker);
        // FreeType measures in 64ths of a pixel: 1.25 becomes 80.
        FT_Stroker_Set(stroker, std::lround(outline * 64), FT_STROKER_LINECAP_ROUND,
                       FT_STROKER_LINEJOIN_ROUND, 0);
        FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
        FT_Stroker_Done(stroker);
    }
    Glyph made;
    // On success the bitmap replaces the outline, which is freed; on failure the outline remains.
    // Either way there is one glyph to free below.
    if (FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true) == 0) {
        const auto* const drawn = reinterpret_cast<FT_BitmapGlyph>(glyph);
        const FT_Bitmap& bitmap = drawn->bitmap;
        const int width = static_cast<int>(bitmap.width), height = static_cast<int>(bitmap.rows);
        if (width > 0 && height > 0) {
            Pixels picture(width, height);
            for (int y = 0; y < height; ++y)
                for (int x = 0; x < width; ++x)
                    picture.At(x, y) = {255, 255, 255, bitmap.buffer[y * bitmap.pitch + x]};
            // The top is counted upwards from the line, so less the height it is the lower edge:
            // with top 10 and 14 rows, the letter reaches 4 pixels below the line.
            made = m_pages.Add(picture,
                               {static_cast<float>(drawn->left), static_cast<float>(drawn->top - height)});
        }
    }
    FT_Done_Glyph(glyph);
    return made;
}

Fonts& Fonts::Current() { return Application::instance().fonts(); }

Fonts::Fonts(const Resources& resources) : m_resources(resources) {
    if (FT_Init_FreeType(&m_library) != 0) throw std::runtime_error("the font library does not start");
    Reload();
}

void Fonts::Reload() {
    // This ends the references that Find has given out: whoever keeps one must ask again.
    m_fonts.clear();
    m_files.clear();
    ForgetLetters();
    const std::string list = m_resources.Read("Fonts.txt").value_or("");
    for (const std::string_view line : text::SplitFilled(list, '\n')) {
        const std::size_t equals = line.find('=');
        if (line.front() == '#' || equals == std::string_view::npos) continue;
        const std::string name(text::Trim(line.substr(0, equals)));
        if (m_files.empty()) m_default = name;
        m_files[name] = line.substr(equals + 1);
    }
}

Fonts::~Fonts() {
    // The library closes the faces that are still open, so fonts that went after it would close
    // theirs a second time.
    m_fonts.clear();
    FT_Done_FreeType(m_library);
}

std::unique_ptr<Font> Fonts::Open(std::string_view files) {
    std::vector<FT_Face> faces;
    Font::Contents contents;
    for (std::string_view word : text::SplitFilled(files, ' ')) {
        const bool isOptional = word.starts_with('?');
        // A mark counts as one character to remove: "?Signs.ttc#2" becomes the optional path
        // "Signs.ttc" with face 2.
        word.remove_prefix(isOptional);
        const std::size_t mark = word.find('#');
        const std::string path(word.substr(0, mark));
        const int index =
            mark == std::string_view::npos ? 0 : text::Parse<int>(word.substr(mark + 1)).value_or(0);
        FT_Face face = nullptr;
        if (auto file = m_resources.Read(path)) {
            // FreeType doesn't copy the bytes. Each string has its own allocation, so it stays in
            // place when the vector grows or moves into the font.
            contents.push_back(std::make_unique<const std::string>(std::move(*file)));
            const std::string& bytes = *contents.back();
            FT_New_Memory_Face(m_library, reinterpret_cast<const FT_Byte*>(bytes.data()),
                               static_cast<FT_Long>(bytes.size()), index, &face);
        } else {
            FT_New_Face(m_library, path.c_str(), index, &face);
        }
        if (face) {
            faces.push_back(face);
        } else if (!isOptional) {
            LogWarning("no font " + std::string(word));
        }
    }
    return std::make_unique<Font>(std::move(faces), std::move(contents), m_pages);
}

Font& Fonts::Find(std::string_view name) {
    std::string key(name.empty() ? m_default : name);
    // With the language "@TW", "title" becomes "title@TW" if the list has it. Fonts are kept by
    // this longer name, so both variants can be open side by side.
    if (m_files.contains(key + m_language)) key += m_language;
    auto& font = m_fonts[key];
    if (font) return *font;
    if (!name.empty() && !m_files.contains(key)) LogWarning("no font named " + key);
    // An unknown name gets the default's files and is kept under its own name, so the warning
    // comes once.
    font = Open(m_files[m_files.contains(key) ? key : m_default]);
    return *font;
}

void Fonts::ChooseLanguage(std::string_view code) {
    if (m_language == "@" + std::string(code)) return;
    m_language = "@" + std::string(code);
    ForgetLetters();
}

void Fonts::MakeRoom() {
    if (m_pages.count() > 8) ForgetLetters();
}

void Fonts::ForgetLetters() {
    // The faces and widths found for letters stay, since they don't depend on pages.
    m_pages.Clear();
    for (const auto& [name, font] : m_fonts) font->m_glyphs.clear();
}

}  // namespace engine
