/*
 * Holds a draft of a hero's trained stats and works out its limits and cost without changing the
 * hero. Begin must come first, as the other calculations read the hero it stores. It works in two
 * modes: training adds to the present values and uses up items or gold, while redistribution deals
 * out the points already trained from the start. Choose keeps each value between GetLeast and
 * GetMost, and the remaining methods derive their answers from the draft and the hero's present
 * state.
 */
#include "heroes/growth/training_plan.h"

#include "core/client_const.h"
#include "player/goods/goods.h"
#include "player/units/user_unit.h"

using Stat = TrainingPlan::Stat;

int TrainingPlan::GetTrainItemId(Stat stat) {
    // The order must match the numbering of Stat, which serves as the index.
    constexpr int manuals[] = {ClientConst::ITEM_STR_UP, ClientConst::ITEM_WIS_UP, ClientConst::ITEM_CHA_UP,
                               ClientConst::ITEM_DEX_UP, ClientConst::ITEM_LUCK_UP};
    return manuals[ToInt(stat)];
}

void TrainingPlan::Begin(std::shared_ptr<const UserUnit> hero, bool redistributes) {
    m_hero = std::move(hero);
    m_redistributes = redistributes;
    m_values = redistributes ? GeneralStat() : m_hero->trainStatByLevelMode();
    m_mayBuy = {};
}

GeneralStat TrainingPlan::change() const { return m_values - m_hero->trainStatByLevelMode(); }

int TrainingPlan::GetLeast(Stat stat) const {
    return m_redistributes ? 0 : m_hero->trainStatByLevelMode()[stat];
}
int TrainingPlan::GetMost(Stat stat) const {
    using namespace ClientConst;
    constexpr int highest[] = {maxStr, maxWis, maxCha, maxDex, maxLuck};
    const int trained = m_hero->trainStatByLevelMode()[stat];
    const int total = m_redistributes ? m_hero->currentTotalTrainCountByLevelMode()
                                      : m_hero->maxTotalTrainCountByLevelMode();
    // Three limits apply: the cap for one stat, the room left in the hero's whole stat, and the
    // points not given to other stats. With a total of 50, a sum of 45 and 10 in this stat, the
    // last one allows 15.
    const int most = std::min({m_hero->GetMaxTrainStatByLevelMode(),
                               trained + std::max(highest[ToInt(stat)] - m_hero->generalStat()[stat], 0),
                               total - m_values.sum() + m_values[stat]});
    // A classic stage dictates a level with a limit of its own; the hero's own limit holds, too.
    const int left = m_redistributes ? INT_MAX
                                     : m_hero->maxTotalTrainCount() - m_hero->currentTotalTrainCount() -
                                           change().sum() + m_values[stat];
    // Never below the least value, as std::clamp in Choose needs ordered bounds.
    return std::max(std::min(most, left), GetLeast(stat));
}

void TrainingPlan::Choose(Stat stat, int value) {
    value = std::clamp(value, GetLeast(stat), GetMost(stat));
    if (!m_redistributes) {
        bool& mayBuy = m_mayBuy[static_cast<std::size_t>(ToInt(stat))];
        const int owned = GetLeast(stat) + Util::GetItemCount(GetTrainItemId(stat));
        if (value <= owned) {
            mayBuy = false;
        } else if (!mayBuy) {
            // Going beyond the owned items takes a deliberate repeat. With 5 trained and 3 items,
            // asking for 12 first stops at 8, asking again at 8 only unlocks buying, and the next
            // request passes. Returning to 8 or less locks it again.
            mayBuy = m_values[stat] == owned;
            value = owned;
        }
    }
    m_values.Set(stat, value);
}

int TrainingPlan::GetRest(Stat stat) const {
    // Negative in training when the draft needs more items than the player has; ToBuy turns that
    // shortage into a purchase.
    return m_redistributes ? m_hero->currentTotalTrainCount() - m_values.sum()
                           : Util::GetItemCount(GetTrainItemId(stat)) - change()[stat];
}
GeneralStat TrainingPlan::ToBuy() const {
    GeneralStat missing;
    for (const Stat stat : stats) missing.Set(stat, m_redistributes ? 0 : std::max(-GetRest(stat), 0));
    return missing;
}
int TrainingPlan::cost() const {
    return m_redistributes ? ClientConst::REDISTRIBUTION_TRAIN_COST
                           : ToBuy().sum() * ClientConst::COST_GOLD_PER_STAT_UP;
}
bool TrainingPlan::usesTicket() const {
    return m_redistributes && Util::GetItemCount(ClientConst::REDISTRIBUTION_TICKET_ID) > 0;
}
bool TrainingPlan::IsReady() const {
    return m_redistributes ? m_values.sum() == m_hero->currentTotalTrainCount() : change().sum() > 0;
}
bool TrainingPlan::IsOther() const {
    const GeneralStat difference = change();
    return std::ranges::any_of(stats, [&](Stat stat) { return difference[stat] != 0; });
}
bool TrainingPlan::IsOld() const {
    const GeneralStat difference = change();
    // Choose never goes below the trained values, so a negative difference means that the hero's
    // training has risen since the draft was made.
    return !m_redistributes && std::ranges::any_of(stats, [&](Stat stat) { return difference[stat] < 0; });
}
