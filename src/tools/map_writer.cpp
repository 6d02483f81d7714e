/*
 * Builds XML documents with pugixml and returns them as text; storing them is left to the caller.
 * Small Add functions turn one value into one child element, and the larger helpers put these
 * together into tiles, objects, decorations and units. To change a battle map without losing its
 * units and the look of its sea, pass the old XML through ReadMapEditData and hand the result to
 * WriteBattleMap. Without that second argument no units are written and a sea gets the default
 * values.
 */
#include "tools/map_writer.h"

#include <pugixml.hpp>
#include <sstream>

using Node = pugi::xml_node;

namespace {

void Add(Node parent, const char* name, const std::string& value) {
    // pugixml copies the text into the document, so the temporary strings of the other overloads
    // may end with the call.
    parent.append_child(name).text().set(value.c_str());
}
void Add(Node parent, const char* name, int value) { Add(parent, name, text::From(value)); }
void Add(Node parent, const char* name, float value) { Add(parent, name, text::From(value)); }
void Add(Node parent, const char* name, bool value) {
    // The std::string is needed: a bare const char* would rather convert to bool than to
    // std::string, and this overload would call itself without end.
    Add(parent, name, std::string(value ? "True" : "False"));
}
void AddPlace(Node parent, IntVector2 place) {
    Node node = parent.append_child("Position");
    Add(node, "X", place.x), Add(node, "Y", place.y);
}
// Writes a group of floats under one element, such as Position with X, Y and Z. The children stand
// in the order of the list.
void AddNumbers(Node parent, const char* name, std::initializer_list<std::pair<const char*, float>> numbers) {
    Node node = parent.append_child(name);
    for (const auto& [part, value] : numbers) Add(node, part, value);
}
void AddPosition(Node parent, engine::Vec3 value) {
    AddNumbers(parent, "Position", {{"X", value.x}, {"Y", value.y}, {"Z", value.z}});
}

void AddTile(Node tiles, const GeoMan::Cell& cell, IntVector2 place) {
    Node tile = tiles.append_child("Tile");
    Add(tile, "Id", cell.terrain);
    AddPlace(tile, place);
    // An open tile gets no NoPass element at all, which keeps the file short.
    if (cell.noPass == EnumData::NoPass::None) return;
    Node walls = tile.append_child("NoPass");
    // The lowest bit is E, then come W, S and N, and each becomes a 0 or 1 of its own. The shift
    // binds before the "&". For the value 2 the file says E 0, W 1, S 0, N 0.
    for (int side = 0; side < 4; ++side)
        Add(walls, std::array{"E", "W", "S", "N"}[static_cast<std::size_t>(side)],
            ToInt(cell.noPass) >> side & 1);
}

void AddMapObject(Node objects, const MapObjectPlacement& placed) {
    Node object = objects.append_child("MapObject");
    Add(object, "Id", placed.id);
    AddPlace(object, placed.pivotPos);
    Add(object, "InitState", placed.initState);
    Add(object, "Appearance", placed.appearance);
    Add(object, "IsUnit", placed.isUnit);
    Add(object, "LevelCorrect", placed.levelCorrect);
    Add(object, "OccuType", EnumName(placed.occuType));
    Add(object, "IsCastle", placed.isCastle);
    Add(object, "SortingLayer", placed.sortingLayer);
}

void AddOcean(Node object, const OceanEditData& ocean) {
    const engine::Color color = ocean.horizonColor;
    AddNumbers(object, "HorizonColor", {{"R", color.r}, {"G", color.g}, {"B", color.b}, {"A", color.a}});
    Node control = object.append_child("ColorControl");
    Add(control, "Texture", ocean.texture);
    Add(control, "TextureOffsetX", ocean.textureOffset.x),
        Add(control, "TextureOffsetY", ocean.textureOffset.y);
    // OceanEditData has no fields for the tiling, so both numbers are fixed.
    Add(control, "TextureTilingX", 0), Add(control, "TextureTilingY", 0);
    const auto& speed = ocean.waveSpeed;
    AddNumbers(object, "WaveSpeed", {{"X", speed[0]}, {"Y", speed[1]}, {"Z", speed[2]}, {"W", speed[3]}});
    // The scale is a single number but still sits in a group, because ReadOcean looks for it at
    // WaveScale/WaveScaleVal.
    AddNumbers(object, "WaveScale", {{"WaveScaleVal", ocean.waveScale}});
}

void AddUnit(Node units, const UnitEditData& unit) {
    // A place for a hero and a unit share one struct, and the unitId alone tells them apart. A
    // slot is written with its Order in place of an Id. ReadUnit finds no Id there and keeps the
    // default, which is the slot's number again, so the kind survives reading and writing.
    const bool isSlot = unit.unitId == UnitEditData::slot;
    Node node = units.append_child(isSlot ? "Slot" : "Unit");
    isSlot ? Add(node, "Order", unit.slotOrder) : Add(node, "Id", unit.unitId);
    AddPlace(node, unit.gridPos);
    if (isSlot) {
        Add(node, "FaceDirection", EnumName(unit.faceDirection));
        Add(node, "Type", unit.slotType);
        Add(node, "Group", unit.group);
        Add(node, "TeamFaction", unit.slotTeamFaction);
        // Experience, level, leadership, appearance and AI aren't written for a slot; when it is
        // read again they have their defaults.
        return;
    }
    const bool hasTarget = unit.aiType == 0 || unit.aiType == 10;
    Add(node, "Exp", unit.exp);
    Add(node, "EnemyType", ToInt(unit.unitSide));
    Add(node, "LevelCorrect", unit.levelCorrect);
    // Passed as text because the overload for bool would write "True" with a capital. ReadUnit
    // takes both forms, as pugixml's as_bool looks at the first letter only.
    Add(node, "IsLeader", std::string(unit.isLeader ? "true" : "false"));
    Add(node, "Group", unit.group);
    Add(node, "AIType", unit.aiType);
    // Other aiTypes still get the element, but an empty one, even if a target is left in the
    // struct.
    Add(node, "AITarget", hasTarget ? unit.aiTarget : "");
    Add(node, "AIPriorityCorrect", unit.aiPriorityCorrect);
    Add(node, "Appearance", unit.appearance);
    Add(node, "FaceDirection", EnumName(unit.faceDirection));
}

// Fills a unit from a Unit or a Slot element. It starts from the defaults in UnitEditData, and a
// missing number leaves its default in place: without LevelCorrect the unit keeps -2. A new number
// needs an entry in the list here and a line in AddUnit, or it gets lost when the map is written
// again.
UnitEditData ReadUnit(Node node) {
    UnitEditData unit;
    const auto text = [node](const char* name) { return node.child(name).text(); };
    // Places where heroes can be deployed have no "Id".
    for (const auto& [name, value] : {std::pair("Id", &unit.unitId),
                                      {"Exp", &unit.exp},
                                      {"LevelCorrect", &unit.levelCorrect},
                                      {"Group", &unit.group},
                                      {"Appearance", &unit.appearance},
                                      {"AIType", &unit.aiType},
                                      {"AIPriorityCorrect", &unit.aiPriorityCorrect},
                                      {"Order", &unit.slotOrder},
                                      {"Type", &unit.slotType},
                                      {"TeamFaction", &unit.slotTeamFaction}})
        *value = text(name).as_int(*value);
    const Node place = node.child("Position");
    // Here no default is passed, so a missing coordinate becomes 0.
    unit.gridPos = {place.child("X").text().as_int(), place.child("Y").text().as_int()};
    // A text that isn't a value of the enum keeps the default, here and for the direction.
    unit.unitSide = ParseEnum<Zorvik::UnitSide>(text("EnemyType").get()).value_or(unit.unitSide);
    unit.faceDirection =
        ParseEnum<Zorvik::UnitDirection>(text("FaceDirection").get()).value_or(unit.faceDirection);
    unit.isLeader = text("IsLeader").as_bool();
    unit.aiTarget = text("AITarget").get();
    return unit;
}

OceanEditData ReadOcean(Node object) {
    const auto number = [object](const char* part, const char* name) {
        // A number that is missing or can't be read becomes 0; the defaults in OceanEditData don't
        // apply. A missing element is no error, since pugixml answers with an empty node and an
        // empty text.
        return text::Parse<float>(object.child(part).child(name).text().get()).value_or(0);
    };
    const auto color = [&](const char* name) { return number("HorizonColor", name); };
    const auto speed = [&](const char* name) { return number("WaveSpeed", name); };
    return {
        .horizonColor = {color("R"), color("G"), color("B"), color("A")},
        .texture = object.child("ColorControl").child("Texture").text().get(),
        .textureOffset = {number("ColorControl", "TextureOffsetX"), number("ColorControl", "TextureOffsetY")},
        .waveSpeed = {speed("X"), speed("Y"), speed("Z"), speed("W")},
        .waveScale = number("WaveScale", "WaveScaleVal")};
}

void AddDecoration(Node decorations, const BattleMapFile::Decoration& decoration,
                   const OceanEditData& ocean) {
    Node object = decorations.append_child("EnvObj");
    Add(object, "Id", decoration.id);
    // Position, sorting layer and weathers are written only when they are set, so a decoration
    // without a position doesn't come back with one at 0,0,0.
    if (decoration.position) AddPosition(object, *decoration.position);
    const engine::Vec3 scale = decoration.scale;
    AddNumbers(object, "Scale", {{"ScaleX", scale.x}, {"ScaleY", scale.y}, {"ScaleZ", scale.z}});
    if (!decoration.sortingLayer.empty()) Add(object, "SortingLayer", decoration.sortingLayer);
    // The sea's look isn't part of the decoration but comes from the edit data. If a map has
    // several seas, they are all written with the same look.
    if (decoration.id == BattleMapFile::Decoration::sea) AddOcean(object, ocean);
    if (decoration.weathers) Add(object, "WeatherFlags", *decoration.weathers);
}

std::string ToText(const pugi::xml_document& document) {
    std::ostringstream out;
    document.save(out, "  ");
    return out.str();
}

}  // namespace

MapEditData ReadMapEditData(std::string_view xml) {
    pugi::xml_document document;
    // Text that isn't well-formed XML ends in a MapFileError with pugixml's description, before
    // anything is collected.
    if (const auto result = document.load_buffer(xml.data(), xml.size()); !result)
        throw MapFileError(result.description());
    MapEditData edited;
    const Node root = document.document_element();
    // Takes the children whatever they are called, so both Unit and Slot come through, in the
    // order of the file. Without a Units element the loop has nothing to do.
    for (const Node unit : root.child("Units")) edited.units.push_back(ReadUnit(unit));
    // There may be several EnvObjs groups, and the last sea found in them wins.
    for (const Node group : root.children("EnvObjs"))
        for (const Node object : group.children("EnvObj"))
            if (object.child("Id").text().get() == BattleMapFile::Decoration::sea)
                edited.ocean = ReadOcean(object);
    return edited;
}

std::string WriteBattleMap(const BattleMapFile& map, const MapEditData& edited) {
    pugi::xml_document document;
    Node root = document.append_child("Map");
    Add(root, "XCount", map.dimension.x), Add(root, "YCount", map.dimension.y);
    if (!map.prefabName.empty()) Add(root, "MapPrefabName", map.prefabName);
    // The place -1,-1 stands for a map without a first camera position; then the element is left
    // out.
    if (map.firstCameraPos != IntVector2(-1, -1)) AddPlace(root.append_child("Camera"), map.firstCameraPos);
    Node tiles = root.append_child("Tiles");
    // The cells lie row by row, so the index gives the place: on a map 30 wide, cell 65 is at X 5,
    // Y 2. This holds only while dimension.x is the width by which the cells were laid out.
    for (int i = 0; i < std::ssize(map.cells); ++i)
        AddTile(tiles, map.cells[static_cast<std::size_t>(i)], {i % map.dimension.x, i / map.dimension.x});
    Node objects = root.append_child("MapObjects");
    for (const MapObjectPlacement& placed : map.mapObjects) AddMapObject(objects, placed);
    Node decorations = root.append_child("EnvObjs");
    for (const BattleMapFile::Decoration& each : map.decorations)
        AddDecoration(decorations, each, edited.ocean);
    if (!edited.units.empty()) {
        Node units = root.append_child("Units");
        for (const UnitEditData& unit : edited.units) AddUnit(units, unit);
    }
    return ToText(document);
}

std::string WriteEventMap(const EventMapFile& map) {
    pugi::xml_document document;
    Node root = document.append_child("EventMap");
    Node blocked = root.append_child("CannotMovableTiles");
    for (const IntVector2 place : map.cannotMovableTiles) {
        // X and Y stand directly in the Tile here, not inside a Position as AddPlace would write
        // them.
        Node tile = blocked.append_child("Tile");
        Add(tile, "X", place.x), Add(tile, "Y", place.y);
    }
    Node objects = root.append_child("MapEnvs");
    for (const EventMapFile::EnvObject& each : map.mapEnvs) {
        Node object = objects.append_child("MapEnv");
        Add(object, "Name", each.name);
        AddPosition(object, each.position);
    }
    return ToText(document);
}

// Writes tiles and buildings row by row.
std::string WriteGuildWarMap(const GuildWarMapData& map) {
    pugi::xml_document document;
    Node root = document.append_child("GuildWarMap");
    Add(root, "XCount", map.XCount), Add(root, "YCount", map.YCount);
    // The tuple is taken by value, so the sorting below changes copies of the lists and not the
    // caller's map. Tiles and buildings differ only in the names of their elements.
    for (auto [list, kind, id, entries] :
         {std::tuple("Tiles", "Tile", "TileId", map.Tiles), {"Builds", "Build", "Id", map.BuildPlaceDatas}}) {
        Node node = root.append_child(list);
        // Sorts by Y first and then by X: 5,0 comes before 0,1. Entries at the same place keep
        // their order, so the same map gives the same text.
        std::ranges::stable_sort(entries, {}, [](const GuildWarMapData::Entry& entry) {
            return std::pair(entry.GridPos.y, entry.GridPos.x);
        });
        for (const GuildWarMapData::Entry& entry : entries) {
            Node each = node.append_child(kind);
            Add(each, id, entry.Id);
            AddPlace(each, entry.GridPos);
        }
    }
    return ToText(document);
}
