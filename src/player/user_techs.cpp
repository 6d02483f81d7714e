/*
 * Keeps on the device, for each account, the highest level at which each technology was marked as
 * seen. Reading and marking both go through one stored JSON text, which is parsed anew on each
 * call.
 */
#include "player/user_techs.h"

#include "engine/application.h"
#include "engine/preferences.h"
#include "player/my_user_data.h"
#include "player/user_data.h"

PLAYER_PART(UserTechs)

namespace {

constexpr const char* member = "m_id2LastCheckLevel";

engine::Preferences& Stored() { return engine::Application::instance().preferences(); }

std::string KeyOfLocalInfos() {
    return "UserTechLocalInfos_" + std::to_string(MyUserData::instance().info->uid);
}

// Levels by the id's digits.
json::object LastCheckLevels() {
    json::object levels;
    const std::string stored = Stored().GetText(KeyOfLocalInfos());
    // An account without a stored text gets an empty map, so none of its technologies counts as
    // seen.
    if (!stored.empty())
        engine::Guard("seen technologies",
                      [&] { levels = JsonObject(ParseJson(stored)).Object(member).members(); });
    return levels;
}

}  // namespace

bool UserTechs::IsNewTagDeactivated(int techId, int checkLevel) {
    const json::object levels = LastCheckLevels();
    const json::value* const level = levels.if_contains(std::to_string(techId));
    // A stored 3 covers levels 1 to 3 but not 4.
    return level && level->is_int64() && level->get_int64() >= checkLevel;
}

bool UserTechs::SetNewTagDeactivation(int techId, int currLevel) {
    // A level already covered isn't written, so the stored level can't fall.
    if (IsNewTagDeactivated(techId, currLevel)) return false;
    json::object levels = LastCheckLevels();
    levels[std::to_string(techId)] = currLevel;
    Stored().SetText(KeyOfLocalInfos(), ToJson(json::object{{member, std::move(levels)}}));
    return true;
}
