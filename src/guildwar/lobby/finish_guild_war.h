// The end of a guild war for whoever was there: who holds the town now, and what the player has done for it.
#pragma once

#include "battle/results/finish_base.h"

namespace GuildWar {
class DataTables;
}

class FinishGuildWar : public FinishBase {
public:
    static void Describe(engine::ComponentClass& type);
    void ShowFinish() override;
    void OnDestroyed() override;

private:
    void ShowHolder(const GuildWar::DataTables& war) const;
    void ShowDeeds(const GuildWar::DataTables& war) const;
    void OnClickBtnBattleHistory();
};
