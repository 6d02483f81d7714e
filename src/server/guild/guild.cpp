/*
 * Keeps the world's guilds and answers the requests to find, found, join, run and leave them. Two
 * shared tables carry the state: guild records, and member records keyed by player. Membership
 * stands in the member's record alone, as a guild number and an office letter, which Seat and
 * Unseat write; everything about a guild's people is counted from there. A request comes in
 * through the path table, is checked with Require, changes the records and tells the result. No
 * timer runs here: computer people who join, apply or answer an application are caught up when
 * somebody asks.
 */
#include "server/guild/guild.h"

#include "core/client_const.h"
#include "core/game_time.h"
#include "core/looks/filter_manager.h"
#include "data/job_util.h"
#include "data/level_util.h"
#include "data/tables/guilds.h"
#include "data/tables/units.h"
#include "engine/drawing/text.h"
#include "guild/guild_permission.h"
#include "server/goods.h"
#include "server/guild/guild_siege.h"
#include "server/guild/guild_war.h"

using Office = EnumData::GuildJopType;

namespace {

// An office's enum value is itself the character kept in "guild_job", and OfficeOf turns that
// character back into an office. Changing the enumerators' values would therefore change the
// meaning of records already stored.
std::string LetterOf(Office job) { return std::string(1, static_cast<char>(job)); }

// Keyed by guild number. The member table below is keyed by player number, and a player who leaves
// keeps the record there with "guild_id" 0.
ServerRecords& Guilds(World& world) { return world.common()["guilds"]; }
ServerRecords& Members(World& world) { return world.common()["guildMembers"]; }
// Only the presence of the key counts, not its value. SettlePerson sets it, and players' records
// do without it.
bool IsComputer(const json::object& member) { return member.contains("computer"); }

// Goes through all member records, since a guild has no list of its own. Applicants carry the
// number of the guild they ask to join, so the office has to tell them from members; without that
// test they would count in sizes and limits. The numbers come back as a list of their own, so
// callers may seat and unseat people while walking through it.
std::vector<std::uint64_t> Those(World& world, std::uint64_t guildId, bool areApplicants = false) {
    std::vector<std::uint64_t> ids;
    for (const auto& [uid, member] : Members(world))
        if (IdOf(member, "guild_id") == guildId &&
            (OfficeOf(world, uid) == Office::Applicant) == areApplicants)
            ids.push_back(uid);
    return ids;
}
// Counts among full members only, as Those leaves the applicants out; asked for Office::Applicant
// it would answer 0.
int CountJob(World& world, std::uint64_t guildId, Office job) {
    return static_cast<int>(std::ranges::count(Those(world, guildId), job,
                                               [&](std::uint64_t uid) { return OfficeOf(world, uid); }));
}
// Answers 0 when nobody holds the office, and callers check for that before they look the
// commander up.
std::uint64_t CommanderOf(World& world, std::uint64_t guildId) {
    for (const std::uint64_t uid : Those(world, guildId))
        if (OfficeOf(world, uid) == Office::Commander) return uid;
    return 0;
}

// The player's last login; the computer's people play now and then.
DateTime LastPlayed(World& world, std::uint64_t uid) {
    // Without a stored date, the time is derived from the player's number and lies less than 1500
    // minutes, or 25 hours, back. For number 100 it is 9700 % 1500 = 700 minutes ago. It moves
    // along with the present, so such a person doesn't come to look absent for long.
    const JsonObject member(Members(world)[uid]);
    return member.Get("last_played",
                      world.Now() - TimeSpan::FromMinutes(static_cast<double>(uid * 97 % 1500)));
}

// When somebody who has left a guild may join or found another.
DateTime FreeFrom(const World& world, const json::object& member) {
    // Whoever has not left a guild has no "leave_date"; the smallest date then stands in, and the
    // wait is long over.
    return JsonObject(member).Get("leave_date", DateTime::MinValue) + world.Shorten(TimeSpan::FromHours(24));
}

// Changes a record that exists but adds none, so merely asking about guilds doesn't make a member
// record for a player.
void NotePlaying(World& world, std::uint64_t uid) {
    if (Members(world).Find(uid)) Members(world).Change(uid)["last_played"] = DateOf(world.Now());
}

// Writes a membership, and adds the record for who has none. It checks neither room nor rights nor
// whether the office is taken: callers do that first, and set the old commander down before they
// seat a new one.
void Seat(World& world, std::uint64_t uid, std::uint64_t guildId, Office job) {
    json::object& member = Members(world).ChangeOrAdd(uid);
    // Must be found out before the lines below overwrite the guild and the office it compares. An
    // accepted applicant already has the right "guild_id" and is new by the office; a promotion
    // within the guild is not new and keeps its "join_date".
    const bool isNew = IdOf(member, "guild_id") != guildId || OfficeOf(world, uid) == Office::Applicant;
    member["guild_id"] = guildId;
    member["guild_job"] = LetterOf(job);
    member["upd_date"] = DateOf(world.Now());
    if (isNew) member[job == Office::Applicant ? "reg_date" : "join_date"] = DateOf(world.Now());
}
// Undoes Seat but keeps the record. An applicant merely loses guild and office, so withdrawing or
// being turned down starts no waiting time. A member gets a "leave_date", from which FreeFrom
// reckons, is taken out of sieges and wars, and has nine figures set to 0, such as
// "before_weekly_raid_rage".
void Unseat(World& world, std::uint64_t uid) {
    json::object& member = Members(world).Change(uid);
    if (OfficeOf(world, uid) != Office::Applicant) {
        member["leave_date"] = DateOf(world.Now());
        member["left_guild"] = IdOf(member, "guild_id");
        // The guild's number is still in the record here. It is cleared only at the end, because
        // the siege and the wars have to be told which guild is losing the member.
        Siege::RemoveMember(world, IdOf(member, "guild_id"), uid);
        LeaveGuildWars(world, IdOf(member, "guild_id"), uid);
        // What a member has done counts in that guild alone; "guild_point" can still be spent.
        for (const std::string figure : {"contribution", "activity_point", "raid_rage"})
            for (const char* const period : {"total_", "weekly_", "before_weekly_"})
                member[period + figure] = 0;
    }
    member["guild_id"] = 0;
    member["guild_job"] = LetterOf(Office::Independent);
}

void Increase(json::object& member, const std::string& figure, int by) {
    member[figure] = NumberOf(member, figure) + by;
}
// Adds to a figure of this week; the figure of the week before is kept.
void IncreaseWeekly(World& world, json::object& member, const std::string& figure, int by) {
    // The key ending in "_mow" tells which Monday the weekly figure belongs to, so a figure can be
    // recognized as an old one.
    const std::string weekly = "weekly_" + figure, week = weekly + "_mow",
                      monday = BeginOfGuildWeek(world).ToString("yyyyMMdd");
    // The week turns over only when something is added. With 70 from an earlier week and 30 coming
    // now, 70 moves to the "before_" figure and the weekly one becomes 30. The earlier figure may
    // be more than one week old, which is why its Monday moves along with it.
    if (const std::string known = JsonObject(member).Get(week, ""); known != monday) {
        member["before_" + week] = known.empty() ? "00000000" : known;
        member["before_" + weekly] = NumberOf(member, weekly);
        member[week] = monday;
        member[weekly] = 0;
    }
    Increase(member, weekly, by);
}

int MaxMembers(World& world, std::uint64_t guildId) {
    const int level = LevelUtil::GetGuildLevel(Number(Guilds(world)[guildId], "exp"));
    const auto& levels = Rows<Guild>();
    // Levels count from 1 and rows from 0. A level beyond the table takes the last row: with 30
    // rows, level 35 reads row 29. An empty table gives 0, so that nobody can join.
    return levels.empty() ? 0 : levels.begin()[std::clamp(level - 1, 0, levels.size() - 1)].maxUser;
}
// Checks for room before seating, and does not count applicants, so an open application reserves
// no place. Newcomers begin as Admiral, whichever way they came in.
void Join(World& world, std::uint64_t uid, std::uint64_t guildId) {
    Require(static_cast<int>(Those(world, guildId).size()) < MaxMembers(world, guildId), "guild_err_full");
    Seat(world, uid, guildId, Office::Admiral);
    NoteInGuild(world, guildId, "join", uid, 0, "");
}

// The computer's commanders let everybody in, after some thought.
void AnswerApplication(World& world, std::uint64_t uid) {
    // Called when the player looks at the guild, so an answer that has been due for hours is given
    // at that moment. Players who aren't applying are left as they are.
    if (OfficeOf(world, uid) != Office::Applicant) return;
    const json::object member = Members(world)[uid];
    const std::uint64_t guildId = IdOf(member, "guild_id"), commander = CommanderOf(world, guildId);
    // A missing "reg_date" counts as the present moment, so that such an application still has to
    // wait.
    const bool isThought =
        JsonObject(member).Get("reg_date", world.Now()) + world.Shorten(TimeSpan::FromMinutes(10)) <=
        world.Now();
    // Join would refuse a full guild with an error, and the player, who has only asked to see
    // something, would get that instead of a reply. Tested here, the application just goes on
    // waiting.
    const bool isFull = static_cast<int>(Those(world, guildId).size()) >= MaxMembers(world, guildId);
    if (isThought && !isFull && commander != 0 && IsComputer(Members(world)[commander]))
        Join(world, uid, guildId);
}

// ---- People of the computer

std::uint64_t SettlePerson(World& world, int level) {
    // Both name parts are picked by the player's number. As 11 and 13 share no divisor, 143
    // numbers in a row give different names. Number 25 takes first[3] and last[12], which makes
    // 너른포구.
    constexpr const char* first[] = {"푸른", "맑은", "높은", "너른", "새벽", "안개",
                                     "은빛", "바람", "구름", "별빛", "가을"};
    constexpr const char* last[] = {"여울", "마루", "벌판", "나루", "언덕", "고을", "바위",
                                    "숲길", "물골", "산성", "모래", "들녘", "포구"};
    const std::uint64_t uid = world.NextPlayer();
    Holder& person = world.Of(uid);
    person["auth"].ChangeOrAdd(0) = {
        {"user_id", std::to_string(uid)},
        {"nation_name", std::string(first[uid % std::size(first)]) + last[uid % std::size(last)]}};
    json::object& user = person.ChangeUser();
    // The level isn't stored; the experience that it takes is.
    user["exp"] = LevelUtil::GetUserExpSum(level);
    const auto lords = Rows<Unit>().Where(Util::IsHero);
    if (!lords.empty()) user["king_unit"] = lords[uid * 7 % lords.size()]->id;
    // The person belongs to no guild yet. Callers seat or join them afterwards.
    Members(world).ChangeOrAdd(uid)["computer"] = true;
    return uid;
}

// Now and then somebody finds a guild that a player leads, by its terms, as long as there is room enough.
void LetPeopleCome(World& world, std::uint64_t guildId) {
    // Brings the newcomers who are due since the last time somebody looked. Nothing happens in a
    // guild without a commander, with a computer's commander, or with "n" as its terms.
    const std::uint64_t commander = CommanderOf(world, guildId);
    json::object& guild = Guilds(world).Change(guildId);
    const std::string accepts = JsonObject(guild).Get("accept_type", "n");
    if (commander == 0 || IsComputer(Members(world)[commander]) || accepts == "n") return;
    const TimeSpan pause = world.Shorten(TimeSpan::FromHours(8));
    // Time counts from the last newcomer, or from the founding if there hasn't been one.
    DateTime latest = JsonObject(guild).Get("newcomer_date", JsonObject(guild).Get("reg_date", world.Now()));
    // Members and applicants together must stay below two thirds of the places. With room for 30,
    // the next one comes while there are at most 19. It is asked anew in each round, as each
    // newcomer changes the count.
    const auto isRoomy = [&] {
        const auto people = Those(world, guildId).size() + Those(world, guildId, true).size();
        return static_cast<int>(people) < MaxMembers(world, guildId) * 2 / 3;
    };
    // Makes up for all pauses that have passed. If a pause lasts 8 hours and the last newcomer
    // came 25 hours ago, three come now, and the hour left over counts towards the fourth, because
    // the date moves on by whole pauses and not to the present.
    for (; latest + pause <= world.Now() && isRoomy(); latest = latest + pause) {
        // Newcomers meet the guild's own limit, and are of level 20 or more even where it asks for
        // less. The draw on top is cut at 99.
        const int least = std::max(20, Number(guild, "rank_limit"));
        const std::uint64_t uid = SettlePerson(world, std::min(least + world.Draw(0, 25), 99));
        if (accepts == "a")
            Join(world, uid, guildId);
        else
            Seat(world, uid, guildId, Office::Applicant);
        guild["newcomer_date"] = DateOf(latest + pause);
    }
    // Nobody waits for a place: the next one comes some time after there is room again.
    if (!isRoomy()) guild["newcomer_date"] = DateOf(world.Now());
}

// Each applicant is told twice, as an application and in detail. ToldMember fills in a missing
// "reg_date", so reading it with at() finds one.
void TellApplicants(World& world, std::uint64_t guildId, json::object& packet) {
    json::array applicants, details;
    for (const std::uint64_t uid : Those(world, guildId, true)) {
        const json::object member = ToldMember(world, uid);
        // An application has no serial of its own; the player's number serves as one, and
        // ProcessApplicant is asked with that number too.
        applicants.push_back({{"srl", uid},
                              {"guild_id", guildId},
                              {"user_id", uid},
                              {"state", 0},
                              {"member_type", "0"},
                              {"reg_date", member.at("reg_date")},
                              {"upd_date", member.at("reg_date")}});
        details.push_back(member);
    }
    packet["applicants"] = std::move(applicants);
    packet["applicant_details"] = std::move(details);
}

void Tell(Call& call) { TellOwnGuild(call.world, call.player, call.packet); }

// ---- Finding one

void GetGuild(Call& call) {
    // Has to come before GuildOf: an application granted here makes the player a member at once,
    // and the same reply then brings the guild's members.
    AnswerApplication(call.world, call.player.uid);
    const std::uint64_t guildId = GuildOf(call.world, call.player.uid);
    if (guildId != 0) LetPeopleCome(call.world, guildId);
    Tell(call);
    if (guildId != 0) TellMembers(call.world, guildId, call.packet);
}
void GetMe(Call& call) {
    AnswerApplication(call.world, call.player.uid);
    Tell(call);
}

template <class Wanted>
void List(Call& call, const Wanted& isWanted) {
    // Passes each stored record to the test, but tells the guild by ToldGuild, which adds rank,
    // owner and number of members to it.
    json::array list;
    for (const auto& [guildId, guild] : Guilds(call.world))
        if (isWanted(JsonObject(guild))) list.push_back(ToldGuild(call.world, guildId));
    call.packet["guild_list"] = std::move(list);
}
void GetGuildList(Call& call) {
    const std::string accepts = call.arguments.Get("accept_type", "");
    List(call, [&](const JsonObject& guild) { return guild.Get("accept_type", "") == accepts; });
}
void Search(Call& call) {
    // Both sides are put in lower case, and the pattern may stand anywhere in the name. An empty
    // pattern is found in every name and lists all guilds.
    const std::string pattern = text::ToLower(call.arguments.Get("pattern", ""));
    List(call, [&](const JsonObject& guild) {
        return text::ToLower(guild.Get("name", "")).find(pattern) != std::string::npos;
    });
}
// A missing argument becomes 0 and is refused like an unknown number, so callers can look up the
// guild without another check.
std::uint64_t AskedGuild(const Call& call, const char* argument = "guild_id") {
    const auto guildId = call.arguments.Get(argument, std::uint64_t{0});
    Require(Guilds(call.world).Find(guildId), "no such guild exist");
    return guildId;
}
void GetMembers(Call& call) { TellMembers(call.world, AskedGuild(call), call.packet); }
// For somebody without a guild the reply holds "user_id" alone. Applicants count as such, since
// GuildOf answers 0 for them.
void GetSummary(Call& call) {
    const auto uid = call.arguments.Get("user_id", std::uint64_t{0});
    call.packet["user_id"] = uid;
    const std::uint64_t guildId = GuildOf(call.world, uid);
    if (guildId == 0) return;
    call.packet["guild"] = ToldGuild(call.world, guildId);
    call.packet["member"] = ToldMember(call.world, uid);
}

// ---- Joining and leaving

void RequireFree(Call& call) {
    // Who has no record has had nothing to do with guilds yet, and is free.
    const json::object* const member = Members(call.world).Find(call.player.uid);
    if (!member) return;
    // Comes before the test of "guild_id", because an applicant's record holds the number of the
    // guild asked. The other way round, applicants would be told that they are in a guild already.
    Require(OfficeOf(call.world, call.player.uid) != Office::Applicant, "guild_err_already_applying");
    Require(IdOf(*member, "guild_id") == 0, "guild_err_already_in");
    Require(FreeFrom(call.world, *member) <= call.world.Now(), "guild_err_apply_cooltime");
}

// A guild without terms counts as closed. With "a" the player is a member at once, provided there
// is room; otherwise an application is noted, and room is looked for only when it is accepted.
void Apply(Call& call) {
    RequireFree(call);
    const std::uint64_t guildId = AskedGuild(call);
    const JsonObject guild(Guilds(call.world)[guildId]);
    const std::string accepts = guild.Get("accept_type", "n");
    Require(accepts != "n", "guild_err_no_permission");
    Require(LordLevel(call.player) >= guild.Get("rank_limit", 0), "guild_err_rank_limit");
    if (accepts == "a")
        Join(call.world, call.player.uid, guildId);
    else
        Seat(call.world, call.player.uid, guildId, Office::Applicant);
    Tell(call);
}
// Only for applicants: a member who could come this way would leave without the checks and the log
// entry of Leave.
void CancelApply(Call& call) {
    Require(OfficeOf(call.world, call.player.uid) == Office::Applicant, "guild_err_not_apply_waiting");
    Unseat(call.world, call.player.uid);
    Tell(call);
}

// Names must differ in more than upper and lower case. A guild's present name is among those
// compared, so SetName refuses it as well.
std::string CheckedName(Call& call) {
    const std::string name = call.arguments.Get("guild_name", "");
    Require(Util::IsPossibleName(name), "Invalid params");
    for (const auto& [guildId, guild] : Guilds(call.world))
        Require(text::ToLower(JsonObject(guild).Get("name", "")) != text::ToLower(name),
                "guild_err_already_exist");
    return name;
}
// The emblem comes as a nested object. If it is something else or lacks "sprite", the number
// becomes 0 and is refused.
int AskedEmblem(const Call& call) {
    const json::value emblem = call.arguments.Nested("emblem");
    const int sprite = emblem.is_object() ? JsonObject(emblem).Get("sprite", 0) : 0;
    Require(sprite > 0, "Invalid params");
    return sprite;
}
// An emblem that any guild can wear.
json::value PlainEmblem(int sprite) {
    // Numbers above this bound belong to the ranks of the guild war: rank 1 wears the bound + 1,
    // rank 2 the bound + 2. They can't be taken as plain emblems.
    Require(sprite <= ClientConst::GuildRankMarkMin, "Invalid params");
    return {{"atlas", ""}, {"sprite", sprite}};
}
// The two requests spell the level limit differently, "rankLimit" when founding and "rank_limit"
// later, so the caller names the argument. All values are checked before the first is written; a
// refused request leaves the guild's terms as they were.
void SetJoinRules(const Call& call, const char* rankLimit, json::object& guild) {
    const std::string accepts = call.arguments.Get("accept_type", "");
    const std::string message = call.arguments.Get("recruit_msg", "");
    const int limit = call.arguments.Get(rankLimit, 0);
    Require(accepts == "a" || accepts == "r" || accepts == "n", "Invalid params");
    // size() counts bytes, and UTF-8 takes up to four for a character, hence the factor.
    Require(message.size() <= 4 * ClientConst::GuildRecruitMsgLength && limit >= 0 && limit <= 99,
            "Invalid params");
    guild["accept_type"] = accepts;
    guild["recruit_msg"] = message;
    guild["rank_limit"] = limit;
}

// Name, emblem and terms are checked while the record is still a local one, and the payment comes
// before a number is taken. A request refused up to there leaves neither a guild nor a used
// number.
void Create(Call& call) {
    RequireFree(call);
    Require(LordLevel(call.player) >= ClientConst::GuildMasterMinRank, "guild_err_low_level");
    json::object guild{{"name", CheckedName(call)}, {"exp", 0}, {"activity_point", 0}, {"motd", ""}};
    guild["emblem"] = PlainEmblem(AskedEmblem(call));
    SetJoinRules(call, "rankLimit", guild);
    guild["reg_date"] = DateOf(call.world.Now());
    Pay(call.player, EnumData::GoodsType::Gold, ClientConst::GuildCreationCost);
    // The log, the store and the board of a dismissed guild stay under its number, so no new guild gets it.
    ServerRecords& guilds = Guilds(call.world);
    json::object& numbers = call.world.common()["guildNumbers"].ChangeOrAdd(1);
    // Takes the greater of the last guild's number and the last one given out. With guilds 1 to 6
    // and 8 noted, since 7 and 8 were dismissed, the new one gets 9. The first founding finds
    // nothing noted and goes by the guilds that exist.
    const std::uint64_t latest = guilds.size() == 0 ? 0 : std::prev(guilds.end())->first,
                        guildId = std::max(latest, IdOf(numbers, "latest")) + 1;
    numbers["latest"] = guildId;
    // The founder's seat and the log entry below use this same number, so the record has to stand
    // under it.
    guild["srl"] = guildId;
    guilds.Add(std::move(guild));
    Seat(call.world, call.player.uid, guildId, Office::Commander);
    NoteInGuild(call.world, guildId, "create", call.player.uid, guildId, "");
    Tell(call);
    TellMembers(call.world, guildId, call.packet);
}

// Lets applicants and members go before the guild is removed; otherwise their records would go on
// naming a guild that doesn't exist. It asks for no rights and checks no wars, which is up to the
// caller.
void BreakUp(World& world, std::uint64_t guildId) {
    for (const bool areApplicants : {true, false})
        for (const std::uint64_t uid : Those(world, guildId, areApplicants)) Unseat(world, uid);
    Guilds(world).Remove(guildId);
}
// A commander has to hand over the office first, or dismiss the guild. The log entry carries the
// name of who left.
void Leave(Call& call) {
    const std::uint64_t guildId = OwnGuild(call);
    Require(OfficeOf(call.world, call.player.uid) != Office::Commander, "guild_err_owner_cannot_leave");
    NoteInGuild(call.world, guildId, "leave", call.player.uid, call.player.uid, NationNameOf(call.player));
    Unseat(call.world, call.player.uid);
    Tell(call);
}
// Only a commander who is the last member can dismiss the guild, and not while it has declared a
// war, holds towns or has an opponent in the siege.
void Break(Call& call) {
    const std::uint64_t guildId = OwnGuild(call);
    Require(OfficeOf(call.world, call.player.uid) == Office::Commander, "guild_err_cannot_break_not_owner");
    // Open applications don't count here and don't stand in the way; BreakUp releases them.
    Require(Those(call.world, guildId).size() == 1, "guild_err_cannot_break_not_proper_member");
    Require(!HasDeclaredGuildWar(call.world, guildId), "guildwar_attend");
    Require(!HoldsTowns(call.world, guildId), "guildwar_town");
    Require(Siege::OpponentOf(call.world, guildId) == 0, "gswar_in_league");
    BreakUp(call.world, guildId);
    Tell(call);
}

// ---- Decisions of officers

// One of the best guilds changes between its rank's emblem and its own for free.
void SetEmblem(Call& call) {
    const std::uint64_t guildId = RequireRight(call, GuildPermission::Mark);
    json::object& guild = Guilds(call.world).Change(guildId);
    const int sprite = AskedEmblem(call), rank = WarRankOf(call.world, guildId);
    // Only the emblem of the very rank held now is meant: a guild of rank 2 can choose the bound +
    // 2, while the bound + 1 is refused by PlainEmblem.
    const bool isOfRank = rank != 0 && sprite == ClientConst::GuildRankMarkMin + rank;
    if (!isOfRank) {
        // Has to be read before the emblem is overwritten. A guild with a rank that goes back to
        // its stored emblem doesn't pay for it again.
        const bool isOwn = rank != 0 && sprite == JsonObject(guild).Object("emblem").Get("sprite", 0);
        guild["emblem"] = PlainEmblem(sprite);
        if (!isOwn) Pay(call.player, EnumData::GoodsType::Gold, ClientConst::GuildMarkCost);
    }
    // EmblemOf shows the rank's emblem unless this holds the key of the running season. The choice
    // of one's own emblem thus lasts for this season, and a rank held in the next one shows again.
    guild["own_emblem_season"] = isOfRank ? 0 : WarSeasonOf(call.world).key;
    Tell(call);
}
void SetName(Call& call) {
    const std::uint64_t guildId = RequireRight(call, GuildPermission::ChangeName);
    const std::string name = CheckedName(call);
    Guilds(call.world).Change(guildId)["name"] = name;
    Pay(call.player, EnumData::GoodsType::Gold, ClientConst::GuildNameCost);
    NoteInGuild(call.world, guildId, "changeName", call.player.uid, 0, name);
    Tell(call);
}
void SetJoinConfig(Call& call) {
    const std::uint64_t guildId = RequireRight(call, GuildPermission::JoinCondition);
    SetJoinRules(call, "rank_limit", Guilds(call.world).Change(guildId));
    Tell(call);
}
void SetNotice(Call& call) {
    const std::uint64_t guildId = RequireRight(call, GuildPermission::Motd);
    const std::string notice = call.arguments.Get("motd", "");
    Require(notice.size() <= 4096, "Invalid params");
    Guilds(call.world).Change(guildId)["motd"] = notice;
    Tell(call);
}

// Newcomers who are due are let in first, so those who apply just now stand in this reply.
void GetApplicants(Call& call) {
    const std::uint64_t guildId = RequireRight(call, GuildPermission::AcceptJoin);
    LetPeopleCome(call.world, guildId);
    TellApplicants(call.world, guildId, call.packet);
}
// The checks tell three cases apart: somebody unknown, somebody who meanwhile belongs or applies
// to another guild, and somebody who has no open application here, be it withdrawn or already
// accepted.
void ProcessApplicant(Call& call) {
    const std::uint64_t guildId = RequireRight(call, GuildPermission::AcceptJoin);
    const auto uid = call.arguments.Get("applicant", std::uint64_t{0});
    const json::object* const applicant = Members(call.world).Find(uid);
    Require(applicant, "guild_err_no_such_user");
    const bool isHere = IdOf(*applicant, "guild_id") == guildId;
    Require(isHere || IdOf(*applicant, "guild_id") == 0, "guild_err_already_gone");
    Require(isHere && OfficeOf(call.world, uid) == Office::Applicant, "guild_err_not_apply_waiting");
    // Any answer but "Y" turns the applicant down. Accepting can still fail in Join when the guild
    // is full, and the application then stays open.
    if (call.arguments.Get("accept", "") == "Y")
        Join(call.world, uid, guildId);
    else
        Unseat(call.world, uid);
    Tell(call);
    TellApplicants(call.world, guildId, call.packet);
    TellMembers(call.world, guildId, call.packet);
}

// Applicants aren't found here, as GuildOf gives 0 for them. Players can't name themselves either,
// so nobody is kicked or given an office by their own request.
std::uint64_t AskedMember(const Call& call, std::uint64_t guildId) {
    const auto uid = call.arguments.Get("member_id", std::uint64_t{0});
    Require(uid != 0 && uid != call.player.uid && GuildOf(call.world, uid) == guildId,
            "guild_err_member_not_exists");
    return uid;
}
// The one removed gets the same waiting time as somebody who leaves, since Unseat dates both.
void Kick(Call& call) {
    const std::uint64_t guildId = RequireRight(call, GuildPermission::Ban);
    const std::uint64_t uid = AskedMember(call, guildId);
    NoteInGuild(call.world, guildId, "kick", call.player.uid, uid, NationNameOf(call.world.Of(uid)));
    Unseat(call.world, uid);
    Tell(call);
    TellMembers(call.world, guildId, call.packet);
}
// Reserved to the commander. The office is asked as one character from '1' to '4', which is the
// enum value itself, so applicants and people without a guild can't be made this way.
void ChangeJob(Call& call) {
    const std::uint64_t guildId = OwnGuild(call);
    Require(OfficeOf(call.world, call.player.uid) == Office::Commander, "guild_err_no_permission");
    const std::uint64_t uid = AskedMember(call, guildId);
    const std::string target = call.arguments.Get("target_guild_job", "");
    Require(target.size() == 1 && target[0] >= '1' && target[0] <= '4', "Invalid params");
    const Office job{target[0]};
    // Handing over the command seats the old commander as Admiral first, so there aren't two at a
    // time. For other offices a limit may exist: if it is two and two hold the office, a third is
    // refused. Where the limit has no value, any number may hold it.
    if (job == Office::Commander)
        Seat(call.world, call.player.uid, guildId, Office::Admiral);
    else if (const auto most = GuildPermission::GetMaxJobMemberNum(job))
        Require(CountJob(call.world, guildId, job) < *most, "guild_err_max_job_count");
    Seat(call.world, uid, guildId, job);
    NoteInGuild(call.world, guildId, "changeJob", call.player.uid, uid, target);
    Tell(call);
    TellMembers(call.world, guildId, call.packet);
}
// Lets a member take over from a commander who has been away. MaySucceed decides by the member's
// office, the commander's last login, and whether the guild has advisers or generals.
void Succeed(Call& call) {
    const std::uint64_t guildId = OwnGuild(call);
    const std::uint64_t commander = CommanderOf(call.world, guildId);
    Require(commander != 0 && GuildPermission::MaySucceed(OfficeOf(call.world, call.player.uid),
                                                          LastPlayed(call.world, commander), call.world.Now(),
                                                          CountJob(call.world, guildId, Office::Adviser) > 0,
                                                          CountJob(call.world, guildId, Office::General) > 0),
            "guild_err_no_permission");
    // The old commander stays in the guild as Admiral, and steps down before the new one is
    // seated.
    Seat(call.world, commander, guildId, Office::Admiral);
    Seat(call.world, call.player.uid, guildId, Office::Commander);
    NoteInGuild(call.world, guildId, "changeJob", call.player.uid, call.player.uid,
                LetterOf(Office::Commander));
    Tell(call);
    TellMembers(call.world, guildId, call.packet);
}

// ---- Other requests

void UpdatePlayedTime(Call& call) { NotePlaying(call.world, call.player.uid); }
// Tells the log from the newest entry back, 20 at a time. The client sends the serial of the last
// entry it has, and gets those with smaller serials; 0 starts at the newest.
void GetHistory(Call& call) {
    constexpr int pageLength = 20;
    const std::uint64_t guildId = OwnGuild(call);
    const auto before = call.arguments.Get("lastSrl", std::uint64_t{0});
    // Pointers into the log suffice, as nothing is added to it before the entries of the page are
    // copied.
    std::vector<const json::object*> entries;
    for (const auto& [srl, entry] : call.world.common()["guildHistory"])
        if (IdOf(entry, "guild_id") == guildId && (before == 0 || srl < before)) entries.push_back(&entry);
    json::array page;
    for (auto entry = entries.rbegin(); entry != entries.rend() && page.size() < pageLength; ++entry)
        page.push_back(**entry);
    // Names where the next page starts, or 0 when this is the last. With 45 entries the pages hold
    // 20, 20 and 5, and the third one answers 0. An empty log gives 0 too, without touching
    // back(). It must be read before the page is moved away.
    call.packet["guild_history_log_last"] =
        page.size() < entries.size() ? IdOf(page.back().as_object(), "srl") : 0;
    call.packet["guild_history_log"] = std::move(page);
}

// Pairs each path with its handler. The two requests for members share one, since TellMembers puts
// its list under both names.
const Serves guild({{"/guild/get", GetGuild},
                    {"/guild/get_me", GetMe},
                    {"/guild/get_guild_list", GetGuildList},
                    {"/guild/search", Search},
                    {"/guild/get_guild_members", GetMembers},
                    {"/guild/get_guild_member_details", GetMembers},
                    {"/guild/getGuildSummary", GetSummary},
                    {"/guild/apply", Apply},
                    {"/guild/cancel_apply", CancelApply},
                    {"/guild/create", Create},
                    {"/guild/leave", Leave},
                    {"/guild/break", Break},
                    {"/guild/set_emblem", SetEmblem},
                    {"/guild/set_name", SetName},
                    {"/guild/set_join_config", SetJoinConfig},
                    {"/guild/set_motd", SetNotice},
                    {"/guild/get_applicants", GetApplicants},
                    {"/guild/process_applicant", ProcessApplicant},
                    {"/guild/kick", Kick},
                    {"/guild/change_member_job", ChangeJob},
                    {"/guild/succeed_guild_master", Succeed},
                    {"/guild/update_last_play_time", UpdatePlayedTime},
                    {"/guild/log/get_history_log", GetHistory}});

}  // namespace

// The guild's week begins on Monday in GMT, not in the server's local time.
DateTime BeginOfGuildWeek(const World& world) {
    return Util::BeginOfWeek(Util::GetGMTTime(world.Now()), DayOfWeek::Monday);
}
// Who has no record or no office in it is Independent, so this can be asked about any player.
Office OfficeOf(World& world, std::uint64_t uid) {
    const json::object* const member = Members(world).Find(uid);
    const std::string job = member ? JsonObject(*member).Get("guild_job", "") : "";
    return job.empty() ? Office::Independent : Office{job[0]};
}
// An applicant's record names a guild as well, but applicants don't belong to it: with "guild_id"
// 4 and the office Applicant, the answer is 0.
std::uint64_t GuildOf(World& world, std::uint64_t uid) {
    const json::object* const member = Members(world).Find(uid);
    return !member || OfficeOf(world, uid) == Office::Applicant ? 0 : IdOf(*member, "guild_id");
}
std::uint64_t OwnGuild(Call& call) {
    const std::uint64_t guildId = GuildOf(call.world, call.player.uid);
    Require(guildId != 0, "guild_err_not_in_guild");
    return guildId;
}
// Refuses who has no guild or whose office lacks the right, and returns the guild's number, so
// that a handler can begin with it.
std::uint64_t RequireRight(Call& call, EnumData::GuildPermission permission) {
    const std::uint64_t guildId = OwnGuild(call);
    Require(GuildPermission::GetPermission(OfficeOf(call.world, call.player.uid), permission),
            "guild_err_no_permission");
    return guildId;
}

// Ranks by the points of the season before, taken as a stretch just as long as the present one
// that ends where it starts. Answers 0 for a guild without points or behind the third place.
int WarRankOf(World& world, std::uint64_t guildId) {
    constexpr int ranked = 3;
    const WarSeason now = WarSeasonOf(world);
    const auto pointsOf = [&](std::uint64_t guild) {
        return WarPointsOf(world, guild, now.start - (now.end - now.start), now.start);
    };
    const std::int64_t points = pointsOf(guildId);
    int rank = 1;
    for (const auto& [other, guild] : Guilds(world)) {
        const std::int64_t others = pointsOf(other);
        // Each guild ahead adds 1, and among equals the lower number is ahead. If guilds 2 and 5
        // have 80 points each and guild 3 has 50, they rank first, second and third. The guild
        // itself is met here too and adds nothing.
        rank += others > points || (others == points && other < guildId);
    }
    return points > 0 && rank <= ranked ? rank : 0;
}
// The emblem to be shown: that of the rank, if the guild has one and hasn't chosen its own for
// this season, else the stored one.
int EmblemOf(World& world, std::uint64_t guildId) {
    const json::object& guild = Guilds(world)[guildId];
    const int rank = WarRankOf(world, guildId);
    return rank != 0 && Number(guild, "own_emblem_season") != WarSeasonOf(world).key
               ? ClientConst::GuildRankMarkMin + rank
               : JsonObject(guild).Object("emblem").Get("sprite", 0);
}

// Works on a copy, so the derived values go into the reply and not into the records. "owner" is 0
// without a commander, and "user_count" leaves out applicants.
json::object ToldGuild(World& world, std::uint64_t guildId) {
    json::object guild = Guilds(world)[guildId];
    guild["guildwar_rank"] = WarRankOf(world, guildId);
    guild["guildwar_emblem"] = {{"sprite", EmblemOf(world, guildId)}};
    guild["guildwar_rank_expire"] = DateOf(WarSeasonOf(world).end);
    guild["guild_id"] = guildId;
    guild["owner"] = CommanderOf(world, guildId);
    guild["user_count"] = Those(world, guildId).size();
    return guild;
}

// An estimate by the lord's level and number; heroes don't enter into it. Level 50 and number 100
// give 50 * 50 * 40 + 3 * 10 = 100030.
int CombatPowerOf(Holder& player) {
    const int level = LordLevel(player);
    return level * level * 40 + static_cast<int>(player.uid % 97) * 10;
}

// Tells a player whether or not there is a member record. It fills up a copy, so the defaults and
// the computed figures aren't stored.
json::object ToldMember(World& world, std::uint64_t uid) {
    const json::object* const record = Members(world).Find(uid);
    json::object member = record ? *record : json::object();
    const auto orElse = [&](const char* key, const auto& none) {
        if (!member.contains(key)) member[key] = none;
    };
    Holder& player = world.Of(uid);
    const int level = LordLevel(player);
    member["user_id"] = uid;
    member["name"] = NationNameOf(world.Of(uid));
    member["exp"] = NumberOf(player.user(), "exp");
    member["rank"] = level;
    member["combat_power"] = {{"point", CombatPowerOf(player)}};
    if (record) member["last_played"] = DateOf(LastPlayed(world, uid));
    // "leave_date" can only have come from the record, so there is one to read here.
    if (member.contains("leave_date")) member["free_date"] = DateOf(FreeFrom(world, *record));
    orElse("guild_id", 0);
    orElse("guild_job", LetterOf(Office::Independent));
    for (const char* const figure : {"guild_point", "total_contribution", "total_activity_point"})
        orElse(figure, 0);
    for (const char* const date : {"reg_date", "join_date"}) orElse(date, DateOf(world.Now()));
    if (!member.contains("computer")) return member;
    // The computer's members do their part of the week day by day.
    const DateTime monday = BeginOfGuildWeek(world);
    // Monday counts as the first day, hence the + 1.
    const int days = (Util::GetGMTTime(world.Now()) - monday).days() + 1;
    for (const auto& [figure, daily] :
         {std::pair("weekly_contribution", 90), {"weekly_activity_point", 300}, {"weekly_raid_rage", 40}}) {
        // The number decides how diligent a person is, from 0 to 6 sixths of the daily figure.
        // Number 10 contributes 3 * 90 / 6 = 45 a day: 135 by Wednesday, and 315 for the whole
        // week before. These figures replace stored ones in the reply.
        const int each = static_cast<int>(uid % 7) * daily / 6;
        member[figure] = each * days;
        member[std::string(figure) + "_mow"] = monday.ToString("yyyyMMdd");
        member[std::string("before_") + figure] = each * 7;
        member[std::string("before_") + figure + "_mow"] =
            (monday - TimeSpan::FromDays(7)).ToString("yyyyMMdd");
    }
    return member;
}

void TellMembers(World& world, std::uint64_t guildId, json::object& packet) {
    json::array members;
    for (const std::uint64_t uid : Those(world, guildId)) members.push_back(ToldMember(world, uid));
    // The same list goes out under both names; it is copied here first, because the next line
    // moves it away.
    packet["guild_members_details"] = members;
    packet["guild_members"] = std::move(members);
}

// Counts as a sign of life, noted first so that "me" already tells it. A member gets "guild", an
// applicant the guild asked under "guilds", and others only "me".
void TellOwnGuild(World& world, const Holder& player, json::object& packet) {
    NotePlaying(world, player.uid);
    SettleMissedWars(world);
    packet["me"] = ToldMember(world, player.uid);
    // Taken from the record and not by GuildOf, as it has to find the guild of an applicant too.
    const std::uint64_t guildId = IdOf(packet["me"].as_object(), "guild_id");
    if (guildId == 0) return;
    if (GuildOf(world, player.uid) == 0) {  // the player has only asked to join
        packet["guilds"] = json::array{ToldGuild(world, guildId)};
    } else {
        // The siege is settled before the guild is told, so that the reply doesn't show a state
        // from before.
        Siege::SettleWars(world, guildId);
        packet["guild"] = ToldGuild(world, guildId);
    }
}

// Returns the entry itself, so that a caller can still change it; SettleGuilds dates the founding
// back that way. `who` is 0 where nobody in particular has done it, as with a new level.
json::object& NoteInGuild(World& world, std::uint64_t guildId, std::string_view how, std::uint64_t who,
                          std::uint64_t what, std::string_view param) {
    return world.common()["guildHistory"].Add({{"guild_id", guildId},
                                               {"user_id", who},
                                               {"type", "manage"},
                                               {"who", who},
                                               {"what", what},
                                               {"how", how},
                                               {"param", param},
                                               {"reg_date", DateOf(world.Now())}});
}

void GiveGuildExp(World& world, std::uint64_t guildId, int exp) {
    json::object& guild = Guilds(world).Change(guildId);
    const auto before = Number(guild, "exp");
    guild["exp"] = before + exp;
    const int level = LevelUtil::GetGuildLevel(before + exp);
    // One entry is written even if several levels are gained at once: from level 3 to 5, only 5 is
    // noted.
    if (level > LevelUtil::GetGuildLevel(before))
        NoteInGuild(world, guildId, "levelup", 0, 0, std::to_string(level));
}

// Points go to the balance that can be spent as well as to the total and the week's contribution.
// Activity counts for the member and the guild alike, so the player must be in a guild: the last
// line looks it up by the member's record.
void GiveMerit(World& world, std::uint64_t uid, int points, int activity) {
    json::object& member = Members(world).Change(uid);
    Increase(member, "guild_point", points);
    Increase(member, "total_contribution", points);
    Increase(member, "total_activity_point", activity);
    IncreaseWeekly(world, member, "contribution", points);
    IncreaseWeekly(world, member, "activity_point", activity);
    Increase(Guilds(world).Change(IdOf(member, "guild_id")), "activity_point", activity);
}
// Keeps a figure of the day beside that of the week. The day's figure is set back only when rage
// is added on a new day, so until then it is that of "rage_added_date".
void NoteRaidRage(World& world, std::uint64_t uid, int rage) {
    json::object& member = Members(world).Change(uid);
    const bool isToday =
        JsonObject(member).Get("rage_added_date", DateTime::MinValue).date() == world.Now().date();
    if (!isToday) member["daily_raid_rage"] = 0;
    member["rage_added_date"] = DateOf(world.Now());
    Increase(member, "daily_raid_rage", rage);
    IncreaseWeekly(world, member, "raid_rage", rage);
}

// Fills a world that has no guild yet, and does nothing once there is one or while the tables of
// guilds or units are empty.
void SettleGuilds(World& world) {
    if (Guilds(world).size() > 0 || Rows<Guild>().empty() || Rows<Unit>().empty()) return;
    constexpr struct {
        const char *name, *accepts, *motd, *recruitMsg;
        int mark, rankLimit, exp, members, level;
    } settled[] = {
        {"새벽별", "a", "오늘도 함께 갑시다.", "누구나 반갑습니다. 천천히 함께 커 가요.", 1, 0, 1800, 9, 20},
        {"은빛강", "a", "공방전 방어덱을 확인해 주세요.", "매일 접속하는 분을 기다립니다.", 4, 30, 9000, 14,
         45},
        {"푸른솔", "r", "이번 주 임무는 보물상자입니다.", "가입 인사는 꼭 남겨 주세요.", 7, 20, 4200, 11, 35},
        {"바람매", "r", "연합전 준비 중입니다.", "전투를 좋아하는 군주를 찾습니다.", 10, 60, 70000, 16, 80},
        {"검은바위", "n", "조용히 즐기는 곳입니다.", "지금은 사람을 받지 않습니다.", 13, 80, 33000, 8, 85},
        {"해오름", "r", "수여는 매주 월요일에 합니다.", "오래 함께할 분이면 좋겠습니다.", 16, 50, 66000, 17,
         70}};
    for (const auto& guild : settled) {
        ServerRecords& guilds = Guilds(world);
        const std::uint64_t guildId =
            guilds.KeyOf(guilds.Add({{"name", guild.name},
                                     {"accept_type", guild.accepts},
                                     {"motd", guild.motd},
                                     {"recruit_msg", guild.recruitMsg},
                                     {"emblem", {{"atlas", ""}, {"sprite", guild.mark}}},
                                     {"rank_limit", guild.rankLimit},
                                     {"exp", guild.exp},
                                     {"activity_point", guild.exp * 3},
                                     {"autoapply_siegewar", 1},
                                     {"reg_date", DateOf(world.Now() - TimeSpan::FromDays(200))}}));
        for (int i = 0; i < guild.members; ++i) {
            // Levels fall by two from one member to the next, starting 12 above the guild's: at 45
            // the commander gets 57 and the next 55. They stay between 15 and 99.
            const std::uint64_t uid = SettlePerson(world, std::clamp(guild.level + 12 - 2 * i, 15, 99));
            // Gives one Commander, two Advisers and two Generals; the rest become Admirals. Seat
            // is used directly, so neither room is checked nor an entry for joining written.
            const Office job = i == 0   ? Office::Commander
                               : i <= 2 ? Office::Adviser
                               : i <= 4 ? Office::General
                                        : Office::Admiral;
            Seat(world, uid, guildId, job);
            json::object& member = Members(world).Change(uid);
            // Has to follow Seat, which dates the joining to the present. Even the last of 17
            // members joined 180 - 144 = 36 days ago, and the first one 180, after the founding
            // 200 days back.
            member["join_date"] = DateOf(world.Now() - TimeSpan::FromDays(180 - 9 * i));
            member["guild_point"] = static_cast<int>(uid * 131 % 4000);
            member["total_contribution"] = static_cast<int>(uid * 271 % 9000);
            member["total_activity_point"] = static_cast<int>(uid * 733 % 30000);
        }
        NoteInGuild(world, guildId, "create", CommanderOf(world, guildId), guildId, "")["reg_date"] =
            Guilds(world)[guildId].at("reg_date");
    }
    // Runs after all guilds have their people, because the board is settled with the list of
    // members.
    for (const auto& [guildId, guild] : Guilds(world)) {
        for (const GuildPresent& present : Rows<GuildPresent>())
            StoreInGuild(world, guildId, EnumData::GoodsType::None, present.item, 40);
        StoreInGuild(world, guildId, EnumData::GoodsType::GuildPoint, 0, 500);
        StoreInGuild(world, guildId, EnumData::GoodsType::GuildMoney, 0, 20000);
        SettleBoard(world, guildId, Those(world, guildId));
    }
    // The third guild has lost sight of its commander, and some players ask to join the last guild.
    const std::uint64_t absent = CommanderOf(world, std::next(Guilds(world).begin(), 2)->first);
    Members(world).Change(absent)["last_played"] = DateOf(world.Now() - TimeSpan::FromDays(40));
    // The last guild asks for approval and level 50, which all four of these reach.
    for (const int level : {52, 61, 77, 58})
        Seat(world, SettlePerson(world, level), std::prev(Guilds(world).end())->first, Office::Applicant);
    SettleTowns(world);
}

// Puts the lord at the head of the last guild in the commander's place. Once a player leads it,
// another call changes nothing.
void LeadGuild(World& world, const Holder& lord) {
    if (Guilds(world).size() == 0) return;
    const std::uint64_t guildId = std::prev(Guilds(world).end())->first;
    const std::uint64_t commander = CommanderOf(world, guildId);
    if (commander == 0 || !IsComputer(Members(world)[commander])) return;
    Seat(world, commander, guildId, Office::Admiral);
    Seat(world, lord.uid, guildId, Office::Commander);
    // Without this, LetPeopleCome would count from the founding, 200 days back for a settled
    // guild, and fill it up to two thirds at the first look.
    Guilds(world).Change(guildId)["newcomer_date"] = DateOf(world.Now());
    json::object& member = Members(world).Change(lord.uid);
    // Replaces the present date that Seat has just written.
    member["join_date"] = DateOf(world.Now() - TimeSpan::FromDays(190));
    member["guild_point"] = 5000;
    member["total_contribution"] = 12000;
    member["total_activity_point"] = 25000;
}

// Takes a player out whatever the office, where Leave would refuse a commander. If a commander
// goes, another member takes over, or the guild is dismissed when no member is left.
void LeaveGuildForGood(World& world, std::uint64_t uid) {
    if (!Members(world).Find(uid)) return;
    // Guild and office have to be read before Unseat, which clears both.
    const std::uint64_t guildId = GuildOf(world, uid);
    const bool isCommander = OfficeOf(world, uid) == Office::Commander;
    Unseat(world, uid);
    if (!isCommander) return;
    const std::vector<std::uint64_t> others = Those(world, guildId);
    if (others.empty()) return BreakUp(world, guildId);
    // Pairs compare by their first part, and false comes before true: a player goes before the
    // computer's people whatever the office, so a player who is Admiral precedes a computer's
    // Adviser. Among the same kind, the smallest office value wins.
    const auto successor = std::ranges::min_element(others, {}, [&](std::uint64_t other) {
        return std::pair(IsComputer(Members(world)[other]), OfficeOf(world, other));
    });
    Seat(world, *successor, guildId, Office::Commander);
}
