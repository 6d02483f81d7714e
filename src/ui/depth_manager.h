// Stacks the open popups: each lies above the last of its grade, with a veil under it that catches taps
// beside it. The newest of a grade has the focus; the newest of all answers the back key.
#pragma once

#include "core/enum.h"
#include "core/singleton.h"

class ZorvikUIModalPopup;

class DepthManager : public SceneSingleton<DepthManager> {
public:
    // The grade's value is its lowest panel depth. Urgent popups can be answered whatever else has stopped
    // the input.
    CLASS_ENUM(Grade, Normal5th = 500, Normal4th = 600, Normal3rd = 700, Normal2nd = 800, Normal1st = 900,
               Urgent5th = 1000, Urgent4th = 1100, Urgent3rd = 1200, Urgent2nd = 1300, Urgent1st = 1400)

    // A popup that is open already comes to the front.
    void PushPopup(ZorvikUIModalPopup& popup);
    void PopPopup(ZorvikUIModalPopup& popup);
    // Closes all popups that are not urgent, before the scene changes or the battle must go on.
    void PopAllNormalPopups();
    // The highest grade of the popups that take all taps. What opens from there is hidden below a lower one.
    Grade highestGrade() const;
    // Sets the colour of the next veil only.
    void SetOneTimeCustomBgColor(engine::Color color) { m_nextVeilColor = color; }

    void OnDestroyed() override;

private:
    struct Tap {
        double time;         // in seconds since the client's start
        engine::Vec2 place;  // in pixels of the screen
    };
    struct Entry {
        engine::Ref<ZorvikUIModalPopup> popup;
        Grade grade;
        std::optional<Tap> openingTap;  // none when the popup has opened by itself
    };

    static std::optional<Tap> CurrentTap();
    // Whether the second tap is part of a double tap, which mustn't close what the first tap has opened.
    static bool IsDoubleTap(const std::optional<Tap>& first, const std::optional<Tap>& second);
    std::vector<Entry>::iterator Find(const ZorvikUIModalPopup* popup);
    // Takes a popup off the stack and gives its grade; none if it wasn't open.
    std::optional<Grade> TakeOut(ZorvikUIModalPopup& popup);
    void AddVeil(ZorvikUIModalPopup& popup, int depth);
    static void OnTappingVeil(ZorvikUIModalPopup& popup);
    ZorvikUIModalPopup* NewestOf(Grade grade) const;
    bool HasUrgentPopup() const;

    std::vector<Entry> m_open;  // open popups, the newest last
    std::optional<engine::Color> m_nextVeilColor;
};
