// Removes an effect when the animated sprite on which it sits changes to another clip than the first.
#pragma once

#include "core/enums/sides.h"
#include "core/looks/kit2d_sprite_animator.h"

class ChangeAnimClipDestroyEffect : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnEnabled() override;
    void OnDisabled() override;

    std::vector<std::string> m_changeClipNames;  // only clips whose names hold one of these count
    // only changes in this side's turn count; NUM for any side's
    Zorvik::UnitSide m_changeUnitSide = Zorvik::UnitSide::NUM;
    std::string m_initClipName;  // the first clip; when empty, the clip that is seen first
    // the watched sprite; when absent, the nearest one upwards
    engine::Ref<kit2dSpriteAnimator> m_parentAnimator;

private:
    void OnClipChanged(kit2dSpriteAnimator&, const kit2dSpriteAnimator::ClipPtr& clip);
    bool IsEndedBy(std::string_view clip) const;

    // The clip that counts as the first. Pools show the object on one unit after another, so each show reads
    // it anew.
    std::string m_firstClip;
    engine::Ref<kit2dSpriteAnimator> m_animator;
};
