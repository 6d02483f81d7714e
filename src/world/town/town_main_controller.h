// Leads the scene "Town": one of the player's castles from within, the acting one of WorldMapControlFlow.
#pragma once

#include "core/enums/world.h"
#include "engine/objects/object.h"

class TownMap;

class TownMainController : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    static TownMainController* instance() { return ms_instance; }  // none outside of that scene

    void Init();  // the player comes into the acting town
    void ShowTown();
    void UpdateBuildingLabels() const;
    void UpgradeBuilding(EnumData::TownBuildingType buildingType);  // shows that it has grown
    // Beside the deck, which covers the town.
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

// Fits the town into the screen's width.
class TownCameraController : public engine::Component {
public:
    void OnStarted() override;
};
