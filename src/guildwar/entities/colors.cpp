/*
 * Gives the colors of a team by its index from a fixed table, with the last row standing in for no
 * team and for indices outside the table.
 */
#include "guildwar/entities/colors.h"

namespace GuildWar::GuildWarGuildColors {

namespace {

constexpr engine::Color Rgb(int r, int g, int b) {
    return {static_cast<float>(r) / 255, static_cast<float>(g) / 255, static_cast<float>(b) / 255, 1};
}
constexpr engine::Color white = Rgb(255, 255, 255), gray = Rgb(150, 150, 150);
// The position is the index, so rows can't be reordered freely, and a new team must go before the
// gray row.
constexpr TeamColors teamColors[] = {
    {white, white, white, white},
    {Rgb(255, 0, 0), Rgb(255, 54, 40), white, Rgb(255, 122, 90)},
    {Rgb(0, 0, 255), Rgb(15, 116, 255), white, Rgb(122, 180, 255)},
    {Rgb(0, 255, 0), Rgb(0, 231, 74), white, Rgb(186, 255, 139)},
    {Rgb(255, 235, 4), Rgb(255, 255, 0), white, Rgb(255, 205, 93)},
    {Rgb(127, 127, 127), gray, white, gray},
};

}  // namespace

const TeamColors& GetNoneTeamColors() { return teamColors[std::size(teamColors) - 1]; }

const TeamColors& GetTeamColors(int color_index) {
    // With six rows, -1 and 6 both give the gray row, which is also index 5.
    const bool isKnown = color_index >= 0 && color_index < static_cast<int>(std::size(teamColors));
    return isKnown ? teamColors[color_index] : GetNoneTeamColors();
}

}  // namespace GuildWar::GuildWarGuildColors
