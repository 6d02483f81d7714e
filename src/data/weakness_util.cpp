/*
 * Maps weakness types to their letters, and items and skills to the weakness they strike, through
 * small tables indexed by enum values. Values outside a table give an empty text or None.
 */
#include "data/weakness_util.h"

#include "core/enums/skills.h"
#include "data/tables/items.h"
#include "data/tables/skills.h"

using EnumData::WeaknessType;

std::string_view Util::GetWeaknessTypeString(WeaknessType type) {
    static constexpr std::string_view letters[] = {"선", "보도", "곤", "검", "창", "궁", "노",
                                                   "포", "화",   "수", "지", "풍", "독"};
    // As an unsigned number a negative value becomes huge, so the one comparison below catches
    // both ends.
    const auto place = static_cast<std::size_t>(ToInt(type));
    return place < std::size(letters) ? letters[place] : std::string_view();
}

WeaknessType Util::GetWeaponWeaknessAttackType(int itemId) {
    using enum WeaknessType;
    // By EnumData::ItemType: the weapons come first.
    static constexpr WeaknessType types[] = {None, Sword, Spear, Bow, Crossbow, Club, Cannon, Fan, Knife};
    const Item* const item = Rows<Item>()[itemId];
    const auto place = static_cast<std::size_t>(item ? item->itemType : 0);
    return place < std::size(types) ? types[place] : None;
}

WeaknessType Util::GetSkillWeaknessAttackType(int skillId) {
    using enum WeaknessType;
    static constexpr WeaknessType elements[] = {Fire, Water, Earth, WInd};  // by EnumData::SkillTypes
    const Skill* const skill = Rows<Skill>()[skillId];
    // An unknown skill has to leave here, since a type of 0 would read as Fire.
    if (!skill) return None;
    // Poison is asked for by its own value, as the table holds only the four elements.
    if (skill->skillType == ToInt(EnumData::SkillTypes::POISON)) return Poison;
    const auto place = static_cast<std::size_t>(skill->skillType);
    return place < std::size(elements) ? elements[place] : None;
}
