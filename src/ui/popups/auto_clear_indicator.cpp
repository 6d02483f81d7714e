/*
 * Ties a covering panel to the life of a plain object: the constructor makes and shows the panel,
 * UpdateState moves its name and count on, and the destructor closes it. The panel builds its text
 * anew in each update from those fields, so UpdateState never touches the label. Without a panel
 * the indicator does nothing.
 */
#include "ui/popups/auto_clear_indicator.h"

#include "core/looks/prefabs_lib.h"
#include "engine/application.h"
#include "ui/construction.h"
#include "ui/widget_util.h"

COMPONENT(AutoClearIndicatorPanel)

AutoClearIndicator::AutoClearIndicator(Work work, std::string_view name, int totalCount)
    : m_panel(Util::InstantiateOnUIRoot<AutoClearIndicatorPanel>(
          PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/AutoClearIndicator"))) {
    if (!m_panel) return;
    m_panel->m_work = work;
    m_panel->m_name = name;
    m_panel->m_totalCount = totalCount;
    m_panel->ShowPanel();
}
AutoClearIndicator::~AutoClearIndicator() {
    if (m_panel) m_panel->ClosePanel();
}
void AutoClearIndicator::UpdateState(std::string_view name) {
    if (!m_panel) return;
    m_panel->m_name = name;
    // The count starts at 1 for the name given to the constructor, so with a total of 3 the first
    // call leads to 2/3.
    ++m_panel->m_currentCount;
}

// Dots that come and go show that the work still goes on.
void AutoClearIndicatorPanel::OnUpdate() {
    constexpr double step = 0.5;
    const double time = engine::Application::instance().time().sinceStart;
    // The quotient counts half seconds: at 1.2 s it is 2, which gives three dots, and at 1.5 s it
    // is 3, which gives one again.
    const std::string dots(static_cast<std::size_t>(time / step) % 3 + 1, '.');
    const std::string name = LocalizedText(m_name).Build();
    const auto text = [&]() -> LocalizedText {
        switch (m_work) {
            case AutoClearIndicator::Work::StateClear:
                return {"[FFE400]{0}[-] 토벌 중{1}", name, dots};
            case AutoClearIndicator::Work::GuildWarWait:
                return "[FFE400]공성전[-] 입장 중";
            case AutoClearIndicator::Work::GuildWarAttend:
                return "[FFE400]선전포고[-] 진행 중";
            default:
                return {"[FFE400]{0}[-] 원정 정산 중({1}/{2}){3}", name, m_currentCount, m_totalCount, dots};
        }
    };
    Util::SetUILabel(object().Find("Desc"), text());
}
