// The developers' window over a battle, a story or a guild war: what they want to see of it, and whether the
// computer waits for them. F12 opens the window while the developers' screens are on; its switches outlive
// the scene.
#pragma once

#include "engine/objects/object.h"

class DebugSetting : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    static inline bool isShowTileBorder = false, isShowGridPos = false, isShowEventInfo = false,
                       isStepByStepAIMode = false, isShowUnreachable = false;
    // puts the window back where it is when nobody has moved it
    static void ResetWindowPos() { doResetWindowPos = true; }

    bool isVisible = false;
    void ToggleDebugSettings();

    void OnCreated() override;
    void OnStarted() override;
    void OnUpdate() override;
    void OnDestroyed() override { SavePref(); }

private:
    static inline bool doResetWindowPos = false;

    void SavePref() const;
    void OnSwitch();
    void Step();  // lets the computer's next unit act
    void ShowTools();
    void OnDrag();
    void ShowWindow() const;
    void Tell() const;  // tells the tile under the pointer, beside it, and what the script does

    engine::Vec2 m_place;  // the window's place, from the screen's upper left corner downwards
    engine::Ref<engine::Object> m_window, m_tiles;
};
