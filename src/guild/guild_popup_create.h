// Founding a guild, and the terms on which players may join it.
#pragma once

#include "core/enums/guild.h"
#include "ui/zorvik_ui_modal_popup.h"

// Asks a player without a guild whether to found one, or to look for one.
class GuildPopupCreateJoin : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show();

private:
    void ShowPanelImpl() override;
    void OnCreateGuildClicked();
    void OnJoinGuildClicked();
};

class GuildPopupJoinConfig : public ZorvikUIModalPopup {
public:
    using AcceptType = EnumData::GuildAcceptType;
    static void Describe(engine::ComponentClass& type);
    static void Show(AcceptType acceptType, int rankLimit, const std::string& recruitMsg);

protected:
    void ShowPanelImpl() override;
    virtual engine::Routine Execute();

    AcceptType acceptType() const;
    int rankLimit() const;
    std::string recruitMsg() const;

private:
    void OnExecuteClicked();

    AcceptType m_acceptType = AcceptType::auto_;
    int m_rankLimit = 0;
    std::string m_recruitMsg;
};

class GuildPopupCreate : public GuildPopupJoinConfig {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show();

private:
    void ShowPanelImpl() override;
    engine::Routine Execute() override;
    void OnOpenMarkClicked();
    void OnRankLimitChanged();
    void SetMark(int mark);
    bool HasNoRankLimit() const;

    int m_mark = 1;
};
