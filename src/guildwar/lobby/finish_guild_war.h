// The end of a guild war for its participants: the town's owner, and the player's deeds.
#pragma once

#include "battle/results/finish_base.h"

namespace GuildWar {
class DataTables;
}

class FinishGuildWar : public FinishBase {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdatePanelUI() override {}  // the war's servers need no report, so nothing waits for it
    void ShowFinish() override;
    void OnDestroyed() override;

private:
    void ShowHolder(const GuildWar::DataTables& war) const;
    void ShowDeeds(const GuildWar::DataTables& war) const;
    void OnClickBtnBattleHistory();
};
