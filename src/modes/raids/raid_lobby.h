// The hall of raids: the sacred beasts, with a row for each difficulty. A player summons one beast at a time
// and wears it down in several battles.
#pragma once

#include "ui/zorvik_ui_panel.h"

class Reply;
class ZorvikButton;
struct Raid;
struct UserRaidInfo;

class RaidLobby2 : public ZorvikUIPanel {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show(int raidType = 0);  // 0 opens the last summoned beast, or a new one
    static void ShowAwaken();            // opens the guild's awakened beasts
    void UpdateUI();
    void ChooseHeroes(const Raid& raid, std::uint64_t raidId);  // opens the deck

    void OnEnabled() override;
    void OnDisabled() override;

private:
    void ShowPanelImpl() override;
    void ClosePanelImpl() override;
    static void ShowTab(const char* tab);
    static int GetOpenedTabType();
    engine::Routine AskForAwaken();
    void UpdateAwaken();
    void ReserveClicked();
    void OnTabClicked(ZorvikButton& tab);
    void UpdateTimer();
    void CountAchievements();
    void UpdateResummonButton() const;
    void ResummonClick();
    void BossInfoClicked();
    void OnArtificeInfoClicked();
    void AchievementClicked();
    void RaidTreasureClicked();

    int m_raidType = 0;  // awakenTab for the guild's beasts
};

// The row of one difficulty of a boss.
class RaidNormalListItem : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    // The row is inactive while another boss is summoned, or once one has fallen today.
    void UpdateUI(int raidType, int difficulty, bool active);
    void UpdateTimer();
    // the boss was cleared at once, and its gauge is running down
    bool isFalling() const { return m_isFalling; }

private:
    enum class Condition { None, NotEnoughDifficulty, Opened, OpenedOther, Cleared, ClearedOther };
    Condition FindCondition() const;
    void UpdateState() const;
    void ShowHp(float hp) const;
    void UpdateExpire() const;
    void UpdateButtons() const;

    void OnBtnOpenClicked();
    void OnBtnEnterClicked();
    void OnBtnEnterGoldClicked();
    void OnBtnAutoClearClicked();
    void OnBtnGiveUpClicked();
    engine::Routine Summon();
    engine::Routine BuyEntries();
    engine::Routine AutoClear();
    engine::Routine GiveUp();
    void Refresh() const;

    const Raid* m_raidData = nullptr;
    std::shared_ptr<UserRaidInfo> m_info;
    bool m_active = true, m_isFalling = false;
    Condition m_condition = Condition::None;
    engine::RoutineHandle m_request;
};
