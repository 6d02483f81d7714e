// Which heroes players send into battles against each other, for each field.
#pragma once

#include "core/date_time.h"
#include "core/enums/battle.h"
#include "core/enums/modes.h"
#include "core/json.h"
#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_modal_popup.h"

class ZorvikButton;

struct PvpUnitStatistic {
    int unitId = 0;  // Units id
    int playCount = 0;
    std::string percent = "0.00";  // of all who were sent
    void Read(const JsonObject& json) {
        json.Read("id", unitId);
        json.Read("cnt", playCount);
        json.Read("percent", percent);
    }
};

// Of one field: for each kind the heroes, those who are sent most often first.
struct PvpUnitStatistics {
    std::map<EnumData::PvpUnitStatisticsType, std::vector<PvpUnitStatistic>> statistics;
    DateTime expDateTime;  // asked for anew then

    void Deserialize(const JsonObject& packet);
    const std::vector<PvpUnitStatistic>& operator[](EnumData::PvpUnitStatisticsType type) const;
};

// What the server has told of a mode's fields.
class PvpUnitStatisticsStore {
public:
    static PvpUnitStatisticsStore& Of(EnumData::BattleMode mode);

    // Asks for those of a field, unless they are known; whether they are then.
    engine::RoutineOf<bool> Request(int warId);
    const PvpUnitStatistics* Find(int warId) const;
    std::vector<int> warIds;  // the fields that have any

private:
    explicit PvpUnitStatisticsStore(const char* path) : m_path(path) {}
    const char* m_path;
    std::map<int, PvpUnitStatistics> m_statistics;  // by field
};

class PvpUnitStatisticsPopup : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    // Whoever opens it has asked for the field's statistics.
    static void Show(EnumData::BattleMode battleMode, int warId);

private:
    void ShowPanelImpl() override;
    void OnClickFilter();
    void OnTabChanged(ZorvikButton& tab);
    void UpdateUI();
    void ShowMaps();
    engine::Routine ShowMap(int warId);

    EnumData::BattleMode m_battleMode{};
    int m_warId = 0;
    bool m_isFilter = true;  // only the best players'
    bool m_isLeader = false;
    engine::RoutineHandle m_request;
};

struct RankedUnit {
    PvpUnitStatistic unit;
    int ranking = 1;
    int topCount = 1;  // of who is sent most often
};
class PvpUnitStatisticListItem : public UIReuseScrollViewCell<RankedUnit> {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const RankedUnit& entry) override;

private:
    void OnClick();
    int m_unitId = 0;
};
