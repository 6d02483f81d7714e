/*
 * Keeps the bans from the server's last list by kind and tells whether one is in force at the
 * server's time.
 */
#include "player/user_ban_contents.h"

#include "net/server_time.h"
#include "player/user_data.h"

PLAYER_PART(UserBanContents)

void UserBanContents::Deserialize(const JsonObject& reply) {
    // A failed reply or one without the list keeps the known bans, whereas an empty list lifts
    // them.
    if (!reply.Get("success", false) || !reply.Find("BanContentsList")) return;
    m_dicBanContents.clear();
    for (const json::value& element : reply.Array("BanContentsList")) {
        const JsonObject json(element);
        // A kind of ban that this client doesn't know is kept, too.
        const int type = json.Get("contents_type", ToInt(EnumData::BanContentsType::Board));
        m_dicBanContents[static_cast<EnumData::BanContentsType>(type)].Read(json);
    }
}

const UserBanContent* UserBanContents::operator[](EnumData::BanContentsType type) const {
    const auto found = m_dicBanContents.find(type);
    return found == m_dicBanContents.end() ? nullptr : &found->second;
}

bool UserBanContents::IsBan(EnumData::BanContentsType type) const {
    const UserBanContent* const ban = (*this)[type];
    // Either is enough: the status, whatever the date, or an end that still lies ahead.
    return ban && (ban->status || ban->banDate > ServerTime::Now());
}
