/*
 * Turns the entries of the guild's logs from JSON into records, and its history into lines of
 * text. GuildHistories merges page after page into days, whereas GuildPresentHistories keeps the
 * latest page alone; both raise their callback once the data are stored. GuildHistory::Text picks
 * a sentence by the kind of event and fills in names from the guild's current data. Names of
 * players who are no longer members come from the leave and kick entries read so far, so those
 * entries also serve as a directory for the others.
 */
#include "guild/guild_history.h"

#include "core/texts/localization.h"
#include "data/tables/guild_war.h"
#include "engine/drawing/text.h"
#include "guild/guild_manager.h"
#include "guild/guild_storage.h"
#include "guild/guild_texts.h"
#include "player/missions/raid_util.h"

namespace {

// A uid that isn't among the members is sought in the leave and kick entries already loaded. The
// same entry can therefore show a name only after further pages have come in.
std::string NameOfMember(std::uint64_t uid) {
    const MyGuildData& guild = MyGuildData::instance();
    const GuildMember* const member = guild.members[uid];
    return member ? text::AsWritten(member->name) : guild.histories.GetLeaverNationName(uid);
}

// Reads the digits at the start: "12" gives 12 and "2_3" gives 2. Text that doesn't begin with a
// number, or one too big for an int, leaves the 0.
int NumberIn(std::string_view text) {
    int number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

// For raids, who holds the raid's type instead of a player's uid, and param holds the difficulty
// as a number.
LocalizedText OfRaid(std::string_view key, const GuildHistory& history) {
    return {key,
            Localization::Get(Util::GetRaidBossNameByType(Util::RaidType{static_cast<int>(history.who)})),
            Localization::Get(Util::GetRaidDifficultyString(NumberIn(history.param)))};
}

// The guild war's entry. Its param "2_3" holds the league, and how the battle for the town ended.
LocalizedText OfGuildWar(const GuildHistory& history) {
    // The order follows the result in param, from 1 to 4: town taken, not taken, defended, lost.
    // {0} is the league's name and {1} the town's.
    constexpr std::string_view results[] = {
        "{0} [ffe400]{1}[-] 점령 [00FF37]성공[-]", "{0} [ffe400]{1}[-] 점령 [878787]실패[-]",
        "{0} [ffe400]{1}[-] 방어 [00FF37]성공[-]", "{0} [ffe400]{1}[-] 방어 [878787]실패[-]"};
    const std::string_view param = history.param;
    const std::size_t cut = param.find('_');
    // Just one underscore is accepted: "2_3" is cut at 1, while "23" and "2_3_1" give an empty
    // text.
    if (cut == param.npos || param.find('_', cut + 1) != param.npos) return {};
    const int result = NumberIn(param.substr(cut + 1));
    // Keeps the index into results within 0 to 3. An unreadable result has become 0 and is refused
    // here too.
    if (result < 1 || result > 4) return {};
    // For "2_3" this looks up row 2, and results[2] tells of a successful defence. A missing row
    // leaves its name blank but keeps the sentence.
    const GuildWarWorld* const world = Rows<GuildWarWorld>()[NumberIn(param.substr(0, cut))];
    const GuildWarTown* const town = Rows<GuildWarTown>()[static_cast<int>(history.what)];
    return {results[result - 1], world ? Localization::Get(world->name) : "",
            town ? Localization::Get(town->name) : ""};
}

}  // namespace

void GuildHistory::Read(const JsonObject& json) {
    json.Read("srl", srl);
    json.Read("user_id", userId);
    json.Read("guild_id", guildId);
    json.Read("type", type);
    json.Read("who", who);
    json.Read("what", what);
    json.Read("how", how);
    json.Read("param", param);
    json.Read("reg_date", regDate);
}

// What who, what and param mean depends on how. A joining player is in who, but one whose office
// changed is in what; what is a guild's id for "create" and a town for "guildWarMissed". For
// "leave" and "kick", param is the name itself, so no lookup is needed.
LocalizedText GuildHistory::Text() const {
    if (type != "manage") return {};
    if (how == "leave") return {"[ffe400]{0}[-]이(가) 연합에서 탈퇴", text::AsWritten(param)};
    if (how == "kick") return {"[ffe400]{0}[-]을(를) 연합에서 추방", text::AsWritten(param)};
    if (how == "join") return {"[ffe400]{0}[-]이(가) 연합에 가입", NameOfMember(who)};
    if (how == "changeJob") {
        // Only the first letter selects the office, and lower case makes "M" and "m" equal.
        const std::string job = text::ToLower(param);
        return {"[ffe400]{0}[-]의 직위를 {1}으(로) 변경", NameOfMember(what),
                job.empty() ? "" : Util::GetGuildJobDesc(EnumData::GuildJopType{job[0]})};
    }
    if (how == "create") {
        const auto guild = GuildDataSet::instance()[what];
        return {"[00FF56FF]{0}[-] 연합 창설", guild ? text::AsWritten(guild->info.name) : ""};
    }
    if (how == "levelup") return {"연합 레벨 {0} 달성", param};
    if (how == "raidSummon") return OfRaid("각성 [ffe400]{0} {1}[-] 소환", *this);
    if (how == "raidSuccess") return OfRaid("각성 [ffe400]{0} {1}[-] 토벌 [00FF37]성공[-]", *this);
    if (how == "raidFailed") return OfRaid("각성 [ffe400]{0} {1}[-] 토벌 [878787]실패[-]", *this);
    if (how == "changeName") return {"연합명을 [00FF56FF]{0}[-](으)로 변경", text::AsWritten(param)};
    if (how == "guildWarResult") return OfGuildWar(*this);
    if (how == "guildWarMissed") {
        const GuildWarTown* const town = Rows<GuildWarTown>()[static_cast<int>(what)];
        return {"[ffe400]{0}[-] 선전 포고 취소: 아무도 참전하지 않음",
                town ? Localization::Get(town->name) : ""};
    }
    return {};
}

// Adds a page to the days already held, so pages may overlap without entries showing twice.
void GuildHistories::Read(const json::array& page, int last) {
    for (const json::value& json : page) {
        GuildHistory history;
        history.Read(json);
        // Duplicates are told apart by srl, so entries with 0 couldn't be distinguished from each
        // other.
        if (history.type == "mission" || history.srl == 0) continue;
        // Days change at local midnight: for a player two hours ahead of the stored time, 23:00
        // falls under the next day.
        const DateTime date = history.regDate.ToLocalTime().date();
        auto day = std::ranges::find(days, date, &Day::date);
        // Inserting can move the vector's elements, so day must be taken anew from the result.
        if (day == days.end()) day = days.insert(day, {date, {}});
        if (std::ranges::find(day->entries, history.srl, &GuildHistory::srl) == day->entries.end())
            day->entries.push_back(std::move(history));
    }
    // Raised even if the page added nothing, so that listeners still learn where to read on.
    deserializeCallback.Raise(last);
}

// Finds the first match in stored order. This matters for a player who left more than once under
// different names.
std::string GuildHistories::GetLeaverNationName(std::uint64_t uid) const {
    for (const Day& day : days)
        for (const GuildHistory& entry : day.entries)
            if (entry.what == uid && (entry.how == "leave" || entry.how == "kick"))
                return text::AsWritten(entry.param);
    return "알 수 없음";
}

// Throws before filling any field. GuildPresentHistories::Read then stops as well, with its
// previous page intact and its callback not raised.
void GuildPresentHistory::Read(const JsonObject& json) {
    for (const char* const key : {"srl", "user_id", "guild_id"})
        if (!json.Find(key)) throw JsonError("an entry of a present log without " + std::string(key));
    json.Read("srl", srl);
    // user_id and member_id go into the same field, so their order counts: the later one decides
    // whom the entry names.
    json.Read("user_id", userId);
    json.Read("member_id", userId);  // the member who was given it
    json.Read("guild_id", guildId);
    goodsType = GuildItem::ShortcutToGoodsType(json.Get("goods_type", ""));
    json.Read("item_id", itemId);
    // Without delta_amount, the plain amount counts as going out: 5 becomes -5, which isPresent
    // and isSpent recognise by its sign.
    deltaAmount = json.Get("delta_amount", -json.Get("amount", 0));
    json.Read("aft_amount", afterAmount);
    json.Read("reg_date", regDate);
}

// Collects the entries aside and swaps them in at the end, so a bad entry can't leave half a page
// behind.
void GuildPresentHistories::Read(const json::array& told, int last) {
    std::vector<GuildPresentHistory> read;
    for (const json::value& json : told) {
        GuildPresentHistory history;
        history.Read(json);
        if (std::ranges::find(read, history.srl, &GuildPresentHistory::srl) == read.end())
            read.push_back(std::move(history));
    }
    page = std::move(read);
    deserializeCallback.Raise(last);
}

void GuildSupportLog::Read(const JsonObject& json) {
    json.Read("srl", srl);
    json.Read("user_id", uid);
    json.Read("member_id", memberId);
    json.Read("guild_id", guildId);
    json.Read("unit_srl", unitSrl);
    json.Read("league_id", leagueId);
    json.Read("reg_date", regDate);
}
