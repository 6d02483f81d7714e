/*
 * Keeps guild data in step with the server's JSON. GuildDataSet holds the player's own guild in
 * mine and others by id; AddGuildInfo updates either, while MyGuildData::Read takes the wider
 * packets about the player's guild. Member records are shared objects that are updated in place,
 * so details survive a new list and the player's own record can stand in several. The code reads a
 * guild before its members, and members before whatever is looked up among them, and raises the
 * events once the data concerned are in place.
 */
#include "guild/guild_data.h"

#include "core/client_const.h"
#include "core/restart.h"
#include "data/level_util.h"
#include "guild/guild_permission.h"
#include "guild/missions/guild_missions.h"
#include "guild/siege/guild_siege_war.h"
#include "guild/siege/guild_siege_war_manager.h"
#include "net/server_time.h"

using EnumData::GuildAcceptType;
using Office = GuildMember::Job;

// ---- GuildInfo

void GuildInfo::Read(const JsonObject& json) {
    json.Read("guild_id", guildId);
    json.Read("owner", owner);
    json.Read("name", name);
    json.Read("exp", exp);
    json.Read("activity_point", activityPoint);
    // Derived here from the exp just read, so the two can't disagree.
    level = LevelUtil::GetGuildLevel(exp);
    json.Read("motd", motd);
    json.Read("recruit_msg", recruitMsg);
    const std::string accepts = json.Get("accept_type", "n");
    // The position of the first letter in "arn" is the enumeration's value: "a" gives 0, "r" 1 and
    // "n" 2, and a missing entry counts as "n". An unknown letter gives npos, which is above 2 and
    // throws. Empty text needs its own check, since find reports an empty string at position 0.
    const std::size_t type = std::string_view("arn").find(accepts.substr(0, 1));
    if (accepts.empty() || type > 2) throw JsonError(accepts + " accept type is not implemented.");
    acceptType = GuildAcceptType{static_cast<int>(type)};
    // Keeps the former mark unless the emblem is an object; an object without "sprite" sets it to
    // 0.
    const auto readMark = [&](const char* key, int& mark) {
        if (const json::value emblem = json.Nested(key); emblem.is_object())
            mark = JsonObject(emblem).Get("sprite", 0);
    };
    readMark("emblem", oriMarkTextureIndex);
    json.Read("rank_limit", rankLimit);
    json.Read("user_count", userNum);
    autoApplySiegeWar = json.Get("autoapply_siegewar", 0) != 0;
    regDate = json.Get("reg_date", DateTime::Now());
    json.Read("guildwar_rank", m_guildwarRank);
    readMark("guildwar_emblem", m_guildwarMark);
    json.Read("guildwar_rank_expire", guildwarRankExpire);
    json.Read("guildwar_adjacent_season_key", guildwar_adjacent_season_key);
    json.Read("guildwar_adjacent_season_detail_key", guildwar_adjacent_season_detail_key);
    json.Read("guildwar_adjacent_battleworld_id", guildwar_adjacent_battleworld_id);
    json.Read("guildwar_adjacent_town_id", guildwar_adjacent_town_id);
}

// The war emblem still counts at the very moment of guildwarRankExpire and gives way just after
// it, as guildwarRank does.
int GuildInfo::markTextureIndex() const {
    return ServerTime::Now() > guildwarRankExpire ? oriMarkTextureIndex : m_guildwarMark;
}
int GuildInfo::guildwarRank() const { return ServerTime::Now() > guildwarRankExpire ? 0 : m_guildwarRank; }

// ---- GuildMembers

namespace {

std::uint64_t UserOf(const json::value& json) {
    const JsonObject record(json);
    if (!record.Find("user_id")) throw JsonError("a guild member without user_id");
    return record.Get("user_id", std::uint64_t{0});
}

// The record of a player as a member; the player's own is the same object in all lists.
GuildMembers::Pointer RecordOf(std::uint64_t uid) {
    const auto& me = MyGuildData::instance().myInfo;
    return me && me->uid == uid ? me : std::make_shared<GuildMember>();
}

}  // namespace

// The list keeps ownership; the pointer is good only while some list or holder still has the
// record.
GuildMember* GuildMembers::operator[](std::uint64_t uid) const {
    const auto found = std::ranges::find(m_all, uid, &GuildMember::uid);
    return found == m_all.end() ? nullptr : found->get();
}

// Builds the new list apart and swaps it in at the end, so an entry without an id throws before
// m_all changes. Each newcomer goes to the front: A, B, C told becomes C, B, A. A player told
// twice keeps one place, and the second entry is read into the same record. Whoever isn't told
// drops out.
void GuildMembers::Take(const json::array& told, void (GuildMember::*read)(const JsonObject&)) {
    std::vector<Pointer> all;
    for (const json::value& json : told) {
        if (json.is_null()) continue;
        const std::uint64_t uid = UserOf(json);
        auto known = std::ranges::find(all, uid, &GuildMember::uid);
        if (known == all.end()) {
            // A record from the former list is used again, which keeps details that this list
            // doesn't repeat.
            const auto before = std::ranges::find(m_all, uid, &GuildMember::uid);
            known = all.insert(all.begin(), before == m_all.end() ? RecordOf(uid) : *before);
        }
        (**known.*read)(json);
    }
    m_all = std::move(all);
}

// The event comes after the details, so its listeners see both.
void GuildMembers::Read(const json::array& members, const json::array& details) {
    Take(members, &GuildMember::Read);
    ReadDetails(details);
    deserializeCallback.Raise();
}
void GuildMembers::ReadApplicants(const json::array& applicants, const json::array& details) {
    Take(applicants, &GuildMember::ReadApplicant);
    std::ranges::reverse(m_all);  // applicants stay in the server's order
    ReadDetails(details);
    deserializeCallback.Raise();
}
void GuildMembers::ReadDetails(const json::array& details) {
    // Details of players who aren't in the list are skipped, but an entry without user_id throws.
    for (const json::value& detail : details)
        if (GuildMember* const member = (*this)[UserOf(detail)]) member->ReadDetail(detail);
}
void GuildMembers::ReadCompetitionInfos(const json::array& infos) {
    for (const json::value& info : infos)
        if (GuildMember* const member = (*this)[UserOf(info)]) {
            // Made with the first info about the member; later infos are read into the same
            // object.
            if (!member->competitionUserInfo)
                member->competitionUserInfo = GuildMember::CompetitionUserInfo();
            member->competitionUserInfo->Read(info);
        }
    deserializeCompetitionInfoCallback.Raise();
}

// A known member keeps the same place in the list and a new one goes to the end, unlike in Take.
// Whoever holds the replaced pointer keeps the old record.
void GuildMembers::Regist(Pointer member) {
    const auto known = std::ranges::find(m_all, member->uid, &GuildMember::uid);
    if (known == m_all.end()) {
        m_all.push_back(std::move(member));
    } else {
        *known = std::move(member);
    }
}

int GuildMembers::CountJob(Office job) const {
    return static_cast<int>(std::ranges::count(m_all, job, &GuildMember::guildJob));
}
bool GuildMembers::needDetailInfo() const {
    return std::ranges::any_of(m_all, [](const Pointer& member) { return member->name.empty(); });
}

// ---- GuildData

GuildData::GuildData() : m_siegeWar(std::make_unique<GuildSiegeWar>(*this)) {}
// Defined here because the header only declares GuildSiegeWar, and unique_ptr needs the complete
// type to delete it.
GuildData::~GuildData() = default;
void GuildData::ClearSiegeWar() {
    m_npcs.Clear();
    m_siegeWar->Clear();
}

void GuildData::ReadMembers(const JsonObject& json) {
    // Without this key the members stay as they are; an empty array would remove them all.
    if (json.Find("guild_members"))
        members.Read(json.Array("guild_members"), json.Array("guild_members_details"));
    for (const json::value& told : json.Array("donations")) {
        GuildDonation donation;
        donation.Read(told);
        // A donation told again replaces the one with its srl, so repeated packets don't double
        // it.
        const auto known = std::ranges::find(donations, donation.srl, &GuildDonation::srl);
        if (known == donations.end()) {
            donations.push_back(std::move(donation));
        } else {
            *known = std::move(donation);
        }
    }
    if (const JsonObject donated = json.Object("donation_user"); donated.Find("donations"))
        if (GuildMember* const member = members[donated.Get("user_id", std::uint64_t{0})])
            member->ReadDonations(donated.Array("donations"));
    if (json.Find("guild_members_competition_infos"))
        members.ReadCompetitionInfos(json.Array("guild_members_competition_infos"));
}

// A computer's soldier is made at the first request and kept in m_npcs, so later calls return the
// same record, with whatever was added to it meanwhile.
GuildMember* GuildData::GetMember(std::uint64_t uid) {
    if (!GuildMember::IsNpcId(uid)) return members[uid];
    if (!m_npcs[uid]) m_npcs.Regist(std::make_shared<GuildMember>(GuildMember::Npc(uid, info.guildId)));
    return m_npcs[uid];
}

std::vector<GuildMembers::Pointer> GuildData::GetHasDefenceDeckMembers() const {
    std::vector<GuildMembers::Pointer> ready;
    // Only soldiers already asked for through GetMember are in m_npcs, so one who was never
    // requested isn't found here.
    for (const GuildMembers* const group : {&members, &m_npcs})
        std::ranges::copy_if(*group, std::back_inserter(ready), [](const GuildMembers::Pointer& member) {
            return member->siegeWarDefenceDecks &&  // lent heroes stand in one more
                   member->siegeWarDefenceDecks->Count() >= ClientConst::GuildSiegeWarDefaultDefenceDeckNum;
        });
    return ready;
}

// ---- MyGuildData

MyGuildData& MyGuildData::instance() { return *GuildDataSet::instance().mine; }

void MyGuildData::ReadGuild(const JsonObject& json) {
    const bool isAnother = json.Get("guild_id", info.guildId) != info.guildId;
    // Works on a copy, so a JsonError leaves the guild untouched. Another guild starts from an
    // empty GuildInfo, or fields absent from the packet would keep the old guild's values. A
    // packet without guild_id counts as the same guild.
    GuildInfo read = isAnother ? GuildInfo() : info;
    read.Read(json);
    if (isAnother) {  // the old guild's data are dropped
        members.Clear();
        donations.clear();
        applicants.Clear();
        storage.Clear();
        storeHistories.clear();
        presentHistories.Clear();
        storageHistories.Clear();
        histories.Clear();
        supportLogs.clear();
        ClearSiegeWar();
        // Only leaving another guild clears these: what a player without a guild did while waiting for an
        // answer still counts in the new one.
        if (info.guildId != 0) {
            GuildMissions::Clear();
            SiegeWar().Clear();
        }
    }
    info = std::move(read);
}

// Updates the existing record in place, so every list that shares it sees the change. The guild
// ids must match before it joins members; Read therefore takes in "guild" first, which also has
// emptied the old guild's list.
void MyGuildData::ReadMe(const JsonObject& json) {
    auto me = myInfo ? myInfo : std::make_shared<GuildMember>();
    const std::uint64_t formerGuild = me->guildId;
    me->Read(json);
    if (me->guildId != formerGuild) me->ForgetSieges();
    myInfo = std::move(me);
    if (myInfo->isGuildMember() && myInfo->guildId == info.guildId) members.Regist(myInfo);
    deserializeMeCallback.Raise();
}

void MyGuildData::Read(const JsonObject& packet) {
    if (packet.Find("guild")) ReadGuild(packet.Object("guild"));
    // Raised for each packet, even one without "guild", and before "me" is read: listeners that
    // need the new myInfo must use deserializeMeCallback.
    deserializeCallback.Raise();
    if (packet.Find("me")) ReadMe(packet.Object("me"));
    if (packet.Find("store_history")) {
        std::map<int, int> bought;
        // Purchases of one shop id are added up: amounts 2 and 3 give 5. The sums replace the
        // former map, so the packet has to tell the whole history.
        for (const json::value& purchase : packet.Array("store_history"))
            bought[JsonObject(purchase).Get("guild_shop_id", 0)] += JsonObject(purchase).Get("amount", 0);
        storeHistories = std::move(bought);
        deserializeStoreHistories.Raise();
    }
    GuildMissions::Read(packet);
    if (packet.Find("guild_storage")) storage.Read(packet.Array("guild_storage"));
    if (packet.Find("present_histories")) storage.ReadPresentHistories(packet.Array("present_histories"));
    if (packet.Find("present_log"))
        presentHistories.Read(packet.Array("present_log"), packet.Get("present_log_last", 0));
    if (packet.Find("storage_log"))
        storageHistories.Read(packet.Array("storage_log"), packet.Get("storage_log_last", 0));
    if (packet.Find("guild_history_log"))
        histories.Read(packet.Array("guild_history_log"), packet.Get("guild_history_log_last", 0));
    for (const json::value& told : packet.Array("guild_support_log")) {
        GuildSupportLog log;
        log.Read(told);
        // Unlike a donation, a log that is already known is skipped and the first copy stays.
        if (std::ranges::find(supportLogs, log.srl, &GuildSupportLog::srl) == supportLogs.end())
            supportLogs.push_back(std::move(log));
    }
}

// False as well while the owner isn't in the member list, since the decision needs the owner's
// last play.
bool MyGuildData::canSucceedToMaster() const {
    const GuildMember* const owner = members[info.owner];
    if (!myInfo || !myInfo->isGuildMember() || !owner) return false;
    return GuildPermission::MaySucceed(myInfo->guildJob, owner->lastPlayedDate, ServerTime::Now(),
                                       members.CountJob(Office::Adviser) > 0,
                                       members.CountJob(Office::General) > 0);
}

// ---- GuildDataSet

std::shared_ptr<GuildData> GuildDataSet::operator[](std::uint64_t guildId) const {
    // Id 0 means no guild. Without this check it would find mine for a player who has none, as an
    // empty GuildInfo has id 0 too.
    if (guildId == 0) return nullptr;
    if (guildId == mine->info.guildId) return mine;
    const auto found = m_others.find(guildId);
    return found == m_others.end() ? nullptr : found->second;
}

std::shared_ptr<GuildData> GuildDataSet::AddGuildInfo(const JsonObject& json) {
    const std::uint64_t id = json.Get("guild_id", std::uint64_t{0});
    if (id == 0) return nullptr;
    std::shared_ptr<GuildData> guild = (*this)[id];
    if (!guild) {
        guild = std::make_shared<GuildData>();
        // Read before it is stored, so a JsonError leaves no half-filled guild in m_others.
        guild->info.Read(json);
        m_others.emplace(id, guild);
    } else {
        guild->info.Read(json);
    }
    guild->ReadMembers(json);
    guild->deserializeCallback.Raise();
    return guild;
}

// The next player on this device begins without a guild.
static const bool clearsWithARestart = Steps<RestartStep>::Fill(RestartStep::clearGuildData, [] {
    GuildMissions::Clear();
    GuildDataSet::DestroyInstance();
});
