/*
 * Keeps the component classes in a table by name and turns template text into field values. Each
 * COMPONENT line enters its class during static initialization, and Find looks it up later. A
 * class lists its fields and operations in the order they were described, and FindField and Call
 * search from the back so that the latest of a name counts. CloneMap redirects references between
 * objects that are cloned together.
 */
#include "engine/objects/component_class.h"

#include "engine/objects/component_names.h"

#include <charconv>
#include <cstdio>

#include "engine/log.h"
#include "engine/objects/object.h"

namespace engine {
namespace {

// Made on first use, because sources register their classes during static initialization, in an
// order across sources that the language leaves open; a plain global might not be constructed yet.
std::unordered_map<std::string_view, ComponentClass*>& Registered() {
    static std::unordered_map<std::string_view, ComponentClass*> all;
    return all;
}

// The whole text must be a number, apart from leading spaces, which from_chars doesn't skip
// itself. On false the value may still have changed: 1.5 read as an int stores 1 and then fails on
// the rest.
template <class Number>
bool ReadNumber(std::string_view text, Number& value) {
    while (!text.empty() && text.front() == ' ') text.remove_prefix(1);
    const auto result = std::from_chars(text.data(), text.data() + text.size(), value);
    return result.ec == std::errc() && result.ptr == text.data() + text.size();
}

// Reads numbers parted by commas; answers how many there were, none when one is no number.
int ReadNumbers(std::string_view text, std::span<float> numbers) {
    int count = 0;
    while (!text.empty()) {
        const std::size_t end = text.find(',');
        // A number too many fails like an unreadable one: 1,2,3 for two places gives 0. The count
        // is checked first, which keeps the index inside the span. A comma at the end is accepted.
        if (count == static_cast<int>(numbers.size()) || !ReadNumber(text.substr(0, end), numbers[count]))
            return 0;
        ++count;
        text = end == std::string_view::npos ? std::string_view() : text.substr(end + 1);
    }
    return count;
}

}  // namespace

ComponentClass::ComponentClass(std::string_view name, Maker make, Test covers)
    : m_name(name), m_make(make), m_covers(covers) {}

std::unique_ptr<Component> ComponentClass::Make() const { return std::unique_ptr<Component>(m_make()); }

void ComponentClass::Add(std::string_view name, FieldInfo* field) {
    field->m_name = name;
    m_fields.push_back(field);
}

void ComponentClass::Add(std::string_view name, OperationInfo* operation) {
    operation->name = name;
    m_operations.push_back(operation);
}

void ComponentClass::Register(const char* name, ComponentClass& type) {
    // The table's key is a view into m_name, so the name is set before the entry is made and must
    // not change afterwards.
    type.m_name = name;
    if (Registered().emplace(type.m_name, &type).second) return;
    // Which of the two classes templates get would depend on the linker.
    std::fprintf(stderr, "two components are called %s\n", name);
    std::abort();
}

std::vector<std::string_view> ComponentNames() {
    std::vector<std::string_view> names;
    for (const auto& [name, type] : Registered()) names.push_back(name);
    std::ranges::sort(names);
    return names;
}

const ComponentClass* ComponentClass::Find(std::string_view name) {
    const auto found = Registered().find(name);
    return found == Registered().end() ? nullptr : found->second;
}

const ComponentClass::FieldInfo* ComponentClass::FindField(std::string_view name) const {
    const auto found = std::find_if(m_fields.rbegin(), m_fields.rend(),
                                    [=](const FieldInfo* field) { return field->name() == name; });
    return found == m_fields.rend() ? nullptr : *found;
}

bool ComponentClass::Offers(std::string_view operation) const {
    return std::ranges::find(m_operations, operation, &OperationInfo::name) != m_operations.end();
}

bool ComponentClass::Call(Component& component, std::string_view name, const Value& argument) const {
    // an operation of the derived class stands behind its base's
    for (std::size_t i = m_operations.size(); i-- > 0;) {
        if (m_operations[i]->name != name) continue;
        // Guard logs an exception and goes on, so the answer true tells that the operation exists,
        // not that it succeeded.
        Guard(name, [&] { m_operations[i]->Call(component, argument); });
        return true;
    }
    return false;
}

Object* CloneMap::CopyOf(Object* original) const {
    const auto found = m_copies.find(original);
    return found == m_copies.end() ? original : found->second;
}

Component* CloneMap::CopyOf(Component* original) const {
    if (!original) return nullptr;
    const Object& owner = original->object();
    const auto found = m_copies.find(&owner);
    if (found == m_copies.end()) return original;
    const auto place = std::ranges::find(owner.components(), original, &std::unique_ptr<Component>::get);
    // The copy's component is taken from the same place in its list, so a clone must hold its
    // components in the original's order.
    return found->second->components()[static_cast<std::size_t>(place - owner.components().begin())].get();
}

Object* FindFrom(Object& owner, std::string_view path) {
    Object* from = &owner;
    if (path.starts_with('/')) {
        from = owner.top();
        path.remove_prefix(1);
    }
    // Each step up removes three characters, or what is left: ../../Bg climbs twice and leaves Bg
    // for Find, while .. alone leaves nothing and gives the parent. A null parent ends the climb
    // and is the answer.
    while (from && (path == "." || path == ".." || path.starts_with("../"))) {
        if (path == ".") return from;
        from = from->parent();
        path.remove_prefix(std::min<std::size_t>(path.size(), 3));
    }
    return !from || path.empty() ? from : from->Find(path);
}

Component* FindComponent(Object& object, const std::function<bool(Component&)>& matches) {
    for (const auto& component : object.components())
        if (matches(*component)) return component.get();
    return nullptr;
}

int PlaceOf(std::string_view text, std::initializer_list<std::string_view> names) {
    const auto found = std::ranges::find_if(names, [&](auto name) { return SameLetters(name, text); });
    return found == names.end() ? -1 : static_cast<int>(found - names.begin());
}

bool ReadField(Object&, std::string_view text, bool& value) {
    value = text == "true" || text == "1";
    return value || text == "false" || text == "0";
}
bool ReadField(Object&, std::string_view text, int& value) { return ReadNumber(text, value); }
bool ReadField(Object&, std::string_view text, float& value) { return ReadNumber(text, value); }
bool ReadField(Object&, std::string_view text, std::string& value) {
    value = text;
    return true;
}
bool ReadField(Object&, std::string_view text, Name& value) {
    value = text;
    return true;
}
bool ReadField(Object&, std::string_view text, Vec2& value) {
    float n[2];
    if (ReadNumbers(text, n) != 2) return false;
    value = {n[0], n[1]};
    return true;
}
bool ReadField(Object&, std::string_view text, Vec3& value) {
    // The zeros supply a z that isn't given: 3,4 becomes 3,4,0.
    float n[3] = {};
    if (ReadNumbers(text, n) < 2) return false;
    value = {n[0], n[1], n[2]};
    return true;
}
bool ReadField(Object&, std::string_view text, Rect& value) {
    float n[4];
    if (ReadNumbers(text, n) != 4) return false;
    value = {n[0], n[1], n[2], n[3]};
    return true;
}
bool ReadField(Object&, std::string_view text, Color& value) {
    std::uint32_t digits = 0;
    const auto result = std::from_chars(text.data(), text.data() + text.size(), digits, 16);
    // When no digit can be read, ptr stays at the start, so comparing it with the end catches that
    // too. Eight hex digits can't overflow 32 bits.
    if (result.ptr != text.data() + text.size() || (text.size() != 6 && text.size() != 8)) return false;
    // Six digits get an opaque alpha: FF8000 becomes FF8000FF, which gives 1, about 0.502, 0 and
    // 1.
    if (text.size() == 6) digits = digits << 8 | 0xFF;
    value = {static_cast<float>(digits >> 24) / 255, static_cast<float>(digits >> 16 & 0xFF) / 255,
             static_cast<float>(digits >> 8 & 0xFF) / 255, static_cast<float>(digits & 0xFF) / 255};
    return true;
}
bool ReadField(Object& owner, std::string_view text, Ref<Object>& value) {
    // A path that leads nowhere sets the reference to null; the earlier target isn't kept.
    value = FindFrom(owner, text);
    return value != nullptr;
}

}  // namespace engine
