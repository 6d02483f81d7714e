/*
 * Finds the UI roots by name and creates objects under them from templates. The InstantiateOn
 * variants all end in InstantiateOnWithoutTutorial, which prepares a clone completely before the
 * stage adopts it; the tutorial check follows on the finished object. MakeRows builds on the same
 * function to grow a list from its own first row.
 */
#include "ui/construction.h"

#include "engine/drawing/camera.h"
#include "engine/objects/stage.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/scroll_view.h"
#include "ui/navigation/tutorial_ui_controller.h"

namespace Util {
namespace {

// Finds a root of the current scene, and looks it up again when the scene has changed.
engine::Object* FindRoot(engine::Ref<engine::Object>& known, std::string_view name) {
    if (!known) known = engine::Stage::Current().Find(name);
    return known;
}

}  // namespace

engine::Object* GetUIRoot() {
    static engine::Ref<engine::Object> root;
    return FindRoot(root, "UI Root");
}

engine::Object* GetOverlayUiRoot() {
    static engine::Ref<engine::Object> root;
    return FindRoot(root, "Overlay");
}

engine::Camera* GetUICamera() {
    engine::Object* const camera = GetUIObjectOnRoot("Camera");
    return camera ? camera->Get<engine::Camera>() : nullptr;
}

engine::Object* GetUIObjectOnRoot(std::string_view path) {
    engine::Object* const root = GetUIRoot();
    return root ? root->Find(path) : nullptr;
}

engine::Object* InstantiateOnWithoutTutorial(const engine::Object* original, engine::Object* parent,
                                             const Placing& placing) {
    if (!original) return nullptr;
    // The copy gets its parent, place and name before its first hook runs.
    auto copy = original->Clone();
    if (!placing.targetName.empty()) copy->SetName(placing.targetName);
    if (!placing.preserveLocalScale) copy->SetLocalScale({1, 1});
    // The template's position is read as a place in the scene and converted to the parent's space.
    // Under an unturned, unscaled parent at 100, 0, a template at 30, 0 gets the local position
    // -70, 0.
    if (parent && !placing.preserveLocalPosition)
        copy->SetLocalPosition(parent->placement().Undo(original->localPosition()));
    return engine::Stage::Current().Adopt(std::move(copy), parent);
}

engine::Object* InstantiateOn(const engine::Object* original, engine::Object* parent,
                              const Placing& placing) {
    engine::Object* const object = InstantiateOnWithoutTutorial(original, parent, placing);
    if (object) TutorialUIController::CheckUITutorial(*object);
    return object;
}

void MakeRows(engine::Object& list, std::size_t count) {
    // The first row serves as the template, so an empty list can't grow.
    if (list.childCount() == 0) return;
    // New rows are named by their index: a list with one row that needs three gets "1" and "2".
    // Surplus rows are hidden below rather than destroyed, so a later call can use them again.
    while (static_cast<std::size_t>(list.childCount()) < count)
        InstantiateOnWithoutTutorial(list.Child(0), &list, {.targetName = std::to_string(list.childCount())});
    for (int i = 0; i < static_cast<int>(list.childCount()); ++i)
        list.Child(i)->SetActive(static_cast<std::size_t>(i) < count);
    // The grid comes after the rows have been switched on or off, and the view is reset last, when
    // the layout is settled.
    if (auto* const grid = list.Get<engine::Grid>()) grid->Reposition();
    if (auto* const view = list.GetInParents<engine::ScrollView>()) view->ResetPosition();
}

void InitLocalTransform(engine::Object* object) {
    if (!object) return;
    object->SetLocalPosition({});
    object->SetLocalRotation(0);
    object->SetLocalScale({1, 1});
}

}  // namespace Util
