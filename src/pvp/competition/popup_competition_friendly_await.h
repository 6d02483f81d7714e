// The room in which players meet before a friendly match. A member's change goes to the match server, and is
// shown once the server has told it to all. If it doesn't fit this client's copy of the room, the client asks
// for the room anew.
#pragma once

#include "core/enums/modes.h"
#include "engine/objects/routine.h"
#include "ui/zorvik_ui_modal_popup.h"

class FriendlyMatchingRoom;
class JsonObject;
class UIFriendlyBattleSetting;
struct FriendlyMatchingRoomMember;

FriendlyMatchingRoom* RoomInfo();  // the room that the player is in, or none
void RequestRoom();

class PopupCompetitionFriendlyAwait : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);

    static void Show(std::uint64_t uidToInvite = 0);  // creates a room, and invites a guest if there is one
    static void ShowJoin(std::shared_ptr<FriendlyMatchingRoom> room, bool fromBattle);
    // Invites a player to the current room, or to a new one. A refusal is told at the given depth.
    static void InviteUser(std::uint64_t uid, DepthManager::Grade depth = DepthManager::Grade::Normal5th);
    static void LeaveRoom();  // works without an open popup, too
    static bool isAlive() { return s_open; }

    void OnTappingOutSide() override {}

private:
    using Room = std::shared_ptr<FriendlyMatchingRoom>;
    struct Message {
        const char* type;
        void (PopupCompetitionFriendlyAwait::*handler)(const JsonObject& message);
    };
    static const std::vector<Message> messages;

    static PopupCompetitionFriendlyAwait* Create();
    void ShowPanelImpl() override;
    UIFriendlyBattleSetting* setting() const;
    const FriendlyMatchingRoomMember* me() const;
    void UpdateUI() const;
    void ShowMember(engine::Object* card, const FriendlyMatchingRoomMember* member) const;

    // Actions of the player
    void Ready();
    void StartBattle();
    void MoveToWatchingSlot();
    void MoveToBattleSlot();
    void Invite() { StartRoutine(AskWhomToInvite()); }
    engine::Routine AskWhomToInvite();
    void CopyCode();
    void LeaveFriendlyMatchingRoom();
    void SelectPlayer1();
    void SelectPlayer2();
    void SelectMember(std::uint64_t uid);
    void Command(const char* type, std::uint64_t uid);

    // Messages of the server
    void OnUserRegistered();
    void OnRoomCreated(Room room);
    void OnRoomUpdated(Room room);
    void OnError(EnumData::FriendlyMatchingError error, const JsonObject& data);
    void CloseForMatch();
    void OnMatched();
    void OnMessage(const JsonObject& message);
    void OnJoin(const JsonObject&) { UpdateUI(); }
    void OnCancel(const JsonObject&);
    void OnChangeState(const JsonObject& message);
    void OnChangeMap(const JsonObject& message);
    void OnMoveToWatcher(const JsonObject& message);
    void OnMoveToPlayer(const JsonObject& message);
    void OnKickout(const JsonObject& message);
    void OnEntrust(const JsonObject& message);
    void OnInviting(const JsonObject& message);
    void ShowChange(bool isKnown) const;
    void EditDeck();
    void OnDeckEdited();

    static inline engine::Ref<PopupCompetitionFriendlyAwait> s_open;
    std::uint64_t m_uidToInvite = 0;
};
