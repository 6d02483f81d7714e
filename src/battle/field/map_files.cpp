/*
 * Turns the XML text of battle maps, event maps and object behaviours into plain structures. Each
 * public reader parses the text into a document of its own, walks the nodes and copies what it
 * finds, so the result doesn't depend on the text or the document afterwards. The small Read
 * helpers convert the values, and whatever they can't accept goes through Fail, which throws; a
 * caller gets a complete structure or none. A missing pugixml node acts as an empty one, which is
 * why lookups can be chained without a check and absent groups become empty lists.
 */
#include "battle/field/map_files.h"

#include <pugixml.hpp>

#include "data/tables/tiles.h"

using EnumData::NoPass;
using Node = pugi::xml_node;

namespace {

[[noreturn]] void Fail(std::string_view what, std::string_view where) {
    throw MapFileError(std::string(what) + ": " + std::string(where));
}

template <class Number>
Number ToNumber(std::string_view value, std::string_view where) {
    const std::optional<Number> number = text::Parse<Number>(value);
    if (!number) Fail("no number", where);
    return *number;
}
bool ToBool(std::string_view value, std::string_view where) {
    if (value == "1" || text::EqualsIgnoreCase(value, "true")) return true;
    if (value != "0" && !text::EqualsIgnoreCase(value, "false")) Fail("neither true nor false", where);
    return false;
}

template <class Number = int>
Number Read(Node node) {
    return ToNumber<Number>(node.text().get(), node.name());
}
// The fallback is for a missing element alone. One that is there but holds no number still throws,
// so a typing error isn't taken for the default.
template <class Number = int>
Number Read(Node parent, const char* name, Number otherwise) {
    const Node node = parent.child(name);
    return node ? Read<Number>(node) : otherwise;
}
bool ReadBool(Node parent, const char* name) {
    const Node node = parent.child(name);
    return node && ToBool(node.text().get(), name);
}
// Unlike elements, attributes read here have no fallback: a missing one is a fault. Callers test
// for optional ones first.
int ReadAttribute(Node node, const char* name) {
    const pugi::xml_attribute attribute = node.attribute(name);
    if (!attribute) Fail("an attribute is missing", name);
    return ToNumber<int>(attribute.value(), name);
}

// Only the order of the parts matters, not their names.
template <class Number, std::size_t count>
std::array<Number, count> ReadParts(Node node) {
    std::array<Number, count> parts{};
    Node part = node.first_child();
    for (Number& each : parts) {
        // Parts beyond the count are ignored, but too few are a fault. A missing element ends here
        // as well, as it has no first child.
        if (!part) Fail("too few parts", node.name());
        each = Read<Number>(part);
        part = part.next_sibling();
    }
    return parts;
}
IntVector2 ReadPosition(Node node) {
    const auto [x, y] = ReadParts<int, 2>(node);
    return {x, y};
}
engine::Vec3 ReadVector(Node node) {
    const auto [x, y, z] = ReadParts<float, 3>(node);
    return {x, y, z};
}

// load_buffer works on a copy of the text, so the view needs to live no longer than this call.
// Nodes are mere handles into the document, and each reader keeps it as a local for as long as it
// uses them.
pugi::xml_document Parse(std::string_view xml) {
    pugi::xml_document document;
    if (const auto result = document.load_buffer(xml.data(), xml.size()); !result)
        Fail("no XML", result.description());
    return document;
}

void ReadTiles(Node tiles, BattleMapFile& map) {
    constexpr int largest = 1000;
    const auto [width, height] = map.dimension;
    // The size is checked before anything is allocated. The limit also keeps width * height within
    // an int: 1000 * 1000 at most.
    if (width < 1 || height < 1 || width > largest || height > largest)
        Fail("no map is that large", "XCount");
    map.cells.resize(static_cast<std::size_t>(width * height));
    std::vector<bool> isThere(map.cells.size());
    for (const Node tile : tiles) {
        const IntVector2 at = tile.child("Position") ? ReadPosition(tile.child("Position")) : IntVector2();
        if (at.x < 0 || at.y < 0 || at.x >= width || at.y >= height)
            Fail("a tile off the map", at.ToString());
        // Cells lie row after row: on a map 20 wide, the tile (3, 2) has the index 3 + 2 * 20 =
        // 43. The bounds check above must come first, or x = 20 would land in the next row.
        const auto index = static_cast<std::size_t>(at.x + at.y * width);
        if (isThere[index]) Fail("two tiles at one place", at.ToString());
        isThere[index] = true;
        GeoMan::Cell& cell = map.cells[index];
        cell.terrain = Read(tile, "Id", 0);
        // A tile without an Id reads as 0 and has to pass this check too.
        if (!Rows<Tile>().Contains(cell.terrain)) Fail("no such tile", at.ToString());
        if (const Node walls = tile.child("NoPass")) {
            // the sides come in the order of the flags: east, west, south, north
            Node side = walls.first_child();
            int flags = 0;
            for (int i = 0; i < 4; ++i, side = side.next_sibling()) {
                if (!side) Fail("too few walls", at.ToString());
                // Side i sets bit i. Sides of 1, 0, 0, 1 give 1 + 8 = 9: walls to the east and the
                // north.
                flags |= ToBool(side.text().get(), "NoPass") << i;
            }
            cell.noPass = static_cast<NoPass>(flags);
        }
    }
    // Tiles may come in any order, but each cell must be given once. Doubles and tiles off the map
    // have thrown already, so one look for gaps is enough.
    if (std::ranges::find(isThere, false) != isThere.end()) Fail("a tile is missing", "Tiles");
}

MapObjectPlacement ReadMapObject(Node node) {
    MapObjectPlacement object{.id = Read(node, "Id", 0),
                              .initState = Read(node, "InitState", 0),
                              .appearance = Read(node, "Appearance", 0),
                              .isUnit = ReadBool(node, "IsUnit"),
                              .levelCorrect = Read(node, "LevelCorrect", 0),
                              .isCastle = ReadBool(node, "IsCastle"),
                              .sortingLayer = node.child("SortingLayer").text().get()};
    // Without a Position or an OccuType the object keeps the defaults of its struct. The side
    // isn't read from the file; MapLoader::Load sets it.
    if (const Node position = node.child("Position")) object.pivotPos = ReadPosition(position);
    if (const Node occupation = node.child("OccuType")) {
        const auto type = ParseEnum<EnumData::OccupyType>(occupation.text().get());
        if (!type) Fail("nobody occupies objects like that", occupation.text().get());
        object.occuType = *type;
    }
    return object;
}

BattleMapFile::Decoration ReadDecoration(Node node) {
    BattleMapFile::Decoration decoration{.id = node.child("Id").text().get(),
                                         .sortingLayer = node.child("SortingLayer").text().get()};
    if (const Node position = node.child("Position")) decoration.position = ReadVector(position);
    if (const Node scale = node.child("Scale")) decoration.scale = ReadVector(scale);
    // Without the element, weathers stays empty, which means something else than a 0 that was
    // read.
    if (const Node weathers = node.child("WeatherFlags")) {
        // The weathers are a number, or written as by the map editor: "rain, snow".
        const auto flags = ParseEnum<Zorvik::Weather>(weathers.text().get());
        if (!flags) Fail("no such weather", weathers.text().get());
        decoration.weathers = ToInt(*flags);
    }
    return decoration;
}

MapObjectStatus ReadStatus(Node node) {
    MapObjectStatus status{
        .statusId = ReadAttribute(node, "ID"),
        .aniType = node.attribute("Animation").value(),
        .isLoop = node.attribute("isLoop") && ToBool(node.attribute("isLoop").value(), "isLoop"),
        .nextStatus = Read(node, "NextStatus", MapObjectStatus::none),
        .setDestroy = ReadBool(node, "SetDestroy")};
    const auto offsetOf = [](Node change) {
        return IntVector2(ReadAttribute(change, "x"), ReadAttribute(change, "y"));
    };
    for (const Node tile : node.children("Tiles"))
        status.changeTiles.push_back({.offset = offsetOf(tile),
                                      .fromTileId = tile.attribute("from") ? ReadAttribute(tile, "from") : 0,
                                      .newTileId = *tile.text().get() ? Read(tile) : 0});
    for (const Node unit : node.children("Unit"))
        status.changeUnits.push_back({offsetOf(unit), ToBool(unit.text().get(), "Unit")});
    return status;
}

}  // namespace

EventMapFile ReadEventMap(std::string_view xml) {
    const pugi::xml_document document = Parse(xml);
    const Node root = document.child("EventMap");
    // The root must have this name here, while ReadBattleMap takes the root element whatever it is
    // called.
    if (!root) Fail("no event map", "EventMap");
    EventMapFile map;
    for (const Node tile : root.child("CannotMovableTiles").children("Tile"))
        map.cannotMovableTiles.push_back(ReadPosition(tile));
    for (const Node env : root.child("MapEnvs").children("MapEnv"))
        map.mapEnvs.push_back({env.child("Name").text().get(), ReadVector(env.child("Position"))});
    return map;
}

BattleMapFile ReadBattleMap(std::string_view xml) {
    const pugi::xml_document document = Parse(xml);
    const Node root = document.document_element();
    // The dimension has to be known before ReadTiles, which sizes the cells by it. A missing count
    // reads as 0 and is refused there.
    BattleMapFile map{.dimension = {Read(root, "XCount", 0), Read(root, "YCount", 0)},
                      .prefabName = root.child("MapPrefabName").text().get()};
    if (const Node position = root.child("Camera").child("Position"))
        map.firstCameraPos = ReadPosition(position);
    ReadTiles(root.child("Tiles"), map);
    // Children of MapObjects are read whatever their names, but decorations must be called EnvObj.
    for (const Node object : root.child("MapObjects")) map.mapObjects.push_back(ReadMapObject(object));
    for (const Node group : root.children("EnvObjs"))
        for (const Node object : group.children("EnvObj")) map.decorations.push_back(ReadDecoration(object));
    return map;
}

MapObjectProperty ReadMapObjectProperty(std::string_view xml) {
    const pugi::xml_document document = Parse(xml);
    // There is no check of the root: a file without ObjectProperty gives a property with no
    // conditions and no states.
    const Node root = document.child("ObjectProperty");
    MapObjectProperty property;
    for (const Node group : root.children("ChangesProperty"))
        for (const Node node : group.children("Condition")) {
            if (!node.attribute("Type")) Fail("an attribute is missing", "Type");
            // The reference stays valid through the inner loop because nothing is added to
            // conditions until the next round.
            MapObjectCondition& condition = property.conditions.emplace_back(node.attribute("Type").value());
            for (const Node status : node.children("Status")) {
                if (!status.attribute("Value")) Fail("an attribute is missing", "Value");
                condition.changeStatus.push_back({status.attribute("Value").value(), Read(status)});
            }
        }
    for (const Node group : root.children("StatusProperty"))
        for (const Node node : group.children("Status")) {
            MapObjectStatus status = ReadStatus(node);
            // Ids must be unique, as GetStatus returns the first match and a second state of the
            // same id could never be reached.
            if (property.GetStatus(status.statusId))
                Fail("two states of one id", std::to_string(status.statusId));
            property.statuses.push_back(std::move(status));
        }
    return property;
}

// The pointer leads into the vector, so it is good until statuses changes or the property goes
// away. GetCondition works the same way.
const MapObjectStatus* MapObjectProperty::GetStatus(int statusId) const {
    const auto found = std::ranges::find(statuses, statusId, &MapObjectStatus::statusId);
    return found == statuses.end() ? nullptr : &*found;
}
const MapObjectCondition* MapObjectProperty::GetCondition(std::string_view type) const {
    const auto found = std::ranges::find(conditions, type, &MapObjectCondition::type);
    return found == conditions.end() ? nullptr : &*found;
}
// Follows nextStatus from state to state. With 1 leading to 2 and 2 leading nowhere, 1 gives 2. An
// unknown id comes back unchanged, and a nextStatus that names no state is returned as it is, so
// callers can't count on GetStatus finding the result.
int MapObjectProperty::GetLastStatusFrom(int statusId) const {
    // states can follow each other in a ring, so one round is enough
    for (std::size_t steps = 0; steps < statuses.size(); ++steps) {
        const MapObjectStatus* const status = GetStatus(statusId);
        if (!status || status->nextStatus == MapObjectStatus::none) break;
        statusId = status->nextStatus;
    }
    return statusId;
}
