/*
 * Builds a popup with one button for each entry, and offers a ready-made set of entries for a
 * player. Show makes the popup, remembers it for Close, and has Fill copy the prefab's first
 * button and grow the window before the panel appears. A press closes the menu and then runs the
 * entry's action. MoveToTouch belongs after Show, when the window has its final size.
 */
#include "ui/popups/popup_sub_menu_buttons.h"

#include "core/looks/prefabs_lib.h"
#include "engine/device/pointers.h"
#include "engine/drawing/camera.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/widget.h"
#include "net/http_request.h"
#include "player/my_user_data.h"
#include "player/nation_name.h"
#include "ui/construction.h"
#include "ui/profile/following.h"
#include "ui/profile/popup_user_info.h"
#include "ui/widget_util.h"

COMPONENT(PopupSubMenuButtons)

PopupSubMenuButtons* PopupSubMenuButtons::Show(const LocalizedText& title, const std::vector<Entry>& entries,
                                               DepthManager::Grade depth) {
    if (entries.empty()) return nullptr;
    auto* const menu = Util::InstantiateOnUIRoot<PopupSubMenuButtons>(PrefabsLib::popupSubMenuButtons());
    if (!menu) return nullptr;
    s_open = menu;
    menu->DepthGrade = depth;
    menu->Fill(title, entries);
    menu->ShowPanel();
    return menu;
}
void PopupSubMenuButtons::MoveToTouch() {
    const engine::Pointer* const pointer = engine::Pointers::Current().current();
    const auto* const window = object().Get<engine::Widget>();
    if (!pointer || !pointer->camera || !window) return;
    // The world position is set first so that the local one can be read back and clamped to an
    // area of 1280 by 720 around the parent's origin. A window of 300 by 400 leaves 490 and 160 to
    // each side, so a touch at x 600 ends at 490.
    object().SetPosition(pointer->camera->ScreenToWorld(pointer->position));
    const engine::Vec2 room = (engine::Vec2{1280, 720} - window->size()) * 0.5f;
    const engine::Vec3 place = object().localPosition();
    object().SetLocalPosition(
        {std::clamp(place.x, -room.x, room.x), std::clamp(place.y, -room.y, room.y), place.z});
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
    // The first button serves entry 0, so three entries need two copies. The copies are made
    // before the loop below gives the first button its own label and action.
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
        // Show has turned away an empty list, so the subtraction can't wrap. Three entries with
        // cells 60 high add 120.
        const float more = grid->cellSize.y * static_cast<float>(entries.size() - 1);
        window->SetSize(window->size() + engine::Vec2{0, more});
    }
}

// ---- Other players

static engine::Routine ToggleFollowing(std::uint64_t uid, std::string nationName) {
    co_await Following::Toggle(uid, nationName, Following::ofMenu);
}

void PopupSubMenuButtons::ShowUserMenu(std::uint64_t uid, const std::string& nationName) {
    if (uid < firstPlayerUid || nationName.empty()) return;
    const bool isFollowed = Following::IsFollowed(uid);
    engine::Callback<void()> toggle = [=] {  // the request outlives the menu
        HttpRequest::instance().StartRoutine(ToggleFollowing(uid, nationName));
    };
    // Without an action Fill disables the button, so players can't follow themselves from here.
    if (uid == Mine().info->uid) toggle = nullptr;
    Show({"{0}", text::AsWritten(nationName)}, {{"국가 정보", [uid] { PopupUserInfo::Show(uid); }},
                                                {isFollowed ? "관심 국가 해제" : "관심 국가 설정", toggle}});
}
