#include "ui/profile/popup_user_info.h"

#include <gmock/gmock.h>

#include "core/battle/scene_data_pipe.h"
#include "core/texts/localization.h"
#include "engine/device/preferences.h"
#include "engine/widgets/label.h"
#include "guild/guild_manager.h"
#include "heroes/details/panel_unit_tree_info.h"
#include "player/contests/user_arenas.h"
#include "player/my_user_data.h"
#include "player/units/user_unit.h"
#include "player/user_follow_users.h"
#include "player/user_options.h"
#include "sample_data.h"
#include "server/contests/matches.h"
#include "server/game_server.h"
#include "support/test_application.h"
#include "ui/input_state.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/profile/popup_share_battle.h"
#include "ui/profile/popup_visit.h"
#include "ui/profile/user_arena_info_ui.h"

namespace {

// A player who has come far, on the local game server with its people.
struct ProfileTest : testing::Test {
    ProfileTest() {
        Localization::Load();
        app.MakeUIRoot();
        ::setenv("CLIENT_BEGINNING", "lord", 1);
        HttpRequest::Send("/user/login", {{"authID", std::string("20001")}});
        EXPECT_TRUE(app.WaitUntil([] { return HttpRequest::instance().HasSession(); }));
        ::unsetenv("CLIENT_BEGINNING");
    }
    template <class Place>
    void Press(const Place& place) {
        ASSERT_TRUE(app.WaitUntil([] { return Util::GetInputState(); }));
        app.Tap(place);
        Settle();
    }
    void Settle() {
        app.Step(15);
        ASSERT_TRUE(app.WaitUntil([] { return Util::GetInputState(); }));
        app.Step(5);
    }
    void Show(std::uint64_t uid) {
        PopupUserInfo::Show(uid);
        ASSERT_TRUE(app.WaitUntil([&] { return IsSeen("UserInfomation"); }));
        Settle();
    }
    bool IsSeen(std::string_view path) { return app.stage().Find(path) != nullptr; }
    std::string Read(std::string_view path) { return app.Get(path).Get<engine::Label>()->text(); }

    std::uint64_t somebody() const { return mine.info->uid + 1; }
    const SampleData data;
    TestApplication app;
    MyUserData& mine = MyUserData::instance();
};

}  // namespace

TEST_F(ProfileTest, HeroesAndTheirQuestionsLieOverIt) {
    PopupUserInfo::Show(mine.info->uid, PopupUserInfo::Tab::Default, {}, DepthManager::Grade::Urgent4th);
    ASSERT_TRUE(app.WaitUntil([&] { return IsSeen("UserInfomation"); }));
    Settle();
    Press("UserInfomation/BasicInfo/Hero/Grid/0");
    EXPECT_TRUE(app.pointers().FindWidget({640, 360})->IsChildOf(PanelUnitTreeInfo::instance()->object()));
    PanelPopup1BtnConfirm::ShowPopup("", "");
    app.Step(5);
    EXPECT_NE(app.pointers().FindWidget({640, 360})->GetInParents<PanelPopup2Buttons>(), nullptr);
}

TEST_F(ProfileTest, ShowsAPlayerWhoCanBeFollowed) {
    Show(somebody());
    app.SavePicture("profile_other");
    const std::string name = Read("UserInfomation/Head/Profile/Name");
    EXPECT_FALSE(name.empty());
    EXPECT_FALSE(IsSeen("UserInfomation/Head/BtnPrivacySetting"));
    EXPECT_TRUE(IsSeen("UserInfomation/BasicInfo/Hero/Grid/0"))
        << "the player's representative hero is shown";
    EXPECT_EQ(Read("UserInfomation/Head/Favorite"), "0");
    Press("UserInfomation/Head/Buttons/BtnFavorite");
    EXPECT_EQ(mine.followUsers->size(), 1);
    EXPECT_EQ(Read("UserInfomation/Head/Favorite"), "1");
    app.Step(150);  // the toast goes

    Press("UserInfomation/TabButtons/BtnNation");
    app.SavePicture("profile_nation");
    EXPECT_TRUE(IsSeen("UserInfomation/NationInfo/Basic"));
    Press("UserInfomation/NationInfo/BtnToggle");
    EXPECT_TRUE(IsSeen("UserInfomation/NationInfo/Scenario"));

    // The list of players leads to the same profile, and players can be taken off the list.
    Press("UserInfomation/BtnVisit");
    app.SavePicture("visit");
    const engine::Object& row = app.stage().FindComponent<VisitUserListItem>()->object();
    EXPECT_EQ(row.Find("Name")->Get<engine::Label>()->text(), name);
    Press("Popup_Visit/Btn_FavoriteEdit");
    Press("Popup_Visit/Btn_FavoriteEdit");
    EXPECT_EQ(mine.followUsers->size(), 1) << "no player was ticked";
    Press(*row.Find("Delete"));
    app.SavePicture("visit_edit");
    Press("Popup_Visit/Btn_FavoriteEdit");
    EXPECT_EQ(mine.followUsers->size(), 0);
    Press("Popup_Visit/Close");
    EXPECT_EQ(Read("UserInfomation/Head/Favorite"), "0");

    // The open profile shows other players, too; an unknown name changes nothing.
    PopupUserInfo::Show(std::string("nobody at all"));
    Settle();
    EXPECT_EQ(Read("UserInfomation/Head/Profile/Name"), name);
    PopupUserInfo::Show(std::string("갈대벌"));
    Settle();
    EXPECT_THAT(Read("UserInfomation/Head/Profile/Name"), testing::EndsWith("갈대벌"))
        << "the name is shown as it is written";
    EXPECT_EQ(app.stage().FindComponents<PopupUserInfo>().size(), 1u);
}

TEST_F(ProfileTest, InventsNothingThatTheRecordLacks) {
    app.server().Answer("/user/getUserNationInfo", [](const JsonObject&) {
        return json::value{{"success", true}, {"nation_info", R"({"town_cnt":3,"raid":[]})"}};
    });
    Show(somebody());
    Press("UserInfomation/TabButtons/BtnNation");
    const std::string list = "UserInfomation/NationInfo/Basic/List0/";
    for (const char* const line : {"Info1/Value", "Info3/Value1", "Info5/Value5"})
        EXPECT_EQ(Read(list + line), "-") << line;
    EXPECT_NE(Read(list + "Info5/Value1"), "-") << "the record tells that nothing is cleared";
}

TEST_F(ProfileTest, ListsMatchesThatCanBeSeenAgain) {
    app.server().Visit([this](World& world) {
        if (!world.matches) world.matches = std::make_shared<MatchRooms>();
        for (const bool isWin : {true, false}) {
            MatchRooms::Match& match = world.matches->finished.emplace_back();
            match.key = std::string("match_14010001_") + std::to_string(mine.info->uid) + "_" +
                        std::to_string(somebody()) + "_2020010" + (isWin ? "2" : "1") + "120000";
            match.controls.emplace_back(json::object());
            match.isOver = true;
            for (const std::uint64_t uid : {mine.info->uid, somebody()}) {
                MatchRooms::Player& player = match.players[uid == somebody() ? 1 : 0];
                player.uid = uid;
                player.record = MatchServer::UserRecord(world.Of(uid));
                using enum EnumData::MultiplayBattleResult;
                player.result = (uid == somebody()) == isWin ? Lose : Win;
            }
        }
    });
    Show(mine.info->uid);
    Press("UserInfomation/TabButtons/BtnCompetition");
    const std::string list = "UserInfomation/CompetitionInfo/List/Scroll View/Grid";
    ASSERT_TRUE(app.WaitUntil([&] { return app.Get(list).childCount() >= 2; }));
    app.Step(20);
    app.SavePicture("profile_matches");
    EXPECT_EQ(app.Get(list).Child(0)->Find("Result")->Get<engine::Label>()->text(), Localization::Get("승리"))
        << "the latest match comes first";
    const std::string range = app.Get(list).Child(0)->Find("OpenRange/Label")->Get<engine::Label>()->text();
    Press(*app.Get(list).Child(0)->Find("OpenRange"));
    EXPECT_TRUE(app.WaitUntil([&] {
        return app.Get(list).Child(0)->Find("OpenRange/Label")->Get<engine::Label>()->text() != range;
    }));
}

TEST_F(ProfileTest, KeepsWhatThePlayerDoesntShow) {
    UserOptions::instance().arenaEnabled = true;
    Show(mine.info->uid);
    app.SavePicture("profile_own");
    Press("UserInfomation/Head/BtnPrivacySetting");
    ASSERT_TRUE(app.WaitUntil([&] { return IsSeen("Popup_PrivacySetting"); }));
    Press("Popup_PrivacySetting/Nation/Button");
    Press("Popup_PrivacySetting/Nation/Button");
    app.SavePicture("profile_privacy");
    const std::string nobody = Read("Popup_PrivacySetting/Nation/Button/Label");
    Press("Popup_PrivacySetting/Close");
    Press("UserInfomation/Head/BtnPrivacySetting");
    ASSERT_TRUE(app.WaitUntil([&] { return IsSeen("Popup_PrivacySetting"); }));
    EXPECT_EQ(Read("Popup_PrivacySetting/Nation/Button/Label"), nobody) << "the server has kept the choice";
    Press("Popup_PrivacySetting/Close");
    Press("UserInfomation/TabButtons/BtnNation");
    EXPECT_TRUE(IsSeen("UserInfomation/NationInfo/Basic")) << "the player's own page is always open";
}

TEST_F(ProfileTest, KeepsRunsThroughTheArena) {
    UserOptions::instance().arenaEnabled = true;
    Show(mine.info->uid);
    Press("UserInfomation/TabButtons/BtnArena");
    app.SavePicture("profile_arena");
    Press("UserInfomation/ArenaInfo/TabButtons/Recent");
    app.SavePicture("profile_arena_runs");
    const auto countKept = [&] {
        return std::ranges::count_if(*mine.userArenaRecords, [](const auto& run) { return run->isLock; });
    };
    const auto before = countKept();
    const engine::Object& run = app.stage().FindComponent<UserArenaInfoListItemUI>()->object();
    Press(*run.Find("Keep"));
    EXPECT_EQ(countKept(), before + 1);
    Press("Common_popup_btn2/Bg/1btn/btn");

    // Heroes are shown as they fought in the arena, while the battle that the player prepares stays what it
    // is.
    const auto mode = SceneDataPipe::instance().battleMode();
    Press(*run.Find("Faces/0"));
    ASSERT_NE(PanelUnitTreeInfo::instance(), nullptr);
    app.SavePicture("profile_arena_hero");
    EXPECT_GT(PanelUnitTreeInfo::instance()->userUnit()->level(), 1);
    EXPECT_EQ(SceneDataPipe::instance().battleMode(), mode);
    EXPECT_EQ(SceneDataPipe::instance().defaultUnitCustomLevel, 0);
    Press("HeroInfo/Close");
}

TEST_F(ProfileTest, AMatchCountsAsSharedOnlyWhenItWasSent) {
    GuildManager::RequestMe();
    ASSERT_TRUE(app.WaitUntil([] { return GuildManager::isGuildMember(); }));
    PopupShareBattle::Show("one", "another", "key", mine.info->uid, EnumData::MultiplayShareMode::Replay);
    Settle();
    Press("UI Root/Popup_ShareMethod/Guild");  // the chat doesn't know the player
    EXPECT_EQ(app.preferences().GetInt("SHARE_IDX_" + std::to_string(mine.info->uid), -1), -1);
}
