/*
 * Holds a copy of a match room, fills it from the server's JSON, and answers questions about its
 * members. Read replaces and sorts the member list, and GetWatchHost relies on the places in it.
 * The operations look their member up by uid through ToChange, check whether the change is
 * possible, and report the outcome as a bool. Pointers to members lead into the vector, so they
 * must not be kept across Read or Kickout.
 */
#include "pvp/competition/friendly_matching_room.h"

// ---- Members

void FriendlyMatchingRoomMember::Read(const JsonObject& json) {
    // The keys have to match those in Serialize.
    json.Read("uid", uid);
    json.Read("nationName", nationName);
    json.Read("faceUnitId", faceUnitId);
    json.Read("skinItemId", skinItemId);
    json.Read("isHost", isHost);
    json.Read("state", state);
    json.Read("slot", slot);
    json.Read("enterDate", enterDate);
}
void FriendlyMatchingRoomMember::Serialize(JsonWriter& writer) const {
    writer.BeginObject();
    writer.Write("uid", uid);
    writer.Write("nationName", nationName);
    writer.Write("faceUnitId", faceUnitId);
    writer.Write("skinItemId", skinItemId);
    writer.Write("isHost", isHost);
    // Enums are written as numbers, so the order of their values is part of the message format: a
    // value inserted in the middle shifts the later ones.
    writer.Write("state", ToInt(state));
    writer.Write("slot", ToInt(slot));
    writer.Write("enterDate", enterDate);
    writer.EndObject();
}

// ---- The room

void FriendlyMatchingRoom::Read(const JsonObject& json) {
    json.Read("roomId", roomId);
    json.Read("battleId", battleId);
    // The list is replaced as a whole, so a member who is absent from the message is gone from the
    // room.
    members = json.Get("members", std::vector<Member>());
    std::ranges::stable_sort(members, [](const Member& one, const Member& other) {
        // The dates are compared as text, so their format has to sort by time. Members with equal
        // dates stay in the order of the message.
        return one.isHost != other.isHost ? one.isHost : one.enterDate < other.enterDate;
    });
    // A rule in the message is read into the present one. Without it a known rule stays, and only
    // a room that never had one gets the default with tier 0.
    if (json.Find("fairRule"))
        ReadFairRule(json.Object("fairRule"));
    else if (!fairRule)
        fairRule = FairRule{.tier = 0};
    json.Read("maxMemberCount", maxMemberCount);
    json.Read("state", state);
    json.Read("isChangingMap", isChangingMap);
}
void FriendlyMatchingRoom::ReadFairRule(const JsonObject& json) {
    if (!fairRule) fairRule.emplace();
    fairRule->Read(json);
}
void FriendlyMatchingRoom::Serialize(JsonWriter& writer) const {
    writer.BeginObject();
    writer.Write("roomId", roomId);
    writer.Write("battleId", battleId);
    writer.Write("members", members);
    // Left out when there is none, so a reader keeps the rule it has.
    if (fairRule) writer.Write("fairRule", *fairRule);
    writer.Write("maxMemberCount", maxMemberCount);
    writer.Write("state", ToInt(state));
    writer.Write("isChangingMap", isChangingMap);
    writer.EndObject();
}

const FriendlyMatchingRoomMember* FriendlyMatchingRoom::Find(std::uint64_t uid) const {
    const auto found = std::ranges::find(members, uid, &Member::uid);
    return found == members.end() ? nullptr : &*found;
}
const FriendlyMatchingRoomMember* FriendlyMatchingRoom::In(Slot slot) const {
    // A free player slot gives null. For Watcher, which many members can share, this finds just
    // the first.
    const auto found = std::ranges::find(members, slot, &Member::slot);
    return found == members.end() ? nullptr : &*found;
}
const FriendlyMatchingRoomMember* FriendlyMatchingRoom::host() const {
    // Searches by the flag instead of taking the first member, because Entrust moves the flag
    // without sorting the list.
    const auto found = std::ranges::find(members, true, &Member::isHost);
    return found == members.end() ? nullptr : &*found;
}
bool FriendlyMatchingRoom::CanStartBattle() const {
    // Both slots must be taken and both players ready; the states of watchers don't count.
    return player1() && player2() && player1()->isReady() && player2()->isReady();
}
bool FriendlyMatchingRoom::IsAnyPlayerEditingDeck() const {
    return std::ranges::any_of(
        members, [](const Member& member) { return member.isPlayer() && member.isEditingDeck(); });
}
const FriendlyMatchingRoomMember* FriendlyMatchingRoom::GetWatchHost(std::uint64_t watcher) const {
    const Member* const member = Find(watcher);
    // The place of the member in the list. An unknown uid counts as place 0 and so gets the first
    // player.
    const auto place = static_cast<std::size_t>(member ? member - members.data() : 0);
    // With 5 members, places 0 to 2 give 0, 2 and 4, which are below 5, and see player 1; places 3
    // and 4 see player 2. The result is null if that slot is free.
    return place * 2 < members.size() ? player1() : player2();
}

// ---- Changes by members

bool FriendlyMatchingRoom::MoveToWatcher(std::uint64_t uid) {
    Member* const member = ToChange(uid);
    if (!member || !member->isPlayer()) return false;
    member->slot = Slot::Watcher;
    // Clears a Ready or EditingDeck that belonged to the slot.
    member->state = PlayerState::Standby;
    return true;
}
bool FriendlyMatchingRoom::MoveToPlayer(std::uint64_t uid, Slot slot) {
    Member* const member = ToChange(uid);
    // A player can't change directly to the other slot, but has to become a watcher first.
    if (!member || member->isPlayer()) return false;
    // The slot is emptied before it is given away, so that two members never hold it. The member
    // pointer stays valid, because MoveToWatcher changes only fields.
    if (const Member* const occupant = In(slot)) MoveToWatcher(occupant->uid);
    member->slot = slot;
    return true;
}
bool FriendlyMatchingRoom::ChangeState(std::uint64_t uid, PlayerState newState) {
    Member* const member = ToChange(uid);
    // The exchange returns the old state, so setting Ready on a member who is Ready already gives
    // false, like an unknown uid.
    return member && std::exchange(member->state, newState) != newState;
}
bool FriendlyMatchingRoom::Kickout(std::uint64_t uid) {
    const Member* const member = ToChange(uid);
    // The host can't be removed, so a room doesn't lose its host this way.
    if (!member || member->isHost) return false;
    // Turns the pointer into an iterator by its index. The pointer must not be used after the
    // erase.
    members.erase(members.begin() + (member - members.data()));
    return true;
}
bool FriendlyMatchingRoom::Entrust(std::uint64_t uid) {
    const Member* const member = ToChange(uid);
    if (!member || member->isHost) return false;
    // Sets the new host and clears the old one in the same pass, so exactly one member has the
    // flag afterwards.
    for (Member& each : members) each.isHost = &each == member;
    return true;
}
bool FriendlyMatchingRoom::ReleaseReady() {
    bool wasReady = false;
    for (Member& member : members) {
        if (!member.isPlayer()) continue;
        // Has to be read before the state is overwritten. If one player edits a deck and the other
        // is ready, both end in Standby and the result is true.
        wasReady = wasReady || member.isReady();
        member.state = PlayerState::Standby;
    }
    return wasReady;
}
