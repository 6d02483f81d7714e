/*
 * Shows the child whose name fits the style of the unit's job and hides the others.
 */
#include "ui/widgets/heroes/job_style_ui.h"

#include "data/tables/jobs.h"
#include "player/units/user_unit.h"

COMPONENT(JobStyleUI)

void JobStyleUI::SetUserUnit(const UserUnit& userUnit) const {
    const Job* const job = Rows<Job>()[userUnit.jobID()];
    if (!job) return;
    constexpr std::string_view marks[] = {"purple", "red", "blue", "object", "object"};
    const auto style = static_cast<std::size_t>(job->style);
    bool isShown = false;
    for (int i = 0; i < object().childCount(); ++i) {
        engine::Object& mark = *object().Child(i);
        // A style outside the table, also a negative one, which the cast makes huge, matches no
        // child; the whole widget is then hidden.
        mark.SetActive(style < std::size(marks) && mark.name() == marks[style]);
        isShown |= mark.IsActiveSelf();
    }
    object().SetActive(isShown);
}
