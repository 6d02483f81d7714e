/*
 * Turns the data of a hero into PassiveRow lists, one function for each source of effects. The
 * functions only read: tables, the hero and, for the arena, the player's own records. Show and
 * ShowPlace write a passive into a row, while the functions around them decide whether the row is
 * acquired, which job level it needs and whether it gets a button. An empty vector means that the
 * source has nothing to list, whereas an empty place is a row with passive id 0.
 */
#include "heroes/passives/passive_rows.h"

#include "data/job_util.h"
#include "data/kinds.h"
#include "data/level_util.h"
#include "data/tables/arena.h"
#include "data/tables/items.h"
#include "data/tables/jobs.h"
#include "data/tables/lords.h"
#include "data/tables/passives.h"
#include "data/tables/units.h"
#include "player/contests/user_arena_units.h"
#include "player/my_user_data.h"
#include "player/units/effect_bonus.h"
#include "player/units/sp_action_base.h"
#include "player/units/user_unit.h"

using EnumData::ArenaLockState;
using EnumData::ItemType;

namespace {

constexpr const char* inactive = "비활성 효과";

void Show(PassiveRow& row, const Util::PassiveInUse& passive, bool showsHandicap = false) {
    // An id without a table row leaves the row untouched. ShowPlace relies on this to keep its
    // texts for an empty place, and OfClass to recognize rows it should drop.
    if (!Rows<Passive>()[passive.passiveId]) return;
    row.passive = passive;
    row.name = Util::GetPassiveName(passive.passiveId, passive.val);
    row.desc = Util::GetPassiveDesc(passive, false, showsHandicap);
}

// Fills the row of a place where the player can put a passive.
void ShowPlace(PassiveRow& row, const Util::PassiveInUse& passive, bool canChange) {
    // The texts for an empty place go in first and are overwritten if Show finds the passive.
    // isOfArena must be set before the call, because it decides how the description treats
    // handicaps.
    row.name = inactive;
    row.desc = "장착 가능";
    Show(row, passive, row.isOfArena);
    // Looks at row.passive and not at the argument, so an id that Show did not find gets the text
    // for an empty place.
    if (canChange) row.button = row.passive.passiveId != 0 ? "변경" : "장착";
}

}  // namespace

// ---- The hero's own passives. Every second class opens a place for one.

std::vector<PassiveRow> PassiveRows::OfHero(const UserUnit& hero) {
    constexpr int places = 3;
    const UnitPassive* const own = Rows<UnitPassive>()[hero.id];
    std::vector<PassiveRow> rows(places);
    for (int place = 0; place < places; ++place) {
        // Places 0, 1 and 2 open at job levels 0, 2 and 4. With a highest class level of 2 and a
        // current level of 1, place 0 is open, place 1 is locked with neededJobLevel 2, and place
        // 2 is cut off because 4 > 2, which leaves two rows. The current level is included so that
        // a place already reached is not cut off.
        if (place * 2 > std::max(LevelUtil::GetMaxJobLevel(hero.jobDesc()), hero.realJobLevel())) {
            // leaves out places that no class of this hero opens
            rows.resize(static_cast<std::size_t>(place));
            break;
        }
        PassiveRow& row = rows[static_cast<std::size_t>(place)];
        row.place = place;
        if (hero.realJobLevel() < place * 2) {
            row.name = inactive;
            row.neededJobLevel = place * 2;
            row.isAcquired = false;
            row.desc = hero.isMyUnit() ? "조건을 만족하면 원하는 효과를 장착할 수 있습니다."
                                       : "등용 후 조건을 만족하면 원하는 효과를 장착할 수 있습니다.";
        } else if (!hero.isMyUnit() && hero.uid == 0) {
            row.name = inactive;
            row.desc = "등용 후 장착 가능";
            row.button = "확인(보기)";
        } else {
            // The hero stores an id of PassiveList, not of Passive; the entry supplies both the
            // passive id and its value. Without an entry the place is shown as empty.
            const int listId = hero.GetUnitPassive(place);
            const PassiveList* const entry = Rows<PassiveList>()[listId];
            // Special here means that the entry is in this hero's own list in UnitPassive, not
            // merely open to the class.
            row.isSpecial = own && own->listId.Contains(listId);
            ShowPlace(row,
                      entry ? Util::PassiveInUse{.passiveId = entry->passive, .val = entry->val}
                            : Util::PassiveInUse(),
                      hero.isMyUnit());
        }
    }
    return rows;
}

std::vector<PassiveRow> PassiveRows::OfHeroInArena(const UserUnit& hero) {
    const MyUserData& mine = Mine();
    const auto& unit = (*mine.userArenaUnits)[mine.userArenaUnits->UnitSrl2Srl(hero.srl)];
    std::vector<PassiveRow> rows(5);
    // Comes before any passive is filled in, since ShowPlace reads isOfArena.
    for (std::size_t place = 0; place < rows.size(); ++place) {
        rows[place].isOfArena = true;
        rows[place].place = static_cast<int>(place);
    }
    if (unit) {
        for (std::size_t place = 0; place < rows.size(); ++place) {
            // A place refers to an owned passive, which in turn refers to the table entry. If
            // either link is missing, the place is shown as empty.
            const auto& owned = (*mine.userArenaPassives)[unit->passives[place]];
            const ArenaPassiveList* const entry =
                owned ? Rows<ArenaPassiveList>()[owned->passiveId] : nullptr;
            // A completely locked passive gets no button to change it; the level text tells that
            // it is bound instead.
            const bool isBound = owned && owned->lockState == ArenaLockState::CompleteLock;
            ShowPlace(rows[place], entry ? Util::InUse(*entry) : Util::PassiveInUse(), !isBound);
            if (isBound) rows[place].level = "귀속됨";
        }
        return rows;
    }
    // Heroes of other players have no arena record here, but their special actions include the arena's
    // passives.
    std::size_t place = 0;
    for (const auto& action : hero.spActions()) {
        // Keeps place within the five rows if the hero has more arena actions than that.
        if (place == rows.size()) break;
        if (action->origin() != SpActionBase::Origin::Arena) continue;
        // Turns a condition id into a number counted from firstConditionId, so firstConditionId +
        // 3 becomes 3. 0 stays 0 instead of turning negative.
        const auto number = [](int condition) { return condition == 0 ? 0 : condition - firstConditionId; };
        // Rows are filled from the top in the order of the actions, so the position of a row is
        // not necessarily the place the passive was equipped in.
        ShowPlace(rows[place++],
                  {.passiveId = action->overridedId(),
                   .val = action->rawSpActionValue(),
                   .triggerRateValue = action->triggerRateValue,
                   .conditionVal1 = number(action->condition1),
                   .conditionVal2 = number(action->condition2)},
                  false);
    }
    for (; place < rows.size(); ++place) ShowPlace(rows[place], {}, false);
    return rows;
}

// ---- Passives of treasures

std::vector<PassiveRow> PassiveRows::OfTreasures(const UserUnit& hero) {
    struct Place {
        const std::shared_ptr<UserItem>& (UserUnit::*treasure)() const;
        const char *name, *nothing, *empty;
    };
    // The order matters beyond the display: index i is also used to look up the kind of treasure
    // in the job's itemType.
    constexpr Place places[] = {
        {&UserUnit::weaponTreItem, "무기 효과", "무기 효과 없음", "무기 착용 필요"},
        {&UserUnit::armorTreItem, "방어구 효과", "방어구 효과 없음", "방어구 착용 필요"},
        {&UserUnit::kitTreItem, "보조구 효과", "보조구 효과 없음", "보조구 착용 필요"}};
    std::vector<PassiveRow> rows;
    for (std::size_t i = 0; i < std::size(places); ++i) {
        const auto& treasure = (hero.*places[i].treasure)();
        const Item* const item = treasure ? treasure->itemInfo : nullptr;
        bool hasAny = false;
        // Does not run at all without an item. A treasure can add several rows, one for each
        // passive that counts.
        for (std::size_t k = 0; item && k < static_cast<std::size_t>(item->passive.size()); ++k) {
            // Treasures that were made for another hero have no effect.
            if (item->passive[k] <= 0 || (item->unitId != 0 && item->unitId != hero.id)) continue;
            PassiveRow row{.isSpecial = true};
            Show(row, {.passiveId = item->passive[k], .val = item->passiveVal.Get(k, 0)});
            rows.push_back(std::move(row));
            hasAny = true;
        }
        // A place that added nothing still gets one row, so the result has at least three. A
        // treasure without a usable passive, including one made for another hero, says that there
        // is no effect; a place without a treasure asks for one.
        if (hasAny) continue;
        PassiveRow row{
            .name = places[i].name, .desc = item ? places[i].nothing : places[i].empty, .isSpecial = true};
        row.emptyIcon = ItemType{hero.job()->itemType.Get(i, 0)};
        rows.push_back(std::move(row));
    }
    return rows;
}

// ---- Passives of the class, and of later classes

std::vector<PassiveRow> PassiveRows::OfClass(const UserUnit& hero) {
    const std::vector<const Job*> line = Util::GetJobsByJobType(hero.jobType());
    std::vector<PassiveRow> rows;
    if (line.empty()) return rows;
    // The last class of the line provides the full list of passives. Index i is used for
    // passiveVal of the earlier classes too, so a passive must have the same position in each of
    // them.
    const Ints& all = line.back()->passive;
    for (std::size_t i = 0; i < static_cast<std::size_t>(all.size()); ++i) {
        const int first = Util::GetMinJobLvToGetPassive(all[i], hero.jobType());
        PassiveRow row{.isAcquired = hero.job()->passive.Contains(all[i])};
        // An acquired passive shows its value at the hero's current job level, a later one its
        // value at the level that first grants it. If that is level 3, the value comes from
        // line[3]; a level past the end of the line gives 0.
        const auto from = static_cast<std::size_t>(row.isAcquired ? hero.jobLevel() : std::max(first, 0));
        Show(row, {.passiveId = all[i], .val = from < line.size() ? line[from]->passiveVal.Get(i, 0) : 0});
        if (!row.isAcquired) row.neededJobLevel = first;
        // The id is still 0 if Show did not find the passive, and such a row would be blank.
        if (row.passive.passiveId != 0) rows.push_back(std::move(row));
    }
    return rows;
}

// ---- Effects as mayor and lord

template <class Effect>
static std::vector<PassiveRow> OfOffice(const UserUnit& hero, const Effect* effect, PassiveRow::Icon icon,
                                        int value) {
    // Without an effect the result is empty, and the panel then leaves out the whole group.
    if (!effect) return {};
    // The index counts from 0 and the displayed level from 1, so index 0 reads LV 1.
    const int level = Util::GetIndexByLevel(effect->level, hero.level()) + 1;
    // The passive id stays 0, but the row still counts as active because its icon is not
    // Icon::passive.
    return {{.icon = icon, .name = effect->name, .level = {"LV {0}", level}, .desc = {effect->desc, value}}};
}
std::vector<PassiveRow> PassiveRows::AsMayor(const UserUnit& hero) {
    return OfOffice(hero, Rows<MayorEffect>()[hero.unitInfo()->mayorSkill], PassiveRow::Icon::mayorEffect,
                    Util::GetMayorEffectValue(hero));
}
std::vector<PassiveRow> PassiveRows::AsLord(const UserUnit& hero) {
    return OfOffice(hero, Rows<LordEffect>()[hero.unitInfo()->lordSkill], PassiveRow::Icon::lordEffect,
                    Util::GetLordEffectValue(hero));
}
