/*
 * Carries out one typed order: it changes the XML file of a map on disk, or tells something about
 * the running battle. RunMapOrder cuts the line into a word and four numbers and picks the helper.
 * Orders that change a battle map read its file, change the parsed copy and write the whole map
 * back, so an order that is refused halfway leaves the file as it was. An empty answer means that
 * nothing was done or found.
 */
#include "tools/map_orders.h"

#include "battle/units/troop_man.h"
#include "core/texts/format.h"
#include "data/tables/battle_maps.h"
#include "engine/application.h"
#include "engine/files/files.h"
#include "engine/files/resources.h"
#include "guildwar/backend/manager.h"
#include "tools/guild_war_tiles.h"
#include "tools/map_editor.h"
#include "tools/map_writer.h"

namespace fs = std::filesystem;

namespace {

constexpr const char* done = "Done";

const fs::path* FindFile(const std::string& name) {
    return engine::Application::instance().resources().Find(name);
}
std::string Store(const fs::path& file, const std::string& map) {
    return engine::WriteFile(file, map) ? done : "Not written: " + file.string();
}

std::string TellTiles(const BattleMapFile& map) {
    std::string told;
    for (const auto& [kind, count] : MapEditor::CountTiles(map)) told += Format("{0}: {1}\n", kind, count);
    return told;
}

std::string TellLevels() {
    std::string told;
    for (const auto& [side, group] :
         {std::pair("own", Zorvik::UnitGroup::OWNALLY), {"enemies", Zorvik::UnitGroup::ENEMYALLY}}) {
        std::vector<int> levels;
        for (const UnitData* const unit : TroopMan::instance().GetUnitsByGroup(group))
            levels.push_back(unit->userUnit().level());
        told += Format("{0}: {1}\n", side, MapEditor::GetLevelAvg(levels));
    }
    return told;
}

std::string ChangeBattleMap(std::string_view order, const std::vector<int>& numbers) {
    const fs::path* const file = FindFile(Format("Map/{0}.xml", GeoMan::instance().mapID));
    const auto xml = file ? engine::ReadFile(*file) : std::nullopt;
    if (!xml) return {};
    BattleMapFile map = ReadBattleMap(*xml);
    if (order == "Tiles") return TellTiles(map);
    constexpr int largest = 200;
    const IntVector2 place(numbers[0], numbers[1]);
    const int id = numbers[2];
    bool isChanged = false;
    if (order == "Tile") {
        isChanged = MapEditor::SetTile(map, place, id, EnumData::NoPass{numbers[3]});
    } else if (order == "MapObject") {
        isChanged =
            id == 0 ? MapEditor::DeleteMapObject(map, place) : MapEditor::AddMapObject(map, id, place);
    } else if (std::min(place.x, place.y) > 0 && std::max(place.x, place.y) <= largest) {
        // Without a kind, new tiles copy the first cell. It is read before Resize, which may put
        // another tile there.
        const int kind = id == 0 ? map.cells[0].terrain : id;
        MapEditor::Resize(map, place);
        // A map that only shrinks has no unfilled tiles, and all_of is true for an empty list, so
        // it is stored, too. A kind that SetTile refuses ends the order before anything is
        // written.
        isChanged = std::ranges::all_of(MapEditor::FindUnfilledTiles(map), [&](IntVector2 unfilled) {
            return MapEditor::SetTile(map, unfilled, kind);
        });
    }
    return isChanged ? Store(*file, WriteBattleMap(map, ReadMapEditData(*xml))) : "";
}

// Backgrounds on which people can go everywhere have no file yet. The game knows a new one after a restart.
std::string SwitchStoryTile(int eventMapId, IntVector2 place) {
    const fs::path* const table = FindFile("PermanentData/EventMaps.asset");
    if (!table || !Rows<EventMap>()[eventMapId]) return {};
    // Two steps up from PermanentData/EventMaps.asset is the folder that holds PermanentData, and
    // Map is looked for beside it.
    const fs::path file = table->parent_path().parent_path() / Format("Map/EventMap_{0}.xml", eventMapId);
    const auto xml = engine::ReadFile(file);
    EventMapFile map = xml ? ReadEventMap(*xml) : EventMapFile();
    // The order is a switch: typed twice, it leaves the place as it was.
    const bool isBlocked = std::ranges::count(map.cannotMovableTiles, place) > 0;
    MapEditor::BlockTile(map, place, !isBlocked);
    return Store(file, WriteEventMap(map));
}

}  // namespace

std::string RunMapOrder(std::string_view typed) {
    // "Tiles" has no "=", so equal becomes 5, the length of the text. Without the second limit
    // below, substr would start at 6, beyond the end, and throw.
    const std::size_t equal = std::min(typed.find('='), typed.size());
    const std::string_view order = typed.substr(0, equal);
    std::vector<int> numbers;
    for (const std::string_view part : text::Split(typed.substr(std::min(equal + 1, typed.size())), ','))
        numbers.push_back(text::Parse<int>(part).value_or(0));
    // Missing numbers become 0 and surplus ones are dropped: "MapObject=3,4" gives 3, 4, 0, 0, and
    // the id 0 asks for a removal. ChangeBattleMap relies on there being four.
    numbers.resize(4);
    if (order == "StoryTile") return SwitchStoryTile(numbers[0], {numbers[1], numbers[2]});
    if (order == "LandTile") {
        const GuildWar::DataTables* const war = GuildWar::WarTables();
        return war && war->worldData() && PaintLand(war->worldData()->map(), numbers[0]) ? done : "";
    }
    if (order == "Levels") return TroopMan::hasInstance() ? TellLevels() : "";
    const bool isOfBattle = order == "Tile" || order == "MapObject" || order == "MapSize" || order == "Tiles";
    return isOfBattle ? ChangeBattleMap(order, numbers) : "";
}
