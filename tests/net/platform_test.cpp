#include "net/platform.h"

#include <gtest/gtest.h>

#include "core/client_const.h"
#include "engine/device/preferences.h"
#include "engine/files/files.h"
#include "support/temporary_folder.h"

TEST(Platform, KeepsTheAccountFromNewServers) {
    const TemporaryFolder home, server;
    {
        engine::Preferences kept(home.path() / "preferences.json");
        kept.SetText("LOCAL_ACCOUNT", "12345");
        kept.SetBool("LOCAL_ACCOUNT_LOGGED_IN", true);
        kept.SetText(ClientConst::STORED_UID_KEY, "12345");
        kept.SetInt("LANGUAGE", 3);
        kept.Flush();
    }
    ASSERT_TRUE(engine::WriteFile(home.path() / "account", "12345"));
    TakeSettingsToNewServer(home.path(), server.path());
    EXPECT_EQ(engine::ReadFile(server.path() / "preferences.json"), R"({"LANGUAGE":3})");
    EXPECT_FALSE(std::filesystem::exists(server.path() / "account"));
}
