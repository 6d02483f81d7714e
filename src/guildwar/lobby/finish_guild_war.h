// The last screen of a guild war: who holds the town now, and what the player has done in the war.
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
