// What a template, a tween or a platform message can reach of a component by name: fields and operations.
//
//     void LoadingUI::Describe(ComponentClass& type) {
//         type.Field("m_tips", &LoadingUI::m_tips);
//         type.Field("text", &LoadingUI::text, &LoadingUI::SetText);
//         type.Operation("Close", &LoadingUI::Close);
//     }
//     COMPONENT(LoadingUI)      // once, in its source: templates may name it
//
// A derived class that has more to tell calls its base's Describe first.
#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/name.h"
#include "engine/ref.h"
#include "engine/value.h"

namespace engine {

class Component;
class Object;

// Finds the copies of objects that are being cloned together; others stand for themselves.
class CloneMap {
public:
    Object* CopyOf(Object* original) const;
    Component* CopyOf(Component* original) const;

private:
    friend class Object;
    std::unordered_map<const Object*, Object*> m_copies;
};

// How a field's text in a template becomes its value. Overload ReadField for further types.
bool ReadField(Object& owner, std::string_view text, bool& value);
bool ReadField(Object& owner, std::string_view text, int& value);
bool ReadField(Object& owner, std::string_view text, float& value);
bool ReadField(Object& owner, std::string_view text, std::string& value);
bool ReadField(Object& owner, std::string_view text, Name& value);
bool ReadField(Object& owner, std::string_view text, Vec2& value);   // "x,y"
bool ReadField(Object& owner, std::string_view text, Vec3& value);   // "x,y" or "x,y,z"
bool ReadField(Object& owner, std::string_view text, Color& value);  // "RRGGBB" or "RRGGBBAA"
bool ReadField(Object& owner, std::string_view text, Rect& value);   // "x,y,width,height"
// A path from the owner: "Bg/btn_yes", "." itself, ".." its parent, "/Bg" from the top of the template.
bool ReadField(Object& owner, std::string_view text, Ref<Object>& value);
Object* FindFrom(Object& owner, std::string_view path);
Component* FindComponent(Object& object, const std::function<bool(Component&)>& matches);

template <std::derived_from<Component> T>
bool ReadField(Object& owner, std::string_view text, Ref<T>& value) {
    Object* const object = FindFrom(owner, text);
    value = object ? dynamic_cast<T*>(
                         FindComponent(*object, [](Component& c) { return dynamic_cast<T*>(&c) != nullptr; }))
                   : nullptr;
    return value != nullptr;
}
// An enumeration by its number, unless its own ReadField knows names.
template <class T>
concept AnyEnum = std::is_enum_v<T>;
template <AnyEnum T>
bool ReadField(Object& owner, std::string_view text, T& value) {
    int number = 0;
    if (!ReadField(owner, text, number)) return false;
    value = static_cast<T>(number);
    return true;
}
// … such as one whose numbers are the places of these names.
int PlaceOf(std::string_view text, std::initializer_list<std::string_view> names);
template <class T>
bool ReadNamed(std::string_view text, std::initializer_list<std::string_view> names, T& value) {
    const int place = PlaceOf(text, names);
    value = static_cast<T>(std::max(place, 0));
    return place >= 0;
}
template <class T>
bool ReadField(Object& owner, std::string_view text, std::optional<T>& value) {
    return ReadField(owner, text, value.emplace());
}
// Entries parted by "|".
template <class T>
bool ReadField(Object& owner, std::string_view text, std::vector<T>& values) {
    values.clear();
    bool good = true;
    while (!text.empty()) {
        const std::size_t end = text.find('|');
        T value{};
        good &= ReadField(owner, text.substr(0, end), value);
        values.push_back(std::move(value));
        text = end == std::string_view::npos ? std::string_view() : text.substr(end + 1);
    }
    return good;
}

template <class T>
void CopyField(const T& from, T& to, const CloneMap&) {
    to = from;
}
template <class T>
void CopyField(const Ref<T>& from, Ref<T>& to, const CloneMap& copies) {
    to = static_cast<T*>(copies.CopyOf(from.get()));
}
template <class T>
void CopyField(const std::vector<Ref<T>>& from, std::vector<Ref<T>>& to, const CloneMap& copies) {
    to.resize(from.size());
    for (std::size_t i = 0; i < from.size(); ++i) CopyField(from[i], to[i], copies);
}

namespace detail {

// "CentralTimer", with its namespaces.
template <class T>
std::string_view TypeName() {
    constexpr std::string_view text = __PRETTY_FUNCTION__;  // "… [T = CentralTimer]"
    constexpr std::size_t begin = text.find("T = ") + 4;
    return text.substr(begin, text.size() - begin - 1);
}

}  // namespace detail

class ComponentClass {
public:
    struct FieldInfo {
        std::string name;
        std::function<bool(Component&, Object& owner, std::string_view text)> read;
        std::function<void(const Component& from, Component& to, const CloneMap&)> copy;
        // What tweens change: only numbers and colours have these.
        std::function<Value(const Component&)> get = {};
        std::function<void(Component&, const Value&)> set = {};
    };
    template <class T>
    static constexpr bool isTweenable = std::same_as<T, float> || std::same_as<T, Color>;

    // A member that needs no call when it changes.
    template <class C, class T>
    void Field(std::string_view name, T C::*member) {
        m_fields.push_back({std::string(name),
                            [member](Component& component, Object& owner, std::string_view text) {
                                return ReadField(owner, text, static_cast<C&>(component).*member);
                            },
                            [member](const Component& from, Component& to, const CloneMap& copies) {
                                CopyField(static_cast<const C&>(from).*member, static_cast<C&>(to).*member,
                                          copies);
                            }});
        if constexpr (isTweenable<T>) {
            m_fields.back().get = [member](const Component& component) -> Value {
                return static_cast<const C&>(component).*member;
            };
            m_fields.back().set = [member](Component& component, const Value& value) {
                static_cast<C&>(component).*member = ValueAs<T>(value);
            };
        }
    }
    // What copies take over, though no template can tell it.
    template <class C, class T>
    void Copied(T C::*member) {
        m_fields.push_back({"", [](Component&, Object&, std::string_view) { return false; },
                            [member](const Component& from, Component& to, const CloneMap& copies) {
                                CopyField(static_cast<const C&>(from).*member, static_cast<C&>(to).*member,
                                          copies);
                            }});
    }
    // A member of a member.
    template <class C, class Part, class T>
    void Field(std::string_view name, Part C::*part, T Part::*member) {
        m_fields.push_back({std::string(name),
                            [part, member](Component& component, Object& owner, std::string_view text) {
                                return ReadField(owner, text, static_cast<C&>(component).*part.*member);
                            },
                            [part, member](const Component& from, Component& to, const CloneMap& copies) {
                                CopyField(static_cast<const C&>(from).*part.*member,
                                          static_cast<C&>(to).*part.*member, copies);
                            }});
        if constexpr (isTweenable<T>) {
            m_fields.back().get = [part, member](const Component& component) -> Value {
                return static_cast<const C&>(component).*part.*member;
            };
            m_fields.back().set = [part, member](Component& component, const Value& value) {
                static_cast<C&>(component).*part.*member = ValueAs<T>(value);
            };
        }
    }
    // A property with a getter and a setter.
    template <class C, class Got, class Set>
    void Field(std::string_view name, Got (C::*get)() const, void (C::*set)(Set)) {
        using Given = std::remove_cvref_t<Set>;
        using T = std::conditional_t<std::same_as<Given, std::string_view>, std::string, Given>;
        m_fields.push_back({std::string(name),
                            [set](Component& component, Object& owner, std::string_view text) {
                                T value{};
                                if (!ReadField(owner, text, value)) return false;
                                (static_cast<C&>(component).*set)(value);
                                return true;
                            },
                            [get, set](const Component& from, Component& to, const CloneMap& copies) {
                                T value{};
                                CopyField(T((static_cast<const C&>(from).*get)()), value, copies);
                                (static_cast<C&>(to).*set)(value);
                            }});
        if constexpr (isTweenable<T>) {
            m_fields.back().get = [get](const Component& component) -> Value {
                return (static_cast<const C&>(component).*get)();
            };
            m_fields.back().set = [set](Component& component, const Value& value) {
                (static_cast<C&>(component).*set)(ValueAs<T>(value));
            };
        }
    }
    // Something to call by name, with one argument or none.
    template <class C, class Result>
    void Operation(std::string_view name, Result (C::*operation)()) {
        m_operations.push_back({std::string(name), [operation](Component& component, const Value&) {
                                    (static_cast<C&>(component).*operation)();
                                }});
    }
    template <class C, class Result, class Argument>
    void Operation(std::string_view name, Result (C::*operation)(Argument)) {
        m_operations.push_back({std::string(name), [operation](Component& component, const Value& argument) {
                                    (static_cast<C&>(component).*
                                     operation)(ValueAs<std::remove_cvref_t<Argument>>(argument));
                                }});
    }

    const std::string& name() const { return m_name; }
    const FieldInfo* FindField(std::string_view name) const;
    const std::vector<FieldInfo>& fields() const { return m_fields; }
    bool Offers(std::string_view operation) const;
    // Calls the operation; answers whether there is one.
    bool Call(Component& component, std::string_view name, const Value& argument) const;
    std::unique_ptr<Component> Make() const { return m_make(); }
    // Whether the component is of this class or of one derived from it.
    bool Covers(const Component& component) const { return m_covers(component); }

    template <class T>
    static ComponentClass& Of() {
        static ComponentClass& type = Create<T>();
        return type;
    }
    static const ComponentClass* Find(std::string_view name);

    // Which of the per-frame hooks the class has.
    bool updates = false, lateUpdates = false, fixedUpdates = false;

private:
    struct OperationInfo {
        std::string name;
        std::function<void(Component&, const Value&)> call;
    };

    template <class T>
    static ComponentClass& Create();
    template <class T>
    friend bool RegisterComponent(const char* name);
    static void Register(const char* name, ComponentClass& type);

    std::string m_name;
    std::function<std::unique_ptr<Component>()> m_make;
    bool (*m_covers)(const Component&) = nullptr;
    std::vector<FieldInfo> m_fields;
    std::vector<OperationInfo> m_operations;
};

template <class T>
bool RegisterComponent(const char* name) {
    ComponentClass::Register(name, ComponentClass::Of<T>());
    return true;
}

}  // namespace engine

#define COMPONENT(Type) \
    [[maybe_unused]] static const bool registered##Type = ::engine::RegisterComponent<Type>(#Type);
