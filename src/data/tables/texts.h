#pragma once

#include "data/columns.h"

// A text with a fixed number.
struct StringDefine {
    Text txt;  // the text: a localisation key that the screens pass to the localisation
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
    int entry;  // scene change on which the tip may show, EnumData::LoadingEntry; 0 Common: any scene change
    int rate;   // weight of the tip in the random pick among the candidates
    Text matching;  // name of a background picture of the loading screen
    COLUMNS(name, id, entry, rate, matching)
};

// A template of mails.
struct Mail {
    Text name;
    int id, isNotice;
    int face;     // face id of the sender's portrait
    Text sender;  // sender's name shown for mails of the kinds 1, 4 and 6
    Text title, desc;
    int sendTime, expireTime;
    int type0;    // type of the reward reference type0, reward0, EnumData::RewardType
    int reward0;  // id of the reward in the table that type0 names
    COLUMNS(name, id, isNotice, face, sender, title, desc, sendTime, expireTime, type0, reward0)
};

// A line of the credits.
struct StaffRoll {
    int id;
    Text title;     // a heading
    Text position;  // the role, shown beside name on a line whose title is empty
    Text name;      // name (a localisation key or a text) shown on a line whose title is empty
    int country;
    COLUMNS(id, title, position, name, country)
};
