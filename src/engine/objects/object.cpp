/*
 * Keeps the tree of objects and drives the hooks of their components. A change of activity goes
 * through RefreshActive, which marks the tree first and then calls Wake or Sleep on the components
 * it has listed. Hooks may call back into these methods, so flags are set before the hooks they
 * guard. Placements are computed when asked for and marked stale by the setters. In a stage, what
 * is destroyed moves to the stage's lists of the dead, which keeps pointers in running loops
 * valid. Clone copies the tree first and the fields second.
 */
#include "engine/objects/object.h"

#include "engine/log.h"
#include "engine/objects/stage.h"

namespace engine {
namespace {

// The components of a whole tree, parents first. Hooks may change the tree while this list is walked: what
// dies stays in memory until the end of the frame.
void ListComponents(const Object& object, std::vector<Component*>& list) {
    for (const auto& component : object.components()) list.push_back(component.get());
    for (int i = 0; i < object.childCount(); ++i) ListComponents(*object.Child(i), list);
}

}  // namespace

// ---- Components

bool Component::IsActive() const { return !m_dead && m_enabled && m_object && m_object->IsActive(); }

void Component::SetEnabled(bool enabled) {
    if (m_enabled == enabled) return;
    m_enabled = enabled;
    // Under an inactive object, switching on also ends in Sleep, which runs hooks only for a
    // component that is still awake.
    if (IsActive()) {
        Wake();
    } else {
        Sleep();
    }
}

void Component::Wake() {
    if (m_dying || !m_object->IsActive()) return;
    // The created hook needs only an active object, so it runs for a switched-off component too.
    // The flag is set first, or a hook that leads back here would run it twice.
    if (!m_created) {
        m_created = true;
        m_object->m_stage->Join(*this);
        Guard(m_class->name(), [&] { OnAlive(true); });
        Guard(m_class->name(), [&] { OnCreated(); });
    }
    // Asked afresh, since the created hook may have switched off or destroyed the component or its
    // object.
    if (!m_awake && IsActive()) {
        m_awake = true;
        Guard(m_class->name(), [&] { OnAwake(true); });
        // unless the hook has switched the component off again
        if (m_awake) Guard(m_class->name(), [&] { OnEnabled(); });
    }
}

void Component::Sleep() {
    if (m_awake) {
        m_awake = false;
        Guard(m_class->name(), [&] { OnDisabled(); });
        // unless the hook has switched the component on again
        if (!m_awake) Guard(m_class->name(), [&] { OnAwake(false); });
    }
    // Switching off the component alone leaves its routines running; only an inactive object ends
    // them here.
    if (m_hostsRoutines && !m_object->IsActive()) StopAllRoutines();
}

void Component::Die() {
    if (std::exchange(m_dying, true)) return;  // the destroyed hook may destroy the object again
    Sleep();                                   // hooks of its tree may have woken the component once more
    // A component whose object was never active gets neither hook, just as it never got their
    // counterparts.
    if (m_created) {
        Guard(m_class->name(), [&] { OnDestroyed(); });
        Guard(m_class->name(), [&] { OnAlive(false); });
    }
    if (m_hostsRoutines) StopAllRoutines();
    // Set only after the hooks, so that Get and its relatives still find the component while its
    // destroyed hook runs.
    m_dead = true;
    EmptyRefs();
}

RoutineHandle Component::StartRoutine(Routine routine) {
    // Stays set from the first routine on; Sleep and Die skip the stage's routines for components
    // without it.
    m_hostsRoutines = true;
    return Stage::Current().routines.Start(*this, std::move(routine));
}

void Component::StopAllRoutines() { Stage::Current().routines.StopAll(*this); }

void Component::Destroy() {
    // Outside of a stage there is no end of the frame to wait for.
    if (!m_object->m_stage) return DestroyNow();
    m_object->m_stage->m_markedComponents.push_back(this);
}

void Component::DestroyNow() {
    if (m_dead) return;
    Stage* const stage = m_object->m_stage;
    if (stage) {
        Sleep();
        Die();
    }
    auto& all = m_object->m_components;
    // Looked up after the hooks, which may have changed the list. If the destroyed hook called
    // DestroyNow itself, that inner call has already taken the component out, and the search finds
    // nothing.
    const auto place = std::ranges::find(all, this, &std::unique_ptr<Component>::get);
    if (place == all.end()) return;
    std::unique_ptr<Component> self = std::move(*place);
    all.erase(place);
    // Without a stage the component is deleted on return, so nothing may use it after this line.
    if (!stage) return;
    ++stage->m_treeVersion;
    stage->m_deadComponents.push_back(std::move(self));
}

// ---- The tree

std::int64_t Object::NextId() {
    static std::int64_t last = 0;
    return ++last;
}

Object::~Object() = default;

Object* Object::Child(int index) const {
    return index >= 0 && index < childCount() ? m_children[static_cast<std::size_t>(index)].get() : nullptr;
}

Object* Object::Find(std::string_view path) const {
    const std::size_t end = path.find('/');
    const std::string_view name = path.substr(0, end);
    for (const auto& child : m_children) {
        if (child->m_name != name) continue;
        if (end == std::string_view::npos) return child.get();
        // A miss below one child doesn't end the search: with two children named Bg, "Bg/btn_yes"
        // is also looked for in the second.
        if (Object* const found = child->Find(path.substr(end + 1))) return found;
    }
    return nullptr;
}

Object* Object::top() {
    Object* object = this;
    while (object->m_parent) object = object->m_parent;
    return object;
}

bool Object::IsChildOf(const Object& other) const {
    for (const Object* object = this; object; object = object->m_parent)
        if (object == &other) return true;
    return false;
}

Object* Object::CreateChild(std::string_view name) { return AddChild(std::make_unique<Object>(name)); }

Object* Object::AddChild(std::unique_ptr<Object> child) {
    // In a stage, Adopt takes over the child; the lines below only link objects that are in no
    // scene.
    if (m_stage) return m_stage->Adopt(std::move(child), this);
    child->m_parent = this;
    return m_children.emplace_back(std::move(child)).get();
}

std::vector<std::unique_ptr<Object>> Object::TakeChildren() {
    for (const auto& child : m_children) child->m_parent = nullptr;
    return std::exchange(m_children, {});
}

std::vector<std::unique_ptr<Object>>& Object::Siblings() {
    if (m_parent) return m_parent->m_children;
    // Roots live in the stage's own list, so an object with neither parent nor stage has no
    // siblings to return.
    if (!m_stage) throw std::logic_error(m_name + " is in no scene");
    return m_stage->m_roots;
}

int Object::siblingIndex() const {
    const auto& all = const_cast<Object*>(this)->Siblings();
    return static_cast<int>(std::ranges::find(all, this, &std::unique_ptr<Object>::get) - all.begin());
}

void Object::SetSiblingIndex(int index) {
    auto& all = Siblings();
    // The index is the place in the finished list, clamped to its ends. With A B C D, moving A to
    // 2 rotates the first three to give B C A D; moving D to 1 gives A D B C.
    const int old = siblingIndex(), now = std::clamp(index, 0, static_cast<int>(all.size()) - 1);
    if (old < now) std::rotate(all.begin() + old, all.begin() + old + 1, all.begin() + now + 1);
    if (now < old) std::rotate(all.begin() + now, all.begin() + old, all.begin() + old + 1);
}

std::unique_ptr<Object> Object::Unlink() {
    auto& all = Siblings();
    const auto place = std::ranges::find(all, this, &std::unique_ptr<Object>::get);
    // Ownership passes to the caller; dropping the result deletes the object with its children.
    std::unique_ptr<Object> self = std::move(*place);
    all.erase(place);
    m_parent = nullptr;
    return self;
}

void Object::SetParent(Object* parent, bool keepWorldPlace) {
    if (parent == m_parent || m_dead) return;
    // Moving an object into its own tree would cut that tree off as a ring, and a move between
    // stages would leave m_stage wrong.
    if (parent && (parent->IsChildOf(*this) || parent->m_stage != m_stage))
        throw std::logic_error(m_name + " can't move into " + parent->m_name);
    if (parent && parent->m_dead) return DestroyNow();  // with what it belongs to from now on

    const auto turnAndScale = [](const Object* object) {
        std::pair<float, Vec2> sum{0, {1, 1}};
        for (; object; object = object->m_parent) {
            sum.first += object->m_rotation;
            sum.second = sum.second * object->m_scale;
        }
        return sum;
    };
    // Place, turn and scale are read while the old parent is still linked, since they depend on
    // the whole chain above.
    const Vec3 place = position();
    const auto [turn, scale] = turnAndScale(this);

    std::unique_ptr<Object> self = Unlink();
    m_parent = parent;
    Siblings().push_back(std::move(self));
    if (keepWorldPlace) {
        const auto [parentTurn, parentScale] = turnAndScale(parent);
        // An object turned by 90 degrees in all keeps 60 of its own under a parent turned by 30.
        // Scales divide likewise: 2 in all under a parent of 4 leaves 0.5, while a parent scale of
        // 0 leaves the total as it is.
        m_rotation = turn - parentTurn;
        m_scale = {parentScale.x != 0 ? scale.x / parentScale.x : scale.x,
                   parentScale.y != 0 ? scale.y / parentScale.y : scale.y};
        m_position = parent ? parent->placement().Undo(place) : place;
    }
    // TouchPlacement stops at an object already marked stale, so the mark is cleared to make it
    // walk the children.
    m_placementStale = false;
    TouchPlacement();
    if (m_stage) ++m_stage->m_treeVersion;
    // Comes last because it runs hooks, which must find the move complete.
    RefreshActive();
}

Name Object::layer() const {
    const Object* object = this;
    while (object->m_layer.IsEmpty() && object->m_parent) object = object->m_parent;
    return object->m_layer;
}

void Object::SetLayer(Name layer) {
    m_layer = layer;
    // A layer counts as a change of the tree, since children without one take it from here.
    if (m_stage) ++m_stage->m_treeVersion;
}

void Object::SetLayerInTree(Name layer) {
    SetLayer(layer);
    for (const auto& child : m_children) child->SetLayerInTree(layer);
}

// ---- Activity

void Object::SetActive(bool active) {
    if (m_activeSelf == active) return;
    m_activeSelf = active;
    RefreshActive();
}

void Object::RefreshActive() {
    // The parent's m_active already includes all above it, so one step up is enough.
    const bool active = m_stage && !m_dead && m_activeSelf && (!m_parent || m_parent->m_active);
    if (active == m_active) return;

    // First the whole tree changes, then hooks run: a parent's hook finds its children active.
    std::vector<Component*> changed;
    SetActiveInTree(active, changed);
    RunActivityHooks(changed);
}

void Object::RunActivityHooks(const std::vector<Component*>& changed) {
    for (Component* component : changed) {
        // Asks for the activity of this moment, not the one that started the walk: an earlier hook
        // may have changed it back.
        if (component->m_object->m_active) {
            component->Wake();
        } else {
            component->Sleep();
        }
    }
}

void Object::SetActiveInTree(bool active, std::vector<Component*>& changed) {
    m_active = active;
    for (const auto& component : m_components) changed.push_back(component.get());
    for (const auto& child : m_children) {
        const bool now = active && child->m_activeSelf;
        // A child whose own switch is off stays inactive whatever happens above, so its whole tree
        // is left out.
        if (now != child->m_active) child->SetActiveInTree(now, changed);
    }
}

void Object::Enter(Stage& stage) {
    // Only hands the stage down; activity isn't touched and no hook runs here.
    m_stage = &stage;
    for (const auto& child : m_children) child->Enter(stage);
}

// ---- Place

void Object::TouchPlacement() {
    if (m_placementStale) return;  // then all below are stale too
    m_placementStale = true;
    for (const auto& child : m_children) child->TouchPlacement();
}

const Placement& Object::placement() const {
    if (m_placementStale) {
        m_placement = Placement::Of(m_position, m_scale, m_rotation);
        // Asking the parent refreshes the stale ones above as well, so nothing fresh stands below
        // a stale object. TouchPlacement relies on that when it returns early.
        if (m_parent) m_placement = m_parent->placement() * m_placement;
        m_placementStale = false;
    }
    return m_placement;
}

void Object::SetLocalPosition(Vec3 position) {
    if (position == m_position) return;
    m_position = position;
    TouchPlacement();
}

void Object::SetLocalScale(Vec2 scale) {
    if (scale == m_scale) return;
    m_scale = scale;
    TouchPlacement();
}

void Object::SetLocalRotation(float degrees) {
    if (degrees == m_rotation) return;
    m_rotation = degrees;
    TouchPlacement();
}

void Object::SetPosition(Vec3 position) {
    // The parent's placement is undone to turn the place in the scene into a local one.
    SetLocalPosition(m_parent ? m_parent->placement().Undo(position) : position);
}

// ---- Components of the object

Component* Object::Add(const ComponentClass& type) {
    Component* const component = m_components.emplace_back(type.Make()).get();
    component->m_object = this;
    component->m_class = &type;
    // Wake needs the object and class set above. Its hooks run before Add returns, so the caller
    // may get a component that has already destroyed itself but is still in memory.
    if (m_active) component->Wake();
    return component;
}

bool Object::Send(std::string_view operation, const Value& argument) {
    bool reached = false;
    for (std::size_t i = 0; i < m_components.size();) {
        Component* const component = m_components[i].get();
        // The call stands on the right of |=, so it is made even after another component has
        // answered. Components added by a call are reached too, as the size is read anew each
        // time.
        if (!component->m_dead) reached |= component->m_class->Call(*component, operation, argument);
        // Where the call has removed one, the next stands in its place.
        if (i < m_components.size() && m_components[i].get() == component) ++i;
    }
    return reached;
}

void Object::Broadcast(std::string_view operation, const Value& argument) {
    if (!m_active) return;
    Send(operation, argument);
    std::vector<Object*> children;  // as they are now: calls may reorder and remove them
    for (const auto& child : m_children) children.push_back(child.get());
    // A child destroyed by an earlier call is still in memory but inactive, so its Broadcast
    // returns at once.
    for (Object* const child : children) child->Broadcast(operation, argument);
}

Object* Object::FindOffering(std::string_view operation) {
    // Asks only the classes, so inactive objects and switched-off components count as well.
    for (Object* object = this; object; object = object->m_parent)
        for (const auto& component : object->m_components)
            if (component->m_class->Offers(operation)) return object;
    return nullptr;
}

// ---- End

void Object::Destroy() {
    if (!m_stage) return DestroyNow();
    m_stage->m_markedObjects.push_back(this);
}

void Object::DestroyNow() {
    if (m_dead) return;
    if (!m_stage) {
        // The returned owner is dropped, which deletes this object, so the method must end here. A
        // lone object without parent or stage makes Siblings throw instead.
        Unlink();
        return;
    }
    // Set before the hooks, so that a second DestroyNow from one of them returns and SetParent no
    // longer moves the object.
    m_dead = true;
    Stage& stage = *m_stage;
    std::vector<Component*> all;
    ListComponents(*this, all);
    // Two passes: the disabled hooks of the whole tree come before the first destroyed hook, while
    // all listed components can still be used.
    for (Component* component : all) component->Sleep();
    for (Component* component : all) component->Die();
    // Unlinked only now, so the hooks above still find the parent and siblings.
    stage.m_deadObjects.push_back(Unlink());
    EmptyRefsInTree();
}

void Object::EmptyRefsInTree() {
    m_dead = true;
    m_active = false;
    // What destroyed hooks have added dies here, and may add or remove more.
    for (std::size_t i = 0; i < m_components.size();) {
        Component* const component = m_components[i].get();
        // Does nothing for components that died in DestroyNow; only later additions still run
        // their hooks.
        component->Die();
        if (i < m_components.size() && m_components[i].get() == component) ++i;
    }
    EmptyRefs();
    for (std::size_t i = 0; i < m_children.size();) {
        Object* const child = m_children[i].get();
        child->EmptyRefsInTree();
        if (i < m_children.size() && m_children[i].get() == child) ++i;
    }
}

void Object::KeepAcrossScenes() { m_keepAcrossScenes = true; }

// ---- Copies

std::unique_ptr<Object> Object::Copy(CloneMap& copies) const {
    auto copy = std::make_unique<Object>(m_name);
    // Noted for each object so that CopyFields can point references within the tree to the copies.
    copies.m_copies.emplace(this, copy.get());
    copy->tag = tag;
    copy->m_layer = m_layer;
    copy->m_position = m_position;
    copy->m_scale = m_scale;
    copy->m_rotation = m_rotation;
    copy->m_activeSelf = m_activeSelf;
    for (const auto& component : m_components) {
        // The copy is in no stage and so inactive; Add runs no hooks on it.
        Component* const made = copy->Add(*component->m_class);
        made->m_enabled = component->m_enabled;
    }
    for (const auto& child : m_children) {
        copy->m_children.push_back(child->Copy(copies));
        copy->m_children.back()->m_parent = copy.get();
    }
    return copy;
}

void Object::CopyFields(const Object& from, const CloneMap& copies) {
    // Pairs components and children by index, which holds because Copy made them in the same
    // order.
    for (std::size_t i = 0; i < from.m_components.size(); ++i) {
        for (const auto* const field : from.m_components[i]->type().fields())
            field->Copy(*from.m_components[i], *m_components[i], copies);
    }
    for (std::size_t i = 0; i < from.m_children.size(); ++i)
        m_children[i]->CopyFields(*from.m_children[i], copies);
}

std::unique_ptr<Object> Object::Clone() const {
    CloneMap copies;
    auto copy = Copy(copies);
    // A field may refer to an object further on in the tree, so fields wait until all objects have
    // their copies.
    copy->CopyFields(*this, copies);
    return copy;
}

}  // namespace engine
