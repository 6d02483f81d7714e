// Plays an animation whose frames lie in a grid on one picture, from the upper left frame on, in the
// TextureView beside it:
//     <TextureView texture="…"/><AnimateTiledTexture Columns="4" Rows="2" FramesPerSecond="12"/>
#pragma once

#include "engine/objects/object.h"
#include "engine/objects/routine.h"

class AnimateTiledTexture : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnEnabled() override { StartRoutine(Play()); }
    void OnDisabled() override { StopAllRoutines(); }

    int Columns = 4, Rows = 4;
    float FramesPerSecond = 10;
    bool RunOnce = true;  // hides after the last frame; false: starts again

private:
    engine::Routine Play();
};
