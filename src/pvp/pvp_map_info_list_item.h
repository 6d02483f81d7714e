// The map of a battle between players, as a picture with its name.
#pragma once

#include "core/enums/battle.h"
#include "engine/objects/object.h"
#include "engine/objects/routine.h"

class PvpMapInfoListItem : public engine::Component {
public:
    // warId: AnnihilationWars or CompetitionMaps id, depending on battleMode. Other modes show a random map.
    void UpdateUI(EnumData::BattleMode battleMode, int warId, bool isSelected) const;
    // Shows the competition's maps one after the other, and stops at warId. onEnd isn't called if the row is
    // destroyed before.
    void ShowRandomMap(int warId, engine::Callback<void()> onEnd);

private:
    void ShowPicture(std::string_view name) const;
    engine::Routine Draw(int warId, engine::Callback<void()> onEnd);
    engine::RoutineHandle m_draw;
};
