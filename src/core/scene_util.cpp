#include "core/scene_util.h"

#include "engine/graphics.h"
#include "engine/stage.h"

using engine::Object;

std::string Util::GetPath(const Object& node) {
    return node.parent() ? GetPath(*node.parent()) + "/" + node.name() : node.name();
}

float Util::GetAspectMagic() {
    const engine::Vec2 screen = engine::Graphics::Current().size();
    return std::min(1.0f, screen.x / screen.y / (16.0f / 9));
}

namespace MUtilEngine {
namespace {

void SetChildrenActive(Object& node, bool isActive) {
    for (int i = 0; i < node.childCount(); ++i) {
        const engine::Ref<Object> child = node.Child(i);
        if (child) child->SetActive(isActive);
        if (child) SetChildrenActive(*child, isActive);  // unless its hooks took it away
    }
}

}  // namespace

Object* Search(Object& node, std::string_view name) {
    if (node.name() == name) return &node;
    for (int i = 0; i < node.childCount(); ++i) {
        if (Object* const found = Search(*node.Child(i), name)) return found;
    }
    return nullptr;
}

void Activate(Object& node) {
    node.SetActive(true);
    SetChildrenActive(node, true);
}
void DeActivate(Object& node) {
    node.SetActive(false);
    SetChildrenActive(node, false);
}
void ActivateAllChildren(Object& node) { SetChildrenActive(node, true); }
void DeActivateAllChildren(Object& node) { SetChildrenActive(node, false); }

engine::Routine ActivateWithCoroutine(engine::Ref<engine::Component> component) {
    component->object().SetActive(true);
    co_await component->StartRoutine(ActivateAllChildrenWithCoroutine(&component->object()));
}
engine::Routine ActivateAllChildrenWithCoroutine(engine::Ref<Object> node) {
    const int count = node->childCount();
    for (int i = 0; i < count; ++i) {
        const engine::Ref<Object> child = node && i < node->childCount() ? node->Child(i) : nullptr;
        if (!child) co_return;
        child->SetActive(true);
        co_await engine::NextFrame();
        if (child) co_await ActivateAllChildrenWithCoroutine(child);
    }
}

void DestroyAllChidren(Object& node) {
    while (node.childCount() > 0) node.Child(0)->DestroyNow();
}
void DestroyAll(std::span<const engine::Ref<Object>> objects) {
    for (const auto& object : objects) {
        if (object) object->DestroyNow();
    }
}

void AllCameraEnable(bool isEnable) {
    for (engine::Camera* const camera : engine::Stage::Current().FindComponents<engine::Camera>()) {
        camera->SetEnabled(isEnable);
    }
}
engine::Vec3 ToLocalPosFromScreenPos(const engine::Camera& camera, engine::Vec2 screenPos,
                                     const Object& node) {
    return node.placement().Undo(camera.ScreenToWorld(screenPos));
}
engine::Vec3 ToLocalDeltaFromScreenDelta(const engine::Camera& camera, engine::Vec2 screenDelta,
                                         const Object& node) {
    const engine::Vec3 pixel =
        ToLocalPosFromScreenPos(camera, {1, 1}, node) - ToLocalPosFromScreenPos(camera, {0, 0}, node);
    return pixel.xy() * screenDelta;
}

}  // namespace MUtilEngine
