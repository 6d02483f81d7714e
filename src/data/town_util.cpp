/*
 * Answers questions about towns from the tables and constants: what a building does at a level,
 * what it is called, what plunder and popularity are worth, and how kinds of towns are labelled.
 * For buildings the path runs from town and building type to a function group, from group and
 * level to a function id, and from that function to its effect with a bonus. The stores that
 * belong to the player and not to a town take a separate branch through CapitalFunctionGroup.
 * Unknown towns mostly give 0 or a fallback text.
 */
#include "data/town_util.h"

#include "core/client_const.h"
#include "core/enum.h"
#include "core/features.h"
#include "core/rounding.h"
#include "core/texts/localized_text.h"
#include "core/texts/number_util.h"
#include "data/tables/towns.h"

using EnumData::TownBuildingType;

namespace {

// A town's columns for each building, by TownBuildingType.
constexpr struct {
    // Pointers to members let one index choose the column of a town. The entries must keep the
    // order of the enum, as ToInt(buildingType) indexes them without a check.
    int Town::*functionGroup;
    int Town::*maxLevel;
} buildings[] = {
    {&Town::castleFunctionGroups, &Town::castleMaxLV},
    {&Town::silverStorageFunctionGroups, &Town::silverStorageMaxLV},
    {&Town::foodStorageFunctionGroups, &Town::foodStorageMaxLV},
    {&Town::silverPlantFunctionGroups, &Town::silverPlantMaxLV},
    {&Town::foodPlantFunctionGroups, &Town::foodPlantMaxLV},
    {&Town::safeFunctionGroups, &Town::safeMaxLV},
};

// The gain and the price of a step of winning the people over, by PopularityRecoveryType: with food, silver
// or items.
constexpr struct {
    int increase, cost;
} recoveries[] = {
    {ClientConst::nationPopularityFoodAdd, ClientConst::popularityPerTownFood},
    {ClientConst::nationPopularitySilverAdd, ClientConst::popularityPerTownSilver},
    {ClientConst::nationPopularityItemAdd, ClientConst::popularityPerTownItem},
    {0, 0},
};

std::string_view IconOf(int townId, TownBuildingType plant) {
    const auto* const group = Rows<TownFunctionGroup>()[TownUtil::GetFunctionGroupId(townId, plant)];
    return group ? std::string_view(group->icon) : "";
}
std::string_view PlantName(int townId, TownBuildingType plant) {
    const auto* const group = Rows<TownFunctionGroup>()[TownUtil::GetFunctionGroupId(townId, plant)];
    return group ? std::string_view(group->name) : "";
}
// The icon's name doubles as the name of the enum value, once in upper case. A missing group or an
// icon that names no value gives NONE.
template <class Type>
Type PlantTypeOf(int townId, TownBuildingType plant) {
    return ParseEnum<Type>(text::ToUpper(IconOf(townId, plant))).value_or(Type::NONE);
}

const auto& PopularitySections(int townGrade) {
    // Grades outside the table use its nearest row, so the popularity functions accept any town
    // grade.
    constexpr int last = std::size(ClientConst::townPopularitySectionByGrade) - 1;
    return ClientConst::townPopularitySectionByGrade[std::clamp(townGrade, 0, last)];
}

}  // namespace

// ---- Buildings

int TownUtil::GetFunctionGroupId(int townId, TownBuildingType buildingType) {
    // The two totals have no entry in buildings, so they must be answered before the index below
    // is used. They don't depend on townId.
    if (buildingType == TownBuildingType::USER_TOTAL_FOOD)
        return ClientConst::USER_TOTAL_FOOD_TOWNFUNCTIONGROUP_ID;
    if (buildingType == TownBuildingType::USER_TOTAL_SILVER)
        return ClientConst::USER_TOTAL_SILVER_TOWNFUNCTIONGROUP_ID;
    const Town* const town = Rows<Town>()[townId];
    return town ? town->*buildings[ToInt(buildingType)].functionGroup : 0;
}

int TownUtil::GetBuildingMaxLevel(int townId, TownBuildingType buildingType) {
    // The row count serves as the highest level because GetFunctionIdByLevel looks these rows up
    // by level; that holds while their ids run from 1 without gaps.
    if (buildingType >= TownBuildingType::USER_TOTAL_FOOD) return Rows<CapitalFunctionGroup>().size();
    const Town* const town = Rows<Town>()[townId];
    return town ? town->*buildings[ToInt(buildingType)].maxLevel : 0;
}

int TownUtil::GetFunctionIdByLevel(int funcGroupId, int lev) {
    if (funcGroupId == ClientConst::USER_TOTAL_FOOD_TOWNFUNCTIONGROUP_ID ||
        funcGroupId == ClientConst::USER_TOTAL_SILVER_TOWNFUNCTIONGROUP_ID) {
        // Levels aren't clamped for the player's stores: one without a row gives 0, whereas a
        // town's building below falls back to its nearest level.
        const CapitalFunctionGroup* const stores = Rows<CapitalFunctionGroup>()[lev];
        if (!stores) return 0;
        return funcGroupId == ClientConst::USER_TOTAL_FOOD_TOWNFUNCTIONGROUP_ID ? stores->foodFunction
                                                                                : stores->silverFunction;
    }
    using Group = TownFunctionGroup;
    constexpr int Group::*functions[] = {&Group::lv01Function, &Group::lv02Function, &Group::lv03Function,
                                         &Group::lv04Function, &Group::lv05Function, &Group::lv06Function,
                                         &Group::lv07Function, &Group::lv08Function, &Group::lv09Function,
                                         &Group::lv10Function};
    const Group* const group = Rows<TownFunctionGroup>()[funcGroupId];
    // Level 0 reads lv01Function and level 12 reads lv10Function; the 1 is subtracted because the
    // array starts at 0.
    return group ? group->*functions[std::clamp(lev, 1, 10) - 1] : 0;
}

EnumData::LeaderEffectRange TownUtil::GetLeaderEffectRange(int townId, TownBuildingType buildingType) {
    if (buildingType != TownBuildingType::FOOD_PLANT && buildingType != TownBuildingType::SILVER_PLANT)
        throw std::runtime_error("buildingType should be FOOD_PLANT or SILVER_PLANT  : " +
                                 EnumName(buildingType));
    const auto* const plant = Rows<TownFunctionGroup>()[GetFunctionGroupId(townId, buildingType)];
    // The icon is parsed as written, without the upper case of PlantTypeOf. If it names no range,
    // the result is the enum's zero value.
    return ParseEnum<EnumData::LeaderEffectRange>(plant ? plant->icon : "")
        .value_or(EnumData::LeaderEffectRange{});
}

std::string TownUtil::GetBuildingName(int townId, TownBuildingType buildingType) {
    using enum TownBuildingType;
    // Plants go by their icon, since their kind differs from town to town; the player's totals get
    // an empty name.
    switch (buildingType) {
        case CASTLE:
            return "Castle";
        case SILVER_STORAGE:
            return "SilverStorage";
        case FOOD_STORAGE:
            return "FoodStorage";
        case SAFE:
            return "Safe";
        case SILVER_PLANT:
        case FOOD_PLANT:
            return std::string(IconOf(townId, buildingType));
        default:
            return {};
    }
}
std::string TownUtil::GetClipName(int townId, TownBuildingType buildingType) {
    using enum TownBuildingType;
    // Three buildings have clip names of their own; the others, such as the safe and the plants,
    // share the name from GetBuildingName.
    switch (buildingType) {
        case CASTLE:
            return "Inner";
        case SILVER_STORAGE:
            return "Silver";
        case FOOD_STORAGE:
            return "Food";
        default:
            return GetBuildingName(townId, buildingType);
    }
}

// Each step is computed in single precision, since prices show how it rounds.
int TownUtil::GetDiscountedPrice(int full, int discount) {
    const float share = static_cast<float>(100 - discount) / 100;
    const float discounted = share * static_cast<float>(full);
    // Fractions round up, in favour of the higher price: 99 at a discount of 50 is 49.5 and costs
    // 50.
    return CeilToInt(discounted);
}

int TownUtil::GetUpgradeEffect(const TownFunction& function, int bonus) {
    using enum EnumData::TownResultType;
    const EnumData::TownResultType type{function.resultType};
    // These two results are percentages themselves, so the bonus adds points: 20 with a bonus of
    // 10 becomes 30. Other amounts are scaled, so 200 with the same bonus becomes 220.
    return type == INNER_HP || type == AMOUNT_OF_SAFE ? function.resultValue + bonus
                                                      : Util::Percent(function.resultValue, 100 + bonus);
}
std::string TownUtil::GetUpgradeEffectString(int funcId, int bonus) {
    const TownFunction* const function = Rows<TownFunction>()[funcId];
    if (!function) return {};
    const int amount = GetUpgradeEffect(*function, bonus);
    using enum EnumData::TownResultType;
    switch (EnumData::TownResultType{function->resultType}) {
        case INNER_HP:
        case AMOUNT_OF_SAFE:
            return Format("{0}%", amount);
        case PRODUCT_FOOD_PER_TIME:
        case PRODUCT_SILVER_PER_TIME:
            return LocalizedText("{0}/시간", Util::Commify(amount)).Build();
        case USER_MAX_FOOD:
        case USER_MAX_SILVER:
        case SPACE_TO_SAVE_FOOD:
        case SPACE_TO_SAVE_SILVER:
            return Util::Commify(amount);
    }
    // Reached when resultType matches no case above, as the switch has no default.
    return {};
}

std::string_view TownUtil::GetFarmName(int townId) { return PlantName(townId, TownBuildingType::FOOD_PLANT); }
std::string_view TownUtil::GetMarketName(int townId) {
    return PlantName(townId, TownBuildingType::SILVER_PLANT);
}
EnumData::FoodPlantType TownUtil::GetFoodPlantType(int townId) {
    return PlantTypeOf<EnumData::FoodPlantType>(townId, TownBuildingType::FOOD_PLANT);
}
EnumData::SilverPlantType TownUtil::GetSilverPlantType(int townId) {
    return PlantTypeOf<EnumData::SilverPlantType>(townId, TownBuildingType::SILVER_PLANT);
}

// ---- Plunder

int TownUtil::GetPlunderPointEachTown(int townId) {
    const Town* const town = Rows<Town>()[townId];
    // A lower grade number means a bigger town and more points: grade 0 gives 70, grade 4 gives
    // 30.
    return town ? 70 - 10 * town->grade : 0;
}
int TownUtil::GetOwnPlunderPoint(int townId, float occupationPct) {
    // The fraction is dropped: a town worth 50 points, held at 33.3 percent, gives 16.65 and so
    // 16.
    return TruncToInt(static_cast<float>(GetPlunderPointEachTown(townId)) * occupationPct / 100);
}

// ---- Popularity

int TownUtil::GetPopularityUnitIncrease(PopularityRecoveryType recoverType) {
    // The type must be one of the four in recoveries; the last of them gains nothing and costs
    // nothing.
    return recoveries[ToInt(recoverType)].increase;
}
int TownUtil::GetPopularityUnitCost(PopularityRecoveryType recoverType) {
    return recoveries[ToInt(recoverType)].cost;
}

int Util::GetTownPopularityGrade(int townGrade, int popularity) {
    const auto& sections = PopularitySections(townGrade);
    // Grade g starts at sections[g], which must ascend. With sections 0, 100, 300, a popularity of
    // 100 has two starts at or below it, hence grade 1. The max keeps a value below the first
    // start at grade 0.
    return std::max(0, static_cast<int>(std::ranges::upper_bound(sections, popularity) - sections) - 1);
}
// Index 7 is the start of the last of the eight named grades, so the maximum is reached as soon as
// that grade is.
int Util::GetMaxPopularity(int townGrade) { return PopularitySections(townGrade)[7]; }
int Util::GetPopularityOfGrade(int townGrade, int popularityGrade) {
    // Only the town grade is clamped; popularityGrade must be a valid index of the row.
    return PopularitySections(townGrade)[popularityGrade];
}
std::string_view Util::GetPopularityGradeString(int popularityGrade) {
    constexpr std::string_view names[] = {"보통", "인정", "관심", "긍정", "호평", "존경", "칭송", "흠모"};
    // A grade out of range is shown as the lowest one.
    return names[popularityGrade >= 0 && popularityGrade < 8 ? popularityGrade : 0];
}

// ---- Kinds of towns

std::string_view Util::GetTownGradeDesc(EnumData::TownGrade grade) {
    static constexpr std::string_view names[] = {"초대형", "대형", "중형", "소형", "초소형"};
    // The unsigned cast turns a negative grade into a huge number, so the single comparison below
    // rejects both ends.
    const auto place = static_cast<std::size_t>(ToInt(grade));
    return place < std::size(names) ? names[place] : "데이터없음";
}
std::string_view Util::GetTownCategoryDesc(int townId) {
    static constexpr std::string_view names[] = {"관문",     "토성",     "항구", "산",   "깃발",
                                                 "자연재해", "지하던전", "구출", "운영", "보스"};
    const Town* const town = Rows<Town>()[townId];
    // Type 0 towns are described by their size; the names above belong to the types from 1 on, so
    // type 3 takes names[2].
    if (town && town->type == 0) return GetTownGradeDesc(EnumData::TownGrade{town->grade});
    // A missing town becomes -1, which the cast makes too large for any name, and the fallback
    // text is returned.
    const auto place = static_cast<std::size_t>(town ? town->type - 1 : -1);
    return place < std::size(names) ? names[place] : "데이터없음";
}
int Util::GetTownIdFromBattleMapId(int battleMapId) {
    // When towns share a battle map, the first one found is returned.
    const Town* const town = Rows<Town>().First(&Town::battleMap, battleMapId);
    return town ? town->id : 0;
}
std::string_view Util::GetTownInfoSortingLabel(EnumData::TownSortType type) {
    static constexpr std::string_view labels[] = {"거점 이름", "태수 효과", "장수 배치", "군량 생산 LV",
                                                  "은전 생산 LV"};
    const auto place = static_cast<std::size_t>(ToInt(type));
    // Unlike the descriptions above, an unknown type throws here and has no fallback text.
    if (place >= std::size(labels)) throw std::invalid_argument("처리되지 않은 정렬타입");
    return labels[place];
}

int Util::CalculateTowerLevel(std::uint64_t uid, int rank) {
    constexpr int research = 2501016, firstRank = 25;
    // Each rank above 25 adds a level to the feature's value: value 3 at rank 28 gives 6, at rank
    // 20 it stays 3. A sum below 1 still gives level 1.
    return std::max(1, Features::Manager::GetValue(research, uid) + std::max(0, rank - firstRank));
}
