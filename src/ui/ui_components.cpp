/*
 * Keeps a list of the scene's objects by name and creates missing screens on demand. A request
 * through Item searches the list first and then asks the scene's holder, which copies the template
 * listed for that name, registers the copy and returns it hidden, so the next request finds it in
 * the list. The other queries only search the list and never create anything.
 */
#include "ui/ui_components.h"

#include "core/looks/prefabs_lib.h"
#include "engine/objects/stage.h"
#include "ui/construction.h"
#include "ui/navigation/tutorial_ui_controller.h"
#include "ui/self_registering.h"

void UIComponents::Register(engine::Object& object) {
    // The name is copied at this moment, so renaming the object later doesn't change how it is
    // found; ChangeKey does that, and leaves the object's own name alone.
    if (std::ranges::none_of(m_entries, [&](const Entry& entry) { return entry.object == &object; }))
        m_entries.push_back({object.name(), &object});
}

void UIComponents::Unregister(const engine::Object& object) {
    // Entries whose objects are gone are swept out here too; until then the lookups skip them.
    std::erase_if(m_entries, [&](const Entry& entry) { return !entry.object || entry.object == &object; });
}

bool UIComponents::ChangeKey(std::string_view oldKey, std::string_view newKey) {
    const auto entry = std::ranges::find_if(m_entries, [name = engine::Name(oldKey)](const Entry& entry) {
        return entry.name == name && entry.object;
    });
    if (entry == m_entries.end()) return false;
    // The entry keeps its place in the list, which decides who is found if the new name is already
    // taken.
    entry->name = newKey;
    return true;
}

engine::Object* UIComponents::Find(engine::Name name) const {
    for (const Entry& entry : m_entries)
        if (entry.name == name && entry.object) return entry.object;
    return nullptr;
}

engine::Object* UIComponents::Item(std::string_view name) {
    if (engine::Object* const object = Find(name)) return object;
    UIComponentsHolder* const holder = UIComponentsHolder::instance();
    return holder ? holder->GetUIComponent(name) : nullptr;
}

bool UIComponents::IsActiveSelf(std::string_view name) const {
    const engine::Object* const object = Find(name);
    return object && object->IsActiveSelf();
}

bool UIComponents::IsActiveInHierarchy(std::string_view name) const {
    const engine::Object* const object = Find(name);
    return object && object->IsActive();
}

void UIComponents::SetVisible(std::string_view name, bool visible) {
    if (engine::Object* const object = visible ? Item(name) : Find(name)) object->SetActive(visible);
}

std::vector<engine::Object*> UIComponents::buttons() const {
    static const engine::Name tag = "Button";
    std::vector<engine::Object*> buttons;
    for (const Entry& entry : m_entries)
        if (entry.object && entry.object->tag == tag) buttons.push_back(entry.object);
    return buttons;
}

bool ReadField(engine::Object&, std::string_view text, UIComponentsHolder::PathInfo& info) {
    // Splits at the first sign, so "Chat=Prefabs/Chat/Chat" gives the name "Chat" and the rest as
    // path, and later signs stay in the path. Text without a sign is refused and leaves info as it
    // was.
    const std::size_t sign = text.find('=');
    if (sign == std::string_view::npos) return false;
    info = {std::string(text.substr(0, sign)), std::string(text.substr(sign + 1))};
    return true;
}

void UIComponentsHolder::Describe(engine::ComponentClass& type) {
    type.Field("pathInfos", &UIComponentsHolder::m_pathInfos);
}
COMPONENT(UIComponentsHolder)

engine::Object* UIComponentsHolder::GetUIComponent(std::string_view name) {
    const auto info = std::ranges::find(m_pathInfos, name, &PathInfo::name);
    if (info == m_pathInfos.end()) return nullptr;
    const engine::Object* const original = PrefabsLib::GetPrefab(info->path);
    engine::Object* const root = Util::GetUIRoot();
    // Without a template or a root to hang it on, nothing is created or registered.
    if (!original || !root) return nullptr;

    // The copy is hidden from the start: its created hooks run only when the caller shows it.
    auto copy = original->Clone();
    copy->SetActive(false);
    // The name has to be set before Register, which records it; under another name the next
    // request would miss this copy and create a second one.
    copy->SetName(name);
    engine::Object* const object = engine::Stage::Current().Adopt(std::move(copy), root);
    UIComponents::instance().Register(*object);
    // OnInit is called by hand because the hidden copy's own hooks haven't run yet.
    for (auto* const component : object->GetAllInChildren<SelfRegister2UIComponentsBehaviour>(true))
        component->OnInit();
    TutorialUIController::CheckUITutorial(*object);
    return object;
}
