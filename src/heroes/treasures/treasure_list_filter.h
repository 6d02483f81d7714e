// The filter for lists of treasures.
#pragma once

#include "core/enums/items.h"
#include "heroes/lists/list_filter.h"

class UserItem;

class TreasureListFilter
    : public ListFilter<TreasureListFilter, EnumData::TreasureFilterType, EnumData::TreasureFilterMode, -1> {
public:
    bool IsCheckedFilter(const UserItem& treasure) const;

    static const char* GetKey(Category category);
    static const char* GetTitle(Category category);
    static std::vector<Option> GetOptions(Category category);
    static std::vector<Category> GetCategories(Mode mode);
    static std::string GetFilterKey(Mode mode);
    // Lists for changing effects only offer enhancement levels that have a place for one.
    static bool CanChoose(Mode mode, Category category, int value);
};
