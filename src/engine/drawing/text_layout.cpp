/*
 * Turns a styled text into lines of letters and then into textured quads. Set reads the text into
 * letters with colours, breaks them into lines, breaks them again with smaller letters where the
 * style shrinks, and aligns the result. CaretAt and ByteAt look places up in those letters and
 * lines, so they tell of the text last given to Set. Draw keeps the quads between calls and makes
 * them anew when the text, the scale or the glyph pages have changed. Layout is in units of the
 * object; only the quads are worked out in pixels.
 */
#include "engine/drawing/text_layout.h"

#include "engine/drawing/font.h"
#include "engine/drawing/text.h"

namespace engine {
namespace {

// Six digits keep the alpha of the base colour, eight bring their own in the last two: 11223380
// gives 0x11, 0x22, 0x33 and alpha 0x80.
std::optional<Rgba> ReadColor(std::string_view digits, const Rgba& base) {
    if (digits.size() != 6 && digits.size() != 8) return std::nullopt;
    std::uint32_t number = 0;
    const auto result = std::from_chars(digits.data(), digits.data() + digits.size(), number, 16);
    // from_chars stops at the first character that is no hex digit, so 12345g must be turned down
    // by where it stopped.
    if (result.ec != std::errc() || result.ptr != digits.data() + digits.size()) return std::nullopt;
    const std::uint8_t alpha = digits.size() == 8 ? static_cast<std::uint8_t>(number) : base.a;
    if (digits.size() == 8) number >>= 8;
    return Rgba(static_cast<std::uint8_t>(number >> 16), static_cast<std::uint8_t>(number >> 8),
                static_cast<std::uint8_t>(number), alpha);
}

// Chinese and Japanese are written without spaces: a line may end between any two of their letters. Korean
// words stay whole as long as they fit.
bool BreaksAnywhere(char32_t letter) {
    // The gaps leave Korean out: its single letters from 0x3130 to 0x318F and its syllables from
    // 0xAC00.
    return (letter >= 0x2E80 && letter <= 0x312F) || (letter >= 0x3190 && letter <= 0x9FFF) ||
           (letter >= 0xF900 && letter <= 0xFAFF) || (letter >= 0xFF00 && letter <= 0xFFEF) ||
           letter >= 0x20000;
}

// Letters and signs that must not begin a line.
bool ClingsToPrevious(char32_t letter) {
    // BreakLines forbids a break before these; BeginsPhrase takes them as the end of a phrase.
    static constexpr std::u32string_view all = U".,!?:;)]}>%~…·、。，．！？：；）］｝〕〉》」』】％～ー";
    return all.find(letter) != std::u32string_view::npos;
}

// Letters and signs that must not end a line.
bool ClingsToNext(char32_t letter) {
    static constexpr std::u32string_view all = U"([{（［｛〔〈《「『【";
    return all.find(letter) != std::u32string_view::npos;
}

bool IsHiragana(char32_t letter) { return letter >= 0x3041 && letter <= 0x309F; }
bool IsKana(char32_t letter) { return letter >= 0x3041 && letter <= 0x30FF; }
bool IsKanji(char32_t letter) { return letter >= 0x4E00 && letter <= 0x9FFF; }

// Words such as お得 and ご確認 begin with a polite letter.
bool IsPolite(char32_t previous, char32_t letter) {
    return (previous == U'お' || previous == U'ご') && IsKanji(letter);
}

// Where a Japanese phrase begins: after its endings and particles, or after a mark. Verbs such as 受け取る
// stay whole.
template <class Letters>
bool BeginsPhrase(const Letters& letters, std::size_t at) {
    // Looks at the letter before, so at must be 1 or more.
    const char32_t previous = letters[at - 1].code, letter = letters[at].code;
    if (previous == ' ' || ClingsToPrevious(previous)) return true;
    // A phrase starts where hiragana gives way to another kind of letter: in 私は学校 that is before
    // 学.
    if (!IsHiragana(previous) || IsHiragana(letter)) return false;
    static constexpr std::u32string_view stems = U"きぎしじちびみりえけげせぜねべめれ";
    // A kana of this list between two kanji is taken as the middle of a verb. In 受け取る the け
    // follows 受 and precedes 取, so no phrase begins at 取.
    const bool isStem = at > 1 && IsKanji(letters[at - 2].code) && stems.find(previous) != stems.npos;
    return !isStem || !IsKanji(letter);
}

}  // namespace

bool ReadField(Object&, std::string_view text, TextAlign& value) {
    // An unknown name also gives left, so the return value compares the text once more to tell it
    // from a real "left".
    value = text == "center" ? TextAlign::center : text == "right" ? TextAlign::right : TextAlign::left;
    return value != TextAlign::left || text == "left";
}

void TextLayout::Set(std::string_view text, const TextStyle& style) {
    // An empty text in the default style equals the members' first values; without m_isSet that
    // first call would be skipped and m_letterSize would stay 0.
    if (m_isSet && text == m_text && style == m_style) return;
    m_isSet = true;
    m_text = text;
    m_style = style;
    // Marks the quads as stale: Draw takes a scale of 0 as a text at rest whose scale has changed.
    m_scale = 0;
    ReadLetters();
    m_letterSize = m_style.size;
    bool areWordsWhole = BreakLines(m_letterSize, m_style.width);
    // A word is only torn apart when it would get much smaller than the others.
    const auto isTorn = [&] { return !areWordsWhole && m_letterSize > m_style.size * 0.7f; };
    // Each turn takes 5 percent off. If only a torn word is wrong, size 24 ends after seven turns
    // at 16.8 or less; a text that doesn't fit goes on to about a quarter of its size and then
    // stays as it is.
    while (m_style.shrinks && m_letterSize > m_style.size / 4 && (!Fits() || isTorn()))
        areWordsWhole = BreakLines(m_letterSize *= 0.95f, m_style.width);
    // Balancing breaks all lines anew, so it has to come before the cut to maxLines.
    if (m_style.align == TextAlign::center) BalanceLines();
    if (m_style.maxLines > 0 && lineCount() > m_style.maxLines)
        m_lines.resize(static_cast<std::size_t>(m_style.maxLines));

    // Spacing lies only between lines, so one is taken off again: three lines of 20 with a spacing
    // of 5 are 70 high.
    m_size = {m_style.width, static_cast<float>(m_lines.size()) * (lineHeight() + m_style.spacing.y)};
    if (!m_lines.empty()) m_size.y -= m_style.spacing.y;
    if (m_style.width <= 0)
        for (const Line& line : m_lines) m_size.x = std::max(m_size.x, line.width);
    for (Line& line : m_lines) {
        const float room = m_size.x - line.width;
        line.x = m_style.align == TextAlign::left ? 0 : m_style.align == TextAlign::right ? room : room / 2;
    }
}

// Follows m_letterSize, so Fits sees lower lines after each step of shrinking.
float TextLayout::lineHeight() const {
    const Font& font = Fonts::Current().Find(m_style.font);
    return (font.ascent() + font.descent()) * m_letterSize;
}

// Colours form a stack whose lowest entry, the style's colour, is not popped. Codes make no
// letters, but each letter keeps its byte in the whole text, which lets carets be found across
// them.
void TextLayout::ReadLetters() {
    m_letters.clear();
    std::vector<Rgba> colors{m_style.color};
    for (std::string_view rest = m_text; !rest.empty();) {
        if (m_style.hasColorCodes && rest.front() == '[') {
            const std::size_t end = rest.find(']');
            const std::string_view code =
                end == std::string_view::npos ? std::string_view() : rest.substr(1, end - 1);
            // A six digit code takes its alpha from the style's colour, not from the code before
            // it.
            const auto color = ReadColor(code, colors.front());
            if (color) colors.push_back(*color);
            if (code == "-" && colors.size() > 1) colors.pop_back();
            // [c] and [/c] are dropped without effect, as is a [-] too many. Any other bracket, or
            // one that isn't closed, stays in the text as letters.
            if (color || code == "-" || code == "c" || code == "/c") {
                rest.remove_prefix(end + 1);
                continue;
            }
        }
        const auto byte = static_cast<std::uint32_t>(m_text.size() - rest.size());
        const char32_t letter = text::TakeCodePoint(rest);
        if (letter != '\r' && letter != text::noCode)
            m_letters.push_back({letter, byte, 0, 0, colors.back()});
    }
}

// Places letters one after the other and remembers where the line may end. When a letter passes
// the width, the line ends at the best of these places and measuring goes on from there. All lines
// are rebuilt, so it may be called repeatedly with other sizes and widths.
bool TextLayout::BreakLines(float size, float width) {
    Font& font = Fonts::Current().Find(m_style.font);
    m_lines.clear();
    // A chance or phrase equal to first means that this line has none yet.
    std::size_t first = 0, chance = 0, phrase = 0;  // where the line may be broken, and where it reads best
    // A text that is cut off after some lines needs all of their room.
    const bool keepsPhrases = m_style.maxLines == 0 || m_style.shrinks;
    float x = 0;
    bool areWordsWhole = true;
    // Last and next differ only at a line feed, which belongs to the line's range but isn't drawn.
    const auto end = [&](std::size_t last, std::size_t next) {
        // spaces at the end of a line hang over the edge
        while (last > first && m_letters[last - 1].code == ' ') --last;
        // Taken from the last letter's own advance, so the spacing behind it doesn't count and
        // centred lines don't lean.
        const float length = last > first ? m_letters[last - 1].x + m_letters[last - 1].advance : 0;
        m_lines.push_back({first, last, next, 0, length});
        first = chance = phrase = next;
        x = 0;
    };
    for (std::size_t i = 0; i < m_letters.size(); ++i) {
        Letter& letter = m_letters[i];
        if (letter.code == '\n') {
            letter.x = x;
            letter.advance = 0;
            end(i, i + 1);
            continue;
        }
        // A line takes its first letter however wide it is; otherwise the same letter would be
        // moved down forever.
        const bool follows = i > first;
        // A break needs a space before it or a letter that breaks anywhere on either side, and
        // nothing that clings across it. In "ab cd" the only chance is before c.
        if (follows && !ClingsToPrevious(letter.code) && !ClingsToNext(m_letters[i - 1].code) &&
            letter.code != ' ' && !IsPolite(m_letters[i - 1].code, letter.code) &&
            (m_letters[i - 1].code == ' ' || BreaksAnywhere(letter.code) ||
             BreaksAnywhere(m_letters[i - 1].code))) {
            chance = i;
            if (BeginsPhrase(m_letters, i)) phrase = i;
        }
        letter.x = x;
        letter.advance = font.Advance(letter.code) * size;
        x += letter.advance + m_style.spacing.x;
        // The small slack keeps rounding from breaking a line that just fits. Spaces may pass the
        // width, since they are cut off at the end.
        if (width > 0 && follows && letter.code != ' ' && letter.x + letter.advance > width + 0.01f) {
            if (chance == first) areWordsWhole = false;
            // Rather than tear a word with kana, a line ends early.
            const bool isTorn =
                phrase > first && (IsKana(m_letters[chance - 1].code) || IsKana(m_letters[chance].code));
            // The phrase must fill enough of the line: at a width of 100 it has to end beyond 70,
            // or beyond 40 where the last chance lies beside kana.
            const bool isPhraseLong =
                keepsPhrases && phrase > first && m_letters[phrase].x > (isTorn ? 0.4f : 0.7f) * width;
            // Falls back from phrase to chance to the letter itself. All three lie beyond first,
            // so each turn uses up letters.
            const std::size_t next = isPhraseLong ? phrase : chance > first ? chance : i;
            end(next, next);
            i = next - 1;  // letters that move to the next line are measured again
        }
    }
    // After a closing line feed this adds an empty line, where a caret can stand. A text without
    // letters has no lines at all.
    if (!m_letters.empty()) end(m_letters.size(), m_letters.size());
    return areWordsWhole;
}

// Lines that stand in the middle are about equally long, so that no single word hangs below the others.
void TextLayout::BalanceLines() {
    const auto breaks = std::ranges::count(m_letters, U'\n', &Letter::code);
    const std::size_t lines = m_lines.size();
    // Without more lines than the line feeds make, the width has broken nothing and there is
    // nothing to balance.
    if (m_style.width <= 0 || static_cast<std::size_t>(breaks) + 1 >= lines) return;
    const auto countTornPhrases = [this] {
        return std::count_if(m_lines.begin() + 1, m_lines.end(), [this](const Line& line) {
            return line.first < m_letters.size() && !BeginsPhrase(m_letters, line.first);
        });
    };
    // The breaks at full width set the limit: narrower lines may not tear more phrases than these.
    const auto fewest = countTornPhrases();
    float tooNarrow = 0, wide = m_style.width;
    // Halves the range between a width that fails and one that works. From 400 with letters of 24
    // it takes six turns, until the gap is 6.25.
    while (wide - tooNarrow > m_letterSize / 2) {
        const float width = (tooNarrow + wide) / 2;
        const bool isGood = BreakLines(m_letterSize, width) && m_lines.size() == lines;
        (isGood && countTornPhrases() <= fewest ? wide : tooNarrow) = width;
    }
    // The last width tried may have been a bad one, so the lines are made again at the narrowest
    // good one.
    BreakLines(m_letterSize, wide);
}

bool TextLayout::Fits() const {
    if (m_style.maxLines > 0 && lineCount() > m_style.maxLines) return false;
    const float height =
        static_cast<float>(m_lines.size()) * (lineHeight() + m_style.spacing.y) - m_style.spacing.y;
    if (m_style.height > 0 && height > m_style.height + 0.01f) return false;
    // Catches a single letter wider than the line, which BreakLines lets stand.
    return m_style.width <= 0 || std::ranges::all_of(m_lines, [this](const Line& line) {
               return line.width <= m_style.width + 0.01f;
           });
}

Vec2 TextLayout::CaretAt(std::size_t byte) const {
    if (m_lines.empty())
        return {m_style.align == TextAlign::left ? 0 : m_size.x / (m_style.align == TextAlign::right ? 1 : 2),
                0};
    // Letters are in order of their bytes. A byte inside a colour code or a longer letter leads to
    // the next letter.
    const auto letter = std::ranges::lower_bound(m_letters, byte, {}, &Letter::byte);
    const auto index = static_cast<std::size_t>(letter - m_letters.begin());
    std::size_t line = 0;
    while (line + 1 < m_lines.size() && m_lines[line].next <= index) ++line;
    float x = 0;
    // An index below next is a letter that exists; at the end of the text there is none to read,
    // and the caret goes behind the one before it.
    if (index < m_lines[line].next) {
        x = letter->x;
    } else if (index > m_lines[line].first) {
        x = m_letters[index - 1].x + m_letters[index - 1].advance;
    }
    return {m_lines[line].x + x, -static_cast<float>(line) * (lineHeight() + m_style.spacing.y)};
}

std::size_t TextLayout::ByteAt(Vec2 place) const {
    if (m_lines.empty()) return 0;
    const auto row = static_cast<int>(-place.y / (lineHeight() + m_style.spacing.y));
    const Line& line = m_lines[static_cast<std::size_t>(std::clamp(row, 0, lineCount() - 1))];
    for (std::size_t i = line.first; i < line.next; ++i) {
        const Letter& letter = m_letters[i];
        // A place at the end of a broken line belongs to that line, not to the next one.
        const bool isBreak = letter.code == '\n' || (i + 1 == line.next && line.next < m_letters.size());
        // The middle of a letter divides: one at 10 with an advance of 8 gives its own byte up to
        // 14, and beyond that the next letter's.
        if (isBreak || place.x < line.x + letter.x + letter.advance / 2) return letter.byte;
    }
    return m_text.size();
}

void TextLayout::AddGlyph(const Glyph& glyph, Vec2 pen, Rgba top, Rgba bottom, std::ptrdiff_t firstRun) {
    if (!glyph.page) return;
    // Quads are gathered by page, so that Draw needs one call for each run.
    auto run = std::ranges::find(m_runs.begin() + firstRun, m_runs.end(), glyph.page, &Run::page);
    if (run == m_runs.end()) run = m_runs.insert(run, {glyph.page, {}});
    // Pen and glyph are in pixels; dividing by m_scale leads back to units, so MakeVertices sets
    // it first.
    const float left = (pen.x + glyph.place.x) / m_scale, right = left + glyph.place.width / m_scale;
    const float low = (pen.y + glyph.place.y) / m_scale, high = low + glyph.place.height / m_scale;
    const Rect& part = glyph.coordinates;
    run->vertices.push_back({{left, low}, bottom, {part.x, part.y + part.height}});
    run->vertices.push_back({{right, low}, bottom, {part.x + part.width, part.y + part.height}});
    run->vertices.push_back({{right, high}, top, {part.x + part.width, part.y}});
    run->vertices.push_back({{left, high}, top, {part.x, part.y}});
}

void TextLayout::MakeVertices(float scale) {
    Font& font = Fonts::Current().Find(m_style.font);
    m_scale = scale;
    // Noted before any glyph is drawn: if drawing them changes the pages, the next Draw makes the
    // quads again.
    m_pagesVersion = Fonts::Current().pages().version();
    m_runs.clear();
    const int pixels = std::max(static_cast<int>(std::lround(m_letterSize * scale)), 4);
    const float step = lineHeight() + m_style.spacing.y;
    // All outlines lie below all letters, whatever page they are on.
    for (const bool isOutline : {true, false}) {
        if (isOutline && m_style.outline <= 0) continue;
        // Letters may join the last run of outlines but no earlier one, or outlines of a later run
        // would cover them.
        const std::ptrdiff_t first = std::max<std::ptrdiff_t>(std::ssize(m_runs) - 1, 0);
        float baseline = -font.ascent() * m_letterSize;
        for (const Line& line : m_lines) {
            for (std::size_t i = line.first; i < line.end; ++i) {
                const Letter& letter = m_letters[i];
                const Vec2 pen{std::round((line.x + letter.x) * scale), std::round(baseline * scale)};
                if (isOutline) {
                    // The outline takes only the alpha of the letter's colour, so it fades along
                    // with a faded letter.
                    const Rgba color = Rgba(m_style.outlineColor) * Rgba(255, 255, 255, letter.color.a);
                    AddGlyph(font.Draw(letter.code, pixels, m_style.outline * scale), pen, color, color,
                             first);
                } else if (m_style.hasGradient) {
                    AddGlyph(font.Draw(letter.code, pixels, 0), pen, letter.color * Rgba(m_style.gradientTop),
                             letter.color * Rgba(m_style.gradientBottom), first);
                } else {
                    AddGlyph(font.Draw(letter.code, pixels, 0), pen, letter.color, letter.color, first);
                }
            }
            baseline -= step;
        }
    }
}

void TextLayout::Draw(Canvas& canvas, Vec2 topLeft, const Color& tint) {
    // Letters that pop up out of the screen are stretched: with their outline they must fit on a page.
    constexpr float largestLetter = 400;
    const float most = largestLetter / std::max(m_letterSize, 1.0f);
    const float scale = std::min(canvas.pixelsPerUnit(), most);
    if (scale <= 0) return;
    // While a text grows or shrinks, letters of a few sizes are stretched; once it rests they are drawn in
    // their true size.
    const bool isAtRest = m_scale == 0 || scale == m_lastScale;
    // A scale of 3 is drawn with quads made for 4, which then serve from about 1.33 up to 5 while
    // the scale keeps changing.
    const bool isFarOff = scale > m_scale * 1.25f || scale < m_scale / 3;
    m_lastScale = scale;
    if ((isAtRest ? scale != m_scale : isFarOff) || m_pagesVersion != Fonts::Current().pages().version())
        MakeVertices(isAtRest ? scale : std::min(most, std::exp2(std::ceil(std::log2(scale)))));
    // Quads are told from the text's corner, so a text that only moves keeps them.
    const Vec2 place = canvas.SnapToPixel(topLeft);
    for (const Run& run : m_runs) canvas.Quads(run.page, run.vertices, tint, Blend::alpha, place);
}

}  // namespace engine
