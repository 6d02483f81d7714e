#include "ui/popups/popup_sub_menu_buttons.h"

#include "core/prefabs_lib.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/widget.h"
#include "net/http_request.h"
#include "player/my_user_data.h"
#include "player/user_data_set.h"
#include "player/user_follow_users.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/profile/popup_user_info.h"
#include "ui/widget_util.h"

COMPONENT(PopupSubMenuButtons)

void PopupSubMenuButtons::Show(const LocalizedText& title, const std::vector<Entry>& entries,
                               DepthManager::Grade depth) {
    if (entries.empty()) return;
    auto* const menu = Util::InstantiateOnUIRoot<PopupSubMenuButtons>(PrefabsLib::popupSubMenuButtons());
    if (!menu) return;
    s_open = menu;
    menu->DepthGrade = depth;
    menu->Fill(title, entries);
    menu->ShowPanel();
}
void PopupSubMenuButtons::Close() {
    if (s_open) s_open->ClosePanel();
}

void PopupSubMenuButtons::Fill(const LocalizedText& title, const std::vector<Entry>& entries) {
    Util::SetUILabel(object().Find("Title/Label"), title);
    engine::Object* const list = object().Find("Grid");
    auto* const grid = list ? list->Get<engine::Grid>() : nullptr;
    engine::Object* const first = list && list->childCount() > 0 ? list->Child(0) : nullptr;
    if (!grid || !first) return;
    for (std::size_t i = 1; i < entries.size(); ++i) Util::InstantiateOn(first, list);
    int place = 0;
    for (const Entry& entry : entries) {
        engine::Object* const button = list->Child(place++);
        Util::SetUILabel(button->Find("Label"), entry.label);
        Util::SetButtonEnable(button, static_cast<bool>(entry.action));
        Util::SetButtonClick(button, {this, [this, action = entry.action] {
                                          ClosePanel();
                                          action();
                                      }});
    }
    grid->Reposition();
    if (auto* const window = object().Get<engine::Widget>()) {
        const float more = grid->cellSize.y * static_cast<float>(entries.size() - 1);
        window->SetSize(window->size() + engine::Vec2{0, more});
    }
}

// ---- Following others

namespace {

using Color = PanelPopupCenterText::Color;

void Tell(const LocalizedText& text, Color color = Color::white) {
    PanelPopupCenterText::Show(text, 2, color);
}

engine::Routine Follow(std::uint64_t uid, std::string nationName) {
    constexpr int most = 20;
    if (MyUserData::instance().followUsers->size() >= most)
        co_return Tell({"이미 {0}개의 국가를 관심 국가에 등록했습니다.", most});
    const Reply reply = co_await HttpRequest::SendAndWait("/user/followUser", {{"follow_user_id", uid}});
    if (!reply) co_return;
    if (reply.success()) co_return Tell({"{0} 국가를 관심 국가에 등록했습니다.", nationName});
    if (reply.errorType() == "already followed user") co_return Tell("이미 등록한 유저입니다.");
    if (reply.errorType() == "cannot follow me") co_return Tell("자신을 등록할 수 없습니다.");
    Tell("관심 유저 등록에 실패했습니다.", Color::red);
}

engine::Routine Unfollow(std::uint64_t uid, std::string nationName) {
    const MyUserData& mine = MyUserData::instance();
    const auto& followed = (*mine.followUsers)[uid];
    if (!followed) co_return;
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/user/deleteFollowUsers",
        {{"user_id", mine.info->uid}, {"srls", "[" + std::to_string(followed->srl) + "]"}});
    if (reply.success()) co_return Tell({"{0} 국가를 관심 국가에서 해제했습니다.", nationName});
    Tell("관심 유저 해제에 실패했습니다.", Color::red);
}

}  // namespace

void PopupSubMenuButtons::ShowUserMenu(std::uint64_t uid, const std::string& nationName) {
    constexpr std::uint64_t firstPlayer = 10000;
    if (uid < firstPlayer || nationName.empty()) return;
    const MyUserData& mine = MyUserData::instance();
    const bool isFollowed = (*mine.followUsers)[uid] != nullptr;
    engine::Callback<void()> toggle = [=] {  // the request outlives the menu
        UserDataSet::instance().StartRoutine(isFollowed ? Unfollow(uid, nationName)
                                                        : Follow(uid, nationName));
    };
    if (uid == mine.info->uid) toggle = nullptr;
    Show({"{0}", nationName}, {{"국가 정보", [uid] { PopupUserInfo::Show(uid); }},
                               {isFollowed ? "관심 국가 해제" : "관심 국가 설정", toggle}});
}
