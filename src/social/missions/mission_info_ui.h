// The missions of a battle, a line for each with the mark of how it stands: the objects "MissionInfo1" to
// "MissionInfo3". "Seal1" to "Seal3", if they are there, are what the player has won.
#pragma once

#include "core/enums/missions.h"
#include "engine/objects/object.h"

class MissionInfoUI : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}

    struct Line {
        int missionId;  // Missions id; 0: there is none, and no line
        EnumData::MISSION_STATUS status = EnumData::MISSION_STATUS::None;
    };
    void SetMissions(const std::vector<Line>& missions);

    // Those of the battle that is fought or chosen, with the seals that they have ever brought.
    void ShowCurrentMissions();

private:
    std::string TextOf(const Line& line);

    std::string m_duels;  // that the battle's script has in mind
};
