// The matches that a player has fought lately, on the player's profile.
#pragma once

#include "pvp/competition/popup_watch_replay_list.h"
#include "ui/profile/profile_tab.h"

class UserReplayInfoUI : public ProfileTab {
public:
    static void Describe(engine::ComponentClass&) {}
    void Init(std::uint64_t uid, const Reply& profile) override;
    void Open() override;

private:
    engine::Routine Load();
    engine::RoutineOf<bool> LoadPage();  // whether the server has answered
    void LoadNext();
    void UpdateUI();

    std::uint64_t m_uid = 0;
    std::vector<MatchCellData> m_cells;  // the latest first
    Multiplay::Users m_users;
    std::uint64_t m_oldest = 0;  // serial of the oldest match that was told, hidden ones too; 0: none yet
    bool m_isComplete = false;   // the server has no more
    engine::RoutineHandle m_loading;
};
