// A town from within: its land, its walls, and its buildings with the looks of their levels.
// scripts/draw_town_scene makes the templates for three sizes.
#pragma once

#include "core/enums/world.h"
#include "engine/objects/object.h"

struct Town;

class TownMap : public engine::Component {
public:
    using TownBuildingType = EnumData::TownBuildingType;
    static void Describe(engine::ComponentClass& type);

    void InitTownMap(int townId);
    void UpdateBuildingLook(TownBuildingType buildingType);
    // Shows the effect of the building's new level, and tells what the level brings.
    void UpgradeBuilding(TownBuildingType buildingType, int curLev);

private:
    engine::Object* Building(TownBuildingType buildingType) const;
    void ShowSurroundings() const;
    void ShowInterior() const;
    void ShowGates() const;
    void ShowGateLooks(int step) const;
    void ShowClip(engine::Object* building, std::string_view library, std::string_view clip) const;
    engine::Routine ShowUpgradeEffect(TownBuildingType buildingType);
    engine::Routine ShowUpgradeEffectShort(TownBuildingType buildingType);
    int size() const;  // 1 (largest) to 3 (smallest)

    int m_townId = 0;
    const Town* m_town = nullptr;
    engine::Ref<engine::Object> m_castle, m_foodStorage, m_safe, m_silverStorage, m_foodPlant, m_silverPlant;
    engine::Ref<engine::Object> m_gateN, m_gateS, m_gateE, m_gateW;
};

// The labels with the buildings' names.
class TownBuildings : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateBuildingLabels(int townId) const;

private:
    engine::Ref<engine::Object> m_foodStorageUI, m_safeUI, m_silverStorageUI, m_silverPlantUI, m_foodPlantUI;
};
