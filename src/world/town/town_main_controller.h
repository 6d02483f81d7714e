// Runs the scene "Town", which shows the acting town of WorldMapControlFlow from within.
#pragma once

#include "core/enums/world.h"
#include "engine/objects/object.h"

class TownMap;

class TownMainController : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    static TownMainController* instance() { return ms_instance; }  // null in other scenes

    void Init();  // shows the acting town
    void ShowTown();
    void UpdateBuildingLabels() const;
    void UpgradeBuilding(EnumData::TownBuildingType buildingType);  // shows the effect of a raised building
    // Hides the town's panels while the deck covers the town.
    void ShowBattleDeckUI(bool turnOn, bool forcing);

    void OnCreated() override { ms_instance = this; }
    void OnStarted() override { Init(); }

private:
    void SetDefenseBtn() const;

    static inline engine::Ref<TownMainController> ms_instance;
    engine::Ref<engine::Object> m_townButtons, m_profile, m_townName, m_info;
    engine::Ref<engine::Object> m_buildingLabels;
    engine::Ref<TownMap> m_townMap;
};

// The camera fits the town into the screen's width.
class TownCameraController : public engine::Component {
public:
    void OnStarted() override;
};
