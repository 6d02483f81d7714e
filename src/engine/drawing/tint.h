// What tweens and templates reach of the colours that an object shows, whatever shows them: sprites, labels
// and other widgets need no more for it than a field "color" in their Describe. One that fades as a whole
// with what hangs in it, such as a panel, has a field "alpha" as well.
#pragma once

#include <vector>

#include "engine/objects/object.h"

namespace engine {

class Tint {
public:
    // The colours of the object or of its whole tree, hidden children included.
    static void CollectColors(std::vector<Tint>& all, const Object& object, bool withChildren);
    // What fades the object: itself or, when it shows nothing, each of its children.
    static void CollectAlphas(std::vector<Tint>& all, const Object& object);

    // A Color, or a number for an alpha. Nothing happens once the component is gone.
    Value value() const;
    void Set(const Value& value) const;

private:
    static void CollectOwn(std::vector<Tint>& all, const Object& object, bool alpha);

    Ref<Component> m_component;
    const ComponentClass::FieldInfo* m_field = nullptr;
    bool m_isAlphaOfColor = false;
};

// Sets the colour of the object or of its whole tree, or how opaque it is.
void SetColor(const Object& object, const Color& color, bool withChildren);
void SetAlpha(const Object& object, float alpha);

}  // namespace engine
