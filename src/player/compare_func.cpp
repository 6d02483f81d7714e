/*
 * Orders names by the rules of the current name language, with empty names first.
 */
#include "player/compare_func.h"

#include <unicode/coll.h>

int CompareFunc::CompareNames(std::string_view x, std::string_view y) {
    if (x.empty() || y.empty()) return (x.empty() ? 0 : 1) - (y.empty() ? 0 : 1);
    static std::string language;
    static std::unique_ptr<const icu::Collator> collator;
    UErrorCode error = U_ZERO_ERROR;
    // The collator is kept between calls and made anew only when the language has changed.
    if (!collator || language != nameLanguage) {
        language = nameLanguage;
        collator.reset(icu::Collator::createInstance(icu::Locale(language.c_str()), error));
    }
    // Without a collator the names are compared byte by byte.
    if (!collator) return x.compare(y);
    const auto piece = [](std::string_view text) {
        return icu::StringPiece(text.data(), static_cast<int>(text.size()));
    };
    return collator->compareUTF8(piece(x), piece(y), error);
}
