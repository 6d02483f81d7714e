// The filter for lists of heroes.
#pragma once

#include "core/enums/screens.h"
#include "heroes/lists/list_filter.h"

class UserUnit;

// The last argument is the value of "all". The labelled options count from 1, so they don't
// collide with it.
class HeroListFilter : public ListFilter<HeroListFilter, EnumData::DeckFilterType, EnumData::FilterMode, 0> {
public:
    bool IsCheckedFilter(const UserUnit& hero) const;

    static const char* GetKey(Category category);
    static const char* GetTitle(Category category);
    static std::vector<Option> GetOptions(Category category);
    static std::vector<Category> GetCategories(Mode mode);
    static std::string GetFilterKey(Mode mode);

    // A higher table grade gives a lower number here; unknown units get 5.
    static int GetUnitGradeValue(int unitId);  // 1 (S) to 5 (D)
};
