/*
 * Keeps the guilds that the player has marked with a colour and answers which colour a guild is
 * drawn in. The list in memory belongs to one battle world at a time: UpdateGuildWarColor switches
 * the world and reads the stored list through RefreshGuildColor. Setting and removing change only
 * the memory, so SaveTownColor has to follow, or the next refresh brings the stored list back.
 */
#include "guildwar/lobby/town_colors.h"

#include "core/looks/color_util.h"
#include "core/texts/format.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "player/my_user_data.h"
#include "player/user_info.h"

COMPONENT(GuildWarTownColors)

engine::Color GuildWarTownColors::ColorOf(int index) {
    using engine::Rgba;
    static constexpr Rgba all[colors] = {Rgba(216, 62, 52),   Rgba(235, 138, 46),  Rgba(240, 206, 72),
                                         Rgba(92, 186, 84),   Rgba(64, 148, 224),  Rgba(78, 84, 200),
                                         Rgba(162, 88, 212),  Rgba(140, 36, 34),   Rgba(158, 88, 28),
                                         Rgba(160, 140, 40),  Rgba(40, 118, 58),   Rgba(32, 88, 146),
                                         Rgba(42, 46, 124),   Rgba(102, 44, 140),  Rgba(244, 148, 140),
                                         Rgba(250, 196, 140), Rgba(250, 236, 160), Rgba(168, 226, 160),
                                         Rgba(152, 206, 250), Rgba(164, 168, 246), Rgba(218, 174, 246)};
    // An index outside 0 to 20 gives a default Color instead of reading past the table.
    return index >= 0 && index < colors ? Util::ToColor(all[index]) : engine::Color{};
}

void GuildWarTownColors::TownColor::Read(const JsonObject& json) {
    json.Read("index", index);
    json.Read("owner_guild_id", ownerGuildId);
    json.Read("name", name);
    json.Read("emblem_index", emblemIndex);
}

// The uid is part of the key, so two players on one device have separate lists.
std::string GuildWarTownColors::Key() const {
    return Format("GuildWar_TownColor_{0}_{1}", Mine().info->uid, m_world);
}

// m_world is replaced before the refresh because Key() is built from it. Naming the current world
// again reads nothing, which leaves unsaved changes alone.
void GuildWarTownColors::UpdateGuildWarColor(int battleWorldId) {
    if (std::exchange(m_world, battleWorldId) != battleWorldId) RefreshGuildColor();
}
void GuildWarTownColors::RefreshGuildColor() {
    m_all.clear();
    const std::string text = engine::Stored().GetText(Key());
    if (text.empty()) return;
    const json::value stored = ParseJson(text);
    JsonObject(stored).Read("color", m_all);
    // Stored entries whose index has no colour are dropped here, so a guild with such an entry
    // counts as unmarked.
    std::erase_if(m_all, [](const TownColor& each) { return each.index < 0 || each.index >= colors; });
}
// The four channels are written beside the index, but Read takes only the index, from which
// color() works them out again.
void GuildWarTownColors::SaveTownColor() const {
    json::array all;
    const auto channel = [](float value) { return Format("{0}", value); };
    for (const TownColor& each : m_all)
        all.push_back({{"index", each.index},
                       {"owner_guild_id", each.ownerGuildId},
                       {"r", channel(each.color().r)},
                       {"g", channel(each.color().g)},
                       {"b", channel(each.color().b)},
                       {"a", channel(each.color().a)},
                       {"name", each.name},
                       {"emblem_index", each.emblemIndex}});
    engine::Stored().SetText(Key(), ToJson(json::object{{"color", std::move(all)}}));
}

// The pointer leads into m_all, so don't keep it across a set, a removal or a refresh.
const GuildWarTownColors::TownColor* GuildWarTownColors::Find(std::uint64_t guildId) const {
    const auto found = std::ranges::find(m_all, guildId, &TownColor::ownerGuildId);
    return found == m_all.end() ? nullptr : &*found;
}
engine::Color GuildWarTownColors::GetTownColorWithGuildId(std::uint64_t guildId) const {
    const TownColor* const known = Find(guildId);
    return known ? known->color() : engine::Color{1, 1, 1, 0.7f};
}
void GuildWarTownColors::SetTownColorWithGuildId(TownColor color) {
    const auto known = std::ranges::find(m_all, color.ownerGuildId, &TownColor::ownerGuildId);
    if (known != m_all.end() && known->index == color.index) {  // the guild keeps its place in the list
        *known = std::move(color);
        return;
    }
    // A guild with a new colour moves to the end: when A changes in A, B, C, the list becomes B,
    // C, A. Removing first keeps the guild from being listed twice.
    RemoveTownColorWithGuildId(color.ownerGuildId);
    m_all.push_back(std::move(color));
}
void GuildWarTownColors::RemoveTownColorWithGuildId(std::uint64_t guildId) {
    std::erase_if(m_all, [guildId](const TownColor& each) { return each.ownerGuildId == guildId; });
}
