/*
 * Decides which technologies are marked as new. The level comes from the player's records, the
 * conditions for the next level from the Tech table, and the last level looked at from a JSON text
 * in the device's preferences. A technology is new while its next level is within reach and the
 * stored level is below the current one, so each level gained can bring the mark back until
 * SetNewTagDeactivation stores it.
 */
#include "player/land/user_techs.h"

#include "core/build.h"
#include "data/tables/lords.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "player/my_user_data.h"
#include "player/user_data.h"

PLAYER_PART(UserTechs)

namespace {

constexpr const char* member = "m_id2LastCheckLevel";

// The uid in the key keeps the players who share a device apart.
std::string KeyOfLocalInfos() { return "UserTechLocalInfos_" + std::to_string(Mine().info->uid); }

// Maps the technology ids, as texts, to the levels that the player has looked at.
json::object LastCheckLevels() {
    json::object levels;
    const std::string stored = engine::Stored().GetText(KeyOfLocalInfos());
    if (!stored.empty())
        engine::Guard("seen technologies",
                      [&] { levels = JsonObject(ParseJson(stored)).Object(member).members(); });
    return levels;
}

}  // namespace

static bool IsSeen(const json::object& levels, int techId, int checkLevel) {
    // A missing or non-integer entry counts as not seen. With 3 stored, level 3 is seen but level
    // 4 is new again.
    const json::value* const level = levels.if_contains(std::to_string(techId));
    return level && level->is_int64() && level->get_int64() >= checkLevel;
}
bool UserTechs::IsNewTagDeactivated(int techId, int checkLevel) {
    return IsSeen(LastCheckLevels(), techId, checkLevel);
}

bool UserTechs::SetNewTagDeactivation(int techId, int currLevel) {
    // Returning here also keeps a lower level from overwriting a higher one.
    if (IsNewTagDeactivated(techId, currLevel)) return false;
    // The text is replaced as a whole, so the other technologies' entries must be loaded and
    // written back with it.
    json::object levels = LastCheckLevels();
    levels[std::to_string(techId)] = currLevel;
    engine::Stored().SetText(KeyOfLocalInfos(), ToJson(json::object{{member, std::move(levels)}}));
    return true;
}

// ---- For screens

int Util::GetTechUserLevel(const Tech& tech) {
    const auto& known = (*Mine().techs)[tech.id];
    return known ? known->level : 0;
}
bool Util::IsTechUpgradable(const Tech& tech) {
    if (tech.previous < 1) return true;
    const Tech* const previous = Rows<Tech>()[tech.previous];
    const auto& known = (*Mine().techs)[tech.previous];
    return previous && known && known->level >= previous->maxLv;
}
// The last rank in the list holds for all higher levels.
bool Util::HasRankForTech(const Tech& tech, int level) {
    const auto& ranks = tech.needRank;
    // With three ranks, level 5 uses index 2. An empty list gives -1, which means that no rank is
    // needed; the cast to int before the subtraction makes that possible.
    const auto place = std::min(level, static_cast<int>(ranks.size()) - 1);
    return place < 0 || Mine().info->level() >= ranks[static_cast<std::size_t>(place)];
}
static bool IsWithinReach(const Tech& tech, int level) {
    return level < tech.maxLv && Util::HasRankForTech(tech, level) && Util::IsTechUpgradable(tech);
}
bool Util::IsTechNeedNewTag(const Tech& tech, int level) {
    return IsWithinReach(tech, level) && !UserTechs::IsNewTagDeactivated(tech.id, level);
}
int Util::GetNeedNewTagTechCount() {
    // Loaded once for the whole count; IsTechNeedNewTag would parse the stored text again for each
    // technology.
    const json::object seen = LastCheckLevels();
    return static_cast<int>(std::ranges::count_if(Rows<Tech>(), [&](const Tech& tech) {
        const int level = GetTechUserLevel(tech);
        return Util::OpenedContentByCountryCode(tech.country) && IsWithinReach(tech, level) &&
               !IsSeen(seen, tech.id, level);
    }));
}
