/*
 * Sends the player's stickers to the match and shows those in its record on the two player panels.
 * A sent sticker isn't shown directly: OnUpdate finds it in the record, marks it as applied and
 * raises OnStickerCallback. Both panels hear that event, and each compares the sender with the
 * side it stands for. Sending is limited by the times of the last presses, and a replay uses the
 * turn and clock time stored with a sticker. Blocks of stickers and voice are flags of the panel,
 * and change nothing in the record.
 */
#include "pvp/multiplay/battle_stickers.h"

#include "battle/battle_timer.h"
#include "battle/flow/unit_turn_order.h"
#include "core/client_const.h"
#include "data/tables/stickers.h"
#include "engine/application.h"
#include "pvp/multiplay/battle_play_data.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "pvp/voice/voice_chat_controller.h"
#include "pvp/voice/voice_engine.h"
#include "ui/messages/stickers.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_ui_button.h"

using BattlePlay::BattlePlayData;
using BattlePlay::BattleSticker;
using Multiplay::Step;

COMPONENT(StickerManager)
COMPONENT(BattleCommunicationUI)

static int SecondsLeft() {
    // Gives -1 when there is no clock or it has no timer. EmitSticker stores 0 for that, and IsDue
    // then goes by the turn alone.
    engine::Object* const clock = UIComponents::instance().Item("BattleTimer");
    return clock && clock->Get<BattleTimer>() ? clock->Get<BattleTimer>()->remainSec() : -1;
}

// ---- Sending

void StickerManager::EmitSticker(int stickerId) {
    const double now = engine::Application::instance().time().sinceStart;
    // The difference is negative during a block, and the cast cuts it toward zero. With a block
    // until 100, a press at 95.5 gives -4 and the message says 4 seconds; at 99.4 it gives 0 and
    // the sticker goes out.
    if (const int wait = static_cast<int>(now - m_blockTime); wait < 0)
        return PanelPopupCenterText::Show({"입력이 너무 많습니다. {0}초 후에 다시 시도해 주세요", -wait}, 1);
    // A press that ends here isn't entered in m_emitTime, so it doesn't count toward the limit.
    if (!Match().isMyActiveBattle() || !MatchRecord() || !MatchRecord()->host()) return;
    // The turn and the seconds left go along because IsDue needs them to place the sticker in a
    // replay.
    Match().EmitSticker({.uid = MatchRecord()->host()->uid,
                         .stickerId = stickerId,
                         .turnIdx = UnitTurns().currentUnitTurnIdx,
                         .remainedSec = std::max(SecondsLeft(), 0)});
    m_emitTime.push_back(now);
    // From here on the oldest time is compared with the newest. If the count were 3 and the time
    // 10, presses at 0, 4 and 8 would start a block, since 8 - 0 is under 10. With 0, 4 and 11
    // only the 0 is dropped, and 4 and 11 count on.
    if (std::ssize(m_emitTime) < ClientConst::emoticonAllowCount) return;
    const double first = m_emitTime.front();
    m_emitTime.pop_front();
    if (now - first >= ClientConst::emoticonAllowTime) return;
    // The sticker that fills the limit has already been sent; the block holds for those after it.
    // Without the clearing, presses from before the block would count again after it.
    m_emitTime.clear();
    m_blockTime = now + ClientConst::emoticonBlockTime;
}

// ---- Showing

// A live sticker is due at once; a replayed one waits until the turn's clock shows the sender's time.
static bool IsDue(const BattleSticker& sticker) {
    if (!Match().isReplayBattle()) return true;
    // For a sticker sent in turn 4 with 12 seconds left, a replay in turn 4 waits until the clock
    // shows 12 or less. The clock runs down, so the comparison is "at least", and a skipped second
    // does no harm.
    const int left = SecondsLeft();
    return UnitTurns().currentUnitTurnIdx >= sticker.turnIdx && (left < 0 || sticker.remainedSec >= left);
}
void StickerManager::OnUpdate() {
    if (!Match().IsStep(Step::Battle) || !MatchRecord()) return;
    // Takes the first sticker of the record that isn't applied yet. One that isn't due holds back
    // those behind it, and a frame raises one at most, so several that arrive together are spread
    // over frames.
    const auto next = std::ranges::find(MatchRecord()->stickers, false, &BattleSticker::applied);
    if (next == MatchRecord()->stickers.end() || !IsDue(*next)) return;
    // The mark is set before the event, so a listener that leads back here can't raise the same
    // sticker twice.
    next->applied = true;
    OnStickerCallback.Raise(next->uid, next->stickerId);
}

// The handlers are private and have no caller in this class; they are reached by the names given
// here, so a renamed string loses its link.
void BattleCommunicationUI::Describe(engine::ComponentClass& type) {
    type.Field("leftSide", &BattleCommunicationUI::leftSide);
    type.Operation("OnNameClick", &BattleCommunicationUI::OnNameClick);
    type.Operation("OnBlockSticker", &BattleCommunicationUI::OnBlockSticker);
    type.Operation("OnBlockVoiceChat", &BattleCommunicationUI::OnBlockVoiceChat);
}
void BattleCommunicationUI::OnCreated() {
    StickerManager::instance().OnStickerCallback.Add({this, &BattleCommunicationUI::OnSticker});
    VoiceChatController& voices = VoiceChatController::instance();
    voices.PlayerStartedSpeaking.Add({this, [this](std::uint64_t uid) { OnSpeaking(uid, true); }});
    voices.PlayerStoppedSpeaking.Add({this, [this](std::uint64_t uid) { OnSpeaking(uid, false); }});
    // The colour is chosen once, while the other methods ask IsHosts anew. Without a host in the
    // record at this moment, the frame becomes blue on both sides.
    const engine::Color red{0.82f, 0.02f, 0.24f}, blue{0, 0.47f, 0.77f};
    Util::SetUISpriteColor(object().Find("Sticker/Frame"), IsHosts() ? red : blue);
}
// True if the host's side and the panel's side agree: a host on the right gives false == false for
// the right panel. Without a record or host it is false for both panels.
bool BattleCommunicationUI::IsHosts() const {
    return MatchRecord() && MatchRecord()->host() &&
           (MatchRecord()->host()->slot == EnumData::CampLocation::Left) == leftSide;
}

void BattleCommunicationUI::OnSticker(std::uint64_t uid, int stickerId) {
    const bool isFromHost = MatchRecord() && MatchRecord()->host() && MatchRecord()->host()->uid == uid;
    // Whoever isn't the host counts as the other side. A blocked sticker is dropped for good,
    // since the record already has it as applied, and an id without a row in the table has no
    // picture to show.
    if (isFromHost != IsHosts() || m_stickerBlock || !Rows<Sticker>()[stickerId]) return;
    Util::SetUITexture(object().Find("Sticker/Picture"), Stickers::Picture(Rows<Sticker>()[stickerId]->icon));
    m_stickerSince = engine::Application::instance().time().sinceStart;
}
// The panel can be hidden for a while, so the time decides, and no routine. The sticker is missing for a
// frame, which shows that the same one was sent again.
void BattleCommunicationUI::OnUpdate() {
    constexpr double seconds = 3;
    const double shown = engine::Application::instance().time().sinceStart - m_stickerSince;
    // The initial -100 of m_stickerSince makes the shown time far longer than 3 seconds, so no
    // empty sticker appears before the first one arrives.
    Util::SetObjectVisible(object().Find("Sticker"), shown > 0 && shown < seconds);
}

// ---- Blocking the opponent

void BattleCommunicationUI::OnNameClick() {
    engine::Object* const menu = object().Find("Menu");
    // Only the other player's panel opens the menu, and not while a replay or someone else's match
    // is being watched.
    if (!menu || IsHosts() || Match().isReplayBattle() || Match().isWatchingBattle()) return;
    menu->SetActive(!menu->IsActiveSelf());
    // The labels name what a click will do, not the present state: when stickers are blocked, the
    // label offers to unblock them.
    Util::SetUILabel(menu->Find("Stickers/Label"), m_stickerBlock ? "감정표현 차단 해제" : "감정표현 차단");
    Util::SetUILabel(menu->Find("Voice/Label"), m_voiceChatBlock ? "음성대화 차단 해제" : "음성대화 차단");
}
// Stops stickers that come from now on. One that is already on screen stays until its 3 seconds
// are over.
void BattleCommunicationUI::OnBlockSticker() {
    m_stickerBlock = !m_stickerBlock;
    Util::SetObjectVisible(object().Find("Blocked"), m_stickerBlock);
    Util::SetObjectVisible(object().Find("Menu"), false);
}

void BattleCommunicationUI::OnBlockVoiceChat() {
    // Checked before the flag is flipped, so a refusal leaves the block, its mark and the voice
    // engine in agreement.
    if (!VoiceChatController::CheckServerOption(VoiceChatController::UseScene::Competition))
        return PanelPopupCenterText::Show("음성 대화 기능 준비 중입니다.", 2);
    m_voiceChatBlock = !m_voiceChatBlock;
    Util::SetObjectVisible(object().Find("VoiceBlocked"), m_voiceChatBlock);
    Util::SetObjectVisible(object().Find("Menu"), false);
    if (MatchRecord() && MatchRecord()->opponent())  // the menu is always the opponent's
        VoiceEngine::instance().MuteSpecificUser(MatchRecord()->opponent()->uid, m_voiceChatBlock);
}
void BattleCommunicationUI::OnSpeaking(std::uint64_t uid, bool isSpeaking) const {
    const bool isHost = MatchRecord() && MatchRecord()->host() && MatchRecord()->host()->uid == uid;
    // Both panels get the voice events of all speakers, so the same comparison of sides as in
    // OnSticker picks the panel.
    if (isHost == IsHosts()) Util::SetObjectVisible(object().Find("Speaking"), isSpeaking);
}

// ---- The sticker button

namespace {

// Opens the sticker popup and hands it EmitSticker as its callback, so a choice made there passes
// the same limit as any other sending. Show can return null, and then there is nothing to connect.
class ClickEmoticon : public ZorvikUIButton {
    void UpdateButtonState() override {}
    void OnClickImpl() override {
        PopupEmoticon* const popup = PopupEmoticon::Show(-1, false, false);
        if (popup)
            popup->onEmoticonClickToClosePopupFunc = {&StickerManager::instance(),
                                                      &StickerManager::EmitSticker};
    }
};
COMPONENT(ClickEmoticon)

}  // namespace
