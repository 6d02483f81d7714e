// What the frames of a unit's clips set off beside the blows: effects, a colour, sounds, and what the camera
// and the battle's clock do meanwhile. Of several units that lead these at once the last one gives them back.
#pragma once

#include "core/kit2d_sprite_animator.h"

class UnitAnimationEventHandler : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override;

private:
    using ClipPtr = kit2dSpriteAnimator::ClipPtr;
    // A value that belongs to nobody: how often it is led, and what it was before.
    struct Led {
        int count;
        float before;
    };
    void OnAnimationEventTriggered(kit2dSpriteAnimator& animator, const ClipPtr& clip, int frame);
    void OnAnimationCompleted(kit2dSpriteAnimator& animator, const ClipPtr& clip);
    void ShowEffects(const kit2dCustomTrigger& trigger);
    void LeadCamera(const kit2dCustomTrigger& trigger, bool givesBack);
    void LeadTime(float speed);
    void EndZoom();
    void EndTime();

    static inline Led s_zoom{0, 1}, s_time{0, 1};
    bool m_zooms = false, m_leadsTime = false;
};
