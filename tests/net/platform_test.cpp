/*
 * Checks which folder the game uses for each server address, and what of the player's data goes
 * along. The first server asked about keeps the home folder; another one gets its own.
 */
#include "net/platform.h"

#include <gtest/gtest.h>

#include "core/client_const.h"
#include "engine/device/preferences.h"
#include "engine/files/files.h"
#include "support/temporary_folder.h"

// The account's number is told to one server only, unless that serves the player's own world.
TEST(Platform, HasAFolderForEachServer) {
    const TemporaryFolder home;
    const auto write = [&](const char* file, const char* text) {
        ASSERT_TRUE(engine::WriteFile(home.path() / file, text));
    };
    {
        engine::Preferences kept(home.path() / "preferences.json");
        kept.SetText("LOCAL_ACCOUNT", "12345");
        kept.SetBool("LOCAL_ACCOUNT_LOGGED_IN", true);
        kept.SetText(ClientConst::STORED_UID_KEY, "12345");
        kept.SetInt("LANGUAGE", 3);
        // Written out before the block ends, as the folders are made from the file on disk.
        kept.Flush();
    }
    write("account", "12345");
    const auto folderFor = [&](const char* server) { return FolderForServer(home.path(), server); };
    const auto accountFor = [&](const char* server) {
        return engine::ReadFile(folderFor(server) / "account");
    };
    EXPECT_EQ(folderFor("http://first"), home.path()) << "it was played from this folder before";
    EXPECT_EQ(accountFor("http://second"), std::nullopt);
    // The new folder takes over the language but none of the three entries about the account.
    EXPECT_EQ(engine::ReadFile(folderFor("http://second") / "preferences.json"), R"({"LANGUAGE":3})");
    EXPECT_EQ(folderFor("http://first/"), home.path());

    NoteServedAt(home.path(), "http://127.0.0.1:8080");
    EXPECT_EQ(accountFor("http://localhost:8080/"), "12345");
    EXPECT_EQ(folderFor("http://localhost:8080/"), folderFor("http://127.0.0.1:8080"));
    EXPECT_EQ(accountFor("http://127.0.0.1:8081"), std::nullopt);
}
