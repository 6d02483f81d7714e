// The entries of a guild's logs. They come in pages: to read on, send the number with which the last page
// ended, as the callbacks tell it.
#pragma once

#include <string>
#include <vector>

#include "core/enums/items.h"
#include "core/json.h"
#include "core/texts/localized_text.h"
#include "engine/objects/callback.h"

// An entry of the guild's history: a member joined, left or got an office; the guild rose, fought or changed
// its name.
struct GuildHistory {
    std::uint64_t srl = 0, userId = 0, guildId = 0;
    std::string type, how, param;
    std::uint64_t who = 0, what = 0;
    DateTime regDate;
    void Read(const JsonObject& json);

    LocalizedText Text() const;  // empty for entries that players aren't told
    bool ShowRaidRankingButton() const { return how == "raidSuccess" || how == "raidFailed"; }
};

class GuildHistories {
public:
    struct Day {
        DateTime date;
        std::vector<GuildHistory> entries;
    };
    std::vector<Day> days;  // the days of all pages, in the server's order

    void Read(const json::array& page, int last);
    void Clear() { days.clear(); }
    std::string GetLeaverNationName(std::uint64_t uid) const;  // the name of a player who has left the guild
    engine::Event<int> deserializeCallback;
};

// Goods or an item that came into the guild's store, or were given to a member.
struct GuildPresentHistory {
    int srl = 0;
    std::uint64_t userId = 0, guildId = 0;
    EnumData::GoodsType goodsType = EnumData::GoodsType::None;  // None for an item
    int itemId = 0, deltaAmount = 0, afterAmount = 0;
    DateTime regDate;
    void Read(const JsonObject& json);

    bool isPresent() const { return deltaAmount < 0 && userId != 0; }
    bool isSpent() const { return deltaAmount < 0 && userId == 0; }  // by the guild itself
    int amount() const { return std::abs(deltaAmount); }
};

class GuildPresentHistories {
public:
    std::vector<GuildPresentHistory> page;  // the latest page

    void Read(const json::array& page, int last);
    void Clear() { page.clear(); }
    engine::Event<int> deserializeCallback;
};

// A member's hero who helped in a siege.
struct GuildSupportLog {
    std::uint64_t srl = 0, uid = 0, memberId = 0, guildId = 0, unitSrl = 0, leagueId = 0;
    DateTime regDate;
    void Read(const JsonObject& json);
};
