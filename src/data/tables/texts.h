#pragma once

#include "data/table.h"

// A text with a fixed number.
struct StringDefine {
    Text txt;
    int id;
    COLUMNS(txt, id)
};

// A prepared chat line.
struct AutoText {
    int id;
    int type;  // 0: players can choose it as a taunt
    Text txt;
    COLUMNS(id, type, txt)
};

// A tip of the loading screen.
struct Loading {
    Text name;  // the tip's text
    int id;
    int entry;      // EnumData::LoadingEntry
    int rate;       // weight
    Text matching;  // a picture that it belongs to
    COLUMNS(name, id, entry, rate, matching)
};

// A template of mails.
struct Mail {
    Text name;
    int id, isNotice;
    int face;     // face id of the sender's portrait
    Text sender;  // of the kinds 1, 4 and 6
    Text title, desc;
    int sendTime, expireTime;
    int type0;  // type of the reward reference type0, reward0, EnumData::RewardType
    int reward0;
    COLUMNS(name, id, isNotice, face, sender, title, desc, sendTime, expireTime, type0, reward0)
};

// A line of the credits.
struct StaffRoll {
    int id;
    Text title;     // a heading
    Text position;  // stands beside the name
    Text name;      // the name, in a line without a title
    int country;
    COLUMNS(id, title, position, name, country)
};
