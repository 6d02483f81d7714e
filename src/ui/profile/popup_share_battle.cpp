/*
 * Sends a notice about a match to the guild's channel or to one nation, at most three times in
 * five minutes. Both buttons ask CheckShareTerm first and close the popup in any case.
 * WriteShareTerm counts a share only after it went through: for the guild when the channel took
 * it, for a whisper when the chat reported a response. The times lie in the device's preferences,
 * in a ring of slots.
 */
#include "ui/profile/popup_share_battle.h"

#include "core/looks/prefabs_lib.h"
#include "core/texts/format.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "engine/drawing/text.h"
#include "guild/guild_manager.h"
#include "net/server_time.h"
#include "player/my_user_data.h"
#include "social/chat/panel_chat.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_text_input.h"
#include "ui/widget_util.h"

COMPONENT(PopupShareBattle)

// ---- Limit of shares: the device remembers the times of the last few

namespace {

constexpr int LIMIT_NUM = 3;
const TimeSpan LIMIT = TimeSpan::FromMinutes(5);
constexpr const char* timeFormat = "yyyy-MM-dd HH:mm:ss";

std::uint64_t MyUid() { return Mine().info->uid; }
// The player's uid is part of the keys, so accounts on the same device don't use up each other's
// shares.
std::string LastSlotKey() { return Format("SHARE_IDX_{0}", MyUid()); }
std::string TimeKey(int slot) { return Format("SHARE_TIME_{0}_{1}", MyUid(), slot); }
// The slot after the last one, which holds the oldest time.
int NextSlot() {
    // Without a stored slot, -1 leads to slot 0; after slot 2 comes slot 0 again. The clamp keeps
    // a stray number in the ring: 50 becomes 3 and leads to slot 1.
    return (std::clamp(engine::Stored().GetInt(LastSlotKey(), -1), -1, LIMIT_NUM) + 1) % LIMIT_NUM;
}

bool CheckShareTerm() {
    const auto oldest = DateTime::Parse(engine::Stored().GetText(TimeKey(NextSlot())));
    // The oldest of the three times decides. After shares at 12:00, 12:01 and 12:04, a fourth must
    // wait until 12:05. A slot without a readable time doesn't limit anything.
    if (!oldest || *oldest + LIMIT <= ServerTime::Now()) return true;
    auto* const popup = PanelPopup2Buttons::CreateInstance();
    // The share is still refused when the popup can't be made.
    if (!popup) return false;
    popup->SetTitle("공유 제한");
    popup->SetConfirm("확인");
    popup->SetRemainedTime(*oldest + LIMIT, "공유를 너무 많이 시도했습니다. 잠시 후 다시 시도해주세요.",
                           "남은 시간 : {0}");
    popup->DepthGrade = DepthManager::Grade::Urgent3rd;
    popup->ShowPanel();
    return false;
}
void WriteShareTerm() {
    // Read once and kept, because after the new slot is stored NextSlot would already name the
    // following one.
    const int slot = NextSlot();
    engine::Stored().SetInt(LastSlotKey(), slot);
    engine::Stored().SetText(TimeKey(slot), ServerTime::Now().ToString(timeFormat));
}

// Asks for a nation and whispers the notice to it. The chat runs this routine, since the popup is closed
// meanwhile.
engine::Routine Whisper(std::string notice) {
    const auto name = co_await PopupTextInput::Ask({.title = "국명 입력",
                                                    .subTitle = "대전을 공유할 국명을 입력해주세요.",
                                                    .emptyText = "국명을 입력하세요.",
                                                    .notInputAlertText = "국명을 입력해주세요.",
                                                    .depth = DepthManager::Grade::Urgent3rd});
    // Without a name nothing is sent, and no share is counted.
    if (!name) co_return;
    // The player's own nation is no valid target, however its letters are cased.
    if (text::EqualsIgnoreCase(*name, Mine().info->nationName))
        co_return PanelPopupCenterText::Show("공유 대상이 잘못되었습니다.", 2);
    Chatting& chat = Chatting::instance();
    if (!PanelChat::IsRegistered()) co_return;
    // Empty while waiting, true once the whisper is answered, false if the target isn't found.
    // Both handlers and the wait share it, so it lives on the heap.
    const auto isHeard = std::make_shared<std::optional<bool>>();
    const engine::Callback<void(const ChattingMessage&)> hear = [isHeard](const ChattingMessage&) {
        *isHeard = true;
    };
    const engine::Callback<void()> miss = [isHeard] { *isHeard = false; };
    // The handlers are added before the message goes out, so that an early answer isn't missed.
    chat.OnWhisperResponded.Add(hear);
    chat.OnWhisperNotFoundResponded.Add(miss);
    chat.ChatToUser(*name, notice, ChattingMessage::ChattingMessageInputType::Text);
    co_await engine::Until([isHeard] { return isHeard->has_value(); });
    // Taken off again with the same callbacks that were added; otherwise each whisper would leave
    // two more handlers in the chat.
    chat.OnWhisperResponded.Remove(hear);
    chat.OnWhisperNotFoundResponded.Remove(miss);
    if (!isHeard->value())
        co_return PanelPopupCenterText::Show("귓속말 상대가 접속해 있지 않거나 없는 상대입니다.", 2);
    PanelPopupCenterText::Show({"{0} 국가에 대전을 공유했습니다.", text::AsWritten(*name)}, 2);
    WriteShareTerm();
}

}  // namespace

// ---- The popup

void PopupShareBattle::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnBtnGuildChat", &PopupShareBattle::OnBtnGuildChat);
    type.Operation("OnBtnWhisper", &PopupShareBattle::OnBtnWhisper);
}
void PopupShareBattle::Show(const std::string& playerName1, const std::string& playerName2,
                            const std::string& battleKey, std::uint64_t hostUid,
                            EnumData::MultiplayShareMode shareMode) {
    auto* const popup = Util::InstantiateOnUIRoot<PopupShareBattle>(PrefabsLib::popupShareBattle());
    if (!popup) return;
    // The notice is made when the popup opens, so either button sends the same text.
    popup->m_notice = ChatNotices::SharedMatch(Mine().info->nationName, playerName1, playerName2, battleKey,
                                               hostUid, shareMode);
    Util::SetButtonEnable(popup->object().Find("Guild"), GuildManager::isGuildMember());
    popup->DepthGrade = DepthManager::Grade::Urgent4th;
    popup->ShowPanel();
}

void PopupShareBattle::OnBtnGuildChat() {
    // The order matters: the limit is checked first and the sending comes last, so nothing goes
    // out when an earlier condition fails, and the share is counted only if the channel took it.
    if (CheckShareTerm() && PanelChat::IsRegistered() &&
        Chatting::instance().ChatToChannel(Chatting::GetGuildRoomId(GuildManager::myGuildId()), m_notice,
                                           ChattingMessage::ChattingMessageType::Guild,
                                           ChattingMessage::ChattingMessageInputType::Text))
        WriteShareTerm();
    ClosePanel();
}
void PopupShareBattle::OnBtnWhisper() {
    // The routine gets its own copy of the notice, since the popup closes right after.
    if (CheckShareTerm()) Chatting::instance().StartRoutine(Whisper(m_notice));
    ClosePanel();
}
