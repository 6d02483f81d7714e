/*
 * Reads the definitions into two maps when the singleton is created, and puts together the
 * triggers for a shown unit and a blow on request. Both maps use a group with an ID as their key:
 * m_strikes turns the attacker into a kind of damage, and m_triggers holds what a group sets off.
 * GetCommonTriggers lays the groups over one another, and within each group GetTriggers lays the
 * variant over the default.
 */
#include "battle/show/common_triggers.h"

#include "core/looks/kit2d_sprite_animation.h"
#include "core/resource_manager.h"
#include "core/zorvik_load_indicator.h"
#include "engine/drawing/text.h"
#include "engine/log.h"

COMPONENT(CommonTriggers)

using EnumData::DamageEffectType;

// The constant exists for its initialiser, which registers a step. That step creates the singleton
// and so has the file read while a scene loads, not at the first blow.
static const bool isThereInEveryScene = Steps<SceneStep>::Fill(
    SceneStep::loadCommonTriggers, [] { static_cast<void>(CommonTriggers::instance()); });

void CommonTriggers::OnCreated() {
    const auto text =
        ResourceManager::instance().LoadResource<std::string>("CommonTrigger/CommonTriggers.asset");
    // Without the text both maps stay empty, and each question gets an empty trigger or None as
    // its answer.
    if (text) Read(*text);
}

std::optional<CommonTriggers::Key> CommonTriggers::ReadKey(std::string_view words) {
    constexpr std::string_view groups[] = {"all", "job", "damage", "unit", "skin"};
    const std::vector<std::string_view> parts = text::SplitFilled(words, ' ');
    const auto group = parts.empty() ? std::end(groups) : std::ranges::find(groups, parts[0]);
    if (group == std::end(groups)) return {};
    // The place of a word in the list is taken as the value of the enum, so both must keep the
    // same order: "unit" stands at index 3, as does Group::unit.
    const Key key{static_cast<Group>(group - std::begin(groups)), 0};
    // Needs no second word; the ID 0 matches the key that GetCommonTriggers looks up.
    if (key.first == Group::all) return key;
    if (parts.size() < 2) return {};
    if (key.first == Group::damage) {
        const auto kind = ParseEnum<DamageEffectType>(parts[1]);
        return kind ? std::optional(Key{key.first, ToInt(*kind)}) : std::nullopt;
    }
    const auto id = text::Parse<int>(parts[1]);
    return id ? std::optional(Key{key.first, *id}) : std::nullopt;
}

void CommonTriggers::Read(std::string_view text) {
    Key group{Group::all, 0};
    for (std::string_view line : text::SplitFilled(text, '\n')) {
        line = text::Trim(line);
        if (line.empty() || line.front() == '#') continue;
        bool isGood = false;
        const std::size_t colon = line.find(':');
        if (line.starts_with("for ")) {
            const auto key = ReadKey(line.substr(4));
            isGood = key.has_value();
            // A line that isn't understood keeps the group before it, so the triggers that follow
            // are added to that one.
            group = key.value_or(group);
        } else if (line.starts_with("strikes ")) {
            const auto key = ReadKey(line.substr(8));
            // The kind is whatever follows the last space. In "strikes job 1210003 beShotBy",
            // ReadKey takes the first two words after "strikes" and ignores the third, which is
            // read here.
            const auto kind = ParseEnum<DamageEffectType>(line.substr(line.rfind(' ') + 1));
            isGood = key && kind;
            if (isGood) m_strikes[*key] = *kind;
        } else if (colon != std::string_view::npos) {
            const std::vector<std::string_view> names = text::SplitFilled(line.substr(0, colon), ' ');
            kit2dSpriteAnimationFrame frame;
            isGood = names.size() == 2 && ReadEvents(line.substr(colon + 1), frame);
            if (isGood) {
                // Set after ReadEvents, so that nothing read from the line can replace the name by
                // which GetTriggers finds the variant.
                frame.customTrigger.displayName = names[1];
                m_triggers[group].push_back({std::string(names[0]), frame.customTrigger});
            }
        }
        if (!isGood) engine::LogWarning("common triggers: not understood: " + std::string(line));
    }
}

DamageEffectType CommonTriggers::GetDamageEffectType(int unitId, int jobType) const {
    for (const Key& key : {Key{Group::unit, unitId}, Key{Group::job, jobType}})
        if (const auto found = m_strikes.find(key); found != m_strikes.end()) return found->second;
    return DamageEffectType::None;
}

kit2dCustomTrigger CommonTriggers::GetTriggers(Key key, std::string_view triggerId, const Blow& blow) const {
    kit2dCustomTrigger answer;
    const auto group = m_triggers.find(key);
    if (group == m_triggers.end()) return answer;
    const std::string variant =
        std::string(blow.isDouble ? "Double" : "Normal") + (blow.isCritical ? "Critical" : "");
    for (const std::string_view name : {std::string_view("Default"), std::string_view(variant)}) {
        // If a group names the same trigger and variant twice, the first entry counts.
        const auto found = std::ranges::find_if(group->second, [&](const Trigger& each) {
            return each.id == triggerId && each.what.displayName == name;
        });
        if (found != group->second.end()) answer.OverrideValue(found->what);
    }
    return answer;
}

kit2dCustomTrigger CommonTriggers::GetCommonTriggers(const UnitLook& shown, std::string_view triggerId,
                                                     const Blow& blow) const {
    // The kind of damage comes from whoever strikes, while the job, unit and skin below are those
    // of the unit that is shown.
    const DamageEffectType damage = GetDamageEffectType(blow.attacker.unitId, blow.attacker.jobType);
    kit2dCustomTrigger answer;
    for (const Key& key :
         {Key{Group::all, 0}, Key{Group::job, shown.jobType}, Key{Group::damage, ToInt(damage)},
          Key{Group::unit, shown.unitId}, Key{Group::skin, shown.skinId}})
        answer.OverrideValue(GetTriggers(key, triggerId, blow));
    return answer;
}
