/*
 * Takes a typed line apart into object, component, member and value, finds the live object on the
 * current stage, and then calls an operation or shows or sets a field. Operations come first, so
 * one that shares its name with a field hides that field. What can't be found is answered with a
 * short text, and only a field that was asked for also fills the answer's value.
 */
#include "tools/object_commands.h"

#include "engine/drawing/text.h"
#include "tools/colors.h"
#include "tools/tool_utils.h"

using engine::Value;

namespace {

engine::Object* FindObject(std::string_view place) {
    const engine::Stage& stage = engine::Stage::Current();
    // The stage's own lookup goes first. Only when it finds nothing are the roots searched in
    // turn, and the first hit is taken, so a full path is the surer way to one of several objects
    // with the same name.
    if (engine::Object* const object = stage.Find(place)) return object;
    for (const auto& root : stage.roots())
        if (engine::Object* const object = MUtils::Search(*root, place)) return object;
    return nullptr;
}

Value ToValue(std::string_view typed) {
    if (typed.empty()) return {};
    // Whole numbers are tried first because "600" would also pass as a float. What is no number
    // stays text, even "true". Only operations get their value this way; fields read the typed
    // text themselves.
    if (const auto number = text::Parse<int>(typed)) return *number;
    if (const auto number = text::Parse<float>(typed)) return *number;
    return std::string(typed);
}

// Writes values as they are typed to set them.
struct Writer {
    std::string operator()(std::monostate) const { return "it can only be set"; }
    std::string operator()(bool value) const { return value ? "true" : "false"; }
    std::string operator()(int value) const { return text::From(value); }
    std::string operator()(float value) const { return text::From(value); }
    std::string operator()(const std::string& value) const { return value; }
    std::string operator()(const engine::Color& value) const { return MUtilColor::ToHex(value); }
    std::string operator()(const engine::Ref<engine::Object>& value) const {
        return value ? value->name() : "none";
    }
    std::string operator()(const engine::Vec3& value) const {
        // The third number is left out when it is 0, so a size shows as "600,400". The rectangle
        // below relies on this to come out as four numbers.
        return text::From(value.x) + "," + text::From(value.y) +
               (value.z == 0 ? "" : "," + text::From(value.z));
    }
    std::string operator()(const engine::Rect& value) const {
        return (*this)(engine::Vec3(value.x, value.y)) + "," +
               (*this)(engine::Vec3(value.width, value.height));
    }
};

std::string ListFields(const engine::Component& component) {
    std::string list;
    // Fields without a name are passed over, as nobody could type them.
    for (const auto* const field : component.type().fields())
        if (!field->name().empty())
            list += field->name() + "=" + std::visit(Writer(), field->Get(component)) + "\n";
    return list;
}

}  // namespace

ObjectAnswer RunObjectCommand(std::string_view typed) {
    const std::size_t colon = typed.find(':');
    if (colon == std::string_view::npos) return {"Object:Component.member=value"};
    // Each search starts where the last one ended, so a point in the object's name or a second "="
    // in the value does no harm. In "UI Root/Setting:Sprite.size=600,400" the colon is at 15, the
    // point at 22 and the "=" at 27. A missing sign counts as the end of the text.
    const std::size_t point = std::min(typed.find('.', colon), typed.size()),
                      equal = std::min(typed.find('=', point), typed.size());
    engine::Object* const object = FindObject(typed.substr(0, colon));
    if (!object) return {"Missing Object"};
    const auto component =
        std::ranges::find(object->components(), typed.substr(colon + 1, point - colon - 1),
                          [](const auto& each) -> std::string_view { return each->type().name(); });
    if (component == object->components().end()) return {"Not Found"};
    if (point == typed.size()) return {ListFields(**component)};

    const engine::ComponentClass& type = (*component)->type();
    const std::string_view member = typed.substr(point + 1, equal - point - 1),
                           value = typed.substr(std::min(equal + 1, typed.size()));
    if (type.Offers(member)) {
        type.Call(**component, member, ToValue(value));
        return {"Called"};
    }
    const engine::ComponentClass::FieldInfo* const field = type.FindField(member);
    if (!field) return {"Not Found"};
    // Without "=" the field is shown. "size=" is already an attempt to set it, with an empty text.
    if (equal == typed.size()) {
        const Value told = field->Get(**component);
        return {std::visit(Writer(), told), told};
    }
    return {field->Read(**component, *object, value) ? "Changed" : "Not such a value"};
}
