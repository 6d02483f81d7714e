/*
 * Listens to an animator's clip changes while enabled and takes the effect away once a change
 * counts as its end. OnEnabled settles the animator and the first clip, and OnClipChanged then
 * tests whose turn it is and what the clip is called. OnDisabled must undo the subscription, since
 * the animator may live on without the effect.
 */
#include "core/looks/change_anim_clip_destroy_effect.h"

#include "core/battle/running_battle.h"
#include "core/enum_field.h"
#include "core/looks/game_object_pool.h"

void ChangeAnimClipDestroyEffect::Describe(engine::ComponentClass& type) {
    type.Field("m_changeClipNames", &ChangeAnimClipDestroyEffect::m_changeClipNames);
    type.Field("m_changeUnitSide", &ChangeAnimClipDestroyEffect::m_changeUnitSide);
    type.Field("m_initClipName", &ChangeAnimClipDestroyEffect::m_initClipName);
    type.Field("m_parentAnimator", &ChangeAnimClipDestroyEffect::m_parentAnimator);
}
COMPONENT(ChangeAnimClipDestroyEffect)

void ChangeAnimClipDestroyEffect::OnEnabled() {
    // Resets what an earlier show stored; an empty name lets OnClipChanged take the first clip it
    // sees.
    m_firstClip = m_initClipName;
    m_animator = m_parentAnimator;
    if (!m_animator) m_animator = object().GetInParents<kit2dSpriteAnimator>();
    if (m_animator) m_animator->AnimationClipChanged.Add({this, &ChangeAnimClipDestroyEffect::OnClipChanged});
}

void ChangeAnimClipDestroyEffect::OnDisabled() {
    if (m_animator)
        m_animator->AnimationClipChanged.Remove({this, &ChangeAnimClipDestroyEffect::OnClipChanged});
}

void ChangeAnimClipDestroyEffect::OnClipChanged(kit2dSpriteAnimator&,
                                                const kit2dSpriteAnimator::ClipPtr& clip) {
    if (!clip) return;
    // This clip only becomes the one to compare with; it never ends the effect, even if its name
    // holds one of m_changeClipNames.
    if (m_firstClip.empty()) {
        m_firstClip = clip->name;
        return;
    }
    const bool isItsTurn =
        m_changeUnitSide == Zorvik::UnitSide::NUM || m_changeUnitSide == runningBattle.currentTurnOwner;
    if (!isItsTurn || !IsEndedBy(clip->name)) return;
    // A pooled object goes back for reuse; it is destroyed only when no pool exists.
    if (GameObjectPool::hasInstance()) {
        GameObjectPool::instance().DisposeObject(&object());
    } else {
        object().Destroy();
    }
}

bool ChangeAnimClipDestroyEffect::IsEndedBy(std::string_view clip) const {
    // Without names, any clip but the first ends the effect. With names, the first clip is not
    // compared at all: "attack" is met by "attack_02" wherever it stands in the name.
    if (m_changeClipNames.empty()) return clip != m_firstClip;
    return std::ranges::any_of(m_changeClipNames,
                               [&](const std::string& name) { return clip.find(name) != clip.npos; });
}
