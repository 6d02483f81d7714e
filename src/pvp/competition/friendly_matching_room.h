// A room on the match server in which players meet for a friendly match: two play, the others watch. Client
// and server each keep a copy, and change it by the same operations.
#pragma once

#include <optional>

#include "core/enums/modes.h"
#include "player/units/fair_rule.h"

struct FriendlyMatchingRoomMember {
    CLASS_ENUM(MemberSlot, Player1, Player2, Watcher)
    CLASS_ENUM(PlayerState, Standby, EditingDeck, Ready, Battle, Watching, Disconnected)

    std::uint64_t uid = 0;
    std::string nationName = {};
    int faceUnitId = 0;  // Units id
    int skinItemId = 0;  // Items id
    bool isHost = false;
    PlayerState state = PlayerState::Standby;
    MemberSlot slot = MemberSlot::Watcher;
    std::string enterDate = {};

    bool isPlayer() const { return slot != MemberSlot::Watcher; }
    bool isReady() const { return state == PlayerState::Ready; }
    bool isEditingDeck() const { return state == PlayerState::EditingDeck; }
    bool isInLobby() const { return state < PlayerState::Battle; }

    void Read(const JsonObject& json);
    void Serialize(JsonWriter& writer) const;
};

class FriendlyMatchingRoom {
public:
    using Member = FriendlyMatchingRoomMember;
    using Slot = Member::MemberSlot;
    using PlayerState = Member::PlayerState;

    std::string roomId;           // the number that others type to join
    int battleId = 0;             // CompetitionMaps id
    std::vector<Member> members;  // the host first, then in the order of their arrival
    std::optional<FairRule> fairRule;
    int maxMemberCount = 15;
    EnumData::FriendlyMatchingRoomState state = EnumData::FriendlyMatchingRoomState::Lobby;
    bool isChangingMap = false;  // the host is choosing a map; decks can't be edited meanwhile

    // Reads a message, which always contains all members. Other absent values stay as they are.
    void Read(const JsonObject& json);
    void ReadFairRule(const JsonObject& json);
    void Serialize(JsonWriter& writer) const;

    const Member* Find(std::uint64_t uid) const;
    const Member* In(Slot slot) const;
    const Member* player1() const { return In(Slot::Player1); }
    const Member* player2() const { return In(Slot::Player2); }
    const Member* host() const;
    bool CanStartBattle() const;
    bool IsAnyPlayerEditingDeck() const;
    // The player whose view a watching member gets: the first half of the members see the first player's, the
    // others the second's.
    const Member* GetWatchHost(std::uint64_t watcher) const;

    // The operations of members. They return false and change nothing when they are impossible: then this
    // copy of the room is out of date.
    bool MoveToWatcher(std::uint64_t uid);
    bool MoveToPlayer(std::uint64_t uid, Slot slot);  // the slot's previous player becomes a watcher
    bool ChangeState(std::uint64_t uid, PlayerState state);
    bool Kickout(std::uint64_t uid);
    bool Entrust(std::uint64_t uid);  // makes the member the host
    bool ReleaseReady();              // true if a player was ready

private:
    Member* ToChange(std::uint64_t uid) {
        return const_cast<Member*>(static_cast<const FriendlyMatchingRoom*>(this)->Find(uid));
    }
};
