// Covers the screen while the server works on something that takes long, and tells how far it is. It is there
// as long as one of these lives:
//
//     AutoClearIndicator progress(AutoClearIndicator::Work::Expedition, first.name, count);
//     …
//     progress.UpdateState(next.name);
#pragma once

#include "core/enum.h"
#include "ui/zorvik_ui_modal_popup.h"

class AutoClearIndicatorPanel;

class AutoClearIndicator {
public:
    CLASS_ENUM(Work, StateClear, Expedition, GuildWarWait, GuildWarAttend)

    // The name is a key, of what is being cleared.
    explicit AutoClearIndicator(Work work, std::string_view name = {}, int totalCount = 0);
    ~AutoClearIndicator();
    AutoClearIndicator(const AutoClearIndicator&) = delete;
    void UpdateState(std::string_view name);  // the next one begins

private:
    engine::Ref<AutoClearIndicatorPanel> m_panel;
};

// Only what it waits for takes it away.
class AutoClearIndicatorPanel : public ZorvikUIModalPopup {
public:
    void OnUpdate() override;
    void OnTappingOutSide() override {}

private:
    friend AutoClearIndicator;
    AutoClearIndicator::Work m_work{};
    std::string m_name;
    int m_totalCount = 0, m_currentCount = 1;
};
