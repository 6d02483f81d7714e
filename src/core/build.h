// The market and platform of this build of the client, and the content that it opens.
#pragma once

#include <string>

#include "core/enums/platform.h"

namespace Debug {

// Whether developers play it, who see more than players do.
#ifdef NDEBUG
inline constexpr bool isDebugBuild = false;
#else
inline constexpr bool isDebugBuild = true;
#endif

}  // namespace Debug

namespace CurrentBundleVersion {

inline std::string version = "78595";  // a plain number; the server refuses old ones
inline EnumData::CountryCode targetMarket = EnumData::CountryCode::GLB;
inline EnumData::PlatformType targetPlatform = EnumData::PlatformType::Android;

}  // namespace CurrentBundleVersion

namespace Util {

inline EnumData::CountryCode GetCountryCode() { return CurrentBundleVersion::targetMarket; }
inline bool IsValidCountryCode(EnumData::CountryCode code) { return code == GetCountryCode(); }
// Country flags hold one decimal digit for each country, at the place that its code names.
inline bool OpenedContentByCountryCode(int flags) { return flags / ToInt(GetCountryCode()) % 10 == 1; }
// "TW", "CN", "JP", "GL", and "KR" for any other.
std::string GetCountryCodeTo2letter(bool isLower = false);

int GetRevisionNumber();  // the version as a number

inline EnumData::PlatformType GetPlatformType() { return CurrentBundleVersion::targetPlatform; }

}  // namespace Util
