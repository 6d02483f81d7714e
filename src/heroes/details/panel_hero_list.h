// A list for choosing one of the player's heroes, with several orders. During a battle it has only those who
// take part.
#pragma once

#include "core/enums/screens.h"
#include "player/units/user_units.h"
#include "ui/self_registering.h"
#include "ui/ui_reuse_grid.h"

class PanelHeroList : public SelfRegister2UIComponentsBehaviour {
public:
    using Choose = engine::Callback<void(std::uint64_t unitSrl)>;
    using SortType = EnumData::SortType;

    static void Describe(engine::ComponentClass& type);

    void Show(std::uint64_t shownUnitSrl, Choose choose);
    void Close() { setVisible(false); }

private:
    UserUnits::List GetOrderedUnits() const;
    void UpdateUI();
    void ShowSortTypes();
    void ToggleDescend();

    std::uint64_t m_shownUnitSrl = 0;
    Choose m_choose;
    SortType m_curSortType = SortType::LEV;
    bool m_isDescend = true;
};

struct HeroListUnitData {
    UserUnits::Pointer unit;
    EnumData::SortType sortType = EnumData::SortType::LEV;
    bool isSelected = false;
    engine::Callback<void()> OnClick;
};

// The row's template is "Prefabs/HeroListUnit".
class HeroListUnit : public UIReuseScrollViewCell<HeroListUnitData> {
public:
    void UpdateData(const HeroListUnitData& data) override;
};
