// Plays a picture that is laid out as a grid, from its upper left cell on, in the TextureView beside it:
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
    bool RunOnce = true;  // and then hide, or over and over

private:
    engine::Routine Play();
};
