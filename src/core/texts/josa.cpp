#include "core/texts/josa.h"

#include "core/texts/localization.h"
#include "engine/drawing/text.h"

namespace {

struct Josa {
    std::string_view token, afterConsonant, otherwise;
};
constexpr Josa josas[] = {
    {"이(가)", "이", "가"}, {"와(과)", "과", "와"},   {"을(를)", "을", "를"},   {"은(는)", "은", "는"},
    {"아(야)", "아", "야"}, {"이(여)", "이여", "여"}, {"으(로)", "으로", "로"}, {"이(라)", "이라", "라"},
};

// Quotation marks, brackets and the like between a word and its particle are looked through.
bool IsSpecial(char c) {
    return std::string_view("!\"#$%&'()*+-/:;<=>?@[\\]^|~").find(c) != std::string_view::npos;
}

// How many final consonants come before this one in the alphabet; 0 for a syllable that ends in a vowel.
int FinalConsonant(char32_t c) {
    return c >= 0xAC00 && c <= 0xD7A3 ? static_cast<int>((c - 0xAC00) % 28) : 0;
}

// The form of a particle for the text before it.
std::string_view FormAfter(std::string_view before, const Josa& josa) {
    while (!before.empty() && IsSpecial(before.back())) before.remove_suffix(1);
    if (before.empty()) return josa.afterConsonant;
    std::size_t start = before.size() - 1;
    while (start > 0 && (before[start] & 0xC0) == 0x80) --start;
    std::string_view last = before.substr(start);
    const char32_t syllable = text::TakeCodePoint(last);
    const bool hasJong =
        josa.otherwise == "로" ? Util::HasJongExceptRieul(syllable) : Util::HasJong(syllable);
    return hasJong ? josa.afterConsonant : josa.otherwise;
}

}  // namespace

namespace Util {

bool HasJong(char32_t syllable) { return FinalConsonant(syllable) != 0; }
bool HasJongExceptRieul(char32_t syllable) {
    constexpr int rieul = 8;
    return HasJong(syllable) && FinalConsonant(syllable) != rieul;
}

std::string ReplaceJosa(std::string_view text) {
    std::string result;
    std::size_t done = 0;
    if (Localization::language() == EnumData::Locale::KO_KR) {
        // Every token has its opening bracket behind its first syllable.
        for (std::size_t at = text.find('('); at != std::string_view::npos; at = text.find('(', at + 1)) {
            if (at < done + 3) continue;
            for (const Josa& josa : josas) {
                if (!text.substr(at - 3).starts_with(josa.token)) continue;
                result += text.substr(done, at - 3 - done);
                result += FormAfter(text.substr(0, at - 3), josa);
                done = at - 3 + josa.token.size();
                break;
            }
        }
    }
    result += text.substr(done);
    return result;
}

}  // namespace Util
