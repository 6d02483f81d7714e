// Opens the guild's screens on the local server, as a newcomer or as the lord who leads a guild.
#pragma once

#include <gmock/gmock.h>

#include "engine/objects/template.h"
#include "engine/widgets/label.h"
#include "guild/guild_manager.h"
#include "sample_data.h"
#include "server/guild/guild.h"
#include "support/test_application.h"
#include "ui/construction.h"
#include "ui/ui_components.h"

struct GuildScreens : testing::Test {
    // The variable is set from before the request until the wait for its reply ends, so a later
    // login in the same process doesn't inherit it. The reply is handed to GuildManager before
    // isIn ends the wait, so the overlay is built when the guild's data has been read.
    void LogIn(const char* authId, bool asLord) {
        if (asLord) ::setenv("CLIENT_BEGINNING", "lord", 1);
        bool isIn = false;
        HttpRequest::Send("/user/login", {{"authID", std::string(authId)}}, [&](const Reply& reply) {
            GuildManager::OnGuildResponse(reply);
            isIn = true;
        });
        EXPECT_TRUE(app.WaitUntil([&] { return isIn; }));
        ::unsetenv("CLIENT_BEGINNING");
        app.MakeUIRoot();
        Util::InstantiateOn(app.templates().Load("Prefabs/GUIPrefabs/Overlay"), nullptr);
        app.Step();
    }
    engine::Object* Screen(const char* name) { return UIComponents::instance().Item(name); }
    bool WaitFor(const char* name) {
        return app.WaitUntil([&] { return UIComponents::instance().IsActiveInHierarchy(name); });
    }
    std::string TextOf(std::string_view path) { return app.Get(path).Get<engine::Label>()->text(); }

    // Members are built in this order and destroyed in reverse, so the data is there before the
    // application starts and outlives it.
    const SampleData data;
    TestApplication app;
};
