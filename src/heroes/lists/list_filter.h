// The base class of list filters: for each category it has the options that the player has chosen. Each
// list's choice is stored on the device. A filter describes its categories:
//
//     class HeroListFilter
//         : public ListFilter<HeroListFilter, EnumData::DeckFilterType, EnumData::FilterMode, 0> {
//         static const char* GetKey(Category category);  // the name in the stored choice
//         static const char* GetTitle(Category category);
//         static std::vector<Option> GetOptions(Category category);  // "all" comes first
//         static std::vector<Category> GetCategories(Mode mode);  // in the order of the popup
//         static std::string GetFilterKey(Mode mode);  // the key in the device's preferences
//     };
#pragma once

#include "core/dictionary.h"
#include "core/json.h"
#include "core/texts/localized_text.h"
#include "engine/application.h"
#include "engine/device/preferences.h"

struct ListFilterOption {
    int value;
    LocalizedText label;
};

template <class Filter, class CategoryType, class ModeType, int allOptions>
class ListFilter {
public:
    using Category = CategoryType;
    using Mode = ModeType;  // the kind of list that is filtered
    using Option = ListFilterOption;
    static constexpr int all = allOptions;  // the option "all", which is chosen while all others are

    void InitData(Mode mode) {  // chooses all options, so that everything passes
        data.Clear();
        for (const Category category : Filter::GetCategories(mode)) data[category] = AllValues(category);
    }

    // Loads the stored choice. When that can't be read, everything passes, and the result is false.
    bool Load(Mode mode) {
        InitData(mode);
        const std::string stored = engine::Stored().GetText(Filter::GetFilterKey(mode));
        if (stored.empty()) return true;
        try {
            const json::value parsed = ParseJson(stored);
            const JsonObject chosen = JsonObject(parsed).Object("data");
            for (auto& [category, values] : data) chosen.Read(Filter::GetKey(category), values);
            return true;
        } catch (const JsonError&) {
            InitData(mode);
            return false;
        }
    }
    void Store(Mode mode) const {
        JsonWriter writer;
        writer.BeginObject();
        writer.Key("data");
        writer.BeginObject();
        for (const auto& [category, values] : data) writer.Write(Filter::GetKey(category), values);
        writer.EndObject();
        writer.EndObject();
        engine::Stored().SetText(Filter::GetFilterKey(mode), writer.text());
    }

    bool IsChosen(Category category, int value) const {
        const Values* const chosen = data.Find(category);
        return chosen && std::ranges::count(*chosen, value) > 0;
    }
    void Choose(Category category, int value, bool isChosen) {
        const Values options = AllValues(category);
        Values& chosen = data[category];
        if (value == all) {
            chosen = isChosen ? options : Values();
            return;
        }
        std::erase(chosen, all);
        std::erase(chosen, value);
        if (isChosen) chosen.push_back(value);
        if (chosen.size() + 1 == options.size()) chosen.push_back(all);
    }
    // False for options that make no sense in a list; the popup disables them.
    static bool CanChoose(Mode, Category, int /*value*/) { return true; }

protected:
    using Values = std::vector<int>;
    static Values AllValues(Category category) {
        Values values;
        for (const Option& option : Filter::GetOptions(category)) values.push_back(option.value);
        return values;
    }
    Dictionary<Category, Values> data;
};
