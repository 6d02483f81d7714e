// The popups for people who watch a player outside a battle: first what that player is doing, then what both
// players of the match choose.
#pragma once

#include "core/enums/modes.h"
#include "core/json.h"
#include "pvp/competition/popup_draft.h"

class FriendlyMatchingRoom;

// The number of people who watch a player, or the player's own friendly match.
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

// Shown until the watched player has an opponent.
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
    EnumData::MultiplayUserState m_state{};  // the watched player's state
    int m_retries = 0;
};

// Shows both players' picks, bans and order before the battle. Bans and orders are shown once both players
// have decided.
class PopupWatchPreBattle : public DraftView {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show();
    void OnTappingOutSide() override {}

private:
    void AskForStep();
    void ShowPanelImpl() override;
    void UpdateUI();
    void OnStepResponsed(Multiplay::Step step, const JsonObject& info);
    void LeaveWatch();
    void OnBtnLeave();
    void OnBattleStart();
    void OnMatchmakingCanceled();
    bool m_areTurnsShown = false;
};
