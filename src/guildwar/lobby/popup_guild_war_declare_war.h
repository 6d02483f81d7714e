// Before a guild war: which war comes next, who holds the towns, and where the player's guild can declare war
// or join the battle.
#pragma once

#include "engine/routine.h"
#include "guildwar/lobby/season.h"
#include "net/http_request.h"
#include "ui/zorvik_ui_modal_popup.h"

class PopupGuildWarDeclareWar : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show();

    void OnUpdate() override;

private:
    enum class Action { None, Declare, Join, GiveUp };

    engine::Routine Load();
    // Takes over what a reply tells; says why when it is a refusal.
    bool Take(const Reply& reply);
    RequestArguments Place() const;
    const GuildWarScheduleDetail* Detail() const;

    void UpdateUI();
    void UpdateTimes();
    void UpdateTown();
    void ShowSides(const GuildWarScheduleDetail& detail) const;  // who may fight for the town
    Action CurrentAction() const;

    void SelectTown(int townId);
    engine::Routine SelectWorld(int battleWorldId);
    void OnClickAct() { StartRoutine(Act()); }
    engine::Routine Act();  // what the town's button offers
    engine::Routine Declare();
    engine::Routine Join();
    engine::Routine GiveUp();

    void ShowOwn();  // only towns that the player's guild has to do with, or all
    void ShowMapPreview();
    void ShowBarracks();
    void ShowFocus();

    GuildWarSeason& m_season = MyGuildWar::season();
    bool m_showsOwn = false;
    int m_seasonKey = 0, m_battleWorldId = 0, m_townId = 0;
    int m_shownSecond = -1;
    GuildWar::GuildWarScheduleDetailDateType m_shownPhase{};
    bool m_isWaiting = false;
};
