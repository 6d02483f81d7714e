/*
 * Fills the bar with the two players of a battle and keeps it current. OnCreated looks up the
 * widgets once and subscribes ShowConnection to changes of a player's state, while ShowTurn,
 * ShowTimeLeft and WarnOfSeasonEnd wait to be called. The gauges are the shared state: OnCreated
 * assigns them by host and opponent rather than by side of the screen, so that the later calls
 * needn't know the camps. A player without a camp leaves a gauge empty, which is why the gauges
 * are tested before use.
 */
#include "pvp/competition/competition_profile.h"

#include "core/battle/running_battle.h"
#include "core/battle/running_match.h"
#include "core/scene_util.h"
#include "engine/widgets/progress_bar.h"
#include "player/contests/user_competition_stats.h"
#include "player/my_user_data.h"
#include "pvp/competition/competition_manager.h"
#include "pvp/multiplay/multiplay_indicator.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/ui_label_localized.h"

using EnumData::CampLocation;
using EnumData::MultiplayUserState;
using Zorvik::UnitSide;

COMPONENT(CompetitionProfile)

// In the public tier, whose matches everybody may watch, opponents don't see each other's names.
static bool IsOpponentHidden() {
    // When neither flag is set, the name is shown whatever the tier.
    return (runningMatch.isNormalBattle || runningMatch.isContinuedBattle) &&
           Mine().competitionStats->isPublicTier();
}

void CompetitionProfile::OnCreated() {
    MultiplayManager& match = Match();
    const auto show = [this](std::string_view path, bool isShown) {
        if (engine::Object* const child = object().Find(path)) child->SetActive(isShown);
    };
    m_time = Util::GetSpecificComponent<UILabelLocalized>(&object(), "Time");
    show("NetworkState", true);
    // The camp decides the place on the screen, the role decides the gauge. For a host in the
    // right camp, the name goes to the "Enermy" widgets, and m_ownGauge is the gauge among them.
    for (const bool isHost : {true, false}) {
        const std::uint64_t uid = isHost ? runningMatch.hostUid : runningMatch.opponentUid;
        const auto camp = runningMatch.camps.find(uid);
        if (camp == runningMatch.camps.end()) continue;
        const std::string place = camp->second == CampLocation::Left ? "Player" : "Enermy";
        if (auto* const name =
                Util::GetSpecificComponent<UILabelLocalized>(&object(), place + "/" + place + "Name")) {
            if (!isHost && IsOpponentHidden())
                name->SetKey("경쟁전 상대");
            else
                name->SetContext({"{0}", text::AsWritten(runningMatch.nationNames[uid])});
        }
        (isHost ? m_ownGauge : m_enemyGauge) =
            Util::GetSpecificComponent<engine::ProgressBar>(&object(), place + "/TimeGauge");
        show(place + "/TimeGauge/Select_Red", isHost);
        show(place + "/TimeGauge/Select_Blue", !isHost);
        // The marker starts visible only for an opponent who is already away. Later changes arrive
        // through ShowConnection.
        show(camp->second == CampLocation::Left ? "NetworkState/Disconnect_Host"
                                                : "NetworkState/Disconnect_Enermy",
             !isHost && match.battlePlayData && match.isOpponentDisconnected());
    }
    match.OnMultiplayUserStateChanged.Add({this, &CompetitionProfile::ShowConnection});
}

void CompetitionProfile::ShowTurn(UnitSide turnOwner) {
    if (m_ownGauge) m_ownGauge->object().SetActive(turnOwner == UnitSide::OWN);
    if (m_enemyGauge) m_enemyGauge->object().SetActive(turnOwner == UnitSide::ENEMY);
}

void CompetitionProfile::ShowTimeLeft(UnitSide turnOwner, float part) {
    if (m_ownGauge && turnOwner == UnitSide::OWN) m_ownGauge->SetValue(part);
    if (m_enemyGauge && turnOwner == UnitSide::ENEMY) m_enemyGauge->SetValue(part);
}

// Updates one player's marker and announces a return. The marker's own visibility serves as the
// memory of the previous state.
void CompetitionProfile::ShowConnection(std::uint64_t uid, MultiplayUserState state) {
    // The player's own line isn't shown: a client that hears of it is connected.
    if (uid == Mine().info->uid || runningMatch.isReplayBattle || runningMatch.isContinuedBattle ||
        runningMatch.isLoadingBattleForWatching || runningBattle.isEndBattle)
        return;
    const auto camp = runningMatch.camps.find(uid);
    if (camp == runningMatch.camps.end()) return;
    engine::Object* const marker =
        object().Find(camp->second == CampLocation::Left ? "NetworkState/Disconnect_Host"
                                                         : "NetworkState/Disconnect_Enermy");
    if (!marker) return;
    // Must be read before SetActive overwrites it. Any state but Battle counts as away, so a
    // change between two such states alters nothing, and a repeated Battle shows no second
    // message.
    const bool wasAway = marker->IsActiveSelf(), isAway = state != MultiplayUserState::Battle;
    marker->SetActive(isAway);
    if (wasAway && !isAway && !(runningMatch.willFinishWatch && uid == runningMatch.hostUid)) {
        if (IsOpponentHidden())
            PanelPopupCenterText::Show("상대방이 전투에 다시 들어왔습니다.", 2);
        else
            PanelPopupCenterText::Show(
                {"{0} 님이 전투에 다시 들어오셨습니다.", text::AsWritten(runningMatch.nationNames[uid])}, 2);
    }
    // Who has gone isn't waited for as long as one who is slow, so the player's next order asks anew.
    if (uid == runningMatch.opponentUid && isAway != wasAway) MultiplayIndicator::Off(true);
}

// A call shows one message at most, so this has to be called again and again. With 299 seconds
// left it announces 5 minutes, then waits for less than 240. After the message for 1 minute,
// m_warningMinutes is 0 and the seconds take over, from 50 down to 0 in tens.
void CompetitionProfile::WarnOfSeasonEnd() {
    const double seconds = Competition().SeasonRemainingTime().totalSeconds();
    if (m_warningMinutes >= 1) {
        if (seconds >= m_warningMinutes * 60) return;
        PanelPopupCenterText::Show(
            {"[알림] 경쟁전 정산까지 {0}분 남았습니다. 정산 후 전투 결과는 순위에 반영되지 않습니다.",
             m_warningMinutes--},
            2);
    } else if (m_warningSeconds >= 0 && seconds < m_warningSeconds) {
        if (m_warningSeconds > 0)
            PanelPopupCenterText::Show({"[알림] 경쟁전 정산까지 {0}초 남았습니다.", m_warningSeconds}, 2);
        else
            PanelPopupCenterText::Show(
                "[알림] 경쟁전 정산이 완료되었습니다. 이전에 시작된 전투 결과는 순위에 반영되지 않습니다.",
                3);
        // After the message for 0 this becomes -10, which ends the warnings for good.
        m_warningSeconds -= 10;
    }
}
