/*
 * Builds a ServerSetting from a table of families and the installation's settings, and keeps the
 * one in use. The first use picks the live setting of the build's country; ChangeServer replaces
 * it, and a restart drops it so that the next use chooses again. GetFallback leads from an
 * unreachable setting to the next family, by id.
 */
#include "net/server_setting.h"

#include "core/build.h"
#include "core/restart.h"
#include "engine/application.h"
#include "engine/files/settings.h"

using EnumData::CountryCode;
using Environment = ServerSetting::Environment;

namespace {

// The id ends the keys in the settings and is what a fallback refers to; the name is what the
// setting shows as NAME, and several families share one.
struct Family {
    std::string_view id;
    std::string_view name;
    std::string_view fallback = {};
    CountryCode country = CountryCode::NONE;  // a family without a country is only reached as a fallback
    Environment environment = Environment::LOCAL;
};
// "Local" must stay first, since GetServerSetting takes families[0] for it. Fallbacks form chains
// that end at an empty one: LiveTWN leads to ReviewTWN, then to StageTWN.
constexpr Family families[] = {
    {"Local", "Local"},
    {"Live", "Live", "Stage", CountryCode::KOR, Environment::LIVE},
    {"Stage", "Stage", "", CountryCode::KOR, Environment::STAGE},
    {"Dev", "Dev", "", CountryCode::KOR, Environment::DEV},
    {"DevAsLive", "DevAsLive", "", CountryCode::KOR, Environment::DEV_AS_LIVE},
    {"LiveTWN", "Live", "ReviewTWN", CountryCode::TWN, Environment::LIVE},
    {"ReviewTWN", "Stage", "StageTWN"},
    {"StageTWN", "Stage", "", CountryCode::TWN, Environment::STAGE},
    {"DevTWN", "Dev", "", CountryCode::TWN, Environment::DEV},
    {"LiveJPN", "Live", "ReviewJPN", CountryCode::JPN, Environment::LIVE},
    {"ReviewJPN", "Stage", "StageJPN"},
    {"StageJPN", "Stage", "", CountryCode::JPN, Environment::STAGE},
    {"DevJPN", "Dev", "", CountryCode::JPN, Environment::DEV},
    {"LiveGLB", "Live", "ReviewGLB", CountryCode::GLB, Environment::LIVE},
    {"ReviewGLB", "Stage", "StageGLB"},
    {"StageGLB", "Stage", "", CountryCode::GLB, Environment::STAGE},
    {"DevGLB", "Dev", "", CountryCode::GLB, Environment::DEV},
    {"LiveCHN", "Live", "ReviewCHN", CountryCode::CHN, Environment::LIVE},
    {"ReviewCHN", "Stage", "StageCHN"},
    {"StageCHN", "Stage", "", CountryCode::CHN, Environment::STAGE},
    {"DevCHN", "Dev", "", CountryCode::CHN, Environment::DEV},
};

ServerSetting Make(const Family& family) {
    const engine::Settings& settings = engine::Application::instance().settings();
    // Looks for the family's own key, then for the common one: "CDN_URL_LiveGLB" before "CDN_URL".
    const auto value = [&](const std::string& key) {
        return settings.Text(key + "_" + std::string(family.id), settings.Text(key));
    };
    ServerSetting setting;
    setting.NAME = family.name;
    setting.fallback = family.fallback;
    setting.USE_PACKET_ENCRYPT = family.id != "Local";
    setting.GAME_SERVER_HOST_URL = value("GAME_SERVER_HOST_URL");
    // Done before CDN_URL is read, so that a CDN address taken over from the host lacks the slash
    // too.
    if (setting.GAME_SERVER_HOST_URL.ends_with('/')) setting.GAME_SERVER_HOST_URL.pop_back();
    setting.CDN_URL = value("CDN_URL");
    if (setting.CDN_URL.empty()) setting.CDN_URL = setting.GAME_SERVER_HOST_URL;  // local play has one server
    setting.BRX_SERVICE_ID = value("BRX_SERVICE_ID");
    setting.GOOGLE_PUSH_SENDER_ID = value("GOOGLE_PUSH_SENDER_ID");
    setting.S3_QA_URL = value("S3_QA_URL");
    return setting;
}

std::optional<ServerSetting> current;

}  // namespace

const ServerSetting& ServerSetting::instance() {
    // The reference points into current. ChangeServer changes what it refers to and Reset ends its
    // life, so callers should ask anew instead of keeping it.
    if (!current) current = GetServerSetting(Util::GetCountryCode(), Environment::LIVE);
    if (!current) throw std::logic_error("the build is made for no market");
    return *current;
}

void ServerSetting::ChangeServer(ServerSetting setting) {
    // Calling instance() first also fills current if nothing was chosen yet, so there is always an
    // id to carry over.
    setting.BRX_SERVICE_ID = instance().BRX_SERVICE_ID;
    current = std::move(setting);
}

void ServerSetting::Reset() { current.reset(); }
// The variable exists only so that its initialisation registers the step before the game runs.
static const bool resetsOnRestart =
    Steps<RestartStep>::Fill(RestartStep::dropServerSetting, [] { ServerSetting::Reset(); });

std::optional<ServerSetting> ServerSetting::GetServerSetting(CountryCode country, Environment environment) {
    // Comes before the test for LOCAL, so a build without a country gets no setting at all, not
    // even the local one. With a country, LOCAL gives the same family whichever country it is.
    if (country == CountryCode::NONE) return std::nullopt;
    if (environment == Environment::LOCAL) return Make(families[0]);
    for (const Family& family : families)
        if (family.country == country && family.environment == environment) return Make(family);
    return std::nullopt;
}

ServerSetting ServerSetting::GetAssetbundleBuildBassServerSetting(CountryCode country,
                                                                  std::string_view baseServer) {
    // Only the exact lower-case names count; any other text means LIVE.
    const Environment environment = baseServer == "stage" ? Environment::STAGE
                                    : baseServer == "dev" ? Environment::DEV
                                                          : Environment::LIVE;
    // A pair that the table lacks gives an empty setting without addresses, not an error.
    return GetServerSetting(country, environment).value_or(ServerSetting());
}

std::optional<ServerSetting> ServerSetting::GetFallback() const {
    // Settings read by FromJson have no fallback, and neither have the stage and dev families, so
    // a walk along the chain ends here with none.
    const auto family = std::ranges::find(families, fallback, &Family::id);
    return fallback.empty() || family == std::end(families) ? std::nullopt : std::optional(Make(*family));
}

std::optional<ServerSetting> ServerSetting::FromJson(JsonObject json) {
    ServerSetting setting;
    json.Read("NAME", setting.NAME);
    json.Read("GAME_SERVER_HOST_URL", setting.GAME_SERVER_HOST_URL);
    json.Read("CDN_URL", setting.CDN_URL);
    json.Read("USE_PACKET_ENCRYPT", setting.USE_PACKET_ENCRYPT);
    json.Read("BRX_SERVICE_ID", setting.BRX_SERVICE_ID);
    json.Read("GOOGLE_PUSH_SENDER_ID", setting.GOOGLE_PUSH_SENDER_ID);
    json.Read("S3_QA_URL", setting.S3_QA_URL);
    // NAME and GOOGLE_PUSH_SENDER_ID may be missing. Unlike in Make, an empty CDN_URL isn't
    // replaced by the game server's address but rejects the setting.
    for (const std::string* needed :
         {&setting.GAME_SERVER_HOST_URL, &setting.CDN_URL, &setting.BRX_SERVICE_ID, &setting.S3_QA_URL})
        if (needed->empty()) return std::nullopt;
    return setting;
}
