/*
 * Answers which languages, voices, platforms and markets apply to this client. Most answers come
 * from two tables, one by the country code and one by the locale, with Korean as the usual
 * fallback. The default voice and the check of the current language also depend on the language
 * set in Localization, so they change along with it. Sets of platforms, markets and languages
 * arrive as decimal flags, one digit for each member. The device id is made once and kept in the
 * preferences.
 */
#include "core/texts/languages.h"

#include <unicode/uloc.h>

#include <random>

#include "core/texts/localization.h"
#include "engine/application.h"
#include "engine/device/preferences.h"

using EnumData::CountryCode;
using EnumData::Locale;

namespace {

struct Country {
    CountryCode code;
    std::string_view threeLetters;
    std::vector<std::string_view> nations, languages, voices;  // languages and voices: besides Korean
};

// The row for the current country code. A code without a row gets an empty one that still goes by
// the letters KOR.
const Country& ThisCountry() {
    static const Country countries[] = {
        {CountryCode::TWN, "TWN", {"TW"}, {"TW"}, {"TW"}},
        {CountryCode::CHN, "CHN", {"CN"}, {"CN"}, {"CN"}},
        {CountryCode::JPN, "JPN", {"JP"}, {"JP"}, {"JP"}},
        {CountryCode::KOR, "KOR", {"KR"}, {}, {}},
        {CountryCode::GLB,
         "GLB",
         {"JP", "TW", "GL"},
         {"US", "GC", "TW", "VN", "TH", "JP"},
         {"US", "CN", "JP", "TW"}},
    };
    static const Country other{CountryCode::NONE, "KOR", {}, {}, {}};
    const auto found = std::ranges::find(countries, Util::GetCountryCode(), &Country::code);
    return found == std::end(countries) ? other : *found;
}

// One row for each locale. Simplified Chinese has two, ZH_CN and GL_CN, which differ in letters
// and voice.
struct Language {
    Locale locale;
    std::string_view fullName, twoLetters;
    Locale voice;  // the voices' language until the player chooses one
};
constexpr Language languages[] = {
    {Locale::KO_KR, "Korean", "KR", Locale::KO_KR},
    {Locale::JA_JP, "Japanese", "JP", Locale::JA_JP},
    {Locale::ZH_CN, "Simplipied Chinese", "CN", Locale::EN_US},
    {Locale::ZH_TW, "Tranditional Chinese", "TW", Locale::JA_JP},
    {Locale::EN_US, "English", "US", Locale::EN_US},
    {Locale::VI_VN, "Vietnamese", "VN", Locale::EN_US},
    {Locale::TH_TH, "Thai", "TH", Locale::EN_US},
    {Locale::GL_CN, "Global Simplified Chinese", "GC", Locale::ZH_CN},
};

// Null for a locale without a row; the callers each choose their own fallback.
const Language* Find(Locale locale) {
    const auto found = std::ranges::find(languages, locale, &Language::locale);
    return found == std::end(languages) ? nullptr : found;
}

std::vector<std::string_view> KoreanAnd(const std::vector<std::string_view>& others) {
    std::vector<std::string_view> all{"KR"};
    all.insert(all.end(), others.begin(), others.end());
    return all;
}

// Reads one decimal digit, counted from the right: for a locale with the number 3, flags of 1101
// are cut to 11, and the answer is 1.
int FlagOf(int flags, Locale locale) {
    for (int i = 1; i < ToInt(locale); ++i) flags /= 10;
    return flags % 10;
}

}  // namespace

namespace Util {

// The positions match the order of the table in ThisCountry. Unknown codes share 3 with KOR.
int GetCountryCodeIndex() {
    switch (GetCountryCode()) {
        case CountryCode::TWN:
            return 0;
        case CountryCode::CHN:
            return 1;
        case CountryCode::JPN:
            return 2;
        case CountryCode::GLB:
            return 4;
        default:
            return 3;
    }
}

std::string_view GetCountryCodeTo3letter() { return ThisCountry().threeLetters; }
std::vector<std::string_view> GetSupportNations() { return ThisCountry().nations; }
std::vector<std::string_view> GetSupportLanguages() { return KoreanAnd(ThisCountry().languages); }
std::vector<std::string_view> GetSupportVoiceLanguages() { return KoreanAnd(ThisCountry().voices); }
int GetAutoProcessDefaultSetting() { return IsValidCountryCode(CountryCode::JPN) ? 0 : 1; }

bool OpenedContentByPlatformTypes(std::span<const EnumData::PlatformType> platforms) {
    return std::ranges::find(platforms, GetPlatformType()) != platforms.end();
}

// The platform's number is itself the divisor, so it has to be a power of ten: with 100, flags of
// 1101 become 11, whose last digit 1 means open.
bool OpenedContentByPlatformTypeCode(int platformFlags) {
    return platformFlags / ToInt(GetPlatformType()) % 10 == 1;
}

// Turns a market into the place of its digit: the value 2 gives 100. An unknown name gives 0, and
// "EDT" gives -1.
int GetMarketCode(std::string_view marketName) {
    if (marketName == "EDT") return -1;
    const EnumMember* const market = TableOf<EnumData::MarketType>().Find(marketName);
    int code = market ? 1 : 0;
    for (int i = 0; market && i < market->value; ++i) code *= 10;
    return code;
}

bool IsValidMarket(int marketFlags, std::string_view marketName) {
    const int code = GetMarketCode(marketName);
    // The check for a code above 0 comes first, since an unknown market would divide by zero.
    return code > 0 && marketFlags / code % 10 == 1;
}

Locale GetLanguageByFullLanguageName(std::string_view name) {
    // The table spells these two names differently, so the usual spelling is matched ahead of it.
    if (name == "Simplified Chinese") return Locale::ZH_CN;
    if (name == "Traditional Chinese") return Locale::ZH_TW;
    const auto found = std::ranges::find(languages, name, &Language::fullName);
    return found == std::end(languages) ? Locale::KO_KR : found->locale;
}

std::string_view GetFullLanguageName(Locale language) {
    const Language* const found = Find(language);
    return found ? found->fullName : "Korean";
}

std::string_view GetLocaleTo2letter(Locale language) {
    const Language* const found = Find(language);
    return found ? found->twoLetters : "KR";
}

// Goes by the start of ICU's default locale, such as "ko_KR". A language that isn't tested for,
// Japanese included, gets English.
Locale GetDeviceLangauge() {
    const std::string_view device = uloc_getDefault();
    if (device.starts_with("zh")) {
        // Either the region or the script can mark simplified Chinese, as in "zh_CN" or
        // "zh_Hans_SG".
        const bool isSimplified = device.find("CN") != device.npos || device.find("Hans") != device.npos;
        return isSimplified ? Locale::GL_CN : Locale::ZH_TW;
    }
    if (device.starts_with("ko")) return Locale::KO_KR;
    if (device.starts_with("th")) return Locale::TH_TH;
    if (device.starts_with("vi")) return Locale::VI_VN;
    return Locale::EN_US;
}

Locale GetVoiceLanguageByCountryCode() {
    switch (GetCountryCode()) {
        case CountryCode::TWN:
            return Locale::ZH_TW;
        case CountryCode::CHN:
            return Locale::ZH_CN;
        case CountryCode::JPN:
            return Locale::JA_JP;
        case CountryCode::GLB:
            // The one country code whose voice follows the language of the texts; the others have
            // a fixed one.
            return GetDefaultVoiceLanguage();
        default:
            return Locale::KO_KR;
    }
}

Locale GetDefaultVoiceLanguage() {
    const Language* const found = Find(Localization::language());
    return found ? found->voice : Locale::EN_US;
}

// The position in a fixed order, so moving an entry changes the numbers callers get. A locale
// outside it shares 0 with English.
int GetVoiceLanguageIndex(Locale voiceLanguage) {
    constexpr Locale order[] = {Locale::EN_US, Locale::ZH_CN, Locale::JA_JP, Locale::KO_KR, Locale::ZH_TW};
    const auto found = std::ranges::find(order, voiceLanguage);
    return found == std::end(order) ? 0 : static_cast<int>(found - std::begin(order));
}

// A digit above 1 counts as supported here, while GetSupportedLanguage takes 1 alone.
bool IsCurrentLanguageSupported(int languageFlags) {
    return FlagOf(languageFlags, Localization::language()) > 0;
}

std::vector<Locale> GetSupportedLanguage(int languageFlags) {
    std::vector<Locale> supported;
    // Walks the locale numbers from ZH_TW to GL_CN, so a locale numbered outside that range is not
    // listed.
    for (int i = ToInt(Locale::ZH_TW); i <= ToInt(Locale::GL_CN); ++i)
        if (FlagOf(languageFlags, static_cast<Locale>(i)) == 1) supported.push_back(static_cast<Locale>(i));
    return supported;
}

std::vector<std::pair<std::string_view, Locale>> GetLanguages2Locale() {
    std::vector<std::pair<std::string_view, Locale>> names{
        {"English", Locale::EN_US}, {"简体中文", Locale::GL_CN}, {"繁體中文", Locale::ZH_TW},
        {"한국어", Locale::KO_KR},  {"日本語", Locale::JA_JP},   {"ไทย", Locale::TH_TH}};
    // Drops each language that no entry of the known languages maps to. Those entries are full
    // names, so they are turned into locales for the comparison.
    std::erase_if(names, [](const auto& language) {
        return std::ranges::count(Localization::knownLanguages(), language.second,
                                  GetLanguageByFullLanguageName) == 0;
    });
    return names;
}

// Returns the stored id, or makes a random one in the 8-4-4-4-12 form of a GUID on the first call.
std::string GetDeviceId() {
    engine::Preferences& preferences = engine::Stored();
    std::string id = preferences.GetText("Guid");
    if (!id.empty()) return id;
    std::random_device random;
    for (const int digits : {8, 4, 4, 4, 12}) {
        if (!id.empty()) id += '-';
        for (int i = 0; i < digits; ++i) id += "0123456789abcdef"[random() % 16];
    }
    preferences.SetText("Guid", id);
    // Flushed right away, so that later runs find the same id.
    preferences.Flush();
    return id;
}

}  // namespace Util
