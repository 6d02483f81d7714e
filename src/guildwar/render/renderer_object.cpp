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
    if (IsInSight() && before != after)
        GuildWar::ShowStrengthChange(object(), after - before,
                                     GuildWar::IsMyEffect(sourceUserId, targetUserId));
}

// ---- The picture

void GuildWarRendererObject::SetLook(const GuildWar::FieldLook& look) {
    if (!m_sprite || !m_animator || look.library == m_library) return;
    m_library = look.library;
    m_sprite->overrides.Set("_DyeTex", look.mask);
    const auto before = m_animator->CurrentClip();
    const bool isOnce = m_animator->Playing() && before && before->wrapMode == WrapMode::Once;
    const float since = m_animator->ClipTimeSeconds();
    m_animator->Stop();
    m_animator->SetLibrary(m_library ? m_library->GetInChildren<kit2dSpriteAnimation>(true) : nullptr);
    const auto same = isOnce ? m_animator->GetClipByName(before->name) : nullptr;
    if (same)
        m_animator->Play(same, since);
    else if (m_animator->GetClipByName(m_defaultClip))
        m_animator->Play(m_defaultClip);
}

void GuildWarRendererObject::SetDefaultClip(std::string_view clip) {
    if (!m_animator) return;
    const bool isNew = clip != m_defaultClip;
    if (isNew) m_defaultClip = clip;
    const auto& current = m_animator->CurrentClip();
    const bool isOnce = m_animator->Playing() && current && current->wrapMode == WrapMode::Once;
    if (!isOnce && (isNew || !m_animator->Playing()) && m_animator->GetClipByName(clip))
        m_animator->Play(clip);
}

void GuildWarRendererObject::PlayOnce(std::string_view clip) {
    if (!m_animator || !m_animator->GetClipByName(clip)) return;
    const auto& current = m_animator->CurrentClip();
    if (!m_animator->Playing() || !current || current->wrapMode != WrapMode::Once) m_animator->Play(clip);
}

void GuildWarRendererObject::SetColors(const GuildWar::GuildWarGuildColors::TeamColors& colors) {
    if (m_colors == colors) return;
    m_colors = colors;
    if (m_information) m_information->SetColor(colors[0]);
    if (m_sprite) GuildWar::Dye(*m_sprite, colors);
}

void GuildWarRendererObject::SetRow(int row, int inFront) {
    const int order = inFront - 2 * row;
    if (m_sprite) m_sprite->SetOrder(order);
    if (m_information) m_information->SetOrder(order);
}
