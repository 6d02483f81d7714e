// The players whom a player follows.
#pragma once

#include "player/records.h"

// Holds the followed players as records keyed by "follow_user_id", filled in two steps. Read takes
// the relation itself, and ReadDetail later adds the name and face from a second list. Until then
// the name is empty and both face ids are 0.
struct UserFollowUser {
    std::uint64_t srl = 0, userId = 0;
    std::uint64_t followUserId = 0;  // the followed player
    std::string followUserName;
    int followUserFace = 0, followUserFaceUnitSkin = 0;  // Units id and Items id
    bool deleted = false;
    DateTime updDate = DateTime::MaxValue, regDate = DateTime::MaxValue;

    void Read(const JsonObject& json) {
        json.Read("srl", srl);
        json.Read("user_id", userId);
        json.Read("follow_user_id", followUserId);
        // The flag comes as a number; a row without it counts as not deleted.
        deleted = json.Get("deleted", 0) != 0;
        json.Read("upd_date", updDate);
        json.Read("reg_date", regDate);
    }
    void ReadDetail(const JsonObject& json) {
        json.Read("face", followUserFace);
        json.Read("face_skin", followUserFaceUnitSkin);
        json.Read("nation_name", followUserName);
    }
};

// Sorted by updDate, the earliest first.
class UserFollowUsers : public Records<UserFollowUser> {
public:
    UserFollowUsers() : Records("followUsers", "follow_user_id") {}
    void Deserialize(const JsonObject& myData);
};
