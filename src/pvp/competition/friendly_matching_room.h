// A room on the match server in which players meet for a friendly match: two play, the others watch. Both
// sides of the wire keep one, and change it by the same operations when somebody has done something.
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

    std::string roomId;           // what others type to come in
    int battleId = 0;             // CompetitionMaps id
    std::vector<Member> members;  // the host first, then as they came
    std::optional<FairRule> fairRule;
    int maxMemberCount = 15;
    EnumData::FriendlyMatchingRoomState state = EnumData::FriendlyMatchingRoomState::Lobby;
    bool isChangingMap = false;  // the host is choosing another one: decks wait for it

    // Members are all told anew; of the rest, what is absent stays.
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
    // Whom a member looks over the shoulder in the battle: the first half of them the first player.
    const Member* GetWatchHost(std::uint64_t watcher) const;

    // What members do. False, and nothing has changed, when it can't be: then this side has missed something.
    bool MoveToWatcher(std::uint64_t uid);
    bool MoveToPlayer(std::uint64_t uid, Slot slot);  // whoever is there becomes a watcher
    bool ChangeState(std::uint64_t uid, PlayerState state);
    bool Kickout(std::uint64_t uid);
    bool Entrust(std::uint64_t uid);  // makes it the host
    bool ReleaseReady();              // whether anybody was

private:
    Member* ToChange(std::uint64_t uid) {
        return const_cast<Member*>(static_cast<const FriendlyMatchingRoom*>(this)->Find(uid));
    }
};
