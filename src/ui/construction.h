// Finding the roots of the screen, creating objects from templates under them, and setting up what was
// created.
#pragma once

#include <string_view>

#include "core/texts/format.h"
#include "engine/objects/callback.h"
#include "engine/objects/object.h"

namespace engine {
class Button;
class Camera;
}  // namespace engine

namespace Util {

engine::Object* GetUIRoot();         // "UI Root"
engine::Object* GetOverlayUiRoot();  // "Overlay": lies above the UI root, for toasts and indicators
engine::Camera* GetUICamera();
engine::Object* GetUIObjectOnRoot(std::string_view path);

// How a new object stands under its parent. By default it bears its template's name, at scale 1.
struct Placing {
    bool preserveLocalPosition = false;  // at the template's place relative to the parent, not to the scene
    std::string_view targetName = {};
    bool preserveLocalScale = false;
};
// Creates an object from a template; none without a template.
engine::Object* InstantiateOnWithoutTutorial(const engine::Object* original, engine::Object* parent,
                                             const Placing& placing = {});
// Creates an object together with the tutorial's marks that belong on it.
engine::Object* InstantiateOn(const engine::Object* original, engine::Object* parent,
                              const Placing& placing = {});
inline engine::Object* InstantiateOnUIRoot(const engine::Object* original, const Placing& placing = {}) {
    return InstantiateOn(original, GetUIRoot(), placing);
}
inline engine::Object* InstantiateOnOverlayUiRoot(const engine::Object* original,
                                                  const Placing& placing = {}) {
    return InstantiateOn(original, GetOverlayUiRoot(), placing);
}
// Creates an object and gives its component T.
template <class T>
T* InstantiateOn(const engine::Object* original, engine::Object* parent, const Placing& placing = {}) {
    engine::Object* const object = InstantiateOn(original, parent, placing);
    return object ? object->Get<T>() : nullptr;
}
template <class T>
T* InstantiateOnUIRoot(const engine::Object* original, const Placing& placing = {}) {
    return InstantiateOn<T>(original, GetUIRoot(), placing);
}

// Gives a list as many rows as are needed, made from the first row in its template; surplus rows are hidden.
void MakeRows(engine::Object& list, std::size_t count);

void InitLocalTransform(engine::Object* object);  // puts it at its parent's origin, upright, at scale 1

}  // namespace Util
