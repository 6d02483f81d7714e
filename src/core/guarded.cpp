/*
 * Runs routines so that their exceptions end in the log and not in the caller. PrepareScene
 * decides by Guarded's answer whether to offer the way back to the map.
 */
#include "core/guarded.h"

#include "core/zorvik_load_indicator.h"
#include "ui/popups/panel_popup_1btn_confirm.h"

engine::RoutineOf<bool> Guarded(std::string_view what, engine::Routine part, engine::LogPlace place) {
    try {
        co_await std::move(part);
        co_return true;
    } catch (...) {
        engine::LogCurrentException(what, place);
    }
    co_return false;
}

engine::Routine PrepareScene(engine::Routine preparation, engine::LogPlace place) {
    // The place is passed on so that the log names the caller of PrepareScene.
    if (co_await Guarded("a scene's preparation", std::move(preparation), place)) co_return;
    ZorvikLoadIndicator& loader = ZorvikLoadIndicator::instance();
    loader.DestroyLoadingUI();
    // no other scene can be loaded before this one is there
    co_await engine::Until([&loader] { return !loader.isLoading(); });
    // The callback captures nothing of this routine, which may have ended when it runs.
    PanelPopup1BtnConfirm::ShowUrgentPopup("오류", "이곳의 정보를 읽을 수 없습니다. 전략맵으로 돌아갑니다.",
                                           [] { ZorvikLoadIndicator::instance().LoadScene("WorldMap"); });
}
