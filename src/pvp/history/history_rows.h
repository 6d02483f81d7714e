// The rows of the history's lists.
#pragma once

#include <memory>

#include "core/texts/localized_text.h"
#include "ui/ui_reuse_grid.h"

class UserInfo;
class UserTown;
struct BattleList;

// A row is one of these: a heading, a place that can be attacked, or the battles that were fought for a town.
struct HistoryRow {
    const char* heading = "";
    int townId = 0;         // Towns id
    int battleFieldId = 0;  // BattleFields id
    int shamBattles = 0;    // practice battles that can be fought now
    std::shared_ptr<BattleList> battles = {};
};

class BattleListItem : public UIReuseScrollViewCell<HistoryRow> {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const HistoryRow& row) override;
    const BattleList* battles() const { return m_row.battles.get(); }

private:
    void ShowTown();
    void ShowOwner();
    void ShowBattles() const;
    void ShowLook() const;
    void ShowPlace(int stateId, std::string_view name) const;
    void OnClick();

    HistoryRow m_row;
    std::shared_ptr<UserTown> m_town;
};

// A storybook (by its id), with the next scenario that isn't won yet of each level.
class HistoryEventStorybookInfoListItem : public UIReuseScrollViewCell<int> {
public:
    void UpdateData(const int& storybookId) override;
};
