// The local game server with a lord who owns everything: one change, enciphered, there and back and on the
// disk.
#include "data/permanent_data.h"
#include "engine/files/resources.h"
#include "engine/files/settings.h"
#include "engine/web/web.h"
#include "frames.h"
#include "net/http_request.h"
#include "net/server_setting.h"
#include "player/my_user_data.h"
#include "server/call.h"
#include "server/game_server.h"

namespace {

void ChangeOneRecord(Call& call) {
    json::object& user = call.player.ChangeUser();
    user["fame"] = NumberOf(user, "fame") + 1;
}
const Serves bench({{"/bench/changeOneRecord", ChangeOneRecord}});

void AnswerAndKeep(benchmark::State& state) {
    const auto folder = std::filesystem::temp_directory_path() / "client-bench";
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    ::setenv("CLIENT_BEGINNING", "lord", 1);
    engine::Application app({folder, {SOURCE_FOLDER "/sample"}, nullptr});
    PermanentData::instance().Reload([&](const std::string& path) { return app.resources().Read(path); });
    GameServer server(app.resources(), folder);
    app.settings().Set("GAME_SERVER_HOST_URL", server.url());
    ServerSetting::Reset();  // other benches have servers of their own
    HttpRequest::Send("/user/login", {{"authID", std::string("20001")}});
    while (!HttpRequest::instance().HasSession()) app.Frame();
    int at = 0;  // a request that equals the one before it could be taken for the same
    for (auto _ : state) {
        bool isAnswered = false;
        HttpRequest::Send("/bench/changeOneRecord", {{"at", ++at}}, [&](const Reply& reply) {
            isAnswered = true;
            if (!reply.success()) state.SkipWithError(reply.errorType().c_str());
        });
        while (!isAnswered) app.Frame();
    }
}
BENCHMARK(AnswerAndKeep)->Iterations(200)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
