// Rooms on the match server, in which players meet for friendly matches. Members ask for changes; a change
// that is possible is told to all. A member who asks for an impossible one has missed something, and is told
// the state of the room.

#include "data/tables/competitions.h"
#include "server/contests/matches.h"

using namespace MatchServer;
using EnumData::FriendlyMatchingError;
using EnumData::FriendlyMatchingRoomState;
using EnumData::MultiplayUserState;
using Reason = EnumData::MultiplayInviteUnableReason;
using Room = MatchRooms::FriendlyRoom;
using Member = FriendlyMatchingRoomMember;
using Slot = Member::MemberSlot;
using PlayerState = Member::PlayerState;

namespace {

// Goes through the room's own serializer and parses the text again, so messages carry the same
// members as a serialized room.
json::value Told(const Room& room) {
    JsonWriter writer;
    room.Serialize(writer);
    return ParseJson(writer.text());
}
void TellAll(const Line& line, const Room& room, const char* event, const json::value& data) {
    for (const Member& member : room.members) Tell(line, member.uid, event, data);
}
// newHostName goes out in either case and is an empty string when the host hasn't changed.
void TellRoom(const Line& line, const Room& room, const std::string& newHostName = {}) {
    TellAll(line, room, "friendlyMatchingRoomUpdated",
            {{"roomInfo", Told(room)}, {"newHostName", newHostName}});
}
void ShowRoom(SocketCall& call, const Room& room) {
    call.peer.Emit("friendlyMatchingRoomUpdated", {{"roomInfo", Told(room)}});
}
void TellError(SocketCall& call, FriendlyMatchingError error, json::object info = {}) {
    call.peer.Emit("errorOnFriendlyMatching", {{"error", ToInt(error)}, {"info", std::move(info)}});
}

Room* RoomOf(const Line& line, std::uint64_t uid) { return FriendlyRoomOf(Rooms(line), uid); }
// The room that the message is about. A player who is no longer in it is told to leave it.
Room& OwnRoom(SocketCall& call) {
    // The room is found by membership and the id in the message is then compared with it, so a
    // late message about a former room can't change the present one. Because a mismatch throws,
    // handlers may use the returned reference, and Find for the sender, without a null check.
    Room* const room = RoomOf(call, call.player.uid);
    if (room && room->roomId == call.data.Get("roomId", "")) return *room;
    TellError(call, FriendlyMatchingError::NoMember, {{"needToLeave", true}});
    throw Refusal("not in that room");
}

// What a member does while two fight.
PlayerState StateInBattle(const Member& member) {
    return member.isPlayer() ? PlayerState::Battle : PlayerState::Watching;
}

// ---- Entering and leaving a room

// Ends the choice of a map when the host changes: only the old host could have done so.
void EndMapChoice(const Line& line, Room& room) {
    // The exchange clears the flag and returns its old value, so the cancellation is told just
    // when a choice was open.
    if (std::exchange(room.isChangingMap, false))
        TellAll(line, room, "friendlyMatchUpdate", {{"type", "CancelChangeMap"}, {"roomId", room.roomId}});
}
// The first member who is still connected becomes the host when the old one has gone.
const Member* FindHost(const Line& line, Room& room) {
    // Enter appends to the list, so the search from the front prefers members who came earlier.
    const auto next = std::ranges::find_if(
        room.members, [](const Member& each) { return each.state != PlayerState::Disconnected; });
    // Null means that nobody is connected or that Entrust has refused. TakeOut then looks at
    // host() again to decide whether the room survives.
    if (next == room.members.end() || !room.Entrust(next->uid)) return nullptr;
    EndMapChoice(line, room);
    return &*next;
}

// Does nothing for a player without a room, so callers needn't check. It may erase the room, after
// which references to that room are dead.
void TakeOut(const Line& line, std::uint64_t uid) {
    Room* const room = RoomOf(line, uid);
    if (!room) return;
    std::erase_if(room->members, [=](const Member& each) { return each.uid == uid; });
    // A player who is already Offline stays so; SettleFriendlyRooms also takes out people who have
    // lost their connection.
    if (MultiplayUserState& state = Rooms(line).states[uid]; state != MultiplayUserState::Offline)
        state = MultiplayUserState::Online;
    if (!room->host() && FindHost(line, *room))
        TellAll(line, *room, "friendlyMatchUpdate", {{"type", "Entrust"}, {"uid", room->host()->uid}});
    // When no host could be found, for example because a single disconnected member is left, the
    // room goes with whoever remains in it. It is recognized by its address, which std::list keeps
    // stable.
    if (room->host())
        TellRoom(line, *room);
    else
        Rooms(line).friendlyRooms.remove_if([=](const Room& each) { return &each == room; });
}

// Checks nothing itself. The caller must have tested for space and bans, and must have taken the
// player out of any other room, because FriendlyRoomOf returns the first room that contains him.
void Enter(SocketCall& call, Room& room) {
    const json::object record = UserRecord(call.player);
    Member& member = room.members.emplace_back();
    member.uid = call.player.uid;
    member.nationName = NationNameOf(call.player);
    member.faceUnitId = Number(record, "faceUnitID");
    member.skinItemId = Number(record, "skinItemID");
    member.enterDate = DateOf(call.world.Now());
    // Counted after emplace_back, so a size of 1 means that the room was empty and this is its
    // creator.
    member.isHost = room.members.size() == 1;
    member.slot = !room.player1() ? Slot::Player1 : !room.player2() ? Slot::Player2 : Slot::Watcher;
    Rooms(call).states[member.uid] = MultiplayUserState::FriendlyWaiting;
}

// The competition is checked before TakeOut, so a request with an unknown battleId doesn't cost
// the player his present room.
void Create(SocketCall& call) {
    const int battleId = call.data.Get("battleId", 0);
    Require(PermanentDataUtil::GetCompetitionModeByBattleMapId(battleId), "no such competition");
    SettleFriendlyRooms(call);
    TakeOut(call, call.player.uid);
    std::list<Room>& rooms = Rooms(call).friendlyRooms;
    std::string code;
    // Draws again until no open room has the code. The range gives six digits without a leading
    // zero.
    do {
        code = std::to_string(call.world.Draw(100000, 999999));
    } while (std::ranges::count(rooms, code, &Room::roomId) > 0);
    Room& room = rooms.emplace_back();
    room.roomId = code;
    room.battleId = battleId;
    // Start dereferences this optional without a test, so a room needs a rule from its beginning.
    room.fairRule.emplace();
    Enter(call, room);
    call.peer.Emit("friendlyMatchingRoomCreated", {{"roomInfo", Told(room)}});
}

// Three cases: a connected member is just shown the room, a disconnected one returns without the
// tests for battle, space and ban, and a newcomer has to pass all of them.
void Join(SocketCall& call) {
    using enum FriendlyMatchingError;
    SettleFriendlyRooms(call);
    std::list<Room>& rooms = Rooms(call).friendlyRooms;
    const std::uint64_t uid = call.player.uid;
    // Looked up after settling, because that may erase rooms.
    const auto room = std::ranges::find(rooms, call.data.Get("roomId", ""), &Room::roomId);
    if (room == rooms.end()) return TellError(call, InvalidRoomId);
    const Member* const member = room->Find(uid);
    if (member && member->state != PlayerState::Disconnected) return ShowRoom(call, *room);
    if (!member) {
        // erase uses the invitation up with this attempt, even if a check below turns the player
        // away. Without byInvitation in the message it stays untouched.
        const bool isInvited = call.data.Get("byInvitation", false) && room->invited.erase(uid) > 0;
        // Kickout sets the end of the ban 60 seconds ahead. A player sent away at 12:00:00 who
        // tries at 12:00:20 has 40 seconds left and is told so, unless he was invited.
        const TimeSpan ban = room->bannedUntil[uid] - call.world.Now();
        if (room->state == FriendlyMatchingRoomState::Battle) return TellError(call, BattleState);
        if (std::ssize(room->members) >= room->maxMemberCount) return TellError(call, RoomIsFull);
        if (ban.totalSeconds() > 0 && !isInvited)
            return TellError(call, Kickedout, {{"remainedSec", static_cast<int>(ban.totalSeconds())}});
        // Comes after the checks, so a player who is turned away keeps his old room. He isn't a
        // member of this one, so TakeOut can erase only another room and the iterator stays valid.
        TakeOut(call, uid);
        Enter(call, *room);
    }
    // Applies to newcomers and to returning members. Someone who returns during a battle stays at
    // Standby until TellFriendlyBattle sets his state from his place.
    room->ChangeState(uid, PlayerState::Standby);
    TellRoom(call, *room);
}

void Leave(SocketCall& call) { TakeOut(call, call.player.uid); }

// A member who asks for the room is connected, and may have come back from the battle.
void ComeBack(SocketCall& call) {
    // Settling first puts the room back to Lobby when its match is over; otherwise a member who
    // returns from the battle would still be taken for a fighter below.
    SettleFriendlyRooms(call);
    Room& room = OwnRoom(call);
    const PlayerState state = room.Find(call.player.uid)->state;
    // The comparison relies on the order of the enum: Battle and the values after it count as
    // states of a battle.
    const bool isBack = state == PlayerState::Disconnected ||
                        (state >= PlayerState::Battle && room.state == FriendlyMatchingRoomState::Lobby);
    if (isBack) {
        room.ChangeState(call.player.uid, PlayerState::Standby);
        TellRoom(call, room);
    } else {
        ShowRoom(call, room);
    }
}

void Disconnect(SocketCall& call) {
    Room* const room = RoomOf(call, call.player.uid);
    const auto peers = call.sockets.PeersOf(call.player.uid);
    // Another open socket of the same service means that the player has already connected again,
    // so the late end of the old one mustn't mark him as gone.
    const bool isBack = std::ranges::any_of(peers, [&](const SocketIoServer::Peer* peer) {
        return peer != &call.peer && peer->service() == call.peer.service();
    });
    if (!room || isBack) return;
    // The member keeps his place for now; SettleFriendlyRooms takes him out when he stays away too
    // long.
    room->ChangeState(call.player.uid, PlayerState::Disconnected);
    if (std::ranges::all_of(room->members,
                            [](const Member& each) { return each.state == PlayerState::Disconnected; }))
        return;  // the first member to come back finds the room as it was
    // His state was changed above, so FindHost passes over the one who has just gone.
    const Member* const newHost = room->host()->uid == call.player.uid ? FindHost(call, *room) : nullptr;
    TellRoom(call, *room, newHost ? newHost->nationName : "");
}

// A player who has closed the game can come back into a battle, and then into the room.
void Quit(SocketCall& call) {
    const MatchRooms::Match* const match = MatchOf(Rooms(call), call.player.uid);
    if (match && HasBegun(*match)) return Disconnect(call);
    Leave(call);
}

// ---- Changes by members

Slot PlaceFor(const Room& room) {
    // Takes the first free place, or, when both are taken, the one without the host. With the host
    // in Player1 and a guest in Player2 it gives Player2; with the two the other way round,
    // Player1.
    return !room.player1()                             ? Slot::Player1
           : !room.player2() || room.player1()->isHost ? Slot::Player2
                                                       : Slot::Player1;
}

// Rights are tested first, then the room's state, then the single change. A change that was made
// is relayed to all members; otherwise the sender alone gets the whole room, which brings his
// client up to date.
void Update(SocketCall& call) {
    SettleFriendlyRooms(call);
    Room& room = OwnRoom(call);
    const std::string type = call.data.Get("type", "");
    const auto uid = call.data.Get("uid", std::uint64_t{0});
    // A copy, so the tests below judge the sender as he was before the change, whatever the room's
    // methods do to its members.
    const Member sender = *room.Find(call.player.uid);
    const bool isOwn = uid == sender.uid;
    // ChangeState passes here with any uid, but its branch demands isOwn. Moving somebody else is
    // left to the host.
    const bool isFree =
        type == "ChangeState" || (isOwn && (type == "MoveToWatcher" || type == "MoveToPlayer"));
    if (!isFree && !sender.isHost) return TellError(call, FriendlyMatchingError::NotHost);
    if (room.state == FriendlyMatchingRoomState::Battle) return ShowRoom(call, room);

    // The members of the message are passed on as they came, except that MoveToPlayer replaces the
    // slot with the server's choice.
    json::object told = call.data.members();
    bool isDone = false;
    if (type == "MoveToWatcher") {
        // Being ready keeps a member from moving himself; the host can move others even when they
        // are ready.
        isDone = (!isOwn || !sender.isReady()) && room.MoveToWatcher(uid);
    } else if (type == "MoveToPlayer") {
        const Slot slot = PlaceFor(room);
        told["slot"] = ToInt(slot);
        // A member can move himself into a free place only, while the host may also name somebody
        // for a place that is taken.
        isDone = (!isOwn || !room.In(slot)) && room.MoveToPlayer(uid, slot);
    } else if (type == "Kickout") {
        constexpr int banSeconds = 60;
        const Member* const member = room.Find(uid);
        // An unknown uid or the host himself falls through with isDone false, so the sender is
        // shown the room. The branch for a real kick returns early because all have been told
        // already.
        if (member && !member->isHost) {
            TellAll(call, room, "friendlyMatchUpdate", told);  // the member who is sent away hears of it, too
            room.Kickout(uid);
            room.bannedUntil[uid] = call.world.Now() + TimeSpan::FromSeconds(banSeconds);
            Rooms(call).states[uid] = MultiplayUserState::Online;
            return;
        }
    } else if (type == "Entrust") {
        isDone = room.Entrust(uid);
        // Only a host can choose a map, so an open choice mustn't pass to the new one.
        if (isDone) EndMapChoice(call, room);
    } else if (type == "ChangeState") {
        const PlayerState state = call.data.Get("state", PlayerState::Standby);
        // Clients may ask for these three states only. Battle, for example, reaches the last
        // comparison and gives false, so fighting, watching and being disconnected are set by the
        // server alone.
        const bool canBe = state == PlayerState::Ready         ? sender.isPlayer() && !room.isChangingMap
                           : state == PlayerState::EditingDeck ? !sender.isReady() && !room.isChangingMap
                                                               : state == PlayerState::Standby;
        isDone = isOwn && canBe && room.ChangeState(uid, state);
    } else if (type == "ChangingMap") {
        // The order matters: the flag is set only when nobody is editing a deck. A second request
        // finds it set already and doesn't count as a change.
        isDone = !room.IsAnyPlayerEditingDeck() && !std::exchange(room.isChangingMap, true);
    } else if (type == "CancelChangeMap") {
        isDone = std::exchange(room.isChangingMap, false);
    } else if (type == "ChangeMap") {
        const int mapId = call.data.Get("mapId", 0);
        Require(PermanentDataUtil::GetCompetitionModeByBattleMapId(mapId), "no such competition");
        // Works only after ChangingMap. An unknown map was refused before this line, so the choice
        // then stays open.
        isDone = std::exchange(room.isChangingMap, false);
        // Members who were ready before the choice began had agreed to the old map.
        if (isDone) room.battleId = mapId, room.ReleaseReady();
    } else if (type == "ChangeFairRule") {
        room.ReadFairRule(call.data.Object("fairRule"));
        isDone = true;
    } else {
        throw Refusal("no such message");
    }
    if (isDone)
        TellAll(call, room, "friendlyMatchUpdate", told);
    else
        ShowRoom(call, room);
}

// Whatever can be refused is tested before the first member's state changes, so a failed start
// leaves the room as it was.
void Start(SocketCall& call) {
    SettleFriendlyRooms(call);
    Room& room = OwnRoom(call);
    if (!room.Find(call.player.uid)->isHost) return TellError(call, FriendlyMatchingError::NotHost);
    if (!room.CanStartBattle() || room.state == FriendlyMatchingRoomState::Battle)
        return ShowRoom(call, room);
    std::array<MatchRooms::Player, 2> players;
    for (std::size_t i = 0; i < players.size(); ++i) {
        // Slots 0 and 1 are the two players' places. Both must be taken here, for which
        // CanStartBattle has to vouch.
        players[i].uid = room.In(Slot{static_cast<int>(i)})->uid;
        players[i].record = UserRecord(call.world.Of(players[i].uid));
        Require(!MatchOf(Rooms(call), players[i].uid), "already in a match");
    }
    // Disconnected members keep that state, so SettleFriendlyRooms can still take them out after
    // the battle.
    for (Member& member : room.members)
        if (member.state != PlayerState::Disconnected) member.state = StateInBattle(member);
    MatchRooms::Match& match =
        Begin(call, room.battleId, ParseJson(room.fairRule->ToString()), players[0], players[1]);
    match.isFriendly = true;
    // The key must be set together with the Battle state: SettleFriendlyRooms takes a room in
    // Battle without a running match of this key for one whose battle has ended.
    room.matchKey = match.key;
    room.state = FriendlyMatchingRoomState::Battle;
    for (const MatchRooms::Player& player : match.players)
        EndWatches(call, player.uid, EnumData::MultiplayWatchEndReason::HostJoinFriendlyMatch);
    TellAll(call, room, "matchedOnFriendlyBattle",
            {{"roomInfo", Told(room)}, {"battlePlayData", RecordOf(match)}});
}

// ---- Invitations

void Invite(SocketCall& call) {
    Room& room = OwnRoom(call);
    const auto target = call.data.Get("targetId", std::uint64_t{0});
    const auto peers = call.sockets.PeersOf(target);
    const bool isInLobby =
        std::ranges::any_of(peers, [&](const auto* peer) { return peer->service() == call.peer.service(); });
    const bool isFull = std::ssize(room.members) >= room.maxMemberCount;
    // A lambda, so that the target's data is looked up only after the other tests have passed.
    const auto isBlocked = [&] {
        return call.world.Of(target)["_chatBlocks"].Find(call.player.uid) != nullptr;
    };
    constexpr int mostInvitations = 10, seconds = 30;
    // Counted before the reasons are weighed, so failed invitations use up the allowance of 10 in
    // 30 seconds, too.
    call.world.RequireRate(call.player.uid, "invitations", mostInvitations, seconds);
    const Reason why = isFull                             ? Reason::RoomIsFull
                       : !isInLobby                       ? Reason::NotLobby
                       : room.Find(target) || isBlocked() ? Reason::UnableStatus
                                                          : Reason::None;
    if (why != Reason::None) return call.peer.Emit("inviteRequestFailed", {{"reason", ToInt(why)}});
    // There is one inviter for each target in a room. A later invitation by another member
    // replaces the earlier one, and InvitingRoom then refuses answers to the first.
    room.invited[target] = call.player.uid;
    const std::string name = NationNameOf(call.player);
    Tell(call, target, "invitedFriendlyMatch",
         {{"userId", call.player.uid}, {"roomId", room.roomId}, {"nationName", name}});
    TellAll(call, room, "friendlyMatchUpdate",
            {{"type", "inviting"},
             {"nationName", name},
             {"targetNationName", NationNameOf(call.world.Of(target))}});
}
// The room to which that player has invited the sender; refuses when there was no invitation.
Room& InvitingRoom(SocketCall& call, std::uint64_t inviter) {
    for (Room& room : Rooms(call).friendlyRooms) {
        const auto invited = room.invited.find(call.player.uid);
        if (invited != room.invited.end() && invited->second == inviter) return room;
    }
    throw Refusal("not invited");
}
void TellInvited(SocketCall& call) {
    const auto inviter = call.data.Get("targetId", std::uint64_t{0});
    // Called for its refusal alone. The invitation stays, because Join still has to find it.
    InvitingRoom(call, inviter);
    Tell(call, inviter, "responsedInviteFriendlyMatch", {{"userId", call.player.uid}});
}
void Deny(SocketCall& call) {
    const auto inviter = call.data.Get("targetId", std::uint64_t{0});
    // Once erased, the invitation can no longer lift a ban in Join.
    InvitingRoom(call, inviter).invited.erase(call.player.uid);
    Tell(call, inviter, "inviteRequestFailed",
         {{"reason", ToInt(call.data.Get("reason", Reason::UnableStatus))}, {"userId", call.player.uid}});
}

const Hears friends({{"createFriendlyMatchingRoom", Create},
                     {"joinFriendlyMatchingRoom", Join},
                     {"leaveFriendlyMatchingRoom", Leave},
                     {"requestFriendlyMatchingRoomInfo", ComeBack},
                     {"setComeBackToLobbyOnFriendlyMatching", ComeBack},
                     {"friendlyMatchUpdate", Update},
                     {"startFriendlyBattle", Start},
                     {"inviteFriendlyMatch", Invite},
                     {"responseInvitedFriendlyMatch", TellInvited},
                     {"denyInvitedFriendlyMatch", Deny},
                     {"willDisconnect", Leave, nullptr, nullptr, "register"},
                     {"disconnectByQuit", Quit, nullptr, nullptr, "register"},
                     {"disconnect", Disconnect, nullptr, nullptr, "register"}});

}  // namespace

// Nothing here runs by a timer: handlers call this before they look at a room, so ended battles
// and lost members are dealt with when somebody next asks.
void MatchServer::SettleFriendlyRooms(const Line& line) {
    constexpr int patience = 60;
    MatchRooms& rooms = Rooms(line);
    // Collected first, because TakeOut may erase a room from the list that the loop walks through.
    std::vector<std::uint64_t> lost;
    for (Room& room : rooms.friendlyRooms) {
        const bool isFighting = std::ranges::any_of(
            rooms.matches, [&](const auto& match) { return match.key == room.matchKey && !match.isOver; });
        // During a match nobody is taken out, so a disconnected player keeps his place until it
        // ends.
        if (isFighting) continue;
        // The exchange lets the end be told once, and roomInfo already shows the lobby. Members'
        // own states stay as they are until ComeBack or Join resets them.
        if (std::exchange(room.state, FriendlyMatchingRoomState::Lobby) == FriendlyMatchingRoomState::Battle)
            TellAll(line, room, "friendlyBattleEnd", {{"roomInfo", Told(room)}});
        // Somebody lost at 12:00:00 is still kept at 12:01:00, since 60 isn't more than 60, and
        // goes at the first call after that.
        for (const Member& member : room.members)
            if (member.state == PlayerState::Disconnected &&
                (line.world.Now() - rooms.lostAt[member.uid]).totalSeconds() > patience)
                lost.push_back(member.uid);
    }
    for (const std::uint64_t uid : lost) TakeOut(line, uid);
}

void MatchServer::TellFriendlyBattle(SocketCall& call) {
    Room* const room = RoomOf(call, call.player.uid);
    const MatchRooms::Match* const match = room ? Rooms(call).Find(room->matchKey) : nullptr;
    if (!match || match->isOver || room->state != FriendlyMatchingRoomState::Battle) return;
    // The state follows from the member's place, so a returning watcher gets Watching and one of
    // the two players Battle.
    room->ChangeState(call.player.uid, StateInBattle(*room->Find(call.player.uid)));
    call.peer.Emit("continueFriendlyBattle", {{"roomInfo", Told(*room)}});
}

void MatchServer::TellOwnRoom(const Line& line, std::uint64_t uid) {
    if (const Room* const room = RoomOf(line, uid)) TellRoom(line, *room);
}

Room* MatchServer::FriendlyRoomOf(MatchRooms& rooms, std::uint64_t uid) {
    for (Room& room : rooms.friendlyRooms)
        if (room.Find(uid)) return &room;
    return nullptr;
}
