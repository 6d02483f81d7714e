// Where the servers of an environment are: one setting for each market and environment. Addresses and ids are
// values of the installation, read from "settings.ini" or the environment:
//     GAME_SERVER_HOST_URL_LiveGLB = …      only for the setting of that name
//     GAME_SERVER_HOST_URL = …              for those without one of their own
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "core/enum.h"
#include "core/enums/platform.h"
#include "core/json.h"

struct ServerSetting {
    CLASS_ENUM(Environment, LOCAL, DEV, DEV_AS_LIVE, STAGE, LIVE)

    std::string NAME;
    std::string GAME_SERVER_HOST_URL;  // without a "/" at its end
    std::string CDN_URL;
    bool USE_PACKET_ENCRYPT = false;
    std::string BRX_SERVICE_ID;
    std::string GOOGLE_PUSH_SENDER_ID;
    std::string S3_QA_URL;
    std::string_view fallback;  // the setting to try when this one can't be reached, by its own name

    // The setting in use: the market's live one unless another was chosen.
    static const ServerSetting& instance();
    // The publisher's service id stays the one that the client has started with.
    static void ChangeServer(ServerSetting setting);
    // Forgets the chosen setting, so that the next use chooses anew.
    static void Reset();

    static std::optional<ServerSetting> GetServerSetting(EnumData::CountryCode country,
                                                         Environment environment);
    static ServerSetting GetAssetbundleBuildBassServerSetting(EnumData::CountryCode country,
                                                              std::string_view baseServer);
    std::optional<ServerSetting> GetFallback() const;

    // Reads a setting that a server has sent; none when it lacks an address.
    static std::optional<ServerSetting> FromJson(JsonObject json);
};
