// The player's latest matches, on the profile.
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
    engine::RoutineOf<bool> LoadPage();  // false when the request has failed
    void LoadNext();
    void UpdateUI();

    std::uint64_t m_uid = 0;
    std::vector<MatchCellData> m_cells;  // the latest match first
    Multiplay::Users m_users;
    // Serial of the oldest match that the server has sent, including hidden ones; 0: none yet.
    std::uint64_t m_oldest = 0;
    bool m_isComplete = false;  // the server has no older matches
    engine::RoutineHandle m_loading;
};
