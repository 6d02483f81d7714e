// A mission wherever one is shown: what is to be done, how far that is, what it brings, and what the player
// can do with it. Templates have the parts that there is room for.
#pragma once

#include "ui/ui_reuse_grid.h"

struct CommonMission;

class CommonMissionInfo : public UIReuseScrollViewCell<int> {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const int& missionId) override;  // missionId: CommonMissions id; 0 hides the row
    int id() const { return m_missionId; }

private:
    void ShowButtons(const CommonMission& mission) const;
    void OnCompleteMission();
    void OnClickMove();
    void OnClickSeasonPass();
    void OnChangeMissionClicked();
    engine::Routine AskForAnother();

    int m_missionId = 0;
};
