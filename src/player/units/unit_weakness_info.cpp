/*
 * Keeps a guard's weaknesses in fixed places, each with a type and a revealed flag. Setup fills
 * them from the digit patterns of a table row, and the accessors then read or change single
 * places. Damage rates and armor follow the row of the last Setup, even after Clear.
 */
#include "player/units/unit_weakness_info.h"

#include "data/tables/passives.h"

namespace {

void CheckPattern(Text pattern) {
    if (pattern.find_first_not_of("01") != Text::npos)
        throw std::invalid_argument("WeakPassives: a pattern has digits 0 and 1: " + std::string(pattern));
}

}  // namespace

void UnitWeaknessInfo::Setup(int weakPassiveId, int patternIndex) {
    const WeakPassive* const row = Rows<WeakPassive>()[weakPassiveId];
    const auto index = static_cast<std::size_t>(patternIndex);
    const Text types = row ? row->weakAttackType[index] : Text(),
               open = row ? row->weakOpenType[index] : Text();
    // Both checks come before the first change, so a bad pattern throws and leaves the old state
    // whole. An empty pattern passes.
    CheckPattern(types);
    CheckPattern(open);
    // Clear wipes the flags, but a place without a digit in the open pattern keeps its former one.
    const auto before = m_weaknesses;
    Clear();
    m_active = true;
    m_weakPassive = row;
    m_patternIndex = patternIndex;
    ++m_setupCount;
    // The last digit stands for the last type, even when leading zeros are left out.
    const int first = ToInt(WeaknessType::SIZE) - static_cast<int>(types.size());
    std::size_t place = 0;
    for (std::size_t i = 0; i < types.size() && place < m_weaknesses.size(); ++i) {
        // Each 1 takes the next place: "101" puts the types SIZE - 3 and SIZE - 1 in places 0 and
        // 1. The open pattern is read by place, not by type.
        if (types[i] != '1' || first + static_cast<int>(i) < 0) continue;
        m_weaknesses[place] = {static_cast<WeaknessType>(first + static_cast<int>(i)),
                               place < open.size() ? open[place] == '1' : before[place].isRevealed};
        ++place;
    }
}
void UnitWeaknessInfo::Clear() {
    m_active = false;
    m_weaknesses = {};
}

UnitWeaknessInfo::WeaknessType UnitWeaknessInfo::GetWeakness(int place) const {
    return CheckValidIndex(place) ? m_weaknesses[static_cast<std::size_t>(place)].type : WeaknessType::None;
}
void UnitWeaknessInfo::SetWeakness(int place, WeaknessType type) {
    if (CheckValidIndex(place)) m_weaknesses[static_cast<std::size_t>(place)].type = type;
}
bool UnitWeaknessInfo::GetRevealedState(int place) const {
    return CheckValidIndex(place) && m_weaknesses[static_cast<std::size_t>(place)].isRevealed;
}
void UnitWeaknessInfo::SetRevealedState(int place, bool revealed) {
    if (CheckValidIndex(place)) m_weaknesses[static_cast<std::size_t>(place)].isRevealed = revealed;
}
int UnitWeaknessInfo::FindWeakness(WeaknessType type) const {
    // Empty places hold None, so a search for it would find one of them.
    if (type == WeaknessType::None) return -1;
    const auto found = std::ranges::find(m_weaknesses, type, &Weakness::type);
    return found == m_weaknesses.end() ? -1 : static_cast<int>(found - m_weaknesses.begin());
}

int UnitWeaknessInfo::WeakDamageRate() const { return m_weakPassive ? m_weakPassive->weakDamageRate : 100; }
int UnitWeaknessInfo::StrongDamageRate() const {
    return m_weakPassive ? m_weakPassive->strongDamageRate : 100;
}
int UnitWeaknessInfo::SoftenDamageRate() const {
    return m_weakPassive ? m_weakPassive->softenDamageRate : 100;
}
int UnitWeaknessInfo::MaxArmor() const {
    // Setups after the first add armor: maxArmor 3 and addArmor 2 give 3, 5, then 7.
    return m_weakPassive ? m_weakPassive->maxArmor + std::max(m_setupCount - 1, 0) * m_weakPassive->addArmor
                         : 1;
}
