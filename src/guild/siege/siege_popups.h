// Small questions and notices of the guild siege.
#pragma once

#include "core/battle/coming_battle.h"
#include "engine/objects/routine.h"
#include "ui/zorvik_ui_modal_popup.h"

// The question before the first attack on a guild: whether the heroes of earlier sieges attack again, or
// others are chosen.
class GuildPopupSiegeWarAttackDeck : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    using Attack = engine::Callback<void(ComingBattle::For)>;
    static void Show(const std::string& enemyGuildName, Attack callback);

private:
    void UpdateUI(const std::string& enemyGuildName) const;
    void SkipButton();
    void EditButton();
    engine::Routine Inherit();

    Attack m_callback;  // goes on to the attack, or to the choice of heroes for it
    engine::RoutineHandle m_request;
};

// The members' points in the league, for attack and for defence.
class GuildPopupSiegeWarRanking : public ZorvikUIModalPopup {
public:
    static void Show();
};

// The rewards for the fall of each facility.
class GuildPopupSiegeWarReward : public ZorvikUIModalPopup {
public:
    static void Show();
};

// Shows the bonus of a fortress's defenders while a facility stands.
class GuildPopupSiegeWarHeadquarter : public ZorvikUIModalPopup {
public:
    static void Show(int fortressId, int facilityId, int facilityExp);

private:
    void UpdateUI(int fortressId, int facilityId, int facilityExp) const;
};
