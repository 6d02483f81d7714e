/*
 * Decides step by step whether a battle left midway can go on, and stops at the first step that
 * fails. The run's summary comes first, as its srl is needed to request the details. Only when the
 * level proves usable are the recorder's settings loaded and the heroes' level and the enemies
 * set.
 */
#include "pvp/arena/arena_comeback.h"

#include "battle/record/battle_save.h"
#include "data/tables/arena.h"
#include "net/http_request.h"
#include "player/contests/user_arena_units.h"
#include "player/contests/user_arenas.h"
#include "player/my_user_data.h"
#include "pvp/arena/arena_util.h"
#include "ui/popups/panel_popup_1btn_confirm.h"

// The reference becomes empty once the popup is destroyed, so the caller goes on only after the
// player has closed the notice.
static engine::RoutineOf<ArenaUtil::Comeback> TellOver(LocalizedText title, LocalizedText reason) {
    const engine::Ref notice = PanelPopup1BtnConfirm::ShowPopup(std::move(title), std::move(reason));
    co_await engine::Until([notice] { return !notice; });
    co_return ArenaUtil::Comeback::over;
}

engine::RoutineOf<ArenaUtil::Comeback> ArenaUtil::LoadSavedBattle() {
    if (!CheckHttpResponse(co_await HttpRequest::SendAndWait("/arena/getCurrentInfo", {})))
        co_return Comeback::refused;
    const auto run = Mine().userArenas->GetCurrentArenaInfo();
    if (run && run->state == EnumData::ArenaState::ClosedByAdmin)
        co_return co_await TellOver(
            "알림",
            "업데이트 전 마지막으로 진행한 무장전이 자동으로 종료되었습니다. 자세한 사항은 공식 카페의 "
            "공지사항을 확인해 주세요.");
    if (run) {
        // Both lists are emptied before the details are requested.
        Mine().userArenaUnits->ClearSrls();
        Mine().userArenaTreasures->ClearSrls();
        if (!CheckHttpResponse(
                co_await HttpRequest::SendAndWait("/arena/getDetailInfo", {{"srl", run->srl}})))
            co_return Comeback::refused;
    }
    const auto level = Mine().userArenas->GetCurrentArenaLevel();
    // A battle that the server hasn't counted has never begun, and can be entered anew.
    if (!level || !level->GetPd() || level->battleCnt == 0)
        co_return co_await TellOver("무장전 이어하기 불가",
                                    "무장전 전투가 정상적으로 저장되지 않아 무효 처리되었습니다. 전략 지도로 "
                                    "이동합니다.");
    if (!BattleRecorder::Manager::LoadBattleSetting()) co_return Comeback::over;
    // GetPd was tested above, so the level's row can be read directly here.
    SetOwnUnitLevel(level->GetPd()->unitLevel);
    SetEnemyNpcUnits(*level);
    co_return Comeback::ready;
}
