// Small drop-down lists with the orders or filters of a list. They are hidden parts of the list's screen,
// whose handler applies a choice and closes them.
#pragma once

#include "core/dictionary.h"
#include "core/enums/items.h"
#include "core/enums/screens.h"
#include "core/texts/localized_text.h"
#include "engine/objects/callback.h"
#include "ui/self_registering.h"

class ListSortPopup : public SelfRegister2UIComponentsBehaviour {
public:
    // registers Close, which templates bind to the area around the list
    static void Describe(engine::ComponentClass& type);

    void Close();

protected:
    struct Choice {
        int value;
        LocalizedText label;
    };
    // The current choice is marked, and scrolled to.
    void ShowChoices(const std::vector<Choice>& choices, int current,
                     const engine::Callback<void(int)>& choose);
    template <class Value>
    static engine::Callback<void(int)> Typed(engine::Callback<void(Value)> choose) {
        return [choose](int value) { choose(Value{value}); };
    }
};

// The orders of the deck's hero list, except for `excluded`.
class PanelHeroDeckListSort : public ListSortPopup {
public:
    using SortType = EnumData::SortType;
    void Show(SortType current, engine::Callback<void(SortType)> choose,
              const std::vector<SortType>& excluded);
};

// A drop-down list of all members of an enumeration.
class PanelHeroListSort : public ListSortPopup {
public:
    template <Enumeration E>
    void Show(E current, engine::Callback<void(E)> choose) {
        std::vector<Choice> choices;
        for (const EnumMember& member : TableOf<E>().members())
            choices.push_back({member.value, EnumData::GetEnumDescription(E{member.value})});
        ShowChoices(choices, ToInt(current), Typed(std::move(choose)));
    }
};

// The item kinds that a shop offers.
class PanelItemListSort : public ListSortPopup {
public:
    using FilterType = EnumData::ItemFilterType;
    void Show(FilterType current, engine::Callback<void(FilterType)> choose,
              const Dictionary<FilterType, std::vector<EnumData::ItemSlotType>>& offered);
};

class PanelInventoryListSort : public ListSortPopup {
public:
    using SortType = EnumData::InvenItemSortType;
    void Show(SortType current, engine::Callback<void(SortType)> choose);
};
