// The missions of a battle, a line for each with the mark of how it stands: the objects "MissionInfo1" to
// "MissionInfo3". "Seal1" to "Seal3", if they are there, are what the player has won.
#pragma once

#include "core/enums/missions.h"
#include "engine/objects/object.h"

class MissionInfoUI : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}

    struct Line {
        int missionId;  // Missions id; 0 hides the line
        EnumData::MISSION_STATUS status = EnumData::MISSION_STATUS::None;
    };
    void SetMissions(const std::vector<Line>& missions);

    // Shows the missions of the running or chosen battle, with the seals that the player has ever won there.
    void ShowCurrentMissions();

private:
    std::string TextOf(const Line& line);

    std::string m_duels;  // the battle's duels, as text; read once
};
