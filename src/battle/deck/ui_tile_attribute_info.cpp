/*
 * Shows the name of a battle's map and, for its kinds of ground, the percentage that a unit gets
 * there. GroundOf turns the mode and the map's row into a name and a list of tile ids, since the
 * modes keep these in different tables and columns. UpdateUI hands the ids in order to the
 * children of "Tiles", and SetTileData fills or hides one of them.
 */
#include "battle/deck/ui_tile_attribute_info.h"

#include "core/looks/color_util.h"
#include "core/texts/localized_text.h"
#include "data/tables/arena.h"
#include "data/tables/battle_fields.h"
#include "data/tables/battle_maps.h"
#include "data/tables/competitions.h"
#include "data/tables/thousand_battles.h"
#include "data/tables/tiles.h"
#include "player/units/user_unit.h"
#include "ui/widget_util.h"

COMPONENT(UITileAttributeInfo)

namespace {

struct Ground {
    LocalizedText name = {};
    std::vector<int> tiles = {};  // Tiles ids
};
// For tables that name a battle map instead of holding a title. An unknown map gives an empty
// text.
LocalizedText TitleOf(int battleMapId) {
    const BattleMap* const map = Rows<BattleMap>()[battleMapId];
    return map ? LocalizedText(map->mapTitle) : LocalizedText();
}
std::vector<int> First(const Ints& tiles, std::ptrdiff_t count) {
    // The count is cut to the size of the list, so that a row with 3 tiles gives 3 when 4 are
    // asked for and isn't read past its end.
    return {tiles.begin(), tiles.begin() + std::min<std::ptrdiff_t>(count, std::ssize(tiles))};
}

// No value means that the mode's table lacks the row, and the caller then leaves the display as it
// is. An empty Ground means a mode without known ground, and the caller then clears the name and
// hides the tiles.
std::optional<Ground> GroundOf(EnumData::BattleMode mode, int mapId) {
    const auto describe = [mapId](const auto& table, const auto& ground) -> std::optional<Ground> {
        const auto* const row = table[mapId];
        return row ? std::optional<Ground>(ground(*row)) : std::nullopt;
    };
    switch (mode) {
        using enum EnumData::BattleMode;
        case AnnihilationWar:
            // After "using enum" the bare name is the mode, so the leading :: is needed to reach
            // the table's row type.
            return describe(Rows<::AnnihilationWar>(), [](auto& row) {
                return Ground{row.name, {row.tileId1, row.tileId2}};
            });
        case ThousandBattle:
            return describe(Rows<::ThousandBattle>(), [](auto& row) {
                return Ground{TitleOf(row.battleMap), {row.tileId}};
            });
        case BattleField:
            return describe(Rows<::BattleField>(), [](auto& row) {
                return Ground{row.name, First(row.tileId, 4)};
            });
        case Competition_Annihilation:
            return describe(Rows<CompetitionMap>(), [](auto& row) {
                return Ground{row.name, First(row.tileId, 2)};
            });
        case Competition_Brawl:
            // Both competition modes read the same table, but a brawl takes one tile where an
            // annihilation takes two.
            return describe(Rows<CompetitionMap>(), [](auto& row) {
                return Ground{row.name, First(row.tileId, 1)};
            });
        case Arena:
            return describe(Rows<ArenaStage>(), [](auto& row) {
                return Ground{TitleOf(row.battleMap), {row.tile.begin(), row.tile.end()}};
            });
        default:
            return Ground();
    }
}

}  // namespace

void UITileAttributeInfo::UpdateUI(EnumData::BattleMode battleMode, int mapId,
                                   const UserUnit& userUnit) const {
    const auto ground = GroundOf(battleMode, mapId);
    const engine::Object* const tiles = object().Find("Tiles");
    if (!ground || !tiles) return;
    Util::SetUILabel(object().Find("MapName"), ground->name);
    for (int i = 0; i < tiles->childCount(); ++i) {
        const auto place = static_cast<std::size_t>(i);
        // Widgets beyond the list get id 0 and are hidden: with one tile and four children,
        // children 1 to 3 disappear. Tiles beyond the last child aren't shown.
        SetTileData(*tiles->Child(i), place < ground->tiles.size() ? ground->tiles[place] : 0, userUnit);
    }
}

void UITileAttributeInfo::SetTileData(engine::Object& tile, int tileId, const UserUnit& userUnit) {
    const Tile* const row = Rows<Tile>()[tileId];
    // Set both ways, because a widget that was hidden for one map may be needed for the next.
    tile.SetActive(row);
    if (!row) return;
    const int defence = userUnit.GetTileJobDefenese(tileId);
    const engine::Color color = Util::GetTileAttrColor(defence);
    Util::SetUILabel(tile.Find("TileName"), color, row->name);
    Util::SetUILabel(tile.Find("Value"), color, {"{0}%", defence});
    // This colour belongs to the ground itself, while the two texts are coloured by the unit's
    // defence on it.
    Util::SetUISpriteColor(tile.Find("TileColor"), ParseUtil::ParseRGBColor(row->color));
}
