/*
 * Gives tile positions and rectangles their text form, reads them from XML attributes and shortens
 * an offset to one step.
 */
#include "core/int_vector2.h"

#include <pugixml.hpp>

#include "core/texts/format.h"
#include "engine/drawing/text.h"

namespace {

void ReadAttribute(const pugi::xml_node& element, const char* name, int& value) {
    // An attribute that is there but holds no number sets 0, while an absent one changes nothing.
    if (const auto attribute = element.attribute(name))
        value = text::Parse<int>(attribute.value()).value_or(0);
}

}  // namespace

IntVector2 IntVector2::Normalized() const {
    // (3, 1) has the length 3.16 and becomes (0.95, 0.32), rounded (1, 0); (2, 2) becomes (0.71,
    // 0.71), rounded (1, 1).
    const engine::Vec2 step = ToVector() / std::sqrt(static_cast<float>(SqrMagnitude()));
    return {RoundToInt(step.x), RoundToInt(step.y)};
}

std::string IntVector2::ToString() const { return Format("({0}, {1})", x, y); }
std::string IntRect::ToString() const { return Format("({0}, {1}, {2}, {3})", x, y, width, height); }

void IntVector2::ImportFromXml(const pugi::xml_node& element) {
    ReadAttribute(element, "X", x);
    ReadAttribute(element, "Y", y);
}

void IntRect::ImportFromXml(const pugi::xml_node& element) {
    ReadAttribute(element, "X", x);
    ReadAttribute(element, "Y", y);
    ReadAttribute(element, "Width", width);
    ReadAttribute(element, "Height", height);
}
