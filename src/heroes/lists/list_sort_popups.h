// Small drop-down lists of what a list can be sorted or narrowed by. They stand hidden in the screen of their
// list, whose handler applies a choice and closes them.
#pragma once

#include "core/dictionary.h"
#include "core/enums/items.h"
#include "core/enums/screens.h"
#include "core/texts/localized_text.h"
#include "engine/objects/callback.h"
#include "ui/self_registering.h"

class ListSortPopup : public SelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass& type);  // templates bind Close to what lies around the list

    void Close();

protected:
    struct Choice {
        int value;
        LocalizedText label;
    };
    // The current one is marked, and scrolled to.
    void ShowChoices(const std::vector<Choice>& choices, int current,
                     const engine::Callback<void(int)>& choose);
    template <class Value>
    static engine::Callback<void(int)> Typed(engine::Callback<void(Value)> choose) {
        return [choose](int value) { choose(Value{value}); };
    }
};

// Of the battle's deck: what heroes can be sorted by, but for some.
class PanelHeroDeckListSort : public ListSortPopup {
public:
    using SortType = EnumData::SortType;
    void Show(SortType current, engine::Callback<void(SortType)> choose,
              const std::vector<SortType>& excluded);
};

// Of any enumeration: all that it declares.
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

// Of shops: the kinds of items that they have.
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
