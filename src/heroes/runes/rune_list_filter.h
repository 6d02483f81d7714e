// The filter for lists of runes.
#pragma once

#include "core/enums/items.h"
#include "heroes/lists/list_filter_popup.h"

struct UserRuneItem;

class RuneListFilter
    : public ListFilter<RuneListFilter, EnumData::RuneFilterType, EnumData::RuneFilterMode, -1> {
public:
    // The filter for decomposing many runes isn't stored, so that the player chooses it anew each time.
    bool Load(Mode mode);
    void Store(Mode mode) const;
    bool IsCheckedFilter(const UserRuneItem& rune) const;

    static const char* GetKey(Category category);
    static const char* GetTitle(Category category);
    static std::vector<Option> GetOptions(Category category);
    static std::vector<Category> GetCategories(Mode mode);
    static std::string GetFilterKey(Mode mode);
    // good runes can't be decomposed together with others
    static bool CanChoose(Mode mode, Category category, int value);
};

class PanelPopupRuneListFilter : public ListFilterPopup<RuneListFilter> {
public:
    static void Describe(engine::ComponentClass& type);
    static ListFilterPopup* Create(Mode mode);

private:
    // keeps the popup open, in case nothing is decomposed
    void OnClickDecomposition() { onClickConfirm(m_filter); }
};
