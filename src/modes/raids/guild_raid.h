// The awakened beast that a guild summons: all members fight it, each with their own heroes, and are ranked
// by their damage.
#pragma once

#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_modal_popup.h"

class ZorvikButton;
struct Raid;
struct UserRaidAwakenAttackInfo;
struct UserRaidAwakenInfo;

const Raid* GuildRaidRow(int raidType, int difficulty);  // none for a beast that can't be summoned yet

// A beast's row in the hall of raids.
class RaidAwakenListItem : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateUI(int raidType, bool isOffered);
    void UpdateTimer();

private:
    enum class Condition { None, Opened, OpenedOther, NoGuild };
    void ShowState() const;
    void ShowDescription() const;
    void ShowButtons() const;
    std::shared_ptr<UserRaidAwakenAttackInfo> Attack() const;  // the player's own damage and entries
    void OnBtnOpenClicked();
    void OnBtnEnterClicked();
    void OnBtnEnterGoldClicked();
    void OnBtnScoreClicked();
    engine::Routine Enter();
    engine::Routine BuyEntries();

    int m_raidType = 0;
    const Raid* m_raidData = nullptr;  // none for a beast that can't be summoned yet
    std::shared_ptr<UserRaidAwakenInfo> m_info;
    Condition m_condition = Condition::None;
    engine::RoutineHandle m_request;
};

// Chooses how strong the beast is and how often its reward counts: both cost the guild's rage.
class RaidLevelSettingPopup : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show(int raidType);

private:
    void ShowPanelImpl() override;
    void OnTabClicked(ZorvikButton& tab);
    void UpdateNeedRage() const;
    void OnOkBtnClicked();
    engine::Routine Summon();
    const Raid* Chosen() const;

    int m_raidType = 0, m_level = 0, m_multiplier = 1;
    engine::RoutineHandle m_request;
};

class RaidRankingPopup : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    static void Show(int raidType, std::uint64_t guildId, std::uint64_t raidId);

private:
    engine::Routine Load();

    std::uint64_t m_guildId = 0, m_raidId = 0;
};

class RaidRankingListItem : public UIReuseScrollViewCell<std::shared_ptr<UserRaidAwakenAttackInfo>> {
public:
    void UpdateData(const std::shared_ptr<UserRaidAwakenAttackInfo>& info) override;
};
