// A field of battles against players, as a picture with its name.
#pragma once

#include "core/enums/battle.h"
#include "engine/objects/object.h"
#include "engine/objects/routine.h"

class PvpMapInfoListItem : public engine::Component {
public:
    // An annihilation war's id or that of a competition's map; in any other mode it is a field by chance.
    void UpdateUI(EnumData::BattleMode battleMode, int warId, bool isSelected) const;
    // Lets the competition's maps pass by until this one stays. It goes on with the row alone.
    void ShowRandomMap(int warId, engine::Callback<void()> onEnd);

private:
    void ShowPicture(std::string_view name) const;
    engine::Routine Draw(int warId, engine::Callback<void()> onEnd);
    engine::RoutineHandle m_draw;
};
