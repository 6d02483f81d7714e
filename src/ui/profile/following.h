// The nations of interest, which a player follows to find them again quickly.
#pragma once

#include <string>

#include "engine/objects/routine.h"
#include "ui/popups/panel_popup_center_text.h"

namespace Following {

bool IsFollowed(std::uint64_t uid);

// The messages of a screen that offers to follow a player, for requests that the server refuses.
struct Screen {
    const char *already, *notFollowed, *notUnfollowed;
    PanelPopupCenterText::Color color;
    bool namesPlayer;  // the request names the player, too
};
inline constexpr Screen ofProfile{"이미 등록한 국가입니다.", "관심 국가 등록에 실패했습니다.",
                                  "관심 국가 해제에 실패했습니다.", PanelPopupCenterText::Color::white,
                                  false};
inline constexpr Screen ofMenu{"이미 등록한 유저입니다.", "관심 유저 등록에 실패했습니다.",
                               "관심 유저 해제에 실패했습니다.", PanelPopupCenterText::Color::red, true};

// Follows a player or stops following, and tells the result.
engine::RoutineOf<void> Toggle(std::uint64_t uid, std::string nationName, Screen screen);

}  // namespace Following
