/*
 * Keeps the translation tables in one shared store and looks keys up in them. Load reads the main
 * table, whose header row fixes the order of the languages; the tables of event scripts, tutorials
 * and patches are read by that order into maps of their own. A map holds one text for a key, taken
 * from the column of the language at the time of reading, so a change of language reaches the
 * texts when their tables are read again. Until a table has set a column, Get hands back its key.
 */
#include "core/texts/localization.h"

#include <unicode/coll.h>

#include "core/resource_manager.h"
#include "core/restart.h"
#include "core/texts/csv.h"
#include "core/texts/languages.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "engine/drawing/font.h"
#include "engine/known_texts.h"
#include "patch/asset_bundles.h"

namespace Localization {

engine::Event<> changed;

// Hooks Clear into the steps of a restart while static objects are set up; the flag only gives the
// call a place to run.
static const bool clearsOnRestart = Steps<RestartStep>::Fill(RestartStep::clearLocalisation, [] { Clear(); });

namespace {

// Transparent, so that Get can search with a string_view without building a std::string for each
// map.
struct Hash : std::hash<std::string_view> {
    using is_transparent = void;
};
using Texts = std::unordered_map<std::string, std::string, Hash, std::equal_to<>>;

// One below the first language, so that the + 1 in LoadCSV's cell() lands on cell 0, the key.
constexpr int none = -1;

struct {
    bool loaded = false;
    Texts main, event, tutorial, extra;
    std::vector<std::string> columns;  // languages of the main table; the others are read in its order
    int column = none;                 // the column of the player's language
    int fallback = none;               // the column that fills empty cells of the player's language
    // NONE until language() works it out.
    Locale language = Locale::NONE;
    std::string culture = "en-US";
    // Built by CompareTexts when first needed, and dropped when the language changes.
    std::unique_ptr<icu::Collator> order;
    std::string eventScript, tutorialScript;
} store;

std::string_view CultureOf(Locale language) {
    switch (language) {
        case Locale::ZH_TW:
            return "zh-TW";
        case Locale::ZH_CN:
        case Locale::GL_CN:
            return "zh-CN";
        case Locale::JA_JP:
            return "ja-JP";
        case Locale::KO_KR:
            return "ko-KR";
        case Locale::EN_US:
            return "en-US";
        case Locale::TH_TH:
            return "th-TH";
        default:
            return store.culture;
    }
}

// Changes the language and its culture, but not the column, the stored choice or the font, which
// are left to Select. The collator was built for the old culture, so it has to go too.
void Become(Locale language) {
    if (store.language == language) return;
    store.language = language;
    store.culture = CultureOf(language);
    store.order.reset();
}

// Counts without the key's cell: under the header "key,A,B" the language B is column 1 and stands
// in cell 2 of a row.
int ColumnOf(Locale language) {
    const auto found = std::ranges::find(store.columns, language, Util::GetLanguageByFullLanguageName);
    return found == store.columns.end() ? none : static_cast<int>(found - store.columns.begin());
}

// Adds a table's rows to a map without emptying it first, and sets the column and the fallback for
// the whole store. False means that there was no table, or no header with a language in it; the
// store is then unchanged.
bool LoadCSV(const std::optional<std::string>& table, Texts& texts) {
    if (!table) return false;
    CsvReader reader(*table);
    std::vector<std::string> cells;
    if (!reader.Read(cells) || cells.size() < 2) return false;
    // The first table read after Reload has emptied the list decides the order. Later headers are
    // skipped without being compared, so those tables must have their languages in the same order.
    if (store.columns.empty()) store.columns.assign(cells.begin() + 1, cells.end());

    const Locale language = Localization::language();
    store.column = ColumnOf(language);
    store.fallback = none;
    // The two Chinese columns fill each other's empty cells.
    if (store.column != none && language == Locale::GL_CN) store.fallback = ColumnOf(Locale::ZH_CN);
    if (store.column != none && language == Locale::ZH_CN) store.fallback = ColumnOf(Locale::GL_CN);

    // A row that ends before the column gives an empty text, which lets the fallback step in.
    const auto cell = [&cells](int column) {
        const auto at = static_cast<std::size_t>(column + 1);
        return at < cells.size() ? cells[at] : std::string();
    };
    while (reader.Read(cells)) {
        if (cells.size() < 2 || cells[0].empty()) continue;
        std::string text = cell(store.column);  // without a column, the key itself
        if (text.empty() && store.fallback != none) text = cell(store.fallback);
        // A key that comes again, in this table or a later one for the same map, replaces the
        // earlier text.
        texts.insert_or_assign(cells[0], std::move(text));
    }
    return true;
}

void LoadTable(std::string_view path, Texts& texts) {
    LoadCSV(ResourceManager::instance().LoadResource<std::string>(std::string(path) + ".csv"), texts);
}

// LoadTable adds its own ending, so the script "A" is read from "Events/Localization/A.xml.csv".
std::string ScriptTable(std::string_view script) {
    return "Events/Localization/" + std::string(script) + ".xml";
}

// Refuses a language that the main table has no column for, and then changes nothing. Texts
// already in the maps stay as they are.
bool Select(Locale language) {
    const int column = store.main.empty() ? none : ColumnOf(language);
    if (column == none) return false;
    store.column = column;
    Become(language);
    engine::Stored().SetText("Language", EnumName(language));
    engine::Fonts::Current().ChooseLanguage(Util::GetLocaleTo2letter(language));
    // Raised last, so that listeners already find the new language and font in place.
    changed.Raise();
    return true;
}

}  // namespace

void Load() {
    if (store.loaded) return;
    // Set before reading, so a failed read isn't tried again until Clear.
    store.loaded = true;
    Reload();
    // SetLanguage would do nothing here, as the language is already the current one; Select still
    // has to set the font and raise the event.
    Select(language());
}

// Empties the list of languages as well, so that the new header can set it. The event, tutorial
// and extra texts stay.
bool Reload() {
    store.main.clear();
    store.columns.clear();
    std::optional<std::string> table = AssetBundles::ReadDefaultLocalization();
    if (!table) table = ResourceManager::instance().LoadResource<std::string>("Localization.csv");
    return LoadCSV(table, store.main);
}

// Without a column Get returns keys until a table is read again. The language and the list of
// columns are kept.
void Clear() {
    store.loaded = false;
    store.eventScript.clear();
    store.tutorialScript.clear();
    for (Texts* texts : {&store.main, &store.event, &store.tutorial, &store.extra}) texts->clear();
    store.column = store.fallback = none;
}

// Worked out on the first call and remembered from then on, except in the default case, which
// answers Korean without storing it.
Locale language() {
    if (store.language == Locale::NONE) {
        switch (Util::GetCountryCode()) {
            case EnumData::CountryCode::TWN:
                Become(Locale::ZH_TW);
                break;
            case EnumData::CountryCode::CHN:
                Become(Locale::ZH_CN);
                break;
            case EnumData::CountryCode::JPN:
                Become(Locale::JA_JP);
                break;
            case EnumData::CountryCode::KOR:
                Become(Locale::KO_KR);
                break;
            case EnumData::CountryCode::GLB: {
                const std::string stored = engine::Stored().GetText("Language");
                const EnumMember* const known = TableOf<Locale>().Find(stored);
                // A stored name that the enumeration doesn't know, such as an empty one on a first
                // start, gives way to the device's language.
                Become(known ? static_cast<Locale>(known->value) : Util::GetDeviceLangauge());
                break;
            }
            default:
                return Locale::KO_KR;
        }
    }
    // Vietnamese is replaced by English in the store itself, whether it came from the preferences,
    // the device or Select.
    if (store.language == Locale::VI_VN) Become(Locale::EN_US);
    return store.language;
}

void SetLanguage(Locale language) {
    if (language != Localization::language()) Select(language);
}

const std::vector<std::string>& knownLanguages() { return store.columns; }

// The first map that has the key decides. If its text is empty, the key comes back, even when a
// later map has a translation.
std::string Get(std::string_view key) {
    if (store.column == none) return std::string(key);
    for (const Texts* texts : {&store.tutorial, &store.event, &store.extra, &store.main}) {
        const auto found = texts->find(key);
        if (found != texts->end()) return found->second.empty() ? std::string(key) : found->second;
    }
    return std::string(key);
}

// The comma expression installs the hook during static setup and yields true. A text whose
// translation equals its key counts as unknown.
static const bool knowsTexts = (
    text::isKnownText = [](std::string_view text) { return Get(text) != text; }, true);

const std::string& eventScriptName() { return store.eventScript; }
// Texts of an earlier script stay in the map, and the new ones replace those with the same key;
// ClearEventDictionary removes them all.
void SetEventScriptName(std::string_view name) {
    if (store.eventScript == name) return;
    store.eventScript = name;
    LoadEventCSVData(name);
}

const std::string& tutorialScriptName() { return store.tutorialScript; }
void SetTutorialScriptName(std::string_view name) {
    if (store.tutorialScript == name) return;
    store.tutorialScript = name;
    LoadTable(ScriptTable(name), store.tutorial);
}

// The names go too, since setting the same name again would otherwise load nothing.
void ClearEventDictionary() {
    store.event.clear();
    store.tutorial.clear();
    store.eventScript.clear();
    store.tutorialScript.clear();
}

void LoadEventCSVData(std::string_view scriptName) { LoadTable(ScriptTable(scriptName), store.event); }
void LoadExtraLocalizationCSVData() { LoadTable("Events/Localization/ExtraLocalization", store.extra); }

const std::string& currentCulture() { return store.culture; }

// Keeps the collator between calls, because sorting compares many times. After a failure the
// pointer stays null, so the next call tries again.
int CompareTexts(std::string_view a, std::string_view b) {
    UErrorCode error = U_ZERO_ERROR;
    if (!store.order) {
        store.order.reset(
            icu::Collator::createInstance(icu::Locale::forLanguageTag(store.culture, error), error));
        if (U_FAILURE(error)) throw std::runtime_error("no order of texts for " + store.culture);
    }
    return store.order->compareUTF8({a.data(), static_cast<std::int32_t>(a.size())},
                                    {b.data(), static_cast<std::int32_t>(b.size())}, error);
}

}  // namespace Localization
