// The description of a component class: the fields and operations that templates, tweens and platform
// messages can reach by name.
//
//     void LoadingUI::Describe(ComponentClass& type) {
//         type.Field("m_tips", &LoadingUI::m_tips);
//         type.Field("text", &LoadingUI::text, &LoadingUI::SetText);
//         type.Operation("Close", &LoadingUI::Close);
//     }
//     COMPONENT(LoadingUI)      // once, in its source: templates may name it
//
// A derived class that has more to tell calls its base's Describe first; of two members with one name the
// derived class's counts.
#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/objects/name.h"
#include "engine/objects/ref.h"
#include "engine/objects/value.h"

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
// An enumeration whose numbers are the places of these names.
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

// A field's value for those who don't know its type: an enumeration as its number. None for other types that
// Value lacks.
template <class T>
Value TellField(const T& value) {
    if constexpr (std::is_enum_v<T>) return static_cast<int>(value);
    if constexpr (std::same_as<T, Name>) return value.text();
    if constexpr (std::same_as<T, Vec2>) return Vec3(value);
    if constexpr (std::constructible_from<Value, std::in_place_type_t<T>, const T&>) return value;
    return {};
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
    class FieldInfo {
    public:
        const std::string& name() const { return m_name; }
        virtual bool Read(Component& component, Object& owner, std::string_view text) const = 0;
        virtual void Copy(const Component& from, Component& to, const CloneMap& copies) const = 0;
        virtual Value Get(const Component& component) const = 0;  // see TellField
        // Tweens can only change numbers and colours.
        virtual bool IsTweenable() const = 0;
        virtual void Set(Component& component, const Value& value) const = 0;

    protected:
        ~FieldInfo() = default;

    private:
        friend class ComponentClass;
        std::string m_name;
    };

    // A member that is set without a call.
    template <class C, class T>
    void Field(std::string_view name, T C::*member) {
        AddMember<C, T>(
            name, [member](auto& component) -> auto& { return component.*member; });
    }
    // A member of a member.
    template <class C, class Part, class T>
    void Field(std::string_view name, Part C::*part, T Part::*member) {
        AddMember<C, T>(
            name, [ part, member ](auto& component) -> auto& { return component.*part.*member; });
    }
    // A property with a getter and a setter.
    template <class C, class Got, class Set>
    void Field(std::string_view name, Got (C::*get)() const, void (C::*set)(Set)) {
        Add(name, new Property<C, Got, Set>(get, set));
    }
    // A member that copies take over, though no template can name it.
    template <class C, class T>
    void Copied(T C::*member) {
        Add("", new Hidden<C, T>(member));
    }
    // Something to call by name, with one argument or none.
    template <class C, class Result>
    void Operation(std::string_view name, Result (C::*operation)()) {
        AddCall<C>(name, [operation](C& component, const Value&) { (component.*operation)(); });
    }
    template <class C, class Result, class Argument>
    void Operation(std::string_view name, Result (C::*operation)(Argument)) {
        AddCall<C>(name, [operation](C& component, const Value& argument) {
            (component.*operation)(ValueAs<std::remove_cvref_t<Argument>>(argument));
        });
    }

    const std::string& name() const { return m_name; }
    const FieldInfo* FindField(std::string_view name) const;
    const std::vector<const FieldInfo*>& fields() const { return m_fields; }
    bool Offers(std::string_view operation) const;
    // Calls the operation; answers whether there is one.
    bool Call(Component& component, std::string_view name, const Value& argument) const;
    std::unique_ptr<Component> Make() const;
    // Whether the component is of this class or of one derived from it.
    bool Covers(const Component& component) const { return m_covers(component); }

    template <class T>
    static ComponentClass& Of() {
        static ComponentClass& type = Create<T>();
        return type;
    }
    static const ComponentClass* Find(std::string_view name);

    // The per-frame hooks that the class has.
    bool updates = false, lateUpdates = false, fixedUpdates = false;

private:
    // Every source that names a component's class compiles these templates for each of its fields: whatever
    // can do without their types stands in the source file.
    struct OperationInfo {
        std::string name;
        virtual void Call(Component& component, const Value& argument) const = 0;

    protected:
        ~OperationInfo() = default;
    };
    template <class C, class Does>
    struct OperationOf final : OperationInfo {
        explicit OperationOf(Does does) : does(does) {}
        void Call(Component& component, const Value& argument) const override {
            does(static_cast<C&>(component), argument);
        }
        Does does;
    };

    template <class T>
    static constexpr bool isTweenable = std::same_as<T, float> || std::same_as<T, Color>;

    template <class C, class T, class Reach>
    struct Member final : FieldInfo {
        explicit Member(Reach reach) : reach(reach) {}
        bool Read(Component& component, Object& owner, std::string_view text) const override {
            return ReadField(owner, text, reach(static_cast<C&>(component)));
        }
        void Copy(const Component& from, Component& to, const CloneMap& copies) const override {
            CopyField(reach(static_cast<const C&>(from)), reach(static_cast<C&>(to)), copies);
        }
        Value Get(const Component& component) const override {
            return TellField<T>(reach(static_cast<const C&>(component)));
        }
        bool IsTweenable() const override { return isTweenable<T>; }
        void Set(Component& component, const Value& value) const override {
            if constexpr (isTweenable<T>) reach(static_cast<C&>(component)) = ValueAs<T>(value);
        }
        Reach reach;
    };
    template <class C, class Got, class Given>
    struct Property final : FieldInfo {
        using Plain = std::remove_cvref_t<Given>;
        using T = std::conditional_t<std::same_as<Plain, std::string_view>, std::string, Plain>;

        Property(Got (C::*get)() const, void (C::*set)(Given)) : get(get), set(set) {}
        bool Read(Component& component, Object& owner, std::string_view text) const override {
            T value{};
            if (!ReadField(owner, text, value)) return false;
            (static_cast<C&>(component).*set)(value);
            return true;
        }
        void Copy(const Component& from, Component& to, const CloneMap& copies) const override {
            T value{};
            CopyField(T((static_cast<const C&>(from).*get)()), value, copies);
            (static_cast<C&>(to).*set)(value);
        }
        Value Get(const Component& component) const override {
            return TellField<T>(T((static_cast<const C&>(component).*get)()));
        }
        bool IsTweenable() const override { return isTweenable<T>; }
        void Set(Component& component, const Value& value) const override {
            if constexpr (isTweenable<T>) (static_cast<C&>(component).*set)(ValueAs<T>(value));
        }
        Got (C::*get)() const;
        void (C::*set)(Given);
    };
    template <class C, class T>
    struct Hidden final : FieldInfo {
        explicit Hidden(T C::*member) : member(member) {}
        bool Read(Component&, Object&, std::string_view) const override { return false; }
        void Copy(const Component& from, Component& to, const CloneMap& copies) const override {
            CopyField(static_cast<const C&>(from).*member, static_cast<C&>(to).*member, copies);
        }
        Value Get(const Component&) const override { return {}; }
        bool IsTweenable() const override { return false; }
        void Set(Component&, const Value&) const override {}
        T C::*member;
    };

    using Maker = Component* (*)();
    using Test = bool (*)(const Component&);
    ComponentClass(std::string_view name, Maker make, Test covers);
    template <class T>
    static ComponentClass& Create();
    template <class T>
    friend bool RegisterComponent(const char* name);
    static void Register(const char* name, ComponentClass& type);

    template <class C, class T, class Reach>
    void AddMember(std::string_view name, Reach reach) {
        Add(name, new Member<C, T, Reach>(reach));
    }
    template <class C, class Does>
    void AddCall(std::string_view name, Does does) {
        Add(name, new OperationOf<C, Does>(does));
    }
    void Add(std::string_view name, FieldInfo* field);
    void Add(std::string_view name, OperationInfo* operation);

    std::string m_name;
    Maker m_make;
    Test m_covers;
    // Classes live as long as the process, and their fields with them.
    std::vector<const FieldInfo*> m_fields;
    std::vector<const OperationInfo*> m_operations;
};

template <class T>
bool RegisterComponent(const char* name) {
    ComponentClass::Register(name, ComponentClass::Of<T>());
    return true;
}

}  // namespace engine

#define COMPONENT(Type) \
    [[maybe_unused]] static const bool registered##Type = ::engine::RegisterComponent<Type>(#Type);
