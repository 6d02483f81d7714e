/*
 * Fills the bar above the field with the time left and the player's goods, and runs the voice chat
 * buttons beside it. The bar polls the war tables at each update but redraws when the second
 * changes. The buttons work the other way: they redraw on voice events and clicks, from the user's
 * options, the connection, the two mute flags and the set of current speakers.
 */
#include "guildwar/hud/top_goods_info.h"

#include "core/texts/number_util.h"
#include "guildwar/backend/manager.h"
#include "guildwar/lobby/popup_guild_war_battle_history.h"
#include "player/my_user_data.h"
#include "player/user_info.h"
#include "player/user_options.h"
#include "pvp/voice/voice_chat_controller.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"

COMPONENT(UIGuildWarTopGoodsInfo)
COMPONENT(UIGuildWarTopButtons)

using namespace GuildWar;

void UIGuildWarTopGoodsInfo::Describe(engine::ComponentClass& type) {
    type.Operation("ShowHistory", &UIGuildWarTopGoodsInfo::OnClickBattleHistory);
}

void UIGuildWarTopGoodsInfo::OnUpdate() {
    const DataTables* const tables = WarTables();
    if (!tables) return;
    // The tables count in milliseconds: 125900 becomes 125 and is shown as 02:05. Minutes are not
    // turned into hours, so 3700 seconds read 61:40.
    const int left = tables->GetLeftTime() / 1000;
    // The exchange stores the new second while comparing the old one. Starting from -1 lets the
    // first second from 0 up through. While the time stands still, the goods are not redrawn
    // either.
    if (std::exchange(m_shownSecond, left) == left) return;  // everything else is shown anew once a second
    Util::SetUILabel(object().Find("Time/Value"), {"{0:00}:{1:00}", left / 60, left % 60});
    const auto& player = *Mine().info;
    const GuildWar::UserData* const me = tables->myUser();
    const UserTradingPostData* const post = me ? me->tradingPost : nullptr;
    const GuildWar::GuildData* const guild = tables->myGuild();
    // Each name is also the child object that holds the value, so renaming one means renaming the
    // other. A missing user or trading post counts as 0.
    const std::pair<const char*, std::int64_t> values[] = {
        {"Food", player.food()},
        {"Silver", player.silver()},
        {"Fund", post ? post->get_gold() - post->use_gold() : 0},
        {"Contribution", me ? me->contribution() : 0}};
    for (const auto& [name, value] : values)
        Util::SetUILabel(object().Find(Format("{0}/Value", name)), Util::Commify(value));
    Util::SetUILabel(object().Find("Entry/Value"), {"{0} / {1}", guild ? guild->users.size() : 0,
                                                    guild ? guild->max_user_join_count() : 0});
}

void UIGuildWarTopGoodsInfo::OnClickBattleHistory() {
    if (WarTables()) PopupGuildWarBattleHistory::Show(*WarTables());
}

// ---- Voice chat

static VoiceChatController& Voices() { return VoiceChatController::instance(); }
// Whether the mute may change; if not, the player is told why nobody is heard.
static bool IsTalking(bool isWanted, const char* whyNot) {
    // The connection matters once the option is wanted: a player who switched it off gets whyNot
    // even while disconnected, provided the server option is on.
    if (!VoiceChatController::CheckServerOption(VoiceChatController::UseScene::GuildWar) ||
        (isWanted && !Voices().IsConnected()))
        PanelPopupCenterText::Show("음성 대화 기능 준비 중입니다.", 2);
    else if (!isWanted)
        PanelPopupCenterText::Show(whyNot, 2.5f);
    return isWanted && Voices().IsConnected();
}

void UIGuildWarTopButtons::Describe(engine::ComponentClass& type) {
    type.Operation("Say", &UIGuildWarTopButtons::OnClickBtnSay);
    type.Operation("Listen", &UIGuildWarTopButtons::OnClickBtnListen);
}
void UIGuildWarTopButtons::OnStarted() {
    // Draws the present state first, since the events below report later changes.
    UpdateUI();
    Voices().onOptionChangeCallback.Add({this, &UIGuildWarTopButtons::UpdateUI});
    Voices().SocketConnected.Add({this, &UIGuildWarTopButtons::UpdateUI});
    Voices().LeftTheRoom.Add({this, &UIGuildWarTopButtons::OnLeft});
    Voices().PlayerStartedSpeaking.Add({this, [this](std::uint64_t uid) { OnSpeaking(uid, true); }});
    Voices().PlayerStoppedSpeaking.Add({this, [this](std::uint64_t uid) { OnSpeaking(uid, false); }});
}

void UIGuildWarTopButtons::OnLeft(const std::string&) {
    // Someone may be speaking at the moment of leaving. If no stop event follows, the announcement
    // would stay lit without this.
    m_speakers.clear();
    UpdateUI();
}
void UIGuildWarTopButtons::OnSpeaking(std::uint64_t uid, bool isSpeaking) {
    // As the speakers form a set, a repeated start counts once and a stop for someone unknown
    // changes nothing.
    if (isSpeaking)
        m_speakers.insert(uid);
    else
        m_speakers.erase(uid);
    UpdateUI();
}

void UIGuildWarTopButtons::UpdateUI() const {
    Show("Say", UserOptions::instance().voiceChatSpeaking, m_isSayMute);
    Show("Listen", UserOptions::instance().voiceChatListening, m_isListenMute);
    Util::SetObjectVisible(object().Find("Listen/Announce"), !m_speakers.empty());
}
void UIGuildWarTopButtons::Show(const char* name, bool isWanted, bool isMute) const {
    const engine::Object* const button = object().Find(name);
    if (!button) return;
    // At most one of the three overlays shows: Dim when not wanted, Disconnect when wanted without
    // a connection, Mute when wanted, connected and muted. A mute therefore outlasts a lost
    // connection and shows again after reconnecting.
    Util::SetObjectVisible(button->Find("Dim"), !isWanted);
    Util::SetObjectVisible(button->Find("Disconnect"), isWanted && !Voices().IsConnected());
    Util::SetObjectVisible(button->Find("Mute"), isWanted && Voices().IsConnected() && isMute);
}

void UIGuildWarTopButtons::OnClickBtnSay() {
    // The flag turns over when speaking is wanted and connected; otherwise the click just brings
    // up a message.
    if (IsTalking(UserOptions::instance().voiceChatSpeaking,
                  "음성 대화 말하기가 음소거 상태입니다. 음향 설정에서 변경할 수 있습니다."))
        m_isSayMute = !m_isSayMute;
    UpdateUI();
}
void UIGuildWarTopButtons::OnClickBtnListen() {
    // Listening has its own option and flag, so muting it leaves speaking as it was.
    if (IsTalking(UserOptions::instance().voiceChatListening,
                  "음성 대화 듣기가 음소거 상태입니다. 음향 설정에서 변경할 수 있습니다."))
        m_isListenMute = !m_isListenMute;
    UpdateUI();
}
