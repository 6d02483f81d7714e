// One building of a town, or one of the nation's stores: what it does, what its next level brings, and
// raising it for goods or for gold.
#pragma once

#include "core/enums/world.h"
#include "engine/device/sound.h"
#include "ui/zorvik_ui_modal_popup.h"

struct TownFunction;
struct TownFunctionGroup;

class PanelPopupUpgradeBuilding : public ZorvikUIModalPopup {
public:
    using TownBuildingType = EnumData::TownBuildingType;
    static void Describe(engine::ComponentClass& type);

    static void Show(TownBuildingType building);            // of the acting town
    static void ShowByShortcut(TownBuildingType building);  // from anywhere: one of the nation's stores

    void OnFocusOn() override { UpdateDetailInfo(); }

private:
    static void Show(TownBuildingType building, bool byShortcut);
    void ShowPanelImpl() override { UpdateDetailInfo(); }
    void ClosePanelImpl() override;
    void UpdateDetailInfo();
    void ShowEffects(const TownFunction& now) const;
    void ShowPrice(int functionId) const;
    void Step(int direction);
    void NextTownBuilding() { Step(1); }
    void PrevTownBuilding() { Step(-1); }
    void PayWithGoods() { StartRoutine(Upgrade(false)); }
    void PayWithGold() { StartRoutine(Upgrade(true)); }
    engine::Routine Upgrade(bool isByGold);

    bool IsOfNation() const { return m_building >= TownBuildingType::USER_TOTAL_FOOD; }
    int level() const;
    int maxLevel() const;
    int FunctionAt(int level) const;  // TownFunctions id
    std::string WhyNot(int functionId) const;

    TownBuildingType m_building = TownBuildingType::CASTLE;
    bool m_byShortcut = false;
    int m_townId = 0;
    engine::Ref<engine::AudioSource> m_player;  // of the building's sound
    engine::AudioClipPtr m_sound;
};
