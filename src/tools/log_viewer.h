// The developers' tools over whatever runs: what has been logged, ids of the game data by their names, orders
// to live objects, and what helps to try a battle out. Their window (DebugSetting) leads here.
#pragma once

#include "tools/log_records.h"
#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_modal_popup.h"

class LogViewer : public ZorvikUIModalPopup {
public:
    using Record = std::shared_ptr<const MLogData>;

    static void Describe(engine::ComponentClass& type);
    void OnUpdate() override;
    void Select(const MLogData& record);

private:
    void ShowPanelImpl() override;
    void ShowRecords();
    void OnLevel();
    void OnPointer();
    void Save();
    void Find();
    void Run();
    void OnColor(engine::Color color);
    void KillAllEnemies();
    std::string Typed() const;
    void Tell(const std::string& answer) const;

    std::vector<Record> m_records;
    std::int64_t m_lastLine = 0;
    int m_levels = MLogLevelExtention::getAllLevelCode();
};

class LogViewerRow : public UIReuseScrollViewCell<LogViewer::Record> {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const LogViewer::Record& record) override;

private:
    void OnClick();
    LogViewer::Record m_record;
};
