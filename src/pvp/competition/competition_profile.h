// The two players of a real-time battle, at the top of the screen: their names, how much of the turn's time
// is left, and whether the opponent has lost the connection. BattleTimer updates the time.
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
    void ShowTimeLeft(Zorvik::UnitSide turnOwner, float part);  // part: 0 to 1
    // Warns the player before the season ends, because later results don't count any more: once for each of
    // the last five minutes, and every ten seconds of the last one.
    void WarnOfSeasonEnd();

private:
    void ShowConnection(std::uint64_t uid, EnumData::MultiplayUserState state);

    engine::Ref<UILabelLocalized> m_time;
    engine::Ref<engine::ProgressBar> m_ownGauge, m_enemyGauge;
    int m_warningMinutes = 5, m_warningSeconds = 50;
};
