// The list of guilds that a player could join.
#pragma once

#include "core/enums/guild.h"
#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_modal_popup.h"

class GuildData;
class ZorvikButton;

class GuildPopupRecruitList : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show();

private:
    void ShowPanelImpl() override;
    void ClosePanelImpl() override;
    void OnTabChanged(ZorvikButton& tab);
    void OnSearchClicked();
    void OnUpdateMe();
    engine::Routine Fill(std::string search);

    EnumData::GuildAcceptType m_currentTab = EnumData::GuildAcceptType::auto_;
    engine::RoutineHandle m_filling;
    std::vector<std::shared_ptr<GuildData>> m_guilds;
    std::uint64_t m_appliedGuild = 0;  // the guild that the player had asked to join at the last update
};

// A row for a guild, also used as the head of a guild's details.
class GuildUIRecruitListItem : public UIReuseScrollViewCell<std::shared_ptr<GuildData>> {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const std::shared_ptr<GuildData>& guild) override;

private:
    engine::Routine ShowOwner(std::shared_ptr<GuildData> guild);
    engine::Routine ShowDetails(std::shared_ptr<GuildData> guild);
    void OnDetail();
    void OnRequest();
    void OnCancel();

    std::shared_ptr<GuildData> m_guild;
};

class GuildPopupRecruitInfo : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show(std::shared_ptr<GuildData> guild);

private:
    void ShowPanelImpl() override;
    void ClosePanelImpl() override;
    void OnUpdateMe();
    void UpdateApplyButton() const;
    void OnApply();
    void OnCancelApply();
    void OnShowMembers();

    std::shared_ptr<GuildData> m_guild;
};

class GuildPopupRecruitMemberList : public ZorvikUIModalPopup {
public:
    static void Show(const GuildData& guild);
};
