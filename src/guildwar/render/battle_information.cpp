/*
 * Draws the sign over a corps or building: a strength bar, a number, a name or repair notice, and
 * a row of icons. SetGauge and PassiveMarkerSetActive turn game values into text and sprites, and
 * rebuild them only when what is shown would differ, so they can be called every frame. Draw reads
 * the stored results and works out from the camera how much of the sign is worth showing.
 */
#include "guildwar/render/battle_information.h"

#include "core/looks/sprites_lib.h"
#include "core/texts/localization.h"
#include "core/texts/number_util.h"
#include "engine/drawing/camera.h"
#include "guildwar/battlefield/battle_field_controller.h"

COMPONENT(UIGuildWarCorpsBattleInformation)

using engine::Color;
using GuildWar::PassiveMarkerType;

void UIGuildWarCorpsBattleInformation::SetGauge(int power, int maxPower, std::int64_t repairTime) {
    // Set before the early return below, so the bar follows a new maximum even when the number
    // stays the same. A maximum of 0 gives an empty bar instead of a division by zero.
    m_share =
        maxPower > 0 ? std::clamp(static_cast<float>(power) / static_cast<float>(maxPower), 0.0f, 1.0f) : 0;
    // One key stands for both kinds of text. Repairs map to -2 and below, clear of the initial -1
    // and of strengths from 0 up: 75500 ms gives 75 seconds, key -77 and the text "1:15".
    const std::int64_t seconds = repairTime / 1000, shown = repairTime > 0 ? -2 - seconds : power;
    if (std::exchange(m_shown, shown) == shown) return;
    const bool isRepairing = repairTime > 0;
    m_number = isRepairing ? Format("{0}:{1:00}", seconds / 60, seconds % 60) : Util::Commify(power);
    m_repairing = isRepairing ? Localization::Get("복구 중") : "";
}

void UIGuildWarCorpsBattleInformation::PassiveMarkerSetActive(const std::vector<PassiveMarkerType>& markers) {
    static constexpr std::pair<PassiveMarkerType, const char*> looks[] = {
        {PassiveMarkerType::disturb, "condition_04"},  {PassiveMarkerType::confuse, "condition_02"},
        {PassiveMarkerType::buff, "condition_36"},     {PassiveMarkerType::debuff, "condition_37"},
        {PassiveMarkerType::movelock, "condition_03"}, {PassiveMarkerType::defense, "condition_75"}};
    const auto bit = [](PassiveMarkerType marker) { return 1u << ToInt(marker); };
    unsigned wanted = 0;
    for (const PassiveMarkerType marker : markers) wanted |= bit(marker);
    // Confusion hides disturbance. This happens before the comparison, so gaining or losing the
    // hidden marker rebuilds nothing.
    if (wanted & bit(PassiveMarkerType::confuse)) wanted &= ~bit(PassiveMarkerType::disturb);
    if (std::exchange(m_markers, wanted) == wanted) return;
    m_icons.clear();
    const auto atlas = SpritesLib::GetConditionAtlas();
    // Icons follow the order of this table, not that of the caller's list.
    for (const auto& [marker, name] : looks)
        if (const auto* const icon = atlas && wanted & bit(marker) ? atlas->Find(name) : nullptr)
            m_icons.push_back(*icon);
}

void UIGuildWarCorpsBattleInformation::Write(engine::Canvas& canvas, engine::TextLayout& layout,
                                             std::string_view text, float size, float top,
                                             const Color& color) {
    engine::TextStyle style;
    style.size = size;
    style.outline = size * 0.14f;
    layout.Set(text, style);
    // The size is that of the text just set, so the layout must be filled first. Half the width to
    // the left centres it on the object.
    layout.Draw(canvas, {-layout.size().x / 2, top}, color);
}

void UIGuildWarCorpsBattleInformation::Draw(engine::Canvas& canvas) {
    constexpr float furthest = 4 / 0.9f;  // nothing can be read from further away
    constexpr float near = 2.7f;          // from here on, corps side by side have room for their names
    const engine::Camera* const camera = engine::Camera::Main();
    if (!camera) return;
    // A higher screen shows more of the land, no smaller.
    const float distance = camera->size() * std::min(camera->aspect() * 9 / 16, 1.0f);
    if (distance > furthest) return;

    constexpr float width = 0.72f, height = 0.12f, rim = 0.015f;
    canvas.Fill({-width / 2 - rim, -rim, width + 2 * rim, height + 2 * rim}, {0.05f, 0.06f, 0.08f, 0.85f});
    canvas.Fill({-width / 2, 0, width * m_share, height}, engine::Lerp(m_color, {0.1f, 0.1f, 0.12f}, 0.25f));
    if (isBuilding)  // notches make blocks of stone
        for (int i = 1; i < 6; ++i)
            canvas.Fill({-width / 2 + width * static_cast<float>(i) / 6 - 0.005f, 0, 0.01f, height},
                        {0.05f, 0.06f, 0.08f, 0.7f});
    Write(canvas, m_numberLayout, m_number, 0.14f, height + 0.02f, {});

    // A repair notice takes the place of the name and ignores both the toggle and the distance.
    // Without a controller no name is drawn.
    const auto* const field = GuildWarBattleFieldController::instance();
    constexpr float letters = 0.17f, top = height + 0.24f;
    if (!m_repairing.empty())
        Write(canvas, m_nameLayout, m_repairing, letters, top, {1, 0.85f, 0.5f});
    else if (field && field->CorpsToggleValue && (isNamedFromFurther || distance <= near))
        Write(canvas, m_nameLayout, m_name, letters, top, engine::Lerp(m_color, Color(), 0.55f));

    constexpr float size = 0.17f;
    float x = width / 2 + 0.04f;
    for (const engine::SpriteFrame& icon : m_icons) {
        canvas.Quad(icon, {x, -0.05f, size, size});
        x += size;
    }
}
