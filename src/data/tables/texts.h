#pragma once

#include "data/columns.h"

struct StringDefine {
    Text txt;  // the text: a localisation key that the screens pass to the localisation
    int id;    // the text's number
    COLUMNS(txt, id)
};

struct AutoText {
    int id;    // text id; the key
    int type;  // 0: a preset taunt offered to the player; any other value: not offered
    Text txt;  // the text
    COLUMNS(id, type, txt)
};

struct Loading {
    Text name;  // the tip's text
    int id;
    int entry;  // scene change on which the tip may show, EnumData::LoadingEntry; 0 Common: any scene change
    int rate;   // weight of the tip in the random pick among the candidates
    Text matching;  // name of a background picture of the loading screen
    COLUMNS(name, id, entry, rate, matching)
};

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

struct StaffRoll {
    int id;
    Text title;     // a heading
    Text position;  // the role, shown beside name on a line whose title is empty
    Text name;      // name (a localisation key or a text) shown on a line whose title is empty
    int country;    // country mask: the line is shown only to clients of the countries that it opens
    COLUMNS(id, title, position, name, country)
};
