// What somebody sees who watches another player, as long as there is no battle: first what that player does,
// and then what both players of the match decide.
#pragma once

#include "core/enums/modes.h"
#include "core/json.h"
#include "pvp/competition/popup_draft.h"

class FriendlyMatchingRoom;

// How many watch a player, or the match of the player's own friendly room.
class LabelWatchMemeberCount : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void SetHostUid(std::uint64_t uid);
    void SetFriendlyMatchingRoomId(const std::string& roomId);

private:
    void OnMultiplayUserStateChanged(std::uint64_t uid, EnumData::MultiplayUserState state);
    void OnFriendlyMatchingRoomUpdated(std::shared_ptr<FriendlyMatchingRoom> room);
    std::uint64_t m_hostUid = 0;
};

// There is no opponent yet.
class PopupWatchWaiting : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show(EnumData::MultiplayUserState state);
    static void Close();
    void OnTappingOutSide() override {}

private:
    void ShowPanelImpl() override;
    void ShowState(EnumData::MultiplayUserState state);
    void LeaveWatch();
    void OnBtnLeave();
    void OnStateChanged(std::uint64_t uid, EnumData::MultiplayUserState state);
    void AskForStep();
    void OnStepResponsed(Multiplay::Step step, const JsonObject& info);
    EnumData::MultiplayUserState m_state{};  // of the one who is watched
    int m_retries = 0;
};

// Both choose, ban, place and order their heroes. What one has decided shows once the other has, too.
class PopupWatchPreBattle : public DraftView {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show();
    void OnTappingOutSide() override {}

private:
    void ShowPanelImpl() override;
    void UpdateUI();
    void OnStepResponsed(Multiplay::Step step, const JsonObject& info);
    void LeaveWatch();
    void OnBtnLeave();
    void OnBattleStart();
    void OnMatchmakingCanceled();
    bool m_areTurnsShown = false;
};
