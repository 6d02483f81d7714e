/*
 * Turns a grade into a letter and switches on the child whose name ends in it, while the other
 * children go off.
 */
#include "ui/widgets/heroes/unit_grade_frame_controller.h"

#include "player/units/unit_stats.h"

COMPONENT(UnitGradeFrameController)

void UnitGradeFrameController::UpdateProfileFrame(int unitID) { Show(UnitCommonFunc::GetUnitGrade(unitID)); }
void UnitGradeFrameController::UpdateGuildWarBuildingProfileFrame(int grade) {
    // The grade is a place in the string, counted from 1: 1 gives C, 3 gives A and 4 gives S.
    // Other numbers give D.
    Show(grade >= 1 && grade <= 4 ? std::string_view("CBAS").substr(static_cast<std::size_t>(grade) - 1, 1)
                                  : "D");
}
void UnitGradeFrameController::Show(std::string_view letter) {
    for (int i = 0; i < object().childCount(); ++i)
        object().Child(i)->SetActive(object().Child(i)->name() == "Grade_" + std::string(letter));
}
