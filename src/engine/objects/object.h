// The tree of scene objects and the components on them.
//
// A component is made by object.Add<T>() and lives through these hooks, in this order:
//   OnCreated      once, when its object is first active in the hierarchy (inside Add for an active object)
//   OnEnabled      whenever it becomes active and enabled
//   OnStarted      before its first update, in the order in which the created hooks ran
//   OnFixedUpdate, OnUpdate, OnLateUpdate
//   OnDisabled     whenever it stops being active and enabled
//   OnDestroyed    once; until it returns, the object counts as live
// An exception that leaves a hook is logged and ends that hook only.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math.h"
#include "engine/objects/component_class.h"
#include "engine/objects/name.h"
#include "engine/objects/ref.h"
#include "engine/objects/routine.h"
#include "engine/objects/value.h"

namespace engine {

class Object;
class Stage;

class Component : public Living {
public:
    Component() = default;
    Component(const Component&) = delete;
    virtual ~Component() = default;

    virtual void OnCreated() {}
    virtual void OnEnabled() {}
    virtual void OnStarted() {}
    virtual void OnFixedUpdate() {}
    virtual void OnUpdate() {}
    virtual void OnLateUpdate() {}
    virtual void OnDisabled() {}
    virtual void OnDestroyed() {}
    virtual void OnApplicationPause(bool) {}
    virtual void OnApplicationFocus(bool) {}
    virtual void OnApplicationQuit() {}

    // Hooks for base classes, which leave the hooks above to the classes that derive from them: OnAlive comes
    // before the created and after the destroyed hook, OnAwake before the enabled and after the disabled one.
    // Only overrides of OnAlive and OnAwake call their base's. A base class overrides other hooks as `final`.
    virtual void OnAlive(bool) {}
    virtual void OnAwake(bool) {}

    Object& object() const { return *m_object; }
    const ComponentClass& type() const { return *m_class; }

    // The component's own switch; IsActive also asks the hierarchy.
    bool IsEnabled() const { return m_enabled; }
    void SetEnabled(bool enabled);
    bool IsActive() const;

    // Runs the routine up to its first wait; it ends with this component and when its object goes inactive. A
    // component that is only switched off runs its routines all the same.
    RoutineHandle StartRoutine(Routine routine);
    void StopAllRoutines();

    // Removes the component at the end of the frame, or now.
    void Destroy();
    void DestroyNow();

private:
    friend class Object;
    friend class Stage;

    void Wake();  // runs the created and enabled hooks that are due
    void Sleep();
    void Die();

    Object* m_object = nullptr;
    const ComponentClass* m_class = nullptr;
    bool m_enabled = true;
    bool m_created = false;
    bool m_awake = false;  // between the enabled and the disabled hook
    bool m_started = false;
    bool m_dying = false;  // from its destroyed hook on
    bool m_dead = false;
    bool m_hostsRoutines = false;
};

class Object final : public Living {
public:
    // An object outside of any scene, such as a template: nothing runs on it. Stage::Create makes live ones.
    explicit Object(std::string_view name) : m_name(name) {}
    Object(const Object&) = delete;
    ~Object();

    const std::string& name() const { return m_name; }
    void SetName(std::string_view name) { m_name = name; }
    Name tag;
    // Cameras choose by layer what they show. An object without a layer has its parent's.
    Name layer() const;
    void SetLayer(Name layer);
    void SetLayerInTree(Name layer);
    std::int64_t id() const { return m_id; }  // never used again

    // The tree. A new parent keeps the place in the scene unless told otherwise.
    Object* parent() const { return m_parent; }
    void SetParent(Object* parent, bool keepWorldPlace = true);
    bool IsChildOf(const Object& other) const;  // also true for the object itself
    int childCount() const { return static_cast<int>(m_children.size()); }
    Object* Child(int index) const;
    int siblingIndex() const;
    void SetSiblingIndex(int index);
    Object* Find(std::string_view path) const;  // "Bg/btn_yes"; inactive ones included
    Object* CreateChild(std::string_view name);
    Object* AddChild(std::unique_ptr<Object> child);      // the child must not be in a scene yet
    std::vector<std::unique_ptr<Object>> TakeChildren();  // only for objects outside of any scene
    Object* top();

    bool IsActiveSelf() const { return m_activeSelf; }
    bool IsActive() const { return m_active; }  // in the hierarchy of a scene
    void SetActive(bool active);

    // The object's place relative to its parent; rotation in degrees, counter-clockwise.
    const Vec3& localPosition() const { return m_position; }
    void SetLocalPosition(Vec3 position);
    Vec2 localScale() const { return m_scale; }
    void SetLocalScale(Vec2 scale);
    float localRotation() const { return m_rotation; }
    void SetLocalRotation(float degrees);
    // The object's place in the scene.
    Vec3 position() const { return placement().origin; }
    void SetPosition(Vec3 position);
    const Placement& placement() const;

    // Components, in the order of adding.
    template <class T>
    T* Add() {
        return static_cast<T*>(Add(ComponentClass::Of<T>()));
    }
    Component* Add(const ComponentClass& type);
    template <class T>
    T* Get() const {
        for (const auto& component : m_components)
            if (T* found = As<T>(component.get())) return found;
        return nullptr;
    }
    template <class T>
    T* GetOrAdd() {
        T* const found = Get<T>();
        return found ? found : Add<T>();
    }
    template <class T>
    T* GetInParents() const {  // looks at this object first
        for (const Object* object = this; object; object = object->m_parent)
            if (T* found = object->Get<T>()) return found;
        return nullptr;
    }
    template <class T>
    T* GetInChildren(bool withInactive = false) const {  // looks at this object first
        if (!withInactive && !m_active) return nullptr;
        if (T* found = Get<T>()) return found;
        for (const auto& child : m_children)
            if (T* found = child->GetInChildren<T>(withInactive)) return found;
        return nullptr;
    }
    template <class T>
    std::vector<T*> GetAllInChildren(bool withInactive = false) const {
        std::vector<T*> all;
        Collect(all, withInactive);
        return all;
    }
    template <class T>
    void Collect(std::vector<T*>& all, bool withInactive = false) const {
        if (!withInactive && !m_active) return;
        for (const auto& component : m_components)
            if (T* found = As<T>(component.get())) all.push_back(found);
        for (const auto& child : m_children) child->Collect(all, withInactive);
    }
    const std::vector<std::unique_ptr<Component>>& components() const { return m_components; }

    // Calls the operation of that name on every component that has it; answers whether one had.
    bool Send(std::string_view operation, const Value& argument = {});
    void Broadcast(std::string_view operation, const Value& argument = {});  // active children too
    // The nearest object from here upwards with a component that has the operation.
    Object* FindOffering(std::string_view operation);

    // A copy outside of any scene, references within the tree pointing to the copies.
    std::unique_ptr<Object> Clone() const;

    // Destroys the object with its children. Only DestroyNow doesn't wait for the frame to end.
    void Destroy();
    void DestroyNow();
    void KeepAcrossScenes();  // only for roots

private:
    friend class Stage;
    friend class Component;

    template <class T>
    static T* As(Component* component) {
        return component->m_dead ? nullptr : dynamic_cast<T*>(component);
    }
    std::unique_ptr<Object> Copy(CloneMap& copies) const;  // without the fields of its components
    void CopyFields(const Object& from, const CloneMap& copies);
    std::vector<std::unique_ptr<Object>>& Siblings();
    std::unique_ptr<Object> Unlink();
    void Enter(Stage& stage);
    void RefreshActive();  // runs hooks where activity in the hierarchy has changed
    void SetActiveInTree(bool active, std::vector<Component*>& changed);
    static void RunActivityHooks(const std::vector<Component*>& changed);
    void EmptyRefsInTree();
    void TouchPlacement();
    static std::int64_t NextId();

    std::string m_name;
    Name m_layer;
    std::int64_t m_id = NextId();
    Stage* m_stage = nullptr;
    Object* m_parent = nullptr;
    std::vector<std::unique_ptr<Object>> m_children;
    std::vector<std::unique_ptr<Component>> m_components;

    Vec3 m_position;
    Vec2 m_scale{1, 1};
    float m_rotation = 0;
    mutable Placement m_placement;
    mutable bool m_placementStale = true;

    bool m_activeSelf = true;
    bool m_active = false;
    bool m_dead = false;
    bool m_keepAcrossScenes = false;
};

template <class T>
ComponentClass& ComponentClass::Create() {
    const Test covers = [](const Component& component) {
        return dynamic_cast<const T*>(&component) != nullptr;
    };
    auto& type = *new ComponentClass(
        detail::TypeName<T>(), []() -> Component* { return new T; }, covers);
    if constexpr (requires(ComponentClass & c) { T::Describe(c); }) T::Describe(type);
    // A hook that can't be named from here is a private override.
    type.updates = !requires { requires std::same_as<decltype(&T::OnUpdate), void (Component::*)()>; };
    type.lateUpdates = !requires {
        requires std::same_as<decltype(&T::OnLateUpdate), void (Component::*)()>;
    };
    type.fixedUpdates = !requires {
        requires std::same_as<decltype(&T::OnFixedUpdate), void (Component::*)()>;
    };
    return type;
}

}  // namespace engine
