// Posts on the guild's board, and the answers to them.
#pragma once

#include "core/date_time.h"
#include "core/enum.h"
#include "core/json.h"

struct GuildBoardPostData {
    CLASS_ENUM(Type, All, Chat, Info, GuildWar)  // All is only a filter

    void Read(const JsonObject& json);

    std::uint64_t srl = 0, guildId = 0, userId = 0;
    Type type = Type::Chat;
    std::string title, content;
    int replyCount = 0, recommendCount = 0;
    DateTime updDate, regDate;
    bool isNotice = false;
};

struct GuildBoardReplyData {
    void Read(const JsonObject& json);

    std::uint64_t srl = 0, guildBoardSrl = 0, userId = 0;
    std::string content;  // a text, or stickers
    DateTime updDate, regDate;
};
