// A question that can be answered with yes.
//
//     if (co_await PopupQuestion::Ask({.title = "댓글 삭제", .text = "댓글을 삭제하시겠습니까?"})) …
#pragma once

#include "core/texts/localized_text.h"
#include "engine/objects/routine.h"
#include "ui/depth_manager.h"

namespace PopupQuestion {

struct Question {
    LocalizedText title = {}, text;
    LocalizedText yes = "확인", no = "취소";
    DepthManager::Grade depth = DepthManager::Grade::Normal5th;
};
engine::RoutineOf<bool> Ask(Question question);

}  // namespace PopupQuestion
