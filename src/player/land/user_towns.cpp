/*
 * Keeps the player's town records up to date and answers questions about all of them at once.
 * Replies fill the records first and then attach match-ups and sham battle data to them by town
 * id. The queries filter the records and leave the calculation for each town to UserTown, adding
 * up or comparing the results. Lost towns are found by comparing the present holdings with a list
 * in the device's preferences, so asking for them also moves that list forward.
 */
#include "player/land/user_towns.h"

#include "core/game_time.h"
#include "core/rounding.h"
#include "core/texts/number_util.h"
#include "data/tables/jobs.h"
#include "data/tables/towns.h"
#include "data/town_util.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "player/my_user_data.h"
#include "player/user_data.h"

PLAYER_PART(UserTowns)

// ---- Replies

void UserTowns::Deserialize(const JsonObject& myData) {
    // Must come first: the match-ups and sham battles below are attached to towns by id, and a
    // town that arrives in the same reply has to exist by then.
    Records::Deserialize(myData);
    for (const json::value& matchUp : myData.Object("matchUps").Array("upserted"))
        if (!matchUp.is_null()) engine::Guard("matchUps", [&] { DeserializeMatchUp(matchUp); });
    for (const json::value& row : myData.Object("shamInfos").Array("upserted")) {
        engine::Guard("shamInfos", [&] {
            const JsonObject json(row);
            const Pointer& town = (*this)[json.Get("townId", 0)];
            if (!town) return;
            // Without an opponent the id becomes 0, which UserTown takes as no cool time at all.
            town->shamOpponentId = json.Get("opponentId", std::uint64_t{0});
            town->lastShamBattle = json.Get("lastBattle", ServerTime::Now());
            town->shamTimeBonus = json.Get("timeBonus", 0);
        });
    }
}

std::shared_ptr<const MatchUp> UserTowns::DeserializeMatchUp(const JsonObject& matchUpData) {
    const auto matchUp = std::make_shared<MatchUp>();
    matchUp->Read(matchUpData);
    // A match-up for a town without a record is dropped and the caller gets null. Otherwise the
    // town and the caller share the same object.
    const Pointer& town = (*this)[matchUp->townId];
    if (!town) return nullptr;
    town->SetMatchUp(matchUp);
    return matchUp;
}
void UserTowns::RemoveMatchUp(int townId) {
    // Without a match-up the town counts as expired, so owner() and the plunder amounts fall back
    // to the record and the estimate.
    if (const Pointer& town = (*this)[townId]) town->SetMatchUp(nullptr);
}

// ---- The player's own

std::vector<int> UserTowns::IdsOf(const std::vector<Pointer>& towns) {
    std::vector<int> ids;
    for (const Pointer& town : towns) ids.push_back(town->id);
    return ids;
}
std::vector<int> UserTowns::GetMyTownIDs() const { return IdsOf(Where(&UserTown::IsOwnTerritory)); }
std::vector<int> UserTowns::GetMyTownIDs(int stateID) const {
    return IdsOf(Where(
        [&](const UserTown& town) { return town.IsOwnTerritory() && town.townInfo->state == stateID; }));
}
std::vector<int> UserTowns::GetMyCastleIDs() const { return IdsOf(Castles()); }
int UserTowns::GetMyCastleCount(int stateID) const {
    return Count([=](const UserTown& town) { return town.IsOwnCastle() && town.townInfo->state == stateID; });
}
std::vector<int> UserTowns::GetAssignedSoldierDeckTownList(int deckId) const {
    // A deck id of 0 stands for no deck, so asking for 0 lists the castles that have none.
    return IdsOf(Where([&](const UserTown& town) { return town.IsOwnCastle() && town.deckId == deckId; }));
}
const UserTowns::Pointer& UserTowns::GetTownWithMayorUnit(int unitId) const {
    return First([&](const UserTown& town) {
        // Towns without a mayor hold 0, so without the first test a unit id of 0 would match one
        // of them.
        return unitId != 0 && town.mayorUnitId == unitId && town.IsOwnTerritory();
    });
}

bool UserTowns::IsBorder(int townId) const {
    const Worldmap* const place = Rows<Worldmap>()[townId];
    if (!place) return false;
    const auto isOwn = [&](int id) { return (*this)[id] && (*this)[id]->IsOwnTerritory(); };
    // An own town is on the border at the edge of the map or next to a town that isn't the
    // player's; any other town is when it touches an own one. Neighbours without a record count as
    // not owned.
    return isOwn(townId) ? place->edge != 0 || !std::ranges::all_of(place->link, isOwn)
                         : std::ranges::any_of(place->link, isOwn);
}
std::vector<int> UserTowns::GetSearchedClouds() const {
    // Each cloud is listed once, in the order of the records. The test on townInfo->id leaves out
    // towns whose id has no table row.
    std::vector<int> clouds;
    for (const Pointer& town : *this)
        if (town->townInfo->id != 0 && std::ranges::find(clouds, town->townInfo->cloud) == clouds.end())
            clouds.push_back(town->townInfo->cloud);
    return clouds;
}

int UserTowns::GetSumTownFunction(TownBuildingType type) const {
    int sum = 0;
    for (const Pointer& castle : Castles())
        sum += Util::Percent(castle->GetFunctionValue(type), castle->GetLeaderEffectBonus(type) + 100);
    return sum;
}
bool UserTowns::HasAnyTownFunctionBonus(TownBuildingType type) const {
    return Any(
        [=](const UserTown& town) { return town.IsOwnCastle() && town.GetLeaderEffectBonus(type) > 0; });
}

// ---- Popularity

void UserTowns::UpdatePopularity(int deltaPopularity) {
    // Changes the local records directly; to preview a change without storing it, pass it to
    // GetNationPopularityGrade instead.
    for (const Pointer& castle : Castles()) castle->popularity += deltaPopularity;
}
int UserTowns::GetNationPopularityGrade(int popularityAdd) const {
    const auto castles = Castles();
    // Without castles there is no average, and the division below would be by zero.
    if (castles.empty()) return 0;
    int sum = 0;
    for (const Pointer& castle : castles)
        sum += Util::GetTownPopularityGrade(castle->townInfo->grade, castle->popularity + popularityAdd);
    // Averages the grades, not the popularity, since the same popularity can mean different grades
    // in towns of different size. Grades 3, 4 and 4 average 3.67 and give 4.
    return RoundToInt(static_cast<float>(sum) / static_cast<float>(castles.size()));
}

std::vector<int> UserTowns::GetPopularityRewardReceivableTownIds() const {
    // Lists the castles that pay tribute at all, whether or not it is due yet;
    // GetPopularityRewardReceivableCount also looks at the time.
    return IdsOf(
        Where([](const UserTown& town) { return town.IsOwnCastle() && town.GetPopularityRewardTerm() > 0; }));
}
int UserTowns::GetPopularityRewardReceivableCount() const {
    return Count([](const UserTown& town) {
        // The term must be tested as well, because a castle that pays no tribute would otherwise
        // have a due date in the past and be counted.
        return town.IsOwnCastle() && town.GetPopularityRewardTerm() > 0 &&
               town.GetTributeRemainingTime() < TimeSpan();
    });
}
bool UserTowns::CheckPopularityRewardReceivedToday() const {
    // The day begins at midnight GMT, as in GetTributeRemainingTime, not at the player's local
    // midnight.
    const DateTime today = Util::GetGMTTime(ServerTime::Now()).date();
    return Any([=](const UserTown& town) { return Util::GetGMTTime(town.lastTributeRecieved) > today; });
}

int UserTowns::GetMaxPopularityRecoverAvailableCount(PopularityRecoveryType recoverType) const {
    int count = 0;
    // Needs no filter, since the count is 0 for towns that aren't the player's castles.
    for (const Pointer& town : *this)
        count = std::max(count, town->CalculatePopularityRecoverAvailableCount(recoverType));
    return count;
}
int UserTowns::GetTotalPopularityRecoverCost(PopularityRecoveryType recoverType, int count) const {
    int cost = 0;
    // The count is capped for each town. With a unit cost of 10 and a count of 3, towns that can
    // take 1 and 5 steps cost 10 + 30 = 40.
    for (const Pointer& town : *this) cost += town->GetPopularityRecoverCost(recoverType, count);
    return cost;
}
std::vector<int> UserTowns::GetCostsByRecoverType(PopularityRecoveryType recoverType, int maxCount) const {
    // Entry i is the price of step i + 1 for all castles that still need it. Castles that need 1
    // and 3 steps at 10 each give 20, 10, 10, 0 for a maxCount of 4. A negative maxCount gives an
    // empty list.
    std::vector<int> costs(static_cast<std::size_t>(std::max(0, maxCount)));
    for (const Pointer& castle : Castles()) {
        const int rounds = std::min(maxCount, castle->CalculatePopularityRecoverAvailableCount(recoverType));
        for (int i = 0; i < rounds; ++i)
            costs[static_cast<std::size_t>(i)] += TownUtil::GetPopularityUnitCost(recoverType);
    }
    return costs;
}

std::vector<UserTowns::Pointer> UserTowns::CastlesToWinOver() const {
    return Where(
        [](const UserTown& town) { return town.IsOwnCastle() && town.popularity < town.maxPopularity(); });
}
int UserTowns::GetCurrentPopularityRecoveredCount(PopularityRecoveryType recoverType) const {
    const int step = TownUtil::GetPopularityUnitIncrease(recoverType);
    int popularity = 0;
    // Takes the most popular castle that isn't full yet: 45 and 72 with a step of 10 give 7. When
    // all castles are full the result is 0.
    for (const Pointer& castle : CastlesToWinOver()) popularity = std::max(popularity, castle->popularity);
    return step == 0 ? 0 : popularity / step;
}
int UserTowns::GetMaximumPopularityRecoverCount(PopularityRecoveryType recoverType) const {
    const int step = TownUtil::GetPopularityUnitIncrease(recoverType);
    int popularity = 0;
    // The highest maximum may belong to another castle than the highest popularity in
    // GetCurrentPopularityRecoveredCount, though both look at the same castles.
    for (const Pointer& castle : CastlesToWinOver())
        popularity = std::max(popularity, castle->maxPopularity());
    return step == 0 ? 0 : popularity / step;
}

// ---- Lost towns

UserTowns::LostTowns UserTowns::GetLostTowns() const {
    engine::Preferences& preferences = engine::Stored();
    const std::string key = "town_state_" + std::to_string(Mine().info->uid);
    std::vector<int> before, lost;
    if (const std::string stored = preferences.GetText(key); !stored.empty()) {
        engine::Guard(key, [&] {
            const json::value state = ParseJson(stored);
            JsonObject(state).Read("myTowns", before);
            JsonObject(state).Read("lostTowns", lost);
        });
    }

    const std::vector<int> current = GetMyTownIDs();
    const auto isOwn = [&](int id) { return std::ranges::find(current, id) != current.end(); };
    // What remains in before was owned at the last call and isn't now. Towns that have been won
    // back leave both lists.
    std::erase_if(before, isOwn);
    std::erase_if(lost, isOwn);
    // This can't add duplicates, because a call stores a town either as owned or as lost. If 1, 2,
    // 3 were owned and 4 was lost, and the player now has 1 and 4, both lists become 2, 3.
    lost.insert(lost.end(), before.begin(), before.end());

    const auto texts = [](const std::vector<int>& ids) {
        std::vector<std::string> list;
        for (const int id : ids) list.push_back(std::to_string(id));
        return list;
    };
    JsonWriter writer;
    writer.BeginObject();
    writer.Write("myTowns", texts(current));
    writer.Write("lostTowns", texts(lost));
    writer.EndObject();
    // Stores the present holdings as the new basis for comparison, so a second call with unchanged
    // towns reports no new losses. Callers must use the result of the first.
    preferences.SetText(key, writer.text());
    preferences.Flush();
    // First all towns that are still lost, then those lost since the previous call.
    return {lost, before};
}

bool Util::IsValidCloud(int cloudID) {
    // True when the player has a record of each town under the cloud, whoever owns it. A cloud
    // without towns also gives true.
    const auto& towns = Rows<Town>();
    const auto& known = Mine().towns;
    return std::ranges::all_of(
        towns, [&](const Town& town) { return town.cloud != cloudID || (*known)[town.id] != nullptr; });
}

std::vector<int> Util::GetTowns(EnumData::OccupyType type) {
    const UserTowns& known = *Mine().towns;
    std::vector<int> ids;
    // Before any town is known, the whole table is offered instead. For OWN the filter below then
    // removes everything, as no record shows ownership.
    if (known.empty())
        for (const Town& town : Rows<Town>()) ids.push_back(town.id);
    for (const auto& town : known) ids.push_back(town->id);
    if (type == EnumData::OccupyType::OWN)
        std::erase_if(ids, [&](int id) { return !known[id] || !known[id]->IsOwnTerritory(); });
    return ids;
}
int Util::CaculateAmountPlunder(const UserTown& town, EnumData::PlunderType type) {
    const LevelExp* const level = Rows<LevelExp>()[Mine().info->level()];
    // The looting amounts depend on the player's own level; without a row for it, or for a record
    // without a town, there is nothing to take.
    if (!level || town.id == 0) return 0;
    const int looting = type == EnumData::PlunderType::SILVER ? level->silverLooting : level->foodLooting;
    // Each grade takes 50 points off a rate of 300 percent: at grade 2 a looting value of 1000
    // gives 200 * 1000 / 100 = 2000. Dividing last keeps the integer arithmetic from losing the
    // fraction early.
    return (300 - 50 * town.townInfo->grade) * looting / 100;
}
