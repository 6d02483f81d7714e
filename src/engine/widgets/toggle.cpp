/*
 * Switches a value on or off by click or code and shows it with a mark; within a group, turning
 * one on turns the others off.
 */
#include "engine/widgets/toggle.h"

#include "engine/device/collider.h"
#include "engine/widgets/panel.h"

namespace engine {

COMPONENT(Toggle)

Ref<Toggle> Toggle::s_current;

void Toggle::Describe(ComponentClass& type) {
    type.Field("mark", &Toggle::m_mark);
    type.Field("value", &Toggle::m_value);
    type.Field("group", &Toggle::group);
    type.Field("mayBeNone", &Toggle::mayBeNone);
    type.Field("change", &Toggle::changed);
    type.Operation("OnClick", &Toggle::OnClick);
}

void Toggle::OnCreated() {
    object().GetOrAdd<BoxCollider>();
    if (m_mark) m_mark->SetActive(m_value);
}

void Toggle::OnClick() {
    if (!IsActive()) return;
    // In a group that may not be none, a click on the one that is on asks for true again, and
    // SetValue ignores it.
    SetValue(!m_value || (!group.IsEmpty() && !mayBeNone));
}

void Toggle::SetValue(bool value) {
    if (value == m_value) return;
    if (value && !group.IsEmpty()) {
        const Panel* const panel = object().GetInParents<Panel>();
        const Object* const all = panel ? &panel->object() : object().parent();
        if (all) {
            // The others go off first, so their listeners run while this one is still off.
            for (Toggle* const other : all->GetAllInChildren<Toggle>())
                if (other != this && other->group == group && other->m_value) other->Change(false);
        }
    }
    Change(value);
}

void Toggle::Change(bool value) {
    m_value = value;
    if (m_mark) m_mark->SetActive(value);
    const Currently current(*this);
    changed.Raise();
}

}  // namespace engine
