// The heroes from whom the deck is made: sorted, and narrowed by the player's filter. Heroes about whom there
// is no choice come first.
#pragma once

#include <set>

#include "core/enums/screens.h"
#include "engine/device/sound.h"
#include "engine/objects/callback.h"

class BattleDeck;
class HeroListFilter;
class UIReuseGrid;
class UserUnit;

class BattleDeckLeftBox : public engine::Component {
public:
    using SortType = EnumData::SortType;
    using UnitPointer = std::shared_ptr<UserUnit>;

    BattleDeckLeftBox();
    ~BattleDeckLeftBox() override;
    static void Describe(engine::ComponentClass& type);

    // Lists the heroes anew in this frame, however often it is asked to.
    void UpdateUI() { m_isOld = true; }
    // Shows what the picks have changed: numbers, costs, who can still go.
    void UpdatePicks();

    // Shows the details of a tapped hero, and picks the hero or takes it out where the rules allow that.
    void SelectUnit(UserUnit& unit, bool scrollToUnit = false);
    const UnitPointer& selectedUserUnit() const { return m_selectedUserUnit; }
    void SetSelectedUserUnit(UnitPointer unit);
    engine::Event<UserUnit*> OnSelectedUnitChanged;
    const std::vector<UnitPointer>& source() const { return m_source; }  // the heroes whom the battle lets in

    SortType curSortType() const { return m_curSortType; }
    void SetSortType(SortType type);  // the present type turns the order round

    void OnEnabled() override;
    void OnDisabled() override;
    void OnLateUpdate() override;

private:
    std::vector<UnitPointer> GetSource() const;
    std::vector<UnitPointer> SortUnits() const;
    void Rebuild();
    void ScrollToSelected() const;
    BattleDeck& deck() const;
    bool IsForBattle() const;
    bool IsForRepresentatives() const;
    void FindDuelUnits();
    void ShowTotalCost() const;
    void ShowMissions() const;
    UIReuseGrid* grid() const;

    void LoadSorting();
    void OpenSorting();
    void OnFilterPress();
    void SetFilter(bool isOn);
    void ShowFilterButton() const;

    SortType m_curSortType = SortType::LEV;
    bool m_reverse = false;
    std::unique_ptr<HeroListFilter> m_filter;
    bool m_turnOnFilter = false;
    bool m_isOld = true;
    // Where the next list begins: at its start after the opening, or at the selected hero.
    bool m_isOpening = false, m_seeksSelected = false;
    std::shared_ptr<struct HeroListSettings> m_list;  // the settings of the list
    std::vector<UnitPointer> m_source, m_listed;
    UnitPointer m_selectedUserUnit;
    std::set<int> m_duelUnits;  // Units ids, read from the script of m_duelMap
    int m_duelMap = 0;          // BattleMaps id
    engine::Ref<engine::AudioSource> m_voice;
    engine::AudioClipPtr m_voiceClip;
};
