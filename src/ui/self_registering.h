// The bases of everything on a screen that other code finds by name: panels, buttons, labels, info boxes.
// UIComponents knows each of them from when it is first shown.
#pragma once

#include "engine/objects/object.h"

class SelfRegister2UIComponentsBehaviour : public engine::Component {
public:
    // Called once after a screen was created because somebody asked for it.
    virtual void OnInit() {}

    void setVisible(bool visible) { object().SetActive(visible); }
    // Greys the object's button and shuts it off, or opens it again. Nothing happens while it is hidden.
    void SetEnable(bool enable);

protected:
    void OnAwake(bool awake) override;

private:
    bool m_isRegistered = false;
};

// Something that opens and closes in place. All open ones can be closed at once, as shortcuts do.
class PanelSelfRegister2UIComponentsBehaviour : public SelfRegister2UIComponentsBehaviour {
public:
    virtual void ShowPanel();
    virtual void ClosePanel();
    virtual void ClosePanelByShortcut() { ClosePanel(); }

    // Closes those that are open now, the oldest first; what opens meanwhile stays.
    static void CloseAllPanelByShortcut();
};

class ButtonSelfRegister2UIComponentsBehaviour : public SelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass& type);  // templates bind OnClick
    virtual void OnClick() {}
};
