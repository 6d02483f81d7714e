// A player who is logged in to a game server that answers what a test gives it.
#pragma once

#include "core/build.h"
#include "engine/files/settings.h"
#include "engine/web/local_server.h"
#include "net/http_request.h"
#include "net/server_setting.h"
#include "player/my_user_data.h"
#include "sample_data.h"
#include "support/test_application.h"

class LoggedInPlayer {
public:
    LoggedInPlayer(std::initializer_list<SampleData::Tables::value_type> tables = {}) : data(tables) {
        app.settings().Set("GAME_SERVER_HOST_URL", m_server.url());
        const auto local = ServerSetting::Environment::LOCAL;  // this server speaks without cipher
        ServerSetting::ChangeServer(*ServerSetting::GetServerSetting(Util::GetCountryCode(), local));
        HttpRequest::Send("/user/login", {});
        if (!app.StepUntil([] { return HttpRequest::instance().HasSession(); }))
            throw std::runtime_error("no answer to the login");
        heard.clear();
    }
    ~LoggedInPlayer() { ServerSetting::Reset(); }
    LoggedInPlayer(const LoggedInPlayer&) = delete;

    // Takes over "myData" as if it had come with a reply.
    void Take(const std::string& myData) { mine.Deserialize(ParseJson(myData)); }

    const SampleData data;
    TestApplication app;
    MyUserData& mine = MyUserData::instance();
    std::map<std::string, std::string> replies;  // by path; requests without a reply here just succeed
    std::vector<std::string> heard;              // path and arguments of each request
    std::string cookie;                          // the cookie that each reply sets

private:
    engine::ServerResponse Answer(const engine::ServerRequest& request) {
        heard.push_back(request.path + ' ' + request.body);
        const auto reply = replies.find(request.path);
        return {.body = reply == replies.end() ? R"({"success":true})" : reply->second,
                .headers = {{"UUID", "1"}, {"Set-Cookie", cookie}}};
    }
    engine::LocalServer m_server{[this](const engine::ServerRequest& request) { return Answer(request); }};
};
