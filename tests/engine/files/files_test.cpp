/*
 * Checks the files, preferences and settings that the engine keeps in a folder. Each test works in
 * a temporary folder of its own, often closing an object and opening a second one on the same file
 * to see what was really stored. Names are checked before files are touched, and unreadable
 * content falls back to defaults instead of stopping the program.
 */
#include "engine/files/files.h"

#include <gmock/gmock.h>

#include "engine/application.h"
#include "engine/device/preferences.h"
#include "engine/files/settings.h"
#include "engine/log.h"
#include "support/temporary_folder.h"

using namespace engine;
using testing::ElementsAre;

TEST(Files, NamesFromOutsideStayInTheFolder) {
    const TemporaryFolder folder;
    const Files files(folder / "data");
    // The file lies next to the data folder, so "../secret" would reach it if the name were let
    // through.
    ASSERT_TRUE(WriteFile(folder / "secret", "outside"));
    for (const char* name : {"", ".", "..", "../secret", "a/../../secret", "/etc/passwd", "a//b", "a/",
                             "..\\secret", "c:secret", "a\nb"}) {
        EXPECT_FALSE(files.Write(name, "x")) << name;
        EXPECT_FALSE(files.Read(name)) << name;
        EXPECT_FALSE(files.Delete(name)) << name;
    }
    EXPECT_EQ(ReadFile(folder / "secret"), "outside");
}

TEST(Files, KeepsWholeFiles) {
    const TemporaryFolder folder;
    const Files files(folder.path());
    // The length is given because the bytes start with a zero, which would otherwise end them.
    const std::string bytes("\0\xff zip", 6);
    EXPECT_TRUE(files.Write("patch/a1/a1f0", bytes));
    EXPECT_TRUE(files.Write("그림.png", "old"));
    // Writing replaces the whole file, even with nothing, and an empty file reads as "" and not as
    // a failure.
    EXPECT_TRUE(files.Write("그림.png", ""));
    EXPECT_EQ(files.Read("patch/a1/a1f0"), bytes);
    EXPECT_EQ(files.Read("그림.png"), "");
    // Without the second argument folders are neither entered nor listed. With it, names are given
    // relative to the folder that was asked for.
    EXPECT_THAT(files.List(""), ElementsAre("그림.png"));
    EXPECT_THAT(files.List("patch", true), ElementsAre("a1/a1f0"));
    EXPECT_THAT(files.List("missing"), ElementsAre());
    EXPECT_FALSE(files.Read("patch"));
    EXPECT_FALSE(files.Write("patch", "a folder stands here"));
    EXPECT_TRUE(files.Delete("그림.png"));
    EXPECT_FALSE(files.Delete("그림.png"));
    EXPECT_THAT(files.List("", true), ElementsAre("patch/a1/a1f0"));
    EXPECT_GT(files.FreeSpace(), 0u);
}

TEST(Preferences, OutliveTheRunOnceFlushed) {
    const TemporaryFolder folder;
    const auto file = folder / "preferences.json";
    const std::string text = "줄\n\"바꿈\" \xed\xa0\x80";  // ends with half a surrogate pair
    {
        Preferences preferences(file);
        preferences.SetBool("on", true);
        preferences.SetInt("least", INT32_MIN);
        preferences.SetFloat("volume", 0.1f);
        // JSON has no number for infinity. The value isn't read back below, but it must not spoil
        // the other entries of the file.
        preferences.SetFloat("endless", INFINITY);
        preferences.SetText("text", text);
        preferences.SetText("gone", "x");
        preferences.DeleteKey("gone");
        preferences.Flush();
        // This comes after the flush and the object ends without another one, so the file must
        // still hold INT32_MIN.
        preferences.SetInt("least", 0);
    }
    const Preferences preferences(file);
    EXPECT_TRUE(preferences.GetBool("on"));
    EXPECT_EQ(preferences.GetInt("least"), INT32_MIN);
    EXPECT_EQ(preferences.GetFloat("volume"), 0.1f);
    EXPECT_EQ(preferences.GetText("text"), text);
    EXPECT_FALSE(preferences.HasKey("gone"));
    EXPECT_EQ(preferences.GetInt("gone", 7), 7);
    // The key exists but holds a bool, so the default is returned instead of a converted value.
    EXPECT_EQ(preferences.GetText("on", "another type"), "another type");
}

TEST(Preferences, AreStoredWhenTheApplicationQuits) {
    const TemporaryFolder folder;
    {
        Application app({folder.path(), {}, nullptr});
        // Nothing is flushed here. The end of the block destroys the application, and that has to
        // store the value.
        app.preferences().SetInt("count", 1);
    }
    EXPECT_EQ(Preferences(folder / "preferences.json").GetInt("count"), 1);
}

TEST(Preferences, DamagedFileStartsAfresh) {
    const TemporaryFolder folder;
    ASSERT_TRUE(WriteFile(folder / "preferences.json", "{\"on\":tr"));
    LogCapture log;
    const Preferences preferences(folder / "preferences.json");
    EXPECT_EQ(log.Count(LogLevel::warning), 1);
    EXPECT_FALSE(preferences.HasKey("on"));
    // The unreadable content is set aside under another name, so the next flush can't destroy it.
    EXPECT_EQ(ReadFile(folder / "preferences.json.damaged"), "{\"on\":tr") << "nothing writes over it";
}

TEST(Settings, EnvironmentGoesBeforeTheFile) {
    const TemporaryFolder folder;
    ASSERT_TRUE(WriteFile(folder / "settings",
                          "# HIDDEN = 1\nSERVER = http://a/?b=c \r\n\nPORT=80\nCIPHER = true\nODD = 8x"));
    ::setenv("CLIENT_PORT", "81", 1);
    // The file says 80 and the variable CLIENT_PORT says 81. The name in the environment is the
    // setting's own with CLIENT_ in front.
    Settings settings(folder / "settings");
    // The name ends at the first equals sign, so the second one belongs to the value. Spaces and
    // the carriage return around it are dropped.
    EXPECT_EQ(settings.Text("SERVER"), "http://a/?b=c");
    EXPECT_EQ(settings.Number("PORT"), 81);
    EXPECT_TRUE(settings.Flag("CIPHER"));
    // "8x" isn't a number as a whole, so the default is taken rather than 8.
    EXPECT_EQ(settings.Number("ODD", 5), 5);
    EXPECT_FALSE(settings.Find("HIDDEN"));
    settings.Set("PORT", "82");
    // A value set by the program goes before the environment as well, whose variable is still
    // there.
    EXPECT_EQ(settings.Number("PORT"), 82);
    ::unsetenv("CLIENT_PORT");
}
