/*
 * Lets the player pick one of his heroes from a sorted list and reports the choice to whoever
 * opened it. Show stores the callback and the srl to be marked; after that every change of the
 * sort type or direction runs UpdateUI, which orders the heroes and fills the grid anew.
 * HeroListUnit draws one cell and passes its clicks back to the list.
 */
#include "heroes/details/panel_hero_list.h"

#include "battle/units/troop_man.h"
#include "core/loaded_scene_check_util.h"
#include "data/tables/units.h"
#include "heroes/lists/list_sort_popups.h"
#include "player/my_user_data.h"
#include "player/units/compare_func.h"
#include "player/units/unit_sorting.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/unit_ui.h"

COMPONENT(PanelHeroList)
COMPONENT(HeroListUnit)

void PanelHeroList::Describe(engine::ComponentClass& type) {
    type.Operation("ShowSortTypes", &PanelHeroList::ShowSortTypes);
    type.Operation("ToggleDescend", &PanelHeroList::ToggleDescend);
    type.Operation("Close", &PanelHeroList::Close);
}

// The callback is kept until the next Show, so what it refers to must live as long as the list can
// be clicked.
void PanelHeroList::Show(std::uint64_t shownUnitSrl, Choose choose) {
    m_shownUnitSrl = shownUnitSrl;
    m_choose = std::move(choose);
    setVisible(true);
    UpdateUI();
}

void PanelHeroList::ShowSortTypes() {
    auto* const popup = object().GetInChildren<PanelHeroDeckListSort>(true);
    if (!popup) return;
    // The type is stored before UpdateUI, which reads it for the label, the order and the value in
    // each cell.
    popup->Show(m_curSortType,
                {this,
                 [this, popup](SortType chosen) {
                     m_curSortType = chosen;
                     popup->Close();
                     UpdateUI();
                 }},
                {SortType::ENEMY_LEV, SortType::DIFFICULTY});
}
void PanelHeroList::ToggleDescend() {
    m_isDescend = !m_isDescend;
    UpdateUI();
}

UserUnits::List PanelHeroList::GetOrderedUnits() const {
    const UserUnits& mine = *Mine().units;
    // A copy, so that sorting and erasing leave the player's own collection alone.
    UserUnits::List heroes(mine.begin(), mine.end());
    // In a battle only heroes whose troop TroopMan can find are offered.
    if (LoadedSceneCheckUtil::isBattleMap())
        std::erase_if(heroes, [](const UserUnits::Pointer& hero) {
            return !TroopMan::instance().GetUnitBySrl(hero->srl);
        });
    CompareFunc::Sort(heroes, Util::GetSortingFunc(m_curSortType));
    // Turns the whole order round, so heroes that compare as equal change places as well.
    if (m_isDescend) std::ranges::reverse(heroes);
    return heroes;
}

void PanelHeroList::UpdateUI() {
    Util::SetUILabel(object().Find("SortType/Label"), Util::GetSortingLabel(m_curSortType));
    Util::SetUILabel(object().Find("Descend/Label"), m_isDescend ? "내림차순" : "오름차순");
    std::vector<HeroListUnitData> cells;
    for (const UserUnits::Pointer& hero : GetOrderedUnits())
        cells.push_back({hero, m_curSortType, hero->srl == m_shownUnitSrl, {this, [this, srl = hero->srl] {
                                                                                Close();
                                                                                m_choose(srl);
                                                                            }}});
    // The cells are moved into the grid and must not be used afterwards.
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) grid->ChangeItem(std::move(cells));
}

void HeroListUnit::UpdateData(const HeroListUnitData& data) {
    const UserUnit& hero = *data.unit;
    if (auto* const face = object().GetInChildren<UnitUI>(true)) {
        face->SetUserUnit(&hero);
        // Captures a copy, because the handler is called long after the reference may have ended.
        // A click on the face does the same as one on the rest of the cell.
        face->OnClickHandler = [data](UnitUI&) { data.OnClick(); };
    }
    Util::SetUILabel(object().Find("Name"), hero.unitInfo()->name);
    Util::SetUILabel(object().Find("Sort"), {"{0} {1}", Util::GetSortingLabel(data.sortType),
                                             Util::GetSortingValue(hero, data.sortType)});
    Util::SetObjectVisible(object().Find("Select"), data.isSelected);
    // Replaces the former click instead of adding to it: a cell that is filled again for another
    // hero must not report the earlier one too.
    Util::ReplaceButtonClick(&object(), data.OnClick);
}
