/*
 * Times a presentation from the moment its object is enabled, checks on each update whether it has
 * ended, and then calls OnDirectionEnd once until the next enabling.
 */
#include "ui/navigation/ui_directing_lift_time.h"

#include "engine/application.h"
#include "engine/objects/template_machine.h"

COMPONENT(UIDirectingLiftTime)

void UIDirectingLiftTime::Describe(engine::ComponentClass& type) {
    type.Field("useLifeTime", &UIDirectingLiftTime::m_useLifeTime);
    type.Field("lifeTime", &UIDirectingLiftTime::m_lifeTime);
    type.Field("endStateName", &UIDirectingLiftTime::m_endStateName);
}

bool UIDirectingLiftTime::IsDone(const engine::Object* object) {
    // A null object, or one for which no such component is found, counts as done.
    const auto* const shown = object ? object->GetInParents<UIDirectingLiftTime>() : nullptr;
    return !shown || shown->m_isDone;
}

static double Now() { return engine::Application::instance().time().sinceStart; }

void UIDirectingLiftTime::OnEnabled() {
    m_startTime = Now();
    m_isDone = false;
}

void UIDirectingLiftTime::OnUpdate() {
    if (m_isDone) return;
    const auto* const machine = object().Get<engine::TemplateMachine>();
    // With a lifeTime of 1 and a start at 10.0, the first update at 11.0 or later ends it. Without
    // useLifeTime only the machine's state counts.
    m_isDone = m_useLifeTime ? Now() - m_startTime >= static_cast<double>(m_lifeTime)
                             : machine && machine->activeState() == m_endStateName;
    if (m_isDone) OnDirectionEnd();
}
