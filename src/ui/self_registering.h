// The bases of all parts of a screen that other code finds by name: panels, buttons, labels, info boxes. Each
// part is registered with UIComponents when it is first shown.
#pragma once

#include "engine/objects/object.h"

class SelfRegister2UIComponentsBehaviour : public engine::Component {
public:
    // Called once after UIComponents has created the screen on demand.
    virtual void OnInit() {}

    void setVisible(bool visible) { object().SetActive(visible); }
    // Enables or disables the object's button, which is grey while disabled. Does nothing while the object is
    // hidden.
    void SetEnable(bool enable);

protected:
    void OnAwake(bool awake) override;

private:
    bool m_isRegistered = false;
};

// A panel that opens and closes in place. Shortcuts close all open panels at once.
class PanelSelfRegister2UIComponentsBehaviour : public SelfRegister2UIComponentsBehaviour {
public:
    virtual void ShowPanel();
    virtual void ClosePanel();
    virtual void ClosePanelByShortcut() { ClosePanel(); }

    // Closes the panels that are open now, the oldest first; panels that open meanwhile stay.
    static void CloseAllPanelByShortcut();
};

class ButtonSelfRegister2UIComponentsBehaviour : public SelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass& type);  // templates bind OnClick
    virtual void OnClick() {}
};
