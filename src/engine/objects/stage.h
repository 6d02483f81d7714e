// The stage holds what lives: the roots of the running scenes, the order of hooks, and the memory of what was
// destroyed.
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/objects/object.h"
#include "engine/objects/routine.h"

namespace engine {

class Stage {
public:
    ~Stage() { DestroyAll(); }
    static Stage& Current();  // the running application's

    // Creates a live object; its components get their hooks at once.
    Object* Create(std::string_view name, Object* parent = nullptr);
    // Takes over a tree that was built outside, such as a scene's; its hooks run now.
    Object* Adopt(std::unique_ptr<Object> object, Object* parent = nullptr);
    void AdoptRoots(std::vector<std::unique_ptr<Object>> roots);  // a scene: hooks run when all stand
    // A live copy of a template or of another object, named after it with "(Clone)", at the same place
    // relative to its parent and as active as the original.
    Object* Instantiate(const Object& original, Object* parent = nullptr);

    // Finds active objects, in scene order.
    Object* Find(std::string_view nameOrPath) const;
    std::vector<Object*> FindByTag(Name tag) const;
    template <class T>
    T* FindComponent(bool withInactive = false) const {
        for (const auto& root : m_roots)
            if (T* found = root->GetInChildren<T>(withInactive)) return found;
        return nullptr;
    }
    template <class T>
    std::vector<T*> FindComponents(bool withInactive = false) const {
        std::vector<T*> all;
        for (const auto& root : m_roots) root->Collect(all, withInactive);
        return all;
    }
    const std::vector<std::unique_ptr<Object>>& roots() const { return m_roots; }
    // Grows whenever a live object has changed its parent or layer, or lost a component.
    unsigned treeVersion() const { return m_treeVersion; }

    // Destroys every root that doesn't outlive scene loads, or all.
    void Clear();
    void DestroyAll();

    // The steps of a frame, called by the application.
    void RunStartedHooks();
    void RunFixedUpdates();
    void RunUpdates();
    void RunLateUpdates();
    void DestroyMarked();  // at the end of the frame
    void Tell(void (Component::*hook)(bool), bool value);
    void TellQuit();

    Scheduler routines;

private:
    friend class Object;
    friend class Component;

    // Components in the order of their created hooks. Dead ones leave the line at the end of the frame.
    using Line = std::vector<Component*>;
    void Join(Component& component);
    void Run(const Line& line, void (Component::*hook)());

    std::vector<std::unique_ptr<Object>> m_roots;
    unsigned m_treeVersion = 0;
    Line m_starting, m_updating, m_lateUpdating, m_fixedUpdating;
    std::vector<Ref<Object>> m_markedObjects;
    std::vector<Ref<Component>> m_markedComponents;
    std::vector<std::unique_ptr<Object>> m_deadObjects;
    std::vector<std::unique_ptr<Component>> m_deadComponents;
};

}  // namespace engine
