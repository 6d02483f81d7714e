/*
 * Turns passives and the numbers of their owners into names, icons and descriptions, and finds the
 * levels at which heroes get them. The functions that take a PassiveLists id look up that row
 * first and then use the same code as those that take a passive. TextOf decides whether a text
 * comes from the passive itself or from an extension table. The full description is a format with
 * its arguments, handed on together in a LocalizedText.
 */
#include "data/passive_util.h"

#include "core/client_const.h"
#include "core/rounding.h"
#include "core/texts/localization.h"
#include "data/kinds.h"
#include "data/permanent_data.h"
#include "data/skill_util.h"
#include "data/tables/arena.h"
#include "data/tables/conditions.h"
#include "data/tables/items.h"
#include "data/tables/jobs.h"
#include "data/tables/passives.h"
#include "data/tables/skills.h"
#include "data/tables/tiles.h"
#include "engine/drawing/text.h"
#include "engine/log.h"

using EnumData::PassiveBaseStat;
using EnumData::PassiveType;

namespace {

// The table in which the passives of an extending type have their names; none for other types.
const Table<ExpandPassive>* ExtensionsOf(const Passive& passive) {
    switch (PassiveType{passive.type}) {
        case PassiveType::AttackExtend:
            return &Tables().expandPassiveMelees;
        case PassiveType::SkillExtend:
            return &Tables().expandPassiveSkills;
        case PassiveType::ItemExtend:
            return &Tables().expandPassiveItems;
        case PassiveType::EffectExtend:
            return &Tables().expandPassiveDamages;
        default:
            return nullptr;
    }
}
// The two member pointers name the same column in both structs, so one function serves names,
// descriptions and icons. For an extending type `val` is an id in the extension table; when it has
// no row there, the text is empty and doesn't fall back to the passive's own.
Text TextOf(const Passive* passive, int val, Text Passive::*own, Text ExpandPassive::*extended) {
    if (!passive) return {};
    const auto* const extensions = ExtensionsOf(*passive);
    if (!extensions) return passive->*own;
    const ExpandPassive* const extension = (*extensions)[val];
    return extension ? extension->*extended : Text();
}
const Passive* RowOf(int passiveId) { return Rows<Passive>()[passiveId]; }

// Like RowOf, but a missing row leaves a warning. The lookups of a plain name, description or icon
// by passive id use RowOf and stay silent.
const Passive* KnownPassive(int passiveId) {
    const Passive* const passive = RowOf(passiveId);
    if (!passive) engine::LogWarning(Format("Can't find passive {0}", passiveId));
    return passive;
}
const PassiveList* KnownList(int passiveListId) {
    const PassiveList* const list = Rows<PassiveList>()[passiveListId];
    if (!list) engine::LogWarning(Format("Can't find passive list {0}", passiveListId));
    return list;
}

template <class Row>
Text NameOf(const Table<Row>& table, int id) {
    const Row* const row = table[id];
    return row ? row->name : Text();
}
Text NameOfCondition(int value) {
    // Values below 1, such as the -1 that stands for no condition, give an empty text. The value
    // 12 names the row firstConditionId + 12.
    return value >= 1 ? NameOf(Rows<Condition>(), firstConditionId + value) : Text();
}

// The value of such a passive is the item that it uses, which the text calls "items.{0}".
constexpr int usesItem = ClientConst::AUTOUSE_ITEM_PASSIVE_ID;

std::string ValueText(const Passive& passive, int val) {
    // Whether the passive has an id, or borrows the behaviour of the passive with that id.
    const auto is = [&passive](int id) { return passive.id == id || passive.inheritId == id; };
    constexpr int sealsSkill = 2200258;
    // Only the id counts here, not inheritId. GetPassiveDesc makes the same test before it changes
    // the placeholder, and the two must agree, or the item's name would meet a format that still
    // says "items.{0}".
    if (passive.id == usesItem) return std::string(NameOf(Rows<Item>(), val));
    // A value without a Skills row falls through to the cases below instead of giving an empty
    // name.
    if (is(sealsSkill) && Rows<Skill>()[val]) return std::string(NameOf(Rows<Skill>(), val));
    if (!is(Ids::partOfSkillPower)) return std::to_string(val);
    // The value is a percentage of a skill's power, which differs by the skill.
    const auto [low, high] = SkillUtil::GetAtkSkillPowerRange();
    // Dividing by 100.0 keeps the fraction for rounding up: with val 30, a power of 125 gives 37.5
    // and is shown as 38.
    const auto share = [val](int power) { return CeilToInt(power * val / 100.0); };
    return Format("{0}~{1}", share(low), share(high));
}

// The entry by which a hero can learn a passive: one of its first two.
const PassiveList* EntryOf(int passiveId, int unitId) {
    const UnitPassive* const own = Rows<UnitPassive>()[unitId];
    for (const std::size_t place : {0, 1}) {
        // A unit without a UnitPassives row leaves the entry null in both rounds, so the search
        // ends with nothing.
        const PassiveList* const entry = own ? Rows<PassiveList>()[own->listId[place]] : nullptr;
        if (entry && entry->passive == passiveId) return entry;
    }
    return nullptr;
}

}  // namespace

namespace Util {

Text GetPassiveName(const Passive* passive, int val) {
    return TextOf(passive, val, &Passive::name, &ExpandPassive::name);
}
Text GetPassiveDesc(const Passive* passive, int val) {
    return TextOf(passive, val, &Passive::desc, &ExpandPassive::desc);
}
Text GetPassiveIcon(const Passive* passive, int val) {
    return TextOf(passive, val, &Passive::icon, &ExpandPassive::icon);
}
Text GetPassiveName(int passiveId, int val) { return GetPassiveName(RowOf(passiveId), val); }
Text GetPassiveDesc(int passiveId, int val) { return GetPassiveDesc(RowOf(passiveId), val); }
Text GetPassiveIcon(int passiveId, int val) { return GetPassiveIcon(RowOf(passiveId), val); }

// The fallback of -1 marks a condition that the entry doesn't have, which NameOfCondition later
// turns into an empty text.
PassiveInUse InUse(const ArenaPassiveList& entry) {
    return {.passiveId = entry.passive,
            .val = entry.value,
            .triggerRateValue = entry.triggerRateValue,
            .conditionVal1 = entry.conditionVal.Get(0, -1),
            .conditionVal2 = entry.conditionVal.Get(1, -1)};
}
LocalizedText GetPassiveDesc(const PassiveInUse& used, bool useShortDesc, bool showHandicap) {
    const Passive* const passive = KnownPassive(used.passiveId);
    if (!passive) return {};
    std::string value = ValueText(*passive, used.val);
    // The markup encloses the value alone, so the rest of the description keeps its colour.
    if (showHandicap && used.val < 0) value = "[FF0000]" + value + "[-]";
    const int tile = passive->triggerTileValue;
    // The short form comes from the passive's own row even for extending types, whose long form
    // depends on the value.
    std::string desc(useShortDesc ? passive->shortestDesc : GetPassiveDesc(passive, used.val));
    // The placeholder stands in the localized text, not in its key, so the text has to be fetched
    // before the replacement. What then fills {0} is the item's name from ValueText.
    if (passive->id == usesItem) desc = text::Replace(Localization::Get(desc), "items.{0}", "{0}");
    // The order of the arguments is fixed by the numbered places in the texts: the value is {0},
    // then come tile, rate and the two conditions. A missing tile or condition is passed as an
    // empty text so that those after it keep their numbers.
    return {desc,
            value,
            tile >= 1 ? NameOf(Rows<Tile>(), tile) : Text(),
            used.triggerRateValue,
            NameOfCondition(used.conditionVal1),
            NameOfCondition(used.conditionVal2)};
}

Text GetPassiveNameByList(int passiveListId) {
    const PassiveList* const list = KnownList(passiveListId);
    return list ? GetPassiveName(KnownPassive(list->passive), list->val) : Text();
}
LocalizedText GetPassiveDescByList(int passiveListId, bool useShortDesc) {
    const PassiveList* const list = KnownList(passiveListId);
    if (!list) return {};
    const Ints& conditions = list->conditionVal;
    // showHandicap keeps its default, so a negative value from a list isn't coloured.
    return GetPassiveDesc({.passiveId = list->passive,
                           .val = list->val,
                           .triggerRateValue = list->triggerRateValue,
                           .conditionVal1 = conditions.Get(0, -1),
                           .conditionVal2 = conditions.Get(1, -1)},
                          useShortDesc);
}
// Takes two steps, from the list to its passive, and a gap in either is logged and gives an empty
// word.
std::string_view GetPassiveType(int passiveListId) {
    const PassiveList* const list = KnownList(passiveListId);
    const Passive* const passive = list ? KnownPassive(list->passive) : nullptr;
    return passive ? GetPassiveTypeString(PassiveType{passive->type}) : std::string_view();
}

std::string_view GetPassiveTypeString(PassiveType type) {
    // The place in the array is the numeric value of the type, so a change to the order of
    // PassiveType needs the same change here.
    static constexpr std::string_view words[] = {"공격",      "방어",      "보조",      "",         "특화",
                                                 "범위 변경", "범위 변경", "범위 변경", "범위 변경"};
    // A negative type becomes a huge unsigned number here, so the one comparison below catches
    // both ends of the range.
    const auto place = static_cast<std::size_t>(ToInt(type));
    if (place >= std::size(words))
        throw std::out_of_range("no word for passives of the type " + EnumName(type));
    return words[place];
}
std::string_view GetPassiveBaseStatString(PassiveBaseStat statType) {
    static constexpr std::string_view names[] = {"", "무력", "통솔", "지력", "민첩", "행운"};
    const auto place = static_cast<std::size_t>(ToInt(statType));
    if (place >= std::size(names)) throw std::invalid_argument("처리되지 않은 PassiveBaseStat 타입");
    return names[place];
}

// The level is the place in the class's list of jobs: a passive that only the third job has gives
// 2. Jobs without a row are skipped but still count as a level, and an unknown class gives -1.
int GetMinJobLvToGetPassive(int passiveId, int jobTypeId) {
    const JobType* const jobType = Rows<JobType>()[jobTypeId];
    for (int level = 0; jobType && level < jobType->job.size(); ++level) {
        const Job* const job = Rows<Job>()[jobType->job[static_cast<std::size_t>(level)]];
        if (job && job->passive.Contains(passiveId)) return level;
    }
    return -1;
}
// This and GetPassiveNeedJobLv read two columns of the same entry, so both are -1 or both come
// from one row.
int GetPassiveNeedLv(int passiveId, int unitId) {
    const PassiveList* const entry = EntryOf(passiveId, unitId);
    return entry ? entry->lv : -1;
}
int GetPassiveNeedJobLv(int passiveId, int unitId) {
    const PassiveList* const entry = EntryOf(passiveId, unitId);
    return entry ? entry->jobLv : -1;
}

int GetPassivePointExchangeGold(int lackPoint) { return lackPoint * ClientConst::PASSIVE_EQUIP_COST; }

}  // namespace Util
