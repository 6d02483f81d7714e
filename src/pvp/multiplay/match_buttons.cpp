// The small buttons for people who watch a match or a replay: to follow a player, recommend the match, share
// it and chat.

#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "engine/objects/routine.h"
#include "net/http_request.h"
#include "player/missions/user_achievements.h"
#include "player/my_user_data.h"
#include "pvp/competition/competition_manager.h"
#include "pvp/competition/popup_watch_waiting.h"
#include "pvp/multiplay/battle_play_data.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "social/chat/chat_button.h"
#include "ui/cells.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/profile/following.h"
#include "ui/profile/popup_share_battle.h"
#include "ui/widget_util.h"

using BattlePlay::BattleUser;
using EnumData::MultiplayShareMode;

namespace {

void Tell(const LocalizedText& text) { PanelPopupCenterText::Show(text, 2); }
// The handlers below dereference the record and both players, so each asks this first. The test
// stops at the first null pointer, so neither player is asked for on a missing record.
bool IsThere() { return MatchRecord() && MatchRecord()->host() && MatchRecord()->opponent(); }

// Base of the buttons. OnClick is registered here once as a virtual member, so the same operation
// reaches the override of the button that was clicked, even though the overrides are private.
class MatchButton : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type) { type.Operation("OnClick", &MatchButton::OnClick); }

protected:
    virtual void OnClick() = 0;
    // Friendly matches are private: they have no buttons to follow players or share the match.
    void HideAmongFriends() { object().SetActive(!Match().isFriendly()); }
};

// The row of these buttons; only people who watch a match or a replay see it.
class MatchViewerButtons : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void OnStarted() override {
        // Being in multiplay mode isn't enough: the player's own running match sets neither flag,
        // so the row stays hidden there.
        object().SetActive(TheBattle().isMultiplayMode() &&
                           (runningMatch.isReplayBattle || runningMatch.isWatchingBattle));
    }
};
COMPONENT(MatchViewerButtons)

// The number of people who watch the match.
class WatcherNumLabel : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void OnStarted() override {
        auto* const count = object().GetInChildren<LabelWatchMemeberCount>(true);
        // A replay has no live audience, so the label hides itself there, as it does when the
        // counting child is absent.
        if (!count || !runningMatch.isWatchingBattle) return object().SetActive(false);
        // A friendly match is looked up by its room, any other by the uid of the watched player.
        if (Match().isFriendly())
            count->SetFriendlyMatchingRoomId(Competition().friendlyMatchingRoomId());
        else
            count->SetHostUid(Match().watchingHostUid);
    }
};
COMPONENT(WatcherNumLabel)

class ClickFollowUser : public MatchButton {
    void OnStarted() override {
        HideAmongFriends();
        UpdateHeart();
    }
    void OnClick() override {
        if (IsThere()) StartRoutine(Toggle());
    }
    void UpdateHeart() {
        // The mark shows when the host is followed, and is hidden when the record is incomplete.
        Util::SetObjectVisible(object().Find("OK"),
                               IsThere() && Following::IsFollowed(MatchRecord()->host()->uid));
    }
    engine::Routine Toggle() {
        // A copy, because the routine waits below and the match's record may be replaced
        // meanwhile; a reference into it could then dangle.
        const BattleUser host = *MatchRecord()->host();
        if (host.uid == Mine().info->uid) co_return Tell("내 국가는 관심 국가로 등록할 수 없습니다.");
        co_await Following::Toggle(host.uid, host.nationName, Following::ofProfile);
        // Asks Following again instead of flipping the mark, so the button shows the state that is
        // really stored after the request.
        UpdateHeart();
    }
};

// The server is asked on start whether this replay was already recommended. Until that answer
// arrives m_isKnown is false and clicks do nothing, so nobody recommends on a guess.
class ClickRecommendReplay : public MatchButton {
    void OnStarted() override {
        if (!runningMatch.isWatchingBattle) {
            StartRoutine(AskStatus());
            return;
        }
        Util::ShowInRow(object(), false);  // a match can be recommended once it is over
    }
    engine::Routine AskStatus() {
        if (!IsThere()) co_return;
        const Reply reply = co_await HttpRequest::SendAndWait("/multiplay/getRecommendReplayStatus",
                                                              {{"battleKey", MatchRecord()->battleKey}});
        // Without a valid answer m_isKnown stays false, which leaves the button without effect.
        if (!reply.success()) co_return;
        SetRecommended(reply.body().Get("recommend", 0) != 0);
        m_isKnown = true;
    }
    void SetRecommended(bool isRecommended) {
        m_isRecommended = isRecommended;
        Util::SetObjectVisible(object().Find("OK"), isRecommended);
    }
    void OnClick() override {
        // Recommend relies on this check, because it dereferences both players without another
        // one.
        if (m_isKnown && IsThere()) StartRoutine(Recommend());
    }
    engine::Routine Recommend() {
        const std::uint64_t mine = Mine().info->uid, host = MatchRecord()->host()->uid,
                            opponent = MatchRecord()->opponent()->uid;
        // Both refusals come before the request. Someone who took part is turned away whether he
        // was host or opponent.
        if (m_isRecommended) co_return Tell("이미 추천한 대전입니다.");
        if (mine == host || mine == opponent) co_return Tell("내가 참여한 전투는 추천할 수 없습니다.");
        const Reply reply = co_await HttpRequest::SendAndWait("/multiplay/recommandReplay",
                                                              {{"host_user_id", host},
                                                               {"opponent_user_id", opponent},
                                                               {"battleKey", MatchRecord()->battleKey},
                                                               {"recommend", 1}});
        if (reply.failed()) co_return Tell("추천이 실패했습니다");
        // A reply that neither failed nor succeeded ends quietly here, and the button keeps its
        // state.
        if (!reply.success()) co_return;
        // Set after the server has accepted, so a later click gets the message that the match was
        // already recommended, and the achievement below counts accepted recommendations.
        SetRecommended(true);
        Tell("대전을 추천했습니다.");
        Mine().achievements->OnUpdateAchievement(EnumData::AchievementCheckType::COMPETITION_RECOMMEND, 0, 1);
    }
    bool m_isKnown = false, m_isRecommended = false;
};

// With true the link invites people to watch the running match, whatever this client is doing.
// With false it does so while a match is being watched live, and otherwise leads to the replay.
template <bool isAlwaysWatch>
class ClickShare : public MatchButton {
    void OnStarted() override { HideAmongFriends(); }
    void OnClick() override {
        if (!IsThere()) return;
        const bool isWatch = isAlwaysWatch || runningMatch.isWatchingBattle;
        const BattleUser& host = *MatchRecord()->host();
        PopupShareBattle::Show(host.nationName, MatchRecord()->opponent()->nationName,
                               MatchRecord()->battleKey, host.uid,
                               isWatch ? MultiplayShareMode::Watch : MultiplayShareMode::Replay);
    }
};
class ClickShareReplay : public ClickShare<false> {};
class ClickShareWatch : public ClickShare<true> {};

// Chatting needs neither a record nor a public match, so this button skips both checks that the
// others make.
class ClickChatting : public MatchButton {
    void OnClick() override { TopBtnChat::Click(); }
};

COMPONENT(ClickFollowUser)
COMPONENT(ClickRecommendReplay)
COMPONENT(ClickShareReplay)
COMPONENT(ClickShareWatch)
COMPONENT(ClickChatting)

}  // namespace
