// The orders in which screens and battles list heroes, items, guild members, missions. A comparison is below
// 0 when its first argument stands first, 0 when the two may stay as they are.
//
//     CompareFunc::Sort(heroes, CompareFunc::ByUserUnitLevel);
//
// The orders go from the least to the greatest unless told otherwise; a screen turns the list round.
#pragma once

#include <algorithm>
#include <string_view>

#include "core/texts/localization.h"
#include "data/tables/units.h"
#include "player/units/effect_bonus.h"

namespace CompareFunc {

// Sorts objects or pointers to them; equal ones keep their order.
template <class List, class Comparison>
void Sort(List& list, Comparison comparison) {
    // stable_sort only asks whether x stands before y, so an order of 0 or above becomes false.
    // Elements that compare as 0 stay as the list held them, which lets a caller sort twice, by
    // the lesser order first.
    std::ranges::stable_sort(list, [&](const auto& x, const auto& y) {
        // The element type decides this at compile time, so one comparison serves a list of heroes
        // as well as a list of pointers to them. The pointers aren't tested: such a list must hold
        // no null.
        if constexpr (requires { *x; }) {
            return comparison(*x, *y) < 0;
        } else {
            return comparison(x, y) < 0;
        }
    });
}

template <class Key>
int Compare(const Key& x, const Key& y) {
    // Keys that convert to a string_view are compared as texts by Localization, not by their own
    // <.
    if constexpr (std::convertible_to<const Key&, std::string_view>) {
        return Localization::CompareTexts(x, y);
    } else {
        // Needs nothing but <, so booleans and unsigned numbers work too, and no subtraction of
        // keys can overflow. For 3 and 5 this is 0 - 1 = -1, for true and false 1 - 0 = 1.
        return (y < x) - (x < y);
    }
}

// Compares by one key after the other, as long as the earlier ones are equal.
template <class... Keys>
constexpr auto By(Keys... keys) {
    // The keys are copied into the comparison, so it can be kept as a constant or returned from a
    // function. They run again for both arguments at each comparison; a costly key makes a long
    // sort slow.
    return [=](const auto& x, const auto& y) {
        // The fold below stops at the first key that tells the two apart, and order keeps that
        // result. Levels 5 and 5 give 0, then ids 7 and 9 give -1, and later keys aren't asked.
        int order = 0;
        (void)((order = Compare(keys(x), keys(y))) || ...);
        return order;
    };
}
template <class Comparison>
constexpr auto Descending(Comparison comparison) {
    // Swapping the arguments turns round the tie-breakers along with the first key, while equal
    // elements still give 0 and keep their order in Sort. Reversing the finished list would turn
    // those round as well.
    return [=](const auto& x, const auto& y) { return comparison(y, x); };
}

// ---- Items

inline constexpr auto ByUserItemType =
    By([](auto& item) { return item.itemInfo->itemType; }, [](auto& item) { return item.itemInfo->id; });
inline constexpr auto ByUserItemName = By([](auto& item) { return Localization::Get(item.itemInfo->name); });
// Takes pointers; a null pointer stands last.
inline constexpr auto ByUserItem = [](const auto& x, const auto& y) {
    // Two nulls give 0. With only x null this is Compare(true, false) = 1, so x goes behind y.
    // Inside Descending, or in a list turned round, the nulls come first instead.
    if (!x || !y) return Compare(!x, !y);
    return By([](auto& item) { return item.itemInfo->tier; }, [](auto& item) { return item.id; })(*x, *y);
};

// ---- Heroes

inline constexpr auto ByUserUnitCombatPower = By([](auto& unit) { return unit.combatPower(); });
inline constexpr auto ByUserUnitLevel = By([](auto& unit) { return unit.level(); });
inline constexpr auto ByUserUnitEnergy = By([](auto& unit) { return unit.energy(); });
inline constexpr auto ByUserUnitStr = By([](auto& unit) { return unit.str(); });
inline constexpr auto ByUserUnitCha = By([](auto& unit) { return unit.cha(); });
inline constexpr auto ByUserUnitWis = By([](auto& unit) { return unit.wis(); });
inline constexpr auto ByUserUnitDex = By([](auto& unit) { return unit.dex(); });
inline constexpr auto ByUserUnitLuck = By([](auto& unit) { return unit.luck(); });
inline constexpr auto ByUserUnitAtk = By([](auto& unit) { return unit.atk(); });
inline constexpr auto ByUserUnitInt = By([](auto& unit) { return unit.inte(); });
inline constexpr auto ByUserUnitDef = By([](auto& unit) { return unit.def(); });
inline constexpr auto ByUserUnitAgi = By([](auto& unit) { return unit.agi(); });
inline constexpr auto ByUserUnitMor = By([](auto& unit) { return unit.mor(); });
inline constexpr auto ByUserUnitMove = By([](auto& unit) { return unit.move(); });
inline constexpr auto ByUserUnitGuildWarAtk = By([](auto& unit) { return unit.GuildWarTroopStat().atk; });
inline constexpr auto ByUserUnitGuildWarInt = By([](auto& unit) { return unit.GuildWarTroopStat().inte; });
inline constexpr auto ByUserUnitGuildWarDef = By([](auto& unit) { return unit.GuildWarTroopStat().def; });
inline constexpr auto ByUserUnitGuildWarAgi = By([](auto& unit) { return unit.GuildWarTroopStat().agi; });
inline constexpr auto ByUserUnitGuildWarMor = By([](auto& unit) { return unit.GuildWarTroopStat().mor; });
inline constexpr auto ByUserUnitJob = By([](auto& unit) { return unit.jobID(); });
inline constexpr auto ByUserUnitJobType = By([](auto& unit) { return unit.jobType(); });
inline constexpr auto ByUserUnitCost = By([](auto& unit) { return unit.unitConsumptionCost(); });
// Unlike the number orders above, this one runs from the last name to the first, so a list that a
// screen turns round reads forwards.
inline constexpr auto ByUserUnitName = Descending(By([](auto& unit) { return unit.localizedName(); }));
inline constexpr auto ByUserUnitCharType = By([](auto& unit) {
    const Hero* const hero = Rows<Hero>()[unit.unitInfo()->heroId];
    // A hero without a row in the table sorts as type 0.
    return hero ? hero->charType : 0;
});
// Returning a reference spares a copy of the field at each comparison; a plain auto would return
// by value.
inline constexpr auto ByUserUnitDefenseTown = By([](auto& unit) -> auto& { return unit.m_defenseTownName; });
inline constexpr auto ByUserUnitWeapon = [](auto& x, auto& y) {
    // The pointers go on as they are, since ByUserItem handles null itself: heroes whose
    // weaponItem() is null stand behind the others. The armour, kit and treasure orders below work
    // alike.
    return ByUserItem(x.weaponItem(), y.weaponItem());
};
inline constexpr auto ByUserUnitArmor = [](auto& x, auto& y) {
    return ByUserItem(x.armorItem(), y.armorItem());
};
inline constexpr auto ByUserUnitKit = [](auto& x, auto& y) { return ByUserItem(x.kitItem(), y.kitItem()); };
inline constexpr auto ByUserUnitWeaponTreasure = [](auto& x, auto& y) {
    return ByUserItem(x.equippedWeaponTreItem(), y.equippedWeaponTreItem());
};
inline constexpr auto ByUserUnitArmorTreasure = [](auto& x, auto& y) {
    return ByUserItem(x.equippedArmorTreItem(), y.equippedArmorTreItem());
};
inline constexpr auto ByUserUnitKitTreasure = [](auto& x, auto& y) {
    return ByUserItem(x.equippedKitTreItem(), y.equippedKitTreItem());
};
inline constexpr auto ByUserUnitPassivePoint =
    By([](auto& unit) { return unit.GetEquippedPassivePoint(); }, [](auto& unit) { return unit.level(); });
inline constexpr auto ByUserUnitTrainingPoint =
    By([](auto& unit) { return unit.trainStatByLevelMode().sum(); }, [](auto& unit) { return unit.level(); });
// The best candidates stand first.
inline auto ByUserUnitMayorEffectBonus(int townId) {
    // The town's id is captured by value because the comparison outlives this call. Descending
    // covers both keys, so of two heroes with the same bonus the one with the higher level stands
    // first.
    return Descending(By([=](auto& unit) { return Util::SortTownMayorEffectBonusValue(townId, unit); },
                         [](auto& unit) { return unit.level(); }));
}
inline constexpr auto ByUserUnitKingEffectBonus =
    Descending(By([](auto& unit) { return Util::SortLordEffectBonusValue(unit); },
                  [](auto& unit) { return unit.level(); }));
// Sorts heroes by the town that they defend, the mayor first, then by the secondary comparison.
template <class Comparison>
auto SortDefenseUnits(Comparison secondary) {
    return [=](const auto& x, const auto& y) {
        // The mayor flag is negated because false sorts before true.
        const int order = By(
            [](auto& unit) -> auto& { return unit.m_defenseTownName; },
            [](auto& unit) { return !unit.m_isMayorCached; })(x, y);
        // Only heroes of the same town with the same mayor flag get this far, so a Descending
        // secondary reverses heroes within a town but not the towns.
        return order != 0 ? order : secondary(x, y);
    };
}

// ---- Guild members

inline constexpr auto ByMemberName = By([](auto& member) -> auto& { return member.name; });
inline constexpr auto ByMemberJob = Descending(By([](auto& member) { return member.guildJob; }));
inline constexpr auto ByMemberRank = By([](auto& member) { return member.rank; });
inline constexpr auto ByGuildPoint = By([](auto& member) { return member.guildPoint; });
inline constexpr auto ByTotalContribution = By([](auto& member) { return member.totalContribution; });
inline constexpr auto ByTotalActivityPoint = By([](auto& member) { return member.totalActivityPoint; });
inline constexpr auto ByBattlePoint = By([](auto& member) { return member.combatPower; });
inline constexpr auto ByActionDate = By([](auto& member) { return member.lastPlayedDate; });
inline constexpr auto ByJoinDate = By([](auto& member) { return member.joinDate; });
inline constexpr auto ByRaidRage = By([](auto& member) { return member.dailyRaidRage(); });
inline constexpr auto ByWeeklyRaidRage = By([](auto& member) { return member.weeklyRaidRage(); });
inline constexpr auto ByBeforeWeeklyRaidRage = By([](auto& member) { return member.beforeWeeklyRaidRage(); });
inline constexpr auto ByWeeklyContribution = By([](auto& member) { return member.weeklyContribution(); });
inline constexpr auto ByBeforeWeeklyContribution =
    By([](auto& member) { return member.beforeWeeklyContribution(); });
inline constexpr auto ByWeeklyActivityPoint = By([](auto& member) { return member.weeklyActivityPoint(); });
inline constexpr auto ByBeforeWeeklyActivityPoint =
    By([](auto& member) { return member.beforeWeeklyActivityPoint(); });
// A member without a part in the competition counts as 0.
inline constexpr auto ByCompetitionTierName =
    By([](auto& member) { return member.competitionUserInfo ? member.competitionUserInfo->tier_grade : 0; });
// Since the order goes up, counting as 0 puts members without a part before rank 1.
inline constexpr auto ByCompetitionRank =
    By([](auto& member) { return member.competitionUserInfo ? member.competitionUserInfo->rank : 0; });
inline constexpr auto ByCompetitionPoint =
    By([](auto& member) { return member.competitionUserInfo ? member.competitionUserInfo->point : 0; });
// Here competitionUserInfo only decides whether the points count; they come from the member
// itself, not from that record.
inline constexpr auto ByCompetitionWinningPoint =
    By([](auto& member) { return member.competitionUserInfo ? member.weeklyCompetitionPoint() : 0; });

// ---- Other comparisons

// Units on the battle map from the top down, and from left to right.
inline constexpr auto ByGridPos = By([](auto& unit) { return -unit.object().position().y; },
                                     [](auto& unit) { return unit.object().position().x; });
inline constexpr auto ByTimeBoxOrder =
    By([](auto& box) { return box.order; }, [](auto& box) { return box.id; });
// A completed mission 9 gives the keys false and 9 and stands before an open mission 2 with true
// and 2.
inline constexpr auto ByUserCommonMission =  // completed missions first
    By([](auto& mission) { return !mission.IsCompleted(); }, [](auto& mission) { return mission.missionId; });

}  // namespace CompareFunc
