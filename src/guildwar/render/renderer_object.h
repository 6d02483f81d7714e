// The base of corps and buildings on the field: a picture in the colours of their guild, a name and a bar
// over it, and effects.
#pragma once

#include "guildwar/entities/data_tables.h"
#include "guildwar/render/battle_information.h"
#include "guildwar/render/field_effects.h"
#include "guildwar/render/guild_war_material.h"
#include "guildwar/store/map_data.h"

class GuildWarRendererObject : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    virtual void Attack() {}
    // Shows the effect of an attack by this object, or on it. Nothing is shown out of sight.
    void ShowEffect(std::string_view name, std::uint64_t sourceUserId, std::uint64_t targetUserId);
    void HPChangeEffect(int before, int after, std::uint64_t sourceUserId, std::uint64_t targetUserId);

protected:
    void SetPicture(engine::Object* picture) {
        m_sprite = picture ? picture->Get<engine::SpriteRenderer>() : nullptr;
        m_animator = picture ? picture->Get<kit2dSpriteAnimator>() : nullptr;
        m_library = nullptr;  // the new picture needs its look and colours, too
        m_defaultClip.clear();
        m_colors.reset();
    }
    void SetLook(const GuildWar::FieldLook& look);  // the running clip goes on in the new look
    void SetDefaultClip(std::string_view clip);
    void PlayOnce(std::string_view clip);  // unless another clip is being played once
    void SetColors(const GuildWar::GuildWarGuildColors::TeamColors& colors);
    // Rows further down stand in front, and corps in front of the buildings of their row.
    void SetRow(int row, int inFront);
    bool IsSeen() const { return object().IsActive(); }
    // Whether the player also sees what happens to it.
    virtual bool IsInSight() const { return IsSeen(); }
    // Shows the damage that has fallen due since the last frame.
    void ShowPassiveDamages(const auto& damages, const GuildWar::DataTables& tables, int whole, bool isMine) {
        for (const auto& damage : damages) {
            const int ticks = GuildWar::DamageTicks(damage).CountBetween(tables.GetPreviousTimeStamp(),
                                                                         tables.GetCurrentTimeStamp());
            const auto each = GuildWar::DamageOfTick(damage.damage_type(), damage.damage_power(), whole);
            for (int i = 0; i < ticks && i < mostNumbers; ++i)
                GuildWar::ShowStrengthChange(object(), -static_cast<int>(each), isMine);
        }
    }

    engine::Ref<UIGuildWarCorpsBattleInformation> m_information;

private:
    static constexpr int mostNumbers = 5;  // more can't be told apart

    engine::Ref<engine::SpriteRenderer> m_sprite;
    engine::Ref<kit2dSpriteAnimator> m_animator;
    const engine::Object* m_library = nullptr;
    std::string m_defaultClip;
    std::optional<GuildWar::GuildWarGuildColors::TeamColors> m_colors;
};
