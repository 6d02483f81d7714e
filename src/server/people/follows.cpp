// The players whom a player follows.
#include "core/client_const.h"
#include "server/call.h"

namespace {

void FollowUser(Call& call) {
    constexpr int most = ClientConst::MAX_FOLLOW_USER_NUM;
    const auto uid = call.arguments.Get("follow_user_id", std::uint64_t{0});
    ServerRecords& follows = call.player["followUsers"];
    // The checks for oneself and for a repeated follow come first, so these cases get their own
    // message even when the list is full.
    Require(uid != call.player.uid, "cannot follow me");
    Require(!follows.Find(uid), "already followed user");
    Require(uid >= World::firstPlayer && call.world.Find(uid), "unknown user");
    Require(follows.size() < most, "too many followed users");
    // The record's key and its "srl" are both the followed player's uid, so DeleteFollowUsers can
    // remove by the srls that clients send back. "user_id" is the one who follows.
    json::object& record = follows.ChangeOrAdd(uid);
    record["srl"] = uid;
    record["user_id"] = call.player.uid;
    SetAll(record, {"reg_date", "upd_date"}, call.world.Now().ToString());
}

void DeleteFollowUsers(Call& call) {
    std::vector<std::uint64_t> srls;
    // The list arrives as JSON inside an argument; ids are looked up in the player's own records
    // alone.
    ReadJson(call.arguments.Nested("srls"), srls);
    for (const std::uint64_t srl : srls) call.player["followUsers"].Remove(srl);
}

// All followed players, with who they are now.
void GetFollowUsers(Call& call) {
    json::array details;
    for (const auto& [uid, record] : call.player["followUsers"]) {
        call.player["followUsers"].Change(uid);  // the reply tells changed records
        Holder* const other = call.world.Find(uid);
        const json::object* const auth = other ? (*other)["auth"].Find(0) : nullptr;
        // A followed account that is gone, or has no "auth" record, is left out of the details,
        // but its follow record stays and still counts towards the limit.
        if (!auth) continue;
        details.push_back({{"uid", uid},
                           {"nation_name", JsonObject(*auth).Get("nation_name", "")},
                           {"face", FaceOf(*other)},
                           {"face_skin", NumberOf(other->user(), "skinitem_id")}});
    }
    call.myData["followUserDetails"] = std::move(details);
}

const Serves follows({{"/user/followUser", FollowUser},
                      {"/user/deleteFollowUsers", DeleteFollowUsers},
                      {"/user/getFollowUsers", GetFollowUsers}});

}  // namespace
