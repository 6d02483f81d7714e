// Where popups stand: each above the last of its grade, with a veil under it that catches taps beside it. The
// newest of a grade has the focus; the newest of all answers the back key.
#pragma once

#include "core/enum.h"
#include "core/singleton.h"

class ZorvikUIModalPopup;

class DepthManager : public SceneSingleton<DepthManager> {
public:
    // The lowest panel depth of a grade. Urgent popups can be answered whatever else has stopped the input.
    CLASS_ENUM(Grade, Normal5th = 500, Normal4th = 600, Normal3rd = 700, Normal2nd = 800, Normal1st = 900,
               Urgent5th = 1000, Urgent4th = 1100, Urgent3rd = 1200, Urgent2nd = 1300, Urgent1st = 1400)

    // False for a popup that the tutorial hides.
    bool PushPopup(ZorvikUIModalPopup& popup);
    void PopPopup(ZorvikUIModalPopup& popup);
    // Closes all that are not urgent, before the scene changes or the battle must go on.
    void PopAllNormalPopups();
    // The next veil's colour, once.
    void SetOneTimeCustomBgColor(engine::Color color) { m_nextVeilColor = color; }

    void OnDestroyed() override;

private:
    using Popups = std::vector<ZorvikUIModalPopup*>;  // the oldest first

    void AddVeil(ZorvikUIModalPopup& popup, int depth);
    bool HasUrgentPopup() const;

    std::map<Grade, Popups> m_popups;
    std::optional<engine::Color> m_nextVeilColor;
};
