#include "server/people/accounts.h"

#include "core/account_rules.h"
#include "core/looks/filter_manager.h"
#include "data/kinds.h"
#include "data/tables/units.h"
#include "engine/files/crypto.h"
#include "server/commerce/attendance.h"
#include "server/contests/history.h"
#include "server/goods.h"
#include "server/guild/guild.h"
#include "server/land/missions.h"
#include "server/people/beginnings.h"
#include "server/people/mail.h"

// The computer's people have no "auth_id", so that nobody can log in as one of them.
Holder* FindAccount(World& world, std::string_view authId) {
    if (authId.empty()) return nullptr;
    for (auto& [uid, holder] : world.holders()) {
        const json::object* const auth = holder["auth"].Find(0);
        if (auth && JsonObject(*auth).Get("auth_id", "") == authId) return &holder;
    }
    return nullptr;
}

// Every lord of long standing has named the nation; the names must differ.
static std::string NameOfLord(World& world) {
    const std::string first = "새벽벌";
    std::string name = first;
    for (int number = 2; FindByName(world, name); ++number) name = first + std::to_string(number);
    return name;
}

Holder& MakeAccount(World& world, const std::string& authId, const json::object& newcomer,
                    std::string_view beginning, int stored) {
    SettleNations(world);
    Holder& player = world.Of(world.NextPlayer());
    player.Take(newcomer);
    SettleGuilds(world);
    BeginAttendance(world, player);
    if (beginning == "lord") {
        SkipTodaysGifts(world, player);
        BeginWith(player, {.ownsEverything = true, .stored = stored});
        for (const auto& [id, instance] : player["instances"])  // all are open from today on
            player["instances"].Change(id)["open_date"] = DateOf(world.Now());
        LeadGuild(world, player);
    }
    for (const auto& [srl, unit] : player["units"]) NoteInLineages(player, Number(unit, "unit_id"));
    // The owner of a town is 0 for nobody, or the uid of the player.
    for (const auto& [townId, town] : player["towns"])
        if (NumberOf(town, "owner") != 0) player["towns"].Change(townId)["owner"] = player.uid;
    OpenMissions(world, player);
    SettleMail(world, player, beginning == "lord");
    json::object& auth = player["auth"].ChangeOrAdd(0);
    auth["auth_id"] = authId;
    auth["user_id"] = std::to_string(player.uid);
    auth["nation_name"] = beginning == "lord" ? NameOfLord(world) : "";
    auth["minor_agreed"] = 1;
    auth["reg_date"] = DateOf(world.Now());
    if (beginning == "lord") SettleHistory(world, player);
    return player;
}

// When the player has closed the account. Older worlds noted "closed", which stayed when the player came
// back, so nobody may be dropped by it.
static constexpr const char* closedAt = "closed_at";

void SettleClosedAccounts(World& world, std::string_view authId) {
    for (auto& [uid, holder] : world.holders()) {
        const json::object* const auth = holder["auth"].Find(0);
        if (!auth || !auth->contains(closedAt)) continue;
        const JsonObject account(*auth);
        const bool isForGood = IsClosedForGood(account.Get(closedAt, DateTime()), world.Now());
        if (!isForGood && account.Get("auth_id", "") != authId) continue;
        json::object& changed = holder["auth"].Change(0);
        changed.erase(closedAt);
        if (!isForGood) continue;
        changed.erase("auth_id");  // the name stays taken
        LeaveGuildForGood(world, uid);
        holder.RemoveAllBut("auth");
    }
}

static bool HasFought(Holder& player) {
    const json::object* const battle = player["_battle"].Find(1);
    return battle && NumberOf(*battle, "battleSrl") != 0;
}
void RequireRoomForNewcomer(World& world) {
    constexpr int mostOfADay = 200;
    const auto isOfToday = [yesterday = world.Now() - TimeSpan::FromDays(1)](auto& each) {
        const json::object* const auth = each.second["auth"].Find(0);
        return auth && JsonObject(*auth).Get("reg_date", DateTime::MinValue) > yesterday &&
               HasFought(each.second);
    };
    Require(std::ranges::count_if(world.holders(), isOfToday) < mostOfADay, "Fail to join");
}
void DropIdleNewcomers(World& world, const Holder& latest) {
    constexpr std::size_t most = 50;
    std::set<std::uint64_t> besieged;  // whoever fights against them reports the victory later
    for (auto& [uid, holder] : world.holders())
        if (const json::object* const battle = holder["_battle"].Find(1);
            battle && NumberOf(*battle, "openSrl") != 0)
            besieged.insert(IdOf(*battle, "opponent"));
    std::vector<std::pair<DateTime, std::uint64_t>> idle;
    for (auto& [uid, holder] : world.holders()) {
        const json::object* const auth = holder["auth"].Find(0);
        if (uid != latest.uid && auth && auth->contains("auth_id") && !HasFought(holder) &&
            !besieged.contains(uid)) {
            const auto seen = world.lastSeen.find(uid);
            idle.emplace_back(seen == world.lastSeen.end() ? DateTime::MinValue : seen->second, uid);
        }
    }
    std::ranges::sort(idle);
    for (; idle.size() > most; idle.erase(idle.begin())) {
        LeaveGuildForGood(world, idle.front().second);
        world.Drop(idle.front().second);
    }
}

void SettleDates(Holder& player) {
    // The oldest accounts have no date at all.
    const std::string registered = JsonObject(player["auth"][0]).Get("reg_date", "2025-03-01 00:00:00");
    for (const char* const date :
         {"reg_date", "protect_limit_time"})  // nobody is protected from the beginning
        if (!player.user().contains(date)) player.ChangeUser()[date] = registered;
}

void OpenFeatures(Holder& player) {
    constexpr int raidsAreOpen = 3068;
    for (const int flag : {Ids::chatIsOpen, Ids::guildsAreOpen, raidsAreOpen})
        if (!player["saveFlags"].Find(static_cast<std::uint64_t>(flag)))
            player["saveFlags"].ChangeOrAdd(static_cast<std::uint64_t>(flag))["save_value"] = 1;
}

void ReturnTickets(Holder& player) {
    for (const UnitTreeNode& node : Rows<UnitTreeNode>())
        if (node.ticketID > 0 && !player["units"].First("unit_id", node.getId) &&
            CountItems(player, node.ticketID) == 0)
            GiveItems(player, node.ticketID, 1);
}

Holder* FindByName(World& world, const std::string& nationName) {
    for (auto& [uid, holder] : world.holders())
        if (uid != 0 && !nationName.empty() && NationNameOf(holder) == nationName) return &holder;
    return nullptr;
}
json::object TimeOf(const World& world) {
    const DateTime now = world.Now();
    return {{"now", now.ToString("yyyy-MM-dd HH:mm:ss.fff")},
            {"serverLocalTime", now.ToLocalTime().ToString("yyyyMMddHHmmss")}};
}

namespace {

// Keeps the latest damaged battles that players send to the developers.
void TakeFile(Call& call) {
    constexpr int most = 20;
    const auto content = engine::FromBase64(call.arguments.Get("fileContent", ""));
    json::object& sent = call.world.common()["_sentFiles"].ChangeOrAdd(1);
    const int number = Number(sent, "latest") % most + 1;
    sent["latest"] = number;
    Require(content && call.world.KeepBeside("sent_" + std::to_string(number) + ".zip", *content),
            "not kept");
}

// Clients send a heartbeat each minute, by which others see that the player is there.
void HearBeats(Call&) {}

void ChangeNationName(Call& call) {
    const std::string name = call.arguments.Get("aftNationName", "");
    Require(Util::IsPossibleName(name), "Invalid UserID");
    for (auto& [uid, holder] : call.world.holders()) {
        const json::object* const auth = holder["auth"].Find(0);
        if (auth && JsonObject(*auth).Get("nation_name", "") == name)
            throw Refusal("", {{"alreadyExist", true}});
    }
    json::object& auth = call.player["auth"].Change(0);
    if (!JsonObject(auth).Get("nation_name", "").empty()) {  // the first name is free
        constexpr int price = 1000;
        Pay(call.player, EnumData::GoodsType::Gold, price);
        call.reply["cost"] = price;
    }
    auth["nation_name"] = name;
    call.player.ChangeUser();  // the client reads the name together with the user
    call.reply["nationName"] = name;
}

// Sends the data that players can see of another player.
void GetUserInfo(Call& call) {
    const auto uid = call.arguments.Get("uid", std::uint64_t{0});
    Holder* const other = uid == 0 ? nullptr : call.world.Find(uid);
    call.reply["userID"] = uid;
    call.reply["invalidID"] = other == nullptr;
    if (!other) return;
    json::object user{{"user_id", uid}}, auth;
    for (const char* const shown :
         {"exp", "vip_point", "king_unit", "face_unit_id", "skinitem_id", "represent_group", "follow_cnt"})
        if (const json::value* const value = other->user().if_contains(shown)) user[shown] = *value;
    if (const json::object* const account = (*other)["auth"].Find(0))
        for (const char* const shown : {"nation_name", "country_code"})
            if (const json::value* const value = account->if_contains(shown)) auth[shown] = *value;
    call.reply["user"] = std::move(user);
    call.reply["auth"] = std::move(auth);
}

// Tells all records anew, whatever the client has made of them since.
void GetUserData(Call& call) { call.myData = call.player.All(); }

// Notes only when the player has closed the account: SettleClosedAccounts drops it later.
void Unregister(Call& call) { call.player["auth"].Change(0)[closedAt] = DateOf(call.world.Now()); }

const Serves accounts({{"/user/changeNationName", ChangeNationName},
                       {"/user/getUserInfo", GetUserInfo},
                       {"/user/getUserData", GetUserData},
                       {"/user/heartBeats", HearBeats},
                       {"/user/unregist", Unregister},
                       {"/log/clientFile", TakeFile}});

}  // namespace
