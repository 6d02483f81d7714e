// Holds a shared widget, such as an item's icon, inside a screen. The widget is its only child and made from
// another template.
//
//     <object name="weapon"><PrefabInstance depth="10"/><use template="Prefabs/GUIPrefabs/ItemUI"/></object>
#pragma once

#include "engine/objects/object.h"

class PrefabInstance : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type) { type.Field("depth", &PrefabInstance::m_depth); }

    engine::Object* inst() const { return object().Child(0); }
    void SetScale(engine::Vec2 scale) const {
        if (inst()) inst()->SetLocalScale(scale);
    }
    void SetRotation(float degrees) const {
        if (inst()) inst()->SetLocalRotation(degrees);
    }

    // The depth to which all widgets of the held object are moved together.
    int depth() const { return m_depth; }
    void SetDepth(int depth);

private:
    int m_depth = 0;
};

namespace PrefabInstanceUtil {

// The held object's own component of that kind; none when anything is missing.
template <class T>
T* GetComponentUI(const PrefabInstance* holder) {
    return holder && holder->inst() ? holder->inst()->Get<T>() : nullptr;
}

}  // namespace PrefabInstanceUtil
