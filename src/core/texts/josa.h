// Korean particles, which take one of two forms after the word before them. Texts write both, "을(를)", since
// they don't know yet what word will stand there.
#pragma once

#include <string>
#include <string_view>

namespace Util {

// Puts the right form for every particle that is written in both. Texts of other languages stay as they are.
std::string ReplaceJosa(std::string_view text);

// Whether a syllable ends in a consonant. HasJongExceptRieul doesn't count rieul, after which "으로" is
// shortened.
bool HasJong(char32_t syllable);
bool HasJongExceptRieul(char32_t syllable);

}  // namespace Util
