// The bonuses of a hero's runes.

#include "core/client_const.h"
#include "data/tables/guild_war.h"
#include "data/tables/runes.h"
#include "player/goods/rune_util.h"
#include "player/goods/user_runes.h"
#include "player/units/lasting_stats.h"
#include "player/units/user_unit.h"
#include "player/user_data.h"

// m_runeOwner is a weak reference that takes precedence while its player exists. When it is unset
// or expired, the hero's own player is used.
UserData* UserUnit::runeOwner() const {
    const auto player = m_runeOwner.lock();
    return player ? player.get() : owner();
}
// Null when there is no player, no pages for this hero, or no page at the chosen index. Callers
// treat that as no runes.
const UserRuneSlot* UserUnit::runeSlot() const {
    const UserData* const player = runeOwner();
    const UserRuneSlots::Pages* const pages = player ? player->userRuneSlots->GroupByUnitId(id) : nullptr;
    if (!pages) return nullptr;
    const auto page = pages->find(m_runeSlotIndex);
    return page == pages->end() ? nullptr : page->second.get();
}
void UserUnit::SetRuneSlotIndex(int index) {
    m_runeSlotIndex = index;
    UpdateRuneStat();
}

TroopStat UserUnit::runeStat() const { return runeSlot() ? runeSlot()->totalTroopStat() : TroopStat(); }
int UserUnit::runeRes(UnitResType type) const { return runeSlot() ? runeSlot()->GetTotalRes(type) : 0; }

// Takes the best of all the hero's pages, not the chosen one: pages worth 30 and 45 points give
// 45, unless mostRunePoints is lower.
int UserUnit::GetRunePoint() const {
    const UserData* const player = runeOwner();
    const UserRuneSlots::Pages* const pages = player ? player->userRuneSlots->GroupByUnitId(id) : nullptr;
    if (!pages) return 0;
    int best = 0;
    for (const auto& [index, page] : *pages) {
        int points = 0;
        for (int place = 1; place <= 4; ++place)
            if (const RuneItemSlot* const rune = page->GetRune(place))
                points += Util::GetGuildWarRunePoint(rune->runePd->tier, rune->level);
        best = std::max(best, points);
    }
    return std::min(best, mostRunePoints);
}

void UserUnit::UpdateRuneStat() {
    // The passives must be exchanged before SetStat, because it works out the maximum points from
    // the hero's passives. SetStat(true) then also refills HP, MP and EP.
    UpdateRunePassives();
    SetStat(true);
    deserializeCallback.Raise();
}

// Values of runes with the same passive are added up before they are rounded.
void UserUnit::UpdateRunePassives() {
    const UserRuneSlot* const page = runeSlot();
    // Holds at most four entries, so a linear search is enough, and the passives are created in
    // the order of the rune places.
    std::vector<std::pair<int, float>> sums;
    for (int place = 1; page && place <= 4; ++place) {
        const RuneItemSlot* const rune = page->GetRune(place);
        // A restricted rune gives no passive, though GetRunePoint still counts it.
        const Passive* const passive =
            rune && !rune->isRestricted ? Rows<Passive>()[rune->runePassiveInfo->passive] : nullptr;
        if (!passive) continue;
        // Two runes with the same passive worth 1.4 each become one passive with 2.8.
        auto sum = std::ranges::find(sums, passive->id, &std::pair<int, float>::first);
        if (sum == sums.end()) sum = sums.insert(sum, {passive->id, 0.f});
        sum->second += Util::GetRunePassiveFixValue(*this, *passive, rune->passiveValue());
    }
    std::vector<SpActionPointer> passives;
    for (const auto& [passiveId, value] : sums)
        passives.push_back(SpActionBase::Create(*this, passiveId, value, Origin::Rune));
    // Called even with an empty list, so that a hero left without a page doesn't keep the passives
    // of the former one.
    Replace(Origin::Rune, std::move(passives));
    Replace(Origin::RuneSet,
            {page && page->runeSetActivated()
                 ? SpActionBase::CreateFromPassiveList(*this, page->runeSetPassiveListId(), Origin::RuneSet)
                 : nullptr});
}
