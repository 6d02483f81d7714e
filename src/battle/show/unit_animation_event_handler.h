// Triggers in the frames of a unit's clips, beside the blows: effects, a colour, sounds, and changes of the
// camera and of the battle's clock. When several units change camera or clock at once, the last one restores
// them.
#pragma once

#include "battle/show/common_triggers.h"
#include "core/looks/kit2d_sprite_animator.h"

class UnitAnimationEventHandler : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override;

    // The show of the next clips. Frames with a common trigger follow it.
    struct Show {
        CommonTriggers::Blow blow = {};
        std::string effectPostfix = {};  // ends the names of effects that belong to damage
        bool isByMagic = false;          // no weapon strikes: a hit has no effects and no sounds
    };
    Show show;
    std::string_view state;  // the state that the unit shows with the clip, when that serves several
    kit2dCustomTrigger TriggerAt(const kit2dSpriteAnimationClip& clip, int frame) const;

private:
    using ClipPtr = kit2dSpriteAnimator::ClipPtr;
    // A value that several units can lead, such as the clock: how often it is led, and what it was before.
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
    void ReleaseCamera() const;
    void EndTime();

    static inline Led s_zoom{0, 1}, s_time{0, 1};
    static inline int s_handlers = 0;
    const std::string m_cameraTween = "camera_" + std::to_string(++s_handlers);
    bool m_zooms = false, m_leadsTime = false;
};
