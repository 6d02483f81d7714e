// Skills that passives teach their hero, and what passives do to the costs of skills, to experience and to
// cures.
#include "battle/passives/passive_rows.h"
#include "battle/passives/teaching_passive.h"
#include "core/rounding.h"
#include "data/tables/skills.h"

using enum EnumData::SkillTypes;
using enum EnumData::spAction;
using EnumData::SkillTypes;

namespace {

int Save(Asked q) { return RoundToInt(static_cast<float>((100 - q.passive.spActionValue()) * q.n) * 0.01f); }

const PassiveRows costsAndGains{
    {MP_SAVING, {.whole = Save}},
    {EP_SAVING, {.whole = Save}},
    {ASS_EXP_PCT, {.value = More}},
    {ASS_EXP, {.value = Plus}},
    {WEAPON_EXP_ASS, {.value = Plus}},
    {ARMOR_EXP_ASS, {.value = Plus}},
    {HEALING_ADVANTAGE,
     {.whole = [](Asked q) { return q.n + CeilToInt(static_cast<float>(q.n) * q.t() / 100); }}},
    // the least number of marks of flame that are put out at once
    {FIRE_PUT_OUT, {.own = [](Asked q) { return q.passive.spActionValue(); }}},
    {ANNIHILATION_CONDITION_HEAL_RATE,
     {.whole = [](Asked q) { return std::min(100, q.n + q.passive.spActionValue()); }}},
};

// Teaches all skills of those types, or simply all when no types are given.
class TeachesSkills final : public TeachingPassive {
public:
    explicit TeachesSkills(std::vector<SkillTypes> types) : m_types(std::move(types)) {}
    void OnAddSkills(UserUnit& hero) override {
        for (const Skill& skill : Rows<Skill>())
            if (m_types.empty() ||
                std::ranges::find(m_types, static_cast<SkillTypes>(skill.skillType)) != m_types.end())
                hero.AddSkill(skill.id);
    }

private:
    const std::vector<SkillTypes> m_types;
};

class TeachesThese final : public TeachingPassive {
public:
    explicit TeachesThese(std::vector<EnumData::Skills> skills) : m_skills(std::move(skills)) {}
    void OnAddSkills(UserUnit& hero) override {
        for (const EnumData::Skills skill : m_skills) hero.AddSkill(ToInt(skill));
    }

private:
    const std::vector<EnumData::Skills> m_skills;
};

// Teaches the skill that opens the demons' gateway. The passive's value is how often that strikes.
struct SpAction439 final : TeachingPassive {
    int OnGetStaticValue() override { return spActionValue(); }
    void OnAddSkills(UserUnit& hero) override { hero.AddSkill(ToInt(EnumData::Skills::GOD1)); }
};

const bool teach = [] {
    const std::pair<EnumData::spAction, std::vector<SkillTypes>> lessons[] = {
        {ART_ACQUIRE_ELEMENT, {ATK_FIRE, ATK_WATER, ATK_GROUND, ATK_WIND}},
        {ART_ACQUIRE_DEBUFF, {STAT_DOWN, DEF_DOWN, AGI_DOWN, MOR_DOWN}},
        {ART_ACQUIRE_DISTURB, {CONFUSE, POISON, NONE_MOVE, NONE_ARTIFICE}},
        {ART_ACQUIRE_HEAL,
         {HP_ABSORB, MP_ABSORB, HP_HEAL, MP_HEAL, CONDITION_HEAL, RE_ACTION, HP_CONDITION_HEAL}},
        {ART_ACQUIRE_BUFF, {STAT_UP, DEF_UP, AGI_UP, MOR_UP, POWER_UP, MOVE_UP}},
        {ART_ACQUIRE_WEATHER, {WEATHER_CHANGE}},
        {ART_ACQUIRE, {}}};
    for (const auto& [id, types] : lessons)
        SpActionBase::OfferMaker(ToInt(id),
                                 [types = types] { return std::make_shared<TeachesSkills>(types); });
    using enum EnumData::Skills;
    SpActionBase::OfferMaker(ToInt(MOUNTAINWAR_SPECIAL), [] {
        return std::make_shared<TeachesThese>(std::vector{EARTH5, EARTH6});
    });
    SpActionBase::OfferMaker(ToInt(WATERWAR_SPECIALIZE),
                             [] { return std::make_shared<TeachesThese>(std::vector{WATER6}); });
    return SpActionBase::Offer<SpAction439>(ToInt(DEMONS_GATEWAY));
}();

}  // namespace
