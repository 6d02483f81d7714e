// Bans by the server, for a while or for ever: from chatting, or from writing on the comment board.
#pragma once

#include <map>

#include "core/enums/shops.h"
#include "core/json.h"

struct UserBanContent {
    std::string comment;  // the reason for the ban
    bool status = false;
    DateTime banDate;  // the end of the ban

    void Read(const JsonObject& json) {
        json.Read("comment", comment);
        status = json.Get("status", 0) == 1;
        json.Read("ban_date", banDate);
    }
    bool IsUnlimited() const { return status && banDate >= DateTime::MaxValue.date(); }
};

class UserBanContents {
public:
    // Replaces the list with the one in the reply to "/bancontents/getContentsList".
    void Deserialize(const JsonObject& reply);

    // Null when there is no entry of that kind.
    const UserBanContent* operator[](EnumData::BanContentsType type) const;
    bool IsBan(EnumData::BanContentsType type) const;

private:
    std::map<EnumData::BanContentsType, UserBanContent> m_dicBanContents;
};
