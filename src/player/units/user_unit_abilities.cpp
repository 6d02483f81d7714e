// A hero's passives and skills from all sources. Each source is built anew as a whole.

#include "data/tables/items.h"
#include "data/tables/jobs.h"
#include "data/tables/passives.h"
#include "data/tables/treasures.h"
#include "player/goods/user_treasures.h"
#include "player/my_user_data.h"
#include "player/units/user_unit.h"
#include "player/units/user_unit_passives.h"

// ---- Learnt passives

void UserUnit::SetUnitPassive(int place, int passiveListId) {
    // A place outside m_passives throws here. The new id is stored before UpdateUnitPassive runs,
    // because that method looks the id up again by its place. An unchanged id skips the rebuild.
    int& passive = m_passives.at(static_cast<std::size_t>(place));
    if (std::exchange(passive, passiveListId) != passiveListId) UpdateUnitPassive(place);
}
// Gives the first place that holds the id, or -1 if none does, so callers must test for -1 before
// using the result as a place.
int UserUnit::GetUnitPassiveIndex(int passiveListId) const {
    const auto found = std::ranges::find(m_passives, passiveListId);
    return found == m_passives.end() ? -1 : static_cast<int>(found - m_passives.begin());
}
bool UserUnit::IsAnyUnitPassive() const {
    return std::ranges::any_of(m_passives, [](int id) { return id > 0; });
}
int UserUnit::GetEquippedPassivePoint() const {
    int points = 0;
    for (const int id : m_passives)
        if (const PassiveList* const row = Rows<PassiveList>()[id]) points += row->point;
    return points;
}

// Counts what the player has bought for this hero's id, and caps the sum at mostPassivePoints.
// Entries not marked as purchased cost nothing, and without MyUserData the answer is 0.
int UserUnit::GetUsedPassivePoint() const {
    if (!MyUserData::hasInstance()) return 0;
    int points = 0;
    for (const auto& passive : Mine().unitPassiveInvens->OfUnit(id))
        if (passive->purchased) points += passive->purchase_price;
    return std::min(points, mostPassivePoints);
}

void UserUnit::UpdateUnitPassive(int place) {
    // The place itself is the origin, so the first values of Origin must stay in step with the
    // places of learnt passives.
    const auto origin = static_cast<Origin>(place);
    const PassiveList* const row = Rows<PassiveList>()[GetUnitPassive(place)];
    Replace(origin, {row ? SpActionBase::Create(*this, row->passive, static_cast<float>(row->val), origin)
                         : nullptr});
}

// ---- Equipment and class

void UserUnit::UpdateEquipmentPassives(EquipSlot slot) {
    // Origins of equipment must follow the order of EquipSlot: slot 2 gets the origin two after
    // Origin::Weapon.
    const auto origin = static_cast<Origin>(ToInt(Origin::Weapon) + ToInt(slot));
    std::vector<SpActionPointer> passives;
    const auto add = [&](int passiveId, int value) {
        passives.push_back(SpActionBase::Create(*this, passiveId, static_cast<float>(value), origin));
    };
    const auto addList = [&](int passiveListId) {
        passives.push_back(SpActionBase::CreateFromPassiveList(*this, passiveListId, origin));
    };
    // GetEquipment leaves out a treasure that the battle bars. The list then stays empty, and
    // Replace is still called with it for this origin.
    if (const ItemPointer& item = GetEquipment(slot)) {
        const Item& row = *item->itemInfo;
        // A row with unitId 0 gives its passives to any wearer. Otherwise the wearer's id must
        // match, though the enhance and growth passives below don't depend on this.
        const bool isItsOwn = row.unitId != 0 && row.unitId == id;
        if (row.unitId == 0 || isItsOwn)
            for (std::size_t i = 0; i < static_cast<std::size_t>(row.passive.size()); ++i)
                add(row.passive[i], row.passiveVal[i]);
        const UserData* const player = owner();
        if (isItsOwn && player && row.tresureType == ToInt(EnumData::TreasureType::HERO_OWNED)) {
            // A socket leads to its crafted passive and that to a PassiveList row. A missing link
            // is looked up as 0, so the chain needs no early exit.
            const auto& socket = player->treasureSockets->GetSocketByItemSrl(item->srl);
            const auto* const crafted = Rows<CraftTreasurePassive>()[socket ? socket->passiveId : 0];
            const PassiveList* const entry = Rows<PassiveList>()[crafted ? crafted->passiveListId : 0];
            if (entry) add(entry->passive, entry->val);
        }
        for (const int index : {0, 1})
            if (const auto* const enhanced = Rows<TreasureEnhancePassive>()[item->GetEnhancePassiveId(index)])
                addList(enhanced->passiveListId);
        addList(item->GetGrowPassiveListId());
    }
    Replace(origin, std::move(passives));
}

void UserUnit::UpdateJobPassives() {
    std::vector<SpActionPointer> passives;
    // passive and passiveVal are parallel columns: value i belongs to passive i.
    for (std::size_t i = 0; i < static_cast<std::size_t>(job()->passive.size()); ++i)
        passives.push_back(SpActionBase::Create(*this, job()->passive[i],
                                                static_cast<float>(job()->passiveVal[i]), Origin::Job));
    Replace(Origin::Job, std::move(passives));
}

// ---- Skills

namespace {
const GetSkill& SkillsOf(int jobType) {
    // Static, because the function returns a reference that must outlive the call. A class without
    // a row thus teaches no skills.
    static constexpr GetSkill none{};
    const GetSkill* const row = Rows<GetSkill>()[jobType];
    return row ? *row : none;
}
}  // namespace

bool UserUnit::CheckSkillLevel(int skillId) const {
    const GetSkill& row = SkillsOf(jobType());
    const int index = row.skillId.IndexOf(skillId);
    // A skill that the class doesn't teach counts as level 0, and the test below refuses 0. With a
    // needed level of 10, a hero of level 9 fails and one of level 10 passes.
    const int needed = index < 0 ? 0 : row.lv[static_cast<std::size_t>(index)];
    return needed >= 1 && level() >= needed;
}
const std::vector<int>& UserUnit::skillArr() {
    UpdateSkillArrCache();
    return m_skillArr;
}
void UserUnit::UpdateSkillArrCache() {
    // Passives that teach skills invalidate the skills when they begin or cease to count.
    UpdateSpActionCache();
    // The busy flag stops recursion: a hook that asks for the skills during a build gets the list
    // as far as it is filled. Without the table the version stays unmarked, so a later call tries
    // again.
    if (m_skillCacheVersion == m_skillVersion || m_updatingSkillArr || !Rows<GetSkill>()) return;
    const Busy busy(m_updatingSkillArr);
    m_skillArr.clear();
    for (const int skillId : SkillsOf(jobType()).skillId)
        if (CheckSkillLevel(skillId)) AddSkill(skillId);
    const auto passives = spActions();  // a copy, because hooks may change the list
    for (const SpActionPointer& passive : passives)
        if (passive->active()) passive->OnAddSkills(*this);
    for (const int skillId : m_eventSkillArr) AddSkill(skillId);
    // Marked last, with the version as it is now, so a change of version during the build doesn't
    // cause another build.
    m_skillCacheVersion = m_skillVersion;
}
std::vector<int> UserUnit::AddSkillByLevelUp() {
    std::vector<int> learnt;
    const GetSkill& row = SkillsOf(jobType());
    // This must still be the list from before the level rose. If it has been rebuilt at the new
    // level, it already holds the new skills and learnt stays empty. The cache is invalidated only
    // after the comparison.
    const std::vector<int>& known = skillArr();
    for (std::size_t i = 0; i < static_cast<std::size_t>(row.skillId.size()); ++i)
        if (level() >= row.lv[i] && !std::ranges::binary_search(known, row.skillId[i]))
            learnt.push_back(row.skillId[i]);
    InvalidateSkillArr();
    return learnt;
}
void UserUnit::AddSkill(int skillId) {
    // Keeps m_skillArr sorted and free of duplicates, which the binary search in AddSkillByLevelUp
    // relies on. Adding 5 to {3, 7} gives {3, 5, 7}; adding 7 changes nothing.
    const auto place = std::ranges::lower_bound(m_skillArr, skillId);
    if (place == m_skillArr.end() || *place != skillId) m_skillArr.insert(place, skillId);
}
void UserUnit::RemoveEventSkill(int skillId) {
    std::erase(m_eventSkillArr, skillId);
    InvalidateSkillArr();
}
void UserUnit::ClearEventSkill() {
    m_eventSkillArr.clear();
    InvalidateSkillArr();
}
// Event skills have a list of their own because a rebuild clears m_skillArr and then adds them
// again.
void UserUnit::AddEventSkill(int skillId) {
    if (std::ranges::find(m_eventSkillArr, skillId) == m_eventSkillArr.end())
        m_eventSkillArr.push_back(skillId);
    InvalidateSkillArr();
}
