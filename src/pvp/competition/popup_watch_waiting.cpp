#include "pvp/competition/popup_watch_waiting.h"

#include "core/prefabs_lib.h"
#include "engine/text.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "ui/construction.h"
#include "ui/widget_util.h"

COMPONENT(PopupWatchWaiting)

using EnumData::MultiplayUserState;

static MultiplayManager& Match() { return MultiplayManager::instance(); }

void PopupWatchWaiting::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("LeaveWatch", &PopupWatchWaiting::LeaveWatch);
}
void PopupWatchWaiting::Show(const std::string& nationName, MultiplayUserState state) {
    auto* const popup = Util::InstantiateOnUIRoot<PopupWatchWaiting>(PrefabsLib::watchWatingPopup());
    if (!popup) return Match().LeaveWatch();
    popup->DepthGrade = DepthManager::Grade::Urgent5th;
    popup->ShowPanel();
    Util::SetUILabel(popup->object().Find("Host"),
                     {"{0} 님을 관전 하고 있습니다.", text::AsWritten(nationName)});
    popup->ShowState(state);
}
void PopupWatchWaiting::ShowPanelImpl() {
    Match().OnMultiplayUserStateChanged.Add({this, &PopupWatchWaiting::OnStateChanged});
    Match().OnWatchFinishedCallback.Add({this, &PopupWatchWaiting::ClosePanel});
}
void PopupWatchWaiting::ShowState(MultiplayUserState state) const {
    constexpr std::pair<MultiplayUserState, const char*> states[] = {
        {MultiplayUserState::Online, "현재 대기 중입니다."},
        {MultiplayUserState::Matching, "현재 상대를 찾는 중입니다."},
        {MultiplayUserState::Battle, "현재 전투 진행 중입니다."},
        {MultiplayUserState::Watching, "현재 관전 중입니다."},
        {MultiplayUserState::Replay, "현재 복기 중입니다."},
        {MultiplayUserState::FriendlyWaiting, "현재 친선전 준비 중입니다."}};
    for (const auto& [each, text] : states)
        if (each == state) Util::SetUILabel(object().Find("State"), text);
}
void PopupWatchWaiting::OnStateChanged(std::uint64_t uid, MultiplayUserState state) {
    if (uid != Match().watchingHostUid) return;
    ShowState(state);
    if (state != MultiplayUserState::Battle) return;
    Match().LoadWatchedBattle();
    ClosePanel();
}
void PopupWatchWaiting::LeaveWatch() { Match().LeaveWatch(); }
