// Tint reaches the colours that an object shows, for tweens and templates: sprites, labels and other widgets
// need no more for it than a field "color" in their Describe. A panel, which fades with all that hangs in it,
// has a field "alpha" as well.
#pragma once

#include <vector>

#include "engine/objects/object.h"

namespace engine {

class Tint {
public:
    // The colours of the object or of its whole tree, hidden children included.
    static void CollectColors(std::vector<Tint>& all, const Object& object, bool withChildren);
    // The alphas that fade the object: its own or, when it shows nothing, those of its children.
    static void CollectAlphas(std::vector<Tint>& all, const Object& object);

    // A Color, or a number for an alpha. Nothing happens once the tinted component is gone.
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
