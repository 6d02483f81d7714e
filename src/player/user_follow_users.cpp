/*
 * Merges the followed players first, because their details come in a separate list and find their
 * record by uid; only a merge with changes leads to sorting and the callback.
 */
#include "player/user_follow_users.h"

#include "player/user_data.h"

PLAYER_PART(UserFollowUsers)

void UserFollowUsers::Deserialize(const JsonObject& myData) {
    if (!myData.Find("followUsers")) return;
    const Changes changes = Merge(myData);
    for (const json::value& row : myData.Array("followUserDetails")) {
        engine::Guard("followUserDetails", [&] {
            const JsonObject json(row);
            // A uid without a record is skipped.
            if (const Pointer& user = (*this)[json.Get("uid", std::uint64_t{0})]) user->ReadDetail(json);
        });
    }
    if (!changes) return;
    Sort([](const UserFollowUser& user) { return user.updDate; });
    deserializeCallback.Raise();
}
