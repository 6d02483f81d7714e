/*
 * Gathers handles to the colour or alpha fields of an object's components, and reads or writes
 * them through the component's class description, so no widget type is named here. The collecting
 * functions append to a list that the caller owns and go down the tree by recursion. SetColor and
 * SetAlpha build such a list and then set each entry in it.
 */
#include "engine/drawing/tint.h"

namespace engine {

void Tint::CollectOwn(std::vector<Tint>& all, const Object& object, bool alpha) {
    for (const auto& component : object.components()) {
        Tint tint;
        if (alpha) tint.m_field = component->type().FindField("alpha");
        if (!tint.m_field) {
            tint.m_field = component->type().FindField("color");
            tint.m_isAlphaOfColor = alpha;
        }
        if (!tint.m_field || !tint.m_field->IsTweenable()) continue;
        tint.m_component = component.get();
        all.push_back(tint);
    }
}

void Tint::CollectColors(std::vector<Tint>& all, const Object& object, bool withChildren) {
    CollectOwn(all, object, false);
    for (int i = 0; withChildren && i < object.childCount(); ++i) CollectColors(all, *object.Child(i), true);
}

void Tint::CollectAlphas(std::vector<Tint>& all, const Object& object) {
    // The list may already hold entries from other branches, so growth is what counts, not
    // emptiness. Once the object itself has added something, its children are left out.
    const std::size_t before = all.size();
    CollectOwn(all, object, true);
    if (all.size() != before) return;
    for (int i = 0; i < object.childCount(); ++i) CollectAlphas(all, *object.Child(i));
}

Value Tint::value() const {
    const Component* const component = m_component;
    if (!component) return {};
    const Value value = m_field->Get(*component);
    return m_isAlphaOfColor ? Value(ValueAs<Color>(value).a) : value;
}

void Tint::Set(const Value& value) const {
    Component* const component = m_component;
    if (!component) return;
    // The colour is read anew so that only its alpha changes: 0.25 set on (1, 0.5, 0, 1) gives (1,
    // 0.5, 0, 0.25).
    m_field->Set(*component, m_isAlphaOfColor
                                 ? ValueAs<Color>(m_field->Get(*component)).WithAlpha(ValueAs<float>(value))
                                 : value);
}

void SetColor(const Object& object, const Color& color, bool withChildren) {
    std::vector<Tint> all;
    Tint::CollectColors(all, object, withChildren);
    for (const Tint& tint : all) tint.Set(color);
}

void SetAlpha(const Object& object, float alpha) {
    std::vector<Tint> all;
    Tint::CollectAlphas(all, object);
    for (const Tint& tint : all) tint.Set(alpha);
}

}  // namespace engine
