/*
 * Keeps the player's progress in missions and achievements and pays out their rewards.
 * OpenMissions creates the records that level, country and flags allow; the update handlers add
 * what the client has counted, and skip whatever has no record, so opening has to come first. The
 * completion handlers check a record against the table's target, mark it with reward_date and give
 * the reward. A rewarded normal mission makes room for another one, while missions of the day stay
 * and begin anew when they are first touched on a later day. Completed missions also move a score
 * that has rewards of its own.
 */
#include "server/land/missions.h"

#include "core/build.h"
#include "core/client_const.h"
#include "data/level_util.h"
#include "data/tables/missions.h"
#include "data/tables/rewards.h"
#include "data/tables/towns.h"
#include "server/commerce/shops.h"
#include "server/goods.h"
#include "server/land/towns.h"

namespace {

using Type = EnumData::CommonMissionType;

// Season pass missions follow the same daily rhythm as daily ones: both begin anew on a later day
// and both train the season pass when completed.
bool IsOfDay(const CommonMission& row) {
    return row.category == ToInt(Type::DAILY) || row.category == ToInt(Type::SEASONPASS);
}
bool IsSpecial(const CommonMission& row) {  // special missions are for everybody, once
    constexpr int specialTitle = 1;
    return row.category == ToInt(Type::ETC) && row.subcategory == specialTitle;
}
// DateTime::MinValue stands for "not yet". A missing reward_date gives it by default, and the zero
// date that BeginAnew writes must read as the same.
bool IsRewarded(const json::object& record) {
    return JsonObject(record).Get("reward_date", DateTime::MinValue) != DateTime::MinValue;
}

// Whether the player's level and flag let the mission open.
bool IsOpenTo(Holder& player, const CommonMission& row, int level) {
    // Both ends belong to the range: with a minRank of 5 and a maxRank of 10, levels 5 and 10 pass
    // and 11 doesn't.
    if (!Util::OpenedContentByCountryCode(row.country) || level < row.minRank || level > row.maxRank)
        return false;
    if (row.checkFlag == 0) return true;
    const json::object* const flag = player["saveFlags"].Find(static_cast<std::uint64_t>(row.checkFlag));
    // A flag that was never saved is tested as 0, so a condition may also hold for a player
    // without it.
    return PermanentDataUtil::CheckCondition(row, flag ? Number(*flag, "save_value") : 0);
}

// The client tells how much it has counted; it can't exceed the target.
void AddProgress(json::object& record, std::int64_t value, int target) {
    // With 8 done, 5 reported and a target of 10, min(13, 10) gives 10. A negative report counts
    // as 0, and a record that is already beyond the target, say 12, keeps its value because of the
    // outer max.
    const std::int64_t before = NumberOf(record, "record_value");
    record["record_value"] =
        std::max(before, std::min<std::int64_t>(before + std::max(value, std::int64_t{0}), target));
}

// Sets all three members, so it serves new records as well as old ones. The fresh upd_date keeps
// the mission from beginning anew twice in a day.
void BeginAnew(json::object& record, DateTime now) {
    record["record_value"] = 0;
    record["reward_date"] = "0000-00-00 00:00:00";
    record["upd_date"] = DateOf(now);
}

// One type for both kinds of update: missions use missionId and achievements use achievementId.
struct Progress {
    int missionId = 0, achievementId = 0, value = 0;
    void Read(const JsonObject& json) {
        json.Read("missionId", missionId);
        json.Read("achievementId", achievementId);
        json.Read("value", value);
    }
};

// Who has the rewards of all missions for new or returned players is like any other player from then on.
void EndWelcome(Holder& player) {
    using enum EnumData::AchievementCategory;
    const std::string status = JsonObject(player.user()).Get("user_status", "normal");
    if (status == "normal") return;
    // Any status other than "normal" and "return" is treated as that of a new player.
    const int category = ToInt(status == "return" ? ReturnUser : NewbieUser);
    for (const Achievement& row : Rows<Achievement>()) {
        // Achievements that aren't open in this country are passed over; waiting for them would
        // keep the status from ever ending.
        if (row.category != category || !Util::OpenedContentByCountryCode(row.country)) continue;
        const json::object* const held = player["achievements"].Find(static_cast<std::uint64_t>(row.id));
        // One achievement that is missing or unrewarded is enough to keep the status.
        if (!held || !IsRewarded(*held)) return;
    }
    player.ChangeUser()["user_status"] = "normal";
}

void CheckTrigger(Call& call) {
    // Opens first, since EndWelcome takes an achievement without a record as unfinished.
    call.reply["changed"] = OpenMissions(call.world, call.player);
    EndWelcome(call.player);
}

void UpdateCommonMission(Call& call) {
    const DateTime now = call.world.Now();
    for (const Progress& progress : call.arguments.Get("missions", std::vector<Progress>())) {
        ServerRecords& missions = call.player["commonMissions"];
        const auto id = static_cast<std::uint64_t>(progress.missionId);
        const CommonMission* const row = Rows<CommonMission>()[progress.missionId];
        if (!row || !missions.Find(id)) continue;  // the mission may have ended on the way
        json::object& record = missions.Change(id);
        // Must come before the test for the reward: a mission rewarded yesterday would otherwise
        // be skipped today and take no progress.
        if (IsOfDay(*row) && JsonObject(record).Get("upd_date", DateTime::MinValue).date() < now.date())
            BeginAnew(record, now);
        if (IsRewarded(record)) continue;
        AddProgress(record, progress.value, row->countVal);
        record["upd_date"] = DateOf(now);
    }
}

void UpdateAchievement(Call& call) {
    const auto& rows = Rows<Achievement>();
    for (const Progress& progress : call.arguments.Get("achievements", std::vector<Progress>())) {
        ServerRecords& achievements = call.player["achievements"];
        const auto id = static_cast<std::uint64_t>(progress.achievementId);
        const Achievement* const row = rows[progress.achievementId];
        if (!row || !achievements.Find(id) || IsRewarded(*achievements.Find(id))) continue;
        int target = 0;  // each step's target adds to the last one's
        // The cap is the highest target of the group, not that of this step. With steps of 10, 30
        // and 50, the first one's record can grow to 50, and CountOfSteps can hand that count on
        // to a step that is opened later.
        for (const Achievement& step : rows)
            if (step.group == row->group) target = std::max(target, step.countVal);
        AddProgress(achievements.Change(id), progress.value, target);
    }
}

// ---- Rewards

// The next mission that the player doesn't have takes the place of one that has ended or isn't wanted.
const CommonMission* NextNormalMission(Call& call, const CommonMission& old) {
    const int level = LordLevel(call.player);
    auto rows = Rows<CommonMission>().Where([&](const CommonMission& row) {
        // Missions with a record are left out, and that includes the old one, so callers must ask
        // before they remove it.
        return row.category == ToInt(Type::NORMAL) && IsOpenTo(call.player, row, level) &&
               !call.player["commonMissions"].Find(static_cast<std::uint64_t>(row.id));
    });
    if (rows.empty()) return nullptr;
    // Goes on after the old id and starts again at the front: with 3 and 12 to choose from, old id
    // 8 leads to 12 and old id 15 leads to 3. This relies on rows in ascending order of id.
    const auto next = std::ranges::find_if(rows, [&](const auto* row) { return row->id > old.id; });
    return next == rows.end() ? rows.front() : *next;
}
void Replace(Call& call, const CommonMission& old, const CommonMission& next) {
    ServerRecords& missions = call.player["commonMissions"];
    // One goes and one comes, so the number of missions held stays the same.
    missions.Remove(static_cast<std::uint64_t>(old.id));
    BeginAnew(missions.ChangeOrAdd(static_cast<std::uint64_t>(next.id)), call.world.Now());
}

// Returns the row of the table, not the player's record, so the reference is still good after
// Replace has removed that record.
const CommonMission& HeldMission(Call& call) {
    const CommonMission* const row = Rows<CommonMission>()[call.arguments.Get("missionId", 0)];
    Require(row && call.player["commonMissions"].Find(static_cast<std::uint64_t>(row->id)),
            "no such mission");
    return *row;
}

void ChangeMission(Call& call) {
    constexpr std::int64_t triesADay = ClientConst::MAX_COMMON_MISSION_RESET_COUNT;
    const CommonMission& row = HeldMission(call);
    json::object& counts = CountsOfToday(call);
    Require(row.category == ToInt(Type::NORMAL) && NumberOf(counts, "mission_reset_count") < triesADay,
            "no change left");
    const CommonMission* const next = NextNormalMission(call, row);
    Require(next, "no other mission");
    // Counted only when a replacement is found; a change that fails doesn't use up a try.
    counts["mission_reset_count"] = NumberOf(counts, "mission_reset_count") + 1;
    Replace(call, row, *next);
}

// Missions add to a score, which has rewards on its way. Once the score is full it begins anew.
void RewardScore(Call& call, int before, json::object& rewards) {
    constexpr int mostScore = ClientConst::MAX_EXPLOIT;
    const int score = GoodsOf(call.player, EnumData::GoodsType::Exploit);
    for (const CommonReward& step : Rows<CommonReward>()) {
        // A step is rewarded when the score passes it just now. From 80 to 120, a step at 50 was
        // passed before, and one at 100 is rewarded. If a full score is 100, then 120 - 120 % 100
        // = 100 is paid and 20 remains.
        if (before >= step.point || score < step.point) continue;
        GiveReward(call, EnumData::RewardType::Normal, step.reward0, rewards);
        // If several steps are passed at once, all their rewards are given, but the reply names
        // the last one.
        call.reply["commonReward"] = step.id;
    }
    // Lords of older worlds began with a score that was many times full.
    Pay(call.player, EnumData::GoodsType::Exploit, score - score % mostScore);
}

void CompleteMission(Call& call) {
    const CommonMission& row = HeldMission(call);
    Require(row.category != ToInt(Type::SEASONPASS) || HasSeasonPass(call), "notPurchaseTicket");
    json::object& record = call.player["commonMissions"].Change(static_cast<std::uint64_t>(row.id));
    const DateTime now = call.world.Now();
    // Tested before the reward and the target: what was finished on an earlier day can no longer
    // be claimed. The client gets reset instead of an error, and no reward.
    if (IsOfDay(row) && JsonObject(record).Get("upd_date", DateTime::MinValue).date() < now.date()) {
        BeginAnew(record, now);  // the day has ended on the way
        call.reply["reset"] = true;
        return;
    }
    Require(!IsRewarded(record), "already rewarded");
    Require(NumberOf(record, "record_value") >= row.countVal, "not completed");
    record["reward_date"] = DateOf(now);

    // Must be read before GiveReward, which may raise the score; RewardScore reads it again and
    // compares the two.
    const int score = GoodsOf(call.player, EnumData::GoodsType::Exploit);
    json::object ofMission, ofScore;
    GiveReward(call, EnumData::RewardType{row.type0}, row.reward0, ofMission);
    RewardScore(call, score, ofScore);
    call.reply["rewards"] = {{"missionReward", std::move(ofMission)}, {"exploitReward", std::move(ofScore)}};
    call.reply["mail"] = false;
    constexpr int trainingADay = 40;
    if (IsOfDay(row)) TrainForSeasonPass(call, trainingADay);
    if (row.category != ToInt(Type::NORMAL)) return;
    // If no other mission is open, the rewarded one keeps its record. It takes no place from
    // others, since OpenMissions counts unrewarded normal missions only.
    if (const CommonMission* const next = NextNormalMission(call, row)) Replace(call, row, *next);
}

void CompleteAchievement(Call& call) {
    const auto id = call.arguments.Get("achieveId", std::uint64_t{0});
    const Achievement* const row = Rows<Achievement>()[static_cast<int>(id)];
    ServerRecords& achievements = call.player["achievements"];
    Require(row && achievements.Find(id), "no such achievement");
    Require(!IsRewarded(achievements[id]), "already rewarded");
    // Compared with this step's own target, although the record may have grown up to the highest
    // one of the group.
    Require(NumberOf(achievements[id], "record_value") >= row->countVal, "not completed");
    json::object rewards;
    GiveReward(call, EnumData::RewardType{row->type0}, row->reward0, rewards);
    // The date has to be set before EndWelcome, which looks at it to learn whether this was the
    // last reward outstanding.
    achievements.Change(id)["reward_date"] = DateOf(call.world.Now());
    EndWelcome(call.player);
    call.reply["rewards"] = std::move(rewards);
}

const Serves missions({{"/commonMission/CheckTrigger", CheckTrigger},
                       {"/commonMission/CompleteMission", CompleteMission},
                       {"/commonMission/changeMission", ChangeMission},
                       {"/commonMission/UpdateCommonMission", UpdateCommonMission},
                       {"/achievement/CompleteAchievement", CompleteAchievement},
                       {"/achievement/UpdateAchievement", UpdateAchievement}});

// How much the player has done for an achievement: a step that is new in an older world goes on from there.
int CountOfSteps(Holder& player, int group) {
    // If the held steps of the group stand at 10 and 35, the new one begins at 35; without any
    // held step it begins at 0.
    int most = 0;
    for (const Achievement& step : Rows<Achievement>()) {
        const json::object* const held = player["achievements"].Find(static_cast<std::uint64_t>(step.id));
        if (held && step.group == group) most = std::max(most, Number(*held, "record_value"));
    }
    return most;
}

}  // namespace

// Adds what is lacking and leaves existing records untouched, so it can be called at any time.
// Returns whether something was opened.
bool OpenMissions(World& world, Holder& player) {
    const int level = LordLevel(player);
    bool isAny = false;
    // Leaves reward_date out, which IsRewarded reads as not rewarded. It overwrites record_value,
    // so both callers below first make sure that the player has no such record.
    const auto open = [&](const char* collection, int id, int value = 0) {
        json::object& record = player[collection].ChangeOrAdd(static_cast<std::uint64_t>(id));
        record["record_value"] = value;
        record["upd_date"] = DateOf(world.Now());
        isAny = true;
    };
    int normal = 0;  // the player has a few normal missions at a time
    for (const auto& [id, held] : player["commonMissions"]) {
        const CommonMission* const row = Rows<CommonMission>()[static_cast<int>(id)];
        // Each unrewarded normal mission adds 1. A record whose mission is no longer in the table
        // has no row and isn't counted.
        normal += row && row->category == ToInt(Type::NORMAL) && !IsRewarded(held);
    }
    for (const CommonMission& row : Rows<CommonMission>()) {
        const bool isOffered = row.category == ToInt(Type::EPIC) || row.category == ToInt(Type::NORMAL) ||
                               IsOfDay(row) || IsSpecial(row);
        // The counting normal++ must stay last: thanks to the short circuit, only missions that
        // pass the other tests take a place. With a limit of 3 and 2 held, the first candidate is
        // opened and the next one is refused.
        if (!isOffered || player["commonMissions"].Find(static_cast<std::uint64_t>(row.id)) ||
            !IsOpenTo(player, row, level) ||
            (row.category == ToInt(Type::NORMAL) && normal++ >= ClientConst::MAX_NORMAL_COMMONMISSION))
            continue;
        open("commonMissions", row.id);
    }
    // Counts towns of type 0 whose owner is the player; records of towns that belong to others are
    // in the same collection.
    const auto ownCastles = static_cast<int>(std::ranges::count_if(player["towns"], [&](const auto& town) {
        const Town* const row = Rows<Town>()[static_cast<int>(town.first)];
        return row && row->type == 0 && IdOf(town.second, "owner") == player.uid;
    }));
    // Level, castles and VIP level can be read from the player's present state, so such
    // achievements start at what he has reached. Others take over the best count of their group.
    const auto reached = [&](const Achievement& row) {
        using enum EnumData::AchievementCheckType;
        return row.checkType == ToInt(DO_LEVELUP_LORD) ? level
               : row.checkType == ToInt(GET_TOWN)      ? ownCastles
               : row.checkType == ToInt(DO_LEVELUP_VIP)
                   ? LevelUtil::GetVipLevel(Number(player.user(), "vip_point"))
                   : CountOfSteps(player, row.group);
    };
    for (const Achievement& row : Rows<Achievement>())
        if (Util::OpenedContentByCountryCode(row.country) &&
            !player["achievements"].Find(static_cast<std::uint64_t>(row.id)))
            open("achievements", row.id, reached(row));  // achievements reached long ago open silently
    return isAny;
}

// Begins these achievements anew even where the player has them, so rewards from an earlier return
// can be earned again. EndWelcome sets the status back to normal once they are all rewarded.
void OpenMissionsOfReturn(World& world, Holder& player) {
    json::object& user = player.ChangeUser();
    user["user_status"] = "return";
    user["return_date"] = DateOf(world.Now());
    for (const Achievement& row : Rows<Achievement>())
        if (row.category == ToInt(EnumData::AchievementCategory::ReturnUser))
            BeginAnew(player["achievements"].ChangeOrAdd(static_cast<std::uint64_t>(row.id)), world.Now());
}
