// Before a guild war: which war comes next, who holds the towns, and where the player's guild can declare war
// or join the battle.
#pragma once

#include "engine/objects/routine.h"
#include "guildwar/lobby/season.h"
#include "net/http_request.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "ui/zorvik_ui_modal_popup.h"

class PopupGuildWarDeclareWar : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show();

    void OnUpdate() override;
    void OnTappingOutSide() override;

private:
    enum class Action { None, Declare, Join, GiveUp };

    engine::Routine Load();
    engine::Routine Refresh();  // asks for what a new phase has changed
    engine::Routine LoadWorld();
    engine::Routine LoadTown();
    // Takes over what a reply tells, or tells the player why a request was refused.
    bool Take(const Reply& reply);
    void SelectFirstTown();
    RequestArguments World() const;
    RequestArguments Place() const;  // the selected town of the world
    const GuildWarScheduleDetail* Detail() const;
    const GuildWarWorldTown* TownOf(int townId) const;
    bool IsOurs(const GuildWarWorldTown* town) const;
    Action CurrentAction() const;

    void UpdateUI();
    void UpdateTopUI();
    void UpdateLeagueGridUI();
    void UpdateLeftUI();
    void UpdateRightUI();
    void UpdateRightBattleInfoUI();
    // Tells how active guilds have to be, or how many corps a side may have.
    void ShowSides(const GuildWarScheduleDetail& detail) const;
    void ShowGuild(engine::Object* block, std::uint64_t guildId, const std::string& name, int emblem,
                   int rank);

    void OnTabChanged(ZorvikButton&) { UpdateUI(); }
    void SelectTown(int townId);
    void SelectWorld(int battleWorldId);
    void OnClickAct();
    engine::Routine Act(Action action);  // does what the town's button offers
    engine::Routine Declare();
    engine::Routine Join();
    engine::Routine GiveUp();

    void ShowLeagues();
    void ShowGuildMarks();  // shows guild marks on the map, in place of the towns' names
    void ShowMapPreview();
    void ShowBarracks();
    void ShowFocus(std::uint64_t guildId);
    void ShowAllFocus() { ShowFocus(0); }

    GuildWarSeason& m_season = MyGuildWar::season();
    engine::Ref<ZorvikTabButtons> m_tabs;
    bool m_showsGuildMarks = false;
    int m_seasonKey = 0, m_battleWorldId = 0, m_townId = 0;
    int m_shownSecond = -1;
    std::pair<int, Action> m_shownPhase{-1, Action::None};
    std::pair<int, int> m_knownPhase;  // a battle world and its phase
    engine::RoutineHandle m_act;
};
