/*
 * Turns a feature's name or id into a table row and answers whether it is open and what it is
 * worth. A name becomes an id through idsByName, and Row looks the id up among the technologies
 * first, then among the VIP features. From there the two kinds part: a technology depends on the
 * researched level and on the battle's CanUseTech, a VIP feature on the player's VIP rank.
 */
#include "core/features.h"

#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "core/build.h"
#include "core/texts/format.h"
#include "data/derived.h"
#include "data/tables/lords.h"
#include "player/land/user_techs.h"
#include "player/user_data.h"
#include "player/user_info.h"

namespace Features {
namespace {

using Names = std::unordered_map<std::string_view, int>;

Derived idsByName([] {
    Names names;
    // emplace keeps the first entry of a name, so a technology wins over a VIP feature that is
    // called the same.
    for (const Tech& tech : Rows<Tech>()) names.emplace(tech.name, tech.id);
    for (const VipFeature& feature : Rows<VipFeature>())
        if (Util::OpenedContentByCountryCode(feature.descCountry)) names.emplace(feature.name, feature.id);
    return names;
});

int IdOf(std::string_view name) {
    const auto found = idsByName->find(name);
    return found == idsByName->end() ? 0 : found->second;
}

// The level to which the player has researched the technology; none when not at all.
std::optional<int> ResearchedLevel(int techId, std::uint64_t uid) {
    const UserData* const user = UserData::Of(uid);
    // In a multiplayer battle with technologies of its own, those count instead of the player's
    // data; one that is missing there is not researched.
    if (!runningMatch.techs.empty() && TheBattle().isMultiplayMode()) {
        // Player 0 is looked up under the uid in the player's data, if that has come.
        const auto player = runningMatch.techs.find(uid || !user ? uid : user->info->uid);
        if (player == runningMatch.techs.end()) return std::nullopt;
        const auto level = player->second.find(techId);
        return level == player->second.end() ? std::nullopt : std::optional(level->second);
    }
    const auto tech = user ? (*user->techs)[techId] : nullptr;
    return tech ? std::optional(tech->level) : std::nullopt;
}

bool HasLevels(const VipFeature& feature) { return !feature.vipLV.empty() && !feature.val.empty(); }

// Two lists belong together entry by entry. Answers the entry of `other` for the last one of `ascending` that
// isn't above the limit; 0 when all are above it.
int Beside(const Ints& ascending, int limit, const Ints& other) {
    int found = 0;
    // With 1, 3, 5 beside 10, 20, 30 and the limit 4, the loop passes 1 and 3, stops at 5 and
    // leaves 20. The other list must be at least as long.
    for (int i = 0; i < ascending.size() && ascending[i] <= limit; ++i) found = other[i];
    return found;
}

}  // namespace

Row::Row(int id) : tech(Rows<Tech>()[id]) {
    if (tech) return;
    vip = Rows<VipFeature>()[id];
    if (vip && !Util::OpenedContentByCountryCode(vip->descCountry)) vip = nullptr;
}
Row::Row(std::string_view name) : Row(IdOf(name)) {}

bool Manager::IsEnabled(Row feature, std::uint64_t uid) {
    if (feature.tech)
        return ResearchedLevel(feature.tech->id, uid) && TheBattle().CanUseTech(feature.tech->id);
    const UserData* const user = UserData::Of(uid);
    return user && feature.vip && HasLevels(*feature.vip) && user->info->vipLevel() >= feature.vip->vipLV[0];
}

int Manager::GetTechLevel(int techId, std::uint64_t uid) {
    return TheBattle().CanUseTech(techId) ? ResearchedLevel(techId, uid).value_or(0) : 0;
}

int Manager::GetValue(Row feature, std::uint64_t uid) {
    if (feature.tech) {
        const auto level = ResearchedLevel(feature.tech->id, uid);
        // An unresearched technology has to be caught here, since ValueAtLevel would give level 0
        // the first value.
        return level && TheBattle().CanUseTech(feature.tech->id) ? ValueAtLevel(*feature.tech, *level) : 0;
    }
    const UserData* const user = UserData::Of(uid);
    return user && feature.vip ? ValueAtLevel(*feature.vip, user->info->vipLevel()) : 0;
}

LocalizedText Manager::GetLockedMessage(Row feature) {
    if (!feature.vip || !HasLevels(*feature.vip)) return {};
    return {"Vip Lv {0} 부터 이용 가능합니다.", feature.vip->vipLV[0]};
}

int Manager::GetLevelWithValue(Row feature, int value) {
    if (!feature.vip) return 0;
    return UserData::Of() && HasLevels(*feature.vip) ? LevelWithValue(*feature.vip, value) : 1;
}

int ValueAtLevel(const Tech& tech, int level) {
    // Levels count from 1: with the values 5, 10, 15 level 2 gives 10. Without values, or beyond
    // the last one, the level itself is the value.
    return !tech.val.empty() && level <= tech.val.size() ? tech.val[std::max(0, level - 1)] : level;
}
int ValueAtLevel(const VipFeature& feature, int vipLevel) {
    return Beside(feature.vipLV, vipLevel, feature.val);
}
int LevelWithValue(const VipFeature& feature, int value) { return Beside(feature.val, value, feature.vipLV); }

}  // namespace Features
