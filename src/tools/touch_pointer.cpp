/*
 * Shows a prefab with a mark that follows the first touch. Show creates or destroys the instance
 * held in s_shown, and OnUpdate moves its child "Point" through the camera of the UI root above
 * it.
 */
#include "tools/touch_pointer.h"

#include "engine/application.h"
#include "engine/objects/template.h"
#include "engine/widgets/ui_root.h"
#include "tools/tool_utils.h"
#include "ui/construction.h"
#include "ui/widget_util.h"

COMPONENT(MTouchPointer)

void MTouchPointer::Show(bool isShown) {
    if (isShown == isOn()) return;
    if (!isShown) return s_shown->object().Destroy();
    engine::Object* const overlay = Util::GetOverlayUiRoot();
    // The overlay root is preferred; the ordinary UI root serves when there is none.
    s_shown = Util::InstantiateOn<MTouchPointer>(
        engine::Application::instance().templates().Load("Prefabs/Tools/TouchPointer"),
        overlay ? overlay : Util::GetUIRoot());
}

void MTouchPointer::OnUpdate() {
    const engine::Input& input = engine::Application::instance().input();
    const auto* const root = object().GetInParents<engine::UIRoot>();
    const engine::Camera* const camera = root ? root->camera() : nullptr;
    // Without a camera or a touch the mark is hidden, and its old position stays.
    const bool isDown = camera && !input.touches().empty() && input.touches().front().IsDown();
    engine::Object* const point = object().Find("Point");
    Util::SetObjectVisible(point, isDown);
    if (isDown && point)
        point->SetLocalPosition(
            MUtils::ToLocalPosFromScreenPos(*camera, input.touches().front().position, object()));
}
