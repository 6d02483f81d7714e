// Chooses one of the run's passives for a hero of the arena.
#pragma once

#include "engine/objects/routine.h"
#include "ui/zorvik_ui_modal_popup.h"

struct UserArenaPassive;
struct UserArenaUnit;

class PopupArenaPassiveEquip : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    static void Show(std::shared_ptr<UserArenaUnit> unit, int place);

private:
    using PassivePointer = std::shared_ptr<UserArenaPassive>;

    void InitUI();
    void UpdateUI();
    void ClearPassive();
    void EquipPassive();
    engine::Routine AskAndEquip();
    engine::Routine SendEquip(std::uint64_t passiveSrl);

    std::shared_ptr<UserArenaUnit> m_userArenaUnit;
    int m_index = 0;  // the hero's place for the passive, from 0
    std::vector<PassivePointer> m_arenaPassives;
    PassivePointer m_selected;
    engine::RoutineHandle m_request;
};
