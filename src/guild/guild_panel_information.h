// The guild's members, its history, its members' results in competitions, and the players who want to join.
#pragma once

#include "guild/guild_history.h"
#include "guild/guild_member_list_view.h"
#include "ui/zorvik_ui_modal_popup.h"

class ZorvikButton;

class GuildPanelInformation : public ZorvikUIModalPopup {
public:
    CLASS_ENUM(Tab, Member, History, CompetititonRanking, Applicant)

    static void Describe(engine::ComponentClass& type);
    static void Show();

private:
    void ShowPanelImpl() override;
    void ClosePanelImpl() override;
    void SwitchTab(ZorvikButton& tab);
    void UpdateUI();
    void OnGuildError(const std::string& errorType, bool& isHandled);

    GuildUIMemberListObject* list() const;  // the list of the visible tab
    GuildMember* selected() const;
    void ShowButtons();
    void UpdateHistoryUI();

    void OnBtnUserInfo();
    void OnBanClicked() { StartRoutine(Ban()); }
    void OnChangeJobClicked();
    void OnApplyClicked() { StartRoutine(Answer(true)); }
    void OnRejectClicked() { StartRoutine(Answer(false)); }
    void OnRejectAllClicked() { StartRoutine(RejectAll()); }
    engine::Routine Ban();
    engine::Routine Answer(bool accept);
    engine::Routine RejectAll();

    Tab m_currentTab = Tab::Member;
    int m_lastSrl = 0;  // where the history's next page begins
};

// A row of the history: a day, or an entry of that day.
struct GuildHistoryCellData {
    DateTime date;
    GuildHistory history;  // without a text the row is the day itself
};
class GuildUIGuildHistoryMultiListItem : public UIReuseScrollViewCell<GuildHistoryCellData> {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const GuildHistoryCellData& data) override;

private:
    void OnRaidRankingBtnClicked();
    GuildHistory m_history;
};

// The commander gives a member another office, or the command itself.
class GuildPopupChangePosition : public ZorvikUIModalPopup {
public:
    using Job = EnumData::GuildJopType;
    static void Describe(engine::ComponentClass& type);
    static void Show(const GuildMember& member);

private:
    void OnChangedPosition(ZorvikButton& tab);
    void OnChangeClicked() { StartRoutine(Change()); }
    engine::Routine Change();

    std::uint64_t m_uid = 0;
    std::string m_name;
    Job m_now = Job::Independent, m_chosen = Job::Independent;
};
