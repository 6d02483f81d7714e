/*
 * Maps skills to the ready skills that prepare them and back, by walking one constant list, and
 * finds the span of power among damaging skills in the Skill table. The two lookups keep no state;
 * the span is held by a static Derived around the function that goes through the rows.
 */
#include "data/skill_util.h"

#include <algorithm>

#include "core/enums/skills.h"
#include "data/derived.h"
#include "data/tables/skills.h"

namespace {

using enum EnumData::Skills;

constexpr struct {
    EnumData::Skills skill, ready;
    bool isAskedFor = true;  // false: the skill follows its preparation by itself, as the dragon's do
} pairs[] = {
    {DRAGON_BURP, DRAGON_BURP_READY, false},
    {DRAGON_SPOUT, DRAGON_SPOUT_READY, false},
    {DRAGON_WAVE1, DRAGON_WAVE1_READY, false},
    {DRAGON_WAVE2, DRAGON_WAVE2_READY, false},
    {DRAGON_WRATH, DRAGON_WRATH_READY, false},
    {BIRD_FIRE_PUSH, BIRD_FIRE_PUSH_READY},
    {BIRD_FIRE_PULL, BIRD_FIRE_PULL_READY},
    {BIRD_FLY, BIRD_FLY_READY},
    {WIND_GUIDE, WIND_GUIDE_READY},
    {SHOUT_VERMILIONBIRD, SHOUT_VERMILIONBIRD_READY},
    {SHOUT_BLACKTORTOISE, SHOUT_BLACKTORTOISE_READY},
    {SHOUT_BLUEDRAGON, SHOUT_BLUEDRAGON_READY},
    {SHOUT_WHITETIGER, SHOUT_WHITETIGER_READY},
};

}  // namespace

// Only the skills that are asked for count here: DRAGON_BURP gives 0, although DRAGON_BURP_READY
// leads back to it below.
int SkillUtil::GetReadySkillId(int skillId) {
    for (const auto& pair : pairs)
        if (ToInt(pair.skill) == skillId && pair.isAskedFor) return ToInt(pair.ready);
    return 0;
}
int SkillUtil::GetPreparationSkillId(int readySkillId) {
    for (const auto& pair : pairs)
        if (ToInt(pair.ready) == readySkillId) return ToInt(pair.skill);
    return 0;
}

std::pair<int, int> SkillUtil::GetAtkSkillPowerRange() {
    static Derived range([] {
        std::pair<int, int> powers;
        bool isFirst = true;
        for (const Skill& skill : Rows<Skill>()) {
            if (skill.damageType == 0) continue;
            // The first damaging skill sets both ends, so the zeros from the start don't count:
            // powers 30 and 50 give (30, 50), not (0, 50). Without such a skill the result is (0,
            // 0).
            if (std::exchange(isFirst, false)) powers = {skill.skillPower, skill.skillPower};
            powers.first = std::min(powers.first, skill.skillPower);
            powers.second = std::max(powers.second, skill.skillPower);
        }
        return powers;
    });
    return *range;
}
