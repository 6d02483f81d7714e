// The battles for a town until it changed hands: what they have brought or cost, and against whom each was
// fought. A town that was lost can be taken back from here.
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
    const BattleData* m_selected = nullptr;  // one of them
    engine::RoutineHandle m_request;
};

// Asks whether to march for a town that somebody has taken, and tells what is to be had there.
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
