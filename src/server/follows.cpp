// The players whom somebody follows.
#include "server/call.h"

namespace {

// All checks come before ChangeOrAdd, so a refused request leaves no record behind.
void FollowUser(Call& call) {
    constexpr int most = 20;
    const auto uid = call.arguments.Get("follow_user_id", std::uint64_t{0});
    ServerRecords& follows = call.player["followUsers"];
    Require(uid != call.player.uid, "cannot follow me");
    Require(!follows.Find(uid), "already followed user");
    // Nations have uids below firstPlayer and can't be followed.
    Require(uid >= World::firstPlayer && call.world.Find(uid), "unknown user");
    // With 19 followed the twentieth still gets in.
    Require(follows.size() < most, "too many followed users");
    json::object& record = follows.ChangeOrAdd(uid);
    record["srl"] = uid;
    record["user_id"] = call.player.uid;
    record["reg_date"] = record["upd_date"] = call.world.Now().ToString();
}

// The srls are the uids of the followed players, the keys under which FollowUser stores them.
void DeleteFollowUsers(Call& call) {
    for (const std::uint64_t srl : call.arguments.Get("srls", std::vector<std::uint64_t>()))
        call.player["followUsers"].Remove(srl);
}

const Serves follows({{"/user/followUser", FollowUser}, {"/user/deleteFollowUsers", DeleteFollowUsers}});

}  // namespace
