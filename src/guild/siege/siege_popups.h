// Small questions and notices of the guild siege.
#pragma once

#include "engine/objects/routine.h"
#include "ui/zorvik_ui_modal_popup.h"

// Before the first attack on a guild: whether the heroes of earlier sieges go out again, or others are
// chosen.
class GuildPopupSiegeWarAttackDeck : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show(const std::string& enemyGuildName, engine::Callback<void()> callback);

private:
    void UpdateUI(const std::string& enemyGuildName) const;
    void SkipButton();
    void EditButton();
    engine::Routine Inherit();

    engine::Callback<void()> m_callback;  // who goes on
    engine::RoutineHandle m_request;
};

// Who has done how much in the league, in attack and in defence.
class GuildPopupSiegeWarRanking : public ZorvikUIModalPopup {
public:
    static void Show();
};

// What the fall of each facility brings.
class GuildPopupSiegeWarReward : public ZorvikUIModalPopup {
public:
    static void Show();
};

// What the defenders of a fortress gain while a facility holds.
class GuildPopupSiegeWarHeadquarter : public ZorvikUIModalPopup {
public:
    static void Show(int fortressId, int facilityId, int facilityExp);

private:
    void UpdateUI(int fortressId, int facilityId, int facilityExp) const;
};
