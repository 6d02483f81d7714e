// Removes an effect when the animated sprite on which it sits changes to another clip than the first.
#pragma once

#include "core/enums/sides.h"
#include "core/looks/kit2d_sprite_animator.h"

class ChangeAnimClipDestroyEffect : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnEnabled() override;
    void OnDisabled() override;

    std::vector<std::string> m_changeClipNames;  // only for clips whose names hold one of these
    Zorvik::UnitSide m_changeUnitSide = Zorvik::UnitSide::NUM;  // only in this side's turn; NUM: in anybody's
    std::string m_initClipName;                         // the first clip; when empty, the one seen first
    engine::Ref<kit2dSpriteAnimator> m_parentAnimator;  // when absent, the nearest one upwards

private:
    void OnClipChanged(kit2dSpriteAnimator&, const kit2dSpriteAnimator::ClipPtr& clip);
    bool IsEndedBy(std::string_view clip) const;

    // Taken anew from the settings each time, since pools show the object on one unit after another.
    std::string m_firstClip;
    engine::Ref<kit2dSpriteAnimator> m_animator;
};
