// Shows one of the frames "Grade_S" to "Grade_D", by a hero's grade.
#pragma once

#include "engine/objects/object.h"

class UnitGradeFrameController : public engine::Component {
public:
    void UpdateProfileFrame(int unitID);
    void UpdateGuildWarBuildingProfileFrame(int grade);
    void SetDefaultFrame() { Show("D"); }

private:
    void Show(std::string_view letter);
};
