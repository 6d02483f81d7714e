/*
 * Computes what a town yields, protects and costs from three inputs: the server's record, the
 * table row behind townInfo, and the bonuses of the player who holds the town. Building levels
 * lead to a TownFunction value, leader or research bonuses raise it, and the harvest, storage and
 * plunder amounts build on the result. Goods that accrue over time are calculated from the last
 * harvest whenever they are asked for, so nothing has to be ticked. A live match-up overlays the
 * stored owner and the plunder amounts until it expires, without changing the record itself.
 */
#include "player/land/user_town.h"

#include "core/client_const.h"
#include "core/features.h"
#include "core/game_time.h"
#include "core/rounding.h"
#include "core/texts/localization.h"
#include "core/texts/number_util.h"
#include "data/tables/towns.h"
#include "data/town_util.h"
#include "player/units/user_units.h"
#include "player/user_data.h"
#include "player/user_data_set.h"

using enum EnumData::TownBuildingType;
using enum EnumData::townStatusType;

namespace {

// Stands in for a missing Towns row, so that townInfo can be read without a null check. The type
// must differ from 0, or isCastle() would take an unknown town for a castle.
constexpr Town unknownTown = [] {
    Town none{};
    none.type = -1;
    return none;
}();
constexpr int castleFeature = 2501010;  // research that strengthens castles

// The index is the TownBuildingType.
constexpr int UserTown::*levels[] = {&UserTown::durability, &UserTown::silverStorage, &UserTown::foodStorage,
                                     &UserTown::market,     &UserTown::farm,          &UserTown::depository};
// In the same order as levels. The castle has no function here because GetLeaderEffectBonus
// answers for it before it uses this table.
constexpr int (UserData::*leaderBonuses[])(int) const = {nullptr,
                                                         &UserData::GetSilverStorageBonus,
                                                         &UserData::GetFoodStorageBonus,
                                                         &UserData::GetSilverHarvestBonus,
                                                         &UserData::GetFoodHarvestBonus,
                                                         &UserData::GetSafeBonus};

}  // namespace

// The members and functions that differ between food and silver.
struct UserTown::Goods {
    // The plant's function value is the hourly output, the storage's is the upper limit of the
    // harvest.
    TownBuildingType plant, storage;
    int UserTown::*keeping;
    DateTime UserTown::*harvestDateTime;
    int MatchUp::*plunder;
    int (UserData::*plunderBonus)(int) const;
};
// Null for anything but food and silver; the callers turn that into an amount of 0.
const UserTown::Goods* UserTown::GoodsOf(GoodsType type) {
    static constexpr Goods food{FOOD_PLANT,
                                FOOD_STORAGE,
                                &UserTown::keepingFood,
                                &UserTown::foodHarvestDateTime,
                                &MatchUp::plunderFood,
                                &UserData::GetFoodPlunderBonus};
    static constexpr Goods silver{SILVER_PLANT,
                                  SILVER_STORAGE,
                                  &UserTown::keepingSilver,
                                  &UserTown::silverHarvestDateTime,
                                  &MatchUp::plunderSilver,
                                  &UserData::GetSilverPlunderBonus};
    return type == GoodsType::Food ? &food : type == GoodsType::Silver ? &silver : nullptr;
}

UserTown::UserTown() : townInfo(&unknownTown) {}
UserTown::UserTown(std::uint64_t uid, std::uint64_t srl, int townId, std::uint64_t owner)
    : uid(uid), srl(srl), m_owner(owner) {
    // Also sets townInfo, which has no initial value of its own in this constructor.
    SetId(townId);
    // Harvest amounts grow with the time since these moments, so the new town starts with nothing
    // produced.
    foodHarvestDateTime = silverHarvestDateTime = ServerTime::Now();
}
void UserTown::SetId(int townId) {
    id = townId;
    // The id is kept even when the table has no such row; only townInfo falls back to the
    // placeholder.
    const Town* const row = Rows<Town>()[id];
    townInfo = row ? row : &unknownTown;
}

void UserTown::Read(const JsonObject& json) {
    json.Read("user_id", uid);
    json.Read("srl", srl);
    // Goes through SetId so that id and townInfo change together. Without a town_id in the reply
    // the present id is used again.
    SetId(json.Get("town_id", id));
    json.Read("owner", m_owner);
    json.Read("durability", durability);
    json.Read("farm", farm);
    json.Read("market", market);
    json.Read("food_storage", foodStorage);
    json.Read("silver_storage", silverStorage);
    json.Read("depository", depository);
    json.Read("mayor_unit", mayorUnitId);
    // An empty text leaves the flag as it was; otherwise "Y" sets it and any other text clears it.
    if (const std::string capital = json.Get("is_capital", ""); !capital.empty()) isCapital = capital == "Y";
    json.Read("food_harvest_date", foodHarvestDateTime);
    json.Read("silver_harvest_date", silverHarvestDateTime);
    json.Read("keep_food", keepingFood);
    json.Read("keep_silver", keepingSilver);
    json.Read("tactic_type", tacticType);
    json.Read("deck_id", deckId);
    json.Read("popularity", popularity);
    json.Read("last_popularity_decreased", lastPopularityDecreased);
    json.Read("last_tribute_recieved", lastTributeRecieved);
    json.Read("riot_occured", riotOccured);
}

std::string UserTown::localizedTownName() const { return Localization::Get(townInfo->name); }
std::string UserTown::localizedRegionName() const {
    const State* const state = Rows<State>()[townInfo->state];
    return state ? Localization::Get(state->name) : std::string();
}

// ---- Owner

bool UserTown::IsMatchingExpired() const { return !m_matchUp || m_matchUp->isExpired(); }
const MatchUp& UserTown::Matched() const {
    // Lets callers read the fields of a match-up without a null check. It is shared by all towns
    // and must stay unchanged.
    static const MatchUp none;
    return IsMatchingExpired() ? none : *m_matchUp;
}

std::uint64_t UserTown::owner() const {
    const MatchUp& matched = Matched();
    const auto status = matched.townStatus;
    // The opponent counts as owner in these three states alone. m_owner stays as it is, so
    // IsOwnTerritory() and IsNPCTown() keep answering from the stored owner during an attack.
    return status == reconnoitering || status == invading || status == fallen ? matched.opponentId : m_owner;
}
bool UserTown::isCastle() const { return townInfo->type == 0; }
bool UserTown::isUnderAttack() const { return IsOwnTerritory() && townStatus() != none; }
int UserTown::GetDefenceSlotCount() const { return townInfo->defUni; }

const UserData* UserTown::ownerData() const {
    // For the player's own town uid is used directly, because owner() may name the opponent while
    // the town is under attack.
    return UserDataSet::instance().GetUserData(IsOwnTerritory() ? uid : owner());
}
const UserInfo* UserTown::mayorInfo() const {
    const UserData* const data = ownerData();
    return data ? &*data->info : nullptr;
}
std::shared_ptr<UserUnit> UserTown::mayerUnit() const {
    const UserData* const data = ownerData();
    return data ? data->units->GetUserUnitFromID(mayorUnitId) : nullptr;
}

// ---- Buildings

int UserTown::GetBuildingLevel(TownBuildingType buildingType) const {
    // The types from USER_TOTAL_FOOD on belong to the whole nation and have no entry in levels;
    // their level comes from the player whose data holds this record. Without that data the level
    // is 1, as for a new building.
    if (buildingType < USER_TOTAL_FOOD) return this->*levels[ToInt(buildingType)];
    const UserData* const data = UserDataSet::instance().GetUserData(uid);
    if (!data) return 1;
    return buildingType == USER_TOTAL_FOOD ? data->info->maxFoodLev : data->info->maxSilverLev;
}
void UserTown::UpgradeBuilding(TownBuildingType buildingType) {
    // Raises the level in this local record without checking the maximum, so callers have to ask
    // isMaxLevel() first. The nation's stores are left alone.
    if (buildingType < USER_TOTAL_FOOD) ++(this->*levels[ToInt(buildingType)]);
}
bool UserTown::isMaxLevel(TownBuildingType buildingType) const {
    return GetBuildingLevel(buildingType) >= TownUtil::GetBuildingMaxLevel(id, buildingType);
}
int UserTown::GetFunctionId(TownBuildingType buildingType) const {
    // The level is capped at the building's maximum, so a higher recorded level still uses the
    // function of the last level.
    return TownUtil::GetFunctionIdByLevel(
        TownUtil::GetFunctionGroupId(id, buildingType),
        std::min(GetBuildingLevel(buildingType), TownUtil::GetBuildingMaxLevel(id, buildingType)));
}
int UserTown::GetFunctionValue(TownBuildingType buildingType) const {
    const auto* const function = Rows<TownFunction>()[GetFunctionId(buildingType)];
    return function ? function->resultValue : 0;
}
int UserTown::GetLeaderEffectBonus(TownBuildingType buildingType) const {
    // The castle's bonus comes from research and depends on uid; the other buildings' bonuses come
    // from the town's present holder. Both early returns must precede the table access, which has
    // no usable entry for the castle or the nation's stores.
    if (buildingType == CASTLE) return Features::Manager::GetValue(castleFeature, uid);
    if (buildingType >= USER_TOTAL_FOOD) return 0;
    const UserData* const data = ownerData();
    return data ? (data->*leaderBonuses[ToInt(buildingType)])(id) : 0;
}

// ---- Food and silver

int UserTown::GetHarvestAmount(GoodsType type) const {
    const Goods* const goods = GoodsOf(type);
    if (!goods) return 0;
    const double elapsed = (ServerTime::Now() - this->*goods->harvestDateTime).totalSeconds();
    // Towns that aren't castles produce nothing, so they offer just what they already keep.
    const int perHour = isCastle() ? GetFunctionValue(goods->plant) : 0;
    // For example, 7200 seconds at 100 per hour with a bonus of 20 give 120 * 200 * 0.01 = 240.
    // The sum stays in 64 bits until the storage limit is applied, so that a long absence can't
    // overflow an int.
    const auto produced = TruncTo<std::int64_t>((GetLeaderEffectBonus(goods->plant) + 100) *
                                                (elapsed * perHour / 3600.0) * 0.01);
    // The limit holds for the kept and the produced goods together: with 50 kept and 240 produced,
    // a store of 250 yields 250, not 290.
    return static_cast<int>(
        std::min<std::int64_t>(std::max(0, this->*goods->keeping) + produced, GetTownStorageMax(type)));
}
int UserTown::GetTownStorageMax(GoodsType type) const {
    const Goods* const goods = GoodsOf(type);
    return goods ? Util::Percent(GetFunctionValue(goods->storage), GetLeaderEffectBonus(goods->storage) + 100)
                 : 0;
}
int UserTown::GetHarverstableRate(GoodsType type) const {
    const int max = GetTownStorageMax(type);
    // A store without capacity counts as empty, which also avoids dividing by zero. Fractions are
    // dropped: 125 of 1000 is 12 percent.
    return max == 0 ? 0 : TruncToInt(static_cast<float>(GetHarvestAmount(type)) / max * 100);
}
int UserTown::GetSafePct() const {
    return Util::Percent(GetFunctionValue(SAFE), GetLeaderEffectBonus(SAFE) + 100);
}
int UserTown::GetPlunderableAmount(GoodsType type) const {
    const Goods* const goods = GoodsOf(type);
    if (!goods) return 0;
    // A live match-up has fixed the amount already, so it replaces the estimate below. The call to
    // get() is needed because shared_ptr has no ->* operator.
    if (!IsMatchingExpired()) return std::max(0, m_matchUp.get()->*goods->plunder);
    // For example, a harvest of 1000 with 30 percent safe leaves 700, and a plunder bonus of 10
    // raises that to 770. A safe percentage above 100 would turn the amount negative, hence the
    // lower bound of 0.
    const int base = Util::Percent(GetHarvestAmount(type), 100 - GetSafePct());
    const UserData* const data = ownerData();
    return std::max(0, Util::Percent(base, (data ? (data->*goods->plunderBonus)(id) : 0) + 100));
}

// ---- Popularity

int UserTown::maxPopularity() const { return Util::GetMaxPopularity(townInfo->grade); }
float UserTown::popularityPercent() const { return 100.f * popularity / maxPopularity(); }
int UserTown::popularityGrade() const { return Util::GetTownPopularityGrade(townInfo->grade, popularity); }
std::string_view UserTown::popularityGradeState() const {
    return Util::GetPopularityGradeString(popularityGrade());
}

// The grade is the index, so the table needs an entry for each grade that popularityGrade() can
// give.
int UserTown::GetPopularityRewardTerm() const { return ClientConst::popularityRewardTerm[popularityGrade()]; }
TimeSpan UserTown::GetTributeRemainingTime() const {
    const DateTime due =
        Util::GetGMTTime(lastTributeRecieved) + TimeSpan::FromDays(GetPopularityRewardTerm());
    // Dropping the time of day makes tributes due at midnight GMT: one received on the 3rd at
    // 15:00 with a term of 2 days is due when the 5th begins. A term of 0 also gives a date, so
    // callers must check the term first.
    return due.date() - Util::GetGMTTime(ServerTime::Now());
}
int UserTown::GetMinPopularityForReward() const {
    constexpr int bestTermFrom = 6;  // the grade after this one has the same term
    // Grade 3 asks for the popularity of grade 4, while grade 6 and higher ask for that of grade
    // 6.
    return Util::GetPopularityOfGrade(townInfo->grade, std::min(popularityGrade() + 1, bestTermFrom));
}

int UserTown::CalculatePopularityRecoverAvailableCount(PopularityRecoveryType recoverType) const {
    const int step = TownUtil::GetPopularityUnitIncrease(recoverType);
    if (!IsOwnCastle() || step == 0) return 0;
    // Rounded up, so that a last, partly used step counts: from 75 to 100 in steps of 10 takes 3.
    // Popularity above the maximum gives 0.
    return std::max(0, CeilToInt(static_cast<float>(maxPopularity() - popularity) / step));
}
int UserTown::GetPopularityRecoverCost(PopularityRecoveryType recoverType, int count) const {
    // Steps beyond the maximum aren't charged: asking for 5 when 3 are possible costs 3 units, and
    // towns other than the player's castles cost nothing.
    return std::min(count, CalculatePopularityRecoverAvailableCount(recoverType)) *
           TownUtil::GetPopularityUnitCost(recoverType);
}

// ---- Sham battles

TimeSpan UserTown::shamBattleCoolTime() const {
    // A bonus of 25 leaves 75 percent of the normal time. The result turns negative once the cool
    // time is over, which isOnCoolTime() relies on.
    const int minutes = Util::Percent(ClientConst::SHAM_BATTLE_COOLTIME, 100 - shamTimeBonus);
    return lastShamBattle + TimeSpan::FromMinutes(minutes) - ServerTime::Now();
}
