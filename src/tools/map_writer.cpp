#include "tools/map_writer.h"

#include <pugixml.hpp>
#include <sstream>

using Node = pugi::xml_node;

namespace {

void Add(Node parent, const char* name, const std::string& value) {
    parent.append_child(name).text().set(value.c_str());
}
void Add(Node parent, const char* name, int value) { Add(parent, name, text::From(value)); }
void Add(Node parent, const char* name, float value) { Add(parent, name, text::From(value)); }
void Add(Node parent, const char* name, bool value) {
    Add(parent, name, std::string(value ? "True" : "False"));
}
void AddPlace(Node parent, IntVector2 place) {
    Node node = parent.append_child("Position");
    Add(node, "X", place.x), Add(node, "Y", place.y);
}
void AddVector(Node parent, const char* name, const std::array<const char*, 3>& parts, engine::Vec3 value) {
    Node node = parent.append_child(name);
    Add(node, parts[0], value.x), Add(node, parts[1], value.y), Add(node, parts[2], value.z);
}
void AddPosition(Node parent, engine::Vec3 value) { AddVector(parent, "Position", {"X", "Y", "Z"}, value); }

void AddTile(Node tiles, const GeoMan::Cell& cell, IntVector2 place) {
    Node tile = tiles.append_child("Tile");
    Add(tile, "Id", cell.terrain);
    AddPlace(tile, place);
    if (cell.noPass == EnumData::NoPass::None) return;
    Node walls = tile.append_child("NoPass");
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

void AddDecoration(Node decorations, const BattleMapFile::Decoration& decoration) {
    Node object = decorations.append_child("EnvObj");
    Add(object, "Id", decoration.id);
    if (decoration.position) AddPosition(object, *decoration.position);
    AddVector(object, "Scale", {"ScaleX", "ScaleY", "ScaleZ"}, decoration.scale);
    if (!decoration.sortingLayer.empty()) Add(object, "SortingLayer", decoration.sortingLayer);
    if (decoration.weathers) Add(object, "WeatherFlags", *decoration.weathers);
}

std::string ToText(const pugi::xml_document& document) {
    std::ostringstream out;
    document.save(out, "  ");
    return out.str();
}

}  // namespace

std::string WriteBattleMap(const BattleMapFile& map) {
    pugi::xml_document document;
    Node root = document.append_child("Map");
    Add(root, "XCount", map.dimension.x), Add(root, "YCount", map.dimension.y);
    if (!map.prefabName.empty()) Add(root, "MapPrefabName", map.prefabName);
    if (map.firstCameraPos != IntVector2(-1, -1)) AddPlace(root.append_child("Camera"), map.firstCameraPos);
    Node tiles = root.append_child("Tiles");
    for (int i = 0; i < std::ssize(map.cells); ++i)
        AddTile(tiles, map.cells[static_cast<std::size_t>(i)], {i % map.dimension.x, i / map.dimension.x});
    Node objects = root.append_child("MapObjects");
    for (const MapObjectPlacement& placed : map.mapObjects) AddMapObject(objects, placed);
    Node decorations = root.append_child("EnvObjs");
    for (const BattleMapFile::Decoration& each : map.decorations) AddDecoration(decorations, each);
    return ToText(document);
}

std::string WriteEventMap(const EventMapFile& map) {
    pugi::xml_document document;
    Node root = document.append_child("EventMap");
    Node blocked = root.append_child("CannotMovableTiles");
    for (const IntVector2 place : map.cannotMovableTiles) {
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

std::string WriteGuildWarMap(const GuildWarMapData& map) {
    pugi::xml_document document;
    Node root = document.append_child("GuildWarMap");
    Add(root, "XCount", map.XCount), Add(root, "YCount", map.YCount);
    for (const auto& [list, kind, entries] :
         {std::tuple("Tiles", "Tile", &map.Tiles), {"Builds", "Build", &map.BuildPlaceDatas}}) {
        Node node = root.append_child(list);
        for (const GuildWarMapData::Entry& entry : *entries) {
            Node each = node.append_child(kind);
            Add(each, "Id", entry.Id);
            AddPlace(each, entry.GridPos);
        }
    }
    return ToText(document);
}
