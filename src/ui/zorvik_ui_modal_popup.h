// A popup over everything else: it takes the focus, answers taps beside it and the back key, and is destroyed
// when it closes. Its grade and background are set before it is shown.
#pragma once

#include "ui/depth_manager.h"
#include "ui/self_registering.h"

class ZorvikUIModalPopup : public SelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass& type);

    bool HasBg = true;
    bool HasVisibleBg = true;           // otherwise the background only catches taps
    bool IgnoreTappingOutSide = false;  // the back key still closes the popup
    DepthManager::Grade DepthGrade = DepthManager::Grade::Normal5th;
    bool LiftsOthers = false;  // popups that open over this one, such as its questions, have at least its grade

    virtual void ShowPanel();
    void ShowNoBgPanel();
    void ShowInvisibleBgPanel();
    // Shows the popup in place, as a part of another screen.
    void Embed();
    virtual void ClosePanel();

    virtual void OnFocusOn() {}   // the popup is again the newest of its grade
    virtual void OnFocusOut() {}  // a newer popup covers this one
    virtual void OnTappingOutSide() { ClosePanel(); }
    // Presses the popup's own BackButton; without one the key counts as a tap outside.
    void OnBackKey();

protected:
    void OnAlive(bool alive) override;
    virtual void ShowPanelImpl() {}
    virtual void ClosePanelImpl() {}

    bool m_destoryWhenClose = true;
};

// A popup that is only hidden when it closes, and cleared before it is shown again.
class ZorvikReusableUIModalPopup : public ZorvikUIModalPopup {
public:
    void ShowPanel() override;
    virtual void Reset() = 0;
};
