/*
 * Tests the chat from both ends. The app plays one player through its real panels, while a second
 * client logs in to the same server, opens a socket of its own, and records what it hears. The
 * tests follow channel messages, whispers, blocking, paid messages, shared matches, friends'
 * states and notices from one side to the other. Replies and broadcasts arrive while the app
 * steps, so results are awaited with WaitUntil before they are checked. A last test reads notices
 * without any server traffic.
 */
#include "engine/device/preferences.h"
#include "engine/web/web.h"
#include "engine/widgets/button.h"
#include "engine/widgets/text_input.h"
#include "net/socket_io_client.h"
#include "player/user_options.h"
#include "server/call.h"
#include "server/game_server.h"
#include "social/chat/chat_button.h"
#include "social/chat/chat_lines.h"
#include "social/chat/chatting.h"
#include "social/chat/panel_chat.h"
#include "social/mail/panel_mail.h"
#include "ui/profile/popup_share_battle.h"
#include "ui/profile/popup_user_info.h"
#include "world/entered_world_map.h"

using testing::Contains;
using testing::HasSubstr;

namespace {

// Another client of the same server, reduced to what it says and hears.
class OtherPlayer {
public:
    // Logs in, takes the name, and fetches the chat server's address and key before it opens the
    // socket. The handlers are set before Connect, so no event can come too early, and the
    // constructor returns only after registration or a failed wait. The handlers keep this
    // pointer, so the object must stay where it was built while the socket can still call them.
    OtherPlayer(TestApplication& app, const std::string& authId, std::string name)
        : name(std::move(name)), m_app(app) {
        const json::value reply = Ask("/user/login", {{"authID", authId}});
        uid = JsonObject(reply).Object("packet").Object("myData").Object("user").Get("user_id",
                                                                                     std::uint64_t{0});
        Ask("/user/changeNationName", {{"aftNationName", this->name}});
        const json::value info = Ask("/chat/getServerInfo", json::object()),
                          key = Ask("/chat/getAuthKey", json::object());
        const JsonObject server = JsonObject(info).Object("packet").Object("chatServerInfo");
        m_key = JsonObject(key).Object("packet").Get("chatKey", "");
        m_socket = app.stage().Create("other player")->Add<SocketIoClient>();
        m_socket->On("connect", [this](const JsonObject&) {
            m_socket->Emit("registerUser",
                           {{"UUID", std::to_string(uid)}, {"UserName", this->name}, {"AuthKey", m_key}});
        });
        m_socket->On("userRegistered", [this](const JsonObject&) { isIn = true; });
        // The field Json holds JSON as text, so it is parsed a second time. Only contents with a
        // Message are recorded; a friend's state, for example, has none. A whisper, type 3, is
        // answered at once with type 4 in the sender's own room, repeating the text and the index
        // of the whisper.
        m_socket->On("broadcastTo", [this](const JsonObject& data) {
            const json::value carried = ParseJson(data.Get("Json", ""));
            const JsonObject message(carried);
            if (message.Find("Message"))
                heard.push_back(message.Get("FromUserName", "") + ": " + message.Get("Message", ""));
            if (data.Get("Type", 0) == 3)
                Say(4, message.Get("FromUserName", "") + "_sub_", message.Get("Message", ""),
                    message.Get("MessageIndex", 0));
        });
        m_socket->Connect(server.Get("ip", "") + ":" + std::to_string(server.Get("port", 0)));
        EXPECT_TRUE(app.WaitUntil([this] { return isIn; }));
    }
    void Join(const std::string& room) { m_socket->Emit("joinRoom", {{"RoomId", room}}); }
    // Sends a message. The type of the broadcast decides what the message is: 1 in a channel, 3 a whisper, 4
    // an answer to a whisper. The messages inside tell their own kind.
    void Say(int type, const std::string& room, const std::string& text, int index = 0,
             std::optional<int> kind = {}) {
        // An answer names its sender in UUID and UserName, the other messages in FromUuid and
        // FromUserName.
        const bool isAnswer = type == 4;
        // The Type in here is the message's own kind, apart from the broadcast's type. Without a
        // given kind it is 1 for a whisper and 0 otherwise. A test can make the two disagree:
        // Say(1, channel, "error", 0, 4) sends a channel broadcast that carries kind 4.
        const json::value message{{"Message", text},
                                  {isAnswer ? "UUID" : "FromUuid", std::to_string(uid)},
                                  {isAnswer ? "UserName" : "FromUserName", name},
                                  {"MessageIndex", index},
                                  {"Type", kind.value_or(type == 3 ? 1 : 0)},
                                  {"InputType", 0}};
        m_socket->Emit("broadcastTo",
                       {{"Type", type}, {"Json", ToJson(message)}, {"ToRoomId", room}, {"PlatformType", -1}});
    }

    // Tells this player's friends what the player does.
    void Tell(Chatting::ChattingUserState state) {
        // This has no Message field, which sets it apart from spoken words, and it goes to the
        // room named after this player with "_pub_" at the end.
        const json::value me{{"UUID", std::to_string(uid)}, {"UserName", name}, {"State", ToInt(state)}};
        m_socket->Emit(
            "broadcastTo",
            {{"Type", 0}, {"Json", ToJson(me)}, {"ToRoomId", name + "_pub_"}, {"PlatformType", -1}});
    }

    const std::string name;
    // Taken from the login reply, and 0 if the reply has no user_id.
    std::uint64_t uid = 0;
    bool isIn = false;
    // Holds "name: text" for each recorded message, in the order of arrival.
    std::vector<std::string> heard;

private:
    // Sends one request and steps the app until it is done, so calls made in a row keep their
    // order. All of them share one cookie store, through which the session from the login reaches
    // the later requests.
    json::value Ask(const std::string& path, const json::value& arguments) {
        const engine::WebCall call = m_app.web().Send({.url = m_app.server().url() + path,
                                                       .method = "POST",
                                                       .body = ToJson(arguments),
                                                       .cookies = m_cookies});
        EXPECT_TRUE(m_app.WaitUntil([&] { return call.IsDone(); }));
        return ParseJson(call.answer().body);
    }
    TestApplication& m_app;
    // Kept apart from the app's own requests, since this client is a different player.
    std::shared_ptr<engine::CookieStore> m_cookies = std::make_shared<engine::CookieStore>();
    std::string m_key;
    engine::Ref<SocketIoClient> m_socket;
};

// An operator speaks to everybody.
const Serves notifies(
    {{"/test/notify", [](Call& call) {
          // The message is wrapped twice: its text becomes Value, and the text of that object
          // becomes Json. A receiver has to parse both layers to get at the words.
          const json::value message{{"Message", call.arguments.Get("text", "")}, {"Type", 2}};
          const json::value typed{{"Type", "Chat.ChattingMessage"}, {"Value", ToJson(message)}};
          call.sockets.RelayToAll("registerUser", "broadcastTo",
                                  {{"Type", 5}, {"Json", ToJson(typed)}, {"PlatformType", -1}});
      }}});

struct Chat : EnteredWorldMap {
    // Gives the player a nation name and passes it on to the chat, which is told separately from
    // the player's data. It waits for the channel too, because the tests send to its id, which is
    // empty until the chat has one. The function must return void, since a failed ASSERT_TRUE
    // leaves it with a plain return.
    void EnterChat() {
        Enter("lord");
        HttpRequest::Send("/user/changeNationName", {{"aftNationName", "우리나라"}},
                          [this](const Reply& reply) {
                              player.info->nationName = reply.body().Get("nationName", "");
                              Chatting::instance().ChangeUserName(player.info->nationName);
                          });
        ASSERT_TRUE(app.WaitUntil([this] {
            return player.info->nationName == "우리나라" && !Chatting::instance().NormalChannelId().empty();
        }));
    }
    // Joins the rows that the list has at this moment, one per line, so the result depends on the
    // open tab.
    std::string Lines() {
        std::string lines;
        for (auto* const row : app.Get(chat + "Messages/Scroll View/Grid").GetAllInChildren<ChatListItem>())
            lines += row->object().Find("Text")->Get<engine::Label>()->text() + '\n';
        return lines;
    }
    // Looks for a part of the text, so "여보세요" is also found in "여보세요!". That makes it strict when
    // a test expects a text to be missing.
    bool Shows(std::string_view text) { return Lines().find(text) != std::string::npos; }
    // The type is the name of the input field, "Channel" or "Whisper", and that field must belong
    // to the open tab.
    void Write(const char* type, const char* text) {
        app.Tap(chat + "Inputs/" + type);
        app.Type(text);
        app.Tap(chat + "Send");
        app.Step(5);
    }
    // A path prefix with its slash at the end. Two tests below have a local variable of the same
    // name, which hides it there.
    const std::string chat = "UI Root/Chat/";
};

}  // namespace

TEST_F(Chat, LetsTwoPlayersTalk) {
    EnterChat();
    OtherPlayer other(app, "20077", "이웃나라");
    other.Join(Chatting::instance().NormalChannelId());
    ASSERT_TRUE(app.WaitUntil(Util::GetInputState));
    app.Tap("TopBtnChat");
    app.Step(20);
    other.Say(1, Chatting::instance().NormalChannelId(), "반갑습니다");
    ASSERT_TRUE(app.WaitUntil([&] { return Shows("이웃나라 : 반갑습니다"); }));
    // The text begins with a mark in brackets, and the other player must hear it unchanged. The
    // field is emptied once the message is accepted.
    Write("Channel", "[ff0000]안녕하세요");
    const std::string written = player.info->nationName + ": [ff0000]안녕하세요";
    EXPECT_TRUE(app.WaitUntil([&] { return !other.heard.empty() && other.heard.back() == written; }));
    EXPECT_EQ(app.Get(chat + "Inputs/Channel").Get<engine::TextInput>()->value(), "");

    // The chat waits behind a player's profile, and the profile behind a letter to that player.
    app.Tap(app.stage().FindComponent<ChatListItem>()->object());
    app.Step(20);
    // The menu's entries are addressed by position. In this test 1 opens the profile, 0 prepares a
    // whisper to that player, and 2 asks whether to block him.
    app.Tap(*app.Get("UI Root/Popup_UserInfoSubMenu/Grid").Child(1));
    ASSERT_TRUE(
        app.WaitUntil([&] { return app.stage().FindComponent<PopupUserInfo>() && Util::GetInputState(); }));
    app.Step(20);
    app.Tap(*app.stage().FindComponent<PopupUserInfo>()->object().Find("Head/Buttons/BtnLetter"));
    app.Step(20);
    app.SavePicture("chat_letter");
    EXPECT_TRUE(app.stage().FindComponent<PanelMail>());
    // Each Escape closes one layer: the first takes away the letter, the second the profile
    // beneath it.
    app.PressKey(engine::Key::Escape);
    app.Step(10);
    EXPECT_FALSE(app.stage().FindComponent<PanelMail>()) << "the other letters aren't shown";
    app.PressKey(engine::Key::Escape);
    app.Step(10);
    EXPECT_FALSE(app.stage().FindComponent<PopupUserInfo>());

    // Whispers reach one player, who answers; nobody else can be reached by them.
    app.Tap(app.stage().FindComponent<ChatListItem>()->object());
    app.Step(20);
    app.SavePicture("chat_menu");
    app.Tap(*app.Get("UI Root/Popup_UserInfoSubMenu/Grid").Child(0));
    app.Tap(chat + "Tabs/BtnWhisper");
    app.Step(5);
    Write("Whisper", "비밀입니다");
    ASSERT_TRUE(app.WaitUntil([&] { return Shows("이웃나라"); }));
    EXPECT_THAT(Lines(), HasSubstr("To 이웃나라 : 비밀입니다"));
    EXPECT_FALSE(Shows("반갑습니다")) << "messages of the channel aren't whispers";
    // The name is set directly in the field, replacing the one chosen through the menu. No player
    // has it, so the whisper fails.
    app.Get(chat + "Name").Get<engine::TextInput>()->SetValue("없는나라");
    Write("Whisper", "계세요?");
    ASSERT_TRUE(app.WaitUntil([&] { return Shows("or doesn't exist"); }));
    EXPECT_EQ(app.Get(chat + "Inputs/Whisper").Get<engine::TextInput>()->value(), "계세요?")
        << "the unsent text stays in the field";
    app.SavePicture("chat_whisper");

    // While the chat is closed, a line at its button shows new messages.
    app.Tap(chat + "Close");
    app.Step(10);
    // Whispers go to the room named after the receiver with "_sub_" at the end, so the name set in
    // EnterChat is needed here.
    other.Say(3, player.info->nationName + "_sub_", "거기 있나요?");
    ASSERT_TRUE(app.WaitUntil([&] { return app.stage().Find("TopBtnChat/Line") != nullptr; }));
    EXPECT_EQ(app.Get("TopBtnChat/Line/Label").Get<engine::Label>()->text(), "이웃나라 : 거기 있나요?");
    app.SavePicture("chat_line");
    // After these steps the line has gone by itself, but the dot stays, as the chat hasn't been
    // opened since.
    app.Step(270);
    EXPECT_FALSE(app.stage().Find("TopBtnChat/Line"));
    EXPECT_TRUE(app.stage().Find("TopBtnChat/NewDot"));

    // A blocked player isn't heard any more, even when the chat closes before the server has answered.
    app.Tap("TopBtnChat");
    app.Step(20);
    app.Tap(chat + "Tabs/BtnAll");
    app.Step(5);
    app.Tap(app.stage().FindComponent<ChatListItem>()->object());
    app.Step(20);
    app.Tap(*app.Get("UI Root/Popup_UserInfoSubMenu/Grid").Child(2));
    app.Step(20);
    app.Tap("UI Root/Common_popup_btn2/Bg/2btn/btn_yes");
    // Closes the panel straight after the confirmation and before any waiting, so that the block
    // list has to be filled without it.
    app.Get("Chat").Get<PanelChat>()->ClosePanel();
    ASSERT_TRUE(app.WaitUntil([] { return !Chatting::instance().GetBlockList().empty(); }));
    app.Step(20);
    other.Say(1, Chatting::instance().NormalChannelId(), "여보세요");
    other.Say(1, Chatting::instance().NormalChannelId(), "여보세요!");
    app.Tap("TopBtnChat");
    app.Step(20);
    app.Tap(chat + "Tabs/BtnAll");
    // The player's own line is written after the two blocked ones and serves as a marker: when it
    // shows, they have had their time to appear. The one check below covers both of them, since
    // the second text contains the first.
    Write("Channel", "조용하네요");
    ASSERT_TRUE(app.WaitUntil([&] { return Shows("조용하네요"); }));
    EXPECT_FALSE(Shows("여보세요"));
    app.SavePicture("chat");
    app.Tap(chat + "BlockList");
    app.Step(20);
    ASSERT_TRUE(app.stage().FindComponent<ChatBlockListItem>());
    // The list holds just this player, so removing him closes the popup and leaves its button
    // disabled.
    app.Tap(*app.stage().FindComponent<ChatBlockListItem>()->object().Find("Remove"));
    EXPECT_TRUE(app.WaitUntil([&] { return !app.stage().FindComponent<PopupChatBlockList>(); }));
    app.Step(5);
    EXPECT_FALSE(app.Get(chat + "BlockList").Get<engine::Button>()->IsEnabled())
        << "the list has no more players";
}

TEST_F(Chat, SlowsDownPlayersWhoWriteTooMuch) {
    EnterChat();
    app.Tap("TopBtnChat");
    app.Step(20);
    // Five messages are allowed in 30 seconds, so the sixth, "여섯", is the one refused.
    for (const char* const text : {"하나", "둘", "셋", "넷", "다섯", "여섯"}) Write("Channel", text);
    ASSERT_TRUE(app.WaitUntil([&] { return Shows("You can send 5 messages in 30 seconds"); }));
    EXPECT_EQ(app.Get(chat + "Inputs/Channel").Get<engine::TextInput>()->value(), "여섯")
        << "the refused message stays in the field";

    // A message to everybody costs gold, and is shown at once, though the tab was for whispers.
    const int gold = player.info->gold;
    app.Tap(chat + "Tabs/BtnWhisper");
    app.Step(5);
    app.Tap(chat + "ChatType");
    app.Step(20);
    // Here the same menu object lists the kinds of chat, and its second entry switches the input
    // to messages to everybody, with the field All and the button SendGold.
    app.Tap(*app.Get("UI Root/Popup_UserInfoSubMenu/Grid").Child(1));
    app.Step(20);
    app.Tap(chat + "Inputs/All");
    app.Type("모두 안녕!");
    app.Tap(chat + "SendGold");
    app.Step(20);
    app.SavePicture("chat_pay");
    app.Tap("UI Root/Common_popup_btn2/Bg/2btn/btn_yes");
    ASSERT_TRUE(app.WaitUntil([&] { return Shows("모두 안녕!"); }));
    EXPECT_EQ(player.info->gold, gold - 50);
    // What was paid for is sent, though the panel closes meanwhile.
    app.Tap(chat + "Inputs/All");
    app.Type("또 안녕!");
    app.Tap(chat + "SendGold");
    app.Step(20);
    app.Tap("UI Root/Common_popup_btn2/Bg/2btn/btn_yes");
    // Blocked input shows that the confirmed payment is under way. The panel is closed in just
    // that moment, not before the request and not after its answer.
    ASSERT_TRUE(app.StepUntil([] { return !Util::GetInputState(); }));
    app.stage().FindComponent<PanelChat>()->ClosePanel();
    EXPECT_TRUE(app.WaitUntil([&] {
        // With the panel gone there are no rows to read, so the message is looked up in the chat's
        // own records.
        const auto& said = Chatting::instance().GetChatMsgs(Chatting::allRoomId);
        return !said.empty() && said.back()->message.Message == "또 안녕!";
    }));
    EXPECT_EQ(player.info->gold, gold - 100);
    // A message that was paid and got lost on its way isn't paid again.
    for (const int cost : {50, 0}) {
        // The first request costs 50 and no message follows it, so the second one is free.
        // Starting at -1 keeps a missing answer apart from a cost of 0. The reply writes to this
        // local variable, which is why the wait comes before the end of the loop's body.
        int paid = -1;
        HttpRequest::Send("/chat/allSendChat", {},
                          [&](const Reply& reply) { paid = reply.packet().Get("cost", -1); });
        EXPECT_TRUE(app.WaitUntil([&] { return paid == cost; })) << paid;
    }
}

TEST_F(Chat, LetsNobodySpeakAsTheGameOrWithoutEnd) {
    EnterChat();
    OtherPlayer other(app, "20077", "이웃나라");
    Chatting& chat = Chatting::instance();
    const std::string channel = chat.NormalChannelId(), inbox = chat.inboxId();
    other.Join(channel);
    std::vector<std::string> heard;
    // Collects what the chat really records, whichever tab would show it. It is added before the
    // first hostile message, so none can slip by unseen.
    chat.OnRecord.Add([&](const std::shared_ptr<const ChatRecord>& record) {
        if (!record->message.Message.empty()) heard.push_back(record->message.Message);
    });
    // Each row combines a broadcast type, a room, a text and an inner kind that another player
    // mustn't be able to use together. For example, {1, inbox, "no whisper", 0} puts a channel
    // message into the private room, and one row of type 8 carries a well-formed notice about a
    // treasure.
    const struct {
        int type;
        std::string room, text;
        int kind;
    } hostile[] = {{5, inbox, "notification", 2},
                   {6, channel, "custom", 2},
                   {1, channel, "error", 4},
                   {1, channel, "guild", 3},
                   {1, inbox, "no whisper", 0},
                   {3, inbox, "error", 4},
                   {4, inbox, "words that the player has never whispered", 0},
                   {7, channel, "no guild", 3},
                   {8, "all", "free words", 2},
                   {8, "all", ChatNotices::TreasureEnhanced("free words", 12), 2},
                   {1, "all", "not paid", 5}};
    for (const auto& [type, room, text, kind] : hostile) other.Say(type, room, text, 0, kind);
    // Twenty lines in a row are too many from one player: the first seven are recorded and the
    // rest dropped.
    for (int i = 1; i <= 20; ++i) other.Say(1, channel, std::to_string(i));
    // The whisper is sent last through the same socket, so its arrival marks the end of the
    // others. It also shows that the limit on channel lines doesn't stop a whisper.
    other.Say(3, inbox, "끝");
    ASSERT_TRUE(app.WaitUntil([&] { return !heard.empty() && heard.back() == "끝"; }));
    EXPECT_THAT(heard, testing::ElementsAre("1", "2", "3", "4", "5", "6", "7", "끝"));
}

TEST_F(Chat, TakesMatchesToOthersButNotTooOften) {
    EnterChat();
    OtherPlayer other(app, "20077", "이웃나라");
    // Waits until the object exists and input is free, then lets the popup settle before the tap.
    // A failed ASSERT_TRUE ends only this lambda, not the test.
    const auto tap = [&](const std::string& path) {
        ASSERT_TRUE(app.WaitUntil([&] { return app.stage().Find(path) && Util::GetInputState(); })) << path;
        app.Step(20);
        app.Tap(path);
        app.Step(10);
    };
    // Opens the popup for sharing and chooses the whisper. Without a name it stops there, for the
    // case in which no name is asked for.
    const auto share = [&](const char* name) {
        PopupShareBattle::Show("한빛", "새벽", "1_14010001_2_0_20200301120000", 1,
                               EnumData::MultiplayShareMode::Replay);
        app.Step(20);
        app.SavePicture("share_match");
        tap("UI Root/Popup_ShareMethod/Whisper");
        if (!name) return;
        tap("UI Root/Popup_Input/TextField");
        app.Type(name);
        tap("UI Root/Popup_Input/BtnConfirm");
    };
    bool isMissed = false;
    Chatting::instance().OnWhisperNotFoundResponded.Add([&] { isMissed = true; });
    share("없는나라");
    ASSERT_TRUE(app.WaitUntil([&] { return isMissed; })) << "sharing with an unknown player doesn't count";
    app.Step(5);
    for (std::size_t i = 1; i <= 3; ++i) {
        share("이웃나라");
        // The count is stored for each player under an index that starts at 0: after the first
        // share it is 0, after the third 2. Had the failed share counted, the index would already
        // be ahead at the first check.
        const std::string key = "SHARE_IDX_" + std::to_string(player.info->uid);
        ASSERT_TRUE(app.WaitUntil([&] {
            return other.heard.size() == i && app.preferences().GetInt(key, -1) == static_cast<int>(i) - 1;
        }));
        EXPECT_THAT(other.heard.back(), HasSubstr("14010001"));
    }
    // The fourth share is refused before a name can be entered, so the input popup must not
    // appear.
    share(nullptr);
    EXPECT_TRUE(app.stage().Find("UI Root/Common_popup_btn2")) << "a notice tells how long to wait";
    EXPECT_FALSE(app.stage().Find("UI Root/Popup_Input"));
}

TEST_F(Chat, HearsOfFriendsWhereverTheyAre) {
    EnterChat();
    OtherPlayer other(app, "20077", "이웃나라");
    Chatting& chat = Chatting::instance();
    const std::string uuid = std::to_string(other.uid);
    chat.RegisterFriends({{.UUID = uuid, .UserName = other.name}});
    // The state is told again at every check, because one sent before the chat listens to this
    // friend would be missed. The user may still be unknown at first, hence the test for null.
    EXPECT_TRUE(app.WaitUntil([&] {
        other.Tell(Chatting::ChattingUserState::Playing);
        const auto* const known = chat.GetChattingUser(uuid);
        return known && known->State == Chatting::ChattingUserState::Playing;
    }));
    std::string heard;
    chat.OnNotificationReceived.Add([&](const std::string& text) { heard = text; });
    // Calls the route defined above, which relays the text as an operator's message.
    HttpRequest::Send("/test/notify", {{"text", std::string("곧 시작합니다")}});
    EXPECT_TRUE(app.WaitUntil([&] { return heard == "곧 시작합니다"; }));
}

TEST(ChatNotices, AreReadInTheReadersLanguage) {
    const SampleData data;
    TestApplication app;
    using Type = ChattingMessage::ChattingMessageType;
    // The sender is always "라", so a test can tell him from the names inside the text.
    const auto read = [](std::string text, Type type) {
        ChattingMessage message{.Message = std::move(text), .FromUserName = "라", .Type = type};
        message.ReadNotice();
        return message;
    };
    const std::string notice = ChatNotices::TreasureEnhanced("청룡도", 12);
    EXPECT_EQ(notice, R"({"type":0,"name":"청룡도","enhancelevel":12})");
    // The name and the level are taken out of the JSON and put into a sentence. The same text sent
    // as a channel message gives no notice, so players can't type one themselves, and text that
    // can't be parsed is shown as it stands.
    EXPECT_EQ(read(notice, Type::Notice).notice, "보물 [청룡도]의 강화 [LV 12] 성공");
    EXPECT_EQ(read(notice, Type::Channel).notice, "") << "a player's own words aren't a notice";
    EXPECT_EQ(read("{broken", Type::Notice).notice, "{broken");
    const ChattingMessage shared =
        read(ChatNotices::SharedMatch("가", "나", "다", "k7", 9, EnumData::MultiplayShareMode::Watch),
             Type::Guild);
    // Besides the sentence, a shared match yields the host's id, 9, and the battle's key, "k7".
    EXPECT_EQ(shared.hostUid, 9u);
    EXPECT_EQ(shared.sharedBattleKey, "k7");
    EXPECT_THAT(shared.notice, HasSubstr("관전을 공유했습니다."));
    EXPECT_THAT(shared.notice, HasSubstr("라[-]님이"))
        << "the notice names its sender, whatever the text says";
}
