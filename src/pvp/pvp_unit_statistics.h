// Statistics of the heroes that players send into battles against each other, for each map.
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
    std::string percent = "0.00";  // share of all heroes that were sent
    void Read(const JsonObject& json) {
        json.Read("id", unitId);
        json.Read("cnt", playCount);
        json.Read("percent", percent);
    }
};

// The statistics of a map. Each list begins with the hero that is sent most often.
struct PvpUnitStatistics {
    std::map<EnumData::PvpUnitStatisticsType, std::vector<PvpUnitStatistic>> statistics;
    DateTime expDateTime;  // after this time the statistics are requested again

    void Deserialize(const JsonObject& packet);
    const std::vector<PvpUnitStatistic>& operator[](EnumData::PvpUnitStatisticsType type) const;
};

// The statistics of all maps of a mode, as far as the server has sent them.
class PvpUnitStatisticsStore {
public:
    static PvpUnitStatisticsStore& Of(EnumData::BattleMode mode);

    // Requests the statistics of a map, unless they are known and recent. False if there are none.
    engine::RoutineOf<bool> Request(int warId);
    const PvpUnitStatistics* Find(int warId) const;
    std::vector<int> warIds;  // maps that have statistics

private:
    explicit PvpUnitStatisticsStore(const char* path) : m_path(path) {}
    const char* m_path;
    std::map<int, PvpUnitStatistics> m_statistics;  // by map
};

class PvpUnitStatisticsPopup : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    // The statistics of the map have to be requested before.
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
    bool m_isFilter = true;  // only the best players' heroes are counted
    bool m_isLeader = false;
    engine::RoutineHandle m_request;
};

struct RankedUnit {
    PvpUnitStatistic unit;
    int ranking = 1;
    int topCount = 1;  // playCount of the hero that is sent most often
};
class PvpUnitStatisticListItem : public UIReuseScrollViewCell<RankedUnit> {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const RankedUnit& entry) override;

private:
    void OnClick();
    int m_unitId = 0;
};
