/*
 * Finds the name to show for a passive. A passive of an extending type borrows its name from a row
 * of another table, chosen by the type and looked up by the passive's value; other passives use
 * their own name.
 */
#include "data/tables/passives.h"

#include "core/enums/skills.h"
#include "data/permanent_data.h"

namespace {

// The table in which the passives of an extending type have their names; none for other types.
const Table<ExpandPassive>* ExtensionsOf(const Passive& passive) {
    const PermanentData& data = PermanentData::instance();
    switch (static_cast<EnumData::PassiveType>(passive.type)) {
        case EnumData::PassiveType::AttackExtend:
            return &data.expandPassiveMelees;
        case EnumData::PassiveType::SkillExtend:
            return &data.expandPassiveSkills;
        case EnumData::PassiveType::ItemExtend:
            return &data.expandPassiveItems;
        case EnumData::PassiveType::EffectExtend:
            return &data.expandPassiveDamages;
        default:
            return nullptr;
    }
}

}  // namespace

Text Util::GetPassiveName(const Passive* passive, int val) {
    if (!passive) return {};
    const auto* const extensions = ExtensionsOf(*passive);
    if (!extensions) return passive->name;
    const ExpandPassive* const extension = (*extensions)[val];
    // A value without a row gives an empty text, not the passive's own name.
    return extension ? extension->name : Text();
}
