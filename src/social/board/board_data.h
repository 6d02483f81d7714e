// Posts of players about a hero or a treasure: each has one post, with one to five stars.
#pragma once

#include "core/json.h"

struct BoardData {
    int id = 0;      // Units or Items id of the board's hero or treasure
    float star = 0;  // all players' stars on the average
    int mySrl = 0;   // the player's own post; 0: there is none
    int myStar = 0, myHelpful = 0, myNotHelpful = 0;
    std::string myComment;
    bool adminFilter = false;  // an operator has hidden the text

    void Read(const JsonObject& json) {
        json.Read("id", id);
        star = static_cast<float>(json.Get("star", 0)) / 100;
        json.Read("mySrl", mySrl);
        json.Read("myStar", myStar);
        json.Read("myComment", myComment);
        json.Read("myHelpful", myHelpful);
        json.Read("myNotHelpful", myNotHelpful);
        adminFilter = json.Get("admin_filter", 0) == 1;
    }
    int GetRating() const { return mySrl != 0 ? myStar : 5; }
};

struct PostData {
    std::uint64_t srl = 0, user_id = 0;
    int id = 0;  // Units or Items id of the board
    std::string nation_name, comment;
    int rank = 0, helpfulCount = 0, nothelpfulCount = 0;
    DateTime upd_date;
    bool voted = false;  // the player has voted on this post

    void Read(const JsonObject& json) {
        json.Read("srl", srl);
        json.Read("id", id);
        json.Read("user_id", user_id);
        json.Read("nation_name", nation_name);
        json.Read("rank", rank);
        json.Read("comment", comment);
        json.Read("helpfulCount", helpfulCount);
        json.Read("nothelpfulCount", nothelpfulCount);
        json.Read("upd_date", upd_date);
    }
    // Whether the text stands behind a button: many players found the post of no help, and not many the
    // opposite.
    bool ContentHide() const;
};
