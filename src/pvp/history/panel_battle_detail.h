// The battles for a town until its owner changed: loot, losses, and the opponent of each battle. A lost town
// can be taken back from here.
#pragma once

#include "engine/objects/routine.h"
#include "ui/zorvik_ui_modal_popup.h"

struct BattleData;
struct BattleList;

class PanelBattleDetail : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void Show(std::shared_ptr<BattleList> battles);

private:
    void MakeRows();
    void Select(const BattleData& battle);
    void UpdateUI();
    void ShowOpponent() const;
    void ClickReclaim();
    engine::Routine FindConqueror();

    std::shared_ptr<BattleList> m_battles;
    const BattleData* m_selected = nullptr;  // one of m_battles
    engine::RoutineHandle m_request;
};

// Asks whether the player marches to take a lost town back, and shows the loot that is to be had there.
class PanelPopupHistory : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void ShowReclaim(const BattleData& lostBattle, engine::Callback<void()> onMarch);

private:
    void OnClickButton();

    int m_townId = 0;
    std::uint64_t m_conqueror = 0;
    engine::Callback<void()> m_onMarch;
};
