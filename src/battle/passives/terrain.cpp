// Passives that make their unit fight better on some tiles. How well it defends itself there is worked out in
// player/units/user_unit_battle.cpp.
#include "battle/passives/passive_rows.h"
#include "battle/units/unit_data.h"
#include "data/tables/tiles.h"

using enum EnumData::spAction;

namespace {

// Whether the unit's tile has such a defence in the game data, even one of 0.
bool IsOn(Asked q, int Tile::*defense) {
    const Tile* const tile = q.passive.unitData() ? Rows<Tile>()[q.passive.unitData()->GetTileId()] : nullptr;
    return tile && tile->*defense >= 0;
}
template <int Tile::*defense>
float HitMore(Asked q) {
    return IsOn(q, defense) ? std::min(q.t() * q.x / 100 + q.x, 100.f) : q.x;
}
template <int Tile::*defense>
float StrikeHarder(Asked q) {
    return IsOn(q, defense) ? q.x + q.t() * q.x / 100 : q.x;
}

const PassiveRows terrain{
    {WATERWAR_ASS,
     {.hitRatio = HitMore<&Tile::waterDefense>, .attackDamage = StrikeHarder<&Tile::waterDefense>}},
    {DESERTWAR_ASS,  // for skills
     {.hitRatio = HitMore<&Tile::desertDefense>, .attackDamage = StrikeHarder<&Tile::desertDefense>}},
    {MAP_MOUNTAIN_EFFECT_ASS, {.hitRatio = HitMore<&Tile::mountainHelp>}},
    {MAP_DESERT_EFFECT_ASS, {.hitRatio = HitMore<&Tile::desertHelp>}},
    {MAP_CASTLE_EFFECT_ASS, {.hitRatio = HitMore<&Tile::castleHelp>}},
    {MAP_SNOWY_EFFECT_ASS, {.hitRatio = HitMore<&Tile::snowHelp>}},
    {MAP_RIVER_EFFECT_ASS, {.hitRatio = HitMore<&Tile::riverHelp>}},
};

}  // namespace
