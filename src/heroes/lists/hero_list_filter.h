// What a player wants to see of a list of heroes: for each of ten categories the options that are chosen.
// Each list keeps its own on the device.
#pragma once

#include "core/dictionary.h"
#include "core/enums/screens.h"
#include "core/localized_text.h"

class UserUnit;

class HeroListFilter {
public:
    using Category = EnumData::DeckFilterType;
    using Mode = EnumData::FilterMode;  // whose list it is

    void InitData(Mode mode);  // everybody passes
    // As the player has left it. False, and everybody passes, when what was stored can't be read.
    bool Load(Mode mode);
    void Store(Mode mode) const;

    bool IsCheckedFilter(const UserUnit& hero) const;

    struct Option {
        int value;
        LocalizedText label;
    };
    static constexpr int all = 0;
    // The first one is "all", which is chosen as long as all others are.
    static std::vector<Option> GetOptions(Category category);
    // In the order in which the player reads them.
    static std::vector<Category> GetCategories(Mode mode);
    bool IsChosen(Category category, int value) const;
    void Choose(Category category, int value, bool isChosen);

    static int GetUnitGradeValue(int unitId);  // 1 (S) to 5 (D)

private:
    using Values = std::vector<int>;
    Dictionary<Category, Values> data;
};
