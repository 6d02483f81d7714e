// The signs over a corps or building on the field: its name in the colour of its guild, its strength, the
// marks of its passives, and the time that its repair takes.
#pragma once

#include "core/enums/guild_war.h"
#include "engine/drawing/drawable.h"
#include "engine/drawing/text_layout.h"
#include "engine/drawing/texture.h"

class UIGuildWarCorpsBattleInformation : public engine::Drawable {
public:
    static void Describe(engine::ComponentClass& type) { Drawable::Describe(type); }

    // A name that a player gave is shown as it was written.
    void SetName(std::string name) { m_name = std::move(name); }
    void SetColor(const engine::Color& color) { m_color = color; }
    // `repairTime` is told in milliseconds that are left.
    void SetGauge(int power, int maxPower, std::int64_t repairTime = 0);
    void PassiveMarkerSetActive(const std::vector<GuildWar::PassiveMarkerType>& markers);
    bool isBuilding = false;         // a building's bar looks like stone
    bool isNamedFromFurther = true;  // without it, the name is seen from near only

    void Draw(engine::Canvas& canvas) override;
    engine::Rect Bounds() const override { return {-0.9f, -0.1f, 1.8f, 0.55f}; }

private:
    void Write(engine::Canvas& canvas, engine::TextLayout& layout, std::string_view text, float size,
               float top, const engine::Color& color);

    std::string m_name, m_number;
    engine::TextLayout m_nameLayout, m_numberLayout;
    engine::Color m_color;
    float m_share = 0;
    std::int64_t m_shown = -1;  // the number in m_number; below -1 it stands for the seconds of a repair
    std::string m_repairing;    // "under repair" in the player's language; empty when it isn't
    unsigned m_markers = 0;     // a bit for each marker
    std::vector<engine::SpriteFrame> m_icons;
};
