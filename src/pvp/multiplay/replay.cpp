/*
 * Fetches the record of a match, plays it as a battle and brings the player back afterwards.
 * ShowReplay runs Begin on the match manager, which sets the map, unpacks the record and passes it
 * to Match() before the battle map opens. FinishReplay waits a little and shows how the match
 * ended, and the button of that popup calls LeaveReplay. LeaveReplay picks the way back by
 * Match().lastScene, so Begin has to store that before the scene changes.
 */
#include "pvp/multiplay/replay.h"

#include "core/battle/running_battle.h"
#include "core/battle/scene_data_pipe.h"
#include "core/build.h"
#include "core/gzip.h"
#include "core/loaded_scene_check_util.h"
#include "engine/application.h"
#include "engine/drawing/text.h"
#include "net/http_request.h"
#include "pvp/multiplay/battle_play_data.h"
#include "pvp/multiplay/competition_battle.h"
#include "pvp/multiplay/multiplay_indicator.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "world/lobby/zorvik_lobby.h"

using BattlePlay::BattlePlayData;
using BattlePlay::BattleUser;

// ---- The beginning

// Reads a record that was packed with gzip and sent as a number for each byte. None if it can't be read.
static std::shared_ptr<BattlePlayData> Unpack(std::uint64_t uid, const JsonObject& replay) {
    constexpr std::size_t most = 16 << 20;
    std::shared_ptr<BattlePlayData> record;
    engine::Guard("a replay", [&] {
        if (replay.Get("type", "") != "Buffer") return;
        std::string bytes;
        // Each number is one byte: gzip data starts with 31 and 139, and the cast makes 139 the
        // byte 0x8B even where char is signed.
        for (const json::value& byte : replay.Array("data"))
            bytes += static_cast<char>(byte.to_number<int>());
        const json::value told = ParseJson(GzipDecompress(bytes, most));
        record = std::make_shared<BattlePlayData>(uid, JsonObject(told));
    });
    return record;
}

static engine::Routine Begin(std::uint64_t uid, std::string battleKey, engine::Callback<void()> onStart) {
    co_await CompetitionBattle::LearnFairRules();
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/multiplay/getReplayData", {{"battleKey", battleKey}, {"revision", Util::GetRevisionNumber()}});
    if (reply.wasDropped() || CompetitionManager::ShowResponseError(reply.packet())) co_return;
    // SetBattleMapInfo overwrites the battle being prepared, so the former one is kept for the
    // failure below.
    const ComingBattle former = TheBattle();
    // The operands run in this order: the map is set only after a successful reply, and the record
    // is unpacked only if the map was accepted.
    const auto record = reply.success() && CompetitionBattle::SetBattleMapInfo(battleKey, true)
                            ? Unpack(uid, reply.body().Object("replayData"))
                            : nullptr;
    if (!record) {
        PanelPopupCenterText::Show("복기할 수 없는 대전입니다.", 2);
        // The record's map and mode are set already.
        TheBattle().Prepare(former);
        if (!LoadedSceneCheckUtil::isCompetitionScene()) co_return;
        co_await Competition().GetMatchInfo(false, false);
        Competition().ChangeCompetitionBattleMode();
        co_await Competition().GetStat(false);
        co_return;
    }
    onStart();
    Match().lastScene = engine::Application::instance().activeScene();
    Match().InitMode(Multiplay::MultiplayMode::Replay, false);
    Match().SetBattlePlayData(record);
    Match().SetState(EnumData::MultiplayUserState::Replay);
    MultiplayIndicator::On("대전을 불러오는 중입니다.");
    co_await CompetitionBattle::GotoBattleMap();
}
void Multiplay::ShowReplay(std::uint64_t uid, const std::string& battleKey,
                           engine::Callback<void()> onStart) {
    Match().StartRoutine(Begin(uid, battleKey, std::move(onStart)));  // Match outlives the change of scenes
}

// ---- The end

static LocalizedText HowItEnded() {
    const BattlePlayData* const record = Match().battlePlayData.get();
    const BattleUser* const retreater = record ? record->GetRetreater() : nullptr;
    const BattleUser* const winner = record ? record->GetWinner() : nullptr;
    // A retreat is looked for first, so a record with both a retreater and a winner tells of the
    // retreat.
    if (retreater)
        return {"{0} 님이 퇴각하였습니다.\n로비로 이동합니다.", text::AsWritten(retreater->nationName)};
    if (winner) return {"{0} 님이 승리하였습니다.\n로비로 이동합니다.", text::AsWritten(winner->nationName)};
    return "로비로 이동합니다.";
}
static engine::Routine Finish() {
    constexpr float seconds = 5;
    co_await engine::RealSeconds(seconds);
    // The player may have left during the five seconds; the popup would then turn up in another
    // scene.
    if (runningBattle.isEndBattle || !Match().isReplayBattle() || !LoadedSceneCheckUtil::isBattleMap())
        co_return;
    // Set before the popup, so that a second Finish stops at the test above.
    runningBattle.isEndBattle = true;
    PanelPopup1BtnConfirm::ShowUrgentPopup("대전 종료", HowItEnded(), Multiplay::LeaveReplay);
}
void Multiplay::FinishReplay() {
    Match().GoToStep(Step::Result);
    Match().StartRoutine(Finish());
}
void Multiplay::LeaveReplay() {
    if (LoadedSceneCheckUtil::isBattleMap()) runningBattle.isEndBattle = true;
    // Read before InitMode changes the mode. StopWatching ends here as well, and then this is
    // false.
    const bool isReplay = Match().isReplayBattle();
    Match().InitMode(MultiplayMode::Normal, false);
    Match().SetState(EnumData::MultiplayUserState::Online);
    if (Match().lastScene == "Competition") return Match().GoToCompetitionLobby();
    ZorvikLobby::Controller::forcedLobby = isReplay && Match().lastScene == "WorldMap";
    Match().GoToWorldMap();
}
