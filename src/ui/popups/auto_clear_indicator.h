// Covers the screen while the server works on something that takes long, and tells how much is done. The
// screen is covered as long as an indicator lives:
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

    // The name of what is being cleared is a text key.
    explicit AutoClearIndicator(Work work, std::string_view name = {}, int totalCount = 0);
    ~AutoClearIndicator();
    AutoClearIndicator(const AutoClearIndicator&) = delete;
    void UpdateState(std::string_view name);  // moves on to the next name

private:
    engine::Ref<AutoClearIndicatorPanel> m_panel;
};

// Only its indicator closes this panel, not the player.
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
