#include "ui/settings/panel_setting.h"

#include <gmock/gmock.h>

#include "core/build.h"
#include "core/texts/localization.h"
#include "engine/device/preferences.h"
#include "engine/files/files.h"
#include "engine/objects/template.h"
#include "engine/widgets/button.h"
#include "engine/widgets/label.h"
#include "engine/widgets/progress_bar.h"
#include "net/platform.h"
#include "player/user_options.h"
#include "support/logged_in_player.h"
#include "ui/construction.h"
#include "ui/input_state.h"
#include "ui/key_events.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/settings/resolution_setting.h"
#include "ui/settings/withdrawal_flow.h"
#include "ui/widgets/buttons/toggle_button_ui.h"

namespace {

struct SettingsTest : testing::Test {
    SettingsTest() {
        player.app.MakeUIRoot();
        options.Load();
    }

    void Open(const char* tab) {
        if (!app.stage().Find("Setting")) PanelSetting::ShowPopup();
        app.Step(5);
        Press(std::string("Setting/Tabs/") + tab);
    }
    void Press(std::string_view path) {
        ASSERT_TRUE(app.WaitUntil([] { return Util::GetInputState(); }));
        app.Tap(path);
        app.Step(15);
    }
    void Answer(const char* button) { Press(std::string("Common_popup_btn2/Bg/") + button); }
    bool IsOn(std::string_view row) { return app.Get(row).GetInChildren<ToggleButtonUI>()->isOn(); }
    void Close() {
        Press("Setting/Close");
        app.Step(5);
    }
    int Heard(std::string_view path) const {
        return static_cast<int>(std::ranges::count_if(
            player.heard, [&](const std::string& request) { return request.starts_with(path); }));
    }

    LoggedInPlayer player;
    TestApplication& app = player.app;
    UserOptions& options = UserOptions::instance();
};

}  // namespace

TEST_F(SettingsTest, ChangeOptionsAtOnceAndForLater) {
    Open("BtnGeneral");
    app.SavePicture("settings_general");
    EXPECT_TRUE(IsOn("Setting/General/Scroll View/Grid/panelSimple"));
    Press("Setting/General/Scroll View/Grid/panelSimple/Switch");
    EXPECT_FALSE(options.panelSimple);
    Press("Setting/General/Scroll View/Grid/dialogAuto/Right");
    EXPECT_TRUE(options.dialogAuto);
    EXPECT_FALSE(app.Get("Setting/General/Scroll View/Grid").Find("Chat")->IsActive())
        << "the server has no chat";
    Press("Setting/General/Scroll View/Grid/skipCriticalDialog/Switch");
    EXPECT_TRUE(options.skipCriticalDialog);
    app.SavePicture("settings_warning");
    Answer("1btn/btn");

    Open("BtnScreenSound");
    Press("Setting/Screen/Picture/vsync/Right");
    EXPECT_EQ(options.vsync, 2);
    EXPECT_FALSE(app.Get("Setting/Screen/Picture/vsync").Find("Right")->IsActive())
        << "there is no slower one";
    EXPECT_FALSE(app.Get("Setting/Screen/Sound/voiceChatCompetitionChannel").Find("Right")->IsActive())
        << "there is no other one";
    auto& music = *app.Get("Setting/Screen/Sound/music/Slider").Get<engine::Slider>();
    Press("Setting/Screen/Sound/music/Switch");
    EXPECT_FALSE(options.bgm);
    EXPECT_EQ(music.value(), 0);
    music.SetValue(0.25f);
    EXPECT_TRUE(options.bgm);
    EXPECT_EQ(options.bgmVolume, 0.25f);
    app.SavePicture("settings_screen");
    Close();
    EXPECT_EQ(engine::Preferences(app.files().FullPath("preferences.json")).GetInt("vsync"), 2)
        << "a run that is killed keeps them, too";

    options.Load();  // reads the options as the next run does
    EXPECT_FALSE(options.panelSimple);
    EXPECT_TRUE(options.dialogAuto && options.skipCriticalDialog);
    EXPECT_EQ(options.vsync, 2);
    EXPECT_EQ(options.bgmVolume, 0.25f);
    EXPECT_EQ(Heard("/user/updateNotiSetting"), 0);
}

TEST_F(SettingsTest, TellTheServerOfNoticesOnce) {
    struct Phone : DesktopPlatform {
        bool HasGames() const override { return true; }
    };
    Platform::SetInstance(std::make_unique<Phone>());
    Open("BtnNoticeEtc");
    const std::string notices = "Setting/Noti/Notices/Scroll View/Grid/";
    Press(notices + "allNoti/Switch");
    EXPECT_FALSE(IsOn(notices + "townFallenNoti"));
    Press(notices + "townFallenNoti/Switch");
    EXPECT_FALSE(IsOn(notices + "townFallenNoti"));
    EXPECT_TRUE(options.townFallenNoti) << "the notice is on again with the others";
    Press(notices + "allNoti/Switch");
    EXPECT_TRUE(IsOn(notices + "townFallenNoti"));
    app.SavePicture("settings_notices");
    const std::string games = "Setting/Noti/NationInfo/Social/Gpgs";
    const auto label = [&] { return app.Get(games + "/Label").Get<engine::Label>()->text(); };
    EXPECT_EQ(label(), Localization::Get("게임 서비스 로그인"));
    Press(games);
    EXPECT_TRUE(app.WaitUntil([&] { return label() == Localization::Get("업적"); }));
    EXPECT_EQ(Heard("/user/updateNotiSetting"), 0);
    Close();
    ASSERT_TRUE(app.WaitUntil([&] { return Heard("/user/updateNotiSetting") == 1; }));
    Platform::SetInstance(nullptr);
}

TEST_F(SettingsTest, ShowEachScreenSizeBeforeItCounts) {
    using namespace Game::Setting;
    const std::vector<Resolution> offered{{1920, 1080}, {1600, 900}};
    const auto desktop = GetMetaData(EnumData::PlatformType::Standalone, offered, {800, 600});
    EXPECT_THAT(desktop.supportedResolutions, testing::ElementsAre(offered[1], offered[0]));
    EXPECT_EQ(desktop.defaultResolution, offered[1]) << "without 1280 x 720 the first size counts";
    EXPECT_FALSE(GetMetaData(EnumData::PlatformType::Android, offered, offered[0]).canChoose);
    EXPECT_EQ(ResolutionHelper::TryParseResolution(" 1280 x 720"), (Resolution{1280, 720}));
    for (const char* const wrong : {"", "1280", "1280 x", "a x 720", "1 x 2 x 3"})
        EXPECT_FALSE(ResolutionHelper::TryParseResolution(wrong)) << wrong;

    Open("BtnScreenSound");
    const std::string controls = "Setting/Screen/Picture/Resolution/";
    Press(controls + "Size");
    app.SavePicture("settings_sizes");
    const auto chooseSecond = [&] {
        app.Tap(*app.Get(controls + "List/Scroll View/Grid").Child(1));
        app.Step(15);
    };
    chooseSecond();
    EXPECT_EQ(app.graphics().width(), 1600);
    EXPECT_EQ(ResolutionSetting::curResolution(), "1600 x 900");
    Answer("2btn/btn_cancel");
    EXPECT_EQ(app.graphics().width(), 1280);
    EXPECT_EQ(ResolutionSetting::curResolution(), "1280 x 720");

    chooseSecond();
    DepthManager::instance().PopAllNormalPopups();  // as at the end of a turn in a match
    app.Step(15);
    EXPECT_EQ(app.graphics().width(), 1280) << "nobody has accepted the new size";
    Open("BtnScreenSound");
    Press(controls + "Size");

    chooseSecond();
    Answer("2btn/btn_yes");
    Press(controls + "FullScreen/Switch");
    Answer("2btn/btn_yes");
    Press(controls + "FullScreen/Switch");
    EXPECT_EQ(app.graphics().width(), 1280) << "a window begins in the usual size";
    Answer("2btn/btn_cancel");
    EXPECT_EQ(app.graphics().width(), 1600);
    EXPECT_TRUE(app.graphics().isFullScreen());
    app.graphics().SetResolution(1280, 720);
    EXPECT_TRUE(ResolutionSetting::Apply()) << "the next start applies the size";
    EXPECT_EQ(app.graphics().width(), 1600);
    EXPECT_TRUE(app.graphics().isFullScreen());
}

TEST_F(SettingsTest, AnAccountIsClosedOnlyAfterItsPhraseIsTyped) {
    Platform::instance().Call("login", {});
    WithdrawalFlow::StartFlow();
    WithdrawalFlow::StartFlow();
    app.Step(5);
    EXPECT_EQ(app.stage().FindComponents<PanelPopup2Buttons>().size(), 1u);
    app.SavePicture("withdrawal");
    Answer("2btn/btn_yes");
    app.SavePicture("withdrawal_phrase");
    Press("Common_popup_btn2/Bg/NationName/TextBox/text");
    app.Type("zorvik");
    Answer("1btn/btn");
    app.Step(100);
    EXPECT_EQ(app.stage().FindComponent<PanelPopup2Buttons>(), nullptr)
        << "a wrong phrase ends the closing of the account";

    WithdrawalFlow::StartFlow();
    app.Step(5);
    Answer("2btn/btn_yes");
    Press("Common_popup_btn2/Bg/NationName/TextBox/text");
    app.Type(Localization::Get("Zorvik Online 탈퇴"));
    Answer("1btn/btn");
    EXPECT_EQ(Heard("/user/unregist"), 0);
    Answer("2btn/btn_yes");
    ASSERT_TRUE(app.WaitUntil([&] { return app.stage().FindComponent<PanelPopup2Buttons>() != nullptr; }));
    EXPECT_EQ(Heard("/user/unregist"), 1);
    EXPECT_EQ(app.stage().FindComponent<PanelPopup2Buttons>()->title(), Localization::Get("탈퇴 완료"));
    EXPECT_EQ(Platform::instance().GetLoginType(), QBLoginType::none);
    EXPECT_EQ(app.preferences().GetText("STORED_UID"), "0") << "the next start doesn't log in by itself";
}

TEST_F(SettingsTest, TakeTheNextKeysForAnAction) {
    using namespace KeyBindingSettingDatas;
    using engine::Key;
    EXPECT_EQ(SetBindKey(KeyBindId::NORMAL_ATTACK, {Key::Q}, false), KeySettingError::DUPLICATE_KEY);
    EXPECT_EQ(SetBindKey(KeyBindId::NORMAL_ATTACK, {Key::Q}, true), KeySettingError::SUCCESS);
    EXPECT_EQ(GetBindKey(KeyBindId::PINCER_ATTACK), KeyBindData{Key::W});
    EXPECT_EQ(SetBindKey(KeyBindId::NORMAL_ATTACK, {Key::Q}, true), KeySettingError::EQUAL_KEY);
    EXPECT_EQ(SetBindKey(KeyBindId::NONE, {Key::Q}, true), KeySettingError::UNDEFINED_ID);
    EXPECT_EQ(app.preferences().GetText("KEYBOARD_11"), R"({"keyCodes":["W"]})");
    EXPECT_EQ(KeyBindingHelper::ParseFromJsonString(R"({"keyCodes":["Q",7,"none"]})"), KeyBindData{Key::Q});
    EXPECT_EQ(KeyBindingHelper::ParseFromJsonString("{"), KeyBindData{});

    Open("BtnKeyboard");
    const engine::Object& grid = app.Get("Setting/Keyboard/Scroll View/Grid");
    EXPECT_FALSE(grid.Child(grid.childCount() - 1)->Get<engine::Button>()->IsEnabled())
        << "the return key always confirms";
    int shopOpened = 0;
    auto* const screen = app.stage().Create("Screen")->Add<KeyEventListenerBase>();
    screen->SetKeyEvent({KeyBindId::SHOW_SHOP_NAVIGATOR, {screen, [&] { ++shopOpened; }}});
    app.Tap(*grid.Child(0));
    app.SavePicture("settings_keys");
    app.PressKey(Key::F6);
    app.Step(60);
    EXPECT_EQ(GetBindKey(KeyBindId::PINCER_ATTACK), KeyBindData{Key::W}) << "the shop has the key F6";
    EXPECT_EQ(shopOpened, 0);
    app.Tap(*grid.Child(0));
    app.input().PushKey(Key::LeftControl, true);
    app.PressKey(Key::Tab);  // Tab can't be chosen
    app.PressKey(Key::A);
    app.input().PushKey(Key::LeftControl, false);
    app.Step();
    EXPECT_EQ(GetBindKey(KeyBindId::PINCER_ATTACK), (KeyBindData{Key::LeftControl, Key::A}));
    app.PressKey(Key::F6);
    EXPECT_EQ(shopOpened, 1);

    Press("Setting/Keyboard/Reset");
    Answer("2btn/btn_yes");
    EXPECT_EQ(GetBindKey(KeyBindId::PINCER_ATTACK), KeyBindData{Key::Q});
    EXPECT_EQ(GetBindKey(KeyBindId::NORMAL_ATTACK), KeyBindData{Key::W});
}

TEST_F(SettingsTest, LeadToPrivacyCreditsAndLanguages) {
    Open("BtnInfo");
    Press("Setting/Info/Ranges/replayOpenRange/Right");
    EXPECT_TRUE(app.Get("Setting/Info/Ranges/replayOpenRange/Lock").IsActive());
    app.SavePicture("settings_privacy");
    Press("Setting/Info/Profile/Privacy");
    ASSERT_TRUE(app.WaitUntil([&] { return app.stage().Find("Popup_PrivacySetting") != nullptr; }));
    app.Step(20);
    Press("Popup_PrivacySetting/Close");
    Press("Setting/Tabs/BtnEtc");
    app.SavePicture("settings_other");
    Press("Setting/Etc/Credit");
    app.Step(300);
    app.SavePicture("staff_roll");
    EXPECT_GT(app.Get("StaffRoll/Table").childCount(), 0);
    app.PressKey(engine::Key::Escape);
    app.Tap(engine::Vec2{10, 10});
    app.Step(15);
    EXPECT_EQ(app.stage().Find("StaffRoll"), nullptr);
    Press("Setting/Etc/Language");
    app.SavePicture("settings_language");
    Press("PopupLocaleSetting/OK");
    EXPECT_NE(app.stage().Find("PopupLocaleSetting"), nullptr) << "the choice is the same as before";
    app.Tap(*app.Get("PopupLocaleSetting/Voices").Child(2));
    Press("PopupLocaleSetting/OK");
    EXPECT_EQ(options.voiceLanguage(), EnumData::Locale::JA_JP);
    EXPECT_NE(app.stage().FindComponent<PanelPopup2Buttons>(), nullptr)
        << "a question tells that the client restarts";
}
