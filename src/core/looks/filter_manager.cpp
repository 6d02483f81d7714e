/*
 * Judges texts of players by their width, by forbidden words and by the letters of the build's
 * market. LoadFilters turns two word lists into two sorted tables that all callers share.
 * CheckString goes through the rules in a fixed order and looks words up in one of the tables,
 * while IsPossibleName does without them. Words and texts are both put into lower case and UTF-16
 * before they meet, so that they can be compared unit by unit.
 */
#include "core/looks/filter_manager.h"

#include <unicode/uchar.h>

#include "core/build.h"
#include "core/resource_manager.h"
#include "core/texts/text_util.h"
#include "engine/drawing/text.h"

namespace {

// Both ends belong to the range, so a single letter is written as a range from itself to itself.
struct Range {
    char16_t first, last;
};
using Letters = std::initializer_list<Range>;

// The list refers to an array that lives only as long as the caller's expression, so it may be
// used here but not stored.
bool IsOneOf(char16_t letter, Letters letters) {
    return std::ranges::any_of(letters, [=](Range r) { return r.first <= letter && letter <= r.last; });
}

constexpr Range hangul{0xAC00, 0xD7A3}, ideographs{0x4E00, 0x9FA5}, hiragana{0x3041, 0x3094},
    katakana{0x30A1, 0x30F4}, longVowel{0x30FC, 0x30FC}, repeats{0x3005, 0x3006}, tally{0x3024, 0x3024},
    small{'a', 'z'}, capital{'A', 'Z'}, digits{'0', '9'};

// Chinese and Japanese put no spaces between words, so a test for word boundaries would miss words
// in running text. The constructor asks this of a word's last letter only.
bool IsEastern(char16_t letter) {
    return IsOneOf(letter, {hangul, ideographs, hiragana, katakana, longVowel, repeats, tally});
}

WordFilter names, chat;

void Load(std::string_view path, bool withMarks, WordFilter& filter) {
    // Builds a whole new filter and puts it in place of the old one, so loading again doesn't add
    // up.
    if (const auto lines = ResourceManager::instance().LoadResource<std::string>(path))
        filter = WordFilter(*lines, withMarks);
}

}  // namespace

WordFilter::WordFilter(std::string_view lines, bool withMarks) {
    for (std::string_view line : text::SplitFilled(lines, '\n')) {
        // The line end goes first; otherwise a "#" before it wouldn't be the last character.
        if (line.ends_with('\r')) line.remove_suffix(1);
        // "bad#" becomes "bad" and counts anywhere. A line of nothing but "#" stays a word of its
        // own, and without marks the "#" is part of the word.
        const bool isMarked = withMarks && line.size() > 1 && line.ends_with('#');
        if (isMarked) line.remove_suffix(1);
        if (line.empty()) continue;
        std::u16string letters = text::ToUtf16(text::ToLower(line));
        const bool countsAnywhere = isMarked || IsEastern(letters.back());
        m_words.push_back({std::move(letters), countsAnywhere});
    }
    // Of a word that stands there twice, the stricter entry is found first.
    std::ranges::sort(m_words, [](const Word& a, const Word& b) {
        // The flags are compared crosswise to put true before false: of {"ab", false} and {"ab",
        // true} the second comes first, and it is the one that unique keeps below. IsIn relies on
        // the order by letters for its binary search.
        return std::tie(a.letters, b.countsAnywhere) < std::tie(b.letters, a.countsAnywhere);
    });
    const auto repeated = std::ranges::unique(m_words, {}, &Word::letters);
    m_words.erase(repeated.begin(), repeated.end());
}

bool WordFilter::IsIn(std::string_view text) const {
    const std::u16string letters = text::ToUtf16(text::ToLower(text));
    // The end is exclusive. Digits count as part of a word too: "bad" stands alone in "so bad!"
    // but not in "bad1".
    const auto standsAlone = [&](std::size_t begin, std::size_t end) {
        return (begin == 0 || !u_isalnum(letters[begin - 1])) &&
               (end == letters.size() || !u_isalnum(letters[end]));
    };
    for (std::size_t begin = 0; begin < letters.size(); ++begin) {
        // The words that begin like the text from here on, narrowed letter by letter.
        auto first = m_words.begin(), last = m_words.end();
        for (std::size_t end = begin; end < letters.size() && first != last; ++end) {
            const auto letter = [at = end - begin](const Word& word) { return word.letters[at]; };
            const auto alike = std::ranges::equal_range(first, last, letters[end], {}, letter);
            first = alike.begin();
            last = alike.end();
            // A word sorts before the longer ones that begin with it, so only the first of the
            // range can end here. With "ab" and "abc" in the list and the text "xabc", "ab" is met
            // after two letters from the "a".
            if (first == last || first->letters.size() != end + 1 - begin) continue;
            if (first->countsAnywhere || standsAlone(begin, end + 1)) return true;
            // The word that ended here has no next letter to compare, so the search goes on with
            // the longer ones.
            ++first;
        }
    }
    return false;
}

void FilterManager::LoadFilters() {
    Load("Filters/NameFilters.txt", true, names);
    Load("Filters/ChatFilters.txt", false, chat);
}
bool FilterManager::IsFilteredName(std::string_view text) { return names.IsIn(text); }
bool FilterManager::IsFilteredChat(std::string_view text) { return chat.IsIn(text); }

EnumData::StringValidation Util::CheckString(std::string_view text, int width, bool isChat) {
    using enum EnumData::StringValidation;
    // The order decides which fault is told: a text that is too wide and also holds a forbidden
    // word yields OverRange. A width equal to the limit still passes.
    if (text.empty()) return Empty;
    if (CountAsNarrow(text) > width) return OverRange;
    if (isChat ? FilterManager::IsFilteredChat(text) : FilterManager::IsFilteredName(text)) return Invalid;
    return IsVaildMarketLanguage(text) ? Valid : NotMarketLanguage;
}

int Util::LongestName() { return IsValidCountryCode(EnumData::CountryCode::GLB) ? 12 : 16; }
bool Util::IsPossibleName(std::string_view name) {
    return !name.empty() && CountAsNarrow(name) <= LongestName() && IsVaildMarketLanguage(name);
}

bool Util::IsVaildMarketLanguage(std::string_view text) {
    const auto isOf = [&](Letters letters) {
        // An empty text passes, so callers test for that first. Characters that UTF-16 writes as
        // two surrogates, such as most emoji, fail in every market, since no range covers
        // surrogates.
        return std::ranges::all_of(text::ToUtf16(text), [&](char16_t unit) {
            return IsOneOf(unit, {small, capital, digits}) || IsOneOf(unit, letters);
        });
    };
    switch (GetCountryCode()) {
        case EnumData::CountryCode::TWN:
        case EnumData::CountryCode::CHN:
            return isOf({ideographs});
        case EnumData::CountryCode::JPN:
            // This range ends a little before `ideographs` does, so the two aren't
            // interchangeable.
            return isOf({{u'一', u'龠'},
                         hiragana,
                         katakana,
                         longVowel,
                         repeats,
                         tally,
                         {u'ａ', u'ｚ'},
                         {u'Ａ', u'Ｚ'},
                         {u'０', u'９'}});
        case EnumData::CountryCode::KOR:
            return isOf({hangul});
        case EnumData::CountryCode::GLB:
            // The letter "ё" lies outside the run from "а" to "я" in Unicode, in both cases, and
            // so needs entries of its own.
            return isOf({hangul,
                         ideographs,
                         hiragana,
                         katakana,
                         longVowel,
                         repeats,
                         {u'а', u'я'},
                         {u'А', u'Я'},
                         {u'ё', u'ё'},
                         {u'Ё', u'Ё'},
                         {u'à', u'ü'},
                         {u'À', u'Ü'},
                         {0x0E00, 0x0E7F}});
        default:
            // In a build for any other country even plain Latin letters and digits are refused.
            return false;
    }
}
