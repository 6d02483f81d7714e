// The popup about one building of a town, or one of the nation's stores: its effect, the effect of the next
// level, and raising it for goods or gold.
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

    static void Show(TownBuildingType building);  // shows a building of the acting town
    // shows one of the nation's stores, from any screen
    static void ShowByShortcut(TownBuildingType building);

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
    engine::Ref<engine::AudioSource> m_player;  // plays the building's sound
    engine::AudioClipPtr m_sound;
};
