// What a player wants to see of a list of runes.
#pragma once

#include "core/enums/items.h"
#include "heroes/lists/list_filter_popup.h"

struct UserRuneItem;

class RuneListFilter
    : public ListFilter<RuneListFilter, EnumData::RuneFilterType, EnumData::RuneFilterMode, -1> {
public:
    // What is taken apart by the dozen is chosen anew each time.
    bool Load(Mode mode);
    void Store(Mode mode) const;
    bool IsCheckedFilter(const UserRuneItem& rune) const;

    static const char* GetKey(Category category);
    static const char* GetTitle(Category category);
    static std::vector<Option> GetOptions(Category category);
    static std::vector<Category> GetCategories(Mode mode);
    static std::string GetFilterKey(Mode mode);
    static bool CanChoose(Mode mode, Category category, int value);  // good ones aren't for that
};

class PanelPopupRuneListFilter : public ListFilterPopup<RuneListFilter> {
public:
    static void Describe(engine::ComponentClass& type);
    static ListFilterPopup* Create(Mode mode);

private:
    void OnClickDecomposition() { onClickConfirm(m_filter); }  // stays open, if that comes to nothing
};
