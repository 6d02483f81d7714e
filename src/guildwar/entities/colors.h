// Guilds of a war are told apart by colour.
#pragma once

#include <array>

#include "engine/math.h"

namespace GuildWar::GuildWarGuildColors {

// The main colour, and three that dye pictures (red, green, blue).
using TeamColors = std::array<engine::Color, 4>;

// The colours for the index that the server gives to a guild; grey for an index without colours.
const TeamColors& GetTeamColors(int color_index);
const TeamColors& GetNoneTeamColors();  // colours of what no guild owns

}  // namespace GuildWar::GuildWarGuildColors
