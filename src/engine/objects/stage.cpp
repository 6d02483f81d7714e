/*
 * Keeps the trees of live objects and calls the hooks of their components. Objects come in through
 * Adopt or AdoptRoots, Join enters components in lines by the hooks they have, and the steps of a
 * frame walk those lines, passing over components that are dead or not awake. Destruction can be
 * put off: marks gather in two lists, DestroyMarked carries them out, and memory goes after
 * routines and lines have let go of it.
 */
#include "engine/objects/stage.h"

#include "engine/application.h"
#include "engine/log.h"

namespace engine {

Stage& Stage::Current() { return Application::instance().stage(); }

// Relies on DestroyNow taking the root out of m_roots, and asks for the last root afresh, since a
// destruction may change the list.
void Stage::DestroyAll() {
    while (!m_roots.empty()) m_roots.back()->DestroyNow();
    DestroyMarked();
}

Object* Stage::Create(std::string_view name, Object* parent) {
    return Adopt(std::make_unique<Object>(name), parent);
}

Object* Stage::Adopt(std::unique_ptr<Object> object, Object* parent) {
    Object* const adopted = object.get();
    adopted->m_parent = parent;
    (parent ? parent->m_children : m_roots).push_back(std::move(object));
    adopted->Enter(*this);
    adopted->RefreshActive();
    return adopted;
}

void Stage::AdoptRoots(std::vector<std::unique_ptr<Object>> roots) {
    // Gathers the components of all roots, so that a hook in the first root can already find
    // objects of the last.
    std::vector<Component*> changed;
    for (auto& root : roots) {
        Object& object = *m_roots.emplace_back(std::move(root));
        object.Enter(*this);
        if (object.m_activeSelf) object.SetActiveInTree(true, changed);
    }
    Object::RunActivityHooks(changed);
}

Object* Stage::Instantiate(const Object& original, Object* parent) {
    auto copy = original.Clone();
    copy->SetName(original.name() + "(Clone)");
    return Adopt(std::move(copy), parent);
}

namespace {

// The first active object of that name with the rest of the path below it.
Object* FindActive(Object& object, std::string_view name, std::string_view rest) {
    if (!object.IsActive()) return nullptr;
    if (object.name() == name) {
        // For "Shop/Row", a Shop without an active Row doesn't end the search; it goes on among
        // that Shop's children.
        Object* const found = rest.empty() ? &object : object.Find(rest);
        if (found && found->IsActive()) return found;
    }
    for (int i = 0; i < object.childCount(); ++i)
        if (Object* const found = FindActive(*object.Child(i), name, rest)) return found;
    return nullptr;
}

void CollectTagged(Object& object, Name tag, std::vector<Object*>& all) {
    if (!object.IsActive()) return;
    if (object.tag == tag) all.push_back(&object);
    for (int i = 0; i < object.childCount(); ++i) CollectTagged(*object.Child(i), tag, all);
}

}  // namespace

Object* Stage::Find(std::string_view nameOrPath) const {
    const std::size_t end = nameOrPath.find('/');
    const std::string_view rest =
        end == std::string_view::npos ? std::string_view() : nameOrPath.substr(end + 1);
    for (const auto& root : m_roots)
        if (Object* const found = FindActive(*root, nameOrPath.substr(0, end), rest)) return found;
    return nullptr;
}

std::vector<Object*> Stage::FindByTag(Name tag) const {
    std::vector<Object*> all;
    for (const auto& root : m_roots) CollectTagged(*root, tag, all);
    return all;
}

void Stage::Clear() {
    // Destroying a root changes m_roots and may take others along, so the roots are listed first,
    // as references that test false once their object is gone.
    std::vector<Ref<Object>> leaving;
    for (const auto& root : m_roots)
        if (!root->m_keepAcrossScenes) leaving.push_back(root.get());
    for (const auto& root : leaving)
        if (root) root->DestroyNow();
}

void Stage::Join(Component& component) {
    m_starting.push_back(&component);
    if (component.m_class->updates) m_updating.push_back(&component);
    if (component.m_class->lateUpdates) m_lateUpdating.push_back(&component);
    if (component.m_class->fixedUpdates) m_fixedUpdating.push_back(&component);
}

void Stage::RunStartedHooks() {
    if (m_starting.empty()) return;
    for (std::size_t i = 0; i < m_starting.size(); ++i) {  // started hooks may create more
        Component* const component = m_starting[i];
        if (component->m_dead || !component->m_awake) continue;
        // Set before the hook, so a hook that fails isn't run a second time.
        component->m_started = true;
        Guard(component->m_class->name(), [&] { component->OnStarted(); });
    }
    std::erase_if(m_starting,
                  [](const Component* component) { return component->m_dead || component->m_started; });
}

void Stage::Run(const Line& line, void (Component::*hook)()) {
    // The count is fixed first: components that join during the walk wait for the next one.
    // Entries must not leave meanwhile, so DestroyMarked must not be called from a hook.
    for (std::size_t i = 0, count = line.size(); i < count; ++i) {
        Component* const component = line[i];
        if (component->m_started && component->m_awake && !component->m_dead)
            Guard(component->m_class->name(), [&] { (component->*hook)(); });
    }
}

void Stage::RunFixedUpdates() { Run(m_fixedUpdating, &Component::OnFixedUpdate); }
void Stage::RunUpdates() { Run(m_updating, &Component::OnUpdate); }
void Stage::RunLateUpdates() { Run(m_lateUpdating, &Component::OnLateUpdate); }

void Stage::Tell(void (Component::*hook)(bool), bool value) {
    for (Component* component : FindComponents<Component>())
        if (!component->m_dead) Guard(component->m_class->name(), [&] { (component->*hook)(value); });
}

void Stage::TellQuit() {
    for (Component* component : FindComponents<Component>())
        if (!component->m_dead) Guard(component->m_class->name(), [&] { component->OnApplicationQuit(); });
}

void Stage::DestroyMarked() {
    while (!m_markedObjects.empty() || !m_markedComponents.empty()) {
        // Takes the batch out first, so that marks made by its hooks go to a fresh list and the
        // outer loop finds them.
        for (const auto& component : std::exchange(m_markedComponents, {}))
            if (component) component->DestroyNow();
        for (const auto& object : std::exchange(m_markedObjects, {}))
            if (object) object->DestroyNow();
    }
    if (m_deadObjects.empty() && m_deadComponents.empty()) return;

    // Frames and lines may still point to the dead, so both are cleared while the memory stands.
    routines.DropDead();
    for (Line* line : {&m_starting, &m_updating, &m_lateUpdating, &m_fixedUpdating})
        std::erase_if(*line, [](const Component* component) { return component->m_dead; });
    // Locals go in reverse order, so objects are freed before components. The member lists are
    // empty by then and can take what a destructor adds.
    const auto components = std::exchange(m_deadComponents, {});
    const auto objects = std::exchange(m_deadObjects, {});
}

}  // namespace engine
