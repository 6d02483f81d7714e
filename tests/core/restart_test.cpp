/*
 * Checks that a restart takes apart everything that belongs to a player before the entrance scene
 * begins. The global text steps records the order: screens close while the player's data still
 * exists, open requests are dropped, and the texts are cleared while singletons are still alive.
 * Some things end within Util::Restart itself, others while the application is stepped to the new
 * scene.
 */
#include "core/restart.h"

#include <gtest/gtest.h>

#include "core/central_timer.h"
#include "core/of_player.h"
#include "net/socket_io_client.h"
#include "support/logged_in_player.h"
#include "support/step_stand_in.h"

using namespace engine;

namespace {

struct Clerk : Singleton<Clerk> {};

OfPlayer<std::string> note;
struct Writer : Component {
    // Writes at the last moment, while its object is being destroyed, to show that even this
    // doesn't reach the next player.
    void OnDestroyed() override { note = "for the same player"; }
};

std::string steps;

struct Screen : Component {
    // A weak pointer watches the player's data without keeping it alive, so expired tells whether
    // the data went before the screen.
    const std::weak_ptr<UserData> shown = Mine().shared_from_this();
    void OnDestroyed() override { steps += shown.expired() ? "closed too late " : "closed "; }
};

}  // namespace

TEST(Restart, ClearsTheHouseAndBeginsAnew) {
    steps.clear();
    // Takes the place of the step that clears the texts and uses Clerk to see whether the
    // singletons are still there.
    const StepStandIn texts(RestartStep::clearLocalisation,
                            [] { steps += Clerk::HasInstance() ? "texts " : "too late "; });
    LoggedInPlayer player;
    TestApplication& app = player.app;
    Clerk::instance();
    CentralTimer::instance();
    const Ref<Object> screen = app.stage().Create("screen");
    const std::weak_ptr<UserData> data = screen->Add<Screen>()->shown;
    const Ref<Object> kept = app.stage().Create("kept");
    kept->KeepAcrossScenes();
    kept->Add<Writer>();
    const Ref<Object> service = app.stage().Create("service of the platform");
    service->KeepAcrossScenes();
    // Keeping an object across scenes is not enough to survive a restart, as kept shows below. It
    // has to be registered here too.
    Restart::AddDontDestroyGameObject(service);

    // The request is still open at the restart, so its handler has to be told that it was dropped
    // instead of hearing a reply later.
    HttpRequest::Send("/town/info", {},
                      [](const Reply& reply) { steps += reply.wasDropped() ? "dropped " : "reply "; });
    const std::string server = ServerSetting::instance().NAME;
    SocketIoClient* const socket = kept->Add<SocketIoClient>();
    socket->Connect("127.0.0.1:1");

    Util::Restart();
    EXPECT_FALSE(CentralTimer::HasInstance()) << "no timer is left";
    EXPECT_FALSE(socket->IsConnecting()) << "it would speak for a player who has left";
    // The checks above hold right after the call, while those below need the steps up to the new
    // scene.
    EXPECT_TRUE(app.StepUntil([&] { return app.activeScene() == "Entrance"; }));
    EXPECT_EQ(steps, "closed dropped texts ");
    EXPECT_TRUE(data.expired());
    EXPECT_NE(ServerSetting::instance().NAME, server) << "the market's own server is set again";
    EXPECT_FALSE(screen);
    EXPECT_FALSE(kept);
    EXPECT_FALSE(Clerk::HasInstance());
    EXPECT_TRUE(service);
    EXPECT_EQ(*note, "") << "the next player reads what the former one has left";
}
