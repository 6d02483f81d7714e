// Who fights whom in a real-time battle, at the top of the screen: both names, how much of a turn each has
// left, and whether somebody has lost the connection. BattleTimer shows the time on it.
#pragma once

#include "core/enums/modes.h"
#include "core/enums/sides.h"
#include "engine/objects/object.h"

namespace engine {
class ProgressBar;
}
class UILabelLocalized;

class CompetitionProfile : public engine::Component {
public:
    void OnCreated() override;

    UILabelLocalized* time() const { return m_time; }
    void ShowTurn(Zorvik::UnitSide turnOwner);
    void ShowTimeLeft(Zorvik::UnitSide turnOwner, float part);  // 0 to 1
    // Battles that end after the season don't count any more: tells in time, once for each minute of the last
    // five and every ten seconds of the last.
    void WarnOfSeasonEnd();

private:
    void ShowConnection(std::uint64_t uid, EnumData::MultiplayUserState state);

    engine::Ref<UILabelLocalized> m_time;
    engine::Ref<engine::ProgressBar> m_ownGauge, m_enemyGauge;
    int m_warningMinutes = 5, m_warningSeconds = 50;
};
