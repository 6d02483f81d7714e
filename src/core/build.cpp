/*
 * Turns the build's market into a two-letter code, in capitals or small letters, and its version
 * text into a number, which is 0 when the text can't be parsed.
 */
#include "core/build.h"

#include "engine/drawing/text.h"

namespace Util {

std::string GetCountryCodeTo2letter(bool isLower) {
    using enum EnumData::CountryCode;
    switch (GetCountryCode()) {
        case TWN:
            return isLower ? "tw" : "TW";
        case CHN:
            return isLower ? "cn" : "CN";
        case JPN:
            return isLower ? "jp" : "JP";
        case GLB:
            return isLower ? "gl" : "GL";
        default:
            return isLower ? "kr" : "KR";
    }
}

int GetRevisionNumber() { return text::Parse<int>(CurrentBundleVersion::version).value_or(0); }

}  // namespace Util
