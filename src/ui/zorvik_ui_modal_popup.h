// A popup over everything else: it takes the focus, answers taps beside it and the back key, and is destroyed
// when it closes. Set its grade and background before it is shown.
#pragma once

#include "ui/depth_manager.h"
#include "ui/self_registering.h"

class ZorvikUIModalPopup : public SelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass& type);

    bool HasBg = true;
    bool HasVisibleBg = true;           // otherwise the background only catches taps
    bool IgnoreTappingOutSide = false;  // the back key counts all the same
    DepthManager::Grade DepthGrade = DepthManager::Grade::Normal5th;

    virtual void ShowPanel();
    void ShowNoBgPanel();
    void ShowInvisibleBgPanel();
    // Shows it in place, as a part of another screen.
    void Embed();
    virtual void ClosePanel();

    virtual void OnFocusOn() {}   // again the newest of its grade
    virtual void OnFocusOut() {}  // covered by a newer one
    virtual void OnTappingOutSide() { ClosePanel(); }
    // Presses the popup's own BackButton; one without any takes the key like a tap outside.
    void OnBackKey();

protected:
    void OnAlive(bool alive) override;
    virtual void ShowPanelImpl() {}
    virtual void ClosePanelImpl() {}

    bool m_destoryWhenClose = true;
};

// One that is only hidden when it closes, and cleared before it shows again.
class ZorvikReusableUIModalPopup : public ZorvikUIModalPopup {
public:
    void ShowPanel() override;
    virtual void Reset() = 0;
};
