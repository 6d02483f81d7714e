// PopupBattleFieldUnitList is where the player picks defenders for a battle field. Heroes at home on the
// field's ground stand at the top. Part of PanelBattleFieldDefense.
#pragma once

#include "ui/ui_reuse_grid.h"

struct HeroListSettings;
class UserUnit;
class ZorvikButton;

class PopupBattleFieldUnitList : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnLateUpdate() override;

private:
    using Heroes = std::vector<std::shared_ptr<UserUnit>>;

    void OnPicksChanged() { m_isOld = true; }
    void OnTabChanged(ZorvikButton& tab);
    void UpdateTabUI();
    void UpdateUnitGrid();
    void UpdateUI();
    Heroes SortUnits(Heroes heroes) const;

    void OnClickHero(UserUnit& hero);
    void OnClickDefense();
    void OnClickBtnAutoAssign();
    void OnClickBtnAutoAssignCancel();
    void OnClickQuickDefense();
    static engine::Routine AskForQuickDeck();

    std::shared_ptr<HeroListSettings> m_list;
    bool m_isOld = false;
    int m_sortTileId = 0;
};
