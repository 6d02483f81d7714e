// What the server doesn't let the player do, for a while or ever: chatting, or writing on the comment board.
#pragma once

#include <map>

#include "core/enums/shops.h"
#include "core/json.h"

struct UserBanContent {
    std::string comment;  // why
    bool status = false;
    DateTime banDate;  // until when

    void Read(const JsonObject& json) {
        json.Read("comment", comment);
        status = json.Get("status", 0) == 1;
        json.Read("ban_date", banDate);
    }
    bool IsUnlimited() const { return status && banDate >= DateTime::MaxValue.date(); }
};

class UserBanContents {
public:
    // Takes over the whole list from the reply to "/bancontents/getContentsList".
    void Deserialize(const JsonObject& reply);

    // None when there is no entry of that kind.
    const UserBanContent* operator[](EnumData::BanContentsType type) const;
    bool IsBan(EnumData::BanContentsType type) const;

private:
    std::map<EnumData::BanContentsType, UserBanContent> m_dicBanContents;
};
