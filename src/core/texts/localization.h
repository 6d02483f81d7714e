// Translates. Code and data speak Korean; a table with a column for each language knows the rest, and what it
// lacks stays Korean.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "core/enums/platform.h"
#include "engine/objects/callback.h"

namespace Localization {

using EnumData::Locale;

// The main table, loaded once until the next Clear.
void Load();
bool Reload();
void Clear();

// The player's language: the build's own, or the stored one in a global build. A new one shows fully after
// the client has started again, since the tables keep the column that they were read for.
Locale language();
void SetLanguage(Locale language);
const std::vector<std::string>& knownLanguages();

// The translation, or the key when there is none.
std::string Get(std::string_view key);

// Texts of the running event script, and of the tutorial's. They stand before those of the main table.
const std::string& eventScriptName();
void SetEventScriptName(std::string_view name);
const std::string& tutorialScriptName();
void SetTutorialScriptName(std::string_view name);
void ClearEventDictionary();
void LoadEventCSVData(std::string_view scriptName);
void LoadExtraLocalizationCSVData();  // delivered with patches

// The language's name for dates and sorting, such as "ko-KR", and its order of texts: below, equal or above
// 0.
const std::string& currentCulture();
int CompareTexts(std::string_view a, std::string_view b);

// Raised when shown texts have to be built again.
extern engine::Event<> changed;

}  // namespace Localization
