/*
 * Supports tools that work on the live stage: searches walk the object tree or the list of
 * component names, switches go through whole groups of components, and conversions take a screen
 * point through the camera's world into an object's own coordinates. Apart from the double-click
 * check, the functions keep no state between calls.
 */
#include "tools/tool_utils.h"

#include "engine/application.h"
#include "engine/device/collider.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/text.h"
#include "engine/objects/component_names.h"

std::string MUtils::GetProjectName() {
    return engine::Application::instance().dataFolder().parent_path().filename();
}

bool MUtils::CheckGUIDoubleClick(engine::Vec2 pointer, float threshold, float limitTime) {
    static double lastTime = -1e9;
    static engine::Vec2 lastPlace;
    const double now = engine::Application::instance().time().sinceStart;
    // All callers share the last time and place, so quick clicks on two neighbouring controls also
    // count as a pair.
    const bool isDouble = now - lastTime < limitTime && (pointer - lastPlace).Length() < threshold;
    lastTime = now;
    lastPlace = pointer;
    return isDouble;
}

engine::Object* MUtils::Search(engine::Object& top, std::string_view name) {
    if (top.name() == name) return &top;
    for (int i = 0; i < top.childCount(); ++i)
        if (engine::Object* const found = Search(*top.Child(i), name)) return found;
    return nullptr;
}

std::vector<std::string> MUtils::GetTypesByName(std::string_view part) {
    std::vector<std::string> names;
    // An empty part would match at position 0 of every name.
    if (part.empty()) return names;
    for (const std::string_view name : engine::ComponentNames())
        if (text::ToLower(name).find(text::ToLower(part)) != std::string::npos) names.emplace_back(name);
    return names;
}

void MUtils::setColliderEnable(engine::Object& top, bool isEnabled) {
    for (engine::BoxCollider* const collider : top.GetAllInChildren<engine::BoxCollider>())
        collider->SetEnabled(isEnabled);
}

void MUtils::AllCameraEnable(bool isEnabled) {
    for (engine::Camera* const camera : engine::Stage::Current().FindComponents<engine::Camera>())
        camera->SetEnabled(isEnabled);
}

engine::Routine MUtils::ActivateAllChildrenWithCoroutine(engine::Ref<engine::Object> top) {
    // The object can disappear during a wait, so the reference and the child count are tested
    // again after it. A child's whole subtree is done before its next sibling.
    for (int i = 0; top && i < top->childCount(); ++i) {
        top->Child(i)->SetActive(true);
        co_await engine::NextFrame();
        if (top && i < top->childCount()) co_await ActivateAllChildrenWithCoroutine(top->Child(i));
    }
}

engine::Vec2 MUtils::ToLocalPosFromScreenPos(const engine::Camera& camera, engine::Vec2 screenPos,
                                             const engine::Object& object) {
    return object.placement().Undo(camera.ScreenToWorld(screenPos)).xy();
}
engine::Vec2 MUtils::ToLocalDeltaFromScreenDelta(const engine::Camera& camera, engine::Vec2 screenDelta,
                                                 const engine::Object& object) {
    // Subtracting the two points cancels the offsets and leaves the local step for one pixel. If
    // that is (2, 2), a delta of (10, 5) gives (20, 10).
    const engine::Vec2 pixel =
        ToLocalPosFromScreenPos(camera, {1, 1}, object) - ToLocalPosFromScreenPos(camera, {0, 0}, object);
    return {screenDelta.x * pixel.x, screenDelta.y * pixel.y};
}
