// Computes a hero's stats and points.

#include "core/battle/running_battle.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/rounding.h"
#include "data/condition_util.h"
#include "data/job_util.h"
#include "data/kinds.h"
#include "data/tables/battle_maps.h"
#include "data/tables/items.h"
#include "data/tables/jobs.h"
#include "data/tables/units.h"
#include "player/land/tech_effect_judgment.h"
#include "player/land/user_town.h"
#include "player/units/lasting_stats.h"
#include "player/units/user_unit.h"
#include "world/map/world_map_control_flow.h"

using EnumData::Conditions;
using enum EnumData::UnitResType;

// ---- Stats

static void AddPercent(int& stat, int percent) {
    // Integer division drops the fraction: 55 with 10 percent becomes 60.
    if (percent != 0) stat = stat * (percent + 100) / 100;
}

// Builds the stats in layers: starting stats with reinforcement and relations, percent bonuses,
// equipment, passives, then conditions. Each layer is worked out from the sum of those before it,
// so changing the order changes the results. The layers gather in a local object, so whoever reads
// m_stats on the way gets the previous values.
void UserUnit::UpdateStatCache() {
    const TroopStat before = m_stats.troopStat;
    {
        // Lasts to the end of the inner block, so the update no longer counts as running when
        // onChangedStat is raised.
        const Busy busy(m_updatingStat);
        InitHpmpMax();
        const Unit& row = *m_unitInfo;
        const JobType& line = *m_jobDesc;
        const TroopStat cap = Util::GetMostTroopStat(line);
        UnitStats stats;

        const GeneralStat& training = trainStatByLevelMode();
        stats.basicStat = Util::GetBasicStat(row, training);
        const auto initial = [&](const GeneralStat& general) {
            TroopStat stat = Util::GetInitTroopStat(general, line, level(), training);
            stat.move = job()->move;
            return stat;
        };
        const TroopStat first = initial(stats.basicStat + m_buffStat);
        stats.generalStat = Util::GetBasicStat(row, training, INT_MAX) + m_buffStat;
        const TroopStat reinforced = Util::GetReinforcedTroopsStat(jobType(), reinforceLevel());

        // A dragon's eye shuts off the hero's treasures.
        const bool isSealed = HasConditions(Conditions::DRAGON_EYE_ID);
        // Rune stats are counted as equipment, so percent bonuses don't raise them.
        TroopStat equipment = runeStat();
        // Goes through the slots by number up to KitTreasure. A slot numbered after it would not
        // be counted.
        for (int i = 0; i <= ToInt(EquipSlot::KitTreasure); ++i) {
            const auto slot = static_cast<EquipSlot>(i);
            const ItemPointer& item = GetEquipment(slot);
            if (item && !(isSealed && IsTreasure(slot))) equipment += item->stat();
        }

        // Percent bonuses apply before equipment is added: 200 atk with 10 percent and an item of
        // 50 make 270, not 275.
        TroopStat core = first + reinforced + relationStat;
        AddPercent(core.atk, addPct.atk);
        AddPercent(core.def, addPct.def);
        AddPercent(core.inte, addPct.inte);
        AddPercent(core.agi, addPct.agi);
        AddPercent(core.mor, addPct.mor);
        const TroopStat base = core + equipment;
        TroopStat adjust = Util::AdjustStatBySpAction(*this, base);
        // Carries the last in-battle part over, since the block below replaces it only during a
        // battle in which the hero has unitData.
        stats.troopStatInBattle = m_stats.troopStatInBattle;
        if (runningBattle.controlStatus && unitData) {
            stats.troopStatInBattle =
                Util::AdjustStatBySpActionInBattle(*this, base + adjust, unitData->LookAround());
            adjust += stats.troopStatInBattle;
        }
        // Conditions come last and are given the sum with passives included, so they act on what
        // the passives have already changed.
        adjust += Util::AdjustStatByCondition(*this, base + adjust);

        stats.troopStatWithoutAdjust = TroopStat::Min(cap, base);
        stats.troopStatAdjust = TroopStat::Min(cap, adjust);
        stats.troopStatWithoutBuff = TroopStat::Min(cap, first + reinforced);
        stats.troopStatBuff = TroopStat::Min(cap, equipment + stats.troopStatAdjust);
        // The sum is capped again, because two parts within the cap can exceed it together. With a
        // cap of 500, 450 and 100 give 500, while 450 and -480 give 0 instead of -30.
        stats.troopStat =
            TroopStat::Max(0, TroopStat::Min(cap, stats.troopStatWithoutAdjust + stats.troopStatAdjust));

        // Guild war stats start without m_buffStat and leave out equipment. Runes and passives
        // enter as points instead.
        stats.GuildWarTroopStatNoBuff = initial(stats.basicStat) + reinforced;
        stats.GuildWarTroopStat = Util::GetGuildWarTroopStat(stats.GuildWarTroopStatNoBuff, line,
                                                             GetUsedPassivePoint(), GetRunePoint());

        // Move keeps its own value. Both derived parts are worked out again so that they still add
        // up to the new stats: a best of 300 over 180 without adjustment leaves an adjustment of
        // 120.
        if (HasActiveSpAction(spAction::STAT_WAKEUP)) {  // all stats become as good as the best
            const int best = stats.troopStat.GetPrimaryStat();
            stats.troopStat = {best, best, best, best, best, stats.troopStat.move};
            stats.troopStatAdjust = stats.troopStat - stats.troopStatWithoutAdjust;
            stats.troopStatBuff = stats.troopStat - stats.troopStatWithoutBuff;
        }
        m_stats = stats;
    }
    m_statCacheVersion = m_statVersion;  // changes made on the way count as seen
    // An update that ends with the same stats raises nothing. Listeners run after the new stats
    // and their version are stored.
    if (before != m_stats.troopStat) onChangedStat.Raise(*this);
}

void UserUnit::SetBuffStat(const GeneralStat& stat) {
    // Replaces the former buff. It enters before general stats are turned into troop stats, so it
    // passes through the same formula as the hero's own.
    m_buffStat = stat;
    InvalidateStat();
}
// The tech bonus is added on reading and isn't part of troopStat, so combatPower leaves it out.
int UserUnit::atk() const { return TechEffectJudgment::GetIncreasedAtkAsTech(uid, *job(), troopStat().atk); }
TroopStat UserUnit::GetTechTroopsStat() const {
    return {TechEffectJudgment::GetIncreasedAtkAsTech(uid, *job(), 0), 0, 0, 0, 0, 0};
}
int UserUnit::move() const {
    const int move = troopStat().move;
    const auto holds = [this](Conditions id) { return HasConditions(id); };
    // Checked before the weather, so that no weather adjustment can let a held hero move.
    if (std::ranges::any_of(ConditionUtil::holding, holds) || (unitData && unitData->IsNoMoveUnit()))
        return 0;
    return Util::AdjustMoveByWeather(move, jobType());
}
int UserUnit::combatPower() const { return troopStat().CalcCombatPower(jobStyle()); }
int UserUnit::nonCombatPower() const {
    return (troopStat() - troopStatInBattle()).CalcCombatPower(jobStyle());
}

// ---- Training

void UserUnit::SetTrainStat(const GeneralStat& stat) {
    const int most = GetMaxTrainStatByLevelMode();
    m_custom.trainStat = {std::min(stat.str, most), std::min(stat.cha, most), std::min(stat.wis, most),
                          std::min(stat.dex, most), std::min(stat.luck, most)};
}
void UserUnit::SetTrainStatByLevelMode(const GeneralStat& stat) {
    // Only training for the custom level mode is capped; the real training is stored as given.
    useCustomLevelMode() ? SetTrainStat(stat) : void(m_real.trainStat = stat);
    InvalidateStat();
}
int UserUnit::GetUnitConsumptionCost(int jobLevel) const {
    // A uid of 0 counts as arena even outside an arena battle, as it does in InitHpmpMax. The
    // arena cost goes by level() and ignores jobLevel.
    const bool isInArena = useCustomLevelMode() && (uid == 0 || TheBattle().isArenaMode());
    return isInArena ? Util::GetArenaUnitCost(*m_unitInfo, level())
                     : Util::GetUnitCost(*m_unitInfo, jobLevel);
}
int UserUnit::maxTrainStatByUnitCost() const {
    const auto most = [this](int jobLevel) {
        return Util::GetMaxTrainStatByUnitCost(GetUnitConsumptionCost(jobLevel), jobLevel);
    };
    // In custom level mode the lower limit wins: 80 at the real job level and 100 at the current
    // one give 80.
    return useCustomLevelMode() ? std::min(most(realJobLevel()), most(jobLevel())) : most(jobLevel());
}
int UserUnit::GetMaxTrainStatByLevelMode() const {
    return maxTrainStatByUnitCost() + Util::GetMaxTrainStatByJobLevel(std::min(realJobLevel(), jobLevel()));
}

// ---- Points

void UserUnit::UnitRes::Set(UnitResType type, int value) {
    const auto place = static_cast<std::size_t>(ToInt(type));
    // The new value is stored before OnChangedRes runs, so listeners read it, and setting an equal
    // value raises nothing. A type outside the array is ignored; a negative one turns into a huge
    // index and fails the same test.
    if (place < m_res.size() && std::exchange(m_res[place], value) != value) m_ownerUnit.OnChangedRes(type);
}
void UserUnit::OnChangedRes(UnitResType type) {
    // Some passives go by the remaining points.
    const auto isActive = [this](spAction id) { return HasActiveSpAction(id); };
    // Stats are invalidated only for heroes with one of these passives, so for others a change of
    // points costs no new computation. This comes before the callback, so that listeners don't
    // read outdated stats.
    if ((type == HP && std::ranges::any_of(std::array{spAction::TOUGHFIGHT, spAction::NORIVAL_IN_WORLD,
                                                      spAction::NORIVAL_HISTORY, spAction::VETERAN,
                                                      spAction::WARRIOR, spAction::ANGER},
                                           isActive)) ||
        (type == MP &&
         std::ranges::any_of(std::array{spAction::NORIVAL_IN_COUNTRY, spAction::HIGH_MP_DEF}, isActive)))
        InvalidateStat();
    resChangeCallback.Raise(*this, type);
}

const UserUnit::UnitRes& UserUnit::maxRes() const {
    // Setting a maximum raises callbacks, and a listener may ask for maxRes() again. While the
    // update runs, it gets the values so far instead of starting another one.
    if (m_maxResCacheVersion != m_statVersion && !m_updatingMaxRes) {
        auto& self = const_cast<UserUnit&>(*this);
        const Busy busy(self.m_updatingMaxRes);
        self.InitHpmpMax();
        // Read after InitHpmpMax, because setting the maxima can invalidate the stats through
        // OnChangedRes. A version taken earlier could be outdated at once.
        self.m_maxResCacheVersion = m_statVersion;
    }
    return m_maxRes;
}
bool UserUnit::IsInFullStrength() const {
    using enum EnumData::UnitResType;
    return std::ranges::none_of(std::array{HP, MP, EP},
                                [this](UnitResType type) { return m_res[type] < maxRes()[type]; });
}
float UserUnit::GetResPercentage(UnitResType type) const {
    const int most = maxRes()[type];
    // A maximum of 0 counts as full, which also avoids dividing by zero.
    return most == 0 ? 1 : static_cast<float>(m_res[type]) / static_cast<float>(most);
}

void UserUnit::InitHpmpMax() {
    // Fixed maxima replace the whole computation for HP and MP, including caps, game mode and
    // conditions.
    if (m_fixedMaxRes) {
        m_maxRes.Set(HP, m_fixedMaxRes->maxHp);
        m_maxRes.Set(MP, m_fixedMaxRes->maxMp);
        m_maxRes.Set(EP, m_unitInfo->ep);
        return;
    }
    struct Passives {
        spAction flat, total, percent;
    };
    // Both percentages go by the base, not by the running sum. A base of 1000 with 50 from runes,
    // 100 flat, a passive of 10 percent and 5 added percent makes 1000 + 50 + 100 + 100 + 50 =
    // 1300.
    const auto withBonus = [this](int base, const Passives& ids, int addedPercent, int ofRunes) {
        int sum = base + ofRunes;
        if (const auto* const passive = GetOwnSpAction(ids.flat)) sum += passive->spActionValue();
        if (const auto* const passive = GetOwnSpAction(ids.total)) sum += passive->GetExpectedSpActionValue();
        if (const auto* const passive = GetOwnSpAction(ids.percent))
            sum += RoundToInt(static_cast<float>(base * passive->spActionValue()) * 0.01f);
        return sum + base * addedPercent / 100;
    };

    const int baseHp = m_unitInfo->hp + job()->hpPlus * level();
    const auto castle = m_jobDesc->id == Ids::gate ? DefendedTown() : nullptr;
    const int ofWalls = castle ? castle->GetFunctionValue(EnumData::TownBuildingType::CASTLE) : 0;
    // Tech and castle are percentages of the base HP. With 5 and 10 on a base of 2000 they add
    // 300. The castle counts only for the gate of a defended town.
    const int byTech = (TechEffectJudgment::GetValue_2501010(m_jobDesc->id, uid) + ofWalls) * baseHp / 100;
    // The job's maxHp caps the sum here, before the steps below, so the final maximum can still
    // exceed it.
    const int total =
        std::min(withBonus(baseHp, {spAction::ASS_HP, spAction::ASS_HP_RUNE, spAction::ASS_HP_PCT}, addPct.hp,
                           runeRes(HP)) +
                     byTech,
                 m_jobDesc->maxHp);
    // Who is only looked at as a fighter of the arena is seen by its rules.
    const bool isOfArena = uid == 0 && useCustomLevelMode();
    const auto mode = isOfArena ? EnumData::BattleMode::Arena : TheBattle().battleMode();
    const GameModeRule* const rule = Rows<GameModeRule>()[ToInt(mode)];
    const auto factor = [](int tenThousandths) { return static_cast<float>(tenThousandths) / 10000; };
    // The part by level grows from nothing at level 1 to its full size at level 99. Factors of
    // 10000 and 5000 give 1.0 at level 1, 1.25 at level 50 and 1.5 at level 99.
    const float multiplier = rule ? factor(rule->multipleHPBase) +
                                        factor(rule->multipleHPByLv) * (static_cast<float>(level() - 1) / 98)
                                  : 1;
    int hp = FloorToInt(multiplier * static_cast<float>(total));
    if (const auto& overcharged = FindUnitCondition(Conditions::OVERCHARGED)) {
        const int more = hp + FloorToInt(static_cast<float>(hp) * 0.5f);
        // Keeps the maximum without and with the condition: 1001 HP stores 1001 and 1501. The
        // passive below is applied later and isn't in these numbers.
        overcharged->customValues = {hp, more};
        hp = more;
    }
    // This value is a multiplier, not a percentage: 3 turns 1500 HP into 4500.
    if (const auto* const passive = GetOwnSpAction(spAction::BATTLE_ASS_HP)) hp *= passive->spActionValue();
    m_maxRes.Set(HP, hp);

    // Only the maximum of the hero's own resource is updated; the other keeps its value. MP gets
    // neither the tech bonus nor the game mode's factor.
    if (resourceType() == ToInt(MP)) {
        const int baseMp = m_unitInfo->mp + job()->mpPlus * level();
        m_maxRes.Set(
            MP, std::min(withBonus(baseMp, {spAction::ASS_MP, spAction::ASS_MP_RUNE, spAction::ASS_MP_PCT},
                                   addPct.mp, runeRes(MP)),
                         m_jobDesc->maxMp));
    } else if (resourceType() == ToInt(EP)) {
        m_maxRes.Set(EP, m_unitInfo->ep);
    }
}

void UserUnit::SetStat(bool reset) {
    // Must come before the refill, which copies the new maxima.
    InitHpmpMax();
    if (reset)
        for (const UnitResType type : {HP, MP, EP}) m_res.Set(type, m_maxRes[type]);
    // Fixed points are set after the refill so that they win over it. The exchange empties them,
    // so they apply once and a later reset fills up to the maximum again.
    if (m_fixedHp) m_res.Set(HP, *std::exchange(m_fixedHp, std::nullopt));
    if (m_fixedMp) m_res.Set(MP, *std::exchange(m_fixedMp, std::nullopt));
    InvalidateStat();
}
// The fixed maxima hold for each later InitHpmpMax, while hp and mp wait for the next SetStat.
// Passing -1 for either leaves those points to SetStat, and 0 is a real amount.
void UserUnit::SetFixedMaxHpMp(int maxHp, int maxMp, int hp, int mp) {
    constexpr int none = -1;
    m_fixedMaxRes = {maxHp, maxMp};
    m_fixedHp = hp == none ? std::nullopt : std::optional(hp);
    m_fixedMp = mp == none ? std::nullopt : std::optional(mp);
}
