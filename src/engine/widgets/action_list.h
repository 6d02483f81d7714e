// Callbacks for events of a widget. Code adds callbacks; templates name operations:
//     click="Close"                    of the nearest object upwards that offers it
//     click="/:Close|../Lamp:Flash"    of the object at that path; several are parted by "|"
#pragma once

#include "engine/objects/callback.h"
#include "engine/objects/object.h"

namespace engine {

class ActionList : public Event<> {
public:
    void AddNamed(Object& target, std::string_view operation);
    void Clear();  // also removes the template's operations

private:
    friend bool ReadField(Object& owner, std::string_view text, ActionList& value);
    friend void CopyField(const ActionList& from, ActionList& to, const CloneMap& copies);

    std::vector<std::pair<Ref<Object>, std::string>> m_named;  // for copies, which call their own objects
};

// Makes a component the current one of its kind while this object lives.
template <class T>
class Currently {
public:
    explicit Currently(T& component) : m_outer(std::exchange(T::s_current, &component)) {}
    ~Currently() { T::s_current = m_outer; }
    Currently(const Currently&) = delete;

private:
    Ref<T> m_outer;
};

}  // namespace engine
