/*
 * Holds what corps and buildings share on the field: effects, the animated picture, colours and
 * drawing order. The picture has a default clip that loops, and a clip played once can run over
 * it. While that one runs, a new default is only remembered; the next SetDefaultClip after its end
 * starts the loop.
 */
#include "guildwar/render/renderer_object.h"

using WrapMode = kit2dSpriteAnimationClip::WrapMode;

void GuildWarRendererObject::Describe(engine::ComponentClass& type) {
    type.Field("information", &GuildWarRendererObject::m_information);
}

void GuildWarRendererObject::ShowEffect(std::string_view name, std::uint64_t sourceUserId,
                                        std::uint64_t targetUserId) {
    if (IsInSight() && !name.empty())
        GuildWar::ShowGuildWarEffect(name, object(), GuildWar::IsMyEffect(sourceUserId, targetUserId));
}
void GuildWarRendererObject::HPChangeEffect(int before, int after, std::uint64_t sourceUserId,
                                            std::uint64_t targetUserId) {
    // The change is signed: from 1000 to 750 it is -250, which counts as damage.
    if (IsInSight() && before != after)
        GuildWar::ShowStrengthChange(object(), after - before,
                                     GuildWar::IsMyEffect(sourceUserId, targetUserId));
}

// ---- The picture

// The clip as it is played here, whatever mode its library gives it; a part of it may be the loop.
static kit2dSpriteAnimator::ClipPtr InMode(const kit2dSpriteAnimator::ClipPtr& clip, WrapMode mode) {
    // A clip that loops over a section of its own already serves as a loop and is left as it is.
    const bool hasOwnLoop = mode == WrapMode::Loop && clip->wrapMode == WrapMode::LoopSection;
    if (clip->wrapMode == mode || hasOwnLoop) return clip;
    // Changing the clip itself would change it for whoever else plays it from the library, so a
    // copy takes the mode. It keeps its name, by which SetLook finds it again.
    auto other = std::make_shared<kit2dSpriteAnimationClip>(*clip);
    other->wrapMode = mode;
    return other;
}

void GuildWarRendererObject::SetLook(const GuildWar::FieldLook& look) {
    if (!m_sprite || !m_animator || look.library == m_library) return;
    m_library = look.library;
    m_sprite->overrides.Set("_DyeTex", look.mask);
    // Read before the animator is stopped and given its new library. A corps that changes size 0.3
    // seconds into an attack goes on from there in its new look.
    const auto before = m_animator->CurrentClip();
    const bool isOnce = m_animator->Playing() && before && before->wrapMode == WrapMode::Once;
    const float since = m_animator->ClipTimeSeconds();
    m_animator->Stop();
    m_animator->SetLibrary(m_library ? m_library->GetInChildren<kit2dSpriteAnimation>(true) : nullptr);
    // If the new library lacks the clip, the default loop takes over.
    if (const auto same = isOnce ? m_animator->GetClipByName(before->name) : nullptr)
        m_animator->Play(InMode(same, WrapMode::Once), since);
    else if (const auto clip = m_animator->GetClipByName(m_defaultClip))
        m_animator->Play(InMode(clip, WrapMode::Loop));
}

void GuildWarRendererObject::SetDefaultClip(std::string_view clip) {
    if (!m_animator) return;
    const bool isNew = clip != m_defaultClip;
    if (isNew) m_defaultClip = clip;
    const auto& current = m_animator->CurrentClip();
    const bool isOnce = m_animator->Playing() && current && current->wrapMode == WrapMode::Once;
    const auto found = m_animator->GetClipByName(clip);
    if (!isOnce && (isNew || !m_animator->Playing()) && found)
        m_animator->Play(InMode(found, WrapMode::Loop));
}

void GuildWarRendererObject::PlayOnce(std::string_view clip) {
    const auto found = m_animator ? m_animator->GetClipByName(clip) : nullptr;
    if (!found) return;
    const auto& current = m_animator->CurrentClip();
    // A clip that is being played once is neither cut short nor restarted; a second request
    // meanwhile is dropped.
    if (!m_animator->Playing() || !current || current->wrapMode != WrapMode::Once)
        m_animator->Play(InMode(found, WrapMode::Once));
}

void GuildWarRendererObject::SetColors(const GuildWar::GuildWarGuildColors::TeamColors& colors) {
    // Callers pass the colours every frame; only a change reaches the sign and the sprite.
    if (m_colors == colors) return;
    m_colors = colors;
    if (m_information) m_information->SetColor(colors[0]);
    if (m_sprite) GuildWar::Dye(*m_sprite, colors);
}

void GuildWarRendererObject::SetRow(int row, int inFront) {
    // Two steps per row leave room for a corps before a building. In row 3 the building gets -6
    // and the corps -5, both behind a building in row 2 with -4.
    const int order = inFront - 2 * row;
    if (m_sprite) m_sprite->SetOrder(order);
    if (m_information) m_information->SetOrder(order);
}
