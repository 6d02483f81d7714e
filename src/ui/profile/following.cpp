/*
 * Adds a nation to the player's list of interest or takes it off. Toggle picks the direction from
 * the current list and hands over to Follow or Unfollow, which ask the server, wait, and tell the
 * outcome in the words of the calling screen.
 */
#include "ui/profile/following.h"

#include "core/client_const.h"
#include "engine/drawing/text.h"
#include "net/http_request.h"
#include "player/my_user_data.h"
#include "player/user_follow_users.h"

using Color = PanelPopupCenterText::Color;

static void Tell(const LocalizedText& text, Color color = Color::white) {
    PanelPopupCenterText::Show(text, 2, color);
}

bool Following::IsFollowed(std::uint64_t uid) { return (*Mine().followUsers)[uid] != nullptr; }

static engine::RoutineOf<void> Follow(std::uint64_t uid, std::string nationName, Following::Screen screen) {
    // Checked before the request, so a full list is reported without asking the server.
    if (Mine().followUsers->size() >= ClientConst::MAX_FOLLOW_USER_NUM)
        co_return Tell({"이미 {0}개의 국가를 관심 국가에 등록했습니다.", ClientConst::MAX_FOLLOW_USER_NUM});
    const Reply reply = co_await HttpRequest::SendAndWait("/user/followUser", {{"follow_user_id", uid}});
    // Ends without a message; the texts below are for replies that came but report a refusal.
    if (!reply) co_return;
    if (reply.success()) co_return Tell({"{0} 국가를 관심 국가에 등록했습니다.", nationName});
    if (reply.errorType() == "already followed user") co_return Tell(screen.already);
    if (reply.errorType() == "cannot follow me") co_return Tell("자신을 등록할 수 없습니다.");
    Tell(screen.notFollowed, screen.color);
}

static engine::RoutineOf<void> Unfollow(std::uint64_t uid, std::string nationName, Following::Screen screen) {
    const MyUserData& mine = Mine();
    RequestArguments arguments;
    if (screen.namesPlayer) arguments.emplace_back("user_id", mine.info->uid);
    // The server takes a list of entry numbers, not user ids: an srl of 12 is sent as "[12]". The
    // uid must be in the list here, which Toggle has checked.
    arguments.emplace_back("srls", "[" + std::to_string((*mine.followUsers)[uid]->srl) + "]");
    const Reply reply = co_await HttpRequest::SendAndWait("/user/deleteFollowUsers", std::move(arguments));
    if (reply.success()) co_return Tell({"{0} 국가를 관심 국가에서 해제했습니다.", nationName});
    Tell(screen.notUnfollowed, screen.color);
}

engine::RoutineOf<void> Following::Toggle(std::uint64_t uid, std::string nationName, Screen screen) {
    nationName = text::AsWritten(nationName);
    // Both routines take the name by value, because they still need it after waiting for the
    // reply.
    return IsFollowed(uid) ? Unfollow(uid, std::move(nationName), screen)
                           : Follow(uid, std::move(nationName), screen);
}
