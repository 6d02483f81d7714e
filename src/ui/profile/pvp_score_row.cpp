/*
 * Fills the Name, Picture, Week and Total children of a row, with the picture looked up among the
 * battle map textures and wins written before losses.
 */
#include "ui/profile/pvp_score_row.h"

#include "core/looks/sprites_lib.h"
#include "ui/widget_util.h"

void ShowPvpScoreRow(const engine::Object& row, Text field, Text picture, PvpScore week, PvpScore total) {
    Util::SetUILabel(row.Find("Name"), field);
    Util::SetUITexture(row.Find("Picture"), SpritesLib::GetAnnihilationWarBattleMapTexture(picture));
    Util::SetUILabel(row.Find("Week"), {"주간 {0}승 {1}패", week.win, week.lose});
    Util::SetUILabel(row.Find("Total"), {"총 {0}승 {1}패", total.win, total.lose});
}
