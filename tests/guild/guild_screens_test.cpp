/*
 * Plays through the guild's screens by taps and typing, and compares what they show with the
 * client's data and the local server's records. A test first logs in or enters the world map, then
 * opens a screen, steps the application so that the screen can settle, and waits wherever a reply
 * has to arrive. Visit changes the server's world behind the client's back; the client notices
 * only through a later request, so such a change is followed by one. Membership, gold and the
 * guild's details are read from shared instances such as MyUserData and GuildManager, which
 * replies keep up to date.
 */
#include <gmock/gmock.h>

#include "engine/widgets/text_input.h"
#include "guild/guild_manager.h"
#include "guild/guild_member_list_view.h"
#include "guild/guild_panel_main.h"
#include "guild/guild_popup_create.h"
#include "guild/guild_popup_recruit.h"
#include "guild/guild_popup_select_mark.h"
#include "guild/guild_screens.h"
#include "guild/guild_ui_mark_name.h"
#include "player/my_user_data.h"
#include "player/user_options.h"
#include "server/game_server.h"
#include "server/goods.h"
#include "server/guild/guild.h"
#include "ui/construction.h"
#include "world/entered_world_map.h"

TEST_F(GuildScreens, FoundAGuildAndShowItsHall) {
    LogIn("20011", true);
    // The lord leaves the guild of the beginning, to found a new one.
    app.server().Visit([](World& world) {
        const std::uint64_t uid = MyUserData::instance().info->uid;
        json::object& member = world.common()["guildMembers"].Change(uid);
        member["guild_id"] = 0;
        member["guild_job"] = "0";
    });
    // The record was changed on the server alone. The client still takes the player for a member
    // until this reply is read, so the popup for founding or joining is opened only afterwards.
    GuildManager::RequestMe();
    ASSERT_TRUE(app.WaitUntil([] { return !GuildManager::isGuildMember(); }));
    GuildPopupCreateJoin::Show();
    app.Step(20);
    app.SavePicture("guild_create_join");
    app.Tap("UI Root/PopupCreateJoinGuild/Create");
    app.Step(20);
    app.Tap("UI Root/PanelPopupCreateGuild/ChangeMark");
    app.Step(60);
    app.SavePicture("guild_marks");
    // Indexes start at 0, so this is the fourth mark of the list, and the founded guild is
    // expected to have mark texture 4 below.
    app.Tap(app.Get("UI Root/GuildPopupSelectMark/LongList")
                .GetAllInChildren<GuildUIMarkListItem>()[3]
                ->object());
    app.Tap("UI Root/GuildPopupSelectMark/Free");
    app.Step(20);
    app.Tap("UI Root/PanelPopupCreateGuild/Name");
    app.Type("새나라");
    app.Step(20);
    app.SavePicture("guild_create");
    app.Tap("UI Root/PanelPopupCreateGuild/Execute");
    app.Step(30);
    app.SavePicture("guild_create_pay");
    // Read before the purchase is confirmed, so that the difference afterwards is the price alone:
    // 1500 gold.
    const int gold = MyUserData::instance().info->gold;
    app.Tap("UI Root/Common_popup_btn2/Bg/2btn/btn_purchase");
    ASSERT_TRUE(app.WaitUntil([] { return GuildManager::isGuildMember(); }));
    app.Step(20);
    EXPECT_EQ(MyUserData::instance().info->gold, gold - 1500);
    EXPECT_FALSE(app.stage().Find("UI Root/PanelPopupCreateGuild")) << "the guild is founded";
    EXPECT_EQ(GuildManager::myGuild().name, "새나라");
    EXPECT_EQ(GuildManager::myGuild().markTextureIndex(), 4);
    EXPECT_TRUE(GuildManager::myInfo()->isCommander());
}

TEST_F(GuildScreens, ShowTheHallToMembersOnly) {
    LogIn("20012", true);
    GuildPanelMain::Show();
    app.Step(40);
    app.SavePicture("guild_opening");
    app.Step(100);
    // The applicants arrive with a reply of their own. The badge is compared with the same number
    // below, so it is read only once all four are known.
    ASSERT_TRUE(app.WaitUntil([] { return MyGuildData::instance().applicants.size() == 4; }));
    app.Step(5);
    app.SavePicture("guild_main");
    EXPECT_EQ(TextOf("UI Root/GuildMain/Name"), "해오름");
    EXPECT_EQ(TextOf("UI Root/GuildMain/Menu/Info/Badge/Label"), "4");
    app.Tap("UI Root/GuildMain/Rewards");
    app.Step(20);
    app.SavePicture("guild_rewards");
    app.Tap("UI Root/GetRewardPopup/BtnClose");
    app.Step(20);

    // Another member has expelled the player meanwhile.
    app.server().Visit([](World& world) {
        json::object& member = world.common()["guildMembers"].Change(MyUserData::instance().info->uid);
        member["guild_id"] = 0;
        member["guild_job"] = "0";
    });
    // The hall is still open, as the client hasn't heard of the expulsion. Sending a notice makes
    // it talk to the server, and the hall has to close in consequence.
    GuildManager::ChangeGuildNotice("안녕");
    EXPECT_TRUE(app.WaitUntil([] { return !GuildPanelMain::isVisible(); }));
}

TEST_F(GuildScreens, LeadNewcomersToAGuild) {
    LogIn("20013", false);
    GuildPopupCreateJoin::Show();
    app.Step(10);
    app.Tap("UI Root/PopupCreateJoinGuild/Create");
    app.Step(10);
    app.SavePicture("guild_newcomer");
    EXPECT_FALSE(app.stage().Find("UI Root/PanelPopupCreateGuild")) << "founding a guild takes rank 75";
    app.Tap("UI Root/PopupCreateJoinGuild/Close");
    // Changed before the list is opened, so that the rows are made from a guild 3 that asks for no
    // rank.
    app.server().Visit([](World& world) { world.common()["guilds"].Change(3)["rank_limit"] = 0; });
    GuildPopupRecruitList::Show();
    app.Step(10);
    const std::string list = "UI Root/GuildPopupRecruitList/";
    // Looks the rows up anew with each call. The list is filled again when another accept type is
    // tapped and when the popup is reopened, so items kept from an earlier call could be gone.
    const auto rows = [&] {
        return app.Get(list + "LongList/Scroll View/Grid").GetAllInChildren<GuildUIRecruitListItem>();
    };
    ASSERT_TRUE(app.WaitUntil([&] { return rows().size() == 2; }));
    // The owner's name comes later than the row itself. The result isn't checked, since the wait
    // only serves the picture: a timeout here doesn't fail the test.
    app.WaitUntil([&] { return !rows()[1]->object().Find("Owner")->Get<engine::Label>()->text().empty(); });
    app.SavePicture("guild_list");
    app.Tap(*rows()[0]->object().Find("Buttons/Detail"));
    ASSERT_TRUE(app.WaitUntil([&] { return app.stage().Find("UI Root/GuildInfoPopup") != nullptr; }));
    app.Step(20);
    app.SavePicture("guild_info");
    app.Tap("UI Root/GuildInfoPopup/Members");
    app.Step(20);
    app.SavePicture("guild_members");
    app.Tap("UI Root/GuildPopupRecruitMemberList/Close");
    app.Step(20);
    app.Tap("UI Root/GuildInfoPopup/Close");
    app.Step(20);

    // The player applies to a guild whose commander decides later, and withdraws the application.
    app.Tap(list + "AcceptTypes/review");
    ASSERT_TRUE(app.WaitUntil([&] { return rows().size() == 3; }));
    app.Tap(*rows()[0]->object().Find("Buttons/Request"));
    app.Step(20);
    app.Tap("UI Root/Common_popup_btn2/Bg/2btn/btn_yes");
    ASSERT_TRUE(app.WaitUntil([] { return GuildManager::isApplicant(); }));
    app.Step(20);
    EXPECT_FALSE(app.stage().Find("UI Root/GuildPopupRecruitList"));
    GuildPopupRecruitList::Show();
    app.Step(10);
    // The popup closed after the application was sent, so this is a new list, and its rows have to
    // arrive again before the first one is looked at.
    ASSERT_TRUE(app.WaitUntil([&] { return rows().size() == 3; }));
    EXPECT_TRUE(rows()[0]->object().Find("Buttons/Cancel")->IsActive())
        << "the guild that was asked stands first";
    app.SavePicture("guild_list_applied");
    // The callback shares ownership of the flag, so it can still be called when this test's locals
    // are gone. make_shared<bool>() starts the flag at false.
    const auto isTold = std::make_shared<bool>();
    MyGuildData::instance().deserializeMeCallback.Add([isTold] { *isTold = true; });
    GuildManager::RequestMe();
    ASSERT_TRUE(app.WaitUntil([&] { return *isTold; })) << "what is known already closes no list";
    app.Step(20);
    app.Tap(*rows()[0]->object().Find("Buttons/Cancel"));
    EXPECT_TRUE(app.WaitUntil([] { return !GuildManager::isApplicant(); }));
    app.Step(5);
    EXPECT_TRUE(rows()[0]->object().Find("Buttons/Request")->IsActive());
}

TEST_F(GuildScreens, TellOfAPlayersGuild) {
    LogIn("20014", true);
    UserOptions::instance().guildEnabled = true;
    auto& tag = *Util::InstantiateOnUIRoot<GuildUIMarkName>(
        app.templates().Load("Prefabs/GUIPrefabs/Guild/GuildTag"));
    // The owner of guild 1 is somebody else, whose guild the client has to ask for. The player's
    // own guild needs no such request.
    std::int64_t other = 0;
    app.server().Visit([&](World& world) { other = NumberOf(ToldGuild(world, 1), "owner"); });
    const auto name = [&] { return tag.object().Find("Name")->Get<engine::Label>()->text(); };
    tag.SetUserId(static_cast<std::uint64_t>(other));
    // Checked without a step in between, so the label has to be emptied by SetUserId itself and
    // not keep an older text.
    EXPECT_EQ(name(), "") << "the server hasn't answered yet";
    EXPECT_TRUE(app.WaitUntil([&] { return name() == "새벽별"; }));
    tag.SetUserId(MyUserData::instance().info->uid);
    // One step is enough here, with no wait for a reply, because the player's own guild is known
    // already.
    app.Step();
    EXPECT_EQ(name(), "해오름");
    app.SavePicture("guild_tag");
}

TEST_F(EnteredWorldMap, LeadsToTheGuildAndBack) {
    Enter("lord");
    GuildManager::RequestMe();
    ASSERT_TRUE(app.WaitUntil(GuildManager::isGuildMember));
    app.Tap("Btn_Guild");
    EXPECT_TRUE(GuildPanelMain::isVisible());
    ASSERT_TRUE(app.WaitUntil([] { return MyGuildData::instance().members.size() > 1; }));
    app.Step(5);
    app.SavePicture("guild_over_map");
    app.PressKey(engine::Key::Escape);
    app.Step(10);
    EXPECT_FALSE(GuildPanelMain::isVisible());
    app.SavePicture("guild_map_again");
    app.Tap("Btn_Guild");
    // Nothing is stepped or awaited between the tap and this check, so the hall has to become
    // visible within the tap.
    EXPECT_TRUE(GuildPanelMain::isVisible()) << "the hall opens again at once";
}

TEST_F(GuildScreens, TakeGiftsUpToTheDaysLimit) {
    LogIn("20015", true);
    MyUserData& player = MyUserData::instance();
    // Gives once and checks the price. The first argument is the child's index in the popup's
    // grid, the second the gold that has to be gone afterwards. A failed ASSERT leaves only this
    // lambda, not the test.
    const auto give = [&](int goods, int amount) {
        GuildPanelMain::ShowDonateUI();
        ASSERT_TRUE(
            app.WaitUntil([&] { return app.stage().Find("UI Root/Popup_UserInfoSubMenu") != nullptr; }));
        app.Step(10);
        app.Tap(*app.Get("UI Root/Popup_UserInfoSubMenu/Grid").Child(goods));
        app.Step(20);
        app.SavePicture("guild_donation");
        const int before = player.info->gold;
        app.Tap("UI Root/Common_popup_btn2/Bg/2btn/btn_purchase");
        // Ends as soon as the gold changes. If nothing is paid, the wait times out unchecked, the
        // difference is 0 and the next line reports it.
        app.WaitUntil([&] { return player.info->gold != before; });
        EXPECT_EQ(before - player.info->gold, amount);
        app.Step(10);
    };
    const auto hold = [&](int gold) {
        app.server().Visit([&](World& world) {
            Holder& lord = world.Of(player.info->uid);
            // Paying everything the lord holds leaves 0, so that the gift after it makes the
            // amount exact, whatever was there before.
            Pay(lord, EnumData::GoodsType::Gold, GoodsOf(lord, EnumData::GoodsType::Gold));
            Give(lord, EnumData::GoodsType::Gold, gold);
        });
        GuildManager::RequestMe();
        ASSERT_TRUE(app.WaitUntil([&] { return player.info->gold == gold; }));
    };
    // With 6050 in hand 6000 are given and 50 stay. Then 10000 are in hand, but only 4000 are
    // taken: both gifts together make 10000, so the day's limit decides the second one and not the
    // purse.
    hold(6050);
    give(0, 6000);
    hold(10000);
    give(0, 4000);
}
