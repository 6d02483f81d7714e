/*
 * Checks where the player's options come from and where they go: to the preferences on the device,
 * to the server as notice settings, and in from the server's configuration. Some answers also
 * depend on the target market or the server's clock. The options object is a single shared
 * instance, so within a test each step starts from what the steps before have left in it.
 */
#include "player/user_options.h"

#include <gmock/gmock.h>

#include "core/build.h"
#include "engine/device/preferences.h"
#include "net/server_time.h"
#include "support/logged_in_player.h"

using EnumData::Locale;
using EnumData::UnitMaterialType;
using EnumData::VoiceChatConfig;

namespace {

struct UserOptionsTest : testing::Test {
    // Takes just the inner pairs of the configuration, without the braces around them, and wraps
    // them as the server would.
    void Configure(const std::string& config) {
        options.ParseServerConfig(ParseJson(R"({"config":{)" + config + "}}"));
    }

    // The player must be declared first: it holds the application from which the preferences below
    // are taken.
    LoggedInPlayer player;
    engine::Preferences& stored = player.app.preferences();
    UserOptions& options = UserOptions::instance();
};

}  // namespace

TEST_F(UserOptionsTest, AreKeptOnTheDevice) {
    EXPECT_TRUE(stored.GetBool("panelSimple"));
    EXPECT_FALSE(options.optionBySpeed);
    // A plain assignment writes through to the preferences at once, with no call to save. The
    // stored key needn't match the field's name, as ReplayOpenRange and hideOtherHeroTre show.
    options.seVolume = 0.25f;
    options.replayOpenRange = EnumData::UserInfoOpenRange::Guild;
    EXPECT_EQ(stored.GetFloat("seVolume"), 0.25f);
    EXPECT_EQ(stored.GetInt("ReplayOpenRange"), 1);
    stored.SetBool("hideOtherHeroTre", true);
    options.Load();
    EXPECT_TRUE(options.hideOtherHeroTreasure);
    EXPECT_EQ(options.seVolume, 0.25f);
}

TEST_F(UserOptionsTest, RememberTheColoursChosenBefore) {
    EXPECT_EQ(options.prevUnitMtrlType, UnitMaterialType::ColorBlind);
    options.unitMtrlType = UnitMaterialType::ColorBlind;
    // Choosing the same colours again must not count as a change, or ColorBlind would push Default
    // out as the earlier choice. The earlier choice is stored too, as it outlives Load.
    options.unitMtrlType = UnitMaterialType::ColorBlind;
    EXPECT_EQ(options.prevUnitMtrlType, UnitMaterialType::Default);
    options.Load();
    EXPECT_EQ(options.prevUnitMtrlType, UnitMaterialType::Default);
}

TEST_F(UserOptionsTest, TheCountryDecidesAboutLoginAndVoices) {
    auto& market = CurrentBundleVersion::targetMarket;
    stored.SetText("VoiceLanguage", "JA_JP");
    EXPECT_EQ(options.voiceLanguage(), Locale::JA_JP);
    // NONE is not kept as a choice: asking afterwards gives a real language.
    options.SetVoiceLanguage(Locale::NONE);
    EXPECT_NE(options.voiceLanguage(), Locale::NONE);

    options.SetVoiceLanguage(Locale::NONE);
    stored.SetText("VoiceLanguage", "JA_JP");
    // The market is a reference, so this changes it for the whole program. The stored JA_JP loses
    // against the country, and automatic login is off for CHN but on for GLB.
    market = EnumData::CountryCode::CHN;
    EXPECT_EQ(options.voiceLanguage(), Locale::ZH_CN) << "China has no choice of voices";
    EXPECT_FALSE(options.autoLogin());
    market = EnumData::CountryCode::GLB;
    EXPECT_TRUE(options.autoLogin());
}

TEST_F(UserOptionsTest, TheServerRemembersNotices) {
    // Set to false first, so that the check below shows the reply overwriting it and not merely
    // leaving it alone.
    options.townFallenNoti = false;
    options.ParseUserOptions(ParseJson(R"({"userOptions":{"notiSetting":{"all_noti":"0"}}})"));
    EXPECT_FALSE(options.allNoti);
    EXPECT_TRUE(options.townFallenNoti) << "notices that a reply leaves out are on";

    // An empty setting means that the server has none yet, so the application sends its own. It
    // still carries allNoti as false from the reply before.
    options.ParseUserOptions(ParseJson(R"({"userOptions":{"notiSetting":{}}})"));
    ASSERT_TRUE(player.app.StepUntil([&] { return !player.heard.empty(); }));
    EXPECT_THAT(player.heard, testing::ElementsAre(testing::HasSubstr(
                                  R"("allNoti":false,"townFallen":true,"battlefieldPlundered":true,)")));
}

TEST_F(UserOptionsTest, TheServerSwitchesFeatures) {
    // Numbers may come as text, like "30", or as numbers, like 9. The voice chat entries that are
    // true are joined as flags.
    Configure(R"("multiBattle":{"limit":"30"},"gmt":{"value":9},"resetUnitTraining":false,
                 "voiceChat":{"enabled":true,"guildwar":true},"customEvent":{"filePath":"http://a"})");
    EXPECT_EQ(options.multiBattleTryLimit, 30);
    EXPECT_EQ(options.GMTZONE, 9);
    EXPECT_FALSE(options.resetUnitTrainingEnabled);
    EXPECT_EQ(options.voiceChatConfig, VoiceChatConfig::Enabled | VoiceChatConfig::GuildWar);
    // A reply without a configuration leaves voice chat as it was, whereas the one below has a
    // configuration that doesn't name it, and so turns it off.
    options.ParseServerConfig(ParseJson("{}"));
    EXPECT_EQ(options.voiceChatConfig, VoiceChatConfig::Enabled | VoiceChatConfig::GuildWar);

    const engine::LogCapture log;
    Configure(R"("raid":{"enable":"on","bd":1},"arena":7,"rune":{"enable":true})");
    EXPECT_FALSE(options.raidEnable) << "a word is no switch";
    EXPECT_TRUE(options.raidBlueDragonEnable && options.runeEnable)
        << "the other switches are read all the same";
    // The two errors are the word "on" and the 7 given for the arena. The 1 for bd is read as
    // true.
    EXPECT_EQ(log.Count(engine::LogLevel::error), 2);
    EXPECT_EQ(options.voiceChatConfig, VoiceChatConfig{}) << "voice chat is off unless the server names it";
}

TEST_F(UserOptionsTest, TheDailyGiftBeginsAtItsDate) {
    ServerTime::Set(*DateTime::Make(2020, 3, 9));
    EXPECT_FALSE(options.continuousDailyGiftEnabled());
    Configure(R"("continuousDailyGiftStart":"2020-03-10 00:00:00")");
    EXPECT_FALSE(options.continuousDailyGiftEnabled());
    // One step of 86400 seconds is a whole day, which takes the clock from midnight to the gift's
    // start at the next midnight.
    player.app.Step(1, 86400);
    EXPECT_TRUE(options.continuousDailyGiftEnabled());
}
