// Languages, voices, stores and device facts that depend on what the build is made for.
#pragma once

#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "core/build.h"

namespace Util {

// 0 to 4: Taiwan, China, Japan, Korea, global; Korea for any other.
int GetCountryCodeIndex();
std::string_view GetCountryCodeTo3letter();
std::vector<std::string_view> GetSupportNations();
std::vector<std::string_view> GetSupportLanguages();
std::vector<std::string_view> GetSupportVoiceLanguages();
// Whether event dialogue goes on by itself unless the player has chosen: 1 yes, 0 no.
int GetAutoProcessDefaultSetting();

bool OpenedContentByPlatformTypes(std::span<const EnumData::PlatformType> platforms);
bool OpenedContentByPlatformTypeCode(int platformFlags);
// A market's digit in market flags; 0 for an unknown name, -1 for "EDT".
int GetMarketCode(std::string_view marketName);
bool IsValidMarket(int marketFlags, std::string_view marketName);

// A language by the name that heads its column in a text table; Korean for any other name.
EnumData::Locale GetLanguageByFullLanguageName(std::string_view name);
std::string_view GetFullLanguageName(EnumData::Locale language);
std::string_view GetLocaleTo2letter(EnumData::Locale language);
EnumData::Locale GetDeviceLangauge();
EnumData::Locale GetVoiceLanguageByCountryCode();
EnumData::Locale GetDefaultVoiceLanguage();
// Where a language's voices stand among the resources.
int GetVoiceLanguageIndex(EnumData::Locale voiceLanguage);
// Language flags hold one decimal digit for each language.
bool IsCurrentLanguageSupported(int languageFlags);
std::vector<EnumData::Locale> GetSupportedLanguage(int languageFlags);
// The languages to choose from, each by its own name: those that there are texts for.
std::vector<std::pair<std::string_view, EnumData::Locale>> GetLanguages2Locale();

// An id that names this installation; made at random when first asked for.
std::string GetDeviceId();

}  // namespace Util
