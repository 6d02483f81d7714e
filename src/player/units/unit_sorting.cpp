/*
 * Maps each sort type to a label, a comparison and the value to show. SortingOf holds the general
 * table, and GuildWarSortingOf overrides its five troop stats; other types fall back to the
 * general table in guild wars too. The comparisons in the tables run in one direction, and
 * Directed turns them round for lists. The functions for the coming battle chain such comparisons:
 * each later key is asked only when the earlier ones return 0.
 */
#include "player/units/unit_sorting.h"

#include "battle/deck/battle_modes.h"
#include "core/battle/scene_data_pipe.h"
#include "core/texts/localized_text.h"
#include "core/texts/number_util.h"
#include "data/tables/items.h"
#include "data/tables/jobs.h"
#include "player/units/compare_func.h"
#include "player/units/user_unit.h"

using EnumData::BattleMode;
using Util::SortType;
using Util::UnitComparison;

namespace {

struct Sorting {
    std::string_view label;
    UnitComparison compare;  // null for types that only have a label
    // A plain function pointer, so the table can take only captureless lambdas and functions; the
    // templates below make one function for each getter, stat or slot.
    std::string (*value)(const UserUnit&);
};

template <auto number>
std::string Number(const UserUnit& unit) {
    return Util::Commify((unit.*number)());
}
template <int TroopStat::*stat>
std::string GuildWarStat(const UserUnit& unit) {
    return std::to_string(unit.GuildWarTroopStat().*stat);
}
// Takes a row of any table with a name; a missing row gives an empty string instead of a crash.
std::string NameOf(const auto* row) { return row ? std::string(row->name) : std::string(); }
template <EnumData::ItemSlotType slot>
std::string Equipment(const UserUnit& unit) {
    return std::string(unit.GetEquipmentName(slot));
}
// Goes from the unit to its hero and from there to the character type. A gap at either step ends
// in an empty name.
std::string CharTypeName(const UserUnit& unit) {
    const Hero* const hero = Rows<Hero>()[unit.unitInfo()->heroId];
    return NameOf(hero ? Rows<CharType>()[hero->charType] : nullptr);
}

// A new sort type needs its row at the position of its number, or all types after it get the wrong
// label and order.
const Sorting& SortingOf(SortType type) {
    using namespace CompareFunc;
    using enum EnumData::ItemSlotType;
    // The index is the number of the sort type.
    static const Sorting sortings[] = {
        {"레벨", ByUserUnitLevel, Number<&UserUnit::level>},
        {"이름", ByUserUnitName, [](const UserUnit& unit) { return NameOf(unit.unitInfo()); }},
        {"전투력", ByUserUnitCombatPower, Number<&UserUnit::combatPower>},
        {"기력", ByUserUnitEnergy, Number<&UserUnit::energy>},
        {"COST", ByUserUnitCost, Number<&UserUnit::unitConsumptionCost>},
        {"공격력", ByUserUnitAtk, Number<&UserUnit::atk>},
        {"정신력", ByUserUnitInt, Number<&UserUnit::inte>},
        {"방어력", ByUserUnitDef, Number<&UserUnit::def>},
        {"순발력", ByUserUnitAgi, Number<&UserUnit::agi>},
        {"사기", ByUserUnitMor, Number<&UserUnit::mor>},
        {"이동력", ByUserUnitMove, Number<&UserUnit::move>},
        {"무력", ByUserUnitStr, Number<&UserUnit::str>},
        {"지력", ByUserUnitWis, Number<&UserUnit::wis>},
        {"통솔력", ByUserUnitCha, Number<&UserUnit::cha>},
        {"민첩성", ByUserUnitDex, Number<&UserUnit::dex>},
        {"행운", ByUserUnitLuck, Number<&UserUnit::luck>},
        {"병종", ByUserUnitJob, [](const UserUnit& unit) { return NameOf(unit.job()); }},
        {"성격", ByUserUnitCharType, CharTypeName},
        {"계열", ByUserUnitJobType, [](const UserUnit& unit) { return NameOf(unit.jobDesc()); }},
        {"배치", ByUserUnitDefenseTown, [](const UserUnit& unit) { return unit.m_defenseTownName; }},
        {"무기", ByUserUnitWeapon, Equipment<WEAPON>},
        {"방어구", ByUserUnitArmor, Equipment<ARMOR>},
        {"보조구", ByUserUnitKit, Equipment<KIT>},
        {"보물1", ByUserUnitWeaponTreasure, Equipment<WEAPON_TREASURE>},
        {"보물2", ByUserUnitArmorTreasure, Equipment<ARMOR_TREASURE>},
        {"보물3", ByUserUnitKitTreasure, Equipment<KIT_TREASURE>},
        {"적군 등장 LV", nullptr, nullptr},
        {"난이도", nullptr, nullptr},
        {"장착 효과", ByUserUnitPassivePoint, Number<&UserUnit::GetEquippedPassivePoint>},
        {"교본 사용", ByUserUnitTrainingPoint, Number<&UserUnit::currentTotalTrainCountByLevelMode>},
    };
    // A negative type turns into a huge index here, so the one check below catches both ends.
    const auto place = static_cast<std::size_t>(ToInt(type));
    if (place >= std::size(sortings)) throw std::invalid_argument("처리되지 않은 정렬타입");
    return sortings[place];
}
// For callers that need more than the label. The rows without a comparison have no value function
// either, so testing one of the two is enough.
const Sorting& UsableSortingOf(SortType type) {
    const Sorting& sorting = SortingOf(type);
    if (!sorting.compare) throw std::invalid_argument("처리되지 않은 정렬타입");
    return sorting;
}

// The sortings by troop stats in guild wars, from ATK to MOR; null for other types.
const Sorting* GuildWarSortingOf(SortType type) {
    using namespace CompareFunc;
    // The rows have to follow the order of the sort types from ATK to MOR, because the index is
    // the distance from ATK: the type two after ATK gets the third row, defence. The labels are
    // empty since GetSortingLabel reads only the general table.
    static const Sorting sortings[] = {
        {"", ByUserUnitGuildWarAtk, GuildWarStat<&TroopStat::atk>},
        {"", ByUserUnitGuildWarInt, GuildWarStat<&TroopStat::inte>},
        {"", ByUserUnitGuildWarDef, GuildWarStat<&TroopStat::def>},
        {"", ByUserUnitGuildWarAgi, GuildWarStat<&TroopStat::agi>},
        {"", ByUserUnitGuildWarMor, GuildWarStat<&TroopStat::mor>},
    };
    return type >= SortType::ATK && type <= SortType::MOR ? &sortings[ToInt(type) - ToInt(SortType::ATK)]
                                                          : nullptr;
}

UnitComparison Directed(UnitComparison compare, bool ascending) {
    if (ascending) return compare;
    // Swapping the heroes reverses the order while equal heroes still give 0, on which the chained
    // comparisons rely.
    return [compare = std::move(compare)](const UserUnit& x, const UserUnit& y) { return compare(y, x); };
}

}  // namespace

namespace Util {

std::string_view GetSortingLabel(SortType type) { return SortingOf(type).label; }
std::string GetSortingValue(const UserUnit& unit, SortType type) { return UsableSortingOf(type).value(unit); }
std::string GetSortingValue(const UserUnit& unit, EnumData::ChangeMayorSortFilter type) {
    return type == EnumData::ChangeMayorSortFilter::LV ? LocalizedText("LV {0}", unit.level()).Build() : "";
}
std::string GetGuildWarSortingValue(const UserUnit& unit, SortType type) {
    const Sorting* const own = GuildWarSortingOf(type);
    return (own ? *own : UsableSortingOf(type)).value(unit);
}

// The reference points into a static table and stays valid until the program ends.
const UnitComparison& GetSortingFunc(SortType type) { return UsableSortingOf(type).compare; }
const UnitComparison& GetGuildWarSortingFunc(SortType type) {
    const Sorting* const own = GuildWarSortingOf(type);
    return (own ? *own : UsableSortingOf(type)).compare;
}

UnitComparison GetSortingTileJobDefensePositive(SortType type, bool reverse, int tileId) {
    const BattleMode mode = TheBattle().battleMode();
    // Directed takes reverse as its ascending flag. With reverse false, heroes at levels 30 and 50
    // are compared the other way round, and 50 comes first.
    UnitComparison ordered =
        Directed(mode == BattleMode::GuildWar ? GetGuildWarSortingFunc(type) : GetSortingFunc(type), reverse);
    const auto ground = GetBattleGround(mode);
    if (!ground) return ordered;
    // The mode and the ground are captured by value, so the comparison keeps to the battle for
    // which it was made, even if the mode changes later.
    return [=](const UserUnit& x, const UserUnit& y) {
        if (const int order = ordered(x, y)) return order;
        // If the ground favours x but not y, 0 - 1 gives -1 and x comes first. This doesn't pass
        // through Directed, so favoured heroes lead in both directions.
        return y.IsTileJobDefensePositive(mode, *ground, tileId) -
               x.IsTileJobDefensePositive(mode, *ground, tileId);
    };
}
UnitComparison GetSortingLevelAndTileJobDefensePositive(SortType type, bool reverse, int tileId) {
    UnitComparison byLevel = GetSortingTileJobDefensePositive(SortType::LEV, reverse, tileId);
    // With level as the type, a further comparison by level could only return 0 again.
    if (type == SortType::LEV) return byLevel;
    return [byLevel = std::move(byLevel), then = Directed(GetSortingFunc(type), reverse)](const UserUnit& x,
                                                                                          const UserUnit& y) {
        const int order = byLevel(x, y);
        // The ground is already part of byLevel, so the type decides only among heroes equal in
        // both level and ground.
        return order != 0 ? order : then(x, y);
    };
}

UnitComparison GetSortingCompetitionPickUnits() {
    return CompareFunc::By([](const UserUnit& unit) {
        // The largest int puts heroes without a place behind all picks and makes them equal among
        // themselves. The place is read from the battle at each call, so the comparison follows
        // changes to the picks.
        return TheBattle().GetBFIndex(unit.srl).value_or(std::numeric_limits<int>::max());
    });
}

}  // namespace Util
