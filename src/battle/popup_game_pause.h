// The pause screen of battles: time stands still until the next tap, wherever it is.
#pragma once

#include "engine/objects/object.h"

class PopupGamePause : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void Show();
    void Close();

    void OnUpdate() override;

private:
    bool m_wasPaused = false;  // the game was paused already when this screen opened
};
