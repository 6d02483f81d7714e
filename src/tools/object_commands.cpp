#include "tools/object_commands.h"

#include "engine/drawing/text.h"
#include "tools/tool_utils.h"

using engine::Value;

namespace {

engine::Object* FindObject(std::string_view place) {
    const engine::Stage& stage = engine::Stage::Current();
    if (engine::Object* const object = stage.Find(place)) return object;
    for (const auto& root : stage.roots())
        if (engine::Object* const object = MUtils::Search(*root, place)) return object;
    return nullptr;
}

Value ToValue(std::string_view typed) {
    if (typed.empty()) return {};
    if (const auto number = text::Parse<int>(typed)) return *number;
    if (const auto number = text::Parse<float>(typed)) return *number;
    return std::string(typed);
}

std::string Written(const Value& value) {
    if (const float* const number = std::get_if<float>(&value)) return text::From(*number);
    if (const engine::Color* const color = std::get_if<engine::Color>(&value))
        return text::From(color->r) + ", " + text::From(color->g) + ", " + text::From(color->b);
    return "it can only be set";
}

}  // namespace

std::string RunObjectCommand(std::string_view typed) {
    const std::size_t colon = std::min(typed.find(':'), typed.size()), point = typed.find('.', colon);
    if (point == std::string_view::npos) return "Object:Component.member=value";
    const std::size_t equal = std::min(typed.find('=', point), typed.size());
    engine::Object* const object = FindObject(typed.substr(0, colon));
    if (!object) return "Missing Object";
    const auto component =
        std::ranges::find(object->components(), typed.substr(colon + 1, point - colon - 1),
                          [](const auto& each) -> std::string_view { return each->type().name(); });
    if (component == object->components().end()) return "Not Found";

    const engine::ComponentClass& type = (*component)->type();
    const std::string_view member = typed.substr(point + 1, equal - point - 1),
                           value = typed.substr(std::min(equal + 1, typed.size()));
    if (type.Offers(member)) {
        type.Call(**component, member, ToValue(value));
        return "Called";
    }
    const engine::ComponentClass::FieldInfo* const field = type.FindField(member);
    if (!field) return "Not Found";
    if (equal == typed.size()) return Written(field->Get(**component));
    return field->Read(**component, *object, value) ? "Changed" : "Not such a value";
}
